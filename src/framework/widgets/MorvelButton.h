#pragma once
#include "engine/scene/References.h"
#include "engine/ui/controls/Button.h"

namespace quillon {

enum class HapticPower : std::int32_t { Low, Medium, High, None };

/// The button of all the game's screens. It can't be clicked while input is blocked, makes the device tremble, and
/// tells that it was pressed.
///
///     { "layout": "Button", "MorvelButton": { "ClickAction": "HomePage.Play", "HapticPower": "Medium" } }
class MorvelButton : public Component, public TakesPress {
 public:
  Signal<> ClickAction;
  quillon::HapticPower HapticPower = quillon::HapticPower::Low;
  bool PlayButtonSound = true;
  bool ColorTint = false;  ///< its face sinks or darkens under the finger
  using Members = Fields<Field<&MorvelButton::ClickAction>, Field<&MorvelButton::HapticPower>,
                         Field<&MorvelButton::PlayButtonSound>, Field<&MorvelButton::ColorTint>>;

  bool IsClickable() const;
  void SetClickableStatus(bool isClickable) { isNotClickable_ = !isClickable; }
  /// Clicks pass whatever else says that they shouldn't.
  void SetBypass(bool bypassInputBlock) { bypassInputBlock_ = bypassInputBlock; }

  /// In place of what code has set before. What the layout binds stays.
  void SetClickAction(std::function<void()> action, Ref<Mortal> owner = {});
  /// One more, from the next `SetButton` on.
  void SetActionOnClick(std::function<void()> action) { extraAction_ = std::move(action); }

  /// Makes the engine's button anew. Before it has started, a button can't be clicked.
  void SetButton();
  void OnClick();
  void PlayHaptic() const;

  void OnStarted() override { SetButton(); }
  void OnPress(const PointerEvent& event) override;

 private:
  Ref<Button> button_;
  bool isNotClickable_ = false;
  bool bypassInputBlock_ = false;
  std::function<void()> extraAction_;
};

}  // namespace quillon
