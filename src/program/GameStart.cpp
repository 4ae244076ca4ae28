/*
 * Turns the program's options into the surroundings of a run, then opens the first scene in that
 * run. Surround works without a run, since the run is built from its result, while StartGame acts
 * on the current one and so has to come later. RequireEssentials checks the files under the
 * folders that Surround has chosen. IsPlayable reads the state of the running game, and the way to
 * the level editor waits for it before it changes the scene.
 */
#include "program/GameStart.h"

#include <sstream>
#include <stdexcept>

#include "data/Game.h"
#include "data/levels/LevelCreateBundleData.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/json/JsonNode.h"
#include "engine/draw/Atlas.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/system/web/ContentPacks.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/MakersServers.h"
#include "program/GameComponents.h"
#include "program/ProgramOptions.h"

namespace quillon {

/// Designers have a desk of their own, with a player of his own: what they try out is no business of the real one. In
/// the gallery there is nothing to keep.
static std::filesystem::path DataFolderFor(const std::string& scene) {
  if (!scene.empty() && !IsLevelEditor(scene)) return "";
  std::filesystem::path folder = Files::DefaultDataFolder();
  // Appending with += lengthens the folder's name and makes no subfolder: a folder "game" becomes
  // "game-editor" beside it.
  return IsLevelEditor(scene) ? folder += "-editor" : folder;
}

RunSurroundings Surround(const ProgramOptions& options) {
  RunSurroundings surroundings;
  surroundings.Assets = Folders::Assets();
  surroundings.Built = Folders::Built();
  // A folder named in the options wins over this choice, for the editor and the gallery too.
  surroundings.Data = options.Data ? *options.Data : DataFolderFor(options.Scene);
  surroundings.Seed = options.Seed;
  if (options.Size) surroundings.ScreenSize = *options.Size;
  if (options.Headless) {
    // The clock starts at the date asked for, or else at the device's present time.
    surroundings.Clock = std::make_shared<HandClock>(options.Date.value_or(DeviceClock().UtcMilliseconds()));
    surroundings.IsStepped = true;
  }

  Settings& settings = surroundings.Values;
  const auto shipped = ReadWholeFile(surroundings.Assets / "settings.json");
  // Names can be checked only against a shipped file that was read. Without one, any name is
  // accepted.
  const bool areKnown = shipped && settings.Read(*shipped, "settings.json");
  for (const auto& [key, value] : options.Settings) {
    if (areKnown && !settings.Has(key)) {
      throw WrongOption(JoinText("there is no setting ", key, "; assets/settings.json has them all"));
    }
    settings.Set(key, value);
  }
  // Set after the other settings, so it wins over a "level" among them. Initialize reads it back
  // as a number.
  if (options.Level) settings.Set("level", std::to_string(*options.Level));

  PlatformProfile& device = surroundings.Platform = PlatformProfile::OfThisMachine();
  device.Platform = options.Platform;
  device.LaunchLink = options.Link;
  // Read from the settings once the options are in them, so an option can change both. The network
  // counts as reachable unless a setting says otherwise.
  device.IsDeveloperBuild = settings.IsOn("developer");
  device.IsNetworkReachable = settings.IsOn("network", true);
  if (!options.Language.empty()) {
    device.Locale = options.Language;
    // Any other language counts as English here, while the locale keeps what was asked for: "fr"
    // gives the locale "fr" and the system language "English".
    device.SystemLanguage = options.Language == "ko" ? "Korean" : options.Language == "ja" ? "Japanese" : "English";
  }
  return surroundings;
}

/// Without one of these the game would never get to a board and home again. By their folders in the assets.
constexpr std::pair<const char*, const char*> Essentials[] = {
    {"layouts", "ContentDownloader GameController Localizer MorvelBase VeskInjector"},
    {"layouts/scenes", "Opening Splash Combined"},
    {"layouts/board", "GameplayScene CollectionArea TrayBurst BoardTile LevelCreatorTile"},
    {"layouts/home", "Home MainPage HomePageFrame IconColumn EpisodeCharacter icons/HomeIcon"},
    {"layouts/parts", "Badge Button Counter Dim OutsideButton ProgressBar Ribbon SideButton"},
    {"layouts/people", "Char1 Char2 Char3 Char4 Char5 Char6"},
    {"layouts/effects", "WelcomeConfetti"},
    {"layouts/episodes", "EditCategoryButton"},
    {"layouts/features", "checkpoints/RewardScreen fever/FeverPanel"},
    {"layouts/shop", "icons/PiggyToken"},
    {"layouts/rewards", "RewardStage icons/FloatingAmount icons/FlyingCoin icons/RewardIcon"},
    {"remote", "default_meta_pace_config"},
    {"skeletons", "person mia bruno hana otto ravi zuri"},
    {"tuning", "AnimationData AvatarData GameData MainAssetHolder TileData features/LadderOfFameData"},
    {"tuning/episodes", "MetaData Episode1 Episode2 Episode3 Episode4 Episode5 Episode6"},
    {"tuning/holders", "CommonAssetHolder GameplayAssetHolder MetaAssetHolder PopupAssetHolder"},
    {"tuning/shop", "MakeoverBundle1 TrendyBundle1"}};

void RequireEssentials(const RunSurroundings& surroundings) {
  for (const auto& [folder, names] : Essentials) {
    std::istringstream list(names);
    for (std::string name; list >> name;) {
      // A name may hold a folder itself: "icons/HomeIcon" under "layouts/home" leads to
      // layouts/home/icons/HomeIcon.json.
      const std::filesystem::path file = surroundings.Assets / folder / (name + ".json");
      const std::optional<std::string> text = ReadWholeFile(file);
      if (!text) throw std::runtime_error(file.string() + " is missing");
      if (const std::string slip = JsonDocument(*text).Error(); !slip.empty())
        throw std::runtime_error(file.string() + " is damaged: " + slip);
    }
  }
  const Atlas pictures(surroundings.Built / "quillon.atlas");  // it throws by itself
  // Bundles count from 1: 100 levels in bundles of 20 would mean files 1 to 5.
  for (int bundle = 1; bundle <= UsualLastLevel / UsualBundleSize; ++bundle) {
    const std::filesystem::path file = surroundings.Built / "levels" / JoinText("LevelBundle", bundle, ".json");
    std::error_code fault;
    // With an error code, file_size doesn't throw: a missing file sets the fault, an empty one
    // gives 0, and both count as missing. The content isn't parsed here.
    if (std::filesystem::file_size(file, fault) == 0 || fault) throw std::runtime_error(file.string() + " is missing");
  }
}

/// How the stand-in for the content's host behaves.
static void SetUpContentHost(ContentPacks& packs, const Settings& settings) {
  packs.BytesPerSecond = settings.Number("content_bytes_a_second");
  for (const auto& [key, fault] : {std::pair("content_failing", ContentPacks::Fault::Fails),
                                   std::pair("content_missing", ContentPacks::Fault::Missing)}) {
    // Labels are split at commas alone, so a space would become part of a label. One that stands
    // in both lists ends up as missing, because that list is read second.
    std::istringstream labels(settings.Text(key));
    for (std::string label; std::getline(labels, label, ',');) packs.Faults[label] = fault;
  }
}

/// The editor needs the game's data and its pool of tiles, so the game starts as usual first.
static Task<> GoOnToLevelEditor() {
  co_await Until(IsPlayable);
  // The shell is there without another check, since IsPlayable is false without one.
  MorvelBase::Instance()->LoadScene(SceneName::LevelCreatorScene);
}

// The servers, the content host and the components are set up before a scene is loaded, so that
// the first one finds them.
void StartGame(MakersServers& servers, std::string scene) {
  Run& run = Run::Current();
  servers.Connect(run.Web());
  SetUpContentHost(run.ContentPacks(), run.Settings());
  RegisterGameComponents();
  if (scene.empty() || IsLevelEditor(scene)) {
    Scenes::SetList({"Opening", "Splash", "Combined", "Quit", "LevelCreator"});  // known by these numbers
    // Not awaited: it waits in the background while the usual first scene is loaded below.
    if (!scene.empty()) GoOnToLevelEditor();
  } else {
    // Only the first letter is raised, so "home" finds "Home". The text can't be empty in this
    // branch.
    scene[0] = char(std::toupper(scene[0]));
    if (!Layouts::Find(scene)) throw std::runtime_error("there is no scene " + scene + ".json");
    Scenes::SetList({scene});
  }
  // Number 0 is "Opening" in the usual list, or else the one scene that was named.
  Scenes::Load(0, SceneMode::Alone);
}

// False as long as the shell is missing, the splash image still shows or input is held back. After
// that, the board and home each have their own sign of being ready.
bool IsPlayable() {
  const MorvelBase* shell = MorvelBase::Instance();
  if (!shell || shell->SplashImage->IsActive() || !MorvelBase::IsInputActive()) return false;
  return MorvelBase::IsGameplay() ? *GameplayScene::IsStarted : *Game::PoolAndLevelInitialized;
}

}  // namespace quillon
