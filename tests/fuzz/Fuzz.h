#pragma once
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <exception>
#include <string_view>

#include "engine/core/Log.h"

namespace quillon {

/// Damaged input is worth a warning, but not thousands a second.
class SilentLog final : private LogSink {
 public:
  SilentLog() { Log::Replace(this); }

 private:
  void Write(LogLevel, std::string_view) override {}
};

/// What the game must survive: it may refuse the text with an exception, and nothing else may happen.
void TryText(std::string_view text);

/// Runs a part that may refuse the text, so that others can go on with it.
template <class Part>
void Try(const Part& part) {
  try {
    part();
  } catch (const std::exception&) {
  }
}

/// Ends the program, for a promise that was broken.
inline void Demand(bool isKept) {
  if (!isKept) std::abort();
}

}  // namespace quillon

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static quillon::SilentLog silence;
  quillon::Try([&] { quillon::TryText({reinterpret_cast<const char*>(data), size}); });
  return 0;
}
