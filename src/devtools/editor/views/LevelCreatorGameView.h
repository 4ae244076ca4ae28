#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/controls/Toggle.h"
#include "events/CommonEvents.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/widgets/GameView.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

class LevelCreatorBottomView;

/// Tells which level, phase and layer are edited and how many tiles they have, and leads to the others. On the last
/// layer of the last phase it offers to save.
class LevelCreatorTopView : public Component {
 public:
  Ref<Text> LevelText, PhaseText, LayerText, TotalTileCount;
  Ref<MorvelButton> PrevPhaseButton, NextPhaseButton, PrevLayerButton, NextLayerButton, SaveButton;
  using Self = LevelCreatorTopView;
  using Members = Fields<Field<&Self::LevelText>, Field<&Self::PhaseText>, Field<&Self::LayerText>,
                         Field<&Self::TotalTileCount>, Field<&Self::PrevPhaseButton>, Field<&Self::NextPhaseButton>,
                         Field<&Self::PrevLayerButton>, Field<&Self::NextLayerButton>, Field<&Self::SaveButton>>;

  void UpdateUI(std::shared_ptr<LevelCreateData> level);
  void Reset();

  void ClickActionPrevPhase();
  void ClickActionNextPhase();
  void ClickActionPrevLayer();
  void ClickActionNextLayer();
  void ClickActionSaveLevel();
  using Actions = Methods<Method<&Self::ClickActionPrevPhase>, Method<&Self::ClickActionNextPhase>,
                          Method<&Self::ClickActionPrevLayer>, Method<&Self::ClickActionNextLayer>,
                          Method<&Self::ClickActionSaveLevel>>;

 private:
  std::shared_ptr<LevelCreateData> levelCreateData_;
};

/// The switches for what the board shows. They follow what the editor sets, and hold for tiles that come into sight.
/// A face or a kind that is given is always shown.
class LevelCreatorMiddleView : public MorvelSubscriber,
                               public IEventReceiver<SceneLevelCreatorEvents::ShowDisplayToggled>,
                               public IEventReceiver<SceneLevelCreatorEvents::LevelDataUpdate>,
                               public IEventReceiver<SceneLevelCreatorEvents::SetSelectedTileId>,
                               public IEventReceiver<SceneLevelCreatorEvents::SetSelectedTileType>,
                               public IEventReceiver<CommonEvents::TileGenerated> {
 public:
  Ref<Toggle> UpLayersShowToggle, ObstaclesShowToggle, TilesShowToggle, LayerNoToggle;
  using Self = LevelCreatorMiddleView;
  using Members = Fields<Field<&Self::UpLayersShowToggle>, Field<&Self::ObstaclesShowToggle>,
                         Field<&Self::TilesShowToggle>, Field<&Self::LayerNoToggle>>;

  void OnToggleShowValueChanged();
  using Actions = Methods<Method<&Self::OnToggleShowValueChanged>>;

  void OnStep() override;

 private:
  void OnEvent(SceneLevelCreatorEvents::ShowDisplayToggled e) override;
  void OnEvent(SceneLevelCreatorEvents::LevelDataUpdate) override { areTilesNew_ = true; }
  void OnEvent(CommonEvents::TileGenerated) override { areTilesNew_ = true; }
  void OnEvent(SceneLevelCreatorEvents::SetSelectedTileId) override { TilesShowToggle->SetOn(true); }
  void OnEvent(SceneLevelCreatorEvents::SetSelectedTileType) override { ObstaclesShowToggle->SetOn(true); }

  bool areTilesNew_ = false;
};

/// Tells how the phase that is edited stands, before a save can find fault with it.
class PhaseGlance : public Component {
 public:
  Ref<Text> Words;
  using Members = Fields<Field<&PhaseGlance::Words>>;

  void OnStep() override;
};

/// The level editor's desk. It changes between the controls that begin a level and those that edit it.
class LevelCreatorGameView : public GameView,
                             public IEventReceiver<SceneLevelCreatorEvents::ClickActionInitialize>,
                             public IEventReceiver<SceneLevelCreatorEvents::LevelDataUpdate>,
                             public IEventReceiver<CommonEvents::TileGenerated>,
                             public IEventReceiver<CommonEvents::TileRemoved>,
                             public IEventReceiver<CommonEvents::ResetScene> {
 public:
  Ref<quillon::LevelCreatorTopView> LevelCreatorTopView;
  Ref<quillon::LevelCreatorBottomView> LevelCreatorBottomView;
  using Members = Fields<GameView::Members, Field<&LevelCreatorGameView::LevelCreatorTopView>,
                         Field<&LevelCreatorGameView::LevelCreatorBottomView>>;

  void ShowStartControls();

  void OnCreated() override;

 private:
  void OnEvent(SceneLevelCreatorEvents::ClickActionInitialize) override;
  void OnEvent(SceneLevelCreatorEvents::LevelDataUpdate e) override;
  void OnEvent(CommonEvents::TileGenerated) override { LevelCreatorTopView->UpdateUI(levelCreateData_); }
  void OnEvent(CommonEvents::TileRemoved) override { LevelCreatorTopView->UpdateUI(levelCreateData_); }
  void OnEvent(CommonEvents::ResetScene) override;

  std::shared_ptr<LevelCreateData> levelCreateData_;
};

/// Moves its camera so far back that the whole of a desk is seen, whatever shape the window has.
class DeskCamera : public Component {
 public:
  Vec2 Desk;  ///< its size, in units of the world
  using Members = Fields<Field<&DeskCamera::Desk>>;

  void OnStep() override;
};

}  // namespace quillon
