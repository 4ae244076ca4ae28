#pragma once

#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/AutoHideDeselectHandler.h"

namespace quillon {

/// The bar along the top of home: coins, settings, and one place that likes and stars share. Likes stand there on the
/// main screen and while they count up, stars where they are spent.
class MetaTopView : public MorvelSubscriber,
                    public IEventReceiver<CommonEvents::EntitiesLoaded>,
                    public IEventReceiver<CommonEvents::CoinUpdated>,
                    public IEventReceiver<CommonEvents::StarUpdated>,
                    public IEventReceiver<MetaEvents::MetaSetUIElementTransition>,
                    public IEventReceiver<MetaEvents::SetMainSceneType>,
                    public IEventReceiver<MetaEvents::ApplyEditSettings>,
                    public IEventReceiver<MetaEvents::RevealTaskClicked>,
                    public IEventReceiver<MetaEvents::ReInitializeCharacter>,
                    public IEventReceiver<MetaEvents::SetCoinUISorting> {
 public:
  /// Its buttons are coming or going.
  static inline ClassState<bool> IsAnimating;

  Ref<Text> StarCount;
  Ref<Canvas> CoinCanvas;
  Ref<Object> StarUI;
  Ref<Object> LikeUI;
  Ref<Object> ShopCoin;  ///< has the `ShopIcon`
  std::vector<Ref<Object>> Buttons;
  Ref<AutoHideDeselectHandler> LikeTooltip;

  using Members = Fields<Field<&MetaTopView::StarCount>, Field<&MetaTopView::CoinCanvas>, Field<&MetaTopView::StarUI>,
                         Field<&MetaTopView::LikeUI>, Field<&MetaTopView::ShopCoin>, Field<&MetaTopView::Buttons>,
                         Field<&MetaTopView::LikeTooltip>>;

  void StarUIClicked();
  void CoinUIClicked();
  void SettingsClicked();
  void OnLikeClicked() { LikeTooltip->Show(); }
  using Actions = Methods<Method<&MetaTopView::StarUIClicked>, Method<&MetaTopView::CoinUIClicked>,
                          Method<&MetaTopView::SettingsClicked>, Method<&MetaTopView::OnLikeClicked>>;

  void OnCreated() override;

 private:
  /// One counter leaves, then the other one comes.
  struct Swap {
    Ref<Object> Leaving;
    Ref<Object> Coming;
    float Duration = 0;  ///< of each
    float Delay = 0;
  };

  void OnEvent(CommonEvents::EntitiesLoaded) override { Initialize(); }
  void OnEvent(CommonEvents::CoinUpdated e) override;
  void OnEvent(CommonEvents::StarUpdated e) override;
  void OnEvent(MetaEvents::MetaSetUIElementTransition e) override;
  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::ApplyEditSettings e) override;
  void OnEvent(MetaEvents::RevealTaskClicked) override;
  void OnEvent(MetaEvents::ReInitializeCharacter e) override;
  void OnEvent(MetaEvents::SetCoinUISorting e) override { CoinCanvas->OverridesSorting = e.Forward; }

  void Initialize();
  void ArrangeHudPosition();
  Task<> AnimateButton(bool isQuit);
  Task<> SwapCounters(Swap swap);
  Tween Move(Ref<Object> counter, float y, float duration, Ease ease);
  Task<> FinishMetaTask();

  float defaultY_ = 0;
  TokenSource buttonRun_;
  std::vector<Tween> buttonTweens_;
  Task<> swap_;
  int swapNumber_ = 0;
  Tween counterTween_;
};

/// The top bar's way to the settings.
class SettingsButton : public MorvelSubscriber, public IEventReceiver<MetaEvents::AllPagesInitialized> {
 public:
  // A look of one piece needs only some of them.
  Ref<Image> Background;
  Ref<Image> Border;
  Ref<Image> Inner;
  Ref<Image> Icon;

  using Members = Fields<Field<&SettingsButton::Background>, Field<&SettingsButton::Border>,
                         Field<&SettingsButton::Inner>, Field<&SettingsButton::Icon>>;

  void OnCreated() override;

 private:
  void OnEvent(MetaEvents::AllPagesInitialized) override;
};

/// The ground of the star counter.
class StarUI : public Component {
 public:
  Ref<Image> Background;

  using Members = Fields<Field<&StarUI::Background>>;

  void OnCreated() override;
};

}  // namespace quillon
