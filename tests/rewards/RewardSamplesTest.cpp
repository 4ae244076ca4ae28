/*
 * Runs the popup of reward samples in a headless gallery, frame by frame, and checks that its
 * shows follow one another. Two chests are clicked twice each, then tokens are thrown, and input
 * must be active at each check.
 */
#include <gtest/gtest.h>

#include "devtools/gallery/RewardSamplesPopup.h"
#include "engine/Run.h"
#include "engine/scene/Object.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "outside/MakersServers.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"
#include "rewards/chests/AutoOpeningChest.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {
namespace {

TEST(RewardSamplesTest, TheGalleryPlaysThemAllAndGoesOn) {
  const RunSurroundings surroundings =
      Surround({.Headless = true, .Seed = 1, .Settings = {{"popup", "RewardSamplesPopup"}}, .Scene = "gallery"});
  MakersServers servers(surroundings);
  quillon::Run run(surroundings);
  StartGame(servers, "gallery");
  auto play = [&](int seconds) {
    for (int frame = 0; frame < 20 * seconds; ++frame) run.Step(0.05);
  };
  // One child of the area isn't counted. The size is unsigned, so an empty area would give a huge
  // number.
  auto inFlight = [] { return RewardTargets::InFront().value().Area->Children().size() - 1; };
  play(3);
  const Ref<RewardSamplesPopup> samples = PopupManager::Instance()->FindPopup<RewardSamplesPopup>();

  for (auto open : {&RewardSamplesPopup::OpenFeverChest, &RewardSamplesPopup::OpenLadderChest}) {
    (*samples.*open)();
    for (int tap = 0; tap < 2; ++tap) {
      play(2);
      ASSERT_TRUE(MorvelBase::IsInputActive());
      // Nothing flies before the first click; two seconds after it, something must.
      EXPECT_EQ(inFlight() > 0, tap == 1);
      samples->Owner().GetInChildren<AutoOpeningChest>()->ClickActionChest();
    }
  }
  samples->ThrowTokens();
  play(3);
  EXPECT_EQ(inFlight(), 0u);
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

}  // namespace
}  // namespace quillon
