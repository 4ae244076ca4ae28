#pragma once
#include <sched.h>
#include <sys/mount.h>

#include <fstream>
#include <string>

#include "support/TemporaryFolder.h"

namespace quillon {

/// A disk of a few megabytes that can be filled to its last byte. Only this program sees it; it takes an administrator.
class SmallDisk {
 public:
  explicit SmallDisk(int megabytes) {
    const std::string size = "size=" + std::to_string(megabytes) + "m";
    isThere_ = unshare(CLONE_NEWNS) == 0 && mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
               mount("tmpfs", Path().c_str(), "tmpfs", 0, size.c_str()) == 0;
  }
  SmallDisk(const SmallDisk&) = delete;
  ~SmallDisk() {
    if (isThere_) umount2(Path().c_str(), MNT_DETACH);
  }

  bool IsThere() const { return isThere_; }
  const std::filesystem::path& Path() const { return folder_.Path(); }
  /// Somebody else's file takes all that is left.
  void Fill() const {
    std::ofstream filling(Path() / "filling", std::ios::app);
    const std::string page(4096, 'x');
    while (filling.write(page.data(), std::streamsize(page.size())).flush()) {
    }
  }
  void Free(std::uintmax_t bytes) const {
    const std::filesystem::path filling = Path() / "filling";
    std::filesystem::resize_file(filling, std::filesystem::file_size(filling) - bytes);
  }

 private:
  TemporaryFolder folder_;
  bool isThere_ = false;
};

}  // namespace quillon
