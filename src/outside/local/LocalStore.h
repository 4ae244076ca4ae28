#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "outside/StandIn.h"
#include "outside/Store.h"

namespace quillon {

class Run;

/// A store that takes no money. It asks in a window whether to buy, and keeps its orders in a file of its own, which
/// outlives a wipe of the preferences. An order is on the disk before the game hears of it, and stays unfinished until
/// the game calls it complete; what is unfinished is delivered again at the next start.
class LocalStore final : public Store, public StandIn {
 public:
  static constexpr std::string_view FileName = "outside/store.json";

  /// The setting "store", in small letters.
  enum class Mood : std::uint8_t {
    On,
    Away,     ///< it can't be reached
    Failing,  ///< every payment fails
    Owned,    ///< it says of everything that the player has it already
  };
  Mood Behaviour = Mood::On;
  double StartSeconds = 0;   ///< until it has its products: "store_start_seconds"
  double AnswerSeconds = 0;  ///< from the player's yes to the delivery: "store_answer_seconds"

  explicit LocalStore(Run& run);

  /// Delivers the latest order once more, as stores sometimes do.
  void RepeatLastOrder();

  void InitialiseCore(const std::string& environment) override;
  CoreState Core() const override { return core_; }
  void AddProduct(const ProductDefinition& product) override;
  void Start(StoreListener& listener) override;
  std::vector<Product> Products() const override { return products_; }
  const Product* Find(std::string_view id) const override;
  void Purchase(const std::string& id) override;
  bool IsConnected() const override { return isConnected_; }
  void Connect(std::function<void(bool)> done) override;
  void FetchProducts(const std::vector<ProductDefinition>& products, int mostAttempts) override;
  void FetchOwned(std::function<void(const OwnedPurchases&)> fetched,
                  std::function<void(const StoreFailure&)> failed) override;
  void Restore(std::function<void(bool, const std::string&)> done) override;

 private:
  struct Order {
    std::string Id;
    std::string Product;
    bool IsKept = false;  ///< the player owns the product for good
    bool IsFinished = false;
    using Members = Fields<Field<&Order::Id>, Field<&Order::Product>, Field<&Order::IsKept>, Field<&Order::IsFinished>>;
  };
  struct Ledger {
    std::vector<Order> Orders;
    using Members = Fields<Field<&Ledger::Orders>>;
  };

  bool CanBeReached() const;
  void ListProducts();
  void UpdateReceipts();
  void Pay(const ProductDefinition& product);
  void Deliver(Order order);
  void Fail(const std::string& id, std::string_view reason);
  bool WriteLedger() const;

  Run& run_;
  StoreListener* listener_ = nullptr;
  CoreState core_ = CoreState::Uninitialised;
  bool isConnected_ = false;
  std::vector<ProductDefinition> definitions_;
  std::vector<Product> products_;
  Ledger ledger_;
};

}  // namespace quillon
