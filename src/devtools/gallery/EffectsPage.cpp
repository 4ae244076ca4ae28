/*
 * Plays the chest's opening as a timed task and puts effects on the stage by the name of their
 * layout.
 */
#include "devtools/gallery/EffectsPage.h"

#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"

namespace quillon {

void EffectsPage::OpenChest() {
  // Clicks during an opening are ignored.
  if (!opening_.IsRunning()) opening_ = OpenAndClose();
}

Task<> EffectsPage::OpenAndClose() {
  Chest->Play("OPEN");
  co_await Seconds(0.3f);
  // The page may have gone during the wait, and its members with it.
  if (IsObjectDestroyed()) co_return;
  Show("Confetti");
  co_await Seconds(3);
  if (IsObjectDestroyed()) co_return;
  Chest->Loop("IDLE");
}

void EffectsPage::Show(std::string effect) {
  if (Object* layout = Layouts::Find(effect)) Instantiate(*layout, Stage.Get());
}

}  // namespace quillon
