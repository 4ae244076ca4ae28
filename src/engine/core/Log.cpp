/*
 * Takes messages from any thread, writes out their control characters and hands them to the
 * current sink, or to standard error if there is none. One mutex guards the sink pointer and is
 * held during the sink's call, so messages go out one after another. A sink that throws loses
 * nothing: the message is printed instead. `LogCapture` is such a sink and stores what it gets
 * under a mutex of its own.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <utility>

namespace quillon {

static std::mutex sinkMutex;
static LogSink* currentSink = nullptr;
/// A sink that logs itself, perhaps through something it calls, reaches standard error and not itself again.
static thread_local bool isInsideSink = false;

// Indexed by the value of `LogLevel`, so the order must match.
static constexpr std::string_view Prefixes[] = {"", "warning: ", "error: "};

/// What follows a line break stands further in, so that no text can look like a line of the log.
static void Print(LogLevel level, std::string_view message) {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  const std::time_t seconds = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  const int milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000;
  std::tm local{};
  tzset();
  localtime_r(&seconds, &local);
  std::size_t end = std::min(message.find('\n'), message.size());
  std::fprintf(stderr, "%02d:%02d:%02d.%03d %s%.*s\n", local.tm_hour, local.tm_min, local.tm_sec, milliseconds,
               Prefixes[static_cast<int>(level)].data(), static_cast<int>(end), message.data());
  while (end < message.size()) {
    // Here `end` is at a line break, which is skipped too. "a\n" leaves an empty rest, printed as
    // one indented, empty line.
    message.remove_prefix(end + 1);
    end = std::min(message.find('\n'), message.size());
    std::fprintf(stderr, "    %.*s\n", static_cast<int>(end), message.data());
  }
}

/// What steers a terminal, or turns the order of the letters around.
static bool IsControl(char32_t c) {
  return (c < 0x20 && c != '\n') || (c >= 0x7F && c < 0xA0) || (c >= 0x2028 && c <= 0x202E) ||
         (c >= 0x2066 && c <= 0x2069);
}

static std::string WriteOutControls(std::string_view message) {
  std::string text;
  for (std::size_t at = 0; at < message.size();) {
    const char32_t character = NextCharacter(message, at);
    if (character == '\r' && message.substr(at).starts_with('\n')) continue;
    if (IsControl(character)) {
      // Six letters and the closing zero fit, since no character that `IsControl` picks is above
      // 0x2069.
      char number[8];
      std::snprintf(number, sizeof number, "\\u%04x", unsigned(character));
      text += number;
    } else {
      AppendCharacter(text, character);
    }
  }
  return text;
}

void Log::Write(LogLevel level, std::string_view message) noexcept {
  std::string line;
  try {
    message = line = WriteOutControls(message);
  } catch (const std::exception& noMemory) {
    message = noMemory.what();
  }
  // This must come before the lock: the thread already holds `sinkMutex` here, and locking it
  // twice would hang.
  if (isInsideSink) return Print(level, message);
  std::lock_guard lock(sinkMutex);
  if (!currentSink) return Print(level, message);
  isInsideSink = true;
  try {
    currentSink->Write(level, message);
  } catch (...) {
    Print(level, message);
  }
  isInsideSink = false;
}

// Waits for a running call of the old sink, so that sink may be destroyed once this returns.
// Nested captures have to end in reverse order, as each puts back the one it found.
LogSink* Log::Replace(LogSink* sink) {
  std::lock_guard lock(sinkMutex);
  return std::exchange(currentSink, sink);
}

// `sinkMutex` keeps writers apart, but `Lines` and `Text` don't take it; `mutex_` guards the
// entries against them.
void LogCapture::Write(LogLevel level, std::string_view message) {
  std::lock_guard lock(mutex_);
  entries_.push_back({level, std::string(message)});
}

std::vector<std::string> LogCapture::Lines(LogLevel level) const {
  std::lock_guard lock(mutex_);
  std::vector<std::string> lines;
  for (const Entry& entry : entries_) {
    if (entry.Level == level) lines.push_back(entry.Message);
  }
  return lines;
}

std::string LogCapture::Text() const {
  std::lock_guard lock(mutex_);
  std::string text;
  for (const Entry& entry : entries_) text += JoinText(Prefixes[static_cast<int>(entry.Level)], entry.Message, "\n");
  return text;
}

}  // namespace quillon
