#pragma once
#include <functional>

namespace quillon {

/// The social network that the game reports its starts to. Every notice comes in a later frame, on the main thread.
class SocialNetwork {
 public:
  virtual ~SocialNetwork() = default;

  /// `gameShown` hears when the network lays its own pages over the game, and when it takes them away.
  virtual void Start(std::function<void(bool isSuccess)> started, std::function<void(bool isShown)> gameShown) = 0;
  virtual bool IsStarted() const = 0;
  /// Reports that the game was opened.
  virtual void Activate() = 0;
};

}  // namespace quillon
