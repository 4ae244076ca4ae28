/*
 * Sends an icon's hidden token pictures on their way at intervals. Each is put back to the common
 * start, made visible and flown to its target, where landing hides it again.
 */
#include "home/icons/TokenIcon.h"

#include <algorithm>

#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "rewards/flights/Landing.h"

namespace quillon {

Task<> TokenIconInner::FlyTokens(std::vector<Ref<Image>> tokens, std::int32_t count, TokenFlight flight) {
  // With a count of 10 and 4 pictures, 4 fly, and the one at index 3 reports itself as the last.
  const std::int32_t flying = std::min(count, std::int32_t(tokens.size()));
  for (std::int32_t i = 0; i < flying; i++) {
    FlyToken(tokens[std::size_t(i)], flight, /*isLast=*/i + 1 == flying);
    co_await Seconds(flight.Interval).Under(LifeToken());
  }
}

Tween TokenIconInner::FlyToken(Ref<Image> token, const TokenFlight& flight, bool isLast) {
  PutBack(*token);
  token->Place().SetLocalScale(flight.StartScale);
  token->Tint.a = 1;
  auto land = [this, token, flight, isLast] {
    LandToken(Owner());
    if (flight.Particle) Instantiate(*flight.Particle, &Owner());
    token->Tint.a = 0;
    if (flight.Landed) flight.Landed(isLast);
  };
  const Vec3 target = (flight.Target ? flight.Target->Place() : Place()).Position();
  // Shared by all icons, so AreTokensFlying asks about the flight that began most recently.
  return *lastFlight_ = MotionOf(AnimationLoopLabel::TokenLoop)
                            .StartAnim(token->Owner(), {}, token, target)
                            .OnCompleted(land, this);
}

void TokenIconInner::PutBack(Image& token) {
  // Remembered from the first token and used for the others too.
  if (!tokenDefaultPosition_) tokenDefaultPosition_ = token.Place().AnchoredPosition();
  token.Place().SetAnchoredPosition(*tokenDefaultPosition_);
}

}  // namespace quillon
