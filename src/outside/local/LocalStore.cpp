/*
 * Definitions gathered by AddProduct become products in ListProducts, which also delivers
 * unfinished orders. A purchase goes from the window through Pay into the ledger, then through
 * Deliver to the listener, whose answer decides whether the order is finished. Start has to come
 * before whatever reports to the listener, since it sets the listener and reads the ledger.
 * Receipts are derived from the ledger by UpdateReceipts, so they must be refreshed when orders
 * change.
 */
#include "outside/local/LocalStore.h"

#include <algorithm>

#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/scene/Object.h"
#include "engine/system/Files.h"
#include "outside/OutsideServices.h"
#include "outside/OutsideWindow.h"
#include "outside/local/LocalReporting.h"
#include "outside/local/TestStore.h"

namespace quillon {

constexpr std::string_view StoreIsAway = "PurchasingUnavailable";

LocalStore::LocalStore(Run& run)
    : StandIn(run.Answers()),
      StartSeconds(run.Settings().Number("store_start_seconds")),
      AnswerSeconds(run.Settings().Number("store_answer_seconds")),
      run_(run) {
  // Any other text leaves Behaviour at On.
  const std::string mood = run.Settings().Text("store");
  if (mood == "away") Behaviour = Mood::Away;
  if (mood == "failing") Behaviour = Mood::Failing;
  if (mood == "owned") Behaviour = Mood::Owned;
}

bool LocalStore::CanBeReached() const { return Behaviour != Mood::Away && run_.Platform().IsNetworkReachable; }

// The start.

void LocalStore::InitialiseCore(const std::string& environment) {
  Note("core", environment);
  core_ = CoreState::Initialising;
  Answer([this] { core_ = CoreState::Initialised; });
}

// The first definition of an id wins; a later one changes nothing, not even the price.
void LocalStore::AddProduct(const ProductDefinition& product) {
  if (std::ranges::find(definitions_, product.Id, &ProductDefinition::Id) == definitions_.end())
    definitions_.push_back(product);
}

void LocalStore::Start(StoreListener& listener) {
  Note("start");
  listener_ = &listener;
  // Without a file the ledger stays as it is; a text that can't be parsed gives an empty one.
  if (const auto text = run_.Files().Read(FileName)) ledger_ = FromJson<Ledger>(*text).value_or(Ledger());
  Answer(StartSeconds, [this] { ListProducts(); });
}

void LocalStore::Connect(std::function<void(bool)> done) {
  Note("connect");
  Answer([this, done] { done(isConnected_ = CanBeReached()); });
}

// The outcome goes to the listener, as after Start, and the number of attempts is ignored.
void LocalStore::FetchProducts(const std::vector<ProductDefinition>& products, int) {
  Note("products");
  for (const ProductDefinition& product : products) AddProduct(product);
  Answer(StartSeconds, [this] { ListProducts(); });
}

void LocalStore::ListProducts() {
  isConnected_ = CanBeReached();
  if (!isConnected_)
    return listener_->OnStoreInitialiseFailed({std::string(StoreIsAway), "the test store can't be reached"});

  products_.clear();
  for (const ProductDefinition& one : definitions_) {
    const std::int32_t cents = one.PriceCent;
    // The two digits of the cents are written singly to keep a zero: 405 gives 4, 0 and 5, so
    // "$4.05".
    products_.push_back(
        {.Id = one.Id, .StoreId = one.Id, .PriceText = JoinText("$", cents / 100, ".", cents / 10 % 10, cents % 10)});
  }
  UpdateReceipts();
  listener_->OnStoreInitialised();
  // Runs over a copy, so that whatever the listener does to the ledger during a delivery can't
  // upset the loop. The products are announced first, because Deliver needs them.
  for (const Order& order : std::vector(ledger_.Orders)) {
    if (!order.IsFinished) Deliver(order);
  }
}

// A kept product has a receipt for good, a consumable only while one of its orders is unfinished.
// With several orders the last one gives the transaction id.
void LocalStore::UpdateReceipts() {
  for (Product& product : products_) {
    product.HasReceipt = false;
    for (const Order& order : ledger_.Orders) {
      if (order.Product != product.Id) continue;
      product.TransactionId = order.Id;
      product.HasReceipt |= order.IsKept || !order.IsFinished;
    }
  }
}

// The pointer leads into products_, which ListProducts clears and refills, so it must not be held
// across a new listing.
const Product* LocalStore::Find(std::string_view id) const {
  const auto found = std::ranges::find(products_, id, &Product::Id);
  return found == products_.end() ? nullptr : &*found;
}

// Buying.

void LocalStore::Purchase(const std::string& id) {
  Note("purchase", id);
  Answer([this, id] {
    const Product* product = Find(id);
    if (!product) return Fail(id, "ProductUnavailable");
    if (!CanBeReached()) return Fail(id, StoreIsAway);
    if (OutsideWindow::Front()) return Fail(id, "ExistingPurchasePending");
    if (product->HasReceipt || Behaviour == Mood::Owned) return Fail(id, StoreFailure::DuplicateTransaction);

    // Always found, since each product was made from a definition and none is ever removed. The
    // callback below takes a copy, as the list may grow before the player answers.
    const ProductDefinition& definition = *std::ranges::find(definitions_, id, &ProductDefinition::Id);
    TestStore& window = *OutsideWindow::Open("TestStore").Owner().Get<TestStore>();
    window.Ask(definition.TitleKey, product->PriceText,
               [this, definition](bool buys) { buys ? Pay(definition) : Fail(definition.Id, "UserCancelled"); });
  });
}

void LocalStore::Pay(const ProductDefinition& product) {
  if (Behaviour == Mood::Failing) return Fail(product.Id, "PaymentDeclined");
  // With two orders in the ledger, the id ends in ".3".
  const Order order{.Id = JoinText("test.", Time::Device().UtcMilliseconds(), ".", ledger_.Orders.size() + 1),
                    .Product = product.Id,
                    .IsKept = !product.IsConsumable};
  ledger_.Orders.push_back(order);
  if (!WriteLedger()) {
    // Otherwise the order would be delivered at the next listing, though the game was told that it
    // failed.
    ledger_.Orders.pop_back();
    return Fail(product.Id, "Unknown");
  }
  // From here even a consumable has a receipt, so buying it again fails as a duplicate until this
  // order is finished.
  UpdateReceipts();
  Answer(AnswerSeconds, [this, order] { Deliver(order); });
}

/// One of a product that the game doesn't sell at present waits for a run in which it does.
void LocalStore::Deliver(Order order) {
  const Product* known = Find(order.Product);
  if (!known) return;
  // A copy, to carry the id of this very order; the entry in products_ has that of the latest.
  Product product = *known;
  product.TransactionId = order.Id;
  // The order stays unfinished and comes again with the next listing of products.
  if (listener_->OnPurchased(&product) == PurchaseAnswer::Pending) return Note("pending", order.Product);

  Order& kept = *std::ranges::find(ledger_.Orders, order.Id, &Order::Id);
  // A repeated delivery reaches the listener, but is not completed or reported for attribution a
  // second time.
  if (std::exchange(kept.IsFinished, true)) return;
  Note("complete", order.Product);
  WriteLedger();
  UpdateReceipts();
  // Null if another kind of attribution is in use, which then isn't told.
  if (auto* watcher = dynamic_cast<LocalAttribution*>(OutsideServices::Current().Attribution.get()))
    watcher->ObservePurchase(order.Id, order.Product);
}

void LocalStore::RepeatLastOrder() {
  if (!ledger_.Orders.empty()) Answer([this, order = ledger_.Orders.back()] { Deliver(order); });
}

void LocalStore::Fail(const std::string& id, std::string_view reason) {
  // The product is looked up when the answer runs, and the listener gets null if the store doesn't
  // have it.
  Answer(
      [this, id, failure = StoreFailure{std::string(reason), ""}] { listener_->OnPurchaseFailed(Find(id), failure); });
}

bool LocalStore::WriteLedger() const {
  // Without a data folder this counts as success, and the orders live in memory only.
  return run_.Files().DataFolder().empty() || run_.Files().Write(FileName, ToJson(ledger_));
}

// What the player owns.

void LocalStore::FetchOwned(std::function<void(const OwnedPurchases&)> fetched,
                            std::function<void(const StoreFailure&)> failed) {
  Note("owned");
  Answer([this, fetched, failed] {
    if (!CanBeReached()) return failed({std::string(StoreIsAway), ""});
    OwnedPurchases owned;
    for (const Order& order : ledger_.Orders) {
      // Finished consumables are used up and left out. A finished kept order is confirmed, and an
      // unfinished one of either kind is pending.
      if (order.IsKept || !order.IsFinished)
        (order.IsFinished ? owned.Confirmed : owned.Pending).push_back({order.Id, {order.Product}});
    }
    fetched(owned);
  });
}

void LocalStore::Restore(std::function<void(bool, const std::string&)> done) {
  Note("restore");
  Answer([this, done] {
    if (!CanBeReached()) return done(false, std::string(StoreIsAway));
    for (const Order& order : std::vector(ledger_.Orders)) {
      // Finished orders are included: the listener hears of them again, and Deliver then stops
      // before changing the ledger.
      if (order.IsKept) Deliver(order);
    }
    done(true, "");
  });
}

}  // namespace quillon
