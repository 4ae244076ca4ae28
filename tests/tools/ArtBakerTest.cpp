/*
 * Runs the real baker program as a child process on drawings written for each test, then reads the
 * atlas it made. Put writes a source file, Bake runs the program and returns what it printed, and
 * the tests compare sprites, single pixels or complaints. Every test has the two emoji of the
 * constructor to begin with, and the destructor removes sources and atlas together.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/draw/Atlas.h"

namespace quillon {
namespace {

/// Runs the baker, which lies beside the tests, on a folder with a few drawings.
class ArtBakerTest : public testing::Test {
 protected:
  ArtBakerTest() {
    std::filesystem::create_directories(art_);
    Put("emoji.json", R"({"face/fox": "🦊", "icon/shield": "🛡️"})");
  }
  ~ArtBakerTest() override { std::filesystem::remove_all(folder_); }

  void Put(const std::string& file, const std::string& text) { std::ofstream(art_ / file) << text; }

  /// What the baker complained of; nothing when all went well.
  std::string Bake() {
    // Found through the running test's own path, so the working folder doesn't matter.
    std::filesystem::path baker = std::filesystem::read_symlink("/proc/self/exe").replace_filename("artbaker");
    std::string command = baker.string() + " --art " + art_.string() + " --atlas " + atlas_.string() + " 2>&1";
    FILE* output = popen(command.c_str(), "r");
    std::string complaint;
    for (int c; (c = std::fgetc(output)) != EOF;) complaint += char(c);
    int status = pclose(output);
    // Exit code and output must agree: 0 with silence, 1 with a complaint. A baker killed by a
    // signal counts as -1 and fails either way.
    EXPECT_EQ(WIFEXITED(status) ? WEXITSTATUS(status) : -1, complaint.empty() ? 0 : 1) << complaint;
    return complaint;
  }

  // The process number keeps test processes that run side by side apart. The two paths below are
  // built from this one, so it has to stay first.
  std::filesystem::path folder_ = testing::TempDir() + "quillon-art-" + std::to_string(getpid());
  std::filesystem::path art_ = folder_ / "art";
  std::filesystem::path atlas_ = folder_ / "test.atlas";
};

}  // namespace

TEST_F(ArtBakerTest, MakesEachViewASpriteAndKeepsWhatReachesOutOfIt) {
  Put("button.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 200" data-border="4">
      <view id="red" viewBox="60 60 20 10"/>
      <view id="shade" viewBox="260 60 20 10" data-border="1 2 3 4"/>
      <rect x="60" y="60" width="20" height="16" fill="#f00"/>
      <rect x="262" y="60" width="8" height="10" fill="#fff" fill-opacity=".5"/></svg>)");
  // Half a pixel per unit: 30 units across become 15 pixels, while the drawn size stays in units.
  Put("sky.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 40" data-pixels-per-unit=".5">
      <rect width="30" height="40" fill="#00f"/></svg>)");
  ASSERT_EQ(Bake(), "");
  Atlas atlas(atlas_);
  // Two emoji, two views and the sky. The button drawing has views, so it adds no sprite of its
  // own.
  ASSERT_EQ(atlas.Sprites().size(), 5u);

  const Sprite& red = *atlas.Find("button/red");
  EXPECT_EQ(red.Size, Vec2(20, 10));
  // The view ends at y = 70 and the rectangle at 76. Sprites count upwards from the lower edge, so
  // the drawing starts at -6 and is 16 high.
  EXPECT_EQ(red.Drawn, (Rect{0, -6, 20, 16}));
  // The view names no border and takes the 4 of the whole drawing.
  EXPECT_EQ(red.Border, (SpriteBorder{4, 4, 4, 4}));
  EXPECT_EQ(red.Pixels.Pixels[0], 0xFFFF0000);

  const Sprite& shade = *atlas.Find("button/shade");
  EXPECT_EQ(shade.Drawn, (Rect{2, 0, 8, 10}));
  // Four numbers go top, right, bottom, left, as in CSS.
  EXPECT_EQ(shade.Border, (SpriteBorder{.Left = 4, .Bottom = 3, .Right = 2, .Top = 1}));
  // White at half opacity, with the colour already multiplied by alpha.
  EXPECT_EQ(shade.Pixels.Pixels[0], 0x80808080);

  const Sprite& sky = *atlas.Find("sky");
  EXPECT_EQ(sky.Drawn, (Rect{0, 0, 30, 40}));
  EXPECT_EQ(sky.Pixels.Width, 15);
  EXPECT_EQ(atlas.Find("face/fox")->Size, atlas.Find("icon/shield")->Size);
}

TEST_F(ArtBakerTest, TakesLayersApartAndMakesSnapshotsOfThem) {
  Put("doll.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -100 100 100" data-layered="true"
      data-pixels-per-unit="1">
      <view id="icon" viewBox="-10 -60 20 20" data-width="40" data-shows="hat coat"/>
      <g id="coat"><g id="lining"><rect x="-20" y="-50" width="40" height="40" fill="#f00"/></g></g>
      <g id="scarf"><rect x="-50" y="-100" width="100" height="100" fill="#0f0"/></g>
      <g id="hat"><rect x="-10" y="-70" width="20" height="30" fill="#00f"/></g></svg>)");
  ASSERT_EQ(Bake(), "");
  Atlas atlas(atlas_);
  // Only the outer groups are layers; a group inside one is just part of it.
  EXPECT_FALSE(atlas.Find("doll/lining"));

  const Sprite& coat = *atlas.Find("doll/coat");
  EXPECT_EQ(coat.Size, Vec2(100, 100));
  // Measured from the lower left corner of the view box, (-50, 0): the left edge at -20 gives 30,
  // the lower edge at -10 gives 10.
  EXPECT_EQ(coat.Drawn, (Rect{30, 10, 40, 40}));
  // The middle of the coat's top row, at (0, -50), where scarf and hat both lie over it in the
  // drawing.
  EXPECT_EQ(coat.Pixels.Pixels[20], 0xFFFF0000) << "nothing of the layers above";

  const Sprite& icon = *atlas.Find("doll/icon");
  EXPECT_EQ(icon.Drawn, (Rect{0, 0, 40, 40}));
  // The icon has two pixels per unit of its view. Row 19 is still above the coat's edge at y = -50
  // and shows the hat; row 20 is the first with both. The order in `data-shows` decides there, not
  // that of the drawing.
  EXPECT_EQ(icon.Pixels.Pixels[19 * 40], 0xFF0000FF);
  EXPECT_EQ(icon.Pixels.Pixels[20 * 40], 0xFFFF0000) << "the later one lies in front";
}

TEST_F(ArtBakerTest, BakingAgainFollowsEveryChangeAndMendsADamagedAtlas) {
  auto square = [](const std::string& color) {
    return "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 8 8'><path d='M0 0h8v8h-8z' fill='" + color +
           "'/></svg>";
  };
  auto colorOf = [&](std::string_view name) {
    Atlas atlas(atlas_);
    // 0 stands for a missing sprite; the opaque colours used here never give it.
    return atlas.Find(name) ? atlas.Find(name)->Pixels.Pixels[0] : 0;
  };
  for (std::string file : {"changed.svg", "gone.svg", "kept.svg"}) Put(file, square("#f00"));
  ASSERT_EQ(Bake(), "");

  Put("changed.svg", square("#00f"));
  // Renaming leaves the file's modification time alone, so only the names tell of this change.
  std::filesystem::rename(art_ / "gone.svg", art_ / "moved.svg");
  for (bool isDamaged : {false, true}) {
    // No drawing has changed since the first round, so the cut-off atlas alone must bring about a
    // new one.
    if (isDamaged) std::filesystem::resize_file(atlas_, 900);
    ASSERT_EQ(Bake(), "");
    EXPECT_EQ(colorOf("changed"), 0xFF0000FF);
    EXPECT_EQ(colorOf("kept"), 0xFFFF0000);
    EXPECT_EQ(colorOf("moved"), 0xFFFF0000);
    EXPECT_EQ(colorOf("gone"), 0u);
  }
}

TEST_F(ArtBakerTest, NamesTheFaultyFileAndMakesNoAtlas) {
  const std::string open = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200">)";
  const std::string square = R"(<rect x="60" y="60" width="80" height="80"/>)";
  // File, content and a part of the expected complaint. The border of 41 fails because 41 from
  // both sides makes 82, more than the view's 80.
  const std::tuple<std::string, std::string, std::string> faults[] = {
      {"a.svg", open + square, "a.svg"},
      {"a.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\">" + square + "</svg>", "a.svg: needs viewBox"},
      {"a.svg", open + "</svg>", "a shows nothing"},
      {"a.svg", open + "<view id='b' viewBox='60 60 20 80'/>" + square + "</svg>", "a.svg: a/b is cut"},
      {"a.svg", open + "<view id='b' viewBox='60 60 80'/>" + square + "</svg>", "a.svg: viewBox=\"60 60 80\""},
      {"a.svg", open + "<view viewBox='60 60 80 80'/>" + square + "</svg>", "a.svg: has a view without an id"},
      {"a.svg", open + "<view id='b' viewBox='60 60 80 80' data-border='41'/>" + square + "</svg>", "does not fit"},
      {"emoji.json", R"({"face/a": "A"})", "emoji.json: the emoji font has no single picture for face/a"},
      {"emoji.json", R"({"face/a": "🦊🦊"})", "emoji.json: the emoji font has no single picture for face/a"},
      {"emoji.json", R"({"face/a": "🦊", "face/a": "🐼"})", "two pictures named face/a"},
      {"emoji.json", R"({"face/a": 3})", "emoji.json"},
  };
  for (const auto& [file, text, complaint] : faults) {
    // Both sources are made good again first, so each round has just the one fault.
    Put("a.svg", open + square + "</svg>");
    Put("emoji.json", "{}");
    Put(file, text);
    std::string heard = Bake();
    EXPECT_NE(heard.find(complaint), std::string::npos) << text << "\n" << heard;
    // No bake in this test succeeds, so an atlas here could only come from a faulty one.
    EXPECT_FALSE(std::filesystem::exists(atlas_));
  }
}

}  // namespace quillon
