#pragma once
#include <cstdint>

namespace quillon {

// The fevers, the ladder and the endless treasure sleep, and so do their animations, among them `Calendar…` for their
// chests. Nor does anything play `InitialGameplayBottomUI…`, or open the popup of `CoinUIArrivalAnimation`.

/// The animations of several steps that designers make.
enum class AnimationLoopLabel : std::int32_t {
  CoinUIArrivalAnimation,
  InitialGameplayBottomUILoop,
  RevealFlashLoop,
  RevealLeftSpotlightLoop,
  RevealRightSpotlightLoop,
  RevealContinueScaleLoop,
  MetaTaskStarLoop,
  MetaTaskTickArrivalLoop,
  TextCharScaleInLoop,
  LevelWinCoinScaleUpLoop,
  FeverBalloonAnimation,
  TokenLoop,
  TutorialArrowLoopUp,
  TutorialArrowLoopDown,
  RemovedTileLoop,
  GameplaySettingsArrivalLoop,
  GameplaySettingsDepartureLoop,
  TutorialArrowLoopLeft,
  TaskBadgeLoop,
  CoinMoveUpLoop,
  EndlessOfferDisplayLoop,
  EndlessOfferDisappear,
  EndlessOfferAppear,
  NotificationLoop,
  SunGlowLoop,
  LadderTickArrivalLoop,
  PopupArrivalLoopScaleOne,
  PlayButtonScale,
  TileRushClockLoop,
  TileRushAddedTimeLoop,
  TileRushCountdownScaleLoop,
  BubbleFeverTokenLoop,
  BubbleFeverBarRewardJump,
  BubbleFeverTokenAppearLoop,
  CoinMoveUpWithScaleLoop,
  DailyGiftRewardAppearLoop,
  TutorialToolTipAppearLoop,
};

/// Those of one step.
enum class AnimationItemLabel : std::int32_t {
  TileCollectJump,  ///< only how high: how fast is `AnimationData::CollectSpeed`
  InitialGameplayBottomUISetup,
  MetaTaskButtonScaleDown,
  TaskDisappear,
  TaskScaleUp,
  MetaTaskSlideUp,
  TileMaskRemoveFade,
  FlippedObstacleFadeOut,
  DiscoveryInfoScaleUp,
  TextBoxScaleUp,
  TextBoxScaleDown,
  TutorialHandMove,
  EpisodeRewardMove2,
  EndlessOfferButtonScaleDown,
  EndlessOfferTickScaleUp,
  EndlessOfferBackgroundFadeIn,
  EndlessOfferBackgroundFadeOut,
  EndlessOfferSlide,
  CalendarRewardBackgroundFadeIn,
  CalendarRewardDisplayScaleUp,
  CalendarChestDisplayScaleUp,
  TileRushCountdownFadeIn,
  BubbleFeverTokenBackgroundFadeOut,
  BubbleFeverBarRewardScaleDown,
  BubbleFeverBarRewardScaleUp,
  TileInitialScaleUp,  ///< only its ease
  Match3ScaleDown,
  DailyGiftPopupDisappear,
  DailyGiftBoxAppear,
  DailyGiftButtonsAppear,
};

}  // namespace quillon
