#pragma once
#include <algorithm>
#include <functional>
#include <vector>

namespace quillon {

/// Sorts a short list by a key, and leaves equals in their order. The library's own doesn't compile without warnings.
template <class T, class Before, class Key>
void StableSort(std::vector<T>& list, Before before, Key key) {
  for (auto next = list.begin(); next != list.end(); ++next) {
    std::rotate(std::ranges::upper_bound(list.begin(), next, std::invoke(key, *next), before, key), next, next + 1);
  }
}

}  // namespace quillon
