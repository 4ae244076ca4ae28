/*
 * Checks the arithmetic, colour, chance, drawing and list helpers against results worked out by
 * hand. Chance is made repeatable by scripting the shared Random: Draw queues answers, and the
 * helpers use them up in order, so the number and order of draws are part of what is tested. An
 * empty script brings back real random numbers. The fixture's destructor clears the script, as the
 * generator outlives a single test.
 */
#include <gtest/gtest.h>

#include <array>
#include <numeric>

#include "framework/encoding/UtilsEncoding.h"
#include "framework/utils/UtilsEnum.h"
#include "framework/utils/UtilsList.h"
#include "framework/utils/UtilsMath.h"

namespace quillon {
namespace {

using Numbers = std::vector<int>;

/// Tests draw given answers; what they leave over is forgotten.
class UtilsMathTest : public testing::Test {
 protected:
  ~UtilsMathTest() { Random::Shared().Script({}); }
  static void Draw(std::vector<double> answers) { Random::Shared().Script(std::move(answers)); }
};

// The gap between the values shows that a draw picks by position: position 1 is Large, whose value
// is 7.
enum class Chest : std::uint8_t { Small = 1, Large = 7 };

// Only Priority takes part in the comparison. Name tells the inserted chore from others of equal
// priority.
struct Chore {
  int Priority;
  char Name;
  int CompareTo(const Chore& other) const { return Priority - other.Priority; }
};

}  // namespace

TEST_F(UtilsMathTest, Calculates) {
  const std::vector<float> odd{3, 1, 2}, even{4, 1, 3, 2};
  EXPECT_EQ(UtilsMath::GetMedian(odd), 2);
  EXPECT_EQ(UtilsMath::GetMedian(even), 2.5f);
  EXPECT_THROW(UtilsMath::GetMedian({}), std::invalid_argument);

  // Cents are cut toward zero, not rounded: 0.29 × 100 is slightly below 29 as a double and gives
  // 28. An amount too large for the result stops at INT32_MAX.
  for (const auto& [usd, cents] : {std::pair(1.99, 199), {0.29, 28}, {0.57, 56}, {-0.019, -1}, {1e300, INT32_MAX}}) {
    EXPECT_EQ(UtilsMath::UsdToCent(usd), cents) << usd;
  }
  // At one half the weights are 0.25, 0.5 and 0.25, so x is 0.5 × 2 + 0.25 × 4 = 2.
  EXPECT_EQ(UtilsMath::LerpQuadraticBezier(0.5f, {0, 0, 0}, {2, 4, 8}, {4, 0, 0}), Vec3(2, 2, 4));
}

TEST_F(UtilsMathTest, ReadsColours) {
  int r, g, b;
  // Digits are read in pairs, in which a leading space is allowed, and whatever follows the sixth
  // character is ignored. Text that is too short gives false and sets all three parts to 0, wiping
  // what the row before left there.
  const std::tuple<const char*, bool, std::array<int, 3>> cases[] = {
      {"6000A5", true, {0x60, 0, 0xA5}},
      {"ff8000 and more", true, {255, 128, 0}},
      {" 1 2 3", true, {1, 2, 3}},
      {"fff", false, {0, 0, 0}},
      {"", false, {0, 0, 0}},
  };
  for (const auto& [hex, isColor, parts] : cases) {
    EXPECT_EQ(UtilsMath::ConvertHexToRGB(hex, r, g, b), isColor) << hex;
    EXPECT_EQ((std::array{r, g, b}), parts) << hex;
  }
  // These are long enough, but one of their pairs is no hex number, so they throw instead of
  // returning false.
  for (const char* hex : {"#6000A", "0x0000", "-10000", "12345g", "    00"}) {
    EXPECT_THROW(UtilsMath::ConvertHexToRGB(hex, r, g, b), FormatError) << hex;
  }
  float red, green, blue;
  EXPECT_TRUE(UtilsMath::ConvertHexToRGBFloat("FF8000", red, green, blue));
  EXPECT_EQ(red, 1);
  EXPECT_NEAR(green, 0.502f, 0.001f);
  EXPECT_EQ(blue, 0);
}

TEST_F(UtilsMathTest, ChancesAreAsGoodAsTheySay) {
  // The draw must be below the percentage: 36 wins at 37, while 37 loses. So 0 can't win, and 100
  // wins even with 99.
  const struct {
    int Draw, Percentage;
    bool Wins;
  } cases[] = {{0, 0, false}, {0, 1, true}, {36, 37, true}, {37, 37, false}, {99, 100, true}, {99, 99, false}};
  for (const auto& [draw, percentage, wins] : cases) {
    Draw({double(draw)});
    EXPECT_EQ(UtilsMath::GetChance(percentage), wins) << draw << " of " << percentage;
  }
  Draw({0, 0.5, 0.4});
  EXPECT_FALSE(UtilsMath::GetChance(0.0f));
  EXPECT_FALSE(UtilsMath::GetChance(0.5f));
  EXPECT_TRUE(UtilsMath::GetChance(0.5f));
}

TEST_F(UtilsMathTest, HeavyThingsAreDrawnMoreOften) {
  const Numbers weights{2, 0, 3};
  // Whole weights add up to 2, 2, 5, and a draw must be below the sum: 1 gives index 0, 2 gives
  // index 2. With fractions the sum itself still counts, so 0.5 gives index 0 and only 0.51
  // reaches index 2.
  const std::vector<float> shares{0.5f, 0, 1.5f};
  Draw({0, 1, 2, 4, 0, 0.5, 0.51, 2});
  for (const int index : {0, 0, 2, 2}) EXPECT_EQ(UtilsMath::NextWeightedInd(weights), index);
  for (const int index : {0, 0, 2, 2}) EXPECT_EQ(UtilsMath::NextWeightedInd(shares), index);
  // The script is used up by now, so this draw is random. Any number leads to the only entry that
  // has weight.
  EXPECT_EQ(UtilsMath::NextWeightedInd(Numbers{0, 5, 0}), 1);
  EXPECT_THROW(UtilsMath::NextWeightedInd(Numbers{0, 0}), std::logic_error);
  EXPECT_THROW(UtilsMath::NextWeightedInd(std::vector<float>()), std::logic_error);
}

TEST_F(UtilsMathTest, DrawsPoints) {
  const Rect rect{10, 20, 4, 2};
  // The way starts at the top left and runs along the top (4), down the right side (2), then the
  // bottom (4) from left to right, and up the left side (2). So 7 is 1 into the bottom, at x = 11
  // and not 13.
  const std::pair<float, Vec2> border[] = {
      {1, {11, 22}}, {5, {14, 21}}, {7, {11, 20}}, {11, {10, 21}}, {12, {10, 22}},
  };
  for (const auto& [way, point] : border) {
    Draw({way});
    EXPECT_EQ(UtilsMath::NextPointOnRectBorder(rect), point) << way;
  }
  Draw({12, 21.5, 0.25});
  EXPECT_EQ(UtilsMath::NextPointOnRect(rect), (Vec2{12, 21.5f}));
  EXPECT_EQ(UtilsMath::NextPointOnLine(Vec2{0, 0}, Vec2{4, 8}), (Vec2{1, 2}));
  Draw({});
  EXPECT_NEAR(UtilsMath::NextDirection().Length(), 1, 1e-6);
}

TEST_F(UtilsMathTest, DrawsItems) {
  const std::vector<char> letters{'a', 'b', 'c', 'd'};
  Draw({1, 2, 3, 1});
  EXPECT_EQ(UtilsMath::Next('a', 'b'), 'b');
  EXPECT_EQ(UtilsMath::Next('a', 'b', 'c'), 'c');
  EXPECT_EQ(UtilsMath::NextItem(letters), 'd');
  EXPECT_EQ(UtilsMath::NextEnum<Chest>(), Chest::Large);
  EXPECT_EQ(UtilsEnum::GetValues<Chest>(), (std::vector{Chest::Small, Chest::Large}));

  // Each draw is a place among the letters still left: place 1 is b, then c of a, c, d, then d of
  // a, d.
  Draw({1, 1, 1});
  EXPECT_EQ(UtilsMath::Take(letters, 3), (std::vector{'b', 'c', 'd'}));
  EXPECT_THROW(UtilsMath::Take(letters, 5), std::out_of_range);
  const Numbers nothing;
  EXPECT_THROW(UtilsMath::NextItem(nothing), std::out_of_range);
}

TEST_F(UtilsMathTest, ShufflesAsDrawn) {
  Numbers list{1, 2, 3, 4};
  // The index goes up from 1 and swaps with a place from 0 to itself: 1 with 0 gives 2 1 3 4, 2
  // stays, 3 with 1 gives 2 4 3 1. Three draws are enough, and the 9 is left over.
  Draw({0, 2, 1, 9});
  UtilsMath::Shuffle(list);
  EXPECT_EQ(list, (Numbers{2, 4, 3, 1}));
  list = {1, 2, 3, 4};
  // Here the index goes up from 0 and swaps with a place from itself to the end: 0 with 3 gives 4
  // 2 3 1, 1 stays, 2 with 3 gives 4 2 1 3.
  Draw({3, 1, 3});
  UtilsList::Shuffle(list);
  EXPECT_EQ(list, (Numbers{4, 2, 1, 3}));

  // Nothing to do, nothing drawn.
  Draw({0.5});
  list = {1};
  UtilsMath::Shuffle(list);
  UtilsList::Shuffle(list);
  EXPECT_EQ(Random::Shared().Float(), 0.5f);
}

TEST(UtilsList, InsertsAtTheSortedPlace) {
  // Among equals the place depends on where they stand. An item not below the last goes to the
  // end, otherwise one not above the first goes to the front, and the rest is a binary search that
  // stops at the first match it meets: in 1 3 3 3 7 that is the middle, index 2.
  const struct {
    std::vector<int> Priorities;
    int Item, Index;
  } cases[] = {
      {{}, 5, 0},        {{1, 3, 7}, 5, 2},       {{1, 3, 7}, 7, 3},          {{1, 3, 7}, 1, 0},
      {{1, 3, 7}, 0, 0}, {{1, 3, 3, 3, 7}, 3, 2}, {{1, 7, 7, 7}, 7, 4},       {{1, 1, 1, 7}, 1, 0},
      {{3, 3, 3}, 3, 3}, {{1, 3, 5, 7}, 6, 3},    {{1, 2, 2, 2, 2, 3}, 2, 2},
  };
  for (const auto& [priorities, item, index] : cases) {
    std::vector<Chore> tasks;
    for (const int priority : priorities) tasks.push_back({priority, 'a'});
    EXPECT_EQ(UtilsList::InsertSorted(tasks, {item, 'b'}), index);
    ASSERT_EQ(tasks.size(), priorities.size() + 1);
    EXPECT_EQ(tasks[std::size_t(index)].Name, 'b');

    Numbers numbers = priorities;
    EXPECT_EQ(UtilsList::InsertSorted(numbers, item), index);
    EXPECT_TRUE(std::ranges::is_sorted(numbers));
  }

  // One that never calls two things equal puts the newer one behind a run at the end, and before one inside.
  auto never = [](int a, int b) { return a < b ? -1 : 1; };
  Numbers list{1, 3, 3, 7};
  EXPECT_EQ(UtilsList::InsertSorted(list, 3, never), 1);
  // The call before has made the list five long, so 5 is its end.
  EXPECT_EQ(UtilsList::InsertSorted(list, 7, never), 5);
}

}  // namespace quillon
