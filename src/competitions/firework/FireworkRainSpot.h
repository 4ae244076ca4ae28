#pragma once
#include <cstdint>
#include <vector>

#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/scenes/ObjectPooler.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

struct FireworkRainAssetHolder;

/// The firework that rises from a spot, with what it is worth.
class FireworkRainSticker : public Component {
 public:
  Ref<quillon::Image> Image;
  Ref<Text> CountText;
  using Members = Fields<Field<&FireworkRainSticker::Image>, Field<&FireworkRainSticker::CountText>>;

  void Initialize(SpriteRef sprite, std::int32_t count);

  Sequence Flight;
};

/// Marks a slot of the tray in which a triple earns fireworks, and says how many.
class FireworkRainSpot : public Component {
 public:
  Ref<ObjectPooler> ItemPool;
  Ref<Image> Background;
  Ref<Image> Currency;
  Ref<quillon::CanvasGroup> CanvasGroup;
  Ref<Text> CountText;
  Asset<AnimationLoop> RewardAnimationLoop;
  Ref<FireworkRainSticker> FireworkRainStickerTemplate;
  using Self = FireworkRainSpot;
  using Members =
      Fields<Field<&Self::ItemPool>, Field<&Self::Background>, Field<&Self::Currency>, Field<&Self::CanvasGroup>,
             Field<&Self::CountText>, Field<&Self::RewardAnimationLoop>, Field<&Self::FireworkRainStickerTemplate>>;

  std::vector<Ref<FireworkRainSticker>> PoolList;  ///< those that are in the air

  struct Setup {
    std::int32_t Count = 0;  ///< what it is worth
    Vec3 Position;
    float Scale = 1;
    bool IsLast = false;  ///< on the last slot
  };
  void Initialize(const Setup& setup, const FireworkRainAssetHolder& assets);
  void SpawnFirework();
  void ClearSpawnedFireworks();
  void SetAlpha(bool hide) { CanvasGroup->Alpha = hide ? 0 : 1; }

  void OnCreated() override { localScale_ = Place().LocalScale(); }

 private:
  Task<> InitObjectPool();
  /// None while the pool is being filled.
  FireworkRainSticker* GetFireworkSticker();
  void PutBack(Ref<FireworkRainSticker> sticker);

  SpriteRef fireworkSticker_;
  std::int32_t count_ = 0;
  Vec3 localScale_;
  bool hasPool_ = false;
};

}  // namespace quillon
