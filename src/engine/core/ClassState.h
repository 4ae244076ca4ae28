#pragma once
#include <cstdint>
#include <utility>

namespace quillon {

/// Which run of the game this is; a restart and every test begin another.
class RunNumber {
 public:
  static std::uint32_t Current() { return current_; }
  static void Next() { ++current_; }

 private:
  static inline std::uint32_t current_ = 1;
};

/// A variable that belongs to a class instead of an object, like `Instance`. It starts anew with every run, and nobody
/// has to remember it for that.
///
///     static inline ClassState<bool> isAnimating;
///     *isAnimating = true;
template <class T>
class ClassState {
 public:
  ClassState() = default;
  explicit ClassState(T initial) : initial_(initial), value_(std::move(initial)) {}

  T& operator*() {
    if (run_ != RunNumber::Current()) {
      run_ = RunNumber::Current();
      value_ = initial_;
    }
    return value_;
  }
  T* operator->() { return &**this; }

 private:
  T initial_{};
  T value_{};
  std::uint32_t run_ = RunNumber::Current();
};

}  // namespace quillon
