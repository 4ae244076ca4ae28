/*
 * Begin sets the texts and the callback, OnStep moves the time on and redraws through Show, and
 * End swaps the countdown for the button once the time is up. Close hands the result to the
 * callback.
 */
#include "outside/local/TestAd.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/SoundEvents.h"
#include "framework/core/EventBus.h"
#include "outside/OutsideWindow.h"

namespace quillon {

/// The size of something that appeared so many seconds ago: it shoots over, and settles.
static float Pop(float seconds) {
  // At 0 seconds t is -1 and the size 0; halfway t is -0.5 and the size about 1.09; from 0.35
  // seconds on it is 1. Negative times give 0, which hides what is still to come.
  constexpr float duration = 0.35f, overshoot = 1.7f;
  const float t = std::clamp(seconds / duration, 0.f, 1.f) - 1;
  return 1 + t * t * ((overshoot + 1) * t + overshoot);
}

static void Play(Sounds sound) { EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = sound}); }

void TestAd::Begin(AdKind kind, std::function<void(bool)> closed) {
  isRewarded_ = kind == AdKind::Rewarded;
  closed_ = std::move(closed);
  Words->SetKey(isRewarded_ ? "key_test_ad_watch" : "key_test_ad_wait");
  DoneLabel->SetKey(isRewarded_ ? "key_test_ad_collect" : "key_test_ad_back");
  Play(Sounds::TileArrival);
  Show();
}

void TestAd::OnStep() {
  const float before = std::exchange(elapsed_, elapsed_ + Time::RealDelta());
  // Only the step that crosses the end gets here, so End runs once.
  if (before < Seconds && IsOver()) End();
  if (!IsOver() && int(before) != int(elapsed_)) Play(Sounds::TileArrival);
  Show();
}

void TestAd::Show() {
  // Tile number i pops up i seconds after the start.
  for (std::size_t i = 0; i < Tiles.size(); ++i) Tiles[i]->Place().SetLocalScale(Pop(elapsed_ - float(i)));
  Ring->FillAmount = std::max(1 - elapsed_ / Seconds, 0.f);
  if (!IsOver()) Number->SetContent(std::to_string(int(std::ceil(Seconds - elapsed_))));
  Shine->Place().SetLocalScale(Pop(elapsed_ - Seconds));
  Done->Place().SetLocalScale(Pop(elapsed_ - Seconds));
}

void TestAd::End() {
  Countdown->SetActive(false);
  Shine->SetActive(true);
  Done->SetActive(true);
  Words->SetKey(isRewarded_ ? "key_test_ad_earned" : "key_test_ad_thanks");
  Play(Sounds::TileMatch);
}

void TestAd::Close() {
  if (!closed_) return;
  Play(Sounds::ButtonPress);
  Owner().Get<OutsideWindow>()->Close();
  // Emptied before the call, so a second press finds nothing to do.
  std::exchange(closed_, nullptr)(IsOver());
}

}  // namespace quillon
