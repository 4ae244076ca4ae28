/*
 * The parts of the screen are brought in or out one after another by a single sequence that serves
 * both directions. On the way in, waiting popups come first, then the tiles appear layer by layer,
 * and each finished tile counts down initializationAnimations_, which Initialize has set. When the
 * count reaches zero the level is marked as started and PhaseStart gives input back, offers a
 * level gift and begins the tutorial or the fever score.
 */
#include <numeric>

#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/records/RewardMechanicEntity.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/GameplayPopupManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayTopView.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/AutoPopupManager.h"
#include "popups/tutorial/GameplayTutorialController.h"

// How a level comes in and goes out.
namespace quillon {

// On quit the same steps run with isQuit set, and the sequence ends once the bottom view has left.
// What follows that return belongs to the way in.
Task<> GameplayScene::AnimationSequence(bool isQuit) {
  if (isQuit) MorvelBase::IsAnimating(true);
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  const bool opensSplash = !isQuit && intro_;
  LogManager::Log("Play: Will open splash: ", opensSplash ? "True" : "False");
  if (opensSplash) {
    co_await Seconds(1.8f);
    EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  }
  co_await Seconds(0.2f);
  if (GameplayTopView) GameplayTopView->AnimateButton(0.3f, 0.05f, isQuit);
  co_await Seconds(0.2f);
  TileCollectionArea->Animate(0.3f, isQuit);
  if (GameplayTopView) GameplayTopView->AnimateLevelText(0.3f, 0.95f, isQuit);
  co_await Seconds(0.1f);

  AutoPopupManager& popups = *GameController::Instance()->AutoPopupManager;
  popups.SetActiveRule(AutoPopupOpenRule::OpenBeforeCurrencyHoldTile);
  if (isQuit) {
    for (const TileList* tiles : {&tilesInPlay_, &heldTiles_}) {
      for (const Ref<TileItem>& tile : *tiles) tile->Owner().SetActive(false);
    }
    TileCollectionArea->InitAnimatePlusOne(0.3f, true);
    if (GameplayBottomView) co_await GameplayBottomView->Animate(0.3f, 0.05f, 0, true);
    co_return;
  }

  const std::vector<float> durations = CalculateTileAnimDuration();
  const float total = std::accumulate(durations.begin(), durations.end(), 0.f);
  Task<> boosters;
  if (GameplayBottomView) boosters = GameplayBottomView->Animate(0.3f, 0.05f, total, false);
  // Popups come before the tiles. The last one to close lets them appear.
  auto showTiles = [self = Ref(this), board = board_.Get(), durations] {
    // Popups can stay open for long, so the scene may be gone or the board replaced by the time
    // this is called.
    if (!self || board.IsCancelled()) return;
    AutoPopupManager& queue = *GameController::Instance()->AutoPopupManager;
    queue.SetActiveRule(AutoPopupOpenRule::OpenBeforeTokensAllowTile);
    // The rule has just changed, so the queue is asked again for popups that belong to the new
    // moment.
    queue.IsNextPopupOpened();
    EventBus<CoreEvents::InputStateChange>::Raise({.Block = true, .Prioritized = true});
    self->TileAnimationRoutine(durations).Under(board);
  };
  const bool isPopupOpen = co_await popups.IsNextPopupOpened(showTiles);
  // Input was blocked at the start; a player facing a popup must be able to answer it.
  if (isPopupOpen) EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
  // Without a bottom view this task was never started, and there is nothing to wait for.
  if (boosters.IsRunning()) co_await boosters;
  TileCollectionArea->InitAnimatePlusOne(0.3f, false);
}

/// By layer, from the lowest. Empty ones take no time.
std::vector<float> GameplayScene::CalculateTileAnimDuration() const {
  const Curve curve{InitialTileAnimCurve};
  std::vector<float> durations;
  int filled = 0;
  for (std::int32_t layer = 1; layer <= TileGenerator->GetLayerCount(); layer++) {
    const TileList* tiles = TileGenerator->GetTileItemsOfLayer(layer);
    // The curve is read by the number of filled layers so far, not by the layer number. With
    // layers 1 and 3 filled and 2 empty, the result is curve.At(0), 0, curve.At(1/9).
    durations.push_back(tiles && !tiles->empty() ? curve.At(float(filled++) / 9) : 0);
  }
  return durations;
}

Task<> GameplayScene::TileAnimationRoutine(std::vector<float> durations) {
  for (std::size_t i = 0; i < durations.size(); i++) {
    // Index 0 holds the duration of layer 1, so the two differ by one throughout.
    const TileList* tiles = TileGenerator->GetTileItemsOfLayer(std::int32_t(i) + 1);
    if (!tiles || tiles->empty()) continue;
    for (const Ref<TileItem>& tile : *tiles) tile->InitialAnimation(durations[i]);
    co_await Seconds(durations[i]);
  }
  for (const Ref<TileItem>& tile : heldTiles_) tile->InitialAnimation(durations.empty() ? 0.15f : durations[0]);
  for (const Ref<TileItem>& tile : tilesInPlay_) tile->InitialMaskAnimation(0.5f);
  MorvelBase::IsAnimating(false);
}

void GameplayScene::OnEvent(GameplayEvents::TileInitAnimationComplete) {
  // Three tiles take the count from 3 to 2, to 1, to 0, and the third event goes on. Testing for
  // zero first keeps a stray event from pushing the count below it.
  if (initializationAnimations_ == 0 || --initializationAnimations_ > 0 || *IsStarted) return;
  // Set by TakeLevel for a timed booster or by InitializeTray for a restored slot; the slot waits
  // until the tiles have arrived.
  if (plusOneActive_) ProcessPlusOne();
  SetIsStarted().Under(board_.Get());
}

/// By the next frame, the tiles know what covers them.
Task<> GameplayScene::SetIsStarted() {
  co_await NextFrame();
  *IsStarted = true;
  PhaseStart();
}

void GameplayScene::PhaseStart() {
  EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
  GameController& game = *GameController::Instance();
  CombinedPopupManager* popups = GameplayPopupManager::GetInstance();
  const std::int32_t level = (*CurrentLevelData)->LevelData->Level;
  const auto gifts = VeskClient::GetFeatureValue<VeskLevelGiftConfig>(Features::KeyLevelGiftConfig);
  if (gifts && popups && !std::ranges::count(game.RewardMechanicEntity->ClaimedLevelGifts, level)) {
    const auto gift = std::ranges::find(gifts->GiftList, level, &GiftModel::Level);
    // This pointer shares ownership of the whole config while pointing at one gift inside it, so
    // the gift stays valid as long as the popup holds it.
    if (gift != gifts->GiftList.end()) popups->ShowLevelGift(std::shared_ptr<const GiftModel>(gifts, &*gift));
  }
  if (level_.IsRestored) FailIfTrayIsFull().Under(board_.Get());

  // Later phases get their input back and the checks above, but not the opening of a level.
  if ((*CurrentLevelData)->CurrentPhase != 1) return;
  if (!intro_) {
    TileCollectionArea->AnimateFeverScoreParent(true, FeverType::Balloon);
  } else if (game.TutorialEntity && popups) {
    GameplayTutorialController::ProcessTutorial(game, *popups);
  }
}

/// A board may have been left with a full tray; nothing else would end it.
Task<> GameplayScene::FailIfTrayIsFull() {
  // A gift or another popup may be open from PhaseStart, and the result popup should not land on
  // top of it.
  co_await Until([] { return !PopupManager::IsAnyPopupActive(); });
  if (IsTrayFull()) ProcessLevelFail(ResultType::CapacityExceed);
}

}  // namespace quillon
