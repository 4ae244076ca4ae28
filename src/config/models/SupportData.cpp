/*
 * Gathers the records of the played game into one bundle, in the order in which `SupportData`
 * declares its fields.
 */
#include "config/models/SupportData.h"

#include "data/Game.h"

namespace quillon {

SupportData SupportData::OfPlayer() {
  const Game& game = PlayedGame();
  return {game.UserEntity,     game.MainCurrencyEntity,   game.MetaEntity,
          game.BoosterEntity,  game.TimedBoosterEntity,   game.ShopEntity,
          game.TutorialEntity, game.RewardMechanicEntity, game.SeasonPassEntity};
}

}  // namespace quillon
