// The calendar of daily challenges.
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/PlayerTest.h"

namespace quillon {
namespace {

constexpr std::int64_t Day = 86'400;
// Midnight UTC, and the same number as the start in the configuration below, so day offsets in the
// tests count from the calendar's first day.
constexpr std::int64_t March10 = 1'741'564'800;  // 2025

class CalendarTest : public PlayerTest {
 protected:
  CalendarTest() {
    SDKController& services = Object::Make("services").Add<SDKController>();
    services.AnalyticsEntity = Analytics;
    // The lists of chests go by month from January: March has two, April has a single empty one,
    // and May lies past the end.
    Configure<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig, R"({"StartTimeStampUnixSeconds": 1741564800,
        "DailyChallengeBundleSize": 30, "DailyChallengeBundles": [{}, {}, {}, {}], "FirstChestDayIndex": 15, "Chests":
        [[], [], [{"Reward": {"Currencies": [{"Type": 0, "Quantity": 50}]}},
                  {"Reward": {"GameplayBoosters": [{"Type": 2, "Quantity": 3}]}}], [{}]]})");
  }
  /// By the servers' clock; 0 when none has told the time.
  void SetToday(std::int64_t seconds) {
    // The record holds milliseconds while the tests count in seconds.
    Analytics->LastServerTime = seconds * 1000;
    Analytics->CanGetRemoteTime = seconds != 0;
  }

  std::shared_ptr<AnalyticsEntity> Analytics = std::make_shared<AnalyticsEntity>();
  UserEntity& User = *Controller->UserEntity;
  DailyChallengeEntity& Calendar = User.DailyChallengeEntity;
};

TEST_F(CalendarTest, WritesDaysAsRanges) {
  // The days come out of order. 4 closes the gap between 3 and 5, so the three are written as one
  // range and 10 stays by itself.
  for (std::int32_t day : {5, 3, 4, 10}) Calendar.CompletedDailyChallengeDay(day, 3, 2025);
  EXPECT_EQ(*Calendar.CompletedDailyChallengeDays.Find("3/2025"), "3-5,10");
  EXPECT_TRUE(Calendar.IsDailyChallengeDayCompleted(4, 3, 2025));
  EXPECT_FALSE(Calendar.IsDailyChallengeDayCompleted(4, 4, 2025));

  using Days = DailyChallengeEntity::Days;
  // Parts that are no number, run backwards or lack an end are skipped without spoiling their
  // neighbours. A range is cut at day 31, so a huge end cannot fill the list with days.
  const std::pair<const char*, Days> texts[] = {
      {"1-3,x,7", {1, 2, 3, 7}}, {"5-2", {}}, {"", {}}, {",,4", {4}}, {"-5,3-,6", {6}}, {"30-2000000000", {30, 31}}};
  for (const auto& [text, days] : texts) EXPECT_EQ(DailyChallengeEntity::ParseLevels(text), days) << text;

  Calendar.LastEnteredDailyChallengeDay = March10;
  // Four days are done out of the 31 of March.
  EXPECT_EQ(Calendar.GetDailyChallengeParams(), R"({"dc_date":"20250310","progress":"4_31"})");
}

TEST_F(CalendarTest, EachDayHasALevel) {
  using Level = DailyChallengeEntity::LevelOfDay;
  using enum DailyChallengeEntity::Day;
  auto levelOf = [&](std::int64_t day, DailyChallengeEntity::Day which) {
    // A day without a level shows up as a default Level, so one comparison covers both outcomes.
    return DailyChallengeEntity::CanCalculateDailyChallengeData(March10 + day * Day, which).value_or(Level{});
  };
  // Earlier days go round the bundles after the first one: 3 x 30 = 90 days, starting at level 31.
  // Day 95 is 5 into the second round, so 31 + 5 = 36. Day -1 wraps to 89, so 31 + 89 = 120 in
  // bundle 3.
  EXPECT_EQ(levelOf(0, Previous), (Level{31, 1}));
  EXPECT_EQ(levelOf(95, Previous), (Level{36, 1}));
  EXPECT_EQ(levelOf(-1, Previous), (Level{120, 3}));

  EXPECT_EQ(levelOf(40, Today), (Level{1, 0})) << "never played";
  User.FirstPlayedDailyChallengeDay = March10 + 20 * Day + 3600;
  SetToday(March10 + 23 * Day + 60);
  // Three days after the first played one gives level 4 of the first bundle. Whole days count: the
  // hour in the first time and the minute in the second change nothing.
  EXPECT_EQ(levelOf(23, Today), (Level{4, 0}));
  SetToday(March10 + 27 * Day);
  // Seven days after the first played one the common round applies: 31 + 27 = 58. It stays so when
  // the servers' time is gone.
  EXPECT_EQ(levelOf(27, Today), (Level{58, 1}));
  SetToday(0);
  EXPECT_EQ(levelOf(27, Today), (Level{58, 1}));

  Configure<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig,
                                      R"({"DailyChallengeBundleSize": 30, "DailyChallengeBundles": [{}]})");
  // A single bundle leaves none for the round, so there is no level.
  EXPECT_EQ(levelOf(0, Previous), Level{});
}

TEST_F(CalendarTest, GivesAChestInTheMiddleAndAtTheEnd) {
  // Completes the days from 1 on and then asks for the chest once. Days done by an earlier call
  // are simply completed again.
  auto win = [&](std::int32_t days, std::int32_t month) {
    for (std::int32_t day = 1; day <= days; day++) Calendar.CompletedDailyChallengeDay(day, month, 2025);
    const DailyChallengeEntity::ChestResult result = Calendar.GiveReward(month, 2025);
    return std::pair(result.IsGiven, result.ReturnMeta);
  };
  EXPECT_EQ(win(14, 3), std::pair(false, false));
  EXPECT_EQ(win(15, 3), std::pair(true, true));
  // The chest of day 15 adds 50 to the 100 at the start. The one for the full month adds 3 hints
  // to the 2 in stock.
  EXPECT_EQ(Controller->MainCurrencyEntity->Coins, 150);
  EXPECT_EQ(win(31, 3), std::pair(true, true));
  EXPECT_EQ(Controller->BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Hint), 5);
  EXPECT_EQ(win(30, 4), std::pair(false, true)) << "this month has one chest only";
  EXPECT_EQ(win(15, 5), std::pair(false, true)) << "and this one none";
}

TEST_F(CalendarTest, OnlyTheServersKnowWhichDayItIs) {
  Calendar.SetLastPlayedDailyChallengeDay(&User);
  // Without a time from the servers the field stays 0; the device's clock is not used instead.
  EXPECT_EQ(User.LastPlayedDailyChallengeDay, 0);
  SetToday(March10);
  Calendar.SetFirstPlayedDailyChallengeDay(&User, 8);
  Calendar.SetLastPlayedDailyChallengeDay(&User);
  // The second argument counts days back from today.
  EXPECT_EQ(User.FirstPlayedDailyChallengeDay, March10 - 8 * Day);
  EXPECT_EQ(User.LastPlayedDailyChallengeDay, March10);
  EXPECT_EQ(Calendar.LastTryDailyChallengeDay, March10);
}

TEST_F(CalendarTest, WritingTheMonthsAnewMendsTheirTexts) {
  auto calendar = FromJson<DailyChallengeEntity>(R"({"cdc": {"3/2025": "7,x,1-2,3", "4/2025": "5-2"}})").value();
  // Saving parses each text and writes it again: the stray part goes, 1-2 and 3 join, and a month
  // with no valid day keeps its key with an empty text.
  calendar.SaveDailyChallengeData();
  EXPECT_EQ(ToJson(calendar.CompletedDailyChallengeDays), R"({"3/2025":"1-3,7","4/2025":""})");
}

}  // namespace
}  // namespace quillon
