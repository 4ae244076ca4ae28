/*
 * Sets an avatar's picture, and chooses its frame from the shared assets by whose it is.
 */
#include "home/icons/AvatarUI.h"

#include "data/assets/MainAssetHolder.h"

namespace quillon {

static SpriteRef AvatarBorder(AvatarOwner owner) {
  const auto common = MainAssetHolder::GetCommonAssetHolder();
  if (owner.IsGoldPass) return common->SeasonPassAvatarBorder;
  return owner.IsSelf ? common->SelfAvatarBorder : common->DefaultAvatarBorder;
}

void AvatarUI::Initialize(SpriteRef sprite, AvatarOwner owner) {
  AvatarImage->Sprite = sprite;
  Frame->Sprite = AvatarBorder(owner);
}

void AvatarUI::SelectedAvatar(bool isSelected, bool isGoldPass) {
  // AvatarBorder asks for the gold pass first, so it is masked here to let the selection's border
  // win.
  Frame->Sprite = AvatarBorder({.IsSelf = isSelected, .IsGoldPass = isGoldPass && !isSelected});
  OkIcon->SetActive(isSelected);
}

}  // namespace quillon
