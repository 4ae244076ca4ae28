/*
 * Dresses the leaderboard popup and its tabs in sprites from the popup asset holder when they are
 * created, and passes a tab click on to whoever listens to Clicked.
 */
#include "competitions/leaderboard/LeaderboardLooks.h"

#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void LeaderboardTabPageController::OnCreated() {
  BaseTabPageController::OnCreated();
  const auto art = MainAssetHolder::GetPopupAssetHolder();
  ActiveBackgroundImage = WeeklyTab ? art->LeaderboardWeeklyTabSelectedLeft : art->LeaderboardRegionTabSelected;
  DeactiveBackgroundImage = WeeklyTab ? art->LeaderboardWeeklyTabDefaultLeft : art->LeaderboardRegionTabDefault;
  for (const Ref<Image>& tab : TabImages) tab->Sprite = DeactiveBackgroundImage;
  // Comes after the loop, which has given every tab the default picture. A CurrentTab outside the
  // images throws here, a negative one too, as the cast makes it huge.
  TabImages.at(std::size_t(CurrentTab))->Sprite = ActiveBackgroundImage;
}

void LeaderboardTabPageController::TabClick(int tab) {
  PlayHaptic(Haptic::EditOptionSelect);
  PlaySound(Sounds::MetaTabChange);
  SwitchTabs(tab);
  // Listeners to Clicked may read CurrentTab, so it must be stored before the signal.
  CurrentTab = tab;
  Clicked();
}

void LeaderboardView::OnCreated() {
  const auto art = MainAssetHolder::GetPopupAssetHolder();
  Background->Sprite = art->LeaderboardBackground;
  Header->Sprite = art->FullscreenHeaderBackground;
  Bottom->Sprite = art->LeaderboardBottomBackground;
  WeeklyTabs->Sprite = art->LeaderboardWeeklyTabBackground;
  RegionTabs->Sprite = art->LeaderboardRegionTabBackground;
  Clock->Sprite = art->LeaderboardClockBackground;
  Title->Style = art->FullscreenTitleMaterial;
}

}  // namespace quillon
