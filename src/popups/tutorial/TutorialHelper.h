#pragma once
#include <array>
#include <cstdint>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "engine/draw/Sorting.h"
#include "events/kinds/Direction.h"

namespace quillon {

class Canvas;
class Drawable;
class Object;
class SortingGroup;

/// How far something is lifted.
struct TutorialLift {
  bool Back = false;  ///< behind the dim instead
  bool Plus = false;  ///< one order more
  std::int32_t Extra = 0;
};

/// Lifts what a step of the tutorial is about in front of the dim, and puts it back. Putting back what was never lifted
/// does nothing.
///
///     TutorialHelper::Highlight(Owner());
///     …
///     TutorialHelper::EndHighlight(Owner());
class TutorialHelper {
 public:
  static constexpr SortingLayer TutorialSortingLayer = SortingLayer::Popup;
  static constexpr std::int32_t TutorialSortingOrder = 3;
  // Steps by when they are due. Two of the lists are empty in this game.
  static constexpr std::array<std::int32_t, 0> TutorialStepsOnMetaStart{};
  static constexpr std::array<std::int32_t, 1> TutorialStepsOnGameplayStart{100};
  static constexpr std::array<std::int32_t, 0> StepsToCompleteAtStartIfRequired{};

  /// Lifts a widget by its canvas. One without gets a canvas that takes taps, until the highlight ends.
  static void Highlight(Object& widget);
  static void EndHighlight(Object& widget);

  static void SetToTutorialSorting(Canvas* canvas, TutorialLift lift = {});
  static void SetToTutorialSorting(SortingGroup& group, TutorialLift lift = {});
  /// A skeleton, or any other single picture.
  static void SetToTutorialSorting(Drawable& skeleton, TutorialLift lift = {});
  static void SetToDefaultSorting(Canvas* canvas);
  static void SetToDefaultSorting(SortingGroup& group);
  static void SetToDefaultSorting(Drawable& skeleton);
  /// Forgets where everything was.
  static void ClearValues();
  /// For a popup whose lesson is over: it and its button sink back to their places.
  static void LowerAfterLesson(Object& popup, Object& infoButton);

  /// The canvas that was lifted last and isn't back yet: what a tooltip speaks of.
  static Canvas* LiftedCanvas();

  /// Where a pointer stands that points at an object in this direction. One without a rectangle counts as a unit large.
  /// Nothing in this game calls it.
  static Vec3 GetTargetPosition(const Object& target, Direction direction);
};

}  // namespace quillon
