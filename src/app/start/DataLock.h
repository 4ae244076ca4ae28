#pragma once
#include <filesystem>

namespace quillon {

/// Keeps other games away from a player's data for as long as it lives: two would overwrite each other. It ends with
/// the program however that ends, and needs no room on the disk. Other users of the computer can't read the data, nor
/// hold the lock.
class DataLock {
 public:
  /// Throws if another game has the folder, or if nothing can be saved in it: the player would learn that only at his
  /// next start. One that can't be locked at all is played on as it is.
  explicit DataLock(const std::filesystem::path& folder);
  ~DataLock();
  DataLock(const DataLock&) = delete;
  DataLock& operator=(const DataLock&) = delete;

 private:
  int folder_ = -1;
};

}  // namespace quillon
