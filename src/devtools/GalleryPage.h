#pragma once
#include "engine/scene/References.h"
#include "engine/ui/LayoutGroup.h"

namespace quillon {

/// The page that shows every part which popups and screens are built of, each as alive as in the game.
class GalleryPage : public Component {
 public:
  Ref<GridGroup> Pages;   ///< each as high as the screen
  Ref<Object> PopupRoom;  ///< the canvas that popups come up on, switched off while it is empty
  using Members = Fields<Field<&GalleryPage::Pages>, Field<&GalleryPage::PopupRoom>>;

  /// Shows a layout until one of its buttons is tapped.
  void OpenPopup(std::string layout);
  using Actions = Methods<Method<&GalleryPage::OpenPopup>>;

  void OnStarted() override;

  void OnStep() override;

 private:
  void ClosePopup();

  Ref<Object> open_;
};

}  // namespace quillon
