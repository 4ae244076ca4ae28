/*
 * Plays the animations of a small skeleton, a box with a lid, and asks where its bones stand and
 * which pictures its slots show. The data is read from JSON once per test and can be shared by
 * several views. A run stepped by hand moves the tracks, and actions given to OnCompleted() are
 * called from within a step, where they may replace, clear or destroy what is playing. Further
 * tests cover skins, fading, starting on demand and the warnings for faulty data.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"

namespace quillon {
namespace {

/// A lid on a box: it opens within a second, and shakes for two.
constexpr std::string_view Box = R"({
  "FramesPerSecond": 10,
  "Bones": [{"Name": "box", "At": [0, 10]}, {"Name": "lid", "Parent": "box", "At": [0, 50]}],
  "Slots": [
    {"Name": "box", "Bone": "box", "Shows": "box"},
    {"Name": "lid", "Bone": "lid", "Shows": "closed", "Tint": "#ff0000"},
    {"Name": "bow", "Bone": "lid", "Shows": "bow"}
  ],
  "Skins": {
    "default": {"box": {"box": {}}, "lid": {"closed": {}}},
    "OPENS": {"lid": {"closed": {}, "open": {}}},
    "PINK": {"bow": {"bow": {"Turn": 1}, "loose": {}}},
    "BLUE": {"bow": {"bow": {"Turn": 2}}}
  },
  "Poses": {"AJAR": {"lid": 30}},
  "Animations": {
    "OPEN": {
      "Duration": 1,
      "Bones": [{"Bone": "lid", "At": [[0, [0, 0], "Linear"], [1, [0, 40]]]}],
      "Slots": [{"Slot": "lid", "Shows": [[0, "closed"], [0.5, "open"]]}]
    },
    "STAY_OPEN": {"Duration": 1, "Slots": [{"Slot": "lid", "Shows": [[0, "open"]]}]},
    "SHAKE": {"Duration": 2, "Bones": [{"Bone": "box", "Turn": [[0, 0, "Linear"], [2, 20]]}]}
  }
})";

class SkeletonTest : public testing::Test {
 protected:
  SkeletonTest() { box_.Data = std::make_shared<SkeletonData>(*FromJson<SkeletonData>(Box)); }

  void Step(double seconds) { run_.Step(seconds); }
  // Brings the height back to the units of the data, a hundred to one in the scene. The lid rests
  // at 10 + 50 = 60 and stands at 100 when OPEN has ended.
  float LidHeight() { return (box_.PlaceOf("lid") * Vec2()).y * 100; }

  quillon::Run run_{RunSurroundings()};
  SkeletonView& box_ = Object::Make("box").Add<SkeletonView>();
};

}  // namespace

TEST_F(SkeletonTest, WearsSkinsInTheOrderInWhichTheyWerePutOn) {
  const SkeletonSkin &pink = *box_.Data->FindSkin("PINK"), &blue = *box_.Data->FindSkin("BLUE");
  for (bool isBlueLast : {true, false}) {
    SkeletonSkin both;
    both.Add(isBlueLast ? pink : blue);
    both.Add(isBlueLast ? blue : pink);
    // Both skins have a bow, told apart by its turn, and the one added last wins. The loose bow is
    // in PINK alone and has to survive in either order.
    EXPECT_EQ(both.Find("bow", "bow")->Turn, isBlueLast ? 2 : 1);
    EXPECT_TRUE(both.Find("bow", "loose"));
  }

  EXPECT_EQ(box_.ShownIn("bow"), "");
  EXPECT_TRUE(box_.SetSkin("PINK"));
  EXPECT_EQ(box_.ShownIn("bow"), "") << "clothes stay on until the slots are reset";
  box_.ResetSlots();
  EXPECT_EQ(box_.ShownIn("bow"), "bow");
  EXPECT_EQ(box_.ShownIn("box"), "box") << "the default skin fills the gaps";

  // An unknown skin is refused and the one worn before stays on.
  EXPECT_FALSE(box_.SetSkin("GREEN"));
  box_.ResetSlots();
  EXPECT_EQ(box_.ShownIn("bow"), "bow");
}

TEST_F(SkeletonTest, ANewSkinShowsInThePresentMomentOfTheAnimation) {
  box_.Play("OPEN");
  Step(0.75);
  EXPECT_EQ(box_.ShownIn("lid"), "") << "nothing it wears has an open lid";
  box_.SetSkin("OPENS");
  box_.ResetSlots();
  // Resetting goes back to what the slot shows by itself, not to what the animation says at this
  // moment; that takes ApplyAnimation(). At 0.75 the lid has been open since 0.5, and stands at 60
  // + 0.75 * 40 = 90.
  EXPECT_EQ(box_.ShownIn("lid"), "closed");
  box_.ApplyAnimation();
  EXPECT_EQ(box_.ShownIn("lid"), "open");
  EXPECT_FLOAT_EQ(LidHeight(), 90);
}

TEST_F(SkeletonTest, StandsAsItsSkinWantsWhateverItPlays) {
  const auto lidTurn = [&] {
    const Affine lid = box_.PlaceOf("lid");
    return std::atan2(lid.b, lid.a) * 180 / std::numbers::pi_v<float>;
  };
  box_.Play("SHAKE");
  Step(1);
  EXPECT_NEAR(lidTurn(), 10, 0.1);
  SkeletonSkin clothes = *box_.Data->FindSkin("PINK");
  // A pose is found and worn like a skin, and so can be added to one.
  clothes.Add(*box_.Data->FindSkin("AJAR"));
  box_.SetSkin(clothes);
  box_.ApplyAnimation();
  // The lid takes on the 10 degrees of the shaking box, its parent, and adds the pose's 30.
  EXPECT_NEAR(lidTurn(), 40, 0.1);
  box_.Play("STAY_OPEN");
  // STAY_OPEN moves no bones, so the box goes back to 0 while the pose remains, and that without a
  // step in between.
  EXPECT_NEAR(lidTurn(), 30, 0.1);
}

TEST_F(SkeletonTest, GoesOnFromOneAnimationToTheNextWithoutAFlash) {
  box_.Skin = "OPENS";
  box_.Play("OPEN").OnCompleted([&] { box_.Play("STAY_OPEN"); });
  // One step ends OPEN, calls the action and shows the next animation's first moment. Were that
  // left to the next step, the lid could look closed for a frame.
  Step(1);
  EXPECT_EQ(box_.Track().Animation(), "STAY_OPEN");
  EXPECT_EQ(box_.ShownIn("lid"), "open");
}

TEST_F(SkeletonTest, AnswersWhereItsAnimationIs) {
  struct Case {
    bool Loops;
    float Speed;
    double Seconds;
    float Time, AnimationTime;
    bool IsComplete;
    int Frame;
  };
  // Time() runs on past the end, while AnimationTime() stops there or, in a loop, starts over:
  // 2.25 becomes 0.25. The frame is ten times the latter, rounded, with halves going to the even
  // number, so 7.5 gives 8. A loop counts as complete after its first round.
  for (const Case& one : {Case{false, 1, 0.25, 0.25f, 0.25f, false, 2},  // 2.5 goes to the even one
                          Case{false, 1, 1.5, 1.5f, 1, true, 10}, Case{false, 0.75f, 1, 0.75f, 0.75f, false, 8},
                          Case{false, 0, 5, 0, 0, false, 0}, Case{false, 100, 1 / 64., 1.5625f, 1, true, 10},
                          Case{true, 1, 0.75, 0.75f, 0.75f, false, 8}, Case{true, 1, 2.25, 2.25f, 0.25f, true, 2}}) {
    box_.TimeScale = one.Speed;
    SkeletonTrack track = one.Loops ? box_.Loop("OPEN") : box_.Play("OPEN");
    Step(one.Seconds);
    EXPECT_FLOAT_EQ(track.Time(), one.Time);
    EXPECT_FLOAT_EQ(track.AnimationTime(), one.AnimationTime);
    EXPECT_EQ(track.IsComplete(), one.IsComplete);
    EXPECT_EQ(box_.CurrentFrame(), one.Frame);
    EXPECT_EQ(track.AnimationEnd(), 1);
  }
}

TEST_F(SkeletonTest, TellsOfEachEndOnce) {
  int ends = 0;
  box_.Play("OPEN").OnCompleted([&] { ++ends; });
  Step(0.9);
  EXPECT_EQ(ends, 0);
  Step(0.2);
  Step(5);
  EXPECT_EQ(ends, 1);

  SkeletonTrack loop = box_.Loop("OPEN").OnCompleted([&] { ++ends; });
  Step(1.5);
  EXPECT_EQ(ends, 2);
  Step(2);
  // From 1.5 to 3.5 the loop passes its ends at 2 and 3, and both are told although one step
  // covers them.
  EXPECT_EQ(ends, 4);

  SkeletonTrack jump = box_.Play("OPEN").OnCompleted([&] { ++ends; });
  // A jump to the end completes the track at once, but the action waits for the next step, even
  // one of no length. Code that sets the time is thus never interrupted by it.
  jump.SetTime(jump.AnimationEnd());
  EXPECT_TRUE(jump.IsComplete());
  EXPECT_EQ(ends, 4) << "not inside the call";
  Step(0);
  EXPECT_EQ(ends, 5);
}

TEST_F(SkeletonTest, LetsAnActionPlayClearHideOrDestroy) {
  int ends = 0;
  box_.Loop("OPEN").OnCompleted([&] {
    ++ends;
    box_.Loop("SHAKE");
  });
  // Three seconds would hold three ends of OPEN, but its action puts SHAKE in its place at the
  // first.
  Step(3);
  EXPECT_EQ(ends, 1) << "a loop that was replaced has no further ends";
  EXPECT_EQ(box_.Track().Animation(), "SHAKE");

  SkeletonView& other = Object::Make("other").Add<SkeletonView>();
  other.Data = box_.Data;
  box_.Play("OPEN").OnCompleted([&] { other.ClearTrack(); });
  other.Play("OPEN").OnCompleted([&] { ++ends; });
  // Both tracks end in this same step. The first view's action clears the other track before its
  // own action is called, so that one must be dropped.
  Step(1);
  EXPECT_EQ(ends, 1) << "cleared with its notice still on the way";

  // The view is destroyed by its own action, so afterwards only this reference may be asked, not
  // `other`.
  Ref<SkeletonView> dying = other;
  other.Play("OPEN").OnCompleted([&] { other.Owner().Destroy(); });
  Step(1);
  EXPECT_FALSE(dying);

  box_.Play("OPEN").OnCompleted([&] { box_.Owner().SetActive(false); });
  Step(1);
  EXPECT_FALSE(box_.IsActive());
}

TEST_F(SkeletonTest, StandsStillWhileItIsHiddenOrFrozen) {
  box_.Play("OPEN");
  Step(0.25);
  box_.Frozen = true;
  Step(0.25);
  EXPECT_FLOAT_EQ(LidHeight(), 70);
  box_.Frozen = false;
  box_.Owner().SetActive(false);
  Step(0.25);
  EXPECT_FLOAT_EQ(LidHeight(), 70);
  // Hidden and frozen time is lost, not caught up: the track goes on from 0.25 to 0.5, which is 60
  // + 0.5 * 40 = 80.
  box_.Owner().SetActive(true);
  Step(0.25);
  EXPECT_FLOAT_EQ(LidHeight(), 80);
}

TEST_F(SkeletonTest, HoldsFadesAndCutsItsPose) {
  box_.Play("OPEN");
  Step(2);
  EXPECT_FLOAT_EQ(LidHeight(), 100) << "the last pose is held";
  // Clearing ends the track but not the pose: the lid stays up, and there is no frame any more.
  box_.ClearTrack();
  Step(1);
  EXPECT_FLOAT_EQ(LidHeight(), 100);
  EXPECT_EQ(box_.CurrentFrame(), -1);

  box_.Play("OPEN").SetTime(1);
  box_.FadeOut(0.4f);
  Step(0.1);
  // A quarter of the fade is over, so three quarters of the lift of 40 remain. When it has run
  // out, the track is gone too.
  EXPECT_FLOAT_EQ(LidHeight(), 90);
  Step(0.4);
  EXPECT_FLOAT_EQ(LidHeight(), 60);
  EXPECT_FALSE(box_.Track());

  box_.Play("OPEN").SetTime(1);
  Step(0);
  // An unknown name gives an empty track and leaves the present one playing.
  EXPECT_FALSE(box_.Play("CLOSE")) << "unknown";
  EXPECT_EQ(box_.Track().Animation(), "OPEN");
  box_.Play("SHAKE");
  Step(0);
  // A new animation starts from the resting pose, so nothing of OPEN lingers: neither the lift nor
  // the open picture.
  EXPECT_FLOAT_EQ(LidHeight(), 60);
  EXPECT_EQ(box_.ShownIn("lid"), "closed");
}

TEST_F(SkeletonTest, BeginsByItselfWhenItIsFirstNeeded) {
  Object& hidden = Object::Make("hidden");
  hidden.SetActive(false);
  SkeletonView& view = hidden.Add<SkeletonView>();
  view.Data = box_.Data;
  view.Skin = "PINK";
  view.Animation = "SHAKE";
  view.Loops = true;
  // The object is inactive and no step has run, so the question itself has to start the animation,
  // with the skin already on.
  EXPECT_EQ(view.Track().Animation(), "SHAKE");
  EXPECT_EQ(view.ShownIn("bow"), "bow");
  // 1.5 times 2 seconds is 3, which a loop brings back to 1.
  view.Track().SetTime(1.5f * view.Track().AnimationEnd());
  EXPECT_LT(view.Track().AnimationTime(), view.Track().AnimationEnd()) << "it loops";

  view.Become(box_.Data, "BLUE", "OPEN");
  EXPECT_EQ(view.Track().Animation(), "OPEN");
  // Without data there is nothing to show or play, and questions still get an empty answer.
  view.Become({}, "BLUE");
  EXPECT_EQ(view.ShownIn("bow"), "");
  EXPECT_EQ(view.CurrentFrame(), -1);
}

TEST(SkeletonData, NamesWhatIsWrongWithItsPlace) {
  struct Case {
    std::string_view Text, Problem;
  };
  // A parent has to stand before its children, and moments must increase from key to key. Turn[1]
  // is the second key, counted from 0; its fault is told first, although bone x is missing as
  // well.
  for (const Case& one :
       {Case{R"({"Bones": [)", "bad: line 1, column"},
        Case{R"({"Bones": [{"Name": "a", "Parent": "b"}, {"Name": "b"}]})", "bad: bone a: no bone b stands before it"},
        Case{R"({"Slots": [{"Name": "hat", "Bone": "head"}]})", "bad: slot hat: there is no bone head"},
        Case{R"({"Bones": [{"Name": "a"}], "Slots": [{"Name": "hat", "Bone": "a", "Shows": "cap"}]})",
             "bad: slot hat: no skin has the picture cap"},
        Case{R"({"Animations": {"IDLE": {"Bones": [{"Bone": "x"}]}}})", "bad: animation IDLE: there is no bone x"},
        Case{R"({"Animations": {"IDLE": {"Bones": [{"Bone": "x", "Turn": [[1, 0], [1, 5]]}]}}})",
             "Turn[1]: comes before the moment above it"}}) {
    // Made anew for each case, so the first warning belongs to this text.
    LogCapture log;
    FromJson<SkeletonData>(one.Text, {.Source = "bad"});
    ASSERT_FALSE(log.Warnings().empty()) << one.Problem;
    EXPECT_NE(log.Warnings()[0].find(one.Problem), std::string::npos) << log.Warnings()[0];
  }
}

}  // namespace quillon
