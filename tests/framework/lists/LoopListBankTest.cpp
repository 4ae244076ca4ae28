/*
 * Tests a bank that holds several row lists and shows one of them at a time. Lists are added in
 * order and chosen by index, and row lookups go to the chosen one. Unknown indices are ignored or
 * answered with null, and a length of -1 means that there is no list, as opposed to an empty one.
 */
#include <gtest/gtest.h>

#include "framework/lists/LoopListBank.h"

namespace quillon {
namespace {

RecycleScrollModels Rows(int count) {
  auto rows = std::make_shared<RecycleScrollModels::element_type>();
  for (int i = 0; i < count; ++i) rows->push_back(std::make_shared<BaseRecycleScrollModel>());
  return rows;
}

TEST(LoopListBankTest, ShowsOneOfItsLists) {
  LoopListBank bank;
  EXPECT_EQ(bank.GetCurrentDataLength(), -1);
  EXPECT_EQ(bank.GetContentModel(0), nullptr);
  EXPECT_EQ(bank.GetParentContentModel(), nullptr);

  auto parent = std::make_shared<IParentRecycleScrollModel>();
  RecycleScrollModels second = Rows(2);
  bank.AddContentData(Rows(3));
  bank.AddContentData({second, parent});
  bank.AddContentData({});
  // 0 is the list already shown, and -1 and 3 lie outside the three that were added, so the first
  // list stays.
  for (int unknown : {0, -1, 3}) {
    bank.SwapContentData(unknown);
    EXPECT_EQ(bank.GetCurrentDataLength(), 3) << unknown;
  }
  bank.SwapContentData(1);
  EXPECT_EQ(bank.GetParentContentModel(), parent);
  EXPECT_EQ(bank.GetContentModel(1), (*second)[1]);
  EXPECT_EQ(bank.GetContentModel(2), nullptr);
  bank.SwapContentData(2);
  EXPECT_EQ(bank.GetCurrentDataLength(), -1) << "it has no rows, not even none";

  auto row = std::make_shared<BaseRecycleScrollModel>();
  bank.SetContentData(2, Rows(1));
  // List 2 is the one shown, so the row lands there; it has one row, which makes 1 and -1 out of
  // range.
  bank.SetContentModel(0, row);
  bank.SetContentModel(1, nullptr);
  bank.SetContentModel(-1, nullptr);
  EXPECT_EQ(bank.GetContentData(2)->GetContentModel(0), row);
  EXPECT_EQ(bank.GetContentData(3), nullptr);
}

}  // namespace
}  // namespace quillon
