#pragma once
#include <memory>
#include <vector>

#include "engine/scene/References.h"

namespace quillon {

class ObstacleBehaviour;

/// The gallery's page of obstacles: each kind on a tile of the board. A button tells them all that a tile beside them
/// was taken.
class ObstaclePage : public Component {
 public:
  Ref<Object> Sample;  ///< a template: a tile and a name
  Ref<Object> Samples;
  using Members = Fields<Field<&ObstaclePage::Sample>, Field<&ObstaclePage::Samples>>;

  ObstaclePage();
  ~ObstaclePage() override;

  void OnStarted() override;
  void TakeTile();
  using Actions = Methods<Method<&ObstaclePage::TakeTile>>;

 private:
  std::vector<std::unique_ptr<ObstacleBehaviour>> obstacles_;
  std::size_t taken_ = 0;
};

}  // namespace quillon
