/*
 * Checks which window of a repeating series is running or comes next, for times before, within,
 * between and on the edges of windows. The End argument decides whether the very moment at which a
 * window ends still belongs to it.
 */
#include <gtest/gtest.h>

#include "framework/utils/RecurringWindow.h"

namespace quillon {

TEST(RecurringWindowTest, FindsTheWindowThatRunsOrComesNext) {
  using enum RecurringWindow::End;
  // The period is 300 + 100 = 400, so window 1 runs from 1400 to 1700. At 1700 exactly Inside
  // still gives 1 and Outside already gives 2. The last case, (4e12 + 1) / 400, gives an index too
  // large for 32 bits.
  const RecurringWindow windows{.FirstStart = 1000, .Duration = 300, .Pause = 100};
  const struct {
    double Now;
    std::int64_t Inside, Outside;
  } cases[] = {{0, 0, 0},    {1000, 0, 0},   {1299, 0, 0},
               {1300, 0, 1}, {1300.5, 1, 1}, {1400, 1, 1},
               {1700, 1, 2}, {2000, 2, 2},   {4e12 + 1001, 10'000'000'000, 10'000'000'000}};
  for (const auto& one : cases) {
    EXPECT_EQ(windows.IndexAt(one.Now, Inside), one.Inside) << one.Now;
    EXPECT_EQ(windows.IndexAt(one.Now, Outside), one.Outside) << one.Now;
  }
  EXPECT_EQ(windows.StartAt(1300, Outside), 1400);
  // Duration and pause are both 0 here, so there is no period to divide by and the first start is
  // the answer.
  EXPECT_EQ((RecurringWindow{.FirstStart = 1000}.StartAt(5e12, Inside)), 1000) << "without a period";
}

}  // namespace quillon
