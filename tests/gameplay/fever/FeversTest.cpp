/*
 * Tests the choice of firework slots and two fevers, one with bubbles and one with balloons. The
 * slots are a plain object that is handed its random numbers, while the fevers are made from their
 * layouts and driven by events on the bus. A TileBalloon's SendFeverImage raises the flight that
 * the balloon fever then carries out. Results are read from texts, masks, children and places.
 */
#include "config/Features.h"
#include "config/VeskClient.h"
#include "engine/core/Log.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "framework/tweens/AnimationItems.h"
#include "gameplay/fever/BalloonFever.h"
#include "gameplay/fever/BubbleFever.h"
#include "gameplay/fever/FireworkSlots.h"
#include "gameplay/fever/TileBalloon.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

TEST(FireworkSlotsTest, ALevelKeepsItsSlots) {
  Random random(1);
  FireworkSlots slots;
  // With no lists to choose from, the slots fall back to 2, 5 and 6.
  slots.Choose(7, {}, random);
  EXPECT_EQ(slots.All(), (std::vector<std::int32_t>{2, 5, 6}));
  std::vector<std::vector<std::int32_t>> lists;
  for (std::int32_t i = 0; i < 100; i++) lists.push_back({i, i + 1, i + 2});
  slots.Choose(7, lists, random);
  const auto first = slots.All();
  // The level is the same, so its choice must be kept, although a hundred lists are there to draw
  // from again.
  slots.Choose(7, lists, random);
  EXPECT_EQ(slots.All(), first);
  slots.Choose(8, lists, random);
  EXPECT_NE(slots.All(), first);
}

TEST(FireworkSlotsTest, TriplesFireWhatLiesInTheirSlots) {
  using Fired = std::vector<std::size_t>;
  Random random(1);
  FireworkSlots slots;
  slots.Choose(7, {{2, 5, 6}}, random);
  // A triple takes three slots from its first: 4 to 6 hits slots 5 and 6, which are entries 1 and
  // 2 of the list, 3 to 5 hits entry 1, and 7 to 9 hits none.
  for (const auto& [first, fired] : {std::pair(4, Fired{1, 2}), {0, {0}}, {3, {1}}, {7, {}}})
    EXPECT_EQ(slots.FiredBy(first), fired) << first;
}

// The fireworks are played through the tray, in the tests of their competition.

class FeversTest : public GameTest {
 protected:
  FeversTest() : GameTest(RealAssets()) {
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    Instantiate(*Layouts::Find("GameController"));
  }

  LogCapture Log;
};

// Nothing starts these two yet.

TEST_F(FeversTest, BubblesBurstWithTriples) {
  auto& fever = *Instantiate(*Layouts::Find("BubbleFever")).Get<BubbleFever>();
  fever.AddPointPositions(std::vector<Vec3>(8));
  fever.Initialize(false, false);
  for (int slot : {1, 2, 6}) fever.PlaceBubble(slot);
  const std::size_t children = fever.Owner().Children().size();
  // The triple takes slots 0 to 2 and bursts the bubbles in 1 and 2. The same event again scores
  // nothing, and slot 6 keeps its bubble.
  EventBus<GameplayEvents::TilesMatched>::Raise({.FirstIndex = 0});
  EventBus<GameplayEvents::TilesMatched>::Raise({.FirstIndex = 0});
  EXPECT_EQ(fever.GetScore(), "2");
  EventBus<GameplayEvents::PopBubbles>::Raise({});
  Play(0.5);
  EXPECT_EQ(fever.Owner().Children().size(), children - 2);
}

TEST_F(FeversTest, BalloonsFlyToTheScore) {
  auto& fever = *Instantiate(*Layouts::Find("BalloonFever")).Get<BalloonFever>();
  fever.Initialize(false, false);
  Heard<GameplayEvents::AnimateFeverBalloon> flights;
  Instantiate(*Layouts::Find("TileBalloon")).Get<TileBalloon>()->SendFeverImage(0.8f);
  ASSERT_EQ(flights.Events.size(), 1u);
  EventBus<GameplayEvents::IncrementFeverScore>::Raise({.Score = 3});
  EXPECT_EQ(fever.FeverScoreText->Content(), "3");
  Play(3);
  EXPECT_FALSE(flights.Events[0].Balloon);
}

TEST_F(FeversTest, ABalloonDarkensWithItsTile) {
  auto& balloon = *Instantiate(*Layouts::Find("TileBalloon")).Get<TileBalloon>();
  DoFade fade;
  fade.Duration = 0.2f;
  fade.alpha = 0;
  // The fade out has only begun when the fade in is asked for, and the latter must win. Its alpha
  // is the 0.4, not the 0 in the DoFade.
  balloon.SetBalloonMaskInactiveWithAnimation(fade);
  balloon.SetBalloonMaskActiveWithAnimation(fade, 0.4f);  // the last word counts
  Play(0.5);
  EXPECT_TRUE(balloon.FeverBalloonMask->IsActive());
  EXPECT_FLOAT_EQ(balloon.FeverBalloonMask->Tint.a, 0.4f);
  balloon.SetBalloonMaskInactiveWithAnimation(fade);
  Play(0.5);
  EXPECT_FALSE(balloon.FeverBalloonMask->IsActive());
}

TEST_F(FeversTest, ABalloonThatComesBeforeThePanelFliesToWhereThatWillBe) {
  auto& fever = *Instantiate(*Layouts::Find("BalloonFever")).Get<BalloonFever>();
  fever.Initialize(false, false);
  const Vec3 outside = fever.FeverScoreImage->Place().Position();
  Heard<GameplayEvents::AnimateFeverBalloon> flights;
  Instantiate(*Layouts::Find("TileBalloon")).Get<TileBalloon>()->SendFeverImage(1);
  const Ref<Object> balloon = flights.Events.at(0).Balloon;
  EXPECT_EQ(balloon->GetInChildren<Text>()->Layer, SortingLayer::Canvas) << "its worth flies with it";
  fever.AnimateScoreParent();
  Vec3 last;
  // The place is noted in each frame, since the Ref turns false when the balloon is gone; 300
  // frames bound the wait.
  for (int i = 0; i < 300 && balloon; i++, Frame()) last = balloon->Place().Position();
  Play(1);
  const Vec3 inside = fever.FeverScoreImage->Place().Position();
  // The balloon must end within a quarter of the panel's way in, so it has to aim at the panel's
  // final place and not at where it stood.
  EXPECT_LT((last - inside).Flat().Length(), (outside - inside).Flat().Length() / 4);
}

}  // namespace
}  // namespace quillon
