/*
 * Lets a random operator change the fever, ladder and treasure schedules while a random player
 * wins, loses, claims and goes away. The operator's methods replace the tables, and Wake then
 * feeds them to the running events, so it has to follow Change. The player's methods work out
 * beforehand what he is owed or may keep and compare it with what he gets. Check runs after each
 * step and tests what must hold after any change, using the rounds noted so far.
 */
#include <map>
#include <set>

#include "data/records/GameplayStateEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "features/SleepingEvents.h"
#include "features/checkpoints/Prize.h"
#include "features/checkpoints/RewardScreen.h"
#include "support/Seeds.h"

// Somebody who moves schedules, shortens and lengthens tables, takes offers back, and switches the ladder off and on
// while a player is in the middle of it all.
namespace quillon {
namespace {

// The dice are seeded by the test parameter, so a failing seed repeats the same story, which the
// log tells deed by deed.
class WanderingOperator : public SleepingEvents, public testing::WithParamInterface<int> {
 protected:
  void Note(const std::string& deed) { Log::Info("Wandering operator: ", deed); }

  // What the operator does.

  template <class Event>
  void Reschedule(Event& event, std::int64_t Event::* start, const Event& designed) {
    // Shifts the start by up to 48 hours either way, counted from the designed one, so that
    // repeated changes do not drift. Rounds then last 1 to 14 days with 0 to 7 days between them;
    // at 0 one follows right on another.
    event.*start = designed.*start + dice_.Int(-48, 49) * 3600;
    event.DurationSeconds = dice_.Int(1, 15) * std::int64_t(86'400);
    event.IntervalSeconds = dice_.Int(0, 8) * std::int64_t(86'400);
  }
  /// The first steps of the designed table, which ask for more, fewer or as many points.
  void ChangeFever() {
    VeskFeverConfig changed = *designedFever_;
    Reschedule(changed, &VeskFeverConfig::StartTimeStampUnixSeconds, *designedFever_);
    // Keeps at least one step and at most the designed table. The percentage is 50, 100 or 150, so
    // a step of 40 points then asks for 20, 40 or 60.
    const int length = dice_.Int(1, int(changed.Checkpoints.size()) + 1), percent = dice_.Int(1, 4) * 50;
    changed.Checkpoints.resize(std::size_t(length));
    for (FeverCheckpoint& one : changed.Checkpoints) one.RequiredPoints = one.RequiredPoints * percent / 100;
    Note(JoinText("lets the fever last ", changed.DurationSeconds / 86'400, " days and ", length, " steps at ", percent,
                  " percent"));
    // A new table is put in place instead of changing the old one, so a climb that still holds the
    // old one is not altered underneath.
    fever_ = std::make_shared<VeskFeverConfig>(changed);
  }
  void ChangeLadder() {
    auto changed = std::make_shared<LadderOfFameData>(*designedLadder_);
    Reschedule(*changed, &LadderOfFameData::StartTimeStampUnixSeconds, *designedLadder_);
    // One checkpoint has to remain, since back() is called on the list both here and in Lose.
    changed->Checkpoints.resize(std::size_t(dice_.Int(1, int(changed->Checkpoints.size()) + 1)));
    Note(JoinText("lets the ladder last ", changed->DurationSeconds / 86'400, " days and end at ",
                  changed->Checkpoints.back().Step));
    LastLevel().LadderOfFameData = changed;
  }
  void ChangeTreasure() {
    // Starts from the asset again, so offers dropped by an earlier change return. About one offer
    // in four is then taken out.
    treasure_ = *Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
    Reschedule(treasure_, &VeskEndlessConfig::StartUnix, VeskEndlessConfig(treasure_));
    for (auto* offers : {&treasure_.VerticalEndlessOfferDataList, &treasure_.VodorEndlessOfferDataList})
      std::erase_if(*offers, [&](const auto&) { return dice_.Int(0, 4) == 0; });
    Note(JoinText("has ", treasure_.VerticalEndlessOfferDataList.size(), " offers in the treasure"));
  }
  void Change() {
    switch (dice_.Int(0, 4)) {
      case 0:
        ChangeFever();
        break;
      case 1:
        ChangeLadder();
        break;
      case 2:
        ChangeTreasure();
        break;
      default:
        *UtilsVesk::LadderSwitch = !*UtilsVesk::LadderSwitch;
        Note(*UtilsVesk::LadderSwitch ? "switches the ladder on" : "switches the ladder off");
    }
  }
  void Wake() {
    Fever().Feed(FeverClimb::Now(FeverType::Bubble, fever_));
    Treasure().Feed(treasure_);
    Ladder().FindWindow();
    player.Wait(0.1);
  }

  // What the player does.

  void Win() {
    const std::int32_t points = dice_.Int(0, 80);
    Note(JoinText("the player wins ", points, " points"));
    const FeverClimb climb = FeverClimb::Now(FeverType::Bubble, fever_);
    // Kept by the start of the round, so the same step may pay again in a later round but not
    // twice in one.
    std::set<std::int32_t>& paid = paid_[climb.Entity->CurrentStartDateMs];
    const std::int32_t coins = player.Coins(), step = climb.Entity->CurrentFeverStep;
    climb.Collect(points);
    std::int32_t due = 0;
    for (const FeverCheckpoint& one : climb.Config->Checkpoints) {
      // The order matters: a step that is not claimed yet must not get into the set, or its later
      // payment would look wrong. If steps 1 and 2 are claimed and 1 was noted before, just the
      // prizes of 2 are due.
      if (!climb.IsClaimed(one.Step) || !paid.insert(one.Step).second) continue;
      for (const Prize& prize : PrizesOf(one)) {
        if (std::holds_alternative<CurrencyType>(prize.Kind)) due += std::int32_t(prize.Amount);
      }
    }
    EXPECT_EQ(player.Coins() - coins, due) << "each step pays once a round";
    EXPECT_GE(climb.Entity->CurrentFeverStep, step);

    const std::int32_t rung = Climb().CurrentLadderStep;
    // The loss is booked first and the win has to undo it, so the ladder must not end up below the
    // rung it started from.
    Climb().SetPreLose();
    Climb().SetWin();
    EXPECT_GE(Climb().CurrentLadderStep, rung);
    LastLevel().SetLevelWon(true);
    Fever().ShowWin();
    LeaveRewards();
    Ladder().ShowWin();
    player.Idle();
  }
  /// He keeps what he has reached by the table of the day, and all if there is nothing more to reach.
  void Lose() {
    Note("the player loses");
    const std::int32_t rung = Climb().CurrentLadderStep;
    std::int32_t kept = 0;
    // Finds the highest checkpoint at or below the rung, or 0 if there is none. With checkpoints
    // at 3, 6 and 9, rung 7 falls back to 6. Once the last one is reached the rung itself stays,
    // as with 11 after the table was cut to end at 9.
    for (const auto& one : LastLevel().LadderOfFameData->Checkpoints) kept = one.Step <= rung ? one.Step : kept;
    if (kept == LastLevel().LadderOfFameData->Checkpoints.back().Step) kept = rung;
    Climb().SetPreLose();
    if (LadderClimb::Now().IsRunning()) EXPECT_EQ(Climb().CurrentLadderStep, kept);
    player.Game().GameplayStateEntity->GameplayState.ClearState();
  }
  void LeaveRewards() {
    player.Idle();
    // The limit keeps a reward screen that does not close from hanging the test.
    for (int tap = 0; tap < 3 && RewardScreen::InFront(); tap++) {
      player.Back();
      player.Idle();
    }
  }
  void LookAtAnotherPage() {
    Note("the player is in the shop");
    player.Tap("ShopTab");
    player.Wait(1);
    // The change arrives while home is out of sight, so the icons have to be right when the player
    // returns.
    Change();
    Wake();
    player.Away(dice_.Int(0, 60) * Player::Hour);
    player.Wait(1);
    player.Tap("HomeTab");
    player.Wait(1);
  }
  void Claim() {
    const std::string ladder = "LadderOfFameIcon/Inner";
    for (const std::string& icon : {ladder, std::string("EndlessTreasureIcon/Inner")}) {
      if (!player.CanTap(icon)) continue;
      if (icon == ladder &&
          std::set<std::string>{"Completed", "FINISHED"}.contains(player.TextAt(icon + "/Time/Label")))
        continue;  // then it only says so
      player.Tap(icon);
      player.Wait(1);
      // In one of three cases the offer changes under the open popup, before the player taps its
      // button.
      if (dice_.Int(0, 3) == 0) {
        Change();
        Wake();
        player.Wait(1);
      }
      for (const std::string& button : player.Buttons()) {
        if (button.find("Claim") == button.npos && button.find("Slot1") == button.npos) continue;
        if (player.CanTap(button)) player.Tap(button);
        // Stops at the first button that fits, tapped or not, because a tap may change what is on
        // the screen.
        break;
      }
      player.Wait(1);
      if (player.CanTap("Sheet/Cancel")) player.Tap("Sheet/Cancel");
      LeaveRewards();
      Settle();
    }
  }

  // What must be so whatever was changed.

  void Check() {
    player.Idle();
    player.Wait(0.5);
    const FeverClimb fever = FeverClimb::Now(FeverType::Bubble, fever_);
    const LadderClimb ladder = LadderClimb::Now();
    ExpectInOrder("fever", fever.Entity->CurrentStartDateMs, fever.Entity->CurrentEndDateMs, fever.IsRunning());
    ExpectInOrder("ladder", ladder.Entity->CurrentStartDateMs, ladder.Entity->CurrentEndDateMs, ladder.IsRunning());
    // A leading minus would be a countdown that ran on past its end.
    for (const std::string& text : player.Texts()) EXPECT_FALSE(text.starts_with("-")) << text;
    EXPECT_EQ(ShownCoins(), std::to_string(player.Coins()));
    EXPECT_EQ(player.Popups(), Lines());
  }
  /// A round in which he takes part ends before his next one begins.
  void ExpectInOrder(const std::string& event, std::int64_t start, std::int64_t end, bool isRunning) {
    if (!isRunning) return;
    // A start that was seen before must still have the end it had then, however the operator has
    // changed the duration since.
    const auto known = rounds_[event].find(start);
    if (known != rounds_[event].end()) {
      EXPECT_EQ(known->second, end) << event << " keeps its end";
      return;
    }
    for (const auto& [from, to] : rounds_[event])
      EXPECT_GE(Game::CurrentTime(), double(to)) << event << " runs twice at once";
    // Noted after the comparison; otherwise the new round would be measured against its own end,
    // which still lies ahead.
    rounds_[event][start] = end;
  }

  Random dice_{std::uint64_t(GetParam())};
  // Must be declared before fever_, which is initialized from it. The designed tables stay
  // unchanged as the base for later changes.
  std::shared_ptr<const VeskFeverConfig> designedFever_ = FeverClimb::Now(FeverType::Bubble).Config;
  std::shared_ptr<const VeskFeverConfig> fever_ = designedFever_;
  std::shared_ptr<LadderOfFameData> designedLadder_ = LastLevel().LadderOfFameData.Shared();
  VeskEndlessConfig treasure_ = *Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
  std::map<std::int64_t, std::set<std::int32_t>> paid_;                 ///< steps of the fever, by its round
  std::map<std::string, std::map<std::int64_t, std::int64_t>> rounds_;  ///< their ends, by their starts
};

TEST_P(WanderingOperator, TakesNothingFromThePlayerAndGivesNothingTwice) {
  *UtilsVesk::LadderSwitch = true;
  Wake();
  // Stops at the first step that fails, as later ones would build on a state that is already
  // wrong.
  for (int step = 0; step < 40 && !HasFailure(); step++) {
    SCOPED_TRACE(JoinText("step ", step));
    // Of ten equal throws, four are wins, two are changes by the operator, and losing, claiming,
    // the shop and going away have one each.
    const int what = dice_.Int(0, 10);
    if (what < 4) {
      Win();
    } else if (what == 4) {
      Lose();
    } else if (what == 5) {
      Claim();
    } else if (what == 6) {
      LookAtAnotherPage();
    } else if (what == 7) {
      const double hours = dice_.Int(1, 100);
      Note(JoinText("the player is away ", hours, " h"));
      dice_.Int(0, 2) == 0 ? player.Away(hours * Player::Hour) : player.Sleep(hours * Player::Hour);
      player.Wait(1);
      Settle();
    } else {
      Change();
      Wake();
    }
    Check();
  }
}

// Runs 4 seeds, or 60 in a long check, counted from FirstSeed; Range leaves out its end.
INSTANTIATE_TEST_SUITE_P(Seeds, WanderingOperator, testing::Range(FirstSeed(), FirstSeed() + (IsLongCheck() ? 60 : 4)));

}  // namespace
}  // namespace quillon
