/*
 * Reads and writes whole files through a small owner of a file descriptor, and turns names into
 * paths below fixed folders. Names given to `Files` pass `Find`, which refuses those that lead
 * outside, before the free functions touch the disk. A write goes to a fresh file first, which
 * then takes the place of the old one. Failures come back as empty or false results, with the
 * reason taken from `errno`, so nothing that may change it should come between a failing call and
 * its log line.
 */
#include "engine/system/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "engine/core/Log.h"
#include "engine/system/Workers.h"

namespace quillon {
namespace {

/// An open file that closes itself.
class OpenFile {
 public:
  // The mode 0600 counts only when the flags hold O_CREAT. A failed `open` leaves -1 here, which
  // callers notice through `IsOpen`.
  OpenFile(const std::filesystem::path& path, int flags) : number_(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() {
    if (number_ >= 0) close(number_);
  }

  bool IsOpen() const { return number_ >= 0; }

  /// The content; `errno` says why there is none.
  std::optional<std::string> ReadAll(std::size_t largest) const {
    struct stat facts;
    if (fstat(number_, &facts) != 0) return {};
    if (!S_ISREG(facts.st_mode)) return errno = EINVAL, std::nullopt;
    // Checked before the string is made, so that a huge file costs no memory. One of exactly
    // `largest` bytes still passes.
    if (std::size_t(facts.st_size) > largest) return errno = EFBIG, std::nullopt;
    std::string content(std::size_t(facts.st_size), '\0');
    std::size_t done = 0;
    // `read` may give less than was asked for, so it goes on behind what is there. What is
    // appended after `fstat` isn't read.
    while (done < content.size()) {
      ssize_t count = read(number_, content.data() + done, content.size() - done);
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) return {};
      if (count == 0) break;  // somebody has cut it meanwhile
      done += std::size_t(count);
    }
    content.resize(done);
    return content;
  }

  bool WriteAll(std::string_view content) const {
    while (!content.empty()) {
      ssize_t count = write(number_, content.data(), content.size());
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) return false;
      content.remove_prefix(std::size_t(count));
    }
    // Empty content skips the loop and still gets here, which leaves a valid empty file.
    return fsync(number_) == 0;
  }

 private:
  int number_;
};

}  // namespace

std::optional<std::string> ReadWholeFile(const std::filesystem::path& path, std::size_t largest) {
  // Without O_NONBLOCK, opening a named pipe would wait for a writer; so it opens at once, and
  // `ReadAll` refuses it as no regular file.
  OpenFile file(path, O_RDONLY | O_NONBLOCK);
  std::optional<std::string> content;
  if (file.IsOpen()) content = file.ReadAll(largest);
  if (!content && errno != ENOENT) Log::Warning("Can't read ", path.string(), ": ", std::strerror(errno));
  return content;
}

bool WriteWholeFile(const std::filesystem::path& path, std::string_view content) {
  // Two threads may write the same file; the later one to finish wins, and neither sees half of the other.
  static std::atomic<unsigned> number = 0;
  std::filesystem::path fresh = path;
  // It lies beside its target, because a rename can't cross file systems: "a.json" is first
  // written as "a.json.new0", the next file as ".new1".
  fresh += ".new" + std::to_string(number++);

  MakeFolder(path.parent_path());
  OpenFile file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
  // The order matters: `WriteAll` syncs the content before the rename, or a crash could leave the
  // final name on a half-written file.
  if (file.IsOpen() && file.WriteAll(content) && std::rename(fresh.c_str(), path.c_str()) == 0) return true;

  Log::Warning("Can't write ", path.string(), ": ", std::strerror(errno));
  std::error_code ignored;
  std::filesystem::remove(fresh, ignored);
  return false;
}

std::error_code MakeFolder(const std::filesystem::path& folder) {
  std::error_code fault;
  if (folder.empty() || std::filesystem::is_directory(folder, fault)) return {};
  // Parents come first, since `mkdir` makes only one level: for "a/b/c" with just "a" there, "a/b"
  // is made, then "a/b/c". An empty parent ends the recursion for relative paths.
  fault = MakeFolder(folder.parent_path());
  if (fault || mkdir(folder.c_str(), 0700) == 0) return fault;
  if (errno != EEXIST) return {errno, std::generic_category()};
  const bool isMade = std::filesystem::is_directory(folder, fault);  // by another thread, meanwhile
  return isMade ? std::error_code() : std::make_error_code(std::errc::not_a_directory);
}

void MakeFileForOwner(const std::filesystem::path& file) {
  MakeFolder(file.parent_path());
  // Narrows a file that is already there; for a missing one it fails without harm, and the next
  // line makes it with the same mode.
  chmod(file.c_str(), 0600);
  const int made = open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (made >= 0) close(made);  // to close one that is in use would give up its locks
}

std::map<std::string, std::filesystem::path, std::less<>> JsonFilesIn(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> paths;
  std::error_code failure;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, failure)) {
    if (entry.path().extension() == ".json") paths.push_back(entry.path());
  }
  bool isThere = failure != std::errc::no_such_file_or_directory;
  if (failure && isThere) Log::Error(folder.native(), " can't be read: ", failure.message());

  // Folders are listed in no fixed order. Sorted, "a/x.json" wins over "b/x.json" for the name "x"
  // on every run.
  std::ranges::sort(paths, {}, &std::filesystem::path::native);  // paths themselves compare slowly
  std::map<std::string, std::filesystem::path, std::less<>> files;
  for (const std::filesystem::path& path : paths) {
    auto [known, isNew] = files.emplace(path.stem(), path);
    if (!isNew) Log::Error(path.native(), " has the name of ", known->second.native());
  }
  return files;
}

bool IsInnerName(std::string_view name) {
  // A path ends at a zero byte when it is handed to the system, so the file opened would differ
  // from the name checked.
  if (name.empty() || name.find('\0') != name.npos) return false;
  while (true) {
    std::string_view part = name.substr(0, name.find('/'));
    // An empty part comes from a leading, doubled or trailing slash. "/x" fails at once; "a/b"
    // passes "a", drops two characters, and ends with "b".
    if (part.empty() || part == "." || part == "..") return false;
    if (part.size() == name.size()) return true;
    name.remove_prefix(part.size() + 1);
  }
}

std::filesystem::path Files::DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
    return std::filesystem::path(data) / "quillon";
  const char* home = std::getenv("HOME");
  // What starts programs without a login may not set it.
  const passwd* player = home && *home == '/' ? nullptr : getpwuid(getuid());
  if (player) home = player->pw_dir;
  return home && *home == '/' ? std::filesystem::path(home) / ".local/share/quillon" : "quillon-data";
}

std::filesystem::path Files::Find(const std::filesystem::path& folder, std::string_view name) {
  if (folder.empty()) return {};
  if (IsInnerName(name)) return folder / name;
  Log::Warning("\"", name, "\" is no name of a file in ", folder.string());
  return {};
}

std::optional<std::string> Files::Read(std::string_view name) const {
  std::filesystem::path path = Find(data_, name);
  return path.empty() ? std::nullopt : ReadWholeFile(path);
}

bool Files::Write(std::string_view name, std::string_view content) const {
  std::filesystem::path path = Find(data_, name);
  return !path.empty() && WriteWholeFile(path, content);
}

void Files::WriteSoon(std::string_view name, std::string content, std::function<void(bool)> done) const {
  // Worked out now, as `name` is only a view that may be gone when the job runs. A refused name
  // still goes through the line, so `done` hears of it as false.
  std::filesystem::path path = Find(data_, name);
  workers_.RunInLine(
      this, [path, content = std::move(content)] { return !path.empty() && WriteWholeFile(path, content); },
      [done = std::move(done)](std::future<bool> isWritten) {
        bool success = isWritten.get();
        if (done) done(success);
      });
}

std::optional<std::string> Files::ReadResource(std::string_view name) const {
  const std::string file = std::string(name) + ".json";
  const std::filesystem::path path = Find(assets_, file);
  if (path.empty()) return {};
  std::optional<std::string> text = ReadWholeFile(path);
  // `Find` has already checked the name, so it can be joined directly here.
  return text || made_.empty() ? text : ReadWholeFile(made_ / file);
}

}  // namespace quillon
