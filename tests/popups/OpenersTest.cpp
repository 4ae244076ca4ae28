/*
 * Runs the popup openers on a live game at a quiet home screen and checks what ends up in the list
 * of active popups. The fixture starts a player, closes whatever greeted him and then fetches the
 * popup manager, so a test begins with an empty stack. Popups are opened by a direct call or by an
 * event, and an event or a tap closes them again.
 */
#include <gtest/gtest.h>

#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/records/UserEntity.h"
#include "events/CoreEvents.h"
#include "popups/CombinedPopupManager.h"
#include "popups/settings/MetaSettingsPopup.h"
#include "popups/tutorial/TutorialController.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

/// What subjects open for each other.
class Openers : public testing::Test {
 protected:
  Openers() {
    player.ClosePopups();
    popups = CombinedPopupManager::GetInstance();
  }

  // Declared before the manager, because members are built in this order and the constructor body
  // needs a running game.
  Player player{AtQuietHome(21)};
  Ref<CombinedPopupManager> popups;
};

TEST_F(Openers, EachOpenerOpensItsPopup) {
  const std::pair<const char*, std::function<void()>> openers[] = {
      {"meta_task", [&] { popups->OpenMetaTaskPopup(false); }},
      {"star", [&] { popups->ShowStarPopup(true); }},
      {"new_level", [&] { popups->OpenNewLevelPopup(); }},
      {"meta_quit", [&] { popups->OpenMetaQuitPopup(); }},
      {"profile", [&] { popups->ShowProfilePopup(); }},
      {"change_name", [&] { popups->ShowNamePopup(); }},
      {"are_you_sure", [&] { popups->ShowAreYouSurePopup(); }},
      {"character_edit", [&] { popups->OpenCharacterEdit(0); }},
      {"level_chest_info", [&] { popups->OpenLevelChestInfoPopup(); }},
      {"ladder_info", CombinedPopupManager::OpenLadderOfFameInfoPopup},
      {"bubble_info", CombinedPopupManager::OpenFeverInfoPopup},
      {"balloon_info", CombinedPopupManager::OpenFeverBalloonInfoPopup},
      {"seasonpass_info_meta",
       [&] {
         EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = player.Game().ActiveSeason, .IsInfo = true});
       }},
  };
  for (const auto& [name, open] : openers) {
    open();
    // The name is what the opened popup is awaited by. A count of one also proves that the popup
    // of the round before has gone, which the dismissal and the short wait below see to.
    player.AwaitPopup(name);
    EXPECT_EQ(popups->ActivePopups().size(), 1u) << name;
    EventBus<CommonEvents::DismissBasePopup>::Raise({.Popup = popups->ActivePopups().back()});
    player.Wait(0.1);
  }
}

TEST_F(Openers, SettingsHaveAProfileOnceThereAreRanks) {
  // The level changes on the live entity, so one session shows both variants: 21 must give the
  // popup with a profile, 5 the one without.
  for (const std::int32_t level : {21, 5}) {
    player.Game().UserEntity->Level = level;
    popups->OpenMetaSettingsPopup();
    EXPECT_EQ(popups->IsPopupOfTypeActive<MetaSettingsWithProfilePopup>(), level == 21);
    player.Tap("Close");
  }
}

TEST_F(Openers, OneNewBoosterIsShownAtATime) {
  const auto hint = player.Game().BoosterController->GetBoosterData(GameplayBoosterType::Hint);
  popups->ShowBoosterUnlockPopup(hint);
  // Input is blocked by hand between the two requests. The second request must add no popup, yet
  // it has to lift the block, or the player would be stuck.
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  popups->ShowBoosterUnlockPopup(hint);
  EXPECT_EQ(popups->ActivePopups().size(), 1u);
  EXPECT_FALSE(player.IsBlocked());
}

}  // namespace
}  // namespace quillon
