/*
 * Checks how UtilsSkeleton dresses a skeleton and calls back at frames and ends of its animations.
 * The data is small enough to trace: each of two skins fills one slot, and at 10 frames per second
 * WAVE lasts ten frames and JUMP five. The fixture dresses Girl in SHIRT, and the tests play
 * animations and advance time to see when the callbacks come.
 */
#include "engine/core/json/Json.h"
#include "framework/utils/UtilsSkeleton.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class UtilsSkeletonTest : public GameTest {
 protected:
  UtilsSkeletonTest() {
    auto data = FromJson<SkeletonData>(R"({"FramesPerSecond": 10, "Bones": [{"Name": "girl"}],
      "Slots": [{"Name": "top", "Bone": "girl", "Shows": "top"}, {"Name": "hat", "Bone": "girl", "Shows": "hat"}],
      "Skins": {"SHIRT": {"top": {"top": {}}}, "CAP": {"hat": {"hat": {}}}},
      "Animations": {"WAVE": {"Duration": 1}, "JUMP": {"Duration": 0.5}}})");
    UtilsSkeleton::InitSkeletonComponent(Girl, std::make_shared<SkeletonData>(*data), "SHIRT");
  }
  // Tells the skins apart by the slot each one fills: the first is true for SHIRT, the second for
  // CAP.
  std::pair<bool, bool> Wears() { return {!Girl.ShownIn("top").empty(), !Girl.ShownIn("hat").empty()}; }

  // Initialised before the constructor's body runs, which already needs it.
  SkeletonView& Girl = Object::Make("Girl").Add<SkeletonView>();
};

TEST_F(UtilsSkeletonTest, WearsWhatItIsGiven) {
  EXPECT_EQ(Wears(), std::pair(true, false));
  UtilsSkeleton::ChangeSkins(Girl, {"SHIRT", "CAP"});
  EXPECT_EQ(Wears(), std::pair(true, true));
  // The list replaces the whole outfit, so an empty one takes everything off.
  UtilsSkeleton::ChangeSkins(Girl, {});
  EXPECT_EQ(Wears(), std::pair(false, false));
  Girl.Frozen = true;
  UtilsSkeleton::InitMultipleMaterialSkeletonComponent(Girl, Girl.Data, "CAP", "SHIRT");
  EXPECT_EQ(Wears(), std::pair(true, true));
  EXPECT_FALSE(Girl.Frozen);
}

TEST_F(UtilsSkeletonTest, CallsWhenAFrameIsReached) {
  int calls = 0;
  auto call = [&] { ++calls; };
  // With no animation to wait for, the call comes at once, as it does below for frame 0, which is
  // already reached.
  UtilsSkeleton::CallFunctionOnTargetFrame(Girl, call, 8);
  EXPECT_EQ(calls, 1) << "nothing plays";
  Girl.Play("WAVE");
  UtilsSkeleton::CallFunctionOnTargetFrame(Girl, call, 0);
  EXPECT_EQ(calls, 2);
  UtilsSkeleton::CallFunctionOnTargetFrame(Girl, call, 8);
  // Frame 8 at 10 frames per second is due at 0.8 s: 0.7 is too early, 0.82 is past it.
  Play(0.7);
  EXPECT_EQ(calls, 2);
  Play(0.12);
  EXPECT_EQ(calls, 3);

  // At 10 frames per second these times are 2.5 and 3.5 frames.
  for (auto [seconds, frame] : {std::pair(0.25f, 2), {0.35f, 4}}) {
    Girl.Track().SetTime(seconds);
    EXPECT_EQ(UtilsSkeleton::GetCurrentFrame(Girl), frame) << "halves go to the even neighbour";
  }
}

TEST_F(UtilsSkeletonTest, StopActionsHearOfEveryEnd) {
  int ends = 0;
  UtilsSkeleton::AddStopAction(Girl, [&] { ++ends; });
  Girl.Play("WAVE");
  UtilsSkeleton::Complete(Girl);
  Frame();
  EXPECT_EQ(ends, 1);
  Girl.Loop("JUMP");
  // The loop of 0.5 s ends twice within 1.01 s, so 1 + 2 = 3. The action added once stays for
  // animations played later.
  Play(1.01);
  EXPECT_EQ(ends, 3);
  UtilsSkeleton::MakeStopActionDestroy(Girl);
  Ref<SkeletonView> girl = Girl;
  // The loop stands just past 1 s, and its next end at 1.5 s destroys the object.
  Play(0.52);
  EXPECT_FALSE(girl);
}

}  // namespace
}  // namespace quillon
