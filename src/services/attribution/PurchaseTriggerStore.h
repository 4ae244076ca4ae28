#pragma once
#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Fields.h"

namespace quillon {

/// Remembers where in the game each purchase was begun, and at which level, until attribution asks: that may be in
/// another run, and on another thread.
class PurchaseTriggerStore {
 public:
  static constexpr std::string_view PrefsKey = "af_purchase_trigger_map";
  static constexpr std::int64_t MaxAgeDays = 14;
  static constexpr std::size_t MaxEntries = 200;

  struct Entry {
    std::string key;  ///< of a transaction or a product
    std::string trigger;
    std::int32_t level = 0;
    std::int64_t ts = 0;  ///< in seconds since 1970

    using Members = Fields<Field<&Entry::key>, Field<&Entry::trigger>, Field<&Entry::level>, Field<&Entry::ts>>;
  };
  struct Wrapper {
    std::vector<Entry> items;  ///< oldest first

    using Members = Fields<Field<&Wrapper::items>>;
  };

  // On the main thread.
  /// Reads what is stored, so that it can be asked for.
  static void Warm();
  static void Put(const std::string& transactionId, const std::string& productId, const std::string& trigger,
                  std::int32_t level);

  /// By the transaction, or else by the product; on any thread.
  static std::optional<Entry> TryResolve(std::string_view transactionId, std::string_view productId);

 private:
  static std::vector<Entry>& Loaded();

  static inline std::mutex cacheLock_;
  static inline ClassState<std::optional<Wrapper>> cache_;
};

}  // namespace quillon
