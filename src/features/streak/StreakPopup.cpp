/*
 * Builds the tower from the streak's configuration and moves the balloon along it. Initialize
 * takes over the floor that was shown last, builds the rows, and starts one of three coroutines: a
 * pass over the whole tower, a still view, or a climb that ends in Arrive, where a chest may open.
 * The lock of the scroll view doubles as the sign that an animation runs: OnStep and
 * ClosePopupClick both hold off while it is set. The eligibility popup shares only the height of
 * the tower.
 */
#include "features/streak/StreakPopup.h"

#include <algorithm>
#include <cmath>

#include "app/Localizer.h"
#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsScroll.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"

namespace quillon {

// The last checkpoint is taken as the top, so the configuration has to list them in rising order.
// One that ends at 250 gives 200 floors; an empty one gives none.
static std::int32_t HeightOfTower(const VeskStreakConfig& config) {
  return config.Checkpoints.empty() ? 0 : std::min(config.Checkpoints.back(), StreakPopup::MostFloors);
}

void StreakPopup::Initialize(Opening opening) {
  const Game& game = PlayedGame();
  FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(quillon::FeatureID::Streak);
  const auto config = VeskStreakConfig::GetConfig();
  if (!handler || !config) return ClosePopupClick(/*checkMute=*/true);
  handler_ = handler->shared_from_this();
  endSeconds_ = handler->FeatureRuntimeData.EndSeconds;
  Initialize(handler->FeatureRuntimeData.GetContent());

  points_ = game.RewardMechanicController->StreakPoints();
  // Reads the old floor and stores the new one in one go, so that a climb is shown once. With 3
  // saved and 5 points it climbs from 3 to 5; the next plain opening finds 5 twice and stands
  // still.
  previous_ = std::exchange(game.RewardMechanicController->SavedLastShownStreakStep, points_);
  SaveManager::SaveRewardMechanicEntity();

  BuildRows(*config, handler->FeatureRuntimeData.ClaimedRewardIndexes());
  ShowAvatar();
  // The first case wins even if points were gained. The second takes AnimateRewards with any
  // points, also none, which Climb has to handle.
  if (opening == Opening::AutoScroll) {
    ScrollThrough().Under(LifeToken());
  } else if (opening == Opening::AnimateRewards || (points_ > 0 && points_ != previous_)) {
    SetDetail("level_win");
    Climb(opening).Under(LifeToken());
  } else {
    ShowWhereItStands().Under(LifeToken());
  }
}

// Leaves handler_ empty, which keeps OnStep from closing the sample. Equal floors mean that there
// is nothing to climb.
void StreakPopup::SetUpSample() {
  previous_ = points_ = 4;
  BuildRows(*VeskStreakConfig::GetConfig(), {0});
  ShowWhereItStands().Under(LifeToken());
}

// The tower.

void StreakPopup::BuildRows(const VeskStreakConfig& config, const std::vector<std::int32_t>& claimed) {
  TopText->SetContent(Localizer::GetLocalizedString("key_ladder_active"));
  Object* viewport = ContentParent->Parent();
  const std::int32_t height = HeightOfTower(config);
  ground_ = AddRow(*BottomTemplate);
  for (std::int32_t step = 1; step <= height; step++) {
    // A step that isn't found gives the size of the list, which marks a plain floor. With
    // checkpoints 3 and 7, step 7 gives 1 and step 4 gives 2. The same index picks the reward and
    // is looked up among the claimed ones.
    const auto index = std::size_t(std::ranges::find(config.Checkpoints, step) - config.Checkpoints.begin());
    const bool isCheckpoint = index < config.Checkpoints.size();
    StreakRow& floor = AddRow(*StepTemplate);
    floors_.push_back(floor);
    floor.Initialize(step, StreakRow::Last(step == height),
                     isCheckpoint ? RewardFloorSprite : StreakFloors.at(std::size_t(step) % StreakFloors.size()),
                     viewport);
    // Lights all floors reached so far; Climb darkens the new ones again before it starts.
    if (step <= points_) floor.SetCompleted();
    if (!isCheckpoint || index >= config.Rewards.size()) continue;

    const auto stock = [isClaimed = std::ranges::count(claimed, std::int32_t(index))](StreakRow& row) {
      isClaimed ? row.SetClaimed() : row.SetClaimable();
    };
    floor.InitializeWithReward(config.Rewards[index]);
    stock(floor);
    if (step < height) {
      floor.SetBalcony();
    } else {
      // The roof repeats the reward of the highest floor and shares its claimed state. Without a
      // reward there, no roof is built.
      roof_ = AddRow(*TopRowTemplate);
      roof_->InitializeTopRow(config.Rewards[index], viewport);
      stock(*roof_);
    }
  }
  ShopItemImg->Place().SetLocalScale(0);
  // Rows get their positions from the layout, so it has to run before the balloon is placed by one
  // of them.
  LayoutPass::RebuildNow(*ContentParent);
  PlaceMarker(ground_->Owner());
}

StreakRow& StreakPopup::AddRow(const StreakRow& rowTemplate) {
  StreakRow& row = Instantiate(rowTemplate, ContentParent.Get());
  // Each new row goes in front of the others, so the first child is the highest row. TargetOf
  // relies on this.
  row.Owner().SetSiblingIndex(0);
  return row;
}

void StreakPopup::ShowAvatar() {
  const Game& game = PlayedGame();
  const LeaderboardEntity& account = *game.LeaderboardEntity;
  AvatarUI->Initialize(game.AvatarData->PictureOf(account.picture), {.IsGoldPass = account.IsGoldPass()});
}

// The balloon.

const Object& StreakPopup::TargetOf(std::int32_t step) const {
  // floors_ counts from 0, so index 4 is floor 5, the row above floor 4. At the highest floor or
  // beyond, the first child stands in: the roof, or the last floor if there is none.
  if (std::size_t(step) < floors_.size()) return floors_[std::size_t(step)]->Owner();
  return *ContentParent->Children().front();
}

float StreakPopup::MarkerHeight(const Object& target) { return target.Place().AnchoredPosition().y - 228.5f; }

void StreakPopup::PlaceMarker(const Object& target) {
  Transform& marker = ShopItemImg->Place();
  marker.SetAnchoredPosition({marker.AnchoredPosition().x, MarkerHeight(target)});
}

void StreakPopup::PopInMarker() {
  Object& marker = ShopItemImg->Owner();
  Sequence::Make()
      .Append(Tweens::Scale(marker, {1.1f, 1.1f, 1}, 0.5f).Ease(Ease::InQuad))
      .Append(Tweens::Scale(marker, {0.9f, 0.9f, 1}, 0.1f).Ease(Ease::InQuad))
      .Append(Tweens::Scale(marker, {1, 1, 1}, 0.1f).Ease(Ease::InQuad));
}

// Grows with the logarithm, so long climbs don't drag: 2 floors take about 1.4 seconds, 10 about
// 4.6. One floor would give 0 and counts as 1.5, about 0.8 seconds.
float StreakPopup::ClimbSeconds(std::int32_t steps) {
  return steps < 1 ? 0 : 2 * std::log(steps == 1 ? 1.5f : float(steps));
}

// The three ways to open.

Task<> StreakPopup::ScrollThrough() {
  LogManager::Log("autoscrolling streak");
  LadderScroll->SetValue(1);
  InputBlock block;
  // The lock also keeps OnStep and ClosePopupClick from closing the tower during the pass.
  SetScrolling(false);
  co_await Tweens::Value(LadderScroll, 0, 3).Delay(1);
  block.Release();
  PopInMarker();
  SetScrolling(true);
}

Task<> StreakPopup::ShowWhereItStands() {
  if (points_ > 0) {
    PlaceMarker(TargetOf(points_));
    UtilsScroll::FocusOnItem(*LadderScroll, TargetOf(points_));
  } else {
    LadderScroll->SetValue(0);
  }
  co_await NextFrame();
  PopInMarker();
}

Task<> StreakPopup::Climb(Opening opening) {
  // Also gives back what the queue of rewards has blocked, should there be nothing to climb after all.
  InputBlock block(InputBlock::Prioritized);
  // From 3 to 5 this darkens indexes 3 and 4, floors 4 and 5. The upper bound guards against more
  // points than floors.
  for (std::int32_t step = previous_; step < std::min(points_, std::int32_t(floors_.size())); step++) {
    floors_[std::size_t(step)]->SetIncomplete();
  }
  // BuildRows has shrunk the balloon to nothing, and a climb doesn't pop it in.
  ShopItemImg->Place().SetLocalScale(1);
  if (points_ == 0) {
    handler_->SetAllEarnedRewardsClaimed();  // or it would open again with every return home
    endSeconds_ = 0;                         // so it closes: the chest was that of another round
    co_return block.Release();
  }
  PlaceMarker(TargetOf(previous_));
  UtilsScroll::FocusOnItem(*LadderScroll, TargetOf(previous_));

  // The balloon may also have to sink, hence the absolute value. With no distance there is neither
  // a delay nor a duration.
  const float seconds = ClimbSeconds(std::abs(points_ - previous_)), delay = seconds > 0 ? 1 : 0;
  const float focus = UtilsScroll::CalculateFocusedScrollPosition(*LadderScroll, TargetOf(points_)).y;
  SetScrolling(false);
  // Shares duration, easing and delay with the rise, so the view keeps pace with the balloon; only
  // the rise is awaited.
  Tweens::Value(LadderScroll, focus, seconds).Ease(Ease::InOutQuad).Delay(delay);
  ShopItemImg->Loop("UP");
  const Tween rise = Tweens::AnchoredMoveY(ShopItemImg->Owner(), MarkerHeight(TargetOf(points_)), seconds)
                         .Ease(Ease::InOutQuad)
                         .Delay(delay)
                         .OnStarted([] { PlaySound(Sounds::BalloonFly); })
                         .OnUpdate([this](float) { LightFloorsNearMarker(); }, this);
  co_await rise;
  // Nothing is awaited between unlocking and Arrive, so OnStep can't close the tower before
  // isClaiming_ is set.
  SetScrolling(true);
  block.Release();
  Arrive(opening);
}

// Runs with each update of the rise. With the balloon at 1000, a floor at 1299 lights up and one
// at 1300 still waits.
void StreakPopup::LightFloorsNearMarker() {
  constexpr float reach = 300;
  const float height = ShopItemImg->Place().AnchoredPosition().y;
  for (std::int32_t step = previous_; step < std::min(points_, std::int32_t(floors_.size())); step++) {
    StreakRow& floor = *floors_[std::size_t(step)];
    // Also those that a slow frame has let it pass.
    if (floor.IsLit() || floor.Place().AnchoredPosition().y - height >= reach) continue;
    floor.SetCompleted();
    PlaySound(Sounds::Collide);
  }
}

void StreakPopup::Arrive(Opening opening) {
  ShopItemImg->Loop("IDLE");
  // Needs at least one point, which Climb has made sure of; floor 5 is at index 4. Points above
  // the height of the tower claim nothing.
  const auto step = std::size_t(points_);
  isClaiming_ = step <= floors_.size() && floors_[step - 1]->ClaimReward();
  // The roof shows the same reward as the highest floor, so its copy has to go once that is
  // claimed.
  if (isClaiming_ && step == floors_.size()) roof_->RewardParent->SetActive(false);
  // A chest that opens now must not have the tower open once more with the next return home.
  if (opening == Opening::AnimateRewards || isClaiming_) handler_->SetAllEarnedRewardsClaimed();
  if (opening != Opening::AnimateRewards) {
    PlayedGame().RewardMechanicController->SavedStreakAmount = points_;
  }
  SaveManager::SaveRewardMechanicEntity();
}

// Closing by itself.

void StreakPopup::OnEvent(MetaEvents::DismissLadderOfFamePopup) {
  // Once a chest has opened, isClaiming_ stays set and OnStep no longer closes the tower; this
  // event does.
  if (handler_ && handler_->FeatureRuntimeData.AllRewardsClaimed()) handler_->FeatureRuntimeData.FinishEarly();
  ClosePopupAfterReward();
}

void StreakPopup::OnStep() {
  // It waits for the balloon and for a chest, whose coins are held back from the counter until they have flown.
  if (!handler_ || isClaiming_ || LadderScroll->IsLocked) return;
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  // Compares with the end noted at opening, so a later round doesn't keep this tower open. Without
  // a clock the time counts as 0, before any real end, but an end of 0 from Climb still closes.
  const bool isOver = streak.GetFeatureCurrentTime().value_or(0) >= endSeconds_;
  if (!isOver && streak.State != FeatureState::Finished) return;
  ClosePopupClick(/*checkMute=*/true);
}

/// Not under the balloon, which may lead to a chest, though another popup has given input back. And one may wait behind
/// the tower.
void StreakPopup::ClosePopupClick(bool checkMute) {
  if (LadderScroll->IsLocked) return;
  FeatureGenericPopupBase::ClosePopupClick(checkMute);
  AutoPopupManager& queue = *PlayedGame().AutoPopupManager;
  if (!PreventAutoPopup && queue.IsRewardPopupWaiting() && !queue.IsRewardPopupComing())
    queue.IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/false);
}

// Before it begins.

void StreakEligibilityPopup::OnCreated() {
  FeatureGenericPopupBase::OnCreated();
  const auto config = VeskStreakConfig::GetConfig();
  if (!config) return;
  StreakText->SetContent(Localizer::GetLocalizedString("key_streak_eligibility", std::to_string(config->UnlockLevel)));
  // The same capped height that the tower is built with, so both popups agree.
  MaxStep->SetContent(std::to_string(HeightOfTower(*config)));
}

}  // namespace quillon
