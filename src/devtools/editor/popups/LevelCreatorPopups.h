/*
 * Declares the smaller popups of the level editor and the manager that opens them. A popup lists
 * its controls in Members and the handlers of its own buttons in Actions, on top of those of
 * BasePopup, so a new control or handler belongs in these lists too. Initialize gets a popup ready
 * to be shown, and SetUpSample, where there is one, calls it with made-up content. The manager
 * also opens the save popup, which has a header of its own.
 */
#pragma once
#include "devtools/editor/StageMoves.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

/// Sums up a level: its kinds of tile, and for each stage its faces and how many of them come to a tile.
class LevelDetailsPopup : public BasePopup {
  using Self = LevelDetailsPopup;

 public:
  // Initialize writes these as whole texts. ObstacleText gets the counts of the tile kinds, plain
  // tiles included.
  Ref<Text> ObstacleText, StackText, ItemText, MatchText, LevelTypeText, DurationText;
  using Members =
      Fields<BasePopup::Members, Field<&Self::ObstacleText>, Field<&Self::StackText>, Field<&Self::ItemText>,
             Field<&Self::MatchText>, Field<&Self::LevelTypeText>, Field<&Self::DurationText>>;

  std::string GetName() const override { return "level_creator_level_details"; }
  // Only reads the level and keeps no reference to it, so the level needn't outlive the popup.
  void Initialize(const LevelCreateData& level);
  void SetUpSample() override;
};

/// Tells what keeps a level from being saved.
class LevelCreatorErrorPopup : public BasePopup {
 public:
  Ref<Text> ErrorText;
  using Members = Fields<BasePopup::Members, Field<&LevelCreatorErrorPopup::ErrorText>>;

  std::string GetName() const override { return "level_creator_error"; }
  void Initialize(std::string text) { ErrorText->SetContent(std::move(text)); }
  // The sample ends in a space as the real text does: the save popup puts one behind each finding.
  void SetUpSample() override { Initialize("Stage 2 tile count not divisible by 3. "); }
};

/// Moves or swaps stages between saved levels. No level has to be open for it.
class LevelCreatorMovePopup : public BasePopup {
  using Self = LevelCreatorMovePopup;

 public:
  // Level and stage are read as numbers, the group is passed on as the text that stands there.
  Ref<InputField> LevelInput1, StageInput1, GroupInput1;  ///< from
  Ref<InputField> LevelInput2, StageInput2, GroupInput2;  ///< to
  using Members =
      Fields<BasePopup::Members, Field<&Self::LevelInput1>, Field<&Self::StageInput1>, Field<&Self::GroupInput1>,
             Field<&Self::LevelInput2>, Field<&Self::StageInput2>, Field<&Self::GroupInput2>>;

  std::string GetName() const override { return "level_creator_move"; }
  void Initialize() { LevelInput1->Focus(); }

  // Nobody waits for the task. Carry turns failures into warnings itself, so its result needn't be
  // looked at.
  void ClickActionMoveSave() { Carry(&MoveStage, "The phase is moved."); }
  void ClickActionSwapSave() { Carry(&SwapStages, "The phases are swapped."); }
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickActionMoveSave>, Method<&Self::ClickActionSwapSave>>;

 private:
  // Serves both buttons, which differ only in the function and in the words for success. change
  // gets the address to take from first, and what it answers is described behind those words.
  Task<> Carry(Task<std::string> (*change)(StageAddress, StageAddress), std::string success);
};

/// Opens the level editor's popups.
class LevelCreatorPopupManager : public PopupManager,
                                 public IEventReceiver<SceneLevelCreatorEvents::ClickActionOpenSavePopup>,
                                 public IEventReceiver<SceneLevelCreatorEvents::ClickActionDetails>,
                                 public IEventReceiver<SceneLevelCreatorEvents::OpenCreatorErrorPopup>,
                                 public IEventReceiver<SceneLevelCreatorEvents::OpenCreatorMovePopup> {
  void OnEvent(SceneLevelCreatorEvents::ClickActionOpenSavePopup e) override;
  void OnEvent(SceneLevelCreatorEvents::ClickActionDetails e) override;
  void OnEvent(SceneLevelCreatorEvents::OpenCreatorErrorPopup e) override;
  void OnEvent(SceneLevelCreatorEvents::OpenCreatorMovePopup) override;
};

}  // namespace quillon
