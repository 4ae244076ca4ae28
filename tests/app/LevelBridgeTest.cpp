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

  /// Plays until a level begins once more; false if none does.
  bool AwaitLevel() {
    const std::size_t known = levels_.Events.size();
    for (int frame = 0; frame < 60 * 20 && levels_.Events.size() == known; ++frame) run_.Step(1.0 / 60);
    return levels_.Events.size() > known;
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

    game.Controller().UserEntity->AdvanceLevel();
    game.Controller().MainCurrencyEntity->ChangeCoin(25, {.Trigger = "level"});
    CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::LevelWin);
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 2);
  }
  WholeGame game(data.Path());
  ASSERT_TRUE(game.AwaitLevel()) << log.Text();
  EXPECT_EQ(game.LoadedLevel(), 2);
  EXPECT_EQ(game.Controller().MainCurrencyEntity->Coins, coins + 25);
  EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
