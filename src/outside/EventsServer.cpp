/*
 * Answers requests for the time and takes in signed batches of events. Both posting paths lead to
 * the same check, which remembers the identifiers of accepted batches and adds up their events.
 * The HTTP answer to a batch is 200 either way; the verdict is the status within the body.
 */
#include "outside/EventsServer.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/json/Json.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Cipher.h"
#include "outside/LocalService.h"

namespace quillon {

constexpr std::size_t MostBatches = 1000;  ///< the game that it serves may run for days

EventsServer::EventsServer(LocalService& service, Settings settings)
    : Clock([] { return DeviceClock().UtcMilliseconds(); }), settings_(std::move(settings)) {
  // Clock is called anew for each request, so a test can replace it after construction.
  auto tellTime = [this](const ServiceRequest&) { return ServiceAnswer{200, JoinText(R"({"ts":)", Clock(), "}")}; };
  auto takeBatch = [this](const ServiceRequest& request) { return TakeBatch(request); };
  service.Route(WebMethod::Get, "/collect/time", tellTime);
  service.Route(WebMethod::Get, "/collect/ping", tellTime);
  service.Route(WebMethod::Post, "/collect/event/batch", takeBatch);
  service.Route(WebMethod::Post, "/collect/event/critical", takeBatch);
}

ServiceAnswer EventsServer::TakeBatch(const ServiceRequest& request) {
  const JsonValue batch = FromJson<JsonValue>(request.Body).value_or(nullptr);
  const std::string id(batch["batch_id"].Text());
  const JsonValue::ItemList& events = batch["event_list"].Items();
  // Only the last branch records the identifier, so a batch refused for its signature can be sent
  // again under the same one.
  int status = 202;
  if (id.empty() || events.empty()) {
    status = 400;
  } else if (!IsSigned(request, batch)) {
    status = 401;
  } else if (std::ranges::count(batches_, id) > 0) {
    status = 409;
  } else {
    batches_.push_back(id);
    if (batches_.size() > MostBatches) batches_.pop_front();
    eventCount_ += events.size();
  }
  return {200, ToJson(JsonValue::Object({{"batchId", id}, {"totalEvents", events.size()}, {"status", status}}))};
}

bool EventsServer::IsSigned(const ServiceRequest& request, const JsonValue& batch) const {
  const std::string user = JoinText(batch["app"].Text(), batch["user_id"].Text(), batch["version"].Text());
  const std::string key = HmacSha256(settings_.Text("vesk_signing_secret"), user);
  // The raw body is signed, not the parsed batch, so even a changed space breaks the signature. A
  // batch_ts of 5 gives "5|" and then the body.
  const std::string text = JoinText(batch["batch_ts"].Integer(), "|", request.Body);
  auto signature = request.Headers.find("Request-Signature");
  return signature != request.Headers.end() && signature->second == ToBase64(HmacSha256(key, text));
}

}  // namespace quillon
