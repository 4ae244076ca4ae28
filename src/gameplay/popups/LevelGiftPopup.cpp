/*
 * Shows a gift of coins, pays it out on a claim, and records its level as claimed when the popup
 * is destroyed.
 */
#include "gameplay/popups/LevelGiftPopup.h"

#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

void LevelGiftPopup::Initialize(const std::shared_ptr<const GiftModel>& gift) {
  level_ = gift->Level;
  coinCount_ = gift->Coins();
  CoinText->SetContent(std::to_string(coinCount_));
}

void LevelGiftPopup::ClaimClickAction() {
  ClosePopupClickNoTutorial(true);
  // The count is emptied before paying, so a second click gives nothing.
  const std::int32_t coins = std::exchange(coinCount_, 0);
  if (coins == 0) return;
  GiveToPlayer(CurrencyType::Coin, coins, "level_gift");
  PlayedGame().RewardAnimationController->AnimateWaitingRewards();
}

void LevelGiftPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  const Game* game = Game::Instance();
  // The popup can outlive the game, and then there is no record to write to.
  if (!game) return;
  game->RewardMechanicEntity->ClaimedLevelGifts.push_back(level_);
  SaveManager::SaveRewardMechanicEntity();
}

}  // namespace quillon
