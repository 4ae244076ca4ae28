#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Task.h"
#include "engine/core/json/Json.h"
#include "engine/system/Answers.h"
#include "engine/system/Files.h"

namespace quillon {

class Workers;
struct PlatformProfile;

enum class ContentStatus : std::uint8_t { None = 0, Succeeded = 1, Failed = 2 };

/// Something that was asked of the content packs. Copies are the same operation. Whoever asked may look at its status
/// once a frame, be called at its end, or await it.
class ContentOperation {
 public:
  /// False for an operation that was released, or never asked for.
  bool IsValid() const { return state_ && !state_->IsReleased; }
  void Release();

  ContentStatus Status() const { return IsValid() ? state_->Status : ContentStatus::None; }
  bool IsDone() const { return Status() != ContentStatus::None; }
  /// From 0 to 1.
  float Percent() const;
  std::string Error() const { return IsValid() ? state_->Error : "released"; }

  /// Runs when the operation ends, or soon if it has ended already, but never inside this call.
  void WhenDone(std::function<void()> done);
  /// Throws when the operation failed.
  Task<> Wait() const { return WaitFor(*this); }

 protected:
  friend class ContentPacks;
  struct State {
    ContentStatus Status = ContentStatus::None;
    bool IsReleased = false;
    double Begin = 0, End = 0;  ///< of its download, in the time of frames
    std::string Error;
    std::shared_ptr<void> Result;
    std::vector<std::function<void()>> Listeners;
  };
  static Task<> WaitFor(ContentOperation operation);

  std::shared_ptr<State> state_;
};

/// An operation with a result, which is there once it has succeeded and until it is released.
template <class T>
class Content : public ContentOperation {
 public:
  std::shared_ptr<T> Result() const { return IsValid() ? std::static_pointer_cast<T>(state_->Result) : nullptr; }
};

/// How a loaded file becomes a value: a text as it is, a record from its JSON. Other types specialise this.
template <class T>
std::shared_ptr<T> ReadContent(const std::filesystem::path& file) {
  std::optional<std::string> text = ReadWholeFile(file);
  if (!text) return nullptr;
  if constexpr (std::is_same_v<T, std::string>) {
    return std::make_shared<T>(std::move(*text));
  } else {
    auto value = std::make_shared<T>();
    return ReadJson(*text, *value, {.Source = file.native()}) ? value : nullptr;
  }
}

/// Parts of the game that need not be there from the start: characters, season art, tile sets. A catalog says which
/// label stands for which file of which pack, and nothing is found without it:
///
///     { "Feature9": { "Pack": "feature9", "File": "feature.json" },
///       "LevelBundle1": { "Pack": "levels", "File": "bundle1.json", "IsShipped": true } }
///
/// A pack is a folder beside the catalog, in "packs" among the assets. It is "downloaded" by copying it to the player's
/// data, as fast as one likes. An older copy will do until the newer one has come. Shipped packs are used where they
/// are, and so are all of them when no data are kept.
/// Texts that the build has made are shipped too, and need no entry: their labels are their names.
class ContentPacks {
 public:
  ContentPacks(const Files& files, Workers& workers, const PlatformProfile& profile);

  /// Reads the catalog. Always succeeds, and at once; without a readable catalog there is simply no content.
  ContentOperation Initialize();
  /// The catalogs that have changed since they were read.
  Content<std::vector<std::string>> CheckForUpdates();
  ContentOperation UpdateCatalogs(const std::vector<std::string>& ids);

  /// Whether the catalog has this label.
  bool Knows(const std::string& label) const { return Find(label) != nullptr; }
  /// Whether this label can be loaded without a download, if only in an older copy.
  bool IsOnDevice(const std::string& label) const;
  /// Bytes still to be downloaded for all of these labels together; 0 for what is on the device, and for unknown ones.
  /// Without a network, older copies count as the newest.
  std::int64_t DownloadSize(const std::vector<std::string>& labels) const;
  /// Fails only if something isn't on the device afterwards.
  ContentOperation Download(const std::vector<std::string>& labels);

  /// Loads the file behind a label, after a download if it isn't on the device.
  template <class T>
  Content<T> Load(const std::string& label) {
    auto content = Begin<Content<T>>();
    LoadFile(label, content.state_, [](const std::filesystem::path& file) { return ReadContent<T>(file); });
    return content;
  }

  /// Ends what is due, once a frame.
  void Deliver() { answers_.Deliver(); }

  // How the stand-in for the content's host behaves. It can't be reached while the device has no network.
  double BytesPerSecond = 0;  ///< 0: as fast as the disk
  enum class Fault : std::uint8_t { Fails, Missing };
  std::map<std::string, Fault> Faults;  ///< by label

 private:
  struct Entry {
    std::string Pack;
    std::string File;
    bool IsShipped = false;
    using Members = Fields<Field<&Entry::Pack>, Field<&Entry::File>, Field<&Entry::IsShipped>>;
  };
  struct MissingFile {
    std::filesystem::path From, To;
    std::int64_t Size;
    bool HasOlderCopy;
  };
  using StatePointer = std::shared_ptr<ContentOperation::State>;
  using Reader = std::function<std::shared_ptr<void>(const std::filesystem::path&)>;

  void ReadCatalog();
  /// None for an unknown label.
  const Entry* Find(const std::string& label) const;
  bool IsUsedInPlace(const Entry& entry) const { return entry.IsShipped || device_.empty(); }
  /// All whose copy isn't there, or isn't the same.
  std::vector<MissingFile> FindMissing(const std::vector<std::string>& labels) const;
  static std::int64_t SizeOf(const std::vector<MissingFile>& files);

  template <class Operation = ContentOperation>
  static Operation Begin() {
    Operation operation;
    operation.state_ = std::make_shared<ContentOperation::State>();
    return operation;
  }
  /// Ends an operation; an empty error is success.
  static void End(ContentOperation::State& state, std::string error);
  /// Brings the packs to the device, and then calls `done` with an error or an empty text; never inside this call.
  void Fetch(const std::vector<std::string>& labels, ContentOperation::State& state,
             std::function<void(std::string)> done);
  void LoadFile(const std::string& label, StatePointer state, Reader read);

  /// Empty when the build has made no text of that name.
  std::filesystem::path FindMade(const std::string& label) const;
  static void Read(const std::string& label, const std::filesystem::path& file, const StatePointer& state,
                   const Reader& read);

  std::filesystem::path made_;
  std::filesystem::path host_;
  std::filesystem::path device_;  ///< empty when no data are kept
  Workers& workers_;
  const PlatformProfile& profile_;
  Answers answers_;
  std::string catalogText_;
  std::map<std::string, Entry> catalog_;
};

}  // namespace quillon
