/*
 * Opens the quit popup in meta only and settles on creation which of three states it shows:
 * progress not kept, a streak at stake, or a plain farewell. Keeping the data comes first, since
 * the other choices depend on its result.
 */
#include "popups/settings/MetaQuitPopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Text.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void CombinedPopupManager::OpenMetaQuitPopup() {
  if (MorvelBase::IsMeta()) Show<MetaQuitPopup>();
}

void MetaQuitPopup::OnCreated() {
  BasePopup::OnCreated();
  if (const auto holder = MainAssetHolder::GetPopupAssetHolder()) ExclamationImage->Sprite = holder->Exclamation;
  const bool isSaved = Run::Current().Preferences().KeepForNextStart();
  // A failed save outranks a streak: wins is then 0, so only Alarm is on.
  const std::int32_t wins = isSaved ? PlayedGame().RewardMechanicController->StreakAtStake() : 0;
  Alarm->SetActive(!isSaved);
  Streak->SetActive(wins > 0);
  Farewell->SetActive(isSaved && wins == 0);
  News->SetKey(isSaved ? "key_quit_game_text" : "key_quit_game_unsaved");
  // Comes after SetKey, so that the text with the number of wins is the one that stays.
  if (wins > 0) News->SetContent(Localizer::GetLocalizedString("key_streak_fail", std::to_string(wins)));
}

void MetaQuitPopup::ClickActionQuit() { MorvelBase::Instance()->LoadScene(SceneName::QuitScene); }

}  // namespace quillon
