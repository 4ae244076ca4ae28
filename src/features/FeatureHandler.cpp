/*
 * Turns the player's level and the feature's clock into the state of one feature, and brings in
 * its content and home icon. State, window and record are kept in `FeatureRuntimeData`, which the
 * steps here read and change. `Initialize` loads the record, settles a first state and asks for
 * the content; `UpdateTickSecond` then repeats the decision and asks for the icon. A decision goes
 * through `FollowClock`, `SetState` and `CheckLoopFinished` in that order, as the later steps rely
 * on the window and saved state that the earlier ones leave.
 */
#include "features/FeatureHandler.h"

#include <algorithm>

#include "app/content/ContentDownloader.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "features/FeatureContent.h"
#include "features/FeatureSchedule.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

// The pointer is borrowed: the list in the game keeps the handler.
FeatureHandler* FeatureHandler::GetFeatureHandlerWithId(FeatureID id) {
  for (const auto& handler : PlayedGame().FeatureHandlers) {
    if (handler->FeatureRuntimeData.ID() == id) return handler.get();
  }
  return nullptr;
}

// The start.

Task<> FeatureHandler::Initialize() {
  quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  co_await feature.Initialize();
  // A feature that is switched off or has no time asks for no content. `ContentInitialized` is set
  // even so, or home would wait on.
  if (feature.State == FeatureState::Disabled) {
    ContentInitialized = true;
    co_return;
  }
  // Taken before `ProcessFeatureState`, which may change `State`: here it is still the saved one,
  // so a round that the player has joined gets its content at the start.
  const bool isUrgent =
      feature.State == FeatureState::Started || feature.DownloadPriority() == DownloadPriority::Foreground;
  ProcessFeatureState();
  ContentDownloader* downloader = ContentDownloader::Instance();
  if (!downloader) co_return ContentCallback(nullptr);
  const std::string label = feature.ContentLabel();
  // The callback shares ownership of the handler, so it is still there when the content comes.
  downloader->AddRequest(
      ContentRequest::For<FeatureContent>(label, {label}, isUrgent ? ContentRequest::AtStart : ContentRequest::Later,
                                          [self = shared_from_this()](std::shared_ptr<FeatureContent> content) {
                                            self->ContentCallback(std::move(content));
                                          }));
}

void FeatureHandler::ContentCallback(std::shared_ptr<FeatureContent> downloadedObject) {
  ContentCallbackAsync(std::move(downloadedObject)).Under(MorvelBase::CancellationToken());
}

Task<> FeatureHandler::ContentCallbackAsync(std::shared_ptr<FeatureContent> downloadedObject) {
  quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  if (!downloadedObject) {
    const Content<FeatureContent> load = Run::Current().ContentPacks().Load<FeatureContent>(feature.ContentLabel());
    co_await Until([load] { return load.IsDone(); });
    downloadedObject = load.Result();
  }
  // Content with another ID counts as none.
  if (downloadedObject && downloadedObject->FeatureID == feature.ID()) feature.SetContent(downloadedObject);
  if (!feature.GetContent()) {
    LogManager::LogWarning("Cannot load feature asset with label: ", feature.ContentLabel());
    // In memory alone: the saved record keeps its state for a later run.
    feature.State = FeatureState::Disabled;
  }
  ContentInitialized = true;
}

// Leaving early keeps `iconInstantiated_` false, so a later tick asks again, for instance once the
// content has come.
Task<> FeatureHandler::InitializeFeatureOnMeta() {
  const quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  const std::shared_ptr<const FeatureContent> content = feature.GetContent();
  if (feature.Disabled() || feature.State == FeatureState::NotEligible || !content || !content->IconTemplate) co_return;
  EventBus<MetaEvents::InstantiateHomeIcon>::Raise(
      {.HomeIconOuter = content->IconTemplate,
       .ScreenTypeObjectModel = content->IconModel,
       .DirectionLeft = content->IconTemplate->Direction == Direction::Left});
  iconInstantiated_ = true;
}

// Every second.

void FeatureHandler::UpdateTickSecond() {
  const quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  const bool lacksContent = ContentInitialized && !feature.GetContent();
  if (!feature.IsInitialized() || feature.Disabled() || lacksContent) return;
  const Game& game = PlayedGame();
  const std::int32_t level = game.UserEntity->Level;
  // For a player who isn't eligible, a tick has work to do when his level has changed. At level 5
  // the first tick stores 5 and goes on, the next ones stop here, and level 6 lets one through.
  if (feature.State == FeatureState::NotEligible && std::exchange(lastSavedLevel_, level) == level) return;
  ProcessFeatureState();
  if (!iconInstantiated_ && game.FeaturesInitializedOnMeta) InitializeFeatureOnMeta();
}

void FeatureHandler::ProcessFeatureState() {
  // False means that `FollowClock` has set the state itself, say for a competition that was
  // joined; the gates below would overwrite it.
  if (!FeatureRuntimeData.FollowClock()) return;
  SetState();
  if (FeatureRuntimeData.State != FeatureState::NotEligible) CheckLoopFinished();
}

FeatureState FeatureHandler::LevelState() const {
  return LevelGate(FeatureRuntimeData.RemoteConfig(), PlayedGame().UserEntity->Level);
}

FeatureState FeatureHandler::TimeState() const {
  const quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  const std::optional<std::int64_t> now = feature.GetFeatureCurrentTime();
  if (!now) return FeatureState::Disabled;
  return TimeGate(feature.RemoteConfig(), {feature.StartSeconds, feature.EndSeconds}, feature.SavedStartSeconds(),
                  *now);
}

void FeatureHandler::SetState() {
  using enum FeatureState;
  quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  // Whoever is in the round stays in it if the schedule's levels are raised: at level 12, with the
  // unlock level moved from 10 to 20, `LevelState` would no longer let him in.
  const bool takesPart = feature.SavedState() == Active || feature.SavedState() == Started;
  const FeatureState byLevel = takesPart ? Active : LevelState(), byTime = TimeState();
  // The order decides: too low a level hides the clock's answer, a closed or missing time hides
  // the level's teaser, and that teaser hides an active or finished round.
  if (byLevel == NotEligible) return feature.SetState(NotEligible);
  if (byTime == NotTime || byTime == Disabled) return feature.SetState(byTime);
  if (byLevel == EligibleTeaser) return feature.SetState(EligibleTeaser);
  // The clock knows nothing of joining, so its `Active` would undo a saved `Started`.
  feature.SetState(byTime == Active && feature.SavedState() == Started ? Started : byTime);
}

// `SetState` has run before, so a round played until its time was up is already saved as
// `Finished`. It skips the second branch, and `CalculateTimeStamps` moves the window on in the
// same pass.
void FeatureHandler::CheckLoopFinished() {
  quillon::FeatureRuntimeData& feature = FeatureRuntimeData;
  if (feature.SavedStartSeconds() > feature.StartSeconds) {
    // The clock or the schedule was set back. Playing an earlier round now would pay its rewards twice.
    feature.State = FeatureState::Disabled;
  } else if (feature.SavedStartSeconds() == feature.StartSeconds && feature.SavedState() != FeatureState::Finished) {
    if (feature.AreEarnedRewardsClaimed() && feature.AllRewardsClaimed()) feature.FinishEarly();
  } else if (feature.CalculateTimeStamps()) {
    feature.State = FeatureState::Disabled;
  } else {
    // Without this the runtime data would hold back the next round's record, as
    // `WaitForClaimDoNotCompensate` is the one end type let through unsettled.
    if (feature.EndType == FeatureEndType::GiveRewardsAutomatically) feature.SetFinishProcessed(true);
    feature.SetState(FeatureState::Finished);
  }
}

// For the feature.

void FeatureHandler::AddPoints(std::int32_t points, AddWaiting addWaiting) {
  std::int32_t& total = FeatureRuntimeData.FeatureEntity->Points;
  total = ChangedAmount(total, points);
  if (addWaiting == AddWaiting::Yes) AddWaitingPoints(points);
  SaveManager::SaveFeatureEntity(FeatureRuntimeData.FeatureEntity);
}

void FeatureHandler::AddWaitingPoints(std::int32_t points) { FeatureRuntimeData.WaitingPoints += points; }

// Points that wait for home stay as they are.
void FeatureHandler::ResetPoints() {
  FeatureRuntimeData.FeatureEntity->Points = 0;
  SaveManager::SaveFeatureEntity(FeatureRuntimeData.FeatureEntity);
}

void FeatureHandler::SetAllEarnedRewardsClaimed() {
  FeatureEntity& round = *FeatureRuntimeData.FeatureEntity;
  if (round.AreEarnedRewardsClaimed()) return;
  // Earned 0, 1, 2 with 0 claimed ends as 0, 1, 2 claimed. No index may be added twice, as
  // `AllRewardsClaimed` compares the number of claims with the number of rewards.
  for (const std::int32_t earned : round.EarnedRewardIndexes) {
    if (!std::ranges::count(round.ClaimedRewardIndexes, earned)) round.ClaimedRewardIndexes.push_back(earned);
  }
  SaveManager::SaveFeatureEntity(FeatureRuntimeData.FeatureEntity);
}

void FeatureHandler::OpenPopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                               const std::function<void(BasePopup&)>& callback) {
  CombinedPopupManager::GetInstance()->OpenFeaturePopup(popupTemplate, opening, callback);
}

std::string FeatureHandler::GetPopupName(FeaturePopupTypeEnum type) const {
  const auto& content = FeatureRuntimeData.GetContent();
  return JoinText(content ? content->FeatureName : "", "_", FeaturePopupType::GetPopupType(type));
}

}  // namespace quillon
