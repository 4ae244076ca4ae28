#include "framework/scenes/InputController.h"

#include "data/Game.h"
#include "devtools/debug/DebugPanel.h"
#include "engine/system/Input.h"
#include "engine/ui/FirstSight.h"
#include "events/CommonEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "outside/OutsideWindow.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

static Task<> BlockInput(float duration) {
  InputBlock block(InputBlock::Prioritized);
  co_await Seconds(duration).Under(MorvelBase::CancellationToken());
  block.Release();
}

void InputController::BlockInputForDuration(float duration) { BlockInput(duration); }

/// A popup pauses the game, also for a tooltip that stands within it.
static bool IsTeaching() {
  const TutorialController* tutorial = TutorialController::Instance();
  const bool isTooltipShown = tutorial && tutorial->TooltipParent && tutorial->TooltipParent->IsActive();
  return isTooltipShown || *Game::GameStatus == Game::State::TUTORIAL;
}

void InputController::OnStep() {
  if (!Input::WentDown(Key::Escape)) return;
  if (DebugPanel::IsOpen()) return DebugPanel::Close();
  if (!IsTeaching() && !OutsideWindow::Front() && FirstSight::IsOver()) SendBackButton();
}

Task<> InputController::SendBackButton() {
  co_await Seconds(0.1);
  if (IsTeaching()) co_return;  // a tooltip has come meanwhile
  MorvelScene* scene = MorvelBase::Instance() ? MorvelBase::CurrentScene() : nullptr;
  if (!scene || scene->Index == SceneName::SplashScene) co_return;
  // Home is there a moment before the splash picture goes. Nothing may open behind it.
  if (const Ref<Object>& picture = MorvelBase::Instance()->SplashImage; picture && picture->IsActive()) co_return;
  EventBus<CommonEvents::BackButtonPressed>::Raise({scene->IndexGetter()});
}

}  // namespace quillon
