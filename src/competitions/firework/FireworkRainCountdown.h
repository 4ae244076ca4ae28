#pragma once
#include <cstdint>
#include <string>

#include "framework/utils/UtilsDate.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

/// How the competition writes the time that is left: like a clock on the last day, and as "2d4h" before.
struct FireworkRainCountdown {
  static std::string OnLabel(std::int64_t seconds) {
    return seconds > UtilsDate::OneDayInSeconds ? InDays(seconds) : UtilsDate::GetColonTimeText(double(seconds));
  }

  /// Here the clock begins an hour earlier. `over` is for a moment that has passed.
  static void ShowInPopup(Text& text, std::int64_t seconds, const std::string& over) {
    constexpr std::int64_t clockBelow = 90'000;
    if (seconds < 0) return text.SetContent(over);
    if (seconds >= clockBelow) return text.SetContent(InDays(seconds));
    UtilsDate::SetColonTimeToText(text, double(seconds), {});
  }

 private:
  static std::string InDays(std::int64_t seconds) {
    return AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::Shown);
  }
};

}  // namespace quillon
