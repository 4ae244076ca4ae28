/*
 * Turns reward data into things that can be shown. GetRewardSprites flattens one reward into
 * entries with pictures, SingularizeRewards merges many rewards into one sum per kind, and
 * SeasonRewardPicture draws an entry or a chest.
 */
#include "seasonpass/SeasonRewards.h"

#include <algorithm>

#include "app/Localizer.h"
#include "engine/scene/Object.h"
#include "rewards/flights/Landing.h"

namespace quillon {

std::vector<SeasonPassItemUI> GetRewardSprites(const RewardOfferData& reward, SpriteRef coin,
                                               SpriteRef cosmeticCurrency) {
  std::vector<SeasonPassItemUI> entries;
  for (const RewardCurrency& line : reward.Currencies) {
    // Other currencies must stop here, or the choice of picture below would give them that of the
    // cosmetic currency.
    if (line.Type != CurrencyType::Coin && line.Type != CurrencyType::CosmeticCurrency) continue;
    entries.push_back({.Count = line.Quantity,
                       .Image = line.Type == CurrencyType::Coin ? coin : cosmeticCurrency,
                       .IsCollectable = true});
  }
  for (const auto& line : reward.GameplayBoosters)
    entries.push_back({.Count = line.Quantity, .Image = BoosterSpriteOf(line.Type)});
  for (const auto& line : reward.PreBoosters)
    entries.push_back({.Count = line.Quantity, .Image = BoosterSpriteOf(line.Type)});
  for (const RewardTimedBooster& line : reward.TimedBoosters) {
    // The amount of a timed booster is its Duration, so Count stays 1.
    entries.push_back({.Count = 1,
                       .Duration = line.Duration,
                       .Image = BoosterSpriteOf(line.Type),
                       .IsUnlimited = true,
                       .IsUnlimitedLife = line.Type == TimedBoosterType::UnlimitedLife});
  }
  // Applies to currencies too: an empty coin sprite passed by the caller drops the coins from the
  // list.
  std::erase_if(entries, [](const SeasonPassItemUI& entry) { return !entry.Image; });
  return entries;
}

// The remainder is cut off: 90 minutes give 1 hour, 59 stay 59 minutes.
std::string GetUnlimitedText(std::int32_t minutes) {
  return minutes >= 60 ? std::to_string(minutes / 60) + Localizer::GetLocalizedString("key_hours_h")
                       : std::to_string(minutes) + Localizer::GetLocalizedString("key_minutes_m");
}

// The two member pointers choose the list and its amount, so one body serves all four kinds of
// line. A sum holds a single line, which is why looking at element 0 is enough.
template <class Line>
static void AddUpLines(std::vector<RewardOfferData>& sums, const RewardOfferData& reward,
                       std::vector<Line> RewardOfferData::* lines, std::int32_t Line::* amount) {
  for (const Line& line : reward.*lines) {
    auto holdsItsKind = [&](const RewardOfferData& sum) {
      return !(sum.*lines).empty() && (sum.*lines)[0].Type == line.Type;
    };
    if (const auto sum = std::ranges::find_if(sums, holdsItsKind); sum != sums.end()) {
      ((*sum).*lines)[0].*amount += line.*amount;
    } else {
      sums.emplace_back(RewardOfferData{.ChestSpriteIndex = -1}).*lines = {line};
    }
  }
}

// Two rewards with 1 Hint and 2 Undo each become two results, Hint 2 and Undo 4. Timed boosters
// add up their minutes: 30 and 30 make 60. Results stand in the order in which their kinds are
// first met, list by list within each reward.
std::vector<RewardOfferData> SingularizeRewards(const std::vector<RewardOfferData>& rewards) {
  std::vector<RewardOfferData> sums;
  for (const RewardOfferData& reward : rewards) {
    AddUpLines(sums, reward, &RewardOfferData::Currencies, &RewardCurrency::Quantity);
    AddUpLines(sums, reward, &RewardOfferData::GameplayBoosters, &RewardGameplayBooster::Quantity);
    AddUpLines(sums, reward, &RewardOfferData::PreBoosters, &RewardPreBooster::Quantity);
    AddUpLines(sums, reward, &RewardOfferData::TimedBoosters, &RewardTimedBooster::Duration);
  }
  return sums;
}

// An empty sprite hides the picture's object, but the plate follows isOnPlate alone.
void SeasonRewardPicture::Arrange(SpriteRef sprite, bool isOnPlate) {
  Picture->Sprite = sprite;
  Picture->Owner().SetActive(bool(sprite));
  Picture->Place().SetLocalScale(isOnPlate ? 0.6f : 1);
  Plate->SetActive(isOnPlate);
}

}  // namespace quillon
