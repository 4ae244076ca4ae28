#include "engine/ui/controls/InputField.h"

#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/scene/Object.h"
#include "engine/system/Input.h"
#include "engine/ui/Selection.h"

namespace quillon {
namespace {

constexpr float CaretWidth = 4;
constexpr float MarkOpacity = 0.3f;

std::function<void(bool)> keyboard;

bool IsAllowed(char32_t character, InputKind kind, int place) {
  if (kind == InputKind::WholeNumber) return (character >= '0' && character <= '9') || (character == '-' && place == 0);
  return character >= ' ' && character != 0x7F;
}

}  // namespace

void InputField::SetKeyboard(std::function<void(bool)> newKeyboard) { keyboard = std::move(newKeyboard); }

bool InputField::IsAnyFocused() {
  Object* selected = Selection::Current();
  InputField* field = selected ? selected->Get<InputField>() : nullptr;
  return field && field->IsFocused();
}

// The text.

void InputField::SetContent(std::string content) {
  std::string old = content_;
  SetWithoutNotice(std::move(content));
  if (content_ != old) Changed(content_);
}

void InputField::SetWithoutNotice(std::string content) {
  std::u32string characters = ToCharacters(content);
  if (CharacterLimit > 0) characters.resize(std::min(characters.size(), std::size_t(CharacterLimit)));
  content_ = ToUtf8(characters);
  if (Label) Label->SetContent(content_);
  if (Hint) Hint->SetActive(content_.empty());
  caret_ = std::min(caret_, int(characters.size()));
  mark_ = std::min(mark_, int(characters.size()));
}

/// Puts in what is allowed and has room.
void InputField::Replace(int first, int end, std::u32string_view by) {
  std::u32string text = ToCharacters(content_);
  text.erase(std::size_t(first), std::size_t(end - first));
  for (char32_t character : by) {
    if (!IsAllowed(character, Kind, first)) continue;
    if (CharacterLimit > 0 && text.size() >= std::size_t(CharacterLimit)) break;
    text.insert(text.begin() + first++, character);
  }
  caret_ = mark_ = first;
  lastMove_ = Time::RealNow();
  SetContent(ToUtf8(text));
}

void InputField::ReplaceMarked(std::u32string_view by) {
  Replace(std::min(caret_, mark_), std::max(caret_, mark_), by);
}

void InputField::DeleteBeside(int step) {
  if (caret_ != mark_) return ReplaceMarked({});
  int other = std::clamp(caret_ + step, 0, int(ToCharacters(content_).size()));
  Replace(std::min(caret_, other), std::max(caret_, other), {});
}

std::string InputField::Marked() const {
  std::size_t first = std::size_t(std::min(caret_, mark_)), count = std::size_t(std::abs(caret_ - mark_));
  return ToUtf8(ToCharacters(content_).substr(first, count));
}

// The player.

void InputField::Focus() { Selection::Set(&Owner()); }

void InputField::OnSelected() {
  isFocused_ = true;
  caret_ = mark_ = int(ToCharacters(content_).size());
  lastMove_ = Time::RealNow();
  face_.Begin(Owner(), "-selected");
  if (keyboard) keyboard(true);
}

void InputField::EndEditing() {
  if (!isFocused_) return;
  EndComposition();
  isFocused_ = false;
  if (keyboard) keyboard(false);
  face_.End();
  if (Label) Label->Place().SetAnchoredPosition({labelHome_, Label->Place().AnchoredPosition().y});
  Ended(content_);
}

void InputField::OnDisabled() {
  if (!isFocused_) return;
  Selection::Set(nullptr);  // which tells nobody who is hidden
  EndEditing();
}

int InputField::CaretAt(const PointerEvent& event) const {
  return Label ? Label->Letters().CaretAt(Label->Place().World().Inverse() * event.WorldPosition()) : 0;
}

void InputField::OnPress(const PointerEvent& event) {
  EndComposition();
  MoveCaret(CaretAt(event));
}

void InputField::OnDrag(const PointerEvent& event) {
  caret_ = CaretAt(event);
  lastMove_ = Time::RealNow();
}

/// What it passes gets marked while the shift key is held.
void InputField::MoveCaret(int to) {
  caret_ = std::clamp(to, 0, int(ToCharacters(content_).size()));
  if (!Input::IsHeld(Key::Shift)) mark_ = caret_;
  lastMove_ = Time::RealNow();
}

void InputField::MarkAll() {
  MoveCaret(std::numeric_limits<int>::max());
  mark_ = 0;
}

void InputField::ReadText() {
  if (!Input::Typed().empty()) {
    ReplaceMarked(ToCharacters(Input::Typed()));
    composed_.clear();
  }
  std::u32string composed = ToCharacters(Input::Composed());
  if (composed == composed_) return;
  const int first = std::min(caret_, mark_);
  ReplaceMarked(composed);
  mark_ = first;
  composed_ = std::move(composed);
}

/// The text keeps what stands there, and the input method begins anew.
void InputField::EndComposition() {
  if (std::exchange(composed_, {}).empty()) return;
  mark_ = caret_;
  if (keyboard) keyboard(false), keyboard(true);
  Input::EndComposition();
}

void InputField::ReadKeys() {
  constexpr int end = std::numeric_limits<int>::max();
  if (Input::WentDown(Key::Backspace)) DeleteBeside(-1);
  if (Input::WentDown(Key::Delete)) DeleteBeside(1);
  if (Input::WentDown(Key::Left)) MoveCaret(caret_ - 1);
  if (Input::WentDown(Key::Right)) MoveCaret(caret_ + 1);
  if (Input::WentDown(Key::Home)) MoveCaret(0);
  if (Input::WentDown(Key::End)) MoveCaret(end);
  if (Input::WentDown(Key::SelectAll)) MarkAll();
  auto platform = []() -> PlatformProfile& { return Run::Current().Platform(); };
  bool cuts = Input::WentDown(Key::Cut);
  if ((cuts || Input::WentDown(Key::Copy)) && caret_ != mark_) platform().CopyToClipboard(Marked());
  if (cuts) ReplaceMarked({});
  if (Input::WentDown(Key::Paste)) ReplaceMarked(ToCharacters(platform().TextOfClipboard()));
  if (Input::WentDown(Key::Enter)) {
    Submitted(content_);
    if (isFocused_) Selection::Set(nullptr);
  }
}

void InputField::OnStep() {
  if (!isFocused_) return;
  ReadText();
  ReadKeys();
  if (isFocused_) SlideLabel();
}

// Its look.

void InputField::OnCreated() {
  if (Label) {
    Label->RichText = Label->WordWrap = false;
    labelHome_ = Label->Place().AnchoredPosition().x;
  }
  SetWithoutNotice(content_);
}

/// Slides a long text so that the caret is seen, and no room behind its end is wasted.
void InputField::SlideLabel() {
  if (!Label || !Label->Owner().Parent()) return;
  Transform& label = Label->Place();
  Vec2 place = label.AnchoredPosition();
  Rect window = Label->Owner().Parent()->Place().LocalRect();
  float left = window.x, right = window.High().x - CaretWidth;
  auto placeOf = [&](int character) { return label.LocalPosition().x + Label->Letters().CaretBefore(character).x; };
  float caret = placeOf(caret_);
  float slide = std::min(0.f, right - caret) + std::max(0.f, left - caret);
  float waste = right - placeOf(Label->Letters().Count()) - slide;
  if (waste > 0) slide += std::min(waste, std::max(0.f, labelHome_ - place.x - slide));
  label.SetAnchoredPosition({place.x + slide, place.y});
}

void InputField::Draw(Brush& brush) {
  const Object* window = Label ? Label->Owner().Parent() : nullptr;
  if (!isFocused_ || !window) return;
  Affine worldToPixels = brush.ToPixels * Place().World().Inverse();
  Affine toPixels = worldToPixels * Label->Place().World();
  Rect seen = (worldToPixels * window->Place().World()).BoundsOf(window->Place().LocalRect());
  PixelRect clip = brush.Clip.Intersection(PixelRect::Nearest(seen));

  Color color = Tint.WithAlpha(Tint.a * brush.Alpha);
  Rect caret = Label->Letters().CaretBefore(caret_), mark = Label->Letters().CaretBefore(mark_);
  if (caret_ != mark_) {
    Color pale = color.WithAlpha(color.a * MarkOpacity);
    brush.Items.push_back(ScaledPictures::Draw(pale, caret.Union(mark), toPixels, clip));
  }
  caret.width = CaretWidth;
  Input::PlaceCaret(toPixels.BoundsOf(caret));
  bool isLit = std::fmod(Time::RealNow() - lastMove_, 1) < 0.5;
  if (isLit) brush.Items.push_back(ScaledPictures::Draw(color, caret, toPixels, clip));
}

}  // namespace quillon
