/*
 * Answers the season screens' common questions from the one ActiveSeason that the played game
 * holds: time left, whether to offer the gold pass, and which words to use. CurrentSeason returns
 * a reference into that game, so a write through it, as in MakeSampleSeason, changes the season
 * for everyone who reads it there. Texts run from a key through the localizer and then through
 * WithSeasonName. The popup and leaderboard helpers open nothing themselves but raise events on
 * the EventBus.
 */
#include "seasonpass/SeasonLook.h"

#include "app/Localizer.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/system/web/ContentPacks.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "events/kinds/SeasonPassGenericContent.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/EventBus.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "shop/catalogue/ShopData.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

ActiveSeason& CurrentSeason() { return *PlayedGame().ActiveSeason; }

// Goes negative once the end has passed. SeasonPassItemEntity is read unchecked, so the season
// must have one before this is called.
std::int64_t SecondsLeftOfSeason() {
  return CurrentSeason().SeasonPassItemEntity->EndSeconds - UtilsDate::CurrentSecondUtc();
}

std::string SeasonCountdownText() {
  const std::int64_t left = SecondsLeftOfSeason();
  // The end itself counts as over: with 0 seconds left the text is already the finished one.
  return left < 1 ? Localizer::GetLocalizedString("key_finished") : UtilsDate::GetCountdownText(left * 1000);
}

std::string GoldPassProductId(const ActiveSeason& season) {
  return season.ShopSeasonPassPackage ? season.ShopSeasonPassPackage->GetPlatformBasedPackageID() : "";
}

// Available is tested before SeasonPassItemEntity is dereferenced, and the package pointer before
// the shop is asked about it; keep that order. A level equal to UnlockLevel is enough.
bool IsGoldPassOnSale() {
  const ActiveSeason& season = CurrentSeason();
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!season.Available || season.ShowEligible || !config) return false;
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  const bool isRunning = saved.IsInsideInterval() && !saved.IsFinished && !saved.Removed;
  return isRunning && !saved.IsPaid && PlayedGame().UserEntity->Level >= config->UnlockLevel &&
         season.ShopSeasonPassPackage && ShopData::Current()->IsOnSale(*season.ShopSeasonPassPackage);
}

// Raises the event without asking IsGoldPassOnSale, so a caller that cares has to ask first.
void OfferGoldPass() {
  EventBus<MetaEvents::OpenSeasonPassGenericPopup>::Raise(
      {.ActiveSeason = PlayedGame().ActiveSeason, .Type = SeasonPassGenericContent::GOLD_PASS_PURCHASE});
}

// Sends the player's present name and picture as if they had just been edited; IsSeasonPass is
// what the message adds.
void ShowGoldenFrameToOthers() {
  const LeaderboardEntity& player = *PlayedGame().LeaderboardEntity;
  EventBus<MetaEvents::OnChangeNameDoneClicked>::Raise(
      {.NickName = player.display_name, .AvatarIndex = player.picture, .IsSeasonPass = true});
}

std::string NameWithPlace(std::string_view name) {
  return JoinText(name, MorvelBase::IsGameplay() ? TriggerPrefix::Gameplay : TriggerPrefix::Meta);
}

std::string WithSeasonName(std::string text, std::string_view name) {
  constexpr std::string_view marker = "[0]";
  // The search goes on behind the inserted name, so a name that itself contains "[0]" is not
  // replaced again and cannot loop forever. With "[0] ends" and "Spring" the next search starts at
  // index 6.
  for (auto at = text.find(marker); at != text.npos; at = text.find(marker, at + name.size())) {
    text.replace(at, marker.size(), name);
  }
  return text;
}

std::string SeasonWords(std::string_view key, std::string_view name) {
  return WithSeasonName(Localizer::GetLocalizedStringFromTable("SeasonPassGenericStrings", key), name);
}

std::string SeasonTitle() { return SeasonWords("season_pass_season_title"); }

std::string GoldPassTitle() { return SeasonWords("season_pass_goldpass_title"); }

void SetSeasonTextStyle(const std::vector<Ref<Text>>& texts, const std::string& style) {
  if (style.empty()) return;
  for (const Ref<Text>& text : texts) text->Style = style;
}

// Each content step is awaited before the next begins: the catalogue, then the pack, then the art
// inside it. The result is the same shared object that CurrentSeason refers to, with new contents.
Task<std::shared_ptr<ActiveSeason>> MakeSampleSeason() {
  const std::string label = "season_pass_1";
  const ContentOperation catalog = Run::Current().ContentPacks().Initialize();
  co_await catalog.Wait();
  const ContentOperation download = Run::Current().ContentPacks().Download({label});
  co_await download.Wait();
  const auto art = Run::Current().ContentPacks().Load<SeasonPassSeasonContent>(label);
  co_await art.Wait();

  auto json = std::make_shared<SeasonPassJsonData>();
  for (std::int32_t id = 0; id <= 8; ++id) {
    // Phase 0 goes into FreePhase and phases 1 to 8 into the list. The reference is fetched anew
    // on each pass, because a growing vector may move its elements.
    SeasonPassPhaseData& phase = id == 0 ? json->FreePhase : json->Phases.emplace_back();
    phase.PhaseID = id;
    phase.TotalPoint = 4;
    phase.Reward = {.Currencies = {{CurrencyType::Coin, 25}}, .ChestSpriteIndex = -1};
    phase.PaidReward = {.GameplayBoosters = {{GameplayBoosterType::Hint, 1}, {GameplayBoosterType::Undo, 2}},
                        .TimedBoosters = {{TimedBoosterType::UnlimitedLife, 30}},
                        .ChestSpriteIndex = id % 2 - 1};
  }
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  // The assignment replaces the whole season, so the icon's pointer is carried over from the old
  // one. At 4 points a phase, 9 points are two phases' worth and 1 over; 300'000 seconds give 3
  // days, 11 hours and 20 minutes.
  CurrentSeason() = {.Available = true,
                     .ActiveSeasonContent = art.Result(),
                     .ActiveSeasonJsonData = json,
                     .ActiveSeasonData = std::make_shared<VeskSeasonPassItem>(VeskSeasonPassItem{1, true, json}),
                     .SeasonPassItemEntity = std::make_shared<SeasonPassItemEntity>(SeasonPassItemEntity{
                         .Point = 9, .ClaimedRegularPhases = {0}, .StartSeconds = now, .EndSeconds = now + 300'000}),
                     .ShopSeasonPassPackage = ShopData::Current()->GetSeasonPassPackage(),
                     .SeasonPassButtonInner = CurrentSeason().SeasonPassButtonInner};
  co_return PlayedGame().ActiveSeason;
}

}  // namespace quillon
