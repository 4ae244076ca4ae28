#include <gtest/gtest.h>

#include <array>

#include "data/Game.h"
#include "data/levels/Bundles.h"
#include "data/records/UserEntity.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/system/Folders.h"
#include "gameplay/rules/Board.h"
#include "gameplay/rules/Faces.h"
#include "levels/Players.h"
#include "playtest/Player.h"

namespace quillon {
namespace {

/// The first levels as they are made. They are played by the rules alone, since it takes many to see how hard they are.
std::vector<LevelCreateData> FirstLevels() {
  std::vector<LevelCreateData> levels;
  for (int file : {1, 2}) {
    std::vector<std::string> problems;
    const auto bundle = ReadBundle(Folders::Built() / "levels" / JoinText("LevelBundle", file, ".json"), problems);
    for (const auto& level : bundle.LevelCreateDataList) levels.emplace_back(*level, Stages::LastOnly);
  }
  return levels;
}

/// He is careful, digs one time in five, slips once in twelve moves, and has no boosters.
bool IsWon(const LevelCreateData& level, std::int32_t difficulty, Random& random) {
  Deal deal{.Layout = std::make_shared<BoardLayout>(*level.GetPhaseData(1))};
  deal.ItemIds.resize(std::size_t(deal.Layout->Count()));
  std::vector<std::int32_t> faces;
  for (const ChosenFace& face : ChooseFaces(level, *PlayedGame().TileData, {}, difficulty, random)) {
    faces.push_back(face.ItemId);
  }
  DealFaces(*deal.Layout, deal.ItemIds, faces, FirstTriple::Reachable, random);
  Board board(deal.Layout, deal.ItemIds);
  while (board.Result() == ResultType::None) {
    const std::span<const std::uint16_t> free = board.FreeTiles();
    board.Take(random.Int(0, 12) == 0  ? free[std::size_t(random.Int(0, std::int32_t(free.size())))]
               : random.Int(0, 5) == 0 ? ChooseThinking(deal, board, random)
                                       : ChooseCarefully(board, random));
  }
  return board.Result() == ResultType::Win;
}

TEST(Difficulty, RisesWithoutAJump) {
  constexpr int journeys = 50, stretches = 7, levelsOfAStretch = 10, mostLosses = 10;
  const std::vector<LevelCreateData> levels = FirstLevels();
  Player player;
  player.Idle();
  Random random(1);
  std::array<int, stretches> losses{};
  for (int journey = 0; journey < journeys; journey++) {
    UserEntity user;
    for (std::int32_t i = 0; i < stretches * levelsOfAStretch; i++) {
      user.Level = i + 1;
      int lost = 0;
      while (!IsWon(levels[std::size_t(i)], user.GetDynamicDifficultyResult().Result, random)) {
        user.LevelEndResult = UserEntity::LevelEnd::Loss;
        ASSERT_LT(++lost, mostLosses) << "he is stuck at level " << user.Level;
      }
      user.LevelEndResult = UserEntity::LevelEnd::Win;
      losses[std::size_t(i / levelsOfAStretch)] += lost;
    }
  }
  for (std::size_t i = 1; i < losses.size(); i++) {
    const double rise = double(losses[i] - losses[i - 1]) / journeys;
    EXPECT_GT(rise, -0.3) << "after level " << i * levelsOfAStretch;
    EXPECT_LT(rise, 1.5) << "after level " << i * levelsOfAStretch;
  }
}

}  // namespace
}  // namespace quillon
