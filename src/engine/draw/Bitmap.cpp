/*
 * Numbers pictures from 1 upward; threads may call it concurrently.
 */
#include "engine/draw/Bitmap.h"

#include <atomic>

namespace quillon {

std::uint32_t NextPictureId() {
  static std::atomic<std::uint32_t> last = 0;
  return ++last;
}

}  // namespace quillon
