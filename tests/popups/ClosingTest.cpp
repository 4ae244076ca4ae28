/*
 * Opens popups on the home screen of a running game and checks that each can be left by its
 * button, by the back key and by a tap beside it. A Closing holds how to open one popup and what a
 * tap beside it does; the tests fill tables of them and hand each entry to CloseInEveryWay. That
 * helper opens the popup afresh for each way and ends where Play can be tapped again, so the
 * entries follow one another in one game.
 */
#include <gtest/gtest.h>

#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/records/LeaderboardEntity.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/start/BoosterUnlockPopup.h"
#include "gameplay/start/LifePopup.h"
#include "popups/CombinedPopupManager.h"
#include "popups/settings/MetaSettingsPopup.h"
#include "popups/settings/RateUsRule.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

// What a tap on the dimmed surroundings does: it either closes the popup or leaves it on top.
enum class Beside : std::uint8_t { Closes, DoesNothing };

/// A popup, opened as the game opens it: by taps wherever there is a way to it.
struct Closing {
  std::string Name;
  std::function<void()> Open;
  std::string Button;
  quillon::Beside Beside;
  // Stays empty where no question comes; otherwise this button is tapped after each of the three
  // ways.
  std::string Answer = {};  ///< the button of a question that follows
};

class ClosingPopups : public testing::Test {
 protected:
  ClosingPopups() { player.ClosePopups(); }
  static CombinedPopupManager& Popups() { return *CombinedPopupManager::GetInstance(); }

  // Returns nothing because the ASSERT macros need a void function; a failed one leaves only this
  // call, and the caller's loop goes on.
  void CloseInEveryWay(const Closing& popup) {
    // The order counts: the tap beside the popup must stay at index 2, which is compared by
    // address below.
    const std::function<void()> ways[] = {[&] { player.Tap(popup.Button); }, [&] { player.Back(); },
                                          [&] { player.TapAt({6, 640}); }};
    for (const auto& close : ways) {
      SCOPED_TRACE(JoinText(popup.Name, ", way ", &close - ways));
      popup.Open();
      player.AwaitPopup(popup.Name);
      // Lets the popup settle before its texts are measured and it is asked to close.
      player.Wait(0.5);
      EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
      close();
      // Where a tap beside does nothing, the popup must still be on top, and its button then
      // closes it so that the shared checks below hold.
      if (&close == &ways[2] && popup.Beside == Beside::DoesNothing) {
        player.Wait(0.3);
        ASSERT_EQ(player.Popups().back(), popup.Name);
        player.Tap(popup.Button);
      }
      if (!popup.Answer.empty()) player.Tap(popup.Answer);
      ASSERT_TRUE(player.Await([&] { return !player.IsOpen(popup.Name) && !player.IsBlocked(); }, 10));
      player.ClosePopups();
      // Play must be within reach and the dim must not, so no invisible layer is left to swallow
      // taps.
      EXPECT_TRUE(player.CanTap("Play") && !player.CanTap("Popups/Dim"));
    }
  }

  Player player{AtQuietHome(21)};
};

TEST_F(ClosingPopups, OfHome) {
  const auto settings = [&] { player.Tap("Settings/Button"); };
  const Closing popups[] = {
      {"meta_settings", settings, "Close", Beside::Closes},
      {"meta_settings", [] { Popups().Show<MetaSettingsWithProfilePopup>(); }, "Close", Beside::Closes},
      {"web_view", [&] { settings(), player.Tap("Privacy"); }, "WebViewPopup/Close", Beside::Closes},
      {"meta_quit", [&] { player.Back(); }, "Stay", Beside::Closes},
      {"rate_us", RateUsAction(RateUs::InGame), "Later", Beside::Closes},
      {"new_level", [] { Popups().OpenNewLevelPopup(); }, "Okay", Beside::Closes},
  };
  for (const Closing& popup : popups) CloseInEveryWay(popup);
}

TEST_F(ClosingPopups, OfTheProfile) {
  const auto profile = [&] { player.Tap("Profile/Avatar"); };
  // Every way out of this popup leads to a question first, so Yes is tapped each time.
  CloseInEveryWay({"change_name", profile, "Close", Beside::DoesNothing, "Yes"});
  // With this flag set, the same tap on the avatar opens the profile instead of the name popup.
  player.Game().LeaderboardEntity->is_display_name_changed = true;
  CloseInEveryWay({"profile", profile, "Close", Beside::DoesNothing});

  profile();
  player.Tap("AvatarChoice#16");
  // The question is refused once by the back key and once by No, and both must lead back to the
  // profile with the choice still there.
  for (const bool byKey : {true, false}) {
    player.Tap("Close");
    player.AwaitPopup("are_you_sure");
    player.TapAt({6, 640});
    player.Wait(0.4);
    ASSERT_TRUE(player.IsOpen("are_you_sure"));
    byKey ? player.Back() : player.Tap("No");
    player.AwaitPopup("profile");
  }
  player.Tap("Save");
  EXPECT_TRUE(player.Await([&] { return player.Popups().empty() && player.CanTap("Play"); }, 5));
  // Choices are counted from 1 in the path but from 0 in the record, so AvatarChoice#16 is saved
  // as 15.
  EXPECT_EQ(player.Game().LeaderboardEntity->picture, 15);
}

TEST_F(ClosingPopups, OfBoostersLivesAndPurchases) {
  const auto unlock = [&] {
    Popups().Show<BoosterUnlockPopup>({.DisableBackground = true},
                                      player.Game().BoosterController->GetBoosterData(GameplayBoosterType::Hint));
  };
  const auto thanks = [] { EventBus<ShopEvents::PurchaseResult>::Raise({.IsSuccess = true, .ShowResultPopup = true}); };
  const Closing popups[] = {
      {"level_start", [] { EventBus<MetaEvents::OpenLevelStartPopup>::Raise({}); }, "Close", Beside::DoesNothing},
      {"booster_unlock_lightbulb", unlock, "Claim", Beside::DoesNothing},
      {"gameplay_booster_purchase_Hint", [] { Popups().OpenGameplayBoosterPopup(GameplayBoosterType::Hint); }, "Close",
       Beside::Closes},
      {"life", [] { Popups().Show<LifePopup>({}, false); }, "Close", Beside::Closes},
      {"purchase_success", thanks, "Continue", Beside::DoesNothing},
      {"purchase_fail", [] { Popups().ShowPurchaseFailurePopup(); }, "Okay", Beside::DoesNothing},
  };
  for (const Closing& popup : popups) CloseInEveryWay(popup);
}

// Neither the back key nor a tap beside may end this popup; only the dismissing event does.
TEST_F(ClosingPopups, OnlyTheStoreEndsTheWaitForIt) {
  EventBus<ShopEvents::TriggerLoadingPopup>::Raise({});
  player.Wait(0.5);
  player.Back();
  player.TapAt({6, 640});
  player.Wait(0.5);
  EXPECT_TRUE(player.IsOpen("loading"));
  EventBus<ShopEvents::DismissLoadingPopup>::Raise({});
  player.Idle();
  EXPECT_TRUE(player.CanTap("Play"));
}

}  // namespace
}  // namespace quillon
