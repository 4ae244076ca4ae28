// What the game remembers for its services, and says to them: tests with groups of players, sessions, purchases,
// leaderboards.
#include "config/UtilsVesk.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/PlayerTest.h"
#include "data/backend/ApiConfig.h"
#include "data/backend/ApiModels.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/shop/IapPackageEntity.h"
#include "engine/core/Random.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

// User belongs to the controller that PlayerTest provides, so setting its level changes the game's
// own record. Analytics is the fixture's own and begins anew with each test.
class ServicesTest : public PlayerTest {
 protected:
  /// The tests of the servers' file on this platform, with what all of these cases share.
  bool Update(const std::string& tests, const std::string& country = "FI") {
    return Analytics.UpdateRemoteConfig(
        &User, FromJson<MorvelRemoteConfig>(R"({"android": {"Tests": [)" + tests + "]}}"), country);
  }
  // An empty text means that the player isn't in the test, which is how the cases below write it.
  std::string GroupIn(std::string_view test) {
    const auto* entered = Analytics.RemoteConfigEntity->GetSelectedTest(test);
    return entered ? entered->TestItem.Group : "";
  }

  // This reference is bound right after the base class is constructed. Controller has to be filled
  // by then; filling it in a SetUp would be too late.
  UserEntity& User = *Controller->UserEntity;
  AnalyticsEntity Analytics{.FirstAppOpenVersion = "1.0.0"};
  Heard<FirebaseEvents::ABTestEvent> Reported;
};

// Each case puts its own keys in front of the same two groups and enters once. A new player is one
// at level 1: at level 2 the test is passed over, unless ApplyAll is set. A forced group is given
// even at level 40, and without a report. Groups for a country take the place of the shared ones,
// and with ExcludeCountries the list names where they don't apply, so FI gets E.
TEST_F(ServicesTest, PlayersComeIntoGroups) {
  const std::string items = R"("Items": [{"Probability": 30, "Group": "A"}, {"Probability": 70, "Group": "B"}])";
  const struct {
    const char* Name;
    std::string Test;
    double Draw;
    std::string Group;
    std::size_t Reports;
    std::int32_t Level = 1;
  } cases[] = {
      {"drawn, at the edge", "", 30, "A", 1},
      {"drawn", "", 31, "B", 1},
      {"all into one", R"("RolloutGroup": "B",)", 0, "B", 1},
      {"forced", R"("ForceRolloutGroup": "A",)", 0, "A", 0},
      {"forced, whoever it is", R"("ForceRolloutGroup": "A",)", 0, "A", 0, 40},
      {"switched off", R"("Disabled": true,)", 0, "", 0},
      {"not for this country", R"("Exclude": ["SE", "FI"],)", 0, "", 0},
      {"for later versions", R"("MinVersion": "1.0.1",)", 0, "", 0},
      {"for no version at all", R"("MinVersion": "soon",)", 0, "", 0},
      {"for new players", "", 0, "", 0, 2},
      {"for old ones too", R"("ApplyAll": true,)", 0, "A", 1, 2},
      {"other groups here", R"("CustomCountries": [{"Countries": ["FI"], "Items": [{"Group": "F"}]}],)", 0, "F", 1},
      {"other groups elsewhere",
       R"("CustomCountries": [{"Countries": ["DE"], "ExcludeCountries": true, "Items": [{"Group": "E"}]}],)", 0, "E",
       1},
  };
  for (const auto& one : cases) {
    // A group once entered is kept, so without this the later cases would find the group of the
    // first.
    Analytics.RemoteConfigEntity.reset();
    Reported.Events.clear();
    User.Level = one.Level;
    // The draw is held against the running sum of the probabilities. A reaches to 30 and B to 100,
    // so 30 still gives A, and 31 gives B.
    Random::Shared().Script({one.Draw});
    // True says that there was a configuration for the platform, not that a group was entered: the
    // case that is switched off expects it too.
    EXPECT_TRUE(Update(R"({"Name": "bubble_fever_test", )" + one.Test + items + "}"));
    Random::Shared().Script({});
    EXPECT_EQ(GroupIn("bubble_fever_test"), one.Group) << one.Name;
    EXPECT_EQ(Reported.Events.size(), one.Reports) << one.Name;
  }
  EXPECT_FALSE(Analytics.UpdateRemoteConfig(&User, {}, "FI"));
}

TEST_F(ServicesTest, PlayersStayInTheirGroupUntilTheyAreForcedOut) {
  auto test = [](const char* value, const char* forced = "") {
    return JoinText(R"({"Name": "bubble_fever_test", "ForceRolloutGroup": ")", forced,
                    R"(", "Items": [{"Group": "A", "Probability": 1, "Values": [)", value, R"(]}, {"Group": "B"}]})");
  };
  // A blank country is remembered as "A1".
  Update(test("1"), " ");
  EXPECT_EQ(Analytics.RemoteConfigEntity->Country, "A1");
  // Level 30 is too high to enter this test, but the player is already in it. He keeps group A,
  // takes over its new values, and nothing is reported again.
  User.Level = 30;
  Update(test("2"));
  EXPECT_EQ(Analytics.RemoteConfigEntity->GetSelectedTest("bubble_fever_test")->TestItem.Values->at(0), 2);
  EXPECT_EQ(Reported.Events.size(), 1u);
  Update(test("2", "B"));
  // The same force a second time changes nothing, so two reports are expected in all: the entry
  // into A and the move to B. Forcing is reported here because an earlier group is left.
  Update(test("2", "B"));
  EXPECT_EQ(GroupIn("bubble_fever_test"), "B");
  ASSERT_EQ(Reported.Events.size(), 2u);
  EXPECT_EQ(Reported.Events[1].OldGroup, "A");
  // The move replaces the entry of the test and doesn't add a second one.
  EXPECT_EQ(Analytics.RemoteConfigEntity->SelectedTests.size(), 1u);
}

// A text such as "1:2,1" gives level 1 the difficulty "2,1". A weighs 0 and C weighs 10, so a draw
// of 0 gives A and a draw of 1 gives C, whose text for level 1 is "4,1".
TEST_F(ServicesTest, EachLevelDrawsItsDifficultyOnce) {
  Analytics.CheckForNullEntities();
  Update(R"({"Name": "level_difficulty_test", "Items": [
      {"Group": "A", "Probability": 0, "StringValues": ["1:2,1", "2:3,C"]}, {"Group": "B"},
      {"Group": "C", "Probability": 10, "StringValues": ["1:4,1", "2:5,1"]}]})");
  DifficultyTestEntity& test = *Analytics.DifficultyTest;
  ASSERT_EQ(test.DifficultyTestList.size(), 2u);
  Random::Shared().Script({1});
  EXPECT_EQ(test.GetDifficultyGroupForLevel(1), "4,1");
  EXPECT_EQ(test.GetDifficultyGroupForLevel(1), "4,1") << "it doesn't draw again";
  EXPECT_EQ(test.GetDifficultyGroupForLevel(2), "5,1") << "the first group names the one for everybody";
  // Level 2 was asked for in between, so level 1 draws anew: the group is held for the latest
  // level alone.
  Random::Shared().Script({0});
  EXPECT_EQ(test.GetDifficultyGroupForLevel(1), "2,1");
  Random::Shared().Script({9});
  EXPECT_EQ(test.GetDifficultyGroupForLevel(3), "") << "there are two levels only";

  test.SetSpecificDifficultyGroup("C");
  // B brings no StringValues, so choosing it doesn't replace C.
  test.SetSpecificDifficultyGroup("B");
  EXPECT_EQ(test.SetDifficultyGroupForCurrentLevel(), "4,1") << "what a tester chose holds";
  // Drops the tester's choice as well, after which the draw counts again.
  test.ResetCurrentLevel();
  Random::Shared().Script({0});
  EXPECT_EQ(test.SetDifficultyGroupForCurrentLevel(), "2,1");
}

// The rows build on each other and can't be reordered. The lengths add up to 100, 300 and 400
// seconds over 2, 3 and 4 sessions, which gives averages of 50, 100 and 100. In the last row the
// clock goes back two days: the session counts, but no day is added.
TEST_F(ServicesTest, CountsSessionsAndDays) {
  constexpr double day = 86'400;
  Analytics.PlayDayCount = 1;
  const struct {
    double Passed;
    const char* LastSession;
    std::int32_t Sessions, Days;
    std::int64_t Average, Daily;
  } cases[] = {
      {0, "0", 1, 2, 0, 0}, {60, "100", 2, 2, 50, 50}, {day, "200", 3, 3, 100, 100}, {-2 * day, "100", 4, 3, 100, 100}};
  for (const auto& [passed, lastSession, sessions, days, average, daily] : cases) {
    Clock->Advance(passed);
    // Has to be stored before StartSession, which takes the length of the previous session from
    // here.
    UtilsData::SaveString(UtilsDate::LastSessionDuration, lastSession);
    Analytics.StartSession();
    EXPECT_EQ(Analytics.SessionCount, sessions);
    EXPECT_EQ(Analytics.PlayDayCount, days) << sessions;
    EXPECT_EQ(Analytics.AvgSessionLength, average) << sessions;
    EXPECT_EQ(Analytics.AvgDailyPlaytime, daily) << sessions;
  }
}

TEST_F(ServicesTest, APaymentIsAnsweredOnce) {
  IapPackageEntity store;
  EXPECT_FALSE(store.MarkTransactionGranted(""));
  // The ids run from t0 to t200, one more than the 200 that are kept, so the last one pushes out
  // t0.
  for (int i = 0; i < 201; i++) EXPECT_TRUE(store.MarkTransactionGranted(JoinText("t", i)));
  EXPECT_FALSE(store.MarkTransactionGranted("t200"));
  EXPECT_FALSE(store.IsTransactionGranted("t0")) << "only the newest 200 are known";
  EXPECT_TRUE(store.IsTransactionGranted("t1"));
  store.AddNewLocalPrice("coins", "1 €");
  store.AddNewLocalPrice("coins", "2 €");
  EXPECT_EQ(store.GetLocalPriceWithId("coins"), "2 €");
  EXPECT_EQ(store.IapPackages.size(), 1u);
}

TEST_F(ServicesTest, TheShopRemembersWhatWasPaid) {
  ShopEntity& shop = *Controller->ShopEntity;
  EXPECT_FALSE(shop.GetLargestPurchase() || shop.GetLatestPurchase());
  for (std::int32_t cents : {499, 999, 999}) shop.AddPurchase(cents, "", cents, "", "");
  // Of two equal prices the earlier purchase is the largest, while the latest is the one added
  // last.
  EXPECT_EQ(shop.GetLargestPurchase(), &shop.PurchasedItemEntities[1]);
  EXPECT_EQ(shop.GetLatestPurchase(), &shop.PurchasedItemEntities[2]);
  EXPECT_EQ(shop.GetInAppPurchases(), 2497);
  EXPECT_EQ(shop.AddSpecialOfferPurchaseTime(SpecialOfferType::SuperDeal, 7), 0);
  // The same offer with the same start is not added twice; the answer is the index of the entry
  // that is already there.
  EXPECT_EQ(shop.AddSpecialOfferPurchaseTime(SpecialOfferType::SuperDeal, 7), 0);
  EXPECT_TRUE(shop.IsOfferPurchasedForStartDate(SpecialOfferType::SuperDeal, 7));
}

TEST_F(ServicesTest, ThePiggyBankFillsInTurns) {
  PiggyBankEntity& bank = Controller->RewardMechanicEntity->PiggyBank;
  EXPECT_EQ(bank.AddPointToPiggy(), 0) << "nothing is configured";
  auto configure = [](const char* amounts) {
    Configure<VeskPiggyBankConfig>(
        Features::KeyPiggyBank,
        JoinText(R"({"MaxValue": 115, "StartCoinCount": 50, "CoinRewardConsecutive": )", amounts, "}"));
  };
  configure("[10, 20, 30]");
  // The first call puts in the 50 to start with, then the list follows: 50 + 10 + 20 + 30 = 110.
  // Only 5 are left up to 115, and after that nothing is added.
  for (std::int32_t added : {50, 10, 20, 30, 5, 0}) EXPECT_EQ(bank.AddPointToPiggy(), added);
  EXPECT_TRUE(bank.IsMaxValueAchieved());
  EXPECT_EQ(bank.PurchasePiggyBank(), 115);
  // Index 2 was valid for three amounts, but lies beyond the end of a list with one.
  bank.LastUsedIndex = 2;
  configure("[7]");
  EXPECT_EQ(bank.AddPointToPiggy(), 7) << "the list has become shorter";
}

// SetPreLose books the loss when a level begins, and SetWin takes it back. From step 12 the loss
// leads to checkpoint 10 with no streak; the win then counts from the remembered 12 and 4, which
// makes 13 and 5.
TEST_F(ServicesTest, ALossLeadsDownTheLadderToTheLastCheckpoint) {
  RewardMechanicController& controller = *Controller->RewardMechanicController;
  auto ladder = std::make_shared<LadderOfFameData>();
  for (std::int32_t step : {5, 10, 15}) ladder->Checkpoints.emplace_back().Step = step;
  controller.LadderOfFameData = ladder;
  LadderOfFameEntity& climb = Controller->RewardMechanicEntity->LadderOfFame;
  *UtilsVesk::LadderSwitch = true;
  climb = {.Active = true, .CurrentEndDateMs = 9'000'000'000'000, .CurrentLadderStep = 12, .WinStreak = 4};
  climb.SetPreLose();
  EXPECT_EQ(climb.CurrentLadderStep, 10);
  EXPECT_EQ(climb.WinStreak, 0);
  GameplayStateEntity::StateEntity& board = Controller->GameplayStateEntity->GameplayState;
  // A level that was left is being resumed, so the next SetPreLose must not book a second loss,
  // which would remember 10 in place of 12. Writing and reading the record shows that the
  // remembered values are saved with it.
  board.IsSet = true;  // it was left
  climb = *FromJson<LadderOfFameEntity>(ToJson(climb));
  climb.SetPreLose();
  climb.SetWin();
  EXPECT_EQ(climb.CurrentLadderStep, 13);
  EXPECT_EQ(climb.WinStreak, 5);
  // The first loss stays and leads from 13 to 10. The second level begins at 10, so its win ends
  // at 11.
  for (int level = 0; level < 2; level++) {  // of which the first is lost
    board.ClearState();
    climb.SetPreLose();
  }
  climb.SetWin();
  EXPECT_EQ(climb.CurrentLadderStep, 11);
  // Claimed out of order and one of them twice, but kept sorted and once each.
  for (std::int32_t step : {10, 5, 10}) climb.ClaimCheckpoint(step);
  EXPECT_EQ(climb.ClaimedCheckpoints, (std::vector<std::int32_t>{5, 10}));
}

TEST_F(ServicesTest, AnUnrewardedWeekComesFirst) {
  const auto response = FromJson<ApiModels::NewCompetitionResponse>(
      R"({"group": {"group_id": "w2", "start_ts": "2023-11-14T00:00:00Z", "end_ts": "2023-11-21T02:00:00.25+02:00"},
          "leaderboard": [{"player_id": "p", "score": 5}], "previous_group": {"group_id": "w1", "end_ts": "soon"}})");
  // The argument is the week that was rewarded last. It is the previous group here, so the current
  // one is answered; with "w0" further down, the previous group is still owed and comes first.
  const ApiModels::CompetitionResponse now = response->ToCompetitionResponse("w1");
  EXPECT_EQ(now.group_id, "w2");
  EXPECT_EQ(now.start, 1'699'920'000'000);
  // 02:00 at an offset of two hours is midnight in UTC, and the quarter of a second is dropped.
  EXPECT_EQ(now.end, 1'700'524'800'000);
  EXPECT_TRUE(now.IsCurrent());
  ASSERT_EQ(now.items.size(), 1u);
  EXPECT_EQ(now.items[0].GetId(), "p");
  const ApiModels::CompetitionResponse before = response->ToCompetitionResponse("w0");
  EXPECT_EQ(before.group_id, "w1");
  // An end that can't be read, here "soon", becomes 0.
  EXPECT_EQ(before.end, 0);
  EXPECT_TRUE(before.items.empty());
  EXPECT_EQ(ApiModels::LeaderboardItem::HashPlayerId(""), "d41d8cd98f00b204e9800998ecf8427e");
}

TEST_F(ServicesTest, AddressesComeFromTheSettingsAlone) {
  // Only the letters of the country are kept, so it can't add a step to the path or begin a query.
  EXPECT_EQ(ApiConfig::LeaderboardCountryEndpoint("F/../I?"), "/leaderboard/country/FI/limit/100");
}

TEST_F(ServicesTest, TheTestOfSingleStagesIsEnteredOnlyWhenAsked) {
  Update(R"({"Name": "single_stage", "RolloutGroup": "B", "Items": [{"Group": "A"}, {"Group": "B"}]})");
  // Update passes this test over, although its RolloutGroup would put everybody into B.
  EXPECT_EQ(GroupIn("single_stage"), "");
  Analytics.RemoteConfigEntity->SetSingleStageGroup(Analytics, &User);
  EXPECT_EQ(GroupIn("single_stage"), "B");
  EXPECT_EQ(ToJson(BalanceTestEntityModel::FirstRun()), R"({"SavedGroup":-1,"IsDefault":0})");
}

TEST_F(ServicesTest, ANewOfferIsNotBoughtYet) {
  ShopEntity& shop = *Controller->ShopEntity;
  shop.SetSessionBoosterOfferEntity(1, 1, 100);
  shop.SessionBoosterOfferPurchased();
  EXPECT_TRUE(shop.SessionOffer.Purchased);
  shop.SetSessionBoosterOfferEntity(2, 3, 200);
  EXPECT_EQ(ToJson(shop.SessionOffer), R"({"id":2,"tr":3,"te":200,"p":false})");

  shop.RemoveSpecialOfferTimeAtIndex(shop.AddSpecialOfferPurchaseTime(SpecialOfferType::SuperDeal, 100));
  EXPECT_FALSE(shop.IsOfferPurchasedForStartDate(SpecialOfferType::SuperDeal, 100));
  Saves();
  // The list is empty by now, so index 0 is out of range: nothing may be removed, and nothing
  // saved.
  shop.RemoveSpecialOfferTimeAtIndex(0);
  EXPECT_EQ(Saves(), 0);
}

TEST_F(ServicesTest, OnlyBubblesAndBalloonsRestAndOnlyWithTheServices) {
  FeverEntity fever{.Active = true};
  fever.SetInactive(FeverType::Bubble);
  // Until this object exists, SetInactive leaves the fever as it is, even for Bubble.
  Object::Make("Services").Add<SDKController>().AnalyticsEntity = std::make_shared<AnalyticsEntity>();
  fever.SetInactive(FeverType::Firework);
  EXPECT_TRUE(fever.Active);
  fever.SetInactive(FeverType::Balloon);
  EXPECT_FALSE(fever.Active);
}

TEST_F(ServicesTest, TheNextGiftCountsFromThePlayersOwnClock) {
  DailyGiftEntity& gift = Controller->RewardMechanicEntity->DailyGift;
  // Asking for the number of saves also resets it, so the 1 below belongs to ProgressReward alone.
  Saves();
  gift.ProgressReward();
  EXPECT_EQ(Saves(), 1);
  EXPECT_EQ(gift.TotalProgress, 1);
  // The record holds seconds and the clock milliseconds. The tolerance covers the dropped fraction
  // of a second and the time between the two readings.
  EXPECT_NEAR(double(gift.CurrentStartTimeSecond), Game::CurrentTimeLocal() / 1000, 1.1);
}

TEST_F(ServicesTest, AFileOfOnesOwnOverrulesTheServersOnlyInTheEditor) {
  WriteWholeFile(Folder / "remote_config_debug.json", R"({"platform": "ios", "country": "KR",
      "ios": {"Tests": [{"Name": "bubble_fever_test", "Items": [{"Group": "Mine"}]}]}})");
  Update("");
  EXPECT_EQ(Analytics.RemoteConfigEntity->Country, "FI");
  // The file has been there since before the first Update, so the platform alone decides whether
  // it is read. Its own platform key then picks the ios section, although android was sent.
  Game.Platform().Platform = Platform::Editor;
  Update("");
  EXPECT_EQ(Analytics.RemoteConfigEntity->Country, "KR");
  EXPECT_EQ(GroupIn("bubble_fever_test"), "Mine");
}

}  // namespace
}  // namespace quillon
