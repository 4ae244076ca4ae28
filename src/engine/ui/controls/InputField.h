#pragma once
#include <functional>

#include "engine/ui/PointerEvent.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/FaceChange.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// What may be typed.
enum class InputKind : std::uint8_t { Anything, WholeNumber };

/// A line of text that the player can write, while it is the selected thing. It reports each change, also those made by
/// code, at once and once. It draws the caret and the mark itself, in its tint; a long text slides within the rectangle
/// around its label.
///
///     { "name": "Nickname", "Image": { "Sprite": "control/input" },
///       "InputField": { "Label": "Label", "CharacterLimit": 12, "Changed": "NamePopup.CheckForNameTextLength" },
///       "children": [ { "name": "Window", "rect": { "anchor": "stretch", "margins": [30, 0, 30, 0] }, "Mask": {},
///         "children": [ { "name": "Label", "rect": { "anchor": "stretch" }, "Text": { "Horizontal": "Left" } } ] } ] }
class InputField : public Drawable, public TakesPress, public TakesDrag, public TakesSelection {
  std::string content_;

 public:
  Ref<Text> Label;
  Ref<Object> Hint;                 ///< seen while nothing is written
  std::int32_t CharacterLimit = 0;  ///< 0 for none
  InputKind Kind = InputKind::Anything;
  Signal<std::string> Changed;
  Signal<std::string> Submitted;  ///< with the enter key
  Signal<std::string> Ended;      ///< the player has gone on to something else
  using Members = Fields<Drawable::Members, Field<&InputField::content_, "Content">, Field<&InputField::Label>,
                         Field<&InputField::Hint>, Field<&InputField::CharacterLimit>, Field<&InputField::Kind>,
                         Field<&InputField::Changed>, Field<&InputField::Submitted>, Field<&InputField::Ended>>;

  const std::string& Content() const { return content_; }
  void SetContent(std::string content);
  void SetWithoutNotice(std::string content);

  void Focus();
  void MarkAll();
  bool IsFocused() const { return isFocused_; }
  /// Whether any field is written in, so that keys mean letters.
  static bool IsAnyFocused();
  /// What switches the keyboard, or the window's text input, on and off.
  static void SetKeyboard(std::function<void(bool isWanted)> keyboard);

  void Draw(Brush& brush) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDisabled() override;
  void OnSelected() override;
  void OnDeselected(SelectedBy) override { EndEditing(); }
  void OnPress(const PointerEvent& event) override;
  void OnDragBegan(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent&) override {}

 private:
  void ReadText();
  void ReadKeys();
  void EndComposition();
  void MoveCaret(int to);
  int CaretAt(const PointerEvent& event) const;
  void Replace(int first, int end, std::u32string_view by);
  void ReplaceMarked(std::u32string_view by);
  void DeleteBeside(int step);
  std::string Marked() const;
  void SlideLabel();
  void EndEditing();

  // In characters. What lies between the two is marked.
  int caret_ = 0, mark_ = 0;
  /// Written with an input method and not finished. It stands in the text already, marked, and so gives way to what
  /// comes of it.
  std::u32string composed_;
  bool isFocused_ = false;
  double lastMove_ = 0;  ///< the caret blinks from then on
  float labelHome_ = 0;
  FaceChange face_;
};

}  // namespace quillon
