/*
 * Decides from a snapshot of the player, models and clocks whether an interstitial may be shown.
 * Refusal returns nothing when it may, a reason to log when it may not, and an empty text for a
 * silent no.
 */
#include "services/ads/InterstitialPacing.h"

#include <algorithm>

#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"

namespace quillon {

const InterstitialModel* InterstitialPacing::ModelOf(InterstitialTriggerType trigger) const {
  const auto found = std::ranges::find(Models, trigger, &InterstitialModel::Type);
  return found == Models.end() ? nullptr : &*found;
}

std::optional<std::string> InterstitialPacing::Refusal(InterstitialTriggerType trigger) const {
  if (!Player) return "";
  if (Player->NoAdsPurchased) return "NoAds purchased. Ad will not be shown.";
  if (IsTutorial) return "ShowInterstitial will not perform. Gameplay status: TUTORIAL";

  const std::string_view name = EnumName(trigger);
  // A test skips level and time limits, but not the purchase, the tutorial or the need for a
  // loaded ad.
  if (trigger != InterstitialTriggerType::Test) {
    const InterstitialModel* model = ModelOf(trigger);
    if (!model) return "";
    if (Player->Level < model->UnlockLevel) {
      return JoinText("ShowInterstitial, type :", name, " will not perform. Level ", model->UnlockLevel,
                      " not reached yet.");
    }
    const std::vector<std::int32_t>& caps = model->TriggerCaps;
    if (caps.empty()) return "";
    // The cap follows the ads paid so far and stays at the last entry: with 60, 120 and 180, none
    // gives 60 and five give 180.
    const auto cap = float(caps[std::min(std::size_t(PaidAds), caps.size() - 1)]);
    // A trigger without a clock isn't held back.
    if (const auto timer = Timers.find(trigger); timer != Timers.end() && timer->second < cap) {
      return JoinText("ShowInterstitial, type :", name,
                      " will not perform. Time limit prevents. Remaining time : ", cap - timer->second, " sec.");
    }
  }
  if (IsLoaded) return std::nullopt;
  return JoinText("ShowInterstitial type :", name,
                  " will not perform. interstitial not ready. SDK Initialized: ", IsServiceUp ? "True" : "False");
}

}  // namespace quillon
