/*
 * Puts the episode's character on the stage, dresses it by the tasks that are done, and moves it
 * between rooms. A character comes from the downloader's cache, from freshly loaded content or,
 * for a visit, from a handle of its own, and each way ends in InitializeFromTemplate. A task is
 * bought, played and shown as a new look before ReturnHome brings the interface back. Until a
 * character is there CurrentCharacterItem is empty, and the handlers that need one do nothing. For
 * the reveal the whole object is lent to a popup and put back when that closes.
 */
#include "home/character/SkeletonCharacterController.h"

#include <algorithm>

#include "app/content/CharacterContent.h"
#include "app/content/ContentDownloader.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "home/character/SkeletonCharacterItemController.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/RevealPopup.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {
namespace {

Content<CharacterContent> LoadCharacter(std::int32_t level) {
  return Run::Current().ContentPacks().Load<CharacterContent>(ContentDownloader::CharacterLabel(level));
}

/// None as long as it hasn't come.
const Object* TemplateOf(const Content<CharacterContent>& content) {
  return content.Status() == ContentStatus::Succeeded ? content.Result()->Template() : nullptr;
}

/// With a scale of 0 for a room that has none.
MetaEditSetting SettingOf(MetaEditType room) {
  const std::vector<MetaEditSetting>& settings = PlayedGame().GameData->MetaEditSettings;
  auto setting = std::ranges::find(settings, room, &MetaEditSetting::Type);
  return setting == settings.end() ? MetaEditSetting() : *setting;
}

}  // namespace

void SkeletonCharacterController::OnCreated() {
  MorvelSubscriber::OnCreated();
  // The resting position stays what the layout says, and each room's offset is added to it afresh,
  // so offsets don't pile up. The adjusted one is where the character belongs in the current room.
  restingPosition_ = adjustedPosition_ = Place().AnchoredPosition();
  const float scale = PlayedGame().GameData->MetaCharacterScale;
  *defaultScale_ = {scale, scale, scale};
  CharacterArea->Place().SetLocalScale(*defaultScale_);
}

void SkeletonCharacterController::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  // This handle belongs to the controller. Those of the player's own episodes are kept in the
  // downloader's cache.
  visitedCharacter_.Release();
}

void SkeletonCharacterController::Initialize(std::shared_ptr<MetaData> metaData, bool visit) {
  metaData_ = std::move(metaData);
  // Only the first call that isn't a visit sets the default, and later ones leave it alone.
  if (!visit && !*defaultPosition_) *defaultPosition_ = Vec3{restingPosition_.x, restingPosition_.y, 0};
}

// Coming in.

void SkeletonCharacterController::InitializeCharacter(std::int32_t charLevel, CharacterInitCallback callback,
                                                      bool visit) {
  charLevel_ = charLevel;
  while (!CharacterArea->Children().empty()) CharacterArea->Children().front()->Destroy();
  // While the next one loads, room changes and option clicks find nobody and are ignored.
  CurrentCharacterItem = {};
  if (visit) return LoadForVisit(charLevel, std::move(callback));

  // Gives up the characters of earlier episodes, relying on the cache being sorted by level. At
  // level 5 the entries 3 and 4 go, while 5 and 6 stay.
  auto& cache = Ref(ContentDownloader::Instance())->CachedMetaCharHandlers;
  while (!cache.empty() && cache.begin()->first < charLevel) cache.extract(cache.begin()).mapped().Release();
  // An entry can be there before its content has come. Then there is no template yet, and
  // LoadAsyncChar takes over.
  if (const Object* cached = cache.contains(charLevel) ? TemplateOf(cache.at(charLevel)) : nullptr) {
    LogManager::Log("Character of level ", charLevel, " is taken from the cache.");
    InitializeFromTemplate(*cached, callback, /*visit=*/false);
  } else {
    LoadAsyncChar(charLevel, std::move(callback));
  }
}

Task<> SkeletonCharacterController::LoadAsyncChar(std::int32_t charLevel, CharacterInitCallback callback) {
  Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  // A level past the end of the list has no character: nothing is loaded and the callback isn't
  // called.
  if (std::ssize(downloader->MetaCharacterTemplates) < charLevel) co_return;
  constexpr int mostTries = 3;
  // Loads up to three times, in the rounds 0, 1 and 2, and falls back in round 3. An entry that is
  // missing is created empty by the lookup and so counts as not loaded.
  for (int tries = 0; !TemplateOf(downloader->CachedMetaCharHandlers[charLevel]); tries++) {
    if (tries == mostTries) {
      // Home can't open without her, so the game's own template has to do.
      const std::string& name = downloader->MetaCharacterTemplates.at(std::size_t(charLevel) - 1);
      // The error has to be read before its entry is erased.
      LogManager::LogWarningAll(name, " can't be loaded: ", downloader->CachedMetaCharHandlers[charLevel].Error());
      downloader->CachedMetaCharHandlers.erase(charLevel);
      co_return InitializeFromTemplate(*Ref(Layouts::Find(name)), callback, /*visit=*/false);
    }
    // The old handle is released before the new one takes its place, or nobody could release it
    // any more.
    downloader->CachedMetaCharHandlers[charLevel].Release();
    // The wait keeps a handle of its own, since the cache can change meanwhile. If the content is
    // released elsewhere, it is no longer valid and the wait ends, too.
    Content<CharacterContent> content = downloader->CachedMetaCharHandlers[charLevel] = LoadCharacter(charLevel);
    // At least a frame passes between two tries, even if a load fails at once.
    co_await NextFrame().Under(LifeToken());
    co_await Until([content] { return content.IsDone() || !content.IsValid(); }).Under(LifeToken());
  }
  InitializeFromTemplate(*TemplateOf(downloader->CachedMetaCharHandlers[charLevel]), callback, /*visit=*/false);
  LogManager::Log("Character of level ", charLevel, " is initialized from content.");
}

void SkeletonCharacterController::LoadForVisit(std::int32_t charLevel, CharacterInitCallback callback) {
  // Only one visited character is kept at a time, and it doesn't enter the cache.
  visitedCharacter_.Release();
  visitedCharacter_ = LoadCharacter(charLevel);
  visitedCharacter_.WhenDone([self = Ref(*this), callback] {
    // The controller may be gone by the time the content comes. If loading failed, nobody appears
    // and the callback isn't called.
    const Object* original = self ? TemplateOf(self->visitedCharacter_) : nullptr;
    if (original) self->InitializeFromTemplate(*original, callback, /*visit=*/true);
  });
}

void SkeletonCharacterController::InitializeFromTemplate(const Object& original, const CharacterInitCallback& callback,
                                                         bool visit) {
  // Initialize may not have been called yet; then the game's own episodes serve.
  if (!metaData_) metaData_ = PlayedGame().MetaData;
  adjustedPosition_ = PositionIn(SettingOf(MetaEditType::Main));
  Place().SetAnchoredPosition(adjustedPosition_);

  CurrentCharacterItem = Instantiate(original, CharacterArea.Get()).Get<SkeletonCharacterItemController>();
  CurrentCharacterItem->Initialize(PlayedGame().MetaEntity, metaData_);
  // With nothing added or removed, this is what the completed tasks have made of the character.
  Dress({}, {});
  ArrangePosture(*PlayedGame().MetaEntity, visit, charLevel_);
  EventBus<MetaEvents::SetBackground>::Raise(
      {.BackgroundSprite = MainBackground(), .EditSetting = std::make_shared<MetaEditSetting>()});
  for (const auto& button : CurrentCharacterItem->EditButtons) button->SetMetaTaskItem(*metaData_, visit);
  // Called last, so that whoever waits finds the character dressed and its buttons priced. There
  // may be no visit data for the level.
  if (callback) callback(metaData_->GetVisitData(charLevel_));
}

// Rooms.

SpriteRef SkeletonCharacterController::MainBackground() const {
  // The person's own place comes first. Without one, a common background is chosen by the
  // character that is on the stage, so there has to be one already.
  auto person = metaData_->GetCharacterData(charLevel_);
  if (person && person->Place) return person->Place;
  auto holder = MainAssetHolder::GetMetaAssetHolder();
  return CurrentCharacterItem->IsMale ? holder->MaleBackground : holder->FemaleBackground;
}

Vec2 SkeletonCharacterController::PositionIn(const MetaEditSetting& room) const {
  auto person = metaData_->GetCharacterData(charLevel_);
  // For a resting height of -100, a room offset of 40 and a personal offset of 15 the character
  // stands at -45. Without data for the person the last part is 0.
  return restingPosition_ + Vec2{0, room.CharacterOffsetY + (person ? person->CameraOffsetY(room.Type) : 0)};
}

void SkeletonCharacterController::OnEvent(MetaEvents::ApplyEditSettings e) {
  // An event of a visit is meant for the controller that shows visits, so the player's own one
  // skips it.
  if ((e.Visit && !Visit) || isEditBlocked_ || !CurrentCharacterItem) return;
  const MetaEditSetting room = SettingOf(e.Home ? MetaEditType::Main : e.Type);
  // A scale of 0 means that the room has no setting. Applying it would make the character vanish.
  if (room.CharacterScale == 0) return;

  const Vec3 scale = *defaultScale_ * room.CharacterScale;
  adjustedPosition_ = PositionIn(room);
  // A zoom still under way would go on pulling towards the old room.
  Tweens::Kill(&Owner());
  if (e.Animated) {
    // Going from a scale of 1.2 to 1 is zooming out, from 1 to 1.2 zooming in. Equal scales count
    // as zooming in.
    const float duration = Place().LocalScale().x > scale.x ? room.ZoomOutDuration : room.ZoomInDuration;
    Tweens::Scale(&Owner(), scale, duration);
    Tween move = Tweens::AnchoredMove(&Owner(), adjustedPosition_, duration);
    // Home has to come back even if another zoom cuts this one short.
    if (e.AnimEnd) move.OnEnded(StartUITransition, this);
  } else {
    if (e.AnimEnd) StartUITransition();
    Place().SetLocalScale(scale);
    Place().SetAnchoredPosition(adjustedPosition_);
  }

  auto person = metaData_->GetCharacterData(charLevel_);
  // A task can zoom in on its room and still keep the main background. Otherwise the picture is
  // left empty, and MetaScene chooses the room's by the flags sent along.
  const bool isMainRoom = room.Type == MetaEditType::Main || e.AnimateOnMain;
  EventBus<MetaEvents::SetBackground>::Raise({.BackgroundSprite = isMainRoom ? MainBackground() : SpriteRef(),
                                              .Salon = room.Type == MetaEditType::Salon,
                                              .M = person && person->IsMale,
                                              .EditSetting = std::make_shared<MetaEditSetting>(room),
                                              .Animated = e.Animated,
                                              .Home = e.Home});
}

// Sends the character back to the main room by way of the event that also led it away. AnimEnd
// makes the handler bring the interface back when the move ends. Home keeps MetaScene from
// changing the room that is made over.
void SkeletonCharacterController::ReturnHome() {
  EventBus<MetaEvents::ResetEditScreen>::Raise({.Home = true});
  EventBus<MetaEvents::ApplyEditSettings>::Raise(
      {.Type = MetaEditType::Main, .Animated = true, .Home = true, .Visit = Visit, .AnimEnd = true});
}

// The progress is animated only in the callback of the transition, when the interface is there to
// show it.
void SkeletonCharacterController::StartUITransition() {
  EventBus<MetaEvents::SetUIElementTransition>::Raise(
      {.Callback = [] { EventBus<MetaEvents::SetEpisodeProgress>::Raise({.Animate = true}); }});
}

// Looks.

void SkeletonCharacterController::Dress(const SkinNames& added, const SkinNames& removed, bool withShadow) {
  // Both lists start from the completed tasks each time, and the arguments are added on top. So a
  // preview leaves nothing behind, and a call with empty lists undoes it.
  SkinNames on = metaData_->GetCompletedMetaTaskSkinsOfLevel(*PlayedGame().MetaEntity, charLevel_);
  SkinNames off = metaData_->GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(*PlayedGame().MetaEntity, charLevel_);
  AddSkins(on, added);
  AddSkins(off, removed);
  CurrentCharacterItem->UpdateCharUI(on, off, withShadow);
}

void SkeletonCharacterController::UpdateCharUI(const MetaTaskItemData& data, bool withShadow) {
  Dress(data.AnimationSkinListAddition, data.AnimationSkinListRemoval, withShadow);
}

// In the player's current episode the first open task decides the posture. With no open task the
// character is happy only if a new one is waiting, and otherwise stays as it is. On a visit to
// another episode it is happy.
void SkeletonCharacterController::ArrangePosture(const MetaEntity& entity, bool visit, std::int32_t charLevel) {
  if (!metaData_ || !metaData_->GetCharacterData(CurrentCharacterItem->Level)) return;
  if (!visit || charLevel == entity.MetaLevel) {
    const MetaTaskItems open = metaData_->GetActiveMetaTaskItems(entity);
    if (!open.empty()) return CurrentCharacterItem->UpdatePosture(open.front()->Posture);
    if (!entity.WaitingNewCharacter) return;
  }
  CurrentCharacterItem->UpdatePosture("Happy");
}

void SkeletonCharacterController::OnEvent(MetaEvents::MetaOptionClick e) {
  if (isEditBlocked_ || !CurrentCharacterItem) return;
  // The skins of the options that weren't chosen are taken off as well, or the looks tried before
  // would stay on. This is only a preview: nothing is bought.
  SkinNames removed = *e.PreRemovalSkins;
  AddSkins(removed, *e.UnselectedOptionSkins);
  Dress(*e.SelectedOptionSkins, removed);
  Object& person = CurrentCharacterItem->CharacterGraphic->Owner();
  // A second click during the punch doesn't start another, so quick clicks don't distort the
  // person further.
  if (!Tweens::IsTweening(person)) Tweens::PunchScale(person, {-0.03f, 0.045f, 0}, 0.35f, 1);
}

void SkeletonCharacterController::CancelOptionClicked() {
  if (isEditBlocked_) return;
  // The stars are announced as they are stored, and the character goes back to what its completed
  // tasks have made of it.
  EventBus<CommonEvents::StarUpdated>::Raise({.Stars = PlayedGame().MainCurrencyEntity->Stars});
  Dress({}, {});
}

// Tasks.

void SkeletonCharacterController::PlayAnimation(const std::shared_ptr<MetaTaskItem>& task) {
  // Bought before anything plays, with -1 as there is no option to choose. If that fails, nothing
  // changes on the stage.
  if (!BuyTask(*task, /*option=*/-1)) return;
  // The slot is hidden when the animation is over. For a task with options ApplyOptionClicked
  // leaves it visible.
  const bool isPlaying = PlayTaskAnimation(task, [this](SkeletonView& slot) {
    slot.Owner().SetActive(false);
    ReturnHome();
  });
  if (isPlaying) return;
  // A task without a usable animation is still finished: the new look appears at once and home
  // comes back.
  LogManager::LogWarning("The animation of task ", task->GetStringValue(), " is not set in its data.");
  ShowNewLook(*task);
  ReturnHome();
}

void SkeletonCharacterController::ApplyOptionClicked(const std::shared_ptr<MetaTaskItem>& task,
                                                     std::int32_t selectedOptionIndex) {
  if (isEditBlocked_) return;
  // The options are disabled only once the animation runs. Without one the look changes right away
  // and ReturnHome leaves the screen.
  if (BuyTask(*task, selectedOptionIndex) && PlayTaskAnimation(task, [this](SkeletonView&) { ReturnHome(); })) {
    return EventBus<MetaEvents::DisableOptions>::Raise({});
  }
  ShowNewLook(*task);
  ReturnHome();
}

bool SkeletonCharacterController::PlayTaskAnimation(const std::shared_ptr<MetaTaskItem>& task,
                                                    std::function<void(SkeletonView&)> done) {
  Ref<SkeletonView> slot = CurrentCharacterItem->GetAnimation(PresentationOf(*task).Animation);
  // Nothing has been touched up to here, so the callers can go on without an animation.
  if (!slot || !slot->HasAnimation(slot->Animation)) return false;

  InputBlock block(InputBlock::Prioritized);
  slot->Owner().SetActive(true);
  slot->TimeScale *= metaData_->AnimationTimeScale;
  // A negative time means that the new look waits for the end of the animation. From 0 on it
  // appears after that many milliseconds, while the animation still plays.
  const std::int32_t delay = PresentationOf(*task).GetAnimationSkinRemovalTime(metaData_->AnimationTimeScale);
  auto completed = [this, slot, task, delay, done = std::move(done)] {
    if (delay < 0) ShowNewLook(*task);
    done(*slot);
    slot->ClearTrack();
  };
  slot->Play(slot->Animation).OnCompleted(completed, this);
  if (delay >= 0) UpdateCharUIWithDelay(delay, task);
  // The animation outlasts this function, and so must the block. Otherwise the player could click
  // into the running task.
  block.HandOver();
  return true;
}

Task<> SkeletonCharacterController::UpdateCharUIWithDelay(std::int32_t milliseconds,
                                                          std::shared_ptr<MetaTaskItem> task) {
  // A time of 1500 waits 1.5 seconds, and 0 doesn't wait at all. The wait hangs on the character
  // and not on the controller, so it ends without a new look if another character takes the stage.
  if (milliseconds >= 1) co_await Seconds(milliseconds / 1000.0).Under(CurrentCharacterItem->LifeToken());
  ShowNewLook(*task);
}

// Shared by the ways a task can end: with its animation, after a delay, or without either. The
// posture is chosen anew, since the tasks that are open may have changed with the purchase.
void SkeletonCharacterController::ShowNewLook(const MetaTaskItem& task) {
  UpdateCharUI(PresentationOf(task));
  ArrangePosture(*PlayedGame().MetaEntity, /*visit=*/false, charLevel_);
  CurrentCharacterItem->BeGlad(*Thanks);
  PlaySound(Sounds::MetaTaskDone);
}

// The reveal.

void SkeletonCharacterController::OnEvent(MetaEvents::RevealTaskClicked) {
  if (Visit || !CurrentCharacterItem) return;
  // The main room is asked for before the place is noted and the photo prepared.
  EventBus<MetaEvents::SwitchEditRoom>::Raise({.Type = MetaEditType::Main});
  auto card = metaData_->GetVisitData(charLevel_);
  if (!card) return;
  // The popup receives this very object and not a copy, so its place among its siblings and its
  // anchors are noted for the way back.
  spot_ = {Owner().Parent(), Owner().SiblingIndex(), Place().AnchorMin(), Place().AnchorMax(), Place().SizeDelta()};

  // What the last task brings belongs in the photo, though it is only booked with the chest.
  auto last = metaData_->GetMetaTaskItem(charLevel_, EpisodeProgress::Now().Total);
  Reveal reveal{.CharacterParent = Owner(),
                .Offset1 = CurrentCharacterItem->RevealYOffset,
                .Offset2 = CurrentCharacterItem->PhotoYOffset,
                .ProfilePicture = card->ProfilePicture,
                .BeforePicture = card->BeforePicture,
                .Background = MainBackground()};
  // Dressed before the popup opens, so that the picture shows the finished look from the start.
  if (last) UpdateCharUI(PresentationOf(*last));
  Ref(CombinedPopupManager::GetInstance())->ShowReveal(reveal);
}

void SkeletonCharacterController::OnEvent(MetaEvents::RevealClosedSetCharacter) {
  // Taking the spot empties it. A second closing, or one without a reveal before it, finds no
  // parent and moves nothing.
  const Spot spot = std::exchange(spot_, {});
  if (!spot.Parent) return;
  // A tween that still runs would pull the character away from the place it gets here.
  Tweens::Kill(&Owner());
  // The parent comes first, because the sibling index counts among its children. Anchors precede
  // size and position, which are measured from them.
  Owner().SetParent(spot.Parent.Get());
  Owner().SetSiblingIndex(spot.SiblingIndex);
  Place().SetAnchors(spot.AnchorMin, spot.AnchorMax);
  Place().SetSizeDelta(spot.Size);
  // The room's position is used and not a noted one, so a change of room during the reveal still
  // counts.
  Place().SetAnchoredPosition(adjustedPosition_);
}

}  // namespace quillon
