#pragma once

namespace quillon {

/// What made the player buy, earn or open something, as analytics knows it. Some texts are only the beginning: those
/// that end in "_" are followed by the number of a booster, from 1. Those of lives, of boosters for the start of a
/// level and of the ladder belong to what sleeps.
struct TriggerPrefix {
  static constexpr const char* Shop = "shop";
  static constexpr const char* Purchase = "purchase";
  static constexpr const char* Hud = "meta_hud";
  static constexpr const char* Gameplay = "gameplay";
  static constexpr const char* GameplayRewarded = "gameplay_rewarded";
  static constexpr const char* GameplayCoin = "gameplay_coin";
  static constexpr const char* LevelEndOffer1 = "leo_1";
  static constexpr const char* RefillLivesMeta = "refill_lives_meta";
  static constexpr const char* RefillLivesRestart = "refill_lives_restart";
  static constexpr const char* GameplayBooster = "booster_";
  static constexpr const char* PreBoosterMeta = "pre_booster_meta_";
  static constexpr const char* PreBoosterRestart = "pre_booster_restart_";
  static constexpr const char* Episode = "episode_chest";  ///< then "_" and the home level, once it is known
  static constexpr const char* MetaLevelPopup = "level_pop_up";
  static constexpr const char* RestartLevelPopup = "try_again";
  static constexpr const char* Level = "level";
  static constexpr const char* LevelRewarded = "levelrewarded";
  static constexpr const char* LeaderboardJoin = "leaderboard_join";
  static constexpr const char* LevelChest = "level_chest";
  static constexpr const char* EndlessVertical = "endless_normal";
  static constexpr const char* EndlessVodor = "endless_snake";
  static constexpr const char* LadderOfFame = "ladder_of_fame";
  static constexpr const char* SeasonPass = "season_pass";
  static constexpr const char* Streak = "winstreak";
  static constexpr const char* Meta = "meta";
  static constexpr const char* DailyGift = "daily_gift";
  static constexpr const char* DailyGiftRewarded = "daily_gift_rewarded";
  static constexpr const char* PiggyBank = "piggy_bank";
  static constexpr const char* RewardedPopup = "rewarded_popup";
  static constexpr const char* RewardedIcon = "rewarded_icon";
  static constexpr const char* Reveal = "reveal";
  static constexpr const char* MetaTask = "meta_task";
  static constexpr const char* DailyChallenge = "daily_challenge";
  static constexpr const char* DailyChallengeRewardedAd = "daily_challenge_past_days";
  static constexpr const char* DailyChallenge15 = "daily_challenge_15";
  static constexpr const char* DailyChallengeComplete = "daily_challenge_complete";
  static constexpr const char* WeeklyLeaderboard1 = "weekly_leaderboard_1";
  static constexpr const char* WeeklyLeaderboard2 = "weekly_leaderboard_2";
  static constexpr const char* WeeklyLeaderboard3 = "weekly_leaderboard_3";

  // Nothing in this game is reported so.
  static constexpr const char* LevelEndOffer2 = "leo_2";
  static constexpr const char* MetaRewarded = "rewarded_meta";
  static constexpr const char* RestartRewarded = "rewarded_restart";
};

}  // namespace quillon
