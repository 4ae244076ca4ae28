#include "engine/system/Preferences.h"

#include <sys/stat.h>

#include <atomic>
#include <mutex>
#include <optional>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Workers.h"
#include "engine/system/storage/DiskReserve.h"
#include "engine/system/storage/ValueTable.h"

namespace quillon {
namespace {

/// How often the values have waited beside their file; of two files the one with more is newer.
constexpr std::string_view TurnKey = "preferences_turn";

/// A name beside a file that is still free.
std::filesystem::path NameBeside(const std::filesystem::path& file, std::string_view reason) {
  for (int number = 1;; number++) {
    std::filesystem::path name = JoinText(file.string(), ".", reason, "-", number);
    if (!std::filesystem::exists(name)) return name;
  }
}

/// By what a file is known again.
struct FileMarks {
  std::uint64_t Number = 0;  ///< 0: there is none
  std::int64_t Size = 0, Seconds = 0, Nanoseconds = 0;

  static FileMarks Of(const std::filesystem::path& file) {
    struct stat facts;
    if (stat(file.c_str(), &facts) != 0) return {};
    return {facts.st_ino, facts.st_size, facts.st_mtim.tv_sec, facts.st_mtim.tv_nsec};
  }
  bool operator==(const FileMarks&) const = default;
};

/// Gives a file and its log another name, and returns that name.
std::filesystem::path PutAside(const std::filesystem::path& file) {
  const std::filesystem::path aside = NameBeside(file, "unreadable");
  std::filesystem::rename(file, aside);
  // The newest changes may stand in the log alone.
  std::error_code none;
  std::filesystem::rename(file.string() + "-wal", aside.string() + "-wal", none);
  std::filesystem::remove(file.string() + "-shm", none);
  return aside;
}

}  // namespace

/// What was set since the last write; no value stands for a key that was deleted.
struct Preferences::Changes {
  void Add(Changes newer) {
    if (newer.IsWiped) *this = {};
    IsWiped |= newer.IsWiped;
    for (auto& [key, value] : newer.Values) Values.insert_or_assign(key, std::move(value));
  }
  bool IsEmpty() const { return !IsWiped && Values.empty(); }

  bool IsWiped = false;  ///< whatever the file holds goes, before these values come
  std::map<std::string, std::optional<Value>> Values;
};

/// Keeps the values in their file, whatever happens to that file meanwhile. Changes come from the main thread, and are
/// written on any.
struct Preferences::Store {
  using Values = ValueTable::Values;

  explicit Store(std::filesystem::path file)
      : File(std::move(file)),
        LogFile(File.string() + "-wal"),
        Refuge(File.string() + ".unsaved"),
        Table(File),
        Reserve(File.string() + ".reserve") {}
  Store(const Store&) = delete;
  ~Store() {
    Table.Close();
    if (HasReserve) Reserve.Keep();
  }

  // Reading, at the start.

  /// A file that is damaged is put aside, and a new one begun.
  static std::shared_ptr<Store> OpenOrReplace(const std::filesystem::path& file, Values& values) {
    auto store = std::make_shared<Store>(file);
    try {
      values = store->ReadAll();
    } catch (const StoreError& error) {
      if (!error.IsDamage()) throw;
      store.reset();
      const std::filesystem::path aside = PutAside(file);
      Log::Warning("The preferences in ", file.string(), " can't be read (", error.what(), "). They are kept as ",
                   aside.filename().string(), ", and the game starts without them.");
      store = std::make_shared<Store>(file);
      values = store->ReadAll();
    }
    return store;
  }

  Values ReadAll() {
    Values values;
    try {
      Open();
      Table.ReadInto(values);
    } catch (const StoreError& error) {
      if (error.IsDamage()) throw;
      values.clear();
      error.IsBusy() ? ReadCopy(values) : Table.ReadWithoutRoom(values);
      WarnOnce(error);
    }
    Leave();
    Written = values;
    return values;
  }

  /// Another program may keep everybody from reading the file, but not from copying it.
  void ReadCopy(Values& values) const {
    ValueTable copy(File.string() + ".copy");
    const auto before = Marks();
    try {
      Table.CopyFiles(copy);
      copy.ReadWithoutRoom(values);
      if (Marks() != before) throw std::runtime_error("another program is writing it");
    } catch (const std::exception& error) {
      copy.RemoveFiles();
      throw StoreError::Busy(error.what());  // whatever is wrong with the copy, the file may be sound
    }
    copy.RemoveFiles();
  }

  // Writing.

  void Add(Changes changes) {
    std::lock_guard lock(WaitingLock);
    Waiting.Add(std::move(changes));
  }

  /// Writes all that waits, or nothing of it. False, with a warning, if that failed: it goes on waiting then.
  enum class Until { InLog, OnDisk };
  bool WriteWaiting(Until until) {
    std::lock_guard lock(TableLock);
    if (!IsAsLeft()) LetGo();
    const bool isWritten = !WantsAll && TryToWrite(until);
    if (isWritten && until == Until::OnDisk) Table.Sync();
    const auto now = Marks();
    if (Table.IsOpen() && !IsSameFile(now)) {  // somebody was quicker than the write
      LetGo();
      return false;
    }
    Left = now;
    return isWritten;
  }

  /// Whether what was written can be read. Somebody may have written over it meanwhile.
  bool IsReadBack() {
    std::lock_guard lock(TableLock);
    if (!Table.IsOpen()) return true;  // there was nothing to write
    const std::optional<bool> isWhole = HoldsAll();
    // A file may be so damaged that nobody notices before it is written.
    if (isWhole == false) IsAnew ? GiveUp() : LetGo();
    return isWhole == true;
  }

  /// None if another program keeps everybody from reading the file.
  std::optional<bool> HoldsAll() {
    try {
      Values stored;
      Table.ReadAnew(stored);
      return stored == Written;
    } catch (const StoreError& error) {
      return error.IsBusy() ? std::nullopt : std::optional(false);
    }
  }

  bool TryToWrite(Until until) {
    Changes changes;
    {
      std::lock_guard waitingLock(WaitingLock);
      std::swap(changes, Waiting);
    }
    if (changes.IsEmpty()) return true;
    try {
      // A frame has less time than a start or an end.
      Table.SetPatience(until == Until::OnDisk ? ValueTable::LongPatience : ValueTable::ShortPatience);
      if (!Table.IsOpen()) Open();
      WithRoom([&] { Write(changes); });
      HasFailed = false;
      if (HasRefuge && Table.Sync()) LeaveRefuge();
      return true;
    } catch (const StoreError& error) {
      WarnOnce(error);
      if (error.IsReadOnly()) Table.Close();  // the rights may come back
      if (error.IsDamage()) GiveUp();
      std::lock_guard waitingLock(WaitingLock);
      changes.Add(std::exchange(Waiting, {}));
      Waiting = std::move(changes);
      return false;
    }
  }

  void Write(const Changes& changes) {
    // Should a wipe be a mistake, nothing is lost for good. One copy is enough, however many tries the rest takes.
    if (changes.IsWiped && !HasCopy && Table.HasValues()) Table.CopyTo(NameBeside(File, "before-wipe"));
    HasCopy = changes.IsWiped;
    Table.WriteTogether([&] {
      if (changes.IsWiped) Table.DeleteAll();
      for (const auto& [key, value] : changes.Values) Table.Write(key, value);
    });
    HasCopy = false;
    IsAnew = changes.IsWiped;
    if (IsAnew) Written.clear();
    for (const auto& [key, value] : changes.Values) {
      if (value) Written.insert_or_assign(key, *value);
      if (!value) Written.erase(key);
    }
  }

  void WarnOnce(const StoreError& error) {
    if (std::exchange(HasFailed, true)) return;
    Log::Warning("Can't write the preferences (", error.what(), "). The changes are kept for the next try.");
  }

  // The disk may be full.

  void Open() {
    WithRoom([this] { Table.Open(); });
    Leave();
  }

  template <class Step>
  void WithRoom(const Step& step) {
    for (bool isFirst = true;; isFirst = false) {
      try {
        return step();
      } catch (const StoreError& error) {
        if (!error.IsWantOfRoom()) throw;
        // Once the file itself has what is in its log, the log begins anew.
        if (isFirst && Table.Sync()) continue;
        if (!Reserve.Give()) throw;
        Table.Sync();
      }
    }
  }

  // Others may take the file away while the game runs, or put a backup in its place. The game's values then come back,
  // and a copy of what it found is kept.

  std::pair<FileMarks, FileMarks> Marks() const { return {FileMarks::Of(File), FileMarks::Of(LogFile)}; }
  void Leave() { Left = Marks(); }
  /// Another program that reads the file may also move into it what the log holds.
  bool IsAsLeft() {
    const auto now = Marks();
    if (now == Left) return true;
    const bool isLogAsLeft = Table.IsOpen() && IsSameFile(now) && now.second == Left.second;
    return isLogAsLeft && HoldsAll().value_or(true);
  }
  bool IsSameFile(const std::pair<FileMarks, FileMarks>& now) const {
    return now.first.Number == Left.first.Number && now.second.Number == Left.second.Number;
  }

  void LetGo() {
    Log::Warning("Somebody has changed or removed ", File.string(), ". The game writes it anew.");
    Table.Abandon();
    std::error_code none;
    if (FileMarks::Of(LogFile).Number == Left.second.Number) std::filesystem::remove(LogFile, none);
    std::filesystem::remove(File.string() + "-shm", none);
    MoveToNewFile();
    Leave();
    HasCopy = false;
    WantsAll = true;
  }

  /// Whoever still has the old log open will write it into the old file.
  void MoveToNewFile() const {
    const std::string copy = File.string() + ".copy";
    std::error_code failure;
    std::filesystem::copy_file(File, copy, std::filesystem::copy_options::overwrite_existing, failure);
    if (!failure) std::filesystem::rename(copy, File, failure);
    if (failure) std::filesystem::remove(copy, failure);
  }

  void GiveUp() {
    Table.Close();
    try {
      PutAside(File);
      WantsAll = true;
    } catch (const std::filesystem::filesystem_error& error) {
      Log::Warning(error.what());
    }
    Leave();
  }

  // Another program may hold the file until the game has ended. All values then wait beside it for the next start.

  /// What waits there already stays until the newer values are whole.
  void TakeRefuge(const Values& values) {
    std::lock_guard lock(TableLock);
    Store fresh(Refuge.string() + ".new");
    fresh.Table.RemoveFiles();
    fresh.HasFailed = true;  // which has been said
    fresh.Waiting.Values.insert(values.begin(), values.end());
    const bool isWritten = fresh.WriteWaiting(Until::OnDisk);
    fresh.Table.Close();
    std::error_code failure;
    if (isWritten) std::filesystem::rename(fresh.File, Refuge, failure);
    HasRefuge |= isWritten && !failure;
    fresh.Table.RemoveFiles();
  }
  /// None if the file is as new.
  Values ReadRefuge(const Values& inFile) {
    ValueTable refuge(Refuge);
    HasRefuge = refuge.HasContent();
    Values saved;
    try {
      refuge.ReadWithoutRoom(saved);
    } catch (const StoreError& error) {
      Log::Warning("Can't read ", Refuge.string(), " (", error.what(), ").");
      return {};
    }
    // Somebody who copies files may bring back one that has had its time.
    return TurnOf(saved) > TurnOf(inFile) ? saved : Values();
  }
  void LeaveRefuge() {
    std::error_code none;
    std::filesystem::remove(Refuge, none);
    HasRefuge = false;
  }
  static int TurnOf(const Values& values) {
    const auto turn = values.find(TurnKey);
    const int* number = turn == values.end() ? nullptr : std::get_if<int>(&turn->second);
    return number ? *number : 0;
  }

  const std::filesystem::path File, LogFile, Refuge;
  std::mutex WaitingLock;
  Changes Waiting;
  std::mutex TableLock;  ///< for the rest
  ValueTable Table;
  Values Written;       ///< all that the file should hold
  bool IsAnew = false;  ///< all of that came with the last write
  DiskReserve Reserve;
  bool HasReserve = false;
  bool HasFailed = false;
  std::pair<FileMarks, FileMarks> Left;  ///< the file and its log, as the game last saw them
  bool HasRefuge = false;
  bool HasCopy = false;                ///< of what the file held before the wipe that waits
  std::atomic<bool> WantsAll = false;  ///< changes alone are no use: the file has to be written anew
};

Preferences::Preferences() = default;
Preferences::~Preferences() = default;

Preferences::Preferences(std::filesystem::path file, Workers* workers) : workers_(workers) {
  try {
    std::shared_ptr<Store> store = Store::OpenOrReplace(file, values_);
    if (Store::Values saved = store->ReadRefuge(values_); !saved.empty()) {
      values_.swap(saved);
      for (const auto* values : {&values_, &saved})
        for (const auto& [key, value] : *values) changed_.insert(key);
      wantsWrite_ = true;
    }
    store->HasReserve = true;
    store->Reserve.Keep();
    store_ = std::move(store);
  } catch (const std::exception& error) {
    // This run doesn't know the player whom the file may hold, so it must never write over him.
    values_.clear();
    fault_ = JoinText(file.string(), ": ", error.what());
    Log::Warning("The preferences can't be read, and this run will not be remembered. ", fault_);
  }
}

void Preferences::Set(std::string_view key, Value value) {
  auto found = values_.find(key);
  if (found == values_.end()) {
    values_.emplace(key, std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    return;
  }
  if (changed_.find(key) == changed_.end()) changed_.emplace(key);
}

void Preferences::DeleteKey(std::string_view key) {
  auto found = values_.find(key);
  if (found == values_.end()) return;
  changed_.emplace(key);
  values_.erase(found);
}

void Preferences::DeleteAll() {
  const int turn = GetInt(TurnKey);
  values_.clear();
  changed_.clear();
  isWiped_ = true;
  if (turn) SetInt(TurnKey, turn);
}

void Preferences::Flush() {
  ++flushCount_;
  wantsWrite_ = true;
}

void Preferences::HandOver() {
  wantsWrite_ = false;
  const bool wantsAll = store_ && store_->WantsAll;
  Changes changes{.IsWiped = std::exchange(isWiped_, false) || wantsAll};
  for (const std::string& key : std::exchange(changed_, {})) {
    auto found = values_.find(key);
    changes.Values.emplace(key, found == values_.end() ? std::nullopt : std::optional(found->second));
  }
  if (!store_) return;
  if (wantsAll) changes.Values.insert(values_.begin(), values_.end());
  store_->Add(std::move(changes));
  if (wantsAll) store_->WantsAll = false;
}

void Preferences::EndFrame() {
  if (!wantsWrite_ && !(store_ && store_->WantsAll)) return;
  HandOver();
  if (!store_) return;
  auto write = [store = store_] { return store->WriteWaiting(Store::Until::InLog); };
  workers_ ? workers_->Run(write, [](std::future<bool>) {}) : void(write());
}

bool Preferences::WriteNow() {
  HandOver();
  if (!store_) return fault_.empty();
  for (int tries = 3; tries > 0; --tries, HandOver()) {
    if (store_->WriteWaiting(Store::Until::OnDisk) && store_->IsReadBack()) return true;
    if (!store_->WantsAll) break;
  }
  SetInt(TurnKey, GetInt(TurnKey) + 1);
  HandOver();
  store_->TakeRefuge(values_);
  return false;
}

}  // namespace quillon
