#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/utils/SerializableDictionary.h"
#include "home/character/EditCategoryButton.h"

namespace quillon {

/// Puts on these and nothing else. What doesn't exist is passed over with a warning.
void Wear(SkeletonView& person, const SkinNames& skins);

/// One person, as the template "Char1", "Char2" … brings him or her: the skeleton, an animation for each task, and the
/// buttons of the tasks. It decides nothing; the `SkeletonCharacterController` tells it what to wear and how to stand.
class SkeletonCharacterItemController : public MorvelSubscriber,
                                        public IEventReceiver<MetaEvents::CompletedMetaTask>,
                                        public IEventReceiver<MetaEvents::SetMainSceneType>,
                                        public IEventReceiver<MetaEvents::RevealTaskClicked>,
                                        public IEventReceiver<MetaEvents::SetEditButtonState>,
                                        public IEventReceiver<MetaEvents::SetUIElementTransition> {
 public:
  std::int32_t Level = 0;
  bool IsMale = false;
  Ref<SkeletonView> CharacterGraphic;
  // How much higher the person stands in the reveal, and in its photo.
  float RevealYOffset = 0;
  float PhotoYOffset = 0;
  /// Hidden until their task is done.
  Ref<SkeletonView> Anim_1, Anim_2, Anim_3, Anim_4, Anim_5, Anim_6, Anim_7, Anim_8, Anim_9;
  /// What belongs to a room, and comes and goes with the buttons.
  SerializableDictionary<MetaEditType, Ref<Object>> EditCategoryButtons;
  std::vector<Ref<EditCategoryButton>> EditButtons;
  Vec3 activeScale{1, 1, 1};
  Vec3 inactiveScale;

  using Self = SkeletonCharacterItemController;
  using Members =
      Fields<Field<&Self::Level>, Field<&Self::IsMale>, Field<&Self::CharacterGraphic>, Field<&Self::RevealYOffset>,
             Field<&Self::PhotoYOffset>, Field<&Self::Anim_1>, Field<&Self::Anim_2>, Field<&Self::Anim_3>,
             Field<&Self::Anim_4>, Field<&Self::Anim_5>, Field<&Self::Anim_6>, Field<&Self::Anim_7>,
             Field<&Self::Anim_8>, Field<&Self::Anim_9>, Field<&Self::EditCategoryButtons>, Field<&Self::EditButtons>,
             Field<&Self::activeScale>, Field<&Self::inactiveScale>>;

  void Initialize(std::shared_ptr<MetaEntity> metaEntity, std::shared_ptr<MetaData> metaData);

  // Looks. A posture is "Unhappy" or "Neutral"; any other word counts as happy.
  /// Wears the face of the last task done, the usual skins and these, but none of those removed.
  void UpdateCharUI(const SkinNames& completedOptions, const SkinNames& removedSkins, bool withShadow = true);
  void UpdatePosture(const std::string& posture);
  /// Hops for joy, with these around the head, and goes back to the posture.
  void BeGlad(const Object& hearts);
  std::string GetPostureAnimation(std::string_view posture) const;
  std::string GetPostureSkin(std::string_view posture) const;
  /// All that is worn, the face first.
  const SkinNames& WornSkins() const { return wornSkins_; }

  /// None for one that this template lacks.
  virtual Ref<SkeletonView> GetAnimation(SkeletonAnimationName name) const;

  // Buttons.
  /// Those of the open tasks grow or shrink, from the highest down.
  Task<> SetEditButtonState(MetaEvents::SetEditButtonState state);
  void ArrangeEditButtons(const std::vector<MetaTaskItemEntity>& completed);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void LoopPosture();
  void OnEvent(MetaEvents::CompletedMetaTask e) override { ArrangeEditButtons(*e.CompletedTaskItems); }
  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::RevealTaskClicked) override { SetEditButtonState({.Active = false}); }
  void OnEvent(MetaEvents::SetEditButtonState e) override;
  void OnEvent(MetaEvents::SetUIElementTransition e) override;

  std::shared_ptr<MetaCharacterData> Character() const;
  std::string BaseSkin() const;

  std::shared_ptr<MetaEntity> metaEntity_;
  std::shared_ptr<MetaData> metaData_;
  SkinNames wornSkins_;
  std::optional<std::string> lastPosture_;
  bool areButtonsShown_ = false;
};

/// A person with up to twelve tasks. No person of this game has more than six.
class SkeletonCharacterItemControllerBig : public SkeletonCharacterItemController {
 public:
  Ref<SkeletonView> Anim_10, Anim_11, Anim_12;
  using Self = SkeletonCharacterItemControllerBig;
  using Members = Fields<SkeletonCharacterItemController::Members, Field<&Self::Anim_10>, Field<&Self::Anim_11>,
                         Field<&Self::Anim_12>>;

  Ref<SkeletonView> GetAnimation(SkeletonAnimationName name) const override;
};

/// And one with up to thirty-one.
class SkeletonCharacterItemControllerGigantic : public SkeletonCharacterItemControllerBig {
 public:
  Ref<SkeletonView> Anim_13, Anim_14, Anim_15, Anim_16, Anim_17, Anim_18, Anim_19, Anim_20, Anim_21, Anim_22, Anim_23,
      Anim_24, Anim_25, Anim_26, Anim_27, Anim_28, Anim_29, Anim_30, Anim_31;
  using Self = SkeletonCharacterItemControllerGigantic;
  using Members = Fields<SkeletonCharacterItemControllerBig::Members, Field<&Self::Anim_13>, Field<&Self::Anim_14>,
                         Field<&Self::Anim_15>, Field<&Self::Anim_16>, Field<&Self::Anim_17>, Field<&Self::Anim_18>,
                         Field<&Self::Anim_19>, Field<&Self::Anim_20>, Field<&Self::Anim_21>, Field<&Self::Anim_22>,
                         Field<&Self::Anim_23>, Field<&Self::Anim_24>, Field<&Self::Anim_25>, Field<&Self::Anim_26>,
                         Field<&Self::Anim_27>, Field<&Self::Anim_28>, Field<&Self::Anim_29>, Field<&Self::Anim_30>,
                         Field<&Self::Anim_31>>;

  Ref<SkeletonView> GetAnimation(SkeletonAnimationName name) const override;
};

}  // namespace quillon
