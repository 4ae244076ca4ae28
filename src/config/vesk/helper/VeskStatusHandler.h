#pragma once
#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Run.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/system/Workers.h"

namespace quillon {

/// The steps from an answer of the configuration service to the stored features.
enum class VeskStatus : std::uint8_t {
  EncryptedDecryptData = 1,
  EncryptedDecompressedText = 2,
  EncryptedParseFeatures = 3,
  EncryptedResponseLast = 4,
  NonEncryptedParseFeatures = 5,
  FormatFeaturesRaw = 6,
  SaveFeaturesTotal = 7,  ///< all that follow
  SaveFeaturesGetResponseResult = 8,
  SaveFeaturesLoadLocalSavedFeatures = 9,
  SaveFeaturesGetSavedFeaturesResult = 10,
  SaveFeaturesForceSerializeToJson = 11,
  SaveFeaturesSaveToLocalFile = 12,
  SaveFeaturesGetResponseFinalResult = 13,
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

/// Tells the listeners of each step.
class VeskStatusHandler {
 public:
  static void Initialize() { listeners->clear(); }
  /// The listener must outlive the run. Nothing in this game calls it.
  static void TryAddListener(IVeskStatusListener& listener) { listeners->push_back(&listener); }

  static void OnStatusChanged(VeskStatus status, StatusState state) {
    for (IVeskStatusListener* listener : *listeners) listener->SetListenerStatus(status, state);
  }
  /// For a step that needs no time of its own, as it comes along with another.
  static void ReportDone(VeskStatus status) {
    for (StatusState state : {StatusState::Start, StatusState::Finish}) OnStatusChanged(status, state);
  }
  static void FinalizeAllStatus() {
    for (IVeskStatusListener* listener : *listeners) listener->AllStatusFinalized();
  }

 private:
  static inline ClassState<std::vector<IVeskStatusListener*>> listeners;
};

/// Has a worker take one step, and tells the listeners of its start and its end.
template <class Work>
Task<std::invoke_result_t<Work&>> TakeStep(VeskStatus status, Work work) {
  VeskStatusHandler::OnStatusChanged(status, StatusState::Start);
  auto result = co_await Run::Current().Workers().Do(std::move(work));
  VeskStatusHandler::OnStatusChanged(status, StatusState::Finish);
  co_return result;
}

}  // namespace quillon
