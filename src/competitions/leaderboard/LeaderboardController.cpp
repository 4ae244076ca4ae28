/*
 * Shows the weekly, world and country lists from one request, and shows everything afresh whenever
 * a new request comes in. Initialize hands the account to the weekly part, fills the recycling
 * list with three sets of rows and lets ChangeTab pick the set that is seen. While a lesson points
 * at a row, a new request is only kept, and OnStep applies it once the lesson is over. OnStep also
 * decides, step by step, whether the pinned copy of the player's row is needed. Leaving a week
 * slides the rows out first, then announces the change to the other receivers.
 */
#include "competitions/leaderboard/LeaderboardController.h"

#include "app/Localizer.h"
#include "competitions/leaderboard/Ranking.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

LeaderboardController* CombinedPopupManager::OpenLeaderboardPopup(const LeaderboardRequest& request) {
  return ShowLayout<LeaderboardController>("LeaderboardPopup", {.DisableBackground = true, .Alpha = 0}, request);
}

void LeaderboardController::Initialize(const LeaderboardRequest& request) {
  // Only the latest request survives a lesson, as each new one replaces the one that waits.
  // Nothing else may be touched here, because a refilled list would take away the row that the
  // lesson points at.
  if (IsTeaching()) {
    news_ = request;
    return;
  }
  shown_ = request;
  weeklySize_ = request.WeeklySize;
  // Once asked for, the lesson stays wanted through later requests that don't mention it, until
  // TeachLikes starts it.
  tutorial_ = tutorial_ || request.Tutorial;
  // The weekly part gets its way back to this popup before it is initialized.
  WeeklyLeaderboardController->LeaderboardController = this;
  WeeklyLeaderboardController->Initialize(request.LeaderboardEntity);
  if (request.IsUserEligible && request.OpenNamePopup) return AskForName();

  if (request.IsUserEligible) {
    // The old contents go even if there are no new ones, so a failed request leaves no rows of an
    // earlier one behind.
    SingleRecyclingController->InitializeEmpty();
    if (request.IsLeaderboardSuccess) FillList();
  }
  LayOut(request.IsLeaderboardSuccess, request.IsLoading, request.InternetError);
  request.IsLeaderboardSuccess ? ChangeTab() : GiveInputBack(InputBlock::Prioritized);
}

// Each name gets the next place, with level and score falling as the place grows: the fourth has
// level 225 and score 450. The player's 150 equals the score of the twelfth, 1800 / 12.
void LeaderboardController::SetUpSample() {
  const auto account = std::make_shared<LeaderboardEntity>("sample", "");
  account->NameChanged("Quill");
  account->country_code = "DE";
  LeaderboardRows rows;
  for (const std::string& name : UtilsVesk::LeaderboardBotNames()) {
    const auto place = std::int32_t(rows.size()) + 1;
    rows.push_back({.display_name = name, .level = 900 / place, .score = 1800 / place, .picture = place % 16});
  }
  account->leaderboard_items = account->country_leaderboard_items = account->weekly_leaderboard_items = rows;
  account->CurrentWeeklyCompetitionState = WeekState::Active;
  account->end_date = LeaderboardServerTime().value_or(0) + 200'000'000;
  account->WeeklyScore = account->LastUpdatedScore = 150;
  UpdateRankings(*account, 75, 150, UsualWeeklySize);
  Initialize({.LeaderboardEntity = account,
              .IsUserEligible = true,
              .IsLeaderboardSuccess = true,
              .WeeklySize = UsualWeeklySize});
}

void LeaderboardController::ClosePopupClick(bool checkMute) {
  if (shown_.CloseAction) shown_.CloseAction();
  PlayedGame().RewardAnimationController->AnimateWaitingRewards();
  BasePopup::ClosePopupClick(checkMute);
}

// RepeatWarning loops without an end of its own and uses objects of this popup, so it has to be
// cancelled here.
void LeaderboardController::OnDestroyed() {
  BasePopup::OnDestroyed();
  warning_.Cancel();
}

// The three lists.

int LeaderboardController::CurrentTab() const {
  if (WeeklyLeaderboardController->IsSelected()) return WEEKLY_DATA_INDEX;
  return GlobalPageController->CurrentTab != 0 ? COUNTRY_DATA_INDEX : WORLD_DATA_INDEX;
}

const LeaderboardRows& LeaderboardController::RowsOf(int tab) const {
  // A list that was never fetched reads as an empty one. It is static because the method returns a
  // reference, which must outlive the call.
  static const LeaderboardRows none;
  if (tab == WEEKLY_DATA_INDEX) return Account().weekly_leaderboard_items;
  const auto& rows = tab == WORLD_DATA_INDEX ? Account().leaderboard_items : Account().country_leaderboard_items;
  return rows ? *rows : none;
}

std::int32_t LeaderboardController::RankIn(int tab) const {
  if (tab == WEEKLY_DATA_INDEX) return Account().rank_weekly;
  return tab == WORLD_DATA_INDEX ? Account().rank : Account().rank_country;
}

std::int32_t LeaderboardController::SizeOf(int tab) const {
  return tab == WEEKLY_DATA_INDEX ? weeklySize_ : NUM_LEADERBOARD_ITEMS;
}

void LeaderboardController::FillList() {
  using Factory = LeaderboardItemModelFactory;
  const auto parent = Factory::CreateScrollParentUIModel(*this);
  // The order matters: ChangeData and GetContentModel later find each set by its tab index, 0, 1
  // or 2, which is the order in which it was added. The weekly set starts at index 3, so its first
  // row is rank 4 and rank r sits at position r - 4.
  for (const int tab : {WORLD_DATA_INDEX, COUNTRY_DATA_INDEX, WEEKLY_DATA_INDEX}) {
    const std::int32_t first = tab == WEEKLY_DATA_INDEX ? Podium : 0;
    SingleRecyclingController->AddContentData(Factory::CreateScrollUIModels(Account(), RowsOf(tab), SizeOf(tab), first),
                                              parent);
  }
  // The backend names a country in English. That will do for those that have no text here.
  const std::string country = Localizer::GetLocalizedStringSkipTester("Countries", Account().country_code);
  CountryText->SetContent(country.empty() ? Account().country : country);
}

void LeaderboardController::UpdateUserNameResult() {
  for (const int tab : {COUNTRY_DATA_INDEX, WORLD_DATA_INDEX, WEEKLY_DATA_INDEX}) UpdateUIModel(tab);
}

void LeaderboardController::UpdateUIModel(int tab) {
  const std::int32_t rank = RankIn(tab), size = SizeOf(tab);
  const auto replaced =
      std::static_pointer_cast<LeaderboardItemModel>(SingleRecyclingController->GetContentModel(tab, rank - 1));
  const ApiModels::LeaderboardItem* own = Account().GetUserRecord();
  // Nothing is changed for a rank below the end of the list, for a place that holds no model, or
  // when the account has no row of its own.
  if (rank > size || !replaced || !own) return;
  if (!replaced->IsSelf && replaced->Order != size) SingleRecyclingController->SetContentModel(tab, rank, replaced);
  SingleRecyclingController->SetContentModel(
      tab, rank - 1, LeaderboardItemModelFactory::CreateUIModel(Account(), *own, rank - 1, size));
}

// What is seen.

void LeaderboardController::AskForName() {
  if (tutorial_) GiveInputBack(InputBlock::Prioritized);  // the lesson has to wait for its row
  LayOut(/*isSuccess=*/false, /*isLoading=*/false, /*internetError=*/false);
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  // The flag is set only if there is a manager to open the popup, and it is never reset. Later
  // requests that still lack a name therefore don't open a second one.
  if (popups && !std::exchange(namePopupOpen_, true)) popups->ShowNamePopup();
}

void LeaderboardController::LayOut(bool isSuccess, bool isLoading, bool internetError) {
  const bool isEligible = shown_.IsUserEligible, showsLists = isEligible && isSuccess;
  StatusObject->SetActive(!isEligible);
  TabsObject->SetActive(showsLists);
  LeaderBoardSelf->Owner().SetActive(showsLists);
  if (!showsLists) SingleRecyclingController->Close();
  // Loading and the missing connection count only as long as there is no success, so rows that
  // have arrived are not covered by either.
  if (isEligible) return SetLoading(!isSuccess && isLoading, !isSuccess && internetError);
  const std::string level = std::to_string(UtilsVesk::LeaderboardEligibilityLevel());
  LeaderboardStatusText->SetContent(Localizer::GetLocalizedString("key_leaderboard_eligibility", level));
}

void LeaderboardController::SetLoading(bool isLoading, bool internetError) {
  WarningText->Owner().SetActive(internetError);
  LoadingAnim->SetActive(isLoading || internetError);
  // The token is renewed on every call, with or without an error. That ends a loop from an earlier
  // call, so warnings neither pile up nor go on after the connection is back.
  const Token repeating = warning_.Renew();
  if (internetError) RepeatWarning().Under(repeating);
}

// The first warning comes after 2 seconds, the next ones at 7, 12 and so on. Only the token given
// in SetLoading, or the end of the popup, stops it.
Task<> LeaderboardController::RepeatWarning() {
  co_await Seconds(2);
  while (true) {
    WarningText->ThrowCustomWarning(StatusObject->Place().Position() + Vec3{0, 1, 0},
                                    Localizer::GetLocalizedString("key_checkyourinternet"));
    co_await Seconds(5);
  }
}

void LeaderboardController::TabClick() {
  if (tabChangeInProgress_) return;
  // The row that entered itself belongs to the tab that is being left. Kept, it would be measured
  // against the pinned row of the new tab.
  SelfInList = {};
  ChangeTab();
}

// Draws the chosen tab from the rows that are already there. The list gets its rectangle and data
// first; then hasRows_ is settled, on which the weekly part, the list, the pinned row and the
// slide all depend. Meanwhile tabChangeInProgress_ keeps clicks and OnStep from acting on a
// half-changed tab.
void LeaderboardController::ChangeTab() {
  quillon::SingleRecyclingController& list = *SingleRecyclingController;
  const int tab = CurrentTab();
  tabChangeInProgress_ = true;
  list.Place().CopyFrom((IsWeekly() ? WeeklyListPlace : GlobalListPlace)->Place());
  list.ChangeData(tab);
  // A player who has no name yet sees no rows, even if they have been fetched.
  hasRows_ = !RowsOf(tab).empty() && Account().is_display_name_changed;

  GlobalPageController->Owner().SetActive(!IsWeekly());
  const std::int32_t weeklyRank = Account().rank_weekly;
  WeeklyLeaderboardController->ChangeUI({.IsActive = hasRows_,
                                         .CompetitionFinished = Account().IsWeek(WeekState::GiveReward),
                                         .IsWinner = weeklyRank >= 1 && weeklyRank <= Podium});
  if (IsWeekly()) WeeklyLeaderboardController->UpdateWeeklyTopPlayers();
  // The weekly tab goes by its own rows, since they can be missing although the request as a whole
  // succeeded.
  const bool isLoading = IsWeekly() ? RowsOf(tab).empty() : !shown_.IsLeaderboardSuccess;
  SetLoading(isLoading, shown_.InternetError);

  if (hasRows_) {
    list.Open();
    list.Scroller().ScrollToTop(-1);
  } else {
    list.Close();
  }
  DrawPinnedRow();
  LeaderBoardSelf->Owner().SetActive(hasRows_ && IsOwnRowFurtherDown());
  tabChangeInProgress_ = false;

  // The lesson points at the second row, so it needs more than one. Without them the input is
  // given back at once, or the player would be stuck waiting for a lesson that can't start.
  const bool canTeach = !isLoading && list.LoopListBase->TotalCount > 1;
  if (tutorial_ && canTeach && !teaching_.IsRunning()) teaching_ = TeachLikes();
  if (tutorial_ && !canTeach) GiveInputBack(InputBlock::Prioritized);
  // The wish to slide in is used up only when a weekly list with rows is really shown; until then
  // it stays set.
  if (hasRows_ && IsWeekly() && std::exchange(animate_, false)) Animate(/*isQuit=*/false);
}

// The pinned row.

void LeaderboardController::DrawPinnedRow() {
  const Game& game = PlayedGame();
  const std::int32_t score = IsWeekly() ? Account().DisplayScore() : game.MainCurrencyEntity->Likes;
  LeaderBoardSelf->Popup = this;
  // IsSelf and Popup have to be set before UpdateUI, which reads them for the colours, the gold
  // pass and the tab. This row is not filled through the list, so nobody else sets them.
  LeaderBoardSelf->IsSelf = true;
  LeaderBoardSelf->UpdateUI(RankIn(CurrentTab()),
                            ApiModels::LeaderboardItem::Self(Account(), game.UserEntity->Level, score));
}

void LeaderboardController::OnStep() {
  if (IsTeaching()) return;
  // The waiting request is taken out before it is applied, so it is applied once.
  if (news_) return Initialize(*std::exchange(news_, std::nullopt));
  if (hasRows_ && !tabChangeInProgress_ && TabsObject->IsActive())
    LeaderBoardSelf->Owner().SetActive(IsOwnRowFurtherDown());
}

// True while the copy should be pinned. It goes from cheap answers to exact ones: the podium,
// ranks past the list, rows at or above the top, rows below the last index, and at last the real
// positions on screen.
bool LeaderboardController::IsOwnRowFurtherDown() const {
  const quillon::SingleRecyclingController& list = *SingleRecyclingController;
  const std::int32_t rank = RankIn(CurrentTab()), size = SizeOf(CurrentTab());
  if (IsWeekly() && rank <= Podium) return false;
  if (rank - 1 > size) return true;

  // Turns a scroll index into a rank. The weekly list lacks the podium, so with rank 10 the copy
  // is gone as soon as the first index is 5 or more, as 9 <= 5 + 4.
  const int above = IsWeekly() ? Podium + 1 : 0;
  if (rank - 1 <= list.GetFirstScrollIndex() + above) return false;
  // The copy stays until the row after the player's own can be seen too. Positions start at 0, so
  // that row is at rank in the long lists and at rank - 3 in the weekly one.
  const bool isNextUnseen = rank - 1 == size || !list.IsVisible(IsWeekly() ? rank - Podium : rank);
  if (rank > list.GetLastScrollIndex() + above || isNextUnseen) return true;
  // Both rows may be near each other now; the copy remains only while the real row's centre is
  // lower than its own.
  return SelfInList && SelfInList->Place().WorldCenter().y < LeaderBoardSelf->Place().WorldCenter().y;
}

void LeaderboardController::GoToSelf() {
  constexpr float seconds = 0.1f;
  // Weekly, the row above the player's own is put on top: rank 10 sits at position 6 and the list
  // scrolls to 5. In the other lists rank 10 gives 9, the row itself. Weekly rank 4 would give -1,
  // hence the max below.
  const int index = RankIn(CurrentTab()) - (IsWeekly() ? Podium + 2 : 1);
  RecycleScrollerHandler& scroller = SingleRecyclingController->Scroller();
  index < SizeOf(CurrentTab()) - 1 ? scroller.ScrollCellFromTop(std::max(0, index), seconds)
                                   : scroller.ScrollToBottom(seconds);
}

// Lessons and changes of scene.

Task<> LeaderboardController::TeachLikes() {
  const auto hasSecondRow = [this] { return SingleRecyclingController->GetCell(1) != nullptr; };
  co_await Until(hasSecondRow).Under(LifeToken());
  // From here on a change of tab neither starts a second lesson nor gives the input back for this
  // one.
  tutorial_ = false;
  co_await NextFrame().Under(LifeToken());
  // The list may have been drawn anew during that frame, so the second cell is awaited again
  // before it is used.
  co_await Until(hasSecondRow).Under(LifeToken());
  SingleRecyclingController->GetCell(1)->Get<LeaderboardItemController>()->StartTutorial(
      std::int32_t(FeatureID::Leaderboard));
  lesson_ = Ref(TutorialController::Instance())->ActiveStep;
}

bool LeaderboardController::IsTeaching() const {
  const TutorialController* tutorial = TutorialController::Instance();
  // Only the step that this popup started counts; any other step, or none, means that the lesson
  // is over. Holding the pointer keeps the old step alive, so a later one can't have the same
  // address.
  return lesson_ && tutorial && tutorial->ActiveStep == lesson_;
}

void LeaderboardController::OnEvent(MetaEvents::JoinWeeklyLeaderboard e) {
  // LeaveWeek raises the same event again with Animate off. Without this check that would start
  // another slide out.
  if (e.Animate) LeaveWeek();
}

Task<> LeaderboardController::LeaveWeek() {
  InputBlock block;
  co_await Animate(/*isQuit=*/true);
  // Input comes back before the event is raised, so what the receivers open can be used at once.
  block.Release();
  EventBus<MetaEvents::JoinWeeklyLeaderboard>::Raise({.Animate = false});
  animate_ = true;
}

// The rows start 0.06 seconds apart. With 8 of them the last starts at 0.48, and coming in, the
// pinned row at 0.52, which ends at 0.92; the wait of 0.94 covers it. On any other tab it returns
// at once, and LeaveWeek goes on without a slide.
Task<> LeaderboardController::Animate(bool isQuit) {
  constexpr float stagger = 0.06f;
  if (!IsWeekly()) co_return;
  WeeklyLeaderboardController->Animate(isQuit);
  float delay = 0;
  for (Object* row : SingleRecyclingController->content()->Children()) SlideSideways(*row, isQuit, delay += stagger);
  SlideSideways(LeaderBoardSelf->Owner(), isQuit, isQuit ? delay : delay + 0.04f);
  co_await Seconds(delay + 0.46f).Under(LifeToken());
  for (Object* row : SingleRecyclingController->content()->Children()) StopSliding(*row);
  StopSliding(LeaderBoardSelf->Owner());  // the other tabs show it too
}

}  // namespace quillon
