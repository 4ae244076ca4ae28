#include "outside/OutsideServices.h"

#include <optional>

#include "engine/Run.h"
#include "engine/core/ClassState.h"
#include "outside/local/LocalAds.h"
#include "outside/local/LocalNotifications.h"
#include "outside/local/LocalReporting.h"
#include "outside/local/LocalReview.h"
#include "outside/local/LocalStore.h"

namespace quillon {

OutsideServices& OutsideServices::Current() {
  static ClassState<std::optional<OutsideServices>> current;
  if (!*current) {
    Run& run = Run::Current();
    *current = {.Ads = std::make_shared<LocalAds>(run),
                .Analytics = std::make_shared<LocalAnalytics>(run),
                .Attribution = std::make_shared<LocalAttribution>(run),
                .Social = std::make_shared<LocalSocialNetwork>(run),
                .Notifications = std::make_shared<LocalNotifications>(run),
                .Store = std::make_shared<LocalStore>(run),
                .Review = std::make_shared<LocalReview>(run)};
  }
  // The reference leads to the kept set itself, so assigning to a member replaces that service for
  // everybody who asks Current later; a shared_ptr taken earlier still holds the old one.
  return **current;
}

}  // namespace quillon
