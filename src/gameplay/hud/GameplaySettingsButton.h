#pragma once
#include <cstdint>

#include "engine/core/Task.h"
#include "engine/draw/Art.h"
#include "engine/scene/References.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Opens the settings of a level, and closes them again. Its colour tells how hard the level is.
class GameplaySettingsButton : public MorvelSubscriber, public IEventReceiver<GameplayEvents::LevelInitialized> {
 public:
  // For `Animate`.
  std::int32_t AnimationOrder = 0;  ///< its turn to arrive
  Ref<quillon::Mask> Mask;

  Ref<Image> ButtonInside;
  SpriteRef DefaultInside;
  SpriteRef HardInside;
  SpriteRef SuperHardInside;
  Ref<Image> ButtonTop;
  SpriteRef DefaultTop;
  SpriteRef HardTop;
  SpriteRef SuperHardTop;
  using Members = Fields<Field<&GameplaySettingsButton::AnimationOrder>, Field<&GameplaySettingsButton::Mask>,
                         Field<&GameplaySettingsButton::ButtonInside>, Field<&GameplaySettingsButton::DefaultInside>,
                         Field<&GameplaySettingsButton::HardInside>, Field<&GameplaySettingsButton::SuperHardInside>,
                         Field<&GameplaySettingsButton::ButtonTop>, Field<&GameplaySettingsButton::DefaultTop>,
                         Field<&GameplaySettingsButton::HardTop>, Field<&GameplaySettingsButton::SuperHardTop>>;

  void ClickActionSettings();
  using Actions = Methods<Method<&GameplaySettingsButton::ClickActionSettings>>;

  /// It arrives from outside the screen. Nothing in this game calls it.
  Task<> Animate(float delay);

  void OnEvent(GameplayEvents::LevelInitialized e) override;

 private:
  bool positionSet_ = false;
  Vec3 defaultPosition_;
};

}  // namespace quillon
