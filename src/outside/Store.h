#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace quillon {

/// A product as the game registers it.
struct ProductDefinition {
  std::string Id;
  bool IsConsumable = true;
  // A real store has a list of its own for these.
  std::int32_t PriceCent = 0;
  std::string TitleKey;
};

/// A product as the store knows it.
struct Product {
  std::string Id;
  std::string StoreId;
  std::string PriceText;      ///< in the player's currency, ready to be shown
  std::string TransactionId;  ///< of the latest purchase
  bool HasReceipt = false;    ///< the player owns it
};

/// One finished or unfinished purchase.
struct StoreOrder {
  std::string TransactionId;
  std::vector<std::string> ProductIds;
};

struct OwnedPurchases {
  std::vector<StoreOrder> Confirmed;
  std::vector<StoreOrder> Pending;
  std::vector<StoreOrder> Deferred;
};

struct StoreFailure {
  std::string Reason;
  std::string Message;  ///< may be empty

  /// The reason when the player owns the product already.
  static constexpr std::string_view DuplicateTransaction = "DuplicateTransaction";
};

/// What the game says to a delivery.
enum class PurchaseAnswer : std::uint8_t {
  Complete,
  Pending,  ///< the store is to deliver it again at the next start
};

/// What the store tells the game.
class StoreListener {
 public:
  /// The products can be read. Comes again after each fetch of products.
  virtual void OnStoreInitialised() = 0;
  virtual void OnStoreInitialiseFailed(const StoreFailure& failure) = 0;
  /// Something was bought. It may come without a click, for one that was left unfinished in an earlier run. No product
  /// when the store can't tell which.
  virtual PurchaseAnswer OnPurchased(const Product* product) = 0;
  virtual void OnPurchaseFailed(const Product* product, const StoreFailure& failure) = 0;

 protected:
  ~StoreListener() = default;
};

/// The platform's store. Every answer comes in a later frame, on the main thread.
class Store {
 public:
  enum class CoreState : std::uint8_t { Uninitialised, Initialising, Initialised };

  virtual ~Store() = default;

  // The online services that the store stands on come first.
  virtual void InitialiseCore(const std::string& environment) = 0;
  virtual CoreState Core() const = 0;

  // Then all products are registered, and the store is started once. An id may be registered twice.
  virtual void AddProduct(const ProductDefinition& product) = 0;
  virtual void Start(StoreListener& listener) = 0;

  virtual std::vector<Product> Products() const = 0;
  /// None for an unknown id.
  virtual const Product* Find(std::string_view id) const = 0;
  /// The listener hears of the end.
  virtual void Purchase(const std::string& id) = 0;

  virtual bool IsConnected() const = 0;
  virtual void Connect(std::function<void(bool isConnected)> done) = 0;
  /// Asks for products anew; that leads to another "initialised".
  virtual void FetchProducts(const std::vector<ProductDefinition>& products, int mostAttempts) = 0;
  virtual void FetchOwned(std::function<void(const OwnedPurchases&)> fetched,
                          std::function<void(const StoreFailure&)> failed) = 0;
  /// Delivers owned products once more, each as a purchase, where the platform knows this.
  virtual void Restore(std::function<void(bool isSuccess, const std::string& error)> done) = 0;
};

}  // namespace quillon
