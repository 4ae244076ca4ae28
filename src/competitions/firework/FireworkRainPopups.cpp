/*
 * Fills the popups that take the player through a round: joining, the standings during his hour,
 * and the result. Their pictures come from the content given to Initialize, their facts from
 * FireworkRainController, and a tick each second keeps the join and main popups current. Joining
 * closes its popup and opens the standings, if need be after a detour to choose a name. The finish
 * popup settles the round first, then credits the prize and leaves the rest to the chest
 * animation. SetUpSample shows a popup with sample content.
 */
#include "competitions/firework/FireworkRainPopups.h"

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "competitions/firework/FireworkRainAssetHolder.h"
#include "competitions/firework/FireworkRainController.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsDate.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/AnimationHelper.h"
#include "rewards/Countdown.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestAnimPopup.h"
#include "rewards/flights/ChestBurst.h"

namespace quillon {

/// In the popups the clock begins an hour earlier than on the icon. `over` is for a moment that has passed.
static void ShowPopupCountdown(Text& text, std::int64_t seconds, const std::string& over) {
  // That is 90,000 seconds: 89,999 is written with colons, 90,000 in words. 0 still counts as time
  // left; only a negative value gives the text for a passed moment.
  constexpr std::int64_t clockBelow = 25 * 60 * 60;
  if (seconds < 0) return text.SetContent(over);
  text.SetContent(seconds < clockBelow ? UtilsDate::GetColonTimeText(seconds) : CountdownWords(seconds));
}

// Looked up at each call and null if there is none, so callers test it before use.
static const FeatureHandler* FireworkHandler() {
  return FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain);
}

static std::shared_ptr<const FeatureContent> SampleContent() {
  return Assets::Find<FeatureContent>("FireworkRainContent");
}

// The rows are written best first, as nothing here sorts them. ownName has to match one of them to
// mark the player's: the main popup's sample takes the third, the finish popup's the second.
static std::vector<CompetitionUserModel> SampleStandings(const std::string& ownName) {
  return CompetitionUserModel::Rows(
      {{"Mia", 412, 1, {}}, {"Anders", 371, 4, {}}, {"Noor", 268, 7, {}}, {"Jin", 36, 2, {}}, {"Eva", 0, 9, {}}},
      ownName, nullptr);
}

// Joining.

std::string FireworkRainJoinPopup::GetName() const {
  if (!featureContent_) return FeatureGenericPopupBase::GetName();
  return "feature_start_" + featureContent_->FeatureNameAbbreviation;
}

void FireworkRainJoinPopup::Initialize(std::shared_ptr<const FeatureContent> featureContent) {
  // Goes first, as it takes the content over. The parameter is empty afterwards, so the lines
  // below read featureContent_.
  FeatureGenericPopupBase::Initialize(std::move(featureContent));
  if (const auto skin = FireworkRainAssetHolder::Of(featureContent_.get())) {
    HeaderExtraImage->Sprite = skin->PopupExtraHeader;
    MainImage->Sprite = skin->JoinPopupMainImage;
    Background->Sprite = skin->JoinPopupMainBackground;
  }
  SetCountdown();
  // Noted at opening, so that the tick can tell a round that has closed since from one that was
  // never open, as with a sample.
  couldBeJoined_ = FireworkRainController::IsActive();
  MainText->SetContent(FireworkRainController::GetText("key_fireworkRain_join"));
  TitleText->SetContent(FireworkRainController::GetText("key_fireworkRain"));
}

void FireworkRainJoinPopup::SetUpSample() { Initialize(SampleContent()); }

void FireworkRainJoinPopup::SetCountdown() {
  if (!FireworkHandler()) return;
  ShowPopupCountdown(*CountdownText, FireworkHandler()->GetSecondsBeforeEnd(),
                     Localizer::GetLocalizedString("key_finished"));
}

void FireworkRainJoinPopup::OnEvent(CommonEvents::UpdateTickSecond) {
  // Closes the popup once the chance to join has gone. If there was none at opening, only the
  // countdown goes on.
  couldBeJoined_ && !FireworkRainController::IsActive() ? ClosePopupClick(/*checkMute=*/true) : SetCountdown();
}

void FireworkRainJoinPopup::StartClicked() {
  joinClicked_ = true;
  // True means that the name popup has been opened, so this one stays and waits for the event
  // below. False covers a refused join too.
  if (!FireworkRainController::JoinCompetition()) GoOnToStandings();
}

void FireworkRainJoinPopup::OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) {
  // The name can also be changed elsewhere; that must not join a player who hasn't tapped the
  // button here.
  if (!joinClicked_) return;
  FireworkRainController::JoinCompetition();
  GoOnToStandings();
}

void FireworkRainJoinPopup::GoOnToStandings() {
  ClosePopupClick(/*checkMute=*/true);
  // Opens only for a started round, so after a refused join the popup just closes.
  FireworkRainController::OpenMainPopup(ClickTrigger::none);
}

// The hour.

void FireworkRainMainPopup::Initialize(std::shared_ptr<const FeatureContent> featureContent) {
  FeatureGenericPopupBase::Initialize(std::move(featureContent));
  if (const auto skin = FireworkRainAssetHolder::Of(featureContent_.get())) {
    HeaderExtraImage->Sprite = skin->PopupExtraHeader;
    MainImage->Sprite = skin->MainPopupImage;
    ButtonContainerBackground->Sprite = skin->SmallPopupBackground;
    SeperatorImage->Sprite = skin->SeperatorSprite;
  }
  ShowStandings();
  const std::int32_t level = PlayedGame().UserEntity->Level;
  LevelButtonText->SetContent(Localizer::GetLocalizedString("key_level_numbered", std::to_string(level)));
  TitleText->SetContent(FireworkRainController::GetText("key_fireworkRain"));
  SetCountdown();
  // Not awaited, so the rest of the popup is ready while the button is still to come.
  BringLevelButton();
}

/// It comes last. Whoever has just joined has tapped "Save" in the same place, and may tap there again.
Task<> FireworkRainMainPopup::BringLevelButton() {
  LevelButton->SetActive(false);
  // The token ends the wait if the popup goes first, so the lines below don't reach for a button
  // that no longer exists.
  co_await Seconds(0.6).Under(LifeToken());
  // Set to 0 before the button becomes active, or it would be seen at full size until the tween
  // takes hold.
  LevelButton->Place().SetLocalScale(0);
  LevelButton->SetActive(true);
  Tweens::Scale(LevelButton, 1, 0.25f).Ease(Ease::OutBack);
}

void FireworkRainMainPopup::SetUpSample() {
  Initialize(SampleContent());
  // Drawn past standings_, so the ticks leave the sample in place as long as the real standings
  // don't change.
  CompetitionList->Initialize(SampleStandings("Noor"), *FireworkRainAssetHolder::Of(featureContent_.get()));
}

void FireworkRainMainPopup::OnEvent(CommonEvents::UpdateTickSecond) {
  SetCountdown();
  ShowStandings();
}

// Compares names and points place by place, so a swap of two rows or a different length counts as
// a change. Other fields are not looked at.
static bool AreSameStandings(const std::vector<CompetitionUserModel>& a, const std::vector<CompetitionUserModel>& b) {
  return std::ranges::equal(a, b, [](const CompetitionUserModel& one, const CompetitionUserModel& other) {
    return one.display_name == other.display_name && one.currency == other.currency;
  });
}

void FireworkRainMainPopup::ShowStandings() {
  const auto skin = FireworkRainAssetHolder::Of(featureContent_.get());
  auto now = FireworkRainController::GetCompetitionUserModel();
  // This is asked each second, but the list is rebuilt only when a row has changed. Without
  // pictures standings_ stays as it was, so nothing is taken for drawn.
  if (!skin || AreSameStandings(now, standings_)) return;
  standings_ = std::move(now);
  CompetitionList->Initialize(standings_, *skin);
}

void FireworkRainMainPopup::SetCountdown() {
  // -1 picks the text for a finished round. An hour that has run out gives it too, even before the
  // state has changed, since the time left is then negative.
  const bool isOver = !FireworkHandler() || FireworkHandler()->FeatureRuntimeData.State == FeatureState::Finished;
  ShowPopupCountdown(*CountdownText, isOver ? -1 : FireworkRainController::GetCompetitionTimeLeft(),
                     Localizer::GetLocalizedString("key_finished"));
}

void FireworkRainMainPopup::ClickActionLevel() {
  ClosePopupClick(/*checkMute=*/true);
  // Declared as a local, it would end with this method; HandOver lets it last beyond that.
  InputBlock block;
  EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = quillon::FeatureID::FireworkRain});
  block.HandOver();  // until the board is there
}

// The end.

std::string FireworkRainFinishPopup::GetName() const {
  if (!featureContent_) return FeatureGenericPopupBase::GetName();
  return JoinText("feature_finish_", featureContent_->FeatureNameAbbreviation, "_", rank_);
}

void FireworkRainFinishPopup::Initialize(std::shared_ptr<const FeatureContent> featureContent) {
  FeatureGenericPopupBase::Initialize(std::move(featureContent));
  // Ranks anew, so it must come before the standings are read below. The popup then keeps this
  // rank for its name, its layout and the claim.
  rank_ = FireworkRainController::GetRank();
  if (const FeatureHandler* handler = FireworkHandler()) {
    const FeatureRewardModel* prize = handler->FeatureRuntimeData.GetRewardForStep(FireworkRainController::PrizeStep);
    // Has to be set before Dress, which fills the chest from it. It stays empty if the round has
    // no such reward.
    if (prize) prize_ = *prize;
  }
  if (const auto skin = FireworkRainAssetHolder::Of(featureContent_.get())) {
    Dress(*skin);
    CompetitionList->Initialize(FireworkRainController::GetCompetitionUserModel(), *skin);
  }
  Arrange();
  TitleText->SetContent(FireworkRainController::GetText("key_fireworkRain"));
  if (rank_ == 1) PlaySound(Sounds::RevealFirework);
}

void FireworkRainFinishPopup::SetUpSample() {
  Initialize(SampleContent());
  CompetitionList->Initialize(SampleStandings("Anders"), *FireworkRainAssetHolder::Of(featureContent_.get()));
  // Set after Initialize, which would overwrite it with the real rank. Arrange has to run again to
  // show it.
  rank_ = 2;
  Arrange();
}

void FireworkRainFinishPopup::Dress(const FireworkRainAssetHolder& skin) {
  ChestSkeleton->Become(skin.ChestSkeleton, "FIREWORK");
  MainImage->Sprite = skin.PopupPattern;
  CurrencyImage->Sprite = skin.Currency;
  ChestShadow->Sprite = skin.ChestShadow;
  ExtraHeaderImage->Sprite = skin.PopupExtraHeader;
  ButtonContainerBackground->Sprite = skin.SmallPopupBackground;
  SeperatorImage->Sprite = skin.SeperatorSprite;
  if (prize_) RewardChest->Initialize(*prize_, "FIREWORK", "IDDLE", Vec2{-50, 0});
}

void FireworkRainFinishPopup::Arrange() {
  // Only rank 1 gets the chest and the claim button. Rank 0, for a player who isn't in the list,
  // is laid out like a loss.
  const bool isWinner = rank_ == 1;
  ChestImage->SetActive(isWinner);
  ChestShadow->Owner().SetActive(isWinner);
  RewardText->Owner().SetActive(!isWinner);
  RankText->SetContent(JoinText("#", rank_));
  ContinueButtonContainer->SetActive(true);
  ButtonText->SetKey(isWinner ? "key_claim" : "key_continue");
}

void FireworkRainFinishPopup::ContinueClicked() {
  // The round may have been settled since, by this popup or by another of its kind.
  if (rewardClaimed_ || !FireworkRainController::IsFeatureFinishedAndNotClaimedReward())
    return ClosePopupClick(/*checkMute=*/true);
  const bool isWinner = rank_ == 1;
  // Settled and saved before anything is given, so that a further tap or a second popup finds
  // nothing left to claim. The bool converts directly, as No is 0 and Yes is 1.
  FireworkRainController::FinishProcessedAndSaveFeatureEntity(FireworkRainController::Winner(isWinner));
  // A loser has nothing to open, and neither has a winner whose prize couldn't be found.
  if (!isWinner || !prize_) return ClosePopupClick(/*checkMute=*/true);
  rewardClaimed_ = true;
  GiveReward();
}

void FireworkRainFinishPopup::GiveReward() {
  InputBlock block(InputBlock::Prioritized);
  // Needs prize_, which ContinueClicked has checked. The reward is credited here, before the chest
  // opens, so it doesn't hang on the animation being watched to its end.
  prize_->AddRewardsToEntity(JoinText(GetName(), "_", rank_), /*isDelayed=*/false);
  // This popup stays until the chest is done, since its own chest is handed over and both
  // callbacks come back to it.
  CombinedPopupManager::GetInstance()->OpenChestAnimPopup(
      {.FinishAction = [popup = Ref(*this)] { popup->CloseAfterChest(); },
       .EntityAction = [popup = Ref(*this)] { popup->ChestEntityAction(); },
       .Size = {0.45f, 0.45f, 0.45f},
       .Jump = {AnimationCurve},
       .Chest = RewardChest->ChestSkeleton},
      quillon::FeatureID::None);
  block.HandOver();  // until the chest asks for a tap
}

void FireworkRainFinishPopup::ChestEntityAction() const {
  // The same prize that has been credited, passed on for the animation.
  PlayedGame().RewardAnimationController->SetChestRewards(*prize_, {.Origin = {0, -247}});
}

void FireworkRainFinishPopup::CloseAfterChest() {
  // Hidden at once, then closed; the rewards are sent off last, when the popup is out of the way.
  Owner().SetActive(false);
  ClosePopupClick(/*checkMute=*/true);
  SendChestRewardsHome();
}

// The rules.

void FireworkRainCompetitionStartedPopup::OnStarted() {
  FeatureGenericPopupBase::OnStarted();
  InputBlock block;
  TitleText->SetContent(FireworkRainController::GetText("key_fireworkRain"));
  AnimationHelper::ScaleIn(*TitleText);
  // Input is held until the last object has grown in; the end of the animation gives it back.
  AnimationHelper::ScaleInOneByOne(AnimateObjects, 0.4f).OnEnded([] { GiveInputBack(); });
  block.HandOver();
}

void FireworkRainCompetitionStartedPopup::ClosePopupClick(bool checkMute) {
  // Closing the rules leads to the standings. This way of opening doesn't ask whether the round
  // has started, unlike OpenMainPopup.
  FireworkRainController::OpenPopup(FeaturePopupTypeEnum::Main, {});
  FeatureGenericPopupBase::ClosePopupClick(checkMute);
}

// It comes with the content, though the game doesn't open it.

void FireworkRainTimeTeaserPopup::OnStep() {
  // Counts to the start of the round, not to its end. Without a handler the text stays as it is.
  if (const FeatureHandler* handler = FireworkHandler())
    ShowPopupCountdown(*CountdownText, handler->GetSecondsBeforeStart(), Localizer::GetLocalizedString("key_finished"));
}

}  // namespace quillon
