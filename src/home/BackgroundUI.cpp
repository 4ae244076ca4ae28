/*
 * Switches between the picture of home and that of the board, and zooms the former.
 * ChangeBackground fades the board's picture in or out over home, and on the way to the board may
 * go on to slide a newly unlocked picture in. The news travels through game.UnlockedNewBackground:
 * the chest event sets it, ChooseGameplayBackground takes it. Zooms start from defaults_, which is
 * recorded when the home scene is set and so has to come first.
 */
#include "home/BackgroundUI.h"

#include "config/models/VeskBalanceConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/MetaEditSetting.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "framework/core/MorvelScene.h"
#include "framework/utils/UtilsScreen.h"

namespace quillon {

static const std::vector<std::string>& GameplayBackgrounds() {
  return MainAssetHolder::GetGameplayAssetHolder()->GameplayBackgroundSprites;
}

/// Keeps its picture if there is no such background.
static void ShowGameplayBackground(Image& image, std::int32_t index) {
  // The cast turns a negative index into a huge one, so one comparison refuses both ends.
  if (std::size_t(index) < GameplayBackgrounds().size())
    image.Sprite = SpriteRef(GameplayBackgrounds()[std::size_t(index)]);
}

// At home.

void BackgroundUI::OnEvent(CommonEvents::CurrentSceneSet e) {
  if (!e.CurrentScene || e.CurrentScene->IndexGetter() != SceneName::MetaScene) return;
  const Transform& place = MetaBackground->Place();
  *defaults_ = {.Position = place.AnchoredPosition(), .Scale = place.LocalScale()};
}

void BackgroundUI::SetBackgroundSettings(const MetaEditSetting& settings, bool animated) {
  if (settings.Type == MetaEditType::Unset) return;
  // Reckoned from the recorded place, not the present one, so repeated zooms don't add up.
  const Vec3 scale = defaults_->Scale * settings.BackgroundScale;
  const Vec2 position = defaults_->Position.Flat() + Vec2{0, settings.BackgroundOffsetY};
  Object& picture = MetaBackground->Owner();
  if (!animated) {
    picture.Place().SetLocalScale(scale);
    return picture.Place().SetAnchoredPosition(position);
  }
  const float duration = scale.x < picture.Place().LocalScale().x ? settings.ZoomOutDuration : settings.ZoomInDuration;
  Tweens::Scale(picture, scale, duration);
  Tweens::AnchoredMove(picture, position, duration);
}

void BackgroundUI::SetMetaBackground(SpriteRef sprite) {
  if (!sprite) return;
  MetaBackground->Sprite = sprite;
  UtilsScreen::SetAlpha(*MetaBackground, 1);
}

// Between home and the board.

bool BackgroundUI::ChooseGameplayBackground(bool fromMeta) {
  Game& game = PlayedGame();
  const UserEntity& player = *game.UserEntity;
  if (!fromMeta) return false;  // the one that is seen fades away
  if (player.UnlockedBackgrounds.empty()) {
    ShowGameplayBackground(*GameplayBackground, 0);
    return false;
  }
  // Must come before GameplayBackground gets its new picture, or the old one is lost. With more
  // than one unlocked, the number replaces the copy: ActiveBackground 3 shows 2 as the old and 3
  // as the new, while 0 gives 0 for both.
  BackgroundChangeSequenceImage->Sprite = GameplayBackground->Sprite;
  if (player.UnlockedBackgrounds.size() > 1)
    ShowGameplayBackground(*BackgroundChangeSequenceImage, std::max(player.ActiveBackground, 1) - 1);
  ShowGameplayBackground(*GameplayBackground, player.ActiveBackground);
  // Read and cleared at once, so the slide doesn't play again on the next way to the board.
  return std::exchange(game.UnlockedNewBackground, false);
}

/// Only the board's picture fades, in front of all of home. If home faded too, the person's parts would show through
/// each other.
Task<> BackgroundUI::ChangeBackground(bool fromMeta, float duration) {
  const bool isNew = ChooseGameplayBackground(fromMeta);
  const Ref<Image> board = isNew ? BackgroundChangeSequenceImage : GameplayBackground;
  const Ref<Canvas> veil = board->Owner().Get<Canvas>();
  veil->OverridesSorting = true;
  board->Owner().SetActive(true);
  UtilsScreen::SetAlpha(*board, fromMeta ? 0 : 1);
  ShowHome(true);
  co_await Tweens::Fade(board, fromMeta ? 1 : 0, duration);
  // The object may be destroyed during the wait, so nothing of it is touched before this check.
  if (IsObjectDestroyed()) co_return;
  veil->OverridesSorting = false;
  board->Owner().SetActive(fromMeta);
  ShowHome(!fromMeta);
  if (isNew) co_await StartBackgroundChangeSequence();
}

void BackgroundUI::ShowHome(bool isSeen) {
  MetaBackground->Owner().SetActive(isSeen);
  MetaForeground->Alpha = isSeen ? 1 : 0;
}

/// A landscape is drawn wider than most screens. Answers how far it can move to either side without showing an edge.
static float ShowAllOf(const Image& landscape) {
  const Vec2 room = landscape.Place().Size(), drawn = landscape.Sprite->Size;
  // The larger scale covers the room both ways. A 1500×2000 picture in a 1000×2000 room has scale
  // 1 and 500 to spare, so it can move 250 to either side.
  const float scale = std::max(room.x / drawn.x, room.y / drawn.y);
  const float beyond = drawn.x * scale - room.x;
  landscape.Place().SetSizeDelta({beyond, 0});
  return beyond / 2;
}

Task<> BackgroundUI::StartBackgroundChangeSequence() {
  co_await Seconds(startDelay).Under(LifeToken());
  const Ref<Object> fresh = GameplayBackground->Owner(), old = BackgroundChangeSequenceImage->Owner();
  const float restX = fresh->Place().AnchoredPosition().x;
  // The narrower spare margin limits both pictures. If one has none, `way` is 0 and they only
  // fade.
  const float way = std::min({1400.f, ShowAllOf(*GameplayBackground), ShowAllOf(*BackgroundChangeSequenceImage)});
  UtilsScreen::SetPosX(fresh->Place(), way);
  UtilsScreen::SetAlpha(*GameplayBackground, 0);
  fresh->SetActive(true);
  Backdrop->Sprite = GameplayBackground->Sprite;
  Backdrop->Owner().SetActive(true);

  Tweens::AnchoredMoveX(old, -way, moveDuration).Ease(Ease::OutSine);
  Tweens::Fade(BackgroundChangeSequenceImage, 0, moveDuration).Ease(Ease::OutSine);
  Tweens::AnchoredMoveX(fresh, restX, moveDuration).Delay(inBetweenDelay).Ease(Ease::OutSine);
  // This tween starts later than the old picture's by inBetweenDelay and ends together with the
  // new one's move, so waiting for it covers the others.
  co_await Tweens::Fade(GameplayBackground, 1, moveDuration).Delay(inBetweenDelay).Ease(Ease::InSine);
  if (IsObjectDestroyed()) co_return;

  UtilsScreen::SetPosX(old->Place(), restX);
  for (const Ref<Object>& landscape : {old, fresh}) landscape->Place().SetSizeDelta({});
  old->SetActive(false);
  Backdrop->Owner().SetActive(false);
}

// New ones.

std::int32_t BackgroundOfChest(const LevelChestModel& chest, std::int32_t level, std::int32_t backgrounds) {
  // Stored from 1, used from 0. Say the index is 3, Level 10 and Interval 5: level 10 gives 2,
  // levels 11 to 15 give 3, and 16 gives 4, which with four backgrounds wraps to 0. An Interval
  // below 1 means no repeat and avoids a division by zero.
  std::int64_t index = std::int64_t(chest.UnlockedBackgroundIndex) - 1;
  if (chest.Interval >= 1 && level > chest.Level)
    index += (std::int64_t(level) - chest.Level + chest.Interval - 1) / chest.Interval;
  return std::int32_t(backgrounds > 0 ? index % backgrounds : index);
}

void BackgroundUI::OnEvent(GameplayEvents::CheckBackgroundReward e) {
  if (!GameplayBackground) return;
  Game& game = PlayedGame();
  const std::int32_t index =
      BackgroundOfChest(*e.ChestReward, game.UserEntity->Level, std::int32_t(GameplayBackgrounds().size()));
  game.UnlockedNewBackground = game.UserEntity->UnlockBackground(index);
}

}  // namespace quillon
