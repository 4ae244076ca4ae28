#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "engine/system/storage/SharedText.h"

namespace quillon {

class ValueStore;
class Workers;

/// The small named values that the game remembers from one run to the next. They live in memory; a set costs nothing
/// but the map. What was set reaches the disk with a flush, all of it or nothing, wherever the program may end.
///
/// A value is a number, a number with a fraction, or a text. Reading it as another kind gives the fallback.
class Preferences {
 public:
  /// Remembers nothing beyond its own life, for tests.
  Preferences();
  /// One file, readable by its owner only. A damaged one is put aside under another name; one that can't be read stays,
  /// and is the `Fault` with which the program ends. With workers, no frame waits for the disk.
  explicit Preferences(std::filesystem::path file, Workers* workers = nullptr);
  /// Does not write: a run that ends in order has asked for `WriteNow`.
  ~Preferences();

  int GetInt(std::string_view key, int fallback = 0) const { return Get(key, fallback); }
  float GetFloat(std::string_view key, float fallback = 0) const { return Get(key, fallback); }
  std::string GetString(std::string_view key, std::string fallback = {}) const {
    return Get<SharedText>(key, std::move(fallback)).Words();
  }
  bool HasKey(std::string_view key) const { return values_.find(key) != values_.end(); }

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string value) { Set(key, SharedText(std::move(value))); }
  void DeleteKey(std::string_view key);
  /// Forgets everything, also what was set and never flushed.
  void DeleteAll();

  /// Asks for one write behind the frame, however often it is called in that frame. A moment later all of it survives a
  /// failure of power too.
  void Flush();
  /// For pause and quit: writes all changes at once, past a failure of power too. False, with a warning, if that
  /// failed; they are kept for the next try. False too in a run that will not be remembered.
  bool WriteNow();
  /// The same, but true also if all changes wait beside a file that another program holds: nothing will be lost.
  bool KeepForNextStart();
  /// The frame loop calls this behind everything else in a frame.
  void EndFrame();

  /// Why the file can't be read, and so this run will not be remembered. Empty if all is well.
  const std::string& Fault() const { return fault_; }
  /// A page of the file was damaged, and a value that isn't there may have been lost with it.
  bool HasGaps() const;
  /// Nothing can be written any more: the disk is full to the last byte of the reserve, or lets nobody write. Writing
  /// is tried again with each flush.
  bool IsStuck() const;

  /// How often the game asked for a flush.
  int FlushCount() const { return flushCount_; }

 private:
  using Value = std::variant<int, float, SharedText>;

  template <class T>
  T Get(std::string_view key, T fallback) const {
    auto found = values_.find(key);
    const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : std::move(fallback);
  }
  void Set(std::string_view key, Value value);
  /// What the file doesn't know yet, from now on in the store's hands.
  void HandOver();

  std::map<std::string, Value, std::less<>> values_;
  std::set<std::string, std::less<>> changed_;  ///< keys that the file does not know as they are now
  bool isWiped_ = false;                        ///< the file still holds values from before `DeleteAll`
  bool wantsWrite_ = false;
  int flushCount_ = 0;
  std::shared_ptr<ValueStore> store_;  ///< none in memory
  std::string fault_;
  Workers* workers_ = nullptr;
};

}  // namespace quillon
