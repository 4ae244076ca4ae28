/*
 * Checks what each kind of log call writes by platform and build, in a run of its own for every
 * case. The calls ending in All write in each case, plain ones just in the editor or in a
 * developer build with services, and LogSkip() never.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "services/SDKController.h"

namespace quillon {

TEST(LogManager, PlayersSeeOnlyWhatIsMeantForAll) {
  const std::string some = "MorvelGames: c\nwarning: MorvelGames : d\n";
  const std::string all = "MorvelGames: a1\nwarning: MorvelGames: b\n" + some;
  const struct {
    quillon::Platform Platform;
    bool IsDeveloperBuild;
    bool HasServices;
    std::string Text;
  } cases[] = {
      {Platform::Android, false, true, some},
      {Platform::Android, true, false, some},
      {Platform::Android, true, true, all},
      {Platform::Editor, false, false, all},
  };
  for (const auto& [platform, isDeveloperBuild, hasServices, text] : cases) {
    RunSurroundings surroundings;
    surroundings.Platform.Platform = platform;
    surroundings.Platform.IsDeveloperBuild = isDeveloperBuild;
    const quillon::Run run(surroundings);
    if (hasServices) Object::Make("services").Add<SDKController>();
    // Made after the services, so that nothing logged while they are set up is compared.
    const LogCapture log;
    LogManager::Log("a", 1);
    LogManager::LogWarning("b");
    LogManager::LogAll("c");
    LogManager::LogWarningAll("d");
    LogManager::LogSkip("e");
    EXPECT_EQ(log.Text(), text);

    LogManager::Initialize("Tiles");  // for this run alone
    LogManager::LogAll("f");
    // The capture still holds the earlier lines, so just the end is compared.
    EXPECT_TRUE(log.Text().ends_with("\nTiles: f\n"));
  }
}

}  // namespace quillon
