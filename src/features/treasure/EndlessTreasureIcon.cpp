/*
 * Decides when the endless treasure's icon shows at home, which of two forms it takes, and when
 * its badge is lit. Feed stores the config; from then on IsDisabled runs CheckTime, which enters
 * the current round, hands a new one to the inner part and switches the icon on or off. OnStep
 * asks IsDisabled, so it also drives these checks. The inner part keeps its own copy of the end,
 * form and offers, and passes them to the popup on a tap.
 */
#include "features/treasure/EndlessTreasureIcon.h"

#include <utility>

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "framework/utils/RecurringWindow.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"

namespace quillon {

void ShowTreasureCountdown(Text& text, std::int64_t endMs) {
  text.SetContent(CountdownWords((double(endMs) - Game::CurrentTime()) / 1000));
}

// The inner part.

void EndlessTreasureIconInner::SetWindow(std::int64_t endMs, bool vertical, const EndlessOffers::List& offers) {
  currentEndDate_ = endMs;
  vertical_ = vertical;
  endlessOfferDataList_ = offers;
  CheckBadge();
}

void EndlessTreasureIconInner::OnEnabled() {
  BaseHomeIconInner::OnEnabled();
  CheckBadge();
}

void EndlessTreasureIconInner::CheckBadge() {
  // The empty list must be ruled out first, because At can't take one.
  if (endlessOfferDataList_.empty() || !EndlessOffers::IsFree(EndlessOffers::At(endlessOfferDataList_, 0)))
    return NotificationBadge->StopNotification();
  NotificationBadge->StartNotification();
}

void EndlessTreasureIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  CombinedPopupManager::ShowEndlessOfferPopup(currentEndDate_, vertical_, endlessOfferDataList_, /*isUserClick=*/true);
}

// The outer part.

void EndlessTreasureIconOuter::Feed(const VeskEndlessConfig& config) {
  Disable();
  config_ = config;
  for (auto* offers : {&config_->VerticalEndlessOfferDataList, &config_->VodorEndlessOfferDataList})
    *offers = EndlessOffers::Obtainable(*offers);
  // No longer matches the round's start, so the next CheckTime sets up the window again with the
  // new offers.
  currentStartDate_ = -1;
  CheckOfferValidity();
}

const EndlessOffers::List& EndlessTreasureIconOuter::Offers() const {
  return vertical_ ? config_->VerticalEndlessOfferDataList : config_->VodorEndlessOfferDataList;
}

// Not a plain question: it may switch the icon on or off before it answers.
bool EndlessTreasureIconOuter::IsDisabled() {
  if (!config_) return true;
  CheckTime();
  return BaseHomeIconOuter::IsDisabled();
}

void EndlessTreasureIconOuter::CheckTime() {
  const double now = Game::CurrentTime();
  const RecurringWindow windows{config_->StartUnix * 1000, config_->DurationSeconds * 1000,
                                config_->IntervalSeconds * 1000};
  const TimeWindow round = PlayedGame().ShopEntity->EnterEndlessRound(windows);
  // Stores the new start and compares the old one, so this block runs once for a round and not at
  // each step.
  if (std::exchange(currentStartDate_, round.Start) != round.Start) {
    currentEndDate_ = round.End;
    // Even windows are vertical and odd ones are the snake: window 6 is vertical, window 7 the
    // snake.
    vertical_ = windows.IndexAt(double(round.Start), RecurringWindow::End::Outside) % 2 == 0;
    dynamic_cast<EndlessTreasureIconInner&>(*InnerParent).SetWindow(currentEndDate_, vertical_, Offers());
    IconSkeleton->Become(SkeletonDataList.at(vertical_ ? 0 : 1), vertical_ ? "OFFER_1_ICON" : "OFFER_2_ICON");
    IconSkeleton->Loop("animation");
  }
  const bool runs = now >= double(currentStartDate_) && now < double(currentEndDate_);
  const bool shows = runs && !lockedByLevel_ && !Offers().empty();
  // Acts only on a change: shown but still disabled enables, hidden but still enabled disables. It
  // must ask the base class, as its own IsDisabled would call CheckTime again without end.
  if (shows == BaseHomeIconOuter::IsDisabled()) shows ? Enable() : Disable();
}

bool EndlessTreasureIconOuter::CheckOfferValidity() {
  if (!config_) return false;
  const UserEntity& user = *PlayedGame().UserEntity;
  // The level is read here and not in CheckTime, so a level that was gained counts from the next
  // call, such as when the home page is enabled.
  lockedByLevel_ = user.Level < config_->ShowLevel;
  return !IsDisabled();
}

void EndlessTreasureIconOuter::OnEvent(MetaEvents::MetaPageEnabled) { CheckOfferValidity(); }

void EndlessTreasureIconOuter::OnStep() {
  if (!IsDisabled()) ShowTreasureCountdown(*CountDown, currentEndDate_);
}

}  // namespace quillon
