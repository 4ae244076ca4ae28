/*
 * Connects the attribution service to the store and answers its question of what to report with a
 * purchase. The service calls ParametersOfPurchase, which brings the store's lists into one form
 * and has ResolveSet look up each element in PurchaseTriggerStore. The first known purchase
 * supplies the trigger and level; otherwise a fixed unresolved trigger is returned. The store must
 * be warmed before the service is connected.
 */
#include "services/attribution/PurchaseConnector.h"

#include <span>

#include "engine/Run.h"
#include "engine/core/EnumNames.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "services/attribution/PurchaseTriggerStore.h"

namespace quillon {
namespace {

using Candidates = std::span<const std::string_view>;
// Tried in this order, and the first key with text wins. The same holds for the product keys.
constexpr std::string_view ConnectorOrderKeyCandidates[] = {
    "orderId",           "order_id",      "transactionId", "transaction_id", "transactionIdentifier",
    "af_transaction_id", "purchaseToken", "purchase_token"};
constexpr std::string_view ConnectorProductKeyCandidates[] = {"productId", "product_id", "productIdentifier",
                                                              "sku",       "skus",       "af_content_id"};

std::string_view FirstTextIn(const JsonValue& object, Candidates keys) {
  for (std::string_view key : keys) {
    const JsonValue& value = object[key];
    // A list counts by its first item, so "skus" holding "gold" and "gems" gives "gold". The view
    // returned points into the object, which must outlive it.
    const std::string_view text = value.Items().empty() ? value.Text() : value.Items().front().Text();
    if (!text.empty()) return text;
  }
  return {};
}

/// In the object itself, or else in one that it holds.
std::string_view Extract(const JsonValue& object, Candidates keys) {
  // Keys of the object itself win over nested ones, and the search goes only one level down.
  std::string_view text = FirstTextIn(object, keys);
  for (const auto& [name, inner] : object.Members()) {
    if (text.empty()) text = FirstTextIn(inner, keys);
  }
  return text;
}

JsonValue Unpacked(const JsonValue& element) {
  const std::string_view text = element.Text();
  const std::size_t first = text.find_first_not_of(" \t\r\n");
  // Only text whose first visible character is an opening brace is parsed. Other text, and text
  // that fails to parse, comes back unchanged and is then treated as an id.
  if (first == text.npos || text[first] != '{') return element;
  return FromJson<JsonValue>(text, {.Source = "a purchase"}).value_or(element);
}

/// Nothing, an empty object, when no element is known.
JsonValue ResolveSet(const JsonValue& set) {
  JsonValue result = JsonValue::Object();
  for (const JsonValue& packed : set.Items()) {
    // Must live until the lookup below is done, since the transaction and product views point into
    // it.
    const JsonValue element = Unpacked(packed);
    const bool isId = element.Kind() == JsonKind::Text;
    // A bare id doesn't tell which kind it is, so the same text is tried as both transaction and
    // product.
    const std::string_view transaction = isId ? element.Text() : Extract(element, ConnectorOrderKeyCandidates);
    const std::string_view product = isId ? element.Text() : Extract(element, ConnectorProductKeyCandidates);
    if (const auto entry = PurchaseTriggerStore::TryResolve(transaction, product)) {
      if (!entry->trigger.empty()) result.Set("trigger", entry->trigger);
      // Level 0 or less is left out of the answer. An entry with neither trigger nor level gives
      // an empty result, which the caller takes as not found.
      if (entry->level > 0) result.Set("af_level", entry->level);
      break;
    }
    // A bare text may be a transaction's token, or a whole receipt.
    Log::Warning("[AF-PC] unresolved element. type=", EnumName(packed.Kind()), " product='", isId ? "" : product, "'");
  }
  return result;
}

/// Android's store tells more of a purchase than is needed.
JsonValue OnNewPurchases(const JsonValue& events) {
  JsonValue products = JsonValue::List();
  // Each event is reduced to its token and first product id. One that has neither still adds an
  // empty object, which then resolves to nothing.
  for (const JsonValue& event : events.Items()) {
    if (event.IsNull()) continue;
    JsonValue purchase = JsonValue::Object();
    const JsonValue::ItemList& ids = event["productIds"].Items();
    if (!event["purchaseToken"].Text().empty()) purchase.Set("purchaseToken", event["purchaseToken"]);
    if (!ids.empty() && !ids.front().Text().empty()) purchase.Set("productId", ids.front());
    products.Add(std::move(purchase));
  }
  return ResolveConnectorPurchaseParams(products, JsonValue::List(), "billing");
}

JsonValue ParametersOfPurchase(Attribution::PurchaseSource source, const JsonValue& products,
                               const JsonValue& transactions) {
  if (source == Attribution::PurchaseSource::Android) return OnNewPurchases(products);
  // Here the source only chooses the label that appears in the log.
  return ResolveConnectorPurchaseParams(products, transactions,
                                        source == Attribution::PurchaseSource::StoreKit2 ? "sk2" : "billing");
}

}  // namespace

JsonValue ResolveConnectorPurchaseParams(const JsonValue& products, const JsonValue& transactions,
                                         std::string_view source) {
  // Transactions are consulted only when the products gave nothing, so the two results are never
  // mixed.
  for (const JsonValue* set : {&products, &transactions}) {
    const JsonValue result = ResolveSet(*set);
    if (result.Members().empty()) continue;
    std::string keys;
    for (const auto& [key, value] : result.Members()) keys += JoinText(keys.empty() ? "" : ", ", key);
    Log::Info("[AF-PC] data source (", source, ") resolved: ", keys);
    return result;
  }
  // In the log -1 means that the list was null, 0 that it was there but empty.
  auto count = [](const JsonValue& set) { return set.IsNull() ? -1 : std::ssize(set.Items()); };
  Log::Info("[AF-PC] data source (", source, ") no mapping found. products=", count(products),
            " transactions=", count(transactions));
  return JsonValue::Object({{"trigger", ConnectorUnresolvedTrigger}});
}

bool ResolvePurchaseSandboxEnvironment(bool isTester) {
  // Never a sandbox on iOS, not even for testers; elsewhere a tester or a developer build is
  // enough.
  return !UtilsGeneral::IsDeviceIOS() && (isTester || Run::Current().Platform().IsDeveloperBuild);
}

void InitializePurchaseConnector(Attribution& service, bool isTester) {
  const bool isSandbox = ResolvePurchaseSandboxEnvironment(isTester);
  LogManager::LogAll("AppsflyerController Purchase Connector init. sandbox=", isSandbox ? "True" : "False",
                     " tester=", isTester ? "True" : "False");
  // TryResolve reads only the cache and doesn't load it. Without this step, purchases of an
  // earlier run would stay unresolved until the first Put.
  PurchaseTriggerStore::Warm();
  // A store's answer may hold the receipt: only its beginning, with the verdict, is logged.
  constexpr std::size_t verdict = 60;
  service.ConnectPurchases(
      {.Store = "google",
       .IsSandbox = isSandbox,
       .LogsPurchases = true,
       .Parameters = ParametersOfPurchase,
       .Validated =
           [](const std::string& info) { LogManager::LogAll("[AF-PC] validation info: ", info.substr(0, verdict)); },
       .ValidationFailed =
           [](const std::string& error) { LogManager::LogWarningAll("[AF-PC] validation error: ", error); }});
}

}  // namespace quillon
