/*
 * Answers web requests inside the process. Connect hands the web client a function that turns each
 * request into a ServiceRequest, and Answer notes it down, looks for an answer and lets OnTheWay
 * change it. Scripted answers come first and are used up, then the routes in the order they were
 * added, then a 404. One lock guards all the lists and stays held while a handler or OnTheWay
 * runs, so neither may call a locking method of the same service.
 */
#include "outside/LocalService.h"

#include <algorithm>
#include <exception>
#include <optional>
#include <utility>

#include "engine/Run.h"
#include "engine/core/Log.h"

namespace quillon {
namespace {

constexpr std::size_t MostRemembered = 1000;

/// What stands in the place of each "*"; none when the path does not fit the route.
std::optional<std::vector<std::string>> Fit(std::string_view route, std::string_view path) {
  std::vector<std::string> parts;
  while (true) {
    std::size_t star = route.find('*');
    if (star == route.npos) return route == path ? std::optional(parts) : std::nullopt;
    if (!path.starts_with(route.substr(0, star))) return {};
    route.remove_prefix(star + 1);
    path.remove_prefix(star);
    std::size_t end = route.empty() ? path.size() : std::min(path.find('/'), path.size());
    parts.emplace_back(path.substr(0, end));
    path.remove_prefix(end);
  }
}

/// The path of an address, as a server sees it.
std::string PathOf(std::string_view url) {
  url.remove_prefix(url.find("://") + 3);
  std::size_t slash = url.find('/');
  return slash == url.npos ? "/" : std::string(url.substr(slash));
}

Web::LocalAnswer AsWebAnswer(const ServiceAnswer& answer) {
  bool isWhole = answer.Arrives == Arrives::Whole;
  return {isWhole ? WebAnswer::From(answer.Status, answer.Body) : WebAnswer::Failure("the answer was cut off"),
          answer.DelaySeconds};
}

}  // namespace

void LocalService::Route(WebMethod method, std::string route, Handler handler) {
  std::lock_guard guard(lock_);
  rules_.push_back({method, std::move(route), std::move(handler)});
}

void LocalService::Script(std::string route, ServiceAnswer answer) {
  std::lock_guard guard(lock_);
  script_.push_back({std::move(route), std::move(answer)});
}

void LocalService::SetDelay(double seconds) {
  std::lock_guard guard(lock_);
  delay_ = seconds;
}

std::deque<ServiceRequest> LocalService::Asked() const {
  std::lock_guard guard(lock_);
  return asked_;
}

ServiceAnswer LocalService::Answer(ServiceRequest request) {
  std::lock_guard guard(lock_);
  asked_.push_back(request);
  if (asked_.size() > MostRemembered) asked_.pop_front();
  // The request is passed as a copy, so the Parts filled in there don't reach OnTheWay.
  ServiceAnswer answer = FindAnswer(request);
  if (OnTheWay) OnTheWay(request, answer);
  return answer;
}

ServiceAnswer LocalService::FindAnswer(ServiceRequest request) {
  // The method isn't compared: a scripted answer goes to the first request whose path fits.
  auto scripted = std::find_if(script_.begin(), script_.end(),
                               [&](const ScriptedAnswer& next) { return Fit(next.Route, request.Path).has_value(); });
  if (scripted != script_.end()) {
    ServiceAnswer answer = std::move(scripted->Answer);
    script_.erase(scripted);
    return answer;
  }

  for (const Rule& rule : rules_) {
    if (rule.Method != request.Method) continue;
    auto parts = Fit(rule.Route, request.Path);
    if (!parts) continue;
    request.Parts = std::move(*parts);
    try {
      ServiceAnswer answer = rule.Run(request);
      answer.DelaySeconds += delay_;
      return answer;
    } catch (const std::exception& error) {
      Log::Error("The local service failed at ", request.Path, ": ", error.what());
      return {500, error.what()};
    }
  }
  return {404, "nothing at " + request.Path};
}

void LocalService::Connect(Web& web) {
  web.Serve(std::string(Host), [this](const WebRequest& request) {
    // Checked before Answer, so a request made offline is not remembered and uses up no scripted
    // answer.
    if (Run::Exists() && !Run::Current().Platform().IsNetworkReachable) {
      return Web::LocalAnswer{WebAnswer::Failure("no network")};
    }
    return AsWebAnswer(Answer({request.Method, PathOf(request.Url), request.Headers, request.Body, {}}));
  });
}

}  // namespace quillon
