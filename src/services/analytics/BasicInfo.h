#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace quillon {

struct CurrencyEntity;
struct MetaEntity;
struct UserEntity;

/// What most reports say of the player.
struct BasicInfo {
  std::shared_ptr<CurrencyEntity> Currency;
  std::shared_ptr<MetaEntity> Meta;
  std::shared_ptr<UserEntity> User;
  std::string MetaTaskMax;  ///< the episode and its last task that is done: "4_7"
  std::int32_t TileSet = 0;
};

/// None before the player's records are there.
std::optional<BasicInfo> GetBasicInfo();

}  // namespace quillon
