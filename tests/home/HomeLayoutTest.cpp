/*
 * Plays the home page with a scripted player and checks where its pictures, side icons and banner
 * end up. The helpers gather components below a widget and join the screen rectangles of its
 * visible images, so overlap is judged by what is drawn and not by layout boxes. The icon tests
 * call Enable themselves and then read InnerParent to learn which icons got a place. Everything is
 * looked up through the scene singletons, so a Player has to be alive first.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "home/frame/MainPage.h"
#include "home/icons/BaseHomeIcon.h"
#include "home/icons/DailyGiftIcon.h"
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
    // An inactive image, one without a sprite and one with zero alpha draw nothing, so they must
    // not widen the extent.
    if (!image->IsActive() || !image->Sprite || image->Tint.a == 0) continue;
    const auto corners = image->Place().WorldCorners();
    // Corners 0 and 2 lie opposite each other, lower left and upper right, which is enough to span
    // the rectangle.
    const Rect picture = Rect::FromCorners(View::ToScreen(corners[0].Flat()), View::ToScreen(corners[2].Flat()));
    // The first picture replaces the empty start value instead of being united with it, so the
    // start adds nothing of its own.
    if (!picture.IsEmpty()) extent = extent.IsEmpty() ? picture : extent.Union(picture);
  }
  return extent;
}

std::vector<BaseHomeIconOuter*> IconsOfColumns(const Object& page) {
  std::vector<BaseHomeIconOuter*> icons = AllIn<BaseHomeIconOuter>(page);
  std::erase_if(icons, [](const auto* icon) {
    return icon->Direction != Direction::Left && icon->Direction != Direction::Right;
  });
  return icons;
}

/// No day has them all, so those that aren't due are called out, to stay until the next frame.
std::vector<const Object*> ShowEveryIcon(const Object& page) {
  // The qualified name calls the base class's Enable directly and passes over an override in a
  // derived icon.
  for (BaseHomeIconOuter* icon : IconsOfColumns(page)) icon->BaseHomeIconOuter::Enable();
  std::vector<const Object*> shown;
  for (const BaseHomeIconOuter* icon : IconsOfColumns(page)) {
    if (icon->InnerParent->IsActive()) shown.push_back(&icon->Owner());
  }
  return shown;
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
    // With few icons the overlap loop below would pass without proving much, hence a lower bound.
    EXPECT_GE(widgets.size(), 12u) << "an icon is missing";
    for (const char* path : {"Bottom/Corners/Profile", "Bottom/Corners/LeaderboardPlace", "Bottom/EditIconPlace",
                             "Bottom/PlayPlace", "Bottom/DailyChallengePlace", "Top/TileSetsPlace"})
      widgets.push_back(page.FindChild(path));
    // Each widget is compared only with the earlier ones, so every pair is tested once: (1,0),
    // (2,0), (2,1) and so on.
    for (std::size_t i = 0; i < widgets.size(); ++i) {
      const Rect extent = ExtentOf(*widgets[i]);
      const std::string what = JoinText(widgets[i]->Name(), " at a width of ", size.x);
      // An empty extent has nothing that could overlap, so a widget without pictures has to fail
      // here.
      EXPECT_FALSE(extent.IsEmpty()) << what;
      EXPECT_TRUE(extent.x >= 0 && extent.High().x <= size.x) << what;
      for (std::size_t j = 0; j < i; ++j)
        EXPECT_FALSE(extent.Overlaps(ExtentOf(*widgets[j]))) << what << " covers " << widgets[j]->Name();
    }
  }
}

TEST(HomeLayoutTest, AnIconWithoutAPlaceWaitsUntilAnotherOneGoes) {
  Player player(AtQuietHome(60));
  player.Idle();
  const Object& page = Scene().GetInChildren<Page3MiddleView>()->Owner();
  BaseHomeIconOuter& gift = *Scene().GetInChildren<DailyGiftIconOuter>();
  const Ref<Object> first = page.Get<Page3IconGridManager>()->GridsLeft.at(0);
  std::vector<Ref<BaseHomeIconOuter>> more;
  for (int i = 0; i < 7; ++i) more.push_back(Instantiate(gift, first.Get()));
  player.Wait(0.1);
  for (const auto& icon : more) icon->BaseHomeIconOuter::Enable();
  auto seen = [&] {
    return std::ranges::count_if(more, [](const auto& icon) { return icon->InnerParent->IsActive(); });
  };
  const auto before = seen();
  // Fewer than seven means that at least one copy is waiting, without which the last check would
  // have nobody to move up.
  EXPECT_LT(before, 7);
  const auto shown = std::ranges::find_if(more, [](const auto& icon) { return icon->InnerParent->IsActive(); });
  (*shown)->Disable();
  // No frame passes between Disable and this count, so the waiting icon has to take the place
  // within that very call.
  EXPECT_EQ(seen(), before) << "the next one takes its place";
}

TEST(HomeLayoutTest, TheBannerStandsOnlyOnTheScreensThatAreNamedForIt) {
  PlayerStart start = AtQuietHome(15);
  start.Settings = {{"ads_banner", "on"}};
  // Only the edit screen is named, so home is the screen that must stay without a banner, before
  // and after the visit.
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
