/*
 * Provides the world around the SDK under test: a device with clock, storage and network flag,
 * plus the features, events and time services it talks to. Restart() replaces the run and keeps
 * everything else, so that stored data and clocks outlive it. Step() and StepUntil() drive the
 * frames, and Leave() plays a pause. The servers' time is kept apart from the device's clock, so
 * tests can let the two disagree.
 */
#pragma once
#include <gtest/gtest.h>

#include <atomic>
#include <optional>
#include <string>

#include "config/vesk/Vesk.h"
#include "config/vesk/VeskComponent.h"
#include "engine/Run.h"
#include "engine/scene/Object.h"
#include "engine/system/Preferences.h"
#include "engine/system/web/Web.h"
#include "outside/EventsServer.h"
#include "outside/FeaturesServer.h"
#include "outside/LocalService.h"
#include "support/LoopbackServer.h"
#include "support/TemporaryFolder.h"

namespace quillon {

inline JsonValue Parse(std::string_view json) { return FromJson<JsonValue>(json).value(); }

/// A device that can be switched off and on again, and the maker's servers, behind real HTTP or called directly.
class VeskFixture : public testing::Test {
 protected:
  enum class Line { Http, Direct };

  explicit VeskFixture(Line line) {
    if (line == Line::Http) server_.emplace(service_);
    address_ = server_ ? server_->Address() : "https://" + std::string(LocalService::Host);
    surroundings_.Values.Set("vesk_collector_base", address_ + "/collect");
    surroundings_.Clock = clock_;
    surroundings_.Data = folder_.Path();
    // Read anew at each question, so the servers follow trueTime_ as the tests move it.
    events_.Clock = [this] { return trueTime_.load(); };
    // Comes last, because the run is built from surroundings_ and needs the address, clock and
    // folder set above.
    Restart();
  }

  void Restart() {
    run_.reset();
    run_.emplace(surroundings_);
    // The connection and the component belong to one run and have to be made again for the next.
    service_.Connect(run_->Web());
    ComponentType::Register<VeskComponent>();
    Object::Make("Vesk").Add<VeskComponent>();
  }
  /// Away from the game for so long; the device's clock may be moved meanwhile.
  void Leave(double seconds, double moved = 0) {
    run_->Pause();
    clock_->Advance(seconds);
    // Only the device's clock takes the shift; trueTime_ below gets the plain seconds.
    clock_->SetUtc(clock_->UtcMilliseconds() + std::int64_t(moved * 1000));
    trueTime_ += std::int64_t(seconds * 1000);
    run_->Resume();
  }
  void Step(int frames = 1, double seconds = 0.1) {
    for (; frames > 0; frames--) {
      // The servers' time moves first, so an answer given during the frame already carries the new
      // time.
      trueTime_ += std::int64_t(seconds * 1000);
      run_->Step(seconds);
    }
  }
  /// False if it takes longer than so many seconds of frames.
  template <class Condition>
  bool StepUntil(Condition isReached, double seconds = 60) {
    // If the condition already holds, no frame is stepped. It is asked once more at the end, so
    // asking must not change anything.
    for (; !isReached() && seconds > 0; seconds -= 0.1) Step();
    return isReached();
  }

  static RunSurroundings Surround() {
    RunSurroundings surroundings;
    surroundings.IsStepped = true;
    // The first timestamp, 1000, is what requests carry until an answer has brought a newer one.
    surroundings.Values.Read(R"({
      "vesk_client_key_dev": "dev", "vesk_decryption_key_dev": "Lm4Qx8Rt2Vw6Zy0Bc5Nd9F==",
      "vesk_decryption_key_prod": "Tp9Wj2It7Ce7Rv8Mv5Rl3S==", "vesk_signing_secret": "abcdefghijklmnopqrstu",
      "vesk_first_timestamp": "1000", "vesk_cache_key": "01234567890123456789012345678901",
      "vesk_cache_iv": "0123456789012345"})",
                             "test");
    return surroundings;
  }

  // The order matters. Servers refer to service_ and the settings, trueTime_ starts from clock_,
  // and run_ stands last so that it is destroyed before everything it uses.
  TemporaryFolder folder_;
  LocalService service_;
  std::shared_ptr<HandClock> clock_ = std::make_shared<HandClock>();
  std::atomic<std::int64_t> trueTime_ = clock_->UtcMilliseconds();  ///< what the servers' clocks say
  RunSurroundings surroundings_ = Surround();
  FeaturesServer features_{service_, surroundings_.Values};
  EventsServer events_{service_, surroundings_.Values};
  std::optional<LoopbackServer> server_;
  std::string address_;
  // Qualified, because testing::Test has a member called Run that would be found first.
  std::optional<quillon::Run> run_;
};

}  // namespace quillon
