/*
 * Runs the reward cards of both tracks: what a card shows, its bubble, its claim motions and the
 * gold track's lock. Initialize comes first, as it hands over the pool and remembers the picture's
 * place. ArrangeImages then stores the entries and whether they count as a chest, and the bubble
 * and the flying rewards are built from these. ArrangeState puts button and tick at rest, and
 * AnimateClaim ends in it too. Destroy stops the motions when a row leaves the view.
 */
#include "seasonpass/track/SeasonPassClaimableControllers.h"

#include "data/assets/SeasonPassSeasonContent.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "framework/scenes/ObjectPooler.h"
#include "framework/utils/UtilsScreen.h"
#include "rewards/flights/Landing.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/track/RewardDialogueItem.h"

namespace quillon {

void SeasonPassClaimableControllerBase::Initialize(Ref<ObjectPooler> pool, Ref<Object> itemTemplate) {
  pool_ = pool;
  // Read before a chest can move the picture to 0, since ArrangeRewardImage returns it to this x.
  picturePlace_ = PhaseImage->Place().AnchoredPosition().x;
  itemTemplate_ = itemTemplate;
}

// What it shows.

void SeasonPassClaimableControllerBase::ArrangeImages(const SeasonPassPhaseData& phase,
                                                      std::vector<SeasonPassItemUI> entries) {
  const SeasonPassSeasonContent& art = *CurrentSeason().ActiveSeasonContent;
  entries_ = std::move(entries);
  // A reward is a chest only if the season's art has a picture for its index. HasTwoLines reads
  // this flag and the entries, so both are set before the bubble is arranged.
  isChest_ = bool(art.ChestImage(phase.RewardOf(Track()).ChestSpriteIndex));
  RewardBackground->Sprite = Track() == SeasonTrack::Paid ? art.GoldPhaseBackground : art.FreePhaseBackground;
  RewardDialogueImage->Sprite = RewardDialogueDoubleImage->Sprite = art.TooltipSprite;
  ArrangeRewardImage(phase.RewardOf(Track()));
  // The last reward's items go back first, or the bubble would hold both sets.
  ReturnDialogueItems();
  ArrangeRewardDialogImages(phase);
}

void SeasonPassClaimableControllerBase::ArrangeRewardImage(const RewardOfferData& reward) {
  UnlimitedText->Owner().Parent()->SetActive(false);
  UnlimitedLifeText->Owner().Parent()->SetActive(false);
  CountText->Owner().SetActive(false);
  UtilsScreen::SetPosX(PhaseImage->Place(), isChest_ ? 0 : picturePlace_);  // a chest has no number beside it
  // An empty card is better than the picture of the row that this one was before.
  if (isChest_ || entries_.empty())
    return PhaseImage->ShowChest(
        CurrentSeason().ActiveSeasonContent->ChestImage(isChest_ ? reward.ChestSpriteIndex : -1));
  const SeasonPassItemUI& first = entries_.front();
  PhaseImage->Show(first);
  if (first.IsUnlimited) {
    Text& duration = first.IsUnlimitedLife ? *UnlimitedLifeText : *UnlimitedText;
    duration.Owner().Parent()->SetActive(true);
    duration.SetContent(GetUnlimitedText(first.Duration));
  } else {
    CountText->Owner().SetActive(first.Count >= 1);
    CountText->SetContent(first.CountText());
  }
}

void SeasonPassClaimableControllerBase::ArrangeState(State state) {
  ClaimButton->SetClickableStatus(state != State::Claimed);
  ClaimButtonImage->SetClickableStatus(state != State::Claimed);
  ClaimButtonImage->Owner().SetActive(state == State::Claimable);
  ClaimButtonImage->Place().SetLocalScale(1);
  TickImage->SetActive(state == State::Claimed);
  TickImage->Place().SetLocalScale(1);
  RewardBackground->Owner().Get<CanvasGroup>()->Alpha = state == State::Claimed ? 0.75f : 1;
}

// The bubble.

std::string SeasonPassClaimableControllerBase::ReasonAgainst(const SeasonPassPhaseData& phase) const {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  // A phase counts as reached only once it is completed: with phase 3 in progress, phases 0 to 2
  // pass and 3 is refused. This comes before the missing gold pass, so a player who lacks both
  // gets this sentence.
  if (phase.PhaseID >= season.ActiveSeasonJsonData->FindPhaseFromPoints(saved.EarnedPoints()))
    return SeasonWords("season_pass_dialogue_negative");
  if (Track() == SeasonTrack::Free || saved.IsPaid) return "";
  return SeasonWords("season_pass_dialogue_goldpass", "<color=#FFBD00>" + GoldPassTitle() + "</color>");
}

void SeasonPassClaimableControllerBase::ArrangeRewardDialogImages(const SeasonPassPhaseData& phase) {
  if (!isChest_) {
    RewardDialogueImage->Place().SetSize({OneItemWidth * 5, OneLineTextHeight});
    return TakeDialogueItem(*RewardParent).InitializeWithJustText(ReasonAgainst(phase));
  }
  constexpr std::size_t firstLine = 3;
  // Four entries make a bubble of 4 * 200 = 800 by 260. The two-line bubble keeps the size it has.
  if (!HasTwoLines()) RewardDialogueImage->Place().SetSize({float(entries_.size()) * OneItemWidth, ItemLineHeight});
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    RewardDialogueItem& item = TakeDialogueItem(!HasTwoLines()  ? *RewardParent
                                                : i < firstLine ? *RewardParentDouble1
                                                                : *RewardParentDouble2);
    item.Initialize(entries_[i]);
    // A plus joins an item to the next one in its line. With seven entries, the third ends the
    // first line and the seventh the second, so those two have none.
    item.ArrangePlusIcon(i + 1 != entries_.size() && !(HasTwoLines() && i + 1 == firstLine));
  }
}

RewardDialogueItem& SeasonPassClaimableControllerBase::TakeDialogueItem(Object& parent) {
  Object& item = *Ref(pool_->Generate(*itemTemplate_));
  item.SetParent(&parent);
  return *rewardDialogueItems_.emplace_back(item.Get<RewardDialogueItem>());
}

void SeasonPassClaimableControllerBase::ReturnDialogueItems() {
  for (const Ref<RewardDialogueItem>& item : std::exchange(rewardDialogueItems_, {})) {
    item->ResetItem();
    pool_->DisableObject(item->Owner());
    item->Owner().SetParent(&pool_->Owner());
  }
}

bool SeasonPassClaimableControllerBase::IsDialogueOpen() const {
  return RewardDialogueImage->Owner().IsActive() || RewardDialogueDoubleImage->Owner().IsActive();
}

void SeasonPassClaimableControllerBase::ShowDialogue(bool isBelow) {
  if (rewardDialogueItems_.empty()) return;
  Object& bubble = (HasTwoLines() ? RewardDialogueDoubleImage : RewardDialogueImage)->Owner();
  bubble.SetActive(true);
  // The bubble is mirrored to point at its card, and what is in it is mirrored back.
  const Vec3 mirror{Track() == SeasonTrack::Paid ? 1.f : -1.f, isBelow ? -1.f : 1.f, 1};
  // Bubble and contents get the same scale, so the signs cancel: on the free track below the card,
  // -1 times -1 gives 1 on both axes.
  for (Object* part : {&bubble, &*RewardParent, &*RewardParentDouble1, &*RewardParentDouble2})
    part->Place().SetLocalScale(mirror);
  UtilsScreen::SetPosY(bubble.Place(), isBelow ? -106 : 122);
  UtilsScreen::SetBottom(RewardParent->Place(), isBelow ? 40 : 0);
  UtilsScreen::SetPosY(RewardParentDouble2->Place(), -160);
  UtilsScreen::SetPosY(RewardParentDouble1->Place(), isBelow ? -300 : -20);
  rewardDialogueItems_.front()->SetDescriptionTextPosition(isBelow);
  LayoutPass::RebuildNow(bubble);
}

// Motions.

Tween SeasonPassClaimableControllerBase::ScaleClaimButtonIn(float seconds) {
  ClaimButtonImage->Owner().SetActive(true);
  ClaimButtonImage->Place().SetLocalScale({0, 0, 1});
  return Tweens::Scale(ClaimButtonImage->Owner(), 1, seconds).Ease(Ease::OutBack);
}

void SeasonPassClaimableControllerBase::EnableClaimButton() {
  // A tick means that the reward is claimed or just being claimed, and the button must not come
  // back.
  if (TickImage->IsSwitchedOn()) return;
  if (*IsForceOpenClaimButton) return ArrangeState(State::Claimable);
  // The flag is set when the first pop ends, 0.05 + 0.15 = 0.2 seconds after it was asked for, so
  // buttons enabled within that time pop in as well.
  ScaleClaimButtonIn(ClaimButtonScaleDownDuration).Delay(EnableClaimButtonDelay).OnCompleted([] {
    *IsForceOpenClaimButton = true;
  });
}

void SeasonPassClaimableControllerBase::AnimateClaim() {
  constexpr float seconds = 0.18f;
  ClaimButton->SetClickableStatus(false);
  ClaimButtonImage->SetClickableStatus(false);
  Object& button = ClaimButtonImage->Owner();
  // A pop that still runs would pull the button back to full size against the shrinking.
  Tweens::Kill(button);
  Tweens::Scale(button, {0, 0, 1}, seconds).OnCompleted([this] { ClaimButtonImage->Owner().SetActive(false); }, this);
  TickImage->SetActive(true);
  TickImage->Place().SetLocalScale({0, 0, 1});
  // The button is gone after 0.18 seconds; the tick starts at 0.36 and is full at 0.54, when
  // ArrangeState settles the card.
  Tweens::Scale(TickImage, 1, seconds)
      .Delay(2 * seconds)
      .Ease(Ease::OutBack)
      .OnCompleted([this] { ArrangeState(State::Claimed); }, this);
}

Task<> SeasonPassClaimableControllerBase::FlyRewards(Ref<Object> itemTemplate, Asset<AnimationLoop> loop) {
  std::vector<Ref<Object>> items;
  for (const SeasonPassItemUI& entry : entries_) {
    items.emplace_back(Instantiate(*itemTemplate, RewardAnimationParent.Get()))
        ->GetInChildren<RewardDialogueItem>()
        ->Initialize(entry);
  }
  LayoutPass::RebuildNow(*RewardAnimationParent);
  co_await NextFrame().Under(LifeToken());
  PlaySound(Sounds::EndlessRewardArrival);
  Sequence last;
  for (const Ref<Object>& item : items) {
    // The items are started in one pass with the same loop, so waiting for the last one covers the
    // others.
    if (item) last = loop->StartAnim(item, item->Get<CanvasGroup>());
  }
  co_await last;
  for (const Ref<Object>& item : items) {
    if (item) item->Destroy();
  }
}

void SeasonPassClaimableControllerBase::Destroy() {
  Tweens::KillSilently(ClaimButtonImage->Owner());
  Tweens::KillSilently(TickImage);
  RewardDialogueImage->Owner().SetActive(false);
  RewardDialogueDoubleImage->Owner().SetActive(false);
  while (!RewardAnimationParent->Children().empty()) RewardAnimationParent->Children().back()->Destroy();
}

// The lock.

void ShutSeasonLock(SkeletonView& lock, bool isShown) {
  lock.Owner().SetActive(isShown);
  // At time scale 0 the opening animation stays where it starts, which is the shut pose;
  // ApplyAnimation puts the lock into it at once.
  lock.TimeScale = 0;
  lock.Play("OPEN");
  lock.ApplyAnimation();
}

Task<> OpenSeasonLock(Ref<SkeletonView> lock, Token token) {
  // Shared with the callback, which can outlive this coroutine if the token ends the wait.
  const auto isOpen = std::make_shared<bool>(false);
  lock->TimeScale = 0.8f;
  lock->Play("OPEN").OnCompleted([isOpen] { *isOpen = true; });
  // A lock that is destroyed or switched off may never complete its animation, so either also ends
  // the wait.
  co_await Until([isOpen, lock] { return *isOpen || !lock || !lock->Owner().IsSwitchedOn(); }).Under(token);
  if (lock) lock->Owner().SetActive(false);
}

Task<> SeasonPassPaidClaimableController::Unlock(Token token) {
  tickImageParticleInstance_ = Instantiate(*TickImageParticle, &Owner(), TickImage->Place().Position());
  return OpenSeasonLock(PhaseLock, token);
}

void SeasonPassPaidClaimableController::EnableClaimButton() {
  PhaseLock->Owner().SetActive(false);
  SeasonPassClaimableControllerBase::EnableClaimButton();
}

void SeasonPassPaidClaimableController::Destroy() {
  SeasonPassClaimableControllerBase::Destroy();
  // The particle hangs under the card itself, so the base class, which empties only
  // RewardAnimationParent, leaves it.
  if (tickImageParticleInstance_) tickImageParticleInstance_->Destroy();
}

}  // namespace quillon
