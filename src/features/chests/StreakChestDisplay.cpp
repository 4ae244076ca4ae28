/*
 * Fills a chest's bubble with reward cells in rows and turns the bubble so that its arrow faces
 * the chest. A build first clears what was shown, then waits for the pool, and only then adds
 * rows. Cells and plus signs are borrowed from the pool and given back, while rows are created and
 * destroyed. The rewards stay upright whether the bubble is filled or turned first: new rows copy
 * its present rotation, and a later turn is passed on to the rows already there.
 */
#include "features/chests/StreakChestDisplay.h"

#include "data/assets/MainAssetHolder.h"
#include "engine/scene/Instantiate.h"

namespace quillon {

// The kinds in the pool.
static constexpr const char *rewardCellKind = "DisplayReward", *plusSignKind = "Untagged";

void StreakChestDisplay::OnCreated() {
  if (const auto popups = MainAssetHolder::GetPopupAssetHolder()) {
    Background->Sprite = popups->MiddleChestTooltipBig;
    MiddleArrow->Sprite = popups->MiddleChestTooltipArrow;
  }
  const Vec2 anchor{IsCenter ? 0.5f : 1, 0};
  MiddleArrow->Owner().SetActive(true);
  MiddleArrow->Place().SetAnchors(anchor, anchor);
  MiddleArrow->Place().SetAnchoredPosition({IsCenter ? 0.f : -200, 29});
}

// What it shows.

std::vector<std::int32_t> StreakChestDisplay::GetRewardRows(std::int32_t totalRewards, std::int32_t maxPerRow) {
  std::vector<std::int32_t> rows;
  // Rounding up twice finds the fewest rows that can hold what is left, then the size of the
  // fullest of them. With at most 4 in a row, 5 rewards need two rows and give 3 and 2; 10 give 4,
  // 3 and 3. A total of 0 gives no rows.
  for (std::int32_t left = totalRewards; left > 0; left -= rows.back()) {
    const std::int32_t rowsLeft = (left + maxPerRow - 1) / maxPerRow;
    rows.push_back((left + rowsLeft - 1) / rowsLeft);
  }
  return rows;
}

Task<> StreakChestDisplay::InitializeByInstantiating(FeatureRewardModel reward, TopRow topRow) {
  constexpr std::int32_t maxPerRow = 4;
  constexpr float widthPerReward = 400;
  // Marks this call as the newest. A call that finds another number after the wait stops, so that
  // two calls waiting for the same set-up don't both add rows.
  const std::uint32_t build = ++latestBuild_;
  Reset();
  topRow_ = topRow;
  if (!std::exchange(poolInitialized_, true)) poolSetUp_ = InitObjectPool();
  co_await poolSetUp_;
  if (IsObjectDestroyed() || build != latestBuild_) co_return;

  const auto& currencies = reward.GetCurrencyRewards();
  const auto& boosters = reward.GetGameplayBoosterRewards();
  const auto total = std::int32_t(currencies.size() + boosters.size());
  std::size_t next = 0;
  for (const std::int32_t cells : GetRewardRows(total, maxPerRow)) {
    Object& row = Instantiate(*Row, &Owner());
    row.Place().SetLocalRotation(Place().LocalRotation());  // turned back, if the bubble is
    rows_.push_back(row);
    for (std::int32_t i = 0; i < cells; i++, next++) {
      quillon::DisplayReward& cell = AddRewardToRow(row);
      // Currencies come first, and the index runs on into the boosters: with 2 currencies, a next
      // of 3 is boosters[1].
      next < currencies.size() ? cell.Initialize(currencies[next])
                               : cell.Initialize(boosters[next - currencies.size()]);
    }
  }
  Place().SetSizeDelta({float(total) * widthPerReward, Place().SizeDelta().y});
}

void StreakChestDisplay::Reset() {
  // Cells return to the pool's object before the rows go, so that none is still the child of a row
  // being destroyed.
  for (const Ref<Object>& taken : std::exchange(poolList_, {})) {
    ItemPool->DisableObject(*taken);
    taken->SetParent(&ItemPool->Owner());
  }
  for (const Ref<Object>& row : std::exchange(rows_, {})) row->Destroy();
}

Task<> StreakChestDisplay::InitObjectPool() {
  std::vector<PoolableType> kinds = {{"DisplayReward", DisplayReward->Owner(), rewardCellKind, MAX_REWARD_COUNT, true},
                                     {"Plus", Plus, plusSignKind, MAX_REWARD_COUNT, true}};
  co_await ItemPool->Initialize(std::move(kinds)).Under(LifeToken());
  co_await NextFrame();
}

Object& StreakChestDisplay::TakeFromPool(std::string_view kind, Object& row) {
  Object& taken = *ItemPool->Generate(kind);
  taken.SetParent(&row);
  taken.Place().SetLocalRotation({});
  taken.Place().SetLocalScale(1);
  poolList_.push_back(taken);
  return taken;
}

DisplayReward& StreakChestDisplay::AddRewardToRow(Object& row) {
  // The row's children decide, so a row of 3 rewards ends with 5 children: cell, plus, cell, plus,
  // cell.
  if (!row.Children().empty()) TakeFromPool(plusSignKind, row);
  return *TakeFromPool(rewardCellKind, row).Get<quillon::DisplayReward>();
}

// Where it stands.

Task<> StreakChestDisplay::Rotate(Opens side) {
  const bool isBelow = side == Opens::Below;
  const float y = topRow_ == TopRow::Yes ? -300.f : isBelow ? -50.f : 50.f;
  return Turn(isBelow ? 0 : 1, isBelow ? Vec3{0, 180, 180} : Vec3{}, {0, y});
}

Task<> StreakChestDisplay::Rotate(Vec2 position, Mirrored left) {
  return Turn(1, left == Mirrored::Yes ? Vec3{0, 180, 0} : Vec3{}, position);
}

Task<> StreakChestDisplay::Turn(float anchorY, Vec3 rotation, Vec2 position) {
  const float x = IsCenter ? 0.5f : 1;
  Place().SetAnchors({x, anchorY}, {x, anchorY});
  Place().SetPivot({x, 0});
  Place().SetLocalRotation(rotation);
  co_await NextFrame();
  // The bubble may have been destroyed during that frame.
  if (IsObjectDestroyed()) co_return;
  // Half turns undo themselves, so the rewards stand upright.
  for (const Ref<Object>& row : rows_) row->Place().SetLocalRotation(rotation);
  Place().SetAnchoredPosition(position);
}

}  // namespace quillon
