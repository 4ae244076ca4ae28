#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "events/MetaEvents.h"
#include "framework/lists/RecyclingControllers.h"
#include "home/episodes/MetaData.h"

namespace quillon {

/// The page with a card for each person, the first at the bottom. Above the last it says that more are coming.
class VisitScreen : public MorvelSubscriber,
                    public IEventReceiver<MetaEvents::InitializeMetaScrollViews>,
                    public IEventReceiver<MetaEvents::MetaLevelUpdate>,
                    public IEventReceiver<MetaEvents::AutoHidingContentVisibilityChange> {
 public:
  Ref<quillon::SingleRecyclingController> SingleRecyclingController;
  std::int32_t PageIndex = 0;
  using Members = Fields<Field<&VisitScreen::SingleRecyclingController>, Field<&VisitScreen::PageIndex>>;

  /// Scrolls to the person of the present episode.
  void UpdateUI();
  /// How far down the list that is: from 1 at the first episode to 0.
  static float PositionOf(std::int32_t metaLevel, std::size_t characterCount);

 private:
  void OnEvent(MetaEvents::InitializeMetaScrollViews) override;
  void OnEvent(MetaEvents::MetaLevelUpdate) override { UpdateUI(); }
  void OnEvent(MetaEvents::AutoHidingContentVisibilityChange e) override;

  std::shared_ptr<MetaData> metaData_;
};

/// What one row of the page of friends shows.
struct VisitScreenItemModel : BaseRecycleScrollModel {
  std::int32_t Order = 0;  ///< of its card, from 1; 0 for the row at the top, which has none
  std::shared_ptr<quillon::MetaData> MetaData;
  std::shared_ptr<quillon::MetaVisitData> MetaVisitData;
};

/// What all its rows share.
struct VisitScreenParentModel : IParentRecycleScrollModel {
  Ref<quillon::VisitScreen> VisitScreen;  ///< nobody reads it
};

/// Turns the people's cards into rows.
struct VisitScreenModelFactory {
  static RecycleScrollModels CreateScrollUIModels(const std::shared_ptr<MetaData>& metaData,
                                                  const std::vector<Asset<MetaVisitData>>& cards);
  static std::shared_ptr<VisitScreenParentModel> CreateScrollParentUIModel(VisitScreen& screen);
};

}  // namespace quillon
