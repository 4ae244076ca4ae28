#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Random.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

class Board;

// Three ways to play one deal without boosters. Faces are numbered from 1 and lie on three tiles each, or six, or nine
// …

struct Deal {
  std::shared_ptr<const BoardLayout> Layout;
  std::vector<std::int32_t> ItemIds;
  std::vector<ChosenFace> Faces;
  std::size_t InTray = 0;  ///< so many of the first tiles were taken already; only `FindWay` looks at it
};

/// Takes a free tile whose face is in the tray, else any. True if the level is won.
bool PlayCarelessly(const Deal& deal, Random& random);
/// Weighs the tray against all that lies free.
bool PlayCarefully(const Deal& deal, Random& random);
/// How many taps the ending of his game has: from there on a triple always lies open, and nothing can go wrong any
/// more. None if he loses.
std::optional<int> CountEnding(const Deal& deal, Random& random);
/// One move of his: the tile that he takes next.
int ChooseCarefully(const Board& board, Random& random);
/// Knows the faces of covered tiles too and looks for a way through. Gives the taps that win, or none if it found none.
std::vector<std::uint16_t> FindWay(const Deal& deal);

}  // namespace quillon
