#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "config/models/SeasonPassJsonData.h"

namespace quillon {

/// How far the player has come in a season.
/// Unfinished: its window, its phases and their rewards.
struct SeasonPassItemEntity {
  std::int32_t ID = 0;
  bool IsFinished = false;
  bool Removed = false;
  bool IsPaid = false;  ///< the gold pass
  std::int32_t Point = 0;
  std::int32_t WaitingPoint = 0;
  std::int64_t StartSeconds = 0;  ///< since 1970, like the next
  std::int64_t EndSeconds = 0;

  static bool IsInsideInterval() { return false; }
  bool SetAndCheckIfInterval() { return IsInsideInterval(); }
  std::vector<RewardOfferData> GetUnclaimedRewards(const SeasonPassJsonData*, bool /*includeWaitingPoints*/) const {
    return {};
  }
  void ResetSeason() { *this = {.ID = ID}; }
  /// Home has yet to show them.
  void AddWaitingPoint(std::int32_t /*count*/) {}
};

/// Unfinished: a season's art. These are the signs before its reminders: that of its start, and that of its end.
struct SeasonPassSeasonContent {
  std::vector<std::string> DayNotifTitleEmojiUnicode;
  std::vector<std::string> DayNotifDescEmojiUnicode;

  using Members = Fields<Field<&SeasonPassSeasonContent::DayNotifTitleEmojiUnicode>,
                         Field<&SeasonPassSeasonContent::DayNotifDescEmojiUnicode>>;
};

/// The season that runs now. There is none yet.
struct ActiveSeason {
  bool Available = false;
  bool ShowEligible = false;  ///< only announced, since the player's level is too low
  std::shared_ptr<quillon::SeasonPassItemEntity> SeasonPassItemEntity;
  std::shared_ptr<SeasonPassJsonData> ActiveSeasonJsonData;
  std::shared_ptr<SeasonPassSeasonContent> ActiveSeasonContent;
};

}  // namespace quillon
