#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/Art.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/purchase/BaseSubOffer.h"

namespace quillon {

class StreakChestDisplay;
struct StreakCheckpoint;

/// The ladder of a row of wins, with the player on his step and the chests that wait above. No popup shows it today.
class AttachedWinStreakPopup : public BaseSubOffer {
 public:
  struct LadderSlot {
    Ref<Text> Value;
    Ref<Image> OuterFrame;
    Ref<Image> InnerFrame;
    Ref<Image> Chest;
    Ref<Object> ChestPlatform;
    Ref<StreakChestDisplay> Reward;
    using Members = Fields<Field<&LadderSlot::Value>, Field<&LadderSlot::OuterFrame>, Field<&LadderSlot::InnerFrame>,
                           Field<&LadderSlot::Chest>, Field<&LadderSlot::ChestPlatform>, Field<&LadderSlot::Reward>>;
  };

  std::vector<LadderSlot> Slots;        ///< from the lowest step up
  std::vector<SpriteRef> ClosedChests;  ///< by their index
  SpriteRef GreenFrame;
  Ref<Object> PlayerMarkerImage;
  using Members =
      Fields<BaseSubOffer::Members, Field<&AttachedWinStreakPopup::Slots>, Field<&AttachedWinStreakPopup::ClosedChests>,
             Field<&AttachedWinStreakPopup::GreenFrame>, Field<&AttachedWinStreakPopup::PlayerMarkerImage>>;

  /// The steps up to a limit, counted from the last slot.
  void SetStreakLadderUI(std::int32_t upperLimit, std::int32_t step, std::span<const StreakCheckpoint> checkpoints);
  /// A chest was tapped.
  void ChestClick(std::int32_t slot);
  using Actions = Methods<Method<&AttachedWinStreakPopup::ChestClick>>;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void ShowChest(std::size_t slot, const StreakCheckpoint& checkpoint);

  std::vector<Tween> chestTweens_;
};

}  // namespace quillon
