#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// Tells the player when the game can't be saved any more, as on a full disk: he would play on for nothing. Once it
/// could be saved again, he is told anew.
class UnsavedNotice : public Component {
 public:
  void OnStep() override;

 private:
  bool isTold_ = false;
};

}  // namespace quillon
