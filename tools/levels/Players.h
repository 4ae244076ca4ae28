#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Random.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

class Board;

/// One deal of a level. Faces are numbered from 1 and lie on three tiles each, or six, or nine …
struct Deal {
  std::shared_ptr<const BoardLayout> Layout;
  std::vector<std::int32_t> ItemIds;
  std::vector<ChosenFace> Faces;
  std::size_t InTray = 0;  ///< so many of the first tiles were taken already; only `FindWay` looks at it
};

/// Who plays a deal, always without boosters.
enum class PlayStyle {
  Careless,   ///< takes a free tile whose face is in the tray, else any
  Careful,    ///< weighs the tray against all that lies free
  Thinking,   ///< sees the dark tiles too, and digs for what he needs
  Searching,  ///< knows also what is hidden, and looks for a way through
};

// True if the level is won.
bool PlayCarelessly(const Deal& deal, Random& random);
bool PlayThinking(const Deal& deal, Random& random);

/// The careful player's game. As long as a triple lies open, he only clears it away.
struct CarefulGame {
  bool IsWon = false;
  int Ending = 0;  ///< so many taps at the end, at each of which one lay open
};
CarefulGame WatchCarefully(const Deal& deal, Random& random);

/// A game of somebody who would rather not think: of the triples that lie open he clears the one that opens most, and
/// leaves another if he can. Where none lies open he has to stop, and dig for what he needs.
struct TidyGame {
  int Stops = 0;
  int FirstStop = 100;  ///< percent of the tiles that were gone by then
  int LastStop = 0;     ///< the same; near the end, where so few faces are left that nothing can go wrong, none counts
  int MostInTray = 0;
  int LongestRow = 0;  ///< the most taps in a row that asked nothing of him
  int LateInTray = 0;  ///< the most once half of the tiles were gone, and as long as something could go wrong
};
TidyGame WatchTidying(const Deal& deal, Random& random);
/// Whether he can do so until half of the tiles are gone.
bool IsIdle(const Deal& deal, Random& random);

// One move of theirs: the tile that they take next.
int ChooseCarefully(const Board& board, Random& random);
int ChooseThinking(const Deal& deal, const Board& board, Random& random);

/// The taps that win, or none if the search found none.
std::vector<std::uint16_t> FindWay(const Deal& deal);

}  // namespace quillon
