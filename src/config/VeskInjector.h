#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Brings the remote configuration up at the very start of the game. Its object stays through all scenes; the library's
/// `VeskComponent` belongs on the same one.
class VeskInjector : public Component {
 public:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  /// A link that opened the game can choose the service for testers: "…?env=dev" or "…?env=prod", from then on.
  static void ProcessDeeplink();
  Task<> InitializeVesk();

  bool isInjector_ = false;  ///< this one has started the library, and ends it
};

}  // namespace quillon
