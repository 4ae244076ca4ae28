#include "app/start/DataLock.h"

#include <fcntl.h>
#include <ftw.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/system/Files.h"

namespace quillon {

/// Earlier versions have made folders and journals that all users could read. What everybody may write to, like /tmp,
/// isn't the player's, and nor need be what a link leads to.
static void CloseToOthers(const std::filesystem::path& path) {
  const auto close = [](const char* place, const struct stat* facts, int kind, FTW*) {
    const bool isOpen = (facts->st_mode & 077) != 0 && (facts->st_mode & S_ISVTX) == 0;
    if (isOpen && kind != FTW_SL && kind != FTW_NS) chmod(place, facts->st_mode & 0700);
    return 0;
  };
  nftw(path.c_str(), close, 10, FTW_PHYS);
}

/// False for a folder in which the player keeps other things too, and perhaps shares them.
static bool IsForGameAlone(const std::filesystem::path& folder) {
  if (folder.native().starts_with(Files::DefaultDataFolder().native())) return true;
  std::error_code fault;
  for (std::filesystem::directory_iterator entry(folder, fault), end; !fault && entry != end; entry.increment(fault)) {
    const std::string name = entry->path().filename();
    constexpr std::string_view ours[] = {"preferences.db",      "outside",    "packs",
                                         "all_config_data.txt", "device.txt", "LevelCreatorDraft.json"};
    if (std::ranges::none_of(ours, [&](std::string_view own) { return name.starts_with(own); })) return false;
  }
  return !fault;
}

DataLock::DataLock(const std::filesystem::path& folder) {
  if (folder.empty()) return;
  std::error_code fault = MakeFolder(folder);
  if (!fault && access(folder.c_str(), W_OK) != 0) fault.assign(errno, std::generic_category());
  if (fault) {
    throw std::runtime_error("Your game can't be saved in " + folder.string() + ": " + fault.message() +
                             ". Choose another folder with --data.");
  }
  if (IsForGameAlone(folder)) {
    CloseToOthers(folder / ".");  // it may be a link itself
  } else {
    for (const char* inner : {"outside", "packs"}) CloseToOthers(folder / inner);
  }
  folder_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder_ < 0 || flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(folder_);
  throw std::runtime_error("The game is running already, with the data in " + folder.string() +
                           ". Close it first, or choose another folder with --data.");
}

DataLock::~DataLock() {
  if (folder_ >= 0) close(folder_);
}

}  // namespace quillon
