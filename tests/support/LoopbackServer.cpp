/*
 * Serves a LocalService over real HTTP or HTTPS on 127.0.0.1. The constructor sends GET and POST
 * to one handler, binds a free port and then starts the listening thread. The handler passes each
 * request to the service and plays back its answer, with its delay, status and possible
 * breaking-off. The destructor wakes the answers that still wait, stops the server and joins the
 * thread; a lock, a condition and a flag link it to the handlers.
 */
#include "support/LoopbackServer.h"

#include <httplib.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "outside/LocalService.h"

namespace quillon {

struct LoopbackServer::Server {
  void Answer(LocalService& service, const httplib::Request& request, httplib::Response& response) {
    WebHeaders headers(request.headers.begin(), request.headers.end());
    WebMethod method = request.method == "POST" ? WebMethod::Post : WebMethod::Get;
    // Asked before the lock is taken, so requests on several connections can be in the service at
    // once.
    ServiceAnswer answer = service.Answer({method, request.target, headers, request.body, {}});

    std::unique_lock guard(Lock);
    // Waiting lets go of the lock, so delays of several answers run side by side. The end of the
    // server cuts them short.
    Ending.wait_for(guard, std::chrono::duration<double>(answer.DelaySeconds), [this] { return IsEnding; });
    response.status = answer.Status;
    if (answer.Status / 100 == 3) response.set_header("Location", answer.Body);
    if (answer.Arrives == Arrives::Whole) {
      response.set_content(answer.Body, "application/json");
      return;
    }
    // Promises the whole length, and then hangs up.
    std::string part = answer.Arrives == Arrives::Half ? answer.Body.substr(0, answer.Body.size() / 2) : "";
    // One byte more than the body, so that even an empty one stays incomplete. Half of a ten-byte
    // body promises 11 bytes and sends 5; returning false then breaks off.
    response.set_content_provider(answer.Body.size() + 1, "application/json",
                                  [part](std::size_t, std::size_t, httplib::DataSink& sink) {
                                    sink.write(part.data(), part.size());
                                    return false;
                                  });
  }

  std::unique_ptr<httplib::Server> Http;
  std::thread Thread;
  std::mutex Lock;
  std::condition_variable Ending;
  bool IsEnding = false;
};

static std::unique_ptr<httplib::Server> MakeEncryptedServer() {
  std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1, 0);
  // Issuer and subject are the same, so the certificate is signed with its own key.
  X509_set_issuer_name(certificate.get(), name);
  X509_set_pubkey(certificate.get(), key.get());
  X509_sign(certificate.get(), key.get(), EVP_sha256());
  return std::make_unique<httplib::SSLServer>(certificate.get(), key.get());
}

// The handler keeps a reference to the service, which must outlive this object.
LoopbackServer::LoopbackServer(LocalService& service, Kind kind) : server_(std::make_unique<Server>()) {
  server_->Http = kind == Kind::Encrypted ? MakeEncryptedServer() : std::make_unique<httplib::Server>();
  httplib::Server& http = *server_->Http;
  auto answer = [this, &service](const httplib::Request& request, httplib::Response& response) {
    server_->Answer(service, request, response);
  };
  http.Get(".*", answer);
  http.Post(".*", answer);
  http.set_keep_alive_max_count(1);  // an idle connection would hold up the end
  http.set_socket_options([](socket_t socket) {
    int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  // Binding comes before the thread starts, so the address already holds the real port when the
  // constructor returns.
  address_ = std::string(kind == Kind::Encrypted ? "https" : "http") +
             "://127.0.0.1:" + std::to_string(http.bind_to_any_port("127.0.0.1"));
  server_->Thread = std::thread([&http] { http.listen_after_bind(); });
}

LoopbackServer::~LoopbackServer() {
  {
    // Set under the lock, or a handler between its check and its sleep would miss the wake-up.
    std::lock_guard guard(server_->Lock);
    server_->IsEnding = true;
  }
  server_->Ending.notify_all();
  while (!server_->Http->is_running()) std::this_thread::yield();  // a stop before the start would be lost
  server_->Http->stop();
  server_->Thread.join();
}

}  // namespace quillon
