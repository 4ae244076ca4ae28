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

/// Which tile is taken next.
using Hand = std::uint16_t (*)(const Deal&, const Board&, Random&);

std::uint16_t TapBlindly(const Deal&, const Board& board, Random& random) {
  const std::span<const std::uint16_t> free = board.FreeTiles();
  return free[std::size_t(random.Int(0, std::int32_t(free.size())))];
}

/// He is careful, digs one time in five, and slips once in twelve moves.
std::uint16_t TapFairly(const Deal& deal, const Board& board, Random& random) {
  if (random.Int(0, 12) == 0) return TapBlindly(deal, board, random);
  return std::uint16_t(random.Int(0, 5) == 0 ? ChooseThinking(deal, board, random) : ChooseCarefully(board, random));
}

/// Nobody here has boosters.
bool IsWon(const LevelCreateData& level, std::int32_t difficulty, Hand hand, Random& random) {
  Deal deal{.Layout = std::make_shared<BoardLayout>(*level.GetPhaseData(1))};
  deal.ItemIds.resize(std::size_t(deal.Layout->Count()));
  std::vector<std::int32_t> faces;
  for (const ChosenFace& face : ChooseFaces(level, *PlayedGame().TileData, {}, difficulty, random)) {
    faces.push_back(face.ItemId);
  }
  DealFaces(*deal.Layout, deal.ItemIds, faces, FirstTriple::Reachable, random);
  Board board(deal.Layout, deal.ItemIds);
  while (board.Result() == ResultType::None) board.Take(hand(deal, board, random));
  return board.Result() == ResultType::Win;
}

/// How often he loses each level before he wins it, from the first one on. He gives up after so many losses.
std::vector<int> PlayOnwards(std::span<const LevelCreateData> levels, Hand hand, int mostLosses, Random& random) {
  UserEntity user;
  std::vector<int> losses;
  for (const LevelCreateData& level : levels) {
    user.Level = std::int32_t(losses.size()) + 1;
    int& lost = losses.emplace_back();
    while (!IsWon(level, user.GetDynamicDifficultyResult().Result, hand, random)) {
      user.LevelEndResult = UserEntity::LevelEnd::Loss;
      if (++lost == mostLosses) {
        ADD_FAILURE() << "he is stuck at level " << user.Level;
        return losses;
      }
    }
    user.LevelEndResult = UserEntity::LevelEnd::Win;
  }
  return losses;
}

TEST(Difficulty, RisesWithoutAJump) {
  constexpr int journeys = 50, stretches = 7, levelsOfAStretch = 10, mostLosses = 10;
  const std::vector<LevelCreateData> levels = FirstLevels();
  Player player;
  player.Idle();
  Random random(1);
  std::array<int, stretches> losses{};
  for (int journey = 0; journey < journeys; journey++) {
    const auto stretch = std::span(levels).first(stretches * levelsOfAStretch);
    const std::vector<int> lost = PlayOnwards(stretch, TapFairly, mostLosses, random);
    ASSERT_EQ(lost.size(), stretch.size());
    for (std::size_t i = 0; i < lost.size(); i++) losses[i / levelsOfAStretch] += lost[i];
  }
  for (std::size_t i = 1; i < losses.size(); i++) {
    const double rise = double(losses[i] - losses[i - 1]) / journeys;
    EXPECT_GT(rise, -0.3) << "after level " << i * levelsOfAStretch;
    EXPECT_LT(rise, 1.5) << "after level " << i * levelsOfAStretch;
  }
}

/// A small child taps whatever is bright, and still gets on.
TEST(Difficulty, LetsEverybodyThrough) {
  constexpr int journeys = 10, mostLosses = 15;
  const std::vector<LevelCreateData> levels = FirstLevels();
  Player player;
  player.Idle();
  Random random(1);
  for (int journey = 0; journey < journeys; journey++) {
    EXPECT_EQ(PlayOnwards(levels, TapBlindly, mostLosses, random).size(), levels.size());
  }
}

}  // namespace
}  // namespace quillon
