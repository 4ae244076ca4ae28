/*
 * Tests a straight progress bar with glow, dust and sound, a ring, and an older kind of ring. Each
 * gets a largest value and a current one, and the tests compare the drawn share, the effects
 * around it and the callbacks. Time is moved by hand with Play and Frame, which lets a test look
 * into the middle of a fill. Two questions come back throughout: whether a change made at once
 * calls back, which differs between the calls, and what becomes of a fill that another one
 * replaces.
 */
#include "data/Game.h"
#include "events/SoundEvents.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "framework/widgets/WidgetTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

class ProgressBarTest : public WidgetTest {
 protected:
  // Builds a bar 500 units wide whose fill takes 0.5 seconds. Glow and Count point into the newest
  // bar afterwards. The layout does not tie Count to the bar; a test hands it over with the call
  // that needs it.
  MorvelProgressBar& BuildBar(int max, int current) {
    Object& object = Build(R"({"name": "Bar", "rect": {"size": [500, 40]}, "Slider": {}, "MorvelProgressBar": {
        "slider": ".", "Duration": 0.5, "ProgressGlow": "Glow", "ProgressDust": "Dust", "ParticleAnimate": true,
        "PlaySound": true},
      "children": [ {"name": "Glow", "rect": {"anchor": "left"}, "Image": {}},
                    {"name": "Dust", "rect": {"anchor": "left"}, "ParticleSystem": {}},
                    {"name": "Count", "Text": {"Content": "-"}} ]})");
    Glow = object.FindChild("Glow")->Get<Image>();
    Count = object.FindChild("Count")->Get<Text>();
    MorvelProgressBar& bar = *object.Get<MorvelProgressBar>();
    bar.Initialize(max, current);
    return bar;
  }

  Ref<Image> Glow;
  Ref<Text> Count;
};

TEST_F(ProgressBarTest, ShowsTheReachedShareAtOnce) {
  // A maximum of 0 has to give an empty bar, even for 5 of 0, instead of a division by zero.
  const struct {
    int Max, Current;
    float Share;
  } cases[] = {{10, 4, 0.4f}, {10, 10, 1}, {0, 0, 0}, {0, 5, 0}};
  for (const auto& c : cases) {
    MorvelProgressBar& bar = BuildBar(c.Max, c.Current);
    EXPECT_TRUE(bar.IsInitialized());
    EXPECT_FLOAT_EQ(bar.GetSliderValue(), c.Share);
    EXPECT_FLOAT_EQ(bar.GetCurrentFill(), c.Share);
    Play(0.4);
    EXPECT_EQ(Glow->Tint.a, 0);
  }
}

TEST_F(ProgressBarTest, FillsUpWithEffects) {
  MorvelProgressBar& bar = BuildBar(10, 0);
  Heard<SoundEvents::PlayOneShot> sounds;
  int ends = 0;
  bar.SetFillAmount(10, FillMode::Animated, [&] { ++ends; });
  // The value is at its maximum as soon as the call returns; the drawn share follows over the next
  // 0.5 seconds.
  EXPECT_TRUE(bar.IsMax());
  ASSERT_EQ(sounds.Events.size(), 1u);
  EXPECT_EQ(sounds.Events[0].Sound, Sounds::ProgressBarFill);
  Play(0.3);
  EXPECT_GT(bar.GetSliderValue(), 0.1f);
  EXPECT_LT(bar.GetSliderValue(), 1);
  EXPECT_EQ(Glow->Tint.a, 1);
  EXPECT_EQ(ends, 0);
  Play(0.3);
  EXPECT_EQ(bar.GetSliderValue(), 1);
  EXPECT_EQ(ends, 1);
  // The glow rides on the end of the fill. It is anchored on the left, so a share of 1 on 500
  // units puts it at x = 500.
  EXPECT_NEAR(Glow->Place().AnchoredPosition().x, 500, 1e-3f);
  Play(0.4);
  EXPECT_EQ(Glow->Tint.a, 0);

  bar.SetFillAmount(5, FillMode::AtOnce, [&] { ++ends; });
  EXPECT_EQ(bar.GetSliderValue(), 0.5f);
  // This overload calls back for a change made at once too, before it returns.
  EXPECT_EQ(ends, 2);
  EXPECT_FALSE(Glow->Owner().IsActive());
  bar.SetFillAmount(6);
  EXPECT_TRUE(Glow->Owner().IsActive());
}

TEST_F(ProgressBarTest, CallsBackOnlyForWhatIsSeen) {
  MorvelProgressBar& bar = BuildBar(10, 0);
  int ends = 0, updates = 0;
  bar.SetFillAmount(7, [&] { ++ends; }, [&] { ++updates; }, FillMode::AtOnce);
  Play(1);
  EXPECT_FLOAT_EQ(bar.GetSliderValue(), 0.7f);
  // The overload with two callbacks calls neither of them when the change is made at once; the sum
  // checks both.
  EXPECT_EQ(ends + updates, 0);
  bar.SetFillAmount(9, [&] { ++ends; }, [&] { ++updates; });
  Play(1);
  EXPECT_EQ(ends, 1);
  EXPECT_GT(updates, 10);

  Task<bool> atOnce = bar.SetFillAmountAsync(3, {}, FillMode::AtOnce, [&] { ++ends; });
  // The task is already finished when the call returns, and the callback is left out, so ends
  // stays at 1.
  EXPECT_FALSE(atOnce.IsRunning());
  EXPECT_EQ(ends, 1);
  Task<bool> animated = bar.SetFillAmountAsync(4, {}, FillMode::Animated, [&] { ++ends; });
  Play(0.4);
  EXPECT_TRUE(animated.IsRunning());
  Play(0.2);
  EXPECT_FALSE(animated.IsRunning());
  EXPECT_EQ(ends, 2);

  Task<bool> replaced = bar.SetFillAmountAsync(8);
  bar.IncreaseToMax();
  Play(0.1);
  // Only 0.1 of the 0.5 seconds have passed, so the task ended because its fill was replaced, not
  // because it arrived.
  EXPECT_FALSE(replaced.IsRunning()) << "nobody waits for a bar that has other things to do";
}

TEST_F(ProgressBarTest, CountsEvenlyBesideTheBar) {
  MorvelProgressBar& bar = BuildBar(100, 0);
  // The text runs from 3 to 8 of 10 while the bar goes to 80 of 100; the two scales are
  // independent.
  bar.SetFillAmountWithProgressText(Count, 80, 3, 8, 10);
  Frame(0.01);
  EXPECT_EQ(Count->Content(), "3/10");
  Frame(0.24);
  // 0.01 + 0.24 seconds are half of the fill, so the count has gone 2.5 of its 5 steps from 3.
  EXPECT_EQ(Count->Content(), "5/10") << "two and a half are two";
  Frame(0.25);
  EXPECT_EQ(Count->Content(), "8/10");
  bar.SetFillAmountWithProgressText(Count, 90, 8, 9, 10, FillMode::AtOnce);
  // Made at once, the change leaves the text as it was, though 9 was asked for.
  EXPECT_EQ(Count->Content(), "8/10");
  bar.IncreaseToMaxWithProgressText(Count, 8, 10);
  Play(0.52);
  EXPECT_EQ(Count->Content(), "10/10");
  EXPECT_TRUE(bar.IsMax());
}

TEST_F(ProgressBarTest, ARingLeavesRoomForItsEnd) {
  auto& object = Object::Make("Ring");
  auto& ring = object.Add<MorvelCircularProgressBar>();
  Image& fill = Object::Make("Fill").Add<Image>();
  Object& handle = Object::Make("Handle");
  ring.circleFillImage = fill;
  ring.fillHandler = handle;
  Image& roundEnd = Object::Make("End").Add<Image>();
  ring.progress = {roundEnd};
  // With offset 10 an empty ring keeps 0.01 and a full one stops at 0.95, while 50 of 100 stays
  // 0.5. With -1 the share is used as it is, capped at 1 for 130 of 100. Limits squeeze the range:
  // between 0.15 and 0.85, 0 of 10 gives 0.15 and 10 of 10 gives 0.85.
  const struct {
    float Offset;
    int Max, Value;
    Vec2 Limits;
    float Fill;
  } cases[] = {{10, 100, 0, {0, 1}, 0.01f},        {10, 100, 50, {0, 1}, 0.5f},        {10, 100, 100, {0, 1}, 0.95f},
               {-1, 100, 30, {0, 1}, 0.3f},        {-1, 100, 130, {0, 1}, 1},          {-1, 0, 5, {0, 1}, 0},
               {-1, 10, 0, {0.15f, 0.85f}, 0.15f}, {-1, 10, 10, {0.15f, 0.85f}, 0.85f}};
  for (const auto& c : cases) {
    ring.offset = c.Offset;
    ring.SetMinMax(c.Limits);
    ring.Reset(c.Max, c.Value);
    EXPECT_NEAR(fill.FillAmount, c.Fill, 1e-5f);
    // The handle turns with the end of the fill, in the negative direction: a fill of 0.5 is -180
    // degrees.
    EXPECT_NEAR(handle.Place().LocalRotation().z, -360 * c.Fill, 1e-2f);
    EXPECT_EQ(roundEnd.Owner().IsActive(), c.Fill > 0) << "an empty ring has no ends";
  }

  ring.SetMinMax({0, 1});
  ring.Reset(100, 0);
  int ends = 0;
  ring.SetValue(90, FillMode::Animated, [&](bool) { ++ends; });
  Play(0.5);
  EXPECT_NEAR(fill.FillAmount, 0.45f, 1e-3f);
  ring.SetValue(50, FillMode::Animated, [&](bool) { ends += 10; });
  Play(1.1);
  EXPECT_NEAR(fill.FillAmount, 0.5f, 1e-3f);
  EXPECT_NEAR(handle.Place().LocalRotation().z, -180, 1e-2f);
  // Had both callbacks run, this would be 11.
  EXPECT_EQ(ends, 10) << "the first one was replaced";
}

TEST_F(ProgressBarTest, TheOlderRingAlwaysCallsBack) {
  auto& ring = Object::Make("Ring").Add<CircleFillHandler>();
  Image& fill = Object::Make("Fill").Add<Image>();
  ring.circleFillImage = ring.center = fill;
  ring.Initialize(10, 4, {}, {}, {});
  // Without placeHolder, Initialize leaves the maximum at 0; the same call works once the image is
  // set.
  EXPECT_EQ(ring.maxValue, 0) << "it has no place for its colours";
  ring.placeHolder = fill;
  ring.Initialize(10, 4, {}, {}, {});
  EXPECT_NEAR(fill.FillAmount, 0.4f, 1e-5f);
  EXPECT_EQ(ring.offset, 0);

  int ends = 0;
  ring.SetValue(6, FillMode::AtOnce, [&](bool) { ++ends; });
  ring.SetMaxValue(FillMode::Animated, [&](bool) { ++ends; });
  // Only the change made at once has called back so far; the animated one does so when it ends.
  EXPECT_EQ(ends, 1);
  Play(1.1);
  EXPECT_EQ(ends, 2);
  EXPECT_EQ(fill.FillAmount, 1);
}

}  // namespace
}  // namespace quillon
