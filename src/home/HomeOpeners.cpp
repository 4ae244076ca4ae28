/*
 * Opens the home screen's popups on behalf of CombinedPopupManager. Each opener hands its popup
 * the episode data or flags that it needs, together with how it is to be shown; the character
 * editor is opened through its own static function. A tutorial event ends in the same opener as a
 * direct call.
 */
#include "data/assets/TutorialData.h"
#include "home/edit/CharacterEdit.h"
#include "home/episodes/NewCharacterPopup.h"
#include "home/episodes/RevealPopup.h"
#include "home/tasks/MetaTaskPopup.h"
#include "home/tasks/StarPopup.h"
#include "home/tilesets/CosmeticSettingsPopup.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OpenMetaTaskPopup(bool reveal) {
  EventBus<MetaEvents::OpenMetaTaskPopup>::Raise({});
  Show<MetaTaskPopup>({}, metaData_, reveal);
}

// Tutorial steps with another index than 3 are passed over here. Step 3 opens the tasks without
// the reveal.
void CombinedPopupManager::OnEvent(CommonEvents::InitializeTutorial e) {
  constexpr std::int32_t firstTask = 3;  // a step that sleeps
  if (e.StepData->Index == firstTask) OpenMetaTaskPopup(false);
}

void CombinedPopupManager::OpenNewCharacterPopup(bool finished) { Show<NewCharacterPopup>({}, metaData_, finished); }

void CombinedPopupManager::ShowStarPopup(bool insufficient) { Show<StarPopup>({.CrushPopups = true}, insufficient); }

void CombinedPopupManager::OpenCharacterEdit(std::int32_t metaLevel) { CharacterEdit::Open(metaData_, metaLevel); }

void CombinedPopupManager::ShowReveal(const Reveal& reveal) {
  Show<RevealPopup>({.DisableBackground = true, .Alpha = 0}, reveal);
}

void CombinedPopupManager::OpenCosmeticSettingsPopup(bool tutorial, std::int32_t handlerId) {
  Show<CosmeticSettingsPopup>({.DisableBackground = true}, tutorial, handlerId);
}

}  // namespace quillon
