/*
 * Formats experiment and tracking details as text for people to read, and reads the device's
 * clock.
 */
#include "config/vesk/helper/VeskUtils.h"

#include "config/vesk/features/Utilities.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"

namespace quillon {

std::string VeskUtils::TestDetail::GetVariationName(std::int32_t variationID) {
  // 0 gives "A" and 25 gives "Z"; the default of -1, like 26, gives an empty name.
  return variationID >= 0 && variationID < 26 ? std::string(1, char('A' + variationID)) : "";
}

std::string VeskUtils::TestDetail::ToString() const {
  return JoinText("TestDetail=> Key: ", TestName, " Status: ", EnumName(TestEnterStatus), " VariationID: ", VariationID,
                  " VariationName: ", GetVariationName(VariationID), " Value: ", Utilities::TextOf(Value));
}

std::string VeskUtils::ForcedValueTrackingDetail::ToString() const {
  return JoinText("ForcedValueTrackingDetail=> Key: ", Key, " TrackerName: ", TrackerName, " Type: ", Source);
}

// This clock follows the device's setting, so differences between two readings can jump.
std::int64_t VeskUtils::CurrentMillisecond() { return Time::Device().UtcMilliseconds(); }

}  // namespace quillon
