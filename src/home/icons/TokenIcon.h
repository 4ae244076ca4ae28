#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "home/icons/BaseHomeIcon.h"

namespace quillon {

/// What sets the flight of one icon's tokens apart from another's.
struct TokenFlight {
  double Interval = 0.15;  ///< seconds from one token to the next
  float StartScale = 0;
  Ref<Object> Target;                       ///< none: the icon's middle
  Ref<Object> Particle;                     ///< a template that each leaves on the icon; may be none
  std::function<void(bool isLast)> Landed;  ///< may be none
};

/// An icon into which tokens fly after a win: stars, coins, a flame. They are pictures of its layout that wait unseen,
/// all at the place where their flight begins.
class TokenIconInner : public BaseHomeIconInner {
 public:
  /// Into whichever icon.
  static bool AreTokensFlying() { return lastFlight_->IsActive(); }

 protected:
  /// The first `count` of them, as far as there are any. It ends once all are on their way.
  Task<> FlyTokens(std::vector<Ref<Image>> tokens, std::int32_t count, TokenFlight flight);
  /// The icon flinches when it lands, and the token is unseen again.
  Tween FlyToken(Ref<Image> token, const TokenFlight& flight, bool isLast = true);
  /// To where its flight begins.
  void PutBack(Image& token);

 private:
  static inline ClassState<Tween> lastFlight_;  ///< all take equally long, so it lands last

  std::optional<Vec2> tokenDefaultPosition_;  ///< taken before any has flown: they stay where they land
};

}  // namespace quillon
