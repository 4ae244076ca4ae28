/*
 * Stores the message token in the field of the device's platform; exchange returns the old token,
 * so an unchanged one yields false.
 */
#include "data/records/services/IdentifierEntity.h"

#include <utility>

#include "framework/utils/UtilsGeneral.h"

namespace quillon {

bool IdentifierEntity::SetFCMToken(const std::string& token) {
  if (token.empty()) return false;
  if (UtilsGeneral::IsDeviceAndroid()) return std::exchange(AndroidFCMToken, token) != token;
  if (UtilsGeneral::IsDeviceIOS()) return std::exchange(IosFCMToken, token) != token;
  return true;
}

}  // namespace quillon
