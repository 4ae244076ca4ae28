#pragma once
#include <cstdint>

namespace quillon {

enum class ClickType : std::int32_t { RIGHT, LEFT, MIDDLE };

/// A thing of the world that hears taps on it.
class IMorvelClickable {
 public:
  virtual void OnClick(ClickType type) = 0;
  /// `sameObject`: the finger went down on it too.
  virtual void OnClickRelease(ClickType type, bool sameObject) = 0;

 protected:
  ~IMorvelClickable() = default;
};

}  // namespace quillon
