/*
 * Searches and extends the lists of granted payments, restored packages and local prices. The
 * methods that note a payment or a package return true only for a new entry, which tells the
 * caller whether it is the first time.
 */
#include "data/records/shop/IapPackageEntity.h"

#include <algorithm>

namespace quillon {

static bool Has(const std::vector<std::string>& list, const std::string& id) {
  return std::ranges::find(list, id) != list.end();
}

bool IapPackageEntity::IsTransactionGranted(const std::string& transactionId) const {
  return !transactionId.empty() && Has(GrantedTransactionIds, transactionId);
}

bool IapPackageEntity::MarkTransactionGranted(const std::string& transactionId) {
  if (transactionId.empty() || Has(GrantedTransactionIds, transactionId)) return false;
  GrantedTransactionIds.push_back(transactionId);
  // The 201st id pushes out the oldest at the front. A loop also shortens a list that came in
  // longer.
  while (GrantedTransactionIds.size() > GrantedTransactionIdsCapacity)
    GrantedTransactionIds.erase(GrantedTransactionIds.begin());
  return true;
}

bool IapPackageEntity::IsPreviouslyRestoredNonConsumable(const std::string& packageID) const {
  return Has(IosRestoredPurchasePackages, packageID);
}

bool IapPackageEntity::AddPurchasedNonConsumable(const std::string& productId) {
  if (Has(IosRestoredPurchasePackages, productId)) return false;
  IosRestoredPurchasePackages.push_back(productId);
  return true;
}

void IapPackageEntity::AddNewLocalPrice(std::string packageID, std::string localPrice) {
  // The old price goes first, since a search from the front would otherwise still find it. The id
  // is compared here before it is moved away below.
  std::erase_if(IapPackages, [&](const IapPackage& known) { return known.PackageID == packageID; });
  IapPackages.push_back({std::move(packageID), std::move(localPrice)});
}

std::string IapPackageEntity::GetLocalPriceWithId(std::string_view packageID) const {
  auto known = std::ranges::find(IapPackages, packageID, &IapPackage::PackageID);
  return known == IapPackages.end() ? "" : known->LocalPrice;
}

}  // namespace quillon
