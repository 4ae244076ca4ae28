/*
 * Moves and scales the character and the background between their home places and the salon's, in
 * step with how far the page is turned. It does nothing unless the salon is being made over and
 * has a setting. Each call computes from the defaults and not from the current place, so the same
 * share gives the same picture in either direction.
 */
#include "home/character/SalonZoom.h"

#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "home/BackgroundUI.h"
#include "home/MetaScene.h"
#include "home/character/SkeletonCharacterController.h"
#include "home/episodes/MetaData.h"

namespace quillon {
namespace {

// With a rise of 200, a scale of 1.5 and a share of 0.5 it ends 100 higher and 1.25 times as
// large.
void Place(Transform& place, const DefaultPlace& home, float rise, float scale, float share) {
  Vec3 position = home.Position + Vec3{0, rise * share, 0};
  if (place.HasRect()) {
    place.SetAnchoredPosition(position.Flat());
  } else {
    place.SetLocalPosition(position);
  }
  place.SetLocalScale(home.Scale * Lerp(1, scale, share));
}

}  // namespace

void ZoomToSalon(Object* character, Object* background, float share) {
  if (*MetaScene::CurrentEditType != MetaEditType::Salon) return;
  const Game& game = PlayedGame();
  const std::vector<MetaEditSetting>& settings = game.GameData->MetaEditSettings;
  auto setting = std::ranges::find(settings, MetaEditType::Salon, &MetaEditSetting::Type);
  if (setting == settings.end()) return;

  // Levels count from 1. Level 0 would wrap to a huge index, which the check of the size turns
  // away.
  auto episode = std::size_t(game.MetaEntity->MetaLevel - 1);
  if (character && episode < game.MetaData->MetaCharacterList.size()) {
    const MetaCharacterData& data = *game.MetaData->MetaCharacterList[episode];
    DefaultPlace home = SkeletonCharacterController::GetDefaults();
    home.Position.y += data.MainCameraOffsetY;
    // The home place already holds the main offset, so it is taken off again. With offsets of 10
    // at home and 25 in the salon and a setting of 30, the rise is 45 and the full height 55,
    // which is 30 + 25.
    float rise = setting->CharacterOffsetY + data.SalonCameraOffsetY - data.MainCameraOffsetY;
    Place(character->Place(), home, rise, setting->CharacterScale, share);
  }
  if (background) {
    Place(background->Place(), BackgroundUI::GetDefaults(), setting->BackgroundOffsetY, setting->BackgroundScale,
          share);
  }
}

}  // namespace quillon
