#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/Task.h"
#include "engine/system/Answers.h"

namespace quillon {

/// Header names are the same in every mixture of large and small letters.
struct HeaderOrder {
  bool operator()(const std::string& a, const std::string& b) const;
};
using WebHeaders = std::map<std::string, std::string, HeaderOrder>;

enum class WebMethod : std::uint8_t { Get, Post };

/// What is asked of a server.
struct WebRequest {
  WebMethod Method = WebMethod::Get;
  std::string Url = {};
  WebHeaders Headers = {};
  std::string Body = {};
  double TimeoutSeconds = 30;
  std::size_t LargestAnswer = 32 << 20;
  bool StaysOutside = false;  ///< asks nobody on this computer or in its network
};

enum class WebResult : std::uint8_t {
  Answered,
  HttpError,  ///< there is an answer, but its status is no success
  TimedOut,
  Failed,
};

/// What came back, or why nothing did.
struct WebAnswer {
  WebResult Result = WebResult::Failed;
  int Status = 0;
  std::string Body;
  std::string Error;  ///< in words, when it was no success

  bool IsSuccess() const { return Result == WebResult::Answered; }
  /// The whole answer of a server.
  static WebAnswer From(int status, std::string body);
  static WebAnswer Failure(std::string error) { return {WebResult::Failed, 0, {}, std::move(error)}; }
};

/// The game's line to the outside world. Any number of requests can be on their way; each gets exactly one answer, on
/// the main thread, in a later frame.
///
/// Servers must prove who they are, and only this machine itself is spoken to without encryption. A server out there
/// can't send the game on to one on this machine or in its network.
///
/// Time-outs count the time of frames, so they stand still while the game is paused and follow a clock that is driven
/// by hand.
class Web {
 public:
  using Done = std::function<void(WebAnswer)>;
  using RequestId = std::uint64_t;

  Web();
  /// Requests on their way end without an answer, but what they post still leaves.
  ~Web();

  RequestId Send(WebRequest request, Done done);
  /// Ends a request at any moment: no answer comes any more. Does nothing for one that has ended.
  void Dispose(RequestId id);
  bool IsDone(RequestId id) const { return !pending_.contains(id); }

  /// Something that speaks for a host without a socket. Its answer arrives after the delay.
  struct LocalAnswer {
    WebAnswer Answer;
    double DelaySeconds = 0;
  };
  using LocalHost = std::function<LocalAnswer(const WebRequest&)>;
  /// From now on all requests to that host go to the function.
  void Serve(std::string host, LocalHost answer) { localHosts_[std::move(host)] = std::move(answer); }

  /// Hands out the answers and time-outs, once a frame.
  void Deliver() { answers_.Deliver(); }
  /// For a clock driven by hand, between its step and `Deliver`: waits for answers from real servers for as long as the
  /// clock says that they were under way, so that stepped time never outruns them.
  void WaitForServers();

 private:
  class Connections;
  struct Pending {
    Done Finished;
    double Since;  ///< in the time of frames
    std::chrono::steady_clock::time_point ReallySince;
  };

  void Finish(RequestId id, WebAnswer answer);
  void AskLocalHost(RequestId id, const LocalHost& host, const WebRequest& request);

  std::map<RequestId, Pending> pending_;
  std::map<std::string, LocalHost, std::less<>> localHosts_;
  RequestId lastId_ = 0;
  Answers answers_;
  std::unique_ptr<Connections> connections_;  ///< made with the first request that needs a socket
};

/// One of those who use the line, with headers that go with all its requests.
class WebClient {
 public:
  explicit WebClient(Web& web) : web_(web) {}

  WebHeaders Headers;

  Web::RequestId Get(std::string url, double timeoutSeconds, Web::Done done);
  /// The body is JSON unless a header says otherwise.
  Web::RequestId Post(std::string url, std::string body, double timeoutSeconds, Web::Done done);
  /// The request's own headers win over the client's.
  Web::RequestId Send(WebRequest request, Web::Done done);
  /// The same for tasks: `WebAnswer answer = co_await client.Ask({.Url = url});`
  Task<WebAnswer> Ask(WebRequest request);

 private:
  Web& web_;
};

}  // namespace quillon
