/*
 * Draws the competition at home and moves its round on as time passes. The outer icon finds the
 * handler, passes it to FireworkRainController and enables or disables itself. Each second it has
 * the inner icon redraw from the controller's answers, and each minute it has the opponents
 * updated as well. The inner icon's redraw first looks whether the hour has passed, and that is
 * where a round turns from Started to Finished. After a won level the outer icon may queue a
 * tooltip that offers to join or to claim.
 */
#include "competitions/firework/FireworkRainIcon.h"

#include "app/Localizer.h"
#include "competitions/firework/FireworkRainAssetHolder.h"
#include "competitions/firework/FireworkRainController.h"
#include "data/Game.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "features/FeatureGenericPopupBase.h"
#include "features/FeatureHandler.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "popups/AutoActionManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static bool IsIconOffline() { return !Run::Current().Platform().IsNetworkReachable; }

// The inner part.

void FireworkRainIconInner::Initialize(std::shared_ptr<FeatureHandler> handler, BaseHomeIconOuter& outer) {
  BaseHomeIconInner::Initialize(outer);
  featureHandler_ = std::move(handler);
  // Recorded before the first UpdateState, so that call sees no return from offline and doesn't
  // update the opponents needlessly.
  isOffline_ = IsIconOffline();
  fireworkRainAsset_ = FireworkRainAssetHolder::Of(featureHandler_->FeatureRuntimeData.GetContent().get());
  SetUI();
  // As it stays while a round is only announced, whatever the last one has left.
  ChangeSprite(Look::Announced);
  CountdownText->SetKey("key_firework_soon_short");
  UpdateState();
}

void FireworkRainIconInner::SetUI() {
  LogManager::Log("The firework icon ", fireworkRainAsset_ ? "has" : "lacks", " its pictures");
  // Without pictures this object is switched off. Initialize still goes on to UpdateState, which
  // is why ChangeSprite tests for the asset again.
  Owner().SetActive(fireworkRainAsset_ != nullptr);
  if (!fireworkRainAsset_) return;
  Background->Sprite = fireworkRainAsset_->IconBackground;
  IconImage->Sprite = fireworkRainAsset_->IconImage;
  for (const Ref<Image>& token : Tokens) token->Sprite = fireworkRainAsset_->GameplayCurrency;
}

void FireworkRainIconInner::UpdateState() {
  using Competition = FireworkRainController;
  if (!featureHandler_) return;
  // Comes first, so that a round whose hour has just passed is drawn as finished in this same call
  // and not with a negative time.
  CheckForCompetitionEnd();
  // exchange stores the new reading and returns the old one. The opponents are therefore updated
  // once, on the first call back online, and before the rank is written.
  const bool wasOffline = std::exchange(isOffline_, IsIconOffline());
  if (wasOffline && !isOffline_) Competition::UpdateBotList();
  RankText->SetContent(isOffline_ ? "?" : std::to_string(*Competition::Rank));
  // A round that is only announced matches none of the three cases and keeps what Initialize has
  // set. While it can be joined the text counts to the end of the round, after that to the end of
  // the player's own hour.
  if (Competition::IsActive()) {
    ChangeSprite(Look::Announced);
    CountdownText->SetContent(CountdownWords(featureHandler_->GetSecondsBeforeEnd()));
  } else if (Competition::IsStarted()) {
    ChangeSprite(Look::Ranked);
    CountdownText->SetContent(CountdownWords(Competition::GetCompetitionTimeLeft()));
  } else if (Competition::IsFeatureFinishedAndNotClaimedReward()) {
    const bool hasWon = Competition::IsWinner();
    ChangeSprite(hasWon ? Look::Won : Look::Ranked);
    CountdownText->SetContent(hasWon ? Competition::GetText("key_open")
                                     : Localizer::GetLocalizedString("key_finished_lowcase"));
  }
  // The badge calls only for a round that can be joined; a waiting chest is shown by the Won look
  // instead.
  Competition::IsActive() ? NotificationBadge->StartNotification() : NotificationBadge->StopNotification();
}

// Does its work once a round, since it needs the state Started and leaves Finished behind. With 0
// seconds left it still waits, at -1 it acts.
void FireworkRainIconInner::CheckForCompetitionEnd() {
  FeatureRuntimeData& feature = featureHandler_->FeatureRuntimeData;
  if (feature.State != FeatureState::Started || !FireworkRainController::IsTimeUp()) return;
  FireworkRainController::UpdateBotList();  // what the opponents have gained in the last minutes counts too
  // The update just above has stored this rank. The prize is noted as earned here, and as claimed
  // only when the finish popup settles the round.
  if (*FireworkRainController::Rank == 1)
    feature.FeatureEntity->EarnedRewardIndexes.push_back(FireworkRainController::PrizeStep);
  feature.SetState(FeatureState::Finished);
}

// Without an asset the pictures stay as they are, but the rank is still shown or hidden. Announced
// hides it, as a player who hasn't joined has no place yet.
void FireworkRainIconInner::ChangeSprite(Look look) {
  const bool hasWon = look == Look::Won;
  if (const FireworkRainAssetHolder* skin = fireworkRainAsset_.get()) {
    RibbonImage->Sprite = hasWon ? skin->IconRibbonClaim : skin->IconRibbon;
    RankImage->Sprite = hasWon ? skin->IconSquareClaim : skin->IconSquare;
    CountdownText->Style = hasWon ? skin->OpenTextMaterial : skin->CountdownTextMaterial;
  }
  RankImage->Owner().SetActive(look != Look::Announced);
  RankText->Owner().SetActive(look != Look::Announced);
}

void FireworkRainIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  if (IsIconOffline()) return Warning->ThrowInternetWarning(Warning->Place().Position());
  const PopupOpening opening{.DisableBackground = true};
  // Asks in the same order as UpdateState, so the popup fits what the icon shows. A round that is
  // only announced opens nothing.
  if (FireworkRainController::IsActive()) {
    FireworkRainController::OpenPopup(FeaturePopupTypeEnum::Join, opening);
  } else if (FireworkRainController::IsStarted()) {
    FireworkRainController::OpenPopup(FeaturePopupTypeEnum::Main, opening);
  } else if (FireworkRainController::IsFeatureFinishedAndNotClaimedReward()) {
    LogManager::Log("finished popup opened icon");
    FireworkRainController::OpenPopup(FeaturePopupTypeEnum::Finish, opening);
  }
}

Task<> FireworkRainIconInner::AnimateToken(std::function<void()> callback, std::int32_t count) {
  // Holds the callback by copy, because the flight can outlast this method. It runs before the
  // redraw, so UpdateState already sees its effect.
  auto landed = [this, callback](bool isLast) {
    if (!isLast) return;
    callback();
    UpdateState();
  };
  return FlyTokens(Tokens, count, {.Landed = landed});
}

// The outer part.

void FireworkRainIconOuter::OnStarted() {
  BaseHomeIconOuter::OnStarted();
  Initialize();
  if (featureHandler_) LogManager::Log(EnumName(featureHandler_->FeatureRuntimeData.State), " fireworkRain");
}

bool FireworkRainIconOuter::CanShowIcon() { return FireworkRainController::CanShowFireworkRain(); }

void FireworkRainIconOuter::Initialize() {
  // This method runs again whenever the home page is enabled. With a handler only the visibility
  // is checked; without one each call searches anew.
  if (featureHandler_) return UpdateStatus();
  FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain);
  if (!handler) return Disable();
  featureHandler_ = handler->shared_from_this();
  // Has to come before CanShowIcon, whose answer depends on the handler that the controller holds.
  FireworkRainController::Initialize(handler);
  EventBus<MetaEvents::IconInitialized>::Raise({.ID = FeatureID::FireworkRain});
  LogManager::Log("The firework icon has found its competition");
  if (!CanShowIcon()) return Disable();
  Enable();
  Inner().Initialize(featureHandler_, *this);
}

void FireworkRainIconOuter::UpdateStatus() {
  // Equal values mean that something must change. True and true is an icon that should show but is
  // disabled; false and false is one that should go but is still enabled.
  if (CanShowIcon() != IsDisabled()) return;
  if (!IsDisabled()) return Disable();
  Enable();
  // Set up anew whenever it comes back, so the pictures are taken from the content of that moment.
  Inner().Initialize(featureHandler_, *this);
}

Task<IconInitResponse> FireworkRainIconOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  const std::int32_t waiting = featureHandler_ ? featureHandler_->FeatureRuntimeData.WaitingPoints : 0;
  if (!IsDisabled() && waiting > 0) {
    // The flight isn't awaited: Continue is returned while the fireworks are still in the air. The
    // waiting points are reset by the last landing, and the callback holds the handler itself for
    // that.
    Inner()
        .AnimateToken([handler = featureHandler_] { handler->ResetWaitingPoints(); }, waiting)
        .Under(MorvelBase::CancellationToken());
  } else {
    Inner().UpdateState();
  }
  co_return IconInitResponse::Continue;
}

void FireworkRainIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  Initialize();
  if (IsDisabled()) return;
  Inner().UpdateState();
  FireworkRainController::UpdateBotList();
  const Game& game = PlayedGame();
  if (!CombinedPopupManager::GetInstance() || !game.RewardMechanicController->LevelWon() || !CanShowTooltip()) return;
  constexpr std::int32_t priority = 9;
  // The queue may run this later, so it first asks whether the icon still exists. ShowTooltip
  // works out the offer again for the same reason.
  auto show = [self = Ref(this)] {
    if (self) self->ShowTooltip();
  };
  if (!tooltipMorvelAction_) {
    tooltipMorvelAction_ = std::make_shared<MorvelAction>(show, GetName(), /*ignoreAutoActionCapacity=*/false, priority,
                                                          MorvelAction::ActionType::InteractiveTooltip);
  }
  game.AutoActionManager->InsertActionToQueue(tooltipMorvelAction_, /*checkPrevious=*/false);
}

void FireworkRainIconOuter::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!Owner().IsActive() || !featureHandler_) return;
  UpdateStatus();
  // Asked after UpdateStatus, which may just have disabled the icon.
  if (!IsDisabled()) Inner().UpdateState();
}

void FireworkRainIconOuter::OnEvent(CommonEvents::UpdateTickMinute) {
  if (!Owner().IsActive() || IsDisabled()) return;
  // Between these updates the tick of each second shows the stored rank, unless the connection
  // returns or the hour ends.
  FireworkRainController::UpdateBotList();
  Inner().UpdateState();
}

void FireworkRainIconOuter::OnEvent(MetaEvents::FeatureFinished e) {
  // Whoever hasn't joined has no result to see, so the round is settled here without a popup. A
  // joined round is left for the finish popup.
  if (e.ID != FeatureID::FireworkRain || !FireworkRainController::IsFeatureFinishedAndNotJoined()) return;
  FireworkRainController::FinishProcessedAndSaveFeatureEntity(FireworkRainController::Winner::No);
}

// Its tooltip.

std::shared_ptr<const FireworkRainAssetHolder> FireworkRainIconOuter::Skin() const {
  return FireworkRainAssetHolder::Of(featureHandler_->FeatureRuntimeData.GetContent().get());
}

std::optional<FireworkRainTooltip::Offer> FireworkRainIconOuter::CanShowTooltip() const {
  if (!Skin()) return std::nullopt;
  // Each flag silences its offer for the life of this icon object; nothing here sets it back.
  if (FireworkRainController::IsActive() && !showedJoinTooltip_) return FireworkRainTooltip::Offer::Join;
  const bool hasWon =
      FireworkRainController::IsFeatureFinishedAndNotClaimedReward() && FireworkRainController::IsWinner();
  return hasWon && !showedClaimTooltip_ ? std::optional(FireworkRainTooltip::Offer::Claim) : std::nullopt;
}

void FireworkRainIconOuter::ShowTooltip() {
  const std::optional<FireworkRainTooltip::Offer> offer = CanShowTooltip();
  if (!offer) return;
  (offer == FireworkRainTooltip::Offer::Join ? showedJoinTooltip_ : showedClaimTooltip_) = true;
  Instantiate(*Tooltip, TooltipContainer.Get()).Initialize(Skin().get(), *offer, GetName());
  PlayedGame().AutoActionManager->ActionInvoked(GetName());
}

}  // namespace quillon
