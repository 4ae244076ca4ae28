#pragma once
#include <filesystem>

#include "outside/BackendServer.h"
#include "outside/EventsServer.h"
#include "outside/FeaturesServer.h"
#include "outside/LocalService.h"
#include "outside/ranks/RanksServer.h"

namespace quillon {

struct RunSurroundings;

/// All servers of the game's maker, as they answer while the settings name no others. They go by the device's clock,
/// and must outlive the run.
class MakersServers {
 public:
  explicit MakersServers(const RunSurroundings& surroundings);

  void Connect(Web& web) { service_.Connect(web); }

  /// To script answers, and to see what was asked.
  LocalService& Service() { return service_; }
  /// Changes a value of the remote configuration. Of an object, the members that aren't named stay.
  void SetRemoteValue(const std::string& key, const JsonValue& value);

 private:
  LocalService service_;
  FeaturesServer features_;
  EventsServer events_;
  BackendServer backend_;
  RanksServer ranks_;
  JsonValue liveValues_;
};

}  // namespace quillon
