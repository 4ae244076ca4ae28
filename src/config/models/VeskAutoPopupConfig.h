#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/GameScreenType.h"

namespace quillon {

class BaseFeaturePopup;

/// The moments at which popups may open by themselves.
enum class AutoPopupOpenRule : std::int32_t {
  Inactive = -1,
  OpenBeforeCurrencyHoldTile,
  OpenBeforeTokensAllowTile,
  OpenAfterSelfToken,
  OpenAfterAllTokens,
};

/// A list of features. A name that this version of the game doesn't know is passed over, with a warning.
struct KnownFeatures : std::vector<FeatureID> {
  using vector::vector;
};
template <>
struct TypeTrait<KnownFeatures> {
  static bool Read(JsonReader& reader, JsonNode json, KnownFeatures& features);
  static void Write(JsonWriter& writer, const KnownFeatures& features);
};

/// The features whose popups may open at one moment.
struct AutoPopupRuleModel {
  AutoPopupOpenRule TriggerRule{};
  KnownFeatures FeatureSortedList;  ///< in the order in which they open

  using Members = Fields<Field<&AutoPopupRuleModel::TriggerRule>, Field<&AutoPopupRuleModel::FeatureSortedList>>;
};

/// The moments of one screen.
struct AutoPopupScreenConfig {
  GameScreenType ScreenType{};
  /// Nothing in this game heeds it: `GameData::ConsecutiveAutoPopupLimit` holds, for all screens together.
  std::int32_t ConsecutivePopupLimit = 0;
  std::vector<AutoPopupRuleModel> RuleList;

  using Members =
      Fields<Field<&AutoPopupScreenConfig::ScreenType>, CountField<&AutoPopupScreenConfig::ConsecutivePopupLimit>,
             Field<&AutoPopupScreenConfig::RuleList>>;
};

/// Which popups open by themselves, where, when, and in which order.
struct VeskAutoPopupConfig {
  bool IsDefault = false;
  std::vector<AutoPopupScreenConfig> ScreenConfigList;

  using Members = Fields<Field<&VeskAutoPopupConfig::IsDefault>, Field<&VeskAutoPopupConfig::ScreenConfigList>>;
  std::string_view DefaultResource() const { return "default_auto_popup_config"; }

  /// Empty if nothing opens then.
  std::vector<FeatureID> GetSortedFeatures(GameScreenType screenType, AutoPopupOpenRule rule) const;
  /// What was sent with this screen. Nothing in this game asks.
  std::int32_t GetConsecutivePopupLimit(GameScreenType screenType) const;
  /// Has the popup wait for the first moment of this screen that lists its feature. `CombinedPopupManager` has a
  /// shorter way: `LetOpenByItself`.
  void InsertFeatureAutoPopup(BaseFeaturePopup& popup, const std::function<void()>& action, bool checkPrevious,
                              const std::string& popupName = {}) const;
  /// Moments come one after the other, and so do the popups of each.
  static std::int32_t PriorityOf(AutoPopupOpenRule rule, std::size_t index) {
    return std::int32_t(rule) * 1000 + std::int32_t(index);
  }
};

}  // namespace quillon
