#pragma once
#include <optional>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/draw/DrawItem.h"
#include "engine/draw/HasColor.h"
#include "engine/draw/Sorting.h"
#include "engine/scene/Component.h"

namespace quillon {

class ScaledPictures;
struct Recoloring;

/// What a thing needs to draw itself: where it is on the screen, how much of it may show, and the list that it adds its
/// pictures to.
struct Brush {
  Affine ToPixels;  ///< from the object's own units to the screen's pixels
  float Alpha;      ///< of the groups around it
  PixelRect Clip;
  ScaledPictures& Pictures;
  std::vector<DrawItem>& Items;
  const Recoloring* Colors = nullptr;  ///< other colours for its pictures, if any
  float RestingScale = 0;              ///< pixels to a unit once all animations are over, if known
};

/// Everything that can be seen: pictures, texts, skeletons, particles; in canvases as well as in the world.
class Drawable : public Component, public HasColor {
 public:
  Color Tint = White;
  /// In a canvas, a thing without a layer of its own takes its place in the tree.
  std::optional<SortingLayer> Layer;
  std::int32_t Order = 0;
  /// In a canvas: whether a finger hits it, or what lies behind it.
  bool TakesTaps = false;
  using Members =
      Fields<Field<&Drawable::Tint>, Field<&Drawable::Layer>, Field<&Drawable::Order>, Field<&Drawable::TakesTaps>>;

  virtual void Draw(Brush& brush) = 0;
  /// The box around what it draws, in the object's own units.
  virtual Rect LocalBounds() const;

  Color GetColor() const override { return Tint; }
  void SetColor(Color color) override { Tint = color; }
  std::uint32_t Serial() const { return serial_; }

 protected:
  Drawable();

 private:
  std::uint32_t serial_ = NextSortingSerial();
};

/// What surrounds things when they are drawn.
struct DrawScope {
  float Alpha = 1;
  PixelRect Clip = Everywhere;
  const Recoloring* Colors = nullptr;
  float RestingScale = 0;             ///< pixels to a unit of the canvas
  bool HasTapReceiver = false;        ///< the canvas has one
  bool ReceivesTaps = true;           ///< no group says otherwise
  std::optional<SortingPlace> Group;  ///< sorted as one, when there is a group around them
  bool IsCanvas = false;              ///< the group counts by places in the tree
};

/// A component that changes how everything below its object is drawn: groups, canvases, masks.
class DrawFrame : public Component {
 public:
  virtual void Apply(DrawScope& scope) const = 0;

 protected:
  DrawFrame();
};

/// Sorts all things below its object as one: a tile with its face, its shadow and its lock.
class SortingGroup : public DrawFrame {
 public:
  SortingLayer Layer = SortingLayer::Default;
  std::int32_t Order = 0;
  using Members = Fields<Field<&SortingGroup::Layer>, Field<&SortingGroup::Order>>;

  void Apply(DrawScope& scope) const override;

 private:
  std::uint32_t serial_ = NextSortingSerial();
};

}  // namespace quillon
