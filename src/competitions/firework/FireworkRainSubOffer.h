#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/purchase/BaseSubOffer.h"

namespace quillon {

/// The competition's strip under the popup that starts a level: it invites, counts the hour down, or tells the winner.
/// Nothing in this game opens that popup.
class FireworkRainSubOffer : public BaseSubOffer, public IEventReceiver<MetaEvents::LeaderboardNameChangeSuccessful> {
 public:
  Ref<Object> CompetitionStateParent;     ///< during the hour
  Ref<Object> NonCompetitionStateParent;  ///< before it, and for the winner after it
  Ref<Image> NonCompetitionStateImage;
  Ref<Text> NonCompetitionText, CountdownText;
  Ref<Object> InnerJoin, InnerFinish, Background, CounterContainer;
  SpriteRef ChestSprite, CurrencySprite;
  Ref<quillon::MorvelButton> MorvelButton;
  using Self = FireworkRainSubOffer;
  using Members = Fields<BaseSubOffer::Members, Field<&Self::CompetitionStateParent>,
                         Field<&Self::NonCompetitionStateParent>, Field<&Self::NonCompetitionStateImage>,
                         Field<&Self::NonCompetitionText>, Field<&Self::CountdownText>, Field<&Self::InnerJoin>,
                         Field<&Self::InnerFinish>, Field<&Self::Background>, Field<&Self::CounterContainer>,
                         Field<&Self::ChestSprite>, Field<&Self::CurrencySprite>, Field<&Self::MorvelButton>>;

  void Initialize();
  void OnStep() override;

 private:
  void Join();
  void Claim();
  void OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) override;

  bool joinClicked_ = false;
};

}  // namespace quillon
