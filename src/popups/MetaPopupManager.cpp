/*
 * Opens the popups of home on the episode data that `MetaDataInitialized` leaves in `metaData_`.
 * Events of the tutorial and the season pass lead to the same openers as direct calls. Several
 * openers also move the tutorial on, by blocking, highlighting or completing a step, so they have
 * to run in step with its controller. The request for a rating is different: it is queued to open
 * by itself later.
 */
#include "popups/MetaPopupManager.h"

#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/assets/GameData.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/ui/Canvas.h"
#include "home/edit/CharacterEdit.h"
#include "home/episodes/NewCharacterPopup.h"
#include "home/episodes/RevealPopup.h"
#include "home/tasks/MetaTaskPopup.h"
#include "home/tasks/StarPopup.h"
#include "popups/level/NewLevelPopup.h"
#include "popups/profile/AreYouSurePopup.h"
#include "popups/profile/NamePopup.h"
#include "popups/profile/ProfilePopup.h"
#include "popups/settings/MetaQuitPopup.h"
#include "popups/settings/MetaSettingsPopup.h"
#include "popups/settings/RateUsPopup.h"
#include "popups/settings/RateUsRule.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/chests/LevelChestPopups.h"
#include "seasonpass/popups/SeasonPassInfoPopups.h"
#include "seasonpass/track/SeasonPassMainPopupCustom.h"

namespace quillon {

// Home and its characters.

void MetaPopupManager::OpenMetaTaskPopup(bool reveal) {
  EventBus<MetaEvents::OpenMetaTaskPopup>::Raise({});
  if (!IsTutorialActive()) {
    Show<MetaTaskPopup>({}, metaData_, reveal);
    return;
  }
  // The step is read now and kept by value, since this runs only when the popup has arrived and
  // the tutorial may have moved on. The manager may be gone by then too, hence the check of
  // `self`. Step 3 gets no highlight, but the input state changes for it all the same.
  const auto arrived = [self = Ref(this), step = TutorialController->ActiveStep->Index] {
    if (self && !self->ActivePopups().empty() && step != 3)
      TutorialHelper::Highlight(self->ActivePopups().back()->Owner());
    EventBus<CoreEvents::InputStateChange>::Raise({.Tutorial = true});
  };
  MetaTaskPopup* popup = Show<MetaTaskPopup>({.CrushPopups = true, .TweenCallback = arrived}, metaData_, reveal);
  if (!popup) return;
  // Blocks input while the popup moves in; `arrived` raises the tutorial's input state afterwards.
  // This comes after the null check because without a popup no callback would follow the block.
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true, .Prioritized = true});
  popup->DisableBackButton = true;
}

void MetaPopupManager::OnEvent(CommonEvents::InitializeTutorial e) {
  // Step 3 begins with the task popup itself, so starting that step opens it. The tutorial has to
  // be active by then for the guided branch to be taken.
  if (e.StepData->Index == 3) OpenMetaTaskPopup(false);
}

void MetaPopupManager::ShowStarPopup(bool insufficient) {
  if (TutorialController) TutorialController->SetBlockForStep(4, true);
  Show<StarPopup>({.CrushPopups = true}, insufficient);
}

void MetaPopupManager::ShowReveal(const Reveal& reveal) {
  Show<RevealPopup>({.DisableBackground = true, .Alpha = 0}, reveal);
}
void MetaPopupManager::OpenNewCharacterPopup(bool finished) { Show<NewCharacterPopup>({}, metaData_, finished); }
void MetaPopupManager::OpenNewLevelPopup() { Show<NewLevelPopup>(); }

void MetaPopupManager::OpenCharacterEdit(std::int32_t metaLevel) { CharacterEdit::Open(metaData_, metaLevel); }

// Settings and the player.

void MetaPopupManager::OpenMetaSettingsPopup() { MetaSettingsPopup::Open(*this); }

void MetaPopupManager::OpenMetaQuitPopup() {
  // Asking to quit makes sense only at home; in any other scene the call does nothing.
  if (MorvelBase::IsMeta()) Show<MetaQuitPopup>();
}

void MetaPopupManager::ShowProfilePopup() { Show<ProfilePopup>({.DisableBackground = true}); }
void MetaPopupManager::ShowAreYouSurePopup() { Show<AreYouSurePopup>({.DisableBackground = true}); }

void MetaPopupManager::ShowNamePopup(bool forceComplete40, bool forceComplete41) {
  const GameController* game = GameController::Instance();
  // Without the tutorial's records the popup doesn't open at all, even if neither step is to be
  // counted as done.
  if (!game || !game->TutorialEntity) return;
  if (forceComplete40) game->TutorialEntity->AddCompletedTutorialStep(-1, 40);
  if (forceComplete41) game->TutorialEntity->AddCompletedTutorialStep(-1, 41);
  Show<NamePopup>({.DisableBackground = true});
}

bool MetaPopupManager::CheckRateUsPopup() {
  const ReviewEntity* reviews = PlayerReviews();
  const GameController* game = GameController::Instance();
  const auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  // `&&` stops at the first thing that is absent, so `game` and `config` can be used without
  // checks once this has passed.
  const bool isReady = reviews && game && game->UserEntity && config;
  if (!isReady || !Run::Current().Platform().IsNetworkReachable || IsTutorialActive()) return false;
  const RateUs kind = DecideRateUs(game->UserEntity->Level, game->GameData->RateUsLevels, *reviews);
  if (kind == RateUs::Never) return false;
  // This only queues the popup; its action depends on the kind that was decided. `true` therefore
  // means that the request was handed over, not that the player sees it. As earlier openings are
  // checked, it isn't taken again after opening by itself in this run.
  config->InsertFeatureAutoPopup(*Template<RateUsPopup>(), RateUsAction(kind), /*checkPrevious=*/true, "");
  return true;
}

// Features.

void MetaPopupManager::OpenLevelChestInfoPopup() { Show<LevelChestInfoPopup>({}, "level_chest"); }

void MetaPopupManager::OpenFeverInfoPopup() {
  // Being static, this goes through whichever manager is current. The layout name picks the look,
  // so one popup class serves both this and the balloon.
  PopupManager::Instance()->ShowLayout<LevelChestInfoPopup>("FeverInfoPopup", {}, "bubble");
}

void MetaPopupManager::OpenFeverBalloonInfoPopup() {
  PopupManager::Instance()->ShowLayout<LevelChestInfoPopup>("FeverBalloonInfoPopup", {}, "balloon");
}

void MetaPopupManager::ShowSeasonPassMainPopup(const std::shared_ptr<ActiveSeason>& activeSeason) {
  ShowLayout<SeasonPassMainPopupCustom>("SeasonPassMainPopup", {.DisableBackground = true, .Alpha = 0}, activeSeason);
}

void MetaPopupManager::ShowSeasonPassInfoPopup(const std::shared_ptr<ActiveSeason>& activeSeason) {
  constexpr std::int32_t infoLesson = 38;
  // Opening the info is what the lesson waits for, so a running one is completed first, as if the
  // player had tapped the feature. Other lessons are left alone.
  if (TutorialController && TutorialController->IsRunning(infoLesson))
    TutorialController->ActiveStep->CompleteStep(/*setFinished=*/true, TutorialFinishTrigger::FEATURE_TAP);
  Show<SeasonPassInfoPopup>({.Alpha = 0.9f}, activeSeason);
}

void MetaPopupManager::OnEvent(MetaEvents::OpenSeasonPassPopup e) {
  if (MorvelBase::IsGameplay()) return;
  // A second request for the main popup is dropped while one is open. `IsMain` wins over `IsInfo`:
  // with both set only the main popup is considered, and with neither nothing opens.
  if (e.IsMain && !FindPopup<SeasonPassMainPopupCustom>()) ShowSeasonPassMainPopup(e.ActiveSeason);
  if (!e.IsMain && e.IsInfo) ShowSeasonPassInfoPopup(e.ActiveSeason);
}

}  // namespace quillon
