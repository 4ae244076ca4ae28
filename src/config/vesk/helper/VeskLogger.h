#pragma once
#include <string_view>

#include "engine/core/ClassState.h"
#include "engine/core/Log.h"

namespace quillon {

/// What the configuration library has to say. Most of it is for testers, and silent until logging is switched on; the
/// two that say `All` are always heard.
class VeskLogger {
 public:
  static constexpr std::string_view LOGTAG = "VeskSDK";
  static constexpr std::string_view LOGTAG_DEBUG = "VeskSDK-Debug";

  static bool IsLogEnabled() { return *logEnabled; }  ///< nothing in this game calls it
  static void SetLoggingEnabled(bool enable) { *logEnabled = enable; }

  template <class... Parts>
  static void Log(const Parts&... message) {
    if (*logEnabled) quillon::Log::Info(LOGTAG, ": ", message...);
  }
  template <class... Parts>
  static void LogWarning(const Parts&... message) {
    if (*logEnabled) quillon::Log::Warning(LOGTAG, ": ", message...);
  }
  /// Nothing in this game calls it.
  template <class... Parts>
  static void LogDebug(const Parts&... message) {
    if (*logEnabled) quillon::Log::Info(LOGTAG_DEBUG, ": ", message...);
  }
  template <class... Parts>
  static void LogAll(const Parts&... message) {
    quillon::Log::Info(LOGTAG, " : ", message...);
  }
  template <class... Parts>
  static void LogWarningAll(const Parts&... message) {
    quillon::Log::Warning(LOGTAG, " : ", message...);
  }

 private:
  static inline ClassState<bool> logEnabled;
};

}  // namespace quillon
