/*
 * Brings the boosters in and out one after another, and lifts their row clear of the banner. The
 * row's place in the layout is noted at creation, and each lift is measured from there, so lifts
 * don't add up. Tutorial events switch the blocker on and off.
 */
#include "gameplay/hud/GameplayBottomView.h"

#include <algorithm>

#include "data/assets/TutorialData.h"
#include "gameplay/boosters/GameplayBooster.h"
#include "services/MediationSDKController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayBottomView>();

void GameplayBottomView::OnCreated() {
  MorvelSubscriber::OnCreated();
  usualPlace_ = Row->Place().AnchoredPosition();
}

void GameplayBottomView::LiftRow(float height) {
  Transform& row = Row->Place();
  // Back to the usual place first, in layout units; the height is then added in world units.
  row.SetAnchoredPosition(usualPlace_);
  row.SetPosition(row.Position() + Vec3{0, height});
}

Task<> GameplayBottomView::Animate(float duration, float betweenDelay, float totalTileAnimDuration, bool isQuit) {
  // The list is settled before the first wait, so later changes to Boosters don't disturb the
  // animation.
  std::vector<Ref<GameplayBooster>> boosters;
  for (const Ref<GameplayBooster>& booster : Boosters) {
    if (booster->IsInGame()) {
      boosters.push_back(booster);
    } else {
      booster->Owner().SetActive(false);
    }
  }
  if (isQuit) {
    std::ranges::reverse(boosters);
  } else {
    LiftRow(MediationSDKController::GetBannerOffset(/*includeSafeArea=*/true));
    for (const Ref<GameplayBooster>& booster : boosters) booster->Owner().SetActive(true);
    // With 2 seconds for the tiles, a duration of 0.5, a delay of 0.1 and four boosters, the wait
    // is 2 - 0.5 + 0.3 = 1.8. The signed size makes an empty list count as -1 here, not as a huge
    // number.
    const float wait = totalTileAnimDuration - duration + betweenDelay * float(std::ssize(boosters) - 1);
    if (wait > 0) co_await Seconds(wait);
  }
  for (const Ref<GameplayBooster>& booster : boosters) {
    // A booster can be destroyed during a pause; the whole run then ends.
    if (!booster) co_return;
    booster->AnimateBooster(duration, isQuit);
    co_await Seconds(betweenDelay);
  }
  co_await Seconds(duration);
  // When quitting, the boosters are hidden only after the last one has had its full duration. The
  // view itself may be gone by then.
  if (!isQuit || IsObjectDestroyed()) co_return;
  for (const Ref<GameplayBooster>& booster : boosters) booster->Owner().SetActive(false);
}

void GameplayBottomView::OnEvent(CommonEvents::InitializeTutorial e) {
  // All of them sleep.
  constexpr std::array<std::int32_t, 6> tutorialStepsToBlock = {6, 11, 21, 29, 30, 33};
  if (Blocker && std::ranges::count(tutorialStepsToBlock, e.StepData->Index)) Blocker->SetActive(true);
}

void GameplayBottomView::OnEvent(CommonEvents::BannerDestroyed) {
  const float banner = MediationSDKController::GetBannerOffset(/*includeSafeArea=*/false);
  // Only the safe area's share remains: offsets of 120 with it and 90 without it lift the row by
  // 30.
  LiftRow(MediationSDKController::GetBannerOffset(/*includeSafeArea=*/true) - banner);
}

void GameplayBottomView::OnEvent(CommonEvents::TutorialCompleted) {
  if (Blocker) Blocker->SetActive(false);
}

}  // namespace quillon
