/*
 * Simulates a competition's opponents by letting their scores grow from the player's gains and
 * from elapsed time. An update first finds the feature's model, then makes sure that there are
 * opponents, checks time and level, and adds the gains. The saved list moves with the gains, and
 * the shown list is a copy taken when a check says so. Both live in the feature's record along
 * with the time and level of the last update, which the checks themselves move on. The checks
 * therefore have to run before the gains are worked out, and each call of them can change the
 * record.
 */
#include "competitions/opponents/UserProfileHandler.h"

#include <algorithm>
#include <cmath>

#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "data/records/Amount.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Random.h"
#include "features/FeatureHandler.h"

namespace quillon {

namespace {

/// The one feature whose opponents play with multipliers.
constexpr FeatureID MultipliedFeature{1};

/// The opponents of a feature that has a handler; none for any other.
std::optional<FeatureUserProfileModel> OpponentsOf(FeatureID feature) {
  const auto config = VeskUserProfileConfig::GetUserProfileConfig();
  // A model is given out only if its feature has a handler, which RoundOf then uses without asking
  // again.
  if (!config || !FeatureHandler::GetFeatureHandlerWithId(feature)) return std::nullopt;
  const auto model = std::ranges::find(config->FeatureModels, feature, &FeatureUserProfileModel::FeatureID);
  return model == config->FeatureModels.end() ? std::nullopt : std::optional(*model);
}

FeatureRuntimeData& RoundOf(const FeatureUserProfileModel& model) {
  return FeatureHandler::GetFeatureHandlerWithId(model.FeatureID)->FeatureRuntimeData;
}

// Makes an empty record if the feature has none yet. What it returns is a reference into the
// feature's entity, so changes to it are changes to what gets saved.
BotUserProfileData& RecordOf(const FeatureUserProfileModel& model) {
  std::optional<BotUserProfileData>& record = RoundOf(model).FeatureEntity->BotUserProfileSavedData;
  return record ? *record : record.emplace();
}

std::int32_t PlayerLevel() { return PlayedGame().UserEntity->Level; }

/// As many as there are names for.
UserProfileHandler::Bots MakeBots(const FeatureUserProfileModel& model) {
  constexpr std::size_t most = 50;
  UserProfileHandler::Bots bots;
  for (const BotUserProfileModel& kind : model.UserProfileModels) {
    std::optional<std::string> name = UserProfileHandler::GetRandomName(bots);
    // Stops at the first opponent for whom no name is left, or once there are 50, however many
    // kinds the configuration still lists.
    if (!name || bots.size() == most) break;
    // Each draw sees the opponents made so far, which is how names stay distinct. The kind is kept
    // with the opponent, and AdvanceBots reads it from there instead of from the configuration.
    bots.push_back({.Name = std::move(*name), .AvatarIndex = UserProfileHandler::GetRandomAvatar(bots), .Model = kind});
  }
  return bots;
}

/// Gives each of the saved opponents its gain, and tells how that came about.
std::vector<DebugBotUserProfile> AdvanceBots(const FeatureUserProfileModel& model,
                                             UserProfileHandler::PlayerUserProfileStats stats, float timeMultiplier) {
  // Keeps the gain within what a 32-bit integer can hold, as converting a larger float would be
  // undefined.
  constexpr float mostAtOnce = 1e9f;
  BotUserProfileData& record = RecordOf(model);
  std::vector<DebugBotUserProfile> rows;
  // The saved list must exist by now; both callers make it beforehand.
  for (BotUserProfile& bot : *record.SavedBotUserData) {
    DebugBotUserProfile& row = rows.emplace_back();
    // This replaces the entire row, including its name and score. The opponent is therefore copied
    // in afterwards, when its new score is known. One without a model keeps an empty row and gains
    // nothing.
    if (bot.Model) row = UserProfileHandler::CalculateBotUserCurrencyDebug(model, *bot.Model, stats, timeMultiplier);
    const float gain = std::fmin(std::fmax(row.Gain(), -mostAtOnce), mostAtOnce);
    bot.Currency = ChangedAmount(bot.Currency, std::int32_t(std::nearbyint(gain)));  // halves go to the even neighbour
    static_cast<BotUserProfile&>(row) = bot;
  }
  if (stats.Currency >= 1) record.SavedPlayerCurrency = ChangedAmount(record.SavedPlayerCurrency, stats.Currency);
  return rows;
}

/// A range that nobody has filled in changes nothing.
float DrawFactor(float least, float most) {
  // Limits of 0 and 0 draw a 0, which would wipe out the gain it is multiplied with; 1 leaves it
  // as it is.
  const float factor = Random::Shared().Float(least, most);
  return factor == 0 ? 1 : factor;
}

/// The better the opponent and the higher the league, the more of the multipliers it knows; the player's own always.
std::int32_t DrawMultiplier(std::vector<std::int32_t> choices, BotUserProfileType type,
                            UserProfileHandler::PlayerUserProfileStats stats) {
  // Keeps the first few choices, as many as league and type add up to. With five choices, league 1
  // and a type numbered 2, the first three remain. A negative sum counts as 0.
  choices.resize(std::min(choices.size(), std::size_t(std::max(0, stats.League + std::int32_t(type)))));
  // Also makes sure that there is something to draw from when the cut has left nothing. If the
  // player's multiplier is still among them, it gets no second entry.
  if (!std::ranges::count(choices, stats.Multiplier)) choices.push_back(stats.Multiplier);
  return choices[std::size_t(Random::Shared().Int(0, std::int32_t(choices.size())))];
}

BotUserProfileModel BuiltInBot(BotUserProfileType type, float constant, float leastShare, float mostShare) {
  return {.BotUserType = type,
          .Constant = constant,
          .RandomMultipliers = {.RandomCurrencyMultiplierMin = leastShare, .RandomCurrencyMultiplierMax = mostShare}};
}

// Twelve minutes are just enough for an update, and give a time multiplier of 12 * 10 = 120.
constexpr TimeCheckModel BuiltInTimeCheck{.UseTimeCheck = true, .ThresholdMinute = 12, .MinuteMultiplier = 10};

}  // namespace

// The kinds get stronger from Sleeper to Pro. If the player gains 10, a Pro's share of it is
// between 7 and 13 before league and cap, a Sleeper's between 2 and 4.
FeatureUserProfileModel UserProfileHandler::FireworkRainUserProfile() {
  using enum BotUserProfileType;
  return {.FeatureID = FeatureID::FireworkRain,
          .UserProfileModels = {BuiltInBot(Sleeper, 0.4f, 0.2f, 0.4f), BuiltInBot(Newbie, 1, 0.4f, 0.8f),
                                BuiltInBot(Medium, 2, 0.4f, 1), BuiltInBot(Pro, 3, 0.7f, 1.3f)},
          .TimeModel = BuiltInTimeCheck};
}

// Has one kind more than the other field, and smaller shares: of a gain of 10, a Pro gets between
// 2 and 7 before league and cap. The FeatureID is left at its default.
FeatureUserProfileModel UserProfileHandler::StrikeRushUserProfile() {
  using enum BotUserProfileType;
  return {.UserProfileModels = {BuiltInBot(Sleeper, 0.2f, 0.05f, 0.3f), BuiltInBot(Newbie, 0.45f, 0.1f, 0.4f),
                                BuiltInBot(Medium, 0.5f, 0.1f, 0.5f), BuiltInBot(Veteran, 0.6f, 0.2f, 0.7f),
                                BuiltInBot(Pro, 0.8f, 0.2f, 0.7f)},
          .TimeModel = BuiltInTimeCheck};
}

// Updates.

std::optional<UserProfileHandler::Bots> UserProfileHandler::GetAllBotUserCurrency(FeatureID feature,
                                                                                  PlayerUserProfileStats stats,
                                                                                  std::int64_t competitionEnd,
                                                                                  Initialise initialise) {
  const std::optional<FeatureUserProfileModel> model = OpponentsOf(feature);
  if (!model) return std::nullopt;
  BotUserProfileData& record = RecordOf(*model);
  // Made once and then kept, so the player meets the same opponents in later updates.
  if (!record.SavedBotUserData) record.SavedBotUserData = MakeBots(*model);
  // A start sets the marks for time and level and shows the opponents as they are, without any
  // gain. If the time isn't known, the mark is 0, which CheckToUpdateByTime takes as not yet
  // started.
  if (initialise == Initialise::Yes) {
    record.LastUpdatedTime = RoundOf(*model).GetCompetitionTime().value_or(0);
    record.LastUpdatedLevel = PlayerLevel();
    return record.ShownBotUserData = record.SavedBotUserData;
  }
  float timeMultiplier = 0;
  const bool byTime = CheckToUpdateByTime(*model, stats.Currency > 0, timeMultiplier, competitionEnd, 0);
  // Both checks run before their answers are combined, because each moves its own marks in the
  // record.
  const bool byLevel = CheckToUpdateByLevel(*model);
  // Happens whether or not an update is due. Without a gain of the player and without enough
  // minutes, the time multiplier is still 0 and so are the gains.
  AdvanceBots(*model, stats, timeMultiplier);
  // Copied after the gains, so that the player sees this update's scores as well.
  if (byTime || byLevel || !record.ShownBotUserData) record.ShownBotUserData = record.SavedBotUserData;
  return record.ShownBotUserData;
}

std::optional<UserProfileHandler::DebugRound> UserProfileHandler::GetAllBotUserCurrencyDebug(
    FeatureID feature, PlayerUserProfileStats stats, std::int64_t competitionEnd, float elapsedMinutes) {
  const std::optional<FeatureUserProfileModel> model = OpponentsOf(feature);
  if (!model) return std::nullopt;
  BotUserProfileData& record = RecordOf(*model);
  // An empty list is filled again here, too.
  if (!record.SavedBotUserData || record.SavedBotUserData->empty()) record.SavedBotUserData = MakeBots(*model);
  float timeMultiplier = 0;
  // The level is looked at only if the time isn't due yet.
  const bool isShown =
      CheckToUpdateByTime(*model, stats.Currency > 0, timeMultiplier, competitionEnd, elapsedMinutes) ||
      CheckToUpdateByLevel(*model);
  DebugRound round{.All = AdvanceBots(*model, stats, timeMultiplier)};
  if (isShown) {
    record.ShownBotUserData = record.SavedBotUserData;
    round.Shown = round.All;
  }
  return round;
}

bool UserProfileHandler::CheckToUpdateByTime(const FeatureUserProfileModel& model, bool playerGained,
                                             float& timeMultiplier, std::int64_t competitionEnd,
                                             float debugElapsedMinutes) {
  const std::optional<std::int64_t> now = RoundOf(model).GetCompetitionTime();
  // Leaves the caller's multiplier untouched, so it has to be set to 0 beforehand.
  if (!model.TimeModel.UseTimeCheck || !now) return false;
  std::int64_t& last = RecordOf(model).LastUpdatedTime;
  // The first check only starts the clock, and finds no minutes gone by.
  if (last == 0) last = *now;
  // Time after the end doesn't count. With a last update at 1000, an end at 2800 and now at 4000,
  // 1800 seconds or 30 minutes are left to reward. The mark then moves to 4000, and later checks
  // get a negative time.
  const std::int64_t until = competitionEnd != 0 ? std::min(*now, competitionEnd) : *now;
  float minutes = float(until - last) / 60;
  if (debugElapsedMinutes > 0) {
    const bool isBeyondEnd = competitionEnd != 0 && float(competitionEnd) < debugElapsedMinutes;
    minutes = isBeyondEnd ? float(competitionEnd - *now + last) / 60 : debugElapsedMinutes;
  }
  // Minutes below the threshold aren't lost: the mark stays where it is, and they add up until the
  // next check, unless the player gains something first.
  const bool isDue = minutes >= model.TimeModel.ThresholdMinute;
  if (isDue) timeMultiplier = minutes * model.TimeModel.MinuteMultiplier;
  // His gain uses up the minutes that were waiting. If time is given back to him, they have had their gains of it.
  if (isDue || playerGained) last = std::max(last, *now);
  return isDue;
}

bool UserProfileHandler::CheckToUpdateByLevel(const FeatureUserProfileModel& model) {
  const LevelCheckModel& check = model.LevelModel;
  if (!check.UseLevelCheck) return false;
  // Drawn anew at each check. With 2.4, two levels since the last update are too few and three are
  // enough.
  const float threshold = Random::Shared().Float(check.RandomThresholdMin, check.RandomThresholdMax);
  BotUserProfileData& record = RecordOf(model);
  // A saved level of 0 means that there was no update yet, so the first check passes at once.
  if (record.LastUpdatedLevel != 0 && threshold > float(PlayerLevel() - record.LastUpdatedLevel)) return false;
  record.LastUpdatedLevel = PlayerLevel();
  // An update by level also starts the waiting minutes over. The mark can't move back, even if the
  // clock does or has no time to give.
  record.LastUpdatedTime = std::max(record.LastUpdatedTime, RoundOf(model).GetCompetitionTime().value_or(0));
  return true;
}

// One opponent.

bool UserProfileHandler::IsBotActive(const BotUserProfileModel& bot) {
  // The draw runs from 0 to 99, so 30 percent is met by the 30 values below 30. At 0 the opponent
  // never plays, at 100 it does so every time.
  return bot.ActivePercentage > float(Random::Shared().Int(0, 100));
}

DebugBotUserProfile UserProfileHandler::CalculateBotUserCurrencyDebug(const FeatureUserProfileModel& model,
                                                                      const BotUserProfileModel& bot,
                                                                      PlayerUserProfileStats stats,
                                                                      float timeMultiplier) {
  DebugBotUserProfile result;
  result.IsActive = IsBotActive(bot);
  // An idle opponent goes back with zeros everywhere, and so with no gain.
  if (!result.IsActive) return result;
  const RandomMultiplierMinMax& ranges = bot.RandomMultipliers;
  result.RandomCurrencyMultiplier = DrawFactor(ranges.RandomCurrencyMultiplierMin, ranges.RandomCurrencyMultiplierMax);
  // In other features the multiplier stays 0 and adds nothing to the constant.
  if (model.FeatureID == MultipliedFeature)
    result.Multiplier = DrawMultiplier(model.Multipliers, bot.BotUserType, stats);
  result.RandomConstantMultiplier = DrawFactor(ranges.RandomConstantMultiplierMin, ranges.RandomConstantMultiplierMax);

  float own = (bot.Constant + float(result.Multiplier)) * result.RandomConstantMultiplier;
  // Time counts only when the player has gained nothing. A constant of 2 with 15 minutes at 10
  // each gives 2 * 150 = 300; in an update with a gain of his it stays at 2, and his share comes
  // on top.
  if (stats.Currency < 1) own *= timeMultiplier;
  float share = result.RandomCurrencyMultiplier * float(stats.Currency);
  if (const LeagueCheckModel& league = model.LeagueModel; league.UseLeagueCheck) {
    result.LeagueConstantMultiplier = league.ConstantMultiplier;
    result.LeagueCurrencyMultiplier = league.CurrencyMultiplier;
    // The league is a factor of both parts, so with this check on, league 0 leaves no gain at all.
    own *= league.ConstantMultiplier * float(stats.League);
    share *= league.CurrencyMultiplier * float(stats.League);
  }
  // The caps come last, after league and time, and hold each part by itself. They limit upwards
  // only.
  result.CurrencyRelatedPoint = std::min(share, bot.MaxCurrencyRelatedPoint);
  result.ConstantRelatedPoint = std::min(own, bot.MaxConstantRelatedPoint);
  return result;
}

std::optional<std::string> UserProfileHandler::GetRandomName(const Bots& bots) {
  const std::shared_ptr<LeaderboardEntity>& account = PlayedGame().LeaderboardEntity;
  std::vector<std::string> names = OpponentNames();
  // The player's own name is skipped only if his account is there to compare with.
  std::erase_if(names, [&](const std::string& name) {
    return (account && name == account->display_name) || std::ranges::count(bots, name, &BotUserProfile::Name);
  });
  if (names.empty()) return std::nullopt;
  return names[std::size_t(Random::Shared().Int(0, std::int32_t(names.size())))];
}

std::int32_t UserProfileHandler::GetRandomAvatar(const Bots& bots) {
  const std::shared_ptr<LeaderboardEntity>& account = PlayedGame().LeaderboardEntity;
  const std::int32_t count = std::int32_t(PlayedGame().AvatarData->AvatarSprites.size());
  std::vector<std::int32_t> free;
  for (std::int32_t avatar = 0; avatar < count; avatar++) {
    const bool isOwn = account && avatar == account->picture;
    if (!isOwn && !std::ranges::count(bots, avatar, &BotUserProfile::AvatarIndex)) free.push_back(avatar);
  }
  // With more opponents than pictures, one has to appear twice, and then it may be the player's
  // own as well.
  return free.empty() ? Random::Shared().Int(0, count)
                      : free[std::size_t(Random::Shared().Int(0, std::int32_t(free.size())))];
}

}  // namespace quillon
