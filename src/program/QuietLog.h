#pragma once
#include "engine/core/Log.h"

namespace quillon {

/// Keeps from a player what the game only says to those who make it. Warnings and errors pass.
class QuietLog final : private LogSink {
 public:
  QuietLog() : previous_(Log::Replace(this)) {}
  ~QuietLog() { Log::Replace(previous_); }

 private:
  void Write(LogLevel level, std::string_view message) override {
    if (level != LogLevel::Info) Log::Write(level, message);  // from a sink, this leads to standard error
  }

  LogSink* previous_;
};

}  // namespace quillon
