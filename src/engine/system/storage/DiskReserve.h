#pragma once
#include <filesystem>

namespace quillon {

/// Some room on the disk, held in a file of its own for when others have filled the rest.
class DiskReserve {
 public:
  explicit DiskReserve(std::filesystem::path file) : file_(std::move(file)) {}

  /// All of it, or as much as there is.
  void Keep() const;
  /// A part, since others want room too. False if nothing is left to give.
  bool Give() const;

 private:
  const std::filesystem::path file_;
};

}  // namespace quillon
