/*
 * Keeps the player's round: it tells which stage the round is in, lets him join, counts his
 * points, ranks him against the bots and opens the popups. All of it is static and reads the
 * feature's data through the weak handler that Initialize stores. Changes pass through
 * UpdateBotList, which has FindRank sort the list anew, keeps the results in Rank and
 * OrderedCompetitionList and saves the round. IsWinner and GetCompetitionUserModel only read that
 * list, so they are as fresh as the last ranking. A start time of 0 means that he hasn't joined.
 */
#include "competitions/firework/FireworkRainController.h"

#include <algorithm>

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/TutorialEntity.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "framework/core/LogManager.h"
#include "framework/utils/StableSort.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {

static const LeaderboardEntity& CompetitorAccount() { return *PlayedGame().LeaderboardEntity; }

static bool IsUnsettledIn(const FeatureRuntimeData* feature, FeatureState state) {
  return feature && feature->State == state && !feature->IsFinishProcessed();
}

// Finished in either the saved or the running state is enough, so the two need not agree. Once the
// finish has been processed the round no longer counts, whatever its states say.
static bool IsOverAndUnsettled(const FeatureRuntimeData* feature) {
  if (!feature || feature->IsFinishProcessed()) return false;
  return feature->SavedState() == FeatureState::Finished || feature->State == FeatureState::Finished;
}

// In seconds, like the start: 3,600,000 / 1000 = 3,600, so a start at 10,000 ends at 13,600.
static std::int64_t EndOfHour(const FeatureRuntimeData& feature) {
  return feature.CompetitionStartSeconds() + FireworkRainController::CompetitionDurationMs / 1000;
}

void FireworkRainController::Initialize(FeatureHandler* handler) {
  if (!handler) handler = FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain);
  if (!handler) return;
  *featureHandler_ = handler->weak_from_this();
  // Has to follow the line above, because the update finds the round through the stored handler.
  UpdateBotList();
}

FeatureRuntimeData* FireworkRainController::FeatureData() {
  // The lock lasts only for this call, so the pointer doesn't keep the handler alive. Use it at
  // once and don't store it; null means that there is no handler.
  const std::shared_ptr<FeatureHandler> handler = featureHandler_->lock();
  return handler ? &handler->FeatureRuntimeData : nullptr;
}

// Where it stands.

bool FireworkRainController::IsActive() { return IsUnsettledIn(FeatureData(), FeatureState::Active); }

bool FireworkRainController::IsStarted() { return IsUnsettledIn(FeatureData(), FeatureState::Started); }

bool FireworkRainController::IsFeatureFinishedAndNotClaimedReward() {
  // The first test also rules out null, so the second may dereference. The start time makes this
  // and IsFeatureFinishedAndNotJoined exclude each other.
  return IsOverAndUnsettled(FeatureData()) && FeatureData()->CompetitionStartSeconds() != 0;
}

bool FireworkRainController::IsFeatureFinishedAndNotJoined() {
  return IsOverAndUnsettled(FeatureData()) && FeatureData()->CompetitionStartSeconds() == 0;
}

bool FireworkRainController::CanShowFireworkRain() {
  const bool isAnnounced = FeatureData() && FeatureData()->State == FeatureState::TimeTeaser;
  return isAnnounced || IsActive() || IsStarted() || IsFeatureFinishedAndNotClaimedReward();
}

bool FireworkRainController::CanShowSubOffer() {
  return IsActive() || IsStarted() || (IsFeatureFinishedAndNotClaimedReward() && IsWinner());
}

std::int64_t FireworkRainController::GetCompetitionTimeLeft() {
  const FeatureRuntimeData* feature = FeatureData();
  // If the clock has no time to give, 0 stands in and the whole end time comes back, so IsTimeUp
  // stays false.
  return feature ? EndOfHour(*feature) - feature->GetCompetitionTime().value_or(0) : 0;
}

bool FireworkRainController::IsTimeUp() {
  // Exactly 0 left still counts as time: a round that ends at 13,600 is up from 13,601 on. An
  // unjoined round would seem to end at 3,600, so it is ruled out first.
  return FeatureData() && FeatureData()->CompetitionStartSeconds() != 0 && GetCompetitionTimeLeft() < 0;
}

// Taking part.

bool FireworkRainController::JoinCompetition() {
  FeatureRuntimeData* feature = FeatureData();
  if (!feature) return false;
  if (!CompetitorAccount().is_display_name_changed) {
    CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
    if (popups) popups->ShowNamePopup();
    return popups != nullptr;
  }
  // Only an open round without a start gets past this, so a repeated call can't begin the hour
  // again.
  if (feature->State != FeatureState::Active || feature->CompetitionStartSeconds() != 0) return false;
  feature->FeatureEntity->CompetitionStartSeconds = feature->GetCompetitionTime().value_or(0);
  feature->FeatureEntity->CompetitionDurationSeconds = CompetitionDurationMs / 1000;
  // The state has to change before UpdateBotList below, which returns at once for a round that is
  // merely Active; no bots would be added.
  feature->SetState(FeatureState::Started);
  feature->FollowClock();
  UpdateBotList(0, UserProfileHandler::Initialise::Yes);
  SaveManager::SaveFeatureEntity(feature->FeatureEntity);
  PlaySound(Sounds::RevealFirework);
  return false;
}

void FireworkRainController::AddPoints(std::int32_t points) {
  // Only the icon at home ends the competition, and it isn't looking during a level.
  if (!FeatureData() || IsTimeUp()) return;
  // Goes before the ranking, since the player's row takes its number from the round's points.
  featureHandler_->lock()->AddPoints(points, FeatureHandler::AddWaiting::Yes);
  UpdateBotList(points);
}

void FireworkRainController::UpdateBotList(std::int32_t playerGain, UserProfileHandler::Initialise initialise) {
  if (!IsStarted() && !IsFeatureFinishedAndNotClaimedReward()) return;
  // Joining adds the bots and doesn't use playerGain. Later calls pass on the gain and the end of
  // the hour instead.
  if (initialise == UserProfileHandler::Initialise::Yes) {
    UserProfileHandler::AddBots(FeatureID::FireworkRain);
  } else {
    UserProfileHandler::GetAllBotUserCurrency(FeatureID::FireworkRain, {.Currency = playerGain},
                                              EndOfHour(*FeatureData()), initialise);
  }
  *Rank = FindRank();
  SaveManager::SaveFeatureEntity(FeatureData()->FeatureEntity);
}

void FireworkRainController::FinishProcessedAndSaveFeatureEntity(Winner winner) {
  if (!FeatureData()) return;
  const std::shared_ptr<FeatureEntity>& round = FeatureData()->FeatureEntity;
  round->FinishProcessed = true;
  // Only a win records the prize as claimed; the flag above is set for a loss and for an unjoined
  // round too.
  if (winner == Winner::Yes) round->ClaimedRewardIndexes.push_back(PrizeStep);
  SaveManager::SaveFeatureEntity(round);
}

// The standings.

std::int32_t FireworkRainController::FindRank() {
  // Puts the player's current row in before the search. Without bot data it leaves the earlier
  // list alone, and the search runs on that. Found at index 2, he has rank 3.
  AddSelfAndOrder();
  const std::vector<BotUserProfile>& list = *OrderedCompetitionList;
  const auto own = std::ranges::find(list, CompetitorAccount().display_name, &BotUserProfile::Name);
  return own == list.end() ? 0 : std::int32_t(own - list.begin()) + 1;
}

bool FireworkRainController::IsWinner() {
  const std::vector<BotUserProfile>& list = *OrderedCompetitionList;
  return !list.empty() && list.front().Name == CompetitorAccount().display_name;
}

void FireworkRainController::AddSelfAndOrder() {
  const FeatureRuntimeData* feature = FeatureData();
  if (!feature || !feature->FeatureEntity->BotUserProfileSavedData) return;
  const FeatureEntity& round = *feature->FeatureEntity;
  // A copy, so the steps below don't touch the saved data. Bots() fills in when there are no shown
  // bots.
  auto list = round.BotUserProfileSavedData->ShownBotUserData.value_or(UserProfileHandler::Bots());
  // Drops every row with the player's name, so he can't stand in the list twice once his own is
  // added.
  RemoveSelfFromList(list);
  const LeaderboardEntity& account = CompetitorAccount();
  // As the last, he stays behind all who have as many.
  list.push_back({.Name = account.display_name, .Currency = round.Points, .AvatarIndex = account.picture});
  // Bots with 30 and 12 and a player with 30 give bot 30, player 30, bot 12: he is second and
  // hasn't won. An unstable sort could put him first.
  StableSort(list, std::greater(), &BotUserProfile::Currency);
  *OrderedCompetitionList = std::move(list);
}

void FireworkRainController::RemoveSelfFromList(std::vector<BotUserProfile>& list) {
  const std::string& name = CompetitorAccount().display_name;
  std::erase_if(list, [&name](const BotUserProfile& row) { return row.Name == name; });
}

std::vector<CompetitionUserModel> FireworkRainController::GetCompetitionUserModel() {
  const FeatureRewardModel* prize = FeatureData() ? FeatureData()->GetRewardForStep(PrizeStep) : nullptr;
  return CompetitionUserModel::Rows(*OrderedCompetitionList, CompetitorAccount().display_name, prize);
}

// Popups.

void FireworkRainController::OpenMainPopup(ClickTrigger clickTrigger) {
  if (IsStarted()) OpenPopup(FeaturePopupTypeEnum::Main, {.DisableBackground = true, .ClickTrigger = clickTrigger});
}

void FireworkRainController::WelcomeCompetitor(ClickTrigger clickTrigger) {
  TutorialEntity& lessons = *PlayedGame().TutorialEntity;
  constexpr std::int32_t feature = std::int32_t(FeatureID::FireworkRain);
  // The first call notes both triggers and shows the rules, later ones go straight to the
  // standings.
  if (lessons.IsFeatureTutorialSeen(feature, TutorialEntity::ClickedTrigger)) return OpenMainPopup(clickTrigger);
  lessons.AddFeatureTutorial(feature, TutorialEntity::ClickedTrigger);
  lessons.AddFeatureTutorial(feature, TutorialEntity::SeenTrigger);  // the icon's tooltip says less
  OpenPopup(FeaturePopupTypeEnum::Info, {.DisableBackground = true, .ClickTrigger = clickTrigger});
}

void FireworkRainController::OpenFinishPopup(ClickTrigger clickTrigger) {
  LogManager::Log("finished popup opened");
  if (!IsFeatureFinishedAndNotClaimedReward()) return;
  OpenPopup(FeaturePopupTypeEnum::Finish, {.DisableBackground = true, .ClickTrigger = clickTrigger});
}

void FireworkRainController::OpenPopup(FeaturePopupTypeEnum type, const PopupOpening& opening) {
  const std::shared_ptr<const FeatureContent> content = FeatureData() ? FeatureData()->GetContent() : nullptr;
  // Two things can be absent, the entry for this type or the template behind it; both are tested
  // below.
  const Ref<FeatureGenericPopupBase>* popupTemplate = content ? content->PopupTemplates.Find(type) : nullptr;
  if (!popupTemplate || !*popupTemplate) return;
  // The callback holds the content by value, which keeps it alive until the popup has taken it.
  FeatureHandler::OpenPopup(**popupTemplate, opening, [content](BasePopup& popup) {
    dynamic_cast<FeatureGenericPopupBase&>(popup).Initialize(content);
  });
}

std::string FireworkRainController::GetText(std::string_view key) {
  return Localizer::GetLocalizedStringFromTable("FireworkRainStrings", key);
}

}  // namespace quillon
