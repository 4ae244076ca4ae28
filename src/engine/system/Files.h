#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace quillon {

class Workers;

/// No file of the game is larger; what is gets refused before it fills the memory.
inline constexpr std::size_t LargestFile = 64 << 20;

/// A whole file. None, with a warning, when it can't be read or is too large; just none when there is no such file.
std::optional<std::string> ReadWholeFile(const std::filesystem::path& path, std::size_t largest = LargestFile);

/// Gives a file new content in one step: whoever reads it, even after a crash, finds all of the old or all of the new.
/// Makes missing folders. False, with a warning, when it could not be written; the old content is then still there.
bool WriteWholeFile(const std::filesystem::path& path, std::string_view content);

/// Makes a folder, with those that it lies in, which only its owner can enter.
std::error_code MakeFolder(const std::filesystem::path& folder);
/// Makes sure that there is such a file, and that only its owner can read and write it. Makes missing folders.
void MakeFileForOwner(const std::filesystem::path& file);

/// The JSON files of a folder and its subfolders, by their names without ".json". Of two with the same name the first
/// counts, with an error.
std::map<std::string, std::filesystem::path, std::less<>> JsonFilesIn(const std::filesystem::path& folder);

/// True for names that stay inside the folder they are looked up in: "level_3.json", "Levels/level_3".
bool IsInnerName(std::string_view name);

/// The folders the game works with: the player's own data, the assets that were shipped with it, and the texts that the
/// build has made for it. Files are asked for by name, and a name that leads out of its folder finds nothing, wherever
/// it came from. Without a folder for the player's data, nothing is kept.
class Files {
 public:
  Files(std::filesystem::path data, std::filesystem::path assets, Workers& workers, std::filesystem::path made = {})
      : data_(std::move(data)), assets_(std::move(assets)), made_(std::move(made)), workers_(workers) {}

  /// Where the player's data lives unless the command line says otherwise.
  static std::filesystem::path DefaultDataFolder();

  const std::filesystem::path& DataFolder() const { return data_; }
  const std::filesystem::path& AssetFolder() const { return assets_; }
  const std::filesystem::path& MadeFolder() const { return made_; }

  /// A file of the player's data.
  std::optional<std::string> Read(std::string_view name) const;
  bool Write(std::string_view name, std::string_view content) const;

  /// The same without holding up the frame. All of them are carried out in the order of the calls.
  void WriteSoon(std::string_view name, std::string content, std::function<void(bool)> done = {}) const;

  /// A text that was shipped with the game, by its name without ".json": "remote/season_pass".
  std::optional<std::string> ReadResource(std::string_view name) const;

 private:
  /// Where a name leads; an empty path when there is no folder, or, with a warning, when it leads out of it.
  static std::filesystem::path Find(const std::filesystem::path& folder, std::string_view name);

  std::filesystem::path data_;
  std::filesystem::path assets_;
  std::filesystem::path made_;
  Workers& workers_;
};

}  // namespace quillon
