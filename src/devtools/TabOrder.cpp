/*
 * Moves the focus among the active input fields below its object when Tab goes down.
 */
#include "devtools/TabOrder.h"

#include "engine/scene/Object.h"
#include "engine/system/Input.h"
#include "engine/ui/controls/InputField.h"

namespace quillon {

void TabOrder::OnStep() {
  if (!Input::WentDown(Key::Tab)) return;
  std::vector<InputField*> fields;
  Owner().GetAllInChildren(fields);
  std::erase_if(fields, [](const InputField* field) { return !field->IsActive(); });
  // Reversed, so that the step forward below goes back: with A, B, C it leads from A to C.
  if (Input::IsHeld(Key::Shift)) std::ranges::reverse(fields);
  auto field = std::ranges::find_if(fields, &InputField::IsFocused);
  if (field == fields.end()) return;
  if (++field == fields.end()) field = fields.begin();
  (*field)->Focus();
  (*field)->MarkAll();
}

}  // namespace quillon
