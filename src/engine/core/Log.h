#pragma once
#include <exception>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Text.h"

namespace quillon {

enum class LogLevel { Info, Warning, Error };

/// Where log lines go. Calls come one at a time, from any thread.
class LogSink {
 public:
  virtual void Write(LogLevel level, std::string_view message) = 0;

 protected:
  ~LogSink() = default;
};

/// The one log of the program, safe on every thread; it never throws. Lines go to standard error, each with the time of
/// day, unless another sink stands in its place.
///
///   Log::Warning("no picture ", name, " in ", file);
///
/// Texts from outside can't steer a terminal or forge a line: control characters are written out, like "\u001b", and
/// what follows a line break is printed further in.
class Log {
 public:
  template <class... Parts>
  static void Info(const Parts&... parts) noexcept {
    Join(LogLevel::Info, parts...);
  }
  template <class... Parts>
  static void Warning(const Parts&... parts) noexcept {
    Join(LogLevel::Warning, parts...);
  }
  template <class... Parts>
  static void Error(const Parts&... parts) noexcept {
    Join(LogLevel::Error, parts...);
  }

  static void Write(LogLevel level, std::string_view message) noexcept;

  /// Puts another sink in place of the current one, which is returned. None stands for standard error.
  static LogSink* Replace(LogSink* sink);

 private:
  template <class... Parts>
  static void Join(LogLevel level, const Parts&... parts) noexcept {
    if constexpr (sizeof...(Parts) == 1 && (std::is_convertible_v<const Parts&, std::string_view> && ...)) {
      (Write(level, parts), ...);
    } else {
      try {
        Write(level, JoinText(parts...));
      } catch (const std::exception& error) {
        Write(LogLevel::Error, error.what());
      }
    }
  }
};

/// Collects what is logged during its life, so that a test can count and read it; nothing of it is printed.
class LogCapture final : private LogSink {
 public:
  LogCapture() : previous_(Log::Replace(this)) {}
  ~LogCapture() { Log::Replace(previous_); }
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  /// The lines of one level so far, in order.
  std::vector<std::string> Lines(LogLevel level) const;
  std::vector<std::string> Warnings() const { return Lines(LogLevel::Warning); }
  std::vector<std::string> Errors() const { return Lines(LogLevel::Error); }
  /// All lines as they would have been printed.
  std::string Text() const;

 private:
  struct Entry {
    LogLevel Level;
    std::string Message;
  };
  void Write(LogLevel level, std::string_view message) override;

  mutable std::mutex mutex_;
  std::vector<Entry> entries_;
  LogSink* previous_;
};

}  // namespace quillon
