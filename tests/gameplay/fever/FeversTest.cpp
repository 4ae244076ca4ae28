#include "app/GameController.h"
#include "competitions/FireworkRainAssetHolder.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskStreakConfig.h"
#include "data/records/UserEntity.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "gameplay/fever/BalloonFever.h"
#include "gameplay/fever/BubbleFever.h"
#include "gameplay/fever/FireworkRainFeverController.h"
#include "gameplay/fever/TileBalloon.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

TEST(FireworkSlotsTest, ALevelKeepsItsSlots) {
  Random random(1);
  FireworkSlots slots;
  slots.Choose(7, {}, random);
  EXPECT_EQ(slots.All(), (std::vector<std::int32_t>{2, 5, 6}));
  std::vector<std::vector<std::int32_t>> lists;
  for (std::int32_t i = 0; i < 100; i++) lists.push_back({i, i + 1, i + 2});
  slots.Choose(7, lists, random);
  const auto first = slots.All();
  slots.Choose(7, lists, random);
  EXPECT_EQ(slots.All(), first);
  slots.Choose(8, lists, random);
  EXPECT_NE(slots.All(), first);
}

/// The competition for fireworks has begun.
class FeversTest : public GameTest {
 protected:
  FeversTest() : GameTest(RealAssets()) {
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    Instantiate(*Layouts::Find("GameController"));
    GameController* game = GameController::Instance();
    game->UserEntity = std::make_shared<UserEntity>();
    auto config = std::make_shared<FireworkRainVeskConfig>();
    config->ID = std::int32_t(FeatureID::FireworkRain);
    VeskClient::SetFeatureValue(Features::KeyFireworkRain, config);
    auto handler = std::make_shared<FeatureHandler>(config, FeatureEndType::GiveRewardsAutomatically);
    auto content = std::make_shared<FireworkRainContent>();
    content->FeatureAssetHolder = Asset<FeatureAssetHolder>(std::make_shared<FireworkRainAssetHolder>());
    handler->FeatureRuntimeData.SetContent(content);
    game->FeatureHandlers.push_back(handler);
    Object& canvas = Object::Make("Canvas");
    canvas.Place().AddRect();
    Object& panel = Instantiate(*Layouts::Find("FireworkFever"), &canvas);
    panel.SetActive(true);
    Fever = panel.Get<FireworkRainFeverController>();
  }

  LogCapture Log;
  Ref<FireworkRainFeverController> Fever;
};

TEST_F(FeversTest, TriplesFireWhatLiesAboveThem) {
  Fever->Initialize(false, false);
  Fever->AddPointPositions(std::vector<Vec3>(8));
  Fever->AnimateScoreParent();
  Play(1);
  EXPECT_EQ(Fever->FireworkRainSpots.size(), 3u);
  // The fireworks lie above the slots 2, 5 and 6.
  std::int32_t score = 0;
  for (auto [first, points] : {std::pair(4, 5), {0, 1}, {3, 2}, {7, 0}}) {
    EventBus<GameplayEvents::TilesMatched>::Raise({.FirstIndex = first});
    EXPECT_EQ(Fever->GetScore(), JoinText("FR_", score += points)) << first;
  }
  Fever->Initialize(true, false);
  EXPECT_EQ(Fever->GetScore(), "FR_8") << "a board that was left brings its score back";
  Fever->Initialize(false, false);
  EXPECT_EQ(Fever->GetScore(), "FR_0");
}

// Nothing starts these two yet.

TEST_F(FeversTest, BubblesBurstWithTriples) {
  auto& fever = *Instantiate(*Layouts::Find("BubbleFever")).Get<BubbleFever>();
  fever.AddPointPositions(std::vector<Vec3>(8));
  fever.Initialize(false, false);
  for (int slot : {1, 2, 6}) fever.PlaceBubble(slot);
  const std::size_t children = fever.Owner().Children().size();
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

}  // namespace
}  // namespace quillon
