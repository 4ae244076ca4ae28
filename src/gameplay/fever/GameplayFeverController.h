#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/records/GameplayStateEntity.h"
#include "engine/draw/Art.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Counts what a fever earns in a level, on a panel that slides in from the side and stands on the rim of the tray:
/// boards fill the whole width. The tray tells it where its slots are, and when a level begins and ends.
class GameplayFeverController : public MorvelSubscriber, public IEventReceiver<GameplayEvents::SetFeverTileCount> {
 public:
  Ref<Text> FeverScoreText;
  Ref<Object> FeverScoreParent;
  Ref<Image> FeverScoreImage;
  SpriteRef FeverScoreSprite;
  Ref<Object> PanelPlace;      ///< holds the panel, and follows a slot of the tray
  std::int32_t PanelSlot = 0;  ///< from 0
  using Members =
      Fields<Field<&GameplayFeverController::FeverScoreText>, Field<&GameplayFeverController::FeverScoreParent>,
             Field<&GameplayFeverController::FeverScoreImage>, Field<&GameplayFeverController::FeverScoreSprite>,
             Field<&GameplayFeverController::PanelPlace>, Field<&GameplayFeverController::PanelSlot>>;

  virtual void Initialize(bool initializedBySave, bool isDailyChallenge);
  /// The panel leaves, to the side that the sign of `multiplier` tells.
  virtual void Reset(float multiplier, bool initializedBySave, bool isDailyChallenge);
  virtual void SetPlusOne(bool active) { plusOne_ = active; }
  /// Where the slots of the tray are.
  virtual void AddPointPositions(const std::vector<Vec3>& positions);
  void ClearPointPositions() { pointPositions_.clear(); }
  /// The tray, with so many tiles in it, begins or ends to warn.
  virtual void ScaleAnim(int /*tilesInTray*/, bool /*hide*/) {}
  virtual std::string GetScore() const { return std::to_string(currentScore_); }
  /// Notes the score with a board that is kept, for `Initialize` to find it there.
  virtual void KeepScore(GameplayStateEntity::StateEntity& /*board*/) const {}
  /// The level is won.
  virtual void AddEarnedFeverRewards() {}
  virtual void AnimateScoreParent();
  /// Fades with the tray to which it belongs.
  void Leave(float duration) const;
  /// Notes where the score's picture is once the panel has come in.
  void InitializeUI();

  void OnDestroyed() override;
  void OnEvent(GameplayEvents::SetFeverTileCount) override { SetFeverScoreText(); }

 protected:
  /// A board that was left brings its score back.
  virtual void ResetCurrentScore(bool initializedBySave, bool isDailyChallenge);
  void SetFeverScoreText() const;
  void AddScore(std::int32_t points);
  void PlacePanel() const;
  Tween SlideIn(float duration, Ease ease);

  std::vector<Vec3> pointPositions_;
  std::int32_t currentScore_ = 0;
  bool plusOne_ = false;
  bool active_ = false;
  bool scoreParentAnimated_ = false;  ///< the panel has come in
  Vec3 defaultScorePosition_;         ///< in the world

 private:
  std::optional<float> scoreParentDefaultX_;  ///< where the layout has it
  Tween activeScoreScaleLoop_;
};

}  // namespace quillon
