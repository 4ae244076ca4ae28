#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Shapes.h"
#include "data/levels/LevelCreateData.h"
#include "gameplay/rules/BoardLayout.h"

namespace quillon {

/// Which end of a column lies open.
enum class Ends { None, Upper, Lower, InTurns };

/// One shape of a level, written as "cat:2^1_1~0,1%60@-6,8<".
struct Part {
  std::string Shape;
  int Layers = 1;            ///< :2  how thick it is
  int Rise = 0;              ///< ^1  further layers on top, each a little smaller
  int Skirt = 0;             ///< _1  further layers below, each a little larger
  int LeanX = 0, LeanY = 0;  ///< ~0,1  its layers are all alike, and each lies so many cells off the one above
  Ends OnTop = Ends::None;   ///< /1  columns of half-overlapping tiles, each of which covers the next
  int Fullness = 100;        ///< %60  how much of what lies hidden in it is there
  int X = 0, Y = 0;          ///< @-6,8  cells from the middle of the board
  bool IsMirrored = false;   ///< <
};

/// What a level is made from, written as "12 8 disc-12x14 heart:2": its number, how many faces it shows, and its parts,
/// the lowest first. Hard levels have a ! behind the faces, the hardest two.
struct Design {
  int Level = 1;
  int Faces = 3;
  LevelData::LevelType Type = LevelData::LevelType::Default;
  std::vector<Part> Parts;
};

/// Throws std::runtime_error that names the line if a design can't be understood.
std::vector<Design> ReadDesigns(std::string_view text);
std::string WriteDesign(const Design& design);

LevelCreateData MakeLevel(const Design& design, const Shapes& shapes);
/// Only where its tiles lie, which is quicker.
BoardLayout LayOut(const Design& design, const Shapes& shapes);

}  // namespace quillon
