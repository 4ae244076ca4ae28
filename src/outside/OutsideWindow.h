#pragma once
#include <string_view>

#include "engine/core/ClassState.h"
#include "engine/scene/Component.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// What a service outside the game lays over it: an ad, a question of the store. On a phone that is another program,
/// and so it is here as far as the game can tell: the window lies in front of everything, outlives scenes, takes all
/// taps and the back key whether the game's input is blocked or not, and the game's time stands still behind it.
///
/// Its layout fills the part `OutsideWindow`, with plain `Button`s. Whatever moves on it goes by real time.
///
///     Ref<OutsideWindow> window = OutsideWindow::Open("TestAd");
class OutsideWindow : public Component {
 public:
  /// The player has pressed the back key.
  Signal<> Back;
  using Members = Fields<Field<&OutsideWindow::Back>>;

  /// Throws if there is no such layout, or another window is open.
  static OutsideWindow& Open(std::string_view layout);
  /// The one that is open, or none.
  static OutsideWindow* Front() { return front_->Get(); }
  /// The game's time goes on at once; taps reach the game again from the next frame.
  void Close();

  void OnStep() override;

 private:
  void StopTime();

  static inline ClassState<Ref<OutsideWindow>> front_;
  float scaleOfGame_ = 0;
  bool isClosed_ = false;
};

}  // namespace quillon
