/*
 * Takes the features' wishes for content from the queue to their callbacks. A request downloads
 * its labels, loads the object behind the first one and hands it over, all within one task that it
 * holds itself. The queue works through each request's Status: urgent labels are collected for a
 * joint download, whose outcome SettleDownloadingRequests then writes back, and
 * CheckAndDownloadRequests starts or answers those that are left. A request settled by a joint
 * download may have run no task of its own, which is why CallBackForgottenRequests exists.
 */
#include "app/content/ContentRequests.h"

#include <algorithm>

#include "app/content/Connection.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

// One request.

ContentPacks& ContentRequest::Packs() { return Run::Current().ContentPacks(); }

void ContentRequest::StartDownload() {
  DownloadHandle = Packs().Download(Labels);
  Status = DownloadStatus::Downloading;
  // While this task runs, IsServed is true and CheckAndDownloadRequests passes the request over.
  // After a failure it is false again, so a later check can start the download anew.
  download_ = AwaitDownloadHandle();
  download_.Under(MorvelBase::CancellationToken());
}

Task<> ContentRequest::AwaitDownloadHandle() {
  const std::shared_ptr<ContentRequest> self = shared_from_this();  // it may leave the queue meanwhile
  try {
    co_await DownloadHandle.Wait();
    Status = DownloadStatus::Downloaded;
    DownloadHandle.Release();
    // An object that is already there is kept. An empty label list makes at() throw, which counts
    // as a failure like any other.
    if (!DownloadedObject) DownloadedObject = co_await load_(Labels.at(0));
  } catch (const std::exception& failure) {
    if (DownloadHandle.IsValid()) Status = DownloadStatus::Failed;
    LogManager::LogWarning("The request ", RequestID, " has failed: ", failure.what());
    co_return;
  }
  // This stands outside the try, so an exception from the callback isn't taken for a failed
  // download.
  InvokeCallback();
}

void ContentRequest::InvokeCallback() {
  // Set before the call, so that a callback which runs the queue again finds this request served.
  hasCalledBack_ = true;
  if (DownloadCallback) DownloadCallback(DownloadedObject);
}

bool ContentRequest::IsForgotten() const {
  const bool isOver = Status == DownloadStatus::Failed || Status == DownloadStatus::Downloaded;
  return isOver && !IsServed();
}

// The queue.

static void Append(ContentLabels& labels, const ContentRequest& request) {
  labels.insert(labels.end(), request.Labels.begin(), request.Labels.end());
}

static bool IsDownloaded(const std::shared_ptr<ContentRequest>& request) {
  return request->Status == DownloadStatus::Downloaded;
}

DownloadStatus ContentRequests::GetRequestStatus(std::string_view requestID) const {
  const auto request = std::ranges::find(contentRequests_, requestID, &ContentRequest::RequestID);
  return request == contentRequests_.end() ? DownloadStatus::None : (*request)->Status;
}

ContentLabels ContentRequests::GetForegroundRequestLabels(Mark mark) {
  ContentLabels labels;
  for (const auto& request : contentRequests_) {
    // Failed requests are collected as well, which is how another try picks them up.
    if (IsDownloaded(request) || request->Priority != ContentRequest::AtStart) continue;
    Append(labels, *request);
    if (mark == Mark::AsDownloading) request->Status = DownloadStatus::Downloading;
  }
  return labels;
}

ContentLabels ContentRequests::GetBackgroundRequestLabels() const {
  ContentLabels labels;
  for (const auto& request : contentRequests_) {
    if (!IsDownloaded(request) && request->Priority == ContentRequest::Later) Append(labels, *request);
  }
  return labels;
}

ContentLabels ContentRequests::GetRequestLabels(std::string_view requestID) const {
  ContentLabels labels;
  for (const auto& request : contentRequests_) {
    if (request->RequestID == requestID) Append(labels, *request);
  }
  return labels;
}

void ContentRequests::RemoveRequest(std::string_view requestID) {
  std::erase_if(contentRequests_, [&](const auto& request) { return request->RequestID == requestID; });
}

// A request may go while its object is still loading; its task holds it until the callback is
// done.
void ContentRequests::ClearDownloadedRequests() { std::erase_if(contentRequests_, IsDownloaded); }

Task<> ContentRequests::CheckAndDownloadRequests() {
  // What is on the device waits for nobody.
  for (const auto& request : contentRequests_) {
    if (!IsDownloaded(request) && request->IsOnDevice()) request->StartDownload();
  }
  const bool isConnected = co_await Connection::CheckInternetConnection();
  // With one request Downloaded and one Pending, this is true: only the second is started, and the
  // first, if not yet served, is left to CallBackForgottenRequests. Offline it is false, and
  // whoever isn't served is answered with what there is, perhaps null.
  const bool downloads = isConnected && !std::ranges::all_of(contentRequests_, IsDownloaded);
  for (const auto& request : std::vector(contentRequests_)) {  // whoever is called back may change the queue
    if (request->IsServed()) continue;
    if (!downloads) {
      request->InvokeCallback();
    } else if (!IsDownloaded(request)) {
      request->StartDownload();
    }
  }
}

void ContentRequests::CallBackForgottenRequests() {
  for (const auto& request : std::vector(contentRequests_)) {
    if (request->IsForgotten()) request->InvokeCallback();
  }
}

void ContentRequests::SettleDownloadingRequests(DownloadStatus status) {
  for (const auto& request : contentRequests_) {
    if (request->Status == DownloadStatus::Downloading) request->Status = status;
  }
}

}  // namespace quillon
