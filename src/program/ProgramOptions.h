#pragma once
#include <filesystem>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Math.h"
#include "engine/system/PlatformProfile.h"

namespace quillon {

/// What the command line asks for.
struct ProgramOptions {
  bool Help = false;
  bool Headless = false;
  std::optional<int> Frames;
  std::filesystem::path Shot;
  std::optional<Vec2> Size;
  std::optional<std::uint64_t> Seed;
  std::optional<std::filesystem::path> Data;
  std::string Language;              ///< empty: the machine's
  std::optional<std::int64_t> Date;  ///< where a clock that is driven by hand begins, in milliseconds since 1970
  quillon::Platform Platform = quillon::Platform::Android;
  std::vector<std::pair<std::string, std::string>> Settings;
  std::string Scene;  ///< empty: the game itself
  std::optional<int> Level;
  bool UntilPlayable = false;
  std::string Link;              ///< that the game was opened by
  std::filesystem::path Replay;  ///< a bundle; `Level` then counts within it
};

/// Says in one line what is wrong with the command line.
class WrongOption : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

ProgramOptions ReadOptions(std::span<const char* const> arguments);

/// Whether `--scene` names the level editor.
bool IsLevelEditor(std::string_view scene);
/// "720x1280"
Vec2 ReadScreenSize(std::string_view text);
/// "2027-01-04T10:00:00Z", in milliseconds since 1970.
std::int64_t ReadDate(std::string_view text);

/// What `--help` prints.
extern const char* const ProgramHelp;

}  // namespace quillon
