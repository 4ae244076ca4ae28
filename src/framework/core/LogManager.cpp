/*
 * Decides whether ordinary log lines are written, and puts the tag before each line.
 */
#include "framework/core/LogManager.h"

#include <atomic>
#include <mutex>
#include <thread>

#include "config/VeskClient.h"
#include "engine/Run.h"
#include "engine/core/ClassState.h"
#include "framework/utils/UtilsGeneral.h"
#include "services/SDKController.h"

namespace quillon {

static const std::thread::id mainThread = std::this_thread::get_id();
static std::mutex tagMutex;  // workers log too
static ClassState<std::string> tag("MorvelGames");

void LogManager::Initialize(std::string logTag) {
  std::lock_guard lock(tagMutex);
  *tag = std::move(logTag);
}

bool LogManager::IsLoggingEnabled() {
  if (UtilsGeneral::IsDeviceEditor()) return true;
  // Workers may not look at objects: they go by the last answer.
  static std::atomic<bool> answer = false;
  // The main thread alone renews the answer; outside the editor, a worker gets false until the
  // main thread has asked once.
  if (std::this_thread::get_id() == mainThread) {
    answer = (Run::Exists() && Run::Current().Settings().IsOn("log")) ||
             (SDKController::Instance() && (Run::Current().Platform().IsDeveloperBuild || VeskClient::IsTester()));
  }
  return answer;
}

void LogManager::Write(LogLevel level, std::string_view separator, std::string_view message) {
  std::string line;
  {
    // The tag is copied under the lock and the line written outside it, so a slow write does not
    // hold up other threads. With the first tag, "hi" becomes "MorvelGames: hi".
    std::lock_guard lock(tagMutex);
    line = *tag;
  }
  quillon::Log::Write(level, line.append(separator).append(message));
}

}  // namespace quillon
