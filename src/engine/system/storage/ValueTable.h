#pragma once
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "engine/system/storage/SharedText.h"

struct sqlite3;
struct sqlite3_stmt;

namespace quillon {

struct StoreError : std::runtime_error {
  StoreError(int code, const char* what) : std::runtime_error(what), Code(code) {}
  static StoreError NoRoom();
  static StoreError Damage(const char* what);

  /// The fault lies in the file. With all others it may well be sound: the disk is full, or won't give it.
  bool IsDamage() const;
  bool IsWantOfRoom() const;
  bool IsReadOnly() const;
  /// Another program has the file for the moment.
  bool IsHeld() const;

  int Kind() const { return Code & 0xff; }

  int Code;  ///< of the library, with all that it says of the reason
};

/// Named values in a file: one SQLite table. Whatever can't be done throws a `StoreError`.
///
/// A second table has the seal, a sum over all of them. It tells whether they are of one time, which they aren't if a
/// page is damaged, or if the log belongs to another file. Whoever else writes them breaks the seal, and is trusted.
class ValueTable {
 public:
  using Value = std::variant<int, float, SharedText>;
  using Values = std::map<std::string, Value, std::less<>>;

  explicit ValueTable(std::filesystem::path file) : file_(std::move(file)) {}
  ValueTable(const ValueTable&) = delete;
  ~ValueTable() { Close(); }

  /// For reading and writing, which needs some room on the disk. Only its owner can read a file that this makes.
  void Open();
  bool IsOpen() const { return base_ != nullptr; }
  void Close();
  /// Closes it without a last write: neither the file nor its log need be those that were opened.
  void Abandon();
  /// How long to wait for another program that holds the file, in milliseconds. With 0, nobody waits for the disk
  /// either.
  static constexpr int ShortPatience = 200, LongPatience = 1000;
  void SetPatience(int milliseconds);

  Values Read();
  /// From the disk, whatever the library still remembers.
  Values ReadAnew();
  // From here on without writing a byte, also if another program holds the file, and whatever that program remembers of
  // it. Only while the file is closed here.
  /// What the next start would find.
  Values ReadDisk();
  /// The same if there were no log.
  Values ReadWithoutLog();
  /// All that can be read of a damaged file, from both ends, and its seal.
  Values ReadRest();
  /// Fills the gaps with values that have stayed as they were in an older copy. False if the seal doesn't prove that:
  /// then nothing is changed, except that the seal is gone.
  static bool Complete(Values& rest, const Values& older);

  /// Makes the old values in the file into the new ones, wholly or not at all.
  void WriteChanges(const Values& before, const Values& after);
  /// What was written until now survives a failure of power too. That takes some milliseconds.
  bool Sync();

  // The file, with its log.
  bool IsThere() const;
  void MoveTo(const std::filesystem::path& file) const;
  void Remove() const;

 private:
  void Connect(const std::string& file, int flags, const char* system);
  template <class Reading>
  Values ReadAside(const std::string& file, const Reading& reading);
  Values ReadIfThere();
  bool HasTable(const char* name);
  int Collect(const std::string& query, Values& values);
  void Check(int code) const;
  void Run(const std::string& commands);
  void Delete(std::string_view key);
  void Put(std::string_view key, const Value& value);
  void BindText(sqlite3_stmt* statement, int place, std::string_view text);
  sqlite3_stmt* Prepare(const std::string& command);
  void Finish(sqlite3_stmt* statement);

  const std::filesystem::path file_;
  int patience_ = LongPatience;
  sqlite3* base_ = nullptr;
  sqlite3_stmt* put_ = nullptr;
  sqlite3_stmt* remove_ = nullptr;
  sqlite3_stmt* seal_ = nullptr;
};

}  // namespace quillon
