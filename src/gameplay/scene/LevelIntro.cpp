/*
 * Plays the entrance and the exit of a level as coroutines over one `LevelScenery`. Both ways
 * share the sequence for the top bar and the tray, which also blocks input. On the way in, popups
 * come next, and the callback handed to the popup queue starts the tiles. On the way out, the
 * tiles are switched off together and the bottom bar leaves last.
 */
#include "gameplay/scene/LevelIntro.h"

#include <numeric>

#include "config/models/VeskAutoPopupConfig.h"
#include "data/Game.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayTopView.h"
#include "popups/AutoPopupManager.h"

namespace quillon {

static AutoPopupManager& AutomaticPopups() { return *PlayedGame().AutoPopupManager; }

// Input is blocked here and not given back: `InitialAnimation` and the popup queue take over from
// there.
static Task<> AnimationSequence(LevelScenery level, bool isQuit, bool opensSplash) {
  BlockInput();
  LogManager::Log("Play: Will open splash: ", opensSplash ? "True" : "False");
  if (opensSplash) {
    co_await Seconds(1.8f);
    EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  }
  co_await Seconds(0.2f);
  level.TopView->AnimateButton(0.3f, 0.05f, isQuit);
  co_await Seconds(0.2f);
  level.Tray->Animate(0.3f, isQuit);
  level.TopView->AnimateLevelText(0.3f, 0.95f, isQuit);
  co_await Seconds(0.1f);
  AutomaticPopups().SetActiveRule(AutoPopupOpenRule::OpenBeforeCurrencyHoldTile);
}

/// By layer. Empty ones take no time.
static std::vector<float> CalculateTileAnimDuration(const std::vector<TileList>& layers, const Curve& curve) {
  std::vector<float> durations;
  int filled = 0;
  // Just filled layers move along the curve. With layers of 5, 0 and 3 tiles the curve is read at
  // 0 and 1/9, and the empty one gets 0 seconds.
  for (const TileList& tiles : layers) durations.push_back(tiles.empty() ? 0 : curve.At(float(filled++) / 9));
  return durations;
}

static Task<> TileAnimationRoutine(LevelScenery level, std::vector<float> durations) {
  for (std::size_t i = 0; i < level.Layers.size(); i++) {
    if (level.Layers[i].empty()) continue;
    for (const Ref<TileItem>& tile : level.Layers[i]) tile->InitialAnimation(durations[i]);
    co_await Seconds(durations[i]);
  }
  // Tiles already held appear together, after the last layer, at the pace of the first; 0.15 s
  // serves when there are no layers.
  for (const Ref<TileItem>& tile : level.HeldTiles) tile->InitialAnimation(durations.empty() ? 0.15f : durations[0]);
  for (const TileList& tiles : level.Layers) {
    for (const Ref<TileItem>& tile : tiles) tile->InitialMaskAnimation(0.5f);
  }
  MorvelBase::IsAnimating(false);
}

Task<> InitialAnimation(LevelScenery level, Curve layerDurations, bool opensSplash, Token board) {
  co_await AnimationSequence(level, /*isQuit=*/false, opensSplash).Under(board);
  const std::vector<float> durations = CalculateTileAnimDuration(level.Layers, layerDurations);
  const float total = std::accumulate(durations.begin(), durations.end(), 0.f);
  // Started but not awaited yet, so the boosters move while popups and tiles have their turn. They
  // get the total time of the tiles.
  const Task<> boosters = level.BottomView->Animate(0.3f, 0.05f, total, false);
  // The last popup to close lets the tiles appear.
  auto showTiles = [level, board, durations] {
    // The queue may call this after the board has ended.
    if (board.IsCancelled()) return;
    AutomaticPopups().SetActiveRule(AutoPopupOpenRule::OpenBeforeTokensAllowTile);
    AutomaticPopups().IsNextPopupOpened();
    BlockInput(InputBlock::Prioritized);
    TileAnimationRoutine(level, durations).Under(board);
  };
  const bool isPopupOpen = co_await AutomaticPopups().IsNextPopupOpened(showTiles);
  // An open popup needs input; `showTiles` blocks it again.
  if (isPopupOpen) GiveInputBack(InputBlock::Prioritized);
  co_await boosters;
  level.Tray->InitAnimatePlusOne(0.3f, false);
}

Task<> QuitAnimation(LevelScenery level) {
  MorvelBase::IsAnimating(true);
  co_await AnimationSequence(level, /*isQuit=*/true, /*opensSplash=*/false);
  // `level` is a copy, so the caller's layers don't grow.
  level.Layers.push_back(level.HeldTiles);
  for (const TileList& tiles : level.Layers) {
    for (const Ref<TileItem>& tile : tiles) tile->Owner().SetActive(false);
  }
  level.Tray->InitAnimatePlusOne(0.3f, true);
  co_await level.BottomView->Animate(0.3f, 0.05f, 0, true);
}

}  // namespace quillon
