/*
 * Reads an enum's names out of a compiler's text, once, and answers lookups from that list. The
 * entries are views into the text, which must outlive the table.
 */
#include "engine/core/EnumNames.h"

#include <algorithm>

namespace quillon {

EnumTable::EnumTable(std::string_view description, std::int64_t lowest) {
  // "… [Enum = LevelType, Values = <(LevelType)-1, LevelType::Default, LevelType::Hard, (LevelType)2>]"
  constexpr std::string_view marker = "Values = <";
  description.remove_prefix(description.rfind(marker) + marker.size());
  description.remove_suffix(2);
  for (std::int64_t value = lowest; !description.empty(); value++) {
    const std::string_view item = description.substr(0, description.find(", "));
    // The last item has no separator behind it, hence the min.
    description.remove_prefix(std::min(description.size(), item.size() + 2));
    const std::string_view name = item.substr(item.rfind(':') + 1);
    // "LevelType::Hard" gives "Hard", while "(LevelType)2" keeps its bracket and is dropped,
    // though its value is still counted.
    if (name.find(')') == name.npos) entries_.push_back({name, value});
  }
}

std::string_view EnumTable::NameOf(std::int64_t value) const {
  // The binary search relies on entries being added in ascending order.
  auto entry = std::ranges::lower_bound(entries_, value, {}, &Entry::Value);
  return entry != entries_.end() && entry->Value == value ? entry->Name : std::string_view();
}

const EnumTable::Entry* EnumTable::Find(std::string_view name) const {
  auto entry = std::ranges::find(entries_, name, &Entry::Name);
  return entry != entries_.end() ? &*entry : nullptr;
}

}  // namespace quillon
