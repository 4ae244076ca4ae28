/*
 * Fills the pages that tell what a lost level costs, and turns them.
 * LevelFailDescriptionController sorts and limits its pages, shows the first one and moves on with
 * each NextPage, while the page classes only fill in their own texts and images.
 */
#include "gameplay/popups/LevelFailDescriptions.h"

#include <algorithm>

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "engine/tween/Tweens.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/popups/LevelLoss.h"

namespace quillon {

void BaseLevelFailDescription::SetCount(std::int32_t count) {
  CountText->SetContent(std::to_string(count));
  // Counts of 0 and 1 both take the singular text.
  DescriptionText->SetContent(Localizer::GetLocalizedString(count > 1 ? PluralKey : SingularKey));
}

void LevelFailLifePopup::Initialize(std::int32_t starCount, bool spentLife) {
  // The infinity sign appears only if neither stars nor a life are lost.
  InfinityIcon->SetActive(starCount == 0 && !spentLife);
  CountText->SetContent(starCount > 0 ? JoinText("x", starCount) : "");
  DescriptionText->SetContent(Localizer::GetLocalizedString(LevelLoss{starCount, spentLife}.Key()));
}

void LevelFailOutOfSpaceController::Initialize(const std::vector<std::shared_ptr<HeldTileItem>>& tiles) {
  // With eight slots, eight tiles fill them all at the narrower width. Seven tiles hide slot 0,
  // and tile 0 goes into slot 1.
  const bool hasExtraSlot = tiles.size() >= Slots.size();
  const std::size_t first = hasExtraSlot ? 0 : 1;
  UtilsScreen::SetHeight(Area->Place(), hasExtraSlot ? 125 : 135);
  for (std::size_t i = 0; i < Slots.size(); i++) {
    Slots[i]->SetActive(i >= first);
    UtilsScreen::SetWidth(Slots[i]->Place(), hasExtraSlot ? 108 : 123.8f);
    UtilsScreen::SetWidth(TileImages[i]->Place(), hasExtraSlot ? 85 : 100);
    // The first test also guards the subtraction, which is unsigned and would wrap around for the
    // hidden slot.
    const bool isFilled = i >= first && i - first < tiles.size();
    TileImages[i]->Owner().SetActive(isFilled);
    if (isFilled) TileImages[i]->Sprite = tiles[i - first]->TileSprite;
  }
}

void LevelFailTimeOutPopup::Initialize(std::int32_t addedSeconds) {
  CountText->SetContent(JoinText("+", addedSeconds, Localizer::GetLocalizedString("key_seconds_s")));
}

void LevelFailDescriptionController::Initialize(std::size_t pageCount) {
  // Sorting comes before the cut, so the pages with the lowest numbers remain. All are hidden
  // before it as well, since those cut off can no longer be reached through the list.
  std::ranges::sort(Pages, {}, [](const Ref<BaseLevelFailDescription>& page) { return page->Priority; });
  for (const Ref<BaseLevelFailDescription>& page : Pages) page->Owner().SetActive(false);
  Pages.resize(std::min(Pages.size(), pageCount));
  shown_.clear();
  if (!Pages.empty()) Show(0);
}

void LevelFailDescriptionController::Initialize() { Initialize(std::size_t(UtilsVesk::GetLevelFailPoupCount())); }

void LevelFailDescriptionController::Show(std::size_t page) {
  page_ = page;
  shown_.insert(Pages[page]->Type);
  Pages[page]->Owner().SetActive(true);
}

bool LevelFailDescriptionController::NextPage() {
  // Written as a sum so that it also holds for an empty list, where subtracting 1 from the size
  // would wrap around.
  if (page_ + 1 >= Pages.size()) return false;
  // The titles change once, on leaving the first page.
  if (page_ == 0) {
    const std::string question = Localizer::GetLocalizedString("key_are_you_sure");
    TitleText->SetContent(question);
    HoldText->SetContent(question);
  }
  // Taken before Show moves page_ on, or the new page would be the one to shrink.
  Object& old = Pages[page_]->Owner();
  Tweens::Scale(&old, 0, 0.2f).Ease(Ease::InQuad).OnCompleted([&old] { old.SetActive(false); }, &old);
  Show(page_ + 1);
  Object& next = Pages[page_]->Owner();
  // Show has already switched the new page on, so it is scaled to 0 until the old one has shrunk.
  // The delay of 0.2 matches that time.
  next.Place().SetLocalScale(0);
  Tweens::Scale(&next, 1, 0.25f).Delay(0.2f).Ease(Ease::OutBack);
  return true;
}

}  // namespace quillon
