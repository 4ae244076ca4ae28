/*
 * Claims disk blocks ahead of need and frees them a quarter at a time.
 */
#include "engine/system/storage/DiskReserve.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace quillon {

static constexpr off_t ReserveSize = 1 << 20, ReservePart = ReserveSize / 4;

void DiskReserve::Keep() const {
  const int reserve = open(file_.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (reserve < 0) return;
  // Takes what fits: 1 MiB, else 768, 512 or 256 KiB.
  for (off_t size = ReserveSize; size > 0 && posix_fallocate(reserve, 0, size) != 0;) size -= ReservePart;
  close(reserve);
}

bool DiskReserve::Give() const {
  std::error_code failure;
  const std::uintmax_t size = std::filesystem::file_size(file_, failure);
  if (failure || size == 0) return false;
  // The smaller of both keeps the unsigned size from wrapping below 0.
  std::filesystem::resize_file(file_, size - std::min<std::uintmax_t>(size, ReservePart), failure);
  return !failure;
}

}  // namespace quillon
