/*
 * The popup manager opens this popup over the game, crushing the popups already there, and the
 * popup then fades its image in, stopping that tween before it goes.
 */
#include "services/ads/AdDelayPopup.h"

#include "app/CommonPopupManager.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Image.h"

namespace quillon {

void AdDelayPopup::OnEnabled() {
  BasePopup::OnEnabled();
  fade_ = Tweens::Fade(BackgroundImage.Get(), 1, 0.95f).Ease(Ease::InCubic).RealTime();
}

void AdDelayPopup::OnDestroyed() {
  fade_.Kill();
  BasePopup::OnDestroyed();
}

BasePopup* CommonPopupManager::ShowInterstitialLoadingScreen() {
  return Show<AdDelayPopup>({.DisableBackground = true, .Alpha = 0, .CrushPopups = true});
}

}  // namespace quillon
