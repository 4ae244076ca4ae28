#pragma once
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// The settings of a level, asked for before it is saved. It checks the level, and asks the editor to save it only if
/// it finds nothing.
class ItemTypePopup : public BasePopup {
  using Self = ItemTypePopup;

 public:
  Ref<InputField> TotalItemInput, GuaranteedItemSetsInput, LevelCoinRewardInput, LevelSecondsInput;
  Ref<InputField> VersionStringInput, ChronoIdInput, RandomChronoCount;
  Ref<Dropdown> TypeDropdown, EndTypeDropdown;
  Ref<Toggle> CostumIdsToggle, SetChronoRandomToggle;
  using Members =
      Fields<BasePopup::Members, Field<&Self::TotalItemInput>, Field<&Self::GuaranteedItemSetsInput>,
             Field<&Self::LevelCoinRewardInput>, Field<&Self::LevelSecondsInput>, Field<&Self::VersionStringInput>,
             Field<&Self::ChronoIdInput>, Field<&Self::RandomChronoCount>, Field<&Self::TypeDropdown>,
             Field<&Self::EndTypeDropdown>, Field<&Self::CostumIdsToggle>, Field<&Self::SetChronoRandomToggle>>;

  std::string GetName() const override { return "level_creator_item_type"; }
  void Initialize(std::shared_ptr<LevelCreateData> data);
  void SetUpSample() override;

  void ClickActionSaveLevel(bool playMode);
  void ClickActionDetails();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickActionSaveLevel>, Method<&Self::ClickActionDetails>>;

  void ClosePopupClick(bool checkMute) override;
  void OnStep() override;
  void OnDisabled() override;

 private:
  using Settings = SceneLevelCreatorEvents::ClickActionSaveLevel;
  LevelType ChosenType() const { return LevelType(TypeDropdown->Index()); }
  // What is typed. Each answers what the designer has to correct first; empty if nothing.
  std::string Read(Settings& settings) const;
  std::string ReadCounts(Settings& settings) const;
  std::string ReadSeconds(Settings& settings) const;

  std::shared_ptr<LevelCreateData> data_;
};

}  // namespace quillon
