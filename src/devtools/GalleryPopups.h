#pragma once
#include "events/CoreEvents.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

/// Opens the game's popups from the gallery, and layouts that are only samples of one.
class GalleryPopups : public PopupManager, public IEventReceiver<CoreEvents::OpenFirstScene> {
 public:
  void OpenPopup(std::string layout);
  using Actions = Methods<PopupManager::Actions, Method<&GalleryPopups::OpenPopup>>;

  void OnCreated() override;

 private:
  void OnEvent(CoreEvents::OpenFirstScene) override;
};

}  // namespace quillon
