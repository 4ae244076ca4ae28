/*
 * Keeps the list of open requests and sees to it that each is answered at most once. Send enters a
 * request in pending_, sets its time-out, and hands it to a local host or to the connections'
 * thread. Whatever comes of it is queued in answers_ and ends in Finish, where the first to arrive
 * takes the entry out and later ones find nothing. WebClient puts its shared headers on top of
 * this.
 */
#include "engine/system/web/Web.h"

#include <strings.h>

#include <utility>

#include "engine/core/Time.h"
#include "engine/system/web/WebConnections.h"

namespace quillon {

bool HeaderOrder::operator()(const std::string& a, const std::string& b) const {
  // Names that differ only in case are equal keys, so a map holds one of them.
  return strcasecmp(a.c_str(), b.c_str()) < 0;
}

WebAnswer WebAnswer::From(int status, std::string body) {
  // A 204 is Answered; a 304 is an HttpError that still carries its body.
  if (status >= 200 && status < 300) return {WebResult::Answered, status, std::move(body), {}};
  return {WebResult::HttpError, status, std::move(body), "HTTP status " + std::to_string(status)};
}

/// Good enough to find the hosts that are served here. Whom a socket may be opened to isn't decided by this.
static std::string_view HostOf(std::string_view url) {
  std::size_t scheme = url.find("://");
  if (scheme == url.npos) return {};
  url.remove_prefix(scheme + 3);
  // The view points into the caller's string, so it must be used before that string is moved.
  return url.substr(0, url.find_first_of("/:?#"));
}

Web::Web() = default;
// connections_ is the last member and so goes first: its thread is joined while answers_, which it
// writes to, still exists.
Web::~Web() = default;

Web::RequestId Web::Send(WebRequest request, Done done) {
  RequestId id = ++lastId_;
  // Both clocks are noted, as WaitForServers converts a span of the one into a moment of the
  // other.
  pending_[id] = {std::move(done), Time::RealNow(), std::chrono::steady_clock::now()};
  // Stays queued even after an answer. Ids are never given twice, so a late time-out finds no
  // entry and does nothing.
  answers_.AddAfter(request.TimeoutSeconds,
                    [this, id] { Finish(id, {WebResult::TimedOut, 0, {}, "no answer in time"}); });

  if (auto local = localHosts_.find(HostOf(request.Url)); local != localHosts_.end()) {
    answers_.Add([this, id, host = local->second, request = std::move(request)] { AskLocalHost(id, host, request); });
  } else if (request.Url.empty()) {
    answers_.Add([this, id] { Finish(id, WebAnswer::Failure("no address")); });
  } else {
    if (!connections_) {
      connections_ = std::make_unique<Connections>([this](RequestId ended, WebAnswer answer) {
        // Runs on the connections' thread or inside their lock, so it only queues; Finish waits
        // for Deliver.
        answers_.Add([this, ended, answer = std::move(answer)] { Finish(ended, answer); });
      });
    }
    connections_->Begin(id, std::move(request));
  }
  return id;
}

void Web::AskLocalHost(RequestId id, const LocalHost& host, const WebRequest& request) {
  // The request may have been disposed of before its turn came.
  if (IsDone(id)) return;
  LocalAnswer local = host(request);
  if (local.Answer.Body.size() > request.LargestAnswer) local.Answer = WebAnswer::Failure("too large an answer");
  if (local.DelaySeconds > 0) {
    // The time-out runs on meanwhile: with a delay of 40 and a time-out of 30 seconds, the request
    // ends as TimedOut.
    answers_.AddAfter(local.DelaySeconds, [this, id, answer = std::move(local.Answer)] { Finish(id, answer); });
  } else {
    Finish(id, std::move(local.Answer));
  }
}

void Web::Finish(RequestId id, WebAnswer answer) {
  // Taken out before the callback runs, so that the callback can send or dispose of requests
  // itself.
  auto request = pending_.extract(id);
  if (!request) return;
  if (connections_) connections_->Cancel(id);
  if (request.mapped().Finished) request.mapped().Finished(std::move(answer));
}

void Web::Dispose(RequestId id) {
  if (pending_.erase(id) > 0 && connections_) connections_->Cancel(id);
}

void Web::WaitForServers() {
  if (!connections_) return;
  for (const auto& [id, request] : pending_) {
    std::chrono::duration<double> underWay(Time::RealNow() - request.Since);
    // Sent at frame time 10 and now at 10.5, a request is waited for until half a real second
    // after its sending. If that has passed, the call returns at once.
    connections_->WaitFor(
        id, request.ReallySince + std::chrono::duration_cast<std::chrono::steady_clock::duration>(underWay));
  }
}

Web::RequestId WebClient::Get(std::string url, double timeoutSeconds, Web::Done done) {
  WebRequest request;
  request.Url = std::move(url);
  request.TimeoutSeconds = timeoutSeconds;
  return Send(std::move(request), std::move(done));
}

Web::RequestId WebClient::Post(std::string url, std::string body, double timeoutSeconds, Web::Done done) {
  WebRequest request;
  request.Method = WebMethod::Post;
  request.Url = std::move(url);
  request.Body = std::move(body);
  request.TimeoutSeconds = timeoutSeconds;
  return Send(std::move(request), std::move(done));
}

Web::RequestId WebClient::Send(WebRequest request, Web::Done done) {
  // insert and emplace leave existing names alone, so the request comes before the client, and
  // both before the default below.
  request.Headers.insert(Headers.begin(), Headers.end());
  if (request.Method == WebMethod::Post) request.Headers.emplace("Content-Type", "application/json");
  return web_.Send(std::move(request), std::move(done));
}

Task<WebAnswer> WebClient::Ask(WebRequest request) {
  Completion<WebAnswer> ended;
  // The request leaves when Ask is called, not when the task is awaited. The callback holds its
  // own copy of ended, since this function returns before the answer comes.
  Send(std::move(request), [ended](WebAnswer answer) { ended.Set(std::move(answer)); });
  return ended.Wait();
}

}  // namespace quillon
