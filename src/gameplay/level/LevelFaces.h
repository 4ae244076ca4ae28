#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "data/records/GameplayStateEntity.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

/// Deals the faces of the phase in play: the numbers are written into the level's tiles, and what they stand for is
/// noted in the saved board. Gives back the faces. A phase whose board was saved already keeps the faces noted there.
std::vector<ChosenFace> DealLevelFaces(LevelCreateData& level, const TileData& catalogue,
                                       GameplayStateEntity::StateEntity& saved, std::int32_t difficulty,
                                       Random& random);

/// The faces that a saved board shows; it has its numbers already.
std::vector<ChosenFace> ReadLevelFaces(const GameplayStateEntity::StateEntity& saved, const TileData& catalogue);

void ShowFaces(const TileList& tiles, std::span<const ChosenFace> faces, const TileData& catalogue);

}  // namespace quillon
