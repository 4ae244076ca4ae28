#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Task.h"

namespace quillon {

struct LevelCreateData;

/// What reports say of the level that is played, or of the next one while the player is at home. None tells `Stage`,
/// `TotalStage`, `LevelDuration` or `LevelType`.
struct LevelInfoBundle {
  bool Set = false;  ///< false when there is no level to speak of
  bool IsDailyChallenge = false;
  std::int32_t Level = 0;
  std::int32_t Stage = 0;
  std::int32_t TotalStage = 0;
  std::string Version;
  std::int64_t Timestamp = 0;
  std::int64_t LevelDuration = 0;
  std::string TileCounts;  ///< by phase, like the next: "30_45"
  std::string ItemCounts;
  std::string LevelType;
  std::optional<std::string> TopLayer;  ///< of the first phase, like the next
  std::optional<std::string> LayerCount;

  /// All but the counts.
  void SetLevelData(const LevelCreateData& level, bool dailyChallenge);
  /// For a level that can't be loaded.
  void SetLevelDataEmpty();
  void IncrementTileCounts(std::int32_t index, std::int32_t count);
  void IncrementItemCounts(std::int32_t index, std::int32_t count);
};

/// Finds that level. Its tiles are counted once, however many events speak of it.
class LevelInfo {
 public:
  /// None while it has yet to be loaded.
  static std::optional<LevelInfoBundle> AtHand();
  /// Loads it if it must, as soon as its bundle is there.
  static Task<LevelInfoBundle> Fetch();
  /// From now on nobody waits for a bundle that isn't there.
  static void NoteEndOfBundleLoad();
};

}  // namespace quillon
