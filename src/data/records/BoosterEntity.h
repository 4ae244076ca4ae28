#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// The player's stock of boosters, and the one way to earn and use them. Each type has one row at most.
struct BoosterEntity {
  struct PreBoosterEntity {
    quillon::PreBoosterType PreBoosterType{};
    std::int32_t Quantity = 0;

    using Members = Fields<Field<&PreBoosterEntity::PreBoosterType, "pbt">, Field<&PreBoosterEntity::Quantity, "pbq">>;
  };
  struct GameplayBoosterEntity {
    quillon::GameplayBoosterType GameplayBoosterType{};
    std::int32_t Quantity = 0;

    using Members = Fields<Field<&GameplayBoosterEntity::GameplayBoosterType, "gbt">,
                           Field<&GameplayBoosterEntity::Quantity, "gbq">>;
  };

  std::vector<PreBoosterEntity> PreBoosterEntities;  ///< nobody gets any
  std::vector<GameplayBoosterEntity> GameplayBoosterEntities;
  // Whether a new player's stock was set as the remote configuration wishes: all of it, and that of the extra slot.
  bool GotGameplayBoosterVeskDefaultStartCount = false;
  bool GotPlusOneBoosterVeskDefaultStartCount = false;

  using Members =
      Fields<Field<&BoosterEntity::PreBoosterEntities, "pbe">, Field<&BoosterEntity::GameplayBoosterEntities, "gbe">,
             Field<&BoosterEntity::GotGameplayBoosterVeskDefaultStartCount, "ggb">,
             Field<&BoosterEntity::GotPlusOneBoosterVeskDefaultStartCount, "gpb">>;

  /// What a new player has, saved at once.
  static std::shared_ptr<BoosterEntity> FirstRun();
  /// Adds what records of older versions lack.
  void CheckForNullEntities();

  std::int32_t GetGameplayBoosterCount(GameplayBoosterType type) const;
  std::int32_t GetPreBoosterCount(PreBoosterType type) const;
  /// What a new player has of it.
  static std::int32_t StartAmount(GameplayBoosterType type);

  struct Change {
    std::string Trigger;  ///< what it is for, to analytics
    bool Save = true;
    bool ForceUpdate = false;  ///< one that isn't there can be used too
    bool Update = true;        ///< the screen follows at once
  };
  /// False, and nothing changes, if there are too few.
  bool ChangeGameplayBooster(GameplayBoosterType type, std::int32_t quantity, const Change& change);
  /// The same; using one is free while its unlimited time runs.
  bool ChangePreBooster(PreBoosterType type, std::int32_t quantity, const Change& change);

  /// Gives a new player what the remote configuration wishes, once.
  void GetDefaultStartValuesFromVesk();
};

}  // namespace quillon
