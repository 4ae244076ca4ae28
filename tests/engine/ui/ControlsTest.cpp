/*
 * Works a toggle, a dropdown and an input field with taps and keys, and checks what they show and
 * tell. Each control is built on a canvas that receives taps; Hear writes what a signal sends into
 * one string, which Told hands over and empties. For the input field a Run is set up first, the
 * keyboard's switching is recorded, and typed input is followed by a Step so that it takes effect.
 */
#include "engine/Run.h"
#include "engine/ui/PointerTest.h"
#include "engine/ui/Selection.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"

namespace quillon {
namespace {

constexpr Vec2 middle{562, 1000};

class ControlsTest : public PointerTest {
 protected:
  template <class T>
  T& BuildOne(std::string_view objects) {
    Object& sheet =
        Build(JoinText(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [)", objects, "]}"));
    return *sheet.GetInChildren<T>();
  }
  template <class... Values>
  void Hear(Signal<Values...>& signal, std::string_view name = "") {
    // The name is copied into a string, since the signal may call this after the text behind the
    // view is gone.
    signal.Add([this, name = std::string(name)](Values... values) { told_ += JoinText(name, values..., " "); });
  }
  std::string Told() { return std::exchange(told_, ""); }

  std::string told_;
};

TEST_F(ControlsTest, TogglesTellEachChangeOnce) {
  Toggle& toggle = BuildOne<Toggle>(R"({ "name": "Sound", "Image": {}, "rect": { "size": [100, 100] },
    "Toggle": { "IsOn": true, "OnLook": "On", "OffLook": "Off" }, "children": [ { "name": "On" }, { "name": "Off" } ] })");
  Hear(toggle.Changed);
  auto look = [&] { return toggle.OnLook->IsActive() && !toggle.OffLook->IsActive(); };
  EXPECT_TRUE(look());
  toggle.SetOn(true);
  EXPECT_EQ(Told(), "");
  toggle.SetOn(false);
  EXPECT_EQ(Told(), "false ");
  EXPECT_FALSE(look());
  toggle.SetWithoutNotice(true);
  EXPECT_TRUE(look());
  Tap(middle);
  EXPECT_EQ(Told(), "false ");
}

TEST_F(ControlsTest, DropdownsOfferTheirEntries) {
  Dropdown& dropdown = BuildOne<Dropdown>(R"({ "name": "Group", "rect": { "size": [300, 100] }, "Image": {},
    "Dropdown": { "Entries": ["x", "y", "z"], "Index": 1, "Label": "Label", "List": "List", "Row": "Row" }, "children": [
    { "name": "Label", "Text": {} },
    { "name": "List", "active": false, "rect": { "anchor": "bottom", "pivot": [0.5, 1], "size": [300, 400] },
      "Image": {}, "VerticalGroup": {}, "children": [
      { "name": "Row", "active": false, "rect": { "size": [300, 100] }, "Image": {}, "children": [
        { "name": "Entry", "Text": {} } ] } ] } ] })");
  Hear(dropdown.Changed);
  auto shown = [&] { return dropdown.Label->Content(); };
  EXPECT_EQ(shown(), "y");

  // The dropdown reaches down to 950 and its list from there to 550. Rows of 100 put x at 900, y
  // at 800 and z at 700, and leave bare ground at 600.
  Vec2 third = middle + Vec2{0, -300}, belowAll = middle + Vec2{0, -400};
  Tap(middle);
  EXPECT_TRUE(dropdown.List->IsActive());
  Tap(third);
  EXPECT_EQ(shown(), "z");
  EXPECT_EQ(Told(), "2 ");
  EXPECT_FALSE(dropdown.List->IsActive());
  for (Vec2 elsewhere : {middle, belowAll, Vec2{1, 1}}) {
    Tap(middle);
    Tap(elsewhere);
    EXPECT_FALSE(dropdown.List->IsActive());
  }
  EXPECT_EQ(dropdown.List->Children().size(), 1u);

  // The tap on z has already set the index to 2, so this tells nothing.
  dropdown.SetIndex(2);
  dropdown.Rename(2, "zz");
  EXPECT_EQ(shown(), "zz");
  Tap(middle);
  dropdown.RemoveAt(2);
  EXPECT_EQ(shown(), "y");
  EXPECT_FALSE(dropdown.List->IsActive());  // it offered what is gone
  dropdown.Clear();
  dropdown.RemoveAt(0);
  EXPECT_EQ(shown(), "");
  dropdown.Add("new");
  EXPECT_EQ(shown(), "new");
  EXPECT_EQ(Told(), "");
  dropdown.Add("newer");
  // Past the end the index becomes that of the last entry: with two entries, 7 turns into 1.
  dropdown.SetIndex(7);
  EXPECT_EQ(Told(), "1 ");
}

class InputFieldTest : public ControlsTest {
 protected:
  void SetUp() override {
    ControlsTest::SetUp();
    RunSurroundings surroundings;
    surroundings.ScreenSize = View::ScreenSize();
    run_ = std::make_unique<quillon::Run>(surroundings);
    // The function holds on to this fixture, so TearDown has to take it back before the fixture
    // goes.
    InputField::SetKeyboard([this](bool isWanted) { keyboard_ += isWanted ? "on " : "off "; });
    // Letters are 12 wide.
    field_ = &BuildOne<InputField>(R"({ "name": "Name", "rect": { "size": [300, 100] }, "Image": {},
      "InputField": { "Label": "Label", "Hint": "Hint" }, "children": [
      { "name": "Hint" },
      { "name": "Window", "rect": { "anchor": "stretch" }, "Mask": {}, "children": [
        { "name": "Label", "rect": { "anchor": "stretch" }, "Text": { "Size": 20, "Horizontal": "Left" } } ] } ] })");
    Hear(field_->Changed);
    Step();
  }
  void TearDown() override {
    run_.reset();
    InputField::SetKeyboard(nullptr);
    ControlsTest::TearDown();
  }
  static void Type(std::string_view text) {
    Input::Type(text);
    Step();
  }
  /// One key after the other; the shift key stays down up to the next copy or cut.
  static void Hit(const std::vector<Key>& keys) {
    for (Key key : keys) {
      Input::PressKey(key);
      // Each key is held through a step, so that the field sees it before it is let go.
      Step();
      if (key != Key::Shift) Input::ReleaseKey(key);
      if (key == Key::Cut || key == Key::Copy) Input::ReleaseKey(Key::Shift);
    }
    Input::ReleaseKey(Key::Shift);
  }

  // The namespace is spelled out because testing::Test has a member function called Run, which the
  // plain name would find here.
  std::unique_ptr<quillon::Run> run_;
  InputField* field_ = nullptr;
  std::string keyboard_;
};

TEST_F(InputFieldTest, IsWrittenInWhileItIsSelected) {
  Type("lost");
  Tap(middle);
  EXPECT_TRUE(InputField::IsAnyFocused());
  EXPECT_TRUE(field_->Hint->IsActive());
  Type("a");
  Type("né\n");
  EXPECT_EQ(field_->Content(), "ané");
  EXPECT_EQ(Told(), "a ané ");
  EXPECT_FALSE(field_->Hint->IsActive());
  Hear(field_->Submitted, "!");
  Hear(field_->Ended, ".");
  Hit({Key::Enter});
  EXPECT_EQ(Told(), "!ané .ané ");
  EXPECT_EQ(keyboard_, "on off ");
  Type("lost");
  field_->Focus();
  Tap({1, 1});
  EXPECT_EQ(Told(), ".ané ");
  field_->Focus();
  field_->Owner().SetActive(false);
  EXPECT_EQ(keyboard_, "on off on off on off ");
  EXPECT_FALSE(InputField::IsAnyFocused());
  field_->Owner().SetActive(true);
  EXPECT_FALSE(InputField::IsAnyFocused());
  Look();
  Tap(middle);
  EXPECT_TRUE(InputField::IsAnyFocused());
}

TEST_F(InputFieldTest, EditsLikeAnyOther) {
  // What to press, starting from "abcd" with the caret at its end, and what is left. The bar is
  // typed last, so it shows where the caret stands.
  struct Case {
    std::vector<Key> Keys;
    const char* Content;
  };
  using enum Key;
  // In the case with Shift, End and Left, shift is still down at Left: all four letters are
  // marked, then only abc. Copy lets shift go, the first paste replaces abc with itself, and the
  // second adds another.
  for (const Case& c : {
           Case{{Backspace, Backspace}, "ab|"},
           Case{{Left, Left, Delete}, "ab|d"},
           Case{{Home, Backspace, Right, Delete}, "a|cd"},
           Case{{SelectAll, Backspace}, "|"},
           Case{{Shift, Left, Left, Cut}, "ab|"},
           Case{{Shift, Left, Left, Cut, Home, Paste}, "cd|ab"},
           Case{{SelectAll, Copy, End, Paste}, "abcdabcd|"},
           Case{{Home, Shift, End, Left, Copy, Paste, Paste}, "abcabc|d"},
           Case{{Left, Left, Shift, Home, Delete}, "|cd"},
       }) {
    Selection::Set(nullptr);
    field_->SetWithoutNotice("abcd");
    field_->Focus();
    Hit(c.Keys);
    Type("|");
    EXPECT_EQ(field_->Content(), c.Content);
  }
}

/// What an input method does with Korean, letter by letter, and with Japanese, whose words are chosen at the end.
TEST_F(InputFieldTest, ShowsWhatIsBeingComposed) {
  // The first text is final and goes in at the caret; the second stands behind it for the time
  // being and is replaced by the next call. So "한" with "ㄱ" keeps the finished syllable and begins
  // another.
  auto compose = [&](std::string_view typed, std::string_view composed) {
    Input::Type(typed);
    Input::Compose(composed);
    Step();
    return field_->Content();
  };
  field_->SetContent("ab");
  field_->Focus();
  Hit({Key::Left});
  EXPECT_EQ(compose("", "ㅎ"), "aㅎb");
  EXPECT_EQ(compose("", "한"), "a한b");
  EXPECT_EQ(compose("한", "ㄱ"), "a한ㄱb");
  EXPECT_EQ(compose("", "그"), "a한그b");
  EXPECT_EQ(compose("", ""), "a한b") << "taken back";
  EXPECT_EQ(compose("", "にほん"), "a한にほんb");
  EXPECT_EQ(compose("日本", ""), "a한日本b");
  EXPECT_EQ(compose("日本", "日本"), "a한日本日本日本b");
  Step();
  EXPECT_EQ(field_->Content(), "a한日本日本日本b");

  // Who goes on to something else keeps what stands there.
  keyboard_.clear();
  Tap(middle);
  Step();
  EXPECT_EQ(field_->Content(), "a한日本日本日本b");
  EXPECT_EQ(keyboard_, "off on ") << "the input method begins anew";
  EXPECT_EQ(compose("", "글"), "a한日本日本日本b글");
  Selection::Set(nullptr);
  EXPECT_EQ(field_->Content(), "a한日本日本日本b글");
  EXPECT_EQ(Input::Composed(), "");
}

TEST_F(InputFieldTest, MarksUnderTheFinger) {
  field_->SetContent("abcdef");
  Vec2 left = middle + Vec2{-150, 0};
  // At 12 a letter, 25 is next to the gap after the second. In the drag below, 13 and 49 are next
  // to the gaps after the first and fourth, so b|c is marked and replaced.
  Tap(left + Vec2{25, 0});
  Type("|");
  EXPECT_EQ(field_->Content(), "ab|cdef");
  Drag(left + Vec2{13, 0}, left + Vec2{49, 0});
  Type("-");
  EXPECT_EQ(field_->Content(), "a-def");
}

TEST_F(InputFieldTest, TakesOnlyWhatItsKindAndLimitAllow) {
  field_->CharacterLimit = 4;
  field_->SetContent("ñandú");
  // The limit counts letters, not bytes: ñ alone takes two bytes in UTF-8.
  EXPECT_EQ(field_->Content(), "ñand");
  field_->Focus();
  Hit({Key::Backspace});
  Type("xyz");
  EXPECT_EQ(field_->Content(), "ñanx");
  field_->Kind = InputKind::WholeNumber;
  Hit({Key::SelectAll});
  // A minus is taken only at the front, and the letter and the point are dropped. The limit of 4
  // then leaves no room after the 3.
  Type("-1-2a.3456");
  EXPECT_EQ(field_->Content(), "-123");
  field_->SetContent("-123");
  EXPECT_EQ(Told(), "ñand ñan ñanx -123 ");
}

TEST_F(InputFieldTest, KeepsTheCaretInSight) {
  // Room for 25 letters, less the caret's width.
  field_->SetContent(std::string(100, 'x'));
  field_->Focus();
  // Where the caret before a character stands on the screen, from the left edge of the field,
  // which is 300 wide around 562.5.
  auto placeOf = [&](int character) {
    Rect caret = field_->Label->Letters().CaretBefore(character);
    return std::lround(View::ToScreen(field_->Label->Place().World() * caret.Low()).x - (562.5f - 150));
  };
  Step();
  EXPECT_EQ(placeOf(100), 296);
  Hit({Key::Left, Key::Left});
  EXPECT_EQ(placeOf(100), 296);
  Hit({Key::Home});
  EXPECT_EQ(placeOf(0), 0);
  // Shift stays down to the end, so all is marked, then all but the first two letters. Once the
  // rest is deleted the text fits again and has to come back to the left edge.
  Hit({Key::End, Key::Shift, Key::Home, Key::Right, Key::Right, Key::Backspace});
  EXPECT_EQ(placeOf(0), 0);
}

}  // namespace
}  // namespace quillon
