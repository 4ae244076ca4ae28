#pragma once
#include "framework/widgets/MorvelCircularProgressBar.h"

namespace quillon {

/// Lets the gallery's bar and ring fill up, one step a tap.
class ProgressSample : public Component {
 public:
  Ref<MorvelProgressBar> Bar;
  Ref<Text> Count;
  Ref<MorvelCircularProgressBar> Ring;
  using Members = Fields<Field<&ProgressSample::Bar>, Field<&ProgressSample::Count>, Field<&ProgressSample::Ring>>;

  void Advance();
  using Actions = Methods<Method<&ProgressSample::Advance>>;

  void OnStarted() override { Begin(7); }

 private:
  static constexpr int Steps = 10;

  void Begin(int step);
};

}  // namespace quillon
