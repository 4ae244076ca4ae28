#pragma once
#include <cstdint>
#include <vector>

#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/checkpoints/Prize.h"
#include "popups/WarningText.h"

namespace quillon {

/// A prize as the player sees it on a bar, a row, a card or in a bubble: its picture, and how many or for how long. One
/// layout, `Prize`, serves all of them at different scales. Only the sleeping events have any.
class PrizeView : public Component {
 public:
  Ref<Image> RewardImage;
  Ref<Object> BoosterPlate;  ///< as under the board
  Ref<Text> QuantityText;
  Ref<Object> InfinityIcon;
  Ref<Text> DurationLabel;
  SpriteRef CoinSprite;
  SpriteRef HeartSprite;
  using Self = PrizeView;
  using Members = Fields<Field<&Self::RewardImage>, Field<&Self::BoosterPlate>, Field<&Self::QuantityText>,
                         Field<&Self::InfinityIcon>, Field<&Self::DurationLabel>, Field<&Self::CoinSprite>,
                         Field<&Self::HeartSprite>>;

  /// Whether a single booster says "x1".
  enum class One : bool { Silent, Counted };
  /// A booster that nobody has described shows nothing.
  void Show(const Prize& prize, One one = One::Silent);
  /// Nothing, if there is none.
  void ShowFirst(const Prizes& prizes);
  /// A chest, a tick; or nothing.
  void ShowPicture(const SpriteRef& picture);
  /// An index that has no picture means the first.
  void ShowChest(const std::vector<SpriteRef>& pictures, std::int32_t index);
};

/// The bubble in which the chest of a checkpoint or an offer tells what it holds, with a plus between neighbours. It
/// can show a line of words instead. It goes at the next touch.
class PrizeBubble : public Component {
 public:
  Ref<Object> ChestPopupSubParent;  ///< the row of slots
  std::vector<Ref<PrizeView>> ChestRewardParents;
  std::vector<Ref<Object>> ChestPlusIcons;  ///< each behind the slot of its index
  Ref<Object> WarningParent;
  Ref<Text> WarningText;
  Vec2 Above;  ///< its two places beside its owner
  Vec2 Below;
  using Self = PrizeBubble;
  using Members =
      Fields<Field<&Self::ChestPopupSubParent>, Field<&Self::ChestRewardParents>, Field<&Self::ChestPlusIcons>,
             Field<&Self::WarningParent>, Field<&Self::WarningText>, Field<&Self::Above>, Field<&Self::Below>>;

  /// As many as it has slots for; it grows with them.
  void Fill(const Prizes& prizes, PrizeView::One one = PrizeView::One::Silent);
  enum class Side : bool { Above, Below };
  void Rotate(Side side);
  /// Turns the bubble, and its contents back.
  void Turn(Vec3 halfTurn);

 protected:
  void ShowWords(bool isWarning);
};

}  // namespace quillon
