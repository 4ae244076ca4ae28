/*
 * Collects lines in memory and lets a worker append them to a file. Write adds to the sheet's list
 * under its lock, and WriteLines takes the whole list at once and writes it with the lock
 * released. The worker's task shares the sheet, so it can finish after the Journal is gone.
 */
#include "outside/local/Journal.h"

#include <fstream>
#include <mutex>
#include <vector>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Workers.h"

namespace quillon {

struct Journal::Sheet {
  std::filesystem::path File;
  std::uintmax_t Limit = 0;
  std::mutex Lock;
  std::vector<JsonValue> Lines;  ///< not yet written
  bool HasFailed = false;

  void WriteLines();
};

void Journal::Sheet::WriteLines() {
  std::vector<JsonValue> lines;
  {
    const std::scoped_lock locked(Lock);
    lines.swap(Lines);
  }
  std::error_code error;
  MakeFileForOwner(File);
  std::uintmax_t size = std::filesystem::file_size(File, error);
  if (error) size = 0;
  // The length to return to if writing fails: that of the file before this batch, or 0 once a new
  // file was begun.
  std::uintmax_t written = size;

  std::ofstream out(File, std::ios::app);
  for (const JsonValue& line : lines) {
    const std::string text = ToJson(line) + '\n';
    // With a limit of 100, a line of 20 after 90 starts a new file. An empty file takes even a
    // line above the limit, since changing files wouldn't make it fit.
    if (size > 0 && size + text.size() > Limit) {
      out.close();
      std::filesystem::rename(File, std::filesystem::path(File).replace_extension(".old.jsonl"), error);
      MakeFileForOwner(File);
      out.open(File, std::ios::trunc);
      size = written = 0;
    }
    out << text;
    size += text.size();
  }
  // A stream that failed at an earlier line stays failed, so this one check covers the batch.
  if (out.flush()) return;
  out.close();
  std::filesystem::resize_file(File, written, error);  // the next line would go on behind half a line
  if (!std::exchange(HasFailed, true)) Log::Warning("Can't write ", File.string());
}

Journal::Journal(Run& run, std::string_view name, std::uintmax_t limit) : workers_(run.Workers()) {
  const std::filesystem::path& data = run.Files().DataFolder();
  if (data.empty()) return;
  sheet_ = std::make_shared<Sheet>();
  sheet_->File = data / "outside" / JoinText(name, ".jsonl");
  sheet_->Limit = limit;
}

void Journal::Write(std::string_view call, JsonValue::MemberList details) {
  if (!sheet_) return;
  details.insert(details.begin(), {{"time", Time::Device().UtcMilliseconds()}, {"call", call}});
  const std::scoped_lock locked(sheet_->Lock);
  sheet_->Lines.push_back(JsonValue::Object(std::move(details)));
  // Only the line that finds the list empty sends a worker; later ones are taken along when it
  // swaps the list.
  if (sheet_->Lines.size() > 1) return;  // a worker is on its way
  workers_.RunInLine(sheet_.get(), [sheet = sheet_] { sheet->WriteLines(); }, [](std::future<void> end) { end.get(); });
}

}  // namespace quillon
