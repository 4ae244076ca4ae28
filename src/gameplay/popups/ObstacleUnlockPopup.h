#pragma once
#include <memory>
#include <string_view>

#include "data/levels/TileItemData.h"
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

struct ObstacleData;

/// Introduces an obstacle when it is first met. No level has any today.
class ObstacleUnlockPopup : public BasePopup {
 public:
  Ref<Text> NameText;
  Ref<Text> DescriptionText;
  Ref<Image> ObstacleImage;
  // A zipper needs two tiles to be understood.
  Ref<Object> Tile1;
  Ref<Object> Tile2;
  Ref<Object> Particle;
  using Members =
      Fields<BasePopup::Members, Field<&ObstacleUnlockPopup::NameText>, Field<&ObstacleUnlockPopup::DescriptionText>,
             Field<&ObstacleUnlockPopup::ObstacleImage>, Field<&ObstacleUnlockPopup::Tile1>,
             Field<&ObstacleUnlockPopup::Tile2>, Field<&ObstacleUnlockPopup::Particle>>;

  /// "jelly", "ice" and so on; some have no name.
  static std::string_view NameOf(TileType type);

  std::string GetName() const override { return "obstacle_unlock_" + std::string(NameOf(type_)); }
  void SetUpSample() override;
  void Initialize(const std::shared_ptr<const ObstacleData>& obstacle);

  void OnDestroyed() override;

 private:
  TileType type_{};
};

}  // namespace quillon
