#pragma once
#include <memory>

#include "engine/draw/Art.h"

namespace quillon {

struct SplashAssetHolder {
  SpriteRef SplashLogo;
  SpriteRef SplashBackground;
  SpriteRef SplashLoadingBackground;
  SpriteRef SplashLoadingInner;
};

/// The way to all art that designers exchange. There is none yet.
class MainAssetHolder {
 public:
  static std::shared_ptr<SplashAssetHolder> GetSplashAssetHolder() { return nullptr; }
};

}  // namespace quillon
