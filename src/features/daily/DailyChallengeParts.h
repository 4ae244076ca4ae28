#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "data/assets/AssetHolders.h"
#include "engine/tween/Tween.h"
#include "features/chests/RewardChest.h"
#include "framework/widgets/MorvelButton.h"

// What the calendar of the daily challenge is made of.
namespace quillon {

/// One cell of the month's sheet: the number of a day, or the token that it has earned.
class DailyChallengeDay : public Component {
 public:
  Ref<Text> DayText;
  Ref<MorvelButton> DayButton;
  Ref<Image> DayImage;  ///< the token
  Ref<Image> SelectImage;
  using Members = Fields<Field<&DailyChallengeDay::DayText>, Field<&DailyChallengeDay::DayButton>,
                         Field<&DailyChallengeDay::DayImage>, Field<&DailyChallengeDay::SelectImage>>;

  struct State {
    std::int32_t DayNum = 0;  ///< 0: the cell is empty
    bool Completed = false;
    bool IsCurrent = false;
    bool IsLocked = false;  ///< it is yet to come
    bool IsSelected = false;
  };
  void Initialize(const State& state, const DailyChallengeSpriteProvider& sprites);

  /// The token takes the place of the number.
  Tween AnimateToken();
  void AddParticle(const Object& effect);

 private:
  void OnDayClicked();

  State state_;
};

/// A chest of the month, with the number of days that it takes, and a tick once they are won.
class DailyChallengeChest : public Component {
 public:
  Ref<quillon::RewardChest> RewardChest;
  Ref<Text> DayText;
  Ref<Image> TickImage;
  using Members = Fields<Field<&DailyChallengeChest::RewardChest>, Field<&DailyChallengeChest::DayText>,
                         Field<&DailyChallengeChest::TickImage>>;

  struct State {
    bool Completed = false;
    std::int32_t Day = 0;
    std::optional<Vec2> BubblePlace;  ///< if not the usual one
  };
  void Initialize(const VeskRewardChestConfig& chest, const State& state);
};

/// The label on a button that tells what today's level gives: one currency or two.
class DailyChallengeTag : public Component {
 public:
  Ref<Object> Reward1Parent, Reward2Parent;
  Ref<Image> Reward1Image, Reward2Image;
  Ref<Text> Reward1Count, Reward2Count;
  Ref<Image> Tag;

  using Self = DailyChallengeTag;
  using Members =
      Fields<Field<&Self::Reward1Parent>, Field<&Self::Reward2Parent>, Field<&Self::Reward1Image>,
             Field<&Self::Reward2Image>, Field<&Self::Reward1Count>, Field<&Self::Reward2Count>, Field<&Self::Tag>>;

  /// Any other number of them changes nothing.
  void Initialize(const std::vector<FeatureCurrencyModel>& currencies);
  void OnCreated() override;
};

/// Dresses the calendar's frame.
class DailyChallengeView : public Component {
 public:
  Ref<Image> HeaderImage, TopImage, MiddleImage, BottomImage, DividerImage, TokenImage, ProgressImage;

  using Self = DailyChallengeView;
  using Members =
      Fields<Field<&Self::HeaderImage>, Field<&Self::TopImage>, Field<&Self::MiddleImage>, Field<&Self::BottomImage>,
             Field<&Self::DividerImage>, Field<&Self::TokenImage>, Field<&Self::ProgressImage>>;

  /// None before the content is there.
  static Asset<DailyChallengeSpriteProvider> Sprites();
  void OnCreated() override;
};

}  // namespace quillon
