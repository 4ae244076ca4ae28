#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/core/ClassState.h"

namespace quillon {

/// What can go wrong inside the configuration library.
enum class VeskSDKErrorName : std::uint8_t {
  SaveDataToLocalFileAsync = 5,
  LoadDataFromLocalFileAsync = 6,
  GetCachedFeatures = 7,
  FetchFeaturesInner = 8,
  GetFeatures = 9,
  FetchFeatureProcess = 10,
  ProcessFeatureConditions = 11,
  GetFeatureValueInternal = 12,
  ProcessExperiment = 14,
  DecompressGzip = 15,
};

/// Somebody who gathers the library's errors.
class IVeskExceptionLogger {
 public:
  virtual void LogFirebaseEvent(VeskSDKErrorName errorName, const std::string& message, std::int32_t code) = 0;

 protected:
  ~IVeskExceptionLogger() = default;
};

/// Reports each kind of error once a run, if there is somebody to hear it.
class VeskExceptionHandler {
 public:
  /// The logger must outlive the run, or be replaced by none. Nothing in this game calls it.
  static void Initialize(IVeskExceptionLogger* newLogger) {
    *logger = newLogger;
    sendLogErrorNameList->clear();
  }
  static void LogFirebaseEvent(VeskSDKErrorName errorName, const std::string& message, std::int32_t code = 0) {
    if (*logger && sendLogErrorNameList->insert(errorName).second) {
      (*logger)->LogFirebaseEvent(errorName, message, code);
    }
  }

 private:
  static inline ClassState<IVeskExceptionLogger*> logger;
  static inline ClassState<std::set<VeskSDKErrorName>> sendLogErrorNameList;
};

}  // namespace quillon
