#pragma once
#include <functional>

#include "data/records/LeaderboardEntity.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "framework/lists/BaseRecycleScrollItem.h"
#include "framework/widgets/AutoHideDeselectHandler.h"

namespace quillon {

class LeaderboardController;

/// What one row of a leaderboard shows.
struct LeaderboardItemModel : BaseRecycleScrollModel {
  std::int32_t Order = 0;  ///< the rank that it shows
  bool IsSelf = false;
  std::optional<ApiModels::LeaderboardItem> LeaderboardItemEntity;
  std::int32_t NumItems = 0;  ///< of a full list

  /// Behind the last row stands an empty one, so that the pinned row covers nobody.
  bool IsVisible() const { return Order != NumItems + 1; }
};

/// What all rows of a leaderboard share.
struct ParentLeaderboardItemModel : IParentRecycleScrollModel {
  Ref<quillon::LeaderboardController> LeaderboardController;
};

/// Turns the backend's lists into rows.
struct LeaderboardItemModelFactory {
  static std::shared_ptr<LeaderboardItemModel> CreateUIModel(const LeaderboardEntity& account,
                                                             const ApiModels::LeaderboardItem& row, std::int32_t index,
                                                             std::int32_t count);
  /// The rows from `startIndex` on, and the empty one.
  static RecycleScrollModels CreateScrollUIModels(const LeaderboardEntity& account, const LeaderboardRows& rows,
                                                  std::int32_t count, std::int32_t startIndex = 0);
  static std::shared_ptr<ParentLeaderboardItemModel> CreateScrollParentUIModel(LeaderboardController& popup);
};

/// One player in a leaderboard: rank, picture, name, level and likes. The first three and the player's own row have
/// colours of their own, and whoever holds this season's gold pass shines.
class LeaderboardItemController : public BaseRecycleScrollItem, public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  bool IsWeeklyFrame = false;  ///< a card of the week's best, not a row
  Ref<Image> Bg;               ///< all else stands on it
  Ref<Image> RankImage;
  Ref<Image> ScoreBgImage;
  Ref<Image> AvatarFrameImage;
  Ref<Image> AvatarImage;
  Ref<Image> LikeImage;
  Ref<Text> RankCount;
  Ref<Text> LevelText;
  Ref<Text> Level;  ///< its parent is hidden in the weekly list
  Ref<Text> Score;
  Ref<Text> Name;
  Ref<Text> GoldPassName;
  Ref<Object> FrameShine;
  Ref<Object> NameShine;
  // Styles of text.
  std::string FirstMaterial;
  std::string SecondMaterial;
  std::string ThirdMaterial;
  std::string SelfMaterial;
  std::string DefaultMaterial;
  Ref<AutoHideDeselectHandler> LikeTooltip;
  using Self = LeaderboardItemController;
  using Members =
      Fields<Field<&Self::IsWeeklyFrame>, Field<&Self::Bg>, Field<&Self::RankImage>, Field<&Self::ScoreBgImage>,
             Field<&Self::AvatarFrameImage>, Field<&Self::AvatarImage>, Field<&Self::LikeImage>,
             Field<&Self::RankCount>, Field<&Self::LevelText>, Field<&Self::Level>, Field<&Self::Score>,
             Field<&Self::Name>, Field<&Self::GoldPassName>, Field<&Self::FrameShine>, Field<&Self::NameShine>,
             Field<&Self::FirstMaterial>, Field<&Self::SecondMaterial>, Field<&Self::ThirdMaterial>,
             Field<&Self::SelfMaterial>, Field<&Self::DefaultMaterial>, Field<&Self::LikeTooltip>>;

  bool IsSelf = false;
  Ref<LeaderboardController> Popup;

  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parentData) override;
  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override { SetUI(index, model); }
  void OnScrollReturn() override;
  virtual void SetUI(int index, const std::shared_ptr<BaseRecycleScrollModel>& model);
  void UpdateUI(std::int32_t order, const ApiModels::LeaderboardItem& row);

  /// Lets the waiting step of the tutorial speak of its likes.
  void StartTutorial(std::int32_t handlerId);
  void ClickActionLike();
  using Actions = Methods<Method<&Self::ClickActionLike>>;

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  void SetColours(std::int32_t order) const;
  bool HasGoldPass(std::int32_t mark) const;

  std::optional<std::int32_t> handlerId_;
};

/// Sends a part of the weekly page away to the left, or lets it come in from the right.
void SlideSideways(Object& part, bool isQuit, float delay = 0);
/// Puts it back into the middle.
void StopSliding(Object& part);

}  // namespace quillon
