#include "engine/draw/pixels/Bitmap.h"

#include <sys/mman.h>

#include <atomic>
#include <cstdlib>
#include <new>

namespace quillon {

std::uint32_t NextPictureId() {
  static std::atomic<std::uint32_t> last = 0;
  return ++last;
}

/// From the heap, such a piece would have to be cleared in one go, and would stay with the process for good. The
/// sanitizer only watches the heap.
static bool IsLargePiece(std::size_t bytes) { return bytes >= 1 << 20 && !__has_feature(address_sanitizer); }

void* TakeEmptyMemory(std::size_t bytes) {
  if (!IsLargePiece(bytes)) {
    if (void* memory = std::calloc(bytes, 1)) return memory;
    throw std::bad_alloc();
  }
  void* memory = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
  if (memory == MAP_FAILED) throw std::bad_alloc();
  return memory;
}

void GiveBackMemory(void* memory, std::size_t bytes) {
  IsLargePiece(bytes) ? void(munmap(memory, bytes)) : std::free(memory);
}

}  // namespace quillon
