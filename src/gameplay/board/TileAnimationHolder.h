#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"

namespace quillon {

class TileItem;

/// Everything a tile does that takes time: it grows into the level, gives way under the finger, flies into the tray,
/// makes room there, flies back, and goes with two others of its kind.
///
/// How fast all that goes is told by the designers' `AnimationData`; without it nothing moves.
class TileAnimationHolder : public Component {
 public:
  enum class MoveType : std::int32_t { Default, Shuffle, Hint, Collect, Undo, Slide, SlideBack };

  Ref<TileItem> TileBase;
  using Members = Fields<Field<&TileAnimationHolder::TileBase>>;

  std::string Key;         ///< of the tile: "<phase>_<layer>_<index>"
  Vec3 LocalScale;         ///< to which the tile grows
  bool Animating = false;  ///< a move or a shuffle runs
  /// Where the tray wants it. That may change while it flies, and the last word counts when it has landed.
  Vec3 Slot;

  // Coming.
  void InitialAnimation(float duration, bool isCollected, bool last);
  /// The tile darkens because others lie on it. None if it is free.
  Tween AnimateTileMask(bool initialMask, float duration);

  // Going from place to place. A move takes the place of the one before, and ends with the tile's
  // `OnMoveAnimationComplete`.
  /// None, and the tile stays, if a hint has it.
  Tween Move(Vec3 target, MoveType type);
  struct Collection {
    bool Jump = false;  ///< it comes from the board; else it only makes room in the tray
    bool Hint = false;
  };
  /// To a slot of the tray.
  Task<> CollectAnimation(Vec3 target, Collection how);
  Tween AnimateUndo(Vec3 target) { return Move(target, MoveType::Undo); }
  void ShuffleAnimation(Vec3 target, float delay);
  void OnMoveAnimationComplete() { Animating = false; }
  /// The next flight into the tray goes there instead. Nothing in this game calls it.
  void SetNewMoveTarget(Vec3 target) { newTarget_ = target; }
  /// False only while it flies into the tray to just this point.
  bool IsJumpTargetChanged(Vec3 target) const;
  /// Changes the way of a tile that flies into the tray. False if it doesn't, or is nearly there.
  bool Redirect(Vec3 target);
  /// The move that runs, if any. Only tests call it.
  Tween GetMoveTween() const { return move_; }

  // Going for good.
  void PriorityRemovalAnimation(std::function<void()> callback);
  /// The tile is the one at place `i` of three that go. The callback comes from the last one when they are gone; when
  /// nothing else is left of the level (`lastAnim`), from the first.
  void Match3Animation(int i, std::function<void()> callback, bool lastAnim);

  // Under the finger.
  void PlayClickDownScale();
  void PlayClickUpScale();

  void SetReferenceDistance(float distance) { refDistance_ = distance; }  ///< nobody reads it
  /// Ends all that moves the tile, without telling anybody.
  void Reset();

 private:
  /// A throw through the air, at the end of which the tile has another size.
  struct Flight {
    Vec3 From, Bend, To;  ///< it sets out towards the bend
    float ScaleFrom = 1, ScaleTo = 1;
    float TurnFrom = 0, Lean = 0;
    float Share = 0;  ///< of the way that is done
  };

  Tween Fly(Vec3 target, float speed, float scale);
  void ShowFlight(float share);
  void Land();

  Tween move_, press_;
  bool isOnWayToTray_ = false;
  Flight flight_;
  Vec3 newTarget_;
  float refDistance_ = 0;
};

}  // namespace quillon
