#pragma once
#include <filesystem>

#include "outside/EventsServer.h"
#include "outside/FeaturesServer.h"
#include "outside/LocalService.h"

namespace quillon {

/// All servers of the game's maker, as they answer while the settings name no others. They must outlive the run.
class MakersServers {
 public:
  MakersServers(const Settings& settings, const std::filesystem::path& assets);

  void Connect(Web& web) { service_.Connect(web); }

 private:
  LocalService service_;
  FeaturesServer features_;
  EventsServer events_;
};

}  // namespace quillon
