#include "app/start/DataLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

namespace quillon {

DataLock::DataLock(const std::filesystem::path& folder) {
  if (folder.empty()) return;
  std::error_code fault;
  std::filesystem::create_directories(folder, fault);
  if (!fault && access(folder.c_str(), W_OK) != 0) fault.assign(errno, std::generic_category());
  if (fault) {
    throw std::runtime_error("Your game can't be saved in " + folder.string() + ": " + fault.message() +
                             ". Choose another folder with --data.");
  }
  folder_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder_ < 0 || flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(folder_);
  throw std::runtime_error("The game is running already, with the data in " + folder.string());
}

DataLock::~DataLock() {
  if (folder_ >= 0) close(folder_);
}

}  // namespace quillon
