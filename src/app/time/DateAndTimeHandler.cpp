#include "app/time/DateAndTimeHandler.h"

#include "app/GameController.h"
#include "config/VeskClient.h"
#include "data/records/services/AnalyticsEntity.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "services/SDKController.h"

namespace quillon {

static void SaveAnalytics() {
  GameController* controller = GameController::Instance();
  if (controller && controller->SaveManager) controller->SaveManager->SaveAnalyticsEntity();
}

void DateAndTimeHandler::SetDay() {
  todaySessionStart_ = UtilsDate::CurrentMillisecondLocal();
  dayStart_ = todaySessionStart_ - todaySessionStart_ % UtilsDate::OneDayInMilliSeconds;
}

void DateAndTimeHandler::Process(float deltatime) {
  std::int64_t sinceDayStart = UtilsDate::CurrentMillisecondLocal() - dayStart_;
  if (sinceDayStart < 0 || sinceDayStart >= UtilsDate::OneDayInMilliSeconds) SetDay();

  std::shared_ptr<AnalyticsEntity> analytics = VeskClient::GetAnalyticsEntity();
  if (!analytics) return;
  analytics->LastServerTime += std::int64_t(deltatime * 1000);
  std::int64_t now = UtilsDate::CurrentMillisecondUtc();
  if (now - lastAnalyticsSave_ <= AnalyticsSaveIntervalMs) return;
  lastAnalyticsSave_ = now;
  SaveAnalytics();
}

void DateAndTimeHandler::ProcessServerTime(const ApiModels::DataSaveResponse& response) {
  SDKController* services = SDKController::Instance();
  if (!services || !services->AnalyticsEntity || response.time <= 0) return;
  services->AnalyticsEntity->LastServerTime = response.time;
  services->AnalyticsEntity->CanGetRemoteTime = true;
  LogManager::Log("LastServerTime: ", response.time);
  SaveAnalytics();
}

}  // namespace quillon
