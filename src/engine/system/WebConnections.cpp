/*
 * Carries out web requests with libcurl on one thread of its own. Begin and Cancel only queue
 * orders under lock_ and wake the thread; RunThread takes them over, moves the transfers on and
 * passes each finished one to Complete, which reports it or starts it again for a redirect. Only
 * that thread touches transfers_. Answers and failures leave through End, which drops those whose
 * id is no longer in underWay_.
 */
#include "engine/system/WebConnections.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <utility>

namespace quillon {
namespace {

constexpr int MostRedirects = 5;

bool IsThisMachine(const std::string& host) {
  in_addr address;
  // The whole 127 block counts: 0x7F000001 >> 24 is 127.
  if (inet_pton(AF_INET, host.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
  return host == "localhost" || host == "[::1]";
}

bool HasControlCharacter(const std::string& text) {
  // A line break would begin another header. As unsigned, the bytes of UTF-8 above 127 aren't
  // negative and so don't count as below the space.
  return std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < ' ' && c != '\t'; });
}

}  // namespace

WebAddress::WebAddress(const std::string& url) {
  // Read by the library that opens the connection, so that the two can't take one address for different hosts.
  std::unique_ptr<CURLU, void (*)(CURLU*)> address(curl_url(), curl_url_cleanup);
  if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return;
  auto part = [&](CURLUPart which) {
    char* text = nullptr;
    // The flag fills in the port of the scheme, 443 for https, so that a link with that port and
    // one without it have the same Origin.
    curl_url_get(address.get(), which, &text, CURLU_DEFAULT_PORT);
    std::string copy = text ? text : "";
    curl_free(text);
    return copy;
  };
  std::string scheme = part(CURLUPART_SCHEME);
  if (scheme != "https" && scheme != "http") return;
  Host = part(CURLUPART_HOST);
  Origin = scheme + "://" + Host + ":" + part(CURLUPART_PORT);
  IsEncrypted = scheme == "https";
  IsLoopback = IsThisMachine(Host);
}

/// One request on its way, with all that the library points into.
struct Web::Connections::Transfer {
  Transfer(RequestId id, WebRequest request, int redirects)
      : Id(id), Request(std::move(request)), Redirects(redirects), Easy(curl_easy_init()) {}
  Transfer(const Transfer&) = delete;
  ~Transfer() {
    // The handle goes first, since it still points into Headers.
    curl_easy_cleanup(Easy);
    curl_slist_free_all(Headers);
  }

  // From here on the Transfer must stay in its place and its body unchanged: libcurl copies
  // neither the body nor the list of headers, and it keeps this for Receive and RunThread.
  void Prepare() {
    curl_easy_setopt(Easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(Easy, CURLOPT_URL, Request.Url.c_str());
    curl_easy_setopt(Easy, CURLOPT_PROTOCOLS_STR, "https,http");
    curl_easy_setopt(Easy, CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(Easy, CURLOPT_SSL_VERIFYHOST, 2L);
    curl_easy_setopt(Easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(Easy, CURLOPT_QUICK_EXIT, 1L);  // don't wait for the name of a host that nobody needs any more
    // An empty proxy also overrules one that the environment names.
    if (WebAddress(Request.Url).IsLoopback) curl_easy_setopt(Easy, CURLOPT_PROXY, "");

    // No long body waits for the server's leave.
    Headers = curl_slist_append(Headers, "Expect:");
    for (const auto& [name, value] : Request.Headers) {
      // libcurl takes "Name:" as an order to leave a header out; "Name;" sends it without a value.
      Headers = curl_slist_append(Headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    curl_easy_setopt(Easy, CURLOPT_HTTPHEADER, Headers);
    if (Request.Method == WebMethod::Post) {
      curl_easy_setopt(Easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(Request.Body.size()));
      curl_easy_setopt(Easy, CURLOPT_POSTFIELDS, Request.Body.c_str());
    }
    curl_easy_setopt(Easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(Easy, CURLOPT_WRITEFUNCTION, Transfer::Receive);
  }

  static std::size_t Receive(const char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    // Body never outgrows LargestAnswer, so the difference can't wrap. With a limit of 100 and 90
    // received, 10 more fit and 11 end the transfer.
    if (size > transfer.Request.LargestAnswer - transfer.Body.size()) {
      transfer.IsTooLarge = true;
      return CURL_WRITEFUNC_ERROR;
    }
    transfer.Body.append(data, size);
    return size;
  }

  RequestId Id;
  WebRequest Request;
  int Redirects;
  CURL* Easy;
  curl_slist* Headers = nullptr;
  std::string Body;
  bool IsTooLarge = false;
};

Web::Connections::Connections(std::function<void(RequestId, WebAnswer)> finished) : finished_(std::move(finished)) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)ready;
  multi_ = curl_multi_init();
  thread_ = std::thread([this] { RunThread(); });
}

Web::Connections::~Connections() {
  {
    std::lock_guard guard(lock_);
    isEnding_ = true;
  }
  curl_multi_wakeup(multi_);
  thread_.join();
  curl_multi_cleanup(multi_);
}

void Web::Connections::Begin(RequestId id, WebRequest request) {
  {
    std::lock_guard guard(lock_);
    underWay_.insert(id);
    begun_.emplace_back(id, std::move(request));
  }
  curl_multi_wakeup(multi_);
}

void Web::Connections::Cancel(RequestId id) {
  {
    std::lock_guard guard(lock_);
    if (underWay_.erase(id) == 0) return;
    cancelled_.push_back(id);
  }
  curl_multi_wakeup(multi_);
}

void Web::Connections::WaitFor(RequestId id, std::chrono::steady_clock::time_point until) {
  std::unique_lock guard(lock_);
  answered_.wait_until(guard, until, [&] { return !underWay_.contains(id); });
}

void Web::Connections::RunThread() {
  while (true) {
    {
      std::lock_guard guard(lock_);
      if (isEnding_) break;
    }
    TakeOrders();
    int running = 0;
    curl_multi_perform(multi_, &running);
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Copied before the handle is removed, since message isn't valid after that.
      CURLcode code = message->data.result;
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      curl_multi_remove_handle(multi_, transfer->Easy);
      Complete(*transfer, code);
    }
    // Sleeps until a connection stirs, a timer of libcurl is due or a minute is over. A wakeup
    // sent just before the poll ends it too, so no order is left lying.
    curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
  }
  // What is still under way ends here without a call to finished_.
  for (auto& [id, transfer] : transfers_) curl_multi_remove_handle(multi_, transfer->Easy);
  transfers_.clear();
}

void Web::Connections::TakeOrders() {
  std::vector<std::pair<RequestId, WebRequest>> begun;
  std::vector<RequestId> cancelled;
  {
    std::lock_guard guard(lock_);
    begun.swap(begun_);
    cancelled.swap(cancelled_);
  }
  // Starts come first, so that a request begun and cancelled in the same round is found and
  // removed below.
  for (auto& [id, request] : begun) Start(id, std::move(request), 0);
  for (RequestId id : cancelled) {
    auto transfer = transfers_.find(id);
    if (transfer == transfers_.end()) continue;
    curl_multi_remove_handle(multi_, transfer->second->Easy);
    transfers_.erase(transfer);
  }
}

void Web::Connections::Start(RequestId id, WebRequest request, int redirects) {
  for (const auto& [name, value] : request.Headers) {
    if (HasControlCharacter(name) || HasControlCharacter(value)) {
      return End(id, WebAnswer::Failure("a line break in the header " + name));
    }
  }
  auto transfer = std::make_unique<Transfer>(id, std::move(request), redirects);
  transfer->Prepare();
  curl_multi_add_handle(multi_, transfer->Easy);
  transfers_[id] = std::move(transfer);
}

void Web::Connections::Complete(Transfer& transfer, int code) {
  // Out of the list first: a redirect takes the same place.
  std::unique_ptr<Transfer> ended = std::move(transfers_.extract(transfer.Id).mapped());
  if (code != CURLE_OK) {
    std::string error = ended->IsTooLarge ? "too large an answer" : curl_easy_strerror(CURLcode(code));
    return End(ended->Id, WebAnswer::Failure(std::move(error)));
  }

  long status = 0;
  char* target = nullptr;
  curl_easy_getinfo(ended->Easy, CURLINFO_RESPONSE_CODE, &status);
  // Filled in because libcurl isn't told to follow redirects itself. The text belongs to the
  // handle, so ended must live as long as target is used.
  curl_easy_getinfo(ended->Easy, CURLINFO_REDIRECT_URL, &target);
  // A redirected Post isn't followed; its answer is reported with the status it came with.
  if (target && ended->Request.Method == WebMethod::Get) {
    WebAddress address(target);
    // Redirects counts those already followed: from 0 to 4 another may come, at 5 it is a failure.
    if (!address.IsSafe() || ended->Redirects == MostRedirects) {
      return End(ended->Id, WebAnswer::Failure(std::string("sent on to ") + target));
    }
    // What the headers prove is meant for one server alone.
    if (address.Origin != WebAddress(ended->Request.Url).Origin) ended->Request.Headers.clear();
    ended->Request.Url = target;
    // The id stays in underWay_, so Cancel and WaitFor cover the whole chain.
    return Start(ended->Id, std::move(ended->Request), ended->Redirects + 1);
  }

  End(ended->Id, WebAnswer::From(int(status), std::move(ended->Body)));
}

void Web::Connections::End(RequestId id, WebAnswer answer) {
  std::lock_guard guard(lock_);
  // After a Cancel the id is gone and nothing is reported. finished_ runs with lock_ held, so
  // whoever an answer frees from WaitFor finds it already delivered.
  if (underWay_.erase(id) > 0) finished_(id, std::move(answer));
  answered_.notify_all();
}

}  // namespace quillon
