#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// What the store has told the game: prices, and which payments were answered with goods, so that none is answered
/// twice. Whoever changes it saves it.
struct IapPackageEntity {
  struct IapPackage {
    std::string PackageID;
    std::string LocalPrice;

    using Members = Fields<Field<&IapPackage::PackageID, "pid">, Field<&IapPackage::LocalPrice, "lop">>;
  };
  static constexpr std::string_view Key = "IapPackageController";
  static constexpr std::size_t GrantedTransactionIdsCapacity = 200;

  bool LocalizedPricesSavedBefore = false;  ///< nobody reads it
  std::vector<IapPackage> IapPackages;
  std::vector<std::string> IosRestoredPurchasePackages;
  std::vector<std::string> GrantedTransactionIds;  ///< the newest last

  using Members =
      Fields<Field<&IapPackageEntity::LocalizedPricesSavedBefore, "lps">, Field<&IapPackageEntity::IapPackages, "iap">,
             Field<&IapPackageEntity::IosRestoredPurchasePackages, "ios">,
             Field<&IapPackageEntity::GrantedTransactionIds, "gtx">>;

  bool IsTransactionGranted(const std::string& transactionId) const;
  /// False if it was noted before, or has no id.
  bool MarkTransactionGranted(const std::string& transactionId);
  bool IsPreviouslyRestoredNonConsumable(const std::string& packageID) const;
  /// False if it was noted before.
  bool AddPurchasedNonConsumable(const std::string& productId);

  void AddNewLocalPrice(std::string packageID, std::string localPrice);
  /// Empty for an unknown one.
  std::string GetLocalPriceWithId(std::string_view packageID) const;
};

}  // namespace quillon
