/*
 * Plays one level of a bundle in the real gameplay scene, without a window, and lets the rules'
 * own Replay ask it for the answer to each tap. SceneReplay first brings the game up piece by
 * piece, stepping its Run until each piece that the next one needs is there. A tap then clicks the
 * real tile, steps until the board is at rest, and reports what lies in the tray and on the board.
 * Time passes only in those steps. The scene and the game are reached through global instances, so
 * the order of the start matters.
 */
#include "program/SceneReplay.h"

#include <stdexcept>

#include "app/CombinedSceneController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/levels/Bundles.h"
#include "data/levels/LevelProblems.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/VeskDynamicDifficultyConfig.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Folders.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/rules/Replay.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/MetaScene.h"
#include "program/GameComponents.h"
#include "program/GameController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

class SceneReplay {
 public:
  // The level needs its LevelData, which is used here unchecked; ReplayInScene asks IsPlayable
  // before it comes here.
  SceneReplay(const LevelCreateData& level, std::uint64_t seed) : run_(Surroundings(seed)) {
    RegisterGameComponents();
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    // The level as it was made, without the faces that a player's wins and losses add or take.
    VeskClient::SetFeatureValue(Features::KeyDynamicDifficultyConfig, std::make_shared<VeskDynamicDifficultyConfig>());
    Instantiate(*Layouts::Find("GameController"));
    Game& game = PlayedGame();
    GameController::Instance()->LoadEntities();
    // What LoadEntities brings may take some frames, and the next line already writes into one of
    // the two.
    StepUntil([&game] { return game.RewardMechanicEntity && game.GameplayStateEntity; });
    game.RewardMechanicEntity->ClaimedLevelGifts.push_back(level.LevelData->Level);  // its popup would take the taps
    // Has to come before the combined scene is loaded, since it changes the layout and not a
    // finished scene.
    LeaveHomeEmpty();
    Scenes::SetList({"", "", "Combined"});
    Object::Make("Shell").Add<MorvelBase>().LoadScene(SceneName::CombinedScene);
    StepUntil([] { return CombinedSceneController::Instance() != nullptr; });

    // Only the last phase is played. ReplayInScene hands the same one to Replay, so both speak of
    // the same tiles.
    game.SaveManager->LoadedData.LevelCreateData = std::make_shared<LevelCreateData>(level, Stages::LastOnly);
    game.TileGenerator->InitObjectPool();
    StepUntil([] { return *Game::PoolAndLevelInitialized; });
    CombinedSceneController::Instance()->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None, false);
    StepUntil([] { return GameplayScene::Instance() != nullptr; });
    // Seeded anew although the run has the seed too: what was drawn from this generator up to here
    // then has no influence on the deal.
    Scene().RulesRandom().Seed(seed);  // the faces are dealt some frames later
    StepUntil([] { return *GameplayScene::IsStarted; });

    // Gives the tiles their numbers: ItemIds[n] and tiles_[n] belong to the same record. The
    // result of the search is used unchecked, so each record must have its tile in play by now,
    // and none may be collected before this loop.
    for (const auto& record : (*GameSceneController::CurrentLevelData)->GetAllTileDataList()) {
      ItemIds.push_back(record->ItemId);
      tiles_.push_back(*std::ranges::find(Scene().TilesInPlay(), record, &SceneReplay::RecordOf));
    }
    LookAtBoard();
  }

  // A negative number only asks for the board as it is, and after the end each tap gets the last
  // answer again, not accepted. Other numbers must be below the size of ItemIds.
  TapAnswer Tap(int number) {
    board_.IsAccepted = false;
    if (number < 0 || board_.Result != ResultType::None) return board_;
    const Ref<TileItem> tile = tiles_[std::size_t(number)];
    // Already taken from the board: refused without a single frame passing.
    if (!std::ranges::count(Scene().TilesInPlay(), tile)) return board_;
    tile->OnClick(ClickType::LEFT);
    tile->OnClickRelease(ClickType::LEFT);
    // Read before any step, because the wait below lasts until no tile is collecting any more.
    board_.IsAccepted = tile->Collecting;
    // `rest` counts the frames in a row without movement. If tiles move up to frame 12, it is 1 at
    // frame 13 and 5 at frame 17, where the wait ends. Once the level is won or lost, the first
    // quiet frame is enough.
    StepUntil([rest = 0]() mutable {
      rest = IsMoving() ? 0 : rest + 1;
      return HasEnded() ? rest > 0 : rest == 5;  // some things look at the frame before
    });
    LookAtBoard();
    return board_;
  }

  std::vector<std::int32_t> ItemIds;

 private:
  static RunSurroundings Surroundings(std::uint64_t seed) {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.IsStepped = true;
    surroundings.Seed = seed;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    return surroundings;
  }
  // Only for use after the constructor has waited for the instance.
  static GameplayScene& Scene() { return *GameplayScene::Instance(); }
  static std::shared_ptr<TileItemData> RecordOf(const Ref<TileItem>& tile) { return tile->TileItemData; }

  template <class Condition>
  void StepUntil(Condition condition) {
    // 2000 steps of 0.03 s are a minute of the game's time. A condition that never comes true thus
    // ends in an exception, not in an endless loop. It is asked after a step, so at least one
    // frame passes.
    constexpr int longest = 2000;
    for (int frame = 0; frame < longest; frame++) {
      run_.Step(0.03);
      if (condition()) return;
    }
    throw std::runtime_error("the board has come to a standstill");
  }

  static bool IsMoving() {
    auto isOnItsWay = [](const Ref<TileItem>& tile) {
      return tile->Collecting || tile->Moving || tile->PreMatching || tile->Matching;
    };
    // Both lists count, the tiles on the board and those in the tray.
    return std::ranges::any_of(Scene().TilesInPlay(), isOnItsWay) ||
           std::ranges::any_of(Scene().HeldTiles(), isOnItsWay);
  }
  static bool HasEnded() {
    const RewardMechanicController& rewards = *PlayedGame().RewardMechanicController;
    return rewards.LevelWon() || rewards.LevelLost();
  }
  void LookAtBoard() {
    board_.Tray.clear();
    for (const Ref<TileItem>& held : Scene().HeldTiles()) board_.Tray.push_back(held->ItemId());
    board_.TilesLeft = int(Scene().TilesInPlay().size());
    // Until then Result stays None, which is what lets Tap go on.
    if (!HasEnded()) return;
    // The order decides: an empty board is a win before anything else is asked. With 6 tiles left,
    // LevelPreFail tells a full tray from a lack of moves.
    board_.Result = board_.TilesLeft == 0    ? ResultType::Win
                    : Scene().LevelPreFail() ? ResultType::CapacityExceed
                                             : ResultType::OutOfMoves;
  }

  // Stands before tiles_, so that the references to tiles are destroyed before the run is.
  Run run_;
  TileList tiles_;  ///< by their numbers in the phase
  TapAnswer board_;
};

}  // namespace

void LeaveHomeEmpty() {
  // This is the shared layout itself, not a copy, so the change lasts for the rest of the
  // program's run.
  Object& combined = *Layouts::Find("Combined");
  for (const char* unseen : {"Home/View", "Background"}) combined.FindChild(unseen)->SetActive(false);
  for (const char* part : {"Home", "Gameplay"}) combined.FindChild(part)->Get<MorvelScene>()->BackgroundUI = nullptr;
  combined.FindChild("Home")->Get<MetaScene>()->SetEnabled(false);
  *MetaScene::IsCharacterInitialized = true;
}

static LevelCreateBundleData ReadFrom(const std::filesystem::path& file) {
  std::vector<std::string> problems;
  try {
    // Problems that are only noted, without an exception, are not reported here.
    return ReadBundle(file, problems);
  } catch (const std::exception& error) {
    throw std::runtime_error(file.string() + ": " + error.what());
  }
}

void ReplayInScene(const std::filesystem::path& file, int number, std::uint64_t seed) {
  const LevelCreateBundleData bundle = ReadFrom(file);
  const auto& levels = bundle.LevelCreateDataList;
  // Levels count from 1, so level 3 is at index 2. The range is checked before the list is
  // touched, and an entry may be null.
  const bool exists = number >= 1 && number <= std::ssize(levels) && levels[std::size_t(number) - 1];
  if (!exists || !IsPlayable(*levels[std::size_t(number) - 1])) {
    throw std::runtime_error(JoinText(file.string(), ": level ", number, " can't be played"));
  }
  const LevelCreateData& level = *levels[std::size_t(number) - 1];
  SceneReplay replay(level, seed);
  // The answers come from `replay`, and `level` lies within `bundle`; both stay alive until Replay
  // returns.
  Replay(level.LevelData->PhaseList.back(), replay.ItemIds, [&](int tile) { return replay.Tap(tile); });
}

}  // namespace quillon
