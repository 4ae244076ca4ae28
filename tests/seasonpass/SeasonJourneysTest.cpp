/*
 * Plays rounds of the season pass through the screen and checks the gems, points and gold pass
 * that are left in the save. InShortSeason sets up rounds short enough to be played to their end,
 * with rewards that are powers of two, so that a sum of gems tells which of them were given. The
 * helpers after it win, open the track, claim and buy; Settle follows a win or a leap in time,
 * because points and rewards arrive with a delay. Away, Restart, Sleep and the clock move the
 * time, which ends one round and begins the next. The last tests make up random histories from a
 * seed and compare the game with a plain model or with sums kept beside it.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>
#include <set>

#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/system/web/ContentPacks.h"
#include "events/kinds/SeasonPassGenericContent.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "program/GameController.h"
#include "rewards/RewardAnimationController.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"
#include "seasonpass/popups/SeasonPassGenericPopup.h"
#include "seasonpass/popups/SeasonPassSubOffers.h"
#include "seasonpass/track/SeasonPassMainPopupCustom.h"
#include "seasonpass/track/SeasonPassPhaseDividerController.h"
#include "seasonpass/track/SeasonPassRows.h"
#include "shop/Shopping.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/Seeds.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;
constexpr const char* Track = "seasonpass_main_meta";
// Midnight UTC. Counted from here in hours, round k of the short season runs from 96k to 96k + 72,
// and its pause fills the 24 hours after that.
constexpr std::int64_t Monday = 1'799'020'800;  ///< ten hours before the player begins

/// Rounds of three days and a day's pause, with phases of 1, 1 and 3 points. All rewards are gems, which nothing else
/// gives here: phase p has 2^p of them, and sixteen times as many with the gold pass.
PlayerStart InShortSeason(std::string_view changes = "") {
  // Both rewards come from the id by a shift: phase 2 gives 1 << 2 = 4 gems to everybody and 16 <<
  // 2 = 64 with the pass. The eight rewards are different bits, so a gain of 36 can be read as 32
  // and 4.
  auto phase = [](int id, int points) {
    auto gems = [](int count) {
      return JoinText(R"({"ChestSpriteIndex": -1, "Currencies": [{"Type": "CosmeticCurrency", "Quantity": )", count,
                      "}]}");
    };
    return JoinText(R"({"PhaseID": )", id, R"(, "TotalPoint": )", points, R"(, "Reward": )", gems(1 << id),
                    R"(, "PaidReward": )", gems(16 << id), "}");
  };
  PlayerStart start = AtQuietHome(22);
  // Each phase counts its own points: the first win fills phase 1, the second phase 2, and three
  // more fill phase 3, five in all. Phase 0 needs none, and its golden reward is the welcome gift.
  start.Remote.emplace_back(
      "ql_season_pass_config",
      JoinText(R"({"UnlockLevel": 2, "UseLocalTime": false, "DurationSeconds": 259200, "StartSeconds": )", Monday,
               R"(, "SeasonPassItem": {"JsonData": {"FreePhase": )", phase(0, 0), R"(, "Phases": [)", phase(1, 1), ",",
               phase(2, 1), ",", phase(3, 3), "]}}}"));
  // A text that is passed in takes the place of the whole config built above, not of single fields
  // in it.
  if (!changes.empty()) start.Remote.back().second = changes;
  return start;
}

// The references are asked for anew at each use and kept nowhere, so a restart cannot leave a test
// with an entity of the run before.
ActiveSeason& SeasonOf(const Player& player) { return *player.Game().ActiveSeason; }
SeasonPassItemEntity& SavedOf(const Player& player) { return *SeasonOf(player).SeasonPassItemEntity; }
std::int32_t GemsOf(const Player& player) { return player.Game().MainCurrencyEntity->CosmeticCurrency; }

/// Also until the points have flown into the icon.
void Settle(Player& player) {
  // Idle comes first, so that popups which open by themselves are there to be closed; the wait
  // after them is for the flight.
  player.Idle();
  player.ClosePopups();
  player.Wait(2.5);
}

// Worth one point while a round is running.
void WinAndSettle(Player& player) {
  player.EnterLevel();
  player.Win();
  Settle(player);
}

void OpenTrack(Player& player) {
  player.Tap("SeasonIcon/Inner");
  player.AwaitPopup(Track);
  // The track replays the points won since it was last open, and a caller who needs its final
  // state has to wait for the end of that. ASSERT leaves this helper but not the test that called
  // it.
  ASSERT_TRUE(player.Await([] { return !*SeasonPassMainPopupCustom::IsPhaseAnimationActive; }));
  player.Wait(0.5);
}

/// Taps all that can be claimed of what is seen.
void ClaimWhatIsSeen(Player& player) {
  // The buttons are asked for once, before the first tap; what the taps bring up or take away is
  // not followed.
  for (const std::string& button : player.Buttons()) {
    if (button.ends_with("/Claim")) player.Tap(button);
  }
  player.Wait(0.7);
}

/// Until the track opens again, with the locks still on it.
void BuyGoldPass(Player& player) {
  // The caller has to have opened the offer, or something that leads to it; this waits for it,
  // buys, and confirms in the store's sheet.
  player.AwaitPopup("seasonpass_purchase_meta");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Confirm");
  player.AwaitPopup(Track);
}

void PayForGoldPass(Player& player) {
  BuyGoldPass(player);
  // Time for the locks to come off and the welcome gift to be claimed, needed where gems are
  // counted or the track is used afterwards.
  player.Wait(3);
}

TEST(Season, IsPlayedFromItsFirstTokenToTheNextOne) {
  Player player(InShortSeason());
  AwaitStore(player);
  const std::int32_t gems = GemsOf(player);
  WinAndSettle(player);
  WinAndSettle(player);
  EXPECT_EQ(SavedOf(player).Point, 2);
  // Two points reach phases 1 and 2; with phase 0 that makes three free rewards that wait.
  EXPECT_EQ(player.TextAt("SeasonIcon/Inner/Waiting/Badge/Count"), "3");

  player.Tap("SeasonIcon/Inner");
  // The band counts from 1. It begins there, and after two points have been replayed it stands at
  // 3, with none of the three points this phase needs.
  EXPECT_EQ(player.TextAt("Band/Phase/Text"), "1");
  EXPECT_TRUE(player.Await([] { return IsShining(*World::Find<SeasonPassMainPopupCustom>()->ProgressBar); }));
  ASSERT_TRUE(player.Await([&] { return SavedOf(player).WaitingPopupPoint == 0; }));
  EXPECT_EQ(player.TextAt("Band/Phase/Text"), "3");
  EXPECT_EQ(player.TextAt("Band/Bar/Label"), "0/3");
  player.Wait(1);
  // Row 3 holds phase 2, hence the 4 gems. They are in the save while the item is still flying.
  player.Tap("SeasonPhaseRow#3/Free/Claim");
  player.Wait(0.3);
  EXPECT_EQ(player.TextAt("SeasonFlyingReward/Item/Count"), "4");
  EXPECT_EQ(GemsOf(player), gems + 4);

  player.Tap("Gold/Activate");
  PayForGoldPass(player);
  EXPECT_EQ(GemsOf(player), gems + 4 + 16) << "the welcome gift is claimed at once";
  EXPECT_TRUE(player.Sees("Active!"));
  EXPECT_EQ(player.CutTexts(), Lines());

  player.Away(4 * Player::Day);
  player.Tap("ClaimAll");
  Settle(player);
  // The round is over. Phases 0 to 2 give 7 gems to everybody and 112 with the pass, 17 * 7 = 119
  // in all. The 4 and the 16 claimed earlier are among them, so a reward paid twice would show.
  EXPECT_EQ(GemsOf(player), gems + 17 * (1 + 2 + 4));
  EXPECT_FALSE(SavedOf(player).IsPaid);

  WinAndSettle(player);
  player.Restart();
  Settle(player);
  EXPECT_EQ(SavedOf(player).Point, 1);
  EXPECT_EQ(player.Warnings(), Lines());
}

/// Takes the season's icon away before anything is shown in it.
class NoSeasonIcon final : public IEventReceiver<MetaEvents::RegisterHomeIcon> {
  void OnEvent(MetaEvents::RegisterHomeIcon e) override {
    if (e.HomeIconOuter->GetName() == "SeasonPass") e.HomeIconOuter->Owner().Destroy();
  }
};

TEST(Season, NeedsNoIcon) {
  // Declared before the player and so destroyed after him, and registered through InEveryRun so
  // that the runs after a restart have no icon either.
  NoSeasonIcon noIcon;
  Player player(InShortSeason());
  player.InEveryRun([&] { EventBus<>::Register(noIcon); });
  Settle(player);
  ASSERT_FALSE(World::Find<SeasonPassButtonInner>());
  ASSERT_TRUE(SeasonOf(player).Available);
  WinAndSettle(player);
  EXPECT_EQ(SavedOf(player).EarnedPoints(), 1);

  // Leads from hour 10 to hour 82, into the pause.
  player.Away(3 * Player::Day);
  Settle(player);
  EXPECT_TRUE(SavedOf(player).IsFinished) << "a reward waits";
  // At hour 106 the time of the next round has come, but the old one has to keep its point until
  // its reward is claimed.
  player.Restart(Player::Day);
  Settle(player);
  EXPECT_EQ(SavedOf(player).Point, 1);
  // Without an icon to tap, the event opens the track.
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = player.Game().ActiveSeason, .IsMain = true});
  player.Tap("ClaimAll");
  Settle(player);
  EXPECT_TRUE(SeasonOf(player).Available);
  EXPECT_EQ(SavedOf(player).EarnedPoints(), 0) << "the next round";
}

TEST(Season, TheShippedOneRunsWhereTheServersNameNoOther) {
  // One level on each side of the point from which the shipped season is open to a player.
  for (const std::int32_t level : {5, 22}) {
    PlayerStart start = AtQuietHome(level);
    start.Remote.emplace_back("ql_season_pass_config", R"({"IsDefault": true})");
    Player player(start);
    Settle(player);
    EXPECT_EQ(player.CanTap("SeasonIcon/Inner"), level == 22);
    EXPECT_EQ(player.Warnings(), Lines());
  }
}

TEST(Season, WhatIsClaimedAtItsEndFliesHome) {
  PlayerStart start = AtQuietHome(22);
  start.Remote.emplace_back("ql_season_pass_config", R"({"IsDefault": true})");
  Player player(start);
  Settle(player);
  WinAndSettle(player);
  WinAndSettle(player);
  // Taken before the leap, since the counter has to hold on to this amount while the reward flies,
  // whatever the save says by then.
  const std::int32_t coins = player.Coins();
  player.Away(28 * Player::Day);
  Settle(player);
  player.Tap("SeasonIcon/Inner");
  player.Tap("ClaimAll");
  EXPECT_TRUE(player.Await([&] { return player.Game().RewardAnimationController->IsAnimating(); }, 1));
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(coins)) << "until they land";
  Settle(player);
  EXPECT_GT(player.Coins(), coins);
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
}

TEST(Season, GoesOnInItsOlderArtWhileTheNewerIsOnItsWay) {
  Player player(InShortSeason());
  WinAndSettle(player);
  // A line break added to each file makes the art differ from the host's, and at a hundredth of a
  // byte a second the host's does not arrive during the test.
  for (const auto& file : std::filesystem::directory_iterator(player.DataFolder() / "packs/season1")) {
    WriteWholeFile(file, ReadWholeFile(file).value() + "\n");
  }
  player.SetSetting("content_bytes_a_second", "0.01");
  player.Restart();
  Settle(player);
  player.Wait(5);
  EXPECT_TRUE(player.CanTap("SeasonIcon/Inner"));
}

TEST(Season, ItsArtIsAskedForLessAndLessWhereItCannotBeHad) {
  PlayerStart start = InShortSeason();
  start.Settings = {{"content_failing", "season_pass_1"}};
  Player player(start);
  Settle(player);
  player.Wait(100);
  // At most six warnings in more than 100 seconds: the tries have to grow rarer. They may not grow
  // too rare, though, for once the host is well the icon has to come within a minute and five
  // seconds.
  EXPECT_LE(player.Warnings().size(), 6u);
  Run::Current().ContentPacks().Faults.clear();
  EXPECT_TRUE(player.Await([&] { return player.CanTap("SeasonIcon/Inner"); }, Player::Minute + 5));
}

TEST(Season, AReplayThatIsClosedHalfWayLeavesNothingBehind) {
  Player player(InShortSeason());
  Settle(player);
  // Booked on the save directly, as if two levels had been won, so that the track has something to
  // replay.
  SavedOf(player).AddWaitingPoint(2);
  player.Tap("SeasonIcon/Inner");
  player.Wait(2.8);
  // Proves that the wait ended in the middle of the replay; otherwise Back would close a track
  // that is already at rest.
  ASSERT_TRUE(*SeasonPassMainPopupCustom::IsPhaseAnimationActive);
  player.Back();
  player.Idle();
  EXPECT_EQ(SavedOf(player).WaitingPopupPoint, 0);
  // Belongs to the class and not to one popup: if it stayed set, the track opened next would seem
  // to be replaying still.
  EXPECT_FALSE(*SeasonPassMainPopupCustom::IsPhaseAnimationActive);
  OpenTrack(player);
  EXPECT_EQ(player.TextAt("Band/Phase/Text"), "3");
  EXPECT_FALSE(*SeasonPassPhaseDividerController::LockObjectBlockForAnimation);
}

TEST(Season, AButtonAnswersWhileTheLastWinsAreReplayedAndAFinishedTrackPromisesNoMore) {
  Player player(InShortSeason());
  Settle(player);
  // Five points fill all three phases, so the replay ends on a finished track, where the promise
  // of more has to go.
  SavedOf(player).AddWaitingPoint(5);
  const std::int32_t gems = GemsOf(player);
  player.Tap("SeasonIcon/Inner");
  player.Tap("SeasonPhaseRow#1/Free/Claim");
  // The free gem of phase 0, paid while the replay is still running, as the next check makes sure.
  EXPECT_EQ(GemsOf(player), gems + 1);
  EXPECT_TRUE(*SeasonPassMainPopupCustom::IsPhaseAnimationActive && player.Sees("Every level you win"));
  ASSERT_TRUE(player.Await([] { return !*SeasonPassMainPopupCustom::IsPhaseAnimationActive; }));
  EXPECT_FALSE(player.Sees("Every level you win"));
}

TEST(Season, TokensFlyEvenIfThePopupHasShownTheirPoints) {
  Player player(InShortSeason());
  Settle(player);
  SavedOf(player).AddWaitingPoint(1);
  // Leaves the tokens still to fly, as if the track had been opened in between and had shown the
  // point already.
  SavedOf(player).WaitingPopupPoint = 0;
  player.EnterLevel();
  SeasonOf(player).ShowEligible = true;  // for a win that adds no point
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Level() == 23; }));
  SeasonOf(player).ShowEligible = false;
  Settle(player);
  EXPECT_EQ(SavedOf(player).Point, 1);
  EXPECT_EQ(SavedOf(player).WaitingTokenPoint, 0);
}

TEST(Season, ALongRoundKeepsItsPointsBeyondItsFirstWeek) {
  // The ordinary season of AtQuietHome; the short one would be in its third round after ten days.
  Player player(AtQuietHome(22));
  Settle(player);
  WinAndSettle(player);
  player.Away(10 * Player::Day);
  Settle(player);
  EXPECT_EQ(SavedOf(player).Point, 1);
}

/// Of so many hours ahead of UTC.
class SeasonInZone : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(, SeasonInZone, testing::Values(-8, 9));

TEST_P(SeasonInZone, TheShippedOneRunsForAsLongAsItsIconSays) {
  PlayerStart start = AtQuietHome(22);
  start.Date = "2027-01-23T14:30:00Z";
  start.ZoneHours = GetParam();
  Player player(start);
  WinAndSettle(player);
  // From 14:30 it is nine and a half hours to midnight UTC, less what the win took. The same is
  // expected in both zones, so the end follows UTC and not the zone of the device.
  EXPECT_TRUE(player.TextAt("SeasonIcon/Inner/Sign/Countdown").starts_with("09:2"));
  // Together 9 hours and 15 minutes, still within the countdown; the further hour after the loop
  // goes beyond it.
  for (const double hours : {1.0, 8.25}) {
    player.Away(hours * Player::Hour);
    Settle(player);
    EXPECT_TRUE(player.CanTap("SeasonIcon/Inner")) << hours;
    EXPECT_EQ(SavedOf(player).Point, 1);
  }
  player.Away(Player::Hour);
  Settle(player);
  EXPECT_FALSE(player.CanTap("SeasonIcon/Inner"));
}

TEST(Season, ItsButtonsExplainAndLeadOn) {
  Player player(InShortSeason());
  Settle(player);
  OpenTrack(player);
  player.Tap("SeasonPhaseRow#1/Paid/Card");
  EXPECT_TRUE(player.Sees("to claim this reward"));
  player.Tap("About");
  player.AwaitPopup("seasonpass_info_meta");
  // Named together with its popup, because the track has a Gold/Activate too.
  player.Tap("SeasonPassInfoPopup/Gold/Activate");
  player.Tap("SeasonGoldPassOffer/Close");
  player.Tap("PlayOn");
  EXPECT_TRUE(player.Await([&] { return player.Screen() == "level"; }));
}

TEST(Season, TheShopSellsItsGoldPass) {
  Player player(InShortSeason());
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 2);
  BuyGoldPass(player);
  // The welcome gift is booked at once, although on the screen it has still to rise from its card.
  EXPECT_TRUE(SavedOf(player).IsPhaseItemClaimed(0, SeasonTrack::Paid));

  auto isAnyCard = [](auto is) {
    return std::ranges::any_of(World::FindAll<SeasonPassPaidClaimableController>(),
                               [&](auto* card) { return is(*card); });
  };
  auto isLocked = [](SeasonPassPaidClaimableController& card) { return card.PhaseLock->Owner().IsActive(); };
  auto isGiving = [](SeasonPassPaidClaimableController& card) {
    return !card.RewardAnimationParent->Children().empty();
  };
  EXPECT_TRUE(isAnyCard(isLocked));
  EXPECT_TRUE(player.Await([&] { return isAnyCard(isGiving); })) << "its welcome gift rises";
  // By the time the gift shows, the locks have to be gone. BuyGoldPass is used above because the
  // three more seconds of PayForGoldPass would pass over this moment.
  EXPECT_FALSE(isAnyCard(isLocked)) << "but not from a locked card";
}

TEST(Season, NothingComesBetweenThePurchaseOfItsGoldPassAndItsTrack) {
  Player player(InShortSeason());
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 2);
  player.AwaitPopup("seasonpass_purchase_meta");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Confirm");
  EXPECT_TRUE(player.Await([&] {
    // Presses Back at each look, from the purchase up to the track. If it got through to home in
    // between, the question whether to quit would open, which ends the wait and fails the check of
    // the popups.
    player.Back();
    return player.IsOpen(Track) || player.IsOpen("meta_quit");
  }));
  EXPECT_EQ(player.Popups(), Lines{Track});
}

/// How often each phase's golden button comes in while the track replays what was won.
std::map<std::string, int> CountGoldenClaims(Player& player) {
  std::map<std::string, int> arrivals;
  std::set<std::string> shown;
  // Await serves as a clock here: this answers false each time, so it goes on looking for the
  // whole 12 seconds, and the result is thrown away.
  const auto watch = [&] {
    for (const SeasonPassPhaseItemUI* row : World::FindAll<SeasonPassPhaseItemUI>()) {
      const MorvelButton& claim = *row->PaidClaimableController->ClaimButtonImage;
      const std::string phase = row->PhaseNo->Content();
      // A button scaled to nothing cannot be seen and counts as gone; if it grows again, that is
      // another arrival.
      if (!claim.Owner().IsActive() || claim.Place().LocalScale().x == 0) {
        shown.erase(phase);
      } else if (shown.insert(phase).second) {
        // Reached only when the phase was not among those shown at the last look, so a button that
        // stays is counted once.
        ++arrivals[phase];
        // Compared as text, which keeps the order for phases of one digit. The band moves on with
        // the replay, and a golden button has to belong to a phase below it.
        EXPECT_LT(phase, player.TextAt("Band/Phase/Text")) << "it isn't reached yet";
      }
    }
    return false;
  };
  std::ignore = player.Await(watch, 12);
  return arrivals;
}

TEST(Season, EachGoldenClaimComesOnceAndNotBeforeItsPhase) {
  using Arrivals = std::map<std::string, int>;
  // With isFirstSeen the track is opened and closed after the first win, so that the second is all
  // that is left to replay after the purchase. The golden buttons of both phases have to come all
  // the same.
  for (const auto& [wins, isFirstSeen] : {std::pair{1, false}, {2, false}, {2, true}}) {
    SCOPED_TRACE(testing::Message() << wins << isFirstSeen);
    Player player(InShortSeason());
    AwaitStore(player);
    WinAndSettle(player);
    if (isFirstSeen) {
      OpenTrack(player);
      player.Back();
    }
    if (wins == 2) WinAndSettle(player);
    TurnToShop(player);
    TapPrice(player, 2);
    player.AwaitPopup("seasonpass_purchase_meta");
    player.Tap("SeasonGoldPassOffer/Buy");
    player.Tap("Sheet/Confirm");
    player.AwaitPopup(Track);
    EXPECT_EQ(CountGoldenClaims(player), (wins == 2 ? Arrivals{{"1", 1}, {"2", 1}} : Arrivals{{"1", 1}}));
  }
}

TEST(Season, ItsOfferSaysWhyItCannotSell) {
  Player player(InShortSeason());
  AwaitStore(player);
  OpenTrack(player);
  player.Tap("Gold/Activate");
  player.SetNetwork(false);
  // The offer stays open when the purchase fails, so PayForGoldPass can go on from it once the
  // network is back.
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Wait(0.3);
  EXPECT_TRUE(player.Sees("No connection"));
  player.SetNetwork(true);
  PayForGoldPass(player);
  EXPECT_TRUE(SavedOf(player).IsPaid);
}

TEST(Season, ALevelThatWasBegunInThePauseCountsForTheRoundInWhichItIsWon) {
  PlayerStart start = InShortSeason();
  start.Date = "2027-01-07T23:50:00Z";  // ten minutes before the next round
  Player player(start);
  Settle(player);
  ASSERT_FALSE(SeasonOf(player).Available);
  player.EnterLevel();
  // From 23:50 to 0:50, so the round begins while the level is already open.
  player.Away(Player::Hour);
  player.Wait(3);
  player.Win();
  Settle(player);
  EXPECT_TRUE(player.CanTap("SeasonIcon/Inner"));
  EXPECT_EQ(SavedOf(player).Point, 1);
}

TEST(Season, WhoHasWonSomethingInItStaysAlsoIfItAsksForAHigherLevelSince) {
  Player player(InShortSeason());
  AwaitStore(player);
  WinAndSettle(player);
  // Far above his level. The running round, in which he has a point, has to stay open to him until
  // it is claimed, but not the one after it.
  player.SetRemote("ql_season_pass_config", R"({"UnlockLevel": 99})");
  player.Restart(Player::Hour);
  Settle(player);
  WinAndSettle(player);
  EXPECT_EQ(SavedOf(player).Point, 2);
  const std::int32_t gems = GemsOf(player);
  player.Away(4 * Player::Day);
  player.Wait(3);
  player.Tap("SeasonIcon/Inner");
  player.Tap("ClaimAll");
  Settle(player);
  // Two points without a gold pass: the free rewards of phases 0, 1 and 2.
  EXPECT_EQ(GemsOf(player), gems + 1 + 2 + 4);
  EXPECT_FALSE(player.CanTap("SeasonIcon/Inner")) << "the next is for others";
}

TEST(Season, AnotherNumberTakesNothingFromThePlayer) {
  // Whether a level was won before the purchase. A pass that was used ends with its round; an
  // unused one goes over to the new number.
  for (const bool isPassUsed : {false, true}) {
    SCOPED_TRACE(isPassUsed);
    Player player(InShortSeason());
    AwaitStore(player);
    if (isPassUsed) WinAndSettle(player);
    player.Tap("SeasonIcon/Inner");
    player.Tap("Gold/Activate");
    PayForGoldPass(player);
    player.ClosePopups();
    const std::int32_t gems = GemsOf(player);

    player.SetRemote("ql_season_pass_config", R"({"SeasonPassItem": {"ID": 2, "JsonData": {"ID": 2}}})");
    player.Restart(5 * Player::Day);
    Settle(player);
    // After one win phases 0 and 1 are due: 1 free gem, then 2 and 32, which makes 35. The golden
    // 16 of phase 0 came with the purchase and are already in the amount kept. Without a win
    // nothing is due, not even the free gem.
    EXPECT_EQ(GemsOf(player), gems + (isPassUsed ? 17 * 2 + 1 : 0));
    EXPECT_EQ(player.Game().SeasonPassEntity->GetSeason(2)->IsPaid, !isPassUsed);
    EXPECT_TRUE(std::ranges::none_of(player.Warnings(), [](const std::string& warning) {
      return warning.find("expected") != std::string::npos;
    })) << "a season without points has no phases to read";
  }
}

TEST(Season, NewPhasesPayNothingForARoundThatIsDoneWith) {
  Player player(InShortSeason());
  Settle(player);
  // Three points reach phase 2 and leave one towards phase 3. By the new phases, of one point
  // each, they would reach phase 3 too, but a round that is claimed must not be reckoned again.
  SavedOf(player).AddWaitingPoint(3);
  player.Restart(4 * Player::Day);
  Settle(player);
  player.Tap("SeasonIcon/Inner");
  player.Tap("ClaimAll");
  Settle(player);
  const std::int32_t gems = GemsOf(player);
  std::string phases;
  for (int id = 1; id <= 3; ++id) phases += JoinText(id > 1 ? "," : "", R"({"PhaseID": )", id, R"(, "TotalPoint": 1})");
  player.SetRemote("ql_season_pass_config",
                   JoinText(R"({"SeasonPassItem": {"JsonData": {"Phases": [)", phases, "]}}}"));
  player.Restart(4 * Player::Day);
  Settle(player);
  EXPECT_EQ(GemsOf(player), gems);
  EXPECT_FALSE(SavedOf(player).HasProgress());
}

TEST(Season, AnotherNumberInTheMiddleOfARoundTakesNoGoldPass) {
  const TemporaryFolder assets;
  // A copy, because the catalog is changed: season 2 has to have art, for which it borrows that of
  // season 1. A season without art shows no icon.
  std::filesystem::copy(Folders::Assets(), assets.Path(), std::filesystem::copy_options::recursive);
  std::string packs = ReadWholeFile(assets / "packs/catalog.json").value();
  // Goes right behind the opening brace; the comma at its end joins it to the entry that follows,
  // so the catalog must not be empty.
  packs.insert(packs.find('{') + 1, R"("season_pass_2": { "Pack": "season1", "File": "Season.json" },)");
  WriteWholeFile(assets / "packs/catalog.json", packs);
  // Season 2 begins at the same moment as season 1, or a day later, so its round either matches
  // the old one or lies across it.
  for (const std::int64_t start : {Monday, Monday + 86'400}) {
    SCOPED_TRACE(start - Monday);
    PlayerStart asShipped = InShortSeason();
    asShipped.Assets = assets.Path();
    Player player(asShipped);
    AwaitStore(player);
    // Changes the number and the start, then lets 16 hours pass. The first call leads to hour 26
    // and the second to hour 42, and both lie within the round that is asked for.
    const auto playAs = [&](int number, std::int64_t since) {
      player.SetRemote("ql_season_pass_config",
                       JoinText(R"({"StartSeconds": )", since, R"(, "SeasonPassItem": {"ID": )", number,
                                R"(, "JsonData": {"ID": )", number, "}}}"));
      player.Restart(16 * Player::Hour);
      AwaitStore(player);
      Settle(player);
    };
    WinAndSettle(player);
    player.Tap("SeasonIcon/Inner");
    player.Tap("Gold/Activate");
    PayForGoldPass(player);
    player.ClosePopups();
    const std::int32_t gems = GemsOf(player);

    playAs(2, start);
    EXPECT_TRUE(SavedOf(player).IsPaid);
    // One win gives 1 + 2 + 32 = 35 here, since the golden 16 came with the purchase. The win in
    // season 2 brings the same 35 once more: the pass counts there too, but its welcome gift does
    // not come again.
    EXPECT_EQ(GemsOf(player), gems + 1 + 17 * 2) << "what he had won by then";
    WinAndSettle(player);
    OpenTrack(player);
    ClaimWhatIsSeen(player);
    player.ClosePopups();
    EXPECT_EQ(GemsOf(player), gems + 2 * (1 + 17 * 2)) << "another season has other rewards, but no other welcome gift";

    playAs(1, Monday);
    // Going back has to find season 1 as it was left, with its point, its pass and nothing to
    // claim. The pass ends when the restart after that leads into the next round.
    EXPECT_TRUE(SavedOf(player).IsPaid);
    EXPECT_EQ(SavedOf(player).Point, 1);
    EXPECT_EQ(SeasonOf(player).CountUnclaimedRewards(), 0);
    EXPECT_EQ(GemsOf(player), gems + 2 * (1 + 17 * 2));
    player.Restart(4 * Player::Day);
    Settle(player);
    EXPECT_FALSE(SavedOf(player).IsPaid);
  }
}

TEST(Season, ItsOfferEndsWithIt) {
  Player player(InShortSeason());
  AwaitStore(player);
  OpenTrack(player);
  player.Tap("Premium");
  player.AwaitPopup("seasonpass_purchase_meta");
  // Leads to hour 82, into the pause, while the offer is open.
  player.Away(3 * Player::Day);
  player.Wait(2);
  EXPECT_FALSE(player.IsOpen("seasonpass_purchase_meta"));
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.Popups(), Lines());

  // The pause is quiet, once the next round is known.
  Settle(player);
  player.Wait(10);
  // Listens from here on, after ten quiet seconds, so the save that takes note of the next round
  // is not among those heard.
  Heard<CommonEvents::ReturnSave> saves;
  player.Wait(5);
  for (const auto& save : saves.Events) {
    for (const auto& [key, text] : *save.Tmp) EXPECT_NE(key, "SeasonPassEntity");
  }
}

TEST(Season, AGoldPassThatComesInThePauseCountsForTheNextRound) {
  PlayerStart start = InShortSeason();
  // Hour 82, in the pause. The restart a day later lands at hour 106, in the next round.
  start.Date = "2027-01-07T10:00:00Z";
  // The lambda takes a copy of the quiet home's Arrange before it is replaced, and calls it first;
  // otherwise its preparations would be lost.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    game.SeasonPassEntity->AddSeason({.ID = 1}, /*showEligible=*/false)->IsPaid = true;
  };
  Player player(start);
  Settle(player);
  EXPECT_FALSE(SeasonOf(player).Available);
  player.Restart(Player::Day);
  Settle(player);
  ASSERT_TRUE(SeasonOf(player).Available);
  EXPECT_TRUE(SavedOf(player).IsPaid);
}

TEST(Season, OneThatLacksSomethingLeavesHomeWhole) {
  // Each text is the whole config, as InShortSeason puts it in place of its own. The last has a
  // phase to show and must bring up icon and track; the others must leave home without the icon
  // but playable.
  const std::pair<const char*, bool> cases[] = {
      {R"({"SeasonPassItem": {"Enabled": false}})", false},
      {R"({"SeasonPassItem": {"ID": 7, "JsonData": {"ID": 7}}})", false},  // no art
      {R"({"DurationSeconds": 0, "IntervalSeconds": 0})", false},
      {R"({"SeasonPassItem": {"JsonData": {"Phases": []}}})", false},
      {R"({"SeasonPassItem": {"JsonData": {"Phases": [{"PhaseID": 1, "PaidReward": {"ChestSpriteIndex": 9}}]}}})",
       true}};
  for (const auto& [config, isShown] : cases) {
    SCOPED_TRACE(config);
    Player player(InShortSeason(config));
    Settle(player);
    ASSERT_EQ(player.CanTap("SeasonIcon/Inner"), isShown);
    if (isShown) OpenTrack(player);
    player.EnterLevel();
  }
}

TEST(Season, WhatNothingOpensYetWorksToo) {
  Player player(InShortSeason());
  Settle(player);
  // Five of the seven points fill the phases, which gives 1 + 2 + 4 + 8 = 15 gems to claim; the
  // two beyond them are what the bank shows.
  SavedOf(player).AddWaitingPoint(7);
  auto open = [&](SeasonPassGenericContent type) {
    EventBus<MetaEvents::OpenSeasonPassGenericPopup>::Raise({.ActiveSeason = player.Game().ActiveSeason, .Type = type});
  };
  open(SeasonPassGenericContent::FINISH);
  player.Tap("Continue");
  player.AwaitPopup("seasonpass_claim_meta");
  EXPECT_EQ(player.TextAt("SeasonClaimItem/Count"), "15");
  player.Tap("Anywhere");
  player.Idle();

  open(SeasonPassGenericContent::BONUS_BANK_FINISH);
  player.Tap("Anywhere");
  player.Idle();
  EXPECT_EQ(player.TextAt("SeasonBankOpening/Amount"), "2");
  player.Tap("Anywhere");

  open(SeasonPassGenericContent::START);
  player.Tap("Continue");
  player.AwaitPopup(Track);
  player.Back();
  PopupManager::Instance()->ShowSample("SeasonPassPurchaseSuccessPopup");
  player.Tap("Continue");
  player.AwaitPopup(Track);
}

TEST(Season, ItsStripsLeadToTheGoldPass) {
  Player player(InShortSeason());
  AwaitStore(player);
  PopupManager::Instance()->ShowSample("LifePopup");
  player.Tap("SeasonPassLifeSubOffer/Card/Activate");
  player.Tap("SeasonGoldPassOffer/Close");

  player.EnterLevel();
  player.Lose();
  player.AwaitPopup("level_fail");
  const std::int32_t coins = player.Coins();
  const Ref<LevelFailPopup> popup = PopupManager::Instance()->FindPopup<LevelFailPopup>();
  // Puts the strip into the open popup by hand: the layout is looked up, made a child of the
  // popup, and has to be initialized before it is tapped.
  Instantiate(*Layouts::Find<SeasonPassFailSubOffer>("SeasonPassFailSubOffer"), &popup->Owner())
      .Initialize(popup, player.Game().ActiveSeason, ResultType::CapacityExceed);
  player.Tap("SeasonPassFailSubOffer/Card/Activate");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Confirm");
  player.Tap("SeasonPassPurchaseSuccessPopup/Continue");
  player.Idle();
  // The purchase has to close the popup of the lost level and lead back into that level, without
  // taking a coin.
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(player.Coins(), coins);
}

TEST(Season, NoStripOffersAPassThatIsOfNoUse) {
  // Closes the popup again after looking, so the same player can be asked more than once.
  auto hasStrip = [](Player& player) {
    PopupManager::Instance()->ShowSample("LifePopup");
    player.Idle();
    const bool isThere = player.Sees("Golden rewards");
    player.ClosePopups();
    return isThere;
  };
  {
    // Has a season, but is not offered its pass. The block ends this player before the next one is
    // made.
    Player beginner(AtQuietHome(12));
    Settle(beginner);
    ASSERT_TRUE(SeasonOf(beginner).Available);
    EXPECT_FALSE(hasStrip(beginner));
  }
  Player player(InShortSeason());
  Settle(player);
  WinAndSettle(player);
  EXPECT_TRUE(hasStrip(player));
  // At hour 82 the round is over and its reward waits.
  player.Away(3 * Player::Day);
  Settle(player);
  ASSERT_TRUE(SavedOf(player).IsFinished);
  EXPECT_FALSE(hasStrip(player));
}

TEST(Season, TheBankSaysHowFarItIs) {
  Player player(InShortSeason());
  AwaitStore(player);
  PopupManager::Instance()->ShowSample("SeasonSamplesPopup");
  player.Wait(2);
  EXPECT_TRUE(player.Sees("Comes with the Lantern Nights Gold Pass."));
  player.Tap("Bank/Card");
  player.Tap("SeasonGoldPassOffer/Close");

  // Written to the save directly, so the card does not hear of it; the event raised next makes it
  // look again. The points further down are done in the same way.
  SavedOf(player).IsPaid = true;
  EventBus<MetaEvents::SeasonPassPhaseDividerAnimationFinished>::Raise({});
  EXPECT_TRUE(player.Sees("Finish every step"));
  player.Tap("Bank/Card");
  EXPECT_TRUE(player.Sees("It holds the lanterns"));

  SavedOf(player).WaitingPoint = 100;
  EventBus<MetaEvents::SeasonPassPhaseDividerAnimationFinished>::Raise({});
  EXPECT_TRUE(player.Sees("It opens when"));
}

TEST(Season, ClaimingTheLastRewardOfAFinishedOneEndsItToo) {
  Player player(InShortSeason());
  Settle(player);
  const std::int32_t gems = GemsOf(player);
  WinAndSettle(player);
  player.Restart(4 * Player::Day);
  Settle(player);
  OpenTrack(player);
  // ClaimWhatIsSeen is not used because it waits afterwards, and the track could close before the
  // watch below begins.
  for (const std::string& button : player.Buttons()) {
    if (button.ends_with("/Claim")) player.Tap(button);
  }
  std::int32_t flying = 0;
  auto hasClosed = [&] {
    const auto* track = PopupManager::Instance()->FindPopup<SeasonPassMainPopupCustom>();
    // Keeps the number from the last look at which the popup was still there; once it has closed,
    // there is nothing to read it from.
    if (track) flying = track->AnimatingItemCount;
    return !track;
  };
  EXPECT_TRUE(player.Await(hasClosed, 4));
  EXPECT_EQ(flying, 0) << "it closed over a claim that was still to be seen";
  EXPECT_EQ(GemsOf(player), gems + 1 + 2);

  Settle(player);
  WinAndSettle(player);
  player.Restart();
  Settle(player);
  EXPECT_EQ(SavedOf(player).Point, 1);
  EXPECT_FALSE(SavedOf(player).IsFinished);
}

/// The rules, without any screen.
struct PlainSeason {
  std::int64_t Hour = 10;  ///< since Monday
  std::int64_t Round = 0;
  std::int32_t Points = 0, Gems = 0;
  bool IsPaid = false;
  std::set<std::int32_t> Claimed;  ///< by their gems

  // A round takes 72 of 96 hours. Round moves on in End alone, so at hour 106 with Round still 0
  // this is false, although the next round has begun by the clock.
  bool IsRunning() const { return Hour / 96 == Round && Hour % 96 < 72; }
  // The phases reached beyond phase 0. They are full at 1, 2 and 5 points: 4 points still make 2
  // phases, and 5 make 3.
  std::int32_t Phases() const { return Points >= 5 ? 3 : std::min(Points, 2); }
  // A set takes each reward once, so claiming it again adds nothing.
  void Claim(std::int32_t gems) { Gems += Claimed.insert(gems).second ? gems : 0; }
  bool HasReached(std::int32_t gems) const {
    // A reward is known by its gems: below 16 it is everybody's, from 16 on it is golden. Two
    // points make two phases, which opens 1, 2 and 4, and with the pass 16, 32 and 64.
    return gems < 16 ? gems <= 1 << Phases() : IsPaid && gems <= 16 << Phases();
  }
  /// True if something was left.
  bool End() {
    const std::int32_t before = Gems;
    // Without a point nothing is paid at the end, not even phase 0.
    for (std::int32_t gems = 1; gems < 256 && Phases() > 0; gems *= 2) {
      if (HasReached(gems)) Claim(gems);
    }
    const bool hasGained = Gems != before;
    // A pass under which no point was won goes on to the next round. It has to be worked out
    // before the points are cleared below.
    const bool isPassLeft = IsPaid && Points == 0;
    // The added 24 hours make a pause count for the round after it: hour 82 gives 106 / 96 = 1.
    // Called again in the same pause, End changes nothing and answers false.
    Round = (Hour + 24) / 96, Points = 0, IsPaid = isPassLeft;
    // Free rewards start afresh. A pass that goes on keeps its golden 16 marked as claimed, so the
    // welcome gift is not expected twice.
    std::erase_if(Claimed, [&](std::int32_t gems) { return gems < 16 || !isPassLeft; });
    return hasGained;
  }
};

/// Wherever he is in the game, which is paused, or sleeps with the device.
void LetTimePass(Player& player, double seconds, unsigned chance) {
  // The lowest three bits choose where he is: 0 and 1 on the track, at once or after two seconds,
  // 2 in the shop, 3 in a level, 4 to 7 wherever he was. The bit above them chooses sleep. So 11,
  // which is 8 + 3, is a level on a sleeping device.
  const unsigned place = chance % 8;
  if (place < 2 && player.CanTap("SeasonIcon/Inner")) {
    player.Tap("SeasonIcon/Inner");
    player.Wait(2. * place);
  }
  if (place == 2) TurnToShop(player);
  if (place == 3) player.EnterLevel();
  chance & 8 ? player.Sleep(seconds) : player.Away(seconds);
  player.Wait(1);
  player.ClosePopups();
  if (place == 2) player.Tap("HomeTab");
  if (place == 3) player.Tap("TopView/Back");
}

class SeasonHistories : public testing::TestWithParam<unsigned> {};
INSTANTIATE_TEST_SUITE_P(Seeds, SeasonHistories, testing::Values(1u, 2u));

TEST_P(SeasonHistories, LoseNothingAndGiveNothingTwice) {
  std::mt19937 random(unsigned(FirstSeed()) + GetParam());
  Player player(InShortSeason());
  AwaitStore(player);
  PlainSeason plain{.Gems = GemsOf(player)};
  // At least 40 steps, and further until the third round has been reached.
  for (int step = 0; step < 40 || plain.Round < 2; ++step) {
    // Outside a round there is nothing to win, claim or buy, which leaves 5 and 6, the deeds that
    // let time pass.
    const auto deed = plain.IsRunning() ? random() % 7 : 5 + random() % 2;
    SCOPED_TRACE(JoinText("step ", step, ", deed ", deed, ", hour ", plain.Hour));
    if (deed < 3) {  // what a win does; boards would only take time
      ASSERT_TRUE(GameController::Instance()->IsValidToAddSeasonPoints());
      SavedOf(player).AddWaitingPoint(1);
      SeasonPassButtonInner::ArrangeWaitingPoints(SeasonOf(player), SeasonPassButtonInner::Saving::Later);
      ++plain.Points;
    } else if (deed == 3 || (deed == 4 && plain.IsPaid)) {
      OpenTrack(player);
      const std::int32_t before = GemsOf(player);
      ClaimWhatIsSeen(player);
      for (std::int32_t gems = 1; gems < 256; gems *= 2) {
        // Each reward is one bit of the gain: 38 is 32, 4 and 2. A bit that is not reached yet is
        // left out, so a reward paid too early makes the sums differ below.
        if (((GemsOf(player) - before) & gems) && plain.HasReached(gems)) plain.Claim(gems);
      }
    } else if (deed == 4) {
      AwaitStore(player);
      OpenTrack(player);
      player.Tap("Gold/Activate");
      PayForGoldPass(player);
      plain.IsPaid = true;
      // The purchase claims the welcome gift by itself.
      plain.Claim(16);
    } else {
      // Whole days, from none to four. From hour 10 on, the model thus stands at hour 10, 34, 58
      // or 82 of its 96, far from each border, so the time played meanwhile, which it does not
      // count, makes no difference.
      const auto hours = std::int64_t(24 * (random() % 5));
      const double seconds = double(hours) * Player::Hour;
      deed == 5 ? LetTimePass(player, seconds, unsigned(random())) : player.Restart(seconds);
      plain.Hour += hours;
      Settle(player);
      // A leap over the whole pause comes here too, since Round still names the old round. End
      // then decides whether the game has to be waiting with something to claim.
      if (!plain.IsRunning() && plain.End()) {
        OpenTrack(player);
        player.Tap("ClaimAll");
      }
    }
    Settle(player);
    ASSERT_EQ(GemsOf(player), plain.Gems);
    // Right after a start in the pause it is looked for a little less often.
    ASSERT_TRUE(player.Await([&] { return player.CanTap("SeasonIcon/Inner") == plain.IsRunning(); }, 6));
    // Points and pass are compared while a round runs; in the pause the gems and the icon are
    // enough.
    if (!plain.IsRunning()) continue;
    ASSERT_EQ(SavedOf(player).EarnedPoints(), plain.Points);
    ASSERT_EQ(SavedOf(player).IsPaid, plain.IsPaid);
  }
}

/// The gems of everybody's row, the first one among them.
std::int32_t GemsFor(std::int32_t points) { return points >= 5 ? 15 : points >= 2 ? 7 : points >= 1 ? 3 : 0; }

/// He wins in whichever round his clock shows, and claims now and then.
TEST_P(SeasonHistories, PayAllThatWasWonByWrongClocks) {
  std::mt19937 random(unsigned(FirstSeed()) + GetParam());
  Player player(InShortSeason());
  AwaitStore(player);
  Settle(player);
  const std::int32_t gems = GemsOf(player);
  std::map<std::int64_t, std::int32_t> rounds;  ///< the points of each, by its start
  std::int64_t paidRound = 0;
  // A finished round is settled as a whole by ClaimAll; a running one gives what has been reached
  // so far.
  const auto claim = [&] {
    OpenTrack(player);
    SavedOf(player).IsFinished ? player.Tap("ClaimAll") : ClaimWhatIsSeen(player);
    Settle(player);
  };
  double off = 0;
  const auto setClock = [&](double days) {
    // The days by which the clock is wrong are exchanged for the new number, and the difference is
    // the turn: from 3 ahead to 4 behind it is -7 days.
    const double turn = (days - std::exchange(off, days)) * Player::Day;
    random() % 2 ? player.Reboot(turn) : player.TurnClock(turn);
    Settle(player);
  };
  for (int step = 0; step < 25; ++step) {
    const bool hasSeason = SeasonOf(player).Available;
    const auto deed = random() % 6;
    if (deed < 2) {
      // One time in four he goes back by 27 years, otherwise to a day between 10 behind and 9
      // ahead.
      setClock(random() % 4 == 0 ? -27 * 365. : double(random() % 20) - 10);
    } else if (deed == 2 && hasSeason && SavedOf(player).HasProgress()) {
      claim();
    } else if (deed == 3 && hasSeason && IsGoldPassOnSale() && paidRound == 0) {
      SavedOf(player).ArrangePayStatus(true);
      // The round that his clock shows now, named by its start. While this is 0 he has no pass, so
      // he gets one at most.
      paidRound = SavedOf(player).StartSeconds;
      Settle(player);
    } else if (GameController::Instance()->IsValidToAddSeasonPoints()) {
      // Deeds 2 and 3 come here as well when there is nothing to claim or no pass to be had.
      SavedOf(player).AddWaitingPoint(1);
      SeasonPassButtonInner::ArrangeWaitingPoints(SeasonOf(player), SeasonPassButtonInner::Saving::Later);
      ++rounds[SavedOf(player).StartSeconds];
    }
  }
  // Later than the clock has stood above, so the rounds he has won in are past. Each claim settles
  // one of them, and the bound on the loop makes the test fail instead of running on if one does
  // not go away.
  setClock(21);
  for (std::size_t i = 0; i <= rounds.size() && SeasonOf(player).Available && SavedOf(player).HasProgress(); ++i)
    claim();

  std::int32_t due = 0, most = 0;
  for (const auto& [start, points] : rounds) due += GemsFor(points), most = std::max(most, GemsFor(points));
  // What the free rewards do not explain has to come from the gold pass.
  const std::int32_t golden = GemsOf(player) - gems - due;
  // The pass is worth at least its welcome gift, or what its own round has earned: 16 * 7 = 112
  // for two points. The upper limit takes the best of the rounds, since an unused pass may go over
  // to another.
  EXPECT_GE(golden, paidRound == 0 ? 0 : 16 * std::max(1, GemsFor(rounds[paidRound])));
  EXPECT_LE(golden, paidRound == 0 ? 0 : 16 * std::max(1, most)) << "a gold pass gives nothing twice";
}

}  // namespace
}  // namespace quillon
