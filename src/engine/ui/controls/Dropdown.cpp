#include "engine/ui/controls/Dropdown.h"

#include "engine/scene/Instantiate.h"
#include "engine/ui/Pointer.h"

namespace quillon {

std::string Dropdown::CurrentText() const { return Has(index_) ? entries_[std::size_t(index_)] : ""; }

void Dropdown::SetIndex(int index) {
  int old = index_;
  SetWithoutNotice(index);
  if (index_ != old) Changed(index_);
}

void Dropdown::SetWithoutNotice(int index) {
  index_ = std::clamp(index, 0, std::max(0, int(entries_.size()) - 1));
  if (Label) Label->SetContent(CurrentText());
}

void Dropdown::Add(std::string entry) {
  entries_.push_back(std::move(entry));
  OnEntriesChanged();
}

void Dropdown::RemoveAt(int index) {
  if (Has(index)) entries_.erase(entries_.begin() + index);
  OnEntriesChanged();
}

void Dropdown::Rename(int index, std::string entry) {
  if (Has(index)) entries_[std::size_t(index)] = std::move(entry);
  OnEntriesChanged();
}

void Dropdown::Clear() {
  entries_.clear();
  OnEntriesChanged();
}

void Dropdown::OnEntriesChanged() {
  Close();
  SetWithoutNotice(index_);
}

void Dropdown::OnClick(const PointerEvent& event) {
  if (rows_.empty()) return Open();
  const Object* hit = Pointer::ObjectAt(event.Position);
  auto row = std::ranges::find_if(rows_, [&](const Ref<Object>& one) { return hit && one && hit->IsChildOf(*one); });
  int chosen = int(row - rows_.begin());
  bool hasChosen = row != rows_.end();
  Close();
  if (hasChosen) chosen == index_ ? ChosenAgain(chosen) : SetIndex(chosen);
}

void Dropdown::Open() {
  if (!List || !Row) return;
  for (const std::string& entry : entries_) {
    Object& row = Instantiate(*Row, Row->Parent());
    if (Text* text = row.GetInChildren<Text>()) text->SetContent(entry);
    row.SetActive(true);
    rows_.push_back(row);
  }
  List->SetActive(true);
}

void Dropdown::Close() {
  for (const Ref<Object>& row : std::exchange(rows_, {})) {
    if (row) row->Destroy();
  }
  if (List) List->SetActive(false);
}

}  // namespace quillon
