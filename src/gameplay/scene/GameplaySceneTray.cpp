/*
 * A collected tile moves from tilesInPlay_ to heldTiles_ and is checked for a triple. Three alike
 * are first marked PreMatching, then Matching once they have landed, and leave the list when their
 * animation ends or, sooner, when another tile needs the room. removeAnimationCount_ tracks the
 * triples still on their way out, and a win waits for it to reach zero. After a triple, or after a
 * tile that may end the level, CheckGameResult chooses between going on, a loss, the next phase
 * and a win. The board is saved along the way, unless a result is being processed.
 */
#include "app/Feedback.h"
#include "app/GameController.h"
#include "config/models/VeskLevelConfig.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Instantiate.h"
#include "events/CoreEvents.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/rules/TrayRules.h"
#include "gameplay/scene/GameplayScene.h"
#include "gameplay/scene/LevelReports.h"

// How the tray fills and empties, and what that means for the level.
namespace quillon {
namespace {

bool IsLeaving(const Ref<TileItem>& tile) { return tile->PreMatching || tile->Matching; }
bool IsClearing(const Ref<TileItem>& tile) { return tile->Matching; }
bool IsFlying(const Ref<TileItem>& tile) { return tile->Moving || tile->Collecting || tile->IsHinting; }

// Match3Animation is told each tile's index, so the order must follow what is seen on screen.
void SortFromLeft(std::array<Ref<TileItem>, 3>& tiles) {
  std::ranges::sort(tiles, {}, [](const Ref<TileItem>& tile) { return tile->Place().Position().x; });
}

}  // namespace

std::vector<Vec3> GameplayScene::GetCollectionPositions() const { return TileCollectionArea->GetCollectionPositions(); }
bool GameplayScene::PlusOneExist() const { return TileCollectionArea->PlusOneExist(); }
bool GameplayScene::IsPlusOneActive() const { return TileCollectionArea->IsPlusOneActive(); }

bool GameplayScene::IsTrayFull() const {
  // Counts every held tile, those of a finished triple included, unlike LevelPreFail.
  return std::ssize(heldTiles_) >= TileCollectionArea->GetCollectionCapacityWithBooster();
}

bool GameplayScene::LevelPreFail() const {
  // With 7 places and 7 tiles held, 3 of them leaving, 4 stay and the level goes on.
  const auto staying = std::ssize(heldTiles_) - std::ranges::count_if(heldTiles_, IsLeaving);
  return staying >= TileCollectionArea->GetCollectionCapacityWithBooster();
}

bool GameplayScene::IsBoardEmptied() const {
  // An empty tray passes as well, since all_of holds for an empty list.
  return tilesInPlay_.empty() && std::ranges::all_of(heldTiles_, IsLeaving);
}

std::vector<std::int32_t> GameplayScene::HeldItemIds() const {
  std::vector<std::int32_t> ids;
  for (const Ref<TileItem>& tile : heldTiles_) ids.push_back(tile->ItemId());
  return ids;
}

// Into the tray.

void GameplayScene::ProcessTileCollection(TileItem& tile, const Collection& how) {
  // A hint may go past a full tray, as it brings the tiles that clear it.
  if (!how.Hint && LevelPreFail()) return tile.ClickReleasedOutside();
  // Tiles that will go in threes take no room any more.
  const bool hasRoomMade = std::erase_if(heldTiles_, IsLeaving) > 0;
  CollectAndSortTiles(tile, how);
  if (hasRoomMade) SetHeldTilePositions(Wait::No).Under(board_.Get());

  // Must run before the next test, because it sets PreMatching. A tile that completes a triple is
  // not kept as a move to take back.
  const bool makesTriple = CheckForMatch(tile);
  if (how.SetLastMove && !tile.PreMatching) {
    lastMoveStack_.push_back({tile.TileInitialPosition, &tile, tile.TileSortingOrder});
  }
  if (makesTriple) {
    ++level_.MatchProgress;
  } else {
    // A triple skips this branch; FinishTriple saves and checks the result once it is gone.
    SaveState();
    if (how.CheckGameResult && GetResult() != ResultType::None) {
      EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
      CheckGameResultAfter(tile).Under(board_.Get());
    }
  }
  SendBoosterUsability();
}

void GameplayScene::CollectAndSortTiles(TileItem& tile, const Collection& how) {
  if (!tile.Collectable) return;
  const std::vector<std::int32_t> ids = HeldItemIds();
  const std::size_t place = FindTrayPlace(ids, tile.ItemId());
  ++level_.CollectedTileCount;
  ++level_.CollectedTileCountAfterLastMatch;
  // The ids were read before the tile went in, so more than one of its kind means it is the third.
  // With 4, 4 and 7 held, a new 4 counts as a match.
  tile.CollectItem({.CollectCount = level_.CollectedTileCount,
                    .Hint = how.Hint,
                    .Match = how.Hint || std::ranges::count(ids, tile.ItemId()) > 1,
                    .CheckTutorial = how.CheckTutorial});
  std::erase(tilesInPlay_, Ref(tile));
  heldTiles_.insert(heldTiles_.begin() + std::ptrdiff_t(place), tile);
  // Tiles left of the new one keep their places. The others shift by one, and the new one alone
  // jumps.
  for (std::size_t i = place; i < heldTiles_.size(); i++) {
    TileItem& held = *heldTiles_[i];
    held.SetSortingOrder(std::int32_t(i) + GameplayCollectionArea::GetHeldItemSortOrder());
    held.AnimationHolder->CollectAnimation(TileCollectionArea->GetCollectionPosition(i),
                                           {.Jump = i == place, .Hint = how.Hint});
  }
  TileGenerator->RemoveTileObject(tile, TileGenerator::Leave::Board);
}

Task<> GameplayScene::SetHeldTilePositions(Wait wait) {
  if (wait == Wait::ForTriples) {
    // Checked against the current list each time, so triples that begin to clear during the wait
    // are waited for as well.
    co_await Until([this] { return std::ranges::none_of(heldTiles_, IsClearing); });
  }
  for (std::size_t i = 0; i < heldTiles_.size(); i++) {
    TileItem& tile = *heldTiles_[i];
    // Leaving tiles keep their index but are not moved, so their own animation is not disturbed.
    if (tile.PreMatching || tile.Matching) continue;
    tile.SetSortingOrder(std::int32_t(i) + GameplayCollectionArea::GetHeldItemSortOrder());
    const auto type = tile.Collecting && !tile.IsHinting ? TileItem::MoveType::Collect
                      : wait == Wait::ForTriples         ? TileItem::MoveType::Slide
                                                         : TileItem::MoveType::SlideBack;
    tile.Move(TileCollectionArea->GetCollectionPosition(i), type);
  }
}

// Three alike.

bool GameplayScene::CheckForMatch(TileItem& tile) {
  const std::optional<Triple> found = FindTriple(HeldItemIds(), tile.ItemId());
  if (!found) return false;
  ThreeTiles triple;
  // Places are indexes into heldTiles_ as it stands now, so the tiles are fetched before anything
  // can change the list.
  for (std::size_t i = 0; i < 3; i++) triple[i] = heldTiles_[found->Places[i]];
  if (found->Spare) RemoveTileWithIdByPriority(*found->Spare);
  // Raised once for each triple and lowered in FinishTriple; the two must stay in balance, or a
  // win would not be reached.
  ++removeAnimationCount_;
  level_.CollectedTileCountAfterLastMatch = 0;
  EventBus<GameplayEvents::TilesMatched>::Raise({.Phase = (*CurrentLevelData)->CurrentPhase,
                                                 .PlayOn1CountLevel = level_.PlayOnCount,
                                                 .BoosterUseCounts = CopyBoosterUseCounts(level_),
                                                 .Progression = ProgressPercentage(),
                                                 .GameplayScene = this,
                                                 .FirstIndex = std::int32_t(found->Places[0])});
  for (const Ref<TileItem>& one : triple) one->PreMatching = true;
  // Asked after the three are marked, since the board counts as emptied when the held tiles are
  // all leaving.
  const bool isLast = IsBoardEmptied();
  if (isLast) EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});

  tile.SetWaitingMoveCallback([self = Ref(this), board = board_.Get(), triple, isLast] {
    if (self && !board.IsCancelled()) self->ClearTriple(triple, isLast).Under(board);
  });
  SetHeldTilePositions(Wait::ForTriples).Under(board_.Get());
  return true;
}

/// A joker took the place of a tile that now has no partners. The easiest to reach goes.
void GameplayScene::RemoveTileWithIdByPriority(std::int32_t id) {
  const TileList tiles = TileGenerator->GetSortedTilesOfPhase(id);
  if (tiles.empty()) return;
  const Ref<TileItem> tile = tiles.front();
  // The tile is out of play at once, so it can be neither picked nor counted. Its object stays
  // until the animation has ended.
  tile->SetCollected();
  tile->RemoveFromQuads();
  std::erase(tilesInPlay_, tile);
  TileGenerator->RemoveTileObject(*tile, TileGenerator::Leave::Board);
  tile->PriorityRemovalAnimation([self = Ref(this), board = board_.Get(), tile] {
    if (self && tile && !board.IsCancelled()) self->TileGenerator->RemoveTileObject(*tile);
  });
}

Task<> GameplayScene::ClearTriple(ThreeTiles triple, bool isLast) {
  co_await Until([triple] { return std::ranges::none_of(triple, IsFlying); });
  // Sorted after landing, as the positions are not final while the tiles fly.
  SortFromLeft(triple);
  for (const Ref<TileItem>& tile : triple) {
    // Another run has already taken these tiles, and clearing them twice would lower the count
    // twice.
    if (tile->Matching) co_return;
    tile->Matching = true;
  }
  if (isLast) {
    // The last three of a phase have the tray for themselves.
    co_await Until([this] { return removeAnimationCount_ == 1; });
    heldTiles_.assign(triple.begin(), triple.end());
  }
  auto finish = [self = Ref(this), board = board_.Get(), triple] {
    if (self && !board.IsCancelled()) self->FinishTriple(triple);
  };
  for (int i = 0; i < 3; i++) triple[std::size_t(i)]->Match3Animation(i, finish, isLast);
}

void GameplayScene::FinishTriple(const ThreeTiles& triple) {
  removeAnimationCount_ = std::max(0, removeAnimationCount_ - 1);
  PlayHaptic(Haptic::TileMatch);
  PlaySound(Sounds::TileMatch);
  // Finds nothing if ProcessTileCollection has already made room by dropping these tiles.
  std::erase_if(heldTiles_, [&](const Ref<TileItem>& tile) { return std::ranges::count(triple, tile) > 0; });
  SetHeldTilePositions(Wait::No).Under(board_.Get());
  SendBoosterUsability();
  SaveState();
  for (const Ref<TileItem>& tile : triple) TileGenerator->RemoveTileObject(*tile);
  // Comes last, as a win is accepted when the count is down to 0 and the tiles are gone.
  CheckGameResult();
}

void GameplayScene::OnEvent(GameplayEvents::SetMatchParticle e) {
  ShowMatchParticle(e.Position, e.Delay).Under(board_.Get());
}

Task<> GameplayScene::ShowMatchParticle(Vec3 position, float delay) {
  if (delay > 0) co_await Seconds(delay);
  Object& pop = Instantiate(TileMatchParticle->Owner(), nullptr, position);
  pop.Get<SkeletonView>()->OnCompleted([&pop] { pop.Destroy(); }, &pop);
}

void GameplayScene::SendBoosterUsability() {
  // Listeners get a copy of the list, which later moves do not change.
  EventBus<GameplayEvents::CheckBoosterUsability>::Raise(
      {.LastMoveAvailable = TryPeekValidLastMove().has_value(), .HeldTiles = std::make_shared<TileList>(heldTiles_)});
}

// How the level stands.

ResultType GameplayScene::GetResult() const {
  const TileList tiles = TileGenerator->GetTileItemsOfCurrentPhase();
  // The order matters: an emptied phase is a win even if the tray looks full, and a full tray
  // comes before a lack of moves.
  if (tiles.empty()) return ResultType::Win;
  if (LevelPreFail()) return ResultType::CapacityExceed;
  // Tiles on their way say nothing yet about who can be taken.
  const bool canTell = !*IsShuffling && std::ranges::any_of(tiles, [](const Ref<TileItem>& tile) {
    return !tile->AnimationHolder->Animating;
  });
  const bool canMove = std::ranges::any_of(
      tiles, [](const Ref<TileItem>& tile) { return !tile->IsLocked && !tile->IsCollected && tile->Collectable; });
  // While nothing can be told yet, the level simply goes on.
  return canTell && !canMove ? ResultType::OutOfMoves : ResultType::None;
}

/// A tile that ends the level is seen to arrive.
Task<> GameplayScene::CheckGameResultAfter(Ref<TileItem> landing) {
  co_await Until([landing] { return !landing || !IsFlying(landing); });
  if (!CheckGameResult()) EventBus<CoreEvents::InputStateChange>::Raise({});
}

// True means that a result exists or is being dealt with, so the caller leaves input blocked.
// False means that play goes on.
bool GameplayScene::CheckGameResult() {
  if (processingLevelResult_) return true;
  const ResultType result = GetResult();
  if (result == ResultType::None) return false;
  if (hintAnimationActive_) {
    // A running hint is allowed to finish, and the check is made again afterwards.
    GameplayBoosterMethods->SetCallback([this] { CheckGameResult(); });
    return true;
  }
  if (result != ResultType::Win) {
    ProcessLevelFail(result);
  } else if ((*CurrentLevelData)->CurrentPhase < (*CurrentLevelData)->GetTotalPhaseCount()) {
    AdvancePhase();
  } else if (removeAnimationCount_ == 0) {
    ProcessLevelWin();
  }
  return true;
}

void GameplayScene::AdvancePhase() {
  EventBus<FirebaseEvents::LevelWin>::Raise({.BoosterUseCounts = CopyBoosterUseCounts(level_)});
  processingLevelResult_ = true;
  (*CurrentLevelData)->CurrentPhase++;
  Initialize({.ResetData = false, .From = FeatureID::None});
}

// The board as it is, for a player who leaves.

void GameplayScene::SaveState() {
  if (!VeskLevelConfig::GetLevelConfig()->SaveEnabled || processingLevelResult_ || !*CurrentLevelData) return;
  // This also keeps the last triple from saving an empty board.
  if (heldTiles_.empty() && tilesInPlay_.empty()) return;
  // The tiles that are left make up a level with this phase alone.
  auto copy = [](const TileItem& tile) {
    auto record = std::make_shared<TileItemData>(*tile.TileItemData);
    // The record is a copy, so the tile in play keeps its real phase.
    record->Phase = 1;
    return record;
  };
  LevelCreateData& level = **CurrentLevelData;
  // The phases are taken out while the level is copied and then put back, so the copy starts with
  // an empty list.
  std::vector<PhaseData> phases = std::exchange(level.LevelData->PhaseList, {});
  auto saved = std::make_shared<LevelCreateData>(level);
  level.LevelData->PhaseList = std::move(phases);
  saved->CurrentPhase = 1;
  PhaseData& phase = saved->LevelData->PhaseList.emplace_back(PhaseData{.Index = 1});
  // Empty layers are added too, so that a tile of layer 3 finds its place at index 2.
  for (std::int32_t i = 0; i < TileGenerator->GetLayerCount(); i++) phase.AddLayer();
  for (const Ref<TileItem>& tile : tilesInPlay_) {
    phase.Layers.at(std::size_t(tile->TileItemData->Layer) - 1).AddTileItem(copy(*tile));
  }

  std::vector<GameplayStateEntity::HeldTile> held;
  for (const Ref<TileItem>& tile : heldTiles_) {
    // Tiles that are already leaving are saved with that mark, since they are still in the list.
    held.push_back({tile->Key(), copy(*tile), tile->TileInitialPosition, IsLeaving(tile)});
  }
  std::vector<GameplayStateEntity::Move> moves;
  for (auto move = lastMoveStack_.rbegin(); move != lastMoveStack_.rend(); ++move) {  // the newest first
    // Moves whose tile no longer exists are left out.
    if (move->Tile && move->Tile->TileItemData) moves.push_back({move->Tile->Key(), move->SortingOrder});
  }
  SavedBoard().SetLevelState(std::move(saved), held, moves, level_.PlayOnCount, IsPlusOneActive());
}

}  // namespace quillon
