#include <gtest/gtest.h>

#include "app/CombinedSceneController.h"
#include "app/GameComponents.h"
#include "app/GameController.h"
#include "app/LevelBridge.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Folders.h"
#include "support/Heard.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

/// The whole game as it is shipped, from its start on.
class WholeGame {
 public:
  explicit WholeGame(const std::filesystem::path& data) : run_(Surroundings(data)) {
    RegisterGameComponents();
    Scenes::SetList({"LevelBridge", "", "Combined"});
    Scenes::Load(0, SceneMode::Alone);
  }

  /// Plays until something is so; false if that takes too long.
  template <class Condition>
  bool Await(const Condition& condition) {
    for (int frame = 0; frame < 60 * 20 && !condition(); ++frame) run_.Step(1.0 / 60);
    return condition();
  }
  /// Until a level begins once more.
  bool AwaitLevel() {
    return Await([this, known = levels_.Events.size()] { return levels_.Events.size() > known; });
  }
  static GameController& Controller() { return *GameController::Instance(); }
  static std::int32_t LoadedLevel() { return Controller().SaveManager->LoadedData.LevelCreateData->LevelData->Level; }

 private:
  static RunSurroundings Surroundings(const std::filesystem::path& data) {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.IsStepped = true;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    surroundings.Data = data;
    return surroundings;
  }

  quillon::Run run_;
  Heard<GameplayEvents::InitializeGameplay> levels_;
};

TEST(LevelBridge, LeadsFromLevelToLevelAndRemembersThePlayer) {
  const TemporaryFolder data;
  const LogCapture log;
  std::int32_t coins = 0;
  {
    WholeGame game(data.Path());
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 1);
    coins = game.Controller().MainCurrencyEntity->Coins;
    EXPECT_GT(coins, 0) << "a new player has some";

    ASSERT_TRUE(game.Await(LevelBridge::IsPlayable)) << log.Text();
    EventBus<DebugEvents::WinCurrentLevel>::Raise({});
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 2);
    EXPECT_GT(game.Controller().MainCurrencyEntity->Coins, coins) << "a win pays";
    coins = game.Controller().MainCurrencyEntity->Coins;

    CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 2) << "it was left";
    ASSERT_TRUE(game.Await(LevelBridge::IsPlayable)) << log.Text();
  }
  WholeGame game(data.Path());
  ASSERT_TRUE(game.AwaitLevel()) << log.Text();
  EXPECT_EQ(game.LoadedLevel(), 2);
  EXPECT_EQ(game.Controller().MainCurrencyEntity->Coins, coins);
  EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
