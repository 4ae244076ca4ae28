#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Tells the social network that the game was opened, and stops the game while the network's pages lie over it.
class FacebookController : public MorvelSubscriber {
 public:
  void Initialize();
};

}  // namespace quillon
