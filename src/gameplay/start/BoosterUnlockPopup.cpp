/*
 * Introduces boosters that the player has unlocked but not yet been shown, and gives one of each
 * as a present. `FindNewBooster` picks the next one, which is then shown directly or put into the
 * popup queue. It stays new until the claim marks it in `TutorialEntity`, so a popup that is never
 * claimed can come again. `NoteKnownBoosters` runs its work once per player record, to keep
 * boosters that are already familiar from being introduced.
 */
#include "gameplay/start/BoosterUnlockPopup.h"

#include "app/Localizer.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "framework/core/InputBlock.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "program/GameController.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

/// The player may have hurried past it, and used it long since.
template <class Data, class Type>
static std::shared_ptr<BoosterData> FindNew(const std::vector<Asset<Data>>& boosters, Type Data::* type) {
  const Game& game = PlayedGame();
  for (const Asset<Data>& booster : boosters) {
    // Reaching the level is enough: a booster with unlock level 5 is found at level 5. The first
    // match in list order wins.
    const bool isUnlocked = game.UserEntity->Level >= booster->GetUnlockLevel();
    if (isUnlocked && !game.TutorialEntity->Introduced((*booster).*type)) return booster.Shared();
  }
  return nullptr;
}

std::shared_ptr<BoosterData> BoosterUnlockPopup::FindNewBooster() {
  const BoosterController& all = *PlayedGame().BoosterController;
  // Boosters for use in a level come first; those for its start get their turn when none of these
  // is new.
  const auto inLevel = FindNew(all.GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType);
  return inLevel ? inLevel : FindNew(all.PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType);
}

void BoosterUnlockPopup::NoteKnownBoosters() {
  const Game& game = PlayedGame();
  TutorialEntity& lessons = *game.TutorialEntity;
  // The flag is set and its old value tested in one step, so a second call leaves at once and
  // saves nothing.
  if (std::exchange(lessons.RemembersNewBoosters, true)) return;
  const auto& boosters = game.BoosterController->GameplayBoosterDataList;
  // `begin` is the lowest unlock level among the boosters already introduced, or the player's
  // level if that is lower or none was. At level 12, with one introduced that unlocks at 8, it is
  // 8.
  std::int32_t begin = game.UserEntity->Level;
  for (const auto& booster : boosters) {
    if (lessons.Introduced(booster->GameplayBoosterType)) begin = std::min(begin, booster->GetUnlockLevel());
  }
  for (const auto& booster : boosters) {
    const GameplayBoosterType type = booster->GameplayBoosterType;
    // Fewer than the starting amount means that some were spent.
    const bool wasUsed = game.BoosterEntity->GetGameplayBoosterCount(type) < BoosterEntity::StartAmount(type);
    // `wasUsed` adds 0 or 1. With `begin` at 8, unlock levels up to 7 count as known, and level 8
    // does too if the booster was used. Later ones stay new.
    if (booster->GetUnlockLevel() < begin + wasUsed) lessons.IntroductionClaimed(type);
  }
  SaveManager::SaveTutorialEntity();
}

void CombinedPopupManager::ShowBoosterUnlockPopup(const std::shared_ptr<BoosterData>& boosterData) {
  // `Initialize` gives input back when the popup opens; as none opens here, this has to do it.
  if (IsPopupOfTypeActive<BoosterUnlockPopup>()) return GiveInputBack();
  Show<BoosterUnlockPopup>({.DisableBackground = true}, boosterData);
}

void CombinedPopupManager::AddBoosterUnlockPopup(const std::shared_ptr<BoosterData>& boosterData) {
  constexpr std::int32_t beforeAllOthers = 0;
  auto* popup = Template<BoosterUnlockPopup>();
  if (!popup || IsPopupOfTypeActive<BoosterUnlockPopup>()) return;  // it is new until it is claimed
  // The lambda shares ownership of the data, as it may run much later, and looks up the manager
  // only then, since there may be none by that time.
  const auto open = [boosterData] {
    if (CombinedPopupManager* popups = GetInstance()) popups->ShowBoosterUnlockPopup(boosterData);
  };
  AutoPopupManager& queue = *PlayedGame().AutoPopupManager;
  // It joins under the rule that is active now, at position 0.
  queue.InsertPopupToQueue(queue.GetActiveRule(), *popup, beforeAllOthers, open, /*checkPrevious=*/false);
}

std::string BoosterUnlockPopup::GetBoosterName() const {
  // Reports have known them by these names since their first pictures.
  constexpr const char* inLevel[] = {"magnet", "ufo", "lightbulb", "fan"};
  // The number of the type is the index into the four names. A number of 4 or more, or no type at
  // all, gives an empty name.
  if (preType_) return *preType_ == PreBoosterType::Vacuum ? "vacuum" : "joker";
  return gameplayType_ && std::size_t(*gameplayType_) < std::size(inLevel) ? inLevel[std::size_t(*gameplayType_)] : "";
}

void BoosterUnlockPopup::Initialize(const std::shared_ptr<BoosterData>& boosterData) {
  // Done first, so that input returns even if there is no model and the method leaves early.
  GiveInputBack();
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const VeskBoosterItemModel* model = nullptr;
  // The class of the data decides which type is set, and `ClickActionClaim` later goes by that.
  // Null data fails both casts: no type, no picture and no texts.
  if (const auto* inLevel = dynamic_cast<const GameplayBoosterData*>(boosterData.get())) {
    gameplayType_ = inLevel->GameplayBoosterType;
    BoosterImage->Sprite = GameplayBoosterSprites.At(*gameplayType_);
    if (economy) model = economy->BoosterConfig.GetBoosterModel(*gameplayType_);
  } else if (const auto* before = dynamic_cast<const PreGameBoosterData*>(boosterData.get())) {
    preType_ = before->PreBoosterType;
    BoosterImage->Sprite = PreBoosterSprites.At(*preType_);
    if (economy) model = economy->BoosterConfig.GetBoosterModel(*preType_);
  }
  // Without a config or a model the picture and the type are already set, so the booster can still
  // be claimed; only the texts stay as they were.
  if (!model) return;
  BoosterNameText->SetKey(model->BoosterNameKey);
  BoosterDescriptionText->SetKey(model->BoosterDescriptionKey);
}

void BoosterUnlockPopup::SetUpSample() {
  Initialize(PlayedGame().BoosterController->GetBoosterData(GameplayBoosterType::Hint));
}

template <class Type>
static void ClaimIntroducedBooster(const Game& game, Type type) {
  // Marked as introduced before it is given, so `FindNewBooster` passes over it from here on.
  game.TutorialEntity->IntroductionClaimed(type);
  GiveToPlayer(type, 1, "tutorial");
}

void BoosterUnlockPopup::ClickActionClaim() {
  const Game& game = PlayedGame();
  if (gameplayType_) ClaimIntroducedBooster(game, *gameplayType_);
  if (preType_) {
    const auto* unlimited = game.TimedBoosterEntity->GetTimedBoosterEntity(*preType_);
    // Unlimited time that is still waiting is added before the single booster is given.
    if (unlimited && unlimited->WaitingTimeMs > 0)
      game.TimedBoosterEntity->AddWaitingTimeToBoosterEntity(unlimited->Type);
    ClaimIntroducedBooster(game, *preType_);
  }
  ClosePopupClickNoTutorial(true);
  const auto goOn = [] {
    // A tutorial goes first; the next popup in the queue is asked for only if none starts.
    if (!GameController::CheckForTutorial()) PlayedGame().AutoPopupManager->IsNextPopupOpened();
  };
  // `goOn` is handed over as a callback, so that the reward animation decides when play goes on.
  game.RewardAnimationController->AnimateWaitingRewards(goOn, /*customPosition=*/7);
}

}  // namespace quillon
