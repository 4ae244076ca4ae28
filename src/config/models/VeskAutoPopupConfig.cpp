/*
 * Finds which features' popups open on a screen at a given moment, queues a popup by the place its
 * feature holds there, and reads and writes the lists of features. The configuration is searched
 * in two levels, first the screen in `ScreenConfigList`, then the moment in its `RuleList`. A
 * feature's index in its list becomes part of its priority in the queue, so the order in which a
 * list is read has to be kept.
 */
#include "config/models/VeskAutoPopupConfig.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "popups/AutoPopupManager.h"

namespace quillon {

std::vector<FeatureID> VeskAutoPopupConfig::GetSortedFeatures(GameScreenType screenType, AutoPopupOpenRule rule) const {
  auto screen = std::ranges::find(ScreenConfigList, screenType, &AutoPopupScreenConfig::ScreenType);
  if (screen == ScreenConfigList.end()) return {};
  auto found = std::ranges::find(screen->RuleList, rule, &AutoPopupRuleModel::TriggerRule);
  return found == screen->RuleList.end() ? KnownFeatures() : found->FeatureSortedList;
}

std::int32_t VeskAutoPopupConfig::GetConsecutivePopupLimit(GameScreenType screenType) const {
  auto screen = std::ranges::find(ScreenConfigList, screenType, &AutoPopupScreenConfig::ScreenType);
  return screen == ScreenConfigList.end() ? 0 : screen->ConsecutivePopupLimit;
}

void VeskAutoPopupConfig::InsertFeatureAutoPopup(BaseFeaturePopup& popup, const std::function<void()>& action,
                                                 bool checkPrevious, const std::string& popupName) const {
  for (const AutoPopupScreenConfig& screen : ScreenConfigList) {
    // Goes on to a further entry for the same screen if the first doesn't list the feature,
    // whereas the getters above stop at the first entry.
    if (screen.ScreenType != *CombinedSceneController::CurrentScreen) continue;
    for (const auto& [rule, features] : screen.RuleList) {
      auto place = std::ranges::find(features, popup.FeatureID);
      if (place == features.end()) continue;
      // The third feature under `OpenAfterSelfToken`, which is 2, gets 2 * 1000 + 2 = 2002.
      PlayedGame().AutoPopupManager->InsertPopupToQueue(
          rule, popup, PriorityOf(rule, std::size_t(place - features.begin())), action, checkPrevious, popupName);
      // A feature listed under several moments is queued just once.
      return;
    }
  }
}

bool TypeTrait<KnownFeatures>::Read(JsonReader& reader, JsonNode json, KnownFeatures& features) {
  if (json.Kind() != JsonKind::List) return reader.Report("expected a list of features");
  features.clear();
  for (JsonNode name : json.Items()) {
    FeatureID feature{};
    // A null or unreadable name costs only its own entry; the others keep their order, and the
    // read still succeeds.
    if (!name.IsNull() && TypeOf<FeatureID>().Read(reader, name, &feature)) features.push_back(feature);
  }
  return true;
}

void TypeTrait<KnownFeatures>::Write(JsonWriter& writer, const KnownFeatures& features) {
  TypeOf<std::vector<FeatureID>>().Write(writer, static_cast<const std::vector<FeatureID>*>(&features));
}

}  // namespace quillon
