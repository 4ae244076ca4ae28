/*
 * Opens the download popup for a request, with DisableBackground set.
 */
#include "app/CommonPopupManager.h"

#include "app/content/DownloadPopup.h"

namespace quillon {

void CommonPopupManager::OpenDownloadPopup(const DownloadRequest& request) {
  Show<DownloadPopup>({.DisableBackground = true}, request);
}

}  // namespace quillon
