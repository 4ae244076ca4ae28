/*
 * Fills one item with a reward or with a plain sentence. A reward gets a picture with its count
 * or, when unlimited, its time. Both entry points start from ResetItem and switch on only the
 * parts they need, so an item used before shows nothing of its last use.
 */
#include "seasonpass/track/RewardDialogueItem.h"

#include "data/assets/SeasonPassSeasonContent.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Object.h"
#include "framework/utils/UtilsScreen.h"
#include "seasonpass/SeasonLook.h"

namespace quillon {

void RewardDialogueItem::Initialize(const SeasonPassItemUI& entry) {
  ResetItem();
  RewardImage->Owner().SetActive(true);
  RewardImage->Show(entry);
  if (entry.IsUnlimited) return InitializeUnlimited(entry);
  RewardText->Owner().SetActive(true);
  RewardText->SetContent(entry.CountText());
}

void RewardDialogueItem::InitializeUnlimited(const SeasonPassItemUI& entry) {
  (entry.IsUnlimitedLife ? UnlimitedLife : UnlimitedImage)->SetActive(true);
  (entry.IsUnlimitedLife ? UnlimitedLifeText : UnlimitedText)->SetContent(GetUnlimitedText(entry.Duration));
}

void RewardDialogueItem::InitializeWithJustText(std::string text) {
  ResetItem();
  DescriptionText->Owner().SetActive(true);
  DescriptionText->SetContent(std::move(text));
  DescriptionText->Fill = CurrentSeason().ActiveSeasonContent->TooltipFontColor;
}

void RewardDialogueItem::SetDescriptionTextPosition(bool isBelow) {
  UtilsScreen::SetTop(DescriptionText->Place(), isBelow ? 10 : 30);
}

void RewardDialogueItem::ResetItem() {
  Place().SetLocalScale(1);
  // Hides everything directly under the item, so ArrangePlusIcon has to come after Initialize.
  for (Object* part : Owner().Children()) part->SetActive(false);
}

}  // namespace quillon
