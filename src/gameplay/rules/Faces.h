#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "data/assets/TileData.h"
#include "data/levels/LevelCreateData.h"
#include "engine/core/Random.h"
#include "gameplay/rules/BoardLayout.h"

namespace quillon {

// Which faces a level shows and which tile gets which: chosen anew at every start. With one source of random numbers
// for both, a seed stands for one deal.

/// The faces of one tile set that the player has unlocked, by their places in it.
struct FaceSet {
  std::int32_t SetId = 0;
  std::vector<std::int32_t> Faces;
};

/// A face chosen for a level. Tiles match by the item id.
struct ChosenFace {
  std::int32_t SetId = 0;
  std::int32_t SetIndex = 0;
  std::int32_t ItemId = 0;

  friend bool operator==(const ChosenFace&, const ChosenFace&) = default;
};

/// None if the catalogue has no such face.
SpriteRef PictureOf(const TileData& catalogue, const ChosenFace& face);

/// The faces that the designer fixed for some of these tiles; their item ids tell which. None if the list of such faces
/// is damaged.
std::vector<ChosenFace> FindOwnFaces(const TileData& catalogue, std::span<const std::int32_t> itemIds);

/// The faces of the phase in play, in the order in which they are dealt. `difficulty` is added to their number.
std::vector<ChosenFace> ChooseFaces(const LevelCreateData& level, const TileData& catalogue,
                                    std::span<const ChosenFace> own, std::int32_t difficulty, Random& random);

/// Whether the first triple dealt lies where it can be reached soon.
enum class FirstTriple { Anywhere, Reachable };

/// Gives every tile without a face one of these, always to three tiles at a time. False, and nothing is dealt, if the
/// number of such tiles is no multiple of three.
bool DealFaces(const BoardLayout& board, std::span<std::int32_t> itemIds, std::span<const std::int32_t> faces,
               FirstTriple first, Random& random);

// The steps of `ChooseFaces`.

/// What a level may show: the unlocked faces of each unlocked set, without the designer's own.
std::vector<FaceSet> FindUnlockedFaces(const TileData& catalogue, std::int32_t level, std::span<const ChosenFace> own);

/// How many faces are drawn for the phase in play, beside the `ownFaces` of the designer. A negative difficulty leaves
/// three, if the level asks for so many.
std::int32_t CountFaces(const LevelCreateData& level, std::int32_t ownFaces = 0, std::int32_t difficulty = 0);

/// Draws faces from the sets in turn, none twice as long as there are others. They get the numbers 1, 2, 3 …, or 1000
/// more where a fixed face has that number.
std::vector<ChosenFace> DrawFaces(std::int32_t count, std::span<const FaceSet> sets, std::span<const ChosenFace> own,
                                  Random& random);

/// The order in which faces are dealt: those of a set together, sets as they were first drawn from, and a designer's
/// own behind the others of their set.
std::vector<ChosenFace> SortFaces(std::span<const ChosenFace> drawn, std::span<const ChosenFace> own);

}  // namespace quillon
