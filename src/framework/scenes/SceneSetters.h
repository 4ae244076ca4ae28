#pragma once
#include "engine/draw/Sorting.h"
#include "engine/scene/Component.h"

namespace quillon {

/// The quit scene: whoever loads it leaves the game.
class QuitSceneController : public Component {
 public:
  void OnStarted() override;
};

/// Pauses a level for as long as its object is shown. No layout has one.
class GameStateSetter : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Puts the canvas of the same object on a layer. No layout has one.
class SortingLayerSetter : public Component {
  SortingLayer layer_ = SortingLayer::Default;

 public:
  using Members = Fields<Field<&SortingLayerSetter::layer_, "SortingLayerNameType">>;

  void SetSortingLayerName(SortingLayer type);
  void OnStarted() override { SetSortingLayerName(layer_); }
};

}  // namespace quillon
