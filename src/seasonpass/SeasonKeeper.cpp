#include "seasonpass/SeasonKeeper.h"

#include <algorithm>

#include "app/content/ContentDownloader.h"
#include "config/RemoteValues.h"
#include "config/models/events/SeasonPassJsonData.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "home/HomeAtRest.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"
#include "seasonpass/popups/SeasonPassInfoPopups.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

static bool MayLookAfterSeasons() {
  const Game& game = PlayedGame();
  const ContentDownloader* downloader = ContentDownloader::Instance();
  return game.SeasonPassEntity && downloader && downloader->CatalogUpdated;
}

/// False while no season is switched on, and in the pause of one whose art is there: a search would find nothing.
static bool IsSeasonToBeFound() {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!config || !config->SeasonPassItem.IsOn()) return false;
  const auto saved = PlayedGame().SeasonPassEntity->GetSeason(config->SeasonPassItem.ID);
  if (!saved || !saved->IsIdle() || saved->SetAndCheckIfInterval()) return true;
  return !ContentDownloader::Instance()->GetSeasonPassContent(saved->ID);
}

/// A player who has won something in it stays in it, also if it asks for a higher level since.
static bool IsUnlocked() {
  const auto config = Remote<VeskSeasonPassConfig>();
  const ActiveSeason& season = CurrentSeason();
  const bool takesPart = season.Available && season.SeasonPassItemEntity->HasProgress();
  return config && (takesPart || PlayedGame().UserEntity->Level >= config->UnlockLevel);
}

static void UpdateIcon() {
  const Ref<SeasonPassButtonInner> icon = CurrentSeason().SeasonPassButtonInner;
  if (!icon) return;  // a season needs none
  const bool isShown = CurrentSeason().Available && IsUnlocked();
  isShown ? icon->ShowSeason() : icon->DisableSelf();
}

Task<> SeasonKeeper::CheckActiveSeasons() {
  for (double pause = 0;;) {
    for (int tenths = 0; tenths < 10 && !checkInit_; ++tenths) co_await Seconds(0.1);
    checkInit_ = false;
    if (lockStatusChange_ || !MayLookAfterSeasons()) continue;
    try {
      if (CurrentSeason().Available) {
        if (MorvelBase::IsMeta()) ProcessActiveSeason();
      } else if (IsSeasonToBeFound()) {
        co_await FindActiveSeason().Under(LifeToken());
        // What can't be had is asked for less and less often.
        pause = CurrentSeason().Available ? 0 : std::min(2 * pause + 5, 60.0);
        co_await Seconds(pause);
      }
    } catch (const std::exception& failure) {
      LogManager::LogWarning("SeasonPass: the check has failed: ", failure.what());
    }
  }
}

void SeasonKeeper::OnEvent(MetaEvents::MetaPageEnabled) {
  SetCheckInit();
  CheckSeason();
  const ActiveSeason& season = CurrentSeason();
  if (season.Available && season.SeasonPassItemEntity->WaitingPopupPoint > 0) SaveManager::SaveSeasonPassEntity();
}

void SeasonKeeper::OnEvent(CommonEvents::UpdateTickSecond) {
  CheckSeason();
  // A gold pass may come when nobody waits for it: at a start, or on the way into a level.
  if (!PlayedGame().SeasonPassEntity->IsThanksDue || !IsHomeAtRest()) return;
  SeasonPassPurchaseSuccessPopup::Open();
  ShowGoldenFrameToOthers();
}

// It begins.

Task<> SeasonKeeper::FindActiveSeason() {
  const Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  ContentDownloader::Seasons enabled;
  const ContentDownloader::Seasons offered = ContentDownloader::GetAvailableSeasons(enabled);
  co_await downloader->CheckAndDownloadSeasons(ContentDownloader::AddUpcomingDownloadRequiredSeasons(offered, enabled));

  SeasonPassEntity& record = *PlayedGame().SeasonPassEntity;
  for (const VeskSeasonPassItem& item : offered) {
    auto saved = record.GetSeason(item.ID);
    const auto content = downloader->GetSeasonPassContent(item.ID);
    if (!saved || !content) break;
    if (saved->IsFinished && saved->Removed) {
      record.LeaveAll();
      saved = record.AddSeason(*item.JsonData, /*showEligible=*/false);
      saved->SetAndCheckIfInterval();
    }
    if (saved->IsInsideInterval() || UtilsDate::CurrentSecondUtc() >= saved->StartSeconds)
      SetActiveSeason(content, saved, item);
  }
  downloader->SetContentChecked();
}

void SeasonKeeper::SetActiveSeason(std::shared_ptr<SeasonPassSeasonContent> content,
                                   std::shared_ptr<SeasonPassItemEntity> saved, const VeskSeasonPassItem& item) {
  const auto shop = ShopData::Current();
  CurrentSeason() = {.Available = true,
                     .ShowEligible = saved->ShowEligible,
                     .ActiveSeasonContent = std::move(content),
                     .ActiveSeasonJsonData = item.JsonData,
                     .ActiveSeasonData = std::make_shared<VeskSeasonPassItem>(item),
                     .SeasonPassItemEntity = saved,
                     .ShopSeasonPassPackage = shop ? shop->GetSeasonPassPackage() : nullptr,
                     .SeasonPassButtonInner = CurrentSeason().SeasonPassButtonInner};
  // Points of a round that nobody knows.
  if (saved->Point > 0 && saved->LastSeasonStartTime == 0 && saved->StartSeconds != 0 && saved->ResetSeason()) {
    return ResetActiveSeason();
  }
  saved->LastSeasonStartTime = saved->StartSeconds;
  saved->Phases = ToJson(*item.JsonData);
  SeasonPassButtonInner::ArrangeWaitingPoints(CurrentSeason(), SeasonPassButtonInner::Saving::Later);
  UpdateIcon();
  EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
}

// It ends.

/// After a week, or after its whole length if that is more.
static bool IsLongOver(const SeasonPassItemEntity& saved) {
  constexpr std::int64_t week = 7 * UtilsDate::OneDayInSeconds;
  const std::int64_t age = UtilsDate::CurrentSecondUtc() - saved.LastSeasonStartTime;
  return saved.LastSeasonStartTime != 0 && age >= std::max(week, saved.EndSeconds - saved.StartSeconds);
}

/// Once a second at home.
void SeasonKeeper::ProcessActiveSeason() {
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  if (CurrentSeason().CountUnclaimedRewards() > 0) {
    if (SecondsLeftOfSeason() < 1) NoteEnd();
  } else if (saved->IsFinished) {
    return EndSeason();
  } else if (IsLongOver(*saved)) {
    saved->Removed = true;
  }
  const bool isInWindow = saved->SetAndCheckIfInterval();
  if (saved->Removed) return EndSeason();
  if (isInWindow) UpdateIcon();
}

/// Its time is up, but it stays until the player has claimed all that he has earned in it.
void SeasonKeeper::NoteEnd() {
  if (std::exchange(CurrentSeason().SeasonPassItemEntity->IsFinished, true)) return;
  SaveManager::SaveSeasonPassEntity();
  EventBus<MetaEvents::SeasonFinished>::Raise({});
}

/// Once a second too, but also during a level, and whenever something has changed.
void SeasonKeeper::CheckSeason() {
  if (!CurrentSeason().Available) return;
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  saved->GiveWelcomeGift();  // if the pass came while no season was known, or by an older version
  if (saved->IsFinished && saved->Removed) {
    if (saved->SetAndCheckIfInterval()) FindNextSeason();
  } else if (IsUnlocked() && !saved->SetAndCheckIfInterval()) {
    EndSeason();
  }
}

/// Nothing happens while rewards wait in it. One in which nothing was won keeps its gold pass: it may be still to come,
/// by a clock that was set back.
void SeasonKeeper::EndSeason() {
  SeasonPassItemEntity& saved = *CurrentSeason().SeasonPassItemEntity;
  if (saved.IsIdle() || saved.ResetSeason()) ResetActiveSeason();
}

void SeasonKeeper::ResetActiveSeason() {
  if (!std::exchange(CurrentSeason().Available, false)) return;
  UpdateIcon();
  EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
}

// The next one.

Task<> SeasonKeeper::FindNextSeason() {
  lockStatusChange_ = true;
  co_await NextFrame().Under(LifeToken());
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  EventBus<MetaEvents::ForceFindActiveSeason>::Raise({.NextSeasonID = config ? config->SeasonPassItem.ID : 0});
}

void SeasonKeeper::ForceFindActiveSeason(std::int32_t targetID) {
  ContentDownloader& downloader = *ContentDownloader::Instance();
  downloader.SetContentChecked();
  const auto content = downloader.GetSeasonPassContent(targetID);
  const auto config = Remote<VeskSeasonPassConfig>();
  if (!content || !config || !config->SeasonPassItem.JsonData) return;
  if (CurrentSeason().Available && !CurrentSeason().SeasonPassItemEntity->Removed) ProcessActiveSeason();
  const auto saved = PlayedGame().SeasonPassEntity->AddSeason(*config->SeasonPassItem.JsonData, /*showEligible=*/false);
  if (saved->SetAndCheckIfInterval()) {
    SetActiveSeason(content, saved, config->SeasonPassItem);
    if (CurrentSeason().Available) ProcessActiveSeason();
  } else {  // the pause between two rounds
    ResetActiveSeason();
  }
  lockStatusChange_ = false;
}

}  // namespace quillon
