/*
 * Reads fingers, or the mouse in the level editor, and passes them on to the board or to clickable
 * things of the world. `Press` notes in `starts_` where a finger went down, and `Release` needs
 * that note to act. What lies under the finger decides the way: over the interface it goes to the
 * clickables, elsewhere to the board. `heldClickable_` links a left press to its release, so that
 * a clickable learns whether both fell on it. Button presses and new levels arrive as events.
 */
#include "framework/widgets/MorvelClickableManager.h"

#include "data/Game.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TapArea.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/widgets/IGameplayInput.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

using State = Game::State;

// Fingers.

void MorvelClickableManager::OnStep() {
  // Comes before the checks for platform and gameplay, which therefore don't hold for the level
  // editor.
  if (MorvelBase::IsScene(SceneName::LevelCreatorScene)) return FeedMouse();
  if (!UtilsGeneral::IsSupportedPlatform() || !MorvelBase::IsInputActive()) return;
  if (!MorvelBase::GetMainCamera() || !MorvelBase::IsGameplay()) return;
  std::span<const quillon::Touch> touches = Input::Touches();
  // A finger may have been lifted while the checks above kept its end from being read.
  if (touches.empty()) return FinishTouches();
  for (int i = 0; i < std::min(int(touches.size()), MAX_TOUCH_ENABLED); ++i) {
    // Read anew for each finger, as handling the one before may have changed it.
    State status = *Game::GameStatus;
    if (status != State::GAMEPLAY_ACTIVE && status != State::TUTORIAL) {
      CheckToReleaseTile(i);
    } else if (touches[i].Phase == TouchPhase::Began) {
      Press(touches[i].Position, i);
    } else if (touches[i].Phase == TouchPhase::Ended) {
      Release(touches[i].Position, i);
    }
  }
}

/// The level editor is worked with all three buttons, and knows only their presses. Where there is no middle one,
/// the shift key makes one of the left.
void MorvelClickableManager::FeedMouse() {
  const Vec2 position = Input::MousePosition();
  const ClickType left = Input::IsHeld(Key::Shift) ? ClickType::MIDDLE : ClickType::LEFT;
  for (const auto& [button, type] :
       {std::pair(MouseButton::Left, left), std::pair(MouseButton::Middle, ClickType::MIDDLE),
        std::pair(MouseButton::Right, ClickType::RIGHT)}) {
    if (!Input::WentDown(button) || !MorvelBase::IsInputActive() || Pointer::IsOverInterface(position)) continue;
    ArrangeClickables(type, Touch::Press, position, /*isLevelEditor=*/true);
  }
}

/// Those whose end nobody saw, because input was blocked.
void MorvelClickableManager::FinishTouches() {
  for (int i = 0; i < MAX_TOUCH_ENABLED; ++i) {
    // The slot is emptied before the board hears of it, so a finger is finished once. The checks
    // are left out, because the finger is already up and the board has to hear of it even when
    // paused or under a popup.
    if (auto start = std::exchange(starts_[i], {})) ArrangeGamePlayInput(Touch::Release, *start, i, Checks::None);
  }
}

void MorvelClickableManager::Press(Vec2 position, int touchIndex) {
  // A press close to a finger that is already down is dropped. It leaves no start, so its release
  // does nothing either.
  if (CheckForCloseInput(position)) return;
  if (CheckForButtonInput(touchIndex)) {
    ArrangeClickables(ClickType::LEFT, Touch::Press, position);
  } else {
    ArrangeGamePlayInput(Touch::Press, position, touchIndex);
  }
  // Noted for both ways, since `Release` ignores a finger without a start.
  starts_[touchIndex] = position;
}

void MorvelClickableManager::Release(Vec2 position, int touchIndex) {
  std::optional<Vec2> start = std::exchange(starts_[touchIndex], {});
  if (!start) return;
  if (CheckForButtonInput(touchIndex)) {
    // Sent to where the finger went down, so a small slip still reaches the same spot.
    ArrangeClickables(ClickType::LEFT, Touch::Release, *start);
  } else if (IsNear(position, *start)) {
    ArrangeGamePlayInput(Touch::Release, *start, touchIndex);
  } else {
    // A finger that ended too far from its start doesn't count as a tap, so the board only lets go
    // of its tile.
    CheckToReleaseTile(touchIndex);
  }
}

bool MorvelClickableManager::IsNear(Vec2 one, Vec2 other) {
  // Pixels of the screen to a unit of the canvas: 2400 pixels over 1200 units make 2, so the
  // distance means the same on any resolution.
  const float unit = View::ScreenSize().y / View::CanvasSize().y;
  return (one - other).Length() < MIN_INPUT_DISTANCE * unit;
}

bool MorvelClickableManager::CheckForCloseInput(Vec2 position) const {
  return std::ranges::any_of(starts_,
                             [&](const std::optional<Vec2>& start) { return start && IsNear(position, *start); });
}

static bool IsTakenByInterface(Vec2 position) {
  constexpr int firstGameplayStep = 100;  // its pictures lie over the board that it explains
  PopupManager* popups = PopupManager::Instance();
  TutorialController* tutorial = popups ? popups->TutorialController.Get() : nullptr;
  // During this step touches go to the board, even where the interface covers it.
  if (tutorial && tutorial->ActiveStep && tutorial->ActiveStep->Index == firstGameplayStep) return false;
  return Pointer::IsOverInterface(position);
}

bool MorvelClickableManager::CheckForButtonInput(int touchIndex) {
  // The index must lie within this frame's touches, as it does in the loop of `OnStep`.
  return IsTakenByInterface(Input::Touches()[touchIndex].Position);
}

bool MorvelClickableManager::CheckForButtonInput() { return IsTakenByInterface(Input::MousePosition()); }

// The board.

void MorvelClickableManager::ArrangeGamePlayInput(Touch touch, Vec2 position, int touchIndex, Checks checks) {
  // `FinishTouches` passes `None`, so that its releases get through in these states.
  if (checks == Checks::All) {
    State status = *Game::GameStatus;
    if (status == State::NON_INITIALIZED || status == State::GAMEPLAY_PAUSED) return;
    PopupManager* popups = PopupManager::Instance();
    if (popups && popups->IsAnyPopupActive()) return;
  }
  if (auto* board = World::Find<IGameplayInput>()) board->GamePlayInput(View::ToWorld(position), touch, touchIndex);
}

void MorvelClickableManager::ArrangeGamePlayInput(Touch touch, Vec2 position) {
  if (auto* board = World::Find<IGameplayInput>()) board->GamePlayInput(View::ToWorld(position), touch);
}

void MorvelClickableManager::CheckToReleaseTile(int touchIndex) {
  if (auto* board = World::Find<IGameplayInput>()) board->CheckToReleaseTile(touchIndex);
}

void MorvelClickableManager::OnEvent(GameplayEvents::LevelInitialized) {
  for (int i = 0; i < MAX_TOUCH_ENABLED; ++i) {
    // A finger still down from before loses its start, so lifting it later does nothing in the new
    // level.
    if (std::exchange(starts_[i], {})) CheckToReleaseTile(i);
  }
}

void MorvelClickableManager::OnEvent(CoreEvents::MorvelButtonPressed) {
  auto* board = MorvelBase::IsGameplay() ? World::Find<IGameplayInput>() : nullptr;
  if (board) board->KillCollectionAreaAnim();
}

// Clickable things of the world.

/// The first one, or all where clicks pass through. Where anything is sorted as a group, only such things count, from
/// the front.
std::vector<Ref<IMorvelClickable>> MorvelClickableManager::FindClickables(Vec2 position) const {
  constexpr int mostHits = 128;  // in the level editor, a tile on every layer
  std::array<TapArea*, mostHits> areas;
  std::vector<Object*> hits;
  std::size_t count = TapArea::FindAt(View::ToWorld(position), areas);
  for (std::size_t i = 0; i < count; ++i) hits.push_back(&areas[i]->Owner());
  // Sorting narrows the hits to those in a group; if there are none, they keep the order in which
  // they were found.
  if (!AllowPassThrough) {
    auto sorted = UtilsScreen::OrderRaycastBySorting(hits, UtilsScreen::HitOrder::TopToBottom);
    if (!sorted.empty()) hits = std::move(sorted);
  }
  std::vector<Ref<IMorvelClickable>> found;
  for (Object* hit : hits) {
    // A hit that isn't clickable is passed over and doesn't cover what lies behind it.
    if (auto* clickable = hit->Get<IMorvelClickable>()) found.push_back(clickable);
    if (!found.empty() && !AllowPassThrough) break;
  }
  return found;
}

void MorvelClickableManager::ArrangeClickables(ClickType type, Touch touch, Vec2 position, bool isLevelEditor) {
  if (isLevelEditor && *Game::GameStatus != State::GAMEPLAY_ACTIVE) return;
  // All are gathered before the first one hears of it, as a click may remove others; `Deliver`
  // skips those that are gone.
  std::vector<Ref<IMorvelClickable>> clickables = FindClickables(position);
  for (const Ref<IMorvelClickable>& clickable : clickables) Deliver(clickable, type, touch);
  // A release that meets nothing still has to reach the thing that was pressed.
  if (clickables.empty() && !AllowPassThrough) ReleaseHeld();
}

void MorvelClickableManager::Deliver(Ref<IMorvelClickable> clickable, ClickType type, Touch touch) {
  if (!clickable) return;
  if (touch == Touch::Press) {
    clickable->OnClick(type);
    // Only a left press is held; one with another button clears what was held before.
    heldClickable_ = type == ClickType::LEFT ? clickable : nullptr;
  } else {
    bool same = clickable == heldClickable_;
    // Cleared before the call, or `ReleaseHeld` below would release the same thing twice. If A was
    // pressed and B is released, B hears false, and then A does too.
    if (same) heldClickable_ = nullptr;
    clickable->OnClickRelease(type, same);
    ReleaseHeld();
  }
}

void MorvelClickableManager::ReleaseHeld() {
  if (auto held = std::exchange(heldClickable_, {})) held->OnClickRelease(ClickType::LEFT, false);
}

}  // namespace quillon
