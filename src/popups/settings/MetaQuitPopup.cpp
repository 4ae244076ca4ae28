#include "popups/settings/MetaQuitPopup.h"

#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OpenMetaQuitPopup() {
  if (MorvelBase::IsMeta()) Show<MetaQuitPopup>();
}

void MetaQuitPopup::OnCreated() {
  BasePopup::OnCreated();
  if (const auto holder = MainAssetHolder::GetPopupAssetHolder()) ExclamationImage->Sprite = holder->Exclamation;
}

void MetaQuitPopup::ClickActionQuit() { MorvelBase::Instance()->LoadScene(SceneName::QuitScene); }

}  // namespace quillon
