#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "config/vesk/collect/VeskEvent.h"

namespace quillon {

/// Events that are stored and sent together. Its id names its content for good: whoever changes a batch that was sent
/// gives it another time, and so another id.
struct EventBatch {
  std::int64_t BatchTs = 0;  ///< milliseconds UTC
  std::string BatchId;
  std::string UserId;
  std::string App;
  std::string Version;
  std::optional<std::string> AdvertisingId;
  std::string SessionId;

  std::string Os;
  std::string OsVersion;
  std::string DeviceModel;
  std::string DeviceType;
  std::string DeviceBrand;
  std::string DeviceLanguage;

  std::optional<std::string> Unknown;  ///< the service would like to hear more than the game can tell
  std::int32_t SentAttempts = 0;       ///< always 0, since it would change the content

  // Not sent.
  std::int32_t EventCount = 0;
  std::int32_t AttemptNumber = 0;  ///< how often the service has failed to take it
  bool MayHaveArrived = false;     ///< it was sent, and no answer came

  void SetTimestamp(std::int64_t milliseconds);
  void Add(const VeskEvent& event);
  /// Empties it, and gives it the present time. Nothing in this game calls it.
  void ResetBatch();

  std::string ToJson() const;
  /// None, with a warning, for a damaged text.
  static std::optional<EventBatch> FromJson(std::string_view json, std::string_view source);

  using Members =
      Fields<Field<&EventBatch::BatchTs, "batch_ts">, Field<&EventBatch::BatchId, "batch_id">,
             Field<&EventBatch::UserId, "user_id">, Field<&EventBatch::Os, "os">,
             Field<&EventBatch::OsVersion, "os_version">, Field<&EventBatch::Unknown, "install_source">,
             Field<&EventBatch::App, "app">, Field<&EventBatch::Version, "version">,
             Field<&EventBatch::AdvertisingId, "advertising_id">, Field<&EventBatch::Unknown, "vendor_id">,
             Field<&EventBatch::Unknown, "geo_region">, Field<&EventBatch::Unknown, "geo_city">,
             Field<&EventBatch::Unknown, "country">, Field<&EventBatch::Unknown, "privacy_info">,
             Field<&EventBatch::Unknown, "device_info">, Field<&EventBatch::DeviceModel, "device_model">,
             Field<&EventBatch::DeviceType, "device_type">, Field<&EventBatch::Unknown, "device_name">,
             Field<&EventBatch::DeviceBrand, "device_brand">, Field<&EventBatch::Unknown, "device_marketing_name">,
             Field<&EventBatch::Unknown, "device_hardware_model">,
             Field<&EventBatch::DeviceLanguage, "device_language">, Field<&EventBatch::SentAttempts, "attempt_number">,
             Field<&EventBatch::SessionId, "session_id">>;

 private:
  std::string events_;  ///< JSON, written once for each event and joined
};

/// What the event service says of a batch.
struct BatchSendResponse {
  std::int32_t Status = 0;
  std::string Error;

  /// Whether the batch needs no further thought: taken, known already, or refused for good.
  bool IsProcessed() const { return Status == 202 || Status == 400 || Status == 401 || Status == 409; }
  /// A status of 0 for anything else than an answer.
  static BatchSendResponse Read(std::string_view json);

  using Members = Fields<Field<&BatchSendResponse::Status, "status">, Field<&BatchSendResponse::Error, "error">>;
};

}  // namespace quillon
