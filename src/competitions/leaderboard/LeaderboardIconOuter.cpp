#include "competitions/leaderboard/LeaderboardIconOuter.h"

#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "app/Localizer.h"
#include "app/MasterApiController.h"
#include "competitions/leaderboard/Ranking.h"
#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/CombinedPopupManager.h"
#include "popups/profile/LeaderboardProfileChanger.h"
#include "rewards/RewardAnimationController.h"
#include "seasonpass/ActiveSeason.h"

namespace quillon {

static GameController& RankedGame() { return PlayedGame(); }
static bool HasNetwork() { return Run::Current().Platform().IsNetworkReachable; }
static bool HasBothLists(const LeaderboardEntity& account) {
  return account.leaderboard_items && account.country_leaderboard_items;
}

void LeaderboardIconOuter::OnCreated() {
  MorvelSubscriber::OnCreated();
  const auto holder = MainAssetHolder::GetMetaAssetHolder();
  Background->Sprite = holder->LeaderboardButton;
  Ribbon->Sprite = holder->LeaderboardIconRibbon;
}

void LeaderboardIconOuter::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  SetClickable(true);
  EventBus<MetaEvents::LeaderboardPageInitialized>::Raise({});
}

void LeaderboardIconOuter::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  for (TokenSource* wait : {&connectionRetry_, &weeklyRetry_, &tooltipWait_}) wait->Cancel();
}

// Fetching.

void LeaderboardIconOuter::LoadRecord() {
  leaderboardEntity_ = RankedGame().LeaderboardEntity;
  previousFetchAvailable_ = HasBothLists(*leaderboardEntity_);
  Client->LoadAccount();
}

void LeaderboardIconOuter::OnEvent(MetaEvents::ScoreUpdated e) {
  try {
    if (*VeskClient::GetFeaturesResponded) {
      isUserEligible_ = RankedGame().LeaderboardEntity->IsEligible();
      InnerParent->SetActive(isUserEligible_);
      if (isUserEligible_) ReportIconShown(GetName());
    }
    LoadRecord();
    if (leaderboardEntity_->IsWeek(WeekState::GiveReward)) {
      isWaiting_ = isWeeklyWaiting_ = false;
      RankText->AnimateRank(leaderboardEntity_, /*waitForIcon=*/true);  // the flag went in when he left home
      return;
    }
    if (e.IsError) leaderboardEntity_->CurrentWeeklyCompetitionState = WeekState::NoSuccess;
    InitializeRoutine({.IsSuccess = e.IsSuccess, .OnlyWeekly = e.OnlyWeekly});
  } catch (const std::exception& error) {
    InnerParent->SetActive(false);
    Log::Error("Leaderboard Initialize exception: ", error.what());
  }
}

void LeaderboardIconOuter::OnEvent(MetaEvents::JoinWeeklyLeaderboard e) {
  if (e.Animate) return;
  countdownLock_ = sameEndDateLock_ = false;  // the new week has an end of its own
  InitializeRoutine(ForThePlayer());
}

void LeaderboardIconOuter::OnEvent(CommonEvents::WeeklyLikesUpdated e) {
  const GameController& game = RankedGame();
  if (e.WeeklyLikes > 0) game.LeaderboardEntity->UpdateWeeklyScore(e.WeeklyLikes);
  if (e.UpdateLeaderboard) game.MasterApiController->SubmitScore(game.UserEntity->Level, /*onlyWeekly=*/true);
}

Task<> LeaderboardIconOuter::InitializeRoutine(Refresh refresh) {
  const std::shared_ptr<LeaderboardEntity> account = leaderboardEntity_;
  isWaiting_ = isWeeklyWaiting_ = true;
  isWeeklySuccess_ = false;
  weeklySize_ = WeeklyGroupSize();
  if (RankedGame().LeaderboardFetchedFromRemote && !refresh.IsSuccess) {
    isWaiting_ = isWeeklyWaiting_ = leaderboardFetchingLock_ = showInternetNotConnectedError_ = false;
    isLeaderboardSuccess_ = true;
    UpdateRanking();
    co_return UpdateLeaderboardPopupUI();
  }

  RankText->AnimateRank(account, /*waitForIcon=*/false);
  const bool isFetched = co_await RefreshLeaderboard(refresh);
  LogManager::Log("country: ", account->country_code, " ", account->country);
  isWaiting_ = false;
  if (isFetched || HasBothLists(*account)) isLeaderboardSuccess_ = true;
  if (!HasBothLists(*account) && !leaderboardFetchingLock_) {
    isLeaderboardSuccess_ = false;
    showInternetNotConnectedError_ = true;
    RetryConnection().Under(connectionRetry_.Renew());
  } else if (account->IsWeek(WeekState::NoSuccess)) {
    RetryWeek().Under(weeklyRetry_.Renew());
  } else {
    weeklyRetry_.Cancel();
  }
  UpdateRanking();
  if (refresh.RefreshWeekly || !account->IsWeek(WeekState::NoSuccess)) UpdateLeaderboardPopupUI();
}

Task<bool> LeaderboardIconOuter::RefreshLeaderboard(Refresh refresh) {
  leaderboardFetchingLock_ = true;
  bool isSuccess = Client->IsAuthenticated() && RankedGame().TokenFetchSuccessInSession;
  if (!isSuccess) isSuccess = co_await Client->AuthenticateUser();
  if (isSuccess) {
    leaderboardFetchingLock_ = true;  // another refresh may have ended meanwhile
    leaderboardEntity_->RemoveWeeklyResults();
    if (refresh.RefreshWeekly || !leaderboardEntity_->IsWeek(WeekState::NoSuccess)) UpdateLeaderboardPopupUI();
    isSuccess = co_await (refresh.OnlyWeekly ? FetchWeek(refresh.IsUserRequest) : FetchAll(refresh));
  }
  leaderboardFetchingLock_ = false;
  co_return isSuccess;
}

Task<bool> LeaderboardIconOuter::FetchAll(Refresh refresh) {
  if (!co_await Client->GetProfile()) {
    NoteWeek(false);
    co_return false;
  }
  co_await FetchWeek(refresh.IsUserRequest);
  if (!co_await Client->GetLeaderboard()) co_return false;
  co_return co_await Client->GetCountryLeaderboard();
}

/// A request that is on its way answers for this one too, unless the player's wish to take part would be lost.
Task<bool> LeaderboardIconOuter::FetchWeek(bool isUserRequest) {
  if (Client->IsAskingForCompetition()) {
    LogManager::Log("Competition lock");
    co_await Until([this] { return !Client->IsAskingForCompetition(); }).Under(LifeToken());
    if (!isUserRequest && !leaderboardEntity_->weekly_leaderboard_items.empty()) {
      NoteWeek(true);
      co_return true;
    }
  }
  const bool isSuccess = co_await Client->GetCompetition({.IsUserRequest = isUserRequest});
  NoteWeek(isSuccess);
  co_return isSuccess;
}

void LeaderboardIconOuter::NoteWeek(bool isSuccess) {
  isWeeklyWaiting_ = false;
  isWeeklySuccess_ = isSuccess;
  weekFetchedAt_ = LeaderboardServerTime().value_or(0);
  if (!isSuccess) leaderboardEntity_->CurrentWeeklyCompetitionState = WeekState::NoSuccess;
}

void LeaderboardIconOuter::UpdateRanking() {
  const GameController& game = RankedGame();
  UpdateRankings(*leaderboardEntity_, game.UserEntity->Level, game.MainCurrencyEntity->Likes, weeklySize_);
  SaveManager::SaveLeaderboardEntity();
  RankText->AnimateRank(leaderboardEntity_, /*waitForIcon=*/true);
}

Task<> LeaderboardIconOuter::RetryConnection() {
  co_await Seconds(2);
  while (!RankedGame().LeaderboardFetchedFromRemote && !HasNetwork()) co_await Seconds(3);
  if (RankedGame().LeaderboardFetchedFromRemote) {
    isWaiting_ = showInternetNotConnectedError_ = false;
    isLeaderboardSuccess_ = true;
    co_return UpdateLeaderboardPopupUI();
  }
  InitializeRoutine({});
  showInternetNotConnectedError_ = false;
}

/// Only for as long as the player looks at the popup.
Task<> LeaderboardIconOuter::RetryWeek() {
  co_await Seconds(5);
  while (leaderboardController_) {
    if (!leaderboardEntity_->IsWeek(WeekState::NoSuccess)) co_return UpdateLeaderboardPopupUI();
    if (HasNetwork()) {
      InitializeRoutine({.OnlyWeekly = true, .RefreshWeekly = false});
      showInternetNotConnectedError_ = false;
      co_return;
    }
    co_await Seconds(4);
  }
}

void LeaderboardIconOuter::OnEvent(CommonEvents::UpdateTickSecond) {
  const std::optional<std::int64_t> now = LeaderboardServerTime();
  if (!now || !leaderboardEntity_ || leaderboardEntity_->end_date == 0) return;
  if (countdownLock_ || sameEndDateLock_ || leaderboardFetchingLock_ || Client->IsAskingForCompetition()) return;
  if (leaderboardEntity_->end_date - *now <= 999) FetchEndOfWeek();
}

/// Who has watched the week end keeps the standings that he saw. Older ones give way to the final ones: the others have
/// played on since.
Task<> LeaderboardIconOuter::FetchEndOfWeek() {
  constexpr std::int64_t freshFor = 5 * 60'000;
  const std::shared_ptr<LeaderboardEntity> account = leaderboardEntity_;
  const std::int64_t end = account->end_date;
  countdownLock_ = true;
  const bool isStale = end - weekFetchedAt_ > freshFor;
  NoteWeek(co_await Client->GetCompetition({.UpdateList = isStale}));
  if (!isWeeklySuccess_) {
    account->RemoveWeeklyResults();
  } else if (isStale) {
    UpdateRanking();
  }
  if (account->end_date == end) sameEndDateLock_ = true;
  leaderboardFetchingLock_ = false;
  RankText->AnimateRank(account, /*waitForIcon=*/false);
  UpdateLeaderboardPopupUI();
}

// The popup.

void LeaderboardIconOuter::SetClickable(bool isClickable) const {
  Ref(InnerParent->Get<MorvelButton>())->SetClickableStatus(isClickable);
}

void LeaderboardIconOuter::IconClicked() {
  tutorial_.Fire(TutorialTriggerAction::Clicked);
  SetClickable(false);
  OpenPopup();
}

Task<> LeaderboardIconOuter::OpenPopup() {
  const Ref<CombinedPopupManager> popups = CombinedPopupManager::GetInstance();
  if (!popups) co_return;
  co_await Frames(2).Under(LifeToken());
  if (CombinedSceneController::IsLevelOnScreen()) co_return SetClickable(true);  // another finger has begun a level
  if (IsDataAvailable() && !leaderboardEntity_->IsWeek(WeekState::GiveReward)) {
    countdownLock_ = sameEndDateLock_ = false;
    InitializeRoutine(ForThePlayer());
  }
  leaderboardController_ = popups->OpenLeaderboardPopup(DescribeForPopup());
}

bool LeaderboardIconOuter::IsDataAvailable() const {
  return isUserEligible_ && leaderboardEntity_->is_display_name_changed &&
         (isLeaderboardSuccess_ || previousFetchAvailable_);
}

bool LeaderboardIconOuter::CanOpenNamePopup() const {
  return leaderboardEntity_ && !leaderboardEntity_->is_display_name_changed && leaderboardEntity_->IsUserCreated();
}

LeaderboardRequest LeaderboardIconOuter::DescribeForPopup() {
  FeatureTutorialHandler* tutorial = Owner().Get<FeatureTutorialHandler>();
  const bool isTaught = tutorial && std::exchange(tutorial->WaitingClickTutorial, false);
  return {.LeaderboardEntity = leaderboardEntity_,
          .IsUserEligible = isUserEligible_,
          .IsLeaderboardSuccess = IsDataAvailable(),
          .OpenNamePopup = CanOpenNamePopup(),
          .IsLoading = isWaiting_,
          .InternetError = showInternetNotConnectedError_,
          .CloseAction =
              [self = Ref(this)] {
                if (self) self->SetClickable(true);
              },
          .IsWeeklySuccess = isWeeklySuccess_ && !leaderboardEntity_->weekly_leaderboard_items.empty(),
          .IsWeeklyWaiting = isWeeklyWaiting_,
          .WeeklySize = weeklySize_,
          .Tutorial = isTaught,
          .HandlerId = isTaught ? std::int32_t(tutorial->HandlerId) : 0};
}

void LeaderboardIconOuter::UpdateLeaderboardPopupUI() {
  if (leaderboardController_) leaderboardController_->Initialize(DescribeForPopup());
}

void LeaderboardIconOuter::AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                                                   std::function<bool()> tooltipCheck) {
  constexpr std::int32_t priority = 2;
  tutorial_.AddListener(std::move(action));
  tutorial_.SetTooltip(GetName(), priority, std::move(tooltipCheck), [self = Ref(this)] {
    if (self) self->tutorial_.Fire(TutorialTriggerAction::Seen);
  });
}

void LeaderboardIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  if (isUserEligible_) QueueTooltip().Under(tooltipWait_.Renew());
}

Task<> LeaderboardIconOuter::QueueTooltip() {
  co_await Until([this] { return tutorial_.HasTooltip(); });
  if (tutorial_.IsTooltipDue()) tutorial_.QueueTooltip();
}

// Name and picture.

static void GrantJoinReward(const std::string& name) {
  const GameController& game = RankedGame();
  const std::int32_t coins = UtilsVesk::LeaderboardJoinCoin();
  game.MainCurrencyEntity->ChangeCoin(coins, {.Trigger = TriggerPrefix::LeaderboardJoin});
  game.RewardAnimationController->AddCollectableToWaitingAnimationList(CurrencyType::Coin, coins);
  EventBus<FirebaseEvents::LeaderboardSignup>::Raise({.LeaderboardName = name});
}

Task<> LeaderboardIconOuter::ChangeProfile(MetaEvents::OnChangeNameDoneClicked change) {
  if (change.Popup) change.Popup->Owner().SetActive(false);
  if (!change.IsSeasonPass) EventBus<ShopEvents::TriggerLoadingPopup>::Raise({});
  if (!leaderboardEntity_) LoadRecord();
  if (leaderboardEntity_->IsTokenNullOrEmpty()) co_await RefreshLeaderboard({});
  if (change.IsSeasonPass) {
    SendProfile(change.NickName, change.AvatarIndex);
  } else {
    UpdateUserName(change.NickName, change.AvatarIndex, change.Popup);
  }
}

void LeaderboardIconOuter::UpdateSeasonPass() {
  const GameController& game = RankedGame();
  LeaderboardEntity& account = *game.LeaderboardEntity;
  account.UpdateSeasonPass(
      account.IsGoldPass() ? std::int32_t(game.ActiveSeason->SeasonPassItemEntity->StartSeconds / 60) : 0);
  SaveManager::SaveLeaderboardEntity();
  if (leaderboardController_) leaderboardController_->UpdateSeasonPass();
}

Task<LeaderboardClient::Result> LeaderboardIconOuter::SendProfile(std::string name, std::int32_t avatarIndex) {
  UpdateSeasonPass();
  const LeaderboardClient::Result result = co_await Client->UpdateUserName(std::move(name), avatarIndex);
  if (result.IsSuccess) ProfileIcon->SetProfileImage();
  co_return result;
}

Task<> LeaderboardIconOuter::UpdateUserName(std::string name, std::int32_t avatarIndex,
                                            Ref<LeaderboardProfileChanger> popup) {
  const bool isFirstName = !leaderboardEntity_->is_display_name_changed;
  const LeaderboardClient::Result result = co_await SendProfile(name, avatarIndex);
  if (result.IsSuccess) {
    if (!leaderboardEntity_->is_display_name_changed) GrantJoinReward(name);
    leaderboardEntity_->NameChanged(name);
    leaderboardEntity_->AvatarPictureChanged(avatarIndex);
    SaveManager::SaveLeaderboardEntity();  // together with the coins, so that they aren't paid twice
    if (popup) popup->ClosePopupClick(true);
  }
  if (leaderboardController_) leaderboardController_->UpdateUserNameResult();

  co_await Seconds(1).Under(LifeToken());
  EventBus<ShopEvents::DismissLoadingPopup>::Raise({});
  if (result.IsSuccess) {
    EventBus<MetaEvents::LeaderboardNameChangeSuccessful>::Raise({});
    InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = isFirstName});
  } else if (popup) {
    popup->Owner().SetActive(true);
    const char* why = result.ErrorCode > 399 ? "key_invalid_nickname" : "key_checkyourinternet";
    if (popup->IsShown()) popup->ThrowLeaderboardError(Localizer::GetLocalizedString(why));
  }
}

}  // namespace quillon
