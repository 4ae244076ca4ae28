/*
 * Checks when the rounds of a timed feature open, end and follow each other. The first tests ask
 * WindowAt directly for the window that belongs to a moment. The others drive a FeatureHandler by
 * setting the clock and then either ticking the same handler (At) or building a new one on the
 * saved data (StartAt), so the same course can be checked with and without restarts. Their seconds
 * count from a common zero, and a round is named by the second it starts.
 */
#include "data/PlayerTest.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "features/FeatureSchedule.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {
namespace {

using enum FeatureState;
constexpr std::int64_t hour = 3600, day = 24 * hour;

TEST(FeatureWindows, RepeatAfterTheirGap) {
  // Windows start every Duration + Interval seconds, here 1000, 1150 and so on. The last second
  // still belongs to its window: 1100 gives 1000, and 1101 gives the next, 1150. A duration of 0,
  // or an interval that cancels the duration, stays at the first start.
  const struct {
    std::int64_t Duration, Interval, Now, Start;
  } cases[] = {
      {100, 50, 0, 1000},    {100, 50, 1100, 1000}, {100, 50, 1101, 1150},
      {100, 50, 1120, 1150}, {100, 0, 1101, 1100},  {1, 0, 4'000'000'000, 3'999'999'999},  // without counting up to it
      {0, 0, 5000, 1000},    {0, 50, 5000, 1000},   {100, -100, 5000, 1000}};
  for (const auto& c : cases) {
    const FeatureVeskConfig schedule{
        .StartSeconds = 1000, .DurationSeconds = c.Duration, .IntervalSeconds = c.Interval};
    EXPECT_EQ(WindowAt(schedule, c.Now), (TimeWindow{c.Start, c.Start + c.Duration})) << c.Now;
  }
}

TEST(FeatureWindows, KeepToTheirDays) {
  using enum Days;
  // The times below are offsets from this moment. The days repeat every two weeks, and each window
  // begins at ten.
  constexpr std::int64_t first = 1704103200;  // a Monday at ten
  const struct {
    const char* What;
    std::vector<Days> On;
    // Here the end is outside the window: after 4 hours Monday is over and Wednesday, 2 days on,
    // comes next. For Monday1 and Friday2, day 15 lies in the second cycle, whose Friday2 is at 14
    // + 11 = 25.
    std::int64_t Duration, Now, Start;
  } cases[] = {{"before the first", {Monday1, Wednesday1}, 4 * hour, -3 * day, 0},
               {"running", {Monday1, Wednesday1}, 4 * hour, 2 * hour, 0},
               {"just over", {Monday1, Wednesday1}, 4 * hour, 4 * hour, 2 * day},
               {"the evening of the last day", {Monday1, Wednesday1}, 4 * hour, 2 * day + 5 * hour, 14 * day},
               {"an empty second week", {Monday1, Wednesday1}, 4 * hour, 3 * day, 14 * day},
               {"a whole day", {Monday1, Wednesday1}, day, 3 * hour, 0},
               {"over midnight", {Monday1, Wednesday1}, 20 * hour, 16 * hour, 0},
               {"a Sunday", {Monday1, Sunday1}, 4 * hour, 6 * day + hour, 6 * day},
               {"the second week", {Monday1, Friday2}, 4 * hour, 15 * day, 25 * day},
               {"counted from the first one listed", {Monday2}, 4 * hour, day, 14 * day}};
  for (const auto& c : cases) {
    const FeatureVeskConfig schedule{.StartSeconds = first, .DurationSeconds = c.Duration, .ActiveDays = c.On};
    EXPECT_EQ(WindowAt(schedule, first + c.Now).Start - first, c.Start) << c.What;
  }
}

TEST(FeatureWindows, OneThatWasJoinedLastsLongerEvenOverARestart) {
  const FeatureVeskConfig schedule{.StartSeconds = 1000, .DurationSeconds = 100, .IntervalSeconds = 50};
  FeatureEntity round = FeatureEntity::NewRound(9, 1000, Started);
  // Joining adds the competition to the end of the window: 1000 + 100 + 30 = 1130. At 1120 the
  // round therefore still counts, though the schedule alone would already point to 1150.
  round.CompetitionDurationSeconds = 30;
  EXPECT_EQ(WindowAt(schedule, 1120, &round), (TimeWindow{1000, 1130}));
  EXPECT_EQ(WindowAt(schedule, 1131, &round).Start, 1150);
  // A finished round no longer stretches its window.
  round.SavedState = Finished;
  EXPECT_EQ(WindowAt(schedule, 1120, &round), (TimeWindow{1150, 1250}));
}

/// Rounds of 100 seconds from second 1000 on, every 200, announced 20 before; from level 10, announced from level 5.
class FeatureRounds : public PlayerTest {
 protected:
  // Added to the schedule's start and to the clock alike, so the tests can write small numbers
  // such as 1010.
  static constexpr std::int64_t zero = 2'000'000'000;

  FeatureRounds() { Controller->UserEntity->Level = 10; }

  // The offset is cleared first, because CurrentTime already includes it and the old one would
  // distort the difference.
  static void SetClock(std::int64_t seconds) {
    *UtilsDate::LocalDateOffsetSeconds = 0;
    *UtilsDate::LocalDateOffsetSeconds = zero + seconds - std::int64_t(Game::CurrentTime()) / 1000;
  }
  /// A new handler on what was saved.
  FeatureState StartAt(std::int64_t seconds) {
    // Writes what is pending, so that the new handler reads the state the former one left.
    Saves();
    // Runs at least one frame and stops in the first half of a second, so the frames of the start
    // don't tip the clock into the next one.
    do Frame();
    while (std::int64_t(Game::CurrentTime()) % 1000 > 500);  // the start stays within its second
    SetClock(seconds);
    // The handler gets its own copy of the schedule. A test that changes Schedule affects only
    // handlers started afterwards.
    Handler = std::make_shared<FeatureHandler>(std::make_shared<FeatureVeskConfig>(Schedule), EndType);
    former_.push_back(Handler);
    // The start is a task that moves on with the frames, so they are run until it has ended.
    const Task<> start = Handler->Initialize();
    while (start.IsRunning()) Frame();
    auto content = std::make_shared<FeatureContent>();
    content->FeatureID = FeatureID::Streak;
    // Content is handed over only if the start didn't already settle it.
    if (!Handler->ContentInitialized) Handler->ContentCallback(content);
    return At(seconds);
  }
  /// What the state settles at.
  FeatureState At(std::int64_t seconds) {
    SetClock(seconds);
    // One jump of the clock can call for several changes of state in a row, and three ticks let
    // them run through.
    for (int tick = 0; tick < 3; tick++) Handler->UpdateTickSecond();
    return Feature().State;
  }
  FeatureRuntimeData& Feature() { return Handler->FeatureRuntimeData; }
  std::int64_t Round() { return Feature().SavedStartSeconds() - zero; }

  // Rounds start at 1000, 1200, 1400 and so on, as the interval is counted from the end of one to
  // the start of the next. The two empty rewards give the indexes 0 and 1 something to stand for.
  FeatureVeskConfig Schedule{.ID = std::int32_t(FeatureID::Streak),
                             .EligibilityLevel = 5,
                             .UnlockLevel = 10,
                             .StartSeconds = zero + 1000,
                             .DurationSeconds = 100,
                             .IntervalSeconds = 100,
                             .TeaserGapSeconds = 20,
                             .Rewards = {{}, {}}};
  FeatureEndType EndType = FeatureEndType::WaitForClaimDoNotCompensate;
  std::shared_ptr<FeatureHandler> Handler;

 private:
  std::vector<std::shared_ptr<FeatureHandler>> former_;  ///< their tasks may still wait
};

// With Restarts, every step is reached by a new handler on the saved data, otherwise by ticks of
// the same one.
struct Course {
  FeatureEndType EndType;
  bool Restarts;
};
class FeatureCourse : public FeatureRounds, public testing::WithParamInterface<Course> {};

TEST_P(FeatureCourse, GoesFromRoundToRound) {
  EndType = GetParam().EndType;
  const bool waits = EndType == FeatureEndType::WaitForClaimOrCompensate;
  // The teaser begins 20 seconds before a start, at 980 and 1180. With WaitForClaimOrCompensate
  // the finished round of 1000 holds its place even at 9050, while the other end types have moved
  // on to 9000 = 1000 + 40 * 200.
  const struct {
    std::int64_t Now;
    FeatureState State;
    std::int64_t Round;
  } steps[] = {{979, NotTime, 1000},
               {980, TimeTeaser, 1000},
               {1000, Active, 1000},
               {1099, Active, 1000},
               {1100, Finished, 1000},
               {1179, Finished, 1000},
               {1180, waits ? Finished : TimeTeaser, waits ? 1000 : 1200},
               {1200, waits ? Finished : Active, waits ? 1000 : 1200},
               {9050, waits ? Finished : Active, waits ? 1000 : 9000}};
  StartAt(900);
  for (const auto& step : steps) {
    EXPECT_EQ(GetParam().Restarts ? StartAt(step.Now) : At(step.Now), step.State) << step.Now;
    EXPECT_EQ(Round(), step.Round) << step.Now;
    // The points show which round is held: they stay at 3 as long as it is the one of 1000, and a
    // new round begins with 0.
    if (step.Now == 1000) Handler->AddPoints(3, FeatureHandler::AddWaiting::No);
    EXPECT_EQ(Feature().FeatureEntity->Points, step.Now >= 1000 && step.Round == 1000 ? 3 : 0) << step.Now;
  }
  if (!waits) return;
  // Once the end has been dealt with, the handler goes straight to the round that is running now
  // and skips those in between.
  Feature().SetFinishProcessed(true);
  EXPECT_EQ(At(9051), Active);
  EXPECT_EQ(Round(), 9000);
}

INSTANTIATE_TEST_SUITE_P(, FeatureCourse,
                         testing::Values(Course{FeatureEndType::GiveRewardsAutomatically, false},
                                         Course{FeatureEndType::GiveRewardsAutomatically, true},
                                         Course{FeatureEndType::WaitForClaimOrCompensate, false},
                                         Course{FeatureEndType::WaitForClaimOrCompensate, true},
                                         Course{FeatureEndType::WaitForClaimDoNotCompensate, false},
                                         Course{FeatureEndType::WaitForClaimDoNotCompensate, true}));

TEST_F(FeatureRounds, TheLevelComesBeforeTheClock) {
  Controller->UserEntity->Level = 4;
  // At 1010 a round is running, yet the level decides first: below 5 nothing is shown, and from 5
  // to 9 only the teaser.
  EXPECT_EQ(StartAt(1010), NotEligible);
  Controller->UserEntity->Level = 5;
  EXPECT_EQ(At(1020), EligibleTeaser);
  EXPECT_EQ(StartAt(1420), EligibleTeaser) << "in a later round too";
  // Empties what is waiting to be saved, so the next count covers only the tick at 1421.
  Saves();
  At(1421);
  EXPECT_EQ(Saves(), 0) << "nothing has changed";
  Controller->UserEntity->Level = 10;
  EXPECT_EQ(At(1430), Active);
}

TEST_F(FeatureRounds, AJoinedRoundStaysJoinedUntilItsCompetitionEnds) {
  StartAt(1090);
  Feature().FeatureEntity->CompetitionDurationSeconds = 60;
  Feature().SetState(Started);
  // The time stamps are worked out again after the state and the competition's length are set,
  // since both move the end: 1100 + 60 = 1160.
  Feature().CalculateTimeStamps();
  EXPECT_EQ(At(1120), Started);
  EXPECT_EQ(StartAt(1150), Started);
  EXPECT_EQ(Handler->GetSecondsBeforeEnd(), 10);
  EXPECT_EQ(At(1160), Finished);
}

TEST_F(FeatureRounds, ARoundWhoseRewardsAreAllClaimedIsOverForGood) {
  StartAt(1010);
  // Both rewards of the schedule are earned, but the round goes on until they are claimed too.
  Feature().FeatureEntity->EarnedRewardIndexes = {1, 0};
  EXPECT_EQ(At(1011), Active);
  Handler->SetAllEarnedRewardsClaimed();
  EXPECT_EQ(Feature().ClaimedRewardIndexes(), (std::vector{1, 0}));
  EXPECT_EQ(At(1012), Finished);
  EXPECT_TRUE(Feature().IsFinishProcessed());
  // A restart within the same round must not open it again. Only the round of 1200 starts afresh,
  // without claims.
  EXPECT_EQ(StartAt(1020), Finished);
  EXPECT_EQ(At(1200), Active);
  EXPECT_TRUE(Feature().ClaimedRewardIndexes().empty());
}

TEST_F(FeatureRounds, AClockSetBackOpensNoEarlierRound) {
  StartAt(1410);
  Handler->AddPoints(2, FeatureHandler::AddWaiting::No);
  // The round of 1400 is saved, so at 1010 the feature is off instead of falling back to the round
  // of 1000. The saved points are there again once the clock is right.
  EXPECT_EQ(StartAt(1010), Disabled);
  EXPECT_EQ(StartAt(1420), Active);
  EXPECT_EQ(Feature().FeatureEntity->Points, 2);
}

TEST_F(FeatureRounds, OneThatHasBegunOutlastsEveryOtherTimeAndSchedule) {
  StartAt(1410);
  Handler->AddPoints(2, FeatureHandler::AddWaiting::No);
  // Each case makes one start at a wrong time or with a moved schedule and then returns to 1420.
  // The times lie in gaps, in later rounds and far off on both sides, and none of them may replace
  // the round of 1400 or its points.
  const struct {
    std::int64_t Now, ScheduleMoved;
  } others[] = {{1150, 0},
                {1350, 0},
                {1510, 0},
                {1610, 0},
                {1410 - 3 * day, 0},
                {1410 + 3 * day, 0},
                {1410 - 9000 * day, 0},
                {1420, 50},
                {1420, -50},
                {1420, 9000 * day}};
  for (const auto& [now, moved] : others) {
    SCOPED_TRACE(JoinText(now, ", moved by ", moved));
    Schedule.StartSeconds += moved;
    StartAt(now);
    // Put back before the next start, as the shift is meant for one handler only.
    Schedule.StartSeconds -= moved;
    EXPECT_EQ(StartAt(1420), Active);
    EXPECT_EQ(Feature().FeatureEntity->Points, 2);
  }
  EXPECT_EQ(At(1500), Finished) << "at its own end";
  EXPECT_EQ(At(1600), Active);
  EXPECT_EQ(Feature().FeatureEntity->Points, 0);
}

TEST_F(FeatureRounds, WithoutTheServersTimeOneThatGoesByItIsOff) {
  // At 1010 the clock alone would make the round active. Asking for the server's time as well
  // turns the feature off, as there is none here.
  Schedule.UseRemoteTime = Schedule.UseLocalTime = true;
  EXPECT_EQ(StartAt(1010), Disabled);
  EXPECT_TRUE(Handler->ContentInitialized) << "home doesn't wait for it";
}

TEST_F(FeatureRounds, TheEndIsToldOnceTheIconIsReadyEvenInTheNextRun) {
  EndType = FeatureEndType::WaitForClaimOrCompensate;
  // Listens before the round ends, so an event sent too early would be caught as well.
  Heard<MetaEvents::FeatureFinished> finished;
  StartAt(1010);
  At(1100);
  // The first handler saw the end but had no icon, so the news must pass to this one through the
  // saved data.
  StartAt(1110);
  // The icon of another feature must not release the event.
  Handler->IconInitialized(FeatureID::FireworkRain);
  Play(0.1);
  EXPECT_TRUE(finished.Events.empty());
  Handler->IconInitialized(FeatureID::Streak);
  Play(0.1);
  ASSERT_EQ(finished.Events.size(), 1u);
  EXPECT_EQ(finished.Events[0].ID, FeatureID::Streak);
}

}  // namespace
}  // namespace quillon
