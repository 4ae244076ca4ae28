/*
 * Declares the bar at the top of a level, which is driven mostly by events rather than by direct
 * calls. Its public references are listed in `Members`, and `BackClicked` is listed as an action,
 * so a button press and the quit event from the settings take the same way out. Two private flags
 * carry state from one event to the next.
 */
#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayCountdownParent;
class ShopIcon;

/// The bar above the board: which level it is, the player's coins, and the way out.
class GameplayTopView : public MorvelSubscriber,
                        public IEventReceiver<GameplayEvents::InitializeGameplay>,
                        public IEventReceiver<GameplayEvents::SetUpTopAndBottomUI>,
                        public IEventReceiver<GameplayEvents::SetTopUIForwardOnly>,
                        public IEventReceiver<GameplayEvents::SetLevelQuitPopup>,
                        public IEventReceiver<CommonEvents::CoinUpdated> {
 public:
  Ref<Text> LevelText;
  // Each follows its own test of the level type at setup, and is switched off when that test
  // fails.
  Ref<Object> HardSign, SuperHardSign;
  Ref<GameplayCountdownParent> CountdownParent;  ///< nobody reads it: no level has a clock today
  std::vector<Ref<Object>> Buttons;              ///< those that pop up one after the other
  Ref<ShopIcon> ShopCoin;
  using Members = Fields<Field<&GameplayTopView::LevelText>, Field<&GameplayTopView::HardSign>,
                         Field<&GameplayTopView::SuperHardSign>, Field<&GameplayTopView::CountdownParent>,
                         Field<&GameplayTopView::Buttons>, Field<&GameplayTopView::ShopCoin>>;

  // Scales the buttons one by one, in list order when arriving and in reverse when quitting.
  // `betweenDelay` counts from the start of one tween to the start of the next, so tweens overlap
  // when `duration` is longer.
  Task<> AnimateButton(float duration, float betweenDelay, bool isQuit);
  // `alpha` counts only on arrival; quitting fades to 0 whatever is passed.
  void AnimateLevelText(float duration, float alpha, bool isQuit);
  /// Leaves the level.
  void BackClicked();
  using Actions = Methods<Method<&GameplayTopView::BackClicked>>;

  void OnCreated() override;
  void OnEnabled() override;
  void OnEvent(GameplayEvents::InitializeGameplay e) override;
  void OnEvent(GameplayEvents::SetUpTopAndBottomUI e) override;
  void OnEvent(GameplayEvents::SetTopUIForwardOnly) override;
  /// From the settings.
  void OnEvent(GameplayEvents::SetLevelQuitPopup) override { BackClicked(); }
  void OnEvent(CommonEvents::CoinUpdated e) override;

 private:
  void SetCoinText();
  void InitScale();
  void ArrangeHudPosition();

  // Set by the first setup event, so that the screen margin is applied once.
  bool positionSet_ = false;
  bool isDailyChallenge_ = false;
};

extern template const ComponentType& ComponentType::Of<GameplayTopView>();

}  // namespace quillon
