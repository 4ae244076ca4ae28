/*
 * Checks the clock shown over a timed level, the label that flies to it when time is added, and
 * the stars that a tile rush gives for the time left. Clock and label are built from layouts and
 * driven through the event bus, and Play lets the time pass that their animations need. The
 * fixture makes the localizer and the game controller before the clock. The star rules need no
 * scene and run as a plain test.
 */
#include "app/Localizer.h"
#include "data/levels/LevelData.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "events/SoundEvents.h"
#include "gameplay/hud/FullTileRushController.h"
#include "gameplay/hud/GameplayAnimatedAddedTime.h"
#include "gameplay/hud/GameplayCountdownParent.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// The clock above the board, which nothing drives yet.
class CountdownTest : public GameTest {
 protected:
  CountdownTest() : GameTest(RealAssets()) {
    Instantiate(*Layouts::Find<Localizer>("Localizer")).Initialize();
    Instantiate(*Layouts::Find("GameController"));
    Clock = Instantiate(*Layouts::Find("Countdown")).Get<GameplayCountdownParent>();
    Play(0.1);
  }

  Ref<GameplayCountdownParent> Clock;
  LogCapture Log;
};

TEST_F(CountdownTest, ArrivesTicksAndWarns) {
  Heard<GameplayEvents::TimedLevelStart> starts;
  Object& clock = Object::Make("Clock");
  EventBus<GameplayEvents::GameplayClockAnimation>::Raise({.ClockObject = &clock});
  EXPECT_FALSE(Clock->CountdownClock->Owner().IsActive());
  Play(1);
  EXPECT_TRUE(Clock->CountdownClock->Owner().IsActive());
  EXPECT_EQ(starts.Events.size(), 1u);

  Heard<SoundEvents::PlayOneShot> sounds;
  // 12, 11 and 10 lie above the last nine and the second 9 repeats the first, so just 9 and 8 make
  // a sound.
  for (int seconds : {12, 11, 10, 9, 9, 8}) Clock->SetCountDownText(seconds, false, false);
  EXPECT_EQ(sounds.Events.size(), 2u) << "only each new one of the last nine can be heard";
  Clock->SetCountDownText(30, false, false);
  EXPECT_EQ(sounds.Events.size(), 2u);
  EXPECT_EQ(Clock->CountdownText->Content(), "00:30");

  SkeletonView& face = *Clock->CountdownClock;
  Play(0.3);
  // Read before the call, because the end animation has to stand at this same time afterwards
  // instead of starting from zero.
  const float time = face.Track().Time();
  Clock->SetCountDownText(5, true, false);
  EXPECT_EQ(face.Track().Animation(), "_end_of_time");
  EXPECT_EQ(face.Track().Time(), time);
  EventBus<GameplayEvents::StopCountdownClock>::Raise({});
  Play(0.3);
  Clock->SetCountDownText(0, true, false);  // the end doesn't start it again
  EXPECT_EQ(face.TimeScale, 0);
  Clock->SetCountDownText(4, true, false);
  EXPECT_EQ(face.Track().Time(), time);
}

TEST_F(CountdownTest, AddedTimeFliesToIt) {
  bool wasAdded = false;
  auto* label = Instantiate(*Layouts::Find("AddedTime")).Get<GameplayAnimatedAddedTime>();
  EventBus<GameplayEvents::AnimateTileRushAddedTime>::Raise(
      {.AddedTimeObject = label, .AddedDuration = 15, .Callback = [&] { wasAdded = true; }});
  EXPECT_EQ(label->AddedTimeText->Content(), "+15s");
  // The Ref turns false once its object is destroyed, which shows at the end that the label goes
  // away after its flight.
  const Ref<Object> object = &label->Owner();
  Play(0.5);
  EXPECT_FALSE(wasAdded);
  Play(2);
  EXPECT_TRUE(wasAdded);
  EXPECT_FALSE(object);
}

TEST(FullTileRushControllerTest, TimeLeftIsWorthStars) {
  LevelData level;
  level.Type = LevelData::LevelType::FullTileRush;
  level.LevelSeconds = {60, 40};
  const auto config = std::make_shared<VeskFullTileRushConfig>(VeskFullTileRushConfig{.EarnStarPercentages = {50, 80}});
  FullTileRushController rush(level, config);
  EXPECT_EQ(rush.GetLevelStarCount(), 3);
  // Both phases add up to 100 seconds, so the seconds left read as percent. 90 beats 50 and 80 for
  // three stars, exactly 80 beats just 50 for two, 10 beats neither but still earns one, and 0
  // earns none.
  for (auto [left, stars] : {std::pair(90, 3), {80, 2}, {10, 1}, {0, 0}}) {
    rush.RemainingDuration = left;
    EXPECT_EQ(rush.GetResultStarCount(), stars) << left;
  }
}

}  // namespace
}  // namespace quillon
