#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"

// Ads that the player chooses to watch, because they pay.
namespace quillon {

class Object;
class WarningText;

/// The button for one has come into sight.
void ReportRewardedOpportunity(std::string_view where);

/// Whether one can be watched now. If not, analytics hears of it, and the player reads it: at the button, or where the
/// warning stands.
bool IsRewardedAdAtHand(const std::string& trigger, const Ref<WarningText>& warning, const Ref<Object>& button = {});

/// Shows one, and tells `end` whether it was earned. One that fails to appear is told like one that isn't at hand. Who
/// closes an ad before its end knows why he gets nothing, and is told nothing.
void ShowRewardedAd(std::string trigger, std::function<void(bool isEarned)> end, Ref<WarningText> warning,
                    Ref<Object> button = {});

}  // namespace quillon
