#pragma once
#include "engine/draw/Art.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Who is revealed, and where.
struct Reveal {
  Ref<Object> CharacterParent;
  float Offset1 = 0;
  float Offset2 = 0;
  SpriteRef ProfilePicture;
  SpriteRef BeforePicture;
};

/// Shows what has become of a character. It doesn't open yet.
class RevealPopup : public BasePopup {
 public:
  std::string GetName() const override { return "reveal"; }
  void Initialize(const Reveal& /*reveal*/) {}
};

}  // namespace quillon
