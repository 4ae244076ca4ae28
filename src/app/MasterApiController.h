#pragma once
#include <functional>
#include <optional>

#include "data/backend/ABTest.h"
#include "data/backend/ApiModels.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/system/web/Web.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The game's line to its own servers: it tells them of the player and his score, and fetches the file of tests.
/// Whoever asks is called back exactly once and within five seconds; an answer that comes later is dropped.
class MasterApiController : public MorvelSubscriber,
                            public IEventReceiver<MetaEvents::LeaderboardPageInitialized>,
                            public IEventReceiver<CommonEvents::OpenSplashScreen> {
 public:
  /// Told the answer, or none.
  using DataSaveCallback = std::function<void(const std::optional<ApiModels::DataSaveResponse>&)>;
  using RemoteConfigCallback = std::function<void(const std::optional<MorvelRemoteConfig>&)>;

  static constexpr std::int32_t ApiTimeout = 5;  ///< seconds
  /// They go with every request to the maker's servers; token, proof and key to the backend only.
  static inline ClassState<WebHeaders> DefaultHeaders;
  /// For all who speak to those servers: with these headers. Without a body it is a GET.
  static void Send(std::string url, std::optional<std::string> body, Web::Done done, double timeout = ApiTimeout);
  /// For the log: how the answer begins, without any secret that it repeats, then status and error.
  static std::string DescribeFailure(const WebAnswer& answer);

  virtual void SendDataSaveRequest(const ApiModels::DataSaveRequest& request, DataSaveCallback callback);
  virtual void SendRemoteConfigRequest(RemoteConfigCallback callback);
  enum class SocialChange { Login, Logout };
  /// Nothing in this game calls it: nobody signs in.
  void SendSocialStatusChangeRequest(const ApiModels::DataSaveRequest& request, SocialChange change,
                                     DataSaveCallback callback);

  /// For the leaderboards. How it went is told by `MetaEvents::ScoreUpdated`: for a weekly score as soon as it is
  /// known, otherwise when the leaderboard's page is next set up.
  virtual void SubmitScore(std::int32_t newLevel, bool onlyWeekly);

 private:
  enum class Submission : std::int32_t { Idle = -2, Pending, Failed, Succeeded };

  void OnEvent(MetaEvents::LeaderboardPageInitialized) override { WaitForSubmitScore(/*isWeekly=*/false); }
  void OnEvent(CommonEvents::OpenSplashScreen) override { splashOpened_ = true; }

  void TakeScoreAnswer(const WebAnswer& answer);
  Task<> WaitForSubmitScore(bool isWeekly);

  Submission leaderboardUpdateStatus_ = Submission::Idle;
  bool splashOpened_ = false;
};

}  // namespace quillon
