/*
 * Turns end times into remaining seconds, and seconds or minutes into short texts: a clock up to
 * and including one day, days and hours beyond it.
 */
#include "rewards/Countdown.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "engine/core/Text.h"
#include "engine/ui/Text.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

// The cast cuts towards zero: 1999 ms left give 1, and an end 2500 ms ago gives −2.
std::int64_t SecondsLeft(std::int64_t endMs) { return std::int64_t((double(endMs) - Game::CurrentTime()) / 1000); }

std::string CountdownWords(double seconds) {
  if (seconds <= UtilsDate::OneDayInSeconds) return UtilsDate::GetColonTimeText(seconds);
  return AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::Shown);
}

void ShowWideCountdown(Text& text, double seconds) {
  if (seconds > UtilsDate::OneDayInSeconds) return text.SetContent(CountdownWords(seconds));
  UtilsDate::SetColonTimeToText(text, seconds, {.KeepZeroDigit = true, .AddEmptyZero = true});
}

// Zero and negative durations give an empty text, since neither part is written.
std::string DurationText(std::int64_t minutes) {
  std::string text;
  if (minutes >= 60) text = JoinText(minutes / 60, Localizer::GetLocalizedString("key_hours_h"));
  if (minutes % 60 > 0)
    text += JoinText(text.empty() ? "" : " ", minutes % 60, Localizer::GetLocalizedString("key_minutes_m"));
  return text;
}

}  // namespace quillon
