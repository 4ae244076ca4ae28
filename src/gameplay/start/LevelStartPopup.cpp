/*
 * Fills the popup from the loaded level, keeps the chosen pre-boosters in step with their
 * switches, and leads into the level or home. Initialize has to come first, as it sets restart_
 * and continue_, by which playing and closing pick their way out. The choice itself lives in
 * ActivePreBoosterTypes of the loaded data; the player, the tutorial and unlimited time all change
 * it through SetPreBooster, and closing without playing empties it.
 */
#include "gameplay/start/LevelStartPopup.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "app/Localizer.h"
#include "competitions/firework/FireworkRainController.h"
#include "competitions/firework/FireworkRainSubOffer.h"
#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/assets/Motions.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/levels/LevelCreateData.h"
#include "data/levels/LevelKinds.h"
#include "data/persistence/SaveManager.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/core/EnumNames.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/GameScreenType.h"
#include "events/kinds/Sounds.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/boosters/PreBooster.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

void CommonPopupManager::ShowLevelStartPopup(bool restart, bool nextLevel, bool crush) {
  Show<LevelStartPopup>({.DisableBackground = true, .CrushPopups = crush}, restart, nextLevel);
}

void CommonPopupManager::OnEvent(MetaEvents::OpenLevelStartPopup e) {
  ShowLevelStartPopup(e.Restart, e.NextLevel, e.Crush);
}

static SaveManager::LoadData& LoadedLevel() { return PlayedGame().SaveManager->LoadedData; }

// Its look.

void LevelStartPopup::Initialize(bool restart, bool nextLevel) {
  restart_ = restart;
  continue_ = nextLevel;
  Game& game = PlayedGame();
  const std::shared_ptr<LevelCreateData> level = LoadedLevel().LevelCreateData;
  // The base version just closes it. The override here would lead home, as restart_ or continue_
  // may already be set.
  if (!level || !level->LevelData) return BasePopup::ClosePopupClick(true);
  if (LevelStartLadderPopup->Initialize()) SlideLadderIn();
  // Has to come before SetUpPreBoosters, which may put the tutorial's gift into this list.
  LoadedLevel().ActivePreBoosterTypes.clear();

  const LevelType type = level->LevelData->Type;
  SetLevelTypeUI(type);
  PlayText->SetKey(restart ? "key_restart" : "key_play");
  RestartParent->SetActive(restart);
  SetStars(restart ? 0 : IsFullTileRush(type) ? 3 : level->GetStarCount());
  LevelText->SetContent(Localizer::GetLocalizedString("key_level_numbered", std::to_string(game.UserEntity->Level)));
  if (game.ActiveSeason && game.ActiveSeason->ActiveSeasonContent)
    SeasonTag->Sprite = game.ActiveSeason->ActiveSeasonContent->PopupSeasonIcon;
  // A type without a switch ends the setup here, since SetUpPreBoosters uses what SwitchOf returns
  // without asking for null.
  if (!SetPreBoosterCounts()) return;
  SetUpPreBoosters(type);

  if (!restart_ && !continue_) return SpawnSubOffers();
  // From here on it stands between two plays. ProcessPlay and GoHome both take back
  // DoNotTransitionHomeUIElements, so a new way out has to do so as well.
  SetPreventCrush(true);
  game.DoNotTransitionHomeUIElements = true;
  game.SkipChecksOnEntityLoad(false);
  SetBypass(true);
}

void LevelStartPopup::SetUpSample() {
  if (!LoadedLevel().LevelCreateData) {
    auto level = std::make_shared<LevelCreateData>();
    level->LevelData.emplace().Type = LevelData::LevelType::FullTileRushHard;
    LoadedLevel().LevelCreateData = level;
  }
  Initialize(/*restart=*/false, /*nextLevel=*/false);
  // Step 5 lies between the checkpoints 3 and 7, so the sample shows diamonds 4 to 7 with the
  // first two filled, and a reward of 250 coins.
  const LadderOfFameData ladder{
      .Checkpoints = {{.Step = 3},
                      {.Step = 7, .RewardType = RewardType::COIN, .CurrencyRewards = {{CurrencyType::Coin, 250}}}}};
  const auto now = std::int64_t(Game::CurrentTime());
  const LadderOfFameEntity climbed{.Active = true,
                                   .CurrentStartDateMs = now,
                                   .CurrentEndDateMs = now + 2 * UtilsDate::OneDayInMilliSeconds,
                                   .CurrentLadderStep = 5};
  LevelStartLadderPopup->ShowLadder(std::make_shared<LadderOfFameEntity>(climbed),
                                    std::make_shared<LadderOfFameData>(ladder));
}

void LevelStartPopup::SlideLadderIn() {
  constexpr float way = 200, room = 150;
  Object& ladder = LevelStartLadderPopup->Owner();
  // Read before the ladder is moved 200 down, because the transition needs the resting height as
  // its Default.
  const Vec2 rest = ladder.Place().AnchoredPosition();
  ladder.Place().SetAnchoredPosition(rest - Vec2{0, way});
  const float duration = Animations().MetaUIElementTransitionDuration / 2;
  AnimationHelper::SetUIElementTransitionOnY(
      ladder, {.Duration = duration, .Default = rest.y, .Multiplier = -1, .Ease = Ease::InQuad});
  SubParent->Place().SetAnchoredPosition(SubParent->Place().AnchoredPosition() + Vec2{0, room});
}

void LevelStartPopup::SetLevelTypeUI(LevelData::LevelType type) {
  if (type == LevelType::TimeAttack) return SetTagActive(true);
  const bool isHard = IsHard(type);
  // Other kinds keep the look and the season tag they came with. Below this line a level that
  // isn't hard is super hard.
  if (!isHard && !IsSuperHard(type)) return;
  SetTagActive(false);
  MultiplierText->SetContent(isHard ? "x2" : "x3");
  for (const Ref<Text>& text : {SelectBoosterText, FailText})
    text->SetColor(isHard ? HardColorCode : SuperHardColorCode);
  const Look& look = isHard ? Hard : SuperHard;
  HeaderBackground->Sprite = look.Header;
  MiddleBackground->Sprite = look.Middle;
  PopupBackground->Sprite = look.Popup;
  for (const Ref<Image>& star : StarImages) star->Sprite = look.Star;
}

void LevelStartPopup::SetTagActive(bool timeAttack) {
  Tag->Owner().SetActive(true);
  Tag->Sprite = timeAttack ? TileRushTagSprite : CoinTagSprite;
  CoinTagParts->SetActive(!timeAttack);
  TileRushTagParts->SetActive(timeAttack);
  SeasonTag->Owner().SetActive(false);
}

// One star stands alone in the middle, 1.3 times as large and 30 lower. Two leave the middle out:
// the outer ones grow as much, stand upright and move 60 towards each other. With three all keep
// their places, and with none all are hidden.
void LevelStartPopup::SetStars(std::int32_t count) {
  constexpr float larger = 1.3f;
  Transform& middle = StarImages[1]->Place();
  StarImages[1]->Owner().SetActive(count == 1 || count >= 3);
  if (count == 1) {
    middle.SetLocalScale(larger);
    middle.SetAnchoredPosition({0, middle.AnchoredPosition().y - 30});
  }
  for (const auto& [star, inwards] : {std::pair(StarImages[0], 60.f), std::pair(StarImages[2], -60.f)}) {
    star->Owner().SetActive(count >= 2);
    if (count != 2) continue;
    star->Place().SetLocalScale(larger);
    star->Place().SetLocalRotation({});
    star->Place().SetAnchoredPosition(star->Place().AnchoredPosition() + Vec2{inwards, 0});
  }
}

void LevelStartPopup::SpawnSubOffers() {
  if (MorvelBase::IsMeta() && FireworkRainController::CanShowSubOffer()) {
    SubOfferView->AddSubOffer(*FireworkRainSubOffer, [](BaseSubOffer& strip) {
      dynamic_cast<quillon::FireworkRainSubOffer&>(strip).Initialize();
    });
  }
  SubOfferView->Initialize();
}

void LevelStartPopup::ClickActionInfo() { CombinedPopupManager::OpenLadderOfFameInfoPopup(); }

void LevelStartPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t ladderLesson = 26;
  TutorialHelper::LowerAfterLesson(Owner(), e.Index == ladderLesson ? *InfoButton : Owner());
}

// Boosters.

PreBooster* LevelStartPopup::SwitchOf(PreBoosterType type) const {
  std::vector<PreBooster*> switches;
  PreBoosterList->GetAllInChildren(switches);
  const auto found = std::ranges::find(switches, type, &PreBooster::Type);
  return found == switches.end() ? nullptr : *found;
}

bool LevelStartPopup::SetPreBoosterCounts() {
  BoosterEntity& stock = *PlayedGame().BoosterEntity;
  for (PreBoosterType type : EnumValues<PreBoosterType>()) {
    // A type without a record gets one with the default count. TogglePreBooster needs a record:
    // without it a click is only logged and never leads to the pre-booster popup.
    if (!std::ranges::count(stock.PreBoosterEntities, type, &BoosterEntity::PreBoosterEntity::PreBoosterType))
      stock.PreBoosterEntities.push_back({.PreBoosterType = type});
    if (!SwitchOf(type)) return false;
    SwitchOf(type)->SetQuantity(stock.GetPreBoosterCount(type));
  }
  SaveManager::SaveBoosterEntity();
  return true;
}

/// The first of them is a gift on the level that brings it.
void LevelStartPopup::SetUpPreBoosters(LevelData::LevelType type) {
  const Game& game = PlayedGame();
  for (PreBoosterType booster : EnumValues<PreBoosterType>()) SwitchOf(booster)->Initialize(type);
  // A second loop, because the return at the gift would otherwise leave the switches after it
  // uninitialized. If several types unlock at this level, only the first in the order of the enum
  // is given.
  for (PreBoosterType booster : EnumValues<PreBoosterType>()) {
    if (game.BoosterController->GetBoosterData(booster)->GetUnlockLevel() == game.UserEntity->Level)
      return SetPreBooster(*SwitchOf(booster), ChosenBy::Tutorial);
  }
}

void LevelStartPopup::SetPreBooster(PreBooster& preBooster, ChosenBy by) {
  std::vector<PreBoosterType>& active = LoadedLevel().ActivePreBoosterTypes;
  // Removed first in any case, so a type stands in the list once at most, however often it is
  // chosen.
  std::erase(active, preBooster.Type);
  if (by != ChosenBy::Nobody) active.push_back(preBooster.Type);
  // These flags remember who chose, for CheckTimedBoosters: with UnlimitedTime both ManuallyUsed
  // and TutorialLock are false, so it may switch the booster off when the time is over.
  preBooster.ManuallyUsed = by == ChosenBy::Player;
  preBooster.SetBorder(by != ChosenBy::Nobody, by != ChosenBy::UnlimitedTime);
  preBooster.TutorialLock = by == ChosenBy::Tutorial;
}

void LevelStartPopup::TogglePreBooster(PreBoosterType type) {
  const Game& game = PlayedGame();
  const auto* unlimited = game.TimedBoosterEntity->GetTimedBoosterEntity(type);
  PreBooster* button = SwitchOf(type);
  if (!unlimited || unlimited->Active || !button) return;
  if (std::ranges::count(LoadedLevel().ActivePreBoosterTypes, type)) {
    SetPreBooster(*button, ChosenBy::Nobody);
  } else if (!std::ranges::count(game.BoosterEntity->PreBoosterEntities, type,
                                 &BoosterEntity::PreBoosterEntity::PreBoosterType)) {
    LogManager::Log("Cannot use pregame booster.");
  } else if (game.BoosterEntity->GetPreBoosterCount(type) >= 1) {
    SetPreBooster(*button, ChosenBy::Player);
  } else {
    // With none in stock the choice waits for the popup. A PreBoosterPurchaseSuccess calls this
    // method again, and once the count is 1 or more the booster is switched on as the player's
    // choice.
    CommonPopupManager::ShowPreBoosterPopupStatic(type, restart_);
  }
}

void LevelStartPopup::CheckTimedBoosters() {
  const auto& timed = PlayedGame().TimedBoosterEntity;
  if (!timed) return;
  for (const TimedBoosterEntity::TimedBoosterData& booster : timed->TimedBoosterList) {
    PreBooster* button = SwitchOf(PreBoosterType(booster.Type));
    if (!button) return;
    // Runs on each step, so it acts only where the switch disagrees with the time. A booster that
    // the player had switched on before its unlimited time began keeps ManuallyUsed, and therefore
    // stays on when that time ends.
    if (booster.Active && !button->Active) SetPreBooster(*button, ChosenBy::UnlimitedTime);
    if (!booster.Active && button->Active && !button->ManuallyUsed && !button->TutorialLock)
      SetPreBooster(*button, ChosenBy::Nobody);
  }
}

// Into the level, or home.

void LevelStartPopup::SetBypass(bool bypass) {
  PlayButton->SetBypass(bypass);
  CloseButton->Owner().Get<MorvelButton>()->SetBypass(bypass);
}

void LevelStartPopup::PlayClicked() {
  // At home a click is dropped until the pool and the level are ready. Elsewhere it counts at
  // once, unless the popup is already on its way home.
  if (!isLeaving_ && (!MorvelBase::IsMeta() || *Game::PoolAndLevelInitialized)) ProcessPlay();
}

void LevelStartPopup::ProcessPlay() {
  SetBypass(false);
  PlaySound(Sounds::LevelStart);
  if (!restart_ && !continue_) {
    // As the play button of home does it. Loading the scene anew would forget the boosters.
    ClosePopupClickNoTutorial(true);
    return EventBus<MetaEvents::StartGameplay>::Raise(
        {.Level = PlayedGame().UserEntity->GetLoopLevel(), .LevelEnterFromFeature = FeatureID::None});
  }
  PlayedGame().DoNotTransitionHomeUIElements = false;
  // The base version, since the override would clear the chosen boosters and go home instead of
  // into the level.
  BasePopup::ClosePopupClick(true);
  if (restart_) {
    EventBus<GameplayEvents::RestartLevel>::Raise({});
  } else {
    EventBus<CommonEvents::DataLoaded>::Raise({.Continue = true});
  }
}

void LevelStartPopup::ClosePopupClick(bool checkMute) {
  if (isLeaving_) return;
  LoadedLevel().ActivePreBoosterTypes.clear();  // or the next level would take what was never confirmed
  if (restart_ || continue_) {
    GoHome();
  } else {
    BasePopup::ClosePopupClick(checkMute);
  }
}

/// Nothing in this game raises it.
void LevelStartPopup::OnEvent(MetaEvents::CloseLevelStartPopup) {
  if (MorvelBase::IsMeta()) ClosePopupClick(true);
}

Task<> LevelStartPopup::GoHome() {
  // Set before the first wait, or a second click could start the level or another way home.
  isLeaving_ = true;
  InputBlock block;
  co_await Until([] { return MorvelBase::IsHomeReady() || PlayedGame().FeaturesInitializedOnMeta; }).Under(LifeToken());
  PlayedGame().DoNotTransitionHomeUIElements = false;
  ClosePopupClickNoTutorial(true);
  // Already at home, the block ends here. Otherwise it is handed on, so that input stays blocked
  // while the scenes change.
  if (MorvelBase::IsMeta()) co_return block.Release();
  block.HandOver();  // to home
  CombinedSceneController::Instance()->SwitchToMeta(continue_ ? GameScreenType::LevelWin : GameScreenType::Main);
}

}  // namespace quillon
