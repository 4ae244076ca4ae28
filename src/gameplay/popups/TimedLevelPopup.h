#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Tells how much time a level allows. Its clock then flies to its place above the board. No level has a clock today.
class TimedLevelPopup : public BasePopup {
 public:
  Ref<Text> Countdown;
  Ref<Object> ClockImage;
  using Members = Fields<BasePopup::Members, Field<&TimedLevelPopup::Countdown>, Field<&TimedLevelPopup::ClockImage>>;

  std::string GetName() const override { return "tile_rush_intro"; }
  void SetUpSample() override { Initialize(90); }
  void Initialize(std::int64_t durationSeconds);

  void ClickActionContinue();
  void BackButtonAction() override { ClickActionContinue(); }
  using Actions = Methods<BasePopup::Actions, Method<&TimedLevelPopup::ClickActionContinue>>;

 private:
  Task<> SendClock();

  bool isLeaving_ = false;
};

}  // namespace quillon
