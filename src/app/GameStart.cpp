/*
 * Turns the program's options into the surroundings of a run, then starts the game in that run.
 * Surround only fills in a description and needs no run. StartGame uses the current one, so it
 * must exist by then; it connects the servers and registers the components before it loads a
 * scene.
 */
#include "app/GameStart.h"

#include <stdexcept>

#include "app/GameComponents.h"
#include "app/LevelBridge.h"
#include "app/ProgramOptions.h"
#include "engine/Run.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "outside/MakersServers.h"

namespace quillon {

RunSurroundings Surround(const ProgramOptions& options) {
  RunSurroundings surroundings;
  surroundings.Assets = Folders::Assets();
  surroundings.Built = Folders::Built();
  // What is tried out in the gallery is no business of the player.
  surroundings.Data = options.Data.value_or(options.Scene.empty() ? Files::DefaultDataFolder() : "");
  surroundings.Seed = options.Seed;
  if (options.Size) surroundings.ScreenSize = *options.Size;
  if (options.Headless) {
    // Without a given date, the clock that is moved by hand starts at the device's present time.
    surroundings.Clock = std::make_shared<HandClock>(options.Date.value_or(DeviceClock().UtcMilliseconds()));
    surroundings.IsStepped = true;
  }

  Settings& settings = surroundings.Values;
  // From the general to the particular: the shipped file, then single settings, then the level,
  // which has the last word on "level".
  if (auto shipped = ReadWholeFile(surroundings.Assets / "settings.json")) settings.Read(*shipped, "settings.json");
  for (const auto& [key, value] : options.Settings) settings.Set(key, value);
  if (options.Level) settings.Set("level", std::to_string(*options.Level));

  PlatformProfile& device = surroundings.Platform = PlatformProfile::OfThisMachine();
  device.Platform = options.Platform;
  // Asked only after all settings are in. Without an entry, the network counts as reachable.
  device.IsDeveloperBuild = settings.IsOn("developer");
  device.IsNetworkReachable = settings.IsOn("network", true);
  if (!options.Language.empty()) {
    device.Locale = options.Language;
    // Any language but "ko" and "ja" is reported as English here, while `Locale` keeps what was
    // given.
    device.SystemLanguage = options.Language == "ko" ? "Korean" : options.Language == "ja" ? "Japanese" : "English";
  }
  return surroundings;
}

void StartGame(MakersServers& servers, std::string scene) {
  servers.Connect(Run::Current().Web());
  RegisterGameComponents();
  if (scene.empty()) {
    Scenes::SetList({"LevelBridge", "", "Combined"});  // `MorvelBase` knows them by these numbers
  } else {
    // "gallery" becomes "Gallery"; the other letters stay as they were typed.
    scene[0] = char(std::toupper(scene[0]));
    Scenes::SetList({scene});
  }
  Scenes::Load(0, SceneMode::Alone);
}

bool IsPlayable() { return LevelBridge::IsPlayable(); }

}  // namespace quillon
