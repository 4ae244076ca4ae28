#include "config/models/VeskAutoPopupConfig.h"

#include <algorithm>

namespace quillon {

std::vector<FeatureID> VeskAutoPopupConfig::GetSortedFeatures(GameScreenType screenType, AutoPopupOpenRule rule) const {
  auto screen = std::ranges::find(ScreenConfigList, screenType, &AutoPopupScreenConfig::ScreenType);
  if (screen == ScreenConfigList.end()) return {};
  auto found = std::ranges::find(screen->RuleList, rule, &AutoPopupRuleModel::TriggerRule);
  return found == screen->RuleList.end() ? std::vector<FeatureID>() : found->FeatureSortedList;
}

std::int32_t VeskAutoPopupConfig::GetConsecutivePopupLimit(GameScreenType screenType) const {
  auto screen = std::ranges::find(ScreenConfigList, screenType, &AutoPopupScreenConfig::ScreenType);
  return screen == ScreenConfigList.end() ? 0 : screen->ConsecutivePopupLimit;
}

}  // namespace quillon
