/*
 * Plays the whole game from an empty save folder through a win, a switch to the meta scene and a
 * second start over the same folder, and checks that the level number and the coins carry over.
 * Level starts are heard as events: the fixture keeps a listener beside the game, and each wait
 * ends on an event newer than the wait itself. The log is captured around both games, so the error
 * check at the end covers the two runs.
 */
#include <gtest/gtest.h>

#include "app/CombinedSceneController.h"
#include "app/LevelBridge.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Log.h"
#include "support/Heard.h"
#include "support/TemporaryFolder.h"
#include "support/WholeGame.h"

namespace quillon {
namespace {

/// Also knows when levels begin.
class LevelByLevel : public WholeGame {
 public:
  using WholeGame::WholeGame;

  /// Until a level begins once more.
  bool AwaitLevel() {
    // The count is taken when the wait begins, so a level that began earlier does not end it: with
    // two events heard, it waits for a third.
    return Await([this, known = levels_.Events.size()] { return levels_.Events.size() > known; });
  }
  static std::int32_t LoadedLevel() { return Controller().SaveManager->LoadedData.LevelCreateData->LevelData->Level; }

 private:
  Heard<GameplayEvents::InitializeGameplay> levels_;
};

TEST(LevelBridge, LeadsFromLevelToLevelAndRemembersThePlayer) {
  const TemporaryFolder data;
  const LogCapture log;
  std::int32_t coins = 0;
  {
    // The inner scope destroys this game before the second one opens the folder, so what the
    // second knows must have been saved.
    LevelByLevel game(data.Path());
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 1);
    coins = game.Controller().MainCurrencyEntity->Coins;
    EXPECT_GT(coins, 0) << "a new player has some";

    ASSERT_TRUE(game.Await(LevelBridge::IsPlayable)) << log.Text();
    EventBus<DebugEvents::WinCurrentLevel>::Raise({});
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 2);
    EXPECT_GT(game.Controller().MainCurrencyEntity->Coins, coins) << "a win pays";
    // Taken again after the win, so that neither the meta scene nor the restart may add or cost a
    // coin.
    coins = game.Controller().MainCurrencyEntity->Coins;

    CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
    ASSERT_TRUE(game.AwaitLevel()) << log.Text();
    EXPECT_EQ(game.LoadedLevel(), 2) << "it was left";
    ASSERT_TRUE(game.Await(LevelBridge::IsPlayable)) << log.Text();
  }
  LevelByLevel game(data.Path());
  ASSERT_TRUE(game.AwaitLevel()) << log.Text();
  EXPECT_EQ(game.LoadedLevel(), 2);
  EXPECT_EQ(game.Controller().MainCurrencyEntity->Coins, coins);
  EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
