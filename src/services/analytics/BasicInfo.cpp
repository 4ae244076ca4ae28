/*
 * Gathers the shared records of the played game into one bundle, or gives none while the user,
 * meta or currency record is absent.
 */
#include "services/analytics/BasicInfo.h"

#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"

namespace quillon {

std::optional<BasicInfo> GetBasicInfo() {
  const Game& game = PlayedGame();
  if (!game.UserEntity || !game.MetaEntity || !game.MainCurrencyEntity) return std::nullopt;
  // Cosmetic settings may still be missing then, which reports tile set 0.
  const auto& looks = game.UserEntity->CosmeticSettingsEntity;
  return BasicInfo{
      .Currency = game.MainCurrencyEntity,
      .Meta = game.MetaEntity,
      .User = game.UserEntity,
      .MetaTaskMax = JoinText(game.MetaEntity->MetaLevel, "_", game.MetaEntity->GetMaxCompletedMetaTaskNoOfLevel()),
      .TileSet = looks ? looks->SelectedTileSet : 0};
}

}  // namespace quillon
