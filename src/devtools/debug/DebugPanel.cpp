/*
 * Builds the debug panel from the list in DebugOptions and writes edits straight back into the
 * values there. Open creates the panel, OnCreated makes a tab for each category, and ShowCategory
 * fills the rows for the chosen one. Value rows change their variable as soon as the control
 * changes, while action rows go through Carry, which runs the method and shows its answer. Whether
 * a panel is open, and which category was last shown, is static state that outlasts the single
 * panel.
 */
#include "devtools/debug/DebugPanel.h"

#include <cctype>
#include <set>

#include "devtools/debug/DebugOptions.h"
#include "engine/core/ParseNumber.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// "SetTargetFPS" gives "Set Target FPS".
static std::string InWords(std::string_view name) {
  // A space goes before a capital that follows a small letter, and before the last of several
  // capitals if a small letter comes next. "LevelABGroup" thus gives "Level AB Group": A follows
  // "l", and G is followed by "r".
  std::string words;
  for (std::size_t i = 0; i < name.size(); i++) {
    const bool followsWord = i > 0 && std::islower(name[i - 1]);
    const bool followsCapitals = i > 0 && std::isupper(name[i - 1]) && i + 1 < name.size() && std::islower(name[i + 1]);
    if (std::isupper(name[i]) && (followsWord || followsCapitals)) words += ' ';
    words += name[i];
  }
  return words;
}

static Object& AddLabelled(std::string_view layout, const std::string& name, Object& parent) {
  Object& added = Instantiate(*Layouts::Find(layout), &parent);
  // The object keeps the raw name and only its text is put in words, because ShowCategory finds
  // the chosen tab by comparing names.
  added.SetName(name);
  added.GetInChildren<Text>()->SetContent(InWords(name));
  if (auto* button = added.Get<MorvelButton>()) button->SetBypass(true);
  return added;
}

// Coming and going.

Object& DebugPanel::Room() { return *Ref(MorvelBase::Instance())->Owner().FindChild("DebugPopups"); }

void DebugPanel::WatchForGesture() {
  constexpr std::size_t fingers = 4;
  // This holds in every step while the fingers stay down. The repeated calls do no harm, as Open
  // returns if a panel is there.
  if (*hasGesture_ && Input::Touches().size() >= fingers) Open();
}

void DebugPanel::Open() {
  // Without the shell there is no Room to put the panel in.
  if (!IsRunning() || IsOpen() || !MorvelBase::Instance()) return;
  *open_ = Instantiate(*Layouts::Find<DebugPanel>("DebugPanel"), &Room());
  (*VisibilityChanged)(true);
}

void DebugPanel::Close() {
  if (!IsOpen()) return;
  // The reference is emptied before the panel is destroyed, so IsOpen is already false for whoever
  // hears of the closing.
  std::exchange(*open_, {})->Owner().Destroy();
  (*VisibilityChanged)(false);
}

void DebugPanel::OnCreated() {
  // Taken before any tab exists, so this is a button of the panel's own layout. Tabs and action
  // rows get their bypass in AddLabelled.
  Owner().GetInChildren<MorvelButton>()->SetBypass(true);
  // The set gives each category one tab, in sorted order, however many options share it.
  std::set<std::string> categories;
  for (const DebugOption& option : DebugOptions::Current().All()) categories.insert(option.Category);
  for (const std::string& category : categories) {
    AddLabelled("DeskTab", category, *Tabs).Get<MorvelButton>()->ClickAction.Add([=, this] { ShowCategory(category); });
  }
  ShowCategory(category_->empty() ? *categories.begin() : *category_);
}

// The list.

void DebugPanel::ShowCategory(const std::string& category) {
  *category_ = category;
  for (Object* tab : Tabs->Children())
    tab->Get<Image>()->Tint = tab->Name() == category ? White : Color{.5f, .5f, .5f, 1};
  while (!Rows->Children().empty()) Rows->Children().back()->Destroy();
  for (const DebugOption& option : DebugOptions::Current().All()) {
    if (option.Category == category) AddRow(option);
  }
}

void DebugPanel::AddRow(const DebugOption& option) {
  std::visit(
      [&]<class What>(What what) {
        if constexpr (std::is_same_v<What, DebugOption::Action>) {
          Object& row = AddLabelled("DebugAction", option.Name, *Rows);
          // The option is held by reference, so the list in DebugOptions must not be changed while
          // rows stand.
          row.Get<MorvelButton>()->ClickAction.Add([this, &option] { Carry(option); }, this);
        } else if constexpr (std::is_same_v<What, bool*>) {
          Toggle& toggle = *AddLabelled("DeskCheck", option.Name, *Rows).Get<Toggle>();
          toggle.SetWithoutNotice(*what);
          // Copies the pointer, not the flag, so the toggle still reaches the variable after this
          // visit has ended.
          toggle.Changed.Add([what](bool isOn) { *what = isOn; });
        } else {
          AddField(option, *what);
        }
      },
      option.What);
}

template <class Value>
void DebugPanel::AddField(const DebugOption& option, Value& value) {
  InputField& field = *AddLabelled("DebugValue", option.Name, *Rows).GetInChildren<InputField>();
  // A 0 stands there as a hint, so that nobody has to delete it before typing.
  field.Hint->Get<Text>()->SetContent(JoinText(Value()));
  // A value equal to its default leaves the field empty, and the hint shows through. A frame rate
  // of 60 is written out.
  field.SetWithoutNotice(value == Value() ? "" : JoinText(value));
  field.Changed.Add(
      [&](std::string text) {
        if constexpr (std::is_same_v<Value, std::string>) {
          value = text;
        } else {
          // Empty text is a plain 0 without complaint. Text that can't be read also sets 0, but
          // says so in the answer line.
          const std::optional<Value> number = text.empty() ? Value() : ParseNumber<Value>(text);
          value = number.value_or(Value());
          Answer->SetContent(number ? "" : JoinText("\"", text, "\" is no number, and counts as 0."));
        }
      },
      this);
}

void DebugPanel::Carry(const DebugOption& option) {
  // Closing may destroy this very panel, so what follows uses the option and static state, and
  // reaches the answer line through open_.
  if (option.ClosesPanel) Close();
  DebugOptions& options = DebugOptions::Current();
  options.LastAnswer.clear();
  (options.*std::get<DebugOption::Action>(option.What))();

  // The button's own panel may be gone by now. What went wrong is told in a new one.
  if (!options.LastAnswer.empty()) Open();
  constexpr std::size_t longestAnswer = 240;
  if (IsOpen()) {
    (*open_)->Answer->SetContent(options.LastAnswer.empty() ? InWords(option.Name) + ": done."
                                                            : options.LastAnswer.substr(0, longestAnswer));
  }
}

}  // namespace quillon
