/*
 * Carries a tile through one stay outside the pool: laid on its cell, covered or free, pressed,
 * collected, shuffled and reset for reuse. Covering is kept on both sides, in ParentTiles of the
 * lower tile and ChildTiles of the upper one; a change on either side updates the other, then the
 * lock, shade and pick priority of the covered tile. A press makes the tile sway, and its release
 * raises an event that asks for the collecting. AnimationHolder does the flying, and
 * OnMoveAnimationComplete clears the flags of the move. Initialize has to come first, as it brings
 * the record that the others read.
 */
#include "gameplay/board/TileItem.h"

#include <numbers>

#include "app/Feedback.h"
#include "data/Game.h"
#include "data/assets/Motions.h"
#include "engine/core/Random.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/scene/GameplayScene.h"
#include "gameplay/tutorial/GameplayTutorialController.h"
#include "services/MediationSDKController.h"

namespace quillon {

// The header declares this instantiation extern, so exactly one source file has to hold it. It
// stands here, after the include that makes TilePicture a complete type.
template const ComponentType& ComponentType::Of<TileItem>();

namespace {

/// Without a banner at the bottom, the board stands a little lower.
float BannerRoom() { return MediationSDKController::IsBannerAvailable() ? 0.15f : 0.45f; }

}  // namespace

// Follows the scene's camera if there is a scene, else the view. A camera size of 10 gives
// 1.194375, times PlusOneModifier while the extra place exists.
float TileItem::CollectedScale() {
  GameplayScene* scene = GameplayScene::Instance();
  float scale = (scene ? scene->GetCameraSize() : View::Size()) * DefaultScaleRatio;
  return GameplayCollectionArea::PlusOneExist() ? scale * PlayedGame().GameData->PlusOneModifier : scale;
}

// Coming and going.

void TileItem::Initialize(Setup setup) {
  TileItemData = std::move(setup.Data);
  TileType = TileItemData->Type;
  AnimationHolder->Key = std::move(setup.Key);
  AnimationHolder->Animating = !setup.IsCreatorMode;
  index_ = setup.Index;
  Last = setup.Last;
  Ratio = setup.Ratio;
  isCreatorMode_ = setup.IsCreatorMode;
  // No neighbours are known yet, so lock, shade and priority start from what the caller says, and
  // UpdateTileStatus corrects them later. The tint below still starts white although isMaskActive_
  // may be true; InitialMaskAnimation brings it in line.
  initialMask_ = isMaskActive_ = IsLocked = setup.MaskedFromStart;
  PickPriority = initialMask_;
  Collectable = true;
  wasCollected_ = false;
  DefaultScale = setup.Scale;
  AnimationHolder->LocalScale = {setup.Scale, setup.Scale, 1};
  TileImageNew->Tint = Shadow->Tint = White;
  if (isCreatorMode_) {
    Place().SetLocalScale(setup.Scale);
    EventBus<SceneLevelCreatorEvents::SyncTileDisplay>::Raise({});
  } else {
    Place().SetLocalPosition(CellPosition());
    Place().SetLocalScale(0);  // it grows when its layer comes
  }
  isInitialized_ = true;
}

// With false, the tile only forgets its lock and neighbours and keeps its record, so it can go on
// living in the tray. The lists are cleared on this side alone; RemoveFromQuads is what also takes
// the tile out of its neighbours' lists.
void TileItem::ResetTile(bool destroyed) {
  if (!isInitialized_) return;
  IsLocked = false;
  ParentTiles.clear();
  ChildTiles.clear();
  if (!destroyed) return;

  // Whatever still moves the tile or waits for it belongs to its last life.
  ++life_;
  // The callback is dropped without being called. A coroutine that still waits in HasLanded
  // notices the new life_ and gives up.
  waitingMoveCallback_ = nullptr;
  AnimationHolder->Reset();
  TileItemData = nullptr;
  IsCollected = wasCollected_ = Collecting = Moving = IsHinting = PreMatching = Matching = false;
  initialMask_ = isMaskActive_ = isClicked_ = Last = isCreatorMode_ = false;
  Collectable = true;
  Place().SetLocalRotation({});
  Place().SetLocalScale(DefaultScale);
  RestoreSortingOrder();
  SetSortingLayer(SortingLayer::Worldspace);
}

// The room below is 0.15 with a banner and 0.45 without. The difference is WhenBannerGoes, 0.3, so
// these three numbers have to change together.
Vec3 TileItem::CellPosition() const { return TileItemData->GridData.TransformPosition - Vec2{0, BannerRoom()}; }

Vec3 TileItem::BoardPosition() const {
  Object* board = Owner().Parent();
  return board ? Vec3(board->Place().World() * CellPosition().Flat()) : CellPosition();
}

// The resting place sinks by 0.3 even for a tile in the tray, since it may return to the board.
// The tile itself moves by the banner's own offset if it is collected, else by the same 0.3.
void TileItem::OnEvent(CommonEvents::BannerDestroyed e) {
  Vec3 down{0, WhenBannerGoes, 0};
  TileInitialPosition = TileInitialPosition + down * -1;
  Place().SetPosition(Place().Position() + (IsCollected ? e.BannerOffsetVector : down) * -1);
}

// What covers it, and what it covers.

namespace {

/// False if nothing had to change.
bool Change(TileList& tiles, TileItem& tile, bool added) {
  // Adding a tile that is there already, or removing one that isn't, changes nothing and returns
  // false. That answer ends the mutual calls of SetParent and SetChild.
  auto place = std::ranges::find(tiles, Ref(tile));
  if (added == (place != tiles.end())) return false;
  if (added) {
    tiles.push_back(tile);
  } else {
    tiles.erase(place);
  }
  return true;
}

}  // namespace

// The two sides call each other: this list changes, the parent's SetChild changes its own and
// calls back here, and that second call finds nothing to do. So the status is updated once per
// change, whichever side began.
void TileItem::SetParent(TileItem& parent, bool added) {
  if (!Change(ParentTiles, parent, added)) return;
  parent.SetChild(*this, added);
  UpdateStatusSoon();
}

void TileItem::SetChild(TileItem& child, bool added) {
  if (Change(ChildTiles, child, added)) child.SetParent(*this, added);
}

void TileItem::InsertToQuads() {
  if (QuadNode* root = QuadTreeManager::QuadNode()) root->Insert(*this);
}

// Goes over copies, because SetParent and SetChild erase from the very lists that are being
// walked. Tiles that lay below lose a parent here, and may become free by it.
void TileItem::RemoveFromQuads() {
  if (QuadNode* root = QuadTreeManager::QuadNode()) root->Remove(*this);
  for (const Ref<TileItem>& parent : TileList(ParentTiles)) SetParent(*parent, false);
  for (const Ref<TileItem>& child : TileList(ChildTiles)) SetChild(*child, false);
}

// Once the level runs, the status is updated at once, except during a shuffle, when
// ShuffleAnimation sets lock and shade itself.
void TileItem::UpdateStatusSoon() {
  if (*GameplayScene::IsStarted) {
    if (!*GameplayScene::IsShuffling) UpdateTileStatus();
    return;
  }
  // While a level begins, each tile is told of all its neighbours at once.
  if (std::exchange(isStatusDue_, true)) return;
  // isStatusDue_ lets only the first of several changes queue a task. It is cleared before the
  // update, so that a later change can queue again. The tile may be gone by then, hence the check
  // of self.
  Tasks::Later([self = Ref(this)] {
    if (!self) return;
    self->isStatusDue_ = false;
    if (!*GameplayScene::IsShuffling) self->UpdateTileStatus();
  });
}

// A tile in the pool has no record and is left alone. The lock becomes the priority, 1 for covered
// and 0 for free. The shade fades only when it has to change, and a tile that gets covered while
// pressed is let go.
void TileItem::UpdateTileStatus() {
  if (!TileItemData) return;
  IsLocked = !ParentTiles.empty();
  PickPriority = IsLocked;
  if (isMaskActive_ != IsLocked) SetMaskActiveWithAnimation(IsLocked);
  if (IsLocked && isClicked_) ClickReleasedOutside();
}

// A square around the resting place, whatever the tile is doing now: a scale of 0.5 at (2, 3)
// gives the low corner (1.75, 2.75).
Rect TileItem::RestingBounds() const {
  Vec2 size{DefaultScale, DefaultScale};
  Vec2 low = TileInitialPosition.Flat() - size / 2;
  return {low.x, low.y, size.x, size.y};
}

// Acts only on the last event of the tile's own phase. The resting place is set before the tile
// enters the tree, since RestingBounds is derived from it. Tiles already in the tray stay out of
// the tree.
void TileItem::OnEvent(GameplayEvents::TileInitAnimationComplete e) {
  if (!e.Last || !TileItemData || TileItemData->Phase != e.Phase) return;
  TileInitialPosition = BoardPosition();
  OnMoveAnimationComplete();
  if (!IsCollected) InsertToQuads();
}

// Looks.

void TileItem::SetSprite(SpriteRef sprite, std::int32_t tileID) {
  // The number goes into the shared record, so the level sees it too, and a record must be there.
  // SetSingleSprite changes the picture alone.
  SetSingleSprite(sprite);
  TileItemData->ItemId = tileID;
}

void TileItem::SetSingleSprite(SpriteRef sprite) { TileImageNew->Face = sprite; }

// The old fade is stopped first, or two would write the same tint. isMaskActive_ names the goal of
// the fade, not the tint shown, so UpdateTileStatus doesn't start it again halfway.
void TileItem::SetMaskActiveWithAnimation(bool active) {
  const AnimationItem& fade = MotionOf(AnimationItemLabel::TileMaskRemoveFade);
  maskTween_.Kill();
  isMaskActive_ = active;
  maskTween_ =
      Tweens::Tint(TileImageNew, active ? TileMaskColor : White, fade.Duration).Ease(fade.Ease).Delay(fade.Delay);
}

void TileItem::SetTileMaskAlpha() {
  KillMaskTween();
  TileImageNew->Tint = TileMaskColor;
}

void TileItem::InitialAnimation(float duration) {
  if (isCreatorMode_) return;
  KillMaskTween();
  AnimationHolder->InitialAnimation(duration, IsCollected, Last);
}

void TileItem::InitialMaskAnimation(float duration) {
  if (isCreatorMode_ || maskTween_.IsPlaying()) return;
  maskTween_ = AnimationHolder->AnimateTileMask(initialMask_, duration);
}

// Its place in the order of drawing. Shadows lie below all tiles of the same height.

void TileItem::SetSortingOrder(std::int32_t order, bool initial, Restore restore) {
  if (initial) TileSortingOrder = defaultOrder_ = order;
  if (restore == Restore::Layer) RestoreSortingLayer();
  std::int32_t tray = GameplayCollectionArea::GetHeldItemSortOrder();
  // The shadow goes one below the lowest order of the group the tile is in: raised, tray or layer.
  // With 667 cells, layer 2 starts at 1334; a tile there at cell (3, 4) gets 1341 and its shadow
  // 1333, if the tray begins higher.
  std::int32_t lowest = order >= RaisedSortingOrder ? RaisedSortingOrder : order >= tray ? tray : lowestOfLayer_;
  TileImageNew->Order = order;
  Shadow->Order = std::min(order, lowest) - 1;
}

void TileItem::SetSortingOrder(std::int32_t gridCount, std::int32_t layer, const GridData& cell) {
  lowestOfLayer_ = gridCount * layer;
  SetSortingOrder(lowestOfLayer_ + cell.X + cell.Y, true);
}

void TileItem::SetSortingLayer(SortingLayer layer) { TileImageNew->Layer = Shadow->Layer = layer; }

void TileItem::OnEvent(GameplayEvents::SetCollectDuration e) {
  AnimationHolder->SetReferenceDistance((e.FirstGridPos - e.LastCollectPos).Length());
}

void TileItem::OnEvent(GameplayEvents::SetBoosterAnimationSorting e) {
  // An event without a list concerns every tile that receives it.
  if (e.EffectedTiles && !std::ranges::count(*e.EffectedTiles, Ref(this))) return;
  bool isInFront = !e.End && e.Type != GameplayBoosterType::Hint;
  SetSortingLayer(isInFront ? SortingLayer::Popup : SortingLayer::Worldspace);
}

// Under the finger.

void TileItem::OnClick(ClickType type) {
  if (isCreatorMode_) {
    EventBus<SceneLevelCreatorEvents::ClickActionTileItem>::Raise({.TileItem = this, .ClickType = type});
    return;
  }
  if (*Game::GameStatus == Game::State::TUTORIAL && !GameplayTutorialController::IsTileInTutorial(Key())) {
    return;
  }
  // A covered tile only shakes, and not again while it still does or while it is being animated,
  // so that shakes don't pile up.
  if (IsLocked) {
    if (shake_.IsPlaying() || AnimationHolder->Animating) return;
    shake_ = Tweens::ShakePosition(&Owner(), {0.1f, 0, 0}, 0.2f, {.Vibrations = 20});
    PlaySound(Sounds::TileSelectFail);
    PlayHaptic(Haptic::TileSelect);
    return;
  }
  if (!Collecting && !IsCollected && type == ClickType::LEFT) Press();
}

void TileItem::Press() {
  shake_.Kill();
  AnimationHolder->PlayClickDownScale();
  isClicked_ = true;
  // One full turn, used both as the range of the angle and as the duration, so the angle grows by
  // one radian per unit of time. Beginning and end are the same point of the circle, which lets
  // the loop run on without a jump.
  constexpr float round = 2 * std::numbers::pi_v<float>;
  float start = Random::Shared().Float(0, round);
  sway_.Kill();
  sway_ =
      Tweens::Number(this, start, start + round, round,
                     [this](float angle) {
                       Place().SetLocalRotation({0, 0, RotationAngle * std::sin(angle)});
                       Place().SetPosition(TileInitialPosition + Vec3{std::cos(angle), std::sin(angle)} * MoveDistance);
                     })
          .Ease(Ease::Linear)
          .Loops(-1);
}

void TileItem::OnClickRelease(ClickType type) {
  if (Collecting || IsLocked || isCreatorMode_ || type == ClickType::RIGHT) return;
  if (Collectable && !PopupManager::IsAnyPopupActive()) {
    if (IsCollected) return;
    // Set before the event goes out, so that a second release is ignored while the tile is on its
    // way.
    Collecting = true;
    EventBus<SceneLevelCreatorEvents::ClickActionTileItem>::Raise(
        {.TileItem = this, .ClickType = type, .Position = Place().Position()});
  } else if (isClicked_ && !IsCollected) {
    ClickReleasedOutside();
  }
}

void TileItem::ClickReleasedOutside() {
  Collecting = false;
  // Only a pressed tile is put back. Without this check, a call for any other tile would throw it
  // to its resting place.
  if (!std::exchange(isClicked_, false)) return;
  sway_.Kill();
  Place().SetPosition(TileInitialPosition);
  AnimationHolder->PlayClickUpScale();
}

// Taking it, and giving it back.

void TileItem::CollectItem(GameplayEvents::TileCollected how) {
  isClicked_ = false;
  shake_.Kill();
  sway_.Kill();
  // Collecting a tile twice raises the event once. The flags are set first, so listeners already
  // find it collected. A hint keeps the sorting it has.
  if (!IsCollected) {
    SetCollected();
    how.Key = Key();
    how.CollectedTile = this;
    bool isHint = how.Hint;
    EventBus<GameplayEvents::TileCollected>::Raise(how);
    if (!isHint) {
      RestoreSortingOrder();
      SetSortingLayer(SortingLayer::Worldspace);
    }
  }
  RemoveFromQuads();
}

// wasCollected_ stays true, so IsCollectedBefore still knows of it.
void TileItem::UnCollectItem() {
  EventBus<GameplayEvents::TileCollected>::Raise({.Undo = true});
  IsCollected = false;
}

// Moving it.

Task<> TileItem::Move(Vec3 target, MoveType type) {
  AnimationHolder->Slot = target;
  if (Matching || !AnimationHolder->IsJumpTargetChanged(target) || AnimationHolder->Redirect(target)) co_return;
  // The slot may have changed during the wait, so the flight goes to the one stored last and not
  // to the target of this call.
  if (co_await HasLanded()) AnimationHolder->Move(AnimationHolder->Slot, type);
}

Task<bool> TileItem::HasLanded() {
  // A tile that went back to the pool has Collecting false as well and would look landed. If life_
  // was 3 here and is 4 after the wait, the answer is false.
  std::uint32_t life = life_;
  co_await Until([this, life] {
    return life != life_ || !Collecting || PreMatching;
  }).Under(MorvelBase::CancellationToken());
  co_return life == life_ && !PreMatching;
}

void TileItem::OnMoveAnimationComplete() {
  AnimationHolder->OnMoveAnimationComplete();
  Collecting = IsHinting = Moving = false;
  // Taken out before it is called, so it runs once and may itself set the next one. The flags
  // above are already cleared when it runs.
  if (auto callback = std::exchange(waitingMoveCallback_, nullptr)) callback();
}

void TileItem::PriorityRemovalAnimation(std::function<void()> callback) {
  AnimationHolder->PriorityRemovalAnimation(std::move(callback));
}

void TileItem::Match3Animation(int i, std::function<void()> callback, bool lastAnim) {
  AnimationHolder->Match3Animation(i, std::move(callback), lastAnim);
}

void TileItem::SpawnCollectParticle() {
  Game& game = PlayedGame();
  Object* particle = game.TileGenerator ? game.TileGenerator->TileCollectParticle.Get() : nullptr;
  if (!particle) return;
  Object& dust = Instantiate(*particle, Owner().Parent(), Place().Position());
  // In the tray it lies behind all tiles; on the board where the tile was.
  auto* group = dust.Get<SortingGroup>();
  if (group && !IsCollected) group->Order = TileSortingOrder - 1;
}

void TileItem::SpawnParticle(const Object& particle, float z) {
  Instantiate(particle, nullptr, Place().Position() + Vec3{0, 0, z});
}

// Shuffling.

void TileItem::SetNewData(const ShuffleData& target, std::int32_t gridCount) {
  shuffleTarget_ = target.Position;
  // A new record, because the old ones are shared and other tiles of the shuffle may still read
  // them. Place, layer and phase come from the target, while the tile keeps its own ItemId. The
  // order and the key are derived from the new record and so follow it.
  auto data = std::make_shared<quillon::TileItemData>();
  data->GridData = target.Data->GridData;
  data->Layer = target.Data->Layer;
  data->Phase = target.Data->Phase;
  data->StackData = target.Data->StackData;
  data->ItemId = ItemId();
  TileItemData = std::move(data);
  SetSortingOrder(gridCount, TileItemData->Layer, TileItemData->GridData);
  AnimationHolder->Key = TileGenerator::KeyOf(*TileItemData, index_);
}

void TileItem::ShuffleAnimation(bool masked, float delay) {
  TileInitialPosition = shuffleTarget_;
  AnimationHolder->ShuffleAnimation(shuffleTarget_, delay);
  SetMaskActiveWithAnimation(masked);
  // Lock and priority are set by hand, as UpdateStatusSoon holds back during a shuffle.
  IsLocked = masked;
  PickPriority = masked;
}

int TileItem::CompareTo(const TileItem& other) const {
  if (!other.TileItemData) return -1;
  if (!TileItemData) return 1;
  if (Key() == other.Key()) return 0;
  auto rank = [](const TileItem& tile) { return std::pair(tile.PickPriority, tile.TileItemData->Layer); };
  // Gives -1, 0 or 1. A free tile on layer 3 has rank (0, 3) and comes before a covered one on
  // layer 1 with (1, 1), as priority is compared before layer.
  return (rank(*this) > rank(other)) - (rank(*this) < rank(other));
}

}  // namespace quillon
