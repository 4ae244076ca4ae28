#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace quillon {
class Object;
}

/// What a player makes of the screen: where a finger can go, and what there is to read.
namespace quillon::Sight {

struct Target {
  std::string Path;
  Vec2 Point;    ///< where a finger reaches it, in pixels from the bottom left
  bool Answers;  ///< it isn't switched off, nor waits for input to come free
  Ref<Object> Taker;
};
/// All that takes a press, a click or a drag and isn't covered, from the back to the front.
std::vector<Target> Targets();

struct Writing {
  std::string Path;
  std::string Words;  ///< without their markup
  bool IsCut;         ///< they don't fit their place
};
/// All texts that can be seen, from the back to the front.
std::vector<Writing> Writings();

/// A tile of the level in play that shows, if only by a corner.
struct Tile {
  std::string Face;
  Vec2 Point;               ///< its middle, in pixels from the bottom left
  std::vector<Vec2> Under;  ///< the middles of those that lie on it; a free one has none
};
/// Those on the board, by their faces.
std::vector<Tile> Tiles();
/// The faces in the tray, from left to right.
std::vector<std::string> Tray();

/// Those that a path means: the one that has it, else those that end in its whole names, else in its letters.
template <class Thing>
std::vector<Thing> Named(const std::vector<Thing>& things, std::string_view path) {
  std::vector<Thing> whole, byNames, byLetters;
  for (const Thing& thing : things) {
    if (path.empty() || !thing.Path.ends_with(path)) continue;
    const std::size_t rest = thing.Path.size() - path.size();
    (rest == 0 ? whole : thing.Path[rest - 1] == '/' ? byNames : byLetters).push_back(thing);
  }
  return !whole.empty() ? whole : !byNames.empty() ? byNames : byLetters;
}

}  // namespace quillon::Sight
