/*
 * Feeds touches and keys into the static Input and reads back what each frame shows. Events gather
 * between frames, and NextFrame turns them into at most one phase for each finger, keeping for
 * later frames what doesn't fit. Each test begins with Reset because the state is shared.
 */
#include <gtest/gtest.h>

#include "engine/system/Input.h"

namespace quillon {
namespace {

/// One frame's touches in short: finger and phase of each place, like "0B 1M".
std::string Frame() {
  Input::NextFrame();
  std::string story;
  for (const Touch& touch : Input::Touches()) {
    // The number of the phase picks one of the five letters, and a place without a finger shows
    // "-".
    story += (touch.Finger == Touch::Nobody ? "-" : std::to_string(touch.Finger)) + "BMREC"[int(touch.Phase)] + " ";
  }
  return story;
}

TEST(Input, ShowsEveryPhaseForAFrameHoweverFastTheTap) {
  Input::Reset();
  for (int i = 0; i < 2; ++i) {
    Input::Press({10, 10});
    Input::Move({12, 10});
    Input::Move({20, 10});
    Input::Release({20, 10});
  }
  EXPECT_EQ(Frame(), "0B ");
  EXPECT_EQ(Input::Touches()[0].Position, Vec2(10, 10));
  EXPECT_EQ(Frame(), "0E ");
  // From 10 to 20 in one piece: the stop at 12 isn't shown, since press and release already take a
  // frame each.
  EXPECT_EQ(Input::Touches()[0].Delta, Vec2(10, 0));
  EXPECT_EQ(Frame(), "0B ") << "the second tap isn't lost";
  EXPECT_EQ(Frame(), "0E ");
  EXPECT_EQ(Frame(), "");
}

TEST(Input, FingersKeepTheirPlaces) {
  Input::Reset();
  Input::Press({1, 1}, 3), Input::Press({2, 2}, 7);
  EXPECT_EQ(Frame(), "3B 7B ");
  Input::Release({1, 1}, 3), Input::Move({3, 3}, 7);
  EXPECT_EQ(Frame(), "3E 7M ");
  EXPECT_EQ(Frame(), "-C 7R ") << "a free place before a held one";
  Input::Press({4, 4}, 9);
  EXPECT_EQ(Frame(), "9B 7R ");

  // Fingers 9 and 7 hold two of the five places, so 20, 21 and 22 get the rest and the other seven
  // presses are dropped.
  for (int finger = 20; finger < 30; ++finger) Input::Press({}, finger);
  EXPECT_EQ(Frame(), "9R 7R 20B 21B 22B ") << "five fingers are enough";
  Input::LetGo();
  EXPECT_EQ(Frame(), "9E 7E 20E 21E 22E ");
  EXPECT_LT(Input::Touches()[0].Position.x, 0) << "off the screen, so that nothing is tapped";
  EXPECT_EQ(Frame(), "");
}

TEST(Input, LettingGoAlsoEndsAPressOfTheSameFrame) {
  Input::Reset();
  Input::Press({1, 1}, 3), Input::Press({2, 2}, 7);
  Frame();
  Input::Release({1, 1}, 3);
  Frame();
  Input::Press({4, 4}, 9), Input::Move({5, 5}, 7);
  Input::LetGo();
  // Finger 9 came and went within one frame, so it begins here and ends in the next. Finger 7 was
  // there before and ends at once.
  EXPECT_EQ(Frame(), "9B 7E ");
  EXPECT_EQ(Frame(), "9E ");
  EXPECT_LT(Input::Touches()[0].Position.x, 0);
  Input::Press({6, 6}, 9);
  EXPECT_EQ(Frame(), "9B ") << "and the next press counts";
}

TEST(Input, KeysAreSeenEvenIfTheyWereUpAgain) {
  Input::Reset();
  Input::PressKey(Key::Escape), Input::ReleaseKey(Key::Escape), Input::Type("ä");
  Frame();
  EXPECT_TRUE(Input::WentDown(Key::Escape));
  EXPECT_FALSE(Input::IsHeld(Key::Escape));
  EXPECT_EQ(Input::Typed(), "ä");
  Frame();
  EXPECT_FALSE(Input::WentDown(Key::Escape));
  EXPECT_EQ(Input::Typed(), "");
}

}  // namespace
}  // namespace quillon
