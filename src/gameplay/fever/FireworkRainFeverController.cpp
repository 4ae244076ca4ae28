/*
 * Runs the score panel of the firework competition and the fireworks on some slots of the tray.
 * Once the panel has slid in, slots are chosen and each gets a spot; a match that fires some of
 * them adds their points. The order of the chosen slots ties everything together: index i means
 * the same firework in slots_ and in FireworkRainSpots, and is worth i + 1 points. disabled_ stops
 * placing and scoring when there is no competition or its time is up.
 */
#include "gameplay/fever/FireworkRainFeverController.h"

#include "competitions/firework/FireworkRainAssetHolder.h"
#include "competitions/firework/FireworkRainController.h"
#include "competitions/firework/FireworkRainSpot.h"
#include "config/RemoteValues.h"
#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Instantiate.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "gameplay/level/SavedBoard.h"

namespace quillon {

static const FeatureHandler* Competition() { return FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain); }

static const FeatureContent* CompetitionContent() {
  return Competition() ? Competition()->FeatureRuntimeData.GetContent().get() : nullptr;
}

std::shared_ptr<const FireworkRainAssetHolder> FireworkRainFeverController::FindAssets() {
  return FireworkRainAssetHolder::Of(CompetitionContent());
}

void FireworkRainFeverController::Initialize(bool initializedBySave, bool isDailyChallenge) {
  GameplayFeverController::Initialize(initializedBySave, isDailyChallenge);
  disabled_ = false;
  // Reset sets disabled_ again, so that nothing is placed or scored without a competition.
  if (!Competition()) return Reset(-1, false, false);
  if (const auto assets = FindAssets()) {
    Background->Sprite = assets->GameplayContainer;
    Currency->Sprite = assets->GameplayCurrency;
  }
}

/// The panel comes from the right.
void FireworkRainFeverController::Reset(float, bool initializedBySave, bool isDailyChallenge) {
  GameplayFeverController::Reset(1.5f, initializedBySave, isDailyChallenge);
  disabled_ = true;
  // The spots are emptied and hidden but kept, and the next board uses them again.
  for (const auto& spot : FireworkRainSpots) {
    spot->ClearSpawnedFireworks();
    spot->Owner().SetActive(false);
  }
}

void FireworkRainFeverController::KeepScore(GameplayStateEntity::StateEntity& board) const {
  board.Fireworks = currentScore_;
  // Saved beside the score, so that ResetCurrentScore can tell whether it belongs to the
  // competition that runs when the board is loaded.
  board.CompetitionStartSeconds = Competition()->FeatureRuntimeData.CompetitionStartSeconds();
}

/// What was collected for one competition is worth nothing in the next.
void FireworkRainFeverController::ResetCurrentScore(bool initializedBySave, bool isDailyChallenge) {
  currentScore_ = 0;
  // The score stays 0 for a new board, a daily challenge or when no competition is there.
  if (!initializedBySave || isDailyChallenge || !Competition()) return;
  const GameplayStateEntity::StateEntity& board = SavedBoard(/*isDailyChallenge=*/false);
  const bool isSameCompetition =
      board.CompetitionStartSeconds == Competition()->FeatureRuntimeData.CompetitionStartSeconds();
  if (isSameCompetition) currentScore_ = board.Fireworks;
}

// The fireworks take their places when the panel is there.

void FireworkRainFeverController::AnimateScoreParent() {
  SlideIn(0.3f, Ease::OutQuad).OnCompleted([this] { InitializeCollectionArea(); }, this);
}

void FireworkRainFeverController::AddPointPositions(const std::vector<Vec3>& positions) {
  GameplayFeverController::AddPointPositions(positions);
  // Before any slots are chosen this moves nothing; the spots then get their positions in
  // InitializeCollectionArea.
  for (std::size_t i = 0; i < FireworkRainSpots.size() && i < slots_.All().size(); i++) {
    const auto slot = std::size_t(slots_.All()[i]);
    if (slot < positions.size()) FireworkRainSpots[i]->Place().SetPosition(positions[slot]);
  }
}

void FireworkRainFeverController::InitializeCollectionArea() {
  const Game& game = PlayedGame();
  const auto assets = FindAssets();
  const auto config = Remote<FireworkRainVeskConfig>();
  // Asked again here because the board may have been reset, or the time run out, while the panel
  // was sliding in.
  if (disabled_ || !assets || !config) return;
  PlacePanel();
  slots_.Choose(game.UserEntity->Level, config->SpawnLocations, Random::Shared());
  // The positions include the extra slot even while it is closed. With 8 positions and the slot
  // closed this is 7, so slot 6 is the last. With no positions it would wrap around, but then the
  // loop skips every slot before reading it.
  const std::size_t slotCount = pointPositions_.size() - !plusOne_;
  for (std::size_t i = 0; i < slots_.All().size(); i++) {
    const auto slot = std::size_t(slots_.All()[i]);
    if (slot >= pointPositions_.size()) continue;  // the list comes from outside
    while (FireworkRainSpots.size() <= i) FireworkRainSpots.push_back(Instantiate(*FireworkRainSpot, &Owner()));
    // The loop above fills up to i instead of adding just one, so that spot i still belongs to
    // chosen slot i after a slot was skipped.
    FireworkRainSpots[i]->Owner().SetActive(true);
    FireworkRainSpots[i]->Initialize({.Count = std::int32_t(i) + 1,
                                      .Position = pointPositions_[slot],
                                      .Scale = plusOne_ ? game.GameData->PlusOneModifier : 1,
                                      .IsLast = slot + 1 == slotCount},
                                     *assets);
  }
}

/// Those above tiles step aside while the tray warns.
void FireworkRainFeverController::ScaleAnim(int tilesInTray, bool hide) {
  for (std::size_t i = 0; i < FireworkRainSpots.size() && i < slots_.All().size(); i++) {
    // With 5 tiles in the tray and hide set, those on slots 0 to 4 get true and the rest false;
    // without hide all get false.
    FireworkRainSpots[i]->SetAlpha(hide && slots_.All()[i] < tilesInTray);
  }
}

// Points.

void FireworkRainFeverController::OnEvent(GameplayEvents::TilesMatched e) {
  if (!active_ || disabled_) return;
  std::int32_t points = 0;
  for (std::size_t i : slots_.FiredBy(e.FirstIndex)) {
    if (i < FireworkRainSpots.size()) FireworkRainSpots[i]->SpawnFirework();
    // If the fireworks at indices 0 and 2 fire, this makes 1 + 3 = 4 points, the numbers their
    // spots were given as Count.
    points += std::int32_t(i) + 1;
  }
  if (points > 0) AddScore(points);
}

/// What would be collected after the hour counts for nothing, and so there is nothing to collect any more.
void FireworkRainFeverController::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!active_ || disabled_ || !FireworkRainController::IsTimeUp()) return;
  // Set first, so that the next tick doesn't send the panel off again and later matches add
  // nothing.
  disabled_ = true;
  Leave(0.5f);
}

void FireworkRainFeverController::AddPoints(std::int32_t points) const {
  if (FireworkRainController::IsStarted() && !disabled_ && Competition()) FireworkRainController::AddPoints(points);
}

std::string FireworkRainFeverController::GetScore() const {
  const FeatureContent* content = CompetitionContent();
  const std::string name = content ? content->FeatureNameAbbreviation : "";
  // A score of 12 reads FR_12 when the content is absent or has no abbreviation.
  return JoinText(name.empty() ? "FR" : name, "_", currentScore_);
}

}  // namespace quillon
