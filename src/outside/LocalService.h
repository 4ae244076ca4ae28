#pragma once
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/system/web/Web.h"

namespace quillon {

/// What a server sees of a request.
struct ServiceRequest {
  WebMethod Method = WebMethod::Get;
  std::string Path;
  WebHeaders Headers;
  std::string Body;
  std::vector<std::string> Parts;  ///< what stood in the place of each "*" of the route
};

/// How much of an answer arrives before the connection ends.
enum class Arrives : std::uint8_t { Whole, Half, Nothing };

/// What a local stand-in answers, and how that arrives.
struct ServiceAnswer {
  int Status = 200;
  std::string Body;
  double DelaySeconds = 0;
  quillon::Arrives Arrives = quillon::Arrives::Whole;
};

/// Speaks for all the servers of the game's maker: a function from request to answer. In the running game the web
/// client calls it directly, as long as no other address is set; nothing is sent and no port is opened.
///
///     service.Route(WebMethod::Get, "/collect/time", [](const ServiceRequest&) { return ServiceAnswer{200, "{}"}; });
///
/// Requests may come from several threads; they are answered one at a time.
class LocalService {
 public:
  /// The host that addresses name to reach the service. Nobody can own it, so nothing leaks when it isn't there.
  static constexpr std::string_view Host = "quillon.invalid";

  using Handler = std::function<ServiceAnswer(const ServiceRequest&)>;

  /// Adds an answer for a path. A "*" stands for anything up to the next "/", at the end of the route for all the rest.
  void Route(WebMethod method, std::string route, Handler handler);

  ServiceAnswer Answer(ServiceRequest request);

  /// From now on the web client hands over what is sent to `Host`.
  void Connect(Web& web);

  /// The next request to a path that fits gets this answer, whatever its route would say. Several are used in order.
  void Script(std::string route, ServiceAnswer answer);
  /// From now on each answer takes so long; what is scripted keeps its own time.
  void SetDelay(double seconds);
  /// The latest requests, oldest first.
  std::deque<ServiceRequest> Asked() const;
  /// Can change every answer on its way: make it late, lose it, or put another in its place.
  std::function<void(const ServiceRequest&, ServiceAnswer&)> OnTheWay;

 private:
  struct Rule {
    WebMethod Method;
    std::string Route;
    Handler Run;
  };
  struct ScriptedAnswer {
    std::string Route;
    ServiceAnswer Answer;
  };

  ServiceAnswer FindAnswer(ServiceRequest request);

  mutable std::mutex lock_;
  std::vector<Rule> rules_;
  std::vector<ScriptedAnswer> script_;
  std::deque<ServiceRequest> asked_;
  double delay_ = 0;
};

}  // namespace quillon
