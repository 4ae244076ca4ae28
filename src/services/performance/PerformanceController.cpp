#include "services/performance/PerformanceController.h"

#include <algorithm>
#include <cmath>

#include "data/records/services/AnalyticsEntity.h"
#include "engine/core/Time.h"
#include "events/SDKEvents.h"
#include "framework/core/EventBus.h"

namespace quillon {

constexpr float SampleSeconds = 0.25f;

std::int64_t PerformanceController::Initialize(AnalyticsEntity& analytics) {
  isInitialized_ = true;
  return analytics.StartSession();
}

void PerformanceController::Period::Add(float fps) {
  Samples++;
  TotalFps += fps;
  FpsMin = std::min(FpsMin, fps);
  FpsMax = std::max(FpsMax, fps);
  const float whole = std::round(fps);  // no clock is so even that thirty frames are never a hair below thirty
  FpsBelow40 += whole < 40;
  FpsBelow30 += whole < 30;
  FpsBelow20 += whole < 20;
}

void PerformanceController::OnStep() {
  // Behind an ad frames go by and no time: they would make one sample of thousands a second.
  constexpr float standstill = 1e-6f;
  if (!isInitialized_ || Time::Scale() < standstill) return;
  period_.TotalTimeElapsedSecond += Time::Delta();
  frameCount_++;
  dt_ += Time::Delta();
  if (dt_ > SampleSeconds) period_.Add(float(std::exchange(frameCount_, 0)) / std::exchange(dt_, 0.f));
  if (period_.TotalTimeElapsedSecond <= FpsInterval) return;
  SendEvent();
  ResetFps();
}

void PerformanceController::SendEvent() const {
  if (period_.Samples == 0) return;
  const FpsEntity report{.FpsMax = period_.FpsMax,
                         .FpsMin = period_.FpsMin,
                         .FpsMean = period_.TotalFps / float(period_.Samples),
                         .FpsBelow40 = period_.FpsBelow40,
                         .FpsBelow30 = period_.FpsBelow30,
                         .FpsBelow20 = period_.FpsBelow20};
  EventBus<SDKEvents::FpsCalculated>::Raise({std::make_shared<FpsEntity>(report)});
}

}  // namespace quillon
