/*
 * Builds a small atlas file in memory, writes it to a temporary path and checks what Atlas makes
 * of it. One test reads it intact and compares the sprites, one spoils a single field at a time,
 * and one cuts the file at different lengths. A refused file shows itself as a std::runtime_error,
 * whose message FaultOfReading() returns for comparison.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <functional>

#include "engine/draw/Atlas.h"
#include "engine/draw/AtlasFile.h"

namespace quillon {
namespace {

/// A file with two pictures, of 2 × 1 and of 1 × 1 pixels, that each test may spoil before it is read.
class AtlasTest : public testing::Test {
 protected:
  // Has the layout of the file itself and is written byte for byte. Gap fills the space up to the
  // pixels at byte 256; First holds 16 numbers, or 64 bytes, of which button uses two, so Second
  // starts at 320.
  struct File {
    AtlasHeader Header{.Count = 2};
    std::array<AtlasEntry, 2> Entries;
    std::array<std::byte, 32> Gap{};
    std::array<std::uint32_t, 16> First{0xFF102030, 0x80402010};
    std::array<std::uint32_t, 1> Second{0xFFFFFFFF};
  };
  static_assert(offsetof(File, First) == 256 && offsetof(File, Second) == 320);

  // The entries must stay sorted by name, button before tile, or the reader refuses the file.
  AtlasTest() {
    file_.Entries[0] = {.Name = {"button"},
                        .Size = {4, 3},
                        .DrawnFrom = {-1, -2},
                        .Border = {1, 1, 2, 1},
                        .PixelsPerUnit = 0.5f,
                        .PixelWidth = 2,
                        .PixelHeight = 1,
                        .PixelsAt = offsetof(File, First)};
    file_.Entries[1] = {
        .Name = {"tile"}, .Size = {1, 1}, .PixelWidth = 1, .PixelHeight = 1, .PixelsAt = offsetof(File, Second)};
  }
  ~AtlasTest() override { std::filesystem::remove(path_); }

  // By default the file ends right behind the single pixel of tile, at 324 bytes. Each call
  // replaces the former file, and the stream is closed at the end of the statement, before an
  // Atlas opens it.
  void Write(std::size_t size = offsetof(File, Second) + sizeof(std::uint32_t)) {
    std::ofstream(path_, std::ios::binary).write(reinterpret_cast<const char*>(&file_), std::streamsize(size));
  }
  // An empty result means that the file was accepted, which makes the searches for a message below
  // fail as they should.
  std::string FaultOfReading() {
    try {
      Atlas atlas(path_);
    } catch (const std::runtime_error& error) {
      return error.what();
    }
    return {};
  }

  // The process id keeps test runs that go on side by side from overwriting each other's file.
  std::filesystem::path path_ = testing::TempDir() + "quillon-atlas-test-" + std::to_string(getpid());
  File file_;
};

}  // namespace

TEST_F(AtlasTest, FindsEachSpriteAsItWasWritten) {
  Write();
  Atlas atlas(path_);

  const Sprite* button = atlas.Find("button");
  ASSERT_TRUE(button);
  EXPECT_EQ(button->Size, Vec2(4, 3));
  // 2 × 1 pixels at 0.5 pixels per unit cover 4 × 2 units, starting at DrawnFrom.
  EXPECT_EQ(button->Drawn, (Rect{-1, -2, 4, 2}));
  EXPECT_EQ(button->Border, (SpriteBorder{1, 1, 2, 1}));
  EXPECT_EQ(button->Pixels.Width, 2);
  EXPECT_EQ(button->Pixels.Pixels[1], 0x80402010);
  ASSERT_TRUE(atlas.Find("tile"));
  EXPECT_EQ(atlas.Find("tile")->Pixels.Pixels[0], 0xFFFFFFFF);
  EXPECT_NE(atlas.Find("tile")->Pixels.Id, button->Pixels.Id);
  // The beginning of a name is no match, and zebra would sort behind the last entry.
  EXPECT_FALSE(atlas.Find("til"));
  EXPECT_FALSE(atlas.Find("zebra"));
}

TEST_F(AtlasTest, RefusesADamagedFileWithAMessageThatNamesIt) {
  // Each change breaks one rule: the name filled with x has no closing zero, a second row of tile
  // would need 8 bytes where 4 are left, pixels at byte 0 would lie in the header, and two equal
  // names count as not sorted.
  const std::pair<const char*, std::function<void(File&)>> faults[] = {
      {"no atlas", [](File& f) { f.Header.Mark[7] = '0'; }},
      {"cut off within its index", [](File& f) { f.Header.Count = 0xFFFFFFFF; }},
      {"damaged at picture 1", [](File& f) { f.Entries[1].Name.fill('x'); }},
      {"damaged at picture 0", [](File& f) { f.Entries[0].PixelWidth = -2; }},
      {"damaged at picture 0", [](File& f) { f.Entries[0].Border.Left = 3; }},
      {"damaged at picture 1", [](File& f) { f.Entries[1].Size.x = std::nanf(""); }},
      {"damaged at picture 1", [](File& f) { f.Entries[1].PixelsPerUnit = 0; }},
      {"pixels of tile are missing", [](File& f) { f.Entries[1].PixelHeight = 2; }},
      {"pixels of tile are missing", [](File& f) { f.Entries[1].PixelsAt = ~std::uint64_t(63); }},
      {"pixels of button are missing", [](File& f) { f.Entries[0].PixelsAt = 0; }},
      {"not sorted at button", [](File& f) { f.Entries[1].Name = f.Entries[0].Name; }},
  };
  File whole = file_;
  for (const auto& [message, spoil] : faults) {
    // Starts again from the intact file, so that faults do not add up and hide each other.
    file_ = whole;
    spoil(file_);
    Write();
    EXPECT_NE(FaultOfReading().find(message), std::string::npos) << message << " / " << FaultOfReading();
    EXPECT_NE(FaultOfReading().find(path_.string()), std::string::npos);
  }
}

// Nothing has been written yet at the first check. After that the file grows from 0 bytes to 10,
// too few for the header, and to 320, where just the pixel of tile is missing.
TEST_F(AtlasTest, RefusesAFileThatIsMissingOrCutOff) {
  EXPECT_NE(FaultOfReading().find("cannot be opened"), std::string::npos);
  Write(0);
  EXPECT_NE(FaultOfReading().find("empty"), std::string::npos);
  Write(10);
  EXPECT_NE(FaultOfReading().find("too short"), std::string::npos);
  Write(offsetof(File, Second));
  EXPECT_NE(FaultOfReading().find("pixels of tile are missing"), std::string::npos);
}

}  // namespace quillon
