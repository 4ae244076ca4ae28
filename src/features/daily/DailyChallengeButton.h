#pragma once
#include <cstdint>
#include <memory>

#include "engine/core/ClassState.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/daily/DailyChallengeParts.h"
#include "framework/core/MorvelSubscriber.h"
#include "popups/WarningText.h"

namespace quillon {

struct VeskDailyChallengeConfig;

/// The way from home to the level of the day. It shows what that gives, or once it is won, how long it is until the
/// next. The first tap of a day starts the level, later ones open the calendar; it also starts what is chosen there.
class DailyChallengeButton : public MorvelSubscriber,
                             public IEventReceiver<CommonEvents::UpdateTickSecond>,
                             public IEventReceiver<MetaEvents::PlayDailyChallenge> {
 public:
  /// For developers: this level in place of the day's, unless it is 0.
  static inline ClassState<std::int32_t> DebugLevel;

  Ref<Image> ButtonImage;  ///< all that is seen lies on it
  Ref<Image> CalendarImage;
  Ref<Object> ClockArea;
  Ref<Text> Clocktext;
  Ref<DailyChallengeTag> Tag;
  Ref<quillon::WarningText> WarningText;

  using Self = DailyChallengeButton;
  using Members = Fields<Field<&Self::ButtonImage>, Field<&Self::CalendarImage>, Field<&Self::ClockArea>,
                         Field<&Self::Clocktext>, Field<&Self::Tag>, Field<&Self::WarningText>>;

  // Until the next second decides anew. Nothing in this game calls these.
  void Enable() { SetDisabled(false); }
  void Disable() { SetDisabled(true); }

  void DailyChallengeButtonClicked() { DailyChallengeClicked({}, From::Button); }
  using Actions = Methods<Method<&Self::DailyChallengeButtonClicked>>;

  void OnEnabled() override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::PlayDailyChallenge e) override { DailyChallengeClicked(e, From::Popup); }

  void Initialize();
  void CheckStatus();
  void SetDisabled(bool isDisabled);
  void InitializeUI();

  enum class From : bool { Button, Popup };
  void DailyChallengeClicked(const MetaEvents::PlayDailyChallenge& wish, From from);
  void StartLevel(std::int64_t dayToPlay, bool isPreviousDay) const;

  std::shared_ptr<const VeskDailyChallengeConfig> config_;  ///< none until there is a player
  bool levelRequirementMet_ = false;                        ///< it is there at all
  bool isDisabled_ = false;                                 ///< today's level isn't waiting
  bool canGetRemoteTime_ = false;
};

}  // namespace quillon
