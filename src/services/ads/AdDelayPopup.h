#pragma once
#include "engine/tween/Tween.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class Image;

/// The lights go down in the second before an ad. The game stands still by then, so it goes by real time.
class AdDelayPopup : public BasePopup {
 public:
  Ref<Image> BackgroundImage;
  using Members = Fields<BasePopup::Members, Field<&AdDelayPopup::BackgroundImage>>;

  std::string GetName() const override { return "loading"; }

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  Tween fade_;
};

}  // namespace quillon
