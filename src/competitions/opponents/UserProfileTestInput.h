#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "competitions/opponents/UserProfileTestPopup.h"
#include "engine/core/ClassState.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// The form with which developers tune the opponents: it plays rounds with a gain of the player, or with minutes that
/// pass, and keeps them to be leafed through. It plays on the real record of the feature.
class UserProfileTestInput : public Component {
 public:
  /// The one that is shown, from 1; 0 before the first.
  static inline ClassState<std::int32_t> CalculatedRound;

  Ref<quillon::UserProfileTestPopup> UserProfileTestPopup;
  Ref<Dropdown> FeatureTypeDropdown;
  Ref<InputField> TimePassed;  ///< minutes in a round
  Ref<InputField> PlayerCurrencyCount, RandomCurrencyCountMin, RandomCurrencyCountMax;
  Ref<InputField> LevelCount;
  Ref<Toggle> RandomUserCurrencyToggle, UseVeskTimeModelToggle, UseVeskBotCountToggle, SyncWithFeatureToggle;
  Ref<MorvelButton> CloseButton, CalculateButton, ClearButton;
  // No calculation reads these. Each stands in a group with its label, as do the player's gains.
  Ref<Dropdown> MultiplierDropdown;
  Ref<Toggle> RandomMultiplierToggle;
  std::vector<Ref<InputField>> ManualBotCounts;
  Ref<InputField> TimeThreshold, TimeMultiplier;
  Ref<Text> RoundText;

  using Self = UserProfileTestInput;
  using Members =
      Fields<Field<&Self::UserProfileTestPopup>, Field<&Self::FeatureTypeDropdown>, Field<&Self::TimePassed>,
             Field<&Self::PlayerCurrencyCount>, Field<&Self::RandomCurrencyCountMin>,
             Field<&Self::RandomCurrencyCountMax>, Field<&Self::LevelCount>, Field<&Self::RandomUserCurrencyToggle>,
             Field<&Self::UseVeskTimeModelToggle>, Field<&Self::UseVeskBotCountToggle>,
             Field<&Self::SyncWithFeatureToggle>, Field<&Self::CloseButton>, Field<&Self::CalculateButton>,
             Field<&Self::ClearButton>, Field<&Self::MultiplierDropdown>, Field<&Self::RandomMultiplierToggle>,
             Field<&Self::ManualBotCounts>, Field<&Self::TimeThreshold>, Field<&Self::TimeMultiplier>,
             Field<&Self::RoundText>>;

  bool UseRandomMultiplier() const { return RandomMultiplierToggle->IsOn(); }
  bool UseRandomCurrency() const { return RandomUserCurrencyToggle->IsOn(); }
  bool UseVeskBotCounts() const { return UseVeskBotCountToggle->IsOn(); }
  bool UseVeskTimeModel() const { return UseVeskTimeModelToggle->IsOn(); }
  bool SyncWithFeature() const { return SyncWithFeatureToggle->IsOn(); }

  /// By the entry of its list.
  void FeatureType(int entry);
  void Calculate();
  /// The competition gets new opponents with its next update.
  void Clear();
  void Previous() { ShowRound(*CalculatedRound - 1); }
  void Next() { ShowRound(*CalculatedRound + 1); }
  void CloseClicked() { UserProfileTestPopup->Owner().Destroy(); }
  using Actions = Methods<Method<&Self::Previous>, Method<&Self::Next>>;

  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override;

 private:
  void Reset();
  void LoadSavedRound();
  void DrawMultiplier();
  void PlayRound();
  void KeepRound(UserProfileHandler::DebugRound round, bool hasPlayerGained);
  void ForgetRounds();
  /// Nothing happens for one that isn't there.
  void ShowRound(std::int32_t round);
  std::vector<DebugBotUserProfile> ResultList() const;
  /// Of the chosen feature; none if it has no handler.
  std::shared_ptr<FeatureEntity> Record() const;

  FeatureID featureType_{};
  std::int32_t multiplier_ = 1;
  std::vector<UserProfileHandler::DebugRound> debugBotUserProfileData_;
  std::shared_ptr<VeskUserProfileConfig> config_;
};

}  // namespace quillon
