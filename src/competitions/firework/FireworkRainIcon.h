#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "competitions/firework/FireworkRainTooltip.h"
#include "events/CommonEvents.h"
#include "framework/scenes/MorvelAction.h"
#include "home/icons/NotificationBadge.h"
#include "home/icons/TokenIcon.h"
#include "popups/WarningText.h"

namespace quillon {

class FeatureHandler;

/// What is seen of the competition at home: how long it can be joined, then the hour and the player's rank, and at last
/// whether a chest waits. It is also what notices that the hour is over.
class FireworkRainIconInner : public TokenIconInner {
 public:
  Ref<Text> CountdownText, RankText;
  Ref<Image> RibbonImage, RankImage, Background, IconImage;
  Ref<quillon::NotificationBadge> NotificationBadge;
  std::vector<Ref<Image>> Tokens;
  Ref<WarningText> Warning;
  using Self = FireworkRainIconInner;
  using Members = Fields<Field<&Self::CountdownText>, Field<&Self::RankText>, Field<&Self::RibbonImage>,
                         Field<&Self::RankImage>, Field<&Self::Background>, Field<&Self::IconImage>,
                         Field<&Self::NotificationBadge>, Field<&Self::Tokens>, Field<&Self::Warning>>;

  void Initialize(std::shared_ptr<FeatureHandler> handler, BaseHomeIconOuter& outer);
  void SetName() override { IconName = "FireworkRain"; }

  void UpdateState();
  /// A firework flies in for each point, as far as it has any. It calls back when the last has landed.
  Task<> AnimateToken(std::function<void()> callback, std::int32_t count);

  void ClickActionIcon() override;

 private:
  void SetUI();
  void CheckForCompetitionEnd();
  enum class Look { Announced, Ranked, Won };
  void ChangeSprite(Look look);

  std::shared_ptr<FeatureHandler> featureHandler_;
  std::shared_ptr<const FireworkRainAssetHolder> fireworkRainAsset_;
  bool isOffline_ = false;  ///< as it was seen last
};

/// Keeps the competition's icon at home for as long as there is something to join, to follow or to fetch. After a win
/// its tooltip invites the player, once to join and once to take his chest.
class FireworkRainIconOuter : public BaseHomeIconOuter,
                              public IEventReceiver<CommonEvents::UpdateTickSecond>,
                              public IEventReceiver<CommonEvents::UpdateTickMinute>,
                              public IEventReceiver<MetaEvents::FeatureFinished> {
 public:
  Ref<FireworkRainTooltip> Tooltip;  ///< a template
  Ref<Object> TooltipContainer;
  using Members = Fields<BaseHomeIconOuter::Members, Field<&FireworkRainIconOuter::Tooltip>,
                         Field<&FireworkRainIconOuter::TooltipContainer>>;

  Task<IconInitResponse> InitAction(IconTurn turn) override;

  void OnStarted() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(CommonEvents::UpdateTickMinute) override;
  void OnEvent(MetaEvents::FeatureFinished e) override;

  FireworkRainIconInner& Inner() const { return dynamic_cast<FireworkRainIconInner&>(*InnerParent); }
  void Initialize();
  static bool CanShowIcon();
  void UpdateStatus();
  std::shared_ptr<const FireworkRainAssetHolder> Skin() const;
  /// What it would offer; none if it has nothing to say.
  std::optional<FireworkRainTooltip::Offer> CanShowTooltip() const;
  void ShowTooltip();

  std::shared_ptr<FeatureHandler> featureHandler_;
  std::shared_ptr<MorvelAction> tooltipMorvelAction_;
  bool showedJoinTooltip_ = false;
  bool showedClaimTooltip_ = false;
};

}  // namespace quillon
