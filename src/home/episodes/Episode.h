#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/assets/MetaEditSetting.h"
#include "engine/core/Fields.h"
#include "engine/core/Math.h"
#include "engine/draw/Art.h"
#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"

namespace quillon {

/// Names of skins, in the order in which they are put on: where two dress the same spot, the later one is seen.
using SkinNames = std::vector<std::string>;

enum class Mood : std::uint8_t { Unhappy, Neutral, Happy };
/// Of a posture, "Unhappy" or "Neutral"; any other word counts as happy.
Mood MoodOf(std::string_view posture);

/// The person of an episode: where he or she stands, and what the skeleton calls the moods.
struct MetaCharacterData {
  // For the reader's eye: the game goes by the place in the list.
  std::int32_t Level = 0;
  std::string Name;

  std::string EpisodeNameKey;
  SpriteRef Place;  ///< the main room; none for the one that all men or all women have

  // How much higher the person stands in each room.
  float MainCameraOffsetY = 0;
  float SalonCameraOffsetY = 0;
  float WardrobeCameraOffsetY = 0;
  bool IsMale = false;

  // Each posture has a loop and a face.
  std::string CharacterUnhappyAnimation;
  std::string CharacterNeutralAnimation;
  std::string CharacterHappyAnimation;
  std::string CharacterUnhappySkin;
  std::string CharacterNeutralSkin;
  std::string CharacterHappySkin;
  std::string CharacterShadowSkin;  ///< one, or several with commas between them
  SkinNames DefaultSkins;           ///< worn until a task takes them off

  // Moves the two small pictures of the reveal.
  float RevealPostTopProfileOffsetY = 0;
  Vec2 RevealPostBottomBeforeOffsetY;

  using Self = MetaCharacterData;
  using Members =
      Fields<Field<&Self::Level>, Field<&Self::Name>, Field<&Self::EpisodeNameKey>, Field<&Self::Place>,
             Field<&Self::MainCameraOffsetY>, Field<&Self::SalonCameraOffsetY>, Field<&Self::WardrobeCameraOffsetY>,
             Field<&Self::IsMale>, Field<&Self::CharacterUnhappyAnimation>, Field<&Self::CharacterNeutralAnimation>,
             Field<&Self::CharacterHappyAnimation>, Field<&Self::CharacterUnhappySkin>,
             Field<&Self::CharacterNeutralSkin>, Field<&Self::CharacterHappySkin>, Field<&Self::CharacterShadowSkin>,
             Field<&Self::DefaultSkins>, Field<&Self::RevealPostTopProfileOffsetY>,
             Field<&Self::RevealPostBottomBeforeOffsetY>>;

  float CameraOffsetY(MetaEditType room) const;
  const std::string& PostureAnimation(std::string_view posture) const;
  const std::string& PostureSkin(std::string_view posture) const;
  /// The default skins and these, less those removed.
  SkinNames Dress(const SkinNames& added, const SkinNames& removed) const;
};

/// Which part of the standing figure a portrait shows, in the units of the drawing.
struct PortraitFrame {
  Asset<SkeletonData> Person;
  float Width = 650;    ///< it is as high, and the figure stands in its middle
  float Floor = 450;    ///< how far below its lower edge the feet are
  SkinNames LeavesOut;  ///< skins beside the figure, of which only a corner would show
  using Members = Fields<Field<&PortraitFrame::Person>, Field<&PortraitFrame::Width>, Field<&PortraitFrame::Floor>,
                         Field<&PortraitFrame::LeavesOut>>;
};

/// The card on which a person is shown to the player, before and after.
struct MetaVisitData {
  std::int32_t Level = 0;
  std::string Name;                    ///< the key of a text
  std::vector<std::string> IntroText;  ///< keys too: what the person says in each `Mood`
  SpriteRef MetaCollectionIncompleteBackground;
  SpriteRef MetaCollectionDoneBackground;
  SpriteRef ProfilePicture;  ///< the finished look
  SpriteRef BeforePicture;
  PortraitFrame Portrait;  ///< the same as `ProfilePicture` with the player's own choices

  /// The last one for a mood that has none.
  const std::string& WordsFor(std::string_view posture) const;

  using Self = MetaVisitData;
  using Members = Fields<Field<&Self::Level>, Field<&Self::Name>, Field<&Self::IntroText>,
                         Field<&Self::MetaCollectionIncompleteBackground>, Field<&Self::MetaCollectionDoneBackground>,
                         Field<&Self::ProfilePicture>, Field<&Self::BeforePicture>, Field<&Self::Portrait>>;
};

/// The animations that a character's template has for its tasks, which in this game use the first five. Stored data
/// know the third before the second.
// clang-format off
enum class SkeletonAnimationName : std::int32_t {
  None, Anim_1, Anim_3, Anim_2, Anim_4, Anim_5, Anim_6, Anim_7, Anim_8, Anim_9, Anim_10,
  Anim_11, Anim_12, Anim_13, Anim_14, Anim_15, Anim_16, Anim_17, Anim_18, Anim_19, Anim_20,
  Anim_21, Anim_22, Anim_23, Anim_24, Anim_25, Anim_26, Anim_27, Anim_28, Anim_29, Anim_30, Anim_31,
};
// clang-format on

/// What a task looks like, and what it does to the person. Its price and its turn come with the remote configuration.
struct MetaTaskItemData {
  static constexpr std::int32_t OptionCount = 3;

  std::int32_t Level = 0;
  std::int32_t TaskNo = 0;
  SpriteRef TaskImage;        ///< in the list of tasks
  SpriteRef OptionGroupIcon;  ///< on its button beside the person
  MetaEditType Type = MetaEditType::Main;
  bool AnimateOnMain = false;  ///< keeps the main room's background, whatever the room
  bool IsClothes = false;      ///< nobody reads it

  SkeletonAnimationName Animation = SkeletonAnimationName::None;
  std::int32_t AnimationSkinRemovalTimeMs = 0;  ///< from the animation's start to the new look; below 0, at its end
  SkinNames AnimationSkinListRemoval;
  SkinNames AnimationSkinListAddition;

  bool IsOptionalTask = false;   ///< the player chooses one of three looks
  bool IsRemovableTask = false;  ///< or none of them
  std::vector<SpriteRef> OptionIcons;
  SkinNames OptionSkinListPreRemoval;  ///< taken off for any of them
  SkinNames OptionSkinsAdditionOption0;
  SkinNames OptionSkinsAdditionOption1;
  SkinNames OptionSkinsAdditionOption2;
  SkinNames RemovableSkinExceptions;  ///< stay on when none is chosen

  using Self = MetaTaskItemData;
  using Members =
      Fields<Field<&Self::Level>, Field<&Self::TaskNo>, Field<&Self::TaskImage>, Field<&Self::OptionGroupIcon>,
             Field<&Self::Type>, Field<&Self::AnimateOnMain>, Field<&Self::IsClothes>, Field<&Self::Animation>,
             Field<&Self::AnimationSkinRemovalTimeMs>, Field<&Self::AnimationSkinListRemoval>,
             Field<&Self::AnimationSkinListAddition>, Field<&Self::IsOptionalTask>, Field<&Self::IsRemovableTask>,
             Field<&Self::OptionIcons>, Field<&Self::OptionSkinListPreRemoval>,
             Field<&Self::OptionSkinsAdditionOption0>, Field<&Self::OptionSkinsAdditionOption1>,
             Field<&Self::OptionSkinsAdditionOption2>, Field<&Self::RemovableSkinExceptions>>;

  /// In milliseconds, for an animation that plays so much faster.
  std::int32_t GetAnimationSkinRemovalTime(float animationTimeScale) const;
  /// None for any index but 0, 1 and 2.
  const SkinNames& OptionSkins(std::int32_t index) const;
  /// What has to come off when that option is tried on.
  SkinNames SkinsOfOtherOptions(std::int32_t index) const;
};

/// All that designers say of one person, in one file of `tuning/episodes/`.
struct Episode {
  Asset<MetaCharacterData> Character;
  Asset<MetaVisitData> Visit;
  std::vector<Asset<MetaTaskItemData>> Tasks;
  using Members = Fields<Field<&Episode::Character>, Field<&Episode::Visit>, Field<&Episode::Tasks>>;
};

}  // namespace quillon
