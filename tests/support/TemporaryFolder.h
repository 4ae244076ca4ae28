/*
 * Makes a uniquely named folder under the system's temporary path and removes it with all its
 * contents at destruction.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

namespace quillon {

/// A folder that exists as long as one test.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string pattern = std::filesystem::temp_directory_path() / "quillon-XXXXXX";
    // Writes the unique letters over the six X in place, hence the writable string.
    path_ = mkdtemp(pattern.data());
  }
  // A copy would delete the same folder.
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() { std::filesystem::remove_all(path_); }

  const std::filesystem::path& Path() const { return path_; }
  std::filesystem::path operator/(std::string_view name) const { return path_ / name; }

 private:
  std::filesystem::path path_;
};

}  // namespace quillon
