/*
 * Keeps a small map from transaction and product ids to the trigger and level of a purchase,
 * stored as JSON in the preferences. Put writes through to storage, while TryResolve reads only
 * the cache that Warm or Put has filled. One mutex guards the cache on all these paths.
 */
#include "services/attribution/PurchaseTriggerStore.h"

#include <algorithm>

#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Preferences.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

static std::int64_t DeviceSeconds() { return Time::Device().UtcMilliseconds() / 1000; }

// Drops old entries first, then cuts from the front, where the oldest are: of 203 left, the first
// 3 go.
static void Prune(std::vector<PurchaseTriggerStore::Entry>& entries) {
  const std::int64_t oldest = DeviceSeconds() - PurchaseTriggerStore::MaxAgeDays * UtilsDate::OneDayInSeconds;
  std::erase_if(entries, [oldest](const PurchaseTriggerStore::Entry& entry) { return entry.ts < oldest; });
  if (entries.size() > PurchaseTriggerStore::MaxEntries) {
    entries.erase(entries.begin(), entries.end() - PurchaseTriggerStore::MaxEntries);
  }
}

// The caller must hold cacheLock_, also while it uses the returned reference.
std::vector<PurchaseTriggerStore::Entry>& PurchaseTriggerStore::Loaded() {
  std::optional<Wrapper>& cache = *cache_;
  if (!cache) {
    const std::string text = Run::Current().Preferences().GetString(PrefsKey);
    // Filled even when nothing is stored, so that the preferences are read only once.
    cache.emplace();
    if (!text.empty()) ReadJson(text, *cache, {.Source = PrefsKey});
    Prune(cache->items);
  }
  return cache->items;
}

void PurchaseTriggerStore::Warm() {
  const std::scoped_lock locked(cacheLock_);
  Loaded();
}

void PurchaseTriggerStore::Put(const std::string& transactionId, const std::string& productId,
                               const std::string& trigger, std::int32_t level) {
  const std::scoped_lock locked(cacheLock_);
  std::vector<Entry>& entries = Loaded();
  for (const std::string& key : {transactionId, productId}) {
    if (key.empty()) continue;
    // Removing the old entry and appending the new one keeps keys unique and the list ordered by
    // age, on which Prune relies.
    std::erase_if(entries, [&](const Entry& entry) { return entry.key == key; });
    entries.push_back({.key = key, .trigger = trigger, .level = level, .ts = DeviceSeconds()});
  }
  Prune(entries);
  Run::Current().Preferences().SetString(PrefsKey, ToJson(**cache_));
  Run::Current().Preferences().Flush();
}

std::optional<PurchaseTriggerStore::Entry> PurchaseTriggerStore::TryResolve(std::string_view transactionId,
                                                                            std::string_view productId) {
  const std::scoped_lock locked(cacheLock_);
  // Not loaded yet means not found, so this thread doesn't touch the preferences.
  if (!*cache_) return std::nullopt;
  const std::vector<Entry>& entries = (*cache_)->items;
  for (std::string_view key : {transactionId, productId}) {
    const auto found = std::ranges::find(entries, key, &Entry::key);
    // Returns a copy made under the lock, so a later Put can't change it.
    if (!key.empty() && found != entries.end()) return *found;
  }
  return std::nullopt;
}

}  // namespace quillon
