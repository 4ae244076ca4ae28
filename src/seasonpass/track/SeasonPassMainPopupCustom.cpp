/*
 * Drives the season popup from opening to close. Initialize takes the saved record and the
 * season's data, dresses the popup and calls BuildList, which compares the points last replayed
 * with those earned and starts Replay unless the season is finished. Replay fills the bar phase by
 * phase, moves the divider down the track and leaves the resting state to EndAnimation. A tick
 * each second updates the countdown, or closes the popup once its season is gone.
 * IsPhaseAnimationActive is shared beyond the popup, so EndAnimation, closing and destruction each
 * clear it.
 */
#include "seasonpass/track/SeasonPassMainPopupCustom.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/persistence/SaveManager.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsScreen.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/track/SeasonPassRows.h"

namespace quillon {

std::string SeasonPassMainPopupCustom::GetName() const { return NameWithPlace("seasonpass_main_"); }

Task<> SeasonPassMainPopupCustom::ShowSample() {
  const auto season = co_await MakeSampleSeason();
  Initialize(season);
}

Task<> SeasonPassMainPopupCustom::Initialize(std::shared_ptr<ActiveSeason> season) {
  co_await Until([this] { return Owner().IsActive(); }).Under(LifeToken());
  // Checked after the wait, during which the season can have ended.
  if (!season->Available) co_return ClosePopupClick(true);
  saved_ = season->SeasonPassItemEntity;
  json_ = season->ActiveSeasonJsonData;
  isOpenedBefore_ = std::exchange(saved_->IsOpenedBefore, true);
  if (!isOpenedBefore_) {
    EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
    SaveManager::SaveSeasonPassEntity();
  }
  purchaseSuccess_ = std::exchange(saved_->IsPaidAnimationWaiting, false);
  // TakeThanks stands first so that it is called without a purchase as well; after the && it would
  // be skipped then.
  isGiftToShow_ = PlayedGame().SeasonPassEntity->TakeThanks() && purchaseSuccess_;
  ArrangeTexts();
  ArrangeArt();
  // Has to follow ArrangeTexts: once the season has ended it hides the gold pass parts and
  // replaces the info text set there.
  SetCountdown();
  RewardDialogueItemPool->Initialize({{.TypeName = "RewardDialogueItem",
                                       .Template = RewardDialogueItemTemplate,
                                       .SortingTag = "Untagged",
                                       .InitSize = 3,
                                       .AutoExpand = true}});
  BuildList();
  SetDetail(GoldPassProductId(*season));
  EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = TriggerPrefix::Meta});
}

void SeasonPassMainPopupCustom::ArrangeTexts() {
  const float margin = UtilsScreen::GetTopScreenMargin();
  LogManager::LogAll("Notch Height: ", UtilsScreen::GetUnusableAreaHeightTotal(), " Top margin: ", margin);
  if (CloseButton) UtilsScreen::SetPosY(CloseButton->Place(), CloseButton->Place().AnchoredPosition().y - margin);
  if (saved_->IsPaid) GoldPassText->Place().SetAnchoredPosition({0, 10});
  GoldPassButton->Owner().SetActive(!saved_->IsPaid);
  GoldPassActivated->SetActive(saved_->IsPaid);
  GoldPassText->SetContent(GoldPassTitle());
  SeasonPassNameText->SetContent(SeasonTitle());
  GoldPassActivateText->SetContent(SeasonWords("season_pass_activate"));
  ClaimAllText->SetContent(SeasonWords("season_pass_claim_all"));
  ActivatedText->SetContent(SeasonWords("season_pass_activated"));
  InfoText->SetContent(SeasonWords("season_pass_main_popup_info"));
}

void SeasonPassMainPopupCustom::ArrangeArt() {
  const SeasonPassSeasonContent& art = *CurrentSeason().ActiveSeasonContent;
  ProgressBarImage->Tint = art.ProgressBarBgColor;
  MainUIGradient->Upper = art.MainLightColor;
  MainUIGradient->Lower = art.MainDarkColor;
  HeaderBar->Sprite = art.Headerbar;
  BottomBar->Sprite = art.BottomBackground;
  PhaseNoBackground->Sprite = art.ScoreUI;
  SeasonCoinImage->Sprite = art.PopupSeasonIcon;
  TopImage->Sprite = art.MainPopupHeader;
  HeaderTimeBg->Sprite = art.HeaderTimeBg;
  for (const Ref<Image>& divider : HeaderDividers) divider->Sprite = art.HeaderDivider;
  HeaderCover->Show(HeaderCoverController::Cover::Image);
  if (const Object* effect = art.IsUseHeaderParticle ? Layouts::Find(art.HeaderParticle) : nullptr)
    Instantiate(*effect, &TopImage->Owner());
}

bool SeasonPassMainPopupCustom::ShowsActiveSeason() const {
  // Compares the record itself, so a new season that is available but has another record doesn't
  // count as this one.
  return CurrentSeason().Available && CurrentSeason().SeasonPassItemEntity == saved_;
}

bool SeasonPassMainPopupCustom::HasEnded() const { return saved_->IsFinished || SecondsLeftOfSeason() < 1; }

void SeasonPassMainPopupCustom::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!saved_ || Owner().IsDying()) return;
  if (ShowsActiveSeason()) return SetCountdown();
  if (AnimatingItemCount == 0) ClosePopupClick(true);  // the last claim has ended the season, and is still to be seen
}

void SeasonPassMainPopupCustom::SetCountdown() {
  if (!HasEnded()) return CountDownText->SetContent(SeasonCountdownText());
  ClaimAllButton->Owner().SetActive(true);
  GoldPassButton->Owner().SetActive(false);
  GoldPassActivated->SetActive(false);
  GoldPassText->Owner().SetActive(false);
  CountDownText->SetContent(Localizer::GetLocalizedString("key_finished"));
  InfoText->SetContent(SeasonWords("season_pass_main_popup_finished_info"));
}

void SeasonPassMainPopupCustom::BuildList() {
  // The span from old to new is what Replay shows. With old phase 2 and new phase 4 it completes
  // phases 2 and 3 and ends on 4; with equal phases the bar may still grow but the divider stays.
  oldPoints_ = saved_->ReplayedPoints();
  newPoints_ = saved_->EarnedPoints();
  oldPhase_ = json_->FindPhaseFromPoints(oldPoints_);
  newPhase_ = json_->FindPhaseFromPoints(newPoints_);
  *SeasonPassPhaseItemUI::IsAnimateLockIcon = purchaseSuccess_;
  // A replay that was closed half-way has left these behind.
  *SeasonPassPhaseDividerController::LockObjectBlockForAnimation = false;
  *SeasonPassClaimableControllerBase::IsForceOpenClaimButton = false;
  // A season that is over has no replay, and shows where it has ended.
  if (saved_->IsFinished) reachedPhase_ = newPhase_;

  LayoutPass::RebuildNow(Owner());
  MultiRecyclingController->Initialize(SeasonPassModelFactory::CreateScrollUIModels(*json_),
                                       SeasonPassModelFactory::CreateScrollParentUIModel(this, purchaseSuccess_));
  ShowProgress(saved_->IsFinished ? newPoints_ : oldPoints_);
  // A purchase is shown from the top, and so is a start in phase 0 or 1; otherwise the old phase
  // is put in the middle.
  MultiRecyclingController->Scroller().ScrollCellFromTop(purchaseSuccess_ || oldPhase_ < 2 ? 0 : oldPhase_, -1,
                                                         RowAt::Middle);
  if (saved_->IsFinished) return EndAnimation();
  // Runs on its own. It first waits 0.3 seconds, so the scroll lock raised on the next line comes
  // before EndAnimation's unlock.
  Replay().Under(LifeToken());
  if (oldPhase_ < newPhase_) EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
}

SeasonPassPhaseItemUI* SeasonPassMainPopupCustom::RowOfPhase(std::int32_t phase) const {
  // Cells are one ahead of phases: phase 4 is cell 5. The row can go as the list scrolls, so
  // callers look it up again after a wait or hold it in a Ref.
  const Object* row = MultiRecyclingController->GetCell(phase + 1);
  return row ? row->Get<SeasonPassPhaseItemUI>() : nullptr;
}

// The replay.

Task<> SeasonPassMainPopupCustom::Replay() {
  *IsPhaseAnimationActive = true;
  co_await RealSeconds(0.3);
  co_await Until([this] { return Owner().IsActive(); });
  co_await AnimateProgressBar().Under(LifeToken());
  if (oldPhase_ < newPhase_) co_await AnimatePhaseUpdate().Under(LifeToken());
  EndAnimation();
  // A first opening without a new phase neither gives the input back here nor clears the waiting
  // points, and a purchase without one keeps the input too; ClosePopupClick settles both.
  if (oldPhase_ == newPhase_ && !isOpenedBefore_) co_return;
  if (oldPhase_ < newPhase_ || !purchaseSuccess_) GiveInputBack(InputBlock::Prioritized);
  ClearWaitingPopupPoints();
}

void SeasonPassMainPopupCustom::ShowPhaseNumber(std::int32_t phase) {
  const bool exists = json_->GetPhaseData(phase) != nullptr;
  CurrentPhaseText->SetContent(std::to_string(phase));
  PhaseNoText->Owner().SetActive(exists);
  AllPhasesTick->SetActive(!exists);
  // Not once the season has ended, or it would overwrite the finished text.
  if (!exists && !HasEnded()) InfoText->SetContent(SeasonWords("season_pass_main_popup_complete_info"));
}

void SeasonPassMainPopupCustom::ShowBarText(std::int32_t points, std::int32_t total) {
  ProgressBarText->SetContent(JoinText(points, "/", total));
}

void SeasonPassMainPopupCustom::ShowProgress(std::int32_t points) {
  const SeasonPassPhaseData* phase = json_->GetPhaseData(json_->FindPhaseFromPoints(points));
  ShowPhaseNumber(json_->FindPhaseFromPoints(points));
  // Beyond the last phase that one is shown, full.
  const std::int32_t total = phase ? phase->TotalPoint : json_->Phases.empty() ? 0 : json_->Phases.back().TotalPoint;
  // Inside a phase this is the part of its points won so far. Past the end, with a last phase of
  // 30 points, the bar reads 30/30.
  const std::int32_t reached = phase ? json_->FindPhasePoints(points) : total;
  ProgressBar->Initialize(total, reached);
  ShowBarText(reached, total);
}

Task<> SeasonPassMainPopupCustom::FillBar(std::int32_t points, std::int32_t total) {
  PlaySound(Sounds::SeasonPassMainPopupProgress);
  // The text follows the slider: half of 40 reads 20/40. The cast drops fractions, so the exact
  // points are written once the bar has stopped. The reference is checked because the popup can be
  // destroyed while it fills.
  co_await ProgressBar->SetFillAmountAsync(points, [self = Ref(this), total] {
    if (self) self->ShowBarText(std::int32_t(float(total) * self->ProgressBar->GetSliderValue()), total);
  });
  if (!IsObjectDestroyed()) ShowBarText(points, total);
}

Task<> SeasonPassMainPopupCustom::AnimateProgressBar() {
  for (std::int32_t id = oldPhase_; id < newPhase_; ++id) {
    const SeasonPassPhaseData* phase = json_->GetPhaseData(id);
    if (!phase) continue;
    co_await FillBar(phase->TotalPoint, phase->TotalPoint).Under(LifeToken());
    PlaySound(Sounds::SeasonPassMainPopupProgressFull);
    ShowPhaseNumber(id + 1);
    Instantiate(*PhaseCountParticle, &PhaseNoBackground->Owner());
    PhaseNoAnimation->StartAnim(PhaseNoBackground->Owner());
    co_await RealSeconds(0.6);
    ShowProgress(json_->FindPointsFromPhase(id + 1));
  }
  const SeasonPassPhaseData* phase = json_->GetPhaseData(newPhase_);
  const std::int32_t points = json_->FindPhasePoints(newPoints_);
  // Filled only if it moves the bar forward, so reopening without new points plays no sound.
  if (phase && points > ProgressBar->GetCurrentInt()) co_await FillBar(points, phase->TotalPoint).Under(LifeToken());
}

Task<> SeasonPassMainPopupCustom::AnimatePhaseUpdate() {
  PlaySound(Sounds::SeasonPassPhaseOpen);
  // The target row may not exist yet, so the list is asked for its cell, with the same offset of
  // one as in RowOfPhase.
  if (!RowOfPhase(newPhase_)) MultiRecyclingController->AddForceRecycleItem(newPhase_ + 1);
  *SeasonPassPhaseDividerController::LockObjectBlockForAnimation = true;
  if (const Ref<SeasonPassPhaseItemUI> row = RowOfPhase(oldPhase_)) {
    co_await row->DisappearPhaseDivider();
  } else {
    co_await Seconds(0.5);
  }

  LastPhaseAfterAnimationFinished = newPhase_;
  MultiRecyclingController->Scroller().LerpScrollCellFromTop(newPhase_, 1);
  // A jump over more than half of the track takes longer: with 10 phases, 6 new ones give 10 < 12
  // and 0.75 seconds, while 5 give 0.5.
  const float seconds = json_->GetNumberOfPhase() < 2 * (newPhase_ - oldPhase_) ? 0.75f : 0.5f;
  for (std::int32_t phase = oldPhase_; phase < newPhase_; ++phase) {
    if (SeasonPassPhaseItemUI* row = RowOfPhase(phase)) row->EnableClaimButtons();
  }
  // Divides the time among the lines, 0.5 seconds over 2 phases being 0.25 each, and runs beside
  // the wait below. The replay comes here only with a new phase, so the divisor isn't 0.
  FillVerticalLines(seconds / float(newPhase_ - oldPhase_)).Under(LifeToken());
  co_await Seconds(seconds);
  co_await AppearPhaseDividerRoutine().Under(LifeToken());
  *SeasonPassPhaseDividerController::LockObjectBlockForAnimation = false;
}

Task<> SeasonPassMainPopupCustom::FillVerticalLines(float seconds) {
  for (std::int32_t phase = oldPhase_; phase < newPhase_ && RowOfPhase(phase); ++phase) {
    RowOfPhase(phase)->AnimateVerticalFill(seconds);
    co_await Seconds(seconds);
  }
}

Task<> SeasonPassMainPopupCustom::AppearPhaseDividerRoutine() {
  EventBus<MetaEvents::SeasonPassPhaseDividerAnimationFinished>::Raise({});
  const double giveUp = Game::CurrentTime() + 500;
  // Scrolling may not have brought the row yet. The limit keeps a row that never comes from
  // holding up the replay, and then no divider appears.
  co_await Until([this, giveUp] { return RowOfPhase(newPhase_) || Game::CurrentTime() >= giveUp; });
  if (const Ref<SeasonPassPhaseItemUI> row = RowOfPhase(newPhase_)) co_await row->AppearPhaseDivider();
}

void SeasonPassMainPopupCustom::EndAnimation() {
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = false});
  *IsPhaseAnimationActive = false;
  *SeasonPassClaimableControllerBase::IsForceOpenClaimButton = false;
  LastPhaseAfterAnimationFinished = -1;
  // Set before the rows are refreshed, since they can read it through ReachedPhase.
  reachedPhase_ = newPhase_;
  for (std::int32_t phase = 0; phase < json_->GetNumberOfPhase(); ++phase) {
    if (SeasonPassPhaseItemUI* row = RowOfPhase(phase)) row->ArrangeVerticalFill();
  }
}

void SeasonPassMainPopupCustom::ClearWaitingPopupPoints() {
  // Zeroed as it is read, so the calls from Replay, closing and destruction save once at most for
  // the same points.
  if (saved_ && std::exchange(saved_->WaitingPopupPoint, 0) > 0) SaveManager::SaveSeasonPassEntity();
}

// What the player does.

void SeasonPassMainPopupCustom::AddRewardsToEntity(const RewardOfferData& offerData, SeasonTrack track) {
  RewardMechanicController::AddSeasonRewardsToEntity(
      offerData, RewardMechanicController::Claim::Now,
      JoinText(TriggerPrefix::SeasonPass, "_", saved_->Phase, "_", int(track)));
}

void SeasonPassMainPopupCustom::GoldPassActivateClicked() {
  if (!HasEnded()) OfferGoldPass();  // the title of the golden track is still there then
}

void SeasonPassMainPopupCustom::InfoIconClicked() {
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = PlayedGame().ActiveSeason, .IsInfo = true});
}

void SeasonPassMainPopupCustom::PlayClicked() {
  PreventAutoPopup = true;  // none is to open over the way into the level
  ClosePopupClick(true);
  EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = FeatureID::SeasonPass});
}

void SeasonPassMainPopupCustom::ClaimAllClicked() {
  ClosePopupClick(true);
  // If another season has taken over, nothing is booked on the old record.
  if (!ShowsActiveSeason()) return;
  saved_->ProcessFinish();
  saved_->IsFinished = saved_->Removed = true;
  PlayedGame().SeasonPassEntity->LeaveAll();
  SaveManager::SaveSeasonPassEntity();
  EventBus<MetaEvents::SeasonFinished>::Raise({});
  EventBus<MetaEvents::GenericSeasonPassPopupDismissed>::Raise({});
  PlayedGame().RewardAnimationController->AnimateWaitingRewards();
}

void SeasonPassMainPopupCustom::ClosePopupClick(bool checkMute) {
  // Closing in mid-replay unlocks the scroll, as EndAnimation may never run; the exchange keeps a
  // second close from doing it again.
  if (std::exchange(*IsPhaseAnimationActive, false)) EventBus<CoreEvents::LockScroll>::Raise({.Lock = false});
  GiveInputBack(InputBlock::Prioritized);
  BasePopup::ClosePopupClick(checkMute);
  ClearWaitingPopupPoints();
}

void SeasonPassMainPopupCustom::OnDestroyed() {
  BasePopup::OnDestroyed();
  *IsPhaseAnimationActive = false;
  // Covers a popup destroyed without being closed. At shutdown the game can be gone already, and
  // then nothing is saved.
  if (Game::Instance()) ClearWaitingPopupPoints();
}

}  // namespace quillon
