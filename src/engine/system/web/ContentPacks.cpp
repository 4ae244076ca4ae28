/*
 * Finds labels in a JSON catalog, copies their packs from the assets to the player's data, and
 * loads files for callers, who hold a shared operation state. `Begin` makes that state, the work
 * waits in `answers_` or goes to a worker, and `End` sets the status and calls the listeners. The
 * catalog must be read first, as `Initialize` does, and queued work needs `Deliver`. `Download`
 * and `LoadFile` both copy through `Fetch`, which lets `FindMissing` decide what is needed.
 */
#include "engine/system/web/ContentPacks.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/core/Boundary.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/system/PlatformProfile.h"
#include "engine/system/Workers.h"

namespace quillon {

constexpr const char* CatalogName = "catalog.json";

// Copies share one state, so this releases them all. Work under way goes on, but `End` will pass
// the operation by.
void ContentOperation::Release() {
  if (!state_) return;
  state_->IsReleased = true;
  state_->Result = nullptr;
  state_->Listeners.clear();
}

float ContentOperation::Percent() const {
  if (IsDone()) return 1;
  // Also guards the division: `End` isn't above `Begin` before a download has its times, or when
  // it takes 0 seconds. From 10 to 14, the answer at 11 is 0.25.
  if (!IsValid() || state_->End <= state_->Begin) return 0;
  return float(std::min((Time::RealNow() - state_->Begin) / (state_->End - state_->Begin), 1.0));
}

void ContentOperation::WhenDone(std::function<void()> done) {
  if (IsDone()) {
    Tasks::Later(std::move(done));
  } else if (IsValid()) {
    state_->Listeners.push_back(std::move(done));
  }
}

// The operation is taken by value, so the waiting coroutine keeps its state alive. A release ends
// the wait too, and then this throws.
Task<> ContentOperation::WaitFor(ContentOperation operation) {
  co_await Until([operation] { return operation.IsDone() || !operation.IsValid(); });
  if (operation.Status() != ContentStatus::Succeeded) {
    throw std::runtime_error("content: " + operation.Error());
  }
}

ContentPacks::ContentPacks(const Files& files, Workers& workers, const PlatformProfile& profile)
    : made_(files.MadeFolder()), host_(files.AssetFolder() / "packs"), workers_(workers), profile_(profile) {
  // Stays empty without a data folder: a bare "packs" would make `IsUsedInPlace` false, and copies
  // would be expected there.
  if (!files.DataFolder().empty()) device_ = files.DataFolder() / "packs";
}

ContentOperation ContentPacks::Initialize() {
  ReadCatalog();
  ContentOperation operation = Begin();
  End(*operation.state_, "");
  return operation;
}

void ContentPacks::ReadCatalog() {
  std::filesystem::path file = host_ / CatalogName;
  catalog_.clear();
  catalogText_ = ReadWholeFile(file).value_or("");
  if (catalogText_.empty()) {
    Log::Warning("There is no catalog of content packs at ", file.native());
    return;
  }
  ReadJson(catalogText_, catalog_, {.Rules = JsonRules::Designed, .Source = file.native()});
  // Both names become parts of paths for reading and copying, so they must not lead out of the
  // folders.
  std::erase_if(catalog_, [&](const auto& item) {
    const auto& [label, entry] = item;
    bool isInside = IsInnerName(entry.Pack) && IsInnerName(entry.File);
    if (!isInside) Log::Warning(file.native(), ": ", label, " names no file of a pack");
    return !isInside;
  });
}

Content<std::vector<std::string>> ContentPacks::CheckForUpdates() {
  auto operation = Begin<Content<std::vector<std::string>>>();
  answers_.Add([this, state = operation.state_] {
    auto changed = std::make_shared<std::vector<std::string>>();
    if (ReadWholeFile(host_ / CatalogName).value_or("") != catalogText_) changed->push_back(CatalogName);
    // Set before `End`, whose listeners may ask for it. Without a network, `End` drops it again.
    state->Result = changed;
    End(*state, profile_.IsNetworkReachable ? "" : "no network");
  });
  return operation;
}

ContentOperation ContentPacks::UpdateCatalogs(const std::vector<std::string>& ids) {
  ContentOperation operation = Begin();
  answers_.Add([this, ids, state = operation.state_] {
    if (profile_.IsNetworkReachable && !ids.empty()) ReadCatalog();
    End(*state, profile_.IsNetworkReachable ? "" : "no network");
  });
  return operation;
}

const ContentPacks::Entry* ContentPacks::Find(const std::string& label) const {
  auto entry = catalog_.find(label);
  auto fault = Faults.find(label);
  bool isMissing = entry == catalog_.end() || (fault != Faults.end() && fault->second == Fault::Missing);
  return isMissing ? nullptr : &entry->second;
}

std::vector<ContentPacks::MissingFile> ContentPacks::FindMissing(const std::vector<std::string>& labels) const {
  // A set, so that two labels of one pack don't count its files twice.
  std::set<std::string> packs;
  for (const std::string& label : labels) {
    const Entry* entry = Find(label);
    if (entry && !IsUsedInPlace(*entry)) packs.insert(entry->Pack);
  }
  std::vector<MissingFile> files;
  std::error_code none;
  for (const std::string& pack : packs) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(host_ / pack, none)) {
      if (!file.is_regular_file(none)) continue;
      const std::filesystem::path copy = device_ / file.path().lexically_relative(host_);
      const std::optional<std::string> kept = ReadWholeFile(copy);
      // Whole contents are compared, so a change that keeps the size is noticed too.
      if (kept && kept == ReadWholeFile(file)) continue;
      files.push_back({file.path(), copy, std::int64_t(file.file_size(none)), kept.has_value()});
    }
  }
  return files;
}

std::int64_t ContentPacks::SizeOf(const std::vector<MissingFile>& files) {
  std::int64_t size = 0;
  for (const MissingFile& file : files) size += file.Size;
  return size;
}

bool ContentPacks::IsOnDevice(const std::string& label) const {
  // With nothing missing this is true, as for packs used in place. A single file without any copy
  // makes it false.
  return Knows(label) && std::ranges::all_of(FindMissing({label}), &MissingFile::HasOlderCopy);
}

std::int64_t ContentPacks::DownloadSize(const std::vector<std::string>& labels) const {
  std::vector<MissingFile> files = FindMissing(labels);
  // With 300 bytes to renew and 500 never copied, the answer is 800 with a network and 500
  // without.
  if (!profile_.IsNetworkReachable) std::erase_if(files, std::mem_fn(&MissingFile::HasOlderCopy));
  return SizeOf(files);
}

void ContentPacks::Fetch(const std::vector<std::string>& labels, ContentOperation::State& state,
                         std::function<void(std::string)> done) {
  // One bad pack fails the download, but the others still come.
  std::vector<std::string> sound;
  std::string error;
  for (const std::string& label : labels) {
    if (!Find(label) && FindMade(label).empty()) {
      error = "there is no content " + label;
    } else if (Faults.contains(label) && DownloadSize({label}) > 0) {
      // Reached only while bytes are still to come, so a fault doesn't touch a pack that is up to
      // date. `Fault::Missing` ends in the branch above, since both lookups hide such a label.
      error = "the download of " + label + " failed";
    } else {
      sound.push_back(label);
    }
  }
  const std::vector<MissingFile> files = FindMissing(sound);
  if (error.empty() && !files.empty() && !profile_.IsNetworkReachable) error = "no network";
  if (files.empty() || !profile_.IsNetworkReachable) {
    answers_.Add([done = std::move(done), error] { done(error); });
    return;
  }

  // 3000 bytes at 1500 per second give 2 seconds. Copying starts only after them, so `Percent` can
  // reach 1 before the operation is done.
  double seconds = BytesPerSecond > 0 ? double(SizeOf(files)) / BytesPerSecond : 0;
  state.Begin = Time::RealNow();
  state.End = state.Begin + seconds;
  answers_.AddAfter(seconds, [this, error, files, done = std::move(done)] {
    // Works on its own list of files and touches no member, as it runs on a worker. It stops at
    // the first failure; files already written stay.
    auto copy = [files] {
      return std::all_of(files.begin(), files.end(), [](const MissingFile& file) {
        std::optional<std::string> content = ReadWholeFile(file.From);
        return content && WriteWholeFile(file.To, *content);
      });
    };
    workers_.Run(copy, [done, error](std::future<bool> isCopied) {
      done(isCopied.get() ? error : "a file could not be copied");
    });
  });
}

ContentOperation ContentPacks::Download(const std::vector<std::string>& labels) {
  ContentOperation operation = Begin();
  Fetch(labels, *operation.state_, [this, labels, state = operation.state_](std::string error) {
    // An older copy on the device turns a failed renewal into success. A made text without an
    // entry doesn't pass this test, but succeeds when `error` is empty.
    const bool isAllThere = std::ranges::all_of(labels, [this](const auto& label) { return IsOnDevice(label); });
    End(*state, isAllThere ? "" : std::move(error));
  });
  return operation;
}

std::filesystem::path ContentPacks::FindMade(const std::string& label) const {
  // Any fault hides a made text, so `Faults` works for these labels too.
  if (made_.empty() || !IsInnerName(label) || Faults.contains(label)) return {};
  std::filesystem::path file = made_ / (label + ".json");
  std::error_code none;
  return std::filesystem::is_regular_file(file, none) ? file : std::filesystem::path();
}

void ContentPacks::LoadFile(const std::string& label, StatePointer state, Reader read) {
  if (const std::filesystem::path made = FindMade(label); !made.empty()) {
    answers_.Add([label, made, state, read = std::move(read)] { Read(label, made, state, read); });
    return;
  }
  auto load = [this, label, state, read = std::move(read)](std::string error) {
    // Looked up only now, since the catalog may have been read again during the download.
    const Entry* entry = Find(label);
    if (!entry || !error.empty()) return End(*state, std::move(error));
    Read(label, (IsUsedInPlace(*entry) ? host_ : device_) / entry->Pack / entry->File, state, read);
  };
  // An older copy is loaded as it is, without fetching the newer one.
  if (IsOnDevice(label)) {
    answers_.Add([load = std::move(load)] { load(""); });
  } else {
    Fetch({label}, *state, std::move(load));
  }
}

void ContentPacks::Read(const std::string& label, const std::filesystem::path& file, const StatePointer& state,
                        const Reader& read) {
  Boundary([&] { return file.native(); }, [&] { state->Result = read(file); });
  End(*state, state->Result ? "" : "the content " + label + " can't be read");
}

void ContentPacks::End(ContentOperation::State& state, std::string error) {
  if (state.IsReleased) return;
  state.Status = error.empty() ? ContentStatus::Succeeded : ContentStatus::Failed;
  state.Error = std::move(error);
  if (state.Status == ContentStatus::Failed) state.Result = nullptr;
  // The list is taken out first, because a listener may call `Release`, which clears it during
  // this loop. With the status already set, a `WhenDone` from a listener goes to `Tasks::Later`.
  for (std::function<void()>& listener : std::exchange(state.Listeners, {})) {
    Boundary([] { return std::string("a listener to content"); }, listener);
  }
}

}  // namespace quillon
