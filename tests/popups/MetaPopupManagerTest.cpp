/*
 * Puts a MetaPopupManager in place of the combined manager in a running home screen and checks
 * that its openers bring up the right popups. The fixture carries the dim and the tutorial
 * controller over from the old manager and raises the event that tells the new one about the
 * game's data. The tests then call the new manager directly and look at the screen and at its list
 * of active popups.
 */
#include <gtest/gtest.h>

#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/records/UserEntity.h"
#include "popups/MetaPopupManager.h"
#include "popups/QuietHome.h"
#include "popups/settings/MetaSettingsPopup.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {
namespace {

/// No scene has this manager, so here it takes the place of the combined one.
class HomeAlone : public testing::Test {
 protected:
  HomeAlone() {
    player.ClosePopups();
    // Everything needed from the old manager, its owner included, is taken before it is removed.
    const Ref<CombinedPopupManager> combined = CombinedPopupManager::GetInstance();
    const auto dim = combined->PopupBg;
    const auto tutorial = combined->TutorialController;
    Object& owner = combined->Owner();
    combined->Remove();
    // Lets the removal take effect before the new manager joins the same object.
    player.Frame();
    popups = owner.Add<MetaPopupManager>();
    popups->PopupBg = dim;
    popups->TutorialController = tutorial;
    // The new manager came too late for the event of the game's start, so it is raised again.
    EventBus<MetaEvents::MetaDataInitialized>::Raise({.MetaData = player.Game().MetaData});
  }

  Player player{AtQuietHome(21)};
  Ref<MetaPopupManager> popups;
};

TEST_F(HomeAlone, EachOpenerOpensItsPopup) {
  // The fixture's own reference is needed, for the static way finds no instance even though the
  // manager exists.
  EXPECT_EQ(MetaPopupManager::GetInstance(), nullptr);
  const std::pair<const char*, std::function<void()>> openers[] = {
      {"meta_task", [&] { popups->OpenMetaTaskPopup(false); }},
      {"star", [&] { popups->ShowStarPopup(true); }},
      {"new_level", [&] { popups->OpenNewLevelPopup(); }},
      {"meta_quit", [&] { popups->OpenMetaQuitPopup(); }},
      {"profile", [&] { popups->ShowProfilePopup(); }},
      {"change_name", [&] { popups->ShowNamePopup(true, false); }},
      {"are_you_sure", [&] { popups->ShowAreYouSurePopup(); }},
      {"character_edit", [&] { popups->OpenCharacterEdit(0); }},
      {"level_chest_info", [&] { popups->OpenLevelChestInfoPopup(); }},
      {"ladder_info", MetaPopupManager::OpenLadderOfFameInfoPopup},
      {"bubble_info", MetaPopupManager::OpenFeverInfoPopup},
      {"balloon_info", MetaPopupManager::OpenFeverBalloonInfoPopup},
      {"seasonpass_info_meta",
       [&] {
         EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = player.Game().ActiveSeason, .IsInfo = true});
       }},
  };
  for (const auto& [name, open] : openers) {
    open();
    player.AwaitPopup(name);
    EXPECT_EQ(popups->ActivePopups().size(), 1u) << name;
    // Dismissed directly, whatever buttons the popup has, so that the next one is again the only
    // one.
    EventBus<CommonEvents::DismissBasePopup>::Raise({.Popup = popups->ActivePopups().back()});
    player.Wait(0.1);
  }
}

TEST_F(HomeAlone, SettingsHaveAProfileOnceThereAreRanks) {
  // The level is changed in the record between two openings: at 21 the settings have a profile, at
  // 5 they don't.
  for (const std::int32_t level : {21, 5}) {
    player.Game().UserEntity->Level = level;
    popups->OpenMetaSettingsPopup();
    EXPECT_EQ(popups->IsPopupOfTypeActive<MetaSettingsWithProfilePopup>(), level == 21);
    player.Tap("Close");
  }
}

TEST_F(HomeAlone, OneNewBoosterIsShownAtATime) {
  const auto hint = player.Game().BoosterController->GetBoosterData(GameplayBoosterType::Hint);
  popups->ShowBoosterUnlockPopup(hint);
  // Blocked on purpose: the second call opens nothing, but it must still give the input back, or
  // the player would be stuck.
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  popups->ShowBoosterUnlockPopup(hint);
  EXPECT_EQ(popups->ActivePopups().size(), 1u);
  EXPECT_FALSE(player.IsBlocked());
}

}  // namespace
}  // namespace quillon
