#include "engine/system/Preferences.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <optional>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Workers.h"

namespace quillon {
namespace {

using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

/// How often the values have waited beside their file; of two files the one with more is newer.
constexpr std::string_view TurnKey = "preferences_turn";

struct StoreError : std::runtime_error {
  StoreError(int code, const char* what) : std::runtime_error(what), Code(code) {}
  int Code;
};

/// The fault lies in the file. With all others it may well be sound: the disk is full, or won't give it.
bool IsDamage(int code) { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_ERROR; }
bool IsWantOfRoom(int code) { return code == SQLITE_FULL || code == SQLITE_IOERR; }

/// A name beside a file that is still free.
std::filesystem::path NameBeside(const std::filesystem::path& file, std::string_view reason) {
  for (int number = 1;; number++) {
    std::filesystem::path name = JoinText(file.string(), ".", reason, "-", number);
    if (!std::filesystem::exists(name)) return name;
  }
}

/// The library gives its log files the same rights. One that came from a backup may be marked as read-only.
void MakeForOwnerOnly(const std::filesystem::path& file) {
  chmod(file.c_str(), 0600);
  const int made = open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (made >= 0) close(made);  // to close one that is in use would give up its locks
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

bool HasContent(const std::filesystem::path& file) {
  std::error_code failure;
  const std::uintmax_t size = std::filesystem::file_size(file, failure);
  return failure ? failure != std::errc::no_such_file_or_directory : size > 0;
}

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

/// The file: one table of keys and values. Changes come from the main thread, and are written on any.
struct Preferences::Store {
  using Values = decltype(Preferences::values_);

  explicit Store(std::filesystem::path file)
      : File(std::move(file)),
        LogFile(File.string() + "-wal"),
        Refuge(File.string() + ".unsaved"),
        Reserve(File.string() + ".reserve") {}
  Store(const Store&) = delete;
  ~Store() {
    Close();
    if (HasReserve) KeepReserve();
  }

  /// For reading and writing, which needs some room on the disk.
  void Open(int patience = LongPatience) {
    WithRoom([&] { OpenWithRoom(patience); });
  }
  void OpenWithRoom(int patience) {
    std::error_code none;
    std::filesystem::create_directories(File.parent_path(), none);
    MakeForOwnerOnly(File);
    try {
      Check(sqlite3_open_v2(File.c_str(), &Base, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr));
      sqlite3_busy_timeout(Base, patience);
      // With a log beside the file, a write takes a few tenths of a millisecond.
      Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
          "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
      Put = Prepare("INSERT OR REPLACE INTO preferences (key, value) VALUES (?, ?)");
      Remove = Prepare("DELETE FROM preferences WHERE key = ?");
    } catch (...) {
      Close();
      throw;
    }
  }

  /// Reads without writing a byte: who has the file for himself keeps the index of its log in memory.
  void ReadWithoutRoom(Values& values) {
    Close();
    if (!HasContent(File)) return;
    try {
      Check(sqlite3_open_v2(File.c_str(), &Base, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr));
      sqlite3_busy_timeout(Base, LongPatience);
      Run("PRAGMA locking_mode = EXCLUSIVE");
      ReadInto(values);
    } catch (...) {
      Close();
      throw;
    }
    Close();
  }

  /// Another program may keep everybody from reading the file, but not from copying it.
  void ReadCopy(Values& values) const {
    const Store copy(File.string() + ".copy");
    const auto marks = [this] { return std::pair(FileMarks::Of(File), FileMarks::Of(LogFile)); };
    const auto before = marks();
    try {
      copy.RemoveAll();
      for (const char* part : Parts) {
        const std::string from = File.string() + part;
        if (std::filesystem::exists(from)) std::filesystem::copy_file(from, copy.File.string() + part);
      }
      Store(copy.File).ReadWithoutRoom(values);
      if (marks() != before) throw std::runtime_error("another program is writing it");
    } catch (const std::exception& error) {
      copy.RemoveAll();
      throw StoreError(SQLITE_BUSY, error.what());  // whatever is wrong with the copy, the file may be sound
    }
    copy.RemoveAll();
  }

  void Close() {
    sqlite3_finalize(std::exchange(Put, nullptr));
    sqlite3_finalize(std::exchange(Remove, nullptr));
    sqlite3_close(std::exchange(Base, nullptr));
  }

  void Check(int code) {
    if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE)
      throw StoreError(code & 0xff, sqlite3_errmsg(Base));
  }
  void Run(const char* commands) { Check(sqlite3_exec(Base, commands, nullptr, nullptr, nullptr)); }
  sqlite3_stmt* Prepare(const char* command) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(Base, command, -1, &statement, nullptr));
    return statement;
  }
  void Finish(sqlite3_stmt* statement) {
    sqlite3_step(statement);
    Check(sqlite3_reset(statement));
  }

  void ReadInto(Values& values) {
    const Statement rows(Prepare("SELECT key, value FROM preferences"), sqlite3_finalize);
    auto text = [&](int column) {
      auto start = reinterpret_cast<const char*>(sqlite3_column_text(rows.get(), column));
      return std::string(start ? start : "", std::size_t(sqlite3_column_bytes(rows.get(), column)));
    };
    int code;
    while ((code = sqlite3_step(rows.get())) == SQLITE_ROW) {
      switch (sqlite3_column_type(rows.get(), 1)) {
        case SQLITE_INTEGER:
          values[text(0)] = sqlite3_column_int(rows.get(), 1);
          break;
        case SQLITE_FLOAT:
          values[text(0)] = float(sqlite3_column_double(rows.get(), 1));
          break;
        default:  // also what the game never wrote: a damaged value is not an absent one
          values[text(0)] = text(1);
      }
    }
    Check(code);
  }

  void Write(std::string_view key, const std::optional<Value>& value) {
    sqlite3_stmt* statement = value ? Put : Remove;
    auto bindText = [&](int place, std::string_view text) {
      Check(sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC));
    };
    bindText(1, key);
    if (value) {
      if (auto number = std::get_if<int>(&*value)) Check(sqlite3_bind_int(statement, 2, *number));
      if (auto number = std::get_if<float>(&*value)) Check(sqlite3_bind_double(statement, 2, double(*number)));
      if (auto words = std::get_if<std::string>(&*value)) bindText(2, *words);
    }
    Finish(statement);
  }

  /// Should a wipe be a mistake, nothing is lost for good.
  void KeepCopy() {
    const std::filesystem::path copy = NameBeside(File, "before-wipe");
    MakeForOwnerOnly(copy);
    const Statement vacuum(Prepare("VACUUM INTO ?"), sqlite3_finalize);
    try {
      Check(sqlite3_bind_text(vacuum.get(), 1, copy.c_str(), -1, SQLITE_STATIC));
      Finish(vacuum.get());
    } catch (...) {
      std::error_code none;
      std::filesystem::remove(copy, none);
      throw;
    }
  }
  bool HasValues() {
    const Statement any(Prepare("SELECT 1 FROM preferences"), sqlite3_finalize);
    const int code = sqlite3_step(any.get());
    Check(code);
    return code == SQLITE_ROW;
  }

  void Add(Changes changes) {
    std::lock_guard lock(WaitingLock);
    Waiting.Add(std::move(changes));
  }

  /// Writes all that waits, or nothing of it. False, with a warning, if that failed: it goes on waiting then.
  enum class Until { InLog, OnDisk };
  bool WriteWaiting(Until until) {
    std::lock_guard lock(BaseLock);
    if (!IsAsLeft()) LetGo();
    const bool isWritten = !WantsAll && TryToWrite(until);
    if (isWritten && until == Until::OnDisk) Sync();
    Leave();
    return isWritten;
  }

  bool TryToWrite(Until until) {
    Changes changes;
    {
      std::lock_guard waitingLock(WaitingLock);
      std::swap(changes, Waiting);
    }
    if (changes.IsEmpty()) return true;
    try {
      const int patience = until == Until::OnDisk ? LongPatience : ShortPatience;
      if (!Base) Open(patience);
      sqlite3_busy_timeout(Base, patience);
      WithRoom([&] { Write(changes); });
      HasFailed = false;
      if (HasRefuge && Sync()) LeaveRefuge();
      return true;
    } catch (const StoreError& error) {
      WarnOnce(error);
      if (error.Code == SQLITE_READONLY) Close();  // the rights may come back
      if (IsDamage(error.Code)) GiveUp();
      std::lock_guard waitingLock(WaitingLock);
      changes.Add(std::exchange(Waiting, {}));
      Waiting = std::move(changes);
      return false;
    }
  }

  void Write(const Changes& changes) {
    // Once, however many tries the rest takes.
    if (changes.IsWiped && !HasCopy && HasValues()) KeepCopy();
    HasCopy = changes.IsWiped;
    Run("BEGIN IMMEDIATE");
    try {
      if (changes.IsWiped) Run("DELETE FROM preferences");
      for (const auto& [key, value] : changes.Values) Write(key, value);
      Run("COMMIT");
      HasCopy = false;
    } catch (...) {
      sqlite3_exec(Base, "ROLLBACK", nullptr, nullptr, nullptr);
      throw;
    }
  }

  // Others may take the file away while the game runs, or put a backup in its place. The game's values then come back,
  // and a copy of what it found is kept.

  void Leave() { Left = {FileMarks::Of(File), FileMarks::Of(LogFile).Number}; }
  bool IsAsLeft() const { return Left == std::pair(FileMarks::Of(File), FileMarks::Of(LogFile).Number); }

  /// Without a last write: neither the file nor its log need be those that were opened.
  void LetGo() {
    Log::Warning("Somebody has changed or removed ", File.string(), ". The game writes it anew.");
    if (Base) sqlite3_db_config(Base, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    Close();
    std::error_code none;
    if (FileMarks::Of(LogFile).Number == Left.second) std::filesystem::remove(LogFile, none);
    std::filesystem::remove(File.string() + "-shm", none);
    HasCopy = false;
    WantsAll = true;
  }

  void GiveUp() {
    Close();
    try {
      PutAside(File);
      WantsAll = true;
    } catch (const std::filesystem::filesystem_error& error) {
      Log::Warning(error.what());
    }
  }

  // For a disk that is full, some room is kept in a file of its own.

  static constexpr off_t ReserveSize = 1 << 20, ReservePart = ReserveSize / 4;
  /// All of it, or as much as there is.
  void KeepReserve() const {
    const int reserve = open(Reserve.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (reserve < 0) return;
    for (off_t size = ReserveSize; size > 0 && posix_fallocate(reserve, 0, size) != 0;) size -= ReservePart;
    close(reserve);
  }
  /// A part, since others want room too.
  bool GiveReserve() const {
    std::error_code failure;
    const std::uintmax_t size = std::filesystem::file_size(Reserve, failure);
    if (failure || size == 0) return false;
    std::filesystem::resize_file(Reserve, size - std::min<std::uintmax_t>(size, ReservePart), failure);
    return !failure;
  }
  template <class Step>
  void WithRoom(const Step& step) {
    for (bool isFirst = true;; isFirst = false) {
      try {
        return step();
      } catch (const StoreError& error) {
        if (!IsWantOfRoom(error.Code)) throw;
        // Once the file itself has what is in its log, the log begins anew.
        if (isFirst && Sync()) continue;
        if (!GiveReserve()) throw;
        Sync();
      }
    }
  }

  // Another program may hold the file until the game has ended. All values then wait beside it for the next start.

  /// What waits there already stays until the newer values are whole.
  void TakeRefuge(const Values& values) {
    std::lock_guard lock(BaseLock);
    Store fresh(Refuge.string() + ".new");
    fresh.RemoveAll();
    fresh.HasFailed = true;  // which has been said
    fresh.Waiting.Values.insert(values.begin(), values.end());
    const bool isWritten = fresh.WriteWaiting(Until::OnDisk);
    fresh.Close();
    std::error_code failure;
    if (isWritten) std::filesystem::rename(fresh.File, Refuge, failure);
    HasRefuge |= isWritten && !failure;
    fresh.RemoveAll();
  }
  /// None if the file is as new.
  Values ReadRefuge(const Values& inFile) {
    HasRefuge = HasContent(Refuge);
    Values saved;
    try {
      Store(Refuge).ReadWithoutRoom(saved);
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

  void WarnOnce(const StoreError& error) {
    if (std::exchange(HasFailed, true)) return;
    Log::Warning("Can't write the preferences (", error.what(), "). The changes are kept for the next try.");
  }

  /// Waits for the disk, which takes some milliseconds.
  bool Sync() {
    return Base && sqlite3_wal_checkpoint_v2(Base, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr) == SQLITE_OK;
  }

  // In milliseconds, for another program that holds the file. A frame has less time than a start or an end.
  static constexpr int ShortPatience = 200, LongPatience = 1000;

  /// What a file can consist of.
  static constexpr const char* Parts[] = {"", "-wal", "-journal"};
  void RemoveAll() const {
    std::error_code none;
    for (const char* part : Parts) std::filesystem::remove(File.string() + part, none);
  }

  const std::filesystem::path File, LogFile, Refuge, Reserve;
  std::mutex WaitingLock;
  Changes Waiting;
  std::mutex BaseLock;      ///< for the rest
  sqlite3* Base = nullptr;  ///< none while it can't be opened
  sqlite3_stmt* Put = nullptr;
  sqlite3_stmt* Remove = nullptr;
  bool HasFailed = false;
  std::pair<FileMarks, std::uint64_t> Left;  ///< the file, and the number of its log
  bool HasReserve = false;
  bool HasRefuge = false;
  bool HasCopy = false;                ///< of what the file held before the wipe that waits
  std::atomic<bool> WantsAll = false;  ///< changes alone are no use: the file has to be written anew
};

Preferences::Preferences() = default;
Preferences::~Preferences() = default;

Preferences::Preferences(std::filesystem::path file, Workers* workers) : workers_(workers) {
  auto openAndRead = [&] {
    auto store = std::make_shared<Store>(file);
    try {
      values_.clear();
      store->Open();
      store->ReadInto(values_);
    } catch (const StoreError& error) {
      if (IsDamage(error.Code)) throw;
      values_.clear();
      error.Code == SQLITE_BUSY ? store->ReadCopy(values_) : store->ReadWithoutRoom(values_);
      store->WarnOnce(error);
    }
    store->Leave();
    if (Store::Values saved = store->ReadRefuge(values_); !saved.empty()) {
      values_.swap(saved);
      for (const auto* values : {&values_, &saved})
        for (const auto& [key, value] : *values) changed_.insert(key);
      wantsWrite_ = true;
    }
    store->HasReserve = true;
    store->KeepReserve();
    store_ = std::move(store);
  };
  try {
    try {
      openAndRead();
    } catch (const StoreError& error) {
      if (!IsDamage(error.Code)) throw;
      std::filesystem::path aside = PutAside(file);
      Log::Warning("The preferences in ", file.string(), " can't be read (", error.what(), "). They are kept as ",
                   aside.filename().string(), ", and the game starts without them.");
      openAndRead();
    }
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
    if (store_->WriteWaiting(Store::Until::OnDisk)) return true;
    if (!store_->WantsAll) break;
  }
  SetInt(TurnKey, GetInt(TurnKey) + 1);
  HandOver();
  store_->TakeRefuge(values_);
  return false;
}

}  // namespace quillon
