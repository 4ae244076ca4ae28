#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// Lets the first click into an input field mark all that it holds, so that whatever is typed takes its place. The next
/// one sets the caret.
class MarksOnClick : public Component {
 public:
  void OnStep() override;

 private:
  bool isClicked_ = false;
};

}  // namespace quillon
