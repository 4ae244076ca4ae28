#include "seasonpass/icon/SeasonPassButtonInner.h"

#include <algorithm>

#include "app/Feedback.h"
#include "app/GameController.h"
#include "app/content/ContentDownloader.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardLists.h"
#include "seasonpass/ActiveSeason.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/SeasonPassSeasonContent.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

void SeasonPassButtonInner::OnCreated() {
  BaseHomeIconInner::OnCreated();
  ProgressBar->SetMinMax({0.15f, 0.85f});
  CheckActiveSeasons().Under(LifeToken());
}

void SeasonPassButtonInner::OnDisabled() {
  BaseHomeIconInner::OnDisabled();
  for (const Ref<Image>& token : Tokens) {
    if (token) PutBack(*token);
  }
}

void SeasonPassButtonInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = PlayedGame().ActiveSeason, .IsMain = true});
}

// The season's life.

bool SeasonPassButtonInner::IsUnlocked() {
  const auto config = VeskClient::GetFeatureValue<VeskSeasonPassConfig>(Features::KeySeasonPassConfig);
  return config && PlayedGame().UserEntity->Level >= config->UnlockLevel;
}

static bool MayLookAfterSeasons() {
  const GameController& game = PlayedGame();
  const ContentDownloader* downloader = ContentDownloader::Instance();
  return game.SeasonPassEntity && downloader && downloader->CatalogUpdated && MorvelBase::IsMeta();
}

/// False while no season is switched on, and in the pause of one whose art is there: a search would find nothing.
static bool IsSeasonToBeFound() {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!config || !config->SeasonPassItem.Enabled || !config->SeasonPassItem.JsonData) return false;
  const auto saved = PlayedGame().SeasonPassEntity->GetSeason(config->SeasonPassItem.ID);
  if (!saved || !saved->IsIdle() || saved->SetAndCheckIfInterval()) return true;
  return !ContentDownloader::Instance()->GetSeasonPassContent(saved->ID);
}

Task<> SeasonPassButtonInner::CheckActiveSeasons() {
  co_await Until([this] { return bool(OuterParent); });
  DisableSelf();
  for (double pause = 0;;) {
    for (int tenths = 0; tenths < 10 && !checkInit_; ++tenths) co_await Seconds(0.1);
    checkInit_ = false;
    if (lockStatusChange_ || !MayLookAfterSeasons()) continue;
    try {
      if (CurrentSeason().Available) {
        ProcessActiveSeason();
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

Task<> SeasonPassButtonInner::FindActiveSeason() {
  const Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  ContentDownloader::Seasons enabled;
  const ContentDownloader::Seasons offered = ContentDownloader::GetAvailableSeasons(enabled);
  co_await downloader->CheckAndDownloadSeasons(ContentDownloader::AddUpcomingDownloadRequiredSeasons(offered, enabled));

  SeasonPassEntity& record = *PlayedGame().SeasonPassEntity;
  for (const VeskSeasonPassItem& item : offered) {
    auto saved = record.GetSeason(item.ID);
    const auto content = downloader->GetSeasonPassContent(item.ID);
    if (!saved || !content) break;
    if (saved->IsFinished && !saved->Removed) {
      SetActiveSeason(content, saved, item);
      FindNextSeason();
      break;
    }
    if (saved->IsFinished) {
      record.LeaveAll();
      saved = record.AddSeason(*item.JsonData, /*showEligible=*/false);
      saved->SetAndCheckIfInterval();
    }
    if (saved->IsInsideInterval() || UtilsDate::CurrentSecondUtc() >= saved->StartSeconds)
      SetActiveSeason(content, saved, item);
  }
  downloader->SetContentChecked();
}

void SeasonPassButtonInner::SetActiveSeason(std::shared_ptr<SeasonPassSeasonContent> content,
                                            std::shared_ptr<SeasonPassItemEntity> saved,
                                            const VeskSeasonPassItem& item) {
  const auto shop = ShopData::Current();
  CurrentSeason() = {.Available = true,
                     .ShowEligible = saved->ShowEligible,
                     .ActiveSeasonContent = std::move(content),
                     .ActiveSeasonJsonData = item.JsonData,
                     .ActiveSeasonData = std::make_shared<VeskSeasonPassItem>(item),
                     .SeasonPassItemEntity = saved,
                     .ShopSeasonPassPackage = shop ? shop->GetSeasonPassPackage() : nullptr,
                     .SeasonPassButtonInner = this};
  // Points of a round that nobody knows.
  if (saved->Point > 0 && saved->LastSeasonStartTime == 0 && saved->StartSeconds != 0 && saved->ResetSeason()) {
    return ResetActiveSeason();
  }
  saved->LastSeasonStartTime = saved->StartSeconds;
  ArrangeWaitingPoints(CurrentSeason(), Saving::Later);
  InitStatus();
  ArrangeTextAndNotification();
  EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
}

void SeasonPassButtonInner::ProcessActiveSeason() {
  constexpr std::int64_t week = 7 * UtilsDate::OneDayInSeconds;
  if (!CurrentSeason().Available) return;
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  const bool hasRewards = CurrentSeason().CountUnclaimedRewards() > 0;
  const std::int64_t age = UtilsDate::CurrentSecondUtc() - saved->LastSeasonStartTime;
  if (saved->LastSeasonStartTime != 0 && !hasRewards &&
      age >= std::max(week, saved->EndSeconds - saved->StartSeconds)) {
    saved->Removed = true;
  }
  ArrangeTextAndNotification();
  if (!CurrentSeason().Available) return;
  const bool isInWindow = saved->SetAndCheckIfInterval();
  if (saved->Removed) return EndSeason();
  (saved->IsFinished ? hasRewards : isInWindow) ? InitStatus() : DisableSelf();
}

void SeasonPassButtonInner::EndSeason() {
  DisableSelf();
  if (CurrentSeason().SeasonPassItemEntity->ResetSeason()) ResetActiveSeason();
}

void SeasonPassButtonInner::ResetActiveSeason() {
  if (std::exchange(CurrentSeason().Available, false)) EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
}

Task<> SeasonPassButtonInner::FindNextSeason() {
  lockStatusChange_ = true;
  co_await NextFrame().Under(LifeToken());
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  EventBus<MetaEvents::ForceFindActiveSeason>::Raise({.NextSeasonID = config ? config->SeasonPassItem.ID : 0});
}

void SeasonPassButtonInner::ForceFindActiveSeason(std::int32_t targetID) {
  ContentDownloader& downloader = *ContentDownloader::Instance();
  downloader.SetContentChecked();
  const auto content = downloader.GetSeasonPassContent(targetID);
  const auto config = VeskClient::GetFeatureValue<VeskSeasonPassConfig>(Features::KeySeasonPassConfig);
  if (!content || !config || !config->SeasonPassItem.JsonData) return;
  if (CurrentSeason().Available && !CurrentSeason().SeasonPassItemEntity->Removed) ProcessActiveSeason();
  const auto saved = PlayedGame().SeasonPassEntity->AddSeason(*config->SeasonPassItem.JsonData, /*showEligible=*/false);
  if (saved->SetAndCheckIfInterval()) {
    SetActiveSeason(content, saved, config->SeasonPassItem);
    ProcessActiveSeason();
  } else {  // the pause between two rounds
    DisableSelf();
    ResetActiveSeason();
  }
  lockStatusChange_ = false;
}

Task<> SeasonPassButtonInner::ShowNextSeasonStart() {
  const Ref<GameController> game = GameController::Instance();
  co_await Until([game] {
    return !game->RewardAnimationController->IsAnimating() && !game->RewardAnimationController->IsWaitingAnimation();
  });
  game->AutoPopupManager->IsNextPopupOpened();
}

// What it shows.

void SeasonPassButtonInner::InitStatus() {
  const ActiveSeason& season = CurrentSeason();
  if (!season.Available || !IsUnlocked()) return DisableSelf();
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  if (std::exchange(initializedSeasonStart_, saved.StartSeconds) == saved.StartSeconds) return;
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  EnableSelf();
  ButtonIcon->Sprite = art.ButtonIcon;
  ButtonIconBase->Sprite = art.ButtonIconBase;
  ButtonIconBadge->Sprite = art.ButtonIconBadge;
  for (const Ref<Image>& token : Tokens) token->Sprite = art.PopupSeasonIcon;
  InitProgressBar(saved.Point);
  if (saved.WaitingTokenPoint == 0) ArrangeButtonProperties();
}

void SeasonPassButtonInner::EnableSelf() {
  EnableIcon();
  ProgressBar->Owner().SetActive(true);
  IconBackground->SetActive(true);
}

void SeasonPassButtonInner::DisableSelf() {
  initializedSeasonStart_.reset();
  DisableIcon();
  ProgressBar->Owner().SetActive(false);
  IconBackground->SetActive(false);
}

void SeasonPassButtonInner::InitProgressBar(std::int32_t points) {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  auto show = [&](std::int32_t max, std::int32_t value) {
    ProgressBar->Initialize(max, value, art.ProgressBarBgColor, art.CenterColor, art.ProgressColor);
  };
  const SeasonPassPhaseData* phase = json.GetPhaseData(json.FindPhaseFromPoints(points));
  if (!phase || json.IsAllPhasesCompleted(points)) return show(100, 100);
  const std::int32_t inPhase = json.FindPhasePoints(points), total = phase->TotalPoint;
  LogManager::Log("SeasonPass: phase: ", phase->PhaseID, " phase/total point:  ", inPhase, " / ", total,
                  " totalpoint: ", season.SeasonPassItemEntity->Point);
  show(total, season.CountUnclaimedRewards() > 0 ? total : std::min(inPhase, total));
  if (season.SeasonPassItemEntity->WaitingTokenPoint == 0) SetProgressBar(FillMode::AtOnce);
}

void SeasonPassButtonInner::SetProgressBar(FillMode mode) {
  const ActiveSeason& season = CurrentSeason();
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const std::int32_t points = season.SeasonPassItemEntity->Point;
  const bool isFull = season.CountUnclaimedRewards() > 0 || json.IsAllPhasesCompleted(points);
  ProgressBar->SetValue(isFull ? ProgressBar->maxValue : json.FindPhasePoints(points), mode, [self = Ref(this)](bool) {
    if (self) self->ArrangeButtonProperties();
  });
}

void SeasonPassButtonInner::ArrangeButtonProperties() {
  const ActiveSeason& season = CurrentSeason();
  if (!season.Available) return;
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  const bool isInviting = season.CountUnclaimedRewards() > 0 || (saved.IsFinished && !saved.Removed);
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  ProgressBar->SetProgressColor(isInviting ? art.ProgressColorClaim : art.ProgressColor);
  ArrangeTextAndNotification();
}

void SeasonPassButtonInner::UpdateButtonAfterClaimClick() {
  InitProgressBar(CurrentSeason().SeasonPassItemEntity->Point);
  ArrangeButtonProperties();
}

void SeasonPassButtonInner::ArrangeTextAndNotification() {
  const ActiveSeason& season = CurrentSeason();
  const auto saved = season.SeasonPassItemEntity;
  if (!season.Available || (saved->WaitingTokenPoint > 0 && saved->WaitingPoint > 0)) return;
  if (saved->IsFinished || SecondsLeftOfSeason() < 1) {
    if (season.CountUnclaimedRewards() == 0) return saved->IsFinished ? EndSeason() : DisableSelf();
    if (!std::exchange(saved->IsFinished, true)) {
      SaveManager::SaveSeasonPassEntity();
      EventBus<MetaEvents::SeasonFinished>::Raise({});
    }
    ArrangeNotification("!");
    return ArrangeClaim("key_finished");
  }
  const std::int32_t count = season.CountUnclaimedRewards(WaitingPoints::LeftOut);
  const bool isBetweenPhases = season.ActiveSeasonJsonData->FindPhasePoints(saved->Point) == 0;
  ArrangeNotification(count > 0 ? std::to_string(count) : "");
  ArrangeClaim(count > 0 && (saved->WaitingPoint == 0 || isBetweenPhases) ? "key_open" : "");
}

void SeasonPassButtonInner::ArrangeNotification(std::string text) {
  text.empty() ? NotificationBadge->StopNotification() : NotificationBadge->StartNotification(std::move(text));
}

void SeasonPassButtonInner::ArrangeClaim(std::string_view key) {
  ClaimText->Owner().SetActive(!key.empty());
  CountdownText->Owner().SetActive(key.empty());
  if (key.empty()) return SetCountdownText();
  if (std::exchange(shownClaimKey_, key) != key) ClaimText->SetKey(std::string(key));
}

void SeasonPassButtonInner::SetCountdownText() {
  std::int64_t left = SecondsLeftOfSeason();
  if (left >= UtilsDate::OneDayInSeconds) left -= left % 3600;  // only days and hours show
  if (std::exchange(shownSecondsLeft_, left) != left) CountdownText->SetContent(SeasonCountdownText());
}

Task<> SeasonPassButtonInner::SetSkeleton(Asset<SkeletonData> data, std::string animation) {
  IconSkeleton->Become(std::move(data), "SEASON_PASS");
  co_await NextFrame().Under(LifeToken());
  IconSkeleton->Loop(animation);
}

// Points and rewards on their way.

Task<> SeasonPassButtonInner::AnimateToken(std::function<void()> callback, std::function<void()> startCallback,
                                           std::int32_t count) {
  auto landed = [this, callback](bool isLast) {
    if (!isLast) return;
    OnSeasonPassIconHit();
    if (callback) callback();
  };
  if (!CurrentSeason().Available || count <= 0 || Tokens.empty()) {
    startCallback();
    co_return landed(/*isLast=*/true);
  }
  FlyTokens(Tokens, count, {.Target = ButtonIcon->Owner(), .Particle = TokenParticle, .Landed = landed});
  co_await Seconds(0.1).Under(LifeToken());
  startCallback();
}

void SeasonPassButtonInner::OnSeasonPassIconHit() {
  const ActiveSeason& season = CurrentSeason();
  if (!season.Available) return;
  const SeasonPassJsonData& json = *season.ActiveSeasonJsonData;
  const SeasonPassItemEntity& saved = *season.SeasonPassItemEntity;
  const std::int32_t oldPhase = json.FindPhaseFromPoints(saved.Point);
  ArrangeWaitingPoints(season, Saving::Later);
  const std::int32_t newPhase = json.FindPhaseFromPoints(saved.Point);
  const SeasonPassPhaseData *before = json.GetPhaseData(oldPhase), *now = json.GetPhaseData(newPhase);
  if (!before || before->IsBankPhase) return ArrangeButtonProperties();
  const std::int32_t total = now ? now->TotalPoint : 0;
  LogManager::Log("SeasonPass: new phase: ", newPhase, " old phase:  ", oldPhase,
                  "  phase/total point:  ", json.FindPhasePoints(saved.Point), "/", total, " totalpoint: ", total);
  if (newPhase > oldPhase) Instantiate(*PhaseUpdateParticle, &Owner());
  PlaySound(Sounds::SeasonPassIconProgressBar);
  SetProgressBar(FillMode::Animated);
}

void SeasonPassButtonInner::ArrangeWaitingPoints(const ActiveSeason& activeSeason, Saving saving) {
  SeasonPassItemEntity& saved = *activeSeason.SeasonPassItemEntity;
  saved.Point += std::exchange(saved.WaitingPoint, 0);
  if (saving == Saving::Now) SaveManager::SaveSeasonPassEntity();
}

void SeasonPassButtonInner::AddRewardsToAnimation(const RewardOfferData& reward) {
  RewardLists::Of(reward).Queue({.LevelWin = true, .SetDisplay = true});
}

}  // namespace quillon
