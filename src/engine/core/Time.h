#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace quillon {

/// The clocks of the device that the game runs on. Tests hand in one that they set themselves.
class DeviceClock {
 public:
  virtual ~DeviceClock() = default;
  virtual std::int64_t UtcMilliseconds() const;
  /// Minutes that the local wall clock is ahead of UTC at that moment.
  virtual int ZoneMinutes(std::int64_t utcMilliseconds) const;
  /// Seconds since the device was started, time asleep included.
  virtual double UptimeSeconds() const;
  /// Another one each time that the device is started. Where nobody can read it, each run of the game has its own.
  virtual std::string BootId() const;
  /// The frame loop tells how long the last frame was; a clock driven by hand moves by it.
  virtual void OnFrame(double /*seconds*/) {}
};

/// A device clock that stands still except for the frames that are stepped.
class HandClock : public DeviceClock {
 public:
  explicit HandClock(std::int64_t utcMilliseconds = 1'700'000'000'000)
      : utc_(double(utcMilliseconds)), boot_(utcMilliseconds) {}
  std::int64_t UtcMilliseconds() const override { return std::int64_t(utc_); }
  int ZoneMinutes(std::int64_t) const override { return Zone; }
  double UptimeSeconds() const override { return uptime_; }
  std::string BootId() const override { return std::to_string(boot_); }
  void OnFrame(double seconds) override { Advance(seconds); }

  void Advance(double seconds) { utc_ += seconds * 1000, uptime_ += seconds; }
  /// The device was off for so long.
  void Reboot(double seconds) { utc_ += seconds * 1000, uptime_ = 0, boot_++; }
  void SetUtc(std::int64_t milliseconds) { utc_ = double(milliseconds); }

  int Zone = 0;

 private:
  double utc_;
  double uptime_ = 1000;
  std::int64_t boot_;
};

/// Time as the game sees it. Game time runs with the time scale, which can be 0 (or nearly so, behind an ad); real time
/// always runs while frames run. From a pause to the resume no frame runs, and neither clock moves.
class Time {
 public:
  static constexpr float FixedDelta = 0.02f;

  /// Seconds of game time since the run began, and those of the current frame.
  static double Now() { return state_.Now; }
  static float Delta() { return state_.Delta; }

  /// The same without the time scale.
  static double RealNow() { return state_.RealNow; }
  static float RealDelta() { return state_.RealDelta; }

  /// How fast game time runs: 1 is the speed of the clock on the wall, 0 stands still.
  static float Scale() { return state_.Scale; }
  static void SetScale(float scale) { state_.Scale = scale < 0 ? 0 : scale; }

  /// The number of the current frame, from 1.
  static std::uint64_t Frame() { return state_.Frame; }

  /// The device's own clocks.
  static const DeviceClock& Device() { return *device_; }

  // For the frame loop.
  static void Begin(std::shared_ptr<DeviceClock> device);
  static void NextFrame(double seconds);
  /// True as long as game time holds another fixed step that was not run yet; takes it.
  static bool TakeFixedStep();

 private:
  struct State {
    double Now = 0, RealNow = 0, Unspent = 0;
    float Delta = 0, RealDelta = 0, Scale = 1;
    std::uint64_t Frame = 0;
  };
  static State state_;
  static std::shared_ptr<DeviceClock> device_;
};

}  // namespace quillon
