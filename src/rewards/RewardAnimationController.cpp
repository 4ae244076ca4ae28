/*
 * Lets booked rewards fly from a waiting list to their counters, tier by tier, and shows what
 * chests hold. AnimateWaitingRewards and the AnimateNextTier event both lead to PlayTier, which
 * takes one tier from the list. Tiers and chests share the count `onTheirWay_`: SetOff raises it
 * and Arrive lowers it, so the two must be paired. Only at zero does EndPlayback give input back,
 * show the popups again and run the stored callbacks.
 */
#include "rewards/RewardAnimationController.h"

#include <algorithm>
#include <utility>

#include "config/models/VeskBalanceConfig.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "config/models/rewards/MetaEpisodeRewardData.h"
#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/Time.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsData.h"
#include "home/HomeAtRest.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/ChestBurst.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"
#include "rewards/flights/TierFlights.h"

namespace quillon {

// If the file can't be read, the pointer stays empty and SetEpisodeRewards does nothing.
void RewardAnimationController::OnCreated() {
  MorvelSubscriber::OnCreated();
  if (auto data = UtilsData::ReadAndDeserializeJson<MetaEpisodeRewardData>("episode_rewards")) {
    metaEpisodeRewardData_ = std::make_shared<MetaEpisodeRewardData>(std::move(*data));
  } else {
    LogManager::LogWarning("Meta episode reward data is null after deserialization.");
  }
}

// The waiting list.

void RewardAnimationController::AddToWaitingList(const RewardKind& reward, std::int64_t amount,
                                                 RewardQueueing queueing) {
  const bool isTimed = std::holds_alternative<TimedBoosterType>(reward);
  const bool isBooster = !std::holds_alternative<CurrencyType>(reward);
  if (isBooster && !queueing.LevelWin && MorvelBase::IsGameplay()) return;
  // A booster that works for a time is listed with quantity 0 and its length in `Seconds`;
  // everything else has a quantity and 0 seconds.
  const auto count = std::int32_t(isTimed ? 0 : amount);
  if (queueing.SetDisplay) {
    // The wallet already includes the reward. With 150 coins booked, 50 of them waiting, the
    // counter is told to show 100.
    if (reward == RewardKind(CurrencyType::Coin)) SetDisplayValues({.Coin = Wallet().Coins - count});
    if (reward == RewardKind(CurrencyType::Star)) SetDisplayValues({.Star = Wallet().Stars - count});
  }
  waiting_.Add({.Type = reward, .Quantity = count, .Seconds = isTimed ? amount : 0, .LevelWin = queueing.LevelWin});
}

/// Whoever lets rewards wait should let them fly, and whoever holds coins back should bring them. What is forgotten, or
/// can't be done any more, is seen to here.
void RewardAnimationController::OnStep() {
  constexpr float patience = 1;  // between two popups, too, home rests for a moment
  const bool isAnythingLeft = IsWaitingAnimation() || PlayedGame().RewardMechanicController->IsAnythingHeldBack();
  // The time adds up only while something is left and a page is at rest; a single step without
  // either starts it again from zero. After a try it is reset too, so the next one comes a full
  // second later.
  secondsAtRest_ = isAnythingLeft && IsAnyPageAtRest() ? secondsAtRest_ + Time::Delta() : 0;
  if (secondsAtRest_ < patience) return;
  secondsAtRest_ = 0;
  IsWaitingAnimation() ? AnimateWaitingRewards() : ShowWhatIsLost();
}

void RewardAnimationController::ShowWhatIsLost() const {
  const Game& game = PlayedGame();
  // While one of these may still bring something, releasing the held-back amounts would count it
  // before it lands.
  const bool isMoreToCome = IsAnimating() || IsWaitingAnimation() || game.AutoPopupManager->IsRewardPopupWaiting();
  if (!isMoreToCome && game.RewardMechanicController->IsAnythingHeldBack()) game.RewardMechanicController->LetAllShow();
}

void RewardAnimationController::SetDisplayValues(DisplayValues values) {
  // Zero is a real value here. The fields default to −1, so a call that names only the coins keeps
  // the stars as they are.
  if (values.Coin >= 0) display_.Coin = values.Coin;
  if (values.Star >= 0) display_.Star = values.Star;
}

// Its playback.

void RewardAnimationController::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.ScreenType == GameScreenType::LevelWin) HoldStarsBack();
}

void RewardAnimationController::HoldStarsBack() const {
  for (const AnimatedRewardParameters& reward : waiting_.List()) {
    if (reward.Type == RewardKind(CurrencyType::Star))
      EventBus<CommonEvents::StarUpdated>::Raise({.Stars = ChangedAmount(Wallet().Stars, -reward.Quantity)});
  }
}

void RewardAnimationController::AnimateWaitingRewards(const EventCallback<>& callback, std::int32_t customPosition) {
  PlayTier(0, callback, customPosition);
}

void RewardAnimationController::OnEvent(AnimationEvents::AnimateNextTier) {
  // A playback hides the popups. One that can be seen was opened while a chest's rewards land, and lets its own fly.
  const bool isPopupSeen = PopupManager::IsAnyPopupActive() && !PopupManager::Instance()->IsHidden();
  if (MorvelBase::IsMeta() && isPopupSeen) return;
  // Animations() needs a game, so it is asked only if there is one; without one, PlayTier returns
  // at once anyway.
  PlayTier(Game::Instance() ? Animations().RewardTierInterval : 0, {}, 0);
}

// Plays one tier. With an empty list the callback runs straight away, before input is blocked or
// popups are hidden.
void RewardAnimationController::PlayTier(float delay, const EventCallback<>& callback, std::int32_t customPosition) {
  if (!Game::Instance()) return;
  if (waiting_.IsEmpty()) return callback();
  InputBlock block;
  // Kept until EndPlayback, since several tiers may lie between this call and the last landing.
  if (callback) waitingCallbacks_.push_back(callback);

  const std::optional<RewardTargets> targets = RewardTargets::InFront();
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!targets || (MorvelBase::IsMeta() && !popups)) {
    // The rewards wait for a screen that can show them.
    block.HandOver();
    // The list is left untouched, so OnStep can try again later. The callbacks still run, now or
    // with the last arrival, so that no caller waits for a flight that didn't start.
    return EndPlayback();
  }
  if (MorvelBase::IsMeta()) popups->SetActivePopupVisibility(false);

  // Has to come before TakeTier, because it reads the stars of this tier from the same list.
  HoldStarsBack();
  const bool hasIcon =
      StartTierFlights(waiting_.TakeTier(), *targets, {.Delay = delay, .CustomPosition = customPosition});
  block.HandOver();
  if (hasIcon) return SetOff();
  // No landing will end this tier.
  waiting_.IsEmpty() ? EndPlayback() : EventBus<AnimationEvents::AnimateNextTier>::Raise({});
}

// With a tier and a chest under way the count is 2: the first landing makes it 1 and EndPlayback
// returns early, the second makes it 0 and the playback ends.
void RewardAnimationController::Arrive() {
  --onTheirWay_;
  EndPlayback();
}

void RewardAnimationController::EndPlayback() {
  if (IsAnimating() || !Game::Instance()) return;
  PlayedGame().AutoPopupManager->GiveInputBack();
  ResetDisplayValues();
  PopupManager* popups = PopupManager::Instance();
  if (popups && popups->IsHidden()) popups->SetActivePopupVisibility(true);
  // Input and popups are back before the callbacks run. The list is emptied first, so a callback
  // that starts another playback adds to a fresh list instead of changing the one being walked
  // through.
  for (const EventCallback<>& callback : std::exchange(waitingCallbacks_, {})) callback();
}

void RewardAnimationController::DestroyWithNextLevel(Ref<Object> particle) { particlesToDestroy_.push_back(particle); }

void RewardAnimationController::OnEvent(GameplayEvents::InitializeGameplay) {
  // Effects may have been destroyed in the meantime, so each Ref is tested.
  for (const Ref<Object>& particle : std::exchange(particlesToDestroy_, {})) {
    if (particle) particle->Destroy();
  }
}

// Chests.

static constexpr Vec2 GlowOffset{0.06f, -0.225f};

// Counts the chest as under way at once, before its rewards move. The function it returns must run
// exactly once, or the count never gets back to zero. The chest's own callback comes after Arrive,
// so a playback that ends with this chest has already been closed.
std::function<void()> RewardAnimationController::BeginChest(const std::function<void()>& callback) {
  SetOff();
  return [self = Ref(*this), callback] {
    self->Arrive();
    if (callback) callback();
  };
}

void RewardAnimationController::SetEpisodeRewards(std::int32_t episode, const ChestShowing& showing) {
  if (!metaEpisodeRewardData_ || !CanShowChest()) return;
  const auto balance = VeskBalanceConfig::GetBalanceConfig();
  const bool isRemote = balance && balance->EpisodeConfig && balance->EpisodeConfig->EpisodeRewardData;
  // A remote list replaces the one from the file as a whole: an episode missing from it isn't
  // looked up in the file.
  const auto& list = (isRemote ? balance->EpisodeConfig->EpisodeRewardData : metaEpisodeRewardData_)->EpisodeRewardList;
  const auto item = std::ranges::find(list, episode, &EpisodeRewardItemData::Episode);

  PlaySound(Sounds::ChestRewardAppear);
  // The chest of an episode that gives nothing is empty, and ends like any other.
  StartEpisodeAnimations({.Origin = showing.Origin,
                          .Rewards = item == list.end() ? RewardLists() : RewardLists::GetEpisodeRewards(*item),
                          .Type = EpisodeAnimationType::EpisodeChest,
                          .ParticleOffset = GlowOffset,
                          .EndCallback = BeginChest(showing.Callback),
                          .AddRewardParticle = showing.AddRewardParticle});
}

// Writes one amount for each booster type in the order of the enum, with 0 for those the chest
// lacks, so a position always means the same type.
static void ReportLevelChest(const RewardLists& rewards) {
  auto amounts = std::make_shared<std::vector<std::int32_t>>();
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    const auto booster = std::ranges::find(rewards.GameplayBoosters, type, &GameplayBoosterEpisodeReward::Type);
    amounts->push_back(booster == rewards.GameplayBoosters.end() ? 0 : booster->Quantity);
  }
  const std::int32_t coins = rewards.Currencies.empty() ? 0 : rewards.Currencies.front().Quantity;
  EventBus<FirebaseEvents::LevelChestOpen>::Raise({.CoinAmount = coins, .BoosterAmounts = amounts});
}

void RewardAnimationController::SetChestRewards(const FeatureRewardModel& reward, const ChestShowing& showing) {
  if (!CanShowChest()) return;
  PlaySound(Sounds::ChestRewardAppear);
  RewardLists rewards = RewardLists::Of(reward);
  // The report has to come before the next statement, which moves the lists away. If no chest can
  // be shown, nothing is reported and nothing counts as under way.
  if (showing.IsLevelChest) ReportLevelChest(rewards);
  StartEpisodeAnimations({.Origin = showing.Origin,
                          .Rewards = std::move(rewards),
                          .Form = ChestForm::Feature,
                          .Type = EpisodeAnimationType::LevelChest,
                          .ParticleOffset = GlowOffset,
                          .EndCallback = BeginChest(showing.Callback),
                          .AddRewardParticle = showing.AddRewardParticle});
}

}  // namespace quillon
