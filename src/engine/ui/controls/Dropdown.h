#pragma once
#include "engine/ui/PointerEvent.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// Shows one of several texts, and all of them when it is tapped. It reports each change of the choice, also those made
/// by code, at once and once; changes of the entries are only shown.
///
///     { "name": "Speed", "Image": { "Sprite": "control/dropdown" },
///       "Dropdown": { "Entries": ["slow", "fast"], "Label": "Label", "List": "List", "Row": "Row" }, "children": [
///       { "name": "Label", "Text": {} },
///       { "name": "List", "active": false, "Canvas": { "OverridesSorting": true, "Order": 10 }, "TapReceiver": {},
///         "Image": { "Sprite": "control/dropdown-list" }, "VerticalGroup": {}, "children": [
///         { "name": "Row", "active": false, "Image": { "Sprite": "control/dropdown-row" }, "children": [
///           { "name": "Entry", "Text": {} } ] } ] } ] }
class Dropdown : public Component, public TakesClick, public TakesSelection {
  std::vector<std::string> entries_;
  std::int32_t index_ = 0;

 public:
  Ref<Text> Label;   ///< shows the choice
  Ref<Object> List;  ///< seen while the player chooses
  Ref<Object> Row;   ///< copied for each entry, which its first text shows
  Signal<int> Changed;
  Signal<int> ChosenAgain;  ///< by hand, though it was the choice already
  using Members =
      Fields<Field<&Dropdown::entries_, "Entries">, Field<&Dropdown::index_, "Index">, Field<&Dropdown::Label>,
             Field<&Dropdown::List>, Field<&Dropdown::Row>, Field<&Dropdown::Changed>, Field<&Dropdown::ChosenAgain>>;

  int Index() const { return index_; }
  /// Empty when there are no entries.
  std::string CurrentText() const;
  void SetIndex(int index);
  void SetWithoutNotice(int index);

  const std::vector<std::string>& Entries() const { return entries_; }
  void Add(std::string entry);
  void RemoveAt(int index);
  void Rename(int index, std::string entry);
  void Clear();

  void OnCreated() override { SetWithoutNotice(index_); }
  void OnDisabled() override { Close(); }
  void OnClick(const PointerEvent& event) override;
  void OnDeselected(SelectedBy) override { Close(); }

 private:
  bool Has(int index) const { return index >= 0 && index < int(entries_.size()); }
  void OnEntriesChanged();
  void Open();
  void Close();

  std::vector<Ref<Object>> rows_;
};

}  // namespace quillon
