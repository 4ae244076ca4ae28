/*
 * Runs web requests through libcurl on a thread of its own. The caller's side puts requests and
 * cancellations into lists under lock_ and wakes the thread. The thread's loop takes them over,
 * starts a Transfer for each that passes the checks, lets the library work and gives what has
 * ended to Complete, which follows a redirect through Start or reports the answer through End. An
 * id stays in underWay_ until it is answered or cancelled, so whoever removes it first decides
 * whether an answer goes out. The running transfers belong to the thread alone and need no lock.
 */
#include "engine/system/web/WebConnections.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <netdb.h>
#include <sys/socket.h>

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/core/Log.h"
#include "engine/system/LateLibrary.h"
#include "engine/system/web/NearbyAddress.h"

namespace quillon {
namespace {

constexpr int MostRedirects = 5;
constexpr std::chrono::seconds LongestEnd(1);

/// libcurl speaks every protocol there is, and brings a library for each.
struct Curl : LateLibrary {
  /// Loads it at the first call. Throws when it is missing.
  static const Curl& Loaded() {
    // When loading throws, the static stays unmade and the next call tries again.
    static const Curl curl;
    return curl;
  }

  // decltype takes only the signature from the header; the function itself is looked up in the
  // loaded library.
  decltype(&curl_url) Url = Find("curl_url");
  decltype(&curl_url_set) UrlSet = Find("curl_url_set");
  decltype(&curl_url_get) UrlGet = Find("curl_url_get");
  decltype(&curl_url_cleanup) UrlCleanup = Find("curl_url_cleanup");
  decltype(&curl_free) Free = Find("curl_free");
  decltype(&curl_easy_init) EasyInit = Find("curl_easy_init");
  decltype(&curl_easy_setopt) EasySetopt = Find("curl_easy_setopt");
  decltype(&curl_easy_getinfo) EasyGetinfo = Find("curl_easy_getinfo");
  decltype(&curl_easy_strerror) EasyStrerror = Find("curl_easy_strerror");
  decltype(&curl_easy_cleanup) EasyCleanup = Find("curl_easy_cleanup");
  decltype(&curl_slist_append) SlistAppend = Find("curl_slist_append");
  decltype(&curl_slist_free_all) SlistFreeAll = Find("curl_slist_free_all");
  decltype(&curl_multi_init) MultiInit = Find("curl_multi_init");
  decltype(&curl_multi_add_handle) MultiAddHandle = Find("curl_multi_add_handle");
  decltype(&curl_multi_remove_handle) MultiRemoveHandle = Find("curl_multi_remove_handle");
  decltype(&curl_multi_perform) MultiPerform = Find("curl_multi_perform");
  decltype(&curl_multi_info_read) MultiInfoRead = Find("curl_multi_info_read");
  decltype(&curl_multi_poll) MultiPoll = Find("curl_multi_poll");
  decltype(&curl_multi_wakeup) MultiWakeup = Find("curl_multi_wakeup");
  decltype(&curl_multi_cleanup) MultiCleanup = Find("curl_multi_cleanup");

 private:
  Curl() : LateLibrary("libcurl.so.4") {
    decltype(&curl_global_init) globalInit = Find("curl_global_init");
    globalInit(CURL_GLOBAL_DEFAULT);
  }
};

bool IsThisMachine(const std::string& host) {
  in_addr address;
  // The whole 127 block is this machine, not just 127.0.0.1.
  if (inet_pton(AF_INET, host.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
  return host == "localhost" || host == "[::1]";
}

bool HasControlCharacter(const std::string& text) {
  // Unsigned, because the bytes of UTF-8 text from 0x80 up would be negative as signed characters
  // and count as control characters.
  return std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < ' ' && c != '\t'; });
}

/// The parts of an address that decide who may be asked; no origin when it is no web address.
struct WebAddress {
  explicit WebAddress(const std::string& url) {
    // Read by the library that opens the connection, so that the two can't take one address for different hosts.
    const Curl& curl = Curl::Loaded();
    std::unique_ptr<CURLU, void (*)(CURLU*)> address(curl.Url(), curl.UrlCleanup);
    // Leaving here or at the scheme check keeps both flags false, so IsSafe refuses the address.
    if (curl.UrlSet(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return;
    auto part = [&](CURLUPart which) {
      char* text = nullptr;
      // With the default port filled in, an https address without a port and one with port 443
      // have the same Origin. A part that can't be had leaves text null and becomes an empty
      // string.
      curl.UrlGet(address.get(), which, &text, CURLU_DEFAULT_PORT);
      std::string copy = text ? text : "";
      curl.Free(text);
      return copy;
    };
    std::string scheme = part(CURLUPART_SCHEME);
    if (scheme != "https" && scheme != "http") return;
    std::string host = part(CURLUPART_HOST);
    Port = part(CURLUPART_PORT);
    Origin = scheme + "://" + host + ":" + Port;
    IsEncrypted = scheme == "https";
    IsLoopback = IsThisMachine(host);
  }
  /// Encrypted, or to this machine itself.
  bool IsSafe() const { return IsEncrypted || IsLoopback; }

  std::string Origin;  ///< scheme, host and port
  std::string Port;
  bool IsEncrypted = false;
  bool IsLoopback = false;
};

}  // namespace

/// One request on its way, with all that the library points into.
struct Web::Connections::Transfer {
  Transfer(RequestId id, WebRequest request, int redirects)
      : Id(id), Request(std::move(request)), Redirects(redirects) {}
  // The library keeps pointers to this object and its body, so a transfer must stay where it was
  // made.
  Transfer(const Transfer&) = delete;
  ~Transfer() {
    const Curl& curl = Curl::Loaded();
    // The handle refers to the header list, so it goes first.
    curl.EasyCleanup(Easy);
    curl.SlistFreeAll(Headers);
  }

  void Prepare() {
    const Curl& curl = Curl::Loaded();
    // RunThread gets from a finished handle back to its transfer through this pointer.
    curl.EasySetopt(Easy, CURLOPT_PRIVATE, this);
    curl.EasySetopt(Easy, CURLOPT_URL, Request.Url.c_str());
    curl.EasySetopt(Easy, CURLOPT_PROTOCOLS_STR, "https,http");
    curl.EasySetopt(Easy, CURLOPT_SSL_VERIFYPEER, 1L);
    curl.EasySetopt(Easy, CURLOPT_SSL_VERIFYHOST, 2L);
    curl.EasySetopt(Easy, CURLOPT_NOSIGNAL, 1L);
    curl.EasySetopt(Easy, CURLOPT_QUICK_EXIT, 1L);  // don't wait for the name of a host that nobody needs any more
    // An empty proxy also overrules one from the environment, which couldn't reach this machine
    // under a loopback address.
    if (WebAddress(Request.Url).IsLoopback) curl.EasySetopt(Easy, CURLOPT_PROXY, "");

    // No long body waits for the server's leave.
    Headers = curl.SlistAppend(Headers, "Expect:");
    for (const auto& [name, value] : Request.Headers) {
      // libcurl takes "Name:" as an order to leave that header out; "Name;" sends it with an empty
      // value.
      Headers = curl.SlistAppend(Headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    curl.EasySetopt(Easy, CURLOPT_HTTPHEADER, Headers);
    if (Request.Method == WebMethod::Post) {
      // The size is given because a body may contain zero bytes. The body isn't copied by the
      // library, so Request must keep it unchanged until the transfer is over.
      curl.EasySetopt(Easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(Request.Body.size()));
      curl.EasySetopt(Easy, CURLOPT_POSTFIELDS, Request.Body.c_str());
    }
    curl.EasySetopt(Easy, CURLOPT_WRITEDATA, this);
    curl.EasySetopt(Easy, CURLOPT_WRITEFUNCTION, Transfer::Receive);
    if (Request.StaysOutside) {
      curl.EasySetopt(Easy, CURLOPT_OPENSOCKETDATA, this);
      curl.EasySetopt(Easy, CURLOPT_OPENSOCKETFUNCTION, Transfer::OpenSocket);
    }
  }

  static std::size_t Receive(const char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    // Body never exceeds the limit, so the subtraction can't wrap, while adding the sizes could.
    // With a limit of 10 and 8 bytes here, 2 more are taken and 3 are refused.
    if (size > transfer.Request.LargestAnswer - transfer.Body.size()) {
      transfer.Refusal = "too large an answer";
      return CURL_WRITEFUNC_ERROR;
    }
    transfer.Body.append(data, size);
    return size;
  }

  /// Called with what the name of the host has led to.
  static curl_socket_t OpenSocket(void* self, curlsocktype, curl_sockaddr* target) {
    auto& transfer = *static_cast<Transfer*>(self);
    char ip[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
    getnameinfo(&target->addr, target->addrlen, ip, sizeof ip, port, sizeof port, NI_NUMERICHOST | NI_NUMERICSERV);
    // Judged by the number about to be connected to, so a public name that leads into the local
    // network is refused too.
    if (transfer.IsNearby(ip, port)) {
      transfer.Refusal = "an address of this computer or its network";
      // Refusal counts only if the whole transfer fails: the library may still succeed with
      // another address of the same host.
      return CURL_SOCKET_BAD;
    }
    // Close-on-exec keeps the socket from programs that the game starts.
    return socket(target->family, target->socktype | SOCK_CLOEXEC, target->protocol);
  }

  /// Whether the server stands at an address near by. The player's proxy may: it has another port.
  bool IsNearby(const std::string& ip, const std::string& port) const {
    // Compares with the port of the current Request.Url, so Complete has to ask before it writes
    // the redirect's target there.
    return port == WebAddress(Request.Url).Port && IsNearbyAddress(ip);
  }
  bool HasNearbyServer() const {
    char* ip = nullptr;
    long port = 0;
    Curl::Loaded().EasyGetinfo(Easy, CURLINFO_PRIMARY_IP, &ip);
    Curl::Loaded().EasyGetinfo(Easy, CURLINFO_PRIMARY_PORT, &port);
    return ip && IsNearby(ip, std::to_string(port));
  }

  RequestId Id;
  WebRequest Request;
  int Redirects;
  CURL* Easy = Curl::Loaded().EasyInit();
  curl_slist* Headers = nullptr;
  std::string Body;
  const char* Refusal = nullptr;  ///< why we ended it ourselves
};

Web::Connections::Connections(std::function<void(RequestId, WebAnswer)> finished) : finished_(std::move(finished)) {
  // Started in the body, when every member that RunThread uses has been built.
  thread_ = std::thread([this] { RunThread(); });
}

Web::Connections::~Connections() {
  {
    std::lock_guard guard(lock_);
    isEnding_ = true;
    endsBy_ = std::chrono::steady_clock::now() + LongestEnd;
    WakeThread();
  }
  // The thread removes its handles from multi_ before it ends; only then may multi_ be cleaned up.
  thread_.join();
  if (multi_) Curl::Loaded().MultiCleanup(multi_);
}

void Web::Connections::Begin(RequestId id, WebRequest request) {
  std::lock_guard guard(lock_);
  // Checked under the same lock as the entry below: a request is either refused here or already in
  // begun_ when LoadLibrary fails, and gets its answer both ways. finished_ runs with the lock
  // held here and in End, so it must not call back into this class.
  if (isOffline_) return finished_(id, WebAnswer::Failure("offline"));
  underWay_.insert(id);
  begun_.emplace_back(id, std::move(request));
  WakeThread();
}

void Web::Connections::Cancel(RequestId id) {
  std::lock_guard guard(lock_);
  // Nothing to do for a request that was answered already or never came here, such as one for a
  // local host.
  if (underWay_.erase(id) == 0) return;
  cancelled_.push_back(id);
  WakeThread();
}

/// While the library is loading, the thread is awake anyway.
void Web::Connections::WakeThread() {
  // Callers hold lock_, which guards multi_. A wake-up that comes before the thread sleeps makes
  // its next poll return at once, so none is lost.
  if (multi_) Curl::Loaded().MultiWakeup(multi_);
}

void Web::Connections::WaitFor(RequestId id, std::chrono::steady_clock::time_point until) {
  std::unique_lock guard(lock_);
  // End queues the answer before it lets go of the lock, so once this returns for an answered
  // request, the next Deliver can hand it out.
  answered_.wait_until(guard, until, [&] { return !underWay_.contains(id); });
}

bool Web::Connections::LoadLibrary() {
  try {
    // Loaded before the lock is taken, so that Begin and Cancel don't stand still meanwhile.
    void* multi = Curl::Loaded().MultiInit();
    std::lock_guard guard(lock_);
    multi_ = multi;
    return true;
  } catch (const std::exception& missing) {
    Log::Warning("The game is offline: ", missing.what());
    std::lock_guard guard(lock_);
    isOffline_ = true;
  }
  // The lock is free again, as End takes it itself. begun_ can be read without it, because
  // isOffline_ keeps Begin from adding more.
  for (const auto& [id, request] : begun_) End(id, WebAnswer::Failure("offline"));
  return false;
}

void Web::Connections::RunThread() {
  if (!LoadLibrary()) return;
  const Curl& curl = Curl::Loaded();
  while (true) {
    TakeOrders();
    int running = 0;
    curl.MultiPerform(multi_, &running);
    int left = 0;
    while (CURLMsg* message = curl.MultiInfoRead(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // The message is valid only until its handle is removed, so its contents are copied out
      // first.
      CURLcode code = message->data.result;
      Transfer* transfer = nullptr;
      curl.EasyGetinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      curl.MultiRemoveHandle(multi_, transfer->Easy);
      Complete(*transfer, code);
    }
    // In milliseconds. Network events, the library's own timers and WakeThread end the sleep
    // earlier.
    int longestSleep = 60'000;
    {
      std::lock_guard guard(lock_);
      // begun_ may have been filled since TakeOrders; those requests must be started before the
      // thread may end.
      const bool isDone = begun_.empty() && !IsSending();
      if (isEnding_ && (isDone || std::chrono::steady_clock::now() >= endsBy_)) break;
      // Short sleeps, so that the end of sending and endsBy_ are noticed in time.
      if (isEnding_) longestSleep = 10;
    }
    curl.MultiPoll(multi_, nullptr, 0, longestSleep, nullptr);
  }
  for (auto& [id, transfer] : transfers_) curl.MultiRemoveHandle(multi_, transfer->Easy);
  transfers_.clear();
}

bool Web::Connections::IsSending() const {
  return std::ranges::any_of(transfers_, [](const auto& entry) {
    const Transfer& transfer = *entry.second;
    curl_off_t sent = 0;
    Curl::Loaded().EasyGetinfo(transfer.Easy, CURLINFO_SIZE_UPLOAD_T, &sent);
    // Only posts hold up the end: with 300 of 1000 bytes sent this one still counts, with all 1000
    // it doesn't, answered or not.
    return transfer.Request.Method == WebMethod::Post && std::size_t(sent) < transfer.Request.Body.size();
  });
}

void Web::Connections::TakeOrders() {
  std::vector<std::pair<RequestId, WebRequest>> begun;
  std::vector<RequestId> cancelled;
  {
    // Held only for the swap. Start may reach End, which takes the same lock and would block
    // forever.
    std::lock_guard guard(lock_);
    begun.swap(begun_);
    cancelled.swap(cancelled_);
  }
  // Before the cancellations: a request begun and cancelled since the last round must be in
  // transfers_ to be found and removed below.
  for (auto& [id, request] : begun) Start(id, std::move(request), 0);
  for (RequestId id : cancelled) {
    auto transfer = transfers_.find(id);
    // It has ended already or was refused by Start.
    if (transfer == transfers_.end()) continue;
    Curl::Loaded().MultiRemoveHandle(multi_, transfer->second->Easy);
    transfers_.erase(transfer);
  }
}

void Web::Connections::Start(RequestId id, WebRequest request, int redirects) {
  // Redirects come through here as well, so each new address is checked like the first.
  if (!WebAddress(request.Url).IsSafe()) {
    return End(id, WebAnswer::Failure("not a safe web address: " + request.Url));
  }
  for (const auto& [name, value] : request.Headers) {
    // A line break in a value would start a header line of its own.
    if (HasControlCharacter(name) || HasControlCharacter(value)) {
      return End(id, WebAnswer::Failure("a line break in the header " + name));
    }
  }
  auto transfer = std::make_unique<Transfer>(id, std::move(request), redirects);
  transfer->Prepare();
  Curl::Loaded().MultiAddHandle(multi_, transfer->Easy);
  transfers_[id] = std::move(transfer);
}

void Web::Connections::Complete(Transfer& transfer, int code) {
  const Curl& curl = Curl::Loaded();
  // Out of the list first: a redirect takes the same place.
  std::unique_ptr<Transfer> ended = std::move(transfers_.extract(transfer.Id).mapped());
  if (code != CURLE_OK) {
    // Our own reason goes first; the library would only report a failed write or connection.
    return End(ended->Id, WebAnswer::Failure(ended->Refusal ? ended->Refusal : curl.EasyStrerror(CURLcode(code))));
  }

  long status = 0;
  char* target = nullptr;
  curl.EasyGetinfo(ended->Easy, CURLINFO_RESPONSE_CODE, &status);
  curl.EasyGetinfo(ended->Easy, CURLINFO_REDIRECT_URL, &target);
  // The library follows no redirects by itself here, so each one arrives at this place. A
  // redirected post isn't followed and ends as an HttpError with its 3xx status.
  if (target && ended->Request.Method == WebMethod::Get) {
    WebAddress address(target);
    // Redirects starts at 0, so five are followed and the sixth is refused.
    if (!address.IsSafe() || ended->Redirects == MostRedirects) {
      return End(ended->Id, WebAnswer::Failure(std::string("sent on to ") + target));
    }
    // What the headers prove is meant for one server alone.
    if (address.Origin != WebAddress(ended->Request.Url).Origin) ended->Request.Headers.clear();
    // Once the chain has been outside, the flag stays set for all further steps, while a server
    // near by may send on to another one near by.
    if (!ended->HasNearbyServer()) ended->Request.StaysOutside = true;
    // target belongs to the old handle, which ended keeps alive until this function returns.
    ended->Request.Url = target;
    return Start(ended->Id, std::move(ended->Request), ended->Redirects + 1);
  }

  End(ended->Id, WebAnswer::From(int(status), std::move(ended->Body)));
}

void Web::Connections::End(RequestId id, WebAnswer answer) {
  std::lock_guard guard(lock_);
  // A cancelled id is gone from underWay_, so its late answer is dropped.
  if (underWay_.erase(id) > 0) finished_(id, std::move(answer));
  answered_.notify_all();
}

}  // namespace quillon
