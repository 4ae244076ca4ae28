#pragma once
#include <memory>
#include <string_view>
#include <typeindex>
#include <vector>

#include "config/VeskClient.h"
#include "config/models/VeskModels.h"

namespace quillon {

/// One row of the table of all that is configured remotely.
struct RemoteValue {
  std::string_view Key;    ///< the name under which the service knows it
  std::type_index Record;  ///< as which the game reads it
  Feature UntilAnswered;   ///< what holds as long as the service hasn't answered
  std::string_view File;   ///< what ships, for a value that asks for it; empty if nothing does
  void (*Activate)(std::string_view key) = nullptr;

  static const std::vector<RemoteValue>& All();
  /// Throws for a record without a row.
  static std::string_view KeyOf(std::type_index record);
};

/// A value of the remote configuration, by its record. All readers share one; it is none until the library has begun.
/// If the value asks for the file that ships with the game, that stands in.
///
///     const auto gift = Remote<VeskDailyGiftConfig>();
template <class Record>
std::shared_ptr<Record> Remote(Vesk::Read read = Vesk::Read::Activated) {
  auto value = VeskClient::GetFeatureValue<Record>(RemoteValue::KeyOf(typeid(Record)), read);
  if constexpr (requires { value->DefaultResource(); }) value = VeskModels::GetValue(std::move(value));
  return value;
}

}  // namespace quillon
