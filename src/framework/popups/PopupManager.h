#pragma once
#include <functional>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/SceneName.h"
#include "framework/popups/BasePopup.h"
#include "framework/popups/PopupUI.h"
#include "framework/popups/SpecialOfferPopupLabel.h"
#include "framework/popups/TriggerPoint.h"

namespace quillon {

class TutorialController;

/// How a popup is opened.
struct PopupOpening {
  bool DisableBackground = false;       ///< a tap beside the popup doesn't close it
  float Alpha = 0.8f;                   ///< how dark it gets behind it
  bool CrushPopups = false;             ///< closes all others, except those that prevent it
  std::function<void()> TweenCallback;  ///< called a moment after the popup has arrived; only tests ask for it
  bool IsUserClick = true;              ///< else it opened by itself
  quillon::ClickTrigger ClickTrigger = quillon::ClickTrigger::none;
};

/// Opens, stacks and closes the popups of a scene. Each lies on those that were opened before it, and the dim lies
/// right under the one on top. It knows no single popup: whoever wants one names its class.
///
///     PopupManager::Instance()->Show<StarPopup>({.CrushPopups = true}, insufficient);
class PopupManager : public PopupUI,
                     public IEventReceiver<CommonEvents::DismissBasePopup>,
                     public IEventReceiver<CommonEvents::BackButtonPressed>,
                     public IEventReceiver<CommonEvents::SetPopupBackground>,
                     public IEventReceiver<MetaEvents::MainPageInitialized>,
                     public IEventReceiver<CommonEvents::SetPopupBackgroundOrderInLayer> {
 public:
  using ClickTrigger = quillon::ClickTrigger;
  using SpecialOfferPopupLabel = quillon::SpecialOfferPopupLabel;
  using TriggerPoint = quillon::TriggerPoint;

  static inline ClassState<TriggerPoint> LastTriggerPoint;

  /// It enters itself with the manager whose dim it uses. None in a scene that teaches nothing.
  Ref<quillon::TutorialController> TutorialController;

  // Opening. All of it has happened when these return, except for what waits for the arrival. They answer the new
  // popup; none, with an error in the log, if its layout is missing or of another class.
  /// Opens the layout that is named like the class, and hands the arguments to the popup's `Initialize`, if it has one.
  template <class T, class... Arguments>
  T* Show(const PopupOpening& opening = {}, Arguments&&... arguments);
  /// The same for a class that has several layouts.
  template <class T, class... Arguments>
  T* ShowLayout(std::string_view layout, const PopupOpening& opening = {}, Arguments&&... arguments);
  /// A template that a designer or a queue holds; the callback sets the new popup up.
  BasePopup* Show(const BasePopup* popupTemplate, const PopupOpening& opening,
                  const BasePopup::PopupCallback& callback = nullptr);
  /// With made-up values, to be looked at. For the gallery.
  BasePopup* ShowSample(std::string_view layout);

  /// A popup's template, for the queue of those that open by themselves.
  template <class T>
  static T* Template(std::string_view layout = TypeName<T>());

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

  /// A tap beside the popup on top.
  void PopupBackgroundClicked();
  using Actions = Methods<Method<&PopupManager::PopupBackgroundClicked>>;

  /// Lets a popup grow from nothing, if its layout asks for that, and calls back a moment after it has arrived.
  static void PopupOpenAnimation(BasePopup& popup, const std::function<void()>& tweenCallback);
  /// The dim lies between the popups, unless it is given another order than this.
  static constexpr std::int32_t OrdinaryDimOrder = -1;
  static void SetOrderOfDim(Image& dim, std::int32_t order);
  /// Hides everything while rewards fly to their counters.
  void SetActivePopupVisibility(bool active);
  bool IsHidden() const { return skipBackground_; }

 protected:
  void DismissPopup(BasePopup* popup, bool setBackground);

  /// The back key, while no popup is open.
  virtual void GoBack(SceneName /*scene*/) {}

  void OnEvent(CommonEvents::DismissBasePopup e) override;
  void OnEvent(CommonEvents::BackButtonPressed e) override;
  void OnEvent(CommonEvents::SetPopupBackground e) override;
  void OnEvent(MetaEvents::MainPageInitialized) override;
  void OnEvent(CommonEvents::SetPopupBackgroundOrderInLayer e) override;

 private:
  static BasePopup* FindTemplate(std::string_view layout);
  static void ReportNoTemplate(std::string_view layout, std::string_view className);
  void CrushPopups();
  BasePopup& Open(const BasePopup& popupTemplate, const PopupOpening& opening);
  void ArrangePopups(bool setBackground);
  /// Rewards fly, and nothing was opened meanwhile.
  bool IsTopHidden() const;
  void SetDim(float alpha, bool isClickable);
  bool IsDimOfTutorial() const;

  std::vector<Ref<BasePopup>> activePopups_;
  bool skipBackground_ = false;  ///< rewards fly, and the popups are hidden
};

template <class T>
T* PopupManager::Template(std::string_view layout) {
  T* found = dynamic_cast<T*>(FindTemplate(layout));
  if (!found) ReportNoTemplate(layout, TypeName<T>());
  return found;
}

template <class T, class... Arguments>
T* PopupManager::Show(const PopupOpening& opening, Arguments&&... arguments) {
  return ShowLayout<T>(TypeName<T>(), opening, std::forward<Arguments>(arguments)...);
}

template <class T, class... Arguments>
T* PopupManager::ShowLayout(std::string_view layout, const PopupOpening& opening, Arguments&&... arguments) {
  auto initialize = [&](BasePopup& popup) {
    if constexpr (sizeof...(Arguments) > 0 || requires { &T::Initialize; }) {
      static_cast<T&>(popup).Initialize(std::forward<Arguments>(arguments)...);
    }
  };
  return static_cast<T*>(Show(Template<T>(layout), opening, initialize));
}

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

}  // namespace quillon
