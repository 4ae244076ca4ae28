/*
 * Tests a pager that snaps to whole pages, and the tab bar that follows it. The fixtures build
 * object trees from JSON layouts, then drive them with simulated fingers, direct calls and events,
 * and let frames pass until the pages rest. Most checks on the pager compare its place, measured
 * in page widths, with the page it should have reached. The tab bar is checked through the opacity
 * of its titles and the events it raises.
 */
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/ui/controls/Slider.h"
#include "framework/lists/FALoopList.h"
#include "framework/lists/FATabBar.h"
#include "framework/widgets/WidgetTest.h"
#include "home/MetaScene.h"
#include "home/character/SalonZoom.h"
#include "home/episodes/MetaData.h"
#include "program/GameController.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// Five pages that are 1000 wide, with lists on the first two and on the last.
class FAScrollSnapBehaviourTest : public WidgetTest {
 protected:
  // The fields are spliced in behind widthMultiplier, so they have to begin with a comma. Page 2
  // is a plain one whose button lies at (0, 500), where some drags below start on purpose, and
  // page 3 holds an FAScrollRect instead of a loop list.
  FAScrollSnapBehaviour& BuildPager(std::string_view fields = "") {
    std::string list = R"({"rect": {"anchor": "stretch"}, "Image": {}, "FALoopVerticalList": {"Content": "Rows"},
                           "children": [{"name": "Rows", "rect": {"anchor": "stretch"}}]})";
    Object& home = Build(JoinText(R"({"name": "Home", "rect": {"size": [1000, 1500]}, "Image": {},
      "ScrollView": {"Content": "Pages"}, "FAScrollSnapBehaviour": {"forceSize": true, "widthMultiplier": 1)",
                                  fields, R"(}, "children": [{"name": "Pages", "rect": {"anchor": "stretch"},
        "children": [)",
                                  list, ",", list, R"(, {"name": "Plain", "rect": {"anchor": "stretch"}, "children": [
          {"name": "Button", "rect": {"size": [300, 300], "at": [0, 500]}, "Image": {}, "MorvelButton": {}}]},
          {"rect": {"anchor": "stretch"}, "Image": {},
           "FAScrollRect": {"Content": "Text"}, "children": [{"name": "Text", "rect": {"anchor": "stretch"}}]},)",
                                  list, "]}]}"));
    Home = &home;
    auto& pager = *home.Get<FAScrollSnapBehaviour>();
    // Reads the fixture's flag at each call, so a test can change the answer after the pager is
    // built.
    pager.MayTurnPages = [this] { return MayTurnPages; };
    pager.ZoomToSalon = &ZoomToSalon;
    return pager;
  }
  // Moves the finger in equal steps with one frame after each, so the number of frames sets the
  // speed: 120 in 5 frames is 24 a frame, in 30 frames only 4. The finger goes up at the end point
  // without a further frame.
  void Drag(Vec2 way, int frames, Vec2 from = {}) {
    Press(*Home, from);
    for (int i = 1; i <= frames; ++i) {
      Input::Move(PointOn(*Home, from + way * (float(i) / float(frames))));
      Frame();
    }
    Release(*Home, from + way);
  }
  /// How many pages the content has moved.
  float Place() const { return -Home->FindChild("Pages")->Place().AnchoredPosition().x / 1000; }

  Object* Home = nullptr;
  bool MayTurnPages = true;
};

TEST_F(FAScrollSnapBehaviourTest, ComesToRestOnAPage) {
  for (const char* fields : {"", R"(, "snapToFirst": true)"}) {
    FAScrollSnapBehaviour& pager = BuildPager(fields);
    const struct {
      int From;
      float Way;
      int Frames;
      int To;
    } cases[] = {
        {2, -120, 5, 3},                     // a fast swipe turns a page
        {2, 120, 5, 1},   {2, -120, 30, 2},  // a slow one of the same length doesn't,
        {2, -45, 3, 2},                      // nor does a short one
        {2, -600, 60, 3},                    // a slow drag goes to the nearest
        {4, -300, 5, 4},                     // beyond the ends there is nothing
        {0, 300, 5, 0},
    };
    for (const auto& c : cases) {
      pager.SetPage(c.From);
      // Starts on the side the finger moves away from, which keeps the whole way inside the
      // window: -600 from 450 ends at -150, while the edges are at -500 and 500.
      Drag({c.Way, 0}, c.Frames, {c.Way < 0 ? 450.f : -450.f, 0});
      Play(3);
      EXPECT_EQ(pager.GetCurrentPage(), c.To) << c.From << " " << c.Way << fields;
      EXPECT_NEAR(Place(), c.To, 1e-4f) << c.From << " " << c.Way << fields;
    }
    // Clears away this round's tree, so the next round doesn't have a second pager under the same
    // finger.
    Home->Parent()->Destroy();
    Frame();
  }
}

TEST_F(FAScrollSnapBehaviourTest, GoesToPagesByItself) {
  FAScrollSnapBehaviour& pager = BuildPager(R"(, "startingPage": 1)");
  EXPECT_EQ(Place(), 1);
  std::string told;
  pager.onScrollEnded.Add([&](int page) { told += std::to_string(page); });
  // Counts the frames until the pager stops moving by itself, at 0.02 seconds a frame. The loop
  // ends only if the move does.
  auto secondsTo = [&](int page) {
    pager.LerpToPage(page);
    int frames = 0;
    while (pager.IsLerping()) Frame(), ++frames;
    return frames * 0.02;
  };
  // Page numbers outside the range are clamped: -7 goes from page 2 to 0, and 99 below from page 0
  // to 4. So far covers two pages and the last move four, yet that one is expected to take half
  // the time.
  double near = secondsTo(2), far = secondsTo(-7);
  EXPECT_NEAR(near, 1.1, 0.1);
  EXPECT_NEAR(secondsTo(99), far / 2, 0.15) << "a long way is made at double speed";
  // Page 4 is the last, so no move begins and no further end is told.
  pager.NextScreen();
  EXPECT_FALSE(pager.IsLerping());
  // The pages where the three moves ended, in order: 2, 0 and 4. The clamped numbers are told, not
  // the -7 and 99 that were asked for.
  EXPECT_EQ(told, "204");
  EXPECT_EQ(Place(), 4);

  // The window gets narrower.
  Home->Place().SetSize({600, 900});
  Frame();
  // Still on page 4, but pages are now 600 wide: 4 * 600 / 1000 = 2.4.
  EXPECT_NEAR(Place(), 2.4f, 1e-4f);
}

TEST_F(FAScrollSnapBehaviourTest, ArrivesThoughItsSizeChangesOnTheWay) {
  FAScrollSnapBehaviour& pager = BuildPager();
  std::vector<int> arrivals;
  pager.onScrollEnded.Add([&](int page) { arrivals.push_back(page); });
  pager.LerpToPage(2);
  Frame();
  // Page 2 now lies at 1600 instead of 2000, so a target fixed at the start of the move would be
  // wrong. The end must still be told exactly once.
  Home->Place().SetSize({800, 1500});
  Play(3);
  EXPECT_EQ(arrivals, std::vector{2});
}

TEST_F(FAScrollSnapBehaviourTest, ASecondFingerAndACaughtMoveLeaveNoPageHalfTurned) {
  FAScrollSnapBehaviour& pager = BuildPager(R"(, "startingPage": 3)");
  int ended = 0;
  pager.onScrollEnded.Add([&](int) { ++ended; });
  pager.LerpToPage(4);
  Play(0.1);
  Drag({-80, 0}, 3);  // on the last page now, though it has not arrived
  Play(4);
  EXPECT_EQ(Place(), 4);

  Press(*Home);
  // The first move starts the drag and the pages follow from there: 350 - 50 = 300, which takes
  // them from 4 to 3.7.
  for (float x : {50.f, 350.f}) {
    Input::Move(PointOn(*Home, {x, 0}));
    Frame();
  }
  // The second finger goes down, moves 100 and comes up while the first one stays put. Neither its
  // way nor its release may shift the pages or let them snap.
  Input::Press(PointOn(*Home, {0, 400}), 1);
  Frame();
  Input::Move(PointOn(*Home, {100, 400}), 1);
  Frame();
  Input::Release(PointOn(*Home, {100, 400}), 1);
  Play(0.5);
  EXPECT_NEAR(Place(), 3.7f, 1e-3f) << "the first finger still holds it";
  // The lock takes the drag away while the first finger is still down, so the pages have to settle
  // without a release.
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
  Play(2);
  EXPECT_EQ(Place(), std::round(Place())) << "something took the pages from the finger";
  // One end for coming to rest on page 4, although a drag cut into that move, and one for settling
  // after the lock. The exchange zeroes the count for the check that follows.
  EXPECT_EQ(std::exchange(ended, 0), 2);
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
  Play(1);
  EXPECT_EQ(ended, 0) << "they rested already";
  Release(*Home);
}

TEST_F(FAScrollSnapBehaviourTest, ComesToRestUnderAFingerThatHoldsAButton) {
  FAScrollSnapBehaviour& pager = BuildPager();
  pager.SetPage(2);
  pager.LerpToPage(1);
  // The finger goes down where page 2 has its button, while the pages are already on their way to
  // page 1. That press must not leave them standing in between.
  Drag({-100, 0}, 15, {0, 500});
  Play(3);
  EXPECT_EQ(Place(), 1);
}

// Checks who gets a drag that starts on a page with a list. The pages follow when the way is more
// sideways than upright; a tie such as (-200, 200) stays with the list. At the ends they don't
// follow outwards, so page 0 ignores 200 and page 4 ignores -200.
TEST_F(FAScrollSnapBehaviourTest, SharesDragsWithItsLists) {
  FAScrollSnapBehaviour& pager = BuildPager();
  const struct {
    int Page;
    Vec2 Way;
    float Dragged;  ///< how far the pages follow, in their widths
  } cases[] = {
      {1, {-200, 100}, 0.2f}, {1, {200, 100}, -0.2f}, {1, {-100, 200}, 0}, {1, {-200, 200}, 0},
      {0, {200, 0}, 0},       {0, {-200, 0}, 0.2f},   {4, {-200, 0}, 0},   {3, {-200, 0}, 0.2f},
  };
  for (const auto& c : cases) {
    pager.SetPage(c.Page);
    Press(*Home);
    // Goes there in steps, because the first one may be used up in starting the drag. Of a way of
    // 200 that is 20, which leaves 0.18 instead of 0.2 and is within the tolerance of 0.03.
    for (float share : {0.1f, 0.5f, 1.f}) {
      Input::Move(PointOn(*Home, c.Way * share));
      Frame();
    }
    EXPECT_NEAR(Place() - float(c.Page), c.Dragged, 0.03f) << c.Page << " " << c.Way.x << " " << c.Way.y;
    Release(*Home, c.Way);
    Play(3);
  }

  // One that was handed over on the first page can come back, but not go beyond it.
  pager.SetPage(0);
  Press(*Home);
  // The last point is to the right of where the finger went down, so pages that followed freely
  // would end up before page 0.
  for (float x : {-30.f, -300.f, -100.f, 200.f}) {
    Input::Move(PointOn(*Home, {x, 0}));
    Frame();
  }
  EXPECT_NEAR(Place(), 0, 1e-4f);
  Release(*Home, {200, 0});
  Play(3);

  // Turns the list on page 0, where the pager still is. The drag after it covers 80 a frame, which
  // would turn a page if the pager got it.
  Home->GetInChildren<FALoopVerticalList>()->IsHorizontal = true;
  Drag({-400, 0}, 5);
  EXPECT_EQ(Place(), 0) << "a list that goes sideways itself keeps such drags";
}

TEST_F(FAScrollSnapBehaviourTest, KnowsWhoMayNotTurnPages) {
  FAScrollSnapBehaviour& pager = BuildPager();
  // Swipes 150 in 5 frames from page 2, which is fast enough to reach page 3 when nothing forbids
  // it. Setting the page first makes the runs independent of where the previous one ended.
  auto placeAfterASwipe = [&](Vec2 from = {}) {
    pager.SetPage(2);
    Drag({-150, 0}, 5, from);
    Play(2);
    return Place();
  };
  EXPECT_EQ(placeAfterASwipe(), 3);
  EXPECT_EQ(placeAfterASwipe({0, 500}), 2) << "it began on a button";
  // Repeats the plain swipe to show that the press on the button left no lasting block.
  EXPECT_EQ(placeAfterASwipe(), 3);

  BlockInput(true);
  EXPECT_EQ(placeAfterASwipe(), 2);
  // Has to change before the input is unblocked: the pager is then still refused, so it stays
  // locked although the block itself is gone.
  MayTurnPages = false;
  BlockInput(false);
  EXPECT_TRUE(pager.IsLocked());
  EXPECT_EQ(placeAfterASwipe(), 2);
  MayTurnPages = true;
  // Makes the pager ask again now that the answer has changed.
  EventBus<CoreEvents::AllowScrollIfNotLocked>::Raise({});
  EXPECT_EQ(placeAfterASwipe(), 3);

  // A list elsewhere, on a popup say, keeps its drags.
  Object& other = Build(R"({"name": "Other", "rect": {"size": [100, 100]}, "Image": {},
    "FALoopVerticalList": {"Content": "Rows"}, "children": [{"name": "Rows", "rect": {"anchor": "stretch"}}]})");
  EXPECT_FALSE(other.Get<FALoopVerticalList>()->mOuterScrollRect);
}

TEST_F(FAScrollSnapBehaviourTest, ComesCloserToTheCharacterOnTheWayToTheSalon) {
  GameController& game = Object::Make("Game").Add<GameController>();
  GameData data;
  data.MetaEditSettings = {{.Type = MetaEditType::Main, .CharacterScale = 9},
                           {.Type = MetaEditType::Salon,
                            .CharacterScale = 3,
                            .CharacterOffsetY = 100,
                            .BackgroundScale = 2,
                            .BackgroundOffsetY = -50}};
  game.GameData = std::make_shared<GameData>(data);
  game.MetaEntity = std::make_shared<MetaEntity>();
  // Levels count from 1 here, so level 2 takes the second character, the one with the offsets 10
  // and 30.
  game.MetaEntity->MetaLevel = 2;
  game.MetaData = std::make_shared<MetaData>();
  game.MetaData->MetaCharacterList = {
      std::make_shared<MetaCharacterData>(),
      std::make_shared<MetaCharacterData>(MetaCharacterData{.MainCameraOffsetY = 10, .SalonCameraOffsetY = 30})};

  FAScrollSnapBehaviour& pager = BuildPager();
  Object &layer = Object::Make("Layer", Home), &character = Object::Make("Character"),
         &background = Object::Make("Background", Home);
  layer.Place().AddRect();
  background.Place().AddRect();
  pager.extraScroll = layer, pager.skeletonCharacter = character, pager.charBackground = background;
  // Page 3 alone changes nothing; the edit type must be Salon too, which it becomes only below.
  pager.SetPage(3);
  EXPECT_EQ(character.Place().LocalScale().x, 1) << "it isn't made over";

  *MetaScene::CurrentEditType = MetaEditType::Salon;
  const struct {
    int Page;
    float Layer, CharacterY, CharacterScale, BackgroundY, BackgroundScale;
  } cases[] = {{2, 0, 10, 1, 0, 1}, {3, 0, 130, 3, -50, 2}, {4, -1000, 130, 3, -50, 2}, {0, 2000, 10, 1, 0, 1}};
  // On pages 3 and 4 the character stands at 100 + 30 = 130, the salon setting plus the
  // character's own offset, and elsewhere at its main offset of 10. The layer stands still between
  // pages 2 and 3 and moves with the pages outside them: page 0 gives 2 * 1000 and page 4 gives
  // -1000. The main scale of 9 is never used.
  for (const auto& c : cases) {
    pager.SetPage(c.Page);
    EXPECT_EQ(layer.Place().AnchoredPosition().x, c.Layer) << c.Page;
    EXPECT_EQ(character.Place().LocalPosition().y, c.CharacterY) << c.Page;
    EXPECT_EQ(character.Place().LocalScale().x, c.CharacterScale) << c.Page;
    EXPECT_EQ(background.Place().AnchoredPosition().y, c.BackgroundY) << c.Page;
    EXPECT_EQ(background.Place().LocalScale().x, c.BackgroundScale) << c.Page;
  }
}

// Tabs.

class FATabBarTest : public WidgetTest {
 protected:
  // Builds five pages and five tabs with page 2 shown. Each tab brings its own leading comma
  // because the plate comes before them in the list of children, while the pages need commas only
  // in between. The frame at the end lets the layout and the bar settle before sizes are read.
  FATabBarTest() {
    std::string tabs, pages;
    for (int i = 0; i < 5; ++i) {
      pages += JoinText(i ? "," : "", R"({"rect": {"anchor": "stretch"}})");
      tabs += JoinText(R"(, {"name": "Tab)", i, R"(", "LayoutElement": {"PreferredWidth": 0}, "VerticalGroup": {},
        "FATabBarItem": {"title": "Title"}, "children": [{"name": "Title", "Text": {"Content": "x"}}]})");
    }
    Object& home = Build(JoinText(R"({"name": "Home", "rect": {"size": [1000, 1500]}, "children": [
      {"name": "View", "rect": {"anchor": "stretch"}, "Image": {}, "ScrollView": {"Content": "Pages"},
       "FAScrollSnapBehaviour": {"forceSize": true, "widthMultiplier": 1, "startingPage": 2},
       "children": [{"name": "Pages", "rect": {"anchor": "stretch"}, "children": [)",
                                  pages, R"(]}]},
      {"name": "Tabs", "rect": {"size": [1100, 150]}, "HorizontalGroup": {"ControlsWidth": true},
       "FATabBar": {"scrollSnapRect": "View", "selector": "Plate", "buttons": ["Tab0", "Tab1", "Tab2", "Tab3", "Tab4"]},
       "children": [{"name": "Plate", "rect": {}, "LayoutElement": {"IgnoresLayout": true}})",
                                  tabs, "]}]}"));
    Pager = home.GetInChildren<FAScrollSnapBehaviour>();
    Bar = home.FindChild("Tabs");
    Frame();
  }
  /// How far each title can be seen, in percent.
  std::string Titles() const {
    // Rounds each title's alpha to whole percents, so a blend reads like "0 0 60 40 0".
    std::string titles;
    for (int i = 0; i < 5; ++i) {
      float alpha = Bar->FindChild(JoinText("Tab", i, "/Title"))->Get<Text>()->GetColor().a;
      titles += JoinText(i ? " " : "", std::lround(alpha * 100));
    }
    return titles;
  }

  FAScrollSnapBehaviour* Pager = nullptr;
  Object* Bar = nullptr;
};

TEST_F(FATabBarTest, BlendsTheTwoTabsThatThePagesAreBetween) {
  const Object& tab = *Bar->FindChild("Tab2");
  EXPECT_EQ(Titles(), "0 0 100 0 0");
  EXPECT_NEAR(tab.Place().Size().x, 300, 0.01f);
  const Transform& plate = Bar->FindChild("Plate")->Place();
  EXPECT_NEAR(plate.Size().x, 300, 0.01f);
  EXPECT_NEAR(plate.AnchoredPosition().x, tab.Place().AnchoredPosition().x + 2.3f, 0.01f);

  Heard<MetaEvents::TabScrolling> scrolling;
  const struct {
    float Fraction;
    int Index1, Index2;
    const char* Titles;
  } cases[] = {
      {0.6f, 2, 3, "0 0 60 40 0"},  {0.5f, 1, 2, "0 0 100 0 0"}, {0.4f, 1, 2, "0 40 60 0 0"},
      {0.95f, 3, 4, "0 0 0 20 80"}, {1, 3, 4, "0 0 0 0 100"},    {0, 0, 1, "100 0 0 0 0"},
      {0.3f, 1, 2, "0 80 20 0 0"},
  };
  // Five pages have four gaps, so the fraction times 4 is the place: 0.6 gives 2.4, which is tabs
  // 2 and 3 at 60 and 40 percent. A place right on a tab counts as the end of the pair before it,
  // as 0.5 gives 1 and 2; at 0 there is no pair before, so it is 0 and 1.
  for (const auto& c : cases) {
    // Calls the pager's callback directly, so the bar is tested without moving a page.
    Pager->onScrolledPercentage(c.Fraction);
    EXPECT_EQ(scrolling.Events.back().Index1, c.Index1) << c.Fraction;
    EXPECT_EQ(scrolling.Events.back().Index2, c.Index2) << c.Fraction;
    EXPECT_EQ(Titles(), c.Titles) << c.Fraction;
  }
}

TEST_F(FATabBarTest, TellsWherePagesGo) {
  Heard<MetaEvents::TabScrollStart> started;
  Heard<MetaEvents::TabScrollEnd> ended;
  Pager->NextScreen();
  Play(3);
  EXPECT_EQ(started.Events.size(), 1u);
  ASSERT_EQ(ended.Events.size(), 1u);
  EXPECT_EQ(ended.Events[0].Index, 3);
  EXPECT_EQ(Titles(), "0 0 0 100 0");
  EXPECT_NEAR(Bar->FindChild("Plate")->Place().AnchoredPosition().x,
              Bar->FindChild("Tab3")->Place().AnchoredPosition().x + 2.3f, 1);

  // The pager outlives its bar and goes on scrolling, so its callbacks must no longer reach the
  // bar.
  Bar->Destroy();
  Frame();
  Pager->PreviousScreen();
  Play(3);
  EXPECT_EQ(started.Events.size(), 1u) << "nobody tells of it any more";
}

TEST_F(FAScrollSnapBehaviourTest, TakesTheButtonsAndListsThatItsLayoutNames) {
  Object& room = Build(R"({"name": "Room", "rect": {"size": [1000, 1500]}, "FALoopVerticalList": {"Content": "Rows"},
    "children": [{"name": "Rows", "rect": {}},
      {"name": "Back", "rect": {"size": [100, 100], "at": [-400, 700]}, "Image": {}, "MorvelButton": {}},
      {"name": "On", "rect": {"size": [100, 100], "at": [400, 700]}, "Image": {}, "MorvelButton": {}},
      {"name": "Pager", "rect": {"size": [1000, 1000]}, "ScrollView": {"Content": "Pages"}, "FAScrollSnapBehaviour": {
        "forceSize": true, "prevButton": "Back", "nextButton": "On", "innerLoopScrolls": ["Room"]},
       "children": [{"name": "Pages", "rect": {"anchor": "stretch"}, "children": [
         {"rect": {}}, {"name": "Second", "rect": {}, "Slider": {}, "FAScrollSnapItem": {"Animated": "."}}]}]}]})");
  auto& pager = *room.FindChild("Pager")->Get<FAScrollSnapBehaviour>();
  const Slider& shown = *pager.Owner().FindChild("Pages")->Children()[1]->Get<Slider>();
  // The list is an ancestor of the pager and not on one of its pages; it is linked because
  // innerLoopScrolls names it.
  EXPECT_EQ(room.Get<FALoopList>()->mOuterScrollRect.Get(), &pager);
  // There are two pages, so the second tap on the same button finds no next one and stays on page
  // 1.
  for (const auto& [button, page] : {std::pair("On", 1), std::pair("On", 1), std::pair("Back", 0)}) {
    Tap(*room.FindChild(button));
    Play(2);
    EXPECT_EQ(pager.GetCurrentPage(), page);
    EXPECT_NEAR(shown.GetValue(), page, 1e-4f) << "the second page moves as it comes into view";
  }
}

}  // namespace
}  // namespace quillon
