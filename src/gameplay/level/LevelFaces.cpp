/*
 * Decides which picture stands for each number on the board, spreads the numbers over the tiles,
 * and shows the result. Dealing gathers the tiles' numbers, takes the saved faces or chooses new
 * ones, writes the dealt numbers back into the level and saves the faces. Reading a saved board
 * skips the dealing and only swaps pictures that the catalogue lacks. Showing comes last, and
 * finds each tile's face by its number.
 */
#include "gameplay/level/LevelFaces.h"

#include <algorithm>

#include "data/persistence/SaveManager.h"

namespace quillon {

/// The tile set may be another one than when the board was left, and have fewer faces. What it lacks is shown by faces
/// that don't lie on the board.
static void ReplaceMissingFaces(std::vector<ChosenFace>& faces, const TileData& catalogue) {
  std::vector<ChosenFace> spare;
  for (const TileData::TileSetData& set : catalogue.TileSets) {
    for (std::int32_t index = 0; index < std::ssize(set.TileSetItems); index++) {
      const bool isShown = std::ranges::any_of(
          faces, [&](const ChosenFace& face) { return face.SetId == set.TileSetId && face.SetIndex == index; });
      // In a set of three items where the faces use 0 and 2, only index 1 becomes spare.
      if (!isShown) spare.push_back({set.TileSetId, index});
    }
  }
  for (ChosenFace& face : faces) {
    if (PictureOf(catalogue, face) || spare.empty()) continue;
    // Only the picture is replaced. The number stays, since the tiles refer to it, and taking the
    // spare off the list keeps two faces from getting the same one.
    face = {spare.back().SetId, spare.back().SetIndex, face.ItemId};
    spare.pop_back();
  }
}

std::vector<ChosenFace> ReadLevelFaces(const GameplayStateEntity::StateEntity& saved, const TileData& catalogue) {
  std::vector<ChosenFace> faces;
  if (!saved.SavedSprites) return faces;
  for (const auto& sprite : *saved.SavedSprites) {
    faces.push_back({sprite.TileSetId, sprite.SpriteIndex, sprite.AssignedId});
  }
  ReplaceMissingFaces(faces, catalogue);
  return faces;
}

std::vector<ChosenFace> DealLevelFaces(LevelCreateData& level, const TileData& catalogue,
                                       GameplayStateEntity::StateEntity& saved, std::int32_t difficulty,
                                       Random& random) {
  const PhaseData& phase = *level.GetCurrentPhaseData();
  std::vector<std::int32_t> itemIds;
  for (const LayerData& layer : phase.Layers) {
    for (const auto& tile : layer.TileItems) itemIds.push_back(tile->ItemId);
  }
  const std::vector<ChosenFace> own =
      level.UseCustomItemIds ? FindOwnFaces(catalogue, itemIds) : std::vector<ChosenFace>();
  std::vector<ChosenFace> faces = saved.IsSet ? ReadLevelFaces(saved, catalogue) : std::vector<ChosenFace>();
  // This also covers a saved board that has no faces noted.
  if (faces.empty()) faces = ChooseFaces(level, catalogue, own, difficulty, random);
  // The search runs over the list as it grows, so a number that is already there, or that comes
  // twice in `own`, is not added again.
  std::ranges::copy_if(own, std::back_inserter(faces), [&](const ChosenFace& face) {
    return std::ranges::find(faces, face.ItemId, &ChosenFace::ItemId) == faces.end();
  });

  std::vector<std::int32_t> numbers;
  for (const ChosenFace& face : faces) numbers.push_back(face.ItemId);
  DealFaces(BoardLayout(phase), itemIds, numbers,
            level.UseCustomItemIds ? FirstTriple::Anywhere : FirstTriple::Reachable, random);
  // This walks the layers and tiles in the same order in which `itemIds` was gathered; the two
  // loops must stay alike, or numbers land on the wrong tiles.
  auto itemId = itemIds.begin();
  for (const LayerData& layer : phase.Layers) {
    for (const auto& tile : layer.TileItems) tile->ItemId = *itemId++;
  }

  saved.SavedSprites.emplace();
  for (const ChosenFace& face : faces) saved.SavedSprites->push_back({face.SetId, face.SetIndex, face.ItemId});
  SaveManager::SaveGameplayStateEntity();
  return faces;
}

void ShowFaces(const TileList& tiles, std::span<const ChosenFace> faces, const TileData& catalogue) {
  for (const Ref<TileItem>& tile : tiles) {
    const auto face = std::ranges::find(faces, tile->ItemId(), &ChosenFace::ItemId);
    // A tile whose number has no face gets an empty sprite but keeps its number.
    tile->SetSprite(face == faces.end() ? SpriteRef() : PictureOf(catalogue, *face), tile->ItemId());
  }
}

}  // namespace quillon
