#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/records/GameplayStateEntity.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "events/kinds/FeverType.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayFeverController;
class ParticleSystem;
class PlusOneBooster;
class SpriteRenderer;
enum class SortingLayer : std::uint8_t;

/// The tray: where its slots are, how many there are, and how it looks. Which tiles lie in it is the scene's business.
///
/// It has seven slots and, if the economy has the booster for it, an eighth that has to be opened.
class GameplayCollectionArea : public MorvelSubscriber,
                               public IEventReceiver<GameplayEvents::InitializeGameplay>,
                               public IEventReceiver<GameplayEvents::SetBoosterAnimationSorting>,
                               public IEventReceiver<GameplayEvents::PlayMatchParticleNew>,
                               public IEventReceiver<CommonEvents::BannerDestroyed> {
 public:
  Ref<SpriteRenderer> Renderer;            ///< its back
  Ref<SpriteRenderer> BottomRenderer;      ///< its front board, which covers the tiles' feet
  Ref<SpriteRenderer> Halo;                ///< around it, when it is full
  Ref<Object> PlusOneLocked;               ///< the extra slot, before the player's level allows it
  Ref<Object> PlusOneDeactive;             ///< and before it is opened
  std::vector<Ref<Object>> PlusOneImages;  ///< what that shows when one owns the booster, and when not
  Ref<SpriteRenderer> PlusOneActive;
  Ref<PlusOneBooster> PlusOneController;
  std::vector<Ref<Object>> Slots;                   ///< eight, the extra one last
  std::vector<Ref<ParticleSystem>> MatchParticles;  ///< one a slot
  Ref<ParticleSystem> FinalMatchParticle;
  Ref<ParticleSystem> PlusOneActivateParticle;
  Ref<GameplayFeverController> FireworkFeverController;
  using Members =
      Fields<Field<&GameplayCollectionArea::Renderer>, Field<&GameplayCollectionArea::BottomRenderer>,
             Field<&GameplayCollectionArea::Halo>, Field<&GameplayCollectionArea::PlusOneLocked>,
             Field<&GameplayCollectionArea::PlusOneDeactive>, Field<&GameplayCollectionArea::PlusOneImages>,
             Field<&GameplayCollectionArea::PlusOneActive>, Field<&GameplayCollectionArea::PlusOneController>,
             Field<&GameplayCollectionArea::Slots>, Field<&GameplayCollectionArea::MatchParticles>,
             Field<&GameplayCollectionArea::FinalMatchParticle>,
             Field<&GameplayCollectionArea::PlusOneActivateParticle>,
             Field<&GameplayCollectionArea::FireworkFeverController>>;

  // The slots.
  static constexpr std::int32_t GetHeldItemSortOrder() { return 12000; }  ///< of a tile in the first slot
  std::int32_t GetCollectionCapacityWithBooster() const;
  const std::vector<Vec3>& GetCollectionPositions() const { return points_; }
  /// Also of slots that the tray doesn't have: a hint may fill it beyond its end for a moment.
  Vec3 GetCollectionPosition(std::size_t slot) const;
  Vec2 GetLastCollectPosition() const { return points_.empty() ? Vec2{} : points_.back().Flat(); }

  // A level begins. `width` is the board's.
  void Initialize(float width, bool phaseChange, bool isDailyChallenge, bool initializedBySave);
  /// The camera has its size for the level: `ratio` of the largest.
  void SetPositions(float ratio, float width);
  /// Finds the slots' places anew.
  void SetTileCollectionPositions();
  void ResetArea(bool changeScale);

  // The extra slot. Normal levels and the daily challenge have one each.
  static bool PlusOneExist();
  bool IsPlusOneActive() const { return isDailyChallenge_ ? isPlusOneActiveDaily_ : isPlusOneActive_; }
  void SetPlusOne(bool active);
  void SetPlusOneVisual();
  void InitializePlusOne(GameplayEvents::LevelInitialized e);
  /// The closed slot was tapped: it stands for the booster's button.
  void ClickExtraSlot();
  using Actions = Methods<Method<&GameplayCollectionArea::ClickExtraSlot>>;

  // Coming and going.
  void Animate(float duration, bool isQuit);
  void InitAnimatePlusOne(float duration, bool isQuit);
  /// It is full, and the level is lost: one beat that tells so.
  void ShowFull();
  /// Ends the warning that little room is left.
  void KillCollectionAreaAnim();

  // Fevers.
  void AddFeverFeature(bool isActive, FeverType type, Ref<GameplayFeverController> controller);
  std::string GetCurrentFeverScore(FeverType type) const;
  void AddEarnedFeverRewards(bool all, FeverType type = {});
  void AnimateFeverScoreParent(bool all, FeverType type = {});
  /// With a board that is left.
  void KeepFeverScores(GameplayStateEntity::StateEntity& board) const;

  void SetSortingLayer(SortingLayer layer);
  void RestoreSortingLayer();  ///< nothing in this game calls it

  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override;
  void OnEvent(GameplayEvents::InitializeGameplay e) override;
  void OnEvent(GameplayEvents::SetBoosterAnimationSorting e) override;
  void OnEvent(GameplayEvents::PlayMatchParticleNew e) override;
  void OnEvent(CommonEvents::BannerDestroyed e) override;

 private:
  std::vector<Vec3> points_;
  std::map<FeverType, Ref<GameplayFeverController>> activeFevers_, idleFevers_;
  static constexpr Color LowSpaceColor{1, 0.72f, 0.62f, 1};

  void OpenExtraSlot();
  void SetLowSpace(bool low);
  void Pulse();
  void EndPulse();
  template <class Call>
  void ForEachFever(bool all, FeverType type, const Call& call);

  Vec3 defaultPosition_, defaultScale_, targetScale_;
  float ratio_ = 1;
  float width_ = 0;
  float bannerOffset_ = 0;
  Tween slotOpening_;
  Tween pulse_;
  std::vector<Tween> tilePulses_;
  bool isOnLowSpace_ = false;
  float lowSpaceSeconds_ = 0;
  bool isPlusOneActive_ = false;
  bool isPlusOneActiveDaily_ = false;
  bool isDailyChallenge_ = false;
};

extern template const ComponentType& ComponentType::Of<GameplayCollectionArea>();

}  // namespace quillon
