#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "engine/core/types/KindField.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"
#include "framework/popups/SpecialOfferPopupLabel.h"
#include "framework/popups/TriggerPoint.h"

namespace quillon {

/// The player has less than so much of a currency or booster.
template <class Kind>
struct OfferRequirement {
  Kind Type{};
  std::int32_t Value = 0;
  bool IsOr = false;  ///< enough by itself

  using Members =
      Fields<Field<&OfferRequirement::Type>, Field<&OfferRequirement::Value>, Field<&OfferRequirement::IsOr>>;
};

/// What it takes for an offer to open by itself, from a certain level on.
struct LevelOfferRequirement {
  bool Disabled = false;
  quillon::TriggerPoint TriggerPoint{};
  std::int32_t StartLevel = 0;
  std::vector<OfferRequirement<CurrencyType>> CurrencyList;
  std::vector<OfferRequirement<GameplayBoosterType>> BoosterList;
  bool IsOr = false;  ///< one of the two lists is enough
  // How long ago it was shown last: so many sessions, or so many levels won.
  bool IsSession = false;
  std::int32_t SessionCount = 0;
  bool IsLevel = false;
  std::int32_t LevelCount = 0;

  using Members = Fields<Field<&LevelOfferRequirement::Disabled>, Field<&LevelOfferRequirement::TriggerPoint>,
                         CountField<&LevelOfferRequirement::StartLevel>, Field<&LevelOfferRequirement::CurrencyList>,
                         Field<&LevelOfferRequirement::BoosterList>, Field<&LevelOfferRequirement::IsOr>,
                         Field<&LevelOfferRequirement::IsSession>, CountField<&LevelOfferRequirement::SessionCount>,
                         Field<&LevelOfferRequirement::IsLevel>, CountField<&LevelOfferRequirement::LevelCount>>;
};

/// When the popup of a special offer opens by itself.
struct OfferPopupModel {
  SpecialOfferPopupLabel Type{};
  std::int32_t UnlockLevel = 0;
  std::vector<LevelOfferRequirement> LevelRequirements;  ///< by their levels

  using Members = Fields<KindField<&OfferPopupModel::Type>, CountField<&OfferPopupModel::UnlockLevel>,
                         Field<&OfferPopupModel::LevelRequirements>>;

  struct Answer {
    bool AreMet = false;
    bool Disabled = false;      ///< at this level it never opens
    bool CheckPrevious = true;  ///< it is left out when another popup came before it
  };
  Answer AreRequirementsMet() const;
  /// The last step that this level has reached; none before the first.
  const LevelOfferRequirement* GetLevelRequirements(std::int32_t level) const;

 private:
  bool CheckIntervalRequirements(const LevelOfferRequirement& step, bool& checkPrevious) const;
};

/// When offers show themselves in a popup.
struct VeskOfferPopupConfig {
  bool IsDefault = false;
  std::vector<OfferPopupModel> OfferPopupModels;

  using Members = Fields<Field<&VeskOfferPopupConfig::IsDefault>, Field<&VeskOfferPopupConfig::OfferPopupModels>>;
  std::string_view DefaultResource() const { return "default_offer_popup_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskOfferPopupConfig> GetConfig();
};

}  // namespace quillon
