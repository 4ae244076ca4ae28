/*
 * Declares the fever that collects points for a firework competition, on top of the base's panel
 * and score. Matches, a tick and a debug event reach it as events, while the tray's calls come
 * through the base's virtual methods. A won level and the debug event both end in AddPoints, the
 * first with the score held by the base, the second with the amount in the event.
 */
#pragma once
#include <memory>
#include <vector>

#include "events/CommonEvents.h"
#include "events/DebugEvents.h"
#include "gameplay/fever/FireworkSlots.h"
#include "gameplay/fever/GameplayFeverController.h"

namespace quillon {

class FeatureHandler;
class FireworkRainSpot;
struct FireworkRainAssetHolder;

/// Collects points for the competition for fireworks, as long as the player takes part in it.
class FireworkRainFeverController final : public GameplayFeverController,
                                          public IEventReceiver<GameplayEvents::TilesMatched>,
                                          public IEventReceiver<CommonEvents::UpdateTickSecond>,
                                          public IEventReceiver<DebugEvents::AddFireworkRainCurrency> {
 public:
  // The spots are left out of Members, which names their template and the two images. The type
  // needs its namespace because a member below has the same name.
  std::vector<Ref<quillon::FireworkRainSpot>> FireworkRainSpots;  ///< made when they are needed
  Ref<quillon::FireworkRainSpot> FireworkRainSpot;                ///< their template
  Ref<Image> Background;
  Ref<Image> Currency;
  using Members =
      Fields<GameplayFeverController::Members, Field<&FireworkRainFeverController::FireworkRainSpot>,
             Field<&FireworkRainFeverController::Background>, Field<&FireworkRainFeverController::Currency>>;

  void Initialize(bool initializedBySave, bool isDailyChallenge) override;
  void Reset(float multiplier, bool initializedBySave, bool isDailyChallenge) override;
  void AddPointPositions(const std::vector<Vec3>& positions) override;
  void ScaleAnim(int tilesInTray, bool hide) override;
  std::string GetScore() const override;
  void KeepScore(GameplayStateEntity::StateEntity& board) const override;
  // Hands in the whole score at once. AddPoints is const and leaves currentScore_ as it is, so a
  // second call would hand in the same points again.
  void AddEarnedFeverRewards() override { AddPoints(currentScore_); }
  void AnimateScoreParent() override;

  void OnEvent(GameplayEvents::TilesMatched e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(DebugEvents::AddFireworkRainCurrency e) override { AddPoints(e.Amount); }

 protected:
  // The base's Reset calls this as its last step, after the panel has been moved aside.
  void ResetCurrentScore(bool initializedBySave, bool isDailyChallenge) override;

 private:
  /// None before the competition's content is there.
  static std::shared_ptr<const FireworkRainAssetHolder> FindAssets();
  void InitializeCollectionArea();
  void AddPoints(std::int32_t points) const;

  // Lives as long as the controller, so a level that is tried again can find the slots it had.
  FireworkSlots slots_;
  bool disabled_ = true;
};

}  // namespace quillon
