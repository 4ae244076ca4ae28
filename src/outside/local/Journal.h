#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/json/JsonValue.h"

namespace quillon {

class Run;
class Workers;

/// What a stand-in was told, as a file in the player's data folder with one JSON line a call:
///
///     {"time":1700000000000,"call":"event","name":"level_win","parameters":{"level":12}}
///
/// A worker puts the lines into words and writes them; after a pause all are there. A file that is full becomes the
/// ".old" one, so that the two never hold more than twice the limit.
class Journal {
 public:
  static constexpr std::uintmax_t UsualLimit = 1 << 20;

  /// "analytics" is written to "outside/analytics.jsonl". Without a data folder nothing is kept.
  Journal(Run& run, std::string_view name, std::uintmax_t limit = UsualLimit);

  void Write(std::string_view call, JsonValue::MemberList details = {});

 private:
  struct Sheet;

  Workers& workers_;
  std::shared_ptr<Sheet> sheet_;  ///< shared with the worker
};

}  // namespace quillon
