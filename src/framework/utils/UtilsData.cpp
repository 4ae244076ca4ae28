/*
 * Packs records into texts for the preferences and reads them back, and gives access to plain
 * preferences, shipped texts and the clipboard. Saving runs from SaveObject through AsyncSaveMap
 * to the game's SaveManager; ProcessSaveReturn stores the finished texts, with AsyncWroteTime as
 * the shared memory of how new each one is. Loading runs from the stored text through
 * GzipDecompress to Parse, which the other JSON readers share. The header's templates create the
 * empty record and pass it down with its TypeInfo.
 */
#include "framework/utils/UtilsData.h"

#include <algorithm>
#include <stdexcept>

#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "engine/Run.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "framework/core/LogManager.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Deflate.h"
#include "framework/encoding/UtilsEncoding.h"
#include "framework/utils/UtilsDate.h"
#include "services/SDKController.h"

namespace quillon {

// Packing.

std::string UtilsData::GzipCompress(std::string_view text) { return ToBase64(Deflate(text)); }

// The FormatError must stay distinct from what Inflate throws: Load takes it as the sign of plain
// JSON, and other errors as damage.
std::string UtilsData::GzipDecompress(std::string_view base64) {
  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  const std::optional<std::string> packed = FromBase64(base64);
  if (!packed) throw FormatError("this is no Base64");
  std::string text = Inflate(*packed);
  if (!IsValidUtf8(text)) text = ToValidUtf8(text);
  LogManager::Log("GzipDecompress with success! in ms: ", UtilsDate::CurrentMillisecondUtc() - start);
  return text;
}

// JSON.

std::string UtilsData::ForceSerializeToJson(const AnyRecord& record) {
  constexpr int mostAttempts = 5;
  // Leaves only by return or throw: attempts 1 to 4 start over at once, without a wait, and the
  // fifth logs and passes the exception on.
  for (int attempt = 1;; attempt++) {
    try {
      std::string json = record.ToJson();
      // Thrown inside the try, so an empty or null result is tried again like other failures.
      if (json.empty() || json == "null") throw std::invalid_argument("object null");
      return json;
    } catch (const std::exception& error) {
      if (attempt < mostAttempts) continue;
      LogManager::LogWarning("Serialize exception while saving: ", error.what());
      throw;
    }
  }
}

std::string UtilsData::GetJsonString(const AnyRecord& record) {
  try {
    return ForceSerializeToJson(record);
  } catch (const std::exception& error) {
    LogManager::LogWarning("GetJsonString exception: ", error.what());
    return {};
  }
}

/// False for a null; throws for what is no JSON, or of another form altogether. Single members that don't fit keep
/// their empty values.
static bool Parse(std::string_view json, std::string_view source, const TypeInfo& type, void* record,
                  std::vector<std::string>& problems) {
  // Not read, with problems: throws the first of them. Not read, without any: a null, which gives
  // false. Read, with problems: warns of each and still gives true. The problems stay in the
  // caller's list, where Load looks for them.
  const bool isRead = detail::ReadJson(json, type, record, {.Source = source, .Problems = &problems});
  if (!isRead && !problems.empty()) throw std::runtime_error(problems.front());
  for (const std::string& problem : problems) LogManager::LogWarning(problem);
  return isRead;
}

// A JSON null gives false without the warning below. The flag governs that warning alone; those
// for single members come from Parse either way.
bool UtilsData::Deserialize(std::string_view text, bool enableLog, const TypeInfo& type, void* record) {
  constexpr std::size_t longestQuote = 200;
  try {
    std::vector<std::string> problems;
    return Parse(text, {}, type, record, problems);
  } catch (const std::exception& error) {
    if (enableLog)
      LogManager::LogWarning("json deserialize error: ", error.what(), " Data: ", text.substr(0, longestQuote));
    return false;
  }
}

// Records among the preferences.

bool UtilsData::Load(std::string_view key, const TypeInfo& type, void* record) {
  if (!HasKey(key)) return false;
  const std::string stored = LoadString(key);
  // When members didn't fit, keeps the text exactly as it was stored, since the next save under
  // this key replaces it. If Parse throws, that line isn't reached, and the handlers below make
  // the copy.
  auto parse = [&](std::string_view json) {
    std::vector<std::string> problems;
    const bool isRead = Parse(json, key, type, record, problems);
    if (!problems.empty()) SaveString(KeyOfDamaged(key), stored);
    return isRead;
  };
  try {
    return parse(GzipDecompress(stored));
  } catch (const FormatError&) {
    // An old version has written the JSON itself; see below.
  } catch (const std::exception& error) {
    SaveString(KeyOfDamaged(key), stored);
    LogManager::LogWarning("The saved ", key, " can't be read: ", error.what());
    return false;
  }
  try {
    return parse(stored);
  } catch (const std::exception&) {
    // Neither form fits, so the exception goes on to the caller, whereas damage in a packed text
    // ends in false.
    SaveString(KeyOfDamaged(key), stored);
    throw;
  }
}

void UtilsData::SaveObject(std::string_view key, const AnyRecord& record) {
  AsyncSaveMap({{std::string(key), record}}, false);
}

// Without records, a game or its SaveManager, the call has no effect and reports nothing.
void UtilsData::AsyncSaveMap(const Records& records, bool skipDiskWrite) {
  Game* game = Game::Instance();
  if (!records.empty() && game && game->SaveManager) game->SaveManager->SaveMap(records, skipDiskWrite);
}

// An exception_ptr shows its content only when rethrown. It must not be null here, which
// ProcessSaveReturn checks first.
static std::string MessageOf(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    return exception.what();
  } catch (...) {
    return "something that is no exception";
  }
}

void UtilsData::ProcessSaveReturn(std::exception_ptr error, const SavedTexts& texts, std::int64_t stamp,
                                  bool skipDiskWrite) {
  if (error) return LogManager::LogWarning("AsyncSaveMap fail:  , exception: \n", MessageOf(error));
  bool hasWritten = false;
  for (const auto& [key, text] : texts) {
    // A key new to this run gets the job's own stamp and so passes the test below. After a text of
    // stamp 200, one of 150 is skipped, while 200 and 250 are stored. The reference writes the new
    // stamp back into the map.
    std::int64_t& lastStamp = AsyncWroteTime->try_emplace(key, stamp).first->second;
    if (lastStamp > stamp) continue;
    lastStamp = stamp;
    SaveString(key, text);
    hasWritten = true;
  }
  if (hasWritten && !skipDiskWrite) Run::Current().Preferences().Flush();
}

// Written as text because GetLastSessionDuration parses a text; SaveInt would hold only 32 bits.
void UtilsData::SaveSessionTime() {
  if (!*SDKController::CanSaveTime) return;
  SaveString(UtilsDate::LastSessionDuration, JoinText(std::int64_t(PlayedGame().SessionDuration)));
}

// Plain values.

bool UtilsData::HasKey(std::string_view key) { return Run::Current().Preferences().HasKey(key); }
std::int32_t UtilsData::GetInt(std::string_view key) { return Run::Current().Preferences().GetInt(key); }
void UtilsData::SaveInt(std::string_view key, std::int32_t value) { Run::Current().Preferences().SetInt(key, value); }
std::string UtilsData::LoadString(std::string_view key) { return Run::Current().Preferences().GetString(key); }
void UtilsData::SaveString(std::string_view key, std::string value) {
  Run::Current().Preferences().SetString(key, std::move(value));
}

// Texts that were shipped with the game.

std::optional<std::string> UtilsData::ReadFile(std::string_view fileName, std::string_view folder) {
  constexpr std::string_view ending = ".json";
  std::string name(fileName);
  // Removes the ending wherever it occurs, until none is left. The folder is put in front without
  // a separator and must bring its own: "levels/" and "a.json" ask for "levels/a".
  for (std::size_t at; (at = name.find(ending)) != name.npos;) name.erase(at, ending.size());
  return Run::Current().Files().ReadResource(std::string(folder) + name);
}

bool UtilsData::LoadFromFile(std::string_view path, const TypeInfo& type, void* record) {
  try {
    std::vector<std::string> problems;
    return Parse(Run::Current().Files().ReadResource(path).value_or(""), path, type, record, problems);
  } catch (const std::exception& error) {
    LogManager::Log(error.what());
    return false;
  }
}

std::optional<std::string> UtilsData::LoadTxtFile(std::string_view path) {
  std::optional<std::string> text = Run::Current().Files().ReadResource(path);
  if (!text) LogManager::Log("There is no text ", path);
  return text;
}

bool UtilsData::WriteFile(std::string_view fileName, std::string_view text, std::string_view folder) {
  // Folder and file name are checked as one name before it meets the asset folder. Unlike in
  // ReadFile, no ".json" is dropped.
  const std::string name = JoinText(IsBlank(folder) ? "" : folder, fileName);
  if (!IsInnerName(name)) {
    LogManager::LogWarningAll("\"", name, "\" is no name of a file among the game's texts");
    return false;
  }
  return WriteWholeFile(Run::Current().Files().AssetFolder() / name, JoinText(text, "\n"));
}

void UtilsData::CopyToClipboard(const std::string& text) { Run::Current().Platform().CopyToClipboard(text); }

}  // namespace quillon
