/*
 * Reads from the remote economy configuration at which level a booster unlocks, and puts that into
 * words for the player.
 */
#include "data/assets/BoosterData.h"

#include "app/Localizer.h"
#include "config/models/VeskGeneralEconomyConfig.h"

namespace quillon {

// Gives `otherwise` both when there is no configuration and when it doesn't know the type.
template <class Type>
static std::int32_t UnlockLevelOf(Type type, std::int32_t otherwise) {
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const auto* model = economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr;
  return model ? model->UnlockLevel : otherwise;
}

std::string BoosterData::UnlockText() const {
  const std::int32_t level = GetUnlockLevel();
  // A level of 99'998 still shows its number; 99'999 and above give the other text.
  return level < Never ? Localizer::GetLocalizedString("key_unlocks_at", std::to_string(level))
                       : Localizer::GetLocalizedString("key_booster_soon");
}

// Here a missing entry keeps the booster locked.
std::int32_t GameplayBoosterData::GetUnlockLevel() const { return UnlockLevelOf(GameplayBoosterType, Never); }
std::int32_t PreGameBoosterData::GetUnlockLevel() const { return UnlockLevelOf(PreBoosterType, Never); }
/// Time that was given must not be lost for a missing entry.
std::int32_t TimedBoosterData::GetUnlockLevel() const { return UnlockLevelOf(TimedBoosterType, 0); }

}  // namespace quillon
