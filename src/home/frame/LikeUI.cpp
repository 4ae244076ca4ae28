/*
 * Shows the number of likes and counts it up when more have come. Prepare sets target_ and stores
 * the callback of a request; then a count starts, either plainly or after a heart has flown to the
 * counter. During a reveal a request is only prepared, and RevealClosed can start it. The steps go
 * through Show, and Finish settles on target_ and runs the stored callbacks.
 * RevealPopup::IsAnimating is read here and also cleared here.
 */
#include "home/frame/LikeUI.h"

#include "app/Feedback.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "home/episodes/RevealPopup.h"
#include "home/frame/MetaTopView.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"

namespace quillon {

constexpr std::int32_t MAX_INCREMENT_AMOUNT = 10;
constexpr float LikeCountSeconds = 0.93f;
constexpr float FastLikeCountSeconds = 0.125f;
constexpr float HeartBurstsAfter = 0.75f;

std::vector<std::int32_t> LikeSteps(std::int32_t likes) {
  const std::int32_t count = std::clamp(likes, 0, MAX_INCREMENT_AMOUNT);
  std::vector<std::int32_t> steps;
  // Dividing what is left by the steps left spreads the remainder, and the last division, by 1,
  // takes all the rest. So 25 likes give five steps of 2 and then five of 3, while 3 likes give
  // three steps of 1. Zero or less gives no steps.
  for (std::int32_t left = count; left > 0; --left) {
    steps.push_back(likes / left);
    likes -= steps.back();
  }
  return steps;
}

static float StepSeconds(float all, std::size_t steps) { return all / float(std::max<std::size_t>(steps, 2) - 1); }

void LikeUI::OnCreated() {
  MorvelSubscriber::OnCreated();
  const auto common = MainAssetHolder::GetCommonAssetHolder();
  Background->Sprite = common->StandardTopViewPanelBackground;
  Skeleton->Become(common->LikeSkeleton, "LIKE");
  Skeleton->OnCompleted(
      [this] {
        // After a flown heart, IsAnimating lasts until the heartbeat is over, even if the digits
        // have stopped before; Finish leaves the flag alone for that.
        if (std::exchange(endsWithHeart_, false)) *IsAnimating = false;
      },
      this);
}

/// The panel grows from the fourth digit to the sixth.
void LikeUI::Show(std::int32_t value) {
  currentValue_ = value;
  LikeText->SetContent(std::to_string(value));
  // Up to three digits give a width of 220, four 230, five 240, and six or more 250.
  const float longer = std::clamp((float(LikeText->Content().size()) - 3) / 3, 0.f, 1.f);
  Transform& panel = Background->Place();
  panel.SetSize({220 + 30 * longer, panel.Size().y});
}

void LikeUI::OnEvent(CommonEvents::LikesUpdated e) { Show(e.Increment ? currentValue_ + e.Likes : e.Likes); }

/// In the wallet, but a reward's heart has yet to bring them.
static std::int32_t& DelayedLikes() { return PlayedGame().RewardMechanicController->LikeDisplayMargin; }

void LikeUI::OnEvent(CommonEvents::SetDelayedLikes e) { DelayedLikes() = ChangedAmount(DelayedLikes(), e.Likes); }

// Asking for a count.

void LikeUI::OnEvent(CommonEvents::AnimateLikeCount e) {
  if (!e.SkipParams) {
    // With nothing to count the callbacks still run, at once, so that no caller waits for a count
    // that won't come.
    if (!Prepare(e)) {
      if (e.IsFeature) PutAway(e.LikeIcon, Occasion::Feature);
      e.Callback();
      return e.CallbackMetaTask();
    }
    if (e.IsReveal || *RevealPopup::IsAnimating) {
      if (e.IsMetaTask) callbackMetaTask_ = e.CallbackMetaTask;
      return;
    }
  }
  if (e.IsMetaTask) {
    callbackMetaTask_ = e.CallbackMetaTask;
  } else if (e.IsReveal) {
    StartWithIcon(e.IsFeature ? e.LikeIcon : *RevealPopup::DummyLikeIcon, Occasion::Reveal);
  } else if (e.IsFeature) {
    StartWithIcon(e.LikeIcon, Occasion::Feature);
  } else {
    StartPlain();
  }
}

void LikeUI::OnEvent(MetaEvents::RevealClosed) { StartWithIcon(*RevealPopup::DummyLikeIcon, Occasion::Reveal); }

bool LikeUI::Prepare(const CommonEvents::AnimateLikeCount& request) {
  if (request.IsFeature) DelayedLikes() = ChangedAmount(DelayedLikes(), -request.Amount);
  const std::int32_t unbooked = request.IsFeature ? 0 : request.Amount;
  // With 40 in the wallet and none delayed, a request for 5 aims at 45. A feature's likes are
  // already in the wallet, so they aren't added again. The sum is made in 64 bits because it can
  // exceed 32, and is capped below.
  const std::int64_t target = std::int64_t(Wallet().Likes) + unbooked - DelayedLikes();
  if (target <= currentValue_) return false;
  target_ = std::int32_t(std::min<std::int64_t>(target, std::numeric_limits<std::int32_t>::max()));
  callbacks_.push_back(request.Callback);
  return true;
}

// Counting. A count that begins during another takes over from it, with all who wait for that one.

void LikeUI::StartPlain() {
  const Token token = count_.Renew();
  if (!HasLikesToCount()) return Finish();
  CountPlain().Under(token);
}

void LikeUI::StartWithIcon(Ref<Object> icon, Occasion occasion) {
  const Token token = count_.Renew();
  if (!HasLikesToCount()) {
    // JumpIn, which otherwise clears this flag, doesn't run when there is nothing to count.
    if (occasion == Occasion::Reveal) *RevealPopup::IsAnimating = false;
    PutAway(icon, occasion);
    return Finish();
  }
  *IsAnimating = true;
  CountAfter(JumpIn(icon, occasion)).Under(token);
}

Task<> LikeUI::CountPlain() {
  co_await Until([] { return !*MetaTopView::IsAnimating; });
  if (IsObjectDestroyed()) co_return;
  const bool isFast = bool(callbackMetaTask_);
  const float seconds = isFast ? FastLikeCountSeconds : LikeCountSeconds;
  // Worked out after the wait, from the number shown by then, as LikesUpdated may have changed it.
  // If nothing is left, the loop is skipped.
  const std::vector<std::int32_t> steps = LikeSteps(*target_ - currentValue_);
  const float stepSeconds = StepSeconds(seconds, steps.size());

  *IsAnimating = true;
  Skeleton->Play("Animation");
  Burst(isFast ? 0 : HeartBurstsAfter);
  // Runs beside the loop. The last number also appears after this time: with ten steps, after nine
  // pauses of a ninth each.
  RunMetaTaskCallback(seconds);
  for (std::size_t i = 0; i < steps.size(); ++i) {
    // A single step waits first and then shows; several steps show first and then wait.
    if (steps.size() == 1) co_await Seconds(stepSeconds).Under(LifeToken());
    if (i + 1 == steps.size()) *IsAnimating = false;
    Show(currentValue_ + steps[i]);
    if (steps.size() > 1) co_await Seconds(stepSeconds).Under(LifeToken());
  }
  Finish();
}

Task<> LikeUI::CountAfter(Task<> jump) {
  co_await Until([jump] { return !jump.IsRunning(); }).Under(LifeToken());
  const std::vector<std::int32_t> steps = LikeSteps(*target_ - currentValue_);
  for (std::int32_t step : steps) {
    Show(currentValue_ + step);
    co_await Seconds(StepSeconds(LikeCountSeconds, steps.size())).Under(LifeToken());
  }
  Finish();
  std::exchange(callbackMetaTask_, nullptr)();
}

void LikeUI::Finish() {
  if (HasLikesToCount()) Show(*target_);
  target_.reset();
  if (!endsWithHeart_) *IsAnimating = false;
  // The list is emptied before the calls, since a callback may ask for a new count and add to it.
  for (const EventCallback<>& callback : std::exchange(callbacks_, {})) callback();
}

// What is seen and heard meanwhile.

/// Where its heart beats when the bar has come in, which may still be growing.
Vec3 LikeUI::HeartAtRest() const {
  Transform& bar = Owner().Parent()->Place();
  const Vec3 scale = bar.LocalScale();
  // The scale is changed only for the reading and put back in the same call.
  bar.SetLocalScale(1);
  const Vec3 heart = Skeleton->Place().Position();
  bar.SetLocalScale(scale);
  return heart;
}

Task<> LikeUI::JumpIn(Ref<Object> icon, Occasion occasion) {
  co_await Until([] { return !*MetaTopView::IsAnimating; }).Under(LifeToken());
  if (icon) co_await Tweens::Jump(icon, HeartAtRest(), -6, 1, 0.7f).Ease(Ease::InSine);
  *RevealPopup::IsAnimating = false;
  // Comes before the check below, so that the icon is put away even if the counter was destroyed
  // during the flight.
  PutAway(icon, occasion);
  if (IsObjectDestroyed()) co_return;
  endsWithHeart_ = true;
  Skeleton->Play("Animation");
  Burst(HeartBurstsAfter);
}

void LikeUI::PutAway(Ref<Object> icon, Occasion occasion) {
  if (icon) occasion == Occasion::Reveal ? icon->Destroy() : icon->SetActive(false);
}

Task<> LikeUI::Burst(float delay) {
  if (delay > 0) co_await Seconds(delay).Under(LifeToken());
  PlaySound(Sounds::LikeCollect);
  Instantiate(*MainAssetHolder::GetMetaAssetHolder()->LikeParticle, &Skeleton->Owner());
}

Task<> LikeUI::RunMetaTaskCallback(float delay) {
  co_await Seconds(delay).Under(LifeToken());
  std::exchange(callbackMetaTask_, nullptr)();
}

}  // namespace quillon
