#pragma once
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "support/TemporaryFolder.h"

namespace quillon {

/// A run of the game in the editor, where developers read every line of the log, with a clock and files of its own.
class UtilsTest : public testing::Test {
 protected:
  static RunSurroundings InEditor(const TemporaryFolder& folder, std::shared_ptr<DeviceClock> clock) {
    RunSurroundings surroundings;
    surroundings.Platform.Platform = Platform::Editor;
    surroundings.Clock = std::move(clock);
    surroundings.IsStepped = true;
    surroundings.Assets = folder.Path();
    return surroundings;
  }

  TemporaryFolder Assets;
  std::shared_ptr<HandClock> Clock = std::make_shared<HandClock>();
  quillon::Run Game{InEditor(Assets, Clock)};
};

}  // namespace quillon
