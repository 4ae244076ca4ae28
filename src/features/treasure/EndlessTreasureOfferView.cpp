/*
 * Draws the card of one offer and plays its animations. Initialize looks up the package first,
 * because the price depends on it, then places the prizes in cells, and then fits the sizes of the
 * cells that were used. Prizes for a chest are gathered behind a single cell and listed in its
 * bubble. The lists of cells and chest prizes are only added to, so a second Initialize on the
 * same card would mix two offers. When the offer is taken, copies of the prizes rise from the card
 * while a tick replaces the button.
 */
#include "features/treasure/EndlessTreasureOfferView.h"

#include <algorithm>

#include "app/Localizer.h"
#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "events/kinds/Sounds.h"
#include "features/treasure/EndlessOffers.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/utils/UtilsScreen.h"
#include "rewards/flights/Landing.h"
#include "shop/IAPController.h"

namespace quillon {

// A cell is the parent of its prize view, and a cell that is switched on counts as taken.
static Object& CellOf(const PrizeView& view) { return *view.Owner().Parent(); }

void EndlessTreasureOfferView::Initialize(const RewardOfferData& offer, std::int32_t backgroundIndex, bool vertical,
                                          std::int32_t cellIndex) {
  vertical_ = vertical;
  package_ = EndlessOffers::PackageOf(offer);
  if (vertical) BackgroundImage->Sprite = BackgroundSprites.at(std::size_t(backgroundIndex));
  // No package means free here, since EndlessOffers::Obtainable has dropped the sold offers that
  // the shop doesn't know.
  package_ ? OnStep() : PriceText->SetKey("key_free");
  PlaceItems(offer);
  FitCells();
  SetDialogueRotation(cellIndex);
}

void EndlessTreasureOfferView::OnStep() {
  if (!package_ || gotLocalPrice_) return;
  const IAPController* store = IAPController::Instance();
  // Set before the text is written, so the price is written once more in the step that finds the
  // product, and then left alone.
  gotLocalPrice_ = store && store->GetProductWithId(package_->GetPlatformBasedPackageID());
  PriceText->SetContent(package_->GetPurchasePrice());
}

// What it shows.

void EndlessTreasureOfferView::PlaceItems(const RewardOfferData& offer) {
  for (const OfferItem& item : EndlessOffers::ItemsOf(offer)) {
    if (!item.Chest) {
      if (PrizeView* cell = TakeCell(item.Sorting)) cell->Show(item.Prize, PrizeView::One::Counted);
      continue;
    }
    // The first chest prize picks the cell and later ones join it: with sortings 1, 1 and 2, cell
    // 1 is asked for and the last sorting is ignored.
    if (!chestCell_) chestCell_ = TakeCell(item.Sorting);
    inChest_.push_back(item.Prize);
  }
  if (!chestCell_) return;
  chestCell_->ShowChest(ChestSprites, offer.ChestSpriteIndex);
  // The icon now lies below the chest's view, so copies of that view contain it too. Raise removes
  // it from them.
  InfoIcon->SetParent(&chestCell_->Owner());
  InfoIcon->SetActive(true);
  ChestPopup->Fill(inChest_, PrizeView::One::Counted);
  const float size = inChest_.size() <= 3 ? 1.2f : 1;
  for (const Ref<PrizeView>& item : ChestPopup->ChestRewardParents) CellOf(*item).Place().SetLocalScale(size);
}

PrizeView* EndlessTreasureOfferView::TakeCell(std::int32_t sorting) {
  for (std::size_t i = 0; i < RewardImages.size(); i++) {
    // With 3 cells and sorting 2, the order tried is 2, 0, 1. A negative sorting starts at 0.
    const Ref<PrizeView>& cell = RewardImages[(std::size_t(std::max(0, sorting)) + i) % RewardImages.size()];
    if (CellOf(*cell).IsSwitchedOn()) continue;
    // Marks the cell as taken for the next call, and usedCells_ keeps it for FitCells.
    CellOf(*cell).SetActive(true);
    usedCells_.push_back(cell);
    return cell.Get();
  }
  return nullptr;
}

void EndlessTreasureOfferView::FitCells() {
  const std::size_t count = usedCells_.size();
  if (count == 2) CellOf(*usedCells_[0]).Parent()->Get<HorizontalGroup>()->Spacing = SpacingOfTwo;

  std::vector<Text*> quantities;
  float smallest = std::numeric_limits<float>::max();
  for (const Ref<PrizeView>& cell : usedCells_) {
    // Read from what Show put on the view, so the prizes must be placed before the cells are
    // fitted.
    const bool isTimed = cell->InfinityIcon->IsSwitchedOn();
    if (!vertical_ && count <= 2)
      CellOf(*cell).Place().SetLocalScale(count == 2 ? (isTimed ? 1.5f : 1.3f) : (isTimed ? 1.8f : 1.7f));
    if (!cell->QuantityText->Owner().IsSwitchedOn()) continue;
    quantities.push_back(cell->QuantityText.Get());
    smallest = std::min(smallest, cell->QuantityText->Letters().Size());
  }
  // Gives all visible quantities the same letters: sizes of 40, 32 and 36 all become 32. Without a
  // visible quantity the loop is empty, and the huge starting value goes nowhere.
  for (Text* quantity : quantities) quantity->Size = quantity->SmallestSize = smallest;
}

// The bubble and the warnings.

void EndlessTreasureOfferView::SetDialogueRotation(std::int32_t cellIndex) {
  // Decided again whenever the card moves to another cell, as only cells 0, 3 and 4 of the snake
  // turn their bubble.
  chestPopupRotated_ = !vertical_ && (cellIndex == 0 || cellIndex == 3 || cellIndex == 4);
  ChestPopup->Turn({0, chestPopupRotated_ ? 180.f : 0, 0});
}

void EndlessTreasureOfferView::ShowChestPopup() {
  const float aside = vertical_ ? 180 - 90 : 160;
  Transform& bubble = ChestPopup->Place();
  // Starts from the chest's place each time, so repeated taps don't add up. The shift is then -90
  // in the vertical form, and 160 or -160 in the snake. Needs a card with a chest.
  UtilsScreen::SetX(bubble, chestCell_->Place().Position().x);
  UtilsScreen::IncLocalX(bubble, chestPopupRotated_ ? aside : -aside);
  ChestPopup->Owner().SetActive(true);
}

void EndlessTreasureOfferView::ThrowWarning() const {
  WarningText->ThrowCustomWarning(PriceText->Place().Position(),
                                  Localizer::GetLocalizedString("key_endlessfortune_warning"));
}

void EndlessTreasureOfferView::ThrowInternetWarning() const {
  WarningText->ThrowInternetWarningLoading(PurchaseButton->Place().Position());
}

// When it is taken.

Task<> EndlessTreasureOfferView::ProcessPurchaseAnimations() {
  constexpr float interval = 0.2f;
  float delay = 0;
  for (const Ref<PrizeView>& cell : RewardImages) {
    if (!CellOf(*cell).IsSwitchedOn()) continue;
    if (cell != chestCell_) Raise(cell, std::nullopt, delay).Under(LifeToken());
    // A chest's prizes start 0.2 apart, but the next cell waits just 0.2 after the chest began.
    // With a prize, a chest of three and a prize, the starts are 0, then 0.2, 0.4 and 0.6, then
    // 0.4.
    for (std::size_t i = 0; cell == chestCell_ && i < inChest_.size(); i++)
      Raise(cell, inChest_[i], delay + interval * float(i)).Under(LifeToken());
    delay += interval;
  }

  // A tween still running on the button would work against the one that shrinks it.
  Tweens::Kill(PurchaseButton);
  co_await MotionOf(AnimationItemLabel::EndlessOfferButtonScaleDown).StartSingle(PurchaseButton);
  TickImage->SetActive(true);
  TickImage->Place().SetLocalScale(0);
  Instantiate(*TickImageParticle, TickImage.Get());
  // The raised prizes aren't awaited, so some may still be starting when this ends.
  co_await MotionOf(AnimationItemLabel::EndlessOfferTickScaleUp).StartSingle(TickImage);
}

Task<> EndlessTreasureOfferView::Raise(Ref<PrizeView> cell, std::optional<Prize> fromChest, float delay) {
  co_await Seconds(delay);
  // Beside the slots, so that it outlasts the card.
  const Ref<PrizeView> copy = Instantiate(*cell, Owner().Parent()->Parent());
  // The copy has another parent than the cell, so its place must be carried over.
  copy->Place().SetPosition(cell->Place().Position());
  if (Object* info = copy->Owner().FindChild(InfoIcon->Name())) info->Destroy();
  // A prize from the chest starts as a copy of the chest's view and has to be given its own
  // picture.
  if (fromChest) copy->Show(*fromChest, PrizeView::One::Counted);
  CanvasGroup& fading = copy->Owner().Add<CanvasGroup>();
  fading.Alpha = 0;
  MotionOf(AnimationLoopLabel::EndlessOfferDisplayLoop)
      .StartAnim(copy->Owner(), fading)
      .OnCompleted([copy] { copy->Owner().Destroy(); }, copy);

  co_await Seconds(0.12);
  Instantiate(*PurchaseButtonParticle, &copy->Owner());
  PlayHaptic(Haptic::EndlessRewards);
  PlaySound(Sounds::EndlessRewardArrival);
}

void EndlessTreasureOfferView::SwitchBackground(std::int32_t backgroundIndex) {
  // Swapped first, so that the visible picture keeps its sprite while it fades out and the new
  // sprite goes to the other image. A card needs both images for this.
  std::swap(BackgroundImage, BackgroundImage2);
  BackgroundImage->Sprite = BackgroundSprites.at(std::size_t(backgroundIndex));
  MotionOf<DoFade>(AnimationItemLabel::EndlessOfferBackgroundFadeIn).StartSingle(BackgroundImage);
  MotionOf<DoFade>(AnimationItemLabel::EndlessOfferBackgroundFadeOut).StartSingle(BackgroundImage2);
}

}  // namespace quillon
