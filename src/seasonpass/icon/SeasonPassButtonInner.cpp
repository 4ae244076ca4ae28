/*
 * Draws the season's home icon from the shared ActiveSeason. OnCreated leaves it switched off;
 * ShowSeason sets it up once per season start and refreshes the labels on every call. Won points
 * arrive in two steps: they wait in the saved entity until AnimateToken's last token lands, then
 * OnSeasonPassIconHit adds them to Point and lets the ring move. When the ring is done, its
 * callback sets colour, badge and label. While tokens wait, set-up holds those back so that the
 * icon does not run ahead of the flight.
 */
#include "seasonpass/icon/SeasonPassButtonInner.h"

#include <algorithm>

#include "app/Feedback.h"
#include "data/Game.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/persistence/SaveManager.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardLists.h"
#include "seasonpass/SeasonLook.h"

namespace quillon {

void SeasonPassButtonInner::OnCreated() {
  BaseHomeIconInner::OnCreated();
  ProgressBar->SetMinMax({0.15f, 0.85f});
  // Lets others reach the icon through the season; MakeSampleSeason keeps this pointer when it
  // replaces the rest.
  CurrentSeason().SeasonPassButtonInner = this;
  DisableSelf();
}

void SeasonPassButtonInner::OnDisabled() {
  BaseHomeIconInner::OnDisabled();
  for (const Ref<Image>& token : Tokens) {
    if (token) PutBack(*token);
  }
}

void SeasonPassButtonInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = PlayedGame().ActiveSeason, .IsMain = true});
}

// What it shows.

void SeasonPassButtonInner::ShowSeason() {
  InitStatus();
  ArrangeTextAndNotification();
}

void SeasonPassButtonInner::InitStatus() {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  // Stores the new start and compares the old one in a single step. After DisableSelf the optional
  // is empty and equals no start, so the next call sets everything up again.
  if (std::exchange(initializedSeasonStart_, saved.StartSeconds) == saved.StartSeconds) return;
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  EnableSelf();
  ButtonIcon->Sprite = art.ButtonIcon;
  ButtonIconBase->Sprite = art.ButtonIconBase;
  ButtonIconBadge->Sprite = art.ButtonIconBadge;
  for (const Ref<Image>& token : Tokens) token->Sprite = art.PopupSeasonIcon;
  InitProgressBar(saved.Point);
  // With tokens still to fly, colour and label are left to the landing.
  if (saved.WaitingTokenPoint == 0) ArrangeButtonProperties();
}

void SeasonPassButtonInner::EnableSelf() {
  EnableIcon();
  ProgressBar->Owner().SetActive(true);
  IconBackground->SetActive(true);
}

void SeasonPassButtonInner::DisableSelf() {
  initializedSeasonStart_.reset();
  DisableIcon();
  ProgressBar->Owner().SetActive(false);
  IconBackground->SetActive(false);
}

void SeasonPassButtonInner::InitProgressBar(std::int32_t points) {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  auto show = [&](std::int32_t max, std::int32_t value) {
    ProgressBar->Initialize(max, value, art.ProgressBarBgColor, art.CenterColor, art.ProgressColor);
  };
  const SeasonPassPhaseData* phase = json.GetPhaseData(json.FindPhaseFromPoints(points));
  // Without a phase to measure, or with all of them done, the ring is simply full.
  if (!phase || json.IsAllPhasesCompleted(points)) return show(100, 100);
  const std::int32_t inPhase = json.FindPhasePoints(points), total = phase->TotalPoint;
  LogManager::Log("SeasonPass: phase: ", phase->PhaseID, " phase/total point:  ", inPhase, " / ", total,
                  " totalpoint: ", season.SeasonPassItemEntity->Point);
  // An unclaimed reward fills the ring whatever the points are: 1 point of 4 shows as 1 of 4, but
  // as 4 of 4 while something can be claimed.
  show(total, season.CountUnclaimedRewards() > 0 ? total : std::min(inPhase, total));
  if (season.SeasonPassItemEntity->WaitingTokenPoint == 0) SetProgressBar(FillMode::AtOnce);
}

void SeasonPassButtonInner::SetProgressBar(FillMode mode) {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const std::int32_t points = season.SeasonPassItemEntity->Point;
  const bool isFull = season.CountUnclaimedRewards() > 0 || json.IsAllPhasesCompleted(points);
  // The callback may come after the icon is gone, so it holds a Ref and checks it. The full value
  // is the maximum that the last InitProgressBar set.
  ProgressBar->SetValue(isFull ? ProgressBar->maxValue : json.FindPhasePoints(points), mode, [self = Ref(this)](bool) {
    if (self) self->ArrangeButtonProperties();
  });
}

void SeasonPassButtonInner::ArrangeButtonProperties() {
  const ActiveSeason& season = CurrentSeason();
  if (!season.Available) return;
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  // A finished round keeps the claim colour until it is marked as removed, even with nothing left
  // to claim.
  const bool isInviting = season.CountUnclaimedRewards() > 0 || (saved.IsFinished && !saved.Removed);
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  ProgressBar->SetProgressColor(isInviting ? art.ProgressColorClaim : art.ProgressColor);
  ArrangeTextAndNotification();
}

// A claim changes the unclaimed count, which decides whether the ring is full, so the ring is
// built again. The second call is needed because InitProgressBar can return without reaching the
// labels.
void SeasonPassButtonInner::UpdateButtonAfterClaimClick() {
  InitProgressBar(CurrentSeason().SeasonPassItemEntity->Point);
  ArrangeButtonProperties();
}

void SeasonPassButtonInner::ArrangeTextAndNotification() {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  // Keeps the old badge and label during the flight. The landing sets WaitingPoint to 0, which
  // lifts this.
  if (saved.WaitingTokenPoint > 0 && saved.WaitingPoint > 0) return;
  if (saved.IsFinished || SecondsLeftOfSeason() < 1) {
    ArrangeNotification("!");
    return ArrangeClaim("key_finished");
  }
  const std::int32_t count = season.CountUnclaimedRewards(WaitingPoints::LeftOut);
  // Zero points within the phase means that Point stands exactly on a border between phases.
  const bool isBetweenPhases = season.ActiveSeasonJsonData->FindPhasePoints(saved.Point) == 0;
  ArrangeNotification(count > 0 ? std::to_string(count) : "");
  // While points still wait, rewards bring up the open label only on such a border; otherwise the
  // countdown stays beside the badge.
  ArrangeClaim(count > 0 && (saved.WaitingPoint == 0 || isBetweenPhases) ? "key_open" : "");
}

void SeasonPassButtonInner::ArrangeNotification(std::string text) {
  text.empty() ? NotificationBadge->StopNotification() : NotificationBadge->StartNotification(std::move(text));
}

void SeasonPassButtonInner::ArrangeClaim(std::string_view key) {
  ClaimText->Owner().SetActive(!key.empty());
  CountdownText->Owner().SetActive(key.empty());
  if (key.empty()) return SetCountdownText();
  // shownClaimKey_ is a view and copies nothing, so a key must outlive the icon. The callers pass
  // string literals.
  if (std::exchange(shownClaimKey_, key) != key) ClaimText->SetKey(std::string(key));
}

void SeasonPassButtonInner::SetCountdownText() {
  std::int64_t left = SecondsLeftOfSeason();
  // With 192,000 seconds left, 1,200 are cut off and 190,800 remain, so the label is rewritten
  // once an hour instead of once a second. Under a day every second counts.
  if (left >= UtilsDate::OneDayInSeconds) left -= left % 3600;  // only days and hours show
  if (std::exchange(shownSecondsLeft_, left) != left) CountdownText->SetContent(SeasonCountdownText());
}

Task<> SeasonPassButtonInner::SetSkeleton(Asset<SkeletonData> data, std::string animation) {
  IconSkeleton->Become(std::move(data), "SEASON_PASS");
  co_await NextFrame().Under(LifeToken());
  IconSkeleton->Loop(animation);
}

Task<> SeasonPassButtonInner::ShowNextSeasonStart() {
  const Ref<Game> game = Game::Instance();
  // The lambda holds its own Ref to the game, and the method is static, so the wait does not
  // depend on an icon.
  co_await Until([game] {
    return !game->RewardAnimationController->IsAnimating() && !game->RewardAnimationController->IsWaitingAnimation();
  });
  game->AutoPopupManager->IsNextPopupOpened();
}

// Points and rewards on their way.

Task<> SeasonPassButtonInner::AnimateToken(std::function<void()> callback, std::function<void()> startCallback,
                                           std::int32_t count) {
  // Tokens before the last one change nothing, so the points are added once however many fly. The
  // callback may be empty, but startCallback is called unchecked and must not be.
  auto landed = [this, callback](bool isLast) {
    if (!isLast) return;
    OnSeasonPassIconHit();
    if (callback) callback();
  };
  // With nothing to fly, the start is still reported before the landing, and waiting points of an
  // available season are still added.
  if (!CurrentSeason().Available || count <= 0 || Tokens.empty()) {
    startCallback();
    co_return landed(/*isLast=*/true);
  }
  FlyTokens(Tokens, count, {.Target = ButtonIcon->Owner(), .Particle = TokenParticle, .Landed = landed});
  co_await Seconds(0.1).Under(LifeToken());
  // Reports that the flight has begun, not that it has ended; InitAction of the outer icon goes on
  // from here.
  startCallback();
}

void SeasonPassButtonInner::OnSeasonPassIconHit() {
  const ActiveSeason& season = CurrentSeason();
  if (!season.Available) return;
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  // Must be read before ArrangeWaitingPoints, which changes the Point that `saved` refers to.
  const std::int32_t oldPhase = json.FindPhaseFromPoints(saved.Point);
  ArrangeWaitingPoints(season, Saving::Later);
  const std::int32_t newPhase = json.FindPhaseFromPoints(saved.Point);
  const SeasonPassPhaseData *before = json.GetPhaseData(oldPhase), *now = json.GetPhaseData(newPhase);
  // In the bank phase, or with no known phase, the ring stays put and just the colour and labels
  // are renewed.
  if (!before || before->IsBankPhase) return ArrangeButtonProperties();
  const std::int32_t total = now ? now->TotalPoint : 0;
  LogManager::Log("SeasonPass: new phase: ", newPhase, " old phase:  ", oldPhase,
                  "  phase/total point:  ", json.FindPhasePoints(saved.Point), "/", total, " totalpoint: ", total);
  if (newPhase > oldPhase) Instantiate(*PhaseUpdateParticle, &Owner());
  PlaySound(Sounds::SeasonPassIconProgressBar);
  SetProgressBar(FillMode::Animated);
}

void SeasonPassButtonInner::ArrangeWaitingPoints(const ActiveSeason& activeSeason, Saving saving) {
  SeasonPassItemEntity& saved = *activeSeason.SeasonPassItemEntity;
  // Point 3 with 2 waiting becomes 5 with 0 waiting. As the waiting points are cleared in the same
  // step, a second call adds nothing.
  saved.Point += std::exchange(saved.WaitingPoint, 0);
  if (saving == Saving::Now) SaveManager::SaveSeasonPassEntity();
}

void SeasonPassButtonInner::AddRewardsToAnimation(const RewardOfferData& reward) {
  RewardLists::Of(reward).Queue({.LevelWin = true, .SetDisplay = true});
}

}  // namespace quillon
