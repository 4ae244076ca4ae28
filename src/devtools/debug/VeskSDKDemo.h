#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"

namespace quillon {

/// A screen on which developers work the configuration library by hand: attributes, features, events and the trusted
/// clock, a button a call. It is a run of its own, since the game needs the library for itself.
class VeskSDKDemo : public Component {
 public:
  Ref<InputField> AttributeKey, AttributeValue;
  Ref<InputField> FeatureKey;  ///< nobody reads it
  Ref<InputField> UserPropertyKey, UserPropertyValue;
  Ref<InputField> SessionPropertyKey, SessionPropertyValue;
  Ref<InputField> SecondsValue, MinutesValue, HoursValue;
  Ref<Text> ValueArea, LevelText, GemText;
  using Self = VeskSDKDemo;
  using Members =
      Fields<Field<&Self::AttributeKey>, Field<&Self::AttributeValue>, Field<&Self::FeatureKey>,
             Field<&Self::UserPropertyKey>, Field<&Self::UserPropertyValue>, Field<&Self::SessionPropertyKey>,
             Field<&Self::SessionPropertyValue>, Field<&Self::SecondsValue>, Field<&Self::MinutesValue>,
             Field<&Self::HoursValue>, Field<&Self::ValueArea>, Field<&Self::LevelText>, Field<&Self::GemText>>;

  void SetToValueArea(std::string message) { ValueArea->SetContent(std::move(message)); }

  // Attributes and features.
  void AddAttribute();
  void RemovAttribute();
  void SetLevel();
  void SetGem();
  void FetchFeatures();
  void GetFeatureValue();

  // Events.
  void SetUserProperty();
  void SetSessionProperty();
  void LogEvent();
  void LogCriticalEvent();
  void UpdateBatchConstants();

  // The clock.
  void AddUptime();
  void AddStartUptime();
  void AddLocalTime();
  void AddStartLocalTime();
  void AddRemoteTime();
  void RecalculateTime();

  using Actions =
      Methods<Method<&Self::SetToValueArea>, Method<&Self::AddAttribute>, Method<&Self::RemovAttribute>,
              Method<&Self::SetLevel>, Method<&Self::SetGem>, Method<&Self::FetchFeatures>,
              Method<&Self::GetFeatureValue>, Method<&Self::SetUserProperty>, Method<&Self::SetSessionProperty>,
              Method<&Self::LogEvent>, Method<&Self::LogCriticalEvent>, Method<&Self::UpdateBatchConstants>,
              Method<&Self::AddUptime>, Method<&Self::AddStartUptime>, Method<&Self::AddLocalTime>,
              Method<&Self::AddStartLocalTime>, Method<&Self::AddRemoteTime>, Method<&Self::RecalculateTime>>;

  void OnStarted() override;
  void OnStep() override;

 private:
  void ShowAttributes();
  void ShowClock();
  /// By the amount in the three fields; not at all if none of them has a number.
  void MoveClock(void (*move)(double seconds));

  std::int32_t level_ = 0;
  std::int32_t gem_ = 0;
};

}  // namespace quillon
