#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "engine/draw/Art.h"
#include "engine/scene/Component.h"
#include "engine/ui/Image.h"

namespace quillon {

/// One thing of a reward, as it is shown.
struct SeasonPassItemUI {
  std::int32_t Count = 0;
  std::int32_t Duration = 0;  ///< minutes of a timed booster
  SpriteRef Image;
  bool IsUnlimited = false;  ///< a timed booster
  bool IsUnlimitedLife = false;
  bool IsCollectable = false;  ///< a currency

  /// "50" coins, but "x2" boosters.
  std::string CountText() const { return (IsCollectable ? "" : "x") + std::to_string(Count); }
};

/// Currencies, then boosters; what has no picture is left out.
std::vector<SeasonPassItemUI> GetRewardSprites(const RewardOfferData& reward, SpriteRef coin,
                                               SpriteRef cosmeticCurrency);
/// Whole hours, or else minutes.
std::string GetUnlimitedText(std::int32_t minutes);
/// Sums up what is alike. Each of the results holds one thing, and no chest.
std::vector<RewardOfferData> SingularizeRewards(const std::vector<RewardOfferData>& rewards);

/// The picture of a reward. A booster lies on the plate that it has under the board.
class SeasonRewardPicture : public Component {
 public:
  Ref<Image> Picture;
  Ref<Object> Plate;
  using Self = SeasonRewardPicture;
  using Members = Fields<Field<&Self::Picture>, Field<&Self::Plate>>;

  void Show(const SeasonPassItemUI& entry) { Arrange(entry.Image, !entry.IsCollectable && !entry.IsUnlimitedLife); }
  void ShowChest(SpriteRef chest) { Arrange(chest, /*isOnPlate=*/false); }

 private:
  void Arrange(SpriteRef sprite, bool isOnPlate);
};

}  // namespace quillon
