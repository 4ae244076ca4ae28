#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "config/models/rewards/MetaEpisodeRewardData.h"
#include "config/models/shop/VeskShopConfig.h"
#include "data/records/Limits.h"

namespace quillon {

/// One stretch of levels that share a chest.
struct LevelChestModel {
  std::int32_t Level = 0;
  std::int32_t Interval = 0;  ///< a chest comes after so many levels
  std::int32_t LastLevel = 0;
  std::int32_t UnlockedBackgroundIndex = 0;
  FeatureRewardModel Reward;

  using Members = Fields<Field<&LevelChestModel::Level>, CountField<&LevelChestModel::Interval>,
                         CountField<&LevelChestModel::LastLevel>, Field<&LevelChestModel::UnlockedBackgroundIndex>,
                         Field<&LevelChestModel::Reward>>;
};

/// The chest that fills with each level won.
struct VeskLevelChestConfig {
  bool IsDefault = false;
  std::int32_t ShowLevel = 0;
  std::int32_t DefaultLikeReward = 0;           ///< nobody reads it
  std::vector<LevelChestModel> LevelChestList;  ///< by their levels

  using Members =
      Fields<Field<&VeskLevelChestConfig::IsDefault>, CountField<&VeskLevelChestConfig::ShowLevel>,
             CountField<&VeskLevelChestConfig::DefaultLikeReward>, Field<&VeskLevelChestConfig::LevelChestList>>;
  std::string_view DefaultResource() const { return "default_level_chest_config"; }
};

/// The chests at the ends of episodes.
struct VeskEpisodeConfig {
  bool IsDefault = false;
  std::shared_ptr<MetaEpisodeRewardData> EpisodeRewardData;

  using Members = Fields<Field<&VeskEpisodeConfig::IsDefault>, Field<&VeskEpisodeConfig::EpisodeRewardData>>;
  std::string_view DefaultResource() const { return "default_episode_config"; }
};

/// What is balanced together: chests, episodes and the shop. All of it is attached when the configuration is activated.
struct VeskBalanceConfig {
  std::string Group;  ///< nobody reads it
  std::shared_ptr<VeskLevelChestConfig> LevelChestConfig;
  std::shared_ptr<VeskEpisodeConfig> EpisodeConfig;
  std::shared_ptr<VeskShopConfig> ShopConfig;

  using Members = Fields<Field<&VeskBalanceConfig::Group>, Field<&VeskBalanceConfig::LevelChestConfig>,
                         Field<&VeskBalanceConfig::EpisodeConfig>, Field<&VeskBalanceConfig::ShopConfig>>;

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskBalanceConfig> GetBalanceConfig();
};

}  // namespace quillon
