/*
 * Tests when an event listener component starts and stops hearing raised events, and which object
 * the singleton bases hand out. Objects are made in the World, switched on and off or destroyed,
 * and the listener counts what a raise of Ring brings it. Destruction takes effect at
 * World::EndFrame, so the tests end the frame before they check what is left. TearDown empties the
 * World, so that listeners and instances don't live on into the next test.
 */
#include <gtest/gtest.h>

#include "engine/core/Task.h"
#include "framework/core/MorvelSingleton.h"
#include "framework/core/MorvelSingletonSubscriber.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {
namespace {

struct Ring {};

class Listener : public MorvelSubscriber, public IEventReceiver<Ring> {
 public:
  int Calls = 0;

 private:
  void OnEvent(Ring) override { ++Calls; }
};

class Tile final : public Listener {
 public:
  bool ShouldRemoveListenersWhenDisabled() const override { return true; }
};

class Service final : public MorvelSingletonSubscriber<Service> {};
class Helper final : public MorvelSingleton<Helper> {};

class MorvelSubscriberTest : public testing::Test {
 protected:
  void TearDown() override { World::Clear(), RunNumber::Next(); }

  // Zeroes the counter first, so the result counts this one raise and is no running total.
  static int CallsAtARaise(Listener& listener) {
    listener.Calls = 0;
    EventBus<Ring>::Raise({});
    return listener.Calls;
  }
};

TEST_F(MorvelSubscriberTest, HearsEventsFromItsCreationToItsDestruction) {
  Object& hidden = Object::Make("hidden");
  // Goes inactive before the component is added, so the listener has not been enabled at the first
  // raise.
  hidden.SetActive(false);
  Listener& listener = hidden.Add<Listener>();
  EXPECT_EQ(CallsAtARaise(listener), 0) << "it was never active";
  hidden.SetActive(true);
  hidden.SetActive(false);
  EXPECT_EQ(CallsAtARaise(listener), 1) << "disabled";

  // Keeps the component's memory, because the listener is still read below after the frame has
  // ended and its object is gone.
  Keeper<Listener> memory(&listener);
  hidden.Destroy();
  EXPECT_EQ(CallsAtARaise(listener), 1) << "it lives until the end of the frame";
  World::EndFrame();
  EXPECT_TRUE(listener.IsObjectDestroyed());
  EXPECT_EQ(CallsAtARaise(listener), 0);
}

TEST_F(MorvelSubscriberTest, SomeHearNothingWhileTheyAreDisabled) {
  Object& object = Object::Make("tile");
  Tile& tile = object.Add<Tile>();
  EXPECT_EQ(CallsAtARaise(tile), 1) << "once, though created and enabled";
  object.SetActive(false);
  EXPECT_EQ(CallsAtARaise(tile), 0);
  object.SetActive(true);
  EXPECT_EQ(CallsAtARaise(tile), 1);
}

TEST_F(MorvelSubscriberTest, TheInstanceIsTheLatestOrAnyOtherThatLives) {
  EXPECT_EQ(Service::Instance(), nullptr);
  Service& first = Object::Make("first").Add<Service>();
  Service& second = Object::Make("second").Add<Service>();
  EXPECT_EQ(Service::Instance(), &second);
  second.Owner().Destroy();
  World::EndFrame();
  EXPECT_EQ(Service::Instance(), &first);
  first.Owner().Destroy();
  World::EndFrame();
  EXPECT_EQ(Service::Instance(), nullptr);
}

TEST_F(MorvelSubscriberTest, ASingletonMakesItselfOnce) {
  Helper& helper = Helper::Instance();
  EXPECT_EQ(&Helper::Instance(), &helper);
  EXPECT_EQ(World::FindAll<Helper>().size(), 1u);
}

}  // namespace
}  // namespace quillon
