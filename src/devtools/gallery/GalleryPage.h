#pragma once
#include "engine/scene/References.h"
#include "engine/ui/arranging/LayoutGroup.h"

namespace quillon {

/// The page that shows what takes long to reach in the game: its popups, effects and obstacles.
class GalleryPage : public Component {
 public:
  Ref<GridGroup> Pages;  ///< each as high as the screen
  using Members = Fields<Field<&GalleryPage::Pages>>;

  void OnStarted() override;
  void OnStep() override;
};

}  // namespace quillon
