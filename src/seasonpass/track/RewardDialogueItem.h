#pragma once

#include "engine/ui/Text.h"
#include "seasonpass/SeasonRewards.h"

namespace quillon {

/// One thing in the bubble over a reward, or on its way up from a claimed one; or a sentence in its place.
class RewardDialogueItem : public Component {
 public:
  Ref<SeasonRewardPicture> RewardImage;
  Ref<Text> RewardText, PlusText, UnlimitedText, UnlimitedLifeText, DescriptionText;
  Ref<Object> UnlimitedImage, UnlimitedLife;  ///< around their texts
  using Self = RewardDialogueItem;
  using Members = Fields<Field<&Self::RewardImage>, Field<&Self::RewardText>, Field<&Self::PlusText>,
                         Field<&Self::UnlimitedText>, Field<&Self::UnlimitedLifeText>, Field<&Self::DescriptionText>,
                         Field<&Self::UnlimitedImage>, Field<&Self::UnlimitedLife>>;

  void Initialize(const SeasonPassItemUI& entry);
  void InitializeWithJustText(std::string text);
  void ArrangePlusIcon(bool enable) { PlusText->Owner().SetActive(enable); }
  void SetDescriptionTextPosition(bool isBelow);
  void ResetItem();

 private:
  void InitializeUnlimited(const SeasonPassItemUI& entry);
};

}  // namespace quillon
