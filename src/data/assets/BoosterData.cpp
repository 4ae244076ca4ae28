#include "data/assets/BoosterData.h"

#include "config/models/VeskGeneralEconomyConfig.h"

namespace quillon {

template <class Type>
static std::int32_t UnlockLevelOf(Type type, std::int32_t otherwise) {
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const auto* model = economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr;
  return model ? model->UnlockLevel : otherwise;
}

constexpr std::int32_t Never = 99'999;

std::int32_t GameplayBoosterData::GetUnlockLevel() const { return UnlockLevelOf(GameplayBoosterType, Never); }
std::int32_t PreGameBoosterData::GetUnlockLevel() const { return UnlockLevelOf(PreBoosterType, Never); }
/// Time that was given must not be lost for a missing entry.
std::int32_t TimedBoosterData::GetUnlockLevel() const { return UnlockLevelOf(TimedBoosterType, 0); }

}  // namespace quillon
