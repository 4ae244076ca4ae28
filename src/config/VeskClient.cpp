#include "config/VeskClient.h"

#include "data/persistence/SaveManager.h"
#include "data/records/AnalyticsEntity.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "services/SDKController.h"

namespace quillon {

Task<> VeskClient::SetAnalyticsEntity(Start start) {
  std::shared_ptr<AnalyticsEntity> analytics = co_await SaveManager::LoadAnalytics();
  if (!analytics) analytics = AnalyticsEntity::FirstRun({.DeviceID = Run::Current().Platform().DeviceId});
  *analyticsEntity = analytics;
  analytics->CheckForNullEntities();
  LogManager::LogAll("Tester ID: ", analytics->IdentifierEntity.ADID);
  SDKController* services = SDKController::Instance();
  if (start == Start::GoOn && services) services->AnalyticsEntity = analytics;
}

}  // namespace quillon
