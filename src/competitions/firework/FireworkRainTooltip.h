#pragma once
#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

struct FireworkRainAssetHolder;

/// A button that unfolds from the competition's icon: to join, or to take the chest. It goes when its offer does.
class FireworkRainTooltip : public MorvelSubscriber,
                            public IEventReceiver<MetaEvents::LeaderboardNameChangeSuccessful>,
                            public IEventReceiver<MetaEvents::ChangeNamePopupDiscarded>,
                            public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<Image> Background, Chest, Currency;
  Ref<Text> ButtonText;
  Ref<MorvelButton> Button;
  Ref<Object> Container;
  using Self = FireworkRainTooltip;
  using Members = Fields<Field<&Self::Background>, Field<&Self::Chest>, Field<&Self::Currency>,
                         Field<&Self::ButtonText>, Field<&Self::Button>, Field<&Self::Container>>;

  enum class Offer { Join, Claim };
  /// Without pictures it hides.
  void Initialize(const FireworkRainAssetHolder* skin, Offer offer, const std::string& featureName);

 private:
  void Join();
  void Claim();
  void OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) override;
  /// A name that he chooses later, for something else, must not begin his hour.
  void OnEvent(MetaEvents::ChangeNamePopupDiscarded) override { joinClicked_ = false; }
  void OnEvent(CommonEvents::UpdateTickSecond) override;

  Offer offer_ = Offer::Join;
  bool joinClicked_ = false;  ///< and waiting for a name
  bool claimClicked_ = false;
};

}  // namespace quillon
