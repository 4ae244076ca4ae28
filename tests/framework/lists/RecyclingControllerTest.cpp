#include "framework/lists/FALoopList.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/widgets/WidgetTest.h"

namespace quillon {
namespace {

struct NumberModel : BaseRecycleScrollModel {
  explicit NumberModel(int number, int kind = 0) : Number(number) { UIModelObjectIndex = kind; }
  int Number;
};

struct Screen : IParentRecycleScrollModel {
  int Made = 0, Returned = 0;
};

/// A row that is named after what it shows.
class NumberRow : public BaseRecycleScrollItem {
 public:
  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parent) override {
    BaseRecycleScrollItem::Initialize(controller, parent);
    screen_ = std::dynamic_pointer_cast<Screen>(parent);
    if (screen_) ++screen_->Made;
  }
  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override {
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
  RecyclingControllerTest() { ComponentType::Register<NumberRow>(); }

  /// A list that is 400 high, with rows of 100 and of 50.
  template <class Controller>
  Controller& BuildList(std::string_view fields) {
    Object& list = Build(JoinText(R"({"name": "List", "rect": {"size": [400, 400]}, "Image": {},
      "FALoopVerticalList": {"Content": "Rows"}, ")",
                                  TypeName<Controller>(), R"(": {"LoopListBase": ".", )", fields, R"(}, "children": [
        {"name": "Rows", "rect": {"anchor": "stretch"}},
        {"name": "High", "active": false, "rect": {"size": [400, 100]}, "NumberRow": {}},
        {"name": "Low", "active": false, "rect": {"size": [400, 50]}, "NumberRow": {}}]})"));
    return *list.Get<Controller>();
  }
  SingleRecyclingController& BuildSingle() { return BuildList<SingleRecyclingController>(R"("PoolObject": "High")"); }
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
  list.Initialize(Numbers(1000, 5000), screen);
  EXPECT_EQ(Seen(list), "0=5000 1=5001 2=5002 3=5003");
  for (int row = 0; row < 1000; row += 3) {
    list.Scroller().ScrollCellFromTop(row, -1);
    Frame();
    ASSERT_TRUE(list.IsVisible(row));
    ASSERT_EQ(list.GetCell(row)->Name(), JoinText(row, "=", 5000 + row));
  }
  EXPECT_LE(screen->Made, 6);
  EXPECT_TRUE(list.IsLast(999));
  EXPECT_FALSE(list.IsLast(998));
  EXPECT_EQ(list.GetCell(0), nullptr);

  list.Close();
  EXPECT_EQ(list.GetChildCount(), 0);
  int returned = screen->Returned;
  list.Open();
  EXPECT_EQ(Seen(list), "0=5000 1=5001 2=5002 3=5003");
  EXPECT_EQ(screen->Returned, returned);
  EXPECT_LE(screen->Made, 6);
}

TEST_F(RecyclingControllerTest, SwitchesBetweenTabs) {
  SingleRecyclingController& list = BuildSingle();
  list.InitializeEmpty();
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
  list.Open();
  EXPECT_EQ(Seen(list), "0=70 1=71");
  list.SetCurrentDataContentModel(1, std::make_shared<NumberModel>(99));
  list.SetCurrentDataContentModel(2, std::make_shared<NumberModel>(99));
  list.RefreshCells();
  EXPECT_EQ(Seen(list), "0=70 1=99");
}

TEST_F(RecyclingControllerTest, DrawsEachRowFromItsTemplate) {
  auto& list = BuildList<MultiRecyclingController>(R"("Templates": ["High", "Low"])");
  RecycleScrollModels rows = Numbers(100);
  for (auto& row : *rows) row->UIModelObjectIndex = dynamic_cast<NumberModel&>(*row).Number % 2;
  list.Initialize(rows);
  EXPECT_EQ(Seen(list), "0=0 1=1 2=2 3=3 4=4");
  EXPECT_EQ(list.GetCell(3)->Place().Size().y, 50);
  EXPECT_EQ(list.GetItemsSizeUntil(0), Vec2{});
  EXPECT_EQ(list.GetItemsSizeUntil(3), (Vec2{0, 250}));
  EXPECT_EQ(list.GetItemsSizeUntil(500), (Vec2{0, 7500}));
  list.Scroller().ScrollCellFromTop(51, -1);
  EXPECT_EQ(list.GetCell(51)->Place().Size().y, 50);

  (*rows)[2] = nullptr;
  list.RefillCells();
  EXPECT_EQ(Seen(list), "0=0 1=1") << "the list ends where a row has no data";
}

TEST_F(RecyclingControllerTest, PreparesRowsThatAreNotSeenYet) {
  SingleRecyclingController& list = BuildSingle();
  auto screen = std::make_shared<Screen>();
  list.Initialize(Numbers(50), screen);
  list.AddForceRecycleItem(50);
  EXPECT_EQ(list.GetForcedObject(50), nullptr);
  list.AddForceRecycleItem(30);
  Ref<Object> prepared = list.GetForcedObject(30);
  ASSERT_TRUE(prepared);
  EXPECT_FALSE(prepared->IsActive());
  int made = screen->Made;
  list.AddForceRecycleItem(30);
  EXPECT_EQ(list.GetForcedObject(30), prepared.Get());
  EXPECT_EQ(screen->Made, made);

  list.Scroller().ScrollCellFromTop(29, -1);
  EXPECT_EQ(list.GetCell(30), prepared.Get());
  EXPECT_EQ(prepared->Name(), "30=30");
  EXPECT_EQ(list.GetForcedObject(30), nullptr);
}

TEST_F(RecyclingControllerTest, ScrollsToARowAndBackToWhereOneWas) {
  SingleRecyclingController& list = BuildSingle();
  list.Initialize(Numbers(104));
  list.Scroller().ScrollCellFromTop(20, -1);
  list.SetNormalizedPosition(list.GetNormalizedPosition() - 0.003f);
  ScrollMemory memory;
  memory.Save(list);
  EXPECT_EQ(memory.Index, 20);
  EXPECT_NEAR(memory.Offset.y, 30, 0.1f);

  int arrivals = 0;
  list.Scroller().LerpScrollToTop(2, [&] { ++arrivals; });
  Play(0.24);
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
  for (const auto& c : cases) {
    c.Do();
    EXPECT_EQ(list.LoopListBase->IsLocked, c.IsLocked) << &c - cases;
  }
}

}  // namespace
}  // namespace quillon
