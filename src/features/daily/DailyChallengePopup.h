#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "config/models/events/VeskDailyChallengeConfig.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/daily/Calendar.h"
#include "features/daily/DailyChallengeParts.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "popups/WarningText.h"

namespace quillon {

/// The calendar of the daily challenge: a month with a token on every day that was won, and a bar that leads to its two
/// chests. Today's level is free, a day that was missed costs an ad, and one that was left half-way goes on. After a
/// win the token comes before the player's eyes, and a chest that is reached opens; what it holds was booked with the
/// win.
class DailyChallengePopup : public BasePopup,
                            public IEventReceiver<CommonEvents::UpdateTickSecond>,
                            public IEventReceiver<MetaEvents::DailyChallengeDaySelected> {
 public:
  // The sheet.
  Ref<Text> MonthAndYearText;
  std::vector<Ref<Text>> DayTexts;           ///< from Monday on
  std::vector<Ref<DailyChallengeDay>> Days;  ///< six rows, from Sunday on
  Ref<MorvelButton> LeftButton, RightButton;
  Ref<Image> LeftButtonImage, RightButtonImage;
  Ref<Object> FinishParticle;  ///< a template
  // The chests.
  Ref<DailyChallengeChest> MainChest;  ///< the next one
  std::vector<Ref<DailyChallengeChest>> ProgressChests;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> ProgressText;
  Ref<Object> ProgressPointer;
  std::vector<float> AnimationCurve;  ///< of a chest's jump
  // The buttons for what is free, and for what costs an ad.
  Ref<Object> UnlockedButton, LockedButton;
  Ref<Object> UnlockedButtonInside, LockedButtonInside;
  Ref<Text> UnLockedButtonText, LockedButtonText;
  Ref<DailyChallengeTag> Tag;
  Ref<WarningText> Warning;

  using Self = DailyChallengePopup;
  using Members = Fields<BasePopup::Members, Field<&Self::MonthAndYearText>, Field<&Self::DayTexts>, Field<&Self::Days>,
                         Field<&Self::LeftButton>, Field<&Self::RightButton>, Field<&Self::LeftButtonImage>,
                         Field<&Self::RightButtonImage>, Field<&Self::FinishParticle>, Field<&Self::MainChest>,
                         Field<&Self::ProgressChests>, Field<&Self::ProgressBar>, Field<&Self::ProgressText>,
                         Field<&Self::ProgressPointer>, Field<&Self::AnimationCurve>, Field<&Self::UnlockedButton>,
                         Field<&Self::LockedButton>, Field<&Self::UnlockedButtonInside>,
                         Field<&Self::LockedButtonInside>, Field<&Self::UnLockedButtonText>,
                         Field<&Self::LockedButtonText>, Field<&Self::Tag>, Field<&Self::Warning>>;

  struct Opening {
    bool IsWin = false;                ///< the day that was entered last has just been won for the first time
    std::function<void()> QuitAction;  ///< when the player closes it
    bool FromButtonClick = false;      ///< else it keeps to the month of that day
  };
  void Initialize(Opening opening);
  std::string GetName() const override { return "daily_challenge"; }
  void SetUpSample() override;

  void PlayButtonClicked(bool isFree);
  void SwitchMonth(std::int32_t direction);
  void ClosePopupClick(bool checkMute) override;
  using Actions = Methods<BasePopup::Actions, Method<&Self::PlayButtonClicked>, Method<&Self::SwitchMonth>>;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::DailyChallengeDaySelected e) override;

  void Show(const Opening& opening);
  CalendarDay GetSelectedDate(const Opening& opening) const;
  void SetUI();
  void UpdateCalendar(CalendarMonth month);
  void SetCalendar();
  void SetButtons();
  void ChangeSideButtonSprite();
  void SetProgressBar();
  void SetChests();
  std::int32_t SliderValue(std::int32_t completed) const;
  /// The two of the month that is shown; none if the configuration lacks them.
  const std::vector<VeskRewardChestConfig>* Chests() const;

  void ClickActionWatch();
  enum class Day : bool { Today, Previous };
  void Play(Day day);

  Task<> PlayWinSequence();
  void OpenChest();

  std::shared_ptr<const VeskDailyChallengeConfig> config_;
  Asset<DailyChallengeSpriteProvider> spriteProvider_;
  std::function<void()> quitAction_;
  CalendarDay currentDate_{};     ///< today
  CalendarDay selected_{};        ///< the buttons are for it
  CalendarDay chosen_{};          ///< the same, or it lies in a month that isn't shown
  CalendarMonth calendarDate_{};  ///< the month that is shown
  std::int32_t completedCount_ = 0;
  VeskRewardChestConfig rewardChestConfig_;  ///< the main chest's
  bool isCelebrating_ = false;               ///< the selected day is won, but isn't shown so yet
  Ref<DailyChallengeDay> completedDay_;      ///< its cell
  bool trackedRewardedOpportunity_ = false;
};

}  // namespace quillon
