/*
 * Lays out the tray, shows the state of its extra slot, warns when room runs out and plays the
 * effects of matches. SetPositions fixes ratio, width and place, and from these
 * SetTileCollectionPositions derives targetScale_ and the eight entries of points_, which the
 * slots, the particles and the fevers share. Animate and the beats go by targetScale_, so the
 * layout has to come before them. Initialize sorts the fevers into active and idle ones; scores,
 * rewards and animations reach only the active. OnStep counts the tiles that stay in the tray and
 * starts the warning.
 */
#include "gameplay/board/GameplayCollectionArea.h"

#include "app/Feedback.h"
#include "competitions/firework/FireworkRainController.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Time.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/tween/Tweens.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/boosters/PlusOneBooster.h"
#include "gameplay/fever/GameplayFeverController.h"
#include "gameplay/scene/GameplayScene.h"
#include "services/MediationSDKController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayCollectionArea>();

namespace {

/// As the economy has the extra slot; none if it has not.
const VeskGameplayBoosterItemModel* ExtraSlot() {
  auto economy = VeskGeneralEconomyConfig::GetConfig();
  auto* model = economy ? economy->BoosterConfig.GetBoosterModel(GameplayBoosterType::PlusOne) : nullptr;
  return model && model->BoosterUseType != 0 ? model : nullptr;
}

void Show(const Ref<Object>& object, bool isShown) {
  if (object) object->SetActive(isShown);
}

}  // namespace

// The slots.

std::int32_t GameplayCollectionArea::GetCollectionCapacityWithBooster() const {
  return PlayedGame().GameData->TileCollectionAreaCapacity + IsPlusOneActive();
}

void GameplayCollectionArea::SetPositions(float ratio, float width) {
  ratio_ = ratio;
  width_ = width;
  bannerOffset_ = MediationSDKController::GetBannerOffset(true);
  // The place is worked out from the one kept in OnCreated, not from the present one, so repeated
  // calls don't add up the banner's offset.
  Place().SetPosition({defaultPosition_.x, defaultPosition_.y * ratio + bannerOffset_, 0});
  SetTileCollectionPositions();
}

void GameplayCollectionArea::SetTileCollectionPositions() {
  float scale = width_ / 7 * ratio_;
  targetScale_ = {scale, scale, 1};
  // All eight points are computed even when the tray shows seven slots; the eighth then lies one
  // step beyond the right end. An existing extra slot counts here whether or not it has been
  // opened.
  std::size_t count = PlusOneExist() ? 8 : 7;
  points_.resize(8);
  for (std::size_t i = 0; i < points_.size(); ++i) points_[i] = GetCollectionPosition(i);

  // The pictures are laid out at the tray's full size, though it may only be on its way there.
  Vec3 present = Place().LocalScale();
  Place().SetLocalScale(targetScale_);
  for (std::size_t i = 0; i < Slots.size(); ++i) {
    Slots[i]->SetActive(i < count);
    Slots[i]->Place().SetPosition(points_[i]);
    Slots[i]->Place().SetLocalScale(count == 8 ? PlayedGame().GameData->PlusOneModifier : 1);
  }
  for (std::size_t i = 0; i < MatchParticles.size(); ++i) MatchParticles[i]->Place().SetPosition(points_[i]);
  // Without this the tray would stand at full size before Animate has grown it.
  Place().SetLocalScale(present);

  for (auto& [type, fever] : activeFevers_) {
    fever->ClearPointPositions();
    fever->AddPointPositions(points_);
  }
}

// Slots are spaced evenly around the tray's middle. With seven, slot 0 lies 3 distances to the
// left, slot 3 in the middle and slot 6 at 3 to the right; with eight, slot 0 lies 3.5 to the left
// and none in the middle. The distance shrinks with the count, so eight slots take the width of
// seven. The tray's present position is read, so it must be moved before this is called.
Vec3 GameplayCollectionArea::GetCollectionPosition(std::size_t slot) const {
  float count = PlusOneExist() ? 8 : 7;
  float distance = PlayedGame().GameData->DistanceBetweenPoints * width_ / count / 0.8365412f * ratio_;
  Vec3 middle = Place().Position();
  return {middle.x + (float(slot) - (count - 1) / 2) * distance, middle.y + 0.1f * ratio_, 0};
}

// A level begins.

void GameplayCollectionArea::OnCreated() {
  MorvelSubscriber::OnCreated();
  // These must be read before the tray is scaled to 0, as OnEnabled does; ResetArea brings them
  // back later.
  defaultPosition_ = Place().Position();
  defaultScale_ = Place().LocalScale();
  points_.resize(8);
  auto assets = MainAssetHolder::GetGameplayAssetHolder();
  if (!assets) return;
  auto color = [](const Ref<ParticleSystem>& system, std::initializer_list<Color> colors) {
    if (!system) return;
    std::vector<ParticleSystem*> parts;
    system->Owner().GetAllInChildren(parts);
    for (std::size_t i = 0; i < std::min(parts.size(), colors.size()); ++i) parts[i]->Tint = colors.begin()[i];
  };
  for (const Ref<ParticleSystem>& system : MatchParticles) {
    color(system,
          {assets->MatchParticlePrimaryColor, assets->MatchParticleSecondaryColor, assets->MatchParticleTertiaryColor});
  }
  color(FinalMatchParticle, {assets->FinalMatchParticlePrimaryColor, assets->FinalMatchParticleSecondaryColor});
}

void GameplayCollectionArea::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  Place().SetLocalScale(0);  // it comes with the level
}

void GameplayCollectionArea::OnEvent(GameplayEvents::InitializeGameplay) { Place().SetLocalScale(0); }

void GameplayCollectionArea::Initialize(float width, bool phaseChange, bool isDailyChallenge, bool initializedBySave) {
  width_ = width;
  isDailyChallenge_ = isDailyChallenge;
  if (auto assets = MainAssetHolder::GetGameplayAssetHolder()) {
    bool isLong = PlusOneExist();
    Renderer->Sprite = isLong ? assets->CollectionAreaPlusOneMain : assets->CollectionAreaMain;
    BottomRenderer->Sprite = isLong ? assets->CollectionAreaPlusOneBottom : assets->CollectionAreaBottom;
  }
  SetPlusOneVisual();
  if (!phaseChange) {
    activeFevers_.clear();
    idleFevers_.clear();
    // The firework fever is active only while its event runs, and never in the daily challenge;
    // otherwise it goes to the idle ones, which are reset and hidden below.
    bool isStarted = FireworkRainController::IsStarted() && !FireworkRainController::IsTimeUp() && !isDailyChallenge;
    if (FireworkFeverController) AddFeverFeature(isStarted, FeverType::Firework, FireworkFeverController);
    for (auto& [type, fever] : activeFevers_) {
      fever->Owner().SetActive(true);
      fever->Initialize(initializedBySave, isDailyChallenge);
      fever->SetPlusOne(PlusOneExist());
      fever->AddPointPositions(points_);
    }
    for (auto& [type, fever] : idleFevers_) {
      fever->Reset(-1, false, isDailyChallenge);
      fever->Owner().SetActive(false);
    }
  }
  bannerOffset_ = MediationSDKController::GetBannerOffset(true);
}

void GameplayCollectionArea::ResetArea(bool changeScale) {
  // While the slot is opening, its closed picture is still shrinking. SetPlusOneVisual would hide
  // it at once, so the refresh is left to the end of that tween.
  if (!slotOpening_.IsActive()) SetPlusOneVisual();
  if (!changeScale) return;
  Place().SetPosition(defaultPosition_);
  Place().SetLocalScale(defaultScale_);
}

// The extra slot.

bool GameplayCollectionArea::PlusOneExist() { return ExtraSlot() != nullptr; }

// At most one of the three pictures shows. With an UnlockLevel of 10, a player at level 9 sees the
// lock, and from level 10 on the closed slot or, once the flag is set, the open one. Without a
// model all three are hidden.
void GameplayCollectionArea::SetPlusOneVisual() {
  Game& game = PlayedGame();
  const VeskGameplayBoosterItemModel* model = ExtraSlot();
  bool isLocked = model && game.UserEntity->Level < model->UnlockLevel;
  bool isOpen = model && !isLocked && IsPlusOneActive();
  if (PlusOneController) PlusOneController->Owner().SetActive(model);
  Show(PlusOneLocked, isLocked);
  Show(PlusOneDeactive, model && !isLocked && !isOpen);
  if (PlusOneActive) PlusOneActive->Owner().SetActive(isOpen);
  bool ownsOne = game.BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::PlusOne) > 0;
  for (std::size_t i = 0; i < PlusOneImages.size(); ++i) Show(PlusOneImages[i], ownsOne == (i == 0));
}

// Each mode keeps its own flag, so opening the slot in the daily challenge leaves normal levels
// alone. Opening is animated and refreshes the pictures when that ends; closing takes effect at
// once.
void GameplayCollectionArea::SetPlusOne(bool active) {
  (isDailyChallenge_ ? isPlusOneActiveDaily_ : isPlusOneActive_) = active;
  if (PlusOneController) PlusOneController->UpdateButton();
  if (active) return OpenExtraSlot();
  slotOpening_.Kill();
  if (PlusOneDeactive) PlusOneDeactive->Place().SetLocalScale(1);
  SetPlusOneVisual();
}

void GameplayCollectionArea::OpenExtraSlot() {
  if (PlusOneActivateParticle) {
    PlusOneActivateParticle->Place().SetPosition(points_.back());
    PlusOneActivateParticle->Restart();
  }
  if (PlusOneController) PlusOneController->SetPurchaseBadge(false);
  PlayHaptic(Haptic::PreBoosterUse);
  if (!PlusOneDeactive || !PlusOneActive) return;
  slotOpening_.Kill();
  slotOpening_ = Tweens::Scale(PlusOneDeactive, 0, 0.3f).Ease(Ease::InBack);
  slotOpening_.OnCompleted(
      [this] {
        // The closed picture is hidden first and only then gets its scale back, so that it doesn't
        // flash up again and is ready for the next time. The open one starts invisible and fades
        // in.
        SetPlusOneVisual();
        PlusOneDeactive->Place().SetLocalScale(1);
        PlusOneActive->Tint.a = 0;
        Tweens::Fade(PlusOneActive, 1, 0.4f).Ease(Ease::OutCubic);
      },
      this);
}

void GameplayCollectionArea::InitializePlusOne(GameplayEvents::LevelInitialized e) {
  if (PlusOneController) PlusOneController->OnEvent(e);
}

void GameplayCollectionArea::ClickExtraSlot() {
  if (PlusOneController) PlusOneController->ClickActionBooster();
}

void GameplayCollectionArea::InitAnimatePlusOne(float duration, bool isQuit) {
  if (PlusOneController) PlusOneController->AnimateBooster(duration, isQuit);
}

// Coming and going.

void GameplayCollectionArea::Animate(float duration, bool isQuit) {
  // Growing ends at targetScale_, so the layout must be done before. On leaving, the fevers are
  // hidden only when the tray has shrunk, which gives their own exit the same time.
  Tween growth = Tweens::Scale(&Owner(), isQuit ? Vec3{0, 0, 1} : targetScale_, duration);
  growth.Ease(isQuit ? Ease::InBack : Ease::OutBack);
  if (!isQuit) return;
  for (auto& [type, fever] : activeFevers_) fever->Leave(duration);
  growth.OnCompleted(
      [this] {
        for (auto& [type, fever] : activeFevers_) fever->Owner().SetActive(false);
      },
      this);
}

// Little room is left: the tray turns red and beats from time to time, until the player does something.

void GameplayCollectionArea::OnStep() {
  GameplayScene* scene = GameplayScene::Instance();
  if (*Game::GameStatus != Game::State::GAMEPLAY_ACTIVE || !scene) return;
  if (*GameplayBoosterMethods::BoosterAnimating) return;
  // A triple on its way out takes no room.
  const auto stays = [](const Ref<TileItem>& tile) { return !tile->PreMatching && !tile->Matching; };
  const auto held = std::ranges::count_if(scene->GetHeldTilesReference(), stays);
  // With a capacity of 7 and five tiles that stay, 2 places are free and the warning starts; with
  // the extra slot open it is 3, and it doesn't.
  bool isLow = GetCollectionCapacityWithBooster() - held < 3;
  if (isLow != isOnLowSpace_) SetLowSpace(isLow);
  if (!isLow) return;
  // Seconds add up only in steps that get this far, so the count stands still while a booster
  // animates or the game isn't active.
  lowSpaceSeconds_ += float(Time::Delta());
  if (lowSpaceSeconds_ > 2) Pulse();
}

// OnStep calls this only on a change, so the tints start once, and the first beat comes more than
// 2 seconds after the warning begins.
void GameplayCollectionArea::SetLowSpace(bool low) {
  isOnLowSpace_ = low;
  lowSpaceSeconds_ = 0;
  Tweens::Tint(Renderer, low ? LowSpaceColor : White, 0.25f);
  Tweens::Tint(BottomRenderer, low ? LowSpaceColor : White, 0.25f);
}

void GameplayCollectionArea::Pulse() {
  lowSpaceSeconds_ = 0;
  auto beat = [](Object& object, float share) {
    return Tweens::PunchScale(&object, Vec3{1, 1, 0} * share, 0.35f, 1).Loops(2);
  };
  pulse_ = beat(Owner(), 0.04f).OnEnded([this] { EndPulse(); }, this);
  // The tiles beat with their tray, unless they are on their way.
  const TileList& tray = GameplayScene::Instance()->GetHeldTilesReference();
  for (const Ref<TileItem>& tile : tray) {
    // This is asked again when the beat ends: a tile that has set off meanwhile must not be put
    // back to its resting scale.
    auto rests = [tile] { return !tile->AnimationHolder->Animating && !tile->PreMatching && !tile->Matching; };
    if (!rests()) continue;
    Tween pulse = beat(tile->Owner(), 0.04f * TileItem::CollectedScale());
    tilePulses_.push_back(pulse.OnEnded(
        [tile, rests] {
          if (rests()) tile->Place().SetLocalScale(TileItem::CollectedScale());
        },
        tile));
  }
  for (auto& [type, fever] : activeFevers_) fever->ScaleAnim(int(tray.size()), true);
}

void GameplayCollectionArea::EndPulse() {
  Place().SetLocalScale(targetScale_);
  // The list is emptied before the first tween is killed, so nothing that a kill sets off can
  // change it during the loop.
  for (const Tween& tile : std::exchange(tilePulses_, {})) tile.Kill();
  GameplayScene* scene = GameplayScene::Instance();
  const int count = scene ? int(scene->HeldTiles().size()) : 0;
  for (auto& [type, fever] : activeFevers_) fever->ScaleAnim(count, false);
}

void GameplayCollectionArea::ShowFull() {
  KillCollectionAreaAnim();
  Pulse();
  Sequence::Make().Append(Tweens::Fade(Halo, 1, 0.12f)).Append(Tweens::Fade(Halo, 0, 0.55f).Ease(Ease::InSine));
}

void GameplayCollectionArea::KillCollectionAreaAnim() {
  pulse_.Kill();
  lowSpaceSeconds_ = 0;
}

// Triples.

void GameplayCollectionArea::OnEvent(GameplayEvents::PlayMatchParticleNew e) {
  std::size_t slot = std::size_t(e.Index);
  if (e.Position != Vec3{}) {
    // A position overrides the index. Points rise in x, so the first one beyond x - 0.1 is the
    // slot at the position or the next to its right: with points 1 apart around 0, an x of 0.95
    // gives the limit 0.85 and the point at 1. If none is found, slot 0 is used.
    auto found = std::ranges::find_if(points_, [&](Vec3 point) { return point.x > e.Position.x - 0.1f; });
    slot = found == points_.end() ? 0 : std::size_t(found - points_.begin());
  }
  if (slot >= points_.size()) return;
  if (e.IsFinalMatch && FinalMatchParticle) {
    FinalMatchParticle->Place().SetPosition(points_[slot]);
    FinalMatchParticle->Restart();
  } else if (slot < MatchParticles.size()) {
    MatchParticles[slot]->Restart();
  }
}

// Fevers.

void GameplayCollectionArea::AddFeverFeature(bool isActive, FeverType type, Ref<GameplayFeverController> controller) {
  (isActive ? activeFevers_ : idleFevers_)[type] = controller;
}

template <class Call>
void GameplayCollectionArea::ForEachFever(bool all, FeverType type, const Call& call) {
  for (auto& [own, fever] : activeFevers_) {
    if (all || own == type) call(*fever);
  }
}

std::string GameplayCollectionArea::GetCurrentFeverScore(FeverType type) const {
  auto fever = activeFevers_.find(type);
  return fever == activeFevers_.end() ? "" : fever->second->GetScore();
}

void GameplayCollectionArea::AddEarnedFeverRewards(bool all, FeverType type) {
  ForEachFever(all, type, [](GameplayFeverController& fever) { fever.AddEarnedFeverRewards(); });
}

void GameplayCollectionArea::KeepFeverScores(GameplayStateEntity::StateEntity& board) const {
  for (const auto& [type, fever] : activeFevers_) fever->KeepScore(board);
}

void GameplayCollectionArea::AnimateFeverScoreParent(bool all, FeverType type) {
  ForEachFever(all, type, [](GameplayFeverController& fever) { fever.AnimateScoreParent(); });
}

// Its layer, and the banner below it.

void GameplayCollectionArea::SetSortingLayer(SortingLayer layer) {
  for (SpriteRenderer* part : {Renderer.Get(), BottomRenderer.Get()}) {
    if (auto* group = part->Owner().GetInParents<SortingGroup>()) group->Layer = layer;
  }
}

void GameplayCollectionArea::RestoreSortingLayer() { SetSortingLayer(SortingLayer::Worldspace); }

void GameplayCollectionArea::OnEvent(GameplayEvents::SetBoosterAnimationSorting e) {
  // The flag is needed at both ends: an end event without it would leave the tray raised to Popup.
  if (e.IncludeCollectionArea) SetSortingLayer(e.End ? SortingLayer::Worldspace : SortingLayer::Popup);
}

void GameplayCollectionArea::OnEvent(CommonEvents::BannerDestroyed e) {
  // The tray moves first because the slots' places are computed from its position.
  Place().SetPosition(Place().Position() - e.BannerOffsetVector);
  bannerOffset_ = 0;
  SetTileCollectionPositions();
  // Each tile moves itself; the tree in which taps look for them goes along.
  if (QuadNode* tree = QuadTreeManager::QuadNode()) tree->Move({0, -TileItem::WhenBannerGoes});
}

}  // namespace quillon
