// The real board while a lot of tiles fly, beside a plain loop that shows the same pictures at the same places.
#include <memory>

#include "GameInWindow.h"
#include "Measure.h"
#include "PlainScene.h"
#include "data/Game.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ScaledPictures.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {
namespace {

constexpr std::int32_t Layers = 3, Columns = 10, Rows = 10;
constexpr std::size_t FlyingTiles = 20;
constexpr int RecordedFrames = 60;

// Each flying tile goes back and forth between two places for as long as frames are shown, so the
// load doesn't die down while rounds are timed.
class FullBoard {
 public:
  FullBoard() {
    const Game* player = nullptr;
    // The condition also sets player, which is why it can be used once the wait is over. It waits
    // for the level data too, since the level's number is read from there just below.
    game_.ShowUntil([&] { return (player = Game::Instance()) && player->SaveManager->LoadedData.LevelCreateData; });
    auto& level = player->SaveManager->LoadedData.LevelCreateData;
    // The reference points into the save itself, so this puts the full board in place of the
    // stored level. It has to happen before home is left, because the game starts from that data.
    level = FullLevel(level->LevelData->Level);
    game_.LeaveHome();
    game_.ShowUntil([] { return *GameplayScene::IsStarted; });
    const TileList tiles = player->TileGenerator->GetTileItemsOfCurrentPhase();
    if (tiles.size() != Layers * Columns * Rows) throw std::runtime_error("the board isn't full");
    // The check above makes sure that there are 300 tiles, so taking the last 20 can't reach past
    // the start of the list.
    for (const Ref<TileItem>& tile : std::span(tiles).last(FlyingTiles)) {
      flights_.push_back({tile, tile->Place().Position(), tile->Place().Position() + Vec3{-2, -4, 0}});
    }
  }

  void ShowFrame() {
    for (Flight& flight : flights_) {
      TileAnimationHolder& tile = *flight.Tile->AnimationHolder;
      // A tile under way is left alone. One that has arrived is sent to To, and the swap then
      // makes its starting place the next goal.
      if (tile.GetMoveTween().IsActive()) continue;
      tile.Move(flight.To, TileAnimationHolder::MoveType::Undo);
      std::swap(flight.From, flight.To);
    }
    game_.ShowFrame();
  }

 private:
  struct Flight {
    Ref<TileItem> Tile;
    Vec3 From, To;
  };

  static std::shared_ptr<LevelCreateData> FullLevel(std::int32_t number) {
    auto level = std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(number, 1, std::vector{Layers}));
    level->TotalItemCounts = {16};
    for (std::int32_t i = 0; i < Layers * Columns * Rows; ++i) {
      // For i = 134 this gives layer 1, column 4 and row 3, so the tile lies at X 9 and Y 7. Odd
      // layers are shifted by one, which is half a tile, as columns and rows are two apart.
      const std::int32_t layer = i / (Columns * Rows), column = i % Columns, row = i / Columns % Rows;
      const TileItemData tile{
          .GridData = {.X = 2 * column + layer % 2, .Y = 2 * row + layer % 2}, .Layer = layer + 1, .Phase = 1};
      level->AddTileItem(std::make_shared<TileItemData>(tile));
    }
    return level;
  }

  GameInWindow game_;
  std::vector<Flight> flights_;
};

}  // namespace

Measure MeasureBoardFrame() {
  auto ours = std::make_shared<FullBoard>();
  auto plain = std::make_shared<PlainScene>();
  DrawList list;
  ScaledPictures pictures;
  std::vector<DrawItem> items;
  for (int frame = 0; frame < RecordedFrames; ++frame) {
    // The recording plays on the same board that is timed later, so that one goes on from where
    // the recording ended while the plain scene starts over at its first frame.
    ours->ShowFrame();
    pictures.BeginFrame();
    items.clear();
    list.Gather();
    list.Draw(pictures, items);
    plain->AddFrame(items);
  }
  return {1, [ours] { return TimeOf([&] { ours->ShowFrame(); }); },
          [plain, frame = 0]() mutable { return TimeOf([&] { plain->Show(frame++); }); }};
}

}  // namespace quillon
