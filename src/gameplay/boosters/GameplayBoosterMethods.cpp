/*
 * Carries out the boosters on the board and the tray: undo, the return of three tiles, shuffle,
 * hint, and playing on. Animate is the frame around the first four: it blocks input, lets the
 * action run, waits for the movement, announces the end and then runs the callbacks. The actions
 * change the tray and the tile lists at once, while the tiles fly there afterwards. Initialize has
 * to come first, since the scene and the generator are used unchecked. The tasks run under board_,
 * which Reset renews.
 */
#include "gameplay/boosters/GameplayBoosterMethods.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>

#include "app/Feedback.h"
#include "data/Game.h"
#include "engine/draw/animation/SkeletonView.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayBoosterMethods>();

namespace {

constexpr float AnimationSeconds = 0.6f;
constexpr float ReturnInterval = 0.12f;  ///< between tiles that leave the tray
constexpr std::size_t PlayOnTiles = 5;
constexpr std::size_t RevertedTileCount = 3;

}  // namespace

void GameplayBoosterMethods::Initialize(Ref<GameplayScene> scene, Ref<TileGenerator> generator) {
  gameplayScene_ = scene;
  tileGenerator_ = generator;
}

void GameplayBoosterMethods::Reset() {
  // A task that is cut short doesn't reach its own last lines, so the callbacks and the flag are
  // cleared here as well.
  board_.Renew();
  callback_ = extraCallback_ = nullptr;
  *BoosterAnimating = false;
}

Task<> GameplayBoosterMethods::Animate(GameplayBoosterType type, Action action) {
  InputBlock block(InputBlock::Prioritized);
  // The action runs one frame after the input is blocked, so what it finds may differ from what
  // was there at the tap.
  co_await NextFrame();
  auto moved = std::make_shared<TileList>(action());
  *BoosterAnimating = true;
  co_await Seconds(AnimationSeconds);
  if (type == GameplayBoosterType::Revert) co_await HaveLanded(*moved);  // three take longer than one
  EventBus<GameplayEvents::SetBoosterAnimationSorting>::Raise({.Type = type, .End = true, .EffectedTiles = moved});
  block.Release();
  // A hint may have taken the last triple: then it is the win that gives input back.
  if (gameplayScene_->IsBoardEmptied()) BlockInput();
  // Both are taken first: either may begin the next phase.
  const bool isReturn = type == GameplayBoosterType::Undo || type == GameplayBoosterType::Revert;
  // An undo or a revert leaves callback_ in place for a later booster. The exchange empties it
  // before the call, so it runs once, and one that is set during the call isn't lost.
  const auto callback = isReturn ? nullptr : std::exchange(callback_, nullptr);
  const auto extraCallback = type == GameplayBoosterType::Hint ? std::exchange(extraCallback_, nullptr) : nullptr;
  if (callback) callback();
  if (extraCallback) extraCallback();
  co_await NextFrame();
  *BoosterAnimating = false;
}

void GameplayBoosterMethods::SetAnimationSize(float ratio) {
  if (!ActiveAnimation) return;
  // The first scale is kept and each ratio applies to that: 0.5 set twice gives half the size, not
  // a quarter.
  if (!animationScale_) animationScale_ = ActiveAnimation->Place().LocalScale();
  ActiveAnimation->Place().SetLocalScale(*animationScale_ * ratio);
}

int GameplayBoosterMethods::GetLastFrame() const {
  if (!ActiveAnimation || !ActiveAnimation->Track()) return -1;
  // Rounded, not cut off: 0.6 seconds at 30 frames a second might come out just under 18, and
  // would be cut to 17. Without an animation or a track the answer is -1.
  return int(std::nearbyint(ActiveAnimation->Track().AnimationEnd() * ActiveAnimation->Data->FramesPerSecond));
}

float GameplayBoosterMethods::GetAnimationDuration(SkeletonView& animation) {
  const float seconds = animation.Track().AnimationEnd();
  LogManager::Log("Current Animation Duration: ", seconds);
  return seconds;
}

void GameplayBoosterMethods::SendBoosterUsabilityEvent() const {
  EventBus<GameplayEvents::CheckBoosterUsability>::Raise(
      {.LastMoveAvailable = gameplayScene_->TryPeekValidLastMove().has_value(),
       .HeldTiles = std::make_shared<TileList>(gameplayScene_->HeldTiles())});
}

// Undo.

void GameplayBoosterMethods::UndoAnimate() {
  Animate(GameplayBoosterType::Undo, [this] { return Undo(); }).Under(board_.Get());
}

GameplayBoosterMethods::TileList GameplayBoosterMethods::Undo() {
  const auto move = gameplayScene_->TryDequeueValidLastMove();
  // With no move to take back nothing is saved, but Animate still runs to its end with an empty
  // list.
  if (!move) return {};
  PlayHaptic(Haptic::UseBooster);
  ReturnToBoard(*move->Tile, move->SortingOrder);
  gameplayScene_->SetHeldTilePositions(GameplayScene::Wait::ForTriples);
  EventBus<GameplayEvents::SaveGameplay>::Raise({});
  return {move->Tile};
}

/// The tile counts as one of the board at once, but covers others only when it has landed.
Tween GameplayBoosterMethods::ReturnToBoard(TileItem& tile, std::int32_t sortingOrder) {
  gameplayScene_->UnCollectedItem(tile);
  tile.UnCollectItem();
  // Compares by Ref, so just this tile goes and not others with the same face.
  std::erase(gameplayScene_->GetHeldTilesReference(), Ref(tile));
  tileGenerator_->AddTileToList(tile);
  tile.SetSortingOrder(sortingOrder, false, TileItem::Restore::Layer);
  return tile.MoveUndo(tile.TileInitialPosition)
      .OnCompleted(
          [this, tile = Ref(tile)] {
            tile->InsertToQuads();
            // What is free may have changed with the landing, so the buttons are told only now.
            SendBoosterUsabilityEvent();
          },
          this);
}

// Revert.

void GameplayBoosterMethods::RevertAnimate() {
  Animate(GameplayBoosterType::Revert, [this] { return Revert3Tiles(); }).Under(board_.Get());
}

GameplayBoosterMethods::TileList GameplayBoosterMethods::Revert3Tiles() {
  const TileList returned = ReturnLastTiles(RevertedTileCount);
  EventBus<GameplayEvents::SaveGameplay>::Raise({});
  return returned;
}

GameplayBoosterMethods::TileList GameplayBoosterMethods::ReturnLastTiles(std::size_t count) {
  PlayHaptic(Haptic::UseBooster);
  TileList returned;
  // Has to be a reference to the live tray: ReturnToBoard erases the tile from it, and that moves
  // back() on and ends the loop. From A, B, C, D with a count of 3 the tiles D, C and B return in
  // this order, and A stays.
  const TileList& tray = gameplayScene_->HeldTiles();
  while (!tray.empty() && returned.size() < count) {
    returned.push_back(tray.back());
    TileItem& tile = *tray.back();
    // The tiles start after 0, 0.12 and 0.24 seconds; when playing on, a fifth one starts after
    // 0.48.
    const float delay = float(returned.size() - 1) * ReturnInterval;
    ReturnToBoard(tile, tile.TileSortingOrder).Delay(delay);
  }
  gameplayScene_->SetHeldTilePositions(GameplayScene::Wait::ForTriples);
  return returned;
}

/// As long as tiles are on their way, nobody knows which of the others are free.
Task<> GameplayBoosterMethods::HaveLanded(TileList tiles) {
  // With an empty list this is true at once.
  co_await Until([tiles = std::move(tiles)] {
    return std::ranges::none_of(tiles, [](const Ref<TileItem>& tile) { return tile->AnimationHolder->Animating; });
  });
}

// Playing on.

void GameplayBoosterMethods::PlayOn() { ReturnAndShuffle().Under(board_.Get()); }

Task<> GameplayBoosterMethods::ReturnAndShuffle() {
  InputBlock block(InputBlock::Prioritized);
  *GameplayScene::IsShuffling = true;
  co_await HaveLanded(ReturnLastTiles(PlayOnTiles));
  // Sets IsShuffling anew: if no tile can take part it is false, and the wait below ends at once.
  ShuffleTiles(ReturnInterval);
  co_await Until([] { return !*GameplayScene::IsShuffling; });
  block.Release();
}

// Shuffle.

void GameplayBoosterMethods::ShuffleAnimate() {
  Animate(GameplayBoosterType::Shuffle, [this] { return ShuffleTiles(0); }).Under(board_.Get());
}

/// All who take part give away their cells, and get one of these again.
GameplayBoosterMethods::TileList GameplayBoosterMethods::ShuffleTiles(float delay) {
  TileList moved = tileGenerator_->GetTileItemsOfCurrentPhase();
  std::erase_if(moved, [](const Ref<TileItem>& tile) {
    // A bound tile keeps its cell until it has been collected once. Other special tiles take part
    // only while they are collectable.
    const bool isBound = IsBound(tile->TileType) && !tile->IsCollectedBefore();
    return tile->IsCollected || isBound || (tile->TileType != TileType::DefaultTile && !tile->Collectable);
  });
  *GameplayScene::IsShuffling = !moved.empty();
  if (moved.empty()) return {};
  EventBus<GameplayEvents::ShuffleStarted>::Raise({});
  PlayHaptic(Haptic::UseBooster);

  std::vector<TileItem::ShuffleData> places;
  for (const Ref<TileItem>& tile : moved) places.push_back({tile->TileItemData, tile->TileInitialPosition});
  Random& random = gameplayScene_->RulesRandom();
  // A Fisher-Yates shuffle: the second place is swapped with one of the first two, the third with
  // one of the first three, and so on. The upper bound of Int has to be exclusive, or the last
  // draw would reach past the end. A place may be swapped with itself, so a tile can get its old
  // cell back.
  for (std::size_t i = 1; i < places.size(); i++) {
    std::swap(places[i], places[std::size_t(random.Int(0, std::int32_t(i) + 1))]);
  }
  const auto cells = std::int32_t(gameplayScene_->Grids.size());
  // The tiles leave the list and the quads while they still hold their old data, and enter the
  // list again only with the new.
  for (const Ref<TileItem>& tile : moved) tileGenerator_->RemoveTileFromList(*tile);
  for (std::size_t i = 0; i < moved.size(); i++) {
    moved[i]->RemoveFromQuads();
    moved[i]->SetNewData(places[i], cells);
    tileGenerator_->AddTileToList(*moved[i]);
  }
  // Fetched after the last tile got its cell; asked for inside the loop above, IsCovered would mix
  // old places with new ones.
  const TileList board = tileGenerator_->GetTileItemsOfCurrentPhase();
  for (const Ref<TileItem>& tile : moved) {
    gameplayScene_->IncrementShuffleAnimationCount();
    tile->ShuffleAnimation(IsCovered(*tile, board), delay);
  }
  SendBoosterUsabilityEvent();
  EventBus<GameplayEvents::SaveGameplay>::Raise({});
  return moved;
}

/// By its cell: the tile itself may still be on its way there.
bool GameplayBoosterMethods::IsCovered(const TileItem& tile, const TileList& board) const {
  // The board holds the tile itself too, so Covers has to be false for a place and itself.
  return std::ranges::any_of(board, [place = PlaceOf(*tile.TileItemData)](const Ref<TileItem>& other) {
    return Covers(PlaceOf(*other->TileItemData), place);
  });
}

// Hint.

/// Those that have at least two partners on the board or in the tray; jokers have none. The easiest to reach come
/// first.
GameplayBoosterMethods::TileList GameplayBoosterMethods::FindAvailableUncollectedTiles() const {
  std::map<std::int32_t, int> counts;
  TileList tiles = tileGenerator_->GetSortedTilesOfPhase(0);
  // Adds 1 for a tile that is still free to match and 0 for one that is already matching. With one
  // in the tray and two on the board the count is 3, and both on the board are kept below.
  auto count = [&](const Ref<TileItem>& tile) { counts[tile->ItemId()] += !tile->PreMatching && !tile->Matching; };
  std::ranges::for_each(tiles, count);
  std::ranges::for_each(gameplayScene_->HeldTiles(), count);
  std::erase_if(tiles, [&](const Ref<TileItem>& tile) {
    return tile->IsCollected || tile->ItemId() == 0 || counts[tile->ItemId()] < 3;
  });
  return tiles;
}

std::optional<GameplayBoosterMethods::RetrievedHintTileData> GameplayBoosterMethods::GetHintTiles() const {
  const TileList availableTiles = FindAvailableUncollectedTiles();
  TileList tray = gameplayScene_->HeldTiles();
  std::erase_if(tray, [](const Ref<TileItem>& tile) { return tile->PreMatching || tile->Collecting; });
  auto partners = [&](const Ref<TileItem>& selected, std::size_t count) {
    TileList found;
    for (const Ref<TileItem>& tile : availableTiles) {
      if (found.size() == count) break;
      if (tile != selected && tile->ItemId() == selected->ItemId()) found.push_back(tile);
    }
    // All or nothing: if two are asked for and one is found, the answer is empty. Callers can thus
    // test for empty alone.
    if (found.size() < count) found.clear();
    return found;
  };

  // A pair in the tray comes first, as it needs just one more tile. Only neighbours are compared,
  // so equal tiles have to lie side by side. With an empty tray or a single tile the loop doesn't
  // run.
  for (std::size_t i = 1; i < tray.size(); i++) {
    if (tray[i]->ItemId() != tray[i - 1]->ItemId()) continue;
    if (TileList missing = partners(tray[i], 1); !missing.empty()) return {{missing, tray[i]}};
  }
  // Next comes a single tile in the tray, from the front, that finds two partners on the board.
  for (const Ref<TileItem>& tile : tray) {
    if (TileList missing = partners(tile, 2); !missing.empty()) return {{missing, tile}};
  }
  TileList beginnings;
  std::ranges::copy_if(availableTiles, std::back_inserter(beginnings),
                       [&](const Ref<TileItem>& tile) { return !partners(tile, 2).empty(); });
  if (beginnings.empty()) return {};
  const auto freeOnes = std::ranges::count_if(beginnings, [](const Ref<TileItem>& tile) { return !tile->IsLocked; });
  // Uses the number of free tiles as the length of the front part, which relies on the free ones
  // being sorted first. With 4 free among 9 the draw is from 0 to 3; with none free it is from all
  // 9.
  const auto choice = std::int32_t(freeOnes > 0 ? freeOnes : std::ssize(beginnings));
  const Ref<TileItem>& begun = beginnings[std::size_t(gameplayScene_->RulesRandom().Int(0, choice))];
  return {{partners(begun, 2), begun}};
}

void GameplayBoosterMethods::HintAnimate(const RetrievedHintTileData& hint) {
  // The hint is captured by value, since the action runs a frame later.
  Animate(GameplayBoosterType::Hint, [this, hint] { return CollectHintTiles(hint); }).Under(board_.Get());
}

GameplayBoosterMethods::TileList GameplayBoosterMethods::CollectHintTiles(const RetrievedHintTileData& hint) {
  PlayHaptic(Haptic::UseBooster);
  // A tap from just before may have taken one of them. It is in the tray then, where it belongs.
  auto collect = [this](const Ref<TileItem>& tile) {
    if (tile->IsCollected) return;
    gameplayScene_->ProcessTileCollection(
        *tile, {.CheckGameResult = false, .SetLastMove = false, .Hint = true, .CheckTutorial = true});
    tile->IsHinting = tile->Collecting = true;
  };
  // If the chosen tile lies in the tray already, collect skips it and only the matches are taken.
  // From the board it goes first, ahead of its partners.
  collect(hint.SelectedTile);
  std::ranges::for_each(hint.Matches, collect);
  EventBus<GameplayEvents::SaveGameplay>::Raise({});  // it is paid for, and the window may close before they clear
  // The chosen tile isn't among the tiles that the end event names.
  return hint.Matches;
}

}  // namespace quillon
