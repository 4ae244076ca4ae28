#pragma once
#include <vector>

#include "competitions/opponents/UserProfileHandler.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"

namespace quillon {

/// An opponent's score, and all that went into its last gain.
class UserProfileTestItem : public Component {
 public:
  Ref<Text> Name, BotUserType, IsActive, ResultCurrency;
  Ref<Text> RandomCurrencyMultiplier, RandomConstantMultiplier, Multiplier;
  Ref<Text> LeagueCurrencyMultiplier, LeagueConstantMultiplier;
  Ref<Text> CurrencyRelatedPoint, ConstantRelatedPoint;
  using Self = UserProfileTestItem;
  using Members =
      Fields<Field<&Self::Name>, Field<&Self::BotUserType>, Field<&Self::IsActive>, Field<&Self::ResultCurrency>,
             Field<&Self::RandomCurrencyMultiplier>, Field<&Self::RandomConstantMultiplier>, Field<&Self::Multiplier>,
             Field<&Self::LeagueCurrencyMultiplier>, Field<&Self::LeagueConstantMultiplier>,
             Field<&Self::CurrencyRelatedPoint>, Field<&Self::ConstantRelatedPoint>>;

  void SetData(const DebugBotUserProfile& row);
};

/// The developers' window on the opponents: the list of a round, best first. `UserProfileTestInput` plays the rounds.
class UserProfileTestPopup : public Component {
 public:
  Ref<Object> Content;
  Ref<quillon::UserProfileTestItem> UserProfileTestItem;  ///< a template
  using Members = Fields<Field<&UserProfileTestPopup::Content>, Field<&UserProfileTestPopup::UserProfileTestItem>>;

  void ShowResults(std::vector<DebugBotUserProfile> rows);
};

}  // namespace quillon
