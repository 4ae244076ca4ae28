/*
 * Builds all the models up front and hands them to the recycling controller on the same object,
 * whose rows then show whichever model they are given.
 */
#include "devtools/gallery/RankList.h"

#include "framework/lists/BaseRecyclingController.h"

namespace quillon {
namespace {

struct RankModel : BaseRecycleScrollModel {
  std::string Name;
  int Stars = 0;
};

}  // namespace

void RankList::OnStarted() {
  auto ranks = std::make_shared<RecycleScrollModels::element_type>();
  // Without names the loop never runs, which also keeps the modulo from dividing by zero.
  for (int i = 0; i < Count && !Names.empty(); ++i) {
    auto rank = std::make_shared<RankModel>();
    rank->Name = Names[std::size_t(i) % Names.size()];
    // With 1000 players the stars fall from 7000 to 7, so the list is in order already.
    rank->Stars = (Count - i) * 7;
    ranks->push_back(std::move(rank));
  }
  Owner().Get<BaseRecyclingController>()->Initialize(ranks);
}

void RankRow::OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) {
  const auto& rank = dynamic_cast<RankModel&>(*model);
  Title->SetContent(JoinText(index + 1, ". ", rank.Name));
  Details->SetContent(JoinText(rank.Stars));
}

}  // namespace quillon
