#pragma once
#include <algorithm>
#include <iterator>
#include <list>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace quillon {

/// A dictionary whose keys stand in the order in which they were last written. It may change while somebody goes
/// through it, as long as the pair that they are at stays. Nothing in this game has one.
template <class TKey, class TValue>
class LinkedHashMap {
 public:
  using Pair = std::pair<const TKey, TValue>;
  using key_type = TKey;
  using mapped_type = TValue;

  LinkedHashMap() = default;
  LinkedHashMap(const LinkedHashMap& other) { *this = other; }
  LinkedHashMap& operator=(const LinkedHashMap& other) {
    if (this == &other) return *this;
    Clear();
    for (const auto& [key, value] : other) Add(key, value);
    return *this;
  }

  /// For writing: the key goes to the end, new or not. `At` reads.
  TValue& operator[](const TKey& key) {
    if (!ContainsKey(key)) Add(key, {});
    UpdateKey(key);
    return items_.back().second;
  }
  /// Throws an out_of_range for an unknown key.
  const TValue& At(const TKey& key) const { return valueByKey_.at(key)->second; }
  /// An unknown key empties `value`.
  bool TryGetValue(const TKey& key, TValue& value) const {
    const bool isKnown = ContainsKey(key);
    value = isKnown ? At(key) : TValue();
    return isKnown;
  }
  bool ContainsKey(const TKey& key) const { return valueByKey_.contains(key); }
  /// Whether the key is there with this very value.
  bool Contains(const Pair& pair) const { return ContainsKey(pair.first) && At(pair.first) == pair.second; }

  /// Throws an invalid_argument, and changes nothing, if the key is there already.
  void Add(const TKey& key, TValue value) {
    if (ContainsKey(key)) throw std::invalid_argument("Key is already presented");
    items_.emplace_back(key, std::move(value));
    valueByKey_.emplace(key, std::prev(items_.end()));
  }
  void Add(const Pair& pair) { Add(pair.first, pair.second); }
  /// Sends a known key to the end.
  void UpdateKey(const TKey& key) {
    auto found = valueByKey_.find(key);
    if (found != valueByKey_.end()) items_.splice(items_.end(), items_, found->second);
  }
  /// False if there was no such key.
  bool Remove(const TKey& key) {
    auto found = valueByKey_.find(key);
    if (found == valueByKey_.end()) return false;
    items_.erase(found->second);
    valueByKey_.erase(found);
    return true;
  }
  /// Whatever the value is.
  bool Remove(const Pair& pair) { return Remove(pair.first); }
  void Clear() {
    items_.clear();
    valueByKey_.clear();
  }

  int Count() const { return int(items_.size()); }
  // The oldest and the newest pair, or none.
  const Pair* First() const { return items_.empty() ? nullptr : &items_.front(); }
  const Pair* Last() const { return items_.empty() ? nullptr : &items_.back(); }
  // Copies, in no particular order.
  std::vector<TKey> Keys() const {
    std::vector<TKey> keys;
    for (const auto& [key, item] : valueByKey_) keys.push_back(key);
    return keys;
  }
  std::vector<TValue> Values() const {
    std::vector<TValue> values;
    for (const auto& [key, item] : valueByKey_) values.push_back(item->second);
    return values;
  }
  /// Overwrites the pairs from `arrayIndex` on; throws an out_of_range when there is no room for all.
  void CopyTo(std::vector<std::pair<TKey, TValue>>& array, std::size_t arrayIndex) const {
    if (arrayIndex > array.size() || array.size() - arrayIndex < items_.size())
      throw std::out_of_range("there is no room for all pairs");
    std::ranges::copy(items_, array.begin() + std::ptrdiff_t(arrayIndex));
  }

  auto begin() { return items_.begin(); }
  auto end() { return items_.end(); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  void clear() { Clear(); }

 private:
  std::list<Pair> items_;
  std::unordered_map<TKey, typename std::list<Pair>::iterator> valueByKey_;
};

}  // namespace quillon
