/*
 * Raises two analytics events for one download: the constructor raises the first and notes the
 * time, and Finish raises the second with the milliseconds in between.
 */
#include "app/content/DownloadProgress.h"

#include "engine/core/EnumNames.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

DownloadReport::DownloadReport(std::string name, DownloadType type)
    : name_(std::move(name)), trigger_(EnumName(type)), start_(UtilsDate::CurrentMillisecondUtc()) {
  EventBus<FirebaseEvents::DownloadStatus>::Raise({.Start = true, .DownloadName = name_, .Trigger = trigger_});
}

// No destructor calls this, so a download that throws beforehand leaves only its start event.
void DownloadReport::Finish() const {
  EventBus<FirebaseEvents::DownloadStatus>::Raise(
      {.DownloadName = name_, .Trigger = trigger_, .DownloadTime = UtilsDate::CurrentMillisecondUtc() - start_});
}

}  // namespace quillon
