#pragma once
#include "engine/Run.h"
#include "engine/system/Folders.h"

namespace quillon {

/// For a run that reads the game's own layouts, texts and pictures.
inline RunSurroundings WithShippedAssets(RunSurroundings surroundings = {}) {
  surroundings.Assets = Folders::Assets();
  surroundings.Built = Folders::Built();
  return surroundings;
}

}  // namespace quillon
