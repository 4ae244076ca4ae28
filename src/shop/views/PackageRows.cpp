/*
 * Fills the shop's standing rows: bundles, coins, no ads and the piggy bank. Each Initialize first
 * lets the base class keep the package and show the price, then reads the values of its own kind
 * of package and writes them into texts and pictures. The bundle row also keeps its list of
 * boosters, because the tick of each second goes through it again to bring the locks up to date.
 * Art shared by the rows comes from the popup asset holder, which must be loaded by then.
 */
#include "shop/views/PackageRows.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Text.h"
#include "engine/scene/Object.h"
#include "framework/core/LogManager.h"
#include "rewards/AnimationHelper.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

static const PopupAssetHolder& ShopArt() { return *MainAssetHolder::GetPopupAssetHolder(); }

void ShopBundleController1::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  const auto* bundle = package->As<ShopBundlePackage>();
  if (!bundle) return;
  const VeskShopBundleItemModel values = bundle->GetValues();
  isSpecialOffer_ = values.IsSpecialOffer;

  Name->SetKey(bundle->GetLocalizationKeys().Name);
  if (isSpecialOffer_) Name->Style = SpecialOfferMaterial;
  CoinCount->SetContent(std::to_string(values.CoinAmount));
  Background->Sprite = isSpecialOffer_ ? ShopArt().OneTimeOfferBackground : ShopArt().ShopBundleBackground;
  InnerPanel->Sprite = isSpecialOffer_ ? ShopArt().OneTimeOfferInnerPanel : ShopArt().ShopBundleInnerPanel;
  CoinImage->Sprite = bundle->ItemImage;
  BadgeImage->Owner().SetActive(values.HasBadge);
  if (values.HasBadge) BadgeText->SetKey(bundle->GetLocalizationKeys().Badge);
  boosters_ = values.BundleBoosterItemsExtra;
  // Lines that give neither an amount nor a time are dropped, so the rest move up and index i is
  // the same booster in the pictures, counts and locks. Amounts of 3, 0 and 2 without any time
  // leave two lines, on the first two pictures.
  std::erase_if(boosters_, [](const BundleBoosterExtra& line) { return line.Amount < 1 && line.DurationMs < 1; });
  ShowBoosters();
}

void ShopBundleController1::OnEvent(CommonEvents::UpdateTickSecond e) {
  ShopBasePackageController::OnEvent(e);
  ShowLocks();  // a level may have been won since, and with it a booster
}

void ShopBundleController1::ShowLocks() {
  const Game& game = PlayedGame();
  // Stops at the shorter list, as a row may have fewer locks than the bundle has boosters, or
  // more.
  for (std::size_t i = 0; i < std::min(BoosterLocks.size(), boosters_.size()); ++i) {
    const auto booster = game.BoosterController->GetBoosterData(boosters_[i].GameplayBoosterType);
    const std::int32_t level = booster ? booster->GetUnlockLevel() : 0;
    // A booster that unlocks at level 12 shows its lock to a player on level 8 and loses it at 12.
    // One without data counts as level 0, which leaves it without a lock.
    BoosterLocks[i]->Owner().Parent()->SetActive(game.UserEntity->Level < level);
    BoosterLocks[i]->SetContent(level < BoosterData::Never
                                    ? Localizer::GetLocalizedString("key_level_numbered", std::to_string(level))
                                    : Localizer::GetLocalizedString("key_booster_soon"));
  }
}

void ShopBundleController1::ShowBoosters() {
  for (std::size_t i = 0; i < BoosterImages.size(); ++i) {
    Object& holder = *BoosterImages[i]->Owner().Parent();
    // Hidden first, so a picture without a line, or whose line is skipped below, stays hidden,
    // also when the row is filled a second time.
    holder.SetActive(false);
    if (i >= boosters_.size()) continue;
    const BundleBoosterExtra& line = boosters_[i];
    // Pre-boosters and timed ones aren't looked up; they take the same path as a booster without
    // data, with a warning and no picture.
    const auto booster = line.IsPreBooster || line.IsTimedBooster
                             ? nullptr
                             : PlayedGame().BoosterController->GetBoosterData(line.GameplayBoosterType);
    if (!booster) {
      LogManager::LogWarning("BoosterItemData is Null ");
      continue;
    }
    holder.SetActive(true);
    BoosterImages[i]->Sprite = booster->BoosterSprite;
    // Every picture that is shown needs a count at the same index: at() throws if there is none.
    BoosterCounts.at(i)->SetContent(JoinText("x", line.Amount));
  }
  // Done here too, so that the locks are right at once and not a second later.
  ShowLocks();
}

void ShopBundleController2::Initialize(Package package, SalePlace place) {
  ShopBundleController1::Initialize(package, place);
  // Needs a bundle with at least one booster line, since at(0) throws on an empty list. The line
  // is read from the package and not from the filtered list; 5400000 milliseconds become 5400
  // seconds.
  const std::int64_t seconds =
      package->As<ShopBundlePackage>()->GetValues().BundleBoosterItemsExtra.at(0).DurationMs / 1000;
  TimedBoosterDuration4->SetContent(
      AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::AsHours));
}

void ShopCoinPackageController::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  // Set before the class is checked, so a package of another kind still gets the background and
  // the price, but no coins.
  Background->Sprite = ShopArt().ShopSmallBundleBackground;
  const auto* coins = package->As<ShopCoinPackage>();
  if (!coins) return;
  CoinImage->Sprite = coins->ItemImage;
  CoinCount->SetContent(std::to_string(coins->GetValues().CoinAmount));
}

void ShopNoAdsController::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  Name->SetKey(package->GetLocalizationKeys().Name);
  NoAdsImage->Sprite = package->ItemImage;
  // The inner panel tells the two layouts apart: a row that has one gets the large background, a
  // row without it the small one.
  Background->Sprite = InnerPanel ? ShopArt().ShopBundleBackground : ShopArt().ShopSmallBundleBackground;
  if (InnerPanel) InnerPanel->Sprite = ShopArt().ShopBundleInnerPanel;
}

void PiggyBankOffer::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  const auto* bank = package ? package->As<ShopPiggyBankPackage>() : nullptr;
  if (!bank) return;
  if (BadgeText) {
    const std::string words = bank->GetValues().BadgeText;
    BadgeText->SetContent(words);
    BadgeText->Owner().Parent()->SetActive(!words.empty());
  }
  if (NameText) NameText->SetKey(bank->GetLocalizationKeys().Name);
  // The number comes from the player's record and not from the package. It is read here once; the
  // tick doesn't renew it.
  if (CoinCount) CoinCount->SetContent(std::to_string(PlayedGame().RewardMechanicEntity->PiggyBank.CurrentPiggyPoint));
  // Background and panel are set as a pair: if either is missing, the other keeps its sprite.
  if (!Background || !InnerPanel) return;
  Background->Sprite = ShopArt().ShopBundleBackground;
  InnerPanel->Sprite = ShopArt().ShopBundleInnerPanel;
}

}  // namespace quillon
