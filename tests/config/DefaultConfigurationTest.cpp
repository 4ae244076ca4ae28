/*
 * Checks the shipped configuration files against each other, and the game's handling of remote
 * values against the warnings it logs. The first group reads the files directly through Shipped,
 * which fails on unreadable text or reported problems, and then compares prices, rewards and
 * counts across records. The LiveValues tests start a Player with chosen remote values, wait until
 * the features have been answered, and compare the log or the values then in force. Most
 * expectations on warnings compare whole lists, so an additional, missing or reordered line fails
 * too.
 */
#include <gtest/gtest.h>

#include <set>

#include "config/RemoteValues.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/models/VeskUserProfileConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "config/models/shop/VeskAdsConfigs.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "playtest/Player.h"

namespace quillon {
namespace {

/// Reads a text as strictly as a designer would like it.
template <class T>
T Read(std::string_view json, std::string_view source) {
  // Each problem becomes a failure of its own, and the record is returned all the same. The
  // function isn't void, so an ASSERT can't be used here, and callers must reckon with a record
  // that was only partly filled.
  T record;
  std::vector<std::string> problems;
  const JsonOptions options = {.Rules = JsonRules::Designed, .Source = source, .Problems = &problems};
  EXPECT_TRUE(ReadJson(json, record, options)) << source;
  for (const std::string& problem : problems) ADD_FAILURE() << problem;
  return record;
}
std::string FileOf(std::string_view name) {
  // A file that can't be read gives an empty text instead of an exception or a stop at this point.
  return ReadWholeFile(Folders::Assets() / "remote" / (std::string(name) + ".json")).value_or("");
}
template <class T>
T Shipped(std::string_view ending = "") {
  // The name comes from a default-made record, so the type alone decides which file is read; the
  // ending picks the variant for another game, such as "_brastow".
  const std::string name = JoinText(T().DefaultResource(), ending);
  T record = Read<T>(FileOf(name), name);
  EXPECT_FALSE(record.IsDefault) << name;
  return record;
}

/// Reads the file of each record, and tells their names.
template <class... Records>
std::set<std::string> ReadAll(std::string_view ending = "") {
  // The comma operator runs Shipped for its checks, drops the record and keeps the name, once for
  // each type in the pack.
  return {(Shipped<Records>(ending), JoinText(Records().DefaultResource(), ending))...};
}

using Lines = std::vector<std::string>;

/// What the log says of the remote values until the game has taken them over and opened.
Lines WarningsOf(const PlayerStart::Pairs& values) {
  Player player({.Level = 30, .Remote = values});
  // EXPECT, as ASSERT can't return from a function with a result; after a time-out the warnings so
  // far are still handed back. The player ends with this function, so the lines must leave it by
  // value.
  EXPECT_TRUE(player.Await([] { return *VeskClient::GetFeaturesResponded; }));
  player.Wait(2);
  return player.Warnings();
}

TEST(DefaultConfigurationTest, EveryFileIsReadWithoutAWord) {
  // Gathers the names of all files that something reads, from these variants, the live values and
  // the RemoteValue table, so that the folder can be held against it below.
  std::set<std::string> read = ReadAll<VeskLevelChestConfig, VeskShopConfig>("_brastow");
  read.insert("live_values");
  const JsonValue live = Read<JsonValue>(FileOf("live_values"), "live_values");
  // Cuts a text at ".json", so "shop.json" gives "shop". A text without it is kept whole, as find
  // then returns npos and substr takes everything.
  for (const auto& [key, value] : live.Members())
    read.insert(std::string(value.Text().substr(0, value.Text().find(".json"))));
  PlayerStart::Pairs asShipped;
  for (const RemoteValue& value : RemoteValue::All()) {
    read.emplace(value.File);
    // A value without a file has nothing shipped to stand for it, so it isn't sent. Its empty name
    // in the set does no harm, as the set is only asked for names of files found.
    if (!value.File.empty()) asShipped.emplace_back(value.Key, R"({"IsDefault": true})");
  }
  EXPECT_EQ(WarningsOf(asShipped), Lines());
  // The opposite direction: a file left in the folder after its last reader has gone fails here.
  for (const auto& [name, path] : JsonFilesIn(Folders::Assets() / "remote")) {
    EXPECT_TRUE(read.contains(name)) << "nobody reads " << name;
  }
  for (std::string_view game : {"", "_brastow"}) {
    EXPECT_FALSE(Shipped<VeskLevelChestConfig>(game).LevelChestList.empty());
  }
}

/// The first thing that costs more than the one before it and gives fewer coins for the money; 0 if there is none.
std::int32_t FindBadBargain(const auto& packages) {
  // Compares coins per cent by cross-multiplying, which avoids rounding. With 1000 coins for 100
  // cents and then 1900 for 200, 1900 * 100 is less than 1000 * 200, so the second is a bad
  // bargain. Equal rates pass. Only neighbours are compared, so the order of the list matters, and
  // a pair whose price doesn't rise is passed over.
  auto found = std::ranges::adjacent_find(packages, [](const auto& small, const auto& large) {
    return small.PriceCent < large.PriceCent && large.CoinAmount * small.PriceCent < small.CoinAmount * large.PriceCent;
  });
  // The search stops at the first of the two, while the offender is the one after it.
  return found == packages.end() ? 0 : std::next(found)->ID;
}

TEST(DefaultConfigurationTest, WhoPaysMoreGetsMoreForIt) {
  for (std::string_view game : {"", "_brastow"}) {
    const auto shop = Shipped<VeskShopConfig>(game);
    // Needed before the first coin package is read by index below.
    ASSERT_FALSE(shop.ShopCoinPackages.empty());
    EXPECT_EQ(FindBadBargain(shop.ShopCoinPackages), 0);
    EXPECT_EQ(FindBadBargain(shop.ShopSpecialPackages), 0);
    const VeskShopItemModel* piggyBank = shop.GetBasePackage(3);
    ASSERT_TRUE(piggyBank);
    // The same cross-multiplying, for the fewest coins the piggy bank can hold. If the first pack
    // gives 1000 coins for 200 cents and the bank costs 400, MinValue must be at least 2000, as
    // 2000 * 200 equals 1000 * 400.
    EXPECT_GE(Shipped<VeskPiggyBankConfig>().MinValue * shop.ShopCoinPackages[0].PriceCent,
              shop.ShopCoinPackages[0].CoinAmount * piggyBank->PriceCent)
        << "saved coins cost more than others";

    // One set is shared by all five lists, so a product that stands in two of them is caught as
    // well as one that stands twice in the same list. It is made anew for each game, so the two
    // games may use the same products.
    std::set<std::string> products;
    auto areNew = [&](const auto& packages) {
      return std::ranges::all_of(packages,
                                 [&](const auto& one) { return products.insert(one.AndroidPackageID).second; });
    };
    EXPECT_TRUE(areNew(shop.ShopBasePackages) && areNew(shop.ShopCoinPackages) && areNew(shop.ShopBundlePackages) &&
                areNew(shop.ShopSpecialPackages) && areNew(Shipped<VeskCosmeticConfig>().ShopCosmeticPackages))
        << "a product of the store sells two things";
  }
}

TEST(DefaultConfigurationTest, ASeasonIsWorthTakingPartAndPayingEvenAtItsEnd) {
  const auto shop = Shipped<VeskShopConfig>();
  const auto economy = Shipped<VeskGeneralEconomyConfig>();
  // The copied shared_ptr keeps the season's data alive after the temporary record around it is
  // gone.
  const std::shared_ptr<SeasonPassJsonData> season = Shipped<VeskSeasonPassConfig>().SeasonPassItem.JsonData;
  const std::int32_t price = shop.GetBasePackage(2)->PriceCent;
  // Looks for a pack at exactly the price of the pass. Without one there is no fair measure for
  // the welcome gift, so the test stops.
  const auto coinPack = std::ranges::find(shop.ShopCoinPackages, price, &VeskShopCoinItemModel::PriceCent);
  ASSERT_NE(coinPack, shop.ShopCoinPackages.end());
  // The worth in coins of what the pass gives at once: currencies count by their quantity,
  // boosters by their price, so 2 boosters at 300 coins add 600.
  std::int32_t welcome = 0;
  for (const auto& gift : season->FreePhase.PaidReward.Currencies) welcome += gift.Quantity;
  for (const auto& gift : season->FreePhase.PaidReward.GameplayBoosters) {
    welcome += gift.Quantity * economy.BoosterConfig.GetBoosterModel(gift.Type)->CoinPrice;
  }
  EXPECT_GE(welcome, coinPack->CoinAmount) << "who buys the gold pass in the last hours loses by it";

  // Counts only the Reward of the numbered phases. Neither PaidReward nor FreePhase goes into the
  // sum.
  std::int32_t gems = 0;
  for (const SeasonPassPhaseData& phase : season->Phases) {
    for (const auto& gift : phase.Reward.Currencies) {
      if (gift.Type == CurrencyType::CosmeticCurrency) gems += gift.Quantity;
    }
  }
  const auto sets = Shipped<VeskCosmeticConfig>().ShopCosmeticPackages;
  EXPECT_GE(gems, sets.at(0).CosmeticCurrencyCost + sets.at(1).CosmeticCurrencyCost) << "gems are left over";
}

TEST(DefaultConfigurationTest, TheEconomyHasAnAnswerToEverythingThatIsAskedInALevel) {
  const auto economy = Shipped<VeskGeneralEconomyConfig>();
  const JsonValue texts =
      Read<JsonValue>(ReadWholeFile(Folders::Assets() / "texts/en/Main/boosters.json").value_or(""), "boosters");
  // Goes through the enum itself rather than a list, so a new level type without coins or likes
  // fails here without a change to the test.
  for (LevelData::LevelType type : EnumValues<LevelData::LevelType>()) {
    EXPECT_GT(economy.GetLevelCoin(type), 0);
    EXPECT_GT(economy.GetLevelLikes(type, 60), 0);
  }
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    const VeskGameplayBoosterItemModel* booster = economy.BoosterConfig.GetBoosterModel(type);
    // The lookup returns a pointer, which is null for a type without a model, so this must stop
    // the test before the fields are read.
    ASSERT_TRUE(booster);
    EXPECT_GT(booster->CoinPrice, 0) << "gifts are drawn by their prices";
    EXPECT_TRUE(texts.Find(booster->BoosterNameKey)) << booster->BoosterNameKey;
    EXPECT_TRUE(texts.Find(booster->BoosterDescriptionKey)) << booster->BoosterDescriptionKey;
  }
  ASSERT_TRUE(economy.RateUsLevels);
  // Also makes sure that front() below has something to return.
  ASSERT_GE(economy.RateUsLevels->size(), 3u);
  // The comparison is strict: with a first question at level 10, an ad unlocked at 10 fails and
  // one at 11 passes. Binding to a member of the temporary record keeps that whole record alive
  // for the loop.
  for (const InterstitialModel& ads : Shipped<VeskInterstitialConfig>().InterstitialModels)
    EXPECT_LT(economy.RateUsLevels->front(), ads.UnlockLevel) << "an ad comes right before the question for a review";
}

TEST(DefaultConfigurationTest, WhatBelongsTogetherFits) {
  const auto streak = Shipped<VeskStreakConfig>();
  // A checkpoint and its reward belong together by position, so the lists must be equally long.
  EXPECT_EQ(streak.Checkpoints.size(), streak.Rewards.size());
  EXPECT_FALSE(streak.Disabled);

  const auto pace = Shipped<VeskMetaPaceConfig>();
  // Sets, because several tasks can share a Level. Their equality catches both an episode without
  // a chest and a chest without an episode.
  std::set<std::int32_t> episodes, chests;
  for (const auto& task : pace.MetaTaskData->MetaTasks) episodes.insert(task->Level);
  const auto rewards = Shipped<VeskEpisodeConfig>().EpisodeRewardData;
  for (const EpisodeRewardItemData& chest : rewards->EpisodeRewardList) chests.insert(chest.Episode);
  EXPECT_EQ(episodes, chests);

  const auto daily = Shipped<VeskDailyChallengeConfig>();
  ASSERT_EQ(daily.Chests.size(), 12u);
  for (const auto& month : daily.Chests) EXPECT_EQ(month.size(), 2u);

  const auto seasons = Shipped<VeskSeasonPassConfig>();
  const VeskSeasonPassItem& season = seasons.SeasonPassItem;
  ASSERT_TRUE(season.JsonData);
  std::vector<SeasonPassPhaseData> phases = season.JsonData->Phases;
  // The free phase goes in front of a copy, so it must carry PhaseID 0 and the first of the Phases
  // 1, with no gap or repeat after that.
  phases.insert(phases.begin(), season.JsonData->FreePhase);
  for (std::int32_t i = 0; const SeasonPassPhaseData& phase : phases) {
    EXPECT_EQ(phase.PhaseID, i++);
    for (const SeasonTrack track : {SeasonTrack::Free, SeasonTrack::Paid}) {
      const RewardOfferData& reward = phase.RewardOf(track);
      // Counts entries, not quantities: a single entry of 50 coins is one thing and needs no
      // chest, while two entries need a sprite index of 0 or more. An empty reward without a chest
      // fails too.
      const auto things = reward.Currencies.size() + reward.GameplayBoosters.size() + reward.PreBoosters.size() +
                          reward.TimedBoosters.size();
      EXPECT_TRUE(reward.ChestSpriteIndex >= 0 || things == 1) << "phase " << phase.PhaseID << " has no chest for all";
    }
  }

  const auto names = Shipped<VeskLeaderboardConfig>().Names;
  const auto profiles = Shipped<VeskUserProfileConfig>();
  const auto& opponents = profiles.FeatureModels;
  ASSERT_EQ(opponents.size(), 1u);
  // The set merges repeated names, so only different ones count. With 19 opponents there must be
  // at least 21.
  EXPECT_GT(std::set(names.begin(), names.end()).size(), opponents[0].UserProfileModels.size() + 1)
      << "each opponent needs a name that nobody else has";
}

// Sends no values of its own, unlike the test of the files above.
TEST(LiveValuesTest, AreReadWithoutAWord) { EXPECT_EQ(WarningsOf({}), Lines()); }

TEST(LiveValuesTest, HaveTheirSlipsNamedInTheLog) {
  // Each case is a key, the value sent for it and the one warning expected. The first names
  // std::tuple so that the braces of the others can take its type. In the leaderboard case,
  // 1704067200 would be the start of 2024 in seconds, but counted in milliseconds it falls on 20
  // January 1970.
  for (const auto& [key, value, warning] :
       {std::tuple("ql_season_pass_config", R"({"SeasonPassItem": {"JsonData": {"Phase": []}}})",
                   "ql_season_pass_config: VeskSeasonPassConfig.SeasonPassItem.JsonData.Phase: SeasonPassJsonData has "
                   "no such member"),
        {"ql_season_pass_config", R"({"SeasonPassItem": {"JsonData": {"ID": 7}}})",
         "ql_season_pass_config: an ID in it is 7, but should be 1"},
        {"ql_firework_rain", R"({"Disabld": true})",
         "ql_firework_rain: FireworkRainVeskConfig.Disabld: FireworkRainVeskConfig has no such member"},
        {"ql_firework_rain", R"({"ID": 10})", "ql_firework_rain: an ID in it is 10, but should be 9"},
        {"ql_season_pass_config", R"({"DurationSeconds": 0})",
         "ql_season_pass_config: never runs, as it has no DurationSeconds"},
        {"ql_shop_config", R"({"ShopBasePackages": [{"ID": 3, "PriceCent": 1.99}]})",
         "ql_shop_config: VeskShopConfig.ShopBasePackages[0].PriceCent: expected a whole number, found 1.99"},
        {"ql_main_config", R"({"force_version": "2,0"})",
         "MorvelGames: ql_main_config: \"2,0\" is no version, and asks for no update"},
        {"ql_leaderboard_config", R"({"StartTime": 1704067200})",
         "ql_leaderboard_config: StartTime lies in 1970, as it counts milliseconds, not seconds"},
        {"ql_shop_config", R"({"ShopCoinPackages": [{"ID": 11, "PriceCent": 2}]})",
         "Package 11 costs only 2 cents: was its price in dollars?"},
        {"ql_streak_config", R"({"Disabled": true, "Disabled": true})",
         "ql_streak_config: Disabled: is given twice, and the last one holds"},
        {"ql_streak", "{}", "The game asks for no remote value ql_streak"}}) {
    // A fresh player for each case, so no warning carries over from the one before.
    EXPECT_EQ(WarningsOf({{key, value}}), Lines{warning});
  }
}

TEST(LiveValuesTest, ThatOnlyAnnounceAnUpdateLeaveTheReportsOn) {
  Player player({.Level = 30, .Remote = {{"ql_main_config", R"({"max_version": "1.0.0", "update_desc": "0"})"}}});
  ASSERT_TRUE(player.Await([] { return *VeskClient::GetFeaturesResponded; }));
  player.Wait(1);
  const auto config = Remote<VeskModelMainConfig>();
  // The value sent names none of these three, so they must keep their defaults, and those must be
  // true.
  EXPECT_TRUE(config->data_collection_enabled && config->firebase_events_enabled && config->time_correction_enabled);
}

TEST(LiveValuesTest, AreSetRightWhereTheirPartsDoNotFit) {
  // Breaks many values at once, several in more than one way. The first season phase lacks a
  // PhaseID and gives two things without a chest; the second lacks TotalPoint and a Reward. Among
  // the boosters, Undo has no price, Hint no purchase count and Revert no entry, while Shuffle and
  // PlusOne are complete and must cause no warning.
  Player player({.Level = 30,
                 .Remote = {{"ql_season_pass_config", R"({"SeasonPassItem": {"JsonData": {"Phases": [
                               {"TotalPoint": 2, "Reward": {"Currencies": [{}, {}], "ChestSpriteIndex": -1},
                                "PaidReward": {"Currencies": [{}]}},
                               {"PhaseID": 1, "PaidReward": {"Currencies": [{}]}}]}}})"},
                            {"ql_streak_config", R"({"DurationSeconds": 86400, "Checkpoints": [3, 2, 5, 8],
                               "Rewards": [{"ID": 1, "Currencies": [{"Quantity": 5}]}, {"ID": 2},
                               {"ID": 3, "Currencies": [{"Quantity": 5}]}]})"},
                            {"ql_daily_challenge_config", R"({"FirstChestDayIndex": 40, "Chests": [
                               [{"Reward": {"Currencies": [{"Quantity": 5}]}}, {"Reward": {"Currencies": [{"Quantity": 6}]}}], [{}]],
                               "Reward": {"Currencies": [{"Type": "Coin", "Quantity": 9}]}})"},
                            {"ql_daily_gift_config", R"({"ShowLevel": 8})"},
                            {"ql_level_chest_config", R"({"ShowLevel": 5, "LevelChestList": [{"Level": 10}]})"},
                            {"ql_firework_rain", R"({"Rewards": []})"},
                            {"ql_piggy_bank", R"({"MinValue": 900, "MaxValue": 90})"},
                            {"ql_general_economy_config", R"({"BoosterConfig": {"GameplayBoosterModels": [
                               {"GameplayBoosterType": "Undo", "DefaultPurchaseCount": 1},
                               {"GameplayBoosterType": "Hint", "CoinPrice": 9},
                               {"GameplayBoosterType": "Shuffle", "CoinPrice": 9, "DefaultPurchaseCount": 1},
                               {"GameplayBoosterType": "PlusOne", "CoinPrice": 9, "DefaultPurchaseCount": 1}]}})"}}});
  ASSERT_TRUE(player.Await([] { return *VeskClient::GetFeaturesResponded; }));
  // The order counts as well, so moving one check before another in the game changes this list.
  // Nothing waits after the answer here, so the warnings must be written by the time it is
  // flagged.
  EXPECT_EQ(
      player.Warnings(),
      (Lines{"ql_daily_challenge_config: VeskDailyChallengeConfig.FirstChestDayIndex: 40 doesn't lie between 1 and 27",
             "ql_season_pass_config: the phases are counted anew, as the PhaseID of phase 1 is 0",
             "ql_season_pass_config: the Reward of phase 1 gives several things, and needs a ChestSpriteIndex",
             "ql_season_pass_config: phase 2 has no TotalPoint, and takes one",
             "ql_season_pass_config: the Reward of phase 2 is empty",
             "ql_streak_config: has 4 Checkpoints, but 3 Rewards",
             "ql_streak_config: the checkpoint 2 is left out, as it doesn't lie above 3",
             "ql_firework_rain: never runs, as its Rewards are empty",
             "ql_daily_challenge_config: the Reward of a day can be likes and stars, but no Coin",
             "ql_daily_challenge_config: Chests needs two for each of the twelve months, with something in them; the "
             "game's "
             "own stand in",
             "ql_daily_gift_config: DailyGiftReward is empty; the game's own stands in",
             "ql_level_chest_config: the chest of level 10 is left out, as it is empty",
             "ql_piggy_bank: MaxValue is 90, and taken for the MinValue, 900",
             "ql_piggy_bank: never fills, as CoinRewardConsecutive is empty",
             "ql_general_economy_config: Undo isn't sold in a level, as it has no CoinPrice",
             "ql_general_economy_config: GameplayBoosterModels lacks Revert, which nobody can use now",
             "ql_general_economy_config: Hint isn't sold in a level, as it has no DefaultPurchaseCount"}));

  const auto streak = Remote<VeskStreakConfig>();
  // Four checkpoints meet three rewards, so the 8 goes; then the 2 goes together with reward 2, as
  // it isn't above 3. The 5 thus keeps reward 3, which would be lost if only the checkpoint were
  // taken out.
  EXPECT_EQ(streak->Checkpoints, (std::vector{3, 5}));
  EXPECT_EQ(streak->Rewards.back().ID, 3) << "each floor keeps its chest";
  const auto& months = Remote<VeskDailyChallengeConfig>()->Chests;
  ASSERT_EQ(months.size(), 12u);
  // January was sent with two filled chests and keeps them, so its second still gives 6. The
  // second month had one empty chest, and gets the game's own in its place.
  EXPECT_EQ(months[0][1].Reward.Currencies.front().Quantity, 6);
  EXPECT_FALSE(months[1][1].Reward.Currencies.empty());
  EXPECT_TRUE(Remote<VeskDailyGiftConfig>()->DailyGiftReward.IsProbabilistic);
}

struct Notes final : LogSink {
  // Ends each message with a line break, so that a search can demand that the text stands at the
  // end of its line. The level is dropped.
  void Write(LogLevel, std::string_view message) override { Told.append(message) += '\n'; }
  std::string Told;
};

TEST(LiveValuesTest, HaveTheirSchedulesToldInWords) {
  // Rounds begin one duration plus one interval apart. In the second case that is 27 + 1000 days,
  // so a start on 18 November 2026 leads to 10 September 2029 and then to 3 July 2032. The offer
  // has no gap: from 28 December its one-day rounds follow each other, and the eighth is 4
  // January. These texts depend on the time at which the player's clock starts.
  for (const auto& [key, value, told] :
       {std::tuple(
            "ql_season_pass_config", R"({"StartSeconds": 1798416000})",
            "a round runs from 2026-12-28 00:00 to 2027-01-24 00:00, and the one after it begins 2027-01-25 00:00 "
            "UTC"),
        {"ql_season_pass_config", R"({"StartSeconds": 1795000000, "IntervalSeconds": 86400000})",
         "no round runs now; the next one lasts from 2029-09-10 11:06 to 2029-10-07 11:06, and the one after it begins "
         "2032-07-03 11:06 UTC"},
        {"ql_shop_config",
         R"({"ShopSpecialPackages": [{"ID": 32, "SpecialOfferType": "TrendyBundle", "StartEpochSeconds": 1798416000,
             "DurationSeconds": 86400}]})",
         "offer 32: a round runs from 2027-01-04 00:00 to 2027-01-05 00:00, and the one after it begins 2027-01-05 "
         "00:00 "
         "UTC"},
        {"ql_season_pass_config", R"({"SeasonPassItem": {"Enabled": false}})",
         "no season runs, as SeasonPassItem isn't Enabled or has no Phases"},
        {"ql_streak_config", R"({"Disabled": true})", "is switched off"}}) {
    Player player({.Level = 30, .Remote = {{key, value}}});
    Notes notes;
    // The sink is a local of this loop, so the former one must be back before it goes. That is why
    // the wait below uses EXPECT: an ASSERT would leave the test with the log still pointing at
    // it.
    LogSink* const before = Log::Replace(&notes);
    EXPECT_TRUE(player.Await([] { return *VeskClient::GetFeaturesResponded; }));
    Log::Replace(before);
    // Looks for one line among all that was logged, as other messages are welcome here.
    EXPECT_NE(notes.Told.find(JoinText(key, ": ", told, "\n")), std::string::npos) << notes.Told;
  }
}

}  // namespace
}  // namespace quillon
