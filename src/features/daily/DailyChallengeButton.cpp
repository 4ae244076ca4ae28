/*
 * Runs the home button of the daily challenge and starts its levels. A tick each second either
 * looks for the configuration, as long as there is none, or compares the server's day with the
 * last one won, and each change of state redraws the button. Taps on the button and wishes from
 * the calendar meet in DailyChallengeClicked, which settles the day, and StartLevel then picks the
 * level, loads its bundle, writes down the day and raises the event that starts play.
 */
#include "features/daily/DailyChallengeButton.h"

#include "app/Localizer.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/UserEntity.h"
#include "events/kinds/FeatureID.h"
#include "features/daily/Calendar.h"
#include "framework/utils/UtilsDate.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

static UserEntity& ChallengedPlayer() { return *PlayedGame().UserEntity; }

// What it shows.

void DailyChallengeButton::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  Initialize();
}

void DailyChallengeButton::OnEvent(CommonEvents::UpdateTickSecond) {
  // Without a configuration, Initialize is tried again every second until there is one.
  if (Owner().IsActive()) config_ ? CheckStatus() : Initialize();
}

void DailyChallengeButton::Initialize() {
  config_ = VeskDailyChallengeConfig::GetConfig();
  if (!config_) return;
  // The player's level is compared here only, not in the later ticks, so a level gained while the
  // button is enabled counts from the next Initialize.
  levelRequirementMet_ = !config_->Disabled && ChallengedPlayer().Level >= config_->ShowLevel;
  SetDisabled(!levelRequirementMet_);
  CheckStatus();
}

void DailyChallengeButton::CheckStatus() {
  // Once the requirement has failed, ticks stop here, and only Initialize can bring the button
  // back.
  if (!levelRequirementMet_) return;
  levelRequirementMet_ = !config_->Disabled;
  const std::optional<std::int64_t> now = ServerSeconds();
  // Must be set before SetDisabled, which redraws at once and hides the clock if the server's time
  // isn't known.
  canGetRemoteTime_ = now.has_value();
  if (!now) return SetDisabled(true);
  const bool isWon = DayOf(*now) == DayOf(ChallengedPlayer().LastPlayedDailyChallengeDay);
  SetDisabled(isWon || *now < config_->StartTimeStampUnixSeconds);
  // The days change at midnight UTC. At 23:00 UTC the difference is 3600 seconds, passed on as
  // 3600000 milliseconds.
  const std::int64_t midnight = UnixSecondsOf(DayOf(*now)) + UtilsDate::OneDayInSeconds;
  if (isDisabled_) Clocktext->SetContent(UtilsDate::GetCountdownText((midnight - *now) * 1000));
}

void DailyChallengeButton::SetDisabled(bool isDisabled) {
  isDisabled_ = isDisabled;
  // The state is kept even without a configuration, but drawing needs one.
  if (config_) InitializeUI();
}

void DailyChallengeButton::InitializeUI() {
  const auto& reward = config_->Reward.GetCurrencyRewards();
  ButtonImage->Owner().SetActive(levelRequirementMet_);
  ClockArea->SetActive(isDisabled_ && canGetRemoteTime_);
  Tag->Owner().SetActive(!isDisabled_ && !reward.empty());
  Tag->Initialize(reward);
  const auto home = MainAssetHolder::GetMetaAssetHolder();
  if (!home) return;
  // While the calendar is enabled, a tap still opens it after today's win, so the button keeps its
  // bright look.
  const bool leadsNowhere = isDisabled_ && config_->CalendarDisabled;
  ButtonImage->Sprite = leadsNowhere ? home->DailyChallengeButtonInactive : home->DailyChallengeButtonActive;
  CalendarImage->Sprite = leadsNowhere ? home->DailyChallengeCalendarInactive : home->DailyChallengeCalendarActive;
}

// The way into a level.

void DailyChallengeButton::DailyChallengeClicked(const MetaEvents::PlayDailyChallenge& wish, From from) {
  UserEntity& user = ChallengedPlayer();
  DailyChallengeEntity& days = user.DailyChallengeEntity;
  if (user.LastPlayedDailyChallengeDay != 0 && user.FirstPlayedDailyChallengeDay == 0) {
    // A player of an older version is past the levels of the first days.
    days.SetFirstPlayedDailyChallengeDay(&user, DailyChallengeEntity::FIXED_DAILY_CHALLENGE_DAY_COUNT + 1);
  }
  const std::optional<std::int64_t> now = ServerSeconds();
  if (!now) {
    return WarningText->ThrowCustomWarning(WarningText->Place().Position(),
                                           Localizer::GetLocalizedString("key_checkyourinternet"));
  }
  config_ = VeskDailyChallengeConfig::GetConfig();
  if (!config_) return;
  // Only a tap on the button can lead to the calendar. A wish that comes from the calendar itself
  // must go on to the level, or the player would be sent round in a circle.
  if (from == From::Button && !config_->CalendarDisabled && DayOf(days.LastTryDailyChallengeDay) == DayOf(*now)) {
    return CombinedPopupManager::GetInstance()->ShowDailyChallengePopup(/*isWin=*/false, nullptr,
                                                                        /*fromButtonClick=*/true);
  }
  // The date in the wish counts only for a previous day. For today the server's present time is
  // taken, even if the calendar was drawn before midnight.
  const std::int64_t dayToPlay = wish.PreviousDay ? wish.DateToPlay : *now;
  if (config_->CalendarDisabled && DayOf(dayToPlay) == DayOf(user.LastPlayedDailyChallengeDay)) return;
  StartLevel(dayToPlay, wish.PreviousDay);
}

/// Answers the level that was left there; 0 if none was. In a player's first days, today's level isn't the one that the
/// same day has afterwards.
static std::int32_t TurnToBoardOf(std::int64_t dayToPlay) {
  // Boards are kept by the first second of a day, the form in which the calendar asks for them
  // too.
  const std::int64_t day = UnixSecondsOf(DayOf(dayToPlay));
  GameplayStateEntity& boards = *PlayedGame().GameplayStateEntity;
  // Asked before TurnToDay, so that the answer is about the boards as the player left them.
  const bool wasLeft = boards.IsDayOpen(day);
  boards.TurnToDay(day);
  const auto& board = boards.DailyChallengeState.StateData;
  return wasLeft && board && board->LevelData ? board->LevelData->Level : 0;
}

void DailyChallengeButton::StartLevel(std::int64_t dayToPlay, bool isPreviousDay) const {
  using Record = DailyChallengeEntity;
  std::optional<Record::LevelOfDay> level =
      Record::CanCalculateDailyChallengeData(dayToPlay, isPreviousDay ? Record::Day::Previous : Record::Day::Today);
  // A day without a level ends here, before the boards are turned or anything is written down.
  if (!level) return;
  if (const std::int32_t chosen = *DebugLevel; chosen != 0) {
    const std::int32_t size = std::max(config_->DailyChallengeBundleSize, 1);
    level = Record::LevelOfDay{.Level = chosen, .BundleIndex = chosen > 0 ? (chosen - 1) / size + 1 : 0};
  }
  const std::int32_t left = TurnToBoardOf(dayToPlay);
  const std::int32_t itsBundle = (left - 1) / std::max(config_->DailyChallengeBundleSize, 1);
  // A level left unfinished is preferred to the computed one, unless a debug level is set. If its
  // bundle can't be loaded, the computed level is tried, and if that fails too, nothing starts.
  if (left > 0 && *DebugLevel == 0 && SaveManager::LoadDailyChallengeLevelBundle(itsBundle)) {
    level = Record::LevelOfDay{left, itsBundle};
  } else if (!SaveManager::LoadDailyChallengeLevelBundle(level->BundleIndex)) {
    return;
  }

  Record& days = ChallengedPlayer().DailyChallengeEntity;
  const DateTime date = UtilsDate::UnixTimeStampToDateTime(dayToPlay);
  // The calendar reads this day after a win to know which cell to celebrate. Whether the day was
  // completed is noted before play, as a win would change the answer.
  days.LastEnteredDailyChallengeDay = dayToPlay;
  days.CurrentDailyChallengeDay = !isPreviousDay;
  days.LastEnteredDailyChallengeDayCompletedBefore = days.IsDailyChallengeDayCompleted(date.Day, date.Month, date.Year);
  EventBus<MetaEvents::StartGameplay>::Raise(
      {.Level = level->Level, .IsDailyChallenge = true, .LevelEnterFromFeature = FeatureID::None});
}

}  // namespace quillon
