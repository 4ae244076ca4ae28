#include "engine/system/storage/ValueTable.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <memory>
#include <utility>

namespace quillon {
namespace {

using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

/// The library gives its log files the same rights. One that came from a backup may be marked as read-only.
void MakeForOwnerOnly(const std::filesystem::path& file) {
  chmod(file.c_str(), 0600);
  const int made = open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (made >= 0) close(made);  // to close one that is in use would give up its locks
}

}  // namespace

StoreError StoreError::NoRoom() { return {SQLITE_FULL, "there is no room"}; }

/// The library reports a page behind the end of the file as the one or the other, which changes with its version.
bool StoreError::IsDamage() const {
  return Kind() == SQLITE_CORRUPT || Kind() == SQLITE_NOTADB || Kind() == SQLITE_ERROR ||
         Code == SQLITE_IOERR_SHORT_READ;
}
bool StoreError::IsWantOfRoom() const { return Kind() == SQLITE_FULL || (Kind() == SQLITE_IOERR && !IsDamage()); }
bool StoreError::IsReadOnly() const { return Kind() == SQLITE_READONLY; }
bool StoreError::IsHeld() const { return Kind() == SQLITE_BUSY || Kind() == SQLITE_LOCKED; }

// Opening and closing.

void ValueTable::Open() {
  std::error_code none;
  std::filesystem::create_directories(file_.parent_path(), none);
  MakeForOwnerOnly(file_);
  try {
    Connect(SQLITE_OPEN_READWRITE, nullptr);
    // With a log beside the file, a write takes a few tenths of a millisecond.
    Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
        "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    put_ = Prepare("INSERT OR REPLACE INTO preferences (key, value) VALUES (?, ?)");
    remove_ = Prepare("DELETE FROM preferences WHERE key = ?");
  } catch (...) {
    Abandon();
    throw;
  }
}

void ValueTable::Connect(int flags, const char* system) {
  Check(sqlite3_open_v2(file_.c_str(), &base_, flags | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE, system));
  sqlite3_busy_timeout(base_, patience_);
}

void ValueTable::Close() {
  sqlite3_finalize(std::exchange(put_, nullptr));
  sqlite3_finalize(std::exchange(remove_, nullptr));
  sqlite3_close(std::exchange(base_, nullptr));
}

void ValueTable::Abandon() {
  if (base_) sqlite3_db_config(base_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
  Close();
}

void ValueTable::SetPatience(int milliseconds) {
  patience_ = milliseconds;
  if (base_) sqlite3_busy_timeout(base_, patience_);
}

// Reading.

ValueTable::Values ValueTable::Read() {
  Values values;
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
  return values;
}

ValueTable::Values ValueTable::ReadAnew() {
  sqlite3_db_release_memory(base_);
  return Read();
}

ValueTable::Values ValueTable::ReadDisk() {
  if (!IsThere()) return {};
  try {
    Connect(SQLITE_OPEN_READONLY, "unix-none");      // which knows no locks
    Run("PRAGMA locking_mode = EXCLUSIVE");          // so the index of the log is made anew, in memory
    Values values = HasTable() ? Read() : Values();  // a start on a full disk gets no further than a file
    Abandon();
    return values;
  } catch (...) {
    Abandon();
    throw;
  }
}

bool ValueTable::HasTable() {
  const Statement table(Prepare("SELECT 1 FROM sqlite_schema WHERE name = 'preferences'"), sqlite3_finalize);
  const int code = sqlite3_step(table.get());
  Check(code);
  return code == SQLITE_ROW;
}

// Writing.

void ValueTable::WriteChanges(const Values& before, const Values& after) {
  Run("BEGIN IMMEDIATE");
  try {
    for (const auto& [key, value] : before)
      if (!after.contains(key)) Delete(key);
    for (const auto& [key, value] : after)
      if (auto old = before.find(key); old == before.end() || old->second != value) Put(key, value);
    Run("COMMIT");
  } catch (...) {
    sqlite3_exec(base_, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

void ValueTable::Delete(std::string_view key) {
  BindText(remove_, 1, key);
  Finish(remove_);
}

void ValueTable::Put(std::string_view key, const Value& value) {
  BindText(put_, 1, key);
  if (auto number = std::get_if<int>(&value)) Check(sqlite3_bind_int(put_, 2, *number));
  if (auto number = std::get_if<float>(&value)) Check(sqlite3_bind_double(put_, 2, double(*number)));
  if (auto words = std::get_if<std::string>(&value)) BindText(put_, 2, *words);
  Finish(put_);
}

bool ValueTable::Sync() {
  return base_ && sqlite3_wal_checkpoint_v2(base_, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr) == SQLITE_OK;
}

// The file, with its log.

bool ValueTable::IsThere() const {
  std::error_code failure;
  const std::uintmax_t size = std::filesystem::file_size(file_, failure);
  return failure ? failure != std::errc::no_such_file_or_directory : size > 0;
}

void ValueTable::MoveTo(const std::filesystem::path& file) const {
  for (const char* part : {"", "-wal", "-journal"}) {
    const std::string from = file_.string() + part;
    if (std::filesystem::exists(from)) std::filesystem::rename(from, file.string() + part);
  }
  Remove();  // the index of the log
}

void ValueTable::Remove() const {
  std::error_code none;
  for (const char* part : {"", "-wal", "-journal", "-shm"}) std::filesystem::remove(file_.string() + part, none);
}

// The library.

void ValueTable::Check(int code) const {
  if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE) throw StoreError(code, sqlite3_errmsg(base_));
}

void ValueTable::Run(const char* commands) { Check(sqlite3_exec(base_, commands, nullptr, nullptr, nullptr)); }

sqlite3_stmt* ValueTable::Prepare(const char* command) {
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(base_, command, -1, &statement, nullptr));
  return statement;
}

void ValueTable::BindText(sqlite3_stmt* statement, int place, std::string_view text) {
  Check(sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC));
}

void ValueTable::Finish(sqlite3_stmt* statement) {
  sqlite3_step(statement);
  Check(sqlite3_reset(statement));
}

}  // namespace quillon
