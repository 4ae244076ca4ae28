/*
 * Runs small worlds frame by frame and compares what their components tell of their lives with the
 * expected order of steps. Components add lines to one shared story, which Told hands over and
 * empties, so each check sees what happened since the last. Creating and enabling happen inside
 * the call that causes them, starting waits for the next frame, and destroying is carried out at a
 * frame's end. The last tests place rectangles in their parents.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

Lines story;
Lines Told() { return std::exchange(story, {}); }

/// Tells every step of its life.
class Teller : public Component {
 public:
  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnFixedStep() override { Tell("fixed step"); }
  void OnStep() override {
    // Tells before acting, so the step is in the story even if AtStep throws or destroys
    // something.
    Tell("step");
    if (AtStep) AtStep();
  }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }

  std::function<void()> AtStep;

 private:
  void Tell(const std::string& step) { story.push_back(Owner().Name() + " " + step); }
};

class ObjectTest : public testing::Test {
 protected:
  void SetUp() override { Time::Begin(std::make_shared<HandClock>()), story.clear(); }
  // Tasks are unwound first, while the objects that they may still refer to exist.
  void TearDown() override { Tasks::UnwindAll(), World::Clear(); }

  // Plays one frame as the engine would. Components are started at three points, so that those
  // made in a fixed step or in a step or task start within the same frame. The dying go in
  // EndFrame, after all steps. The default of 0.02 seconds gives exactly one fixed step.
  static void Frame(double seconds = 0.02) {
    Time::NextFrame(seconds);
    World::StartDue();
    while (Time::TakeFixedStep()) World::FixedStep();
    World::StartDue();
    World::Step();
    Tasks::RunPhase();
    World::StartDue();
    World::EndFrame();
  }
  static Object& MakeTeller(std::string name, Object* parent = nullptr) {
    Object& object = Object::Make(std::move(name), parent);
    object.Add<Teller>();
    return object;
  }
};

TEST_F(ObjectTest, GoesThroughItsLifeInOrder) {
  Object& a = MakeTeller("a");
  EXPECT_EQ(Told(), (Lines{"a created", "a enabled"})) << "inside the call that adds";
  Frame();
  EXPECT_EQ(Told(), (Lines{"a started", "a fixed step", "a step"}));
  Frame(0.05);
  // 0.05 seconds hold two fixed steps of 0.02, and 0.01 is left over.
  EXPECT_EQ(Told(), (Lines{"a fixed step", "a fixed step", "a step"}));
  a.SetActive(false);
  // With the 0.01 left over this makes up another fixed step, which passes while the object is
  // inactive. So the next frame of 0.01 has none to give, and tells of a plain step.
  Frame(0.01);
  EXPECT_EQ(Told(), (Lines{"a disabled"}));
  a.SetActive(true);
  Frame(0.01);
  // No second start: a component starts once, however often it is enabled.
  EXPECT_EQ(Told(), (Lines{"a enabled", "a step"}));
  a.Destroy();
  // Asking twice has no further effect; the end is told once.
  a.Destroy();
  EXPECT_TRUE(Told().empty()) << "destroying is a request";
  Frame();
  EXPECT_EQ(Told(), (Lines{"a disabled", "a destroyed"}));
}

TEST_F(ObjectTest, WhatWasNeverActiveHearsNothing) {
  Object& hidden = Object::Make("hidden");
  hidden.SetActive(false);
  // Active itself but below an inactive parent, so it is never created and has no end to tell of
  // either.
  MakeTeller("a", &hidden);
  MakeTeller("b", &hidden);
  Frame();
  hidden.Destroy();
  Frame();
  EXPECT_TRUE(Told().empty());

  // Parents come before children, siblings in order.
  Object& tree = Object::MakeTemplate("tree");
  tree.Add<Teller>();
  for (const char* name : {"first", "second"}) {
    Object& child = Object::MakeTemplate(name);
    child.Add<Teller>();
    child.SetParent(&tree);
  }
  EXPECT_TRUE(Told().empty());
  // The tree comes to life here as a whole; adding components and children to a template told
  // nothing.
  tree.EnterWorld(nullptr);
  EXPECT_EQ(Told(), (Lines{"tree created", "tree enabled", "first created", "first enabled", "second created",
                           "second enabled"}));
}

TEST_F(ObjectTest, ADyingChildLeavesItsParentAtOnceAndGetsNoMoreSteps) {
  Object& parent = Object::Make("parent");
  Object& first = MakeTeller("first", &parent);
  Ref<Object> second = MakeTeller("second", &parent);
  // The second was started and has had its fixed step, but its step was still to come in this
  // frame. It must be skipped, although the object exists until the frame ends.
  first.Get<Teller>()->AtStep = [&] { second->Destroy(); };
  Told();
  Frame();
  EXPECT_EQ(Told(), (Lines{"first started", "second started", "first fixed step", "second fixed step", "first step",
                           "second disabled", "second destroyed"}));
  EXPECT_EQ(parent.Children().size(), 1u);
  EXPECT_FALSE(second);
  EXPECT_THROW(second->Name(), NullReference);
  // The function refers to a local variable of this test, while its object lives on until
  // TearDown.
  first.Get<Teller>()->AtStep = nullptr;
}

TEST_F(ObjectTest, WhatWasDestroyedCantBeGivenAnotherPlace) {
  Object& tray = Object::Make("tray");
  Ref<Object> tile = Object::Make("tile", &Object::Make("board"));
  tile->Destroy();
  // A dying object stays where it is: it neither hangs itself on the tray nor becomes a root. The
  // roots remain the tray and the board.
  tile->SetParent(&tray);
  tile->SetParent(nullptr);
  EXPECT_TRUE(tray.Children().empty());
  EXPECT_EQ(World::Roots().size(), 2u);
  Frame();
  EXPECT_FALSE(tile);
}

TEST_F(ObjectTest, NothingNewStandsBelowWhatHasEnded) {
  Object& board = Object::Make("board");
  // Keeps the memory of the board beyond its end, so that the calls below may still be given its
  // address and refuse it.
  const Keeper<Object> memory(&board);
  Object& tile = MakeTeller("tile");
  Object& tray = Object::MakeTemplate("tray");
  board.Destroy();
  Frame();
  Told();
  EXPECT_THROW(tile.SetParent(&board), std::invalid_argument);
  EXPECT_THROW(MakeTeller("late", &board), std::invalid_argument);
  EXPECT_THROW(Instantiate(tray, &board), std::invalid_argument);
  Object::FreeTemplate(tray);
  // The tile alone: neither the late object nor the copy of the tray was left behind by the failed
  // calls.
  ASSERT_EQ(World::Roots().size(), 1u);
  Frame();
  EXPECT_EQ(Told(), (Lines{"tile fixed step", "tile step"})) << "it has stayed where it was";
}

TEST_F(ObjectTest, WhatLeavesADyingParentInTimeLivesOn) {
  Object& tile = Object::Make("tile");
  Object& sparks = MakeTeller("sparks", &tile);
  Object& lock = MakeTeller("lock", &tile);
  Told();
  tile.Destroy();
  // Whoever is dying isn't started, but isn't forgotten: the sparks start in the next frame, once
  // they are free.
  World::StartDue();
  // Neither was destroyed itself; they are dying because their parent is. Leaving it before the
  // frame ends is enough to be spared.
  EXPECT_TRUE(sparks.IsDying() && lock.IsDying());
  sparks.SetParent(nullptr);
  Frame();
  // The lock was enabled but never started, and still hears of its end.
  EXPECT_EQ(Told(), (Lines{"sparks started", "sparks fixed step", "sparks step", "lock disabled", "lock destroyed"}));
  sparks.Destroy();
  Frame();
  EXPECT_EQ(Told(), (Lines{"sparks disabled", "sparks destroyed"}));
}

TEST_F(ObjectTest, ReferencesEndWhenDestroyedBeginsAndStayDifferent) {
  Ref<Object> a = Object::Make("a"), b = Object::Make("b");
  a->Destroy(), b->Destroy();
  EXPECT_TRUE(a) << "it lives until the end of the frame";
  Frame();
  Ref<Object> c = Object::Make("c");
  EXPECT_FALSE(a || b);
  // Two references to ended objects are both empty yet not equal. If they were, erasing a from the
  // list below would take b along.
  EXPECT_FALSE(a == b || a == c || b == c) << "though c may stand where a stood";
  std::vector<Ref<Object>> list{a, b, c};
  std::erase(list, a);
  EXPECT_EQ(list, (std::vector<Ref<Object>>{b, c}));
}

/// Looks at itself after it is gone.
class Sleeper : public Component {
 public:
  // Wakes up after three frames and reads its own component, whose object may have been destroyed
  // in the meantime. A running task must therefore hold on to that memory.
  Task<bool> Sleep() {
    co_await Frames(3);
    co_return IsObjectDestroyed();
  }
};

TEST_F(ObjectTest, ATaskKeepsTheMemoryOfItsComponent) {
  Object& object = Object::Make("object");
  Task<bool> inObject = object.Add<Sleeper>().Sleep();
  Sleeper& removed = object.Add<Sleeper>();
  Task<bool> inRemoved = removed.Sleep();
  Task<bool> living = Object::Make("other").Add<Sleeper>().Sleep();
  // Removes one of two components of the same class; its object lives on, and the task still has
  // to learn that its component is gone.
  removed.Remove();
  std::vector<Sleeper*> left;
  object.GetAllInChildren(left);
  EXPECT_EQ(left.size(), 1u) << "a removed component is off its object at once";
  Frame();
  object.Destroy();
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_TRUE(inObject.Result());
  EXPECT_TRUE(inRemoved.Result());
  EXPECT_FALSE(living.Result());
}

TEST_F(ObjectTest, AFailingStepIsLoggedAndTheNextOneGoesOn) {
  Object& parent = Object::Make("parent");
  MakeTeller("a", &parent).Get<Teller>()->AtStep = [] { throw std::runtime_error("no tiles"); };
  MakeTeller("b", &parent);
  LogCapture log;
  Frame();
  EXPECT_EQ(Told().back(), "b step");
  // The message names the path of the object and the class of the component.
  EXPECT_EQ(log.Errors(), (Lines{"Failure in parent/a (Teller): no tiles"}));
}

/// Leaves somebody behind who dies at once.
class Testator : public Component {
 public:
  // Runs while the dying are being cleared away, and adds one more to them. The new object is
  // enabled at once, so Find sees it.
  void OnDestroyed() override {
    Object& heir = Object::Make("heir");
    heir.Add<Teller>();
    World::Find<Teller>()->Owner().Destroy();
  }
};

TEST_F(ObjectTest, LastStepsMayMakeAndDestroyOthers) {
  Object::Make("old").Add<Testator>().Owner().Destroy();
  Frame();
  // All within one frame: the clearing goes on until nobody is left who is dying. The heir has no
  // time to start.
  EXPECT_EQ(Told(), (Lines{"heir created", "heir enabled", "heir disabled", "heir destroyed"}));
  EXPECT_EQ(World::Find<Teller>(), nullptr);
}

/// Has done all it had to when it is created.
class Builder : public Component {
 public:
  void OnCreated() override { Remove(); }
};

TEST_F(ObjectTest, ACopyMayRemoveItselfAtOnce) {
  Object& house = Object::MakeTemplate("house");
  // The component removes itself inside this call, before the reference to it is returned. Its
  // memory has to last beyond that, and it still knows its owner.
  Builder& builder = Instantiate(house.Add<Builder>());
  EXPECT_EQ(builder.Owner().Name(), "house");
  EXPECT_TRUE(builder.Owner().Components().empty());
  Object::FreeTemplate(house);
}

TEST_F(ObjectTest, FindsActiveComponentsByClassAndInterface) {
  Object& a = MakeTeller("a");
  Object& b = MakeTeller("b");
  Object::Make("c").Add<Sleeper>();
  a.SetActive(false);
  EXPECT_EQ(World::Find<Teller>(), b.Get<Teller>());
  // Asking for the base class finds the teller of b and the sleeper of c; a is inactive and
  // doesn't count.
  EXPECT_EQ(World::FindAll<Component>().size(), 2u);
}

TEST_F(ObjectTest, RectanglesHangOnTheirParents) {
  Object& parent = Object::Make("parent");
  parent.Place().SetSize({1000, 2000});
  parent.Place().SetLocalPosition({50, 0});
  Object& child = Object::Make("child", &parent);
  // The parent spans -450 to 550 across and -1000 to 1000 upwards. At the top right corner the
  // pivot comes to 550 - 10 and 1000 - 20, and with the size taken off the rectangle begins at 440
  // and 780.
  struct {
    const char* Name;
    Vec2 Min, Max, Pivot, At, Delta;
    Rect InWorld;
  } cases[] = {
      {"centre", {.5, .5}, {.5, .5}, {.5, .5}, {10, 20}, {100, 200}, {10, -80, 100, 200}},
      {"top right corner", {1, 1}, {1, 1}, {1, 1}, {-10, -20}, {100, 200}, {440, 780, 100, 200}},
      {"stretched", {0, 0}, {1, 1}, {.5, .5}, {0, 0}, {-100, -200}, {-400, -900, 900, 1800}},
      {"along the bottom", {0, 0}, {1, 0}, {.5, 0}, {0, 30}, {0, 100}, {-450, -970, 1000, 100}},
  };
  for (auto& c : cases) {
    Transform& place = child.Place();
    place.SetAnchors(c.Min, c.Max);
    place.SetPivot(c.Pivot);
    place.SetAnchoredPosition(c.At);
    place.SetSizeDelta(c.Delta);
    EXPECT_EQ(place.World().BoundsOf(place.LocalRect()), c.InWorld) << c.Name;
    // Changes the pivot and makes up for it in the position, so the rectangle must not move.
    place.SetPivotInPlace({0, 1});
    EXPECT_EQ(place.World().BoundsOf(place.LocalRect()), c.InWorld) << c.Name << ", pivot moved";
  }

  child.Place().SetAnchors({0, 0}, {1, 1});
  child.Place().SetOffsets({10, 20}, {-30, -40});
  parent.Place().SetSize({500, 500});
  // The offsets hold the edges at fixed distances: 500 - 10 - 30 by 500 - 20 - 40.
  EXPECT_EQ(child.Place().Size(), Vec2(460, 440)) << "a new size of the parent is seen at once";
}

TEST_F(ObjectTest, ACopyAppearsWhereItIsPutWhateverItIsAnchoredTo) {
  Object& page = Object::Make("page");
  page.Place().SetSize({1000, 2000});
  page.Place().SetLocalPosition({50, 0});
  Object& heart = Object::Make("heart", &page);
  heart.Place().SetAnchors({0.5f, 0}, {0.5f, 0});
  heart.Place().SetAnchoredPosition({-110, 90});
  // The position given is one in the world, here 50 - 110 = -60 and -1000 + 90 = -910. Taken as a
  // distance from the anchor, it would put the copy elsewhere.
  EXPECT_EQ(Instantiate(heart, &page, heart.Place().Position()).Place().Position(), heart.Place().Position());
}

TEST_F(ObjectTest, KeepsItsPlaceOnTheScreenWhenAsked) {
  Object& home = Object::Make("home");
  home.Place().SetLocalPosition({100, 0});
  home.Place().SetLocalScale(2);
  home.Place().SetLocalRotation({0, 0, 90});
  Object& icon = Object::Make("icon");
  icon.Place().SetLocalPosition({10, 20, 3});
  // To stay put under a parent that is twice as large and turned by 90 degrees, the icon takes on
  // half the scale and the opposite turn. Leaving the parent must undo both.
  icon.SetParent(&home, Keep::WorldPlace);
  EXPECT_NEAR(icon.Place().Position().x, 10, 1e-4);
  EXPECT_NEAR(icon.Place().LocalScale().x, 0.5, 1e-6);
  EXPECT_NEAR(icon.Place().WorldRotation(), 0, 1e-4);
  icon.SetParent(nullptr, Keep::WorldPlace);
  EXPECT_NEAR(icon.Place().Position().y, 20, 1e-4);
  EXPECT_NEAR(icon.Place().LocalScale().x, 1, 1e-6);
}

}  // namespace
}  // namespace quillon
