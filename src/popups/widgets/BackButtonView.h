#pragma once
#include "engine/scene/References.h"
#include "engine/ui/Image.h"

namespace quillon {

/// Gives a back button the look that all of them share. No layout has one.
class BackButtonView : public Component {
 public:
  Ref<Image> Background, Inner, Border;
  using Members =
      Fields<Field<&BackButtonView::Background>, Field<&BackButtonView::Inner>, Field<&BackButtonView::Border>>;

  void OnCreated() override;
};

}  // namespace quillon
