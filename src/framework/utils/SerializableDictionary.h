#pragma once
#include <algorithm>
#include <cstdint>
#include <iterator>
#include <stdexcept>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace quillon {

/// A dictionary that remembers in which order its keys came, in memory as in texts. Records and designers' tables use
/// it; in JSON it is an object. Nothing in this game calls `TryGetValue`, `Contains`, `ToDictionary` or `CopyTo`.
///
///     popups["SuperDeal"] = 2;             // new keys go to the end, known ones keep their place
///     for (auto& [label, count] : popups) …
template <class TKey, class TValue>
class SerializableDictionary {
 public:
  struct SerializableKeyValuePair {
    TKey Key{};
    TValue Value{};
    bool operator==(const SerializableKeyValuePair&) const = default;
  };
  using Pair = SerializableKeyValuePair;
  using key_type = TKey;
  using mapped_type = TValue;

  /// For writing: adds a key that is new. `At` reads.
  TValue& operator[](const TKey& key) {
    if (TValue* value = Find(key)) return *value;
    Append(key, {});
    return list_.back().Value;
  }
  /// Throws an out_of_range for an unknown key.
  const TValue& At(const TKey& key) const {
    if (const TValue* value = Find(key)) return *value;
    throw std::out_of_range("The given key was not present in the dictionary.");
  }
  /// None for an unknown key.
  TValue* Find(const TKey& key) {
    auto found = keyPositions_.find(key);
    return found == keyPositions_.end() ? nullptr : &list_[found->second].Value;
  }
  const TValue* Find(const TKey& key) const { return const_cast<SerializableDictionary*>(this)->Find(key); }
  /// An unknown key empties `value`.
  bool TryGetValue(const TKey& key, TValue& value) const {
    const TValue* found = Find(key);
    value = found ? *found : TValue();
    return found;
  }
  bool ContainsKey(const TKey& key) const { return keyPositions_.contains(key); }
  /// Whether the key is there, with any value.
  bool Contains(const Pair& pair) const { return ContainsKey(pair.Key); }

  /// Throws an invalid_argument, and changes nothing, if the key is there already.
  void Add(const TKey& key, TValue value) {
    if (ContainsKey(key)) throw std::invalid_argument("An element with the same key already exists in the dictionary.");
    Append(key, std::move(value));
  }
  void Add(Pair pair) { Add(pair.Key, std::move(pair.Value)); }
  /// False if there was no such key.
  bool Remove(const TKey& key) {
    auto found = keyPositions_.find(key);
    if (found == keyPositions_.end()) return false;
    const std::uint32_t position = found->second;
    keyPositions_.erase(found);
    list_.erase(list_.begin() + position);
    for (std::uint32_t i = position; i < list_.size(); i++) keyPositions_[list_[i].Key] = i;
    changes_++;
    return true;
  }
  bool Remove(const Pair& pair) { return Remove(pair.Key); }
  void Clear() {
    list_.clear();
    keyPositions_.clear();
    changes_++;
  }

  int Count() const { return int(list_.size()); }
  // Copies, in order.
  std::vector<TKey> Keys() const { return Copy(&Pair::Key); }
  std::vector<TValue> Values() const { return Copy(&Pair::Value); }
  std::unordered_map<TKey, TValue> ToDictionary() const {
    std::unordered_map<TKey, TValue> copy;
    for (const Pair& pair : list_) copy.emplace(pair.Key, pair.Value);
    return copy;
  }
  /// Overwrites the pairs from `arrayIndex` on; throws an invalid_argument when there is no room for all.
  void CopyTo(std::vector<Pair>& array, std::size_t arrayIndex) const {
    if (arrayIndex > array.size() || array.size() - arrayIndex < list_.size())
      throw std::invalid_argument("arrayIndex");
    std::ranges::copy(list_, array.begin() + std::ptrdiff_t(arrayIndex));
  }

  /// Goes through the pairs, and throws a logic_error at the next step if keys came or went meanwhile.
  template <class Dictionary, class Item>
  class Iterator {
   public:
    Iterator(Dictionary& dictionary, std::size_t at)
        : dictionary_(&dictionary), at_(at), changes_(dictionary.changes_) {}
    Item& operator*() const { return dictionary_->list_[at_]; }
    Iterator& operator++() {
      if (changes_ != dictionary_->changes_)
        throw std::logic_error("a dictionary was changed while it was gone through");
      ++at_;
      return *this;
    }
    bool operator==(const Iterator& other) const { return at_ == other.at_; }

   private:
    Dictionary* dictionary_;
    std::size_t at_;
    std::uint32_t changes_;
  };
  auto begin() { return Iterator<SerializableDictionary, Pair>(*this, 0); }
  auto end() { return Iterator<SerializableDictionary, Pair>(*this, list_.size()); }
  auto begin() const { return Iterator<const SerializableDictionary, const Pair>(*this, 0); }
  auto end() const { return Iterator<const SerializableDictionary, const Pair>(*this, list_.size()); }
  void clear() { Clear(); }

 private:
  void Append(const TKey& key, TValue value) {
    keyPositions_.emplace(key, std::uint32_t(list_.size()));
    list_.push_back({key, std::move(value)});
    changes_++;
  }
  template <class Part>
  std::vector<Part> Copy(Part Pair::* part) const {
    std::vector<Part> parts;
    for (const Pair& pair : list_) parts.push_back(pair.*part);
    return parts;
  }

  std::vector<Pair> list_;
  std::unordered_map<TKey, std::uint32_t> keyPositions_;
  std::uint32_t changes_ = 0;  ///< how often keys came or went
};

}  // namespace quillon
