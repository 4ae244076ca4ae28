#include "services/ads/AdDelayPopup.h"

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

}  // namespace quillon
