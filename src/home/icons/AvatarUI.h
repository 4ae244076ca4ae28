#pragma once

#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// Whose picture an avatar shows.
struct AvatarOwner {
  bool IsSelf = false;
  bool IsGoldPass = false;
};

/// A player's picture in a round frame, which tells the player's own from others, and who has the gold pass.
///
///     { "name": "Avatar", "layout": "Avatar" }
class AvatarUI : public Component {
 public:
  Ref<Image> Frame;
  Ref<Image> AvatarImage;
  Ref<Object> OkIcon;
  Ref<quillon::MorvelButton> MorvelButton;  ///< none where it can't be chosen

  using Members = Fields<Field<&AvatarUI::Frame>, Field<&AvatarUI::AvatarImage>, Field<&AvatarUI::OkIcon>,
                         Field<&AvatarUI::MorvelButton>>;

  void Initialize(SpriteRef sprite, AvatarOwner owner);
  /// Among those to choose from.
  void SelectedAvatar(bool isSelected, bool isGoldPass);
};

}  // namespace quillon
