/*
 * Deals one level over and over and sums up how simulated players fare. The constructor fixes
 * layout and ids once; DealFrom then makes a deal from a seed alone, and the figures run over
 * consecutive seeds. Each game gets a generator of its own with the seed of its deal, so the same
 * arguments give the same figures. The number of deals has to be above zero, because PercentWonBy,
 * PercentIdle and Ask divide by it.
 */
#include "Trial.h"

#include <algorithm>
#include <stdexcept>

#include "data/levels/LevelProblems.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "gameplay/rules/Board.h"

namespace quillon {

// Read at the first call and kept. If reading throws, the next call tries again.
const TileData& FaceCatalogue() {
  static const TileData catalogue = [] {
    Art::Open(Folders::Built() / "quillon.atlas");
    const std::filesystem::path file = Folders::Assets() / "tuning" / "TileData.json";
    auto read = FromJson<TileData>(ReadWholeFile(file).value_or(""));
    if (!read) throw std::runtime_error(file.string() + ": there are no faces in it");
    return *std::move(read);
  }();
  return catalogue;
}

Trial::Trial(const LevelCreateData& level) {
  if (!IsPlayable(level)) throw std::runtime_error("it can't be played; check tells why");
  // Only the last phase is kept, which makes it number 1 from here on.
  level_ = LevelCreateData(level, Stages::LastOnly);
  level_.CurrentPhase = 1;
  const PhaseData& phase = *level_.GetPhaseData(1);
  layout_ = std::make_shared<BoardLayout>(phase);
  for (const auto& tile : level_.GetAllTileDataList()) ownIds_.push_back(tile->ItemId);
  if (level_.UseCustomItemIds) ownFaces_ = FindOwnFaces(FaceCatalogue(), ownIds_);
}

Deal Trial::DealFrom(std::uint64_t seed) const {
  Random random(seed);
  // Faces are chosen before they are dealt, both from one generator; another order of draws would
  // give other deals for the same seed.
  Deal deal{layout_, ownIds_, ChooseFaces(level_, FaceCatalogue(), ownFaces_, 0, random)};
  std::vector<std::int32_t> ids;
  for (const ChosenFace& face : deal.Faces) ids.push_back(face.ItemId);
  const FirstTriple first = level_.UseCustomItemIds ? FirstTriple::Anywhere : FirstTriple::Reachable;
  DealFaces(*layout_, deal.ItemIds, ids, first, random);
  return deal;
}

bool Trial::IsWonBy(PlayStyle style, std::uint64_t seed) const {
  const Deal deal = DealFrom(seed);
  Random random(seed);
  switch (style) {
    case PlayStyle::Careless:
      return PlayCarelessly(deal, random);
    case PlayStyle::Careful:
      return WatchCarefully(deal, random).IsWon;
    case PlayStyle::Thinking:
      return PlayThinking(deal, random);
    case PlayStyle::Searching:
      break;
  }
  Board board(deal.Layout, deal.ItemIds);
  // The way is played out under the rules rather than believed. An empty way leaves the board
  // unfinished, so the deal counts as not won.
  for (std::uint16_t tile : FindWay(deal)) {
    if (!board.Take(tile)) throw std::logic_error("the search found a way that the rules forbid");
  }
  return board.Result() == ResultType::Win;
}

int Trial::PercentWonBy(PlayStyle style, int deals, std::uint64_t seed) const {
  if (std::ranges::count_if(ownIds_, [](std::int32_t id) { return id < 1; }) % 3 != 0) {
    throw std::runtime_error("its tiles don't come out in threes");
  }
  int wins = 0;
  for (std::uint64_t i = seed; i < seed + std::uint64_t(deals); i++) wins += IsWonBy(style, i);
  // Rounds to the nearest: 2 wins in 3 deals give (200 + 1) / 3 = 67.
  return (wins * 100 + deals / 2) / deals;
}

int Trial::PercentEnding(int deals, std::uint64_t seed) const {
  int taps = 0, wins = 0;
  for (std::uint64_t i = seed; i < seed + std::uint64_t(deals); i++) {
    Random random(i);
    const CarefulGame game = WatchCarefully(DealFrom(i), random);
    if (game.IsWon) taps += game.Ending, wins++;
  }
  // Two wins on 90 tiles with 20 and 25 such taps give 4500 / 180 = 25. Lost deals stay out of
  // both sums.
  return wins == 0 ? 0 : taps * 100 / (wins * layout_->Count());
}

int Trial::PercentIdle(int deals, std::uint64_t seed) const {
  int idle = 0;
  for (std::uint64_t i = seed; i < seed + std::uint64_t(deals); i++) {
    Random random(i);
    idle += IsIdle(DealFrom(i), random);
  }
  return idle * 100 / deals;
}

Questions Trial::Ask(int deals, std::uint64_t seed) const {
  constexpr int many = 5;
  int idle = 0, first = 0, last = 0, coasting = 0, tight = 0, stops = 0, row = 0, held = 0;
  for (std::uint64_t i = seed; i < seed + std::uint64_t(deals); i++) {
    Random random(i);
    const TidyGame game = WatchTidying(DealFrom(i), random);
    idle += game.FirstStop >= 50, first += game.FirstStop, last += game.LastStop;
    // LastStop passes over stops at which the tray could no longer fill, so a late but harmless
    // one still counts as coasting.
    coasting += game.LastStop < 50, tight += game.LateInTray >= many;
    stops += game.Stops, row += game.LongestRow, held += game.MostInTray;
  }
  const auto games = float(deals);
  return {.Idle = idle * 100 / deals,
          .FirstStop = first / deals,
          .LastStop = last / deals,
          .Coasting = coasting * 100 / deals,
          .Tight = tight * 100 / deals,
          .Stops = float(stops) / games,
          .LongestRow = float(row) / games,
          .MostInTray = float(held) / games};
}

}  // namespace quillon
