#pragma once
#include "engine/ui/Text.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// What stands on the board while a designer tests his level: how he gets back to the editor, which a tap on it does
/// too, and whether the game shows him more or fewer faces than he has asked for.
class TestSign : public MorvelSubscriber, public IEventReceiver<GameplayEvents::LevelInitialized> {
 public:
  Ref<Object> Sign;
  Ref<Text> Words;
  using Members = Fields<Field<&TestSign::Sign>, Field<&TestSign::Words>>;

  void ClickActionReturn();
  using Actions = Methods<Method<&TestSign::ClickActionReturn>>;

  void OnStep() override;

 private:
  void OnEvent(GameplayEvents::LevelInitialized) override;
};

}  // namespace quillon
