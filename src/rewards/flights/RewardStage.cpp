/*
 * Finds the places on a view that rewards fly to, and keeps the particles and glow of an open
 * chest until an event clears them. RewardTargets reads its targets from the level's view or from
 * home and turns spots into world positions. RewardStage makes itself the current stage when
 * created. Each effect list or reference is emptied before its objects are destroyed, so clearing
 * twice does no harm.
 */
#include "rewards/flights/RewardStage.h"

#include <utility>

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelScene.h"
#include "framework/widgets/GameView.h"
#include "home/frame/MetaGameView.h"
#include "popups/AutoPopupManager.h"

namespace quillon {

// Targets.

static std::optional<RewardTargets> TargetsOf(const Ref<MorvelScene>& scene) {
  const GameView* view = scene ? scene->GameView.Get() : nullptr;
  if (!view || !view->AnimationArea) return std::nullopt;
  RewardTargets targets{
      .Area = view->AnimationArea, .Coins = view->CoinTarget, .CosmeticCurrency = view->CosmeticCurrencyTarget};
  // Only home has these targets. Elsewhere they stay null, and a reward bound for one of them
  // counts as arrived without a flight.
  if (const auto* home = dynamic_cast<const MetaGameView*>(view)) {
    targets.Lives = home->MetaLifeTarget;
    targets.Stars = home->MetaStarTarget;
    targets.StarIcon = home->MetaStarIconTarget;
    targets.PlayButton = home->MetaPlayButtonTarget;
  }
  return targets;
}

std::optional<RewardTargets> RewardTargets::InFront() {
  const CombinedSceneController* scenes = CombinedSceneController::Instance();
  // Without a controller this falls through to AtHome, which then takes the current scene.
  return scenes && !scenes->IsMeta() ? TargetsOf(scenes->GameplayScene) : AtHome();
}

std::optional<RewardTargets> RewardTargets::AtHome() {
  const CombinedSceneController* scenes = CombinedSceneController::Instance();
  // A scene that isn't made of two parts is all the home there is.
  return TargetsOf(scenes ? scenes->MetaScene : MorvelScene::Current());
}

Vec3 RewardTargets::Point(Vec2 spot) const {
  // The area itself may lie on a page that is turned away.
  return View::Center() + Area->Place().World().Direction(spot * SpotSize);
}

// The stage.

void RewardStage::OnCreated() {
  MorvelSubscriber::OnCreated();
  *current_ = this;
}

void RewardStage::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  DestroyRewardParticles();
}

void RewardStage::AddRewardParticle(Object& icon) { rewardParticles_.push_back(Instantiate(*RewardParticle, &icon)); }

void RewardStage::LightChestGlow(const RewardTargets& targets, Vec2 offset) {
  DestroyChestGlow();
  // Point multiplies by SpotSize, so the anchored position is divided first: 150 units become spot
  // 1.5 and 150 again.
  const Vec2 at = ChestGlow->Place().AnchoredPosition() + offset;
  activeChestGlow_ = Instantiate(*ChestGlow, targets.Area.Get(), targets.Point(at / RewardTargets::SpotSize));
}

void RewardStage::OnEvent(AnimationEvents::MoveEpisodeRewards) {
  DestroyChestGlow();
  DestroyRewardParticles();
  // The next reward's popup gives input back.
  if (PlayedGame().AutoPopupManager->IsRewardPopupWaiting()) InputBlock().HandOver();
  // Emptied before the call, so it runs once, and a callback that it registers itself is kept.
  if (const auto chestEnd = std::exchange(chestEnd_, nullptr)) chestEnd();
}

void RewardStage::OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) {
  DestroyChestGlow();
  // Dropped without being run, unlike when the rewards move.
  chestEnd_ = nullptr;
}

void RewardStage::DestroyRewardParticles() {
  for (const Ref<Object>& particle : std::exchange(rewardParticles_, {})) {
    if (particle) particle->Destroy();
  }
}

void RewardStage::DestroyChestGlow() {
  if (activeChestGlow_) std::exchange(activeChestGlow_, nullptr)->Destroy();
}

}  // namespace quillon
