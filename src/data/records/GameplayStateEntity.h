#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/levels/LevelCreateData.h"
#include "engine/core/Fields.h"
#include "engine/core/Math.h"

namespace quillon {

/// The boards that were left in the middle of a level, so that the player can go on with them.
struct GameplayStateEntity {
  struct TileItemState {
    std::shared_ptr<quillon::TileItemData> TileItemData;
    Vec3 InitialPosition;  ///< on the board; nobody reads it

    using Members = Fields<Field<&TileItemState::TileItemData>, Field<&TileItemState::InitialPosition>>;
  };
  /// Which face a number stands for.
  struct SavedSprite {
    std::int32_t TileSetId = 0;
    std::int32_t SpriteIndex = 0;
    std::int32_t AssignedId = 0;

    using Members =
        Fields<Field<&SavedSprite::TileSetId>, Field<&SavedSprite::SpriteIndex>, Field<&SavedSprite::AssignedId>>;
  };
  /// A move that can be taken back.
  struct LastMoveIndexSorting {
    std::int32_t Index = 0;    ///< of its tile in the tray
    std::int32_t Sorting = 0;  ///< the tile's place in the order of drawing on the board

    using Members = Fields<Field<&LastMoveIndexSorting::Index>, Field<&LastMoveIndexSorting::Sorting>>;
    bool operator==(const LastMoveIndexSorting&) const = default;
  };

  // What the board tells of itself.
  struct HeldTile {
    std::string Key;
    std::shared_ptr<quillon::TileItemData> Data;
    Vec3 InitialPosition;
  };
  struct Move {
    std::string Key;  ///< of the tile
    std::int32_t SortingOrder = 0;
  };

  struct StateEntity {
    bool IsSet = false;
    std::shared_ptr<LevelCreateData> StateData;  ///< the level with the tiles that are left on the board
    std::optional<std::vector<TileItemState>> HeldTileList;
    std::optional<std::vector<SavedSprite>> SavedSprites;
    std::int32_t PlayOnCounter = 0;
    std::optional<std::vector<LastMoveIndexSorting>> LastMoveIndexes;  ///< the oldest first
    bool HasExtraSlot = false;                                         ///< the tray's eighth slot was opened
    std::int32_t Fireworks = 0;                                        ///< that were collected on it
    std::int64_t CompetitionStartSeconds = 0;                          ///< of the competition for which they count
    bool HasLadderFallen = false;  ///< it was tapped while the ladder of fame ran, which sleeps
    /// Of the daily challenge: the day to which it belongs, as its first second since 1970. It is there before the
    /// board is laid out, as soon as the player has paid for the day.
    std::int64_t ChallengeDay = 0;

    using Members = Fields<Field<&StateEntity::IsSet, "is">, Field<&StateEntity::StateData, "sd">,
                           Field<&StateEntity::HeldTileList, "htl">, Field<&StateEntity::SavedSprites, "sim">,
                           Field<&StateEntity::PlayOnCounter, "pc">, Field<&StateEntity::LastMoveIndexes, "lmi">,
                           Field<&StateEntity::HasExtraSlot, "es">, Field<&StateEntity::Fireworks, "fw">,
                           Field<&StateEntity::CompetitionStartSeconds, "fcs">,
                           Field<&StateEntity::HasLadderFallen, "lf">, Field<&StateEntity::ChallengeDay, "cd">>;

    /// Notes the board as it is. `lastMoves` begins with the newest.
    void SetLevelState(std::shared_ptr<LevelCreateData> stateData, const std::vector<HeldTile>& heldTiles,
                       const std::vector<Move>& lastMoves, std::int32_t playOnCounter, bool hasExtraSlot);
    /// The moves whose tiles lie in the tray that was saved: older boards also counted a triple on its way out of it.
    std::vector<LastMoveIndexSorting> GetMovesToRestore() const;
    void ClearState();
    /// A copy to come back to, with tiles of its own, in which nothing was paid for yet.
    StateEntity DeepCopy() const;
    /// The first number for a face stays. Nothing in this game calls it.
    void AddToSpriteMap(std::int32_t setId, std::int32_t index, std::int32_t assignedId, bool save = false);
  };

  StateEntity GameplayState;
  StateEntity DailyChallengeState;
  std::vector<StateEntity> OtherDays;  ///< those of the daily challenge that were left for another day, the latest last

  using Members =
      Fields<Field<&GameplayStateEntity::GameplayState, "se">, Field<&GameplayStateEntity::DailyChallengeState, "dse">,
             Field<&GameplayStateEntity::OtherDays, "od">>;

  void RestoreState(const StateEntity& copy, bool isDailyChallenge);

  // Days of the daily challenge, each told by its first second.
  /// The player enters that day, and finds the board that he left there.
  void TurnToDay(std::int64_t day);
  /// He has entered it, and neither won nor lost it: he may go on.
  bool IsDayOpen(std::int64_t day) const;
  /// The one of these that he left last; 0 if there is none.
  std::int64_t LastOpenDay() const;
};

}  // namespace quillon
