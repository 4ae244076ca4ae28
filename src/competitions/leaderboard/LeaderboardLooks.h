#pragma once
#include "engine/ui/controls/Signal.h"
#include "home/frame/PageControllers.h"

namespace quillon {

/// A pair of tabs in the popup of the leaderboards: the week and all time, or the world and the country.
class LeaderboardTabPageController : public BaseTabPageController {
 public:
  bool WeeklyTab = false;  ///< the former pair
  Signal<> Clicked;        ///< once the tab is stored
  using Members = Fields<BaseTabPageController::Members, Field<&LeaderboardTabPageController::WeeklyTab>,
                         Field<&LeaderboardTabPageController::Clicked>>;

  void TabClick(int tab) override;
  void OnCreated() override;
};

/// Gives that popup the pictures of the season's look.
class LeaderboardView : public Component {
 public:
  Ref<Image> Background;
  Ref<Image> Header;
  Ref<Image> Bottom;
  Ref<Image> WeeklyTabs;
  Ref<Image> RegionTabs;
  Ref<Image> Clock;
  Ref<Text> Title;
  using Self = LeaderboardView;
  using Members = Fields<Field<&Self::Background>, Field<&Self::Header>, Field<&Self::Bottom>, Field<&Self::WeeklyTabs>,
                         Field<&Self::RegionTabs>, Field<&Self::Clock>, Field<&Self::Title>>;

  void OnCreated() override;
};

}  // namespace quillon
