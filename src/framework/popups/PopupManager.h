#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "events/SDKEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/SceneName.h"
#include "framework/popups/BasePopup.h"
#include "framework/popups/PopupUI.h"
#include "framework/popups/SpecialOfferPopupLabel.h"
#include "framework/popups/TriggerPoint.h"
#include "popups/TutorialController.h"

namespace quillon {

class FeatureGenericPopupBase;
struct DownloadRequest;
struct ShopRequest;
struct SpecialOfferData;

/// How a popup is opened.
struct PopupOpening {
  bool DisableBackground = false;       ///< a tap beside the popup doesn't close it
  float Alpha = 0.8f;                   ///< how dark it gets behind it
  bool CrushPopups = false;             ///< closes all others, except those that prevent it
  std::function<void()> TweenCallback;  ///< called a moment after the popup has arrived
  bool IsUserClick = true;              ///< else it opened by itself
  quillon::ClickTrigger ClickTrigger = quillon::ClickTrigger::none;
};

/// Opens, stacks and closes the popups of a scene. Each lies on those that were opened before it, and the dim lies
/// right under the one on top.
///
/// A popup is the layout of its name; as long as there is none, nothing opens:
///
///     Show("StarPopup", {.CrushPopups = true}, Initialize<StarPopup>(insufficient));
class PopupManager : public PopupUI,
                     public IEventReceiver<CommonEvents::DismissBasePopup>,
                     public IEventReceiver<MetaEvents::OpenLevelStartPopup>,
                     public IEventReceiver<ShopEvents::PurchaseResult>,
                     public IEventReceiver<ShopEvents::TriggerLoadingPopup>,
                     public IEventReceiver<CommonEvents::BackButtonPressed>,
                     public IEventReceiver<CommonEvents::SetPopupBackground>,
                     public IEventReceiver<CommonEvents::OpenTermsOfServicesPopup>,
                     public IEventReceiver<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>,
                     public IEventReceiver<CommonEvents::OpenPrivacyPolicyPopup>,
                     public IEventReceiver<MetaEvents::OpenSeasonPassGenericPopup>,
                     public IEventReceiver<ShopEvents::DismissLoadingPopup>,
                     public IEventReceiver<MetaEvents::MainPageInitialized>,
                     public IEventReceiver<SDKEvents::TriggerRewardedVideoPopup>,
                     public IEventReceiver<CommonEvents::SetPopupBackgroundOrderInLayer> {
 public:
  using ClickTrigger = quillon::ClickTrigger;
  using SpecialOfferPopupLabel = quillon::SpecialOfferPopupLabel;
  using TriggerPoint = quillon::TriggerPoint;

  static inline ClassState<TriggerPoint> LastTriggerPoint;

  Ref<quillon::TutorialController> TutorialController;
  using Members = Fields<PopupUI::Members, Field<&PopupManager::TutorialController>>;

  // What is open, the top last.
  const std::vector<Ref<BasePopup>>& ActivePopups() const { return activePopups_; }
  /// In the scene that is there.
  static bool IsAnyPopupActive();
  /// Of exactly this class.
  template <class T>
  bool IsPopupOfTypeActive() const;
  /// The lowest one of this class or one derived from it; none if there is none.
  template <class T>
  T* FindPopup() const;

  /// Whether a tutorial has a step that the player has to finish.
  static bool IsTutorialActive();

  // Popups that every scene can show.
  void ShowLevelStartPopup(bool restart, bool nextLevel, bool crush);
  void ShowShopPopup(const ShopRequest& request);
  static void ShowShopPopupStatic(const ShopRequest& request);
  static void ShowPreBoosterPopupStatic(PreBoosterType type, bool restart);
  void OpenSpecialOfferPopup(SpecialOfferType type, std::shared_ptr<SpecialOfferData> offerData, bool isUserClick);
  void OpenDownloadPopup(const DownloadRequest& request);
  void OpenFeaturePopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                        const BasePopup::PopupCallback& callback);
  /// Answers the new popup, for whoever closes it again.
  BasePopup* ShowInterstitialLoadingScreen();
  void ShowPurchaseFailurePopup();
  void ShowNotEnoughCosmeticCurrencyPopup();
  /// Lets the super deal open by itself, if enough ads were shown.
  void QueueSuperDealPopup();

  /// A tap beside the popup on top.
  void PopupBackgroundClicked();
  using Actions = Methods<Method<&PopupManager::PopupBackgroundClicked>>;

  /// Hides everything while rewards fly to their counters.
  void SetActivePopupVisibility(bool active);

 protected:
  /// All of it has happened when this returns, but for what waits for the arrival. None if nothing was opened.
  BasePopup* Show(const BasePopup* popupTemplate, const PopupOpening& opening,
                  const BasePopup::PopupCallback& callback = nullptr);
  BasePopup* Show(std::string_view layout, const PopupOpening& opening,
                  const BasePopup::PopupCallback& callback = nullptr);
  /// For `Show`: calls the new popup's `Initialize`.
  template <class T, class... Arguments>
  static BasePopup::PopupCallback Initialize(Arguments... arguments);

  void DismissPopup(BasePopup* popup, bool setBackground);

  /// The back key, while no popup is open.
  virtual void GoBack(SceneName /*scene*/) {}

  void OnEvent(CommonEvents::DismissBasePopup e) override;
  void OnEvent(MetaEvents::OpenLevelStartPopup e) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;
  void OnEvent(ShopEvents::TriggerLoadingPopup) override;
  void OnEvent(CommonEvents::BackButtonPressed e) override;
  void OnEvent(CommonEvents::SetPopupBackground e) override;
  void OnEvent(CommonEvents::OpenTermsOfServicesPopup) override;
  void OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) override;
  void OnEvent(CommonEvents::OpenPrivacyPolicyPopup) override;
  void OnEvent(MetaEvents::OpenSeasonPassGenericPopup e) override;
  void OnEvent(ShopEvents::DismissLoadingPopup) override;
  void OnEvent(MetaEvents::MainPageInitialized) override;
  void OnEvent(SDKEvents::TriggerRewardedVideoPopup e) override;
  void OnEvent(CommonEvents::SetPopupBackgroundOrderInLayer e) override;

 private:
  void CrushPopups();
  BasePopup& Open(const BasePopup& popupTemplate, const PopupOpening& opening);
  static void PopupOpenAnimation(BasePopup& popup, const std::function<void()>& tweenCallback);
  void ArrangePopups(bool setBackground);
  void SetDim(float alpha, bool isClickable);
  bool IsDimOfTutorial() const;

  void ShowPreBoosterPopup(PreBoosterType type, bool restart);
  void ShowPurchaseSuccessPopup();
  void ShowWebPage(const std::string& url, const std::string& title);
  void CloseLoadingPopup();
  Task<> ReopenSeasonPass();
  /// A manager of home alone leaves popups of both worlds to others during a level.
  bool IsHomeDuringLevel() const;

  std::vector<Ref<BasePopup>> activePopups_;
  bool skipBackground_ = false;  ///< the dim stays as it is
};

template <class T>
bool PopupManager::IsPopupOfTypeActive() const {
  return std::ranges::any_of(activePopups_, [](const Ref<BasePopup>& popup) {
    BasePopup* one = popup.Get();
    return one && typeid(*one) == typeid(T);
  });
}

template <class T>
T* PopupManager::FindPopup() const {
  for (const Ref<BasePopup>& popup : activePopups_) {
    if (T* found = dynamic_cast<T*>(popup.Get())) return found;
  }
  return nullptr;
}

template <class T, class... Arguments>
BasePopup::PopupCallback PopupManager::Initialize(Arguments... arguments) {
  return [... arguments = std::move(arguments)](BasePopup& popup) {
    if (T* one = popup.Owner().Get<T>()) one->Initialize(arguments...);
  };
}

}  // namespace quillon
