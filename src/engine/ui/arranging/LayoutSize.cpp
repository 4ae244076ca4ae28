/*
 * Answers how much room an object wants along one axis. LayoutSizeOf takes the largest wishes of
 * the object's enabled components, lets an enabled LayoutElement override each of them, and falls
 * back to the object's present size when nothing was said. SizedSideOf finds the components that
 * have wishes and remembers the answer per component type.
 */
#include "engine/ui/arranging/LayoutSize.h"

#include <unordered_map>

#include "engine/scene/Object.h"

namespace quillon {
namespace {

/// A component's side as something that knows its size, if it has one. It lies at the same place in all components of
/// a class, so that the slow question need not be asked a thousand times a frame.
const HasLayoutSize* SizedSideOf(const Component& component) {
  // 0 and negative distances can be real ones, so the mark for a class without this side is a
  // value that no distance takes.
  constexpr std::ptrdiff_t None = PTRDIFF_MIN;
  static std::unordered_map<const ComponentType*, std::ptrdiff_t> places;
  auto [place, isNew] = places.try_emplace(&component.Type(), None);
  auto start = reinterpret_cast<const char*>(&component);
  if (isNew) {
    auto side = dynamic_cast<const HasLayoutSize*>(&component);
    if (side) place->second = reinterpret_cast<const char*>(side) - start;
  }
  return place->second == None ? nullptr : reinterpret_cast<const HasLayoutSize*>(start + place->second);
}

}  // namespace

const LayoutElement* LayoutElement::Of(const Object& object) {
  for (const Component* component : object.Components()) {
    if (&component->Type() == &ComponentType::Of<LayoutElement>() && component->IsEnabled()) {
      return static_cast<const LayoutElement*>(component);
    }
  }
  return nullptr;
}

LayoutSize LayoutSizeOf(const Object& object, Axis axis) {
  LayoutSize size;
  for (const Component* component : object.Components()) {
    const HasLayoutSize* part = component->IsEnabled() ? SizedSideOf(*component) : nullptr;
    if (!part) continue;
    LayoutSize wanted = part->SizeAlong(axis);
    size.Least = std::max(size.Least, wanted.Least);
    size.Preferred = std::max(size.Preferred, wanted.Preferred);
    size.Flexible = std::max(size.Flexible, wanted.Flexible);
  }
  if (const LayoutElement* element = LayoutElement::Of(object)) {
    bool isAcross = axis == Axis::Across;
    size.Least = (isAcross ? element->MinWidth : element->MinHeight).value_or(size.Least);
    size.Preferred = (isAcross ? element->PreferredWidth : element->PreferredHeight).value_or(size.Preferred);
    size.Flexible = (isAcross ? element->FlexibleWidth : element->FlexibleHeight).value_or(size.Flexible);
  }
  // An element that sets the preferred size to 0 has said something, so the object then gets 0 and
  // not its present size.
  bool saysNothing = size.Preferred == LayoutSize::Unsaid && size.Least == 0 && size.Flexible == 0;
  if (saysNothing) size.Least = Along(axis, object.Place().Size());
  // Turns an Unsaid that is left over into the least size: 30 and -1 become 30 and 30.
  size.Preferred = std::max(size.Preferred, size.Least);
  return size;
}

Vec2 PreferredSizeOf(const Object& object) {
  return {LayoutSizeOf(object, Axis::Across).Preferred, LayoutSizeOf(object, Axis::Down).Preferred};
}

}  // namespace quillon
