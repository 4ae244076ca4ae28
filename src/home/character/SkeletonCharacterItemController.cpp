/*
 * Dresses and poses one skeleton person and moves the buttons of the tasks in and out.
 * `Initialize` stores the saved progress and the episode data, which both halves read; it changes
 * nothing on the stage itself. A look goes from `UpdateCharUI` through `BaseSkin` to `Wear`, while
 * postures are looped apart from it, so clothes and movement can change separately. The button
 * events end in `SetEditButtonState`, whose last call decides what is shown.
 */
#include "home/character/SkeletonCharacterItemController.h"

#include <algorithm>
#include <sstream>

#include "app/CombinedSceneController.h"
#include "data/records/MetaEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "framework/core/LogManager.h"
#include "framework/utils/StableSort.h"
#include "framework/widgets/MorvelButton.h"
#include "home/frame/LikeUI.h"

namespace quillon {
namespace {

// "a,b" gives two names and an empty text gives none. Blanks are kept, so "a, b" yields " b",
// which matches no skin called "b".
SkinNames SplitAtCommas(const std::string& names) {
  SkinNames skins;
  std::istringstream text(names);
  for (std::string name; std::getline(text, name, ',');) skins.push_back(name);
  return skins;
}

/// Of slots that follow each other as their names do.
Ref<SkeletonView> Pick(SkeletonAnimationName name, SkeletonAnimationName first,
                       std::initializer_list<Ref<SkeletonView>> slots) {
  // The distance from `first` is the index: with three slots, 0 to 2 find one, and anything before
  // or beyond gives an empty reference.
  const int index = int(name) - int(first);
  return index >= 0 && index < std::ssize(slots) ? slots.begin()[index] : Ref<SkeletonView>();
}

}  // namespace

void Wear(SkeletonView& person, const SkinNames& skins) {
  SkeletonSkin combined;
  for (const std::string& name : skins) {
    if (const SkeletonSkin* skin = person.Data->FindSkin(name)) {
      combined.Add(*skin);
    } else {
      LogManager::LogWarning("ERROR! WRONG SKIN NAME: ", name);
    }
  }
  // The skin is built from nothing, so whatever is missing from the list comes off. The slots are
  // reset only once the new skin is on, and the animation is applied last so that its pose lies
  // over the reset.
  person.SetSkin(std::move(combined));
  person.ResetSlots();
  person.ApplyAnimation();
}

void SkeletonCharacterItemController::OnCreated() {
  MorvelSubscriber::OnCreated();
  for (const Ref<EditCategoryButton>& button : EditButtons) button->Initialize(Level);
}

void SkeletonCharacterItemController::OnStarted() {
  // Without an `Initialize` before the start, the buttons wait for the next completed task to be
  // arranged.
  if (metaEntity_) ArrangeEditButtons(metaEntity_->CompletedMetaTaskItemEntities);
}

void SkeletonCharacterItemController::Initialize(std::shared_ptr<MetaEntity> metaEntity,
                                                 std::shared_ptr<MetaData> metaData) {
  metaEntity_ = std::move(metaEntity);
  metaData_ = std::move(metaData);
}

// Looks.

std::shared_ptr<MetaCharacterData> SkeletonCharacterItemController::Character() const {
  // Null before `Initialize` as well, so callers must test the result.
  return metaData_ ? metaData_->GetCharacterData(Level) : nullptr;
}

std::string SkeletonCharacterItemController::GetPostureAnimation(std::string_view posture) const {
  auto person = Character();
  return person ? person->PostureAnimation(posture) : "";
}

std::string SkeletonCharacterItemController::GetPostureSkin(std::string_view posture) const {
  auto person = Character();
  return person ? person->PostureSkin(posture) : "";
}

// The posture of the last completed task of this level decides. Without one, a level already
// passed is happy: level 2 is "Happy" while `MetaLevel` is 3, but level 3 is "Unhappy". Needs
// `metaEntity_`, so `Initialize` must have come first.
std::string SkeletonCharacterItemController::BaseSkin() const {
  const MetaTaskItemEntity* last = metaEntity_->GetMaxCompletedMetaTaskItemEntityOfLevel(Level);
  auto task = last ? metaData_->GetMetaTaskItem(last->Level, last->TaskNo) : nullptr;
  if (task) return GetPostureSkin(task->Posture);
  return GetPostureSkin(Level < metaEntity_->MetaLevel ? "Happy" : "Unhappy");
}

void SkeletonCharacterItemController::UpdateCharUI(const SkinNames& completedOptions, const SkinNames& removedSkins,
                                                   bool withShadow) {
  auto person = Character();
  if (!person) return;
  SkinNames skins = person->Dress(completedOptions, removedSkins);
  if (!withShadow) {
    for (const std::string& skin : SplitAtCommas(person->CharacterShadowSkin)) std::erase(skins, skin);
  }
  std::string list;
  for (const std::string& skin : skins) list += skin + " , ";
  LogManager::Log("Active Skins: ", list);

  // Added after the shadow is filtered out and the list is logged, so the face is in neither step.
  // It must stay in front, as `WornSkins` promises.
  skins.insert(skins.begin(), BaseSkin());
  Wear(*CharacterGraphic, skins);
  wornSkins_ = std::move(skins);
}

void SkeletonCharacterItemController::UpdatePosture(const std::string& posture) {
  // An unset posture differs from any text, so the first call starts the loop even for "". The
  // same posture again leaves the running loop alone instead of starting it over.
  if (std::exchange(lastPosture_, posture) != posture) LoopPosture();
}

void SkeletonCharacterItemController::LoopPosture() {
  const std::string animation = GetPostureAnimation(lastPosture_.value_or(""));
  // A posture without an animation leaves the present one running.
  if (!CharacterGraphic->HasAnimation(animation)) return;
  CharacterGraphic->Loop(animation);
  CharacterGraphic->ResetSlots();
}

void SkeletonCharacterItemController::BeGlad(const Object& hearts) {
  // The posture is looked up when the hop ends, not now, so the latest one is resumed.
  CharacterGraphic->Play("glad").OnCompleted([this] { LoopPosture(); }, this);
  CharacterGraphic->ResetSlots();
  const Affine head = CharacterGraphic->PlaceOf("head");
  Instantiate(hearts, &Owner()).Place().SetLocalPosition({head.x, head.y, 0});
}

Ref<SkeletonView> SkeletonCharacterItemController::GetAnimation(SkeletonAnimationName name) const {
  return Pick(name, SkeletonAnimationName::Anim_1,
              {Anim_1, Anim_3, Anim_2, Anim_4, Anim_5, Anim_6, Anim_7, Anim_8, Anim_9});
}

Ref<SkeletonView> SkeletonCharacterItemControllerBig::GetAnimation(SkeletonAnimationName name) const {
  if (name < SkeletonAnimationName::Anim_10) return SkeletonCharacterItemController::GetAnimation(name);
  return Pick(name, SkeletonAnimationName::Anim_10, {Anim_10, Anim_11, Anim_12});
}

Ref<SkeletonView> SkeletonCharacterItemControllerGigantic::GetAnimation(SkeletonAnimationName name) const {
  // Lower names are passed down the chain of classes. `Anim_13` itself has index 0 here, and the
  // nineteen slots end at index 18.
  if (name < SkeletonAnimationName::Anim_13) return SkeletonCharacterItemControllerBig::GetAnimation(name);
  return Pick(name, SkeletonAnimationName::Anim_13,
              {Anim_13, Anim_14, Anim_15, Anim_16, Anim_17, Anim_18, Anim_19, Anim_20, Anim_21, Anim_22, Anim_23,
               Anim_24, Anim_25, Anim_26, Anim_27, Anim_28, Anim_29, Anim_30, Anim_31});
}

// Buttons.

void SkeletonCharacterItemController::ArrangeEditButtons(const std::vector<MetaTaskItemEntity>& completed) {
  for (const Ref<EditCategoryButton>& button : EditButtons) button->ArrangeEditButtonState(completed);
}

void SkeletonCharacterItemController::OnEvent(MetaEvents::SetMainSceneType e) {
  SetEditButtonState({.Active = e.ScreenType == GameScreenType::MetaEdit, .Sequential = true});
}

void SkeletonCharacterItemController::OnEvent(MetaEvents::SetEditButtonState e) {
  // The request is dropped, not put off, whether it would show or hide.
  if (*LikeUI::IsAnimating) return;
  // A task can be done from the main screen too, which has no room for the buttons.
  e.Active = e.Active && CombinedSceneController::IsEditOnScreen();
  SetEditButtonState(e);
}

void SkeletonCharacterItemController::OnEvent(MetaEvents::SetUIElementTransition e) {
  if (e.Hide) SetEditButtonState({.Active = false, .Sequential = true});
}

Task<> SkeletonCharacterItemController::SetEditButtonState(MetaEvents::SetEditButtonState state) {
  if (!metaData_) co_return;
  // Kept in a member because a later call may change it while this one waits below.
  areButtonsShown_ = state.Active;
  const MetaTaskItems open = metaData_->GetActiveMetaTaskItems(*metaEntity_);
  std::vector<Ref<EditCategoryButton>> buttons = EditButtons;
  // Sorts a copy, so `EditButtons` keeps its own order.
  StableSort(buttons, std::greater(), [](const auto& button) { return button->Place().Position().y; });

  const float duration = state.Active ? 0.25f : 0.05f;
  // In sequence, buttons start to grow after 0.65, 0.75, 0.85 seconds and to shrink after 0.1,
  // 0.2, 0.3. Unavailable ones are skipped before the delay grows, so they leave no gap.
  float delay = state.Active ? 0.55f : 0;
  for (const Ref<EditCategoryButton>& one : buttons) {
    Ref<Object> button = one->Owner();
    if (!one->IsButtonAvailable(open)) {
      if (state.Active) button->SetActive(false);
      continue;
    }
    if (state.Sequential) delay += 0.1f;
    // A tween of an earlier call must not pull at the same scale as the new one.
    Tweens::Kill(button);
    // Input may come free for a choice before the others have gone.
    button->Get<MorvelButton>()->SetClickableStatus(state.Active);
    if (state.Active) {
      button->SetActive(true);
      // Set at once, so the button stays at this scale until its delay is over.
      button->Place().SetLocalScale(inactiveScale);
      Tweens::Scale(button, activeScale, duration).Delay(delay).Ease(Ease::OutBack);
    } else {
      Tweens::Scale(button, inactiveScale, duration).Delay(delay).OnCompleted([button] { button->SetActive(false); });
    }
  }

  // Hiding waits for the last shrink: three buttons in sequence take 0.05 + 0.3 + 0.05 = 0.4
  // seconds. Showing doesn't wait. The member is read afterwards, so a show that came in between
  // keeps the rooms' objects visible.
  if (!state.Active) co_await Seconds(duration + delay + 0.05f).Under(LifeToken());
  for (const auto& [room, object] : EditCategoryButtons) {
    if (object) object->SetActive(areButtonsShown_);
  }
}

}  // namespace quillon
