#pragma once
#include <string>
#include <vector>

#include "Album.h"
#include "Design.h"
#include "engine/core/Random.h"

namespace quillon {

/// Puts shapes together in many ways, for a certain level. Most of what it thinks of is too large, too flat or too
/// dark; the hunt picks from it.
class Inventor {
 public:
  enum class Kind {
    Relief,      ///< a picture in thin lines on a mound
    Silhouette,  ///< a picture as the foot of a pile, with a ridge on top
    Letter,
    Ornament,   ///< the foot of a pile
    Pyramid,    ///< with towers at its corners
    Ring,       ///< around a pile
    Bridge,     ///< over twin piles
    Quarters,   ///< four piles, and one that holds them together
    Terraces,   ///< rows of piles
    Stairs,     ///< that climb to a pile from all sides
    Lines,      ///< of tiles that half cover each other, and open one at a time
    Colonnade,  ///< upright lines side by side
    Poster,     ///< a wide picture, as a treat
    Number,     ///< the level's own, for milestones
  };

  Inventor(int level, const Shapes& shapes, const Album& album, std::uint64_t seed);

  /// The kinds take turns, so that neighbours differ.
  Kind KindInTurn() const;
  /// One to try when a kind has found nothing: a picture for a picture, and a building for a building.
  Kind AnotherKind(Kind kind);
  static bool IsPicture(Kind kind);
  std::vector<Part> Invent(Kind kind);

 private:
  /// Puts lines of tiles below the pile, where nothing shows of them. They come to light last and open one at a time,
  /// so that the second half asks something too.
  void AddRoots();
  void AddRelief();
  void AddLetter();
  void AddSilhouette();
  void AddSurroundings();
  void AddPyramid();
  void AddRing();
  void AddBridge();
  void AddQuarters();
  void AddTerraces();
  void AddRow(int height, int y, bool isTwice);
  void AddStairs();
  void AddLines();
  void AddColonnade();
  void AddNumber();
  void AddCorners(int size);

  /// So many tiles that hide half of each other, with their middle so many cells below that of the board.
  void AddColumn(int tiles, int x, int y, int lean);
  /// Some pile that takes up so many tiles.
  Part Heap(int width, int height);
  /// Adds a part so many cells off the middle, and its images on the other side and, with `AddFour`, above.
  void AddPair(Part part, int x, int y);
  void AddFour(Part part, int x, int y);

  std::string Draw(const std::vector<std::string>& names);
  int Between(int lowest, int highest) { return random_.Int(lowest, highest + 1); }
  bool OneIn(int count) { return random_.Int(0, count) == 0; }
  /// Faces are known best by their upper halves.
  Ends AnyEnds() { return OneIn(2) ? Ends::Lower : Ends::InTurns; }
  int AnyFullness() { return 20 * Between(1, 5); }

  const int level_;
  const Shapes& shapes_;
  const Album& album_;
  Random random_;
  std::vector<std::string> letters_, lineDrawings_, silhouettes_, posters_;

  // The level in the making. Its size in tiles is also how many cells it reaches from the middle.
  int width_ = 0, height_ = 0;
  std::vector<Part> parts_;
};

}  // namespace quillon
