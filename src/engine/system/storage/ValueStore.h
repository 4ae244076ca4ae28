#pragma once
#include <atomic>
#include <chrono>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <utility>

#include "engine/system/storage/DiskReserve.h"
#include "engine/system/storage/ValueTable.h"

namespace quillon {

/// Keeps values in a file, whatever other programs do with that file meanwhile.
///
/// All rests on one question, `IsKept`: would the next start find what was written? It is answered by reading the disk,
/// whenever somebody else has touched the file, and before a write is called safe. If the answer is no, a new file with
/// all values takes the place of the old one, which is kept under another name.
///
/// Changes come from the main thread, and are written on any.
class ValueStore {
 public:
  using Values = ValueTable::Values;
  /// No value stands for a key that was deleted.
  using Changes = std::map<std::string, std::optional<ValueTable::Value>>;

  /// Reads the file. One that is damaged is put aside, and a new one begun with its copy, or with what is left of it;
  /// one that can't be read throws.
  explicit ValueStore(std::filesystem::path file);
  ValueStore(const ValueStore&) = delete;
  ~ValueStore();

  /// Whether a store that is made now will wait for the disk, and for another program that holds the file.
  static inline bool ArePatient = true;

  /// All that the file should hold.
  Values Wanted();
  /// Another program held the file when the last run ended, so it may be older than the values.
  bool HasRefuge() const { return hasRefuge_; }
  /// The file was damaged, now or once, there was no copy, and some of the values may be lost.
  bool HasGaps() const { return hasGaps_; }
  /// The last write failed, and not just because another program has the file for the moment.
  bool IsStuck() const { return isStuck_; }

  /// For the next write. A wipe comes before the changes; should it be a mistake, the old file is kept.
  void Add(const Changes& changes, bool isWipe);
  /// Writes all that was added, or nothing of it, and waits for the disk. False, with a warning, if that failed: it is
  /// kept for the next try.
  bool Write();
  /// The same, and makes sure of it. What can't be written waits beside the file for the next start.
  bool WriteSafely();
  /// So it did the last time. If not, all that was added since the last write would be lost.
  bool WaitsBesideFile() const { return waitsBesideFile_; }
  /// Copies all that is written, for the day when a page of the file is damaged. That takes some milliseconds. Nothing
  /// is done while the last copy is younger than this.
  void KeepCopy(std::chrono::seconds age = {});
  /// How old a copy may grow in a run that is never paused, and in the end killed.
  static inline std::chrono::seconds LongestCopyAge{60};

 private:
  /// By what the file and its log are known again.
  struct FileMarks {
    static FileMarks Of(const std::filesystem::path& file);
    bool operator==(const FileMarks&) const = default;
    std::uint64_t Number = 0;  ///< 0: there is none
    std::int64_t Size = 0, Seconds = 0, Nanoseconds = 0;
  };
  struct Marks {
    bool operator==(const Marks&) const = default;
    bool AreOfSameFiles(const Marks& other) const {
      return File.Number == other.File.Number && Log.Number == other.Log.Number && IndexNumber == other.IndexNumber;
    }
    FileMarks File, Log;
    std::uint64_t IndexNumber = 0;  ///< of the log's index, which all programs share
  };
  Marks MarksNow() const;

  void ReadSoundPart();
  bool HasForeignLog();
  Values ReadRest(const StoreError& damage);
  void ReadFile();
  void Open();
  void ReadRefuge();

  bool IsKept();
  std::optional<Values> ReadAnew();
  std::optional<Values> ReadDisk(Marks& marks);

  bool WriteWithin(int patience);
  bool Update();
  bool Replace();
  std::optional<Values> TakeRefuge();
  void LeaveRefuge();
  template <class Step>
  void WithRoom(const Step& step);
  void WarnOnce(const StoreError& error);

  const bool isPatient_ = ArePatient;

  std::mutex wantedLock_;
  Values wanted_;
  std::atomic<bool> wantsNewFile_ = false;
  std::atomic<bool> isStuck_ = false;
  std::atomic<bool> waitsBesideFile_ = false;

  std::mutex fileLock_;  ///< for the rest
  const std::filesystem::path file_, log_, refuge_, copy_;
  ValueTable table_;
  Values stored_;  ///< what the file holds, unless somebody else has touched it
  Marks left_;     ///< how it looked then
  DiskReserve reserve_;
  bool hasRefuge_ = false, hasFailed_ = false;
  bool isDamaged_ = false;  ///< what lies there is, and waits to be replaced
  bool hasGaps_ = false;
  bool isCopyOld_ = false;
  std::mutex copyLock_;  ///< comes before the file's
  std::chrono::steady_clock::time_point copied_ = std::chrono::steady_clock::now();
};

}  // namespace quillon
