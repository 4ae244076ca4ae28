#pragma once
#include <cstdint>
#include <memory>

#include "data/records/shop/SeasonPassEntity.h"
#include "engine/core/Ref.h"

namespace quillon {

class SeasonPassButtonInner;
struct SeasonPassJsonData;
struct SeasonPassSeasonContent;
struct ShopSeasonPassPackage;
struct VeskSeasonPassItem;

/// The season that runs now: its phases, its art and the player's progress in it. There is one for the whole run, which
/// `SeasonKeeper` fills; all else in it but the icon counts only while it is `Available`.
struct ActiveSeason {
  bool Available = false;
  bool ShowEligible = false;  ///< only announced: no points, and nothing to buy
  std::shared_ptr<SeasonPassSeasonContent> ActiveSeasonContent;
  std::shared_ptr<SeasonPassJsonData> ActiveSeasonJsonData;
  std::shared_ptr<VeskSeasonPassItem> ActiveSeasonData;
  std::shared_ptr<quillon::SeasonPassItemEntity> SeasonPassItemEntity;
  std::shared_ptr<quillon::ShopSeasonPassPackage> ShopSeasonPassPackage;
  Ref<quillon::SeasonPassButtonInner> SeasonPassButtonInner;  ///< its icon at home; none before home is there

  std::int32_t CountUnclaimedRewards(WaitingPoints waiting = WaitingPoints::Counted) const {
    return SeasonPassItemEntity->CountUnclaimedRewards(ActiveSeasonJsonData.get(), waiting);
  }
};

}  // namespace quillon
