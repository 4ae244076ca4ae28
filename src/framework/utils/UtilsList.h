#pragma once
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Random.h"

namespace quillon {

/// Keeps lists in order.
class UtilsList {
 public:
  /// Puts an item at its place in a sorted list and returns the index. `comparerFunction` answers a number below, at or
  /// above 0 for a first item that comes before, beside or behind the second; it need not be consistent.
  ///
  /// An item goes behind its equals at the end of the list, and before one of them anywhere else.
  template <class T, class Comparer>
  static int InsertSorted(std::vector<T>& collection, std::type_identity_t<T> item, const Comparer& comparerFunction) {
    const int index = PlaceOf(collection, item, comparerFunction);
    collection.insert(collection.begin() + index, std::move(item));
    return index;
  }
  /// The same by the items' own order: their `CompareTo`, or "<". Pointers and references go by what they point at, and
  /// those that point at nothing come first.
  template <class T>
  static int InsertSorted(std::vector<T>& collection, std::type_identity_t<T> item) {
    return InsertSorted(collection, std::move(item), &Compare<T>);
  }

  /// Every order is equally likely. Nothing in this game calls it.
  template <class T>
  static void Shuffle(std::vector<T>& list) {
    const auto count = std::int32_t(list.size());
    for (std::int32_t i = 0; i < count - 1; i++) {
      std::swap(list[std::size_t(i)], list[std::size_t(Random::Shared().Int(i, count))]);
    }
  }

 private:
  template <class T>
  static int Compare(const T& a, const T& b) {
    if constexpr (requires { *a; }) {
      return a && b ? Compare(*a, *b) : int(bool(a)) - int(bool(b));
    } else if constexpr (requires { a.CompareTo(b); }) {
      return a.CompareTo(b);
    } else if constexpr (requires { a.CompareTo(&b); }) {
      return a.CompareTo(&b);
    } else {
      return a < b ? -1 : int(b < a);
    }
  }

  template <class T, class Comparer>
  static int PlaceOf(const std::vector<T>& collection, const T& item, const Comparer& compare) {
    const int count = int(collection.size());
    if (count == 0 || compare(item, collection.back()) >= 0) return count;
    if (compare(item, collection.front()) <= 0) return 0;
    int low = 0, high = count - 1;
    while (low <= high) {
      const int middle = low + (high - low) / 2;
      const int order = compare(collection[std::size_t(middle)], item);
      if (order == 0) return middle;
      if (order < 0) {
        low = middle + 1;
      } else {
        high = middle - 1;
      }
    }
    return low;
  }
};

}  // namespace quillon
