#pragma once
#include <memory>
#include <vector>

#include "engine/ui/Image.h"
#include "events/ShopEvents.h"
#include "home/icons/TokenIcon.h"

namespace quillon {

struct ShopPiggyBankPackage;

/// Shows what the piggy bank holds, lets the coins of a win drop in, and pays them out when it is bought.
class PiggyBankIconInner : public TokenIconInner,
                           public IEventReceiver<MetaEvents::SetPiggyBankIcon>,
                           public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  Ref<Text> CoinCount;
  std::vector<Ref<Image>> Tokens;
  using Members = Fields<Field<&PiggyBankIconInner::CoinCount>, Field<&PiggyBankIconInner::Tokens>>;

  using BaseHomeIconInner::Initialize;
  /// Unless it is the initial load, the number stays behind until coins have flown in.
  void Initialize(std::shared_ptr<ShopPiggyBankPackage> package, bool initialLoad);
  Task<> AnimateToken(std::int32_t count);
  /// Halves go to the even neighbour.
  static std::int32_t CalculateCoinIncreaseWithToken(std::int32_t totalIncrement, std::int32_t tokenCount);

  void SetName() override { IconName = "PiggyBank"; }
  void ClickActionIcon() override;
  void OnDisabled() override;

 private:
  void OnEvent(MetaEvents::SetPiggyBankIcon) override { ShowCoinsHeld(); }
  void OnEvent(ShopEvents::PurchaseResult e) override;

  void ChangeCoinText(std::int32_t value);
  void ShowCoinsHeld();
  void TakeCoins(std::int32_t coins, bool isLast);

  std::shared_ptr<ShopPiggyBankPackage> offerData_;
  std::int32_t previousCoinCount_ = 0;  ///< the number shown
};

/// The piggy bank's place at home, from its level on.
class PiggyBankIconOuter : public BaseHomeIconOuter, public IEventReceiver<MetaEvents::MetaDataInitialized> {
 public:
  Task<IconInitResponse> InitAction(IconTurn turn) override;
  void OnEnabled() override;

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override;

  void CheckIfEnable();
  PiggyBankIconInner& Inner() const { return dynamic_cast<PiggyBankIconInner&>(*InnerParent); }

  bool metaInitialized_ = false;
};

}  // namespace quillon
