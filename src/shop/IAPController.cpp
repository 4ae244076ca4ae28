/*
 * Carries a purchase from the tap to the goods. Connect brings up the store's core and repeats
 * SetUpStore until OnStoreInitialised sets isInitialized_; before that, BuyProductID and
 * RestorePurchases refuse. A click goes through BuyProductID to the store, and its delivery comes
 * back through OnPurchased and ProcessPurchasingResultInternal to PurchaseSuccess, which grants,
 * marks the transaction and calls Announce. The answer to the store depends on the records being
 * written, and CompleteLater catches up where it had to be Pending for an order already granted.
 * The flows share click_, awaited_ and the restore flag, so the order in which these change
 * matters.
 */
#include "shop/IAPController.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Preferences.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/OutsideServices.h"
#include "services/attribution/PurchaseTriggerStore.h"
#include "shop/catalogue/ShopData.h"
#include "shop/purchases/Grants.h"
#include "shop/purchases/OwnedProducts.h"

namespace quillon {

static Store& TheStore() { return *OutsideServices::Current().Store; }

static const UserEntity* Buyer() { return PlayedGame().UserEntity.get(); }

IAPController* IAPController::Instance() { return PlayedGame().IAPController.Get(); }

std::shared_ptr<const ShopData> IAPController::ShopData() { return ShopData::Current(); }

void IAPController::OnCreated() {
  MorvelSubscriber::OnCreated();
  // On iOS the flag is up from the start, so kept products that arrive before the first tap count
  // as restored and not as bought. A tap on a price takes it down.
  iosRestorePurchaseActive_ = UtilsGeneral::IsDeviceIOS();
  try {
    if (auto saved = UtilsData::Load<IapPackageEntity>(IapPackageEntity::Key)) *iapPackageEntity_ = std::move(*saved);
  } catch (const std::exception& damage) {
    LogManager::LogWarning(damage.what());  // the store tells its prices again
  }
}

void IAPController::SaveRecord() const { UtilsData::SaveObject(IapPackageEntity::Key, iapPackageEntity_); }

// The connection.

void IAPController::Initialize() {
  // May be called again at any time: once the store is ready it only looks for a waiting purchase,
  // and before that the exchange lets a single Connect loop start.
  if (isInitialized_) return TryProcessWaitingPurchase();
  if (!std::exchange(initializeStarted_, true)) Connect().Under(LifeToken());
}

static void ReportStoreFunnel(SessionStartFunnelStatus status, std::int64_t milliseconds) {
  EventBus<FirebaseEvents::SessionStartFunnel>::Raise(
      {.StepName = SessionStartFunnelStep::init_iap, .StepDuration = milliseconds, .Status = status});
}

Task<> IAPController::Connect() {
  const std::int64_t startTime = UtilsDate::CurrentMillisecondUtc();
  ReportStoreFunnel(SessionStartFunnelStatus::start, 0);
  // There is no limit to the tries. An exception from the core is caught by Attempt, and the state
  // is looked at again a second later.
  while (TheStore().Core() != Store::CoreState::Initialised) {
    Attempt("", [] { TheStore().InitialiseCore(UtilsGeneral::IsDeviceEditor() ? "debug" : "production"); });
    co_await RealSeconds(1);
  }
  // The first round registers the products and starts the store; later rounds find
  // purchasingInitializeCalled_ set and only reconnect and fetch. The loop ends when
  // OnStoreInitialised has set isInitialized_, which SetUpStore itself doesn't do.
  while (!isInitialized_) {
    co_await SetUpStore(startTime).Under(LifeToken());
    co_await RealSeconds(5);
  }
}

/// Remote values change the packages of the catalogue, and can't add others: what they say of those would go unseen.
static void WarnOfUnknownPackages(const ShopData& catalogue) {
  const std::vector<ShopData::Package> packages = catalogue.GetAllPackages();
  // Each record gets one warning at most, and the order of the tests decides which: unknown id,
  // then repeated, then unused. The last needs price and Android id to match as well, since a
  // record that was applied shows in the package's values.
  auto check = [&](std::string_view key, const auto& sent, auto id) {
    for (auto one = sent.begin(); one != sent.end(); ++one) {
      const auto isMeant = [&](const auto& package) { return package->ID == one->ID; };
      const auto isUsed = [&](const auto& package) {
        const VeskShopItemModel values = package->GetValues();
        return isMeant(package) && values.PriceCent == one->PriceCent &&
               values.AndroidPackageID == one->AndroidPackageID;
      };
      if (std::ranges::none_of(packages, isMeant)) {
        Log::Warning(key, ": ShopData.json has no package ", one->ID);
      } else if (std::ranges::count(sent.begin(), one, id(*one), id)) {
        // Only the records before this one are counted. With the ids 7, 9, 7 the first 7 finds
        // none and passes, while the last finds one and is reported.
        Log::Warning(key, ": package ", one->ID, " is listed twice, and the first record holds");
      } else if (std::ranges::none_of(packages, isUsed)) {
        Log::Warning(key, ": the record of package ", one->ID,
                     " is ignored: it is in the wrong list, or its Tier is wrong");
      }
    }
  };
  constexpr std::string_view key = Features::KeyShopConfig;
  const auto number = [](const VeskShopItemModel& one) { return one.ID; };
  // Special packages may share an id across tiers, so only the pair counts as a repeat: 3 with
  // tier 1 and 3 with tier 2 are two records.
  const auto tier = [](const VeskShopSpecialItemModel& one) { return std::pair(one.ID, one.Tier); };
  if (const VeskShopConfig* shop = CurrentShopConfig()) {
    check(key, shop->ShopBasePackages, number);
    check(key, shop->ShopCoinPackages, number);
    check(key, shop->ShopBundlePackages, number);
    check(key, shop->ShopSpecialPackages, tier);
  }
  if (const VeskCosmeticConfig* looks = CurrentCosmeticConfig()) {
    // One that only costs gems needs no package.
    std::vector<VeskShopItemModel> sold;
    std::ranges::copy_if(looks->ShopCosmeticPackages, std::back_inserter(sold),
                         [](const auto& set) { return set.PriceCent > 0; });
    check(Features::KeyCosmeticConfig, sold, number);
  }
}

/// That is how a package ends, but also what comes of a price or an id that was forgotten.
static void TellWhatIsNotSold(const ShopData& catalogue) {
  for (const ShopData::Package& package : catalogue.GetAllPackages()) {
    // Prices are whole cents, so 5 draws the warning below, while 50 and 499 don't. It comes
    // before the sale check, as a package with such a price may well be on sale.
    const std::int32_t cents = package->GetValues().PriceCent;
    if (cents > 0 && cents < 50)
      Log::Warning("Package ", package->ID, " costs only ", cents, " cents: was its price in dollars?");
    if (catalogue.IsOnSale(*package)) continue;
    Log::Info(package->As<ShopTileSetPackage>() ? Features::KeyCosmeticConfig : Features::KeyShopConfig, ": package ",
              package->ID, " isn't sold, as it has no ",
              cents > 0 ? "goods, or no store id of its own" : "price in whole cents");
  }
  const VeskCosmeticConfig* looks = CurrentCosmeticConfig();
  // Both branches yield a vector of the loop's own, which lives until the loop ends; without a
  // configuration it is empty and nothing is reported.
  for (const VeskCosmeticItemModel& set : looks ? looks->ShopCosmeticPackages : std::vector<VeskCosmeticItemModel>()) {
    if (set.CosmeticCurrencyCost < 1 && set.PriceCent < 1)
      Log::Info(Features::KeyCosmeticConfig, ": tile set ", set.TileSetIndex,
                " isn't sold, as it has neither a CosmeticCurrencyCost nor a PriceCent");
  }
}

Task<> IAPController::SetUpStore(std::int64_t startTime) {
  co_await RealSeconds(0.1);
  // The store may have become ready during the short wait or the pause in Connect, and then
  // nothing is left to set up.
  if (isInitialized_) co_return;
  if (purchasingInitializeCalled_) co_return co_await ReconnectAndRefetch().Under(LifeToken());

  // Products are registered once, and the remote configuration may call them otherwise.
  co_await Until([] { return *VeskClient::GetFeaturesResponded && ShopData(); });
  WarnOfUnknownPackages(*ShopData());
  TellWhatIsNotSold(*ShopData());
  for (const ShopData::Package& package : ShopData()->GetAllPackages()) {
    // An id that two packages claim belongs to the one which would be granted.
    if (ShopData()->GetPackageFromID(package->GetPlatformBasedPackageID()) != package) continue;
    // The definitions are kept as well as registered, because ReconnectAndRefetch asks for the
    // same list again and does nothing while it is empty.
    initialProductDefinitions_.push_back({.Id = package->GetPlatformBasedPackageID(),
                                          .IsConsumable = !package->IsNonConsumable,
                                          .PriceCent = package->GetValues().PriceCent,
                                          .TitleKey = package->GetLocalizationKeys().Name});
    TheStore().AddProduct(initialProductDefinitions_.back());
  }
  // Set before the start, so that any later round takes the reconnecting path and no product is
  // registered a second time.
  purchasingInitializeCalled_ = true;
  TheStore().Start(*this);
  // The duration runs from the beginning of Connect and includes the wait for the remote
  // configuration. It is sent once Start has returned, whether or not the store has reported
  // itself ready.
  ReportStoreFunnel(SessionStartFunnelStatus::finish, UtilsDate::CurrentMillisecondUtc() - startTime);
}

Task<> IAPController::ReconnectAndRefetch() {
  constexpr int mostAttempts = 5;
  if (initialProductDefinitions_.empty()) co_return;
  if (!TheStore().IsConnected()) {
    // The callback holds its own copy of the completion and not a reference into this coroutine's
    // frame. Its value isn't read afterwards: the fetch is tried even if the store reports that it
    // didn't connect.
    const Completion<bool> connected;
    auto connect = [&] { TheStore().Connect([connected](bool isConnected) { connected.Set(isConnected); }); };
    if (!Attempt("IAPController store reconnect failed: ", connect)) co_return;
    co_await connected;
  }
  Attempt("IAPController product refetch failed: ",
          [&] { TheStore().FetchProducts(initialProductDefinitions_, mostAttempts); });
}

void IAPController::OnStoreInitialised() {
  // Without a user record the flag stays down, so Connect goes on with its rounds and this can be
  // called again when the record is there.
  if (!Buyer()) return;
  LogManager::Log("IAPController OnInitialized: PASS");
  // Raised before the event, so that a receiver which asks for a product already gets an answer.
  // The Attempt around the event keeps a failing screen from stopping the receipts and the waiting
  // purchase.
  isInitialized_ = true;
  Attempt(ScreenFailed, [] { EventBus<ShopEvents::ShopConnectionInitialized>::Raise({}); });
  OwnedProducts::ApplyReceipts(TheStore());
  TryProcessWaitingPurchase();
  CachePrices();
}

void IAPController::OnStoreInitialiseFailed(const StoreFailure& failure) {
  LogManager::Log("IAPController OnInitializeFailed: ", failure.Reason, " ", failure.Message);
}

void IAPController::CachePrices() {
  const std::vector<Product> products = TheStore().Products();
  // An empty answer leaves the prices of an earlier run in place; otherwise the whole list is
  // replaced, so products that are gone don't linger.
  if (products.empty()) return;
  iapPackageEntity_->IapPackages.clear();
  std::string lines = "IAPController";
  for (const Product& product : products) {
    iapPackageEntity_->AddNewLocalPrice(product.Id, product.PriceText);
    lines += JoinText("\nDefinitionID: ", product.Id, " Store ID: ", product.StoreId, " MetaData: ", product.PriceText);
  }
  LogManager::Log(lines);
  iapPackageEntity_->LocalizedPricesSavedBefore = true;
  SaveRecord();
}

const Product* IAPController::GetProductWithId(std::string_view productId) const {
  return isInitialized_ && !IsBlank(productId) ? TheStore().Find(productId) : nullptr;
}

std::string IAPController::AnalyticsPriceString(const std::string& productId) const {
  const ShopData::Package package = ShopData() ? ShopData()->GetPackageFromID(productId) : nullptr;
  return package ? package->AnalyticsPriceString() : "";
}

// From the tap to the store.

std::string IAPController::DeterminePurchaseTrigger(bool isPopup) const {
  // A popup uses the trigger that was set by event, if there is one. Everything else is named
  // after the screen that is open now.
  return isPopup && !trigger_.empty() ? trigger_ : ShopTriggerOfScreen();
}

/// For attribution, which sees the purchase by itself and asks later where it was begun.
static void NoteTrigger(std::string_view warning, const std::string& transactionId, const std::string& productId,
                        const std::string& trigger) {
  Attempt(warning, [&] { PurchaseTriggerStore::Put(transactionId, productId, trigger, Buyer() ? Buyer()->Level : 0); });
}
constexpr std::string_view EarlyNoteFailed = "IAPController early PurchaseTriggerStore.Put failed: ";

void IAPController::OnEvent(ShopEvents::PurchasePackageClick e) {
  // One purchase at a time: awaited_ is emptied by the store's answer, and until then further taps
  // are only logged.
  if (!awaited_.empty()) return LogManager::Log("The store works on ", awaited_, ". It isn't asked for anything else.");
  iosRestorePurchaseActive_ = false;
  // Must come before the note, because EntryPointTrigger reads click_. The transaction has no
  // number yet, so the note is made under an empty one.
  click_ = e;
  NoteTrigger(EarlyNoteFailed, "", e.RequestedPackageID, EntryPointTrigger());
  BuyProductID(e.RequestedPackageID);
}

void IAPController::BuyProductID(const std::string& productId) {
  // Both refusals come before the loading popup is raised, since no answer from the store would
  // follow to take it down.
  if (!isInitialized_) return LogManager::Log("BuyProductID FAIL. Not initialized.");
  if (IsBlank(productId)) return LogManager::Log("BuyProductID FAIL. Product ID empty.");
  EventBus<ShopEvents::TriggerLoadingPopup>::Raise({});
  LogManager::Log("Purchasing product asynchronous: '", productId, "'");
  // Set before the store is asked, so that an answer which arrives within the call finds it and
  // can clear it.
  awaited_ = productId;
  // One that is paid for already is neither sold again nor changed.
  const Product* product = GetProductWithId(productId);
  const ShopData::Package package = ShopData() ? ShopData()->GetPackageFromID(productId) : nullptr;
  // Keeps what was offered at the moment of buying; PurchaseSuccess looks it up with FindOrder
  // when the delivery comes.
  if (package && !(product && product->HasReceipt)) NoteOrder(*package);
  TheStore().Purchase(productId);
}

void IAPController::RestorePurchases() {
  if (!isInitialized_) return LogManager::Log("RestorePurchases FAIL. Not initialized.");
  if (!UtilsGeneral::IsDeviceIOS())
    return LogManager::Log("RestorePurchases FAIL. Not supported on this platform. Current = ",
                           UtilsGeneral::GetPlatformName());
  LogManager::Log("RestorePurchases started ...");
  // Raised before the store is asked, as the deliveries are judged by it. The callback only logs;
  // the goods come through OnPurchased.
  iosRestorePurchaseActive_ = true;
  TheStore().Restore([](bool isSuccess, const std::string& error) {
    LogManager::Log("RestorePurchases continuing: ", isSuccess ? "True" : "False",
                    " has error: ", error.empty() ? "false" : error);
  });
}

// From the store to the goods.

/// The store may deliver an old order while the player waits for another.
void IAPController::DismissLoading() const {
  if (awaited_.empty()) EventBus<ShopEvents::DismissLoadingPopup>::Raise({});
}

/// Nothing of a purchase is stored before this, so a run that is killed meanwhile has neither goods nor number, and
/// the store delivers again. False if the disk refuses a second try too.
static bool WriteRecords() {
  PlayedGame().SaveManager->FinishSaving();
  return Run::Current().Preferences().WriteNow();
}

PurchaseAnswer IAPController::OnPurchased(const Product* product) {
  const bool isOld = product && iapPackageEntity_->IsTransactionGranted(product->TransactionId);
  // While A is awaited, a delivery of B or of an A whose transaction was granted before leaves
  // awaited_ alone, and the loading popup stays. A new transaction of A ends the wait, and so does
  // a null product.
  if (!product || (product->Id == awaited_ && !isOld)) awaited_.clear();
  // Stays Pending if the processing throws, so the store keeps the order and can deliver it again.
  PurchaseAnswer answer = PurchaseAnswer::Pending;
  auto process = [&] { answer = ProcessPurchasingResultInternal(product); };
  if (!Attempt("IAPController ProcessPurchasingResultInternal method returned an exception: ", process))
    Attempt(ScreenFailed, [this] { DismissLoading(); });
  // The goods are granted in memory but not on disk, so the store must not drop the order yet.
  // CompleteLater writes again and fetches; the next delivery then finds its transaction marked
  // and is answered with Complete, without a second grant.
  if (answer == PurchaseAnswer::Complete && !WriteRecords()) {
    answer = PurchaseAnswer::Pending;
    CompleteLater().Under(LifeToken());
  }
  return answer;
}

PurchaseAnswer IAPController::ProcessPurchasingResultInternal(const Product* product) {
  if (!product) {
    waitingPurchase_.reset();
    DismissLoading();
    return PurchaseAnswer::Pending;
  }
  const std::string& id = product->Id;
  const bool isKept = id == OwnedProducts::GetNoAdsId() || OwnedProducts::TryGetTileSetIndex(id);
  // A kept product that was restored before brings nothing new, so it is completed without goods
  // or popup. Outside a restore the same id goes on to the check of its transaction.
  if (isKept && iosRestorePurchaseActive_ && iapPackageEntity_->IsPreviouslyRestoredNonConsumable(id)) {
    LogManager::Log("IAPPurchase skipped . Since it is already restored: ", id);
    return PurchaseAnswer::Complete;
  }

  // The second note for a tapped purchase, now with its transaction number. It is made before the
  // records are looked for, so a purchase that has to wait is noted too.
  NoteTrigger(EarlyNoteFailed, product->TransactionId, id, EntryPointTrigger());
  LogManager::Log("IAPPurchase product ID: ", id);
  if (Buyer()) return ProcessValidPurchase(*product);
  // A copy, because the pointer is the store's. There is room for one: a later purchase replaces
  // it, and the earlier is still pending at the store.
  waitingPurchase_ = *product;
  LogManager::Log("IAPPurchase Has Waiting Purchase");
  return PurchaseAnswer::Pending;
}

void IAPController::TryProcessWaitingPurchase() {
  // The slot is emptied before anything is granted, so a call that comes in meanwhile finds
  // nothing to grant again.
  const std::optional<Product> product = std::exchange(waitingPurchase_, std::nullopt);
  if (!product) return;
  ProcessValidPurchase(*product);
  WriteRecords();
  // The store was told Pending when this purchase arrived, and the answer of ProcessValidPurchase
  // can't reach it from here. The fetch in CompleteLater gives it the occasion to deliver again
  // and hear the result.
  CompleteLater().Under(LifeToken());
}

/// The store still has an order as pending that was granted. Until it hears the rest, it won't sell that product anew.
Task<> IAPController::CompleteLater() {
  // One round serves all orders that wait, so further calls leave at once while it runs.
  if (std::exchange(isToComplete_, true)) co_return;
  do co_await RealSeconds(10);
  while (!WriteRecords());
  // Lowered before the fetch, so that an order delivered by it whose write fails can begin a new
  // round.
  isToComplete_ = false;
  co_await ReconnectAndRefetch().Under(LifeToken());
}

PurchaseAnswer IAPController::ProcessValidPurchase(const Product& product) {
  const PurchaseAnswer answer = PurchaseSuccess(product.Id, product.TransactionId);
  // Only now, as PurchaseSuccess reads the flag to tell a restored product from a bought one.
  iosRestorePurchaseActive_ = false;
  return answer;
}

PurchaseAnswer IAPController::PurchaseSuccess(const std::string& productId, const std::string& transactionId) {
  // The first of the checks, because a granted transaction must be completed even if its package
  // has since left the catalogue.
  if (iapPackageEntity_->IsTransactionGranted(transactionId)) {
    LogManager::LogWarning("IAPController purchase already granted, skipping: ", productId, " tx=", transactionId);
    DismissLoading();
    return PurchaseAnswer::Complete;
  }

  const bool isRestored = iosRestorePurchaseActive_ && OwnedProducts::IsNonConsumable(productId);
  if (isRestored && iapPackageEntity_->IsPreviouslyRestoredNonConsumable(productId)) {
    LogManager::Log("Trying to restore already restored purchase, exiting.");
    return PurchaseAnswer::Complete;
  }

  const ShopData::Package package = ShopData() ? ShopData()->GetPackageFromID(productId) : nullptr;
  // A restored product is never thanked for. On Android neither is a delivery without a tap in
  // this run; on other devices it is.
  const bool showsResult = !isRestored && (click_ || !UtilsGeneral::IsDeviceAndroid());
  // The configuration may have changed since the player has paid.
  const auto order = package ? FindOrder(*package) : std::nullopt;
  const bool hasGoods = package && ShopData()->CanBeGranted(*package, order ? &*order : nullptr);
  // A null result means that nothing was given, and the order is answered with Pending. The
  // transaction is marked only after this step, so an exception in it leaves the order open for
  // another delivery.
  const auto amounts = hasGoods ? ProcessIAPExtraData(*package, {.ShowResultPopup = showsResult}) : nullptr;
  if (!amounts) {
    LogManager::LogWarning("IAPController there is nothing to give for ", productId, " now: it waits at the store.");
    DismissLoading();
    return PurchaseAnswer::Pending;
  }
  // In a statement of its own, since the || below would skip the call whenever the transaction is
  // new.
  const bool isNewRestore = isRestored && iapPackageEntity_->AddPurchasedNonConsumable(productId);
  if (iapPackageEntity_->MarkTransactionGranted(transactionId) || isNewRestore) SaveRecord();

  const auto* tier = package->As<SpecialOfferData>();
  const bool isSuperDeal = tier && tier->SpecialOfferType == SpecialOfferType::SuperDeal;
  Announce(*package, {.PackageID = productId,
                      .TransactionID = transactionId,
                      .IsPopup = click_ && click_->IsPopup,
                      .ForcePopup = click_ && click_->ForcePopup,
                      .IsSuccess = true,
                      .IsNoAds = isSuperDeal || package->As<ShopNoAdsPackage>(),
                      .IsSeasonPass = package->As<ShopSeasonPassPackage>() != nullptr,
                      .AmountList = amounts,
                      .ShowResultPopup = showsResult,
                      .SpecialOfferType = tier ? tier->GetValues().SpecialOfferType : SpecialOfferType::Empty});
  return PurchaseAnswer::Complete;
}

void IAPController::Announce(const ShopBasePackage& package, const ShopEvents::PurchaseResult& result) const {
  // The goods are already granted here. An exception that escaped would turn the answer to
  // Pending, so each broadcast has its own Attempt, and a failing screen doesn't keep analytics
  // from hearing of the purchase.
  auto tellScreens = [&] {
    // The thank-you puts the dim back. Without one it would stay, and nothing behind it could be tapped.
    const bool isThanked = result.ShowResultPopup && (MorvelBase::IsMeta() || MorvelBase::IsGameplay());
    if (isThanked && package.As<ShopTileSetPackage>())
      EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = 1});
    EventBus<ShopEvents::PurchaseResult>::Raise(result);
  };
  if (!Attempt(ScreenFailed, tellScreens)) Attempt(ScreenFailed, [this] { DismissLoading(); });
  // Its icon has done this, if there is one and it has heard.
  if (package.As<ShopPiggyBankPackage>()) PayOutPiggyBank();

  const std::string trigger = DeterminePurchaseTrigger(result.IsPopup);
  Attempt(ScreenFailed, [&] {
    EventBus<FirebaseEvents::PurchaseSuccess>::Raise(
        {result.PackageID, result.AmountList, trigger, result.TransactionID});
  });
  NoteTrigger("IAPController PurchaseTriggerStore.Put failed: ", result.TransactionID, result.PackageID, trigger);
}

void IAPController::OnPurchaseFailed(const Product* product, const StoreFailure& failure) {
  // Cleared before the result is raised, so that a receiver can begin another purchase at once.
  awaited_.clear();
  // Falls back from the store's product to the latest click, and to an empty id if there is
  // neither.
  const std::string id = product ? product->Id : click_ ? click_->RequestedPackageID : "";
  LogManager::Log("IAPController OnPurchaseFailed: ", id, " ", failure.Reason);
  // The store already has this purchase, so ownership is restored by id and the owned purchases
  // are fetched again; the screens still get the result below.
  if (failure.Reason == StoreFailure::DuplicateTransaction) {
    OwnedProducts::RestoreOwnedProductIfApplicable(id, "duplicate transaction");
    OwnedProducts::RefetchOwnedPurchases(TheStore(), "duplicate transaction");
  }
  EventBus<ShopEvents::PurchaseResult>::Raise(
      {.IsPopup = click_ && click_->IsPopup, .IsSeasonPass = IsSeasonPassPackage(id), .ShowResultPopup = true});
}

bool IAPController::IsSeasonPassPackage(std::string_view productId) {
  // Without a running season or a catalogue no product counts as the pass, not even one that was a
  // pass before.
  if (!PlayedGame().ActiveSeason->Available || !ShopData()) return false;
  const auto package = ShopData()->GetSeasonPassPackage();
  return package && package->GetPlatformBasedPackageID() == productId;
}

}  // namespace quillon
