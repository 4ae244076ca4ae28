#pragma once

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"

namespace quillon {

struct LevelChestModel;
struct MetaEditSetting;

/// Which of so many backgrounds a level chest brings to a player of this level. One that repeats brings the next each
/// time.
std::int32_t BackgroundOfChest(const LevelChestModel& chest, std::int32_t level, std::int32_t backgrounds);

/// What lies behind home and behind the board. The one zooms with the character; the other changes with the level
/// chests, and a new one slides in once. They fade into each other on the way.
class BackgroundUI : public MorvelSubscriber,
                     public IEventReceiver<CommonEvents::CurrentSceneSet>,
                     public IEventReceiver<GameplayEvents::CheckBackgroundReward> {
 public:
  Ref<Image> MetaBackground;
  // None where there is no board, like the next three.
  Ref<Image> GameplayBackground;
  Ref<Image> BackgroundChangeSequenceImage;  ///< the old one, while a new one comes
  Ref<CanvasGroup> MetaForeground;           ///< what is left of home is hidden with its background
  Ref<Image> Backdrop;                       ///< shines through while pictures are half there
  // A new background's slide, in seconds.
  float startDelay = 0;
  float moveDuration = 0;
  float inBetweenDelay = 0;  ///< from the old one's leaving to the new one's coming

  using Members = Fields<Field<&BackgroundUI::MetaBackground>, Field<&BackgroundUI::GameplayBackground>,
                         Field<&BackgroundUI::BackgroundChangeSequenceImage>, Field<&BackgroundUI::MetaForeground>,
                         Field<&BackgroundUI::Backdrop>, Field<&BackgroundUI::startDelay>,
                         Field<&BackgroundUI::moveDuration>, Field<&BackgroundUI::inBetweenDelay>>;

  static DefaultPlace GetDefaults() { return *defaults_; }

  /// Goes as close as a room asks for.
  void SetBackgroundSettings(const MetaEditSetting& settings, bool animated);
  void SetMetaBackground(SpriteRef sprite);
  virtual Task<> ChangeBackground(bool fromMeta, float duration);

 private:
  void OnEvent(CommonEvents::CurrentSceneSet e) override;
  void OnEvent(GameplayEvents::CheckBackgroundReward e) override;

  /// Tells whether the board's is new to the player.
  bool ChooseGameplayBackground(bool fromMeta);
  void ShowHome(bool isSeen);
  Task<> StartBackgroundChangeSequence();

  static inline ClassState<DefaultPlace> defaults_;
};

}  // namespace quillon
