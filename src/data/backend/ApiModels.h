#pragma once
#include <cstdint>

namespace quillon {

/// What the game and its servers say to each other.
struct ApiModels {
  struct DataSaveResponse {
    std::int64_t time = 0;  ///< of the server, in milliseconds since 1970; 0 if it doesn't say
  };
};

}  // namespace quillon
