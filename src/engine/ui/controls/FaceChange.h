#pragma once
#include <string_view>

#include "engine/ui/Image.h"

namespace quillon {

/// Another picture on an object for a while, if the art has one: "button/large-green-pressed" in place of
/// "button/large-green".
class FaceChange {
 public:
  /// False when there is no such picture.
  bool Begin(const Object& object, std::string_view ending);
  void End();

 private:
  Ref<Image> face_;
  SpriteRef usual_, shown_;
};

}  // namespace quillon
