#pragma once
#include "engine/core/Math.h"

namespace quillon {

/// The board, as fingers reach it. They are counted from 0 to 4, and points are those of the world.
class IGameplayInput {
 public:
  enum class Touch { Press, Release };

  virtual void GamePlayInput(Vec2 position, Touch touch, int touchId) = 0;
  /// For a pointer that is the only one, and holds no tile. No pointer of this game comes this way.
  virtual void GamePlayInput(Vec2 position, Touch touch) = 0;
  /// The finger has left the board.
  virtual void CheckToReleaseTile(int touchId) = 0;
  /// An interface button was pressed: the tray stops warning.
  virtual void KillCollectionAreaAnim() = 0;

 protected:
  ~IGameplayInput() = default;
};

}  // namespace quillon
