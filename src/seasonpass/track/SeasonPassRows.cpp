/*
 * Fills the rows of the season track and handles taps on them. A phase row gets its model when it
 * scrolls in, works out from the season's record which phase is in progress, and derives its
 * shade, divider, cards and locks from that. A tap either books a claim, saves it and then lets
 * the reward fly, or opens a dialogue. Waiting lock animations hang on binding_, which is renewed
 * on each arrangement and cancelled when the row leaves. The bank reuses the phase row's recycling
 * but replaces its arrangement, while the titles are set up once.
 */
#include "seasonpass/track/SeasonPassRows.h"

#include "app/Localizer.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/persistence/SaveManager.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Instantiate.h"
#include "events/FirebaseEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/lists/BaseRecyclingController.h"
#include "rewards/flights/Landing.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/track/SeasonPassMainPopupCustom.h"

namespace quillon {

using CardState = SeasonPassClaimableControllerBase::State;

void SeasonPassPhaseItemUI::Initialize(quillon::BaseRecyclingController& controller,
                                       std::shared_ptr<IParentRecycleScrollModel> parentData) {
  BaseRecycleScrollItem::Initialize(controller, parentData);
  // The cast is to a reference, so a parent model of another type throws here instead of leaving a
  // null popup for later.
  seasonPassPopup_ = dynamic_cast<ParentSeasonPassModel&>(*parentData).seasonPassMainPopupCustom;
  for (SeasonTrack track : {SeasonTrack::Free, SeasonTrack::Paid}) {
    ControllerOf(track).Initialize(seasonPassPopup_->RewardDialogueItemPool,
                                   seasonPassPopup_->RewardDialogueItemTemplate);
  }
}

void SeasonPassPhaseItemUI::OnScrollRecycle(int, std::shared_ptr<BaseRecycleScrollModel> model) {
  model_ = std::dynamic_pointer_cast<SeasonPassModel>(model);
  // SeasonPassBank inherits this method, and a row without a fill image skips the step. ArrangeRow
  // is virtual, so the bank draws its own content from here.
  if (VerticalDividerFill) ArrangeVerticalFill();
  ArrangeRow();
}

void SeasonPassPhaseItemUI::OnScrollReturn() {
  // Without a model the row ignores the divider event, which can still reach it while it waits to
  // be used again.
  model_ = nullptr;
  // Ends an OpenLock that is still waiting, which would otherwise go on to read the model just
  // dropped.
  binding_.Cancel();
  Tweens::KillSilently(VerticalDividerFill->Owner());
  SeasonPassPhaseDividerController->Reset();
  FreeClaimableController->Destroy();
  PaidClaimableController->Destroy();
}

void SeasonPassPhaseItemUI::OnDestroyed() {
  BaseRecycleScrollItem::OnDestroyed();
  binding_.Cancel();
}

void SeasonPassPhaseItemUI::OnEvent(MetaEvents::SeasonPassPhaseDividerAnimationFinished) {
  // The divider has come to rest, so the whole row is worked out again from the record and the
  // popup's phase.
  if (model_) ArrangeRow();
}

// What it shows.

SeasonPassClaimableControllerBase& SeasonPassPhaseItemUI::ControllerOf(SeasonTrack track) const {
  if (track == SeasonTrack::Paid) return *PaidClaimableController;
  return *FreeClaimableController;
}

static std::int32_t ReplayedSeasonPhase() {
  return CurrentSeason().ActiveSeasonJsonData->FindPhaseFromPoints(
      CurrentSeason().SeasonPassItemEntity->ReplayedPoints());
}

std::int32_t SeasonPassPhaseItemUI::ShownPhase() const {
  const std::int32_t target = seasonPassPopup_->LastPhaseAfterAnimationFinished;
  // −1 means that the popup has set no target. The further of the two phases then counts: replayed
  // up to 4 but reached 6 gives 6.
  return target != -1 ? target : std::max(ReplayedSeasonPhase(), seasonPassPopup_->ReachedPhase());
}

bool SeasonPassPhaseItemUI::IsCompletedAt(std::int32_t phase) const {
  // The phase in progress isn't complete itself: at 5, row 4 is complete and row 5 is not. Once
  // the phase equals the number of phases, every row is complete whatever its own number.
  return model_->PhaseData.PhaseID < phase || phase == CurrentSeason().ActiveSeasonJsonData->GetNumberOfPhase();
}

CardState SeasonPassPhaseItemUI::StateOf(SeasonTrack track) const {
  const SeasonPassItemEntity& saved = *CurrentSeason().SeasonPassItemEntity;
  // The order of these checks matters. Without the gold pass the paid card is out of reach before
  // its claims or progress are looked at, and a claimed reward stays claimed however far the shown
  // phase is.
  if (track == SeasonTrack::Paid && !saved.IsPaid) return CardState::OutOfReach;
  if (saved.IsPhaseItemClaimed(model_->PhaseData.PhaseID, track)) return CardState::Claimed;
  return IsCompletedAt(ShownPhase()) ? CardState::Claimable : CardState::OutOfReach;
}

void SeasonPassPhaseItemUI::ArrangeVerticalFill() {
  // What the replay has yet to fill is left to it.
  const std::int32_t phase = *SeasonPassMainPopupCustom::IsPhaseAnimationActive ? ReplayedSeasonPhase() : ShownPhase();
  // Only the height is scaled, to all or nothing. A row left at 0 is what AnimateVerticalFill
  // later grows to 1.
  VerticalDividerFill->Place().SetLocalScale({1, IsCompletedAt(phase) ? 1.f : 0.f, 1});
}

void SeasonPassPhaseItemUI::ArrangeArt() {
  const SeasonPassSeasonContent& art = *CurrentSeason().ActiveSeasonContent;
  PhaseNo->SetContent(std::to_string(model_->PhaseData.PhaseID));
  SetSeasonTextStyle({PhaseNo}, art.MainUiPhaseNoTextFont);
  // Either the number or the heart is shown: the free phase has the heart, the others their
  // number.
  PhaseNo->Owner().SetActive(!model_->IsFreePhase);
  PhaseNoLove->Owner().SetActive(model_->IsFreePhase);
  VerticalDivider->Sprite = art.UncompletedProgress;
  VerticalDividerFill->Sprite = art.CompletedProgress;
  PhaseNoLove->Sprite = art.PhaseHeartIcon;
  PhaseNoBackground->Sprite = art.ScoreUI;
  // Native size comes from the sprite, so this has to follow the assignment above.
  PhaseNoLove->SetNativeSize();
  PhaseNoBackground->SetNativeSize();
  LockIcon->Sprite = art.LockIconSprite;
  TopDivider->Sprite = art.PhaseTopDivider;
}

// Draws the row anew from the record, whatever it showed before. It runs when a model arrives and
// again after the divider's animation, so it must bear being repeated for the same phase.
void SeasonPassPhaseItemUI::ArrangeRow() {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassPhaseData& phase = model_->PhaseData;
  ArrangeArt();
  for (SeasonTrack track : {SeasonTrack::Free, SeasonTrack::Paid}) {
    ControllerOf(track).ArrangeImages(phase,
                                      GetRewardSprites(phase.RewardOf(track), CoinSprite, CosmeticCurrencySprite));
    ControllerOf(track).ArrangeState(StateOf(track));
  }
  const std::int32_t shown = ShownPhase();
  Shade->SetActive(!IsCompletedAt(shown));
  // The line belongs to the phase in progress. When all phases are complete no row gets it, and
  // the free phase doesn't show it even while in progress.
  SeasonPassPhaseDividerController->Arrange(shown == phase.PhaseID && !IsCompletedAt(shown) && !model_->IsFreePhase,
                                            season.ActiveSeasonContent->PhaseDivider);

  const bool isPaid = season.SeasonPassItemEntity->IsPaid;
  // A new token ends the lock animation of an earlier arrangement, so that two don't run on the
  // same card.
  const Token token = binding_.Renew();
  // After a purchase the lock is still drawn shut although the pass is paid, so that OpenLock has
  // something to open.
  ShutSeasonLock(*PaidClaimableController->PhaseLock, !isPaid || *IsAnimateLockIcon);
  if (isPaid && *IsAnimateLockIcon) OpenLock(token);
}

Task<> SeasonPassPhaseItemUI::OpenLock(Token token) {
  // StateOf would already say claimable here, as the pass is paid. The card is held back until its
  // lock has opened.
  PaidClaimableController->ArrangeState(CardState::OutOfReach);
  if (model_->IsFreePhase) PaidClaimableController->ClaimButton->SetClickableStatus(false);
  co_await Seconds(1).Under(token);
  // Several rows may open their locks at once; only the free phase's row plays the sound, so it is
  // heard once.
  if (model_->IsFreePhase) PlaySound(Sounds::EndlessLockAnimation);
  co_await PaidClaimableController->Unlock(token);
  *IsAnimateLockIcon = false;
  // The popup may hold a gift whose claim is still to be shown. ShowClaim then takes over the
  // card, and the state below must not be drawn over it.
  if (model_->IsFreePhase && seasonPassPopup_->TakeGiftToShow()) co_return ShowClaim(SeasonTrack::Paid);
  // Asked only now, since the record or the shown phase may have changed during the waits.
  const CardState state = StateOf(SeasonTrack::Paid);
  PaidClaimableController->ArrangeState(state);
  if (state == CardState::Claimable) PaidClaimableController->ShowUnlockedClaimButton();
}

void SeasonPassPhaseItemUI::AnimateVerticalFill(float duration) {
  // Width and depth are 1 already, so scaling to 1 changes the height alone.
  Tweens::Scale(VerticalDividerFill->Owner(), 1, duration).Ease(Ease::Linear);
}

void SeasonPassPhaseItemUI::EnableClaimButtons() {
  Shade->SetActive(false);
  FreeClaimableController->EnableClaimButton();
  // The paid card keeps its button off without the gold pass, even though the phase is complete.
  if (CurrentSeason().SeasonPassItemEntity->IsPaid) PaidClaimableController->EnableClaimButton();
}

// Claims.

void SeasonPassPhaseItemUI::ItemClickedButton(bool isPaid) {
  const SeasonTrack track = isPaid ? SeasonTrack::Paid : SeasonTrack::Free;
  const bool canBeClaimed = ControllerOf(track).ClaimButtonImage->Owner().IsActive();
  // While the popup replays its phases, a tap counts only on a card whose claim button is already
  // showing. At other times each tap goes on to ItemClicked, which sorts out claims and dialogues.
  if (canBeClaimed || !*SeasonPassMainPopupCustom::IsPhaseAnimationActive) ItemClicked(track);
}

void SeasonPassPhaseItemUI::ItemClicked(SeasonTrack track) {
  if (!seasonPassPopup_->ShowsActiveSeason()) return;  // a cleared record would give the free phase once more
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  const std::int32_t phase = model_->PhaseData.PhaseID;
  if (saved.IsPhaseItemClaimed(phase, track)) return;
  // Measured by the points in the record, not by the phase shown, so a claim doesn't depend on how
  // far an animation has come. The phase must be passed: with 5 in progress, 4 can be claimed and
  // 5 opens the dialogue.
  if (phase < season.ActiveSeasonJsonData->FindPhaseFromPoints(saved.Point) &&
      (track == SeasonTrack::Free || saved.IsPaid)) {
    return ClaimClicked(track);
  }
  if (ControllerOf(track).IsDialogueOpen()) return;
  // The argument is true for a row whose centre lies above the middle of the visible area.
  ControllerOf(track).ShowDialogue(Place().WorldCenter().y > seasonPassPopup_->ViewPort->Place().WorldCenter().y);
}

void SeasonPassPhaseItemUI::ClaimClicked(SeasonTrack track) {
  const SeasonPassPhaseData& phase = model_->PhaseData;
  // PerformClaim has the last word: when it refuses, nothing is reported, added or shown.
  if (!CurrentSeason().SeasonPassItemEntity->PerformClaim(phase.PhaseID, track)) return;
  EventBus<FirebaseEvents::SeasonPassClaimClicked>::Raise(
      {.PassRank = phase.PhaseID, .IsPaid = track == SeasonTrack::Paid});
  seasonPassPopup_->AddRewardsToEntity(phase.RewardOf(track), track);
  // Claim and reward are booked and the save is called before anything flies, so a row that
  // scrolls away in mid-flight changes only what is seen.
  SaveManager::SaveSeasonPassEntity();
  ShowClaim(track);
  EventBus<MetaEvents::UpdateSeasonPassIcon>::Raise({});
}

void SeasonPassPhaseItemUI::ShowClaim(SeasonTrack track) {
  ControllerOf(track).AnimateClaim();
  // Bound to the object's life and not to binding_, as the divider event renews that token and
  // would cut the flight short.
  FlyReward(track).Under(LifeToken());
}

Task<> SeasonPassPhaseItemUI::FlyReward(SeasonTrack track) {
  // Raised before the flight and lowered after it, so the popup can tell that rewards are still
  // under way.
  seasonPassPopup_->ChangeAnimatedItemCount(/*increase=*/true);
  co_await ControllerOf(track).FlyRewards(RewardAnimationItemTemplate, RewardAnimationLoop);
  // During the replay the input block is left alone, since the replay is still running when this
  // reward lands.
  if (!*SeasonPassMainPopupCustom::IsPhaseAnimationActive) GiveInputBack(InputBlock::Prioritized);
  seasonPassPopup_->ChangeAnimatedItemCount(/*increase=*/false);
}

// The titles.

void FirstRawSeasonPass::Initialize(quillon::BaseRecyclingController& controller,
                                    std::shared_ptr<IParentRecycleScrollModel> parentData) {
  BaseRecycleScrollItem::Initialize(controller, parentData);
  const auto popup = dynamic_cast<ParentSeasonPassModel&>(*parentData).seasonPassMainPopupCustom;
  const ActiveSeason& season = CurrentSeason();
  // The offer can be tapped only while the pass isn't bought and the season has time left; exactly
  // 0 seconds still counts.
  PremiumButton->SetClickableStatus(!season.SeasonPassItemEntity->IsPaid && SecondsLeftOfSeason() >= 0);
  // The action holds its own reference to the popup, as the local one ends with this method.
  PremiumButton->SetActionOnClick([popup] { popup->GoldPassActivateClicked(); });
  FirstRawVerticalDivider->Sprite = season.ActiveSeasonContent->CompletedProgress;
  FreeTitle->Sprite = season.ActiveSeasonContent->FreeBadge;
  PaidTitle->Sprite = season.ActiveSeasonContent->PaidBadge;
  FreeText->SetContent(SeasonWords("season_pass_free"));
  PremiumText->SetContent(SeasonWords("season_pass_premium"));
}

// The bank.

static std::string WordsOfThisSeason(std::string_view key) {
  // The season's ID picks the string table, and the season's title for the placeholder comes from
  // the same table.
  const std::string table = JoinText("SeasonPass", CurrentSeason().ActiveSeasonData->ID, "Strings");
  return WithSeasonName(Localizer::GetLocalizedStringFromTable(table, key),
                        Localizer::GetLocalizedStringFromTable(table, "season_pass_season_title"));
}

void SeasonPassBank::Initialize(quillon::BaseRecyclingController& controller,
                                std::shared_ptr<IParentRecycleScrollModel> parentData) {
  BaseRecycleScrollItem::Initialize(controller, parentData);  // it has no cards
  // Set here because the call above goes past SeasonPassPhaseItemUI, which would have done it.
  seasonPassPopup_ = dynamic_cast<ParentSeasonPassModel&>(*parentData).seasonPassMainPopupCustom;
}

void SeasonPassBank::ArrangeRow() {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  const bool isAllDone = season.ActiveSeasonJsonData->IsAllPhasesCompleted(saved.EarnedPoints());
  BankTitleText->SetContent(WordsOfThisSeason("season_pass_bank_title"));
  // Completion outranks purchase: with all phases done the enabled text shows whether or not the
  // pass is paid.
  BankDescription->SetContent(WordsOfThisSeason(isAllDone      ? "season_pass_bank_desc_enabled"
                                                : saved.IsPaid ? "season_pass_bank_desc_activated"
                                                               : "season_pass_bank_desc"));
  BankDialogText->SetContent(WordsOfThisSeason("season_pass_bonus_bank_dialog"));
  BankDescription->Fill = BankDialogText->Fill = season.ActiveSeasonContent->TooltipFontColor;
  RewardDialogue->Sprite = season.ActiveSeasonContent->TooltipSprite;
  const Token token = binding_.Renew();
  ShutSeasonLock(*LockIconSkeleton, !saved.IsPaid || *IsAnimateLockIcon);
  if (*IsAnimateLockIcon) OpenBankLock(token);
}

Task<> SeasonPassBank::OpenBankLock(Token token) {
  co_await Seconds(1).Under(token);
  // Kept in a member so that OnScrollReturn can remove the particles if the row leaves.
  tickImageParticleInstance_ = Instantiate(*TickImageParticle, &Owner(), LockHolder->Place().Position());
  co_await OpenSeasonLock(LockIconSkeleton, token);
}

void SeasonPassBank::OnScrollReturn() {
  // The phase row's version isn't called, since it works on the cards that the bank doesn't have.
  binding_.Cancel();
  if (tickImageParticleInstance_) tickImageParticleInstance_->Destroy();
}

void SeasonPassBank::BonusBankClick() {
  PlaySound(Sounds::ButtonPress);
  if (!CurrentSeason().SeasonPassItemEntity->IsPaid) return OfferGoldPass();
  RewardDialogue->Owner().SetActive(true);
  // −1 across mirrors the bubble.
  RewardDialogue->Place().SetLocalScale({-1, 1, 1});
}

}  // namespace quillon
