/*
 * Checks in which order popups and actions that wait their turn come out, and when the way behind
 * them goes on. The fixture writes three tiny popup layouts, P, Q and R, and gives the game a
 * fresh player at level 10 with a limit of three popups in a row. A test fills a queue, asks for
 * the next popup, and lets CloseAll shut one after another while it spells their names. WentOn
 * counts how often the continuation ran, so a lost or doubled one shows up as a wrong number.
 */
#include <gtest/gtest.h>

#include "app/CombinedSceneController.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/assets/GameData.h"
#include "data/records/UserEntity.h"
#include "engine/core/json/Json.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/popups/PopupTest.h"
#include "framework/utils/UtilsList.h"
#include "popups/AutoActionManager.h"
#include "popups/AutoPopupManager.h"

namespace quillon {
namespace {

constexpr AutoPopupOpenRule First = AutoPopupOpenRule::OpenBeforeCurrencyHoldTile,
                            Last = AutoPopupOpenRule::OpenAfterAllTokens;

class QueuedPopup : public BaseFeaturePopup {
 public:
  // The name comes from the object in the layout, so one class serves P, Q and R and the stack can
  // be compared as a string of letters.
  std::string GetName() const override { return Owner().Name(); }
};

class QueuesTest : public PopupTest {
 protected:
  // The popup type is registered and the layouts are written before the folder is opened, since
  // the layouts refer to QueuedPopup by name.
  QueuesTest() {
    ComponentType::Register<QueuedPopup>();
    for (const char* name : {"P", "Q", "R"})
      WriteWholeFile(Folder / "layouts" / JoinText(name, ".json"),
                     JoinText(R"({"name": ")", name, R"(", "rect": {}, "QueuedPopup": {"FeatureID": "DailyGift"}})"));
    Layouts::Open(Folder / "layouts");
    GameController& game = *GameController::Instance();
    game.UserEntity = std::make_shared<UserEntity>();
    game.UserEntity->Level = 10;
    game.GameData = std::make_shared<GameData>();
    game.GameData->ConsecutiveAutoPopupLimit = 3;
    Queue().SetActiveRule(First);
    CombinedSceneController::SetCurrentScreen(GameScreenType::Main);
  }

  static AutoPopupManager& Queue() { return *Game::Instance()->AutoPopupManager; }
  static QueuedPopup& Template(std::string_view name) { return *PopupManager::Template<QueuedPopup>(name); }
  std::function<void()> Opener(const std::string& name) {
    return [this, name] { Open(name); };
  }
  void Insert(const std::string& name, std::int32_t priority, bool once = false) {
    Queue().InsertPopupToQueue(First, Template(name), priority, Opener(name), once);
  }
  void AskForNext() {
    Queue().IsNextPopupOpened([this] { ++WentOn; });
  }
  /// Closes one after the other, as a player would.
  std::string CloseAll() {
    // The wait before each look gives the next popup time to arrive, so the loop ends when none
    // has come within 0.15 seconds. With Q, R and P queued it returns "QRP".
    std::string seen;
    for (Play(0.15); !Stack().empty(); Play(0.15)) {
      seen += Stack().back();
      Manager->ActivePopups().back()->ClosePopupClick(true);
    }
    return seen;
  }

  int WentOn = 0;
};

TEST_F(QueuesTest, PopupsComeByPriorityAndTheWayGoesOnOnceBehindTheLast) {
  // The lowest number comes first. Q is put in twice, with 1 and then 0, and must come just once:
  // R has 2 and P has 3, which gives "QRP".
  Insert("P", 3), Insert("Q", 1), Insert("R", 2), Insert("Q", 0);
  AskForNext();
  // Input is shut from the request until the popup stands, so that no tap can fall in between.
  EXPECT_FALSE(MorvelBase::IsInputActive());
  Play(0.15);
  EXPECT_TRUE(MorvelBase::IsInputActive() && Queue().IsRuleProcessing(First));
  EXPECT_EQ(WentOn, 0);
  EXPECT_EQ(CloseAll(), "QRP");
  // A popup from outside the queue closes afterwards. That must not run the continuation a second
  // time, so the count stays at 1.
  Open("A")->ClosePopupClick(true);
  EXPECT_EQ(WentOn, 1);
  AskForNext();
  EXPECT_EQ(WentOn, 2) << "at once, with nothing to open";
}

TEST_F(QueuesTest, BehindTheLimitOnlyThoseComeThatIgnoreIt) {
  // With a limit of 1, P uses up the allowance, Q is passed over, and R still comes because it
  // ignores the capacity.
  Game::Instance()->GameData->ConsecutiveAutoPopupLimit = 1;
  Template("R").IgnoreAutoPopupCapacity = true;
  Insert("P", 1), Insert("Q", 2), Insert("R", 3);
  AskForNext();
  EXPECT_EQ(CloseAll(), "PR");
  EXPECT_EQ(WentOn, 1);

  // Resetting the counter also empties the queue, as the next line shows, but it doesn't forget
  // which popups were shown. P has been seen and is now inserted with once, so it stays away; Q
  // was held back before and comes.
  Queue().ResetConsecutivePopupCounter();
  EXPECT_FALSE(Queue().IsPopupWaitingForRule(First));
  Insert("P", 1, /*once=*/true), Insert("Q", 2, /*once=*/true);
  AskForNext();
  EXPECT_EQ(CloseAll(), "Q") << "the other one was seen in this run";
}

TEST_F(QueuesTest, APopupComesFirstOnItsFirstLevelAndNeverBefore) {
  // The player is at level 10. Q has its first level now and overtakes P in spite of the higher
  // number, while R waits for level 11 although its priority of 0 would put it in front.
  Template("Q").AutoPopupFirstShowLevel = 10;
  Template("R").AutoPopupFirstShowLevel = 11;
  Insert("P", 1), Insert("Q", 2), Insert("R", 0);
  Queue().InsertPopupToQueue(Last, Template("P"), 3000, Opener("P"), false);
  AskForNext();
  EXPECT_EQ(CloseAll(), "QP");
  EXPECT_TRUE(Queue().IsPopupWaitingForRule(Last)) << "it leaves one queue at a time";
}

TEST_F(QueuesTest, AForeignPopupThatSlipsInLosesNoContinuationAndDoublesNone) {
  Insert("P", 1), Insert("Q", 2);
  AskForNext();
  Play(0.15);
  // Closing P sets Q on its way, and A opens before Q arrives. Q has to wait until A is closed and
  // must not be dropped, hence "AQ" and a single continuation.
  Manager->ActivePopups().back()->ClosePopupClick(true);
  Open("A");
  Play(0.15);
  EXPECT_EQ(Stack(), Names{"A"});
  EXPECT_TRUE(MorvelBase::IsInputActive());
  EXPECT_EQ(CloseAll(), "AQ");
  EXPECT_EQ(WentOn, 1);

  // Here two requests are under way together, one from AskForNext and one from the closing of B.
  // The count may rise by one only, from 1 to 2.
  Insert("R", 1);
  AskForNext();
  Open("A");
  Open("B")->ClosePopupClick(true);  // asks too, and finds a popup open
  Play(0.15);
  EXPECT_EQ(WentOn, 2);
}

TEST_F(QueuesTest, APopupWhoseQueueWasEmptiedMeanwhileStaysAway) {
  Insert("P", 1);
  AskForNext();
  // The queue is emptied after the request but before the popup opens. Nothing may appear, and the
  // continuation still has to run, or the way would end here.
  Queue().ResetConsecutivePopupCounter();
  Play(0.15);
  EXPECT_EQ(Stack(), Names{});
  EXPECT_EQ(WentOn, 1);
}

TEST_F(QueuesTest, RewardsFollowEachOtherAndThenHandOverToTheIcons) {
  WatchesInput = false;  // the popups of rewards give input back themselves
  Heard<MetaEvents::ContinueHomeIconInitSequence> icons;
  Queue().AddPendingRewardPopup(Template("P"), 2, Opener("P"), FeatureID::DailyGift);
  Queue().AddPendingRewardPopup(Template("Q"), 1, Opener("Q"), FeatureID::DailyGift);
  // Names the template Q again, this time with an opener for R and the lowest number. The results
  // below are Q and then P, so the earlier entry for a template stands.
  Queue().AddPendingRewardPopup(Template("Q"), 0, Opener("R"), FeatureID::Streak);
  *AutoPopupManager::HoldRewardPopup = true;
  // True means that a reward is on its way, even while the hold keeps it from opening. Until the
  // hold is lifted the stack stays empty and input stays shut.
  EXPECT_TRUE(Queue().IsNextRewardPopupOpened(false, true));
  Play(0.5);
  EXPECT_TRUE(Stack().empty() && !MorvelBase::IsInputActive());
  *AutoPopupManager::HoldRewardPopup = false;
  EXPECT_EQ(CloseAll(), "Q");
  // Rewards don't follow by themselves: each one needs a new request after the last was closed.
  EXPECT_TRUE(Queue().IsNextRewardPopupOpened(false, true));
  EXPECT_EQ(CloseAll(), "P");
  EventBus<CoreEvents::InputStateChange>::Raise({});

  Insert("R", 1);
  // With no reward left the answer is false, and the event that lets the home icons continue is
  // raised once, although R waits in the ordinary queue.
  EXPECT_FALSE(Queue().IsNextRewardPopupOpened(false, true));
  EXPECT_EQ(icons.Events.size(), 1u);
  Queue().SetActiveRule(Last);
  AskForNext();
  EXPECT_EQ(CloseAll(), "R") << "they have taken its turn, and it comes with the next";
}

TEST_F(QueuesTest, OneOrdinaryActionRunsInAVisit) {
  AutoActionManager& actions = *Game::Instance()->AutoActionManager;
  std::string run;
  const auto add = [&](const std::string& name, std::int32_t priority, bool ignoresLimit) {
    // An action has to report itself through ActionInvoked when it runs, which is how the manager
    // learns that it has had its turn.
    const auto show = [&, name] { run += name, actions.ActionInvoked(name); };
    actions.InsertActionToQueue(
        std::make_shared<MorvelAction>(show, name, ignoresLimit, priority, MorvelAction::ActionType::Tooltip), true);
  };
  // Nothing runs while a popup is open. After that a comes first and uses the one ordinary turn, b
  // is held back, and c runs because it ignores the limit, so "ac" however often the manager is
  // asked.
  add("c", 3, true), add("b", 2, false), add("a", 1, false);
  const Ref<BasePopup> popup = Open("A");
  EXPECT_FALSE(actions.IsNextActionInvoked());
  popup->ClosePopupClick(true);
  for (int i = 0; i < 4; ++i) actions.IsNextActionInvoked();
  EXPECT_EQ(run, "ac");

  actions.ResetConsecutiveActionCounter();
  // After the reset b gets its turn. By priority a would be first, but it has already run and
  // doesn't come again.
  add("a", 1, false), add("b", 2, false);
  actions.IsNextActionInvoked();
  EXPECT_EQ(run, "acb");
}

TEST(SortedInsertion, GoesByWhatPointersPointAt) {
  const int numbers[] = {3, 1, 2};  // their addresses ascend
  std::vector<const int*> sorted;
  // Ordered by address, the result would be 3, 1, 2, just as the array stands. Ordered by value it
  // is 1, 2, 3, which are elements 1, 2 and 0.
  for (const int& number : numbers) UtilsList::InsertSorted(sorted, &number);
  EXPECT_EQ(sorted, (std::vector{&numbers[1], &numbers[2], &numbers[0]}));
}

TEST(AutoPopupRules, PassOverAPopupThatTheGameDoesNotKnow) {
  LogCapture log;
  // One unknown name must not spoil the whole list: it is left out with a single warning, and the
  // feature after it is kept.
  const auto rule = FromJson<AutoPopupRuleModel>(R"({"FeatureSortedList": ["Zeppelin", "Streak"]})");
  ASSERT_TRUE(rule);
  EXPECT_EQ(rule->FeatureSortedList, std::vector{FeatureID::Streak});
  EXPECT_EQ(log.Warnings().size(), 1u);
}

}  // namespace
}  // namespace quillon
