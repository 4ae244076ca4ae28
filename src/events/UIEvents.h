#pragma once

namespace quillon {

struct UIEvents {
  /// The camera of the board has the size that the level needs.
  struct CameraSizeChanged {};
};

}  // namespace quillon
