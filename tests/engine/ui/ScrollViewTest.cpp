/*
 * Drags, swipes and turns the wheel over scroll views, pagers and recycling lists, and checks
 * where their content comes to stand. Three fixtures work on small sheets around the middle of the
 * screen, and each adds a way to read the result: Scrolled gives the content's offset, Shown the
 * page in the middle, Seen the rows with their places. The first move of a finger begins a drag
 * but scrolls nothing, which is why many drags start with 20 that aren't counted. The tables for
 * the pager and the recycling list carry their state on from case to case.
 */
#include "engine/ui/Image.h"
#include "engine/ui/PointerTest.h"
#include "engine/ui/arranging/Pager.h"
#include "engine/ui/arranging/RecyclingScrollView.h"
#include "engine/ui/arranging/ScrollView.h"
#include "engine/ui/controls/Button.h"

namespace quillon {
namespace {

constexpr Vec2 middle{562, 1000};

class ScrollViewTest : public PointerTest {
 protected:
  /// A window of 400 × 400 onto a sheet of 400 × 1000.
  ScrollView& BuildList(std::string_view fields = "") {
    // The fields go in right behind Content, so they must begin with a comma.
    Object& sheet = Build(JoinText(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
      { "name": "List", "rect": { "size": [400, 400] }, "Mask": {}, "Image": {},
        "ScrollView": { "Content": "Lines")",
                                   fields, R"( }, "children": [
        { "name": "Lines", "rect": { "anchor": "stretchTop", "pivot": [0.5, 1], "size": [0, 1000] } } ] } ] })"));
    return *sheet.GetInChildren<ScrollView>();
  }
  // Zero at the top of the content and 600 at its end, as 1000 less the view's 400 can go by.
  static float Scrolled(const ScrollView& list) { return list.Content->Place().AnchoredPosition().y; }
};

TEST_F(ScrollViewTest, FollowsTheFingerAndGlidesToAStop) {
  ScrollView& list = BuildList();
  Press(middle);
  Move(middle + Vec2{0, 20});
  EXPECT_EQ(Scrolled(list), 0);  // the way of a trembling hand isn't made up for
  // Five moves of 15 make the 75. At 60 frames a second that would be a speed of 900, of which the
  // check below asks for 550 to 850.
  for (int i = 1; i <= 5; ++i) Move(middle + Vec2{0, 20 + float(i) * 15});
  EXPECT_NEAR(Scrolled(list), 75, 0.1f);
  Release(middle + Vec2{0, 95});
  EXPECT_GT(Scrolled(list), 75);
  EXPECT_NEAR(list.Velocity.y, 700, 150);
  Step(600);
  float rest = Scrolled(list);
  EXPECT_GT(rest, 200);
  EXPECT_LE(rest, 600);
  EXPECT_EQ(list.Velocity, Vec2{});

  // A finger that rests before it lifts lets nothing glide, and one that comes down stops what glides.
  list.SetValue(1);
  Press(middle);
  // This move begins the drag and its 100 are lost; the next one scrolls 100. Twenty frames at
  // rest then take the speed out, so the release adds nothing.
  Move(middle + Vec2{0, 100});
  Move(middle + Vec2{0, 200});
  Step(20);
  Release(middle + Vec2{0, 200});
  Step(60);
  EXPECT_NEAR(Scrolled(list), 100, 1);
  list.Velocity = {0, 1000};
  Step();
  Press(middle);
  float stopped = Scrolled(list);
  Step(10);
  EXPECT_EQ(Scrolled(list), stopped);
  Release(middle);
}

TEST_F(ScrollViewTest, ATapThatStopsItClicksNothing) {
  ScrollView& list = BuildList();
  list.Content->Add<Image>();
  int clicks = 0;
  list.Content->Add<Button>().Clicked.Add([&] { ++clicks; });
  list.Velocity = {0, 1000};
  Step();
  // The first tap finds the list gliding and just stops it; the second finds it at rest and
  // clicks.
  for (int expected : {0, 1}) {
    Press(middle);
    Release(middle);
    EXPECT_EQ(clicks, expected);
  }
}

TEST_F(ScrollViewTest, EndsWhereItsContentEnds) {
  struct Case {
    const char* Fields;
    float Way, Dragged, Rest;
  };
  // Drawn 200 beyond either end, an elastic list gives way by 86: to -86 at the top, and to 600 +
  // 86 at the bottom for a way of 800. One that isn't elastic stops dead at 0 or 600. Inertia is
  // off in the cases that scroll, so that a glide can't blur where they come to rest.
  for (const Case& c : {
           Case{R"(, "HasInertia": false)", -200, -86, 0},
           Case{R"(, "HasInertia": false, "IsElastic": false)", -200, 0, 0},
           Case{R"(, "HasInertia": false, "IsElastic": false)", 900, 600, 600},
           Case{R"(, "HasInertia": false)", 800, 686, 600},
           Case{R"(, "IsVertical": false)", 200, 0, 0},
           Case{R"(, "enabled": false)", 200, 0, 0},
       }) {
    ScrollView& list = BuildList(c.Fields);
    Press(middle);
    // The first 20 go the same way as the rest and just begin the drag, so that Way counts in
    // full: for -200 the finger ends at -220.
    Move(middle + Vec2{0, std::copysign(20.f, c.Way)});
    Vec2 end = middle + Vec2{0, std::copysign(20.f, c.Way) + c.Way};
    Move(end);
    EXPECT_NEAR(Scrolled(list), c.Dragged, 1) << c.Fields << c.Way;
    Release(end);
    Step(100);
    EXPECT_NEAR(Scrolled(list), c.Rest, 0.01f) << c.Fields << c.Way;
    list.Owner().Parent()->Destroy();
    Step();
  }
}

TEST_F(ScrollViewTest, KnowsItsPlace) {
  // Sideways scrolling is allowed, but the content is as wide as the view, so x stays 0 whatever
  // is set.
  ScrollView& list = BuildList(R"(, "IsHorizontal": true)");
  EXPECT_EQ(list.NormalizedPosition(), (Vec2{0, 1}));
  list.SetNormalizedPosition({0.5f, 0.25f});
  EXPECT_EQ(list.NormalizedPosition(), (Vec2{0, 0.25f}));
  // A value of 1 is the top, so 0.25 has three quarters of 600 scrolled by: 450. One notch of the
  // wheel takes 120 off that, and ten more would take 1200 but end at 0.
  EXPECT_NEAR(Scrolled(list), 450, 1e-3);

  Input::MoveMouse(middle);
  Input::TurnWheel({0, 1});
  Step(2);
  EXPECT_NEAR(Scrolled(list), 330, 1e-3);
  Input::TurnWheel({0, 10});
  Step(2);
  EXPECT_NEAR(Scrolled(list), 0, 1e-3);

  // What is shorter than the view stays at its top.
  list.Content->Place().SetSize({400, 100});
  list.SetNormalizedPosition({0, 0});
  Step(10);
  EXPECT_EQ(Scrolled(list), 0);
}

TEST_F(ScrollViewTest, TakesDragsFromOthersOnlyWithABeginning) {
  ScrollView& list = BuildList();
  // The handlers are called directly, with no Input behind them. A drag that had no beginning
  // moves nothing, nor does one that began while the list was locked, even after it is unlocked.
  PointerEvent event{2, middle, middle, {}};
  list.OnDrag(event);
  list.OnDragEnded(event);
  list.IsLocked = true;
  list.OnDragBegan(event);
  event.Position.y += 100;
  list.OnDrag(event);
  list.IsLocked = false;
  list.OnDrag(event);
  EXPECT_EQ(Scrolled(list), 0);
  list.OnDragBegan(event);
  event.Position.y += 100;
  // Finger 3 has begun nothing, so its drag is passed over and doesn't disturb that of finger 2.
  list.OnDrag({3, middle, {}, {}});
  list.OnDrag(event);
  EXPECT_NEAR(Scrolled(list), 100, 1e-3);
  list.IsLocked = true;  // in the middle of a drag: the finger has lost it
  event.Position.y += 100;
  list.OnDrag(event);
  list.IsLocked = false;
  list.OnDrag(event);
  EXPECT_NEAR(Scrolled(list), 100, 1e-3);
}

TEST_F(ScrollViewTest, MovesWithItsBar) {
  Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "List", "rect": { "size": [400, 400] }, "ScrollView": { "Content": "Lines", "Bar": "Bar" }, "children": [
      { "name": "Lines", "rect": { "anchor": "stretchTop", "pivot": [0.5, 1], "size": [0, 1000] } } ] },
    { "name": "Bar", "rect": { "size": [20, 400], "at": [300, 0] }, "Image": {},
      "Slider": { "Direction": "Top", "Knob": "Knob" }, "children": [
      { "name": "Knob", "rect": { "size": [20, 40] }, "Image": {} } ] } ] })");
  ScrollView& list = *sheet.GetInChildren<ScrollView>();
  Object& knob = *sheet.FindChild("Bar/Knob");
  Step();
  // The bar reaches from 800 to 1200, and at the value 1 the knob's middle stands on its upper
  // end.
  EXPECT_NEAR(MiddleOf(knob).y, 1200, 1);
  Press(MiddleOf(knob) + Vec2{0, -10});  // taken beside its middle it doesn't jump
  EXPECT_NEAR(MiddleOf(knob).y, 1200, 1);
  // The knob was taken 10 below its middle and keeps that distance: the finger goes to 1090 and
  // the middle to 1100, which is 300 of 400, or 0.75. A quarter of 600 is then scrolled.
  Move(MiddleOf(knob) + Vec2{0, -110});
  EXPECT_NEAR(list.GetValue(), 0.75f, 1e-3);
  EXPECT_NEAR(Scrolled(list), 150, 0.1f);
  Release(MiddleOf(knob));
  // A tap on the bar away from the knob brings the knob there: 100 of 400 is 0.25, so three
  // quarters of 600 are scrolled.
  Tap({862, 900});
  EXPECT_NEAR(Scrolled(list), 450, 0.1f);
}

// Pages.

class PagerTest : public PointerTest {
 protected:
  void SetUp() override {
    PointerTest::SetUp();
    sheet_ = &Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
      { "name": "Home", "rect": { "size": [800, 1000] }, "Image": {}, "ScrollView": { "Content": "Pages" }, "Pager": {},
        "children": [ { "name": "Pages", "rect": { "anchor": "stretch" }, "children": [
          { "name": "a", "rect": { "anchor": "stretch" }, "Image": {}, "ScrollView": { "Content": "Lines" },
            "children": [ { "name": "Lines", "rect": { "anchor": "stretchTop", "pivot": [0.5, 1], "size": [0, 2000] } } ] },
          { "name": "b", "rect": { "anchor": "stretch" } },
          { "name": "c", "rect": { "anchor": "stretch" } } ] } ] } ] })");
    pager_ = sheet_->GetInChildren<Pager>();
    pager_->PageChanged.Add([this](int page) { told_ += std::to_string(page); });
    Step();
  }
  /// Which page stands in the middle of the screen, if one does.
  std::string Shown() {
    for (Object* page : sheet_->FindChild("Home/Pages")->Children()) {
      // The screen's true middle is 562.5, half a pixel to the right of the constant. Between two
      // pages no name fits.
      if (std::abs(MiddleOf(*page).x - middle.x - 0.5f) < 1) return page->Name();
    }
    return "none";
  }

  Object* sheet_;
  Pager* pager_;
  // The numbers that PageChanged has told, run together in their order.
  std::string told_;
};

TEST_F(PagerTest, SnapsToPages) {
  struct Case {
    float Way;
    int Frames;
    const char *Shown, *Told;
  };
  // From the first of three pages that are 800 wide.
  for (const Case& c : {
           Case{-100, 5, "b", "1"},  // a fast swipe turns one page
           Case{-700, 5, "c", "2"},
           Case{-100, 5, "c", ""},  // there is no next page
           Case{60, 5, "c", ""},    // the first pixels don't count: too short for a swipe
           Case{300, 60, "c", ""},  // a slow drag goes to the nearest
           Case{500, 60, "b", "1"},
           Case{1000, 60, "a", "0"},
       }) {
    Drag(middle, middle + Vec2{c.Way, 0}, c.Frames);
    Step(60);
    EXPECT_EQ(Shown(), c.Shown) << c.Way;
    EXPECT_EQ(std::exchange(told_, ""), c.Told) << c.Way;
  }
}

TEST_F(PagerTest, GoesToAPageAndKeepsItWhenItsSizeChanges) {
  // The number is held to the last page, 2, and told at once, before the view has moved there.
  pager_->ChangeToPage(7);
  EXPECT_EQ(told_, "2");
  Step(60);
  EXPECT_EQ(Shown(), "c");
  sheet_->FindChild("Home")->Place().SetSize({600, 700});
  Step();
  EXPECT_EQ(Shown(), "c");
  EXPECT_EQ(sheet_->FindChild("Home/Pages/c")->Place().Size(), (Vec2{600, 700}));
  // The page on show goes away. Laid out again without a frame, the pager stands on the last page
  // that is left.
  sheet_->FindChild("Home/Pages/c")->Destroy();
  pager_->LayOut();
  EXPECT_EQ(Shown(), "b");
}

TEST_F(PagerTest, GetsTheDragsThatGoAcrossAList) {
  ScrollView& list = *sheet_->FindChild("Home/Pages/a")->Get<ScrollView>();
  Drag(middle, middle + Vec2{30, 200});
  Step(30);
  EXPECT_EQ(Shown(), "a");
  // The lines go 1000 beyond the view, so this asks for more than 100 from a drag of 200.
  EXPECT_LT(list.GetValue(), 0.9f);
  float value = list.GetValue();
  Drag(middle, middle + Vec2{-200, 30});
  Step(60);
  EXPECT_EQ(Shown(), "b");
  // Compared exactly: the finger also went 30 up, and none of that may reach the list.
  EXPECT_EQ(list.GetValue(), value);
}

TEST_F(PagerTest, LeavesToTheViewAroundItWhatGoesDown) {
  ScrollView& around = sheet_->Add<ScrollView>();
  around.Content = sheet_->FindChild("Home");
  // The view around is 2000 high, so 1000 of these 3000 lie beyond it. One notch of 120 then takes
  // the value from 1 to 0.88.
  around.Content->Place().SetSize({800, 3000});
  around.SetValue(1);
  pager_->ChangeToPage(1);
  Step(60);
  Input::MoveMouse(middle);
  Input::TurnWheel({0, -1});
  Step(2);
  EXPECT_EQ(Shown(), "b");
  EXPECT_NEAR(around.GetValue(), 0.88f, 1e-3f);
  Drag(middle, middle + Vec2{30, 300});
  EXPECT_EQ(Shown(), "b");
  EXPECT_LT(around.GetValue(), 0.7f);
}

// Lists of any length.

/// Rows that show their number: a text and a height.
class Rows : public Component, public RowSource {
 public:
  // What the list is told of a row's size. With zero it has to go by the row objects themselves,
  // which are made 100 high.
  Vec2 Size{400, 100};
  // Made counts new objects and Asked all requests, so the difference is how often an idle row was
  // used again.
  int Made = 0, Asked = 0;
  std::vector<Object*> Idle;

  Object* GetObject(int) override {
    ++Asked;
    if (Idle.empty()) {
      ++Made;
      Object& row = Object::Make("row");
      row.Place().SetSize({400, 100});
      return &row;
    }
    Object* row = Idle.back();
    Idle.pop_back();
    row->SetActive(true);
    return row;
  }
  void ReturnObject(Object& row) override {
    row.SetActive(false);
    // Moved out of the content, an idle row no longer shows up among the children that Seen goes
    // through.
    row.SetParent(&Owner());
    Idle.push_back(&row);
  }
  void ProvideData(Object& row, int index) override { row.SetName(std::to_string(index)); }
  Vec2 GetItemSize(int) override { return Size; }
  // The height of the rows before the index, 300 for 3, without any spacing. A negative index
  // gives 0.
  Vec2 GetItemsSizeUntil(int index) override { return {0, Size.y * float(std::max(0, index))}; }
};

class RecyclingTest : public PointerTest {
 protected:
  void SetUp() override {
    PointerTest::SetUp();
    ComponentType::Register<Rows>();
  }
  void BuildList(std::string_view fields = "") {
    Object& sheet = Build(JoinText(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "Rows": {}, "children": [
      { "name": "List", "rect": { "size": [400, 400] }, "Image": {}, "Mask": {},
        "RecyclingScrollView": { "Content": "Lines")",
                                   fields, R"( }, "children": [
        { "name": "Lines", "rect": { "anchor": "stretch" } } ] } ] })"));
    list_ = sheet.GetInChildren<RecyclingScrollView>();
    rows_ = sheet.Get<Rows>();
    list_->Source = rows_;
    list_->TotalCount = 10'000;
  }
  /// The rows that can be seen, each with its place below the upper (or right of the left) end of the view.
  std::string Seen() {
    std::string seen;
    const Transform& view = list_->Owner().Place();
    for (Object* row : list_->Content->Children()) {
      // The row's upper left corner in the view's own coordinates. They start in the middle, so
      // half the view, 200, turns it into a distance from the end.
      Vec2 low = view.World().Inverse() * row->Place().WorldCorners()[1].Flat();
      float place = list_->IsVertical ? 200 - low.y : low.x + 200;
      if (!seen.empty()) seen += ' ';
      seen += JoinText(row->Name(), "@", std::lround(place));
    }
    return seen;
  }

  RecyclingScrollView* list_ = nullptr;
  Rows* rows_ = nullptr;
};

TEST_F(RecyclingTest, MakesOnlyTheRowsThatAreSeen) {
  // The same places have to come out whether the source tells the sizes or leaves them at zero.
  for (bool isMeasured : {false, true}) {
    BuildList(R"(, "Spacing": 10)");
    if (isMeasured) rows_->Size = {};
    struct Case {
      std::function<void()> Do;
      const char* Seen;
    };
    // Rows lie 110 apart, their 100 and a spacing of 10. Row 50 in the middle stands at (400 -
    // 100) / 2 = 150, but row 0 stays at the top, as nothing lies above it. From the end, the last
    // row closes the view at 400 and so begins at 300; leaving out 5 makes that row 9994. The cut
    // to 2 rows comes while the list stands at row 7000, and has to bring it back to the start.
    for (const Case& c : std::initializer_list<Case>{
             {[&] { list_->Refill(); }, "0@0 1@110 2@220 3@330"},
             {[&] { list_->Refill(5, 30); }, "5@-30 6@80 7@190 8@300"},
             {[&] { list_->JumpToRow(9'000); }, "9000@0 9001@110 9002@220 9003@330"},
             {[&] { list_->JumpToRow(50, RowAt::Middle); }, "48@-70 49@40 50@150 51@260 52@370"},
             {[&] { list_->JumpToRow(0, RowAt::Middle); }, "0@0 1@110 2@220 3@330"},
             {[&] { list_->RefillFromEnd(); }, "9996@-30 9997@80 9998@190 9999@300"},
             {[&] { list_->RefillFromEnd(5); }, "9991@-30 9992@80 9993@190 9994@300"},
             {[&] { list_->SetValue(list_->NormalizedPositionOf(400)); }, "400@0 401@110 402@220 403@330"},
             {[&] { list_->ScrollToRow(7'000, 0.1f); }, "7000@0 7001@110 7002@220 7003@330"},
             {[&] { list_->TotalCount = 2, list_->Refresh(); }, "0@0 1@110"},
             {[&] { list_->TotalCount = 3, list_->Refresh(); }, "0@0 1@110 2@220"},
             {[&] { list_->Clear(); }, ""},
             {[&] { list_->TotalCount = -1, list_->Refill(); }, ""},
         }) {
      c.Do();
      Step(10);
      EXPECT_EQ(Seen(), c.Seen);
    }
    // These bounds hold for the whole table together. Four or five rows are seen at a time, and a
    // jump over thousands may not ask for all those in between.
    EXPECT_LE(rows_->Made, 10);
    EXPECT_LE(rows_->Asked, 400);
  }
}

TEST_F(RecyclingTest, ScrollsLikeAnyOther) {
  BuildList(R"(, "HasInertia": false)");
  Step();
  EXPECT_EQ(Seen(), "0@0 1@100 2@200 3@300");
  Press(middle);
  Move(middle + Vec2{0, 20});
  // The last move ends at 270, of which 20 began the drag. So 250 are scrolled: rows 0 and 1 are
  // gone, and row 2 is cut in half.
  for (int i = 0; i < 10; ++i) Move(middle + Vec2{0, 45 + float(i) * 25});
  EXPECT_EQ(Seen(), "2@-50 3@50 4@150 5@250 6@350");
  for (int i = 0; i < 30; ++i) Move(middle + Vec2{0, 270 - float(i) * 25});
  EXPECT_EQ(list_->FirstVisible(), 0);
  EXPECT_NE(Seen(), "0@0 1@100 2@200 3@300");  // beyond its end, on the finger
  Release(middle + Vec2{0, -455});
  Step(100);
  EXPECT_EQ(Seen(), "0@0 1@100 2@200 3@300");
  EXPECT_LE(rows_->Made, 6);

  list_->HasInertia = true;
  // That is over 1600 in a frame, or several times the view, so rows have to be skipped and not
  // just moved along.
  list_->Velocity = {0, 100'000};
  Step(5);
  EXPECT_GT(list_->FirstVisible(), 50);
  list_->IsPaused = true;
  int first = list_->FirstVisible();
  Step(5);
  EXPECT_EQ(list_->FirstVisible(), first);
}

TEST_F(RecyclingTest, GoesSidewaysToo) {
  BuildList(R"(, "IsVertical": false, "IsHorizontal": true, "HasInertia": false)");
  rows_->Size = {150, 0};
  Step();
  EXPECT_EQ(Seen(), "0@0 1@150 2@300");
  EXPECT_EQ(list_->GetValue(), 0);
  list_->JumpToRow(100);
  EXPECT_EQ(Seen(), "100@0 101@150 102@300");
  // A hundred rows of 150 have gone by, out of 10,000 such rows less the 400 of the view.
  EXPECT_NEAR(list_->GetValue(), 15'000 / (1'500'000 - 400.f), 1e-6);
  Press(middle);
  Move(middle + Vec2{20, 0});
  // After the first 20 there are 50 that count, so row 100 moves to 50 and row 99 comes in at 50 -
  // 150 = -100.
  Move(middle + Vec2{70, 0});
  EXPECT_EQ(Seen(), "99@-100 100@50 101@200 102@350");
  Release(middle);
}

}  // namespace
}  // namespace quillon
