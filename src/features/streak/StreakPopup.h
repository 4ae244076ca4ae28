#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/ui/arranging/ScrollView.h"
#include "events/MetaEvents.h"
#include "features/FeatureGenericPopupBase.h"
#include "features/streak/StreakRow.h"
#include "home/icons/AvatarUI.h"

namespace quillon {

class FeatureHandler;
struct VeskStreakConfig;

/// The tower of the streak: a floor for every win in a row, and chests on some. The player's balloon floats beside the
/// floor that is reached. It rises from the one that was shown last, and a chest at which it arrives opens.
class StreakPopup : public FeatureGenericPopupBase, public IEventReceiver<MetaEvents::DismissLadderOfFamePopup> {
 public:
  /// However high the configuration wants it.
  static constexpr std::int32_t MostFloors = 200;

  Ref<StreakRow> BottomTemplate, StepTemplate, TopRowTemplate;
  Ref<ScrollView> LadderScroll;
  Ref<Object> ContentParent;
  Ref<Text> TopText;
  std::vector<SpriteRef> StreakFloors;  ///< in turns
  SpriteRef RewardFloorSprite;
  Ref<SkeletonView> ShopItemImg;  ///< the balloon
  Ref<quillon::AvatarUI> AvatarUI;

  using Self = StreakPopup;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&Self::BottomTemplate>, Field<&Self::StepTemplate>,
                         Field<&Self::TopRowTemplate>, Field<&Self::LadderScroll>, Field<&Self::ContentParent>,
                         Field<&Self::TopText>, Field<&Self::StreakFloors>, Field<&Self::RewardFloorSprite>,
                         Field<&Self::ShopItemImg>, Field<&Self::AvatarUI>>;

  /// How long the balloon takes for so many floors.
  static float ClimbSeconds(std::int32_t steps);

  enum class Opening {
    Plain,
    AutoScroll,      ///< the first time: the whole tower passes by, from the roof down
    AnimateRewards,  ///< after a win that has earned a chest
  };
  using FeatureGenericPopupBase::Initialize;
  void Initialize(Opening opening);
  std::string GetName() const override { return "streak"; }
  void SetUpSample() override;
  void ClosePopupClick(bool checkMute) override;
  void ClosePopupAfterReward() { ClosePopupClickNoTutorial(/*checkMute=*/true); }

  void OnStep() override;

 private:
  void OnEvent(MetaEvents::DismissLadderOfFamePopup) override;

  void BuildRows(const VeskStreakConfig& config, const std::vector<std::int32_t>& claimed);
  StreakRow& AddRow(const StreakRow& rowTemplate);
  void ShowAvatar();

  /// The balloon hangs below the row that lies above a floor.
  const Object& TargetOf(std::int32_t step) const;
  static float MarkerHeight(const Object& target);
  void PlaceMarker(const Object& target);
  void PopInMarker();
  void SetScrolling(bool isOn) { LadderScroll->IsLocked = !isOn; }

  Task<> ScrollThrough();
  Task<> ShowWhereItStands();
  Task<> Climb(Opening opening);
  void LightFloorsNearMarker();
  void Arrive(Opening opening);

  std::shared_ptr<FeatureHandler> handler_;  ///< none in the gallery
  std::int64_t endSeconds_ = 0;              ///< of its round, on the feature's clock
  std::vector<Ref<StreakRow>> floors_;       ///< from the first one up
  Ref<StreakRow> ground_, roof_;
  std::int32_t previous_ = 0;  ///< the floor that was shown last
  std::int32_t points_ = 0;
  bool isClaiming_ = false;
};

/// Tells a player who isn't far enough from which level on wins in a row count.
class StreakEligibilityPopup : public FeatureGenericPopupBase {
 public:
  Ref<Text> StreakText;
  Ref<Text> MaxStep;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&StreakEligibilityPopup::StreakText>,
                         Field<&StreakEligibilityPopup::MaxStep>>;

  std::string GetName() const override { return "streak_eligibility"; }
  void OnCreated() override;
};

}  // namespace quillon
