#include "gameplay/hud/GameplaySettingsButton.h"

#include "data/assets/AnimationData.h"
#include "data/levels/LevelCreateData.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Motions.h"

namespace quillon {

void GameplaySettingsButton::ClickActionSettings() {
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->OpenGameplaySettings(&Owner());
}

void GameplaySettingsButton::OnEvent(GameplayEvents::LevelInitialized e) {
  using Type = LevelData::LevelType;
  const Type type = e.LevelCreateData->GetLevelType();
  const bool isHard = type == Type::Hard || type == Type::FullTileRushHard;
  const bool isSuperHard = type == Type::SuperHard || type == Type::FullTileRushSuperHard;
  ButtonInside->Sprite = isHard ? HardInside : isSuperHard ? SuperHardInside : DefaultInside;
  ButtonTop->Sprite = isHard ? HardTop : isSuperHard ? SuperHardTop : DefaultTop;
}

Task<> GameplaySettingsButton::Animate(float delay) {
  co_await Frames(39);
  if (IsObjectDestroyed()) co_return;
  if (!std::exchange(positionSet_, true)) defaultPosition_ = Place().Position();
  MotionOf(AnimationItemLabel::InitialGameplayBottomUISetup).StartSingle(&Owner());
  co_await NextFrame();
  if (IsObjectDestroyed()) co_return;
  MotionOf(AnimationLoopLabel::InitialGameplayBottomUILoop)
      .StartAnim(&Owner(), {}, {}, defaultPosition_)
      .Delay(delay + Animations().InitializeUIAnimationBottomUIDelay * float(AnimationOrder))
      .OnStarted(
          [this] {
            if (Mask) Mask->SetEnabled(false);
          },
          this);
}

}  // namespace quillon
