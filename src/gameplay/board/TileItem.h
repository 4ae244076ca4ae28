#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/levels/TileItemData.h"
#include "engine/core/Task.h"
#include "engine/draw/Art.h"
#include "engine/draw/Sorting.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/IMorvelClickable.h"
#include "gameplay/board/TileAnimationHolder.h"
#include "gameplay/board/TileLook.h"

namespace quillon {

class TileItem;
class TilePicture;

using TileList = std::vector<Ref<TileItem>>;

/// A tile of the board: what lies on it and below it, whether it can be taken, and where it is in its life. On the
/// board, pressed, on its way, in the tray, going with two others, and at last back in the pool.
///
/// The board brings presses to it and the quad tree tells it what covers it. It moves through its `AnimationHolder`.
class TileItem : public MorvelSubscriber,
                 public IEventReceiver<CommonEvents::BannerDestroyed>,
                 public IEventReceiver<GameplayEvents::TileInitAnimationComplete>,
                 public IEventReceiver<GameplayEvents::SetBoosterAnimationSorting>,
                 public IEventReceiver<GameplayEvents::SetCollectDuration> {
 public:
  using MoveType = TileAnimationHolder::MoveType;

  static constexpr Color TileMaskColor = CoveredTileShade;
  /// How large a tile in the tray is, to each unit of the camera's size.
  static constexpr float DefaultScaleRatio = 0.1194375f;
  /// That size now.
  static float CollectedScale();
  static constexpr std::int32_t RaisedSortingOrder = 20000;  ///< above all others

  Ref<TilePicture> TileImageNew;
  Ref<TilePicture> Shadow;  ///< a body without a face
  Ref<TileAnimationHolder> AnimationHolder;
  // How it sways while a finger holds it.
  float RotationAngle = 2.5f;   ///< in degrees
  float MoveDistance = 0.025f;  ///< in units of the world
  using Members = Fields<Field<&TileItem::TileImageNew>, Field<&TileItem::Shadow>, Field<&TileItem::AnimationHolder>,
                         Field<&TileItem::RotationAngle>, Field<&TileItem::MoveDistance>>;

  // What it is. The record is shared with the level.
  std::shared_ptr<quillon::TileItemData> TileItemData;
  quillon::TileType TileType{};
  const std::string& Key() const { return AnimationHolder->Key; }
  std::int32_t ItemId() const { return TileItemData ? TileItemData->ItemId : 0; }

  // Where it is.
  /// Its resting place on the board, in the world, once its phase has appeared. Until then `BoardPosition` tells.
  Vec3 TileInitialPosition;
  /// Where its cell lies now. A tile that a saved board has in its tray returns there.
  Vec3 BoardPosition() const;
  std::int32_t TileSortingOrder = 0;
  float DefaultScale = 1;
  float Ratio = 1;    ///< nobody reads it
  bool Last = false;  ///< of its phase to appear

  // What happens to it.
  bool IsLocked = false;    ///< something lies on it
  bool Collectable = true;  ///< it may be taken when it is free
  bool Collecting = false;  ///< it was tapped and is on its way into the tray
  bool IsCollected = false;
  bool Moving = false;
  bool IsHinting = false;
  bool PreMatching = false;  ///< one of three that will go
  bool Matching = false;     ///< and that go now
  bool IsCollectedBefore() const { return wasCollected_; }
  bool InitialMask() const { return initialMask_; }
  std::int32_t PickPriority = 0;  ///< those with a lower one are picked first: 0 for free tiles, 1 for covered ones

  // What covers it, and what it covers.
  TileList ParentTiles, ChildTiles;
  void SetParent(TileItem& parent, bool added);
  void SetChild(TileItem& child, bool added);
  void InsertToQuads();
  void RemoveFromQuads();
  /// Looks whether it is covered now.
  void UpdateTileStatus();
  /// Its box when it rests on the board.
  Rect RestingBounds() const;
  /// How far the board sinks when the banner goes.
  static constexpr float WhenBannerGoes = 0.3f;

  // Coming and going, for the tile generator.
  struct Setup {
    std::shared_ptr<quillon::TileItemData> Data;
    std::string Key;
    std::int32_t Index = 0;  ///< within its phase, from 1
    float Scale = 1;
    bool IsCreatorMode = false;
    bool Last = false;
    bool MaskedFromStart = false;
    float Ratio = 1;
  };
  virtual void Initialize(Setup setup);
  /// Makes it ready for the pool.
  virtual void ResetTile() { ResetTile(true); }
  /// If it isn't destroyed, it only leaves the board, and is free of the tiles there.
  void ResetTile(bool destroyed);

  // Looks.
  void SetSprite(SpriteRef sprite, std::int32_t tileID);
  void SetSingleSprite(SpriteRef sprite);
  void SetMaskActiveWithAnimation(bool active);
  void SetTileMaskAlpha();  ///< dark at once; only the gallery calls it
  void KillMaskTween() { maskTween_.Kill(); }

  // Its place in the order of drawing.
  enum class Restore { Nothing, Layer };
  void SetSortingOrder(std::int32_t order, bool initial = false, Restore restore = Restore::Nothing);
  /// The order that belongs to its place on the board.
  void SetSortingOrder(std::int32_t gridCount, std::int32_t layer, const GridData& cell);
  void RestoreSortingOrder() { SetSortingOrder(defaultOrder_); }
  void SetSortingLayer(SortingLayer layer);
  void RestoreSortingLayer() { SetSortingLayer(SortingLayer::Worldspace); }

  // Under the finger.
  virtual void OnClick(ClickType type);
  void OnClickRelease(ClickType type);
  /// Ends a press without taking the tile.
  void ClickReleasedOutside();
  void CancelCollect() { ClickReleasedOutside(); }

  // Taking it, and giving it back.
  /// It enters the tray. The event tells how; what the tile knows itself, it fills in.
  void CollectItem(GameplayEvents::TileCollected how);
  void UnCollectItem();
  /// It is in the tray, and nobody has to hear of it.
  void SetCollected() { IsCollected = wasCollected_ = true; }

  // Moving it.
  Task<> Move(Vec3 target, MoveType type);
  /// Waits until it has come down in the tray. False if it is about to go, or has long gone back to the pool.
  Task<bool> HasLanded();
  Tween MoveUndo(Vec3 target) { return AnimationHolder->AnimateUndo(target); }
  void OnMoveAnimationComplete();
  /// Called once, when the next move has ended.
  void SetWaitingMoveCallback(std::function<void()> callback) { waitingMoveCallback_ = std::move(callback); }
  void InitialAnimation(float duration);
  void InitialMaskAnimation(float duration);
  void PriorityRemovalAnimation(std::function<void()> callback);
  void Match3Animation(int i, std::function<void()> callback, bool lastAnim);
  void SpawnCollectParticle();
  void SpawnParticle(const Object& particle, float z);

  // Shuffling: first every tile gets the record and the place of another, then all fly.
  struct ShuffleData {
    std::shared_ptr<quillon::TileItemData> Data;
    Vec3 Position;
  };
  void SetNewData(const ShuffleData& target, std::int32_t gridCount);
  void ShuffleAnimation(bool masked, float delay);

  /// Free ones first, then from the lowest layer up.
  int CompareTo(const TileItem& other) const;
  friend bool operator<(const TileItem& a, const TileItem& b) { return a.CompareTo(b) < 0; }

  bool ShouldRemoveListenersWhenDisabled() const override { return true; }
  void OnEvent(CommonEvents::BannerDestroyed e) override;
  void OnEvent(GameplayEvents::TileInitAnimationComplete e) override;
  void OnEvent(GameplayEvents::SetBoosterAnimationSorting e) override;
  void OnEvent(GameplayEvents::SetCollectDuration e) override;

 protected:
  bool isCreatorMode_ = false;
  bool isMaskActive_ = false;

 private:
  Vec3 CellPosition() const;
  void UpdateStatusSoon();
  void Press();

  std::int32_t index_ = 0;
  std::int32_t defaultOrder_ = 0;
  std::int32_t lowestOfLayer_ = 0;
  std::uint32_t life_ = 0;  ///< counts its stays out of the pool
  Vec3 shuffleTarget_;
  Tween shake_, sway_, maskTween_;
  std::function<void()> waitingMoveCallback_;
  bool isInitialized_ = false;
  bool initialMask_ = false;
  bool isStatusDue_ = false;
  bool isClicked_ = false;
  bool wasCollected_ = false;
};

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<TileItem>();

}  // namespace quillon
