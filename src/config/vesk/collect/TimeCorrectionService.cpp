/*
 * Gives the rest of the program static access to one shared TimeCorrectionHandler, which
 * Initialize creates. Most calls go through Handler(), which is null before the start and while
 * switched off, and then answer −1, an empty value or nothing. Those that look at the stored
 * pointer itself work while switched off, too.
 */
#include "config/vesk/collect/TimeCorrectionService.h"

#include <stdexcept>

#include "config/vesk/collect/TimeCorrectionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "engine/core/Time.h"

namespace quillon {

using Shift = TimeCorrectionHandler::Shift;

void TimeCorrectionService::Initialize(History history) {
  VeskLogger::Log("Initializing [TimeCorrectionService]");
  // The first call decides whether history is kept; later ones change nothing.
  if (!*handler) *handler = std::make_shared<TimeCorrectionHandler>(history == History::Kept);
}

TimeCorrectionHandler* TimeCorrectionService::Handler() { return *isEnabled ? handler->get() : nullptr; }

bool TimeCorrectionService::IsInitialized() { return *handler && (*handler)->IsInitialized(); }

void TimeCorrectionService::SetStatus(bool enabled) {
  *isEnabled = enabled;
  // The handler has a flag of its own, which ends its repeated requests to the server. Nothing
  // starts them again in the same run.
  if (*handler) (*handler)->SetStatus(enabled);
}

// EventTime takes the −1 as a sign to use the device's clock.
std::int64_t TimeCorrectionService::GetTimeMillis() { return Handler() ? Handler()->GetTimeMillis() : -1; }
std::int64_t TimeCorrectionService::GetLocalTimeMillis() {
  return Handler() ? ToMilliseconds(Handler()->Session().LocalTime) : -1;
}
std::int64_t TimeCorrectionService::GetCalculatedTimeMillis() {
  return Handler() ? ToMilliseconds(Handler()->Session().CalculatedTime) : -1;
}
SessionTimeData TimeCorrectionService::GetSessionTimeData() {
  return Handler() ? Handler()->Session() : SessionTimeData();
}

bool TimeCorrectionService::GetTimeCheat() { return Handler() && Handler()->TimeCheat(); }
int TimeCorrectionService::SubTimeCheatDetected(std::function<void(bool)> callback) {
  // The listeners are stored in the handler, so without one there is no place for the callback.
  if (!*handler) throw std::logic_error("the trusted clock hasn't been started");
  (*handler)->OnTimeCheatDetected[++*listenerCount] = std::move(callback);
  // Numbers begin at 1 and aren't reused after a listener is taken off, so an old number can't
  // remove a newer listener.
  return *listenerCount;
}

void TimeCorrectionService::UnsubTimeCheatDetected(int number) {
  if (*handler) (*handler)->OnTimeCheatDetected.erase(number);
}

void TimeCorrectionService::OnUpdate() {
  if (Handler()) Handler()->OnUpdate(Time::RealDelta());
}
void TimeCorrectionService::SaveSessionTimeData() {
  if (Handler()) Handler()->Save();
}
void TimeCorrectionService::SyncSessionTimeData() {
  if (Handler()) Handler()->SyncTime();
}

Task<std::vector<SessionTimeData>> TimeCorrectionService::FetchGetCorrectPreviousSessions() {
  if (!Handler()) co_return {};
  co_return co_await Handler()->FetchGetCorrectPreviousSessions();
}

std::vector<SessionTimeData> TimeCorrectionService::GetCorrectPreviousSessions() {
  return Handler() ? Handler()->GetCorrectPreviousSessions() : std::vector<SessionTimeData>();
}

void TimeCorrectionService::Recalculate() {
  // This doesn't wait for the server's first answer: called earlier, it starts the clock itself.
  if (Handler()) Handler()->CalculateTime();
}

static void Add(TimeCorrectionHandler* handler, Shift what, double seconds) {
  // Before the clock runs, a shift would disturb its start: 5 seconds added to a start uptime of 0
  // would pass for the real start in CalculateTime.
  if (handler && handler->IsInitialized()) handler->Add(what, seconds);
}
void TimeCorrectionService::AddUptime(double seconds) { Add(Handler(), Shift::Uptime, seconds); }
void TimeCorrectionService::AddStartUptime(double seconds) { Add(Handler(), Shift::StartUptime, seconds); }
void TimeCorrectionService::AddLocalTime(double seconds) { Add(Handler(), Shift::LocalTime, seconds); }
void TimeCorrectionService::AddStartLocalTime(double seconds) { Add(Handler(), Shift::StartLocalTime, seconds); }
void TimeCorrectionService::AddRemoteTime(double seconds) { Add(Handler(), Shift::RemoteTime, seconds); }

}  // namespace quillon
