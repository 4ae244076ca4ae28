#pragma once
#include <optional>
#include <string>

#include "data/backend/ApiModels.h"
#include "engine/core/Task.h"

namespace quillon {

/// Fetches the file of tests, then tells the backend of the player. The answer brings that file along; it is none
/// when the backend stays silent.
///
/// Except for the start's own request, it is there to hand in a board: without one nothing is sent.
Task<std::optional<ApiModels::DataSaveResponse>> SendUserInfo(std::string gzipBoard, bool isInit);

}  // namespace quillon
