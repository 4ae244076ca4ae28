#pragma once
#include <memory>
#include <string>

namespace quillon {

class LocalService;

/// Puts the local service behind real HTTP on this machine, for as long as the object lives.
class LoopbackServer {
 public:
  /// The encrypted one has a certificate that nobody vouches for.
  enum class Kind { Plain, Encrypted };

  explicit LoopbackServer(LocalService& service, Kind kind = Kind::Plain);
  ~LoopbackServer();

  /// "http://127.0.0.1:PORT"
  const std::string& Address() const { return address_; }

 private:
  struct Server;
  std::unique_ptr<Server> server_;
  std::string address_;
};

}  // namespace quillon
