#include "home/character/Portrait.h"

#include "data/Game.h"
#include "home/character/SkeletonCharacterItemController.h"
#include "home/episodes/MetaData.h"

namespace quillon {

void Portrait::Show(std::int32_t level, std::string_view posture) {
  const MetaData& episodes = *PlayedGame().MetaData;
  const auto card = episodes.GetVisitData(level);
  const auto person = episodes.GetCharacterData(level);
  if (!card || !person) return;

  const MetaEntity& story = *PlayedGame().MetaEntity;
  SkinNames removed = episodes.GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(story, level);
  removed.push_back(person->CharacterShadowSkin);
  AddSkins(removed, card->Portrait.LeavesOut);
  // What the reveal gives them to hold is too large for a portrait.
  const MetaTaskItems tasks = episodes.GetMetaTaskItemsOfLevel(level);
  if (!tasks.empty()) AddSkins(removed, PresentationOf(*tasks.back()).AnimationSkinListAddition);
  SkinNames skins{person->PostureSkin(posture)};
  AddSkins(skins, person->Dress(episodes.GetCompletedMetaTaskSkinsOfLevel(story, level), removed));

  const PortraitFrame& frame = card->Portrait;
  const float scale = Place().Size().x / frame.Width;
  // Who is happy smiles at rest, too, with a heart beside the head.
  Person->Become(frame.Person, "", MoodOf(posture) == Mood::Happy ? "" : person->PostureAnimation(posture));
  Wear(*Person, skins);
  Person->Place().SetLocalScale(scale);
  Person->Place().SetAnchoredPosition({0, -frame.Floor * scale});
}

}  // namespace quillon
