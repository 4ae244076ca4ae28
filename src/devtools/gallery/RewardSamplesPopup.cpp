/*
 * Shows rewards without the features that would give them. Both chests take one path: ShowChest
 * builds the chest under this popup and hands it two callbacks, one that sets the rewards and one
 * that destroys the chest and then runs what the caller wants afterwards. Tokens are made at
 * points of the reward area in front and are aimed at the popup's buttons.
 */
#include "devtools/gallery/RewardSamplesPopup.h"

#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "framework/core/InputBlock.h"
#include "rewards/chests/AutoOpeningChest.h"
#include "rewards/chests/FeatureChests.h"
#include "rewards/flights/JumpingToken.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"
#include "rewards/flights/TierFlights.h"

namespace quillon {

static constexpr Vec2 SampleChestMouth{0, -245};

void RewardSamplesPopup::ShowChest(std::function<void()> opened, std::function<void()> left) {
  AutoOpeningChest& chest = Instantiate(*Layouts::Find<AutoOpeningChest>("AutoOpeningChest"), &Owner());
  chest.SetupAndDisable();
  // The callback holds its own Ref and its own copy of `left`, because this call may be over by
  // the time the chest uses them.
  auto finish = [view = Ref(chest.Owner()), left = std::move(left)] {
    view->Destroy();
    // The fever chest passes nullptr, and calling an empty std::function would throw.
    if (left) left();
  };
  chest.Initialize(finish, std::move(opened));
}

void RewardSamplesPopup::OpenFeverChest() {
  const FeverCheckpoint checkpoint{.RewardType = RewardType::CHEST,
                                   .CurrencyRewards = {{CurrencyType::Coin, 150}},
                                   .GameplayBoosterRewards = {{GameplayBoosterType::Hint, 1}},
                                   .TimedBoosterRewards = {{TimedBoosterType::FeverX2, 30}}};
  ShowChest(
      [=] {
        // The checkpoint is captured by copy, as it is a local of a method that may have returned
        // by then. Listed twice, it makes two entries of 150 coins each.
        FeatureChests::SetFeverChestMultipleRewards(SampleChestMouth, {checkpoint, checkpoint}, /*initialLoad=*/false);
      },
      nullptr);
}

void RewardSamplesPopup::OpenLadderChest() {
  // The ladder's own screen would give input back.
  ShowChest([] { FeatureChests::SetLadderOfFameChestRewards(SampleChestMouth, FeatureChests::Ladder::Reached); },
            [] { GiveInputBack(); });
}

void RewardSamplesPopup::ThrowTokens() {
  const RewardTargets targets = RewardTargets::InFront().value();
  auto make = [&](std::string_view layout, Vec2 spot) -> Object& {
    return Instantiate(*Layouts::Find(layout), targets.Area.Get(), targets.Point(spot));
  };
  // The first button is the ticket's goal and the last one the crown's, so there must be at least
  // one button; with exactly one, both go there.
  make("SeasonToken", {-2.5f, 0})
      .Get<AnimatedSeasonPass>()
      ->Initialize(Buttons->Children().front(), SpriteRef("icon/ticket"), 3, nullptr, nullptr);
  make("LevelCrown", {2.5f, 0})
      .Get<AnimatedLevelCrown>()
      ->Initialize(Buttons->Children().back(), PlayedGame().AnimationController, nullptr);
  AnimateObject(
      {.Quantity = 2, .Sprite = SpriteRef("glyph/bulb"), .SecondarySprite = SpriteRef("icon/star"), .Target = Buttons},
      targets);
}

}  // namespace quillon
