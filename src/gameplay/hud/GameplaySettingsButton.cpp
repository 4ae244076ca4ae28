/*
 * Asks for the settings popup on a click, picks the button's two sprites by the difficulty of the
 * level, and can bring the button in with two motions. The sprites change when a level is
 * initialized. The arrival is a coroutine that checks after each wait whether the object was
 * destroyed, before it touches any member.
 */
#include "gameplay/hud/GameplaySettingsButton.h"

#include "data/assets/AnimationData.h"
#include "data/assets/Motions.h"
#include "data/levels/LevelCreateData.h"
#include "data/levels/LevelKinds.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void GameplaySettingsButton::ClickActionSettings() {
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->OpenGameplaySettings(&Owner());
}

void GameplaySettingsButton::OnEvent(GameplayEvents::LevelInitialized e) {
  const LevelType type = e.LevelCreateData->GetLevelType();
  ButtonInside->Sprite = IsHard(type) ? HardInside : IsSuperHard(type) ? SuperHardInside : DefaultInside;
  ButtonTop->Sprite = IsHard(type) ? HardTop : IsSuperHard(type) ? SuperHardTop : DefaultTop;
}

Task<> GameplaySettingsButton::Animate(float delay) {
  co_await Frames(39);
  if (IsObjectDestroyed()) co_return;
  // The resting position is read once, before the first motion starts; reading it again on a later
  // call could pick up a displaced button.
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
