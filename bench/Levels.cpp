// Levels from their text to records, and the rules of the board.
#include <simdjson.h>

#include <memory>
#include <stdexcept>

#include "Measure.h"
#include "data/levels/LevelCreateBundleData.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "gameplay/rules/Board.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

Measure MeasureJsonRecords() {
  // The file is read once, before the rounds, so the disk isn't part of what is timed. A file that
  // can't be read and an empty one both end in the exception below.
  const auto file = Folders::Built() / "levels" / "LevelBundle20.json";
  auto text = std::make_shared<std::string>(ReadWholeFile(file).value_or(""));
  if (text->empty()) throw std::runtime_error(file.string() + " is missing");
  auto parser = std::make_shared<simdjson::dom::parser>();
  return {5,
          [text] {
            // Declared outside the timed work, so that destroying the records doesn't count.
            std::optional<LevelCreateBundleData> bundle;
            return TimeOf([&] { bundle = FromJson<LevelCreateBundleData>(*text); });
          },
          [text, parser] {
            // The parser is kept between rounds and can reuse its buffers. It stops at a parsed
            // document and fills no records, while ours does, hence the goal of 5.
            return TimeOf([&] {
              if (parser->parse(*text).error()) throw std::runtime_error("the plain program can't read the bundle");
            });
          }};
}

namespace {

struct PlainTile {
  std::int32_t X, Y, Layer, ItemId, Type;
};

constexpr int Boards = 100, TilesPerBoard = 150, Columns = 6, Rows = 5;

/// Five layers of thirty tiles, each half a tile off the one below.
Board DealBoard(Random& random) {
  std::vector<BoardLayout::Place> places;
  for (std::int32_t i = 0; i < TilesPerBoard; i++) {
    // Tile 100 is in layer 3, column 4 and row 1, which gives the place (9, 3) in layer 4, as
    // layers are counted from 1 there.
    const std::int32_t layer = i / (Columns * Rows), column = i % Columns, row = i / Columns % Rows;
    places.push_back({2 * column + layer % 2, 2 * row + layer % 2, layer + 1});
  }
  auto layout = std::make_shared<BoardLayout>(places);
  std::vector<std::int32_t> ids(TilesPerBoard), faces(16);
  for (std::int32_t i = 0; i < std::ssize(faces); i++) faces[std::size_t(i)] = i + 1;
  DealFaces(*layout, ids, faces, FirstTriple::Reachable, random);
  return {layout, ids};
}

}  // namespace

Measure MeasureRulesTaps() {
  // The fixed seed deals the same boards in every run of the program. The generator is shared with
  // the rounds and goes on from there, so the taps differ from round to round.
  auto random = std::make_shared<Random>(1);
  std::vector<Board> boards;
  for (int i = 0; i < Boards; i++) boards.push_back(DealBoard(*random));
  return {3,
          [boards, random] {
            // Playing uses the boards up, so each round plays copies, made before the clock
            // starts.
            std::vector<Board> played = boards;
            int taps = 0;
            const double time = TimeOf([&] {
              for (Board& board : played) {
                for (; board.Result() == ResultType::None; taps++) {
                  const auto free = board.FreeTiles();
                  board.Take(free[std::size_t(random->Int(0, std::int32_t(free.size())))]);
                }
              }
            });
            // Games end after different numbers of taps, so the time is given for one tap.
            return time / taps;
          },
          [tiles = std::vector<PlainTile>(TilesPerBoard)] {
            // A single copy of 150 small records is too short to time, so the average of many is
            // taken. The target keeps its memory, so only the first copy has to allocate.
            constexpr int Times = 10000;
            std::vector<PlainTile> copy;
            volatile std::int32_t seen = 0;  // so that no copy can be left out
            return TimeOf([&] {
                     for (int i = 0; i < Times; i++) {
                       copy = tiles;
                       seen = copy[std::size_t(seen)].ItemId;
                     }
                   }) /
                   Times;
          }};
}

}  // namespace quillon
