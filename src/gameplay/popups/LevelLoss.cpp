/*
 * Picks the text key from the stars and the life lost, with one star worded apart from several.
 */
#include "gameplay/popups/LevelLoss.h"

namespace quillon {

const char* LevelLoss::Key() const {
  if (Stars == 0) return Life ? "key_lose_life" : "key_are_you_sure";
  if (Life) return Stars == 1 ? "key_lose_star_and_life_single" : "key_lose_star_and_life_multiple";
  return Stars == 1 ? "key_lose_star_single" : "key_lose_star_multiple";
}

}  // namespace quillon
