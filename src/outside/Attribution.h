#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/core/json/JsonValue.h"

namespace quillon {

struct AdRevenue {
  std::string Network;
  std::string Mediation;
  std::string Currency;
  double Revenue = 0;
  std::map<std::string, std::string> Extra;
};

/// The service that finds out where players come from. Every notice comes in a later frame, on the main thread.
class Attribution {
 public:
  using Notice = std::function<void(const std::string& text)>;
  struct Account {
    std::string DeveloperKey;
    std::string AppId;
    std::string UserId;
    // What led to the install, and to this start: a JSON object, or why there is none.
    Notice ConversionFound, ConversionFailed;
    Notice OpeningFound, OpeningFailed;
  };

  /// Which of the stores' interfaces has seen a purchase.
  enum class PurchaseSource { Android, StoreKit1, StoreKit2 };
  /// Watches the store, and reports what purchases bring.
  struct PurchaseConnector {
    std::string Store;
    bool IsSandbox = false;
    bool LogsPurchases = false;
    bool LogsSubscriptions = false;
    /// Asked for each purchase, on any thread, with lists of what the store tells of it; gives the parameters that are
    /// to be reported with it.
    std::function<JsonValue(PurchaseSource, const JsonValue& products, const JsonValue& transactions)> Parameters;
    Notice Validated, ValidationFailed;
  };

  virtual ~Attribution() = default;

  virtual void SetDebug(bool isOn) = 0;
  virtual void Initialise(Account account) = 0;
  virtual void ConnectPurchases(PurchaseConnector connector) = 0;
  virtual void Start() = 0;
  /// A stopped service sends nothing.
  virtual void SetStopped(bool isStopped) = 0;

  virtual void LogEvent(const std::string& name, const std::map<std::string, std::string>& values) = 0;
  virtual void LogAdRevenue(const AdRevenue& revenue) = 0;
  /// The address by which the service finds out that the game was removed.
  virtual void SetUninstallToken(const std::string& token) = 0;
};

}  // namespace quillon
