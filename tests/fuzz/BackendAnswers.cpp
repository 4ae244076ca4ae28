#include "Fuzz.h"
#include "data/backend/ApiModels.h"
#include "engine/core/json/Json.h"

namespace quillon {

/// What the backend and the asset host answer at the start, and to a score.
void TryText(std::string_view text) {
  FromJson<ApiModels::LoginResponse>(text);
  FromJson<MorvelRemoteConfig>(text);

  // The tests in it are stored, and must come back as they were.
  const auto info = FromJson<ApiModels::DataSaveResponse>(text);
  if (!info) return;
  const std::string stored = ToJson(*info);
  Demand(ToJson(FromJson<ApiModels::DataSaveResponse>(stored).value()) == stored);
}

}  // namespace quillon
