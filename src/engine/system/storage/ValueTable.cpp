#include "engine/system/storage/ValueTable.h"

#include <sqlite3.h>
#include <zlib.h>

#include <memory>
#include <utility>

#include "engine/core/Text.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

constexpr char AllValues[] = "SELECT key, value FROM preferences", SealKey[] = "(seal)";

std::uint32_t SealOf(std::string_view key, const ValueTable::Value& value) {
  uLong sum = 0;
  const auto add = [&sum](const void* bytes, std::size_t size) {
    sum = crc32(sum, static_cast<const Bytef*>(bytes), uInt(size));
  };
  add(key.data(), key.size());
  if (auto number = std::get_if<int>(&value)) add(number, sizeof *number);
  if (auto text = std::get_if<SharedText>(&value)) add(text->Words().c_str(), text->Words().size() + 1);
  if (auto number = std::get_if<float>(&value)) {
    const float positive = *number + 0.f;  // -0 counts as the same value
    add(&positive, sizeof positive);
  }
  return std::uint32_t(sum);
}

int SealOf(const ValueTable::Values& values) {
  std::uint32_t sum = 0;
  for (const auto& [key, value] : values) sum += SealOf(key, value);
  return int(sum);
}

}  // namespace

StoreError StoreError::NoRoom() { return {SQLITE_FULL, "there is no room"}; }
StoreError StoreError::Damage(const char* what) { return {SQLITE_CORRUPT, what}; }

/// For a page behind the end of the file, or one that the disk can't read any more, the library has several names. They
/// change with its version, and with what it was about to do.
bool StoreError::IsDamage() const {
  return Kind() == SQLITE_CORRUPT || Kind() == SQLITE_NOTADB || Kind() == SQLITE_ERROR ||
         Code == SQLITE_IOERR_SHORT_READ || Code == SQLITE_IOERR_CORRUPTFS;
}
bool StoreError::IsWantOfRoom() const { return Kind() == SQLITE_FULL || (Kind() == SQLITE_IOERR && !IsDamage()); }
bool StoreError::IsReadOnly() const { return Kind() == SQLITE_READONLY; }
bool StoreError::IsHeld() const { return Kind() == SQLITE_BUSY || Kind() == SQLITE_LOCKED; }

// Opening and closing.

void ValueTable::Open() {
  const bool isNew = !IsThere();  // until the first `Sync`, it has nothing that could be lost
  // The library gives its log files the same rights. One that came from a backup may be marked as read-only.
  MakeFileForOwner(file_);
  try {
    Connect(file_, SQLITE_OPEN_READWRITE, nullptr);
    if (isNew) Run("PRAGMA synchronous = OFF");
    // With a log beside the file, a write takes a few tenths of a millisecond.
    Run(JoinText("PRAGMA journal_mode = WAL; PRAGMA synchronous = ", patience_ > 0 ? "NORMAL" : "OFF"));
    Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID;"
        "CREATE TABLE IF NOT EXISTS seal (id INTEGER PRIMARY KEY, sum)");
    for (const char* deed : {"INSERT", "UPDATE", "DELETE"})
      Run(JoinText("CREATE TRIGGER IF NOT EXISTS seal_", deed, " AFTER ", deed,
                   " ON preferences BEGIN DELETE FROM seal; END"));
    put_ = Prepare("INSERT OR REPLACE INTO preferences (key, value) VALUES (?, ?)");
    remove_ = Prepare("DELETE FROM preferences WHERE key = ?");
    seal_ = Prepare("INSERT OR REPLACE INTO seal (id, sum) VALUES (1, ?)");
  } catch (...) {
    Abandon();
    throw;
  }
}

void ValueTable::Connect(const std::string& file, int flags, const char* system) {
  Check(sqlite3_open_v2(file.c_str(), &base_, flags | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE, system));
  sqlite3_busy_timeout(base_, patience_);
}

void ValueTable::Close() {
  sqlite3_finalize(std::exchange(put_, nullptr));
  sqlite3_finalize(std::exchange(remove_, nullptr));
  sqlite3_finalize(std::exchange(seal_, nullptr));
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
  // In one statement, so that nobody writes between the values and their seal.
  Check(Collect(HasTable("seal") ? JoinText(AllValues, " UNION ALL SELECT '", SealKey, "', sum FROM seal") : AllValues,
                values));
  if (const auto seal = values.extract(SealKey); seal && seal.mapped() != Value(SealOf(values)))
    throw StoreError::Damage("its values are not all of one time");
  return values;
}

/// Answers what the library said behind the last row.
int ValueTable::Collect(const std::string& query, Values& values) {
  const Statement rows(Prepare(query), sqlite3_finalize);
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
  return code;
}

ValueTable::Values ValueTable::ReadAnew() {
  sqlite3_db_release_memory(base_);
  return Read();
}

template <class Reading>
ValueTable::Values ValueTable::ReadAside(const std::string& file, const Reading& reading) {
  if (!IsThere()) return {};
  try {
    Connect(file, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, "unix-none");  // which knows no locks
    Run("PRAGMA locking_mode = EXCLUSIVE");  // so the index of the log is made anew, in memory
    Values values = reading();
    Abandon();
    return values;
  } catch (...) {
    Abandon();
    throw;
  }
}

/// A start on a full disk gets no further than a file.
ValueTable::Values ValueTable::ReadIfThere() { return HasTable("preferences") ? Read() : Values(); }

ValueTable::Values ValueTable::ReadDisk() {
  return ReadAside(file_, [this] { return ReadIfThere(); });
}

ValueTable::Values ValueTable::ReadWithoutLog() {
  std::string address = "file://";
  for (const char letter : std::filesystem::absolute(file_).string())
    address += letter == '%' ? "%25" : letter == '?' ? "%3f" : letter == '#' ? "%23" : std::string(1, letter);
  return ReadAside(address + "?immutable=1", [this] { return ReadIfThere(); });
}

ValueTable::Values ValueTable::ReadRest() {
  return ReadAside(file_, [this] {
    Values values;
    for (const char* order : {"ASC", "DESC"}) Collect(JoinText(AllValues, " ORDER BY key ", order), values);
    if (HasTable("seal")) Collect(JoinText("SELECT '", SealKey, "', sum FROM seal"), values);
    return values;
  });
}

bool ValueTable::Complete(Values& rest, const Values& older) {
  const auto seal = rest.extract(SealKey);
  const int* sum = seal ? std::get_if<int>(&seal.mapped()) : nullptr;  // it may be damaged itself
  if (!sum) return false;
  std::map<std::string_view, std::uint32_t> changes;  // of the sum, if the older value takes the place of this one
  for (const auto& [key, value] : rest) changes[key] -= SealOf(key, value);
  for (const auto& [key, value] : older) changes[key] += SealOf(key, value);
  // The values of one page are neighbours.
  const std::uint32_t missing = std::uint32_t(*sum) - std::uint32_t(SealOf(rest));
  if (missing == 0) return true;
  for (auto first = changes.begin(); first != changes.end(); ++first) {
    std::uint32_t change = 0;
    for (auto last = first; last != changes.end(); ++last) {
      if ((change += last->second) != missing) continue;
      Values whole(rest.begin(), rest.lower_bound(first->first));
      whole.insert(older.lower_bound(first->first), older.upper_bound(last->first));
      whole.insert(rest.upper_bound(last->first), rest.end());
      rest = std::move(whole);
      return true;
    }
  }
  return false;
}

bool ValueTable::HasTable(const char* name) {
  const Statement table(Prepare(JoinText("SELECT 1 FROM sqlite_schema WHERE name = '", name, "'")), sqlite3_finalize);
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
    Check(sqlite3_bind_int(seal_, 1, SealOf(after)));
    Finish(seal_);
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
  if (auto text = std::get_if<SharedText>(&value)) BindText(put_, 2, text->Words());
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

void ValueTable::Run(const std::string& commands) {
  Check(sqlite3_exec(base_, commands.c_str(), nullptr, nullptr, nullptr));
}

sqlite3_stmt* ValueTable::Prepare(const std::string& command) {
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(base_, command.c_str(), -1, &statement, nullptr));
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
