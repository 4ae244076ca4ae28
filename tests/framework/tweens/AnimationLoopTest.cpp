/*
 * Builds animation loops from JSON, as the game's data would give them, and plays them on objects,
 * groups, sprites and single letters. A loop turns its items into one sequence, with joins, pauses
 * and rounds, and the controller keeps the sequences it started so that it can end them together.
 * Most tests play to just before and just after a moment worked out from the settings, since time
 * moves in frames of 0.02 s.
 */
#include "engine/core/json/Json.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/View.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/tweens/CharAnimator.h"
#include "framework/tweens/TweenSequenceController.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class AnimationLoopTest : public GameTest {
 protected:
  /// A loop whose steps are called "0", "1" and so on.
  static std::shared_ptr<AnimationLoop> Loop(std::vector<std::string> items, std::string settings = "") {
    // The settings go in front of the items, so they must end with a comma. Two items give
    // {"AnimationItems": {"0": ..., "1": ...}}, and their order in the text is the order of the
    // steps.
    std::string text = "{" + settings + R"("AnimationItems": {)";
    for (std::size_t i = 0; i < items.size(); ++i) text += (i ? ", \"" : "\"") + std::to_string(i) + "\": " + items[i];
    auto loop = std::make_shared<AnimationLoop>();
    EXPECT_TRUE(ReadJson(text + "}}", *loop));
    return loop;
  }

  Object& Star = Object::Make("Star");
};

TEST_F(AnimationLoopTest, EachKindMovesWhatItSays) {
  using P = const Transform&;
  // Each item text continues after "type": and so begins with the kind's name. Things start at (1,
  // 2, 0) with scale 1, and (5, 6, 0) is passed as the target. Kinds with an offset or end add it
  // to the start, so 1 + 3 = 4, and DoBlendableLocalMoveBy adds the whole target, giving (6, 8,
  // 0). Punches and shakes come back to where they began.
  const struct {
    std::string Item;
    Vec3 (*Read)(P);
    Vec3 Expected;
  } cases[] = {
      {R"("DoScale", "scale": [2, 3, 1])", [](P place) { return place.LocalScale(); }, {2, 3, 1}},
      {R"("DoScaleX", "scale": 2)", [](P place) { return place.LocalScale(); }, {2, 1, 1}},
      {R"("DoScaleY", "scale": 2)", [](P place) { return place.LocalScale(); }, {1, 2, 1}},
      {R"("DoBlendableScaleBy", "scale": [1, 1, 0])", [](P place) { return place.LocalScale(); }, {2, 2, 1}},
      {R"("DoPunchScale", "punch": [1, 1, 0])", [](P place) { return place.LocalScale(); }, {1, 1, 1}},
      {R"("DoShakeScale", "strength": [1, 1, 0])", [](P place) { return place.LocalScale(); }, {1, 1, 1}},
      {R"("DoMove")", [](P place) { return place.Position(); }, {5, 6, 0}},
      {R"("DoMoveXTarget")", [](P place) { return place.Position(); }, {5, 2, 0}},
      {R"("DoMoveYTarget")", [](P place) { return place.Position(); }, {1, 6, 0}},
      {R"("DoMoveXOffset", "Offset": 3)", [](P place) { return place.Position(); }, {4, 2, 0}},
      {R"("DoMoveYOffset", "offset": 3)", [](P place) { return place.Position(); }, {1, 5, 0}},
      {R"("DoJump", "JumpPower": 2)", [](P place) { return place.Position(); }, {5, 6, 0}},
      {R"("DoLocalMove")", [](P place) { return place.LocalPosition(); }, {5, 6, 0}},
      {R"("DoLocalMoveX", "end": 3)", [](P place) { return place.LocalPosition(); }, {4, 2, 0}},
      {R"("DoLocalMoveY", "end": 3)", [](P place) { return place.LocalPosition(); }, {1, 5, 0}},
      {R"("DoBlendableLocalMoveBy")", [](P place) { return place.LocalPosition(); }, {6, 8, 0}},
      {R"("DoAnchorPosX", "End": 3)", [](P place) { return Vec3(place.AnchoredPosition()); }, {4, 2, 0}},
      {R"("DoRotate", "EndValue": [0, 0, 90])", [](P place) { return place.LocalRotation(); }, {0, 0, 90}},
      {R"("DoRotate", "Mode": "AllTheWay", "EndValue": [0, 0, 720])",
       [](P place) { return place.LocalRotation(); },
       {0, 0, 720}},
  };
  for (const auto& c : cases) {
    Object& thing = Object::Make("Thing");
    // DoAnchorPosX works on the anchored position, which needs a rect.
    thing.Place().AddRect();
    thing.Place().SetLocalPosition({1, 2, 0});
    Loop({R"({"Duration": 0.1, "type": )" + c.Item + "}"})->StartAnim(&thing, {}, {}, {5, 6, 0});
    // Twice the duration, so that the end value is compared and not one on the way.
    Play(0.2);
    EXPECT_LT((c.Read(thing.Place()) - c.Expected).Length(), 1e-3f) << c.Item;
  }
}

TEST_F(AnimationLoopTest, StepsJoinOrFollow) {
  const std::string move = R"({"type": "DoLocalMoveX", "Duration": 0.2, "end": 10, "Ease": "Linear", "Join": )";
  const std::string grow = R"({"type": "DoScale", "Duration": 0.2, "scale": [3, 3, 1], "Ease": "Linear", "Join": )";
  const struct {
    std::vector<std::string> Items;
    // The scale goes from 1 to 3, so halfway it is 2 if it runs along with the move, and still 1
    // if it waits for the move to end. A first step that asks to join has nothing before it and
    // simply starts.
    float ScaleInTheMiddleOfTheMove;
  } cases[] = {{{move + "false}", grow + "true}"}, 2},
               {{move + "true}", grow + "true}"}, 2},
               {{move + "false}", grow + "false}"}, 1}};
  for (const auto& c : cases) {
    Object& thing = Object::Make("Thing");
    Loop(c.Items, R"("Delay": 0.3, )")->StartAnim(&thing);
    // The loop's delay of 0.3 s isn't over yet, so nothing has moved.
    Play(0.28);
    EXPECT_EQ(thing.Place().LocalPosition().x, 0);
    Play(0.12);
    // 0.4 s in all less the delay of 0.3 s leaves half of the 0.2 s move: 5 of 10.
    EXPECT_NEAR(thing.Place().LocalPosition().x, 5, 1e-3f);
    EXPECT_NEAR(thing.Place().LocalScale().x, c.ScaleInTheMiddleOfTheMove, 1e-3f);
  }
}

TEST_F(AnimationLoopTest, ThePauseBelongsToEveryRound) {
  int ends = 0;
  Loop({}, R"("Delay": 0.3, "RetryCount": 2, )")->StartAnim(&Star).OnCompleted([&] { ++ends; });
  Play(0.5);
  // Two rounds with a pause of 0.3 s each take 0.6 s; with a single pause the loop would be over
  // by now. Completion is told once, after the last round.
  EXPECT_EQ(ends, 0);
  Play(0.12);
  EXPECT_EQ(ends, 1);

  // A RetryCount of -1 repeats without end, so after 5 s of rounds that take 0.1 s the sequence is
  // still active.
  Sequence endless = Loop({R"({"type": "DoPunchScale", "Duration": 0.1})"}, R"("RetryCount": -1, )")->StartAnim(&Star);
  Play(5);
  EXPECT_TRUE(endless.IsActive());
}

TEST_F(AnimationLoopTest, DynamicStepsLastAsLongAsTheirWay) {
  DoScale item;
  // Delay and duration are both stretched by the distance to the target divided by the target's
  // height above the bottom of the view. With a distance of 2 and a height of 4 the 0.4 + 0.4 s
  // shrink to 0.2 + 0.2 s; scaling the duration alone would give 0.6 s. A target at the bottom has
  // height 0 and can't be divided by, so the times stay as set.
  item.Duration = item.Delay = 0.4f;
  item.IsDurationDynamic = true;
  item.scale = {2, 2, 1};
  float bottom = View::Visible().y;
  const struct {
    Vec3 From;
    std::optional<Vec3> Target;
    double Seconds;
  } cases[] = {
      {{2, bottom + 4, 0}, Vec3(0, bottom + 4, 0), 0.4},  // half as far as the target is high
      {{0, bottom, 0}, Vec3(0, bottom + 4, 0), 0.8},
      {{0, 0, 0}, Vec3(3, bottom, 0), 0.8},  // there is nothing to measure by
      {{0, 0, 0}, std::nullopt, 0.8},
  };
  for (const auto& c : cases) {
    Star.Place().SetPosition(c.From);
    Tween tween = item.StartSingle(&Star, c.Target);
    // The two checks lie 0.04 s before and 0.02 s after the expected end, which leaves room for
    // whole frames.
    Play(c.Seconds - 0.04);
    EXPECT_FALSE(tween.HasEnded()) << c.Seconds;
    Play(0.06);
    EXPECT_TRUE(tween.HasEnded()) << c.Seconds;
  }
}

TEST_F(AnimationLoopTest, FadesWhatCanFadeAndSkipsTheStepOtherwise) {
  auto& sprite = Star.Add<SpriteRenderer>();
  auto& group = Object::Make("Group").Add<CanvasGroup>();
  auto& image = Object::Make("Image").Add<Image>();
  auto loop = Loop({R"({"type": "DoFade", "Duration": 0.1, "alpha": 0})",
                    R"({"type": "DoScale", "Duration": 0.1, "scale": [2, 2, 1]})"});
  auto& controller = Star.Add<TweenSequenceController>();

  // DoFade finds nothing it could fade here and drops out, without holding up the scale step that
  // comes after it.
  controller.StartLoop(*loop, &Star, &group);
  Play(0.2);
  EXPECT_EQ(group.Alpha, 1) << "the controller passes no groups on";
  EXPECT_EQ(Star.Place().LocalScale().x, 2) << "the other steps run all the same";

  loop->StartAnim(&Star, &group, &image);
  Play(0.2);
  EXPECT_EQ(group.Alpha, 0);
  // Given both a group and an image, the fade takes the group and leaves the image alone.
  EXPECT_EQ(image.Tint.a, 1);

  controller.StartLoop(*loop, &Star, &sprite, &image);
  // The group is dropped on the way once more, so this time the fade falls to the image, while the
  // loop started just before fades the sprite.
  controller.StartLoop(*loop, &Star, &group, &image);
  Play(0.2);
  EXPECT_EQ(sprite.Tint.a, 0);
  EXPECT_EQ(image.Tint.a, 0);
}

TEST_F(AnimationLoopTest, TheControllerEndsAllThatItStarted) {
  auto loop = Loop({R"({"type": "DoLocalMoveX", "Duration": 0.1, "end": 10})"});
  auto& controller = Star.Add<TweenSequenceController>();
  int completed = 0, ended = 0;
  // Counts completion and end apart: a sequence that is killed ends without completing.
  auto start = [&] { controller.StartLoop(*loop, &Star).OnCompleted([&] { ++completed; }).OnEnded([&] { ++ended; }); };
  start();
  Play(0.2);
  start();
  // The first sequence is over but stays in the list; only GetActiveSequences leaves it out.
  EXPECT_EQ(controller.Sequences().size(), 2u);
  EXPECT_EQ(controller.GetActiveSequences().size(), 1u);
  controller.KillActiveLoops();
  EXPECT_TRUE(controller.GetActiveSequences().empty());
  EXPECT_EQ(completed, 1);
  // Killing ended the second sequence, so there are two ends but still one completion.
  EXPECT_EQ(ended, 2);

  start();
  // Removing the controller must end what still runs, or the move would complete 0.1 s later with
  // its owner gone.
  controller.Remove();
  Play(0.2);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(ended, 3);
}

TEST_F(AnimationLoopTest, ItemsStopWhatTheyWereLastStartedOn) {
  auto loop = Loop({R"({"type": "DoLocalMoveX", "Duration": 1, "end": 10})"});
  // Find gives a pointer to the stored pointer, hence the two stars. The item belongs to the loop,
  // so every start of the loop goes through this same object.
  const AnimationItem& item = **loop->AnimationItems.Find("0");
  // Nothing has been started yet, and Kill must cope with that.
  item.Kill();
  Object& other = Object::Make("Other");
  // An item remembers only its latest tween. The start on the other object replaces the one on
  // Star, which Kill can then no longer reach.
  Sequence first = loop->StartAnim(&Star), last = loop->StartAnim(&other);
  item.Kill();
  EXPECT_TRUE(first.IsActive());
  EXPECT_FALSE(last.IsActive());
}

TEST_F(AnimationLoopTest, LettersOnlyScale) {
  auto& text = Star.Add<Text>();
  text.SetContent("Hooray");
  auto& letters = Star.Add<CharAnimator>();
  Sequence scaling = Loop({R"({"type": "DoScaleX", "Duration": 9, "scale": 3})",
                           R"({"type": "DoScale", "Duration": 0.1, "scale": [0.5, 0.5, 1]})"})
                         ->StartAnim(letters, 2);
  Play(0.2);
  // The DoScaleX step would last 9 s. That the sequence is over after 0.2 s shows that a loop
  // played on a letter leaves it out and runs DoScale alone.
  EXPECT_TRUE(scaling.HasEnded());
  auto widthOf = [&](std::size_t index) {
    const TextCharacter& letter = text.Letters().Characters()[index];
    // Drawn width over the letter's unscaled ink width, which gives the horizontal scale whatever
    // the letter is.
    return (letter.Corners[2].x - letter.Corners[0].x) / letter.Ink.width;
  };
  EXPECT_NEAR(widthOf(2), 0.5f, 1e-4f);
  EXPECT_NEAR(widthOf(1), 1, 1e-4f);
  text.SetContent("Hurrah");
  Frame();
  // The scale belongs to the position and not to the character: index 2 was "o" and is "r" now.
  EXPECT_NEAR(widthOf(2), 0.5f, 1e-4f) << "another text has the same letters small";
}

TEST_F(AnimationLoopTest, ALettersSidesGrowApart) {
  auto& letters = Star.Add<CharAnimator>();
  const auto wide = FromJson<DoScaleX>(R"({"scale": 3, "Duration": 0.2, "Ease": "Linear"})").value();
  const auto high = FromJson<DoScaleY>(R"({"scale": 2, "Duration": 0.2, "Delay": 0.1, "Ease": "Linear"})").value();
  const Sequence sequence = Sequence::Make();
  // Both steps start at the beginning of the shared sequence. After 0.2 s the width has gone all
  // the way from 1 to 3, while the height, 0.1 s late, is halfway from 1 to 2, at 1.5. Neither may
  // overwrite the other's side.
  wide.StartAnim(letters, sequence, 1);
  high.StartAnim(letters, sequence, 1);
  Play(0.2);
  EXPECT_LT((letters.At(1).Scale - Vec2{3, 1.5f}).Length(), 1e-2f);
  EXPECT_EQ(letters.At(0).Scale, (Vec2{1, 1}));
}

}  // namespace
}  // namespace quillon
