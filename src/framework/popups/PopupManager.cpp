/*
 * Keeps the stack of open popups and fits one shared dim beneath the top one. Show makes a copy of
 * a template, lets the caller's callback fill it in and then reports it to the queue; closing
 * comes back as a DismissBasePopup event, which takes the popup off the stack and destroys it.
 * Both ways pass through ArrangePopups, which derives sibling order and dim from the stack. Back
 * key and background taps go to the top popup, unless a tutorial takes the tap or the popups are
 * hidden.
 */
#include "framework/popups/PopupManager.h"

#include <algorithm>

#include "app/SoundController.h"
#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "engine/Run.h"
#include "engine/core/Boundary.h"
#include "engine/core/Log.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/FirstSight.h"
#include "events/SoundEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/AutoPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "services/MediationSDKController.h"
#include "services/SDKController.h"

namespace quillon {

// Opening.

BasePopup* PopupManager::FindTemplate(std::string_view layout) { return Layouts::Find<BasePopup>(layout); }

// Tells a layout that exists but lacks the component from one that doesn't exist at all.
void PopupManager::ReportNoTemplate(std::string_view layout, std::string_view className) {
  if (Layouts::Find(layout)) return Log::Error("The layout \"", layout, "\" has no component ", className);
  Log::Error("The popup ", className, " has no layout \"", layout, "\"");
}

BasePopup* PopupManager::ShowSample(std::string_view layout) {
  return Show(Template<BasePopup>(layout), {}, &BasePopup::SetUpSample);
}

BasePopup* PopupManager::Show(const BasePopup* popupTemplate, const PopupOpening& opening,
                              const BasePopup::PopupCallback& callback) {
  if (!popupTemplate) return nullptr;
  // Done before the new popup joins the stack, or it would be closed with the others.
  if (opening.CrushPopups) CrushPopups();

  // Declared outside the boundary, so an error names the new popup once there is one and the
  // template before that. If a step after Open fails, the popup is still on the stack and is still
  // returned.
  Ref<BasePopup> popup;
  // Whatever fails while a popup is set up is not the opener's business: he may still have to give input back.
  Boundary([&] { return popup ? popup->Describe() : popupTemplate->Describe(); },
           [&] {
             popup = Open(*popupTemplate, opening);
             if (callback) callback(*popup);
             // The template decides whether this is a feature popup, but the id is read from the
             // new copy, because the callback may just have set it.
             if (auto* feature = dynamic_cast<const BaseFeaturePopup*>(popupTemplate)) {
               PlayedGame().AutoPopupManager->PopupOpened(*feature, popup->GetName(),
                                                          dynamic_cast<BaseFeaturePopup&>(*popup).FeatureID);
             }
             popup->SetShowEvent(opening.IsUserClick, MorvelBase::IsGameplay(), opening.ClickTrigger);
             SDKController* services = SDKController::Instance();
             if (popup->HideBanner && services && services->MediationSDKController) {
               services->MediationSDKController->HideBanner();
             }
           });
  return popup.Get();
}

void PopupManager::CrushPopups() {
  // Walks over a copy, since closing a popup can remove it from activePopups_ during the loop.
  for (const Ref<BasePopup>& popup : std::vector(activePopups_)) {
    if (popup->PreventCrush()) continue;
    popup->PreventAutoPopup = true;
    popup->ClosePopupClick(true);
  }
}

BasePopup& PopupManager::Open(const BasePopup& popupTemplate, const PopupOpening& opening) {
  if (TutorialController) TutorialController->MakeWayForPopup();
  BasePopup& popup = Instantiate(popupTemplate, &Owner());
  PopupOpenAnimation(popup, opening.TweenCallback);
  activePopups_.push_back(popup);
  ArrangePopups(true);
  // Has to follow ArrangePopups, which may clear the dim for a lone popup; the values of this
  // opening are meant to win, unless the tutorial owns the dim.
  if (!IsDimOfTutorial()) SetDim(opening.Alpha, !opening.DisableBackground);
  Run::Current().SoftenCut();
  return popup;
}

// The callback is taken by value so that it lives in the coroutine through the wait.
static Task<> CallSoon(std::function<void()> callback) {
  co_await Seconds(0.1);
  callback();
}

void PopupManager::PopupOpenAnimation(BasePopup& popup, const std::function<void()>& tweenCallback) {
  auto arrived = [tweenCallback] {
    if (tweenCallback) CallSoon(tweenCallback);
  };
  auto animations = popup.OpenAnimation ? Assets::Find<AnimationData>("AnimationData") : nullptr;
  // Without an animation there is no sound either, and the callback still comes 0.1 seconds later.
  if (!animations) return arrived();
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::PopupOpen});
  const Asset<AnimationLoop>& arrival = animations->AnimationLoops.At(AnimationLoopLabel::PopupArrivalLoopScaleOne);
  Object& growing = popup.OpenScaleTarget ? *popup.OpenScaleTarget : popup.Owner();
  growing.Place().SetLocalScale(0);
  Sequence sequence = arrival->StartAnim(growing);
  sequence.OnCompleted(arrived);
  popup.SetOpeningSequence(sequence);
}

// The stack and its dim.

void PopupManager::ArrangePopups(bool setBackground) {
  FirstSight::BeginAnew();
  int count = int(activePopups_.size());
  Object& dim = PopupBg->Owner();
  if (count == 0) SetOrderOfDim(*PopupBg, OrdinaryDimOrder);
  // The top popup is moved first, then the dim right below it: with three popups they get 3 and 2.
  // With none the dim goes to 0.
  if (count > 0) activePopups_.back()->Owner().SetSiblingIndex(count);
  dim.SetSiblingIndex(std::max(0, count - 1));
  // When setBackground is false, the dim stays switched on or off as it was.
  if (setBackground) dim.SetActive(count > 0);
  // Behind popups that are hidden it can't be seen, but still takes all taps from what lies further back.
  dim.GetOrAdd<CanvasGroup>().Alpha = IsTopHidden() ? 0 : 1;
  // A lone popup that wants no dim gets a clear one that can't be clicked.
  if (count == 1 && !activePopups_.back()->IsDimmedAlone()) SetDim(0, false);
}

bool PopupManager::IsTopHidden() const {
  // A popup opened while the others are hidden is switched on itself, so the dim, back key and
  // taps work for it again.
  return skipBackground_ && !activePopups_.empty() && !activePopups_.back()->Owner().IsSwitchedOn();
}

void PopupManager::SetDim(float alpha, bool isClickable) {
  PopupBg->SetColor(PopupBg->GetColor().WithAlpha(alpha));
  PopupBg->Owner().Get<MorvelButton>()->SetClickableStatus(isClickable);
}

/// Most steps of a tutorial set the dim themselves.
bool PopupManager::IsDimOfTutorial() const {
  if (*Game::GameStatus != Game::State::TUTORIAL) return false;
  // The tutorial state owns the dim even between steps; of the active steps, only 1 and 12 leave
  // it to the popups.
  if (!IsTutorialActive()) return true;
  int step = TutorialController->ActiveStep->Index;
  return step != 1 && step != 12;
}

bool PopupManager::IsAnyPopupActive() {
  PopupManager* manager = Instance();
  return manager && !manager->activePopups_.empty();
}

bool PopupManager::IsTutorialActive() {
  PopupManager* manager = Instance();
  return manager && manager->TutorialController && manager->TutorialController->ActiveStep;
}

void PopupManager::SetActivePopupVisibility(bool active) {
  // Set before the early return, so IsHidden is right even when no popup is open.
  skipBackground_ = !active;
  if (activePopups_.empty()) return;
  for (const Ref<BasePopup>& popup : std::vector(activePopups_)) popup->Owner().SetActive(active);
  ArrangePopups(true);
  Run::Current().SoftenCut();
}

void PopupManager::OnEvent(MetaEvents::MainPageInitialized) { ArrangePopups(false); }

void PopupManager::OnEvent(CommonEvents::SetPopupBackground e) { PopupBg->Owner().SetActive(e.Active); }

void PopupManager::OnEvent(CommonEvents::SetPopupBackgroundOrderInLayer e) {
  // A popup puts the order back when it is gone, or hidden, and so must not bring the dim back.
  if (e.Order != OrdinaryDimOrder) PopupBg->Owner().SetActive(true);
  SetOrderOfDim(*PopupBg, e.Order);
}

void PopupManager::SetOrderOfDim(Image& dim, std::int32_t order) {
  Canvas* canvas = dim.Owner().Get<Canvas>();
  if (!canvas) return;
  canvas->Order = order;
  // With any order but the ordinary one the canvas sorts by itself; with the ordinary one the
  // sibling order counts again.
  canvas->OverridesSorting = order != OrdinaryDimOrder;
}

// Closing.

void PopupManager::DismissPopup(BasePopup* popup, bool setBackground) {
  auto place = std::ranges::find(activePopups_, Ref<BasePopup>(popup));
  // A popup that isn't on the stack, such as one already dismissed, is ignored.
  if (!popup || place == activePopups_.end()) return;
  activePopups_.erase(place);
  popup->Owner().Destroy();
  ArrangePopups(setBackground);
  Run::Current().SoftenCut();
}

void PopupManager::OnEvent(CommonEvents::DismissBasePopup e) {
  if (e.CheckMute && *SoundController::TransitionMuted) EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true});
  DismissPopup(e.Popup.Get(), !e.DoNotSetBackground);
  // The banner returns only when no popup that is left hides it, and only if an ad is ready.
  if (std::ranges::any_of(activePopups_, [](const Ref<BasePopup>& popup) { return popup->HideBanner; })) return;
  SDKController* services = SDKController::Instance();
  MediationSDKController* ads = services ? services->MediationSDKController.Get() : nullptr;
  if (ads && ads->bannerAdReady) ads->ShowBanner();
}

void PopupManager::OnEvent(CommonEvents::BackButtonPressed e) {
  MorvelScene* scene = MorvelBase::Instance() ? MorvelBase::CurrentScene() : nullptr;
  // The press counts only for the scene it was meant for, and only while input is active.
  if (!scene || !MorvelBase::IsInputActive() || scene->IndexGetter() != e.Scene) return;
  if (!FirstSight::IsOver()) return;  // since the key was pressed, a popup has come or gone
  if (activePopups_.empty()) return GoBack(e.Scene);
  if (!IsTopHidden()) activePopups_.back()->BackButtonAction();
}

void PopupManager::PopupBackgroundClicked() {
  // A tutorial that takes background clicks uses up the tap whether or not it acts on it; the
  // popup on top never sees it.
  if (TutorialController && TutorialController->TakesBackgroundClicks()) {
    if (TutorialController->ProcessBackgroundClick()) ArrangePopups(true);
    return;
  }
  if (!activePopups_.empty() && !IsTopHidden()) activePopups_.back()->BackgroundAction();
}

}  // namespace quillon
