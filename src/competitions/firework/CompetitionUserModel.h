#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "features/FeatureEntity.h"
#include "framework/lists/LoopListBank.h"

namespace quillon {

/// One line of a competition's standings.
struct CompetitionUserModel : BaseRecycleScrollModel {
  static constexpr std::int32_t PlaceholderRank = 101;

  std::optional<std::string> display_name;  ///< none for a line that only takes room
  std::int32_t currency = 0;
  std::int32_t picture = 0;
  std::int32_t rank = 0;  ///< from 1
  bool isSelf = false;
  // Of its list's sprites.
  std::int32_t backgroundIndex = 0;
  std::int32_t chestIndex = 0;
  std::optional<FeatureRewardModel> reward;

  explicit CompetitionUserModel(std::int32_t place) : rank(place) {}
  bool IsVisible() const { return rank != PlaceholderRank; }

  /// For competitors who are in order. The prize may be none.
  static std::vector<CompetitionUserModel> Rows(const std::vector<BotUserProfileData::BotUserProfile>& standings,
                                                const std::string& ownName, const FeatureRewardModel* prize);
};

}  // namespace quillon
