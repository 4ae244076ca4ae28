/*
 * Puts the shared sprites on a back button's three images when it is created; without an asset
 * holder they stay as they are.
 */
#include "popups/widgets/BackButtonView.h"

#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"

namespace quillon {

void BackButtonView::OnCreated() {
  const auto holder = MainAssetHolder::GetCommonAssetHolder();
  if (!holder) return;
  Background->Sprite = holder->BackButtonBackground;
  Inner->Sprite = holder->BackButtonInner;
  Border->Sprite = holder->BackButtonBorder;
}

}  // namespace quillon
