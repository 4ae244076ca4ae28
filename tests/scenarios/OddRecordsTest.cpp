// The game with records that hold what no player could have come to.
#include <gtest/gtest.h>

#include <limits>

#include "config/CustomAttributes.h"
#include "config/vesk/features/VeskAttribute.h"
#include "data/Game.h"
#include "data/persistence/RecordKeys.h"
#include "data/persistence/SaveManager.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/IapPackageEntity.h"
#include "events/kinds/FeatureID.h"
#include "playtest/Player.h"

namespace quillon {
namespace {

// The largest count that fits into 32 signed bits; adding one more in that type would overflow.
constexpr std::int32_t Most = std::numeric_limits<std::int32_t>::max();

TEST(OddRecords, NoSumTurnsOverForWhoHasTheMostOfEverything) {
  Player player({.Level = 30, .Coins = Most, .Stars = Most, .Arrange = [](Game& game) {
                   for (auto& booster : game.BoosterEntity->GameplayBoosterEntities) booster.Quantity = Most;
                   for (auto& booster : game.BoosterEntity->PreBoosterEntities) booster.Quantity = Most;
                   game.UserEntity->CurrentLevelAttempts = game.UserEntity->DynamicDifficultyScore = Most;
                 }});
  player.Idle();
  player.Restart();  // the remote configuration is told of the stock at each start
  player.EnterLevel();
  // Several kinds of booster at Most each add up to far more than 32 bits hold, so the total has
  // to stop at the limit.
  EXPECT_EQ(VeskAttribute::GetAttribute(CustomAttributes::BoosterBalanceTotal)->Integer(), Most);
  EXPECT_EQ(VeskAttribute::GetAttribute(CustomAttributes::PreBoosterBalanceTotal)->Integer(), Most);
  // A count that had turned over would show as negative. Its exact value is left open.
  EXPECT_GE(player.Game().UserEntity->CurrentLevelAttempts, 0);
  player.Win();
  player.ClosePopups();
  EXPECT_EQ(player.Level(), 31);
  // The win pays coins and stars on top of full counters, and they must stay where they are.
  EXPECT_EQ(player.Coins(), Most);
  EXPECT_EQ(player.Stars(), Most);
}

TEST(OddRecords, AnEpisodeThatIsNotThereGivesWayToTheOneThatWasPlayedLast) {
  Player player({.Level = 30, .Episode = 3});
  player.Idle();
  for (const std::int32_t episode : {0, 7, Most}) {
    player.Game().MetaEntity->MetaLevel = episode;
    // The restart reads the stored records, so the bad number must be saved first. Each round
    // needs this anew, as the restart before it has put the episode right.
    SaveManager::SaveMetaEntity();
    player.Restart();
    player.Idle();
    EXPECT_EQ(player.Screen(), "home") << episode;
    EXPECT_EQ(player.Game().MetaEntity->MetaLevel, 2) << episode;
  }
}

TEST(OddRecords, ADamagedWalletKeepsWhatIsEarnedLater) {
  Player player({.Level = 7});
  player.Idle();
  // One bad value beside a good one: the negative coins must become 0, while the 4 stars stay and
  // make 5 with the one from the win.
  const CurrencyEntity damaged{.Index = 5, .Coins = -70, .Stars = 4};
  UtilsData::SaveObject(RecordKeys::Currency(0), std::make_shared<CurrencyEntity>(damaged));
  player.Restart();
  player.EnterLevel();
  EXPECT_EQ(player.Coins(), 0);
  player.Win();
  player.Idle();
  // The second restart shows whether the win was written to where the next start looks for it,
  // although the record calls itself Index 5 and lies under key 0.
  player.Restart();
  player.Idle();
  EXPECT_GT(player.Coins(), 0);
  EXPECT_EQ(player.Stars(), 5);
}

TEST(OddRecords, TheRecordsOfShopSeasonAndEventsCostOnlyThemselves) {
  Player player({.Level = 30, .Coins = 777});
  player.ClosePopups();
  const std::string keys[] = {std::string(RecordKeys::Shop), std::string(IapPackageEntity::Key),
                              std::string(RecordKeys::SeasonPass), std::string(RecordKeys::Leaderboard),
                              RecordKeys::Feature(std::int32_t(FeatureID::Streak))};
  // What is pending is written first, and then saving stops. Otherwise the running game could put
  // good records over the damaged ones before the restart.
  player.Game().SaveManager->FinishSaving();
  player.Game().SaveManager->StopSaving();
  for (const std::string& key : keys) UtilsData::SaveString(key, "no {record");
  player.Restart();
  player.EnterLevel();
  // Level and coins live in records that were left whole, so they must come through unchanged.
  EXPECT_EQ(player.Level(), 30);
  EXPECT_EQ(player.Coins(), 777);
  // The unreadable text must not be thrown away: it is expected unchanged under a key of its own.
  for (const std::string& key : keys)
    EXPECT_EQ(UtilsData::LoadString(UtilsData::KeyOfDamaged(key)), "no {record") << key;
}

}  // namespace
}  // namespace quillon
