#include "engine/system/InputMethod.h"

#include <SDL.h>
#include <linux/input-event-codes.h>

#include "engine/system/Input.h"

namespace quillon {

/// Those that a field is worked with, by the numbers that the system has for them.
static constexpr std::pair<unsigned, Key> editingKeys[] = {
    {KEY_ESC, Key::Escape},          {KEY_ENTER, Key::Enter},   {KEY_KPENTER, Key::Enter}, {KEY_TAB, Key::Tab},
    {KEY_BACKSPACE, Key::Backspace}, {KEY_DELETE, Key::Delete}, {KEY_LEFT, Key::Left},     {KEY_RIGHT, Key::Right},
    {KEY_HOME, Key::Home},           {KEY_END, Key::End},
};

void InputMethod::Switch(bool on) {
  if (!on && !Input::Composed().empty()) leftBehind_ = Input::Composed();
  hasComposition_ = false;
  on ? SDL_StartTextInput() : SDL_StopTextInput();
}

void InputMethod::OnText(const char* text) {
  // With the control key a letter is a command, unless it ends what was being composed.
  const bool isCommand = SDL_GetModState() & (KMOD_CTRL | KMOD_GUI) && !isComposing_;
  isComposing_ = hasComposition_ = false;
  // What was left where it stood may be typed once more, even into another field.
  const bool isKnown = std::exchange(leftBehind_, {}) == text;
  if (!isCommand && !isKnown) Input::Type(text);
}

void InputMethod::OnComposition(const char* text) {
  // It may be taken away before it is typed.
  hasComposition_ = *text;
  if (hasComposition_) isComposing_ = true, leftBehind_.clear();
  Input::Compose(text);
}

void InputMethod::OnRawKey(unsigned number) {
  TakeKeptKey();
  // Other methods tell of a key first, and then give it back.
  const bool isTheirs = hasComposition_ || std::exchange(isToldAhead_, false);
  keptKey_ = isTheirs ? KEY_RESERVED : number;
}

void InputMethod::TakeKeptKey() {
  const std::optional<unsigned> kept = std::exchange(keptKey_, std::nullopt);
  for (const auto& [number, key] : editingKeys) {
    if (kept == number) Input::PressKey(key), Input::ReleaseKey(key);
  }
}

}  // namespace quillon
