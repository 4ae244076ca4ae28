#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "data/levels/GridData.h"
#include "engine/core/Fields.h"

namespace quillon {

/// A step of the tutorial: when it comes, and how it points at things.
struct TutorialStepData {
  std::int32_t Index = 0;
  std::int32_t PreRequisiteIndex = 0;
  std::int32_t TutorialStepLevel = 0;
  std::int32_t TutorialStepLevelGroupB = 0;
  bool Force = false;
  bool ActivateExtraBackground = false;
  float BackgroundAlpha = 0;
  std::int32_t NumberOfTextBlocks = 0;
  Direction ArrowPointDirection = Direction::Down;
  bool ContinueToNextStep = false;

  using Members = Fields<Field<&TutorialStepData::Index>, Field<&TutorialStepData::PreRequisiteIndex>,
                         Field<&TutorialStepData::TutorialStepLevel>, Field<&TutorialStepData::TutorialStepLevelGroupB>,
                         Field<&TutorialStepData::Force>, Field<&TutorialStepData::ActivateExtraBackground>,
                         Field<&TutorialStepData::BackgroundAlpha>, Field<&TutorialStepData::NumberOfTextBlocks>,
                         Field<&TutorialStepData::ArrowPointDirection>, Field<&TutorialStepData::ContinueToNextStep>>;

  /// At which level the player's group sees it.
  std::int32_t GetLevelGroupAB() const;
  /// Nothing in this game calls it.
  std::int32_t CompareTo(const TutorialStepData& other) const { return Index - other.Index; }
};

/// All steps. Others ask for them by place: 0 to 41, then 100 to 103. The first 42 are never taken: they count as done
/// from the start on.
struct TutorialGeneralData {
  std::vector<std::shared_ptr<TutorialStepData>> TutorialStepDataList;

  using Members = Fields<Field<&TutorialGeneralData::TutorialStepDataList>>;
};

}  // namespace quillon
