/*
 * Changes the layer and order of canvases, sorting groups and drawables, noting the old values
 * first so that each can go back. The notes lie in one state that the static methods share, keyed
 * by component, and putting a thing back uses up its note. Canvases made for a highlight are
 * listed apart, and the canvas lifted last is remembered.
 */
#include "popups/tutorial/TutorialHelper.h"

#include <unordered_map>

#include "engine/core/ClassState.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/Object.h"
#include "engine/ui/Canvas.h"

namespace quillon {

namespace {

// The layer is optional for the sake of drawables, which get it back as it was, even if empty.
struct SavedSorting {
  std::optional<SortingLayer> Layer;
  std::int32_t Order = 0;
};

struct Lifted {
  std::unordered_map<Ref<Component>, SavedSorting> Saved;
  std::vector<Ref<Canvas>> AddedCanvases;
  Ref<Canvas> Last;
};
ClassState<Lifted> lifted;

template <class Sorted>
void LiftToTutorial(Sorted& thing, TutorialLift lift) {
  lifted->Saved[thing] = {thing.Layer, thing.Order};
  thing.Layer = TutorialHelper::TutorialSortingLayer;
  // `Back` outweighs the other two. Otherwise `Plus` counts as 1: with an `Extra` of 2 the order
  // is 3 + 1 + 2 = 6.
  thing.Order = lift.Back ? -1 : TutorialHelper::TutorialSortingOrder + lift.Plus + lift.Extra;
}

std::optional<SavedSorting> TakeSavedSorting(Component& thing) {
  const auto saved = lifted->Saved.extract(thing);
  return saved ? std::optional(saved.mapped()) : std::nullopt;
}

}  // namespace

void TutorialHelper::Highlight(Object& widget) {
  Canvas* canvas = widget.Get<Canvas>();
  if (!canvas) {
    canvas = &widget.Add<Canvas>();
    widget.Add<TapReceiver>();
    lifted->AddedCanvases.push_back(canvas);
  }
  SetToTutorialSorting(canvas);
}

void TutorialHelper::EndHighlight(Object& widget) {
  Canvas* canvas = widget.Get<Canvas>();
  SetToDefaultSorting(canvas);
  // Only a canvas that `Highlight` has added goes away again; one that the widget had before
  // stays.
  if (!canvas || !std::erase(lifted->AddedCanvases, Ref(canvas))) return;
  widget.Get<TapReceiver>()->Remove();
  canvas->Remove();
}

void TutorialHelper::SetToTutorialSorting(Canvas* canvas, TutorialLift lift) {
  if (!canvas) return;
  canvas->OverridesSorting = true;
  LiftToTutorial(*canvas, lift);
  if (!lift.Back) lifted->Last = canvas;
}
void TutorialHelper::SetToTutorialSorting(SortingGroup& group, TutorialLift lift) { LiftToTutorial(group, lift); }
void TutorialHelper::SetToTutorialSorting(Drawable& skeleton, TutorialLift lift) { LiftToTutorial(skeleton, lift); }

void TutorialHelper::SetToDefaultSorting(Canvas* canvas) {
  const auto saved = canvas ? TakeSavedSorting(*canvas) : std::nullopt;
  if (!saved) return;
  canvas->Layer = *saved->Layer;
  canvas->Order = saved->Order;
  // Lowering an earlier canvas leaves the latest one remembered.
  if (lifted->Last.Get() == canvas) lifted->Last = nullptr;
}

void TutorialHelper::SetToDefaultSorting(SortingGroup& group) {
  const auto saved = TakeSavedSorting(group);
  if (!saved) return;
  group.Layer = *saved->Layer;
  group.Order = saved->Order;
}

void TutorialHelper::SetToDefaultSorting(Drawable& skeleton) {
  const auto saved = TakeSavedSorting(skeleton);
  if (!saved) return;
  skeleton.Layer = saved->Layer;
  skeleton.Order = saved->Order;
}

void TutorialHelper::ClearValues() {
  // `AddedCanvases` is kept, so that `EndHighlight` can still remove what `Highlight` added.
  lifted->Saved.clear();
  lifted->Last = nullptr;
}

void TutorialHelper::LowerAfterLesson(Object& popup, Object& infoButton) {
  for (Object* part : {&popup, &infoButton}) {
    if (Canvas* canvas = part->Get<Canvas>()) canvas->OverridesSorting = false;
  }
  ClearValues();
}

Canvas* TutorialHelper::LiftedCanvas() { return lifted->Last.Get(); }

Vec3 TutorialHelper::GetTargetPosition(const Object& target, Direction direction) {
  const Transform& place = target.Place();
  Vec3 position = place.Position(), size{1, 1};
  if (place.HasRect()) {
    const auto corners = place.WorldCorners();
    position = Vec3(place.WorldCenter(), position.z);
    size = corners[2] - corners[0];
  }
  // The pointer stands opposite to where it points: for a target 2 wide, `Left` puts it 1.4 to the
  // right of the centre.
  const float sign = direction == Direction::Left || direction == Direction::Down ? 1 : -1;
  const bool isUpright = direction == Direction::Up || direction == Direction::Down;
  return position + (isUpright ? Vec3(0, size.y) : Vec3(0.7f * size.x, 0)) * sign;
}

}  // namespace quillon
