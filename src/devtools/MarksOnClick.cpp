/*
 * Watches the input field on its own object and marks its text at the first touch of each focus;
 * losing the focus arms it again.
 */
#include "devtools/MarksOnClick.h"

#include "engine/scene/Object.h"
#include "engine/system/Input.h"
#include "engine/ui/controls/InputField.h"

namespace quillon {

void MarksOnClick::OnStep() {
  InputField& field = *Owner().Get<InputField>();
  if (!field.IsFocused()) {
    isClicked_ = false;
  } else if (!isClicked_ && std::ranges::count(Input::Touches(), TouchPhase::Began, &Touch::Phase) > 0) {
    isClicked_ = true;
    field.MarkAll();
  }
}

}  // namespace quillon
