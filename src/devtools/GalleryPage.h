#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/References.h"

namespace quillon {

/// The page that shows every part which popups and screens are built of, each as alive as in the game.
class GalleryPage : public Component {
 public:
  Ref<Object> Popup;      ///< what `OpenPopup` shows
  Ref<Object> PopupRoom;  ///< the canvas that it comes up on, switched off while it is empty
  using Members = Fields<Field<&GalleryPage::Popup>, Field<&GalleryPage::PopupRoom>>;

  void OpenPopup();
  void ClosePopup();
  /// Of those in the order of the page's list.
  void SelectLanguage(int number);
  using Actions = Methods<Method<&GalleryPage::OpenPopup>, Method<&GalleryPage::SelectLanguage>>;

 private:
  Ref<Object> open_;
};

}  // namespace quillon
