#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace quillon {

struct StoreError : std::runtime_error {
  StoreError(int code, const char* what) : std::runtime_error(what), Code(code) {}
  static StoreError Busy(const char* what);

  /// The fault lies in the file. With all others it may well be sound: the disk is full, or won't give it.
  bool IsDamage() const;
  bool IsWantOfRoom() const;
  /// Another program holds the file.
  bool IsBusy() const;
  bool IsReadOnly() const;

  int Code;  ///< of the library
};

/// Named values in a file: one SQLite table. Whatever can't be done throws a `StoreError`.
class ValueTable {
 public:
  using Value = std::variant<int, float, std::string>;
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
  /// How long to wait for another program that holds the file, in milliseconds.
  static constexpr int ShortPatience = 200, LongPatience = 1000;
  void SetPatience(int milliseconds);

  void ReadInto(Values& values);
  /// From the disk, whatever the library still remembers.
  void ReadAnew(Values& values);
  /// Opens the file only for this, if there is one, and reads it without writing a byte.
  void ReadWithoutRoom(Values& values);
  bool HasValues();

  /// All that the steps write, or nothing of it.
  void WriteTogether(const std::function<void()>& steps);
  /// No value deletes the key.
  void Write(std::string_view key, const std::optional<Value>& value);
  void DeleteAll();
  /// What was written until now survives a failure of power too. That takes some milliseconds.
  bool Sync();
  void CopyTo(const std::filesystem::path& copy);

  // Its files.
  bool HasContent() const;
  /// As they are, even if another program keeps everybody from reading them.
  void CopyFiles(const ValueTable& copy) const;
  void RemoveFiles() const;

 private:
  void Connect();
  void Check(int code) const;
  void Run(const char* commands);
  sqlite3_stmt* Prepare(const char* command);
  void Finish(sqlite3_stmt* statement);

  const std::filesystem::path file_;
  int patience_ = LongPatience;
  sqlite3* base_ = nullptr;
  sqlite3_stmt* put_ = nullptr;
  sqlite3_stmt* remove_ = nullptr;
};

}  // namespace quillon
