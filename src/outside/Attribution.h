#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/core/JsonValue.h"

namespace quillon {

struct AdRevenue {
  std::string Network;
  std::string Mediation;
  std::string Currency;
  double Revenue = 0;
  std::map<std::string, std::string> Extra;
};

/// The service that finds out where players come from.
class Attribution {
 public:
  /// Asked for each purchase that the service sees, with what the store tells of it (order id, product id); gives the
  /// parameters that are to be reported with it.
  using PurchaseParameters = std::function<JsonValue(const JsonValue& purchase)>;

  virtual ~Attribution() = default;

  virtual void Start(const std::string& userId) = 0;
  virtual void LogEvent(const std::string& name, const std::map<std::string, std::string>& values) = 0;
  virtual void LogAdRevenue(const AdRevenue& revenue) = 0;
  virtual void ConnectPurchases(PurchaseParameters parameters) = 0;
};

}  // namespace quillon
