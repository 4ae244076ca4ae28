/*
 * Gives the home icons their places in the side columns and their turns. The grid manager keeps
 * one ranked list, which it lays out and hands to the handler. `ContinueHomeIconInitSequence`
 * starts a pass over that list, one icon at a time; when no icon pauses it, the pass ends by
 * giving input back, checking booster unlocks and perhaps showing a tooltip.
 */
#include "home/icons/IconGrid.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsScreen.h"
#include "home/HomeAtRest.h"
#include "popups/AutoActionManager.h"
#include "popups/AutoPopupManager.h"
#include "popups/ScreenTypeObjectHandler.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

// The turns.

void HomeIconHandler::OnEvent(MetaEvents::ContinueHomeIconInitSequence e) {
  // The event serves both to begin and to resume, so what is known of the turn is replaced as a
  // whole.
  turn_ = {.InitialLoad = e.InitialLoad, .OtherTokensAnimated = e.TokenAnimated, .LevelLose = e.LevelLose};
  isPaused_ = false;
  InitIcons(iconList_).Under(MorvelBase::CancellationToken());
}

/// The player may have turned to another page, where it would point at nothing, or opened a popup.
static Task<> ShowTooltip() {
  if (co_await UntilHomeRests()) PlayedGame().AutoActionManager->IsNextActionInvoked();
}

// The list is taken by value, because icons can be added while a turn is awaited, which would
// upset the loop.
Task<> HomeIconHandler::InitIcons(HomeIcons icons) {
  using enum IconInitResponse;
  for (const Ref<BaseHomeIconOuter>& icon : icons) {
    // Icons that had their turn are passed over, so a resumed pass goes on where the last one
    // paused.
    if (!icon || icon->InitActionInvoked || icon->IsWaiting()) continue;
    const IconInitResponse answer = co_await GiveTurn(icon);
    if (answer == ContinueTokenAnimated || answer == PauseTokenAnimated) turn_.OtherTokensAnimated = true;
    isPaused_ = answer == Pause || answer == PauseTokenAnimated;
    // Input is not given back here; that is left to the pass that the next event starts.
    if (isPaused_) co_return;
  }

  // Gives whatever flew into an icon a moment to land before the player can act.
  if (turn_.OtherTokensAnimated) co_await Seconds(1);
  if (CombinedSceneController::IsLevelOnScreen()) co_return;
  PlayedGame().AutoPopupManager->GiveInputBack();
  co_await Seconds(0.6);
  // What comes now would dim coins on their way to the counter, and lie over the page to which the player has turned.
  if (!co_await UntilHomeRests()) co_return;  // it comes with the next return
  EventBus<MetaEvents::CheckBoosterUnlocks>::Raise(
      {.Action = [] { ShowTooltip().Under(MorvelBase::CancellationToken()); }});
}

/// One broken icon must not keep the player from playing.
Task<IconInitResponse> HomeIconHandler::GiveTurn(Ref<BaseHomeIconOuter> icon) {
  // Taken beforehand, as the icon may be gone by the time a failure is logged.
  const std::string name = icon->GetName();
  ++turnsBegun_;
  // Counts down however the turn ends, by return or exception, and tests whether the handler still
  // exists.
  const Guard ended([self = Ref(*this)] {
    if (self) --self->turnsBegun_;
  });
  try {
    icon->SendShownEvent();
    // Awaited inside the `try`, so that exceptions thrown after the icon's first wait are caught
    // too.
    co_return co_await icon->InitAction(turn_);
  } catch (const std::exception& error) {
    Log::Error("The turn of the icon ", name, " has failed: ", error.what());
  }
  co_return IconInitResponse::Continue;
}

// The columns.

void Page3IconGridManager::OnCreated() {
  MorvelSubscriber::OnCreated();
  FitToScreen();
  homeIconHandler_ = Owner().Add<HomeIconHandler>();
}

/// The wider the screen, the further apart they stand.
void Page3IconGridManager::FitToScreen() {
  constexpr float narrowest = 0.46182266f, unitsPerAspect = 400;
  // An aspect 0.1 above the narrowest spreads by 40 units; narrower screens give 0.
  const float spread = std::max(0.f, UtilsScreen::ScreenAspectRatio() - narrowest) * unitsPerAspect;
  // Only the difference from the last spread is applied, so repeated calls don't add up: from 40
  // to 60 moves by 20, and 60 again by nothing.
  const Vec2 further{spread - std::exchange(spread_, spread), 0};
  if (further.x == 0) return;
  auto move = [](const Ref<Object>& object, Vec2 by) {
    object->Place().SetAnchoredPosition(object->Place().AnchoredPosition() + by);
  };
  for (const Ref<Object>& object : {GridParentLeft, CornerLeft}) move(object, Vec2{} - further);
  for (const Ref<Object>& object : {GridParentRight, CornerRight}) move(object, further);
}

void Page3IconGridManager::Insert(Ref<BaseHomeIconOuter> icon) {
  // Icons that have gone are dropped first, because ranking dereferences each entry.
  std::erase_if(iconList_, [](const Ref<BaseHomeIconOuter>& one) { return !one; });
  // Order is negated so that the higher comes first: (10, -5) precedes (10, -2). The wider type
  // lets even the lowest value be negated.
  auto rank = [](const Ref<BaseHomeIconOuter>& one) { return std::pair(one->InitOrder, -std::int64_t(one->Order)); };
  // The upper bound places an icon behind those of equal rank, which keeps their order of arrival.
  iconList_.insert(std::ranges::upper_bound(iconList_, rank(icon), {}, rank), icon);
  homeIconHandler_->UpdateIconList(iconList_);
}

void Page3IconGridManager::OnEvent(MetaEvents::RegisterHomeIcon e) {
  // An icon created by InstantiateHomeIcon is in the list already when it registers itself on
  // starting.
  if (std::ranges::find(iconList_, e.HomeIconOuter) != iconList_.end()) return;
  Insert(e.HomeIconOuter);
  SetGrids();
}

void Page3IconGridManager::OnEvent(MetaEvents::InstantiateHomeIcon e) {
  // The first place is only a provisional parent; SetGrids finds the real one. `at` throws if the
  // column has no places.
  BaseHomeIconOuter& icon = Instantiate(*e.HomeIconOuter, (e.DirectionLeft ? GridsLeft : GridsRight).at(0).Get());
  Insert(icon);
  if (e.ScreenTypeObjectModel) {
    // A copy gets the new object, so the event's own model stays unchanged.
    auto element = std::make_shared<ScreenTypeObjectModel>(*e.ScreenTypeObjectModel);
    element->Object = icon.Owner();
    EventBus<MetaEvents::AddObjectToUITransitionList>::Raise({element});
  }
  SetGrids();
}

void Page3IconGridManager::SetGrids() {
  for (const auto& [direction, column] : {std::pair(Direction::Left, &GridsLeft), {Direction::Right, &GridsRight}}) {
    std::size_t taken = 0;
    // Works on a copy, since switching icons on or off runs their handlers, which could change the
    // list.
    for (const Ref<BaseHomeIconOuter>& icon : HomeIcons(iconList_)) {
      if (!icon || icon->IsDisabled() || icon->Direction != direction) continue;
      // With 4 places and 5 enabled icons, the lowest ranked one waits. Disabled icons take no
      // place.
      const bool hasPlace = taken < column->size();
      if (hasPlace) icon->AttachToGrid(*(*column)[taken++]);
      icon->SetWaiting(!hasPlace);
    }
  }
}

void Page3IconGridManager::CheckLevelLose() {
  // Saying that a token was animated makes the handler pause a second before giving input back.
  EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({.TokenAnimated = true, .LevelLose = true});
}

}  // namespace quillon
