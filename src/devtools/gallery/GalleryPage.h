#pragma once
#include "engine/scene/References.h"
#include "engine/ui/LayoutGroup.h"

namespace quillon {

/// The page that shows every part which popups and screens are built of, each as alive as in the game.
class GalleryPage : public Component {
 public:
  Ref<GridGroup> Pages;  ///< each as high as the screen
  using Members = Fields<Field<&GalleryPage::Pages>>;

  void OnStarted() override;
  void OnStep() override;
};

}  // namespace quillon
