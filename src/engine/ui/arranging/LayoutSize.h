#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

namespace quillon {

/// One of the two directions in which things are laid out.
enum class Axis : std::uint8_t { Across, Down };

constexpr float& Along(Axis axis, Vec2& vector) { return axis == Axis::Across ? vector.x : vector.y; }
constexpr float Along(Axis axis, const Vec2& vector) { return axis == Axis::Across ? vector.x : vector.y; }

/// The room that something wants in one direction.
struct LayoutSize {
  static constexpr float Unsaid = -1;

  float Least = 0;
  float Preferred = Unsaid;
  float Flexible = 0;  ///< its share of the room that is left over
};

/// Whatever knows how large it would like to be: texts, pictures, groups.
class HasLayoutSize {
 public:
  virtual LayoutSize SizeAlong(Axis axis) const = 0;

 protected:
  ~HasLayoutSize() = default;
};

/// Tells the group above its object how much room to give it, whatever the object's texts and pictures would like.
class LayoutElement : public Component {
 public:
  std::optional<float> MinWidth, MinHeight;
  std::optional<float> PreferredWidth, PreferredHeight;
  std::optional<float> FlexibleWidth, FlexibleHeight;
  /// Leaves the object's place and size to others.
  bool IgnoresLayout = false;
  using Members =
      Fields<Field<&LayoutElement::MinWidth>, Field<&LayoutElement::MinHeight>, Field<&LayoutElement::PreferredWidth>,
             Field<&LayoutElement::PreferredHeight>, Field<&LayoutElement::FlexibleWidth>,
             Field<&LayoutElement::FlexibleHeight>, Field<&LayoutElement::IgnoresLayout>>;

  /// That of an object; none when it has no such component, or when it is switched off.
  static const LayoutElement* Of(const Object& object);
};

/// How much room an object wants, templates included. What says nothing wants the size that it has.
LayoutSize LayoutSizeOf(const Object& object, Axis axis);
Vec2 PreferredSizeOf(const Object& object);

}  // namespace quillon
