/*
 * Runs the calendar popup of the daily challenge: it shows a month, lets the player pick a day and
 * play it, at no cost or for an ad, and celebrates a day just won. Show picks a day and
 * UpdateCalendar redraws the month around it; switching months, tapping a day and the change of
 * day at midnight all end in that redraw. After a win the day is first drawn as still open, then
 * PlayWinSequence adds its token and moves the bar, and either opens a chest or shows the calendar
 * anew. Playing closes the popup and raises an event that the home button answers.
 */
#include "features/daily/DailyChallengePopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "popups/CombinedPopupManager.h"
#include "popups/RewardedAds.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestAnimPopup.h"
#include "rewards/flights/ChestBurst.h"
#include "rewards/flights/Landing.h"
#include "services/MediationSDKController.h"

namespace quillon {

static DailyChallengeEntity& DaysOfPlayer() { return PlayedGame().UserEntity->DailyChallengeEntity; }

static bool IsWon(CalendarDay day) {
  return DaysOfPlayer().IsDailyChallengeDayCompleted(std::int32_t(unsigned(day.day())),
                                                     std::int32_t(unsigned(day.month())), int(day.year()));
}

/// The player has entered it, for an ad or as it was today, and may go on for nothing.
static bool IsOpen(CalendarDay day) { return PlayedGame().GameplayStateEntity->IsDayOpen(UnixSecondsOf(day)); }

void DailyChallengePopup::Initialize(Opening opening) {
  // Without the server's time, today is 1 January 1970. The first tick that knows the time sees
  // another day and initializes anew.
  currentDate_ = DayOf(ServerSeconds().value_or(0));
  Show(opening);
}

void DailyChallengePopup::SetUpSample() {
  currentDate_ = std::chrono::year(2027) / 3 / 17;
  Show({.FromButtonClick = true});
}

void DailyChallengePopup::Show(const Opening& opening) {
  spriteProvider_ = DailyChallengeView::Sprites();
  SetUI();
  // Set before the configuration is checked, because closing without one still runs the quit
  // action.
  quitAction_ = opening.QuitAction;
  config_ = VeskDailyChallengeConfig::GetConfig();
  if (!config_) return ClosePopupClick(/*checkMute=*/true);

  chosen_ = selected_ = GetSelectedDate(opening);
  isCelebrating_ = opening.IsWin;
  // SetCalendar fills this in if it draws the day being won, so it has to be cleared before the
  // redraw and read after it.
  completedDay_ = nullptr;
  UpdateCalendar(MonthOf(selected_));
  if (completedDay_) PlayWinSequence().Under(LifeToken());
}

// Tries in turn the day just won, the day left open last if the button was tapped, and the latest
// day not completed. From the button that search reaches back to the start of the calendar;
// otherwise it stays in the month of the day last entered. If 5 February was entered and today is
// 17 March, it runs from the end of February back to the 1st. If all are completed, the day it
// started from is taken.
CalendarDay DailyChallengePopup::GetSelectedDate(const Opening& opening) const {
  const std::int64_t entered = DaysOfPlayer().LastEnteredDailyChallengeDay;
  if (opening.IsWin && entered != 0 && IsWon(DayOf(entered))) return DayOf(entered);
  const std::int64_t open = PlayedGame().GameplayStateEntity->LastOpenDay();
  if (opening.FromButtonClick && open != 0 && DayOf(open) <= currentDate_) return DayOf(open);
  const bool isOneMonth = !opening.FromButtonClick;
  const CalendarDay start = isOneMonth && entered != 0 ? DayOf(entered) : currentDate_;
  const CalendarDay first = isOneMonth ? MonthOf(start) / 1 : DayOf(config_->CalendarStartTimeStampUnixSeconds);
  const CalendarDay last = std::min(CalendarDay(MonthOf(start) / std::chrono::last), currentDate_);
  return FindFirstNonCompletedDay(first, last, IsWon).value_or(start);
}

// What it shows.

void DailyChallengePopup::SetUI() {
  const std::vector<std::string>& weekdays = Culture::OfPlayer().Weekdays;
  // Checked before the first label is written, so that with too few labels none is changed.
  if (DayTexts.size() < weekdays.size()) {
    return LogManager::LogWarning("DayTexts is null or does not contain enough elements.");
  }
  for (std::size_t i = 0; i < weekdays.size(); i++) DayTexts[i]->SetContent(weekdays[i]);
}

void DailyChallengePopup::UpdateCalendar(CalendarMonth month) {
  calendarDate_ = month;
  MonthAndYearText->SetContent(Culture::OfPlayer().Heading(month));
  if (!spriteProvider_) return;
  // Has to come first: it counts the completed days, which the progress bar and the chests then
  // use.
  SetCalendar();
  SetButtons();
  ChangeSideButtonSprite();
  SetProgressBar();
  SetChests();
}

void DailyChallengePopup::SetCalendar() {
  completedCount_ = 0;
  for (std::size_t cell = 0; cell < Days.size(); cell++) {
    DailyChallengeDay::State state;
    if (const std::optional<CalendarDay> day = DayInCell(calendarDate_, std::int32_t(cell))) {
      // The day being won is already recorded as completed, but is drawn and counted as if it
      // weren't. PlayWinSequence adds it afterwards.
      const bool isBeingWon = isCelebrating_ && day == selected_;
      if (isBeingWon) completedDay_ = Days[cell];
      state = {.DayNum = std::int32_t(unsigned(day->day())),
               .Completed = !isBeingWon && IsWon(*day),
               .IsCurrent = day == currentDate_,
               .IsLocked = day > currentDate_,
               .IsSelected = day == selected_};
    }
    completedCount_ += state.Completed;
    Days[cell]->Initialize(state, *spriteProvider_);
  }
}

void DailyChallengePopup::SetButtons() {
  const bool isToday = selected_ == currentDate_, isFree = isToday || IsOpen(selected_);
  // With ads off, a past day that isn't open shows neither button.
  const bool isForAd = !isFree && MediationSDKController::AreAdsOn();
  // PlayWinSequence shrinks these to nothing, and this lets them grow back.
  for (const Ref<Object>& inside : {UnlockedButtonInside, LockedButtonInside}) Tweens::Scale(inside, 1, 0.1f);
  // While a win is celebrated nothing stands there yet: who aims at "Play" shouldn't get an ad.
  UnlockedButton->SetActive(isFree && !isCelebrating_);
  LockedButton->SetActive(isForAd && !isCelebrating_);
  UnLockedButtonText->SetContent(Localizer::GetLocalizedString(IsOpen(selected_) ? "key_continue" : "key_play"));
  LockedButtonText->SetContent(Localizer::GetLocalizedString("key_watch"));
  const auto& reward = config_->Reward.GetCurrencyRewards();
  Tag->Owner().SetActive(isToday && !IsWon(selected_) && !reward.empty());
  Tag->Initialize(reward);
  // Reported once, however often the calendar is redrawn, until ClickActionWatch clears the flag.
  if (isForAd && !std::exchange(trackedRewardedOpportunity_, true)) {
    ReportRewardedOpportunity("DailyChallengePopup - past day");
  }
}

/// The bright arrow is drawn pointing to the left, the grey one to the right.
void DailyChallengePopup::ChangeSideButtonSprite() {
  const auto set = [this](MorvelButton& button, Image& arrow, bool isOn, bool isMirrored) {
    button.SetClickableStatus(isOn);
    arrow.Sprite = isOn ? spriteProvider_->ButtonSprite : spriteProvider_->GrayButtonSprite;
    arrow.Place().SetLocalRotation({0, isMirrored ? 180.f : 0, 0});
  };
  // The months run from the one in which the calendar starts to the present one. As the two
  // pictures point in opposite directions, the left arrow is turned when it is off, the right one
  // when it is on.
  const bool hasEarlier = calendarDate_ > MonthOf(DayOf(config_->CalendarStartTimeStampUnixSeconds));
  const bool hasLater = calendarDate_ < MonthOf(currentDate_);
  set(*LeftButton, *LeftButtonImage, hasEarlier, !hasEarlier);
  set(*RightButton, *RightButtonImage, hasLater, hasLater);
}

std::int32_t DailyChallengePopup::SliderValue(std::int32_t completed) const {
  return CalculateSliderValue(completed, config_->FirstChestDayIndex, DaysIn(calendarDate_));
}

void DailyChallengePopup::SetProgressBar() {
  ProgressText->SetContent(std::to_string(completedCount_));
  ProgressBar->Initialize(100, SliderValue(completedCount_));
  ProgressPointer->SetActive(!ProgressBar->IsMax());
}

const std::vector<VeskRewardChestConfig>* DailyChallengePopup::Chests() const {
  const std::size_t month = unsigned(calendarDate_.month()) - 1;
  // Needs two chests for the month, counted from January at 0. The pointer leads into the
  // configuration and holds only as long as config_ does.
  return month < config_->Chests.size() && config_->Chests[month].size() >= 2 ? &config_->Chests[month] : nullptr;
}

void DailyChallengePopup::SetChests() {
  const std::vector<VeskRewardChestConfig>* chests = Chests();
  if (!chests) return;
  const std::int32_t first = config_->FirstChestDayIndex, all = DaysIn(calendarDate_);
  ProgressChests.at(0)->Initialize((*chests)[0], {.Completed = completedCount_ >= first, .Day = first});
  ProgressChests.at(1)->Initialize((*chests)[1],
                                   {.Completed = completedCount_ >= all, .Day = all, .BubblePlace = Vec2{50, 50}});
  // The chest that is due next, kept as a copy. With the first chest at 10 and the tenth day being
  // celebrated, 9 are counted, so this is still the first chest, the one that OpenChest then
  // gives.
  rewardChestConfig_ = (*chests)[completedCount_ < first ? 0 : 1];
  MainChest->Initialize(rewardChestConfig_, {.Completed = completedCount_ >= all});
}

// What the player does.

/// The buttons are for a day that can be seen: the latest of that month that was missed, or the one that is chosen.
void DailyChallengePopup::SwitchMonth(std::int32_t direction) {
  // Adding months carries over the year, so December leads to January of the next one.
  const CalendarMonth month = calendarDate_ + std::chrono::months(direction < 0 ? -1 : 1);
  const CalendarDay last = std::min(CalendarDay(month / std::chrono::last), currentDate_);
  // Only selected_ changes. The day that the player chose stays in chosen_ and is selected again
  // on returning to its month.
  selected_ = MonthOf(chosen_) == month ? chosen_ : FindFirstNonCompletedDay(month / 1, last, IsWon).value_or(last);
  UpdateCalendar(month);
}

void DailyChallengePopup::OnEvent(MetaEvents::DailyChallengeDaySelected e) {
  chosen_ = selected_ = calendarDate_ / e.Day;
  UpdateCalendar(calendarDate_);
}

void DailyChallengePopup::PlayButtonClicked(bool isFree) {
  isFree ? Play(selected_ == currentDate_ ? Day::Today : Day::Previous) : ClickActionWatch();
}

void DailyChallengePopup::ClickActionWatch() {
  if (!IsRewardedAdAtHand(TriggerPrefix::DailyChallengeRewardedAd, Warning)) return;
  using Record = DailyChallengeEntity;
  // Asked before the ad is shown, so that nobody watches one for a day that has no level.
  if (!Record::CanCalculateDailyChallengeData(UnixSecondsOf(selected_), Record::Day::Previous)) return;
  trackedRewardedOpportunity_ = false;
  // The day is the one that was paid for, even if midnight passes behind the ad.
  auto watched = [popup = Ref(*this), day = selected_](bool isEarned) {
    // The Ref is empty if the popup was destroyed behind the ad.
    if (!isEarned || !popup) return;
    popup->selected_ = day;
    popup->Play(Day::Previous);
  };
  ShowRewardedAd(TriggerPrefix::DailyChallengeRewardedAd, watched, Warning);
}

void DailyChallengePopup::Play(Day day) {
  // Calls the base on purpose: the popup's own version would run the quit action, though the
  // player is going on to a level.
  BasePopup::ClosePopupClick(/*checkMute=*/true);
  EventBus<MetaEvents::PlayDailyChallenge>::Raise(
      {.PreviousDay = day == Day::Previous, .DateToPlay = UnixSecondsOf(selected_)});
}

void DailyChallengePopup::ClosePopupClick(bool checkMute) {
  if (quitAction_) quitAction_();
  BasePopup::ClosePopupClick(checkMute);
}

void DailyChallengePopup::OnEvent(CommonEvents::UpdateTickSecond) {
  const std::optional<std::int64_t> now = ServerSeconds();
  // A celebration isn't interrupted by midnight, as a redraw would show the day as won in the
  // middle of its animation.
  if (!config_ || isCelebrating_ || !now || DayOf(*now) == currentDate_) return;
  Initialize({.QuitAction = quitAction_, .FromButtonClick = true});
}

// A day was won.

Task<> DailyChallengePopup::PlayWinSequence() {
  InputBlock block(InputBlock::Prioritized);
  // The redraw left out the day being won, so it is added here.
  const std::int32_t count = completedCount_ + 1;
  co_await completedDay_->AnimateToken();
  completedDay_->AddParticle(*FinishParticle);
  PlaySound(Sounds::DailyChallengeToken);

  const bool reachesChest = (count == config_->FirstChestDayIndex || count == DaysIn(calendarDate_)) && Chests();
  // Without a chest, the text is set by the redraw in Show.
  if (reachesChest) ProgressText->SetContent(std::to_string(count));
  // With the first chest at 10, the tenth day moves the bar from 44 to 49.
  co_await ProgressBar->SetFillAmountAsync(SliderValue(count));
  if (reachesChest) {
    OpenChest();
    // The block isn't released here, because the chest's animation follows.
    co_return block.HandOver();
  }
  // Shrunk so that SetButtons, called through Show, can let them grow in. This Show isn't for a
  // win, so it ends the celebration and counts the new day as completed.
  for (const Ref<Object>& inside : {UnlockedButtonInside, LockedButtonInside}) inside->Place().SetLocalScale(0);
  Show({.QuitAction = quitAction_});
  block.Release();
}

/// The calendar makes room for the rewards on their way, and comes back when they have arrived.
void DailyChallengePopup::OpenChest() {
  // The callbacks run later and hold this Ref rather than the bare pointer, so that they can tell
  // whether the popup still exists.
  const Ref<DailyChallengePopup> popup = this;
  auto comeBack = [popup] {
    if (!popup) return;
    popup->Initialize({});
    PopupManager::Instance()->PopupBg->Tint.a = PopupOpening().Alpha;  // the chest's stage has cleared the dim
    PopupManager::PopupOpenAnimation(*popup, nullptr);
  };
  // The reward is copied, because a redraw replaces rewardChestConfig_ with the next chest that is
  // due.
  auto spill = [reward = rewardChestConfig_.Reward, comeBack] {
    PlayedGame().RewardAnimationController->SetChestRewards(reward, {.Origin = {0, -247}, .Callback = comeBack});
  };
  auto letFly = [popup] {
    InputBlock block;
    // The popup is scaled to nothing rather than closed, so that comeBack can open it again. The
    // rewards are sent home even if it is gone.
    if (popup) popup->OpenScaleTarget->Place().SetLocalScale(0);
    SendChestRewardsHome();
    block.HandOver();  // to the last of them
  };
  CombinedPopupManager::GetInstance()->OpenChestAnimPopup({.FinishAction = letFly,
                                                           .EntityAction = spill,
                                                           .Jump = {AnimationCurve},
                                                           .Chest = MainChest->RewardChest->ChestSkeleton},
                                                          FeatureID::None);
}

}  // namespace quillon
