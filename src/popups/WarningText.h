#pragma once
#include <string>

#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "framework/tweens/AnimationItem.h"

namespace quillon {

/// Tells why a tap did nothing: a message that floats up from what was tapped, and goes. A new one takes its place.
///
///     if (WarningText) WarningText->ThrowCustomWarning(Place().Position(), "Not yet");
class WarningText : public Component {
 public:
  Ref<quillon::Text> Text;
  Asset<AnimationItem> WarningMoveUp;
  Ref<Object> WarningContainer;
  using Members =
      Fields<Field<&WarningText::Text>, Field<&WarningText::WarningMoveUp>, Field<&WarningText::WarningContainer>>;

  // At a point of the world.
  /// There is no network, or, if there is, something isn't ready.
  void ThrowInternetWarning(Vec3 position);
  /// The same for something that is on its way.
  void ThrowInternetWarningLoading(Vec3 position);
  /// In capitals.
  void ThrowCustomWarning(Vec3 position, const std::string& warningText);

  /// Translators write line breaks as "\\n".
  static std::string WithLineBreaks(std::string text);

  void OnDestroyed() override;

 private:
  void AnimateWarning(Vec3 position);
  void PutMessage(Vec3 position);
};

}  // namespace quillon
