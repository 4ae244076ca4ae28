#pragma once
#include <string>

#include "engine/core/Fields.h"

namespace quillon {

/// By what services know this device.
struct IdentifierEntity {
  std::string DeviceID;
  std::string AndroidFCMToken;
  std::string ADID;  ///< for ads
  std::string IosFCMToken;

  using Members = Fields<Field<&IdentifierEntity::DeviceID, "did">, Field<&IdentifierEntity::AndroidFCMToken, "aft">,
                         Field<&IdentifierEntity::ADID, "aid">, Field<&IdentifierEntity::IosFCMToken, "ift">>;

  /// The address for messages to this device. True if the record has to be saved for it.
  bool SetFCMToken(const std::string& token);
};

}  // namespace quillon
