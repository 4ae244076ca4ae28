/*
 * Plays the timed motions of one tile as tweens on its object. Most changes of place go through
 * Move, which ends the running move and press, takes speed and easing from AnimationData by type,
 * and reports the end to the tile. Ways into the tray and back out of it go through Fly, which
 * keeps a curve in flight_; ShowFlight draws it step by step, and Redirect can bend it meanwhile.
 * CollectAnimation marks a flight into the tray after Move has begun it, because Move clears that
 * mark.
 */
#include "gameplay/board/TileAnimationHolder.h"

#include "app/Feedback.h"
#include "data/assets/AnimationData.h"
#include "data/assets/Motions.h"
#include "engine/tween/Tweens.h"
#include "events/GameplayEvents.h"
#include "framework/tweens/AnimationItems.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/board/TilePicture.h"

namespace quillon {
namespace {

float FlatDistance(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }

constexpr float ShortestFlight = 0.16f;  ///< seconds: also a tile right above the tray is seen to fly
constexpr float PressSeconds = 0.12f;
constexpr float MatchInterval = 0.075f;  ///< between the tiles of a triple

}  // namespace

// Coming.

void TileAnimationHolder::InitialAnimation(float duration, bool isCollected, bool last) {
  // A tile that is already collected grows to the size it has in the tray, not to the one on the
  // board.
  if (isCollected) LocalScale = Vec3{1, 1, 1} * TileItem::CollectedScale();
  Place().SetLocalScale(0);
  Tweens::Scale(&Owner(), LocalScale, duration)
      .Ease(MotionOf(AnimationItemLabel::TileInitialScaleUp).Ease)
      .OnCompleted(
          [phase = TileBase->TileItemData->Phase, last] {
            EventBus<GameplayEvents::TileInitAnimationComplete>::Raise({.Phase = phase, .Last = last});
          },
          this);
}

Tween TileAnimationHolder::AnimateTileMask(bool initialMask, float duration) {
  if (!initialMask) return {};
  TileBase->TileImageNew->Tint = White;
  return Tweens::Tint(TileBase->TileImageNew, TileItem::TileMaskColor, duration);
}

// Going from place to place.

Tween TileAnimationHolder::Move(Vec3 target, MoveType type) {
  // The empty tween tells the caller that nothing began; CollectAnimation asks for it with
  // IsActive.
  if (TileBase->IsHinting) return {};
  const AnimationData& designs = Animations();
  move_.Kill();
  press_.Kill();
  Animating = true;
  // A new move ends a flight into the tray, so from here on Redirect refuses until
  // CollectAnimation sets the mark again.
  isOnWayToTray_ = false;

  // The number is a speed here, so a longer way takes longer.
  auto slide = [&](float speed) { return Tweens::Move(&Owner(), target, speed).SpeedBased(); };
  auto begin = [this] { TileBase->Moving = true; };

  switch (type) {
    case MoveType::Default:
      move_ = slide(designs.DefaultSpeed).Ease(designs.DefaultEase).Delay(designs.DefaultDelay);
      break;
    case MoveType::Shuffle:
      // Without SpeedBased the number is a duration: near or far, shuffled tiles are under way for
      // the same time.
      move_ = Tweens::Move(&Owner(), target, designs.ShuffleSpeed).Ease(designs.ShuffleEase);
      move_.Delay(designs.ShuffleDelay);
      break;
    case MoveType::Hint:
      move_ =
          Fly(target, designs.HintSpeed, TileItem::CollectedScale()).Ease(designs.HintEase).Delay(designs.HintDelay);
      break;
    case MoveType::Collect:
      move_ = Fly(target, designs.CollectSpeed, TileItem::CollectedScale());
      move_.Ease(designs.CollectEase).Delay(designs.CollectDelay);
      break;
    case MoveType::Undo:
      move_ =
          Fly(target, designs.MagnetSpeed, TileBase->DefaultScale).Ease(designs.MagnetEase).Delay(designs.MagnetDelay);
      move_.OnStarted(begin, this);
      break;
    case MoveType::Slide:
      move_ = slide(designs.SlideSpeed).Ease(designs.SlideEase).OnStarted(begin, this);
      break;
    case MoveType::SlideBack:
      move_ = slide(designs.SlideBackSpeed).Ease(designs.SlideBackEase).OnStarted(begin, this);
      break;
  }
  move_.OnCompleted([this] { TileBase->OnMoveAnimationComplete(); }, this);
  // Collect alone rocks and sounds on arrival; a Hint flies the same curve but ends without Land.
  if (type == MoveType::Collect) move_.OnCompleted([this] { Land(); }, this);
  return move_;
}

Tween TileAnimationHolder::Fly(Vec3 target, float speed, float scale) {
  const auto& jump = MotionOf<DoJump>(AnimationItemLabel::TileCollectJump);
  Vec3 start = Place().Position();
  // Depth is left out, so the duration depends on the way across the board: 0.8 at speed 10 would
  // take 0.08 seconds and is raised to ShortestFlight, 0.16.
  float distance = FlatDistance(start, target);
  // Up, and a little away from where it goes, so that it comes in a curve.
  float side = start.x < target.x ? -1 : 1;
  // From x 1 to x 4 on one height the distance is 3 and side is -1, so the bend lies at x 0.64,
  // away from the target. The remainder makes 350 degrees into -10, so that the tile turns back
  // the short way. Replacing the whole record also sets Share to 0.
  flight_ = {.From = start,
             .Bend = start + Vec3{side * distance * 0.12f, jump.JumpPower, 0},
             .To = target,
             .ScaleFrom = Place().LocalScale().x,
             .ScaleTo = scale,
             .TurnFrom = std::remainder(Place().LocalRotation().z, 360.f),
             .Lean = side * -8};
  return Tweens::Number(this, 0, 1, std::max(distance / speed, ShortestFlight),
                        [this](float share) { ShowFlight(share); });
}

void TileAnimationHolder::ShowFlight(float share) {
  const Flight& way = flight_;
  flight_.Share = share;
  // middle is 0 at both ends and 1 half way, so the extra size and the lean are gone when the tile
  // lands.
  float left = 1 - share, middle = 4 * share * left;
  // A quadratic Bezier curve: half way, start and target count a quarter each and the bend a half.
  Place().SetPosition(way.From * (left * left) + way.Bend * (2 * share * left) + way.To * (share * share));
  // It comes nearer to the eye on the way.
  float scale = Lerp(way.ScaleFrom, way.ScaleTo, share) * (1 + 0.12f * middle);
  Place().SetLocalScale({scale, scale, 1});
  // What the tile was turned by fades with left, so it arrives upright.
  Place().SetLocalRotation({0, 0, way.TurnFrom * left + way.Lean * middle});
}

// Keeps the present point of the curve while its end moves. At share 0.5 a target that goes 2 to
// the right moves the bend 1 to the left: half of -1 and a quarter of 2 cancel out.
bool TileAnimationHolder::Redirect(Vec3 target) {
  // The factor for the bend grows without limit towards the end: 0.5 at half way, 4.5 at 0.9. Past
  // that the way is left as it is.
  if (!isOnWayToTray_ || !move_.IsPlaying() || flight_.Share > 0.9f) return false;
  // The bend moves too, so that the tile goes on from where it is.
  flight_.Bend += (flight_.To - target) * (flight_.Share / (2 * (1 - flight_.Share)));
  // Set after the bend, which is worked out from the old target.
  flight_.To = target;
  return true;
}

bool TileAnimationHolder::IsJumpTargetChanged(Vec3 target) const {
  return !isOnWayToTray_ || !move_.IsPlaying() || FlatDistance(target, flight_.To) > 1e-5f;
}

Task<> TileAnimationHolder::CollectAnimation(Vec3 target, Collection how) {
  // Stored before any waiting, so that a later call can change it for one that still waits.
  Slot = target;
  if (!how.Jump) {
    if (Redirect(target)) co_return;
    // After the wait Slot may be newer than target, so the move goes to Slot. If HasLanded gives
    // false, the tile isn't moved.
    if (co_await TileBase->HasLanded()) Move(Slot, how.Hint ? MoveType::Hint : MoveType::Slide);
    co_return;
  }
  // Used for one flight and then emptied. A zero vector stands for none.
  if (newTarget_ != Vec3{}) target = std::exchange(newTarget_, {});
  // It is seen to come up, however quick the tap was.
  float lifted = TileBase->DefaultScale * (1 + Animations().PreCollectScaleStartValue);
  // Has to come before Move, since Fly reads the scale as the start of the flight. With
  // DefaultScale 1 and a start value of 0.1 the tile sets out at 1.1 or more.
  if (Place().LocalScale().x < lifted) Place().SetLocalScale({lifted, lifted, 1});
  // Set after Move, which clears it, and left false if a hint holds the tile and nothing began.
  if (Move(target, how.Hint ? MoveType::Hint : MoveType::Collect).IsActive()) isOnWayToTray_ = true;
}

/// It rocks a little where it came down. Three alike wait for that.
void TileAnimationHolder::Land() {
  PlaySound(Sounds::TileArrival);
  Tweens::PunchRotation(&Owner(), {0, 0, 5}, 0.1f)
      .Ease(Ease::InOutCubic)
      .OnStarted([this] { TileBase->Moving = true; }, this)
      .OnEnded(
          [this] {
            TileBase->Moving = false;
            // The rocking may be cut short at a slant, so the rotation is set straight by hand.
            Place().SetLocalRotation({});
            if (!TileBase->Matching) TileBase->SpawnCollectParticle();
          },
          this);
}

// The press tween is started after Move, because Move kills press_.
void TileAnimationHolder::ShuffleAnimation(Vec3 target, float delay) {
  Move(target, MoveType::Shuffle)
      .Delay(delay)
      .OnlyOnCompleted(
          [this] {
            // OnlyOnCompleted takes the place of the callback that Move added, so Animating is
            // cleared here. The tile goes back into the quads once it lies at its new place.
            Animating = false;
            TileBase->InsertToQuads();
          },
          this)
      // Also of a tile that goes another way meanwhile: the shuffle is over when none is left.
      .OnEnded([] { EventBus<GameplayEvents::ShuffleCompleted>::Raise({}); }, this);
  // A finger may have held it until now.
  press_ = Tweens::Scale(&Owner(), TileBase->DefaultScale, PressSeconds);
}

// Going for good.

void TileAnimationHolder::PriorityRemovalAnimation(std::function<void()> callback) {
  TileBase->SetCollected();
  TileBase->SetSortingOrder(TileItem::RaisedSortingOrder);
  TileBase->Shadow->Tint.a = 0;
  MotionOf(AnimationLoopLabel::RemovedTileLoop)
      .StartAnim(&Owner(), TileBase->TileImageNew)
      .OnCompleted(std::move(callback), this);
}

static Tween Shrink(Object& tile, float delay) {
  const auto& shrink = MotionOf<DoScale>(AnimationItemLabel::Match3ScaleDown);
  return Tweens::Scale(&tile, shrink.scale, shrink.Duration).Ease(shrink.Ease).Delay(delay);
}

// The last three of a level: the first turns over in the air, the others swing out and fall in with it.

static Tween TurnOver(Object& tile) {
  // The turn takes 0.35 seconds and the jump 0.5. Shrinking sets in at 0.45, just before the jump
  // ends, and is the tween returned, so the caller hears of the end when the tile has shrunk.
  Tweens::Spin(&tile, {0, 0, -360}, 0.35f).Relative().Ease(Ease::InOutSine);
  Tweens::Jump(&tile, tile.Place().Position(), 1.4f, 1, 0.5f).Ease(Ease::Linear);
  return Shrink(tile, 0.45f);
}

static void SwingOutAndBack(Object& tile, int i) {
  // Read once, before the shrinking changes it, so that both ways are measured in the same width.
  const float width = tile.Place().LocalScale().x;
  auto back = [&tile, i, width] {
    // Out by one width and back by i + 1 makes i widths to the left in all: tile 2 goes 1 out and
    // 3 back, and ends 2 from where it began.
    Tweens::LocalMoveX(&tile, -float(i + 1) * width, 0.2f).Relative().Ease(Ease::OutSine);
    Shrink(tile, 0.15f);
  };
  Tweens::LocalMoveX(&tile, width, 0.3f).Relative().Ease(Ease::OutBack).OnCompleted(back, &tile);
}

void TileAnimationHolder::Match3Animation(int i, std::function<void()> callback, bool lastAnim) {
  move_.Kill();
  press_.Kill();
  // One tile of the three carries the callback, so it is called once: place 2 as a rule, place 0
  // in the final match.
  const bool tells = callback && i == (lastAnim ? 0 : 2);
  auto burst = [this, lastAnim, callback = tells ? std::move(callback) : nullptr] {
    EventBus<GameplayEvents::PlayMatchParticleNew>::Raise({.IsFinalMatch = lastAnim, .Position = Place().Position()});
    if (callback) callback();
  };
  if (!lastAnim) {
    // The three start after 0, 0.075 and 0.15 seconds. The burst hangs on OnEnded, so it also
    // comes if the shrinking is cut short, unless that is done silently as in Reset.
    Shrink(Owner(), float(i) * MatchInterval)
        .OnStarted([this, i] { TileBase->SetSortingOrder(i + 1); }, this)
        .OnEnded(burst, this);
  } else if (i == 0) {
    TurnOver(Owner()).OnCompleted(burst, this);
  } else {
    // These two have no burst; in a final match the first tile's stands for all three.
    SwingOutAndBack(Owner(), i);
  }
}

// Under the finger.

void TileAnimationHolder::PlayClickDownScale() {
  press_.Kill();
  TileBase->SetSortingOrder(TileItem::RaisedSortingOrder);
  TileBase->SetSortingLayer(SortingLayer::Popup);
  // The end value is added to the scale, while CollectAnimation multiplies by its start value: 0.8
  // and 0.1 make 0.9 here.
  float scale = TileBase->DefaultScale + Animations().PreCollectScaleEndValue;
  press_ = Tweens::Scale(&Owner(), {scale, scale, 1}, PressSeconds).Ease(Ease::OutCubic);
  press_.OnCompleted([this] { TileBase->SpawnCollectParticle(); }, this);
}

void TileAnimationHolder::PlayClickUpScale() {
  press_.Kill();
  Tweens::Rotate(&Owner(), {}, PressSeconds).Ease(Ease::InCubic);
  float scale = TileBase->DefaultScale;
  press_ = Tweens::Scale(&Owner(), {scale, scale, 1}, PressSeconds)
               .Ease(Ease::InCubic)
               .OnCompleted(
                   [this] {
                     // Done at the end, so that the tile stays above its neighbours while it
                     // shrinks back.
                     TileBase->RestoreSortingOrder();
                     TileBase->SetSortingLayer(SortingLayer::Worldspace);
                   },
                   this);
}

void TileAnimationHolder::Reset() {
  // Silent, because ending the tweens otherwise would run their OnEnded callbacks and raise
  // ShuffleCompleted or a match burst for a tile that is merely reset.
  Tweens::KillSilently(&Owner());
  Animating = isOnWayToTray_ = false;
  newTarget_ = {};
}

}  // namespace quillon
