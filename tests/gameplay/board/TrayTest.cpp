// The tray, and how large the board above it is.
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/records/BoosterEntity.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "framework/widgets/GameView.h"
#include "gameplay/board/BoardTest.h"
#include "gameplay/board/GameSceneController.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/scene/SceneTest.h"
#include "support/FindRoot.h"

namespace quillon {
namespace {

class TrayTest : public BoardTest {
 protected:
  // Members are initialised before this body runs, so the tray is made first and BoosterEntity is
  // set only afterwards, in time for Initialize.
  TrayTest() { Controller->BoosterEntity = BoosterEntity::FirstRun(); }

  GameplayCollectionArea& Tray = *Instantiate(*Layouts::Find("CollectionArea")).Get<GameplayCollectionArea>();
};

TEST_F(TrayTest, SlotsStandInARowInItsMiddle) {
  Tray.Initialize(7.8f, false, false, false);
  for (float ratio : {1.f, 0.62f}) {
    Tray.SetPositions(ratio, 7.8f);
    Vec3 middle = Tray.Place().Position();
    // At ratio 1 the distance is 0.82 * 7.8 / 7 / 0.8365412, about 1.092, and at 0.62 about 0.677.
    // Slot 3 of the seven is the middle one.
    float distance = Tray.GetCollectionPosition(1).x - Tray.GetCollectionPosition(0).x;
    EXPECT_NEAR(Tray.GetCollectionPositions()[3].x, middle.x, 1e-4);
    EXPECT_NEAR(distance, 0.82f * 7.8f / 7 / 0.8365412f * ratio, 1e-4);
    // A hint may need more slots than there are.
    EXPECT_NEAR(Tray.GetCollectionPosition(9).x, middle.x + 6 * distance, 1e-4);
    // The pictures stand where the tiles will, once the tray is there.
    Tray.Animate(0.1f, false);
    Play(0.2);
    EXPECT_NEAR(Tray.Slots[0]->Place().Position().x, Tray.GetCollectionPosition(0).x, 1e-3);
  }
}

TEST_F(TrayTest, TheExtraSlotBelongsToOneKindOfLevel) {
  Tray.Initialize(7.8f, false, false, false);
  EXPECT_EQ(Tray.GetCollectionCapacityWithBooster(), 7);
  // The open slot is remembered through Initialize: a daily challenge goes back from 8 to 7, and
  // the next level of the other kind has 8 again.
  Tray.SetPlusOne(true);
  EXPECT_EQ(Tray.GetCollectionCapacityWithBooster(), 8);
  Tray.Initialize(7.8f, false, /*isDailyChallenge=*/true, false);
  EXPECT_EQ(Tray.GetCollectionCapacityWithBooster(), 7);
  Tray.Initialize(7.8f, false, false, false);
  EXPECT_EQ(Tray.GetCollectionCapacityWithBooster(), 8);
}

TEST_F(TrayTest, TheBoardFitsItsRoomOnce) {
  struct Case {
    Vec2 Room;  ///< without the margins
    float ViewWidth;
    Vec2 Board;
  };
  // The first board is 11 / 1.26843, about 8.67, wide though the room has 10. The second stays 0.9
  // below its view's 10.2, and the third takes the room as it is.
  for (const Case& with : {Case{{10, 11}, 12, {11 / 1.26843f, 11}},  // low: as high as it can be
                           {{9.8f, 14}, 10.2f, {9.3f, 14}},          // narrow: off the edges
                           {{8, 10}, 9, {8, 10}}}) {
    Object& view = Object::Make("view");
    view.Place().AddRect();
    view.Place().SetSize({with.ViewWidth, 16});
    Object& room = Object::Make("room", &view);
    room.Place().AddRect();
    // The margins are added here, since the scene takes them off again.
    room.Place().SetSize(with.Room + Vec2{1.2f, 0.6f});
    GameSceneController& scene = Object::Make("board").Add<GameSceneController>();
    scene.GameView = view.Add<GameView>();
    scene.GameView->MiddleContentUI = room;
    Vec2 size = scene.CalculateWidthHeight();
    EXPECT_NEAR(size.x, with.Board.x, 1e-3);
    EXPECT_NEAR(size.y, with.Board.y, 1e-3);
    // The size is worked out once and kept, so a room that shrinks later changes nothing.
    room.Place().SetSize({3, 3});
    EXPECT_EQ(scene.CalculateWidthHeight(), size);
  }
}

using TrayInPlayTest = SceneTest;

TEST_F(TrayInPlayTest, BeatsWhileLittleRoomIsLeft) {
  Places places;
  for (int i = 0; i < 12; ++i) places.push_back({2 * (i % 6), 2 * (i / 6), 1});
  Open(Make({places}));
  Settle();
  GameplayCollectionArea& tray = *Scene().TileCollectionArea;
  const float scale = tray.Place().LocalScale().x;
  // Runs frame by frame and stops at the first one in which the tray's scale is more than a
  // hundredth off.
  auto beats = [&](double seconds) {
    for (; seconds > 0; seconds -= 0.02) {
      Frame();
      if (std::abs(tray.Place().LocalScale().x - scale) > 0.01f * scale) return true;
    }
    return false;
  };
  std::map<std::int32_t, int> taken;
  auto takeOther = [&] {
    // Goes through a copy, as the tap changes the list. No face is taken a third time, since a
    // triple would clear and free slots again; one tap ends the walk.
    for (const Ref<TileItem>& tile : TileList(Scene().TilesInPlay())) {
      if (taken[tile->ItemId()] == 2) continue;
      ++taken[tile->ItemId()];
      Tap(*tile);
      return Play(0.6);
    }
  };
  for (int i = 0; i < 4; ++i) takeOther();
  EXPECT_FALSE(beats(3)) << "three slots are free";
  EXPECT_EQ(tray.Renderer->Tint, White);
  // The fifth tile leaves two of seven slots free, and there the beating starts.
  takeOther();
  EXPECT_TRUE(beats(3));
  EXPECT_NE(tray.Renderer->Tint, White);
  // Must put the scale back too, not just stop, as the tray may be anywhere in its beat.
  tray.KillCollectionAreaAnim();
  EXPECT_NEAR(tray.Place().LocalScale().x, scale, 1e-4);
  for (const Ref<TileItem>& tile : Scene().HeldTiles()) {
    EXPECT_NEAR(tile->Place().LocalScale().x, TileItem::CollectedScale(), 1e-3) << "tiles beat with the tray";
  }
}

TEST_F(TrayInPlayTest, ATripleCanPopAnywhereElseToo) {
  Open(Make({{{4, 4}, {6, 4}, {8, 4}}}));
  EventBus<GameplayEvents::SetMatchParticle>::Raise({.Position = {1, 2}, .Delay = 0.5f});
  // The pop is due after 0.5 seconds, so it is looked for at 0.4 and again at 0.6.
  Play(0.4);
  EXPECT_FALSE(FindRoot("TileMatchParticle"));
  Play(0.2);
  const Ref<Object> pop = FindRoot("TileMatchParticle");
  ASSERT_TRUE(pop);
  EXPECT_EQ(pop->Place().Position(), Vec3(1, 2));
  Play(0.5);
  EXPECT_FALSE(pop);
}

TEST_F(TrayInPlayTest, ATapOnTheClosedSlotOpensIt) {
  VeskGameplayBoosterItemModel booster;
  booster.GameplayBoosterType = GameplayBoosterType::PlusOne;
  booster.BoosterUseType = 1;
  auto economy = std::make_shared<VeskGeneralEconomyConfig>();
  // The list is replaced as a whole, so the extra slot is the one booster this config knows.
  economy->BoosterConfig.GameplayBoosterModels = {booster};
  VeskClient::SetFeatureValue(Features::KeyGeneralEconomyConfig, economy);
  Player->BoosterEntity->ChangeGameplayBooster(GameplayBoosterType::PlusOne, 1, {.ForceUpdate = true});
  Open(Make({{{4, 4}, {6, 4}, {8, 4}}}));
  Settle();
  // Slots count from 0, so 7 is the eighth, the closed one. Input takes screen places, not those
  // of the board.
  const Vec2 slot = View::ToScreen(Scene().TileCollectionArea->GetCollectionPosition(7).Flat());
  Input::Press(slot), Frame();
  Input::Release(slot), Frame();
  EXPECT_TRUE(Scene().IsPlusOneActive());
  EXPECT_EQ(Scene().TileCollectionArea->GetCollectionCapacityWithBooster(), 8);
  Settle();
}

}  // namespace
}  // namespace quillon
