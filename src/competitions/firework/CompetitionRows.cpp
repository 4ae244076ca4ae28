/*
 * Turns ordered standings into row models and shows them in one of two lists. The short list fills
 * fixed rows directly. The scrolling one wraps the models for recycling, and its rows fetch their
 * sprites from the list and tell it when they show the player. From that row's position the list
 * decides at each step whether the separate copy of the player's row must be seen.
 */
#include "competitions/firework/CompetitionRows.h"

#include "competitions/firework/FireworkRainAssetHolder.h"
#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/MainAssetHolder.h"

namespace quillon {

std::vector<CompetitionUserModel> CompetitionUserModel::Rows(
    const std::vector<BotUserProfileData::BotUserProfile>& standings, const std::string& ownName,
    const FeatureRewardModel* prize) {
  std::vector<CompetitionUserModel> rows;
  for (const BotUserProfileData::BotUserProfile& competitor : standings) {
    // The size is read before the row is added, so the first competitor gets rank 1.
    CompetitionUserModel& row = rows.emplace_back(std::int32_t(rows.size()) + 1);
    row.display_name = competitor.Name;
    row.currency = competitor.Currency;
    row.picture = competitor.AvatarIndex;
    row.isSelf = competitor.Name == ownName;
    // Board 0 is the player's own and board 1 that of the others, the order in which the short
    // list hands over its sprites.
    row.backgroundIndex = row.isSelf ? 0 : 1;
    // Rank 1 takes chest 0. Ranks beyond the chests get no sprite, and their image is hidden.
    row.chestIndex = row.rank - 1;
    if (prize) row.reward = *prize;
  }
  return rows;
}

void CompetitionSpriteProvider::Initialize(Sprites boards, Sprites chests, Sprites ranks, SpriteRef currency) {
  BoardSprites = std::move(boards);
  ChestSprites = std::move(chests);
  RankSprites = std::move(ranks);
  CurrencySprite = currency;
}

// A row.

void CompetitionUserItem::Initialize(const CompetitionUserModel& model, CompetitionSpriteProvider& provider) {
  SetSpriteProvider(provider);
  UpdateUI(model);
}

void CompetitionUserItem::UpdateUI(const CompetitionUserModel& model) {
  // An image without a sprite is switched off, and on again when a reused row gets one.
  const auto showIfAny = [](Image& image, SpriteRef sprite) {
    image.Sprite = sprite;
    image.Owner().SetActive(bool(sprite));
  };
  CurrencyText->SetContent(std::to_string(model.currency));
  UserNameText->SetContent(model.display_name.value_or(""));
  UserNameText->Style = RankText->Style = model.isSelf ? OwnStyle : OthersStyle;
  AvatarUI->Initialize(PlayedGame().AvatarData->PictureOf(model.picture), {.IsSelf = model.isSelf});
  BackgroundImage->Sprite = spriteProvider_->GetBoardSprite(model.backgroundIndex);
  showIfAny(*ChestImage, spriteProvider_->GetChestSprite(model.chestIndex));
  CurrencyImage->Sprite = spriteProvider_->GetCurrencySprite();
  showIfAny(*RankImage, spriteProvider_->GetRankSprite(model.rank - 1));
  RankText->SetContent(std::to_string(model.rank));
  // The number stands in where a rank has no picture. With a single trophy, rank 1 shows it and
  // rank 2 shows "2".
  RankText->Owner().SetActive(!RankImage->Sprite);

  // Set for each model, since a recycled row may have had a reward before. Without one, the chest
  // display isn't touched and clicks do nothing.
  hasReward_ = model.reward.has_value();
  if (!hasReward_) return;
  ChestDisplay->InitializeByInstantiating(*model.reward);
  ChestDisplay->Rotate({0, 50}, StreakChestDisplay::Mirrored::No);
}

void CompetitionUserItem::ClickActionChest() {
  if (hasReward_) ChestDisplay->Owner().SetActive(true);
}

void CompetitionUserItem::SetVisible(bool isVisible) {
  // Acts only on a change, so scrolling doesn't switch the same objects again and again.
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  for (Object* part : {&BackgroundImage->Owner(), &CurrencyText->Owner(), &UserNameText->Owner(), &RankText->Owner(),
                       &AvatarUI->Owner()}) {
    part->SetActive(isVisible);
  }
}

void CompetitionUserItem::Initialize(quillon::BaseRecyclingController& controller,
                                     std::shared_ptr<IParentRecycleScrollModel> parentData) {
  // A cast to a reference throws on parent data of another type, so these rows work only in lists
  // that pass this one.
  parentController_ = dynamic_cast<ParenScrollableCompetitionList&>(*parentData).ScrollableListController;
  spriteProvider_ = parentController_->CompetitionSpriteProvider;
  BaseRecycleScrollItem::Initialize(controller, std::move(parentData));
}

void CompetitionUserItem::OnScrollRecycle(int, std::shared_ptr<BaseRecycleScrollModel> model) {
  const auto* row = dynamic_cast<const CompetitionUserModel*>(model.get());
  // Another type of model gives null here and hides the row, as do the placeholder rank and a
  // missing name.
  SetVisible(row && row->IsVisible() && row->display_name);
  if (!isVisible_) return;
  isSelf_ = row->isSelf;
  UpdateUI(*row);
  // Lets the list compare this row's position with that of the waiting copy.
  if (isSelf_) parentController_->UpdateSelfItem(*this);
}

void CompetitionUserItem::OnScrollReturn() {
  BaseRecycleScrollItem::OnScrollReturn();
  // Only the row that showed the player clears the reference, so others that scroll away leave it
  // alone.
  if (std::exchange(isSelf_, false) && parentController_) parentController_->UpdateSelfItem({});
}

// The lists.

void FireworkRainCompetitionList::Initialize(const std::vector<CompetitionUserModel>& models,
                                             const FireworkRainAssetHolder& skin) {
  const std::shared_ptr<PopupAssetHolder> common = MainAssetHolder::GetPopupAssetHolder();
  // One chest and one trophy, so only the first place gets either.
  SpriteProvider->Initialize({common->LeaderboardItemSelfBackground, skin.BoardSprite}, {skin.SmallChest},
                             {common->LeaderboardWeeklyFirstTrophy}, skin.BoardCurrency);
  for (std::size_t i = 0; i < CompetitionList.size(); i++) {
    CompetitionList[i]->Owner().SetActive(i < models.size());
    if (i < models.size()) CompetitionList[i]->Initialize(models[i], *SpriteProvider);
  }
}

void ScrollableListController::Initialize(const std::vector<CompetitionUserModel>& players) {
  const auto own = std::ranges::find_if(players, &CompetitionUserModel::isSelf);
  // Copied, so the list doesn't depend on the caller's vector afterwards.
  selfModel_ = own == players.end() ? std::nullopt : std::optional(*own);
  numItems_ = std::int32_t(players.size());

  quillon::SingleRecyclingController& list = *SingleRecyclingController;
  list.InitializeEmpty();
  if (selfModel_) LeaderBoardSelf->Initialize(*selfModel_, *CompetitionSpriteProvider);
  auto rows = std::make_shared<RecycleScrollModels::element_type>();
  for (const CompetitionUserModel& player : players) rows->push_back(std::make_shared<CompetitionUserModel>(player));
  // It has no name, so it is drawn empty. With 50 players it gets rank 51 and index 50.
  rows->push_back(std::make_shared<CompetitionUserModel>(numItems_ + 1));  // room for the row that waits
  auto parent = std::make_shared<ParenScrollableCompetitionList>();
  parent->ScrollableListController = *this;
  list.AddContentData(std::move(rows), std::move(parent));
  list.RefreshTotalCount();
  list.RefreshCells();
  // Settles whether the waiting row is seen before the list opens, rather than at the next step.
  OnStep();
  list.Open();
  list.Scroller().ScrollToTop(-1);
}

bool ScrollableListController::IsOwnRowAhead() const {
  if (!selfModel_) return false;
  const quillon::SingleRecyclingController& list = *SingleRecyclingController;
  const int index = selfModel_->rank - 1;
  if (index > numItems_) return true;
  // The list has already reached or passed the row. With rank 3 the index is 2, so a first index
  // of 2 or more hides the copy.
  if (index <= list.GetFirstScrollIndex()) return false;
  if (index > list.GetLastScrollIndex() || index == numItems_ || !list.IsVisible(index)) return true;
  // Within the range, the positions decide: a row at height -400 is still below a copy at -350, so
  // the copy stays. Without a known row, it goes.
  return selfInList_ && selfInList_->Place().WorldCenter().y < LeaderBoardSelf->Place().WorldCenter().y;
}

}  // namespace quillon
