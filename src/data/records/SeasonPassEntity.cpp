/*
 * Creates an empty season record and saves it at once, before handing it over.
 */
#include "data/records/SeasonPassEntity.h"

#include "data/persistence/SaveManager.h"

namespace quillon {

std::shared_ptr<SeasonPassEntity> SeasonPassEntity::FirstRun() {
  auto seasons = std::make_shared<SeasonPassEntity>();
  SaveManager::SaveSeasonPassEntity(seasons);
  return seasons;
}

}  // namespace quillon
