/*
 * Registers answers for a few paths on the local service. Some handlers keep a pointer to this
 * object and read its public fields at each request, so a changed CountryCode or Tests shows in
 * the next answer, and the object must stay in place while the service can call them.
 */
#include "outside/BackendServer.h"

#include "data/backend/ApiModels.h"
#include "engine/core/json/Json.h"
#include "outside/LocalService.h"

namespace quillon {

BackendServer::BackendServer(LocalService& service, std::shared_ptr<const DeviceClock> clock) {
  // The handler's copy of the shared pointer keeps the clock alive.
  auto tellOfPlayer = [this, clock](const ServiceRequest&) {
    const ApiModels::DataSaveResponse info{
        .is_updated = true, .time = clock->UtcMilliseconds(), .country_code = CountryCode};
    return ServiceAnswer{200, ToJson(info)};
  };
  // Each generation of the backend has a name of its own, and all answer alike.
  service.Route(WebMethod::Post, "/backend*/user/info", tellOfPlayer);
  service.Route(WebMethod::Post, "/backend*/user/social/*", tellOfPlayer);

  service.Route(WebMethod::Get, "/quillon/RemoteConfig/remote_config.json",
                [this](const ServiceRequest&) { return ServiceAnswer{200, Tests}; });
  service.Route(WebMethod::Get, "/quillon/Web/ping.json",
                [](const ServiceRequest&) { return ServiceAnswer{200, "{}"}; });
  service.Route(WebMethod::Get, "/users", [](const ServiceRequest&) { return ServiceAnswer{200, "[]"}; });
}

}  // namespace quillon
