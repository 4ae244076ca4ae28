#pragma once
#include <functional>
#include <optional>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "home/icons/NotificationBadge.h"
#include "home/icons/TokenIcon.h"

namespace quillon {

struct ActiveSeason;
struct RewardOfferData;

/// The season's icon at home: a ring that fills with the points of a phase, the time that is left, and how many rewards
/// wait.
class SeasonPassButtonInner : public TokenIconInner {
 public:
  Ref<SkeletonView> IconSkeleton;  ///< may be none; only `SetSkeleton` needs it
  Ref<Image> ButtonIcon, ButtonIconBase, ButtonIconBadge;
  Ref<MorvelCircularProgressBar> ProgressBar;
  Ref<Text> CountdownText, ClaimText;
  Ref<quillon::NotificationBadge> NotificationBadge;
  Ref<Object> IconBackground;
  std::vector<Ref<Image>> Tokens;
  Ref<Object> PhaseUpdateParticle, TokenParticle;  ///< templates
  using Self = SeasonPassButtonInner;
  using Members = Fields<Field<&Self::IconSkeleton>, Field<&Self::ButtonIcon>, Field<&Self::ButtonIconBase>,
                         Field<&Self::ButtonIconBadge>, Field<&Self::ProgressBar>, Field<&Self::CountdownText>,
                         Field<&Self::ClaimText>, Field<&Self::NotificationBadge>, Field<&Self::IconBackground>,
                         Field<&Self::Tokens>, Field<&Self::PhaseUpdateParticle>, Field<&Self::TokenParticle>>;

  void SetName() override { IconName = "SeasonPass"; }
  void ClickActionIcon() override;
  using Actions = Methods<Method<&Self::ClickActionIcon>>;

  // What it shows.
  /// As it stands now.
  void ShowSeason();
  void DisableSelf();
  void UpdateButtonAfterClaimClick();
  /// An empty text takes the badge away.
  void ArrangeNotification(std::string text);
  // Nothing in this game calls these two.
  Task<> SetSkeleton(Asset<SkeletonData> data, std::string animation);
  static Task<> ShowNextSeasonStart();

  // Points and rewards on their way.
  /// Both callbacks run even if nothing can fly.
  Task<> AnimateToken(std::function<void()> callback, std::function<void()> startCallback, std::int32_t count);
  enum class Saving : bool { Later, Now };
  static void ArrangeWaitingPoints(const ActiveSeason& activeSeason, Saving saving);
  static void AddRewardsToAnimation(const RewardOfferData& reward);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void InitStatus();
  void EnableSelf();
  void InitProgressBar(std::int32_t points);
  void SetProgressBar(FillMode mode);
  void ArrangeButtonProperties();
  void ArrangeTextAndNotification();
  /// Without a key, the countdown.
  void ArrangeClaim(std::string_view key);
  void SetCountdownText();

  void OnSeasonPassIconHit();

  std::optional<std::int64_t> initializedSeasonStart_;  ///< of the round that the icon is set up for

  // What the label says, so that it is only written when it changes.
  std::string_view shownClaimKey_;
  std::int64_t shownSecondsLeft_ = -1;
};

}  // namespace quillon
