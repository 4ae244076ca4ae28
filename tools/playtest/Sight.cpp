/*
 * Reads off the current scene what a player could touch and read at this moment, and hands it out
 * as lists of targets, texts and tiles. Targets and texts come from a draw list gathered anew at
 * each call, in which later entries lie in front of earlier ones, so being hidden is judged
 * against what follows. Each thing's bounds are first turned into the screen pixels that show.
 * Tiles and the tray are asked of the gameplay scene instead, and are empty while there is none.
 * No state is kept between calls, so a result describes only the moment of its call.
 */
#include "playtest/Sight.h"

#include <algorithm>
#include <optional>
#include <set>

#include "engine/draw/DrawList.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon::Sight {
namespace {

/// Its path, in which active neighbours of one name are told apart by their numbers.
std::string PathOf(const Object& object) {
  // The number is the count reached when the loop meets the object itself, so it starts at 1: the
  // second of three active "Row" is "Row#2", and a lone one stays "Row". Numbers shift as soon as
  // an earlier neighbour is switched off or dies.
  int count = 0, number = 0;
  for (const Object* neighbour : object.Parent() ? object.Parent()->Children() : World::Roots()) {
    if (neighbour->IsActive() && !neighbour->IsDying() && neighbour->Name() == object.Name()) count++;
    if (neighbour == &object) number = count;
  }
  const std::string name = count > 1 ? JoinText(object.Name(), "#", number) : object.Name();
  return object.Parent() ? JoinText(PathOf(*object.Parent()), "/", name) : name;
}

/// The pixels that a box in a thing's own units takes on the screen, as far as they show.
Rect ShownPart(const DrawList::Entry& entry, const Rect& box) {
  const Affine& world = entry.What->Place().World();
  Rect pixels;
  const auto corners = TextCharacter::CornersOf(box);
  for (const Vec2& corner : corners) {
    const Vec2 point = View::ToScreen(world * corner);
    const Rect dot{point.x, point.y, 0, 0};
    // The first corner starts the box, so that the default rectangle adds nothing to it. For a
    // turned thing this is the upright box around it, larger than the thing itself.
    pixels = &corner == corners.data() ? dot : pixels.Union(dot);
  }
  const Vec2 screen = View::ScreenSize();
  const PixelRect& clip = entry.Clip;
  // The clip counts its rows from the top, the screen points from the bottom. On a screen 1280
  // high, a clip whose bottom is at 300 begins at y = 980.
  const Rect allowed{float(clip.Left), screen.y - float(clip.Bottom), float(clip.Width()), float(clip.Height())};
  return pixels.Intersection(allowed).Intersection({0, 0, screen.x, screen.y});
}

// Fingers.

bool TakesFingers(const Component* component) {
  return component->IsActive() &&
         (dynamic_cast<const TakesClick*>(component) || dynamic_cast<const TakesPress*>(component) ||
          dynamic_cast<const TakesDrag*>(component));
}

// Climbs from what was hit to the nearest object with an active component for fingers. One whose
// components are all switched off lets the finger through to its parent. Null if nobody up to the
// root takes it.
Object* TakerOf(Object* hit) {
  while (hit && std::ranges::none_of(hit->Components(), TakesFingers)) hit = hit->Parent();
  return hit;
}

// A MorvelButton decides for itself, but needs the engine's Button beside it. What takes fingers
// without being a button answers too.
bool Answers(const Object& taker) {
  const MorvelButton* ours = taker.Get<MorvelButton>();
  const Button* engines = taker.Get<Button>();
  return ours ? engines && ours->IsClickable() : !engines || engines->IsClickable;
}

/// A piece of the screen that catches fingers, and who gets them, if anybody does.
struct Patch {
  Rect Pixels;
  Object* Taker;
};

/// A point of the first patch, near its middle if possible, where none of the others is in the way.
std::optional<Vec2> FindOpenPoint(std::span<const Patch> patches) {
  // Tried from the middle outwards, up to 81 points. In a patch at x = 100 and 200 wide, the first
  // are at x = 200, 170 and 230.
  constexpr float shares[] = {0.5f, 0.35f, 0.65f, 0.2f, 0.8f, 0.1f, 0.9f, 0.02f, 0.98f};
  const Patch& own = patches.front();
  for (float up : shares) {
    for (float across : shares) {
      const Vec2 point{own.Pixels.x + own.Pixels.width * across, own.Pixels.y + own.Pixels.height * up};
      auto isInTheWay = [&](const Patch& other) { return other.Taker != own.Taker && other.Pixels.Contains(point); };
      // Patches of the same taker don't count as obstacles, but those without a taker do. The
      // boxes are compared first, and the pointer's own hit test has the last word.
      if (std::ranges::none_of(patches, isInTheWay) && TakerOf(Pointer::ObjectAt(point)) == own.Taker) return point;
    }
  }
  return {};
}

// Eyes.

float OpacityOf(const DrawList::Entry& entry) { return entry.Alpha * entry.What->Tint.a; }

/// Whether it is a picture that nothing shows through, and lies over all of those pixels.
bool Hides(const DrawList::Entry& entry, const Rect& pixels) {
  const auto* image = dynamic_cast<const Image*>(entry.What);
  if (!image || OpacityOf(entry) < 0.99f) return false;
  const Rect own = ShownPart(entry, image->LocalBounds());
  // Half a pixel less on each side, so that rounding at the edges doesn't make a covered text
  // count as seen. The pixels must be at least 1 wide and high, which `Writings` sees to.
  const Rect inner{pixels.x + 0.5f, pixels.y + 0.5f, pixels.width - 1, pixels.height - 1};
  if (!own.Contains(inner.Low()) || !own.Contains(inner.High())) return false;
  if (!image->Sprite) return true;
  const PixelView& picture = image->Sprite->Pixels;
  // The middle pixel stands for the whole picture: its top byte, the alpha, must be full.
  return image->TakesTaps && picture.Pixels && picture.Row(picture.Height / 2)[picture.Width / 2] >> 24 == 0xFF;
}

// An ellipsis that is among the laid out letters but not in the content was put there for lack of
// room. Otherwise the sizes decide, in the text's own units: in a box 200 wide, letters 202 wide
// still fit and 203 do not.
bool IsCut(Text& text, std::string_view words) {
  constexpr float slack = 2;
  constexpr std::string_view ellipsis = "…";
  if (words.find(ellipsis) != words.npos && text.Content().find(ellipsis) == std::string::npos) return true;
  if (!text.Place().HasRect()) return false;
  const Rect room = text.Place().LocalRect(), taken = text.Letters().Bounds();
  // A single line may be higher than its box: most of that is empty.
  return (room.width > 0 && taken.width > room.width + slack) ||
         (room.height > 0 && text.Letters().LineCount() > 1 && taken.height > room.height + slack);
}

// Tiles.

std::string FaceOf(const TileItem& tile) {
  const SpriteRef face = tile.TileImageNew->Face;
  // A name without a slash stays whole, as `npos + 1` is 0.
  return face ? face->Name.substr(face->Name.rfind('/') + 1) : "";
}

Vec2 MiddleOf(const TileItem& tile) { return View::ToScreen(tile.Place().Position().Flat()); }

/// Whether one of its four cells lies under no other tile.
bool Shows(const TileItem& tile) {
  const GridData& own = tile.TileItemData->GridData;
  // A tile takes two by two cells. One at (4, 6) is hidden by uppers at (3, 6) and (5, 6)
  // together, while one at (5, 7) alone covers just a single cell of it.
  for (int cell = 0; cell < 4; cell++) {
    auto hidesIt = [x = own.X + cell % 2, y = own.Y + cell / 2](const Ref<TileItem>& upper) {
      const GridData& place = upper->TileItemData->GridData;
      return (x == place.X || x == place.X + 1) && (y == place.Y || y == place.Y + 1);
    };
    if (std::ranges::none_of(tile.ParentTiles, hidesIt)) return true;
  }
  return false;
}

}  // namespace

// Lists each taker once, with a point where a finger reaches it, even if it wouldn't answer now.
std::vector<Target> Targets() {
  DrawList list;
  list.Gather();
  std::vector<Patch> patches;
  for (const DrawList::Entry& entry : list.Entries()) {
    if (!entry.TakesTaps) continue;
    const Rect pixels = ShownPart(entry, entry.What->LocalBounds());
    if (pixels.width >= 1 && pixels.height >= 1) patches.push_back({pixels, TakerOf(&entry.What->Owner())});
  }

  std::vector<Target> targets;
  // Null counts as found from the start: patches that nobody takes fingers for become no target,
  // yet stay in the list and block what is behind them.
  std::set<const Object*> found{nullptr};
  for (std::size_t i = 0; i < patches.size(); i++) {
    Object* taker = patches[i].Taker;
    if (found.contains(taker)) continue;
    // Only patches from this one on can be in front of it. If no point is open, the taker stays
    // unfound and a later patch of it gets its chance.
    if (const std::optional<Vec2> point = FindOpenPoint(std::span(patches).subspan(i))) {
      found.insert(taker);
      targets.push_back({PathOf(*taker), *point, Answers(*taker), taker});
    }
  }
  return targets;
}

std::vector<Writing> Writings() {
  DrawList list;
  list.Gather();
  const std::span<const DrawList::Entry> entries = list.Entries();
  std::vector<Writing> writings;
  for (std::size_t i = 0; i < entries.size(); i++) {
    auto* text = dynamic_cast<Text*>(entries[i].What);
    if (!text || OpacityOf(entries[i]) < 0.05f) continue;
    std::string words;
    // Taken from the letters as laid out, not from the content, so an added ellipsis is in the
    // words and `IsCut` can notice it.
    for (const TextCharacter& character : text->Letters().Characters()) AppendCharacter(words, character.Code);
    const Rect pixels = ShownPart(entries[i], text->Letters().Bounds());
    if (IsBlank(words) || pixels.width < 1 || pixels.height < 1) continue;
    // One picture has to cover the text entirely. A text covered in part, or by several pictures
    // only together, still counts as seen.
    if (std::ranges::any_of(entries.subspan(i + 1), [&](const auto& front) { return Hides(front, pixels); })) continue;
    writings.push_back({PathOf(text->Owner()), words, IsCut(*text, words)});
  }
  return writings;
}

std::vector<Tile> Tiles() {
  std::vector<Tile> tiles;
  const GameplayScene* scene = GameplayScene::Instance();
  for (const Ref<TileItem>& tile : scene ? scene->TilesInPlay() : TileList()) {
    if (!Shows(*tile)) continue;
    Tile& seen = tiles.emplace_back(FaceOf(*tile), MiddleOf(*tile));
    // A tile that shows but has something here is partly covered by the tiles at these points.
    for (const Ref<TileItem>& upper : tile->ParentTiles) seen.Under.push_back(MiddleOf(*upper));
  }
  // Brings equal faces next to each other. The order among them is not fixed.
  std::ranges::sort(tiles, {}, &Tile::Face);
  return tiles;
}

std::vector<std::string> Tray() {
  std::vector<std::string> faces;
  const GameplayScene* scene = GameplayScene::Instance();
  for (const Ref<TileItem>& tile : scene ? scene->HeldTiles() : TileList()) {
    // Tiles already caught up in a match are left out, so there can be fewer faces than held
    // tiles. The rest keep the scene's order.
    if (!tile->PreMatching && !tile->Matching) faces.push_back(FaceOf(*tile));
  }
  return faces;
}

}  // namespace quillon::Sight
