/*
 * Decides which faces a level shows and puts them on its tiles. FindOwnFaces reads the fixed ones
 * from the item ids that tiles already carry. ChooseFaces takes these, counts how many more are
 * wanted, draws them from the sets and sorts both kinds into one list. DealFaces then walks such a
 * list and writes its ids to the tiles that still have none. Nothing is kept between calls except
 * the state of the Random passed in, so an added or dropped draw changes the ones after it.
 */
#include "gameplay/rules/Faces.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace quillon {
namespace {

/// Takes out one of the first `choice` tiles.
std::uint16_t Draw(std::vector<std::uint16_t>& tiles, int choice, Random& random) {
  // The min keeps the draw inside a list that has become shorter than `choice`. The list must not
  // be empty, since the drawn place is read at once.
  const auto drawn = tiles.begin() + random.Int(0, std::min(choice, static_cast<int>(tiles.size())));
  const std::uint16_t tile = *drawn;
  tiles.erase(drawn);
  return tile;
}

}  // namespace

SpriteRef PictureOf(const TileData& catalogue, const ChosenFace& face) {
  const auto set = std::ranges::find(catalogue.TileSets, face.SetId, &TileData::TileSetData::TileSetId);
  // Both ends are checked before the cast below, where a negative index would turn into a huge
  // one.
  const bool exists =
      set != catalogue.TileSets.end() && face.SetIndex >= 0 && face.SetIndex < std::ssize(set->TileSetItems);
  return exists ? set->TileSetItems[std::size_t(face.SetIndex)].TileSetItemSprite : SpriteRef();
}

std::vector<ChosenFace> FindOwnFaces(const TileData& catalogue, std::span<const std::int32_t> itemIds) {
  constexpr std::int32_t highestOwn = 999;
  const auto& fixed = catalogue.GuaranteedTileSetData;
  // One entry without a picture is enough to drop the whole list, even if no tile here uses that
  // entry.
  const bool isSound = std::ranges::all_of(
      fixed, [&](const auto& face) { return bool(PictureOf(catalogue, {face.TileSetId, face.TileIndex})); });
  if (!isSound) return {};
  std::vector<ChosenFace> own;
  for (std::int32_t id : itemIds) {
    // Id 1 stands for the first entry. With 12 entries, 1 to 12 count and 13 is passed over. Ids
    // above 999 never count, however long the list is, because DrawFaces gives out numbers above
    // 1000 itself.
    if (id < 1 || id > std::min<std::int64_t>(highestOwn, std::ssize(fixed))) continue;
    const auto& face = fixed[std::size_t(id) - 1];
    if (std::ranges::find(own, id, &ChosenFace::ItemId) == own.end()) {
      own.push_back({face.TileSetId, face.TileIndex, id});
    }
  }
  // In the order of the catalogue.
  std::ranges::sort(own, {}, [&](const ChosenFace& face) {
    return std::pair(std::ranges::find(catalogue.TileSets, face.SetId, &TileData::TileSetData::TileSetId),
                     face.SetIndex);
  });
  return own;
}

std::vector<ChosenFace> ChooseFaces(const LevelCreateData& level, const TileData& catalogue,
                                    std::span<const ChosenFace> own, std::int32_t difficulty, Random& random) {
  const std::int32_t number = level.LevelData ? level.LevelData->Level : 1;
  const std::int32_t count = CountFaces(level, static_cast<std::int32_t>(own.size()), difficulty);
  // The fixed faces go in twice: DrawFaces needs their ids to avoid giving one out again, and
  // SortFaces joins them to the drawn ones.
  return SortFaces(DrawFaces(count, FindUnlockedFaces(catalogue, number, own), own, random), own);
}

std::vector<FaceSet> FindUnlockedFaces(const TileData& catalogue, std::int32_t level, std::span<const ChosenFace> own) {
  auto isOwn = [&](SpriteRef picture) {
    return std::ranges::any_of(own, [&](const ChosenFace& face) { return PictureOf(catalogue, face) == picture; });
  };
  std::vector<FaceSet> sets;
  for (const TileData::TileSetData& set : catalogue.TileSets) {
    if (level < set.TileSetUnlockLevel && own.empty()) continue;
    FaceSet& unlocked = sets.emplace_back(set.TileSetId);
    for (std::size_t i = 0; i < set.TileSetItems.size(); i++) {
      const TileData::TileSetItemData& item = set.TileSetItems[i];
      // Pictures are compared, not set and index, so a face with the same picture in another set
      // is left out too.
      if (item.TileSetItemUnlockLevel <= level && !isOwn(item.TileSetItemSprite)) {
        unlocked.Faces.push_back(std::int32_t(i));
      }
    }
  }
  return sets;
}

std::int32_t CountFaces(const LevelCreateData& level, std::int32_t ownFaces, std::int32_t difficulty) {
  // Phases count from 1 and are clamped to the list: with counts {6, 9}, phase 5 asks for 9 and
  // phase 0 for 6.
  const std::vector<std::int32_t>& counts = level.TotalItemCounts;
  std::int64_t asked = 1;  // levels from outside may ask for anything
  if (!counts.empty())
    asked = counts[std::size_t(std::clamp<std::int64_t>(level.CurrentPhase, 1, std::ssize(counts))) - 1];
  // Two tiles each of three faces never fill the tray: to help by more would only make a dull board.
  constexpr std::int64_t fewestWithHelp = 3;
  // Asked for 5 with difficulty -4, the change is max(-4, -2) = -2, which leaves 3. Asked for 2,
  // it is 0, so help takes nothing away. A positive difficulty is added in full.
  const std::int64_t change = std::max<std::int64_t>(difficulty, std::min<std::int64_t>(0, fewestWithHelp - asked));
  const std::int64_t wanted = asked - ownFaces + change;
  const std::int32_t triples = level.GetTotalTileDataCount() / 3;
  const auto count = static_cast<std::int32_t>(std::clamp<std::int64_t>(wanted, 0, triples + 1));
  // Fixed faces alone may be enough, so 0 is allowed beside them. Without any, one must be drawn,
  // as DealFaces refuses an empty list.
  return count == 0 && ownFaces == 0 ? 1 : count;
}

std::vector<ChosenFace> DrawFaces(std::int32_t count, std::span<const FaceSet> sets, std::span<const ChosenFace> own,
                                  Random& random) {
  std::vector<FaceSet> left;
  std::ranges::copy_if(sets, std::back_inserter(left), [](const FaceSet& set) { return !set.Faces.empty(); });
  std::vector<ChosenFace> faces;
  // The turn below is taken modulo the number of sets, which must not be 0.
  if (left.empty()) return faces;
  const std::vector<FaceSet> all = left;

  for (std::int32_t i = 0; i < count; i++) {
    const std::size_t turn = std::size_t(i) % left.size();
    std::vector<std::int32_t>& choice = left[turn].Faces;
    if (choice.empty()) {
      Log::Warning("Item count is higher than the unlocked items. Please check the level data.");
      choice = all[turn].Faces;
    }
    const auto drawn = choice.begin() + random.Int(0, static_cast<std::int32_t>(choice.size()));
    // If a fixed face has id 2, the second face drawn gets 1002. Otherwise tiles of two different
    // faces would match.
    const bool isTaken = std::ranges::find(own, i + 1, &ChosenFace::ItemId) != own.end();
    faces.push_back({left[turn].SetId, *drawn, i + 1 + (isTaken ? 1000 : 0)});
    choice.erase(drawn);
  }
  return faces;
}

std::vector<ChosenFace> SortFaces(std::span<const ChosenFace> drawn, std::span<const ChosenFace> own) {
  std::vector<std::int32_t> sets;
  // Drawn from sets 7, 4, 7 with fixed faces in 4 and 9, the sets stand as 7, 4, 9.
  for (std::span<const ChosenFace> some : {drawn, own}) {
    for (const ChosenFace& face : some) {
      if (std::ranges::find(sets, face.SetId) == sets.end()) sets.push_back(face.SetId);
    }
  }
  std::vector<ChosenFace> faces;
  for (std::int32_t set : sets) {
    for (std::span<const ChosenFace> some : {drawn, own}) {
      std::ranges::copy_if(some, std::back_inserter(faces), [&](const ChosenFace& face) { return face.SetId == set; });
    }
  }
  return faces;
}

bool DealFaces(const BoardLayout& board, std::span<std::int32_t> itemIds, std::span<const std::int32_t> faces,
               FirstTriple first, Random& random) {
  // Free tiles come first, then lower layers before higher ones.
  std::vector<std::uint16_t> tiles;
  for (bool isCovered : {false, true}) {
    for (std::uint16_t tile : board.Order()) {
      if (itemIds[tile] < 1 && (board.CoverCounts()[tile] > 0) == isCovered) tiles.push_back(tile);
    }
  }
  if (tiles.empty()) return true;
  // Checked before the first id is written, so a refusal leaves `itemIds` as it was.
  if (tiles.size() % 3 != 0 || faces.empty()) {
    Log::Warning("Leftover tile count without ids after setting custom ids is not evenly divisible by 3.");
    return false;
  }

  for (std::size_t i = 0; !tiles.empty(); i++) {
    const bool isReachable = i == 0 && first == FirstTriple::Reachable;
    // Each draw takes a tile out, so 4, 3 and 2 choices keep a reachable triple within the first
    // four tiles of the list. Faces repeat in order: five triples of three faces get 0, 1, 2, 0,
    // 1.
    for (int choice : {4, 3, 2}) {
      itemIds[Draw(tiles, isReachable ? choice : static_cast<int>(tiles.size()), random)] = faces[i % faces.size()];
    }
  }
  return true;
}

}  // namespace quillon
