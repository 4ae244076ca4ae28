#pragma once
#include <optional>
#include <string>
#include <utility>

namespace quillon {

/// How letters reach `Input` that take several keys, like a Korean syllable or a word in Japanese. The desktop's input
/// method composes them, and types them once they are whole.
///
/// A Korean one takes every key for itself, and gives those that it can't use back in a way that SDL doesn't know.
/// They are noticed here, or nothing could be taken back.
class InputMethod {
 public:
  void Switch(bool on);

  void OnText(const char* text);
  void OnComposition(const char* text);

  /// A key as the desktop tells of it, before SDL works on it, by the system's number.
  void OnRawKey(unsigned number);
  /// SDL has heard of a key, and will tell.
  void OnHeardKey() { isToldAhead_ = !std::exchange(keptKey_, std::nullopt); }
  void OnKey() { leftBehind_.clear(); }
  /// Nobody has told of that key, and there was nothing to compose that it could be meant for.
  void TakeKeptKey();

 private:
  bool hasComposition_ = false;
  bool isComposing_ = false;         ///< until it is typed
  std::optional<unsigned> keptKey_;  ///< that was pressed, and perhaps kept
  bool isToldAhead_ = false;
  std::string leftBehind_;  ///< what was being composed when it was switched off
};

}  // namespace quillon
