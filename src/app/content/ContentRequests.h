#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/system/web/ContentPacks.h"

namespace quillon {

using ContentLabels = std::vector<std::string>;

enum class DownloadStatus : std::int32_t { None, Pending, Downloading, Downloaded, Failed };

/// Somebody's wish for content. He is called back with what its first label stands for, or with none, and may then
/// load that by himself.
///
///     AddRequest(ContentRequest::For<FeatureContent>(label, {label}, ContentRequest::AtStart, callback));
class ContentRequest : public OutlivesItsTasks, public std::enable_shared_from_this<ContentRequest> {
 public:
  // Priorities.
  static constexpr std::int32_t AtStart = 1;  ///< comes with the download that home waits for
  static constexpr std::int32_t Later = 0;

  template <class T>
  static std::shared_ptr<ContentRequest> For(std::string requestID, ContentLabels labels, std::int32_t priority,
                                             std::function<void(std::shared_ptr<T>)> callback);

  std::string RequestID;
  ContentLabels Labels;
  std::int32_t Priority = Later;
  DownloadStatus Status = DownloadStatus::Pending;
  ContentOperation DownloadHandle;
  std::function<void(const std::shared_ptr<void>&)> DownloadCallback;
  std::shared_ptr<void> DownloadedObject;

  /// Calls back when it succeeds, and only then.
  void StartDownload();
  void InvokeCallback();
  bool IsOnDevice() const { return Packs().DownloadSize(Labels) == 0; }
  /// It has called back, or is about to.
  bool IsServed() const { return hasCalledBack_ || download_.IsRunning(); }
  /// It is over, and nobody is going to call back: it has failed, or another download has brought it along.
  bool IsForgotten() const;

 private:
  template <class T>
  static Task<std::shared_ptr<void>> Load(std::string label);
  static ContentPacks& Packs();
  Task<> AwaitDownloadHandle();

  Task<std::shared_ptr<void>> (*load_)(std::string label) = nullptr;
  Task<> download_;
  bool hasCalledBack_ = false;
};

/// The wishes for content in the order in which they came. Several may have one id.
class ContentRequests : public OutlivesItsTasks {
 public:
  void AddRequest(std::shared_ptr<ContentRequest> request) { contentRequests_.push_back(std::move(request)); }
  void ClearDownloadedRequests();
  enum class Mark { Nothing, AsDownloading };
  /// The labels of those that aren't downloaded yet.
  ContentLabels GetForegroundRequestLabels(Mark mark);

  // Nothing in this game calls these.
  ContentLabels GetBackgroundRequestLabels() const;
  /// Of all with that id.
  ContentLabels GetRequestLabels(std::string_view requestID) const;
  /// Of the first one with that id.
  DownloadStatus GetRequestStatus(std::string_view requestID) const;
  void ClearContentRequests() { contentRequests_.clear(); }
  void RemoveRequest(std::string_view requestID);

  /// Starts the downloads that are left. When none is, or there is no connection, it calls back instead.
  Task<> CheckAndDownloadRequests();
  /// For those who can't wait for ever.
  void CallBackForgottenRequests();

 protected:
  /// A download has ended for all that were being downloaded.
  void SettleDownloadingRequests(DownloadStatus status);

 private:
  std::vector<std::shared_ptr<ContentRequest>> contentRequests_;
};

template <class T>
std::shared_ptr<ContentRequest> ContentRequest::For(std::string requestID, ContentLabels labels, std::int32_t priority,
                                                    std::function<void(std::shared_ptr<T>)> callback) {
  auto request = std::make_shared<ContentRequest>();
  request->RequestID = std::move(requestID);
  request->Labels = std::move(labels);
  request->Priority = priority;
  request->load_ = &Load<T>;
  if (callback) {
    request->DownloadCallback = [callback](const auto& object) { callback(std::static_pointer_cast<T>(object)); };
  }
  return request;
}

template <class T>
Task<std::shared_ptr<void>> ContentRequest::Load(std::string label) {
  const Content<T> content = Packs().Load<T>(label);
  co_await content.Wait();
  co_return content.Result();
}

}  // namespace quillon
