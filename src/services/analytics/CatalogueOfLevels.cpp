// Levels: how they begin, go on and end.
#include "config/models/VeskModels.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "services/MediationSDKController.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/Catalogue.h"
#include "services/analytics/EventJsonModels.h"

namespace quillon {
namespace {

using Events = FirebaseEvents;
using Parameters = std::vector<EventParam>;

/// What all events of a level say.
struct Facts {
  // Only a reference, so the facts may not outlive the bundle. They are built and used up within
  // one call in SendOfLevel.
  const LevelInfoBundle& Bundle;
  std::int32_t Level = 0;
  std::string Attempts, Shape, Difficulty, Chapter, Boosters;
  std::int64_t Duration = 0;
};

// A second try at a level and the first at its version give attempt 2 and LDS_attempt 1.
std::string AttemptsText(std::int32_t ofLevel, std::int32_t ofVersion) {
  return JsonOfNumbers({{"attempt", ofLevel}, {"LDS_attempt", ofVersion}});
}

/// The end of the last level counts for the difficulty here, unless it has already.
Facts Gather(const LevelInfoBundle& level, UserEntity& user, const AnalyticsEntity* analytics) {
  // A daily challenge has a level number of its own, in the bundle; otherwise the player's current
  // level counts. Without an analytics record the duration is 0. Difficulty and Chapter stay empty
  // until the chapter is known.
  Facts facts{.Bundle = level,
              .Level = level.IsDailyChallenge ? level.Level : user.Level,
              .Attempts = AttemptsText(user.CurrentLevelAttempts, user.CurrentVersionAttempts.VersionAttempts),
              .Shape = FirebaseLevelParams{level}.ToString(),
              .Boosters = EventBoosterJsonModel{.User = &user, .IgnorePlusOne = true}.ToString(),
              .Duration = analytics ? analytics->GetCurrentScreenLevelTime() : 0};
  const auto config = VeskDynamicDifficultyConfig::GetDynamicDifficultyConfig();
  const UserEntity::DynamicDifficulty difficulty = user.GetDynamicDifficultyResult();
  // Without a chapter both texts remain empty, but the events still carry their keys, so the set
  // of parameters doesn't change.
  if (const auto& chapter = difficulty.Chapter) {
    facts.Difficulty =
        EventDifficultyJsonModel{
            .Score = user.DynamicDifficultyScore, .ItemAdd = difficulty.Result, .Version = config ? config->Version : 0}
            .ToString();
    // The index counts from 0 and the report from 1: index 2 is sent as chapter 3. The range of
    // items comes from the largest steps down and up.
    facts.Chapter = EventChapterJsonModel{.Chapter = difficulty.ChapterIndex + 1,
                                          .UpperThreshold = chapter->UpperThreshold,
                                          .LowerThreshold = chapter->LowerThreshold,
                                          .MinItem = chapter->MaxDifficultyDifferenceDown,
                                          .MaxItem = chapter->MaxDifficultyDifferenceUp}
                        .ToString();
  }
  return facts;
}

// Coming back to a level is "continue" even if the record also says that the entry was rewarded,
// since FirstEnter is asked first.
const char* EnterType(const auto& record) {
  return !record.FirstEnter ? "continue" : record.RewardedEnter ? "start_rewarded" : "start";
}

// The earned amount is what the caller passes, while the balance is read as it stands now. A
// missing record or config gives zeros instead of dropping the text.
std::string PiggyText(std::int32_t earned) {
  const auto& rewards = PlayedGame().RewardMechanicEntity;
  const auto config = VeskModels::GetValue(VeskPiggyBankConfig::GetConfig());
  return EventPiggyJsonModel{.Earned = earned,
                             .Balance = rewards ? rewards->PiggyBank.CurrentPiggyPoint : 0,
                             .Min = config ? config->MinValue : 0,
                             .Max = config ? config->MaxValue : 0}
      .ToString();
}

/// The ad network wants to know how far players come.
void TellAdNetwork(const Facts& facts, const char* event, std::int32_t level) {
  // Does nothing without the mediation controller or for a daily challenge. The level is passed as
  // a parameter because a win reports another one than facts.Level.
  MediationSDKController* ads = MediationSDKController::Instance();
  if (ads && !facts.Bundle.IsDailyChallenge) ads->TrackEvent(event, std::to_string(level));
}

// Each handler gives SendOfLevel a function that turns Facts into parameters, and the controller
// calls it with the level's bundle. The functions capture the record by value, so they don't
// depend on the caller's record still being there when they run.
class LevelReports : public Reports<LevelReports, Events::LevelEnter, Events::LevelEndOfferUsed, Events::LevelExit,
                                    Events::LevelFail, Events::LevelWin> {
 public:
  using Reports::Reports;

  void Report(const Events::LevelEnter& e) {
    // Entering is the one report of a level that is dropped without an analytics record; the
    // others skip the count and go on.
    if (!analytics_.Record()) return;
    CountForSummary(&AnalyticsEntity::LastSessionLevelStart);
    SendOfLevel(KeyLevelEnter, [e](const Facts& facts) -> Parameters {
      // Told from inside the function, so the ad network hears of the level only once its bundle
      // and the player are known.
      TellAdNetwork(facts, "level_start", facts.Level);
      return {{"attempts", facts.Attempts},
              {"level", facts.Level},
              {"LDS", facts.Bundle.Version},
              {"level_creation_timestamp", facts.Bundle.Timestamp},
              {"level_params", facts.Shape},
              {"level_class", e.LevelScreen},
              {"progression", Percent(e.Progression)},
              {"trigger", e.LevelEnteredFrom},
              {"diff_params", facts.Difficulty},
              {"enter_type", EnterType(e)},
              {"chapter_params", facts.Chapter},
              {"booster_balances", facts.Boosters},
              {"dc_params", e.DailyChallengeParams},
              {"winstreak_params", GetStreakInfo(Streak::AsItStands)}};
    });
  }

  // Nothing is counted for the summary here: taking the offer is neither a win nor a loss. The
  // streak is read as HeldAside, as in the reports of losses, not AsItStands as on entering and
  // winning.
  void Report(const Events::LevelEndOfferUsed& e) {
    SendOfLevel(KeyLevelEndOffer, [e](const Facts& facts) -> Parameters {
      return {{"attempts", facts.Attempts},
              {"booster_used", BoosterUsedText(e.BoosterUseCounts.get())},
              {"level", facts.Level},
              {"lose_condition", e.Condition},
              {"progression", Percent(e.Progression)},
              {"tiles_clicked_after_match", e.CollectedTilesAfterMatch},
              {"diff_params", facts.Difficulty},
              {"chapter_params", facts.Chapter},
              {"leo_type", e.LeoType},
              {"level_class", e.LevelScreen},
              {"booster_balances", facts.Boosters},
              {"dc_params", e.DailyChallengeParams},
              {"feature_currency_amount", e.FeatureCurrencyAmount},
              {"winstreak_params", GetStreakInfo(Streak::HeldAside)}};
    });
  }

  // Leaving and failing raise the same counter, so the summary's number of failed levels includes
  // the levels that the player left.
  void Report(const Events::LevelExit& e) { ReportLoss(KeyLevelExit, e); }
  void Report(const Events::LevelFail& e) { ReportLoss(KeyLevelFail, e); }

  void Report(const Events::LevelWin& e) {
    CountForSummary(&AnalyticsEntity::LastSessionLevelWin);
    SendOfLevel(KeyLevelWin, [e](const Facts& facts) -> Parameters {
      // The player stands on the next level by now.
      const std::int32_t level = facts.Bundle.IsDailyChallenge ? facts.Level : facts.Level - 1;
      // After a win of level 12 facts.Level is 13, so 12 is what both the ad network and the event
      // get. A daily challenge keeps its own number.
      TellAdNetwork(facts, "level_complete", level);
      // The attempts come from the record, not from facts.Attempts, which holds the player's
      // counters as they are when the facts are gathered.
      return {{"attempts", AttemptsText(e.CurrentAttempts, e.VersionAttempts)},
              {"booster_used", BoosterUsedText(e.BoosterUseCounts.get())},
              {"level", level},
              {"LDS", facts.Bundle.Version},
              {"level_creation_timestamp", facts.Bundle.Timestamp},
              {"level_params", facts.Shape},
              {"diff_params", facts.Difficulty},
              {"chapter_params", facts.Chapter},
              {"enter_type", EnterType(e)},
              {"trigger", e.LevelEnteredFrom},
              {"level_class", e.LevelScreen},
              {"duration", facts.Duration},
              {"amounts", JsonOfNumbers({{"star", e.EarnedStar}, {"lbc", e.EarnedLike}})},
              {"piggy_progress", PiggyText(e.EarnedPiggyProgress)},
              {"booster_balances", facts.Boosters},
              {"dc_params", e.DailyChallengeParams},
              {"feature_currency_amount", e.FeatureCurrencyAmount},
              {"winstreak_params", GetStreakInfo(Streak::AsItStands)}};
    });
  }

 private:
  // Works for both records because they name these fields alike; a field used here has to exist in
  // LevelExit and in LevelFail.
  template <class Loss>
  void ReportLoss(const char* name, const Loss& e) {
    CountForSummary(&AnalyticsEntity::LastSessionLevelFail);
    SendOfLevel(name, [e](const Facts& facts) {
      Parameters parameters = {{"attempts", facts.Attempts},
                               {"booster_used", BoosterUsedText(e.BoosterUseCounts.get())},
                               {"level", facts.Level},
                               {"leo_counts", e.LevelCount1},
                               {"progression", Percent(e.Progression)},
                               {"LDS", facts.Bundle.Version},
                               {"level_creation_timestamp", facts.Bundle.Timestamp},
                               {"level_params", facts.Shape},
                               {"tiles_clicked_after_match", e.CollectedTilesAfterMatch},
                               {"diff_params", facts.Difficulty},
                               {"chapter_params", facts.Chapter},
                               {"enter_type", EnterType(e)},
                               {"trigger", e.LevelEnteredFrom},
                               {"level_class", e.LevelScreen},
                               {"duration", facts.Duration}};
      // Only an exit tells the boosters, and they belong between the duration and dc_params. That
      // is why the last parameters are added one by one: putting this one at the end would change
      // the order.
      if (std::is_same_v<Loss, Events::LevelExit>) parameters.emplace_back("booster_balances", facts.Boosters);
      parameters.emplace_back("dc_params", e.DailyChallengeParams);
      parameters.emplace_back("feature_currency_amount", e.FeatureCurrencyAmount);
      parameters.emplace_back("winstreak_params", GetStreakInfo(Streak::HeldAside));
      return parameters;
    });
  }

  // The function and the name are copied into the one given to the controller, but the name only
  // as a pointer, so it has to be a lasting constant such as the Key names.
  void SendOfLevel(const char* name, std::function<Parameters(const Facts&)> describe) {
    analytics_.SendWithLevel([=, this](const LevelInfoBundle& level) -> std::optional<MyEvent> {
      // The player is fetched inside, when the level is there, so the event describes the records
      // of that moment and not those of the call. This local bundle also keeps the user alive
      // while Gather works on a reference to it.
      const std::optional<BasicInfo> player = GetBasicInfo();
      // Giving none yields no event: without the level's set or the player's records there is
      // nothing to describe.
      if (!level.Set || !player) return std::nullopt;
      return MyEvent{name, describe(Gather(level, *player->User, analytics_.Record()))};
    });
  }
};

}  // namespace

// The receiver goes to the caller, but the controller that it refers to stays owned elsewhere and
// must live longer.
std::unique_ptr<IEventReceiverBase> MakeLevelReports(FirebaseController& analytics) {
  return std::make_unique<LevelReports>(analytics);
}

}  // namespace quillon
