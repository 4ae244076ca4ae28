/*
 * Plays a seeded random run of levels, claims, offers and clock changes against the timed events,
 * and after each step compares the game's records and labels with books that the test keeps by its
 * own rules. Wanderers() pairs a selection of events with a seed, and the selection gates both the
 * deeds and the checks. Playing, claiming and buying write to the books under a round number
 * worked out from the schedule; Wander() moves just the time, the zone or the run. Wake() has to
 * come before the first deed and again after a restart.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <set>
#include <utility>

#include "competitions/firework/FireworkRainController.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "features/SleepingEvents.h"
#include "features/checkpoints/Prize.h"
#include "features/checkpoints/RewardScreen.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Solver.h"
#include "rewards/Countdown.h"
#include "support/Seeds.h"

// Somebody who wins, loses, claims and buys at random while his clocks and zones wander, and keeps books of his own.
namespace quillon {
namespace {

// Bits that are tested with &, so WithAll is 1 + 2 + 4 + 8 = 15 and a new event needs the next
// free bit as well as a larger WithAll.
enum Awake { WithBubbles = 1, WithBalloons = 2, WithLadder = 4, WithTreasure = 8, WithAll = 15 };

class WanderingPlayer : public SleepingEvents, public testing::WithParamInterface<std::pair<Awake, int>> {
 protected:
  bool Has(Awake event) const { return (GetParam().first & event) != 0; }
  void Note(const std::string& deed) { Log::Info("Wandering player: ", deed); }

  // Feeds each selected fever panel its current climb and wakes the ladder and the treasure if
  // they are selected. The panels are looked up anew on each call, so none is held across a
  // restart; both places that restart call Settle() first and then this.
  void Wake() {
    for (FeverPanelOuter* panel : World::FindAll<FeverPanelOuter>()) {
      if (Has(panel->FeverType == FeverType::Balloon ? WithBalloons : WithBubbles))
        panel->Feed(FeverClimb::Now(panel->FeverType));
    }
    if (Has(WithLadder)) WakeLadder();
    if (Has(WithTreasure)) WakeTreasure();
    player.Wait(0.1);
  }

  // His books. A round is known by its number in the schedule, which no zone changes.

  static std::int64_t NumberOf(std::int64_t startMs, std::int64_t firstSeconds, std::int64_t periodSeconds) {
    // Rounding to the nearest whole period absorbs a start that a zone has shifted by less than
    // half a period. With a first start at 1000 s and a period of 500 s, a start at 2000 s gives
    // 2, and one shifted to 2100 s gives 2.2 and so still 2.
    return std::llround((double(startMs) / 1000 - double(firstSeconds)) / double(periodSeconds));
  }
  // Reads the start from the record itself, so the number changes once the record moves on to
  // another round. A period is the running time plus the pause after it.
  std::int64_t LadderRound() {
    const LadderOfFameData& data = *LastLevel().LadderOfFameData;
    return NumberOf(Climb().CurrentStartDateMs, data.StartTimeStampUnixSeconds,
                    data.DurationSeconds + data.IntervalSeconds);
  }
  std::int64_t TreasureRound() {
    const auto data = Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
    return NumberOf(player.Game().ShopEntity->EndlessTreasureStartMs, data->StartUnix,
                    data->DurationSeconds + data->IntervalSeconds);
  }
  using FeverRound = std::pair<FeverType, std::int64_t>;
  // The type belongs to the key because both fevers number their rounds from their own schedule
  // and could otherwise share points.
  static FeverRound RoundOf(const FeverClimb& climb) {
    return {climb.Type, NumberOf(climb.Entity->CurrentStartDateMs, climb.Config->StartTimeStampUnixSeconds,
                                 climb.Config->DurationSeconds + climb.Config->IntervalSeconds)};
  }

  // What he does.

  void BeginLevel() {
    // Books the level as lost from the start: the step falls to the checkpoint below, and held_
    // keeps the round and the step from before. With checkpoints at 5 and 10, step 7 is held and
    // the book says 5; EndLevelWon() puts 7 back and adds one, which makes 8. A lost level needs
    // no further entry.
    if (!Has(WithLadder)) return;
    Climb().SetPreLose();
    const std::int64_t round = LadderRound();
    held_ = {round, steps_[round]};
    if (LadderClimb::Now().IsRunning()) steps_[round] = CheckpointBelow(steps_[round]);
  }
  // Gives the highest checkpoint at or below the step, or 0 if there is none. It takes the last
  // match, so it relies on the checkpoints being in ascending order.
  std::int32_t CheckpointBelow(std::int32_t step) {
    std::int32_t last = 0;
    for (const auto& one : LastLevel().LadderOfFameData->Checkpoints) {
      if (one.Step <= step) last = one.Step;
    }
    return last;
  }
  void EndLevelWon(std::int32_t points) {
    LastLevel().SetLevelWon(true);
    if (Has(WithLadder)) {
      Climb().SetWin();
      // The held step goes back to the round in which the level began, while the win below counts
      // in the round that is current now. These differ if time has passed during the level.
      steps_[held_.first] = std::max(steps_[held_.first], held_.second);
      const std::int64_t round = LadderRound();
      std::int32_t& step = steps_[round];
      // A win outside a running round adds nothing, and one at the last checkpoint leaves the step
      // there.
      if (LadderClimb::Now().IsRunning())
        step = std::min(step + 1, LastLevel().LadderOfFameData->Checkpoints.back().Step);
      // Walks down through the checkpoints reached so far: from step 10 with checkpoints 5 and 10
      // it enters 10, then 5, and stops at 0. Entering one again changes nothing, since reached_
      // is a set of step and round.
      for (std::int32_t reached = CheckpointBelow(step); reached > 0; reached = CheckpointBelow(reached - 1))
        reached_.insert({reached, round});
    }
    for (const FeverType type : {FeverType::Bubble, FeverType::Balloon}) {
      if (!Has(type == FeverType::Balloon ? WithBalloons : WithBubbles)) continue;
      const std::int32_t coins = player.Coins();
      // The climb is read again after the points are collected, so that they are booked in the
      // round the record is in by then.
      FeverClimb::Now(type).Collect(points);
      const FeverClimb climb = FeverClimb::Now(type);
      std::int32_t& collected = points_[RoundOf(climb)];
      // The exchange stores the new total and hands back the old one. Outside a running round both
      // are equal, so the check below expects no coins at all.
      const std::int32_t before = std::exchange(collected, collected + (climb.IsRunning() ? points : 0));
      // A difference of two totals also covers points that pass several checkpoints at once, and
      // pays nothing for those passed earlier.
      EXPECT_EQ(player.Coins() - coins, CoinsUpTo(climb, collected) - CoinsUpTo(climb, before));
    }
  }
  // Each checkpoint asks for its own points on top of those before it, so they are taken off one
  // by one. With 10 and then 20 required, 25 points leave 15 after the first and fall below zero
  // at the second, so just the first one pays. Prizes that aren't currency add nothing.
  static std::int32_t CoinsUpTo(const FeverClimb& climb, std::int32_t points) {
    std::int32_t coins = 0;
    for (const FeverCheckpoint& one : climb.Config->Checkpoints) {
      if ((points -= one.RequiredPoints) < 0) break;
      for (const Prize& prize : PrizesOf(one)) {
        if (std::holds_alternative<CurrencyType>(prize.Kind)) coins += std::int32_t(prize.Amount);
      }
    }
    return coins;
  }
  void ShowWin() {
    for (FeverPanelOuter* panel : World::FindAll<FeverPanelOuter>()) {
      panel->ShowWin();
      player.Idle();
      // The limit of three keeps a reward screen that won't close from holding up the test for
      // ever.
      for (int tap = 0; tap < 3 && RewardScreen::InFront(); tap++) {
        player.Back();
        player.Idle();
      }
    }
    if (Has(WithLadder)) World::FindAll<LadderOfFameIconOuter>().at(0)->ShowWin();
    player.Idle();
  }

  // Plays one level, either really in the gameplay scene or "in a blink", where just the records
  // are told. Lost levels are never real ones. The order is the same for both: BeginLevel(), then
  // the result, then the win is shown or another level follows.
  void PlayALevel() {
    const bool isWon = dice_.Int(0, 4) > 0;
    const bool isReal = isWon && dice_.Int(0, 3) == 0;
    Note(JoinText(isWon ? "wins" : "loses", isReal ? " a level" : " in a blink"));
    if (isReal) player.EnterLevel();
    BeginLevel();
    if (isReal && dice_.Int(0, 2) == 0) {
      // The way is worked out before the first move, and at() throws if it has fewer than two
      // moves.
      const auto way = FindWayToWin(*GameplayScene::Instance());
      for (int i = 0; i < 2; i++) player.Take(way.at(std::size_t(i)));
      player.Wait(1);
      Note("closes the game in the level");
      player.Restart(dice_.Int(0, 100) * Player::Hour);
      Settle();
      Wake();
      // BeginLevel() isn't repeated here. The loss was booked before the game closed, and held_
      // still has the step that a win gives back; a second call would hold the lowered step
      // instead.
      player.EnterLevel();
    }
    // A restart isn't allowed here because player.Win() goes on in the level that is open.
    if (isReal && dice_.Int(0, 2) == 0) Wander(/*mayRestart=*/false);
    if (isReal) player.Win();
    // A failed assertion leaves just this call, also when it is a nested one; the loop in the test
    // then stops because of HasFailure().
    if (isReal) ASSERT_TRUE(player.Await([&] { return LastLevel().LevelWon(); }));
    if (isWon) EndLevelWon(dice_.Int(0, 60));
    if (!isReal) player.Game().GameplayStateEntity->GameplayState.ClearState();
    if (isReal) Settle();
    // When another level follows at once, ShowWin() is left to the last of them and finds the
    // progress of several levels to show together.
    dice_.Int(0, 4) == 0 ? PlayALevel() : ShowWin();
  }

  void Claim() {
    const std::string icon = "LadderOfFameIcon/Inner";
    if (!Has(WithLadder) || !player.CanTap(icon)) return;
    const std::string words = player.TextAt(icon + "/Time/Label");
    if (words == "Completed" || words == "FINISHED") return;
    player.Tap(icon);
    player.Wait(2);
    if (dice_.Int(0, 3) == 0) Wander(/*mayRestart=*/false);
    // Time may have passed while the window was open, so it is asked for again before anything in
    // it is tapped.
    if (!player.IsOpen("ladder_of_fame")) return Settle();
    const bool isLeftOver = !Climb().UnclaimedCheckpoints.empty();
    if (isLeftOver && dice_.Int(0, 2) == 0) {
      Note("claims all");
      // Booked before the tap, while the list still names what is about to be claimed.
      for (const auto& one : Climb().UnclaimedCheckpoints) paid_[one.Step]++;
      player.Tap("ClaimAll");
      player.Idle();
      player.Back();
      player.Idle();
    } else {
      std::vector<std::string> claims;
      for (const std::string& button : player.Buttons()) {
        if (button.find("/Reward/Claim") != std::string::npos && player.CanTap(button)) claims.push_back(button);
      }
      if (!claims.empty()) {
        // The upper bound is the size itself, so this relies on Int() leaving its upper end out.
        const std::string& claim = claims.at(std::size_t(dice_.Int(0, int(claims.size()))));
        // The number follows directly after "Step". From "Step07/Reward/Claim" the note takes
        // "07", and atoi reads up to the slash and books step 7.
        const std::size_t at = claim.find("Step") + 4;
        Note(JoinText("claims ", claim.substr(at, 2)));
        paid_[std::atoi(claim.c_str() + at)]++;
        player.Tap(claim);
        player.Idle();
        for (int tap = 0; tap < 3 && RewardScreen::InFront(); tap++) {
          player.Back();
          player.Idle();
        }
      }
    }
    Settle();
  }

  // Tries the first slot in whichever of the two windows is open. If a confirmation sheet comes up
  // the offer is for sale and may be declined; otherwise the tap alone takes it.
  void TakeAnOffer() {
    if (!Has(WithTreasure) || !player.CanTap("EndlessTreasureIcon/Inner")) return;
    player.Tap("EndlessTreasureIcon/Inner");
    player.Wait(1);
    if (dice_.Int(0, 3) == 0) Wander(/*mayRestart=*/false);
    const bool isSnake = player.IsOpen("endless_treasure_vodor");
    if (isSnake || player.IsOpen("endless_treasure_vertical")) {
      player.Tap(isSnake ? "Slot1/EndlessOfferSquare/Buy" : "Slot1/EndlessOfferWide/Buy");
      player.Wait(1);
      const bool isSold = player.CanTap("Sheet/Confirm");
      const bool isBought = !isSold || dice_.Int(0, 2) == 0;
      Note(JoinText(isSold ? (isBought ? "buys" : "doesn't buy") : "takes", " an offer"));
      if (isSold) player.Tap(isBought ? "Sheet/Confirm" : "Sheet/Cancel");
      if (isSold && isBought) player.Tap("Continue");
      // The round is read after the tap, so the entry goes to the round the record is in at that
      // moment.
      std::int32_t& head = heads_[TreasureRound()];
      // The offers form a ring of eight: after the one at index 7 the head is back at 0. A
      // declined offer leaves it where it is.
      if (isBought) head = (head + 1) % 8;
      player.Idle();
    }
    Settle();
  }

  /// Some time passes, or his clock or his zone is set; never so often that more rounds are left than are kept.
  void Wander(bool mayRestart) {
    const int what = dice_.Int(0, 6);
    const double hours = dice_.Int(1, dice_.Int(0, 2) == 0 ? 12 : 120);
    if (what == 0) {
      const int zone = dice_.Int(-11, 14);
      Note(JoinText("goes to UTC", zone < 0 ? "" : "+", zone));
      player.SetZone(zone);
    } else if (what == 1 || off_ != 0) {
      const double far = dice_.Int(0, 3) == 0 ? 27 * 365 * 24 : hours;  // an empty battery
      // A clock that is off is set right before it can be turned again, so off_ holds at most one
      // turn. After a turn of -50 h the next one is +50 h and off_ is exactly 0 again. A change of
      // zone may come in between.
      const double turn = off_ != 0 ? -off_ : dice_.Int(0, 2) == 0 ? far : -far;
      off_ += turn;
      Note(JoinText("sets his clock by ", turn, " h"));
      player.TurnClock(turn * Player::Hour);
    } else if (what == 2) {
      Note(JoinText("sleeps ", hours, " h"));
      player.Sleep(hours * Player::Hour);
    } else if (what == 3 || !mayRestart) {
      // Draws that would restart the game end up here when that isn't allowed.
      Note(JoinText("is away ", hours, " h"));
      player.Away(hours * Player::Hour);
    } else {
      Note(JoinText("starts again after ", hours, " h"));
      player.Restart(hours * Player::Hour);
      player.Wait(0.1);
      Settle();
      Wake();
    }
    player.Wait(1);
  }

  // What must be so after each step.

  void Check() {
    // Lets animations end and the clocks on the screen tick once more, since the labels are
    // compared with the time of the check.
    player.Idle();
    player.Wait(0.5);
    if (Has(WithLadder)) CheckLadder();
    for (FeverPanelOuter* panel : World::FindAll<FeverPanelOuter>()) {
      if (Has(panel->FeverType == FeverType::Balloon ? WithBalloons : WithBubbles)) CheckFever(*panel);
    }
    if (Has(WithTreasure)) CheckTreasure();
    EXPECT_EQ(ShownCoins(), std::to_string(player.Coins()));
    EXPECT_EQ(player.Popups(), Lines());
  }

  static std::string Left(std::int64_t startMs, std::int64_t durationSeconds) {
    // The cast cuts the rest down to whole seconds, so 90,500 ms left are shown as 90 s.
    return CountdownWords(
        double(std::int64_t((double(startMs + durationSeconds * 1000) - Game::CurrentTime()) / 1000)));
  }

  // Compares the record with the books first, then works out from the record what the icon has to
  // say. Leftovers from earlier rounds come before claims of this round, and those before the
  // countdown.
  void CheckLadder() {
    const LadderOfFameEntity& climb = Climb();
    const auto& checkpoints = LastLevel().LadderOfFameData->Checkpoints;
    const std::int64_t round = LadderRound();
    EXPECT_EQ(climb.CurrentLadderStep, steps_[round]) << "in round " << round;
    std::size_t waiting = climb.UnclaimedCheckpoints.size();
    std::size_t claimable = 0;
    for (const auto& one : checkpoints) {
      // Reached in the current round and not claimed yet. Steps left from earlier rounds are
      // counted separately, in UnclaimedCheckpoints.
      const bool isClaimable =
          one.Step <= climb.CurrentLadderStep && !std::ranges::count(climb.ClaimedCheckpoints, one.Step);
      claimable += isClaimable;
      const auto left = std::ranges::count(climb.UnclaimedCheckpoints, one.Step, &CheckpointEntity::Step);
      const auto rounds = std::ranges::count(reached_, one.Step, [](const auto& it) { return it.first; });
      // Every time a step was reached it is either paid, left over or claimable now. Reached in
      // three rounds, it may be 1 + 1 + 1; a smaller sum means a lost prize, a larger one a prize
      // given twice.
      EXPECT_EQ(paid_[one.Step] + left + isClaimable, rounds)
          << "step " << one.Step << " was reached in so many rounds";
    }
    const double now = Game::CurrentTime();
    const std::int64_t duration = LastLevel().LadderOfFameData->DurationSeconds;
    const bool runs =
        now >= double(climb.CurrentStartDateMs) && now <= double(climb.CurrentStartDateMs + duration * 1000);
    // The record may wait for a round that is still to come, for instance with the clock turned
    // back, but may not stay in one that has ended.
    EXPECT_TRUE(runs || now < double(climb.CurrentStartDateMs)) << "the record is in a round that is over";
    const bool isDone = climb.ClaimedCheckpoints.size() == checkpoints.size();
    LadderOfFameIconOuter& icon = *World::FindAll<LadderOfFameIconOuter>().at(0);
    const NotificationBadge& notice = *icon.NotificationBadge;
    const std::string badge = notice.Badge->IsActive() ? notice.BadgeText->Content() : "";
    if (icon.IsDisabled()) {
      EXPECT_TRUE(waiting == 0 && (!runs || isDone)) << "the ladder is hidden";
      return;
    }
    const std::string words = player.TextAt("LadderOfFameIcon/Inner/Time/Label");
    if (waiting + (runs ? claimable : 0) > 0) {
      // Label and badge are compared as one text: two leftovers give "CLAIM2". Steps of this round
      // are counted just when nothing is left over.
      EXPECT_EQ(words + badge, JoinText("CLAIM", waiting > 0 ? waiting : claimable));
    } else if (!runs) {
      EXPECT_TRUE(words == "FINISHED" || words == "Completed") << words;
    } else {
      // The badge is part of the comparison, so it also has to be hidden here.
      EXPECT_EQ(words + badge, isDone ? "Completed" : Left(climb.CurrentStartDateMs, duration));
    }
  }

  void CheckFever(FeverPanelOuter& panel) {
    const FeverClimb climb = panel.Climb();
    const std::int32_t points = points_[RoundOf(climb)];
    EXPECT_EQ(climb.Entity->CollectedPoints, points);
    const double now = Game::CurrentTime();
    const std::int64_t start = climb.Entity->CurrentStartDateMs;
    const bool runs = now >= double(start) && now <= double(start + climb.Config->DurationSeconds * 1000);
    EXPECT_TRUE(runs || now < double(start));
    if (panel.IsDisabled()) {
      EXPECT_FALSE(runs) << "the fever is hidden";
      return;
    }
    const std::string path = panel.FeverType == FeverType::Balloon ? "FeverBalloonPanel/Inner/" : "FeverPanel/Inner/";
    const std::string words = player.TextAt(path + "Plate/Time");
    if (!runs) {
      EXPECT_TRUE(words == "FINISHED" || words == "Completed") << words;
      return;
    }
    // Takes off the checkpoints already filled, but never the last, so that points beyond it stay
    // in rest. With 10 and 20 required, 25 points show "15/20"; 35 leave 25, which is cut to
    // "20/20" and calls for "Completed".
    std::int32_t rest = points, needed = 0;
    for (const FeverCheckpoint& one : climb.Config->Checkpoints) {
      needed = one.RequiredPoints;
      if (rest < needed || one.Step == climb.Config->Checkpoints.back().Step) break;
      rest -= needed;
    }
    EXPECT_EQ(player.TextAt(path + "Bar/Label"), JoinText(std::min(rest, needed), "/", needed));
    if (rest >= needed) EXPECT_EQ(words, "Completed");
  }

  void CheckTreasure() {
    const ShopEntity& shop = *player.Game().ShopEntity;
    EXPECT_EQ(shop.EndlessTreasureIndex, heads_[TreasureRound()]) << "in round " << TreasureRound();
    const auto data = Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
    const double now = Game::CurrentTime();
    const std::int64_t end = shop.EndlessTreasureStartMs + data->DurationSeconds * 1000;
    // The end itself no longer belongs to the round here, unlike in the checks of the ladder and
    // the fevers.
    const bool runs = now >= double(shop.EndlessTreasureStartMs) && now < double(end);
    EXPECT_TRUE(runs || now < double(shop.EndlessTreasureStartMs));
    EXPECT_EQ(SleepingEvents::Treasure().IsDisabled(), !runs);
    if (!runs) return;
    EXPECT_EQ(SleepingEvents::Treasure().CountDown->Content(), CountdownWords((double(end) - now) / 1000));
    const auto& inner = dynamic_cast<const EndlessTreasureIconInner&>(*SleepingEvents::Treasure().InnerParent);
    // The badge has to show at these five places of the ring of eight, and to be hidden at the
    // other three.
    EXPECT_EQ(inner.NotificationBadge->Badge->IsActive(),
              std::set({0, 1, 3, 4, 6}).contains(shop.EndlessTreasureIndex));
  }

  // The single source of chance, so a seed repeats a run. One more or one fewer draw anywhere
  // changes everything that follows it.
  Random dice_{std::uint64_t(GetParam().second)};
  // How many hours the clock is off by his own doing, 0 when it is right.
  double off_ = 0;
  // Keyed by round, with separate maps because the two schedules number their rounds
  // independently. A round not seen before reads as 0.
  std::map<std::int64_t, std::int32_t> steps_, heads_;
  std::map<FeverRound, std::int32_t> points_;
  // The ladder round and step from before the level that was begun last.
  std::pair<std::int64_t, std::int32_t> held_;
  std::set<std::pair<std::int32_t, std::int64_t>> reached_;  ///< a step, and the round
  std::map<std::int32_t, std::int32_t> paid_;                ///< how often each step
};

TEST_P(WanderingPlayer, LosesNothingAndGetsNothingTwice) {
  Wake();
  if (GetParam().first == WithAll) {
    player.Game().LeaderboardEntity->NameChanged("Mia");
    FireworkRainController::JoinCompetition();
  }
  const char* steps = std::getenv("QUILLON_STEPS");
  // Stops at the first failure, since books that no longer agree would fail in later steps too. A
  // value of QUILLON_STEPS that isn't a number counts as 0 steps.
  for (int step = 0; step < (steps ? std::atoi(steps) : 40) && !HasFailure(); step++) {
    SCOPED_TRACE(JoinText("step ", step));
    switch (dice_.Int(0, 6)) {
      case 0:
      case 1:
      case 2:
        PlayALevel();
        break;
      case 3:
        Claim();
        break;
      case 4:
        TakeAnOffer();
        break;
      default:
        Wander(/*mayRestart=*/true);
        Settle();
    }
    Check();
  }
}

std::vector<std::pair<Awake, int>> Wanderers() {
  std::vector<std::pair<Awake, int>> all;
  // Selections take turns while the seed goes up by one: run 7 has 7 % 5 = 2, so WithBubbles with
  // the eighth seed. Five runs cover each selection once, a hundred cover each twenty times.
  for (int i = 0; i < (IsLongCheck() ? 100 : 5); i++) {
    const Awake awake[] = {WithAll, WithLadder, WithBubbles, WithBalloons, WithTreasure};
    all.push_back({awake[i % 5], FirstSeed() + i});
  }
  return all;
}
INSTANTIATE_TEST_SUITE_P(Seeds, WanderingPlayer, testing::ValuesIn(Wanderers()));

}  // namespace
}  // namespace quillon
