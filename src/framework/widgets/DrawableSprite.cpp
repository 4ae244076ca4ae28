/*
 * Passes a sprite, a tint and a sorting order on to the renderer and sorting group of its object,
 * which are added if they are lacking.
 */
#include "framework/widgets/DrawableSprite.h"

#include "engine/scene/Object.h"

namespace quillon {

void DrawableSprite::OnCreated() {
  renderer_ = Owner().GetOrAdd<SpriteRenderer>();
  renderer_->Sprite = sprite_;
  defaultColor_ = renderer_->Tint;
  auto& group = Owner().GetOrAdd<SortingGroup>();
  group.Order = SortingIndex;
  SortingGroup* around = Owner().Parent() ? Owner().Parent()->Get<SortingGroup>() : nullptr;
  if (around) group.Layer = around->Layer;
}

void DrawableSprite::SetSprite(SpriteRef sprite) {
  sprite_ = sprite;
  // Before creation there is no renderer yet; `OnCreated` then takes the sprite from `sprite_`.
  if (renderer_) renderer_->Sprite = sprite;
  Owner().SetActive(bool(sprite));
}

void DrawableSprite::ArrangeColor(bool isActive) {
  if (renderer_) renderer_->Tint = isActive ? defaultColor_ : InactiveColor;
}

}  // namespace quillon
