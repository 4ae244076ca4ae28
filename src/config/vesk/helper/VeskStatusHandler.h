#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/ClassState.h"

namespace quillon {

/// The steps from an answer of the configuration service to the stored features.
enum class VeskStatus : std::uint8_t {
  EncryptedDecryptData = 1,
  EncryptedDecompressedText,
  EncryptedParseFeatures,
  EncryptedResponseLast,
  NonEncryptedParseFeatures,
  FormatFeaturesRaw,
  SaveFeaturesTotal,
  SaveFeaturesGetResponseResult,
  SaveFeaturesLoadLocalSavedFeatures,
  SaveFeaturesGetSavedFeaturesResult,
  SaveFeaturesForceSerializeToJson,
  SaveFeaturesSaveToLocalFile,
  SaveFeaturesGetResponseFinalResult,
};

enum class StatusState : std::uint8_t { None, Start, Finish };

/// Somebody who shows how far the features are.
class IVeskStatusListener {
 public:
  virtual void SetListenerStatus(VeskStatus status, StatusState state) = 0;
  virtual void AllStatusFinalized() = 0;

 protected:
  ~IVeskStatusListener() = default;
};

/// Tells the listeners of each step, always on the main thread, though some steps are taken on others.
class VeskStatusHandler {
 public:
  static void Initialize() { listeners->clear(); }
  /// The listener must outlive the run.
  static void TryAddListener(IVeskStatusListener& listener) { listeners->push_back(&listener); }

  static void OnStatusChanged(VeskStatus status, StatusState state);
  static void FinalizeAllStatus();

 private:
  static inline ClassState<std::vector<IVeskStatusListener*>> listeners;
};

/// One step, from its start to the end of the block.
class StatusStep {
 public:
  explicit StatusStep(VeskStatus status) : status_(status) {
    VeskStatusHandler::OnStatusChanged(status_, StatusState::Start);
  }
  ~StatusStep() { VeskStatusHandler::OnStatusChanged(status_, StatusState::Finish); }
  StatusStep(const StatusStep&) = delete;

 private:
  VeskStatus status_;
};

}  // namespace quillon
