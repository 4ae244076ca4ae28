/*
 * Tests when a config tells the player of an update, and when that update is forced.
 */
#include "config/models/VeskModelMainConfig.h"
#include "engine/core/Log.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class VeskModelMainConfigTest : public GameTest {};

TEST_F(VeskModelMainConfigTest, OldVersionsAreAskedToUpdate) {
  Game.Platform().AppVersion = "1.9.9";
  struct Case {
    const char *Oldest, *Newest;
    bool IsForced, IsPresent;
  };
  // The parts of a version are compared as numbers, so 1.9.9 is older than 1.9.10. Blank texts set
  // no limit. A forced update also counts as present, even without a newest version.
  for (const Case& example : {Case{"2.0.0", "", true, true},
                              {"", "1.9.9", false, false},
                              {" ", "1.9.10", false, true},
                              {"1.0.0", "1.0.0", false, false}}) {
    const VeskModelMainConfig config{.max_version = example.Newest, .force_version = example.Oldest};
    EXPECT_EQ(config.IsForceUpdatePresent(), example.IsForced) << example.Oldest;
    EXPECT_EQ(config.IsUpdatePresent(), example.IsPresent) << example.Newest;
  }
  LogCapture log;
  EXPECT_FALSE(VeskModelMainConfig{.force_version = "newest"}.IsUpdatePresent()) << "no typing error locks players out";
}

}  // namespace
}  // namespace quillon
