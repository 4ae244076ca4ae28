/*
 * Sets up a popup that sends the player into the next level to earn stars. Only the title depends
 * on why it was opened; the button always names the level stored for the user. Playing first
 * records the tutorial step, then closes the popup, and only then raises the event that starts the
 * game.
 */
#include "home/tasks/StarPopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeatureID.h"
#include "home/episodes/EpisodeRules.h"

namespace quillon {

void StarPopup::OnCreated() {
  BasePopup::OnCreated();
  if (auto holder = MainAssetHolder::GetPopupAssetHolder()) TileGridImage->Sprite = holder->StarPopupTileGrid;
}

void StarPopup::Initialize(bool insufficient) {
  TitleText->SetKey(insufficient ? "key_star_popup_title_insufficient" : "key_star_popup_title_earn");
}

void StarPopup::OnStarted() {
  // Read when the popup starts, so Initialize needn't know the level.
  const std::string level = std::to_string(PlayedGame().UserEntity->Level);
  ButtonText->SetContent(Localizer::GetLocalizedString("key_level_numbered", level));
}

void StarPopup::ClickActionPlay() {
  // A player who found this button needs no hand that points at the one of home. That step sleeps today.
  constexpr std::int32_t noHandler = -1, playButtonStep = 4;
  PlayedGame().TutorialEntity->AddCompletedTutorialStep(noHandler, playButtonStep);
  ClosePopupClickNoTutorial(true);
  EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = FeatureID::None});
}

}  // namespace quillon
