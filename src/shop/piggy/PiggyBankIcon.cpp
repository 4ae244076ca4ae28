/*
 * Keeps the number on the piggy bank icon in step with the player's record. The outer part waits
 * for the meta data, then hands the package to the inner part or disables itself. The inner part
 * remembers the number it shows, and the gap between that and the record is what the flying tokens
 * bring in. A purchase of the package pays the bank out and shows the record again.
 */
#include "shop/piggy/PiggyBankIcon.h"

#include <cmath>

#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "framework/core/MorvelBase.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "shop/catalogue/ShopData.h"
#include "shop/piggy/PiggyBankPopup.h"
#include "shop/purchases/Grants.h"

namespace quillon {

static const PiggyBankEntity& PlayersBank() { return PlayedGame().RewardMechanicEntity->PiggyBank; }

// The outer part.

void PiggyBankIconOuter::OnEvent(MetaEvents::MetaDataInitialized) {
  metaInitialized_ = true;
  // IsUnlocked has already found the catalogue and its package, so both can be dereferenced here
  // without another check.
  PiggyBankPopup::IsUnlocked()
      ? Inner().Initialize(ShopData::Current()->ShopPiggyBankPackage.Shared(), /*initialLoad=*/true)
      : Disable();
}

void PiggyBankIconOuter::OnEnabled() {
  BaseHomeIconOuter::OnEnabled();
  CheckIfEnable();
}

void PiggyBankIconOuter::CheckIfEnable() {
  // OnEnabled can run before the meta data is there; until then nothing may be switched on. An
  // icon that is already on is left alone.
  if (!metaInitialized_ || !IsDisabled() || !PiggyBankPopup::IsUnlocked()) return;
  Inner().Initialize(ShopData::Current()->ShopPiggyBankPackage.Shared(), /*initialLoad=*/false);
  Enable();
}

Task<IconInitResponse> PiggyBankIconOuter::InitAction(IconTurn turn) {
  InitActionInvoked = true;
  // The flight isn't awaited, so the answer to the caller doesn't wait for the tokens to land.
  if (!IsDisabled() && !turn.InitialLoad && !turn.LevelLose)
    Inner().AnimateToken(10).Under(MorvelBase::CancellationToken());
  co_return IconInitResponse::Continue;
}

// The inner part.

void PiggyBankIconInner::Initialize(std::shared_ptr<ShopPiggyBankPackage> package, bool initialLoad) {
  offerData_ = std::move(package);
  if (initialLoad) ShowCoinsHeld();
}

void PiggyBankIconInner::ChangeCoinText(std::int32_t value) {
  previousCoinCount_ = value;
  CoinCount->SetContent(std::to_string(value));
}

void PiggyBankIconInner::ShowCoinsHeld() {
  if (offerData_ && Game::Instance()) ChangeCoinText(PlayersBank().CurrentPiggyPoint);
}

void PiggyBankIconInner::OnDisabled() {
  BaseHomeIconInner::OnDisabled();
  ShowCoinsHeld();
}

void PiggyBankIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->ShowPiggyBank(offerData_);
}

std::int32_t PiggyBankIconInner::CalculateCoinIncreaseWithToken(std::int32_t totalIncrement, std::int32_t tokenCount) {
  // Keeps the division from meeting a zero count, as when the icon has no tokens.
  if (tokenCount < 1) return 0;
  return std::int32_t(std::nearbyint(float(totalIncrement) / float(tokenCount)));
}

Task<> PiggyBankIconInner::AnimateToken(std::int32_t count) {
  const auto config = VeskPiggyBankConfig::GetConfig();
  if (!offerData_ || config->MaxValue < previousCoinCount_) co_return;
  count = std::min(count, std::int32_t(Tokens.size()));
  // With 100 shown, 125 held and 10 tokens, each brings 25 / 10 = 2.5, rounded to 2. With 104 held
  // it would be 0.4, rounded to 0, and the number changes at once without a flight.
  const std::int32_t each = CalculateCoinIncreaseWithToken(PlayersBank().CurrentPiggyPoint - previousCoinCount_, count);
  if (each <= 0) co_return ShowCoinsHeld();

  auto landed = [this, each](bool isLast) { TakeCoins(each, isLast); };
  co_await FlyTokens(Tokens, count, {.Interval = 0.1, .StartScale = 1, .Landed = landed});
}

void PiggyBankIconInner::TakeCoins(std::int32_t coins, bool isLast) {
  if (!isLast) return ChangeCoinText(previousCoinCount_ + coins);
  // The last token shows the record instead of adding its share, which evens out the rounding:
  // nine tokens of 2 take 100 to 118, and the last sets 125.
  ShowCoinsHeld();
  PlayedGame().AutoPopupManager->IsNextPopupOpened();
}

void PiggyBankIconInner::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.IsSuccess || !offerData_ || e.PackageID != offerData_->GetPlatformBasedPackageID()) return;
  // An empty bank pays out 0, and then no flight is started.
  if (PayOutPiggyBank() > 0 && MorvelBase::IsMeta()) PlayedGame().RewardAnimationController->AnimateWaitingRewards();
  ShowCoinsHeld();
}

}  // namespace quillon
