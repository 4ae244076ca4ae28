/*
 * Builds the page's rows from the shared data and keeps the list at the present episode. The
 * notice that starts the page stores the data and fills the list; until then scrolling does
 * nothing. Later changes of level, or this page becoming visible, only scroll again and leave the
 * rows as they are.
 */
#include "home/visit/VisitScreen.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "home/MetaScene.h"
#include "home/episodes/EpisodeRules.h"

namespace quillon {

void VisitScreen::OnEvent(MetaEvents::InitializeMetaScrollViews) {
  metaData_ = *MetaScene::InitializedMetaData;
  if (!metaData_) return;
  SingleRecyclingController->Initialize(
      VisitScreenModelFactory::CreateScrollUIModels(metaData_, metaData_->MetaVisitList),
      VisitScreenModelFactory::CreateScrollParentUIModel(*this));
  UpdateUI();
  EventBus<MetaEvents::ContentFirstInit>::Raise({.Index = PageIndex});
}

void VisitScreen::OnEvent(MetaEvents::AutoHidingContentVisibilityChange e) {
  if (e.IsVisible && e.Index == PageIndex) UpdateUI();
}

float VisitScreen::PositionOf(std::int32_t metaLevel, std::size_t characterCount) {
  if (characterCount == 0) return 1;
  // With 5 characters, level 1 gives 1, level 3 gives 0.6, and level 6 or more is held at 0.
  // UpdateUI passes on the complement, so level 3 scrolls to 0.4.
  return std::clamp(1 - float(metaLevel - 1) / float(characterCount), 0.0f, 1.0f);
}

void VisitScreen::UpdateUI() {
  if (!metaData_) return;
  const std::int32_t level = PlayedGame().MetaEntity->MetaLevel;
  SingleRecyclingController->Scroller().SetNormalizedPosition(1 -
                                                              PositionOf(level, metaData_->MetaCharacterList.size()));
}

RecycleScrollModels VisitScreenModelFactory::CreateScrollUIModels(const std::shared_ptr<MetaData>& metaData,
                                                                  const std::vector<Asset<MetaVisitData>>& cards) {
  auto rows = std::make_shared<RecycleScrollModels::element_type>();
  auto add = [&](std::size_t order) {
    auto row = std::make_shared<VisitScreenItemModel>();
    row->Order = std::int32_t(order);
    row->MetaData = metaData;
    if (order > 0) row->MetaVisitData = cards[order - 1].Shared();
    rows->push_back(row);
  };
  if (!cards.empty()) add(0);
  // Counts down so that the first person ends up last: 3 cards give the orders 0, 3, 2, 1. Without
  // cards there are no rows at all.
  for (std::size_t order = cards.size(); order > 0; order--) add(order);
  return rows;
}

std::shared_ptr<VisitScreenParentModel> VisitScreenModelFactory::CreateScrollParentUIModel(VisitScreen& screen) {
  auto parent = std::make_shared<VisitScreenParentModel>();
  parent->VisitScreen = screen;
  return parent;
}

}  // namespace quillon
