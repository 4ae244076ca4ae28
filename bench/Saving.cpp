// What a tap in a level costs the main thread for keeping the board: its text is noted at once, packed by a worker, and
// stored once a second.
#include <memory>

#include "Measure.h"
#include "PlainBoard.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/GameplayStateEntity.h"
#include "engine/Run.h"
#include "engine/system/Folders.h"
#include "program/GameController.h"

namespace quillon {
namespace {

// Layers divides the ten columns evenly, so each column of tiles lies on a single layer.
constexpr int Tiles = 150, Layers = 5;

class OurGame {
 public:
  OurGame() : run_(Surroundings()) {
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    auto levels = std::make_shared<VeskLevelConfig>(VeskLevelConfig::LocalDefault());
    levels->KillSaveEnable = true;
    VeskClient::SetFeatureValue(Features::KeyLevelConfig, levels);

    Object& object = Object::Make("GameController");
    game_ = &object.Add<GameController>();
    game_->SaveManager = object.Add<SaveManager>();
    game_->GameplayStateEntity = std::make_shared<GameplayStateEntity>();
    *level_ = LevelCreateData::Instantiate(1, 1, std::vector{Layers});
    for (int i = 0; i < Tiles; ++i) {
      // Ten columns two units apart and fifteen rows give each tile a position of its own. Tile 37
      // gets X 14, Y 3, Layer 3 and ItemId 5.
      TileItemData tile{
          .GridData = {.X = i % 10 * 2, .Y = i / 10}, .Layer = 1 + i % Layers, .Phase = 1, .ItemId = i % 16};
      level_->AddTileItem(std::make_shared<TileItemData>(tile));
      // The tray holds separate copies of tiles 0 to 4 under their numbers as text, so the level
      // still has all 150.
      if (i < 5) tray_.push_back({std::to_string(i), std::make_shared<TileItemData>(tile), {}});
    }
  }

  void Tap() {
    game_->GameplayStateEntity->GameplayState.SetLevelState(level_, tray_, {{"4", 10}, {"3", 9}}, 0, false);
  }
  // Raises the tick of a second and then steps a single frame of 1/60 second, so nobody has to
  // wait for a real second.
  void PassSecond() {
    EventBus<CommonEvents::UpdateTickSecond>::Raise({});
    run_.Step(1 / 60.);
  }

 private:
  static RunSurroundings Surroundings() {
    RunSurroundings surroundings;
    surroundings.Assets = Folders::Assets();
    return surroundings;
  }

  Run run_;
  GameController* game_;
  std::shared_ptr<LevelCreateData> level_ = std::make_shared<LevelCreateData>();
  std::vector<GameplayStateEntity::HeldTile> tray_;
};

}  // namespace

Measure MeasureSaving() {
  // The lambdas outlive this function, so each holds a share of its board.
  auto ours = std::make_shared<OurGame>();
  auto plain = std::make_shared<PlainBoard>();
  return {0.15,
          [ours] {
            // Runs before the clock starts, so the cost of the tick and the frame stays out of the
            // tap's time.
            ours->PassSecond();
            return TimeOf([&] { ours->Tap(); });
          },
          [plain, frame = 0]() mutable { return TimeOf([&] { plain->Show(frame++); }); }};
}

}  // namespace quillon
