/*
 * Presents a newly unlocked booster and hands over one of it when the player claims. Initialize
 * notes which of the two kinds it is, and that note decides both the name and what
 * ClickActionClaim gives. The claim puts the booster on the waiting list, closes the popup and
 * then animates that list; only after that does a tutorial or the next queued popup get its turn.
 */
#include "popups/level/BoosterUnlockPopup.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "events/CoreEvents.h"
#include "events/FirebaseEvents.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

std::string BoosterUnlockPopup::GetBoosterName() const {
  // Indexed by the number of the GameplayBoosterType, so the order must match that enum. The cast
  // to size_t turns a negative number into a huge one, which fails the range check and gives an
  // empty name.
  constexpr const char* inLevel[] = {"magnet", "ufo", "lightbulb", "fan"};
  if (preType_) return *preType_ == PreBoosterType::Vacuum ? "vacuum" : "joker";
  return gameplayType_ && std::size_t(*gameplayType_) < std::size(inLevel) ? inLevel[std::size_t(*gameplayType_)] : "";
}

void BoosterUnlockPopup::Initialize(const std::shared_ptr<BoosterData>& boosterData) {
  EventBus<CoreEvents::InputStateChange>::Raise({});
  const auto economy = VeskClient::GetFeatureValue<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig);
  const VeskBoosterItemModel* model = nullptr;
  if (const auto* inLevel = dynamic_cast<const GameplayBoosterData*>(boosterData.get())) {
    gameplayType_ = inLevel->GameplayBoosterType;
    BoosterImage->Sprite = GameplayBoosterSprites.At(*gameplayType_);
    if (economy) model = economy->BoosterConfig.GetBoosterModel(*gameplayType_);
  } else if (const auto* before = dynamic_cast<const PreGameBoosterData*>(boosterData.get())) {
    preType_ = before->PreBoosterType;
    BoosterImage->Sprite = PreBoosterSprites.At(*preType_);
    if (economy) model = economy->BoosterConfig.GetBoosterModel(*preType_);
  }
  // Without an economy config or a model the texts stay as they are, but type and picture are set
  // already, so the booster can still be claimed.
  if (!model) return;
  BoosterNameText->SetKey(model->BoosterNameKey);
  BoosterDescriptionText->SetKey(model->BoosterDescriptionKey);
}

void BoosterUnlockPopup::SetUpSample() {
  Initialize(GameController::Instance()->BoosterController->GetBoosterData(GameplayBoosterType::Hint));
}

template <class Type>
static void ClaimIntroducedBooster(const GameController& game, Type type) {
  game.TutorialEntity->IntroductionClaimed(type);
  game.RewardAnimationController->AddBoosterToWaitingAnimationList(type, 1);
  EventBus<FirebaseEvents::BoosterGet>::Raise(
      {.Type = std::is_same_v<Type, PreBoosterType>, .Id = std::int32_t(type), .Amount = 1, .Trigger = "tutorial"});
}

void BoosterUnlockPopup::ClickActionClaim() {
  const GameController* game = GameController::Instance();
  if (!game || !game->TutorialEntity || !game->TimedBoosterEntity) return;
  if (gameplayType_) ClaimIntroducedBooster(*game, *gameplayType_);
  if (preType_) {
    const auto* unlimited = game->TimedBoosterEntity->GetTimedBoosterEntity(*preType_);
    // Time that waits for this booster is added on top of the single one claimed below; with none
    // waiting, this step is skipped.
    if (unlimited && unlimited->WaitingTimeMs > 0)
      game->TimedBoosterEntity->AddWaitingTimeToBoosterEntity(unlimited->Type);
    ClaimIntroducedBooster(*game, *preType_);
  }
  ClosePopupClickNoTutorial(true);
  // Captures nothing of the popup, which has been told to close before this runs.
  const auto goOn = [] {
    if (!GameController::CheckForTutorial()) GameController::Instance()->AutoPopupManager->IsNextPopupOpened();
  };
  game->RewardAnimationController->AnimateWaitingRewards(goOn, /*customPosition=*/7);
}

}  // namespace quillon
