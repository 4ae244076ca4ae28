#pragma once
#include <cstdint>

#include "engine/draw/SpriteRenderer.h"

namespace quillon {

/// A picture on top of something in the world: a crown, a badge. It is sorted within the layer of its parent. No layout
/// has one.
class DrawableSprite : public Component {
  SpriteRef sprite_;

 public:
  std::int32_t SortingIndex = 0;
  Color InactiveColor;
  using Members = Fields<Field<&DrawableSprite::SortingIndex>, Field<&DrawableSprite::InactiveColor>,
                         Field<&DrawableSprite::sprite_, "Sprite">>;

  SpriteRef Sprite() const { return sprite_; }
  SpriteRenderer* Renderer() const { return renderer_.Get(); }
  /// Without a picture it is hidden.
  void SetSprite(SpriteRef sprite);
  void ArrangeColor(bool isActive);

  void OnCreated() override;

 private:
  Ref<SpriteRenderer> renderer_;
  Color defaultColor_;
};

}  // namespace quillon
