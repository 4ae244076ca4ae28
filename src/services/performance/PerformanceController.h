#pragma once
#include <cstdint>

#include "engine/scene/Component.h"

namespace quillon {

struct AnalyticsEntity;

/// Watches how smoothly the game runs: four samples a second, and a report of them for every two minutes of play.
class PerformanceController : public Component {
 public:
  static constexpr std::int32_t FpsInterval = 120;

  /// Begins a session on the record, and answers when the one before began.
  std::int64_t Initialize(AnalyticsEntity& analytics);
  /// Forgets the samples so far.
  void ResetFps() { period_ = {}; }
  /// Reports them, if there are any.
  void SendEvent() const;

  void OnStep() override;

 private:
  struct Period {
    float TotalTimeElapsedSecond = 0;
    std::int32_t Samples = 0;
    float TotalFps = 0;
    float FpsMin = 2147483648.f, FpsMax = 0;
    std::int32_t FpsBelow40 = 0, FpsBelow30 = 0, FpsBelow20 = 0;

    void Add(float fps);
  };

  bool isInitialized_ = false;
  Period period_;
  // Since the last sample.
  std::int32_t frameCount_ = 0;
  float dt_ = 0;
};

}  // namespace quillon
