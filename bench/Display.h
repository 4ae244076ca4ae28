#pragma once
#include <sys/types.h>

namespace quillon {

/// A display to open windows on: the one there is, or else an invisible one of our own that ends with this object, and
/// with the program at the latest.
class Display {
 public:
  Display();
  ~Display();
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

 private:
  pid_t server_ = 0;
};

}  // namespace quillon
