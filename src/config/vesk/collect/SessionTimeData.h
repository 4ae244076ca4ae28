#pragma once
#include <algorithm>
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"

namespace quillon {

/// Seconds as milliseconds; what is no time at all ends up some ten thousand years away.
inline std::int64_t ToMilliseconds(double seconds) { return std::int64_t(std::clamp(seconds, -1e12, 1e12) * 1000); }

/// What one run of the game knew of the time. All of it is in seconds, the times of day since the start of 1970.
struct SessionTimeData {
  double SessionStartUptime = 0;
  double Uptime = 0;
  double SessionStartLocalTime = 0;
  double LocalTime = 0;          ///< what the device's clock should say
  double CalculatedTime = 0;     ///< the time that is trusted
  bool IsSessionOnline = false;  ///< the server has told the time
  std::string SessionId;
  double SessionTimeCorrection = 0;  ///< by how much the trusted time was moved to the server's
  bool TrustCalculation = false;     ///< it was carried on from a run that could be trusted

  /// Whether the next run may carry its time on.
  bool IsTrusted() const { return IsSessionOnline || TrustCalculation || CalculatedTime >= LocalTime; }

  using Members = Fields<
      Field<&SessionTimeData::SessionStartUptime, "sessionStartUptime">, Field<&SessionTimeData::Uptime, "uptime">,
      Field<&SessionTimeData::SessionStartLocalTime, "sessionStartLocalTime">,
      Field<&SessionTimeData::LocalTime, "localTime">, Field<&SessionTimeData::CalculatedTime, "calculatedTime">,
      Field<&SessionTimeData::IsSessionOnline, "isSessionOnline">, Field<&SessionTimeData::SessionId, "sessionId">,
      Field<&SessionTimeData::SessionTimeCorrection, "sessionTimeCorrection">,
      Field<&SessionTimeData::TrustCalculation, "trustCalculation">>;
};

}  // namespace quillon
