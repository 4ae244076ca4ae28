/*
 * Keeps the editor's views in step with the level through events. LevelDataUpdate brings the
 * level's data, which the game view stores, writes to the top view and answers with the editing
 * face below. Tiles that come or go make the top view write its counts again from the stored data.
 * The middle view joins its four switches into one event and also follows that event when others
 * raise it. ResetScene drops the data and leads back to the start controls.
 */
#include "devtools/editor/views/LevelCreatorGameView.h"

#include "devtools/editor/DesignRules.h"
#include "devtools/editor/views/LevelCreatorBottomView.h"
#include "engine/draw/Camera.h"
#include "engine/draw/View.h"
#include "gameplay/board/GameSceneController.h"

namespace quillon {

// The top view.

void LevelCreatorTopView::UpdateUI(std::shared_ptr<LevelCreateData> level) {
  // The game view passes null when a tile comes or goes before the first LevelDataUpdate or after
  // a reset. The texts then stay as they are.
  if (!level) return;
  levelCreateData_ = level;
  const std::int32_t phase = level->CurrentPhase, phases = level->GetTotalPhaseCount();
  const std::int32_t layer = level->CurrentLayer, layers = level->GetTotalLayerCount(phase);
  LevelText->SetContent(JoinText("Level: ", level->LevelData->Level));
  PhaseText->SetContent(JoinText("Phase: ", phase, "/", phases));
  LayerText->SetContent(JoinText("Layer: ", layer, "/", layers));
  // The tiles of this layer over those of the whole phase: 12 here and 40 in all layers give
  // "Tile: 12/40".
  TotalTileCount->SetContent(JoinText("Tile: ", level->GetCurrentLayerData()->TileItems.size(), "/",
                                      TilesOf(*level->GetCurrentPhaseData()).size()));
  // Phases and layers count from 1. In phase 1 of 3 only the next button shows, in phase 3 only
  // the previous one, and with a single phase neither does.
  PrevPhaseButton->Owner().SetActive(phase != 1);
  NextPhaseButton->Owner().SetActive(phase != phases);
  PrevLayerButton->Owner().SetActive(layer != 1);
  NextLayerButton->Owner().SetActive(layer != layers);
  SaveButton->Owner().SetActive(level->IsLastLayerAndPhase());
}

void LevelCreatorTopView::Reset() {
  for (const auto& button : {PrevPhaseButton, NextPhaseButton, PrevLayerButton, NextLayerButton, SaveButton}) {
    button->Owner().SetActive(false);
  }
  for (const auto& text : {LevelText, PhaseText, LayerText, TotalTileCount}) text->SetContent("");
}

// The move is raised first, then an empty selection, since the selected tiles belong to the layer
// that is being left.
template <class Event>
static void GoElsewhere() {
  EventBus<Event>::Raise({});
  EventBus<SceneLevelCreatorEvents::TileSelected>::Raise({});
}

void LevelCreatorTopView::ClickActionPrevPhase() { GoElsewhere<SceneLevelCreatorEvents::ClickActionPrevPhase>(); }
void LevelCreatorTopView::ClickActionNextPhase() { GoElsewhere<SceneLevelCreatorEvents::ClickActionNextPhase>(); }
void LevelCreatorTopView::ClickActionPrevLayer() { GoElsewhere<SceneLevelCreatorEvents::ClickActionPrevLayer>(); }
void LevelCreatorTopView::ClickActionNextLayer() { GoElsewhere<SceneLevelCreatorEvents::ClickActionNextLayer>(); }

void LevelCreatorTopView::ClickActionSaveLevel() {
  EventBus<SceneLevelCreatorEvents::ClickActionOpenSavePopup>::Raise({levelCreateData_});
}

// The middle view.

void LevelCreatorMiddleView::OnToggleShowValueChanged() {
  EventBus<SceneLevelCreatorEvents::ShowDisplayToggled>::Raise({.UpLayers = UpLayersShowToggle->IsOn(),
                                                                .Obstacles = ObstaclesShowToggle->IsOn(),
                                                                .Tiles = TilesShowToggle->IsOn(),
                                                                .LayerNo = LayerNoToggle->IsOn()});
  EventBus<SceneLevelCreatorEvents::SyncTileDisplay>::Raise({});  // hidden tiles hear nothing
}

void LevelCreatorMiddleView::OnEvent(SceneLevelCreatorEvents::ShowDisplayToggled e) {
  // This view receives the event that it raises itself. Setting the toggles with notice would
  // raise it again from here, with some toggles not yet set.
  UpLayersShowToggle->SetWithoutNotice(e.UpLayers);
  ObstaclesShowToggle->SetWithoutNotice(e.Obstacles);
  TilesShowToggle->SetWithoutNotice(e.Tiles);
  LayerNoToggle->SetWithoutNotice(e.LayerNo);
}

void LevelCreatorMiddleView::OnStep() {
  // However many tiles appear before a step, the switches are announced once: 30 new tiles set the
  // same flag 30 times.
  if (std::exchange(areTilesNew_, false)) OnToggleShowValueChanged();
}

// The desk.

void PhaseGlance::OnStep() {
  const LevelCreateData* level = GameSceneController::CurrentLevelData->get();
  Words->SetContent(level ? DescribePhase(*level->GetCurrentPhaseData())
                          : "Open a level by its number. Then draw a new one, or load what the game has.");
}

void LevelCreatorGameView::OnCreated() {
  GameView::OnCreated();
  Initialize();
  ShowStartControls();
}

void LevelCreatorGameView::ShowStartControls() {
  LevelCreatorTopView->Owner().SetActive(false);
  LevelCreatorBottomView->UpdateUI(LevelCreatorBottomView::Face::Start);
}

void LevelCreatorGameView::OnEvent(SceneLevelCreatorEvents::ClickActionInitialize) {
  // The top view is shown before it has anything to tell; LevelDataUpdate fills it.
  LevelCreatorTopView->Owner().SetActive(true);
  LevelCreatorBottomView->UpdateUI(LevelCreatorBottomView::Face::Editing);
}

void LevelCreatorGameView::OnEvent(SceneLevelCreatorEvents::LevelDataUpdate e) {
  levelCreateData_ = e.LevelCreateData;
  LevelCreatorTopView->UpdateUI(levelCreateData_);
  LevelCreatorBottomView->UpdateUI(LevelCreatorBottomView::Face::Editing);
}

void LevelCreatorGameView::OnEvent(CommonEvents::ResetScene) {
  // Dropped first, so that a tile event from here on finds null and cannot write the old level's
  // counts again.
  levelCreateData_ = nullptr;
  LevelCreatorBottomView->Reset();
  LevelCreatorTopView->Reset();
  ShowStartControls();
}

void DeskCamera::OnStep() {
  const Vec2 window = View::ScreenSize();
  // Size is half the height that is seen. For a desk of 16 by 10, a window of 1600 by 800 needs
  // max(10, 8) / 2 = 5, and a square one needs max(10, 16) / 2 = 8.
  Owner().Get<Camera>()->Size = std::max(Desk.y, Desk.x * window.y / window.x) / 2;
}

}  // namespace quillon
