#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "events/GameplayEvents.h"
#include "events/SDKEvents.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// The level is won: the logo, one star after the other, and the way on. Nothing in this game opens it: wins lead home,
/// and the rewards are shown there.
class LevelWinPopup : public BasePopup,
                      public IEventReceiver<GameplayEvents::LevelWinSceneSet>,
                      public IEventReceiver<SDKEvents::RewardedAdEarned>,
                      public IEventReceiver<SDKEvents::RewardedAdDismissed>,
                      public IEventReceiver<SDKEvents::RewardedAdFailedToShown> {
 public:
  static constexpr const char* Trigger = "level_win_popup";

  Ref<SkeletonView> Logo;
  Ref<ParticleSystem> LogoParticle;
  Ref<SkeletonView> Stars;
  std::vector<Ref<ParticleSystem>> StarParticles;  ///< one a star
  Ref<ParticleSystem> IdleStarParticle;
  Ref<Object> Title;
  Ref<Object> StreakRoot;
  Ref<Text> StreakPoints;
  Ref<MorvelButton> ContinueButton;
  Ref<Text> ContinueText;
  Ref<CanvasGroup> Stage;  ///< comes with the stars
  using Members =
      Fields<BasePopup::Members, Field<&LevelWinPopup::Logo>, Field<&LevelWinPopup::LogoParticle>,
             Field<&LevelWinPopup::Stars>, Field<&LevelWinPopup::StarParticles>,
             Field<&LevelWinPopup::IdleStarParticle>, Field<&LevelWinPopup::Title>, Field<&LevelWinPopup::StreakRoot>,
             Field<&LevelWinPopup::StreakPoints>, Field<&LevelWinPopup::ContinueButton>,
             Field<&LevelWinPopup::ContinueText>, Field<&LevelWinPopup::Stage>>;

  std::string GetName() const override { return "level_win"; }
  void SetUpSample() override;
  virtual void Initialize(const std::shared_ptr<LevelCreateData>& level);

  void ContinueClick();
  using Actions = Methods<BasePopup::Actions, Method<&LevelWinPopup::ContinueClick>>;

  void OnCreated() override;
  void OnDestroyed() override;
  void OnEvent(GameplayEvents::LevelWinSceneSet) override;
  void OnEvent(SDKEvents::RewardedAdEarned) override;
  void OnEvent(SDKEvents::RewardedAdDismissed e) override;
  void OnEvent(SDKEvents::RewardedAdFailedToShown) override;

 protected:
  // What the two designs do in their own ways.
  virtual std::string StarAnimation() const;
  /// How many times larger the glitter around the stars is than around a single one.
  virtual float IdleParticleGrowth() const { return earnedStarCount_ == 3 ? 1.45f : 1; }
  virtual float StarParticleSeconds() const { return 1; }
  virtual void PlayStarsSound() const;
  virtual void OnStarsShown();
  virtual Tween ShowContinueButton();
  /// Every other win offers to double its coins, and every hard one.
  virtual void CountOffers();
  virtual void OnRewardedAdEnd(bool /*isPaid*/) {}

  void ShowStreak() const;
  void ActivateContinue();

  std::shared_ptr<LevelCreateData> level_;
  std::int32_t earnedStarCount_ = 0;
  bool continueToNextLevel_ = false;
  bool waitingReward_ = false;

 private:
  void ShowStars();
  void GetReady();
  Task<> StopStarParticles();

  Tween continueTween_;
  bool winStreakActive_ = false;
  bool earnedReward_ = false;
  bool isHomeThere_ = false;
  bool isShown_ = false;  ///< all of it; only the way on is missing
};

}  // namespace quillon
