/*
 * Draws random rewards weighted by coin price, and serves a reward's contents from either fixed
 * lists or such a draw. SetNewRewards takes prices from the economy, fills the result lists and
 * sets RewardsAreSet, which holds the result until ResetReward. The getters of FeatureRewardModel
 * go through Drawn, which makes up for a missing draw on access, so that booking and analytics
 * work from the same lists. As the draw sits behind a shared pointer, reading a const reward can
 * change what its copies show.
 */
#include "config/models/rewards/FeatureRewardModel.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/Random.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "framework/utils/StableSort.h"

namespace quillon {
namespace {

/// Something that can be drawn, and what it is worth in coins.
template <class Item>
struct Prize {
  Item Given;
  std::int64_t Worth = 0;
};

/// So many different ones, each as likely as it is cheap. What is worth nothing takes no part.
template <class Item>
std::vector<Item> DrawPrizes(std::vector<Prize<Item>> prizes, std::int32_t count) {
  // Has to come before the weights: a Worth of 0 would divide by zero, and a negative one would
  // weigh less than nothing.
  std::erase_if(prizes, [](const Prize<Item>& prize) { return prize.Worth <= 0; });
  std::vector<Item> drawn;
  // Ends early when the prizes run out, so the result can be shorter than `count`; it is empty for
  // a `count` of 0 or less.
  while (std::ssize(drawn) < count && !prizes.empty()) {
    float total = 0;
    for (const Prize<Item>& prize : prizes) total += 1 / float(prize.Worth);
    const float draw = Random::Shared().Float() * total;
    auto taken = prizes.begin();
    // Walks along the weights until their sum reaches the draw. Worths of 100 and 300 weigh 0.01
    // and 0.0033, so a Float() of 0.9 makes a draw of 0.012, which passes the first and takes the
    // second. The check for the end keeps `taken` valid when rounding leaves the sum just short of
    // the draw.
    for (float sum = 1 / float(taken->Worth); sum < draw && taken + 1 != prizes.end();)
      sum += 1 / float((++taken)->Worth);
    drawn.push_back(taken->Given);
    // Taking it out keeps the drawn items different; the next pass adds up a new total for those
    // left.
    prizes.erase(taken);
  }
  return drawn;
}

/// Adds boosters to a result; false if the economy lists fewer than are asked for.
template <class Item, class Model, class Type>
bool DrawBoosterPrizes(std::vector<Item>& result, const std::vector<Model>& models, Type Model::* type,
                       std::int32_t typeCount, std::int32_t amount, std::optional<Type> never = std::nullopt) {
  // Counts every listed model, also those dropped further down, so fewer than `typeCount` may
  // still be drawn.
  if (typeCount <= 0 || std::ssize(models) < typeCount) return false;
  std::vector<Prize<Item>> prizes;
  for (const Model& model : models) {
    // An empty `never` is unequal to every type and so leaves nothing out.
    if (model.*type != never) prizes.push_back({{model.*type, amount}, model.CoinPrice});
  }
  // The order doesn't alter the chances, only which item a given random number falls on; sorted,
  // that doesn't hang on how the economy orders different prices.
  StableSort(prizes, std::less(), &Prize<Item>::Worth);
  const std::vector<Item> drawn = DrawPrizes(std::move(prizes), typeCount);
  result.insert(result.end(), drawn.begin(), drawn.end());
  return !drawn.empty();
}

/// The cheapest first.
std::vector<Prize<FeatureCurrencyModel>> CurrencyPrizes(CurrencyType type, std::vector<std::int32_t> counts,
                                                        std::int64_t coinValue) {
  // Sorts the function's own copy, so the configured options keep their order. With a coin value
  // of 0 or more, the worths then rise too, as the merge in CheckCurrencyRewards needs.
  std::ranges::sort(counts);
  std::vector<Prize<FeatureCurrencyModel>> prizes;
  for (std::int32_t count : counts) {
    // `coinValue` has 64 bits, so the product is not cut to 32: 50 likes at 20 coins are worth
    // 1000.
    if (count > 0) prizes.push_back({{type, count}, count * coinValue});
  }
  return prizes;
}

}  // namespace

// The draw.

void FeatureProbabilisticRewardModel::SetNewRewards() {
  if (RewardsAreSet) return LogManager::LogAll("Rewards are already set. Not setting new rewards.");
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  // Leaves RewardsAreSet false, so a later call can still draw.
  if (!economy) return;

  const bool hasCurrencies =
      !CoinCountOptions.empty() || !LikeCountOptions.empty() || !CosmeticCurrencyCountOptions.empty();
  // The dice are rolled only if there is a real choice; without currency options, boosters are
  // tried at once.
  const bool boostersAllowed = !PickOneReward || !hasCurrencies || Random::Shared().Int(1, 3) == 1;
  const bool hasBoosters = boostersAllowed && CheckGameplayBoosterRewards(economy->BoosterConfig);
  // With PickOneReward, currencies also step in when the booster draw brought nothing.
  if (!PickOneReward || !hasBoosters) CheckCurrencyRewards(economy->LikeCoinValue, economy->CosmeticCurrencyCoinValue);
  // Set even if both draws came out empty, so an empty result counts as drawn too.
  RewardsAreSet = true;
}

void FeatureProbabilisticRewardModel::ResetReward() {
  if (!RewardsAreSet) return;
  // The draws append to these lists, so they must be emptied before the next one; the options
  // stay.
  Currencies.clear();
  GameplayBoosters.clear();
  PreBoosters.clear();
  TimedBoosters.clear();
  RewardsAreSet = false;
}

bool FeatureProbabilisticRewardModel::CheckGameplayBoosterRewards(const VeskBoosterConfig& boosters) {
  // Revert is left out of the draw whatever its price.
  return DrawBoosterPrizes(GameplayBoosters, boosters.GameplayBoosterModels,
                           &VeskGameplayBoosterItemModel::GameplayBoosterType, GameplayBoosterTypeCount,
                           GameplayBoosterRewardCount, std::optional(GameplayBoosterType::Revert));
}

void FeatureProbabilisticRewardModel::CheckPreBoosterRewards(const VeskBoosterConfig& boosters) {
  DrawBoosterPrizes(PreBoosters, boosters.PreBoosterModels, &VeskPreBoosterItemModel::PreBoosterType,
                    PreBoosterTypeCount, PreBoosterRewardCount);
}

void FeatureProbabilisticRewardModel::CheckTimedBoosterRewards(const VeskBoosterConfig& boosters) {
  // The amount lands in DurationSeconds here, not in a quantity.
  DrawBoosterPrizes(TimedBoosters, boosters.TimedBoosterModels, &VeskTimedBoosterItemModel::TimedBoosterType,
                    TimedBoosterTypeCount, TimedBoosterRewardSeconds);
}

void FeatureProbabilisticRewardModel::CheckCurrencyRewards(std::int32_t likeCoinValue,
                                                           std::int32_t cosmeticCurrencyCoinValue) {
  using Option = Prize<FeatureCurrencyModel>;
  std::vector<Option> options;
  // Merging needs both ranges sorted by Worth; on a tie, coins come before likes.
  std::ranges::merge(CurrencyPrizes(CurrencyType::Coin, CoinCountOptions, 1),
                     CurrencyPrizes(CurrencyType::Like, LikeCountOptions, likeCoinValue), std::back_inserter(options),
                     {}, &Option::Worth, &Option::Worth);
  std::ranges::copy(
      CurrencyPrizes(CurrencyType::CosmeticCurrency, CosmeticCurrencyCountOptions, cosmeticCurrencyCoinValue),
      std::back_inserter(options));
  // One amount is drawn from all three currencies together, so 100 coins and 10 likes at 10 coins
  // each are equally likely.
  for (const FeatureCurrencyModel& currency : DrawPrizes(std::move(options), 1)) AddOrCombineCurrency(currency);
}

void FeatureProbabilisticRewardModel::AddOrCombineCurrency(const FeatureCurrencyModel& currency) {
  // Keeps one entry for each currency, which matters to Initialize, where a second entry would
  // replace the first.
  const auto same = std::ranges::find(Currencies, currency.Type, &FeatureCurrencyModel::Type);
  if (same == Currencies.end()) return Currencies.push_back(currency);
  same->Quantity = ChangedAmount(same->Quantity, currency.Quantity);
}

// The reward.

const FeatureProbabilisticRewardModel* FeatureRewardModel::Drawn() const {
  static const FeatureProbabilisticRewardModel nothing;
  if (!IsProbabilistic) return nullptr;
  // Answers empty lists instead of null, as null would send the getters to the fixed lists.
  if (!ProbabilisticReward) return &nothing;
  if (!ProbabilisticReward->RewardsAreSet) {
    LogManager::LogWarning("Trying to get probabilistic rewards before they are set. Setting them now.");
    // Works in a const method because the pointer is const, not the model it points to. If the
    // economy is still unknown, the flag stays false and the next getter tries again.
    ProbabilisticReward->SetNewRewards();
  }
  return ProbabilisticReward.get();
}

const std::vector<FeatureCurrencyModel>& FeatureRewardModel::GetCurrencyRewards() const {
  // The reference points into the shared draw or into this reward, so a ResetReward empties a
  // drawn list under whoever still holds it.
  const auto* drawn = Drawn();
  return drawn ? drawn->Currencies : Currencies;
}

const std::vector<FeatureGameplayBoosterModel>& FeatureRewardModel::GetGameplayBoosterRewards() const {
  const auto* drawn = Drawn();
  return drawn ? drawn->GameplayBoosters : GameplayBoosters;
}

const std::vector<FeaturePreBoosterModel>& FeatureRewardModel::GetPreBoosterRewards() const {
  const auto* drawn = Drawn();
  return drawn ? drawn->PreBoosters : PreBoosters;
}

const std::vector<FeatureTimedBoosterModel>& FeatureRewardModel::GetTimedBoosterRewards() const {
  const auto* drawn = Drawn();
  return drawn ? drawn->TimedBoosters : TimedBoosters;
}

std::string FeatureRewardModel::AddRewardsToEntity(const std::string& trigger, bool isDelayed) const {
  const Game& game = PlayedGame();
  // Needs a game whose entities already exist.
  game.MainCurrencyEntity->AddFeatureRewardCurrencies(
      GetCurrencyRewards(),
      {.Trigger = trigger, .UpdateDisplay = false, .UpdateLeaderboard = !isDelayed, .IsDelayed = isDelayed});
  for (const auto& [type, quantity] : GetGameplayBoosterRewards()) {
    game.BoosterEntity->ChangeGameplayBooster(type, quantity, {.Trigger = trigger});
  }
  return FirebaseModel().ToString();
}

// For analytics.

FeatureRewardModel::FeatureRewardFirebaseModel FeatureRewardModel::FirebaseModel() const {
  FeatureRewardFirebaseModel model;
  model.Initialize(GetCurrencyRewards(), GetGameplayBoosterRewards());
  return model;
}

void FeatureRewardModel::FeatureRewardFirebaseModel::Initialize(
    const std::vector<FeatureCurrencyModel>& currencies, const std::vector<FeatureGameplayBoosterModel>& boosters) {
  for (const auto& [type, quantity] : currencies) {
    // Other currencies are not reported, and what is absent stays "0".
    if (type == CurrencyType::Coin) coin = std::to_string(quantity);
    if (type == CurrencyType::Like) like = std::to_string(quantity);
  }
  std::string* const byType[] = {&b1, &b2, &b3, &b4, &b5};
  for (const auto& [type, quantity] : boosters) {
    // The enumerator's number picks the field: 0 goes to b1, 4 to b5, and from 5 on nothing is
    // written. Reordering the enumerators would therefore shift what is reported.
    if (std::size_t(type) < std::size(byType)) *byType[std::size_t(type)] = std::to_string(quantity);
  }
}

std::string FeatureRewardModel::FeatureRewardFirebaseModel::ToString() const { return ToJson(*this); }

}  // namespace quillon
