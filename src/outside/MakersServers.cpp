#include "outside/MakersServers.h"

#include <chrono>

#include "engine/core/Json.h"
#include "engine/system/Files.h"

namespace quillon {

MakersServers::MakersServers(const Settings& settings, const std::filesystem::path& assets)
    : features_(service_, settings), events_(service_, settings) {
  const std::filesystem::path file = assets / "remote/live_values.json";
  const std::optional<std::string> text = ReadWholeFile(file);
  if (!text) return;
  const auto values = FromJson<JsonValue>(*text, {.Source = file.native()}).value_or(nullptr);
  for (const auto& [key, value] : values.Members()) features_.SetValue(key, value);
  const auto written = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file)).time_since_epoch();
  features_.LastUpdate = std::chrono::duration_cast<std::chrono::milliseconds>(written).count();
}

}  // namespace quillon
