#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "engine/system/web/Web.h"

namespace quillon {

/// The thread that holds the sockets. It knows nothing of the game: requests go in, answers come out, and both ends are
/// guarded by one lock.
class Web::Connections {
 public:
  explicit Connections(std::function<void(RequestId, WebAnswer)> finished);
  /// What is to be posted still leaves, unless that takes longer than a second. No answer is waited for.
  ~Connections();

  void Begin(RequestId id, WebRequest request);
  void Cancel(RequestId id);
  /// Returns when the request has been answered, or at that moment.
  void WaitFor(RequestId id, std::chrono::steady_clock::time_point until);

 private:
  struct Transfer;

  void WakeThread();
  void RunThread();
  bool IsSending() const;
  /// Takes longer than a frame, so the thread begins with it. False, with a warning, when the library is missing.
  bool LoadLibrary();
  void TakeOrders();
  void Start(RequestId id, WebRequest request, int redirects);
  void Complete(Transfer& transfer, int code);
  void End(RequestId id, WebAnswer answer);

  std::function<void(RequestId, WebAnswer)> finished_;

  std::mutex lock_;
  void* multi_ = nullptr;  ///< none until the library is loaded
  bool isOffline_ = false;
  std::condition_variable answered_;
  std::vector<std::pair<RequestId, WebRequest>> begun_;
  std::vector<RequestId> cancelled_;
  std::set<RequestId> underWay_;
  bool isEnding_ = false;
  std::chrono::steady_clock::time_point endsBy_;

  std::map<RequestId, std::unique_ptr<Transfer>> transfers_;  ///< for the thread alone
  std::thread thread_;
};

}  // namespace quillon
