#pragma once
#include "engine/scene/References.h"
#include "engine/ui/Slider.h"

namespace quillon {

/// How much of the level is done.
class LevelProgress : public Component {
 public:
  Ref<Slider> Bar;
  using Members = Fields<Field<&LevelProgress::Bar>>;

  void OnStep() override;

 private:
  float shown_ = -1;
};

}  // namespace quillon
