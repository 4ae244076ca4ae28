#include "devtools/gallery/LevelBars.h"

#include "gameplay/boosters/PlusOneBooster.h"

namespace quillon {

void LevelBars::OnStarted() {
  constexpr float duration = 0.3f, delay = 0.05f;
  Top->AnimateButton(duration, delay, false);
  Top->AnimateLevelText(duration, 1, false);
  Bottom->Animate(duration, delay, 0, false);
  // That of the extra slot comes with the tray, of which there is none.
  Bottom->Owner().GetInChildren<PlusOneBooster>()->AnimateBooster(duration, false);
}

}  // namespace quillon
