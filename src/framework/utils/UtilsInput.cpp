/*
 * Lets a component react only while its owner is active and MorvelBase::IsInputActive() agrees.
 */
#include "framework/utils/UtilsInput.h"

#include "framework/core/MorvelBase.h"

namespace quillon {

bool UtilsInput::IsInputActive(const Component& component) {
  return component.Owner().IsActive() && MorvelBase::IsInputActive();
}

}  // namespace quillon
