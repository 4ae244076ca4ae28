#pragma once
#include <array>
#include <optional>

#include "events/CoreEvents.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/IGameplayInput.h"
#include "framework/widgets/IMorvelClickable.h"

namespace quillon {

/// Brings fingers to the board. A finger that is lifted near where it went down has tapped there; one that has wandered
/// off lets go of its tile. What a finger does over the interface can only reach clickable things of the world.
class MorvelClickableManager : public MorvelSubscriber,
                               public IEventReceiver<GameplayEvents::LevelInitialized>,
                               public IEventReceiver<CoreEvents::MorvelButtonPressed> {
 public:
  using Touch = IGameplayInput::Touch;
  enum class Checks { All, None };

  /// A click goes to all clickable things under the finger, not just to the first.
  bool AllowPassThrough = false;

  void OnStep() override;

  /// Whether the interface takes this touch, given by its place in the list of touches.
  static bool CheckForButtonInput(int touchIndex);
  /// Whether another finger is held right beside a point.
  bool CheckForCloseInput(Vec2 position) const;
  /// Brings a click to things of the world. In the level editor it counts only while a level is played.
  void ArrangeClickables(ClickType type, Touch touch, Vec2 position, bool isLevelEditor = false);
  /// Brings it to the board, unless a popup or a pause is in between.
  static void ArrangeGamePlayInput(Touch touch, Vec2 position, int touchIndex, Checks checks = Checks::All);
  /// The finger's tile is let go.
  static void CheckToReleaseTile(int touchIndex);

  // The same for the mouse, which reaches the board whatever lies in between. Nothing in this game calls these.
  static bool CheckForButtonInput();
  static void ArrangeGamePlayInput(Touch touch, Vec2 position);

 private:
  static constexpr int MAX_TOUCH_ENABLED = 5;
  /// In units of a canvas, and so less than a tile in windows of every size.
  static constexpr float MIN_INPUT_DISTANCE = 100;

  void OnEvent(GameplayEvents::LevelInitialized) override;
  void OnEvent(CoreEvents::MorvelButtonPressed) override;

  void FeedMouse();
  void FinishTouches();
  void Press(Vec2 position, int touchIndex);
  void Release(Vec2 position, int touchIndex);
  static bool IsNear(Vec2 one, Vec2 other);

  std::vector<Ref<IMorvelClickable>> FindClickables(Vec2 position) const;
  void Deliver(Ref<IMorvelClickable> clickable, ClickType type, Touch touch);
  void ReleaseHeld();

  Ref<IMorvelClickable> heldClickable_;
  std::array<std::optional<Vec2>, MAX_TOUCH_ENABLED> starts_;  ///< by place in the list of touches
};

}  // namespace quillon
