/*
 * Decides whether a booster may be used, takes it from the player's stock and starts its
 * animation, and also resumes a level after a loss. A use arrives as an event; undo and hint must
 * first find their tiles, and only then is the stock charged and the animation begun. Undo rests
 * on `lastMoveStack_`, which is tidied whenever it is read. Shuffle and hint end through later
 * events that count down or clear the state set when they began.
 */
#include "app/Feedback.h"
#include "app/GameController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/scene/GameplayScene.h"

// Boosters, and playing on after a loss: what is allowed, and what it costs. `GameplayBoosterMethods` moves the tiles.
namespace quillon {

void GameplayScene::OnEvent(GameplayEvents::GameplayBoosterUsed e) {
  const GameController* game = GameController::Instance();
  if (LevelPreFail() || !game || !game->BoosterEntity || !GameplayBoosterMethods) return;
  const GameplayBoosterType type = e.GameplayBoosterType;
  auto affected = std::make_shared<TileList>();
  if (type == GameplayBoosterType::Undo) {
    // Only a peek: the move stays on the stack, since the use can still be refused below.
    const std::optional<LastMove> move = TryPeekValidLastMove();
    if (!move || move->Tile->AnimationHolder->Animating || move->Tile->Collecting) return;
    *affected = {move->Tile};
  }
  // A use that comes with playing on raises the play-on price instead of the use count, and the
  // stock check further down is skipped for it.
  if (e.FailPlayOn) {
    SetCurrentPlayOnPrice();
  } else {
    level_.BoosterUseCounts[type]++;
  }

  // Found before payment, so a hint without a target costs nothing from the stock; the same result
  // is handed to `HintAnimate` later.
  std::optional<quillon::GameplayBoosterMethods::RetrievedHintTileData> hint;
  if (type == GameplayBoosterType::Hint) {
    const TileList available = FindAvailableUncollectedTilesForBoosters();
    if (!available.empty()) hint = GameplayBoosterMethods->GetHintTiles(available);
    if (!hint) return;
    *affected = hint->Matches;
    affected->insert(affected->begin(), hint->SelectedTile);
  }
  if (!e.FailPlayOn && !game->BoosterEntity->ChangeGameplayBooster(type, -1, {})) {
    return LogManager::Log("Cannot use gameplay booster.");
  }
  if (type == GameplayBoosterType::Shuffle) *affected = tilesInPlay_;
  ReleasePressedTiles();
  EventBus<GameplayEvents::SetBoosterAnimationSorting>::Raise({.Type = type, .EffectedTiles = affected});
  switch (type) {
    case GameplayBoosterType::Undo:
      GameplayBoosterMethods->UndoAnimate();
      break;
    case GameplayBoosterType::Hint:
      hintAnimationActive_ = true;
      GameplayBoosterMethods->HintAnimate(*hint);
      break;
    case GameplayBoosterType::Shuffle:
      GameplayBoosterMethods->ShuffleAnimate();
      break;
    case GameplayBoosterType::PlusOne:
      ProcessPlusOne();
      SaveState();
      break;
    case GameplayBoosterType::Revert:
      break;  // it is sold, but does nothing
  }
  GameplayBoosterMethods->SetAnimationSize(TileGenerator->Ratio);
}

/// The tiles of the board that have at least two partners there or in the tray; jokers have none. The easiest to reach
/// come first.
TileList GameplayScene::FindAvailableUncollectedTilesForBoosters() const {
  std::map<std::int32_t, int> counts;
  TileList tiles = TileGenerator->GetSortedTilesOfPhase(0);
  // The bool adds 0 or 1, so tiles already claimed by a triple don't count as partners. Three
  // uncollected tiles of one id on the board, none in the tray, give 3 and all stay; with one of
  // them `PreMatching` the count is 2 and all three are dropped.
  auto count = [&](const Ref<TileItem>& tile) { counts[tile->ItemId()] += !tile->PreMatching && !tile->Matching; };
  std::ranges::for_each(tiles, count);
  std::ranges::for_each(heldTiles_, count);
  std::erase_if(tiles, [&](const Ref<TileItem>& tile) {
    return tile->IsCollected || tile->ItemId() == 0 || counts[tile->ItemId()] < 3;
  });
  return tiles;
}

void GameplayScene::OnEvent(GameplayEvents::SetBoosterAnimationSorting e) {
  if (e.End && e.Type == GameplayBoosterType::Hint) hintAnimationActive_ = false;
}

void GameplayScene::OnEvent(GameplayEvents::ShuffleCompleted) {
  // Every call counts down, and the last one goes on: from 3, the calls leave 2, 1 and 0. A
  // surplus call finds `IsShuffling` already false and stops here.
  if (--shuffleAnimationCount_ > 0 || !*IsShuffling) return;
  *IsShuffling = false;
  // Nobody was told about the tiles that kept their places.
  for (const Ref<TileItem>& tile : tilesInPlay_) tile->UpdateTileStatus();
}

void GameplayScene::ProcessPlusOne() {
  PlaySound(Sounds::PlusOne);
  PlayHaptic(Haptic::PreBoosterUse);
  TileCollectionArea->SetPlusOne(true);
  TileCollectionArea->ResetArea(false);
  TileCollectionArea->SetTileCollectionPositions();
}

// Moves that can be undone: their tiles are in the tray, and will stay there.

std::optional<GameplayScene::LastMove> GameplayScene::TryPeekValidLastMove() {
  // Moves whose tile has left the tray or is being matched are dropped for good, until a valid one
  // is on top or the stack is empty.
  while (!lastMoveStack_.empty()) {
    const LastMove& move = lastMoveStack_.back();
    if (move.Tile && move.Tile->IsCollected && !move.Tile->PreMatching && !move.Tile->Matching) return move;
    lastMoveStack_.pop_back();
  }
  return {};
}

std::optional<GameplayScene::LastMove> GameplayScene::TryDequeueValidLastMove() {
  const std::optional<LastMove> move = TryPeekValidLastMove();
  // The peek has removed the stale moves above it, so the top is exactly the move returned.
  if (move) lastMoveStack_.pop_back();
  return move;
}

// Reverses the counts of a collection and puts the tile at the end of the board's list. The move
// stack isn't touched here; that is left to `TryDequeueValidLastMove`.
void GameplayScene::UnCollectedItem(TileItem& tile) {
  --level_.CollectedTileCount;
  --level_.CollectedTileCountAfterLastMatch;
  tilesInPlay_.push_back(tile);
}

// Playing on.

void GameplayScene::OnEvent(GameplayEvents::PlayOn e) { PlayOnRoutine(e.Rewarded).Under(board_.Get()); }

Task<> GameplayScene::PlayOnRoutine(bool rewarded) {
  // The routine runs under the board's token, so if the board ends during this wait, nothing below
  // happens.
  if (rewarded) co_await Seconds(0.2f);
  GameController& game = *GameController::Instance();
  game.GameplayStateEntity->RestoreState(copyStateEntity_, level_.IsDailyChallenge);
  game.UserEntity->ResetLevelResult();
  SetCurrentPlayOnPrice();
  if (GameplayBoosterMethods) GameplayBoosterMethods->PlayOn();
  // Last, so that the save follows the restored state and the raised price and count.
  SaveState();
}

/// The level goes on; the next time costs more.
void GameplayScene::SetCurrentPlayOnPrice() {
  const GameController* game = GameController::Instance();
  if (!game) return;
  processingLevelResult_ = false;
  const GameData& data = *game->GameData;
  // Capped at the maximum: a price of 100 with an increase of 50 and a maximum of 120 becomes 120.
  // The count below keeps rising even then.
  level_.PlayOnPrice = std::min(level_.PlayOnPrice + data.PlayOnPriceIncrease, data.PlayOnMaxPrice);
  ++level_.PlayOnCount;
}

}  // namespace quillon
