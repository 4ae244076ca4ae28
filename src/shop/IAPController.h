#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/records/shop/IapPackageEntity.h"
#include "engine/core/Task.h"
#include "events/FirebaseEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "outside/Store.h"

namespace quillon {

struct ShopBasePackage;
struct ShopData;

/// The game's one way to the store. It connects and keeps trying, turns a tap on a price into a purchase, and turns
/// what the store delivers into goods, exactly once: the goods and the number of their transaction reach the disk
/// together, before the store hears that the purchase is complete.
///
///     EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = package.GetPlatformBasedPackageID()});
///     … void OnEvent(ShopEvents::PurchaseResult e) override;
class IAPController : public MorvelSubscriber,
                      public StoreListener,
                      public IEventReceiver<FirebaseEvents::SetShopTrigger>,
                      public IEventReceiver<ShopEvents::PurchasePackageClick>,
                      public IEventReceiver<ShopEvents::RestorePurchaseClick> {
 public:
  /// That of the game controller; none without one.
  static IAPController* Instance();
  static std::shared_ptr<const quillon::ShopData> ShopData();

  // The connection.

  /// Begins to connect; once that is done, it grants a purchase that has waited.
  void Initialize();
  bool IsInitialized() const { return isInitialized_; }
  /// None before the store has answered, and for what it doesn't know.
  const Product* GetProductWithId(std::string_view productId) const;
  /// Nothing in this game calls it.
  bool IsPackageInitialized(std::string_view productId) const { return GetProductWithId(productId); }
  const IapPackageEntity& GetIapPackageEntity() const { return *iapPackageEntity_; }
  /// What the package of that product costs, as analytics wants it; empty for an unknown one.
  std::string AnalyticsPriceString(const std::string& productId) const;

  // Buying.

  void BuyProductID(const std::string& productId);
  void RestorePurchases();
  /// Where in the game the latest purchase was begun.
  std::string EntryPointTrigger() const { return DeterminePurchaseTrigger(click_ && click_->IsPopup); }
  /// Whether it is the gold pass of the season that runs.
  static bool IsSeasonPassPackage(std::string_view productId);

  void OnStoreInitialised() override;
  void OnStoreInitialiseFailed(const StoreFailure& failure) override;
  PurchaseAnswer OnPurchased(const Product* product) override;
  void OnPurchaseFailed(const Product* product, const StoreFailure& failure) override;

  void OnCreated() override;

 private:
  void OnEvent(FirebaseEvents::SetShopTrigger e) override { trigger_ = e.Trigger; }
  void OnEvent(ShopEvents::PurchasePackageClick e) override;
  void OnEvent(ShopEvents::RestorePurchaseClick) override { RestorePurchases(); }

  Task<> Connect();
  Task<> SetUpStore(std::int64_t startTime);
  Task<> ReconnectAndRefetch();
  void CachePrices();
  void SaveRecord() const;

  std::string DeterminePurchaseTrigger(bool isPopup) const;
  // What was granted is complete, now or before. What can't be granted yet stays with the store.
  PurchaseAnswer ProcessPurchasingResultInternal(const Product* product);
  void TryProcessWaitingPurchase();
  Task<> CompleteLater();
  PurchaseAnswer ProcessValidPurchase(const Product& product);
  PurchaseAnswer PurchaseSuccess(const std::string& productId, const std::string& transactionId);
  void DismissLoading() const;
  void Announce(const ShopBasePackage& package, const ShopEvents::PurchaseResult& result) const;

  std::shared_ptr<IapPackageEntity> iapPackageEntity_ = std::make_shared<IapPackageEntity>();
  bool initializeStarted_ = false;
  bool purchasingInitializeCalled_ = false;
  bool isInitialized_ = false;
  std::vector<ProductDefinition> initialProductDefinitions_;

  std::optional<ShopEvents::PurchasePackageClick> click_;  ///< the latest of this run
  std::string awaited_;  ///< the product that the store was asked for; empty once it has answered
  std::string trigger_;
  std::optional<Product> waitingPurchase_;  ///< came before the records
  bool isToComplete_ = false;               ///< the store is to hear that an order was granted
  bool iosRestorePurchaseActive_ = false;   ///< what arrives now is owned already
};

}  // namespace quillon
