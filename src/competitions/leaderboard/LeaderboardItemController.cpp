/*
 * Turns leaderboard rows into models for the recycling list and draws them into cells. The factory
 * numbers the rows and marks the player's own; SetUI then takes a model into a reused cell, and
 * UpdateUI and SetColours draw it. The pinned row of the popup calls UpdateUI directly, without a
 * model. A cell that shows the player enters itself in the popup's SelfInList and takes itself out
 * again when it shows something else. The slides at the end move whole rows sideways and put them
 * back into their column.
 */
#include "competitions/leaderboard/LeaderboardItemController.h"

#include "app/Localizer.h"
#include "competitions/leaderboard/LeaderboardController.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/tween/Tweens.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

// What rows show.

std::shared_ptr<LeaderboardItemModel> LeaderboardItemModelFactory::CreateUIModel(const LeaderboardEntity& account,
                                                                                 const ApiModels::LeaderboardItem& row,
                                                                                 std::int32_t index,
                                                                                 std::int32_t count) {
  auto model = std::make_shared<LeaderboardItemModel>();
  // Orders count from 1, so index 3 becomes rank 4.
  model->Order = index + 1;
  model->IsSelf = account.IsMyRecord(row.GetId());
  model->LeaderboardItemEntity = row;
  model->NumItems = count;
  return model;
}

RecycleScrollModels LeaderboardItemModelFactory::CreateScrollUIModels(const LeaderboardEntity& account,
                                                                      const LeaderboardRows& rows, std::int32_t count,
                                                                      std::int32_t startIndex) {
  auto models = std::make_shared<RecycleScrollModels::element_type>();
  // An empty list gets no spacer either, so it has no items at all.
  if (rows.empty()) return models;
  // The index stays that of the full list, so ranks remain right when the podium is left out: 40
  // rows from index 3 on give the orders 4 to 40, and the spacer gets 41.
  for (std::int32_t index = startIndex; index < std::ssize(rows); ++index) {
    models->push_back(CreateUIModel(account, rows[std::size_t(index)], index, count));
  }
  // The spacer has no row in it, which is why SetUI hides its background and leaves the place
  // empty.
  auto spacer = std::make_shared<LeaderboardItemModel>();
  spacer->Order = count + 1;
  spacer->NumItems = count;
  models->push_back(spacer);
  return models;
}

std::shared_ptr<ParentLeaderboardItemModel> LeaderboardItemModelFactory::CreateScrollParentUIModel(
    LeaderboardController& popup) {
  auto model = std::make_shared<ParentLeaderboardItemModel>();
  model->LeaderboardController = popup;
  return model;
}

// A row.

void LeaderboardItemController::OnCreated() {
  BaseRecycleScrollItem::OnCreated();
  LikeImage->Sprite = MainAssetHolder::GetCommonAssetHolder()->LikeIcon;
}

void LeaderboardItemController::Initialize(quillon::BaseRecyclingController& controller,
                                           std::shared_ptr<IParentRecycleScrollModel> parentData) {
  // Has to come before the base call, which takes parentData over. A parent model of another type
  // throws here, as the cast is to a reference.
  Popup = dynamic_cast<ParentLeaderboardItemModel&>(*parentData).LeaderboardController;
  BaseRecycleScrollItem::Initialize(controller, std::move(parentData));
}

// Readies the cell for another row. It gives up SelfInList only if it is still the one entered,
// because another cell may have taken that place already.
void LeaderboardItemController::OnScrollReturn() {
  if (Popup && Popup->SelfInList.Get() == this) Popup->SelfInList = {};
  LikeTooltip->Owner().SetActive(false);
  StopSliding(Owner());
}

void LeaderboardItemController::SetUI(int /*index*/, const std::shared_ptr<BaseRecycleScrollModel>& model) {
  const auto* item = dynamic_cast<const LeaderboardItemModel*>(model.get());
  const bool isVisible = item && item->IsVisible() && item->LeaderboardItemEntity;
  Bg->Owner().SetActive(isVisible);
  // Set before UpdateUI, which chooses colours and pass by it. It is written for hidden cells too,
  // or a reused one would keep the mark of its last row.
  IsSelf = isVisible && item->IsSelf;
  if (isVisible) UpdateUI(item->Order, *item->LeaderboardItemEntity);
  if (IsSelf) {
    Popup->SelfInList = this;
  } else if (Popup->SelfInList.Get() == this) {
    Popup->SelfInList = {};
  }
}

// Both name texts are filled, but only one is shown, depending on the pass. The weekly tab hides
// the level with its whole parent.
void LeaderboardItemController::UpdateUI(std::int32_t order, const ApiModels::LeaderboardItem& row) {
  AvatarImage->Sprite = PlayedGame().AvatarData->PictureOf(row.picture);
  Name->SetContent(row.display_name);
  GoldPassName->SetContent(row.display_name);
  LevelText->SetContent(Localizer::GetLocalizedString("key_level"));
  Level->SetContent(std::to_string(row.level));
  Level->Owner().Parent()->SetActive(Popup->CurrentTab() != LeaderboardController::WEEKLY_DATA_INDEX);
  Score->SetContent(std::to_string(row.score));
  RankCount->SetContent(std::to_string(order));
  SetColours(order);

  const bool isGold = HasGoldPass(row.last_pass);
  // Must follow SetColours, which sets the plain or the player's own frame and would overwrite the
  // golden one.
  if (isGold) AvatarFrameImage->Sprite = MainAssetHolder::GetCommonAssetHolder()->SeasonPassAvatarBorder;
  for (const Ref<Object>& shine : {FrameShine, NameShine}) shine->SetActive(isGold);
  GoldPassName->Owner().SetActive(isGold);
  Name->Owner().SetActive(!isGold);
}

void LeaderboardItemController::SetColours(std::int32_t order) const {
  struct Colours {
    SpriteRef Card, Row, Score, Trophy;
    std::string Style;
  };
  const auto art = MainAssetHolder::GetPopupAssetHolder();
  const Colours byRank[] = {{art->LeaderboardItemDefaultBackground,
                             art->LeaderboardItemDefaultBackground,
                             art->LeaderboardItemDefaultScore,
                             {},
                             DefaultMaterial},
                            {art->LeaderboardWeeklyFirstBackground, art->LeaderboardItemFirstBackground,
                             art->LeaderboardWeeklyFirstScore, art->LeaderboardWeeklyFirstTrophy, FirstMaterial},
                            {art->LeaderboardWeeklySecondBackground, art->LeaderboardItemSecondBackground,
                             art->LeaderboardWeeklySecondScore, art->LeaderboardWeeklySecondTrophy, SecondMaterial},
                            {art->LeaderboardWeeklyThirdBackground, art->LeaderboardItemThirdBackground,
                             art->LeaderboardWeeklyThirdScore, art->LeaderboardWeeklyThirdTrophy, ThirdMaterial}};
  const bool hasTrophy = order >= 1 && order <= 3;
  // Places 1 to 3 have their own entry; all others, such as 4 or 0, use entry 0, which has no
  // trophy.
  Colours colours = byRank[hasTrophy ? order : 0];
  if (IsSelf) {
    // The player's own colours replace those of the rank but keep its trophy, so a player in
    // second place has both.
    colours = {art->LeaderboardWeeklySelfBackground, art->LeaderboardItemSelfBackground,
               art->LeaderboardWeeklySelfScore, colours.Trophy, SelfMaterial};
  }

  Bg->Sprite = IsWeeklyFrame ? colours.Card : colours.Row;
  ScoreBgImage->Sprite = colours.Score;
  RankImage->Sprite = colours.Trophy;
  RankImage->Owner().SetActive(hasTrophy);
  const auto common = MainAssetHolder::GetCommonAssetHolder();
  AvatarFrameImage->Sprite = IsSelf ? common->SelfAvatarBorder : common->DefaultAvatarBorder;
  for (const Ref<Text>& text : {Name, RankCount, Score, LevelText, Level}) text->Style = colours.Style;
}

bool LeaderboardItemController::HasGoldPass(std::int32_t mark) const {
  const auto& season = PlayedGame().ActiveSeason;
  if (!season || !season->SeasonPassItemEntity || season->SeasonPassItemEntity->IsFinished) return false;
  // For others the mark has to be the start of the running season in minutes: a start at 7200
  // seconds fits only the mark 120. A pass of an earlier season thus doesn't count. The player's
  // own row asks the local record instead.
  return IsSelf ? season->SeasonPassItemEntity->IsPaid : season->SeasonPassItemEntity->StartSeconds / 60 == mark;
}

void LeaderboardItemController::ClickActionLike() {
  // Only the row that was given a lesson has an id, so a tap on any other row just shows the
  // tooltip.
  if (handlerId_) Ref(TutorialController::Instance())->EndFeatureTutorialIfActive(*handlerId_);
  LikeTooltip->Active = true;
  LikeTooltip->Show();
}

void LeaderboardItemController::StartTutorial(std::int32_t handlerId) {
  TutorialController& tutorial = *Ref(TutorialController::Instance());
  handlerId_ = handlerId;
  tutorial.SetTooltipText(true, Direction::Left, 0, LikeImage->Place().Position().y);
  TutorialHelper::Highlight(LikeImage->Owner());
  tutorial.StartWaitingStep();
}

void LeaderboardItemController::OnEvent(CommonEvents::TutorialCompleted e) {
  // An id that was never set equals no other, so rows without a lesson leave the highlight alone.
  if (e.HandlerId == handlerId_) TutorialHelper::EndHighlight(LikeImage->Owner());
}

// Coming and going.

void SlideSideways(Object& part, bool isQuit, float delay) {
  constexpr float way = 12;  // the column in which it is seen is 11.25 wide
  // Comes before the position is read; otherwise a slide still under way would make a point in
  // mid-course the new resting place.
  StopSliding(part);
  const Vec3 rest = part.Place().Position();
  if (!isQuit) part.Place().SetPosition(rest + Vec3{way, 0, 0});
  Tweens::MoveX(part, isQuit ? rest.x - way : rest.x, 0.4f).Ease(Ease::OutBack).Delay(delay);
}

void StopSliding(Object& part) {
  Tweens::Kill(part);
  // Only x goes back to 0; y belongs to the row's place in the list and has to stay.
  part.Place().SetAnchoredPosition({0, part.Place().AnchoredPosition().y});
}

}  // namespace quillon
