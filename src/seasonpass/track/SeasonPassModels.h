#pragma once

#include "config/models/events/SeasonPassJsonData.h"
#include "engine/core/Ref.h"
#include "framework/lists/LoopListBank.h"

namespace quillon {

class SeasonPassMainPopupCustom;

enum class SeasonPassTemplateIndex : std::int32_t { FirstRow, PhaseItem, Bank };

/// What one row of the track shows.
struct SeasonPassModel : BaseRecycleScrollModel {
  SeasonPassPhaseData PhaseData;
  bool IsFreePhase = false;
  std::int32_t Index = 0;  ///< −1 for the row of titles, 0 for the free phase; nobody reads it
};

/// What all rows share.
struct ParentSeasonPassModel : IParentRecycleScrollModel {
  Ref<SeasonPassMainPopupCustom> seasonPassMainPopupCustom;
  bool IsAnimateLockIcon = false;  ///< the gold pass was just bought; the rows go by a note of their own
};

/// Makes the rows of a season's track.
struct SeasonPassModelFactory {
  static std::shared_ptr<SeasonPassModel> GetSeasonPassModel(const SeasonPassPhaseData& phaseData, std::int32_t index);
  /// The row of titles, or that of the bank.
  static std::shared_ptr<SeasonPassModel> GetSeasonPassModel(std::int32_t index);
  /// Titles, the free phase and all others, so that phase p stands in row p + 1. The bank isn't among them.
  static RecycleScrollModels CreateScrollUIModels(const SeasonPassJsonData& jsonData);
  static std::shared_ptr<ParentSeasonPassModel> CreateScrollParentUIModel(Ref<SeasonPassMainPopupCustom> mainPopup,
                                                                          bool purchaseSuccess);
};

}  // namespace quillon
