/*
 * Checks which object hears of a press, click, drag, wheel turn or selection, and in which order.
 * Sheets are built from strings, and the ears on them append to one shared string. Input is fed,
 * Step carries it through Pointer::Dispatch, and Heard hands the string out and empties it, so
 * each comparison covers what came since the last one. Other tests ask DoubleClickGuard and
 * TapArea directly, or put real buttons under the same fingers.
 */
#include "engine/ui/PointerTest.h"

#include <unistd.h>

#include <fstream>

#include "engine/draw/AtlasFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DoubleClickGuard.h"
#include "engine/ui/FirstSight.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "engine/ui/TapArea.h"
#include "engine/ui/controls/Button.h"

namespace quillon {
namespace {

// The ears are made from the sheet's string and hold no reference to the test, so they share this
// with it. It outlives a single test, which is why SetUp clears it.
std::string heard;

/// Writes down what it hears, under its object's name.
class Ear : public Component {
 protected:
  void Hear(std::string_view what) { heard += JoinText(heard.empty() ? "" : " ", Owner().Name(), ":", what); }
};
class PressEar : public Ear, public TakesPress {
  void OnPress(const PointerEvent&) override { Hear("press"); }
  void OnRelease(const PointerEvent&) override { Hear("release"); }
};
class ClickEar : public Ear, public TakesClick {
  void OnClick(const PointerEvent&) override { Hear("click"); }
};
class DragEar : public Ear, public TakesDrag {
  void OnDragBegan(const PointerEvent&) override { Hear("begin"); }
  // Writes the finger and the rounded way across, as in 0+100. A drag straight up reads 0+0.
  void OnDrag(const PointerEvent& event) override { Hear(JoinText(event.Finger, "+", std::lround(event.Delta.x))); }
  void OnDragEnded(const PointerEvent&) override { Hear("end"); }
};
class WheelEar : public Ear, public TakesWheel {
  void OnWheel(const PointerEvent& event) override { Hear(JoinText("wheel", std::lround(event.Delta.y))); }
};
class SelectionEar : public Ear, public TakesSelection {
  void OnSelected() override { Hear("selected"); }
  void OnDeselected(SelectedBy by) override { Hear(by == SelectedBy::Pointer ? "left by pointer" : "left by code"); }
};

class PointerEventsTest : public PointerTest {
 protected:
  void SetUp() override {
    PointerTest::SetUp();
    ComponentType::Register<PressEar, ClickEar, DragEar, WheelEar, SelectionEar>();
    heard.clear();
  }
  static std::string Heard() { return std::exchange(heard, {}); }
};

// A screen of 1125 × 2000 with one list in its middle, in the list a row, on the row a badge.
std::string ListWith(std::string_view list, std::string_view row, std::string_view badge) {
  // Each argument is a run of fields that ends in a comma, or nothing, since another field follows
  // at each place where one is put in.
  return JoinText(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "List", "rect": { "size": [600, 600] }, "Image": {}, )",
                  list, R"("children": [
      { "name": "Row", "rect": { "size": [400, 100] }, "Image": {}, )",
                  row, R"("children": [
        { "name": "Badge", "rect": { "size": [100, 100] }, )",
                  badge, R"("Image": {} } ] } ] } ] })");
}
constexpr Vec2 middle{562, 1000};
constexpr const char *Presses = R"("PressEar": {}, )", *Clicks = R"("ClickEar": {}, )", *Drags = R"("DragEar": {}, )";

TEST_F(PointerEventsTest, GoToTheNearestThatTakesThem) {
  struct Case {
    std::string List, Row, Badge;
    Vec2 To;
    const char* Expected;
  };
  std::string both = JoinText(Presses, Clicks), all = JoinText(both, Drags);
  // The row reaches from 362.5 to 762.5 across and from 950 to 1050 up. So 190 to the right is
  // still on it and clicks, while 100 up has left it and clicks nothing, not even a list that
  // takes clicks. Where another object takes the drag, the row gets its release early and no
  // click; where the row takes the drag itself, it keeps its press and gets the click too.
  for (const Case& c : {
           Case{"", both, "", middle, "Row:press Row:release Row:click"},
           Case{"", Clicks, Presses, middle, "Badge:press Badge:release Row:click"},
           Case{both, both, "", middle + Vec2{10, 0}, "Row:press Row:release Row:click"},
           Case{"", both, "", middle + Vec2{190, 0}, "Row:press Row:release Row:click"},
           Case{"", both, "", middle + Vec2{0, 100}, "Row:press Row:release"},
           Case{both, both, "", middle + Vec2{0, 100}, "Row:press Row:release"},
           Case{Drags, both, "", middle + Vec2{100, 0}, "Row:press Row:release List:begin List:0+100 List:end"},
           Case{Drags, all, "", middle + Vec2{100, 0}, "Row:press Row:begin Row:0+100 Row:release Row:click Row:end"},
           Case{Drags, both, Drags, middle + Vec2{100, 0}, "Row:press Row:release Badge:begin Badge:0+100 Badge:end"},
       }) {
    Object& sheet = Build(ListWith(c.List, c.Row, c.Badge));
    // From the second case on the sheet appears in a running world, where a press that came at
    // once could be too early to count.
    Look();
    Press(middle);
    Move(c.To);
    Release(c.To);
    EXPECT_EQ(Heard(), c.Expected);
    sheet.Destroy();
    Step();
  }
}

TEST_F(PointerEventsTest, PassOverWhatIsTooNewToBeMeant) {
  Object& sheet = Build(ListWith(Drags, JoinText(Presses, Clicks), ""));
  Object& row = *sheet.FindChild("List/Row");
  Tap(middle);
  EXPECT_EQ(Heard(), "Row:press Row:release Row:click") << "it was there from the start";

  const auto comeBack = [&] { row.SetActive(false), row.SetActive(true); };
  struct Case {
    const char* Name;
    std::function<void()> Change;
    std::vector<double> Frames;  ///< that follow, up to the one that hears of the press
    bool IsMeant;
  };
  // The press is fed just before the last frame, so 20 frames or 0.33 seconds go before it in the
  // one, and 14 frames or 0.23 seconds in the other.
  const std::vector<double> third(21, 1.0 / 60), quarter(15, 1.0 / 60);
  // The uneven frames show which time counts. Neither a long first frame nor the long frame that
  // brings the press makes the row old enough, but a slow device does, with 0.6 seconds before the
  // press.
  for (const Case& c : {Case{"a quarter of a second", comeBack, quarter, false}, Case{"a third", comeBack, third, true},
                        Case{"a popup behind which it stood has gone", &FirstSight::BeginAnew, quarter, false},
                        Case{"a third after that", &FirstSight::BeginAnew, third, true},
                        Case{"its first picture took a second", comeBack, {1, 0.02, 0.02}, false},
                        Case{"the press came at the start of a slow frame", comeBack, {0.02, 0.02, 1}, false},
                        Case{"a slow device", comeBack, {0.2, 0.2, 0.2, 0.2}, true},
                        Case{"the window has another shape", [] { View::SetScreen({1125, 2001}); }, quarter, false}}) {
    SCOPED_TRACE(c.Name);
    // With the scale at zero, the age of what is seen has to be measured in time that the scale
    // doesn't touch.
    Time::SetScale(0);  // as behind an ad
    c.Change();
    for (std::size_t i = 0; i < c.Frames.size(); i++) {
      if (i + 1 == c.Frames.size()) Input::Press(middle);
      Step(1, c.Frames[i]);
    }
    Look();
    Release(middle);
    EXPECT_EQ(Heard(), c.IsMeant ? "Row:press Row:release Row:click" : "") << "the press counts, not the release";
    Time::SetScale(1);
  }

  // The row is new but the list behind it isn't, so the list gets the drag while the row stays
  // silent.
  comeBack();
  Press(middle);
  Move(middle + Vec2{0, 100});
  Release(middle + Vec2{0, 100});
  EXPECT_EQ(Heard(), "List:begin List:0+0 List:end") << "a list can be drawn by what is new";
}

TEST_F(PointerEventsTest, TheSecondOfADoubleClickReachesOnlyWhatTheFirstDid) {
  DoubleClickGuard guard;
  std::uint32_t time = 0;
  // A click comes 100 after the last release and is lifted 50 later, at the same place each time.
  // So the answer turns on the kind of click and on what lies there.
  const auto click = [&](DoubleClickGuard::Click which) {
    const bool counts = guard.Admits(middle, which, time += 100);
    guard.Release(middle, time += 50);
    return counts;
  };
  using enum DoubleClickGuard::Click;
  EXPECT_TRUE(click(First));

  Build(ListWith("", Clicks, ""));
  Step();
  // The sheet built since the first click has changed what lies at this place, so the repeated
  // click is refused. The two after it count, as nothing changes between them.
  EXPECT_FALSE(click(Repeated)) << "the first has filled the tray, and a price lies there now";
  EXPECT_TRUE(click(Repeated)) << "who goes on clicking means it";
  EXPECT_TRUE(click(Repeated)) << "an arrow that turns pages";

  Object& popup = Build(ListWith("", Clicks, ""));
  Step();
  EXPECT_FALSE(click(Repeated)) << "the button has opened a popup";
  popup.Destroy();
  Step();
  EXPECT_TRUE(click(First));

  Pointer::Nearest<TakesClick>(Pointer::ObjectAt(middle))->Destroy();
  Step();
  EXPECT_FALSE(click(Repeated)) << "the button has gone, and the board lies open";
}

TEST_F(PointerEventsTest, LoseNoFastGesture) {
  Build(ListWith(Drags, JoinText(Presses, Clicks), ""));
  // Both are fed before a frame runs, so press and release wait for dispatch together, and neither
  // may swallow the other.
  Input::Press(middle);
  Input::Release(middle);
  Step(2);
  EXPECT_EQ(Heard(), "Row:press Row:release Row:click");

  // The move and the release reach the list as one drag measured from the press: 90, not 50 and
  // then 40.
  Input::Press(middle);
  Input::Move(middle + Vec2{50, 0});
  Input::Release(middle + Vec2{90, 0});
  Step(2);
  EXPECT_EQ(Heard(), "Row:press Row:release List:begin List:0+90 List:end");

  // The window lost the finger: nothing is tapped or dragged away.
  Press(middle);
  Input::LetGo();
  Step();
  EXPECT_EQ(Heard(), "Row:press Row:release");
}

TEST_F(PointerEventsTest, FollowEachFingerOnItsOwn) {
  Build(ListWith(Drags, JoinText(Presses, Clicks), Drags));
  // Off the badge, whose edge lies 50 from the middle, but still on the row, whose edge lies 200
  // away.
  Vec2 beside = middle + Vec2{150, 0};
  Press(middle, 3);
  Press(beside, 7);
  Move(middle + Vec2{20, 0}, 3);
  Release(middle + Vec2{20, 0}, 3);
  EXPECT_EQ(Heard(), "Row:press Row:press Row:release Badge:begin Badge:3+20 Badge:end");
  Press(middle, 4);
  Release(beside, 7);
  EXPECT_EQ(Heard(), "Row:press Row:release Row:click");
  Release(middle, 4);
  EXPECT_EQ(Heard(), "Row:release Row:click");
}

TEST_F(PointerEventsTest, PassOverWhatIsHiddenOrDying) {
  Object& sheet = Build(ListWith(Presses, JoinText(Presses, Clicks, R"("DragEar": { "enabled": false }, )"), ""));
  Object& row = *sheet.FindChild("List/Row");
  Press(middle);
  row.SetActive(false);
  Release(middle);
  EXPECT_EQ(Heard(), "Row:press");
  // With the row switched off the list takes this press, and keeps it: the row's return doesn't
  // draw the release to itself.
  Press(middle);
  EXPECT_EQ(Heard(), "List:press");
  row.SetActive(true);
  Release(middle);
  EXPECT_EQ(Heard(), "List:release");

  // The row has just come back, and has to be seen for a while before it can take a press.
  Look();
  Press(middle);
  row.Destroy();
  Release(middle);
  Tap(middle);
  EXPECT_EQ(Heard(), "Row:press List:press List:release");
}

TEST_F(PointerEventsTest, ReachOnlyWhatCanBeSeenAndTapped) {
  // The mask ends 100 from the middle, so at 150 Wide is there but cut off. Turned by 90 degrees,
  // the strip of 400 × 20 stands upright from 300 to 700 above the middle: 690 hits it, and 190 to
  // the side misses. Flat comes last and lies over the middle too, but scaled to nothing it takes
  // no press.
  Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "Window", "rect": { "size": [200, 200] }, "Mask": {}, "children": [
      { "name": "Wide", "rect": { "size": [600, 100] }, "Image": {}, "PressEar": {} } ] },
    { "name": "Turned", "rect": { "size": [400, 20], "at": [0, 500] }, "turn": 90, "Image": {}, "WheelEar": {} },
    { "name": "Flat", "scale": 0, "Image": {}, "PressEar": {} } ] })");
  Tap(middle);
  Tap(middle + Vec2{150, 0});
  EXPECT_EQ(Heard(), "Wide:press Wide:release");
  EXPECT_TRUE(Pointer::IsOverInterface(middle + Vec2{0, 690}));
  EXPECT_FALSE(Pointer::IsOverInterface(middle + Vec2{190, 500}));

  Input::MoveMouse(middle + Vec2{0, 690});
  Input::TurnWheel({0, 2});
  Step(2);
  EXPECT_EQ(Heard(), "Turned:wheel2");

  // Without its receiver the sheet is out of reach at once, with no frame in between.
  sheet.Get<TapReceiver>()->Remove();
  EXPECT_FALSE(Pointer::IsOverInterface(middle));
}

TEST_F(PointerEventsTest, SelectTheNearestOrNothing) {
  Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "Left", "rect": { "size": [100, 100], "at": [-200, 0] }, "Image": {}, "SelectionEar": {},
      "PressEar": {} },
    { "name": "Right", "rect": { "size": [100, 100], "at": [200, 0] }, "Image": {}, "SelectionEar": {} } ] })");
  Object &left = *sheet.FindChild("Left"), &right = *sheet.FindChild("Right");
  Tap(MiddleOf(left));
  EXPECT_EQ(Heard(), "Left:selected Left:press Left:release");
  Tap(MiddleOf(left));
  EXPECT_EQ(Heard(), "Left:press Left:release");
  Tap(MiddleOf(right));
  EXPECT_EQ(Heard(), "Left:left by pointer Right:selected");
  Tap({1, 1});
  EXPECT_EQ(Heard(), "Right:left by pointer");
  EXPECT_EQ(Selection::Current(), nullptr);

  Selection::Set(&left);
  Selection::Set(&right);
  EXPECT_EQ(Heard(), "Left:selected Left:left by code Right:selected");
  // Switching off the selected object clears the selection at once, before a frame has run.
  right.SetActive(false);
  EXPECT_EQ(Selection::Current(), nullptr);
}

TEST_F(PointerEventsTest, FindsAreasOfTheWorld) {
  // The scale doubles places and sizes: b stands at 3 and is 4 wide, so it covers 1 to 5 across.
  // The center of d is moved up to 2, and c is switched off.
  Object& tiles = Build(R"({ "name": "Tiles", "scale": 2, "children": [
    { "name": "a", "at": [1, 0], "TapArea": {} },
    { "name": "b", "at": [1.5, 0], "TapArea": { "Size": [2, 1] } },
    { "name": "c", "at": [1, 0], "active": false, "TapArea": {} },
    { "name": "d", "at": [1, 0], "TapArea": { "Center": [0, 1] } },
    { "name": "e", "at": [1, 0], "TapArea": {} } ] })");
  // There is room for two. At (2, 0) lie a, b and e, so e is left out until a has gone.
  std::array<TapArea*, 2> found;
  auto at = [&](Vec2 point) {
    std::string names;
    for (std::size_t i = 0, count = TapArea::FindAt(point, found); i < count; ++i) names += found[i]->Owner().Name();
    return names;
  };
  EXPECT_EQ(at({2, 0}), "ab");
  EXPECT_EQ(at({2, 2}), "d");
  EXPECT_EQ(at({4, 0.9f}), "b");
  EXPECT_EQ(at({0, 0}), "");
  tiles.FindChild("a")->Destroy();
  EXPECT_EQ(at({2, 0}), "be");
}

TEST_F(PointerTest, ButtonsClickUnlessTheyAreSwitchedOff) {
  Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "Play", "rect": { "size": [300, 100] }, "Image": {}, "Button": {}, "children": [
      { "name": "Label", "Text": { "Content": "Play" } } ] } ] })");
  Button& play = *sheet.GetInChildren<Button>();
  int clicks = 0;
  play.Clicked.Add([&] { ++clicks; });
  Tap(middle);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(Selection::Current(), &play.Owner());
  play.IsClickable = false;
  Tap(middle);
  EXPECT_EQ(clicks, 1);
  play.IsClickable = true;

  // The listener lasts as long as this object. The earlier one is removed first, so the next tap
  // makes 1 + 10 = 11, not 12.
  Object& mortal = Build(R"({ "name": "Listener" })");
  play.Clicked.RemoveListeners();
  play.Clicked.Add([&] { clicks += 10; }, mortal);
  Tap(middle);
  EXPECT_EQ(clicks, 11);
  mortal.Destroy();
  Step();
  Tap(middle);
  EXPECT_EQ(clicks, 11);
}

/// Art of two pictures: a face, and the same when it is pressed.
class ButtonFaceTest : public PointerTest {
 protected:
  void SetUp() override {
    PointerTest::SetUp();
    struct {
      AtlasHeader Header{.Count = 2};
      std::array<AtlasEntry, 2> Entries;
      std::array<std::uint32_t, 8> Gap{};
      std::uint32_t Pixel = 0xFFFFFFFF;
    } file;
    constexpr std::uint64_t pixelsAt = 256;
    // Both entries point at the same bytes, so the two pictures share their pixels and are told
    // apart by name.
    file.Entries[0] = {.Name = {"go"}, .Size = {1, 1}, .PixelWidth = 1, .PixelHeight = 1, .PixelsAt = pixelsAt};
    file.Entries[1] = {.Name = {"go-pressed"}, .Size = {1, 1}, .PixelWidth = 1, .PixelHeight = 1, .PixelsAt = pixelsAt};
    // The stream is a temporary that closes at the end of this statement, so the bytes are in the
    // file before Art opens it.
    std::ofstream(path_, std::ios::binary).write(reinterpret_cast<const char*>(&file), sizeof file);
    Art::Open(path_);
  }
  void TearDown() override {
    // The objects of the test go while the art is still open, as their images point to its
    // sprites. The file is removed after the art is closed.
    PointerTest::TearDown();
    Art::Close();
    std::filesystem::remove(path_);
  }

  std::filesystem::path path_ = testing::TempDir() + "quillon-button-test-" + std::to_string(getpid());
};

TEST_F(ButtonFaceTest, SinksUnderTheFingerWithAllThatStandsOnIt) {
  Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "Go", "rect": { "size": [300, 100] }, "Image": { "Sprite": "go" }, "Button": {}, "children": [
      { "name": "Label", "rect": { "size": [10, 10] } }, { "name": "Icon", "rect": { "size": [10, 10] } } ] } ] })");
  Object& button = *sheet.FindChild("Go");
  Transform &label = button.FindChild("Label")->Place(), &icon = button.FindChild("Icon")->Place();
  // Keeps the address and not the text, so that the checks below can tell that the very same
  // sprite is back.
  const std::string* face = &button.Get<Image>()->Sprite->Name;
  Press(middle);
  EXPECT_EQ(button.Get<Image>()->Sprite->Name, "go-pressed");
  EXPECT_EQ(label.AnchoredPosition().y, -10);
  // The icon is moved by other code while the button is down. On release the label goes back to 0,
  // but the icon stays at (30, 0): the button may not push it up by 10 or return it to its old
  // place.
  icon.SetAnchoredPosition({30, 0});
  Release(middle);
  EXPECT_EQ(&button.Get<Image>()->Sprite->Name, face);
  EXPECT_EQ(label.AnchoredPosition().y, 0);
  EXPECT_EQ(icon.AnchoredPosition(), (Vec2{30, 0}));

  // Hidden under the finger, it comes back as it was.
  Press(middle);
  button.SetActive(false);
  Release(middle);
  button.SetActive(true);
  EXPECT_EQ(&button.Get<Image>()->Sprite->Name, face);
  EXPECT_EQ(label.AnchoredPosition().y, 0);
}

}  // namespace
}  // namespace quillon
