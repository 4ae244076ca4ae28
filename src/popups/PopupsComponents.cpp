/*
 * Hands the component classes of the popups to `ComponentType` in one function. The calls are
 * grouped roughly as the directories are: managers, tutorial and offers, then profile, purchases,
 * settings and widgets.
 */
#include "popups/PopupsComponents.h"

#include "engine/scene/ComponentType.h"
#include "popups/CombinedPopupManager.h"
#include "popups/ScreenTypeObjectHandler.h"
#include "popups/WarningText.h"
#include "popups/profile/AreYouSurePopup.h"
#include "popups/profile/NamePopup.h"
#include "popups/profile/ProfilePopup.h"
#include "popups/purchase/LoadingPopup.h"
#include "popups/purchase/PurchaseFailurePopup.h"
#include "popups/purchase/PurchaseSuccessPopup.h"
#include "popups/purchase/RewardedVideoPopup.h"
#include "popups/purchase/SubOfferView.h"
#include "popups/settings/MetaQuitPopup.h"
#include "popups/settings/MetaSettingsPopup.h"
#include "popups/settings/NativeRateUsPopup.h"
#include "popups/settings/RateUsPopup.h"
#include "popups/settings/WebViewPopup.h"
#include "popups/tutorial/FeatureTutorialHandler.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/widgets/AnimatedRibbon.h"
#include "popups/widgets/AutoHidingContent.h"
#include "popups/widgets/BackButtonView.h"
#include "popups/widgets/PopupDeselectHandler.h"
#include "popups/widgets/WorldspaceCanvasController.h"

namespace quillon {

void RegisterPopupsComponents() {
  // `CombinedPopupManager` is the manager listed here; `MetaPopupManager` isn't, in keeping with
  // home living in the combined scene. `BaseSubOffer` is named beside `SubOfferView` as a type of
  // its own.
  ComponentType::Register<CombinedPopupManager, FeatureTutorialHandler, ScreenTypeObjectHandler, BaseSubOffer,
                          SubOfferView, TutorialController, WarningText>();
  // `AvatarAreaView` has no include of its own above; its declaration arrives through another
  // header, so take care when removing includes.
  ComponentType::Register<AreYouSurePopup, AvatarAreaView, NamePopup, ProfilePopup>();
  ComponentType::Register<LoadingPopup, PurchaseFailurePopup, PurchaseSuccessPopup, RewardedVideoPopup>();
  // The same goes for `MetaSettingsWithProfilePopup`, which is registered separately from
  // `MetaSettingsPopup`.
  ComponentType::Register<MetaQuitPopup, MetaSettingsPopup, MetaSettingsWithProfilePopup, NativeRateUsPopup,
                          RateUsPopup, WebViewPopup>();
  ComponentType::Register<AnimatedRibbon, AutoHidingContent, BackButtonView, PopupDeselectHandler,
                          WorldspaceCanvasController>();
}

}  // namespace quillon
