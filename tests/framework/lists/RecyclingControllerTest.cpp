/*
 * Tests list controllers that show many models with a few reused row objects. The fixture builds a
 * list 400 high from a JSON layout, fills it with numbered models and scrolls it. Each row names
 * itself after its index and its model's number, so the names under the content tell which rows
 * exist, in what order and with what data. A shared Screen counts rows made and returned, which
 * shows whether rows are really reused.
 */
#include "engine/core/Log.h"
#include "framework/lists/FALoopList.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/widgets/WidgetTest.h"

namespace quillon {
namespace {

struct NumberModel : BaseRecycleScrollModel {
  // The kind picks the row's template in a list that has several.
  explicit NumberModel(int number, int kind = 0) : Number(number) { UIModelObjectIndex = kind; }
  int Number;
};

// Passed to the list as its parent model and from there to each row, so that all rows count in one
// place.
struct Screen : IParentRecycleScrollModel {
  int Made = 0, Returned = 0;
};

/// A row that is named after what it shows.
class NumberRow : public BaseRecycleScrollItem {
 public:
  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parent) override {
    BaseRecycleScrollItem::Initialize(controller, parent);
    // Null when a test gives no parent, and then the row counts nothing.
    screen_ = std::dynamic_pointer_cast<Screen>(parent);
    if (screen_) ++screen_->Made;
  }
  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override {
    // The cast to a reference throws for another kind of model, so a mix-up fails the test instead
    // of showing a wrong name.
    Owner().SetName(JoinText(index, "=", dynamic_cast<NumberModel&>(*model).Number));
  }
  void OnScrollReturn() override {
    if (screen_) ++screen_->Returned;
  }

 private:
  std::shared_ptr<Screen> screen_;
};

class RecyclingControllerTest : public WidgetTest {
 protected:
  // The layouts name NumberRow as a component, so its type has to be known before a test builds
  // one.
  RecyclingControllerTest() { ComponentType::Register<NumberRow>(); }

  /// A list that is 400 high, with rows of 100 and of 50.
  template <class Controller>
  Controller& BuildList(std::string_view fields) {
    // The controller's class name becomes its key in the layout, and the fields close that
    // component's entry. Both row templates are inactive and lie beside the content, so they never
    // count as rows themselves.
    Object& list = Build(JoinText(R"({"name": "List", "rect": {"size": [400, 400]}, "Image": {},
      "FALoopVerticalList": {"Content": "Rows"}, ")",
                                  TypeName<Controller>(), R"(": {"LoopListBase": ".", )", fields, R"(}, "children": [
        {"name": "Rows", "rect": {"anchor": "stretch"}},
        {"name": "High", "active": false, "rect": {"size": [400, 100]}, "NumberRow": {}},
        {"name": "Low", "active": false, "rect": {"size": [400, 50]}, "NumberRow": {}}]})"));
    return *list.Get<Controller>();
  }
  SingleRecyclingController& BuildSingle() { return BuildList<SingleRecyclingController>(R"("PoolObject": "High")"); }
  /// The same room for a list of another class, whose rows a grid places.
  SingleRecyclingController& BuildGrid(std::string_view list, std::string_view grid) {
    // The template is 20 by 20 while the grid's cells are 100 by 100, so places that fit the cells
    // can't come from the template's size.
    return *Build(
                JoinText(
                    R"({"name": "List", "rect": {"size": [400, 400]}, "Image": {}, ")", list,
                    R"(": {"Content": "Rows"}, "SingleRecyclingController": {"LoopListBase": ".", "PoolObject": "Cell"},
      "children": [{"name": "Cell", "active": false, "rect": {"size": [20, 20]}, "NumberRow": {}},
        {"name": "Rows", "rect": {"anchor": "stretch"}, "GridGroup": {"CellSize": [100, 100], )",
                    grid, "}}]}"))
                .Get<SingleRecyclingController>();
  }
  /// Of a row's upper left corner, to the right of and below that of the list.
  static Vec2 CornerOf(const BaseRecyclingController& list, int index) {
    // Corner 1 is the upper left one. Dividing by the canvas scale turns world units into those of
    // the layout, and y is negated so that it grows downwards. The row has to exist, as its cell
    // is used unchecked.
    const Vec2 way =
        (list.GetCell(index)->Place().WorldCorners()[1] - list.Place().WorldCorners()[1]).Flat() / View::CanvasScale();
    return {std::round(way.x), std::round(-way.y)};
  }
  static RecycleScrollModels Numbers(int count, int first = 0) {
    auto rows = std::make_shared<RecycleScrollModels::element_type>();
    for (int i = 0; i < count; ++i) rows->push_back(std::make_shared<NumberModel>(first + i));
    return rows;
  }
  static std::string Seen(const BaseRecyclingController& list) {
    std::string seen;
    for (const Object* row : list.content()->Children()) seen += (seen.empty() ? "" : " ") + row->Name();
    return seen;
  }
};

TEST_F(RecyclingControllerTest, MakesFewRowsForManyModels) {
  SingleRecyclingController& list = BuildSingle();
  auto screen = std::make_shared<Screen>();
  // Numbers that start at 5000 differ from the indices, so a row with the wrong model can't pass
  // by chance.
  list.Initialize(Numbers(1000, 5000), screen);
  EXPECT_EQ(Seen(list), "0=5000 1=5001 2=5002 3=5003");
  for (int row = 0; row < 1000; row += 3) {
    list.Scroller().ScrollCellFromTop(row, -1);
    Frame();
    ASSERT_TRUE(list.IsVisible(row));
    ASSERT_EQ(list.GetCell(row)->Name(), JoinText(row, "=", 5000 + row));
  }
  // Four rows fill the height of 400, so six leaves two to spare, however far the list is
  // scrolled.
  EXPECT_LE(screen->Made, 6);
  EXPECT_TRUE(list.IsLast(999));
  EXPECT_FALSE(list.IsLast(998));
  EXPECT_EQ(list.GetCell(0), nullptr);

  list.Close();
  EXPECT_EQ(list.GetChildCount(), 0);
  // Read after Close, which gives the rows back, so that the check below sees whether Open returns
  // more.
  int returned = screen->Returned;
  list.Open();
  EXPECT_EQ(Seen(list), "0=5000 1=5001 2=5002 3=5003");
  EXPECT_EQ(screen->Returned, returned);
  EXPECT_LE(screen->Made, 6);
}

TEST_F(RecyclingControllerTest, SwitchesBetweenTabs) {
  SingleRecyclingController& list = BuildSingle();
  list.InitializeEmpty();
  // Refreshing without any data must be harmless, so this comes before the first list is added.
  list.RefreshTotalCount();
  list.RefreshCells();
  Frame();
  EXPECT_EQ(Seen(list), "") << "no list at all";
  list.AddContentData(Numbers(30));
  list.AddContentData(Numbers(2, 70));
  list.RefreshTotalCount();
  list.RefreshCells();
  list.Open();
  EXPECT_EQ(list.GetItemSize(0), Vec2{});
  EXPECT_EQ(Seen(list), "0=0 1=1 2=2 3=3") << "each row says itself how high it is";

  list.Scroller().ScrollToBottom(5);
  EXPECT_EQ(Seen(list), "26=26 27=27 28=28 29=29");
  list.ChangeData(1);
  // The first list was at its bottom, yet the second is shown from its first row.
  list.Open();
  EXPECT_EQ(Seen(list), "0=70 1=71");
  list.SetCurrentDataContentModel(1, std::make_shared<NumberModel>(99));
  // The list has two rows, so this index is past the end and changes nothing.
  list.SetCurrentDataContentModel(2, std::make_shared<NumberModel>(99));
  list.RefreshCells();
  EXPECT_EQ(Seen(list), "0=70 1=99");
}

TEST_F(RecyclingControllerTest, DrawsEachRowFromItsTemplate) {
  auto& list = BuildList<MultiRecyclingController>(R"("Templates": ["High", "Low"])");
  RecycleScrollModels rows = Numbers(100);
  // Even rows get the high template and odd ones the low, so heights alternate between 100 and 50
  // and five rows fill the view: 100 + 50 + 100 + 50 + 100 = 400.
  for (auto& row : *rows) row->UIModelObjectIndex = dynamic_cast<NumberModel&>(*row).Number % 2;
  list.Initialize(rows);
  EXPECT_EQ(Seen(list), "0=0 1=1 2=2 3=3 4=4");
  EXPECT_EQ(list.GetCell(3)->Place().Size().y, 50);
  EXPECT_EQ(list.GetItemsSizeUntil(0), Vec2{});
  // Rows 0 to 2 make 100 + 50 + 100 = 250. An index beyond the end counts all the rows: 50 * 150 =
  // 7500.
  EXPECT_EQ(list.GetItemsSizeUntil(3), (Vec2{0, 250}));
  EXPECT_EQ(list.GetItemsSizeUntil(500), (Vec2{0, 7500}));
  list.Scroller().ScrollCellFromTop(51, -1);
  EXPECT_EQ(list.GetCell(51)->Place().Size().y, 50);

  (*rows)[2] = nullptr;
  // The list shares the vector with the test, so the emptied entry shows up on refilling without
  // handing the rows over again.
  list.RefillCells();
  EXPECT_EQ(Seen(list), "0=0 1=1") << "the list ends where a row has no data";
}

TEST_F(RecyclingControllerTest, PreparesRowsThatAreNotSeenYet) {
  SingleRecyclingController& list = BuildSingle();
  auto screen = std::make_shared<Screen>();
  list.Initialize(Numbers(50), screen);
  // The last row is 49, so there is nothing to prepare.
  list.AddForceRecycleItem(50);
  EXPECT_EQ(list.GetForcedObject(50), nullptr);
  list.AddForceRecycleItem(30);
  Ref<Object> prepared = list.GetForcedObject(30);
  ASSERT_TRUE(prepared);
  EXPECT_FALSE(prepared->IsActive());
  int made = screen->Made;
  // Asking twice for the same row must neither replace the object nor make another.
  list.AddForceRecycleItem(30);
  EXPECT_EQ(list.GetForcedObject(30), prepared.Get());
  EXPECT_EQ(screen->Made, made);

  list.Scroller().ScrollCellFromTop(29, -1);
  // Scrolling takes the object that was prepared, which then no longer counts as prepared.
  EXPECT_EQ(list.GetCell(30), prepared.Get());
  EXPECT_EQ(prepared->Name(), "30=30");
  EXPECT_EQ(list.GetForcedObject(30), nullptr);
}

TEST_F(RecyclingControllerTest, ScrollsToARowAndBackToWhereOneWas) {
  SingleRecyclingController& list = BuildSingle();
  list.Initialize(Numbers(104));
  list.Scroller().ScrollCellFromTop(20, -1);
  // 104 rows are 10400 high, of which 10000 are out of view, so 0.003 is 30. The position falls
  // from 1 at the top, so subtracting goes further down, into row 20.
  list.SetNormalizedPosition(list.GetNormalizedPosition() - 0.003f);
  ScrollMemory memory;
  memory.Save(list);
  EXPECT_EQ(memory.Index, 20);
  EXPECT_NEAR(memory.Offset.y, 30, 0.1f);

  int arrivals = 0;
  list.Scroller().LerpScrollToTop(2, [&] { ++arrivals; });
  Play(0.24);
  // The way to the top is 2030 of 10000, or 0.203, and about 27 percent of it should be left by
  // now: 1 - 0.0548 = 0.945.
  EXPECT_NEAR(list.GetNormalizedPosition(), 1 - 0.203f * 0.27f, 0.01f) << "slower and slower";
  Play(0.3);
  EXPECT_EQ(arrivals, 1);
  EXPECT_EQ(list.GetNormalizedPosition(), 1);

  list.Scroller().ContinueToScroll(memory);
  EXPECT_NEAR(list.GetNormalizedPosition(), memory.Normalized, 1e-5f);
}

TEST_F(RecyclingControllerTest, StandsStillWhileItIsLocked) {
  SingleRecyclingController& list = BuildSingle();
  const struct {
    std::function<void()> Do;
    bool IsLocked;
  } cases[] = {
      {[] { BlockInput(true); }, true},
      {[] { EventBus<CoreEvents::LockScroll>::Raise({.Lock = false}); }, false},
      {[] { EventBus<CoreEvents::InputStateChange>::Raise({.Block = true, .IgnoreScroll = true}); }, false},
      {[] { EventBus<CoreEvents::LockScroll>::Raise({.Lock = true}); }, true},
  };
  // The cases build on each other: the third shows that a block which ignores scrolling leaves the
  // list unlocked, and it can only do so because the second unlocked it.
  for (const auto& c : cases) {
    c.Do();
    EXPECT_EQ(list.LoopListBase->IsLocked, c.IsLocked) << &c - cases;
  }
}

TEST_F(RecyclingControllerTest, AGridComesAndGoesLineByLine) {
  const struct {
    const char* List;
    const char* Grid;
    bool IsDown;
  } cases[] = {
      {"FALoopVerticalList", R"("Columns": 3, "Spacing": [10, 20], "Padding": {"Top": 30, "Bottom": 50})", true},
      {"FALoopVerticalListMulti", R"("Columns": 3, "Spacing": [10, 20], "Padding": {"Top": 30, "Bottom": 50})", true},
      {"FALoopHorizantalList", R"("Rows": 3, "Spacing": [20, 10], "Padding": {"Left": 30, "Right": 50})", false},
  };
  // The sideways case has its spacing and padding swapped, so for all three a line is 100 + 20 =
  // 120 long and cells are 110 apart across it. That lets the same numbers serve each direction.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.List);
    auto at = [&](float across, float along) { return c.IsDown ? Vec2{across, along} : Vec2{along, across}; };
    SingleRecyclingController& list = BuildGrid(c.List, c.Grid);
    auto screen = std::make_shared<Screen>();
    list.Initialize(Numbers(301), screen);

    // 101 lines, the last with one row: there and back, in steps and in leaps.
    const float hidden = 30 + 101 * 120 - 20 + 50 - 400;
    // The distance out of view is 30 + 12120 - 20 + 50 - 400 = 11780. The small steps cross line
    // borders, and the leaps leave no old row in view to build on.
    for (float place : {0.f, 25.f, 140.f, 170.f, 500.f, 6000.f, hidden, hidden - 130, 5990.f, 5900.f, 100.f, 0.f}) {
      // Down the list the position runs from 1 to 0, but sideways from 0 to 1.
      list.SetNormalizedPosition(c.IsDown ? 1 - place / hidden : place / hidden);
      Frame();
      for (int row = 0; row < 301; ++row) {
        const float along = 30 + float(row / 3) * 120 - place;
        // Checks just the rows that are at least partly in view; others may or may not exist.
        if (along + 100 <= 0 || along >= 400) continue;
        ASSERT_TRUE(list.GetCell(row)) << row << " at " << place;
        ASSERT_EQ(list.GetCell(row)->Name(), JoinText(row, "=", row));
        ASSERT_EQ(CornerOf(list, row), at(float(row % 3) * 110, along)) << row << " at " << place;
      }
    }
    // That is nine lines of three, while at most five lines can be in view at once.
    EXPECT_LE(screen->Made, 27);

    list.Scroller().ScrollCellFromTop(152, -1, RowAt::Middle);
    Frame();
    EXPECT_EQ(CornerOf(list, 152), at(220, 150));
    list.Scroller().ScrollToBottom(0);
    Frame();
    // Row 300 is alone in the last line, above the padding of 50: 400 - 50 - 100 = 250.
    EXPECT_EQ(CornerOf(list, 300), at(0, 250));
    // 303 rows still make 101 lines, so the length is unchanged and the list can stay at its end.
    list.SetContentData(0, Numbers(303));
    list.Open();
    Frame();
    ASSERT_TRUE(list.IsVisible(302)) << "the last line fills up";
    EXPECT_EQ(CornerOf(list, 302), at(220, 250));
  }
}

TEST_F(RecyclingControllerTest, AGridHasToSayHowLongItsLinesAre) {
  LogCapture log;
  // Each list gets the count for the other direction, which doesn't tell how many cells go into
  // one of its lines.
  BuildGrid("FALoopVerticalList", R"("Rows": 3)");
  BuildGrid("FALoopHorizantalList", R"("Columns": 3)");
  ASSERT_EQ(log.Errors().size(), 2u);
  EXPECT_TRUE(log.Errors()[0].ends_with("number of columns"));
  EXPECT_TRUE(log.Errors()[1].ends_with("number of rows"));
}

TEST_F(RecyclingControllerTest, GlidesUnlessItIsStopped) {
  SingleRecyclingController& list = BuildSingle();
  list.Initialize(Numbers(100));
  list.LoopListBase->HasInertia = false;
  list.InertiaTurnOffOn();
  list.StopUpdate();
  // Set while updates are stopped: the list must not move yet, but has to keep the velocity and
  // glide once it may continue.
  list.Scroller().SetScrollVelocity(2000);
  Play(0.2);
  EXPECT_EQ(list.GetFirstScrollIndex(), 0);
  list.ContinueUpdate();
  Play(0.2);
  EXPECT_GT(list.GetFirstScrollIndex(), 0);
  EXPECT_LT(list.GetScrollVelocity(), 2000);
  list.Scroller().LerpScrollToBottom(0.3f);
  // Plays for longer than the 0.3 seconds of the move, so the list has arrived at its last four
  // rows.
  Play(0.4);
  EXPECT_EQ(Seen(list), "96=96 97=97 98=98 99=99");
}

TEST_F(RecyclingControllerTest, ALastRowWithoutDataEndsTheListBeforeIt) {
  auto& list = BuildList<MultiRecyclingController>(R"("Templates": ["High", "Low"])");
  RecycleScrollModels rows = Numbers(20);
  rows->back() = nullptr;
  list.Initialize(rows);
  list.Scroller().ScrollToBottom(0);
  EXPECT_EQ(Seen(list), "15=15 16=16 17=17 18=18");
  list.Close();
  // Closing returns the rows to the objects of their template. All models have kind 0, so the
  // second template was never needed.
  EXPECT_GE(list.GetObjects(0).size(), 4u);
  EXPECT_TRUE(list.GetObjects(1).empty());
}

}  // namespace
}  // namespace quillon
