/*
 * Fills in the update popup and acts on its buttons. `Initialize` hides the ways to close it when
 * the update is forced, and `ClosePopupClick` checks the same flag, so that only an optional
 * update lets the start go on to home.
 */
#include "app/start/UpdateRequiredPopup.h"

#include "app/Localizer.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "events/CoreEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

void UpdateRequiredPopup::Initialize(bool isForceUpdate, const std::string& descID) {
  auto holder = MainAssetHolder::GetMainAssetHolder();
  if (!holder) return;
  isForceUpdate_ = isForceUpdate;
  CloseButton->Owner().SetActive(!isForceUpdate);
  CancelParent->SetActive(!isForceUpdate);

  const std::string game = holder->GetGameName() == GameName::Brastow ? "_brastow" : "";
  // The first text that isn't blank wins. For id "7" in Brastow, `key_update_desc_7_brastow` is
  // tried first, then `key_update_desc_0_brastow`. If both are blank, the key stays as it was.
  for (const std::string& id : {descID, std::string("0")}) {
    const std::string key = "key_update_desc_" + id + game;
    if (IsBlank(Localizer::GetLocalizedString(key))) continue;
    DescriptionText->SetKey(key);
    break;
  }

  GiveInputBack(InputBlock::Prioritized);
  *IsUpdatePopActive = true;
}

void UpdateRequiredPopup::ClosePopupClick(bool /*checkMute*/) {
  if (!isForceUpdate_) {
    ClosePopupClickNoTutorial(false);
    EventBus<CoreEvents::OpenFirstScene>::Raise({});
  }
  *IsUpdatePopActive = false;
}

void UpdateRequiredPopup::UpdateClicked() {
  PlatformProfile& platform = Run::Current().Platform();
  if (UtilsGeneral::IsDeviceAndroid()) platform.OpenUrl(GameConfig->AndroidMarketUrl);
  if (UtilsGeneral::IsDeviceIOS()) platform.OpenUrl(GameConfig->IosMarketUrl);
}

}  // namespace quillon
