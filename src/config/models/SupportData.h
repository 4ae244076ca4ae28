#pragma once
#include <memory>

#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"

namespace quillon {

/// All that the game has saved of a player, for those who help with problems.
struct SupportData {
  std::shared_ptr<quillon::UserEntity> UserEntity;
  std::shared_ptr<quillon::CurrencyEntity> CurrencyEntity;
  std::shared_ptr<quillon::MetaEntity> MetaEntity;
  std::shared_ptr<quillon::BoosterEntity> BoosterEntity;
  std::shared_ptr<quillon::TimedBoosterEntity> TimedBoosterEntity;
  std::shared_ptr<quillon::ShopEntity> ShopEntity;
  std::shared_ptr<quillon::TutorialEntity> TutorialEntity;
  std::shared_ptr<quillon::RewardMechanicEntity> RewardMechanicEntity;
  /// Only to be looked at: `LoadNewEntities` leaves the season as it is.
  std::shared_ptr<quillon::SeasonPassEntity> SeasonPassEntity;

  using Members = Fields<Field<&SupportData::UserEntity, "ue">, Field<&SupportData::CurrencyEntity, "ce">,
                         Field<&SupportData::MetaEntity, "me">, Field<&SupportData::BoosterEntity, "be">,
                         Field<&SupportData::TimedBoosterEntity, "tbe">, Field<&SupportData::ShopEntity, "se">,
                         Field<&SupportData::TutorialEntity, "te">, Field<&SupportData::RewardMechanicEntity, "re">,
                         Field<&SupportData::SeasonPassEntity, "spe">>;

  /// The present player; empty without a game.
  static SupportData OfPlayer();
};

}  // namespace quillon
