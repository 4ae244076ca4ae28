/*
 * Fills the popup that introduces an obstacle, and records the introduction once the popup is
 * destroyed. Initialize keeps the tile type, which GetName turns into a popup name through NameOf
 * and OnDestroyed reports as claimed, so it has to run before either of them.
 */
#include "gameplay/popups/ObstacleUnlockPopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/ObstacleData.h"
#include "data/records/TutorialEntity.h"
#include "events/GameplayEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/scenes/InputController.h"

namespace quillon {

// The sample's SeeThroughTileX2 makes GetName return "obstacle_unlock_ice"; a type without a case
// leaves the bare prefix.
std::string_view ObstacleUnlockPopup::NameOf(TileType type) {
  switch (type) {
    case TileType::SeeThroughTileX1:
      return "jelly";
    case TileType::SeeThroughTileX2:
      return "ice";
    case TileType::SeeThroughTileX3:
      return "glass";
    case TileType::MatteObstacleX1:
      return "grass";
    case TileType::MatteObstacleX2:
      return "crate";
    case TileType::FlippedObstacle:
      return "flipped";
    case TileType::TetheredTile:
      return "zipper";
    case TileType::MysteryTile:
      return "mystery";
    case TileType::CageSeeThroughTile:
      return "cage";
    case TileType::CageMatteTile:
      return "curtain";
    default:
      return "";
  }
}

void ObstacleUnlockPopup::Initialize(const std::shared_ptr<const ObstacleData>& obstacle) {
  type_ = obstacle->Type;
  NameText->SetContent(Localizer::GetLocalizedString(obstacle->NameKey));
  DescriptionText->SetContent(Localizer::GetLocalizedString(obstacle->DescriptionKey));
  // With no sprites the image keeps the one it already has.
  if (!obstacle->ObstacleSprites.empty()) ObstacleImage->Sprite = obstacle->ObstacleSprites.front();
  if (type_ == TileType::TetheredTile) {
    Tile1->Place().SetAnchoredPosition({94, 17});
    Tile1->Place().SetLocalScale(0.7f);
    // The picture and the particle share x = -133, so a change to one position has to be made to
    // the other as well.
    ObstacleImage->Place().SetAnchoredPosition({-133, 25});
    Particle->Place().SetAnchoredPosition({-133, 11});
    Particle->Place().SetLocalScale(-70);
    Tile2->SetActive(true);
  }
  InputController::BlockInputForDuration(0.5f);
}

void ObstacleUnlockPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  BlockInput(InputBlock::Prioritized);
  EventBus<GameplayEvents::ObstacleUnlockDismissed>::Raise({});
  // This hangs on destruction, not on a button, so it counts however the popup was closed. Without
  // a game nothing is recorded.
  if (const Game* game = Game::Instance()) game->TutorialEntity->IntroductionClaimed(type_);
}

void ObstacleUnlockPopup::SetUpSample() { Initialize(Assets::Find<ObstacleData>("SeeThroughTileX2")); }

}  // namespace quillon
