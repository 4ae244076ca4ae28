/*
 * Writes a line with `Name` to the log for a click, unless input is blocked.
 */
#include "framework/widgets/ClickableTransform.h"

#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

void ClickableTransform::OnClick(const PointerEvent&) {
  if (MorvelBase::IsInputActive()) LogManager::LogAll("On Game Object Click ", Name);
}

}  // namespace quillon
