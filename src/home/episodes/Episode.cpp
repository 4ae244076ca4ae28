/*
 * Answers questions about an episode's stored data: which animation, face and words suit a
 * posture, and which skins to wear or take off. Postures become a Mood first, whose number then
 * serves as an index. Nothing here changes the data; skin lists are built anew or returned by
 * reference.
 */
#include "home/episodes/Episode.h"

#include <algorithm>

#include "home/episodes/MetaData.h"

namespace quillon {

Mood MoodOf(std::string_view posture) {
  if (posture == "Unhappy") return Mood::Unhappy;
  return posture == "Neutral" ? Mood::Neutral : Mood::Happy;
}

float MetaCharacterData::CameraOffsetY(MetaEditType room) const {
  switch (room) {
    case MetaEditType::Main:
      return MainCameraOffsetY;
    case MetaEditType::Salon:
      return SalonCameraOffsetY;
    case MetaEditType::Wardrobe:
      return WardrobeCameraOffsetY;
    default:
      return 0;
  }
}

const std::string& MetaCharacterData::PostureAnimation(std::string_view posture) const {
  // The order must follow Mood: Unhappy is 0, Neutral 1, Happy 2.
  const std::string* animations[] = {&CharacterUnhappyAnimation, &CharacterNeutralAnimation, &CharacterHappyAnimation};
  return *animations[std::size_t(MoodOf(posture))];
}

const std::string& MetaCharacterData::PostureSkin(std::string_view posture) const {
  const std::string* skins[] = {&CharacterUnhappySkin, &CharacterNeutralSkin, &CharacterHappySkin};
  return *skins[std::size_t(MoodOf(posture))];
}

SkinNames MetaCharacterData::Dress(const SkinNames& added, const SkinNames& removed) const {
  SkinNames skins;
  AddSkins(skins, DefaultSkins);
  AddSkins(skins, added);
  // Removal comes last, so a skin both added and removed is not worn.
  for (const std::string& skin : removed) std::erase(skins, skin);
  return skins;
}

const std::string& MetaVisitData::WordsFor(std::string_view posture) const {
  static const std::string none;
  // With two texts, Happy (2) falls back to index 1. The empty list is caught first, because its
  // size less 1 would wrap round.
  return IntroText.empty() ? none : IntroText[std::min(std::size_t(MoodOf(posture)), IntroText.size() - 1)];
}

std::int32_t MetaTaskItemData::GetAnimationSkinRemovalTime(float animationTimeScale) const {
  // A faster animation must not turn "at its end" into "at once".
  if (AnimationSkinRemovalTimeMs < 0 || animationTimeScale <= 0) return AnimationSkinRemovalTimeMs;
  // 1500 ms at scale 2 gives 750.
  return std::int32_t(float(AnimationSkinRemovalTimeMs) / animationTimeScale);
}

const SkinNames& MetaTaskItemData::OptionSkins(std::int32_t index) const {
  static const SkinNames none;
  switch (index) {
    case 0:
      return OptionSkinsAdditionOption0;
    case 1:
      return OptionSkinsAdditionOption1;
    case 2:
      return OptionSkinsAdditionOption2;
    default:
      return none;
  }
}

SkinNames MetaTaskItemData::SkinsOfOtherOptions(std::int32_t index) const {
  const bool isRemoval = index < 0 || index >= OptionCount;
  const SkinNames& staying = isRemoval ? RemovableSkinExceptions : OptionSkins(index);
  SkinNames others;
  for (std::int32_t option = 0; option < OptionCount; option++) {
    for (const std::string& skin : OptionSkins(option)) {
      // Skins shared with the chosen look stay on: if the options are {a, b}, {b, c} and {d},
      // index 1 yields a and d. A skin that two other options share is listed twice.
      if (std::ranges::find(staying, skin) == staying.end()) others.push_back(skin);
    }
  }
  return others;
}

}  // namespace quillon
