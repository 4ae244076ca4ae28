#include "features/FeatureHandler.h"

#include "app/GameController.h"
#include "config/models/FeatureVeskConfig.h"

namespace quillon {

FeatureHandler* FeatureHandler::GetFeatureHandlerWithId(FeatureID id) {
  const GameController* game = GameController::Instance();
  if (!game) return nullptr;
  for (const auto& handler : game->FeatureHandlers) {
    if (handler->remoteConfig_ && handler->remoteConfig_->ID == std::int32_t(id)) return handler.get();
  }
  return nullptr;
}

}  // namespace quillon
