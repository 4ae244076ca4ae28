#include "popups/settings/MetaQuitPopup.h"

#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Text.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OpenMetaQuitPopup() {
  if (MorvelBase::IsMeta()) Show<MetaQuitPopup>();
}

void MetaQuitPopup::OnCreated() {
  BasePopup::OnCreated();
  if (const auto holder = MainAssetHolder::GetPopupAssetHolder()) ExclamationImage->Sprite = holder->Exclamation;
  const bool isSaved = Run::Current().Preferences().WriteNow();
  Farewell->SetActive(isSaved);
  Alarm->SetActive(!isSaved);
  News->SetKey(isSaved ? "key_quit_game_text" : "key_quit_game_unsaved");
}

void MetaQuitPopup::ClickActionQuit() { MorvelBase::Instance()->LoadScene(SceneName::QuitScene); }

}  // namespace quillon
