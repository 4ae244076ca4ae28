#pragma once
#include <gtest/gtest.h>

#include <string_view>

#include "framework/widgets/MorvelProgressBar.h"
#include "home/MetaScene.h"
#include "playtest/Player.h"

// The steps that the journeys of many subjects take.
namespace quillon {

/// Until home has all its pages, and nothing lies in front of it any more: no ad, no popup, no tooltip.
inline void ComeHome(Player& player) {
  ASSERT_TRUE(player.Await([] { return *MetaScene::ArePagesInitialized; }));
  player.ClosePopups();
}

/// The next level, from wherever the player is. What opens afterwards stays open.
inline void WinALevel(Player& player) {
  player.EnterLevel();
  player.Win();
  player.Idle();
}

inline void WinAndComeHome(Player& player) {
  WinALevel(player);
  ComeHome(player);
}

/// One tap opens it, and one on `leave` sends its rewards on their way.
inline void OpenChest(Player& player, std::string_view leave = "OpeningChest/Background") {
  player.Tap("OpeningChest/Background");
  player.Tap(leave);
}

/// Whether a bar glows and throws dust, as it does while it fills.
inline bool IsShining(const MorvelProgressBar& bar) {
  return bar.ProgressGlow->Tint.a > 0.5f && bar.ProgressDust && bar.ProgressDust->Count() > 0;
}

}  // namespace quillon
