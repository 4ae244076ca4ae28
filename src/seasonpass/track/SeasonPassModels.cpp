/*
 * Builds the rows that a season's track scrolls through, and the one model they share.
 * CreateScrollUIModels asks the phase overload for each phase; that one starts from the index-only
 * overload, then puts in the phase's own template and data. The index decides what a row becomes,
 * so −1 must be kept for the titles.
 */
#include "seasonpass/track/SeasonPassModels.h"

namespace quillon {

std::shared_ptr<SeasonPassModel> SeasonPassModelFactory::GetSeasonPassModel(std::int32_t index) {
  auto model = std::make_shared<SeasonPassModel>();
  model->UIModelObjectIndex =
      std::int32_t(index == -1 ? SeasonPassTemplateIndex::FirstRow : SeasonPassTemplateIndex::Bank);
  model->Index = index;
  return model;
}

std::shared_ptr<SeasonPassModel> SeasonPassModelFactory::GetSeasonPassModel(const SeasonPassPhaseData& phaseData,
                                                                            std::int32_t index) {
  auto model = GetSeasonPassModel(index);
  // The titles keep their template, and the phase data passed along is left unused.
  if (index == -1) return model;
  model->UIModelObjectIndex = std::int32_t(SeasonPassTemplateIndex::PhaseItem);
  model->PhaseData = phaseData;
  model->IsFreePhase = index == 0;
  return model;
}

RecycleScrollModels SeasonPassModelFactory::CreateScrollUIModels(const SeasonPassJsonData& jsonData) {
  auto rows = std::make_shared<RecycleScrollModels::element_type>();
  rows->push_back(GetSeasonPassModel(-1));
  rows->push_back(GetSeasonPassModel(jsonData.FreePhase, 0));
  std::int32_t index = 0;
  // ++index numbers these from 1, as 0 is the free phase: the third entry gets 3 and stands in row
  // 4.
  for (const SeasonPassPhaseData& phase : jsonData.Phases) rows->push_back(GetSeasonPassModel(phase, ++index));
  return rows;
}

std::shared_ptr<ParentSeasonPassModel> SeasonPassModelFactory::CreateScrollParentUIModel(
    Ref<SeasonPassMainPopupCustom> mainPopup, bool purchaseSuccess) {
  auto model = std::make_shared<ParentSeasonPassModel>();
  model->seasonPassMainPopupCustom = mainPopup;
  model->IsAnimateLockIcon = purchaseSuccess;
  return model;
}

}  // namespace quillon
