#pragma once
#include <cstdint>
#include <functional>
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct LeaderboardEntity;

/// What is known of the lists when they are shown.
struct LeaderboardRequest {
  std::shared_ptr<quillon::LeaderboardEntity> LeaderboardEntity;
  bool IsUserEligible = false;
  bool IsLeaderboardSuccess = false;
  bool OpenNamePopup = false;
  bool IsLoading = false;
  bool InternetError = false;
  std::function<void()> CloseAction;
  bool IsWeeklySuccess = false;
  bool IsWeeklyWaiting = false;
  std::int32_t WeeklySize = 0;
  bool Tutorial = false;
  std::int32_t HandlerId = 0;
};

/// The best players. It doesn't open yet.
class LeaderboardController : public BasePopup {
 public:
  std::string GetName() const override { return "leaderboard_popup"; }
  void Initialize(const LeaderboardRequest& /*request*/) {}
};

}  // namespace quillon
