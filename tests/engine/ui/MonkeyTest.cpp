/*
 * Throws random input at a sheet of scroll views, pages and controls, then checks that it has come
 * to rest and still works. The test builds the sheet from a string, gives its recycling list a
 * source of rows and lets the monkey act once before each frame. Touches, keys and the wheel go
 * through the static Input, while the buttons in the rows rebuild the list from within their own
 * clicks. What the monkey does is drawn from one seeded generator, so a failing seed can be run
 * again.
 */
#include <map>

#include "engine/core/Random.h"
#include "engine/ui/PointerTest.h"
#include "engine/ui/Selection.h"
#include "engine/ui/arranging/Pager.h"
#include "engine/ui/arranging/RecyclingScrollView.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/InputField.h"

namespace quillon {
namespace {

/// Gives a list rows with a button each, which takes its row's list apart or away.
class MonkeyRows : public Component, public RowSource {
 public:
  // The row is a copy of the inactive template "Row", so the copy has to be switched on. Nothing
  // is pooled here: ReturnObject destroys what this makes.
  Object* GetObject(int) override {
    Object& row = Instantiate(*Owner().FindChild("Row"));
    row.SetActive(true);
    return &row;
  }
  void ReturnObject(Object& row) override { row.Destroy(); }
  void ProvideData(Object& row, int index) override {
    Button& button = *row.Get<Button>();
    button.Clicked.Add([this, index] { OnRowClicked(index); }, this);
  }
  // Heights go 60, 100, 140 and round again: row 4 gets 60 + 4 % 3 * 40 = 100.
  Vec2 GetItemSize(int index) override { return {0, float(60 + index % 3 * 40)}; }
  Vec2 GetItemsSizeUntil(int) override { return {}; }

 private:
  void OnRowClicked(int index) {
    // The index picks one way: 8 scrolls to row 56, 5 refills from row 5, 6 leaves 94 rows, 7
    // jumps to row 7. The call comes from a button in this very list, so a row can be given back
    // and destroyed while its click is still being handled.
    RecyclingScrollView& list = *Owner().Get<RecyclingScrollView>();
    if (index % 4 == 0) list.ScrollToRow(index * 7 % 100, 0.3f);
    if (index % 4 == 1) list.Refill(index);
    if (index % 4 == 2) list.TotalCount = 100 - index, list.Refresh();
    if (index % 4 == 3) list.JumpToRow(index, RowAt::Middle);
  }
};

constexpr std::string_view everything = R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
  { "name": "Home", "rect": { "size": [1000, 1000], "at": [0, 400] }, "Image": {}, "Mask": {},
    "ScrollView": { "Content": "Pages" }, "Pager": {}, "children": [
    { "name": "Pages", "rect": { "anchor": "stretch" }, "children": [
      { "name": "List", "rect": { "anchor": "stretch" }, "Image": {}, "Mask": {}, "MonkeyRows": {},
        "RecyclingScrollView": { "Content": "Rows", "Spacing": 5 }, "children": [
        { "name": "Rows", "rect": { "anchor": "stretch" } },
        { "name": "Row", "active": false, "rect": { "anchor": "stretch" }, "Image": {}, "Button": {} } ] },
      { "name": "Terms", "rect": { "anchor": "stretch" }, "Image": {}, "Mask": {},
        "ScrollView": { "Content": "Lines", "Bar": "Bar", "IsHorizontal": true }, "children": [
        { "name": "Lines", "rect": { "size": [2000, 3000], "anchor": "topLeft", "pivot": [0, 1] } },
        { "name": "Bar", "rect": { "anchor": "right", "size": [80, 900], "at": [-50, 0] }, "Image": {},
          "Slider": { "Direction": "Bottom", "Knob": "Knob" }, "children": [ { "name": "Knob", "Image": {} } ] } ] } ] } ] },
  { "name": "Form", "rect": { "size": [1000, 800], "at": [0, -550] }, "GridGroup": { "CellSize": [300, 150] }, "children": [
    { "name": "Play", "Image": {}, "Button": {}, "children": [ { "name": "Label", "Text": { "Content": "Play" } } ] },
    { "name": "a", "Image": {}, "Toggle": {} },
    { "name": "Tabs", "HorizontalGroup": {}, "children": [
      { "name": "b", "rect": {}, "Image": {}, "Toggle": { "IsOn": true } },
      { "name": "c", "rect": {}, "Image": {}, "Toggle": {} } ] },
    { "name": "Choice", "Image": {},
      "Dropdown": { "Entries": ["x", "y", "z"], "Label": "Label", "List": "List", "Row": "Entry" }, "children": [
      { "name": "Label", "Text": {} },
      { "name": "List", "active": false, "Canvas": { "OverridesSorting": true, "Order": 1 }, "TapReceiver": {}, "Image": {},
        "VerticalGroup": {}, "children": [
        { "name": "Entry", "active": false, "rect": { "size": [300, 50] }, "Image": {}, "Text": {} } ] } ] },
    { "name": "Name", "Image": {}, "InputField": { "Label": "Typed", "CharacterLimit": 50 }, "children": [
      { "name": "Typed", "rect": { "anchor": "stretch" }, "Text": { "Horizontal": "Left" } } ] },
    { "name": "Volume", "Image": {}, "Slider": {} } ] } ] })";

/// Does what no player would, with all five fingers at once.
class Monkey {
 public:
  Monkey(Object& sheet, std::uint64_t seed) : sheet_(sheet), random_(seed) {}

  void Act() {
    // A drawn finger that is up comes down somewhere; one that is down is lifted in one case of
    // four and otherwise moved. Int leaves out its upper bound, as the index in Hide relies on.
    int finger = random_.Int(0, 6);
    auto down = fingers_.find(finger);
    if (down == fingers_.end()) {
      fingers_[finger] = Anywhere();
      Input::Press(fingers_[finger], finger);
    } else if (random_.Int(0, 4) == 0) {
      Input::Release(down->second, finger);
      fingers_.erase(down);
    } else {
      // One move in ten leaps anywhere; the others go at most 60 along each axis and may leave the
      // screen. The braces draw x before y, so the order of the draws is fixed for a seed.
      down->second = random_.Int(0, 10) == 0 ? Anywhere() : down->second + Vec2{Way(), Way()};
      Input::Move(down->second, finger);
    }
    if (random_.Int(0, 10) == 0) Input::Type("monkey");
    if (random_.Int(0, 10) == 0) Input::PressKey(Key(random_.Int(int(Key::Enter), int(Key::SelectAll))));
    if (random_.Int(0, 20) == 0) Input::TurnWheel({Way() / 50, Way() / 50});
    if (random_.Int(0, 50) == 0) Hide();
    if (random_.Int(0, 200) == 0) View::SetScreen({random_.Float(300, 2000), random_.Float(300, 2000)});
    if (random_.Int(0, 200) == 0) LetGo();
  }
  void LetGo() {
    // Both records are emptied together: a finger kept here would next be moved or released,
    // though Input has let go of it.
    fingers_.clear();
    Input::LetGo();
  }

 private:
  Vec2 Anywhere() { return View::ScreenSize() * Vec2{random_.Float(), random_.Float()}; }
  float Way() { return random_.Float(-60, 60); }
  /// Switches something off, and on again when it comes by the next time.
  void Hide() {
    std::span<Object* const> pages = sheet_.FindChild("Home/Pages")->Children(),
                             form = sheet_.FindChild("Form")->Children();
    std::vector<Object*> all(pages.begin(), pages.end());
    all.insert(all.end(), form.begin(), form.end());
    Object& one = *all[std::size_t(random_.Int(0, int(all.size())))];
    one.SetActive(!one.IsSwitchedOn());
  }

  Object& sheet_;
  Random random_;
  // The fingers that are down, with the last place told to Input. A finger that is up has no
  // entry.
  std::map<int, Vec2> fingers_;
};

TEST_F(PointerTest, SurvivesAMonkey) {
  ComponentType::Register<MonkeyRows>();
  for (std::uint64_t seed = 1; seed <= 5; ++seed) {
    Object& sheet = Build(everything);
    RecyclingScrollView& list = *sheet.GetInChildren<RecyclingScrollView>();
    list.Source = list.Owner().Get<MonkeyRows>();
    list.TotalCount = 100;
    Monkey monkey(sheet, seed);
    for (int i = 0; i < 2'000; ++i) {
      monkey.Act();
      Step();
    }
    monkey.LetGo();
    for (Object* page : sheet.FindChild("Home/Pages")->Children()) page->SetActive(true);
    for (Object* control : sheet.FindChild("Form")->Children()) control->SetActive(true);
    // No act of the monkey releases a key, so Shift is let up here, before the ten seconds in
    // which everything settles.
    Input::ReleaseKey(Key::Shift);
    Step(600);

    // Everything has come to rest where it may, and works.
    for (ScrollView* view : World::FindAll<ScrollView>()) {
      EXPECT_FALSE(view->IsDragged()) << view->Describe() << seed;
      EXPECT_EQ(view->Velocity, Vec2{}) << view->Describe() << seed;
      Vec2 place = view->NormalizedPosition();
      EXPECT_TRUE(place.x >= -1e-3f && place.x <= 1.001f) << place.x << view->Describe() << seed;
      EXPECT_TRUE(place.y >= -1e-3f && place.y <= 1.001f) << place.y << view->Describe() << seed;
    }
    // The view is 1000 high and the lowest row takes 65 with its spacing, so about 17 rows fill it
    // at most. More than 20 would mean that rows aren't given back.
    EXPECT_LE(list.Content->Children().size(), 20u);
    int clicks = 0;
    Button& play = *sheet.FindChild("Form/Play")->Get<Button>();
    play.Clicked.Add([&] { ++clicks; });
    // Of these two taps just the one on Play may count, and it must count once.
    Tap({1, 1});
    Tap(MiddleOf(play.Owner()));
    EXPECT_EQ(clicks, 1) << seed;
    // FindAll looks through the whole world, so this sheet has to be gone before the next seed
    // builds its own.
    sheet.Destroy();
    Step();
  }
}

}  // namespace
}  // namespace quillon
