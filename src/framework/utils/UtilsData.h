#pragma once
#include <cstdint>
#include <exception>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/ClassState.h"
#include "framework/utils/AnyRecord.h"

namespace quillon {

/// How every record of the game becomes one text among the preferences, and comes back.
///
/// Such a text is the record's JSON, packed as a raw DEFLATE stream and written in Base64. Old versions of the game
/// wrote the JSON itself, which is still read.
class UtilsData {
 public:
  static constexpr std::string_view KeyFirstSceneLoadTime = "first_scene_load_time";
  static constexpr std::string_view AreTermsAccepted = "are_terms_accepted";  ///< nobody needs it
  // Where the debug panel keeps how far it has moved the clocks.
  static constexpr std::string_view KeyLocalDateOffset = "mv_local_date_offset";
  static constexpr std::string_view KeyRemoteDateOffset = "mv_remote_date_offset";

  // Packing, on any thread.
  static std::string GzipCompress(std::string_view text);
  /// Throws a FormatError for what isn't Base64, and a runtime_error for what can't be unpacked.
  static std::string GzipDecompress(std::string_view base64);

  // JSON. A missing record is an error.
  /// Tries a few times before it throws; on any thread.
  static std::string ForceSerializeToJson(const AnyRecord& record);
  /// The same, but an empty text, with a warning, for a record that can't be written. Nothing in this game calls it.
  static std::string GetJsonString(const AnyRecord& record);
  /// None for a text that can't be read, which is logged unless told otherwise.
  template <class T>
  static std::optional<T> DeserializeJson(std::string_view text, bool enableLog = true) {
    return Make<T>([&](const TypeInfo& type, void* record) { return Deserialize(text, enableLog, type, record); });
  }

  // Records among the preferences.
  /// None for an absent record, and for one that can't be read: `HasKey` tells the two apart. Throws for a text of
  /// neither form. What can't be read is kept under another name, so that a new record may take its place.
  template <class T>
  static std::optional<T> Load(std::string_view key) {
    return Make<T>([&](const TypeInfo& type, void* record) { return Load(key, type, record); });
  }
  /// Where the text of a damaged record is kept.
  static std::string KeyOfDamaged(std::string_view key) { return std::string(key) + "_damaged"; }

  using Records = std::vector<std::pair<std::string, AnyRecord>>;
  /// Saves a record soon. It is read before this returns.
  static void SaveObject(std::string_view key, const AnyRecord& record);
  static void AsyncSaveMap(const Records& records, bool skipDiskWrite);
  /// Nothing in this game calls it by this name.
  static void SaveObjectMap(const Records& records, bool skipDiskWrite) { AsyncSaveMap(records, skipDiskWrite); }

  using SavedTexts = std::vector<std::pair<std::string, std::string>>;
  /// Stores what a save job made, but nothing of a failed one, and nothing that is older than what is stored: jobs may
  /// end in any order. `stamp` is when the job's records were read.
  static void ProcessSaveReturn(std::exception_ptr error, const SavedTexts& texts, std::int64_t stamp,
                                bool skipDiskWrite);
  /// The stamp of the last text that this run has stored under each key.
  static inline ClassState<std::map<std::string, std::int64_t, std::less<>>> AsyncWroteTime;

  /// Notes how long this session has lasted so far.
  static void SaveSessionTime();

  // Plain values. They reach the disk with the next flush.
  static bool HasKey(std::string_view key);
  static std::int32_t GetInt(std::string_view key);
  static void SaveInt(std::string_view key, std::int32_t value);
  static std::string LoadString(std::string_view key);
  static void SaveString(std::string_view key, std::string value);

  // Texts that were shipped with the game.
  /// With or without ".json" at its end; none if there is no such text.
  static std::optional<std::string> ReadFile(std::string_view fileName, std::string_view folder = {});
  template <class T>
  static std::optional<T> ReadAndDeserializeJson(std::string_view fileName, std::string_view folder = {}) {
    return DeserializeJson<T>(ReadFile(fileName, folder).value_or(""));
  }
  /// For the level editor: gives such a text new content. False, with a warning, if it can't be written.
  static bool WriteFile(std::string_view fileName, std::string_view text, std::string_view folder = {});

  // Nothing in this game calls these.
  template <class T>
  static std::optional<T> LoadFromFile(std::string_view path) {
    return Make<T>([&](const TypeInfo& type, void* record) { return LoadFromFile(path, type, record); });
  }
  static std::optional<std::string> LoadTxtFile(std::string_view path);
  static void CopyToClipboard(const std::string& text);

 private:
  /// A new record if `read` could fill it.
  template <class T, class Read>
  static std::optional<T> Make(const Read& read) {
    std::optional<T> record(std::in_place);
    if (!read(TypeOf<T>(), &*record)) record.reset();
    return record;
  }
  static bool Deserialize(std::string_view text, bool enableLog, const TypeInfo& type, void* record);
  static bool Load(std::string_view key, const TypeInfo& type, void* record);
  static bool LoadFromFile(std::string_view path, const TypeInfo& type, void* record);
};

}  // namespace quillon
