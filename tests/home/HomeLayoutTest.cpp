#include <gtest/gtest.h>

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "engine/draw/View.h"
#include "engine/ui/Image.h"
#include "home/frame/MainPage.h"
#include "home/icons/BaseHomeIcon.h"
#include "services/MediationSDKController.h"
#include "support/QuietHome.h"

namespace quillon {

namespace {

template <class T>
std::vector<T*> AllIn(const Object& object) {
  std::vector<T*> found;
  object.GetAllInChildren(found);
  return found;
}

const Object& Scene() { return CombinedSceneController::Instance()->Owner(); }

/// What the pictures of a widget cover together, in pixels.
Rect ExtentOf(const Object& widget) {
  Rect extent;
  for (const Image* image : AllIn<Image>(widget)) {
    if (!image->IsActive() || !image->Sprite || image->Tint.a == 0) continue;
    const auto corners = image->Place().WorldCorners();
    const Rect picture = Rect::FromCorners(View::ToScreen(corners[0].Flat()), View::ToScreen(corners[2].Flat()));
    if (!picture.IsEmpty()) extent = extent.IsEmpty() ? picture : extent.Union(picture);
  }
  return extent;
}

/// No day has them all, so those that aren't due are called out, to stay until the next frame.
std::vector<const Object*> ShowEveryIcon(const Object& page) {
  std::vector<const Object*> icons;
  for (BaseHomeIconOuter* icon : AllIn<BaseHomeIconOuter>(page)) {
    if (icon->Direction == Direction::Left || icon->Direction == Direction::Right) icons.push_back(&icon->Owner());
  }
  std::ranges::sort(icons, {}, [](const Object* icon) { return icon->Get<BaseHomeIconOuter>()->InitOrder; });
  const Page3IconGridManager& grid = *page.Get<Page3IconGridManager>();
  std::size_t left = 0, right = 0;
  for (const Object* object : icons) {
    BaseHomeIconOuter& icon = *object->Get<BaseHomeIconOuter>();
    icon.InnerParent->Owner().SetActive(true);
    const bool isLeft = icon.Direction == Direction::Left;
    const std::vector<Ref<Object>>& column = isLeft ? grid.GridsLeft : grid.GridsRight;
    const std::size_t place = isLeft ? left++ : right++;
    EXPECT_LT(place, column.size()) << "on a day with every icon, its column has no place for " << object->Name();
    if (place < column.size()) icon.AttachToGrid(*column[place]);
  }
  return icons;
}

TEST(HomeLayoutTest, WithEveryIconShowingNoneCoversAnother) {
  for (const Vec2 size : {Vec2{720, 1280}, Vec2{1080, 2400}, Vec2{1600, 900}}) {
    PlayerStart start = AtQuietHome(60);
    start.Size = size;
    start.Date = "2027-01-08T10:00:00Z";  // there are fireworks on Fridays
    Player player(start);
    player.Idle();
    player.Wait(3);

    const Object& page = Scene().GetInChildren<Page3MiddleView>()->Owner();
    std::vector<const Object*> widgets = ShowEveryIcon(page);
    EXPECT_GE(widgets.size(), 12u) << "an icon is missing";
    for (const char* path : {"Bottom/Corners/Profile", "Bottom/Corners/LeaderboardPlace", "Bottom/EditIconPlace",
                             "Bottom/PlayPlace", "Bottom/DailyChallengePlace", "Top/TileSetsPlace"})
      widgets.push_back(page.FindChild(path));
    for (std::size_t i = 0; i < widgets.size(); ++i) {
      const Rect extent = ExtentOf(*widgets[i]);
      const std::string what = JoinText(widgets[i]->Name(), " at a width of ", size.x);
      EXPECT_FALSE(extent.IsEmpty()) << what;
      EXPECT_TRUE(extent.x >= 0 && extent.High().x <= size.x) << what;
      for (std::size_t j = 0; j < i; ++j)
        EXPECT_FALSE(extent.Overlaps(ExtentOf(*widgets[j]))) << what << " covers " << widgets[j]->Name();
    }
  }
}

TEST(HomeLayoutTest, TheBannerStandsOnlyOnTheScreensThatAreNamedForIt) {
  PlayerStart start = AtQuietHome(15);
  start.Settings = {{"ads_banner", "on"}};
  start.Remote.push_back({"ql_banner_config", R"({"BannerActiveScreens": ["MetaEdit"]})"});
  Player player(start);
  auto isShown = [] { return MediationSDKController::Instance()->IsBannerVisible(); };
  player.Idle();
  EXPECT_FALSE(isShown());
  player.Tap("EditIcon/Inner");
  EXPECT_TRUE(player.Await(isShown));
  player.ClosePopups();
  player.Tap("Back");
  player.Idle();
  EXPECT_FALSE(isShown());
}

}  // namespace

}  // namespace quillon
