/*
 * Records boards that were left unfinished, one for the normal game and one for the current daily
 * challenge, and hands them back. SetLevelState turns tile keys into tray positions,
 * GetMovesToRestore filters those positions on the way back, and TurnToDay swaps daily boards
 * between DailyChallengeState and OtherDays. The changing methods write the record through
 * SaveManager, though AddToSpriteMap does so only when asked.
 */
#include "data/records/GameplayStateEntity.h"

#include <algorithm>

#include "data/persistence/SaveManager.h"

namespace quillon {

void GameplayStateEntity::StateEntity::SetLevelState(std::shared_ptr<LevelCreateData> stateData,
                                                     const std::vector<HeldTile>& heldTiles,
                                                     const std::vector<Move>& lastMoves, std::int32_t playOnCounter,
                                                     bool hasExtraSlot) {
  IsSet = true;
  StateData = std::move(stateData);
  PlayOnCounter = playOnCounter;
  HasExtraSlot = hasExtraSlot;
  HeldTileList.emplace();
  for (const HeldTile& tile : heldTiles) HeldTileList->push_back({tile.Data, tile.InitialPosition});
  LastMoveIndexes.emplace();
  // Runs backwards because lastMoves is newest first and LastMoveIndexes is oldest first. With
  // tiles A, B, C held and moves C, B given, it stores index 1, then 2. A move whose tile isn't
  // held matches no key and is left out.
  for (auto move = lastMoves.rbegin(); move != lastMoves.rend(); ++move) {
    for (std::size_t i = 0; i < heldTiles.size(); i++) {
      if (heldTiles[i].Key == move->Key) LastMoveIndexes->push_back({std::int32_t(i), move->SortingOrder});
    }
  }
  SaveManager::SaveGameplayStateEntity();
}

std::vector<GameplayStateEntity::LastMoveIndexSorting> GameplayStateEntity::StateEntity::GetMovesToRestore() const {
  std::vector<LastMoveIndexSorting> moves = LastMoveIndexes.value_or(std::vector<LastMoveIndexSorting>());
  // Without a HeldTileList, as after ClearState, the count is 0 and no move survives. With three
  // tiles held, indexes 0 and 2 stay and 5 is dropped.
  const std::size_t heldTiles = HeldTileList ? HeldTileList->size() : 0;
  std::erase_if(
      moves, [&](const LastMoveIndexSorting& move) { return move.Index < 0 || std::size_t(move.Index) >= heldTiles; });
  return moves;
}

void GameplayStateEntity::StateEntity::ClearState() {
  IsSet = false;
  StateData = nullptr;
  HeldTileList.reset();
  SavedSprites.reset();
  PlayOnCounter = 0;
  HasExtraSlot = false;
  Fireworks = 0;
  CompetitionStartSeconds = 0;
  HasLadderFallen = false;
  ChallengeDay = 0;
  SaveManager::SaveGameplayStateEntity();
}

GameplayStateEntity::StateEntity GameplayStateEntity::StateEntity::DeepCopy() const {
  StateEntity copy = *this;
  // The plain copy above shares the StateData pointer, so without a new object, play on one state
  // would change the level in the other.
  if (StateData) copy.StateData = std::make_shared<LevelCreateData>(*StateData, Stages::All);
  copy.PlayOnCounter = 0;
  return copy;
}

void GameplayStateEntity::StateEntity::AddToSpriteMap(std::int32_t setId, std::int32_t index, std::int32_t assignedId,
                                                      bool save) {
  if (!SavedSprites) SavedSprites.emplace();
  const bool isKnown = std::ranges::any_of(
      *SavedSprites, [&](const SavedSprite& known) { return known.TileSetId == setId && known.SpriteIndex == index; });
  if (isKnown) return;
  SavedSprites->push_back({setId, index, assignedId});
  if (save) SaveManager::SaveGameplayStateEntity();
}

// Days of the daily challenge.

void GameplayStateEntity::TurnToDay(std::int64_t day) {
  constexpr std::size_t mostBoards = 4, mostDays = 31;
  StateEntity& present = DailyChallengeState;
  if (present.ChallengeDay != day) {
    // ChallengeDay 0 marks a state that belongs to no day, so it isn't put aside. The exchange
    // leaves an empty state behind, so a day not found below starts without a board.
    if (present.ChallengeDay != 0) OtherDays.push_back(std::exchange(present, {}));
    const auto left = std::ranges::find(OtherDays, day, &StateEntity::ChallengeDay);
    if (left != OtherDays.end()) {
      present = std::move(*left);
      OtherDays.erase(left);
    }
    // The record is written with every move, so older days begin anew. The player has paid for them, and doesn't again.
    if (OtherDays.size() > mostBoards) {
      // At most one day is added per call, so emptying one entry is enough to keep the last four
      // boards. With five entries this is index 0. Its ChallengeDay stays, and so IsDayOpen still
      // finds it.
      StateEntity& oldest = OtherDays[OtherDays.size() - mostBoards - 1];
      oldest = {.ChallengeDay = oldest.ChallengeDay};
    }
    if (OtherDays.size() > mostDays) OtherDays.erase(OtherDays.begin());
  }
  present.ChallengeDay = day;
  SaveManager::SaveGameplayStateEntity();
}

bool GameplayStateEntity::IsDayOpen(std::int64_t day) const {
  return DailyChallengeState.ChallengeDay == day || std::ranges::count(OtherDays, day, &StateEntity::ChallengeDay) > 0;
}

std::int64_t GameplayStateEntity::LastOpenDay() const {
  if (DailyChallengeState.ChallengeDay != 0 || OtherDays.empty()) return DailyChallengeState.ChallengeDay;
  // TurnToDay appends the day being left, so the back is the latest.
  return OtherDays.back().ChallengeDay;
}

void GameplayStateEntity::RestoreState(const StateEntity& copy, bool isDailyChallenge) {
  (isDailyChallenge ? DailyChallengeState : GameplayState) = copy.DeepCopy();
  SaveManager::SaveGameplayStateEntity();
}

}  // namespace quillon
