/*
 * Goes through the activated configuration records, logs what doesn't fit together and repairs
 * part of it, and describes in the log when scheduled features run. SetRight hands the records to
 * their checks, which may change them in place; since all readers share what Remote returns, they
 * see the repairs as well. TellOfSchedules changes nothing and turns start, duration and interval
 * into dates. Called after SetRight, it reports a feature that a check has disabled as switched
 * off.
 */
#include "config/ValueCheck.h"

#include <algorithm>

#include "config/Features.h"
#include "config/RemoteValues.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "engine/core/Log.h"
#include "events/kinds/FeatureID.h"
#include "framework/utils/DateTime.h"
#include "framework/utils/RecurringWindow.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {
namespace {

/// Some records repeat a number that their place says already. What they say by mistake would take the feature away.
void SetNumber(std::string_view key, std::int32_t& number, std::int32_t known) {
  // A 0 counts as not given and is filled in silently; another number that differs is worth a
  // warning. Either way the known one is written.
  if (number != 0 && number != known) Log::Warning(key, ": an ID in it is ", number, ", but should be ", known);
  number = known;
}

/// One with two things and no chest shows only the first.
void CheckSeasonReward(std::string_view track, std::int32_t phase, const RewardOfferData& reward) {
  // Counts entries, not their quantities. Two boosters with a ChestSpriteIndex of -1 give a
  // warning, with 0 or more they don't.
  const std::size_t things = reward.Currencies.size() + reward.GameplayBoosters.size() + reward.PreBoosters.size() +
                             reward.TimedBoosters.size();
  const char* slip = things == 0                                 ? " is empty"
                     : things > 1 && reward.ChestSpriteIndex < 0 ? " gives several things, and needs a ChestSpriteIndex"
                                                                 : nullptr;
  if (slip) Log::Warning(Features::KeySeasonPassConfig, ": the ", track, " of phase ", phase, slip);
}

void CheckSeason(VeskSeasonPassConfig& config) {
  constexpr std::string_view key = Features::KeySeasonPassConfig;
  if (!config.SeasonPassItem.IsOn()) return;
  SeasonPassJsonData& season = *config.SeasonPassItem.JsonData;
  SetNumber(key, season.ID, config.SeasonPassItem.ID);
  // The free phase takes 0, which the others can't get, as they count from 1.
  season.FreePhase.PhaseID = 0;
  // Claims are noted by these numbers: two of a kind would be claimed as one, and without any all would be open.
  for (std::int32_t number = 1; const SeasonPassPhaseData& phase : season.Phases) {
    // Stops at the first mismatch, so one warning stands for the whole list. With PhaseIDs 1, 3, 3
    // the second is compared with 2, and number is already 3 afterwards, so number - 1 names phase
    // 2.
    if (phase.PhaseID == number++) continue;
    Log::Warning(key, ": the phases are counted anew, as the PhaseID of phase ", number - 1, " is ", phase.PhaseID);
    break;
  }
  std::int32_t number = 0;
  for (SeasonPassPhaseData& phase : season.Phases) {
    phase.PhaseID = ++number;
    if (phase.TotalPoint < 1) {
      Log::Warning(key, ": phase ", number, " has no TotalPoint, and takes one");
      phase.TotalPoint = 1;
    }
    CheckSeasonReward("Reward", number, phase.Reward);
    CheckSeasonReward("PaidReward", number, phase.PaidReward);
  }
}

// Zero and negative amounts count as nothing: 0 and 0 give false, 0 and 5 give true.
bool HasAny(const std::vector<std::int32_t>& amounts) {
  return std::ranges::any_of(amounts, [](std::int32_t amount) { return amount > 0; });
}

/// A chest or a gift without coins, likes, gems, stars or boosters would open with nothing in it.
bool IsEmpty(const FeatureRewardModel& reward) {
  const auto isGiven = [](const auto& part) { return part.Quantity > 0; };
  if (!reward.IsProbabilistic)
    return std::ranges::none_of(reward.Currencies, isGiven) && std::ranges::none_of(reward.GameplayBoosters, isGiven);
  // A drawn reward is judged by what the draw could give, and its fixed lists aren't looked at.
  // Boosters need both a number of types and a number of rewards; for the others one option above
  // 0 is enough, even if the rest are 0.
  const FeatureProbabilisticRewardModel* draw = reward.ProbabilisticReward.get();
  return !draw || !((draw->GameplayBoosterTypeCount > 0 && draw->GameplayBoosterRewardCount > 0) ||
                    HasAny(draw->CoinCountOptions) || HasAny(draw->LikeCountOptions) ||
                    HasAny(draw->CosmeticCurrencyCountOptions));
}

/// What ships with the game, for values that can't be used.
template <class Record>
std::shared_ptr<const Record> ShippedValue() {
  // A fresh record with IsDefault set goes to VeskModels::GetValue, as in Remote. Callers check
  // the result for null and then leave their value as it is.
  return VeskModels::GetValue(std::make_shared<Record>(Record{.IsDefault = true}));
}

/// Chests stand on rising floors, each with its reward.
void CheckStreak(VeskStreakConfig& streak) {
  constexpr std::string_view key = Features::KeyStreakConfig;
  SetNumber(key, streak.ID, std::int32_t(FeatureID::Streak));
  if (streak.Disabled) return;
  auto& floors = streak.Checkpoints;
  auto& rewards = streak.Rewards;
  if (floors.size() != rewards.size()) {
    Log::Warning(key, ": has ", floors.size(), " Checkpoints, but ", rewards.size(), " Rewards");
    // Floor and reward belong together by index, so both lists are cut to the shorter: with 4
    // floors and 3 rewards, the fourth floor goes.
    const std::size_t both = std::min(floors.size(), rewards.size());
    floors.resize(both);
    rewards.resize(both);
  }
  std::int32_t below = 0;
  // i moves on only when a floor is kept; after an erase the next one has slid into its place.
  // below rises just with kept floors: of 5, 100 with an empty reward, and 20, the 100 goes and
  // the 20 stays, since it is compared with 5.
  for (std::size_t i = 0; i < floors.size();) {
    const bool isHigher = floors[i] > below;
    if (isHigher && !IsEmpty(rewards[i])) {
      below = floors[i++];
      continue;
    }
    Log::Warning(key, ": the checkpoint ", floors[i], " is left out, as it ",
                 isHigher ? "has an empty reward" : JoinText("doesn't lie above ", below));
    floors.erase(floors.begin() + std::ptrdiff_t(i));
    rewards.erase(rewards.begin() + std::ptrdiff_t(i));
  }
  if (!floors.empty()) return;
  Log::Warning(key, ": never runs, as it has no Checkpoints with Rewards");
  // Reached both when no floors came and when all were left out.
  streak.Disabled = true;
}

/// A month without both chests would promise some, and give none: those that ship with the game stand in.
void CheckDailyChallenge(VeskDailyChallengeConfig& daily) {
  constexpr std::string_view key = Features::KeyDailyChallengeConfig;
  if (daily.Disabled) return;
  for (const FeatureCurrencyModel& part : daily.Reward.Currencies) {
    if (part.Type != CurrencyType::Like && part.Type != CurrencyType::Star)
      Log::Warning(key, ": the Reward of a day can be likes and stars, but no ", EnumName(part.Type));
  }
  if (!daily.Reward.GameplayBoosters.empty())
    Log::Warning(key, ": the Reward of a day can be likes and stars, but no boosters");

  constexpr std::size_t months = 12, chests = 2;
  // A month may have more than two chests, but a single empty one among them makes the whole month
  // unfit.
  auto isWhole = [](const std::vector<VeskRewardChestConfig>& month) {
    return month.size() >= chests && std::ranges::none_of(month, &IsEmpty, &VeskRewardChestConfig::Reward);
  };
  if (daily.CalendarDisabled || (daily.Chests.size() >= months && std::ranges::all_of(daily.Chests, isWhole))) return;
  Log::Warning(key,
               ": Chests needs two for each of the twelve months, with something in them; the game's own stand in");
  const auto shipped = ShippedValue<VeskDailyChallengeConfig>();
  if (!shipped) return;
  // Grows a short list to twelve; the added months are empty, so the loop fills them from the
  // shipped ones. With 10 good months sent, only the eleventh and twelfth are replaced.
  daily.Chests.resize(std::max(daily.Chests.size(), months));
  for (std::size_t month = 0; month < std::min(months, shipped->Chests.size()); month++) {
    if (!isWhole(daily.Chests[month])) daily.Chests[month] = shipped->Chests[month];
  }
}

/// The hour of fireworks would be over at once.
void CheckFireworks(FireworkRainVeskConfig& fireworks) {
  SetNumber(Features::KeyFireworkRain, fireworks.ID, std::int32_t(FeatureID::FireworkRain));
  // all_of is true for an empty list, so a schedule without Rewards is switched off like one whose
  // rewards are all empty. A single reward with something in it leaves the feature on.
  if (fireworks.Disabled || !std::ranges::all_of(fireworks.Rewards, IsEmpty)) return;
  Log::Warning(Features::KeyFireworkRain, ": never runs, as its Rewards are empty");
  fireworks.Disabled = true;
}

void CheckDailyGift(VeskDailyGiftConfig& gift) {
  if (!IsEmpty(gift.DailyGiftReward)) return;
  Log::Warning(Features::KeyDailyGiftConfig, ": DailyGiftReward is empty; the game's own stands in");
  // Just the reward is replaced; the other members keep what the service sent.
  if (const auto shipped = ShippedValue<VeskDailyGiftConfig>()) gift.DailyGiftReward = shipped->DailyGiftReward;
}

void CheckLevelChests(VeskLevelChestConfig& config) {
  std::erase_if(config.LevelChestList, [](const LevelChestModel& chest) {
    if (!IsEmpty(chest.Reward)) return false;
    Log::Warning(Features::KeyLevelChestConfig, ": the chest of level ", chest.Level, " is left out, as it is empty");
    return true;
  });
}

/// Whoever saves for it must be able to buy what he has saved.
void CheckPiggyBank(VeskPiggyBankConfig& bank) {
  constexpr std::string_view key = Features::KeyPiggyBank;
  if (bank.IsDisabled) return;
  // An upper bound below the lower one is lifted to it: a MaxValue of 500 with a MinValue of 800
  // becomes 800.
  if (bank.MaxValue < bank.MinValue) {
    Log::Warning(key, ": MaxValue is ", bank.MaxValue, ", and taken for the MinValue, ", bank.MinValue);
    bank.MaxValue = bank.MinValue;
  }
  if (!HasAny(bank.CoinRewardConsecutive)) Log::Warning(key, ": never fills, as CoinRewardConsecutive is empty");
}

/// The only moment that counts milliseconds.
void CheckLeaderboard(const VeskLeaderboardConfig& config) {
  // Seconds read as milliseconds land near the start of 1970: 1,700,000,000 makes about 20 days,
  // far below the 365 tested for. A 0 passes, as it stands for no start at all. The value itself
  // isn't changed.
  if (config.StartTime > 0 && config.StartTime < 365 * UtilsDate::OneDayInMilliSeconds)
    Log::Warning(Features::KeyLeaderboardConfig, ": StartTime lies in 1970, as it counts milliseconds, not seconds");
}

void CheckBoosters(const VeskBoosterConfig& boosters) {
  constexpr std::string_view key = Features::KeyGeneralEconomyConfig;
  for (const GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    // Goes by the types of the game rather than by the models that were sent, so that a missing
    // one is noticed.
    const VeskGameplayBoosterItemModel* booster = boosters.GetBoosterModel(type);
    if (!booster) {
      Log::Warning(key, ": GameplayBoosterModels lacks ", EnumName(type), ", which nobody can use now");
    } else if (!booster->IsForSale()) {
      Log::Warning(key, ": ", EnumName(type), " isn't sold in a level, as it has no ",
                   booster->CoinPrice > 0 ? "DefaultPurchaseCount" : "CoinPrice");
    }
  }
}

std::string MinuteText(std::int64_t seconds) {
  constexpr std::int64_t lastOfCalendar = 253'402'300'799;
  // The cap comes before the multiplication, so a huge number of seconds neither overflows nor
  // lies past the calendar's end.
  const std::int64_t known = std::min(seconds, lastOfCalendar);
  return DateTime::FromMilliseconds(known * 1000, DateTimeKind::Unspecified).ToMinute();
}

enum class ClockOf : bool { Player, Utc };

/// What is meant to come once comes again, unless its pause is long: so the next time is told, too.
void TellOfRounds(std::string_view key, const RecurringWindow& rounds, ClockOf clock) {
  if (rounds.Duration <= 0) return Log::Warning(key, ": never runs, as it has no DurationSeconds");
  // Now has to be told by the clock that the schedule follows, or the rounds would be off by the
  // player's time zone. The local time comes in milliseconds, while schedules count seconds.
  const std::int64_t now =
      clock == ClockOf::Player ? UtilsDate::CurrentMillisecondLocal() / 1000 : UtilsDate::CurrentSecondUtc();
  const std::int64_t index = rounds.IndexAt(double(now), RecurringWindow::End::Outside), start = rounds.StartOf(index);
  // The index is that of the running round or of the next; a start that isn't later than now tells
  // which.
  Log::Info(key, start <= now ? ": a round runs from " : ": no round runs now; the next one lasts from ",
            MinuteText(start), " to ", MinuteText(start + rounds.Duration), ", and the one after it begins ",
            MinuteText(rounds.StartOf(index + 1)), clock == ClockOf::Player ? " by the player's own clock" : " UTC");
}
void TellOfRounds(std::string_view key, const auto& schedule) {
  if (!schedule.ActiveDays.empty()) return;  // it goes by days of the week instead
  TellOfRounds(key, {schedule.StartSeconds, schedule.DurationSeconds, schedule.IntervalSeconds},
               schedule.UseLocalTime ? ClockOf::Player : ClockOf::Utc);
}

void TellOfFeature(std::string_view key, const auto& feature) {
  if (!feature) return;
  feature->Disabled ? Log::Info(key, ": is switched off") : TellOfRounds(key, *feature);
}

/// The first tier of an offer says when all of them are on sale.
void TellOfOffers(const VeskShopConfig& shop) {
  for (const VeskShopSpecialItemModel& tier : shop.ShopSpecialPackages) {
    // Comparing addresses leaves at most one tier per ID, the one that GetSpecialPackage finds, so
    // an offer with several tiers is told once. The loop has to go by reference for that.
    if (tier.SpecialOfferType == SpecialOfferType::SuperDeal || shop.GetSpecialPackage(tier.ID) != &tier) continue;
    TellOfRounds(JoinText(Features::KeyShopConfig, ": offer ", tier.ID),
                 {tier.StartEpochSeconds, tier.DurationSeconds, tier.IntervalSeconds}, ClockOf::Utc);
  }
}

}  // namespace

void ValueCheck::SetRight() {
  if (const auto season = Remote<VeskSeasonPassConfig>()) CheckSeason(*season);
  if (const auto streak = Remote<VeskStreakConfig>()) CheckStreak(*streak);
  if (const auto fireworks = Remote<FireworkRainVeskConfig>()) CheckFireworks(*fireworks);
  if (const auto daily = Remote<VeskDailyChallengeConfig>()) CheckDailyChallenge(*daily);
  if (const auto gift = Remote<VeskDailyGiftConfig>()) CheckDailyGift(*gift);
  // The level chests are reached through the balance record, because their own row in the table is
  // a part that isn't activated by itself.
  if (const auto balance = Remote<VeskBalanceConfig>(); balance && balance->LevelChestConfig)
    CheckLevelChests(*balance->LevelChestConfig);
  if (const auto bank = Remote<VeskPiggyBankConfig>()) CheckPiggyBank(*bank);
  if (const auto leaderboard = Remote<VeskLeaderboardConfig>()) CheckLeaderboard(*leaderboard);
  if (const auto economy = Remote<VeskGeneralEconomyConfig>()) CheckBoosters(economy->BoosterConfig);
}

void ValueCheck::TellOfSchedules() {
  TellOfFeature(Features::KeyStreakConfig, Remote<VeskStreakConfig>());
  TellOfFeature(Features::KeyFireworkRain, Remote<FireworkRainVeskConfig>());
  if (const auto balance = Remote<VeskBalanceConfig>(); balance && balance->ShopConfig)
    TellOfOffers(*balance->ShopConfig);
  const auto seasons = Remote<VeskSeasonPassConfig>();
  if (!seasons) return;
  // A season has its switch in SeasonPassItem, so this doesn't go through TellOfFeature, which
  // asks for Disabled.
  if (seasons->SeasonPassItem.IsOn()) return TellOfRounds(Features::KeySeasonPassConfig, *seasons);
  Log::Info(Features::KeySeasonPassConfig, ": no season runs, as SeasonPassItem isn't Enabled or has no Phases");
}

}  // namespace quillon
