#pragma once
#include "framework/core/MorvelSubscriber.h"
#include "framework/utils/UtilsData.h"

namespace quillon {

/// The writer of the player's records. It saves nothing yet.
class SaveManager : public MorvelSubscriber {
 public:
  /// Saves all of these records in one job. They are read before this returns.
  void SaveMap(const UtilsData::Records& /*records*/, bool /*skipDiskWrite*/) {}
  void SaveAnalyticsEntity() {}
};

}  // namespace quillon
