#pragma once
#include <deque>
#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>

#include "config/vesk/features/Feature.h"

namespace quillon {

/// Features by their keys, in the order in which the keys came. A look-up costs no memory, since it happens in every
/// frame. A feature stays where it is until the map is cleared. Nothing in this game calls `Contains` or `Count`.
class FeatureMap {
 public:
  using key_type = std::string;
  using mapped_type = Feature;

  FeatureMap() = default;
  FeatureMap(std::initializer_list<std::pair<std::string, Feature>> features) {
    for (const auto& [key, feature] : features) (*this)[key] = feature;
  }

  /// None for an unknown key.
  Feature* Find(std::string_view key) {
    auto found = places_.find(key);
    return found == places_.end() ? nullptr : &entries_[found->second].second;
  }
  const Feature* Find(std::string_view key) const { return const_cast<FeatureMap*>(this)->Find(key); }
  bool Contains(std::string_view key) const { return places_.contains(key); }
  /// For writing: adds a key that is new.
  Feature& operator[](std::string_view key) {
    if (Feature* feature = Find(key)) return *feature;
    places_.emplace(key, entries_.size());
    return entries_.emplace_back(key, Feature()).second;
  }
  void Clear() {
    entries_.clear();
    places_.clear();
  }
  void clear() { Clear(); }

  std::size_t Count() const { return entries_.size(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

  /// Takes over all of the other's features; known keys keep their place.
  void Update(const FeatureMap& other) {
    for (const auto& [key, feature] : other) (*this)[key] = feature;
  }

 private:
  struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  std::deque<std::pair<std::string, Feature>> entries_;
  std::unordered_map<std::string, std::size_t, TextHash, std::equal_to<>> places_;
};

}  // namespace quillon
