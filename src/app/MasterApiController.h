#pragma once
#include <functional>
#include <optional>

#include "data/backend/ABTest.h"
#include "data/backend/ApiModels.h"
#include "engine/Run.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/system/Web.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The game's line to its own servers. Nobody has answered there yet.
class MasterApiController : public MorvelSubscriber {
 public:
  /// Told the answer, or none.
  using DataSaveCallback = std::function<void(const std::optional<ApiModels::DataSaveResponse>&)>;
  using RemoteConfigCallback = std::function<void(const std::optional<MorvelRemoteConfig>&)>;

  /// They go with every request of the game.
  static inline ClassState<WebHeaders> DefaultHeaders;
  /// How the newer servers know the game.
  static std::string GetAppKey() { return Run::Current().Settings().Text("app_key"); }

  virtual void SendDataSaveRequest(const ApiModels::DataSaveRequest& /*request*/, DataSaveCallback callback) {
    Tasks::Later([callback = std::move(callback)] { callback({}); });
  }
  virtual void SendRemoteConfigRequest(RemoteConfigCallback callback) {
    Tasks::Later([callback = std::move(callback)] { callback({}); });
  }
  /// For the leaderboards.
  virtual void SubmitScore(std::int32_t /*newLevel*/, bool /*onlyWeekly*/) {}
};

}  // namespace quillon
