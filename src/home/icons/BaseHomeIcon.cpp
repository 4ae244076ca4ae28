/*
 * Joins the two halves of a home icon. The outer half keeps the state and switches the inner
 * half's object on and off; the inner half handles taps and tooltips. After creation the outer
 * half hands itself to the inner one, which takes its name then. When the inner half is hidden,
 * the outer one expects a new turn.
 */
#include "home/icons/BaseHomeIcon.h"

#include "app/Localizer.h"
#include "events/FirebaseEvents.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

void ReportIconShown(const std::string& name) {
  EventBus<FirebaseEvents::ObjectShown>::Raise({.Name = name, .Type = "icon", .Trigger = "auto_meta"});
}

// The inner part.

void BaseHomeIconInner::Initialize(BaseHomeIconOuter& outer) {
  OuterParent = outer;
  SetName();
}

void BaseHomeIconInner::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  InsetTooltipToQueue();
}

void BaseHomeIconInner::OnDisabled() {
  MorvelSubscriber::OnDisabled();
  // The outer half may be unknown still, as it is handed over only after a possible wait for the
  // font.
  if (OuterParent) OuterParent->ExpectTurn();
}

void BaseHomeIconInner::EnableIcon() { OuterParent->Enable(); }

void BaseHomeIconInner::DisableIcon() {
  if (!OuterParent->IsDisabled()) OuterParent->Disable();
}

void BaseHomeIconInner::ClickActionIcon() {
  tutorial_.Fire(TutorialTriggerAction::Clicked);
  EventBus<FirebaseEvents::ClickAction>::Raise(
      {.Type = FirebaseEvents::ClickActionType::ClickIcon, .Detail = IconName});
}

void BaseHomeIconInner::AddOnEnableEvent(std::function<void(TutorialTriggerAction)> action,
                                         std::function<bool()> tooltipCheck) {
  tutorial_.AddListener(std::move(action));
  // The callback can run after the icon has gone, so it holds a reference that it tests first.
  tutorial_.SetTooltip(IconName, OuterParent ? OuterParent->Order : 0, std::move(tooltipCheck), [self = Ref(this)] {
    if (self && self->OuterParent && !self->OuterParent->IsDisabled())
      self->tutorial_.Fire(TutorialTriggerAction::Seen);
  });
  // The icon may have been enabled before the tooltip was set, so queueing is tried again here.
  InsetTooltipToQueue();
}

void BaseHomeIconInner::InsetTooltipToQueue() {
  if (tutorial_.IsTooltipDue() && OuterParent && !OuterParent->IsDisabled()) tutorial_.QueueTooltip();
}

// The outer part.

void BaseHomeIconOuter::OnCreated() {
  MorvelSubscriber::OnCreated();
  InitializeAsync().Under(MorvelBase::CancellationToken());
}

Task<> BaseHomeIconOuter::InitializeAsync() {
  if (DummyText) co_await Localizer::Instance()->LoadFontForDummyTextObject(DummyText);
  // The object can be destroyed during the wait for the font.
  if (!IsObjectDestroyed()) InnerParent->Initialize(*this);
}

void BaseHomeIconOuter::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  ExpectTurn();
}

void BaseHomeIconOuter::OnStarted() { EventBus<MetaEvents::RegisterHomeIcon>::Raise({this}); }

void BaseHomeIconOuter::SetWaiting(bool isWaiting) {
  // Only a change touches the object, so laying out the columns repeatedly doesn't toggle the
  // icon.
  if (std::exchange(isWaiting_, isWaiting) != isWaiting) InnerParent->Owner().SetActive(!isWaiting);
}

void BaseHomeIconOuter::Enable() {
  disabled_ = isWaiting_ = false;
  InnerParent->Owner().SetActive(true);
  // Raised last, so that whoever lays out the icons in answer finds this one enabled and can still
  // set it waiting.
  EventBus<MetaEvents::ReorderBaseIcons>::Raise({});
}

void BaseHomeIconOuter::Disable() {
  disabled_ = true;
  isWaiting_ = false;
  InnerParent->Owner().SetActive(false);
  // Only an icon in a side column leaves a place that another could take.
  if (Direction == Direction::Left || Direction == Direction::Right) EventBus<MetaEvents::ReorderBaseIcons>::Raise({});
}

void BaseHomeIconOuter::AttachToGrid(Object& grid) {
  if (Owner().Parent() != &grid) Owner().SetParent(&grid, Keep::LocalPlace);
}

void BaseHomeIconOuter::AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                                                std::function<bool()> tooltipCheck) {
  InnerParent->AddOnEnableEvent(std::move(action), std::move(tooltipCheck));
}

void BaseHomeIconOuter::SendShownEvent() {
  // The order of the tests matters: a disabled icon doesn't use up its one report.
  if (!IsDisabled() && !std::exchange(isReported_, true)) ReportIconShown(GetName());
}

}  // namespace quillon
