#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"
#include "engine/draw/Art.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// What a booster looks like. Its name, its price and its first level come with the remote configuration.
struct BoosterData {
  SpriteRef BoosterSprite;

  using Members = Fields<Field<&BoosterData::BoosterSprite>>;

  virtual ~BoosterData() = default;
  /// The unlock level of what nobody plays with yet.
  static constexpr std::int32_t Never = 99'999;

  /// From which level on the player may use it.
  virtual std::int32_t GetUnlockLevel() const = 0;
  /// Says so to players who aren't there yet.
  std::string UnlockText() const;
};

/// For use in a level.
struct GameplayBoosterData final : BoosterData {
  quillon::GameplayBoosterType GameplayBoosterType{};

  using Members = Fields<BoosterData::Members, Field<&GameplayBoosterData::GameplayBoosterType>>;

  std::int32_t GetUnlockLevel() const override;
};

/// For the next level.
struct PreGameBoosterData final : BoosterData {
  quillon::PreBoosterType PreBoosterType{};

  using Members = Fields<BoosterData::Members, Field<&PreGameBoosterData::PreBoosterType>>;

  std::int32_t GetUnlockLevel() const override;
};

/// For a time.
struct TimedBoosterData : BoosterData {
  quillon::TimedBoosterType TimedBoosterType{};
  SpriteRef UnlimitedSprite;

  using Members = Fields<BoosterData::Members, Field<&TimedBoosterData::TimedBoosterType>,
                         Field<&TimedBoosterData::UnlimitedSprite>>;

  std::int32_t GetUnlockLevel() const override;
};

/// Doubles what a fever collects, and has two looks.
struct X2BoosterData final : TimedBoosterData {
  SpriteRef UnlimitedSprite2;

  using Members = Fields<TimedBoosterData::Members, Field<&X2BoosterData::UnlimitedSprite2>>;
};

}  // namespace quillon
