#include "engine/core/Time.h"

#include <chrono>
#include <ctime>
#include <fstream>

namespace quillon {

Time::State Time::state_;
std::shared_ptr<DeviceClock> Time::device_ = std::make_shared<DeviceClock>();

std::int64_t DeviceClock::UtcMilliseconds() const {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int DeviceClock::ZoneMinutes(std::int64_t utcMilliseconds) const {
  std::time_t seconds = std::time_t(utcMilliseconds / 1000);
  std::tm local{};
  tzset();  // whoever travels takes the game along; without this the zone is read only once
  return localtime_r(&seconds, &local) ? int(local.tm_gmtoff / 60) : 0;
}

double DeviceClock::UptimeSeconds() const {
  std::timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

static std::string ReadBootId() {
  std::ifstream file("/proc/sys/kernel/random/boot_id");
  std::string id;
  return std::getline(file, id) ? id : std::to_string(DeviceClock().UtcMilliseconds());
}

std::string DeviceClock::BootId() const {
  static const std::string id = ReadBootId();
  return id;
}

void Time::Begin(std::shared_ptr<DeviceClock> device) {
  state_ = {};
  device_ = std::move(device);
}

void Time::NextFrame(double seconds) {
  device_->OnFrame(seconds);
  double scaled = seconds * state_.Scale;
  state_.RealDelta = float(seconds);
  state_.Delta = float(scaled);
  state_.RealNow += seconds;
  state_.Now += scaled;
  state_.Unspent += scaled;
  ++state_.Frame;
}

bool Time::TakeFixedStep() {
  // Half a microsecond of mercy: fifty frames of a fiftieth of a second are fifty steps, whatever the rounding.
  constexpr double step = 0.02, mercy = 5e-7;
  if (state_.Unspent < step - mercy) return false;
  state_.Unspent -= step;
  return true;
}

}  // namespace quillon
