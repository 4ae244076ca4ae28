#pragma once
#include "events/CoreEvents.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

/// Shows every popup of the game in the gallery. It finds them by looking through the layouts and gives each a button;
/// `--set popup=NAME` opens one at once.
class GalleryPopups : public PopupManager, public IEventReceiver<CoreEvents::OpenFirstScene> {
 public:
  Ref<Object> List;  ///< takes the buttons
  using Members = Fields<PopupManager::Members, Field<&GalleryPopups::List>>;

  /// The layouts that are popups.
  static std::vector<std::string> PopupLayouts();

  void OnCreated() override;
  void OnStarted() override;

 private:
  Task<> BeginGame();
  void OnEvent(CoreEvents::OpenFirstScene) override;
};

}  // namespace quillon
