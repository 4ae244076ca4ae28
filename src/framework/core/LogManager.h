#pragma once
#include <string>
#include <string_view>

#include "engine/core/Log.h"

namespace quillon {

/// What the game has to say to those who make it. Ordinary lines appear in the editor, in developer builds and on the
/// devices of testers; what must be seen everywhere goes through the two that say `All`. Safe on every thread.
class LogManager {
 public:
  static void Initialize(std::string logTag);
  static bool IsLoggingEnabled();

  template <class... Parts>
  static void Log(const Parts&... message) {
    if (IsLoggingEnabled()) Write(LogLevel::Info, ": ", JoinText(message...));
  }
  template <class... Parts>
  static void LogWarning(const Parts&... message) {
    if (IsLoggingEnabled()) Write(LogLevel::Warning, ": ", JoinText(message...));
  }
  template <class... Parts>
  static void LogAll(const Parts&... message) {
    Write(LogLevel::Info, ": ", JoinText(message...));
  }
  template <class... Parts>
  static void LogWarningAll(const Parts&... message) {
    Write(LogLevel::Warning, " : ", JoinText(message...));
  }
  /// Takes the place of `Log` to silence a line without removing it. Nothing in this game calls it.
  template <class... Parts>
  static void LogSkip(const Parts&...) {}

 private:
  static void Write(LogLevel level, std::string_view separator, std::string_view message);
};

}  // namespace quillon
