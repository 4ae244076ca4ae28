/*
 * Plays levels with the boosters and checks what they do to the tray, the board, the stock and the
 * coins. A level is opened with chosen faces, tiles are tapped into the tray, a button found in
 * the scene is touched, and time is played until the effect is over. Stock, coins and level live
 * in the records of Player, while prices and unlock levels come from the economy config. Input is
 * blocked while some effects run, so several tests also check that it comes back.
 */
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "events/FirebaseEvents.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/boosters/GameplayBoosters.h"
#include "gameplay/boosters/PlusOneBooster.h"
#include "gameplay/scene/FingerTest.h"

namespace quillon {
namespace {

/// The boosters as the player uses them: by their buttons.
class BoostersTest : public FingerTest {
 protected:
  using Type = GameplayBoosterType;

  // Level 20 is far enough for the buttons of undo, hint, shuffle and the extra slot. The magnet
  // stays hidden until its config is changed.
  BoostersTest() {
    Player->BoosterEntity->GetDefaultStartValuesFromVesk();
    Player->UserEntity->Level = 20;
  }

  /// In two rows of tiles that don't touch, with these faces.
  void OpenRows(const std::vector<std::int32_t>& faces) {
    Places places;
    // Eight tiles to a row, two cells apart, so that none covers another: tile 8 opens the second
    // row at {0, 2}.
    for (int i = 0; i < std::ssize(faces); i++) places.push_back({i % 8 * 2, i / 8 * 2});
    auto level = Make({places}, 1);
    level->UseCustomItemIds = true;
    auto& tiles = level->LevelData->PhaseList[0].Layers[0].TileItems;
    for (std::size_t i = 0; i < faces.size(); i++) tiles[i]->ItemId = faces[i];
    Open(level);
    Play(0.5);
  }
  template <class T>
  T& Button() const {
    // Finds a button that is hidden too, as the magnet's is at first. Null is not checked for, so
    // the scene must have a T.
    return *Scene().Owner().GetInChildren<T>();
  }
  template <class T>
  void Press() {
    Touch(Button<T>(), "Button");
    Play(2.5);
  }
  int Stock(Type type) const { return Player->BoosterEntity->GetGameplayBoosterCount(type); }
  void SetStock(Type type, int count) const {
    // The record takes a change, not a total: from 3 to 0 it is told -3.
    Player->BoosterEntity->ChangeGameplayBooster(type, count - Stock(type), {.ForceUpdate = true});
  }
  int Coins() const { return Player->MainCurrencyEntity->Coins; }
  std::vector<std::int32_t> Tray() const {
    std::vector<std::int32_t> ids;
    for (const Ref<TileItem>& tile : Scene().HeldTiles()) ids.push_back(tile->ItemId());
    return ids;
  }
  void TapFace(std::int32_t id) {
    const TileList& board = Scene().TilesInPlay();
    Tap(**std::ranges::find(board, id, [](const Ref<TileItem>& tile) { return tile->ItemId(); }));
    Settle();
  }
  using Ids = std::vector<std::int32_t>;
};

TEST_F(BoostersTest, UndoPutsTheLastTileBack) {
  OpenRows({1, 1, 1, 2, 2, 2});
  const int stock = Stock(Type::Undo);
  Press<UndoBooster>();  // there is nothing to take back yet
  EXPECT_EQ(Stock(Type::Undo), stock);

  TapFace(1);
  const Ref<TileItem> tile = Scene().HeldTiles()[0];
  TapFace(2);
  Press<UndoBooster>();
  EXPECT_EQ(Tray(), Ids{1});
  Press<UndoBooster>();
  EXPECT_EQ(Tray(), Ids{});
  EXPECT_EQ(Scene().TilesInPlay().size(), 6u);
  EXPECT_EQ(tile->Place().Position(), tile->TileInitialPosition);
  EXPECT_EQ(Stock(Type::Undo), stock - 2);
  Tap(*tile);  // it can be taken again
  Settle();
  EXPECT_EQ(Tray(), Ids{1});
}

TEST_F(BoostersTest, UndoTakesBackATileThatStillFliesOrWaitsForRoom) {
  OpenRows({1, 1, 1, 2, 2, 2, 3, 3, 3, 4, 4, 4, 5, 5, 5, 6, 6, 6});
  const int stock = Stock(Type::Undo);
  TapFace(1);
  // Unlike TapFace this doesn't wait, so the tile is still on its way when the next step comes.
  auto tap = [&](std::int32_t face) -> TileItem& {
    TileItem& tile = **std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId);
    Tap(tile);
    return tile;
  };
  const TileItem& flying = tap(2);
  Play(0.04);
  Press<UndoBooster>();
  EXPECT_EQ(Tray(), Ids{1});
  EXPECT_EQ(flying.Place().Position(), flying.TileInitialPosition);

  // The tray is full until the three have come together.
  for (int face : {1, 2, 3, 4, 5}) TapFace(face);
  // The tray holds 1, 1, 2, 3, 4, 5 by now. The third 1 fills the seventh slot, and the 6 has no
  // room until the triple has cleared.
  tap(1);
  const TileItem& waiting = tap(6);
  Press<UndoBooster>();
  EXPECT_EQ(Tray(), (Ids{2, 3, 4, 5}));
  EXPECT_EQ(waiting.Place().Position(), waiting.TileInitialPosition);
  EXPECT_EQ(Stock(Type::Undo), stock - 2);
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

/// A triple that cleared before tells of the loss at once, and its popup is there before the last tile has landed.
TEST_F(BoostersTest, AnUndoThatComesTooLateLeavesALostLevelToItsButtons) {
  Ids faces;
  for (int i = 0; i < 27; i++) faces.push_back(i / 3 + 1);
  OpenRows(faces);
  for (int face : {1, 1, 2, 2, 3, 4}) TapFace(face);
  auto tap = [&](int face) { Tap(**std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId)); };
  // With 1, 1, 2, 2, 3, 4 in the tray this completes the ones. The 2 tapped next completes another
  // triple, and 5 to 9 join 3 and 4 as seven single tiles, so the level is lost.
  tap(1);
  Play(0.36);
  for (int face : {2, 5, 6, 7, 8, 9}) tap(face);
  // Touched with no pause, so the undo meets a level that is already lost. It must not leave input
  // blocked, or the buttons of the popup would be dead.
  Touch(Button<UndoBooster>(), "Button");
  Play(2);
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

/// The game has no button for it until the operators give it a level.
TEST_F(BoostersTest, TheMagnetPullsUpToThreeTilesBack) {
  const Ids faces{1, 1, 1, 2, 2, 2, 3, 3, 3};
  OpenRows(faces);
  EXPECT_FALSE(Button<RevertBooster>().IsActive());
  Leave();
  // Done between two levels, so that the button finds the new unlock level when the next one
  // opens.
  for (auto& model : VeskGeneralEconomyConfig::GetConfig()->BoosterConfig.GameplayBoosterModels) model.UnlockLevel = 1;
  SetStock(Type::Revert, 5);
  OpenRows(faces);
  for (int face : {1, 1, 2}) TapFace(face);
  Tap(**std::ranges::find(Scene().TilesInPlay(), 3, &TileItem::ItemId));
  Play(0.04);  // it still flies
  Heard<FirebaseEvents::LevelExit> exits;
  // Four tiles are taken, the last still in the air. The first press pulls three and leaves one,
  // the second pulls that one, and the third finds nothing, so the stock goes from 5 to 3.
  for (const Ids& left : {Ids{1}, Ids{}, Ids{}}) {
    Press<RevertBooster>();
    EXPECT_EQ(Tray(), left);
    Scene().SendQuitEvent();
    EXPECT_EQ(exits.Events.back().CollectedTilesAfterMatch, std::ssize(left));
  }
  EXPECT_EQ(Stock(Type::Revert), 3) << "an empty tray costs nothing";
  EXPECT_EQ(Scene().TilesInPlay().size(), faces.size());
  for (const Ref<TileItem>& tile : Scene().TilesInPlay())
    EXPECT_EQ(tile->Place().Position(), tile->TileInitialPosition);
}

TEST_F(BoostersTest, WhoWaitsForTheEndOfABoosterIsToldOnce) {
  OpenRows({1, 1, 1, 2, 2, 2, 3, 3, 3});
  std::string told;
  Scene().GameplayBoosterMethods->SetCallback([&] { told += "first "; });
  Scene().GameplayBoosterMethods->SetExtraCallback([&] { told += "extra "; });
  Press<ShuffleBooster>();
  // The shuffle uses up the first callback and leaves the extra one, which the hint then calls.
  EXPECT_EQ(told, "first ");
  Press<HintBooster>();
  EXPECT_EQ(told, "first extra ");
}

TEST_F(BoostersTest, AnEffectOverTheBoardKeepsToItsSize) {
  OpenRows({1, 1, 1, 2, 2, 2});
  GameplayBoosterMethods& methods = *Scene().GameplayBoosterMethods;
  EXPECT_EQ(methods.GetLastFrame(), -1);
  SkeletonView& effect = Instantiate(*Scene().TileMatchParticle);
  methods.ActiveAnimation = effect;
  Press<ShuffleBooster>();
  Press<HintBooster>();
  // The ratio must be set anew, not multiplied in, or two effects in a row would scale twice.
  EXPECT_FLOAT_EQ(effect.Place().LocalScale().x, Scene().TileGenerator->Ratio) << "however often it plays";
  EXPECT_FLOAT_EQ(GameplayBoosterMethods::GetAnimationDuration(effect), 0.4f);
  EXPECT_EQ(methods.GetLastFrame(), 12);
}

TEST_F(BoostersTest, ASlotThatIsOpenIsNotOfferedAgain) {
  SetStock(Type::PlusOne, 1);
  OpenRows({1, 1, 1, 2, 2, 2});
  const GameplayCollectionArea& tray = *Scene().TileCollectionArea;
  EXPECT_TRUE(tray.PlusOneImages[0]->IsActive());
  EXPECT_FALSE(tray.PlusOneImages[1]->IsActive());
  // The one in stock is used up here, yet the button must not turn to selling more: the badge
  // stays off and the button goes grey.
  Touch(Button<PlusOneBooster>(), "Button");
  EXPECT_TRUE(tray.PlusOneActivateParticle->IsPlaying());
  Play(1.5);
  Press<ShuffleBooster>();  // all buttons look at their stock anew
  EXPECT_FALSE(Button<PlusOneBooster>().PurchaseBadge->Owner().IsActive());
  EXPECT_TRUE(Button<PlusOneBooster>().GreyscaleEffectList[0]->IsEnabled());
}

TEST_F(BoostersTest, LeaveThoughAnAdStopsTheGamesTime) {
  OpenRows({1, 1, 1, 2, 2, 2});
  UndoBooster& booster = Button<UndoBooster>();
  ASSERT_EQ(booster.Place().LocalScale(), Vec3(1, 1, 1));
  // The game's clock all but stands still, so 0.4 seconds are enough for the 0.3 of the animation
  // only if it doesn't follow that clock.
  Time::SetScale(1e-7f);
  booster.AnimateBooster(0.3f, /*isQuit=*/true);
  Play(0.4);
  // The scale is static and would otherwise still hold after this test.
  Time::SetScale(1);
  EXPECT_EQ(booster.Place().LocalScale(), Vec3());
}

TEST_F(BoostersTest, HintCompletesWhatTheTrayHasBegun) {
  OpenRows({1, 1, 1, 2, 2, 2, 3, 3, 3});
  // The tray holds one 3 and two 1s. The first hint adds the last 1, the second the two missing
  // 3s.
  for (int face : {3, 1, 1}) TapFace(face);
  Press<HintBooster>();
  EXPECT_EQ(Tray(), Ids{3}) << "a pair comes before a single tile";
  Press<HintBooster>();
  EXPECT_EQ(Tray(), Ids{});
  Press<HintBooster>();  // a triple of the board
  EXPECT_TRUE(Scene().TilesInPlay().empty());
  EXPECT_EQ(Home.Visits, 1) << "and with it the level is won";
}

TEST_F(BoostersTest, ShuffleDealsThePlacesAnew) {
  Places places;
  for (int i = 0; i < 12; i++) places.push_back({i % 4 * 2, i / 4 * 2, 1});
  // Each tile of the upper layer lies over four lower ones: {1, 1} covers {0, 0}, {2, 0}, {0, 2}
  // and {2, 2}.
  for (int i = 0; i < 6; i++) places.push_back({i % 3 * 2 + 1, i / 3 * 2 + 1, 2});
  Open(Make({places}));
  // Sorted, so that two results are equal when they hold the same things, in whatever order the
  // scene lists its tiles.
  auto describe = [&](auto&& what) {
    std::vector<std::string> all;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) all.push_back(what(*tile));
    std::ranges::sort(all);
    return all;
  };
  auto place = [](const TileItem& tile) {
    const quillon::TileItemData& data = *tile.TileItemData;
    return JoinText(data.Layer, " ", data.GridData.X, " ", data.GridData.Y, " at ", tile.Place().Position().x);
  };
  auto both = [&](const TileItem& tile) { return place(tile) + JoinText(": ", tile.ItemId()); };
  auto face = [](const TileItem& tile) { return std::to_string(tile.ItemId()); };
  const auto places0 = describe(place), faces0 = describe(face), both0 = describe(both);

  Press<ShuffleBooster>();
  EXPECT_EQ(describe(place), places0);
  EXPECT_EQ(describe(face), faces0);
  EXPECT_NE(describe(both), both0);
  for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
    // The rule of covering is written out here: a higher layer, and no more than one cell apart
    // both ways. The locks must fit it after the shuffle too.
    const bool isCovered = std::ranges::any_of(Scene().TilesInPlay(), [&](const Ref<TileItem>& other) {
      const auto &above = *other->TileItemData, &below = *tile->TileItemData;
      return above.Layer > below.Layer && std::abs(above.GridData.X - below.GridData.X) <= 1 &&
             std::abs(above.GridData.Y - below.GridData.Y) <= 1;
    });
    EXPECT_EQ(tile->IsLocked, isCovered) << place(*tile);
  }
}

TEST_F(BoostersTest, TheExtraSlotOpensOnce) {
  OpenRows({1, 1, 1, 2, 2, 2});
  const int stock = Stock(Type::PlusOne);
  Press<PlusOneBooster>();
  EXPECT_TRUE(Scene().IsPlusOneActive());
  Press<PlusOneBooster>();
  EXPECT_EQ(Stock(Type::PlusOne), stock - 1);
}

TEST_F(BoostersTest, TheTrayShowsTheSlotsThatItHas) {
  VeskLevelConfig::GetLevelConfig()->SaveEnabled = false;
  OpenRows({1, 1, 1, 2, 2, 2});
  const GameplayCollectionArea& tray = *Scene().TileCollectionArea;
  Touch(Button<PlusOneBooster>(), "Button");
  Play(0.25);
  EXPECT_TRUE(tray.PlusOneDeactive->IsActive()) << "the closed slot is seen to shrink";
  EXPECT_LT(tray.PlusOneDeactive->Place().LocalScale().x, 1);
  Play(2);
  EXPECT_TRUE(tray.PlusOneActive->IsActive());

  Leave();
  OpenRows({1, 1, 1, 2, 2, 2});
  // The tray from before is looked at again, so it outlives the level, and opening the next must
  // close its extra slot.
  EXPECT_EQ(tray.GetCollectionCapacityWithBooster(), 7);
  EXPECT_TRUE(tray.PlusOneDeactive->IsActive());
  EXPECT_FALSE(tray.PlusOneActive->IsActive());
}

TEST_F(BoostersTest, ASlotThatIsOpenForATimeCostsNothing) {
  Player->TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedPlusOne, 60'000, "test");
  OpenRows({1, 1, 1, 2, 2, 2});
  ASSERT_TRUE(Scene().IsPlusOneActive());
  const int stock = Stock(Type::PlusOne), coins = Coins();
  Press<PlusOneBooster>();
  EXPECT_EQ(Stock(Type::PlusOne), stock);
  EXPECT_EQ(Coins(), coins);
}

TEST_F(BoostersTest, AHintOnTheLastTripleKeepsInputUntilTheWin) {
  OpenRows({1, 1, 1});
  Heard<FirebaseEvents::LevelWin> wins;
  Touch(Button<HintBooster>(), "Button");
  // The limit of 200 frames ends the loop should no win come. Input must be off in each frame up
  // to it, or a tap could get between the hint and the win.
  for (int frame = 0; frame < 200 && wins.Events.empty(); frame++) {
    ASSERT_FALSE(MorvelBase::IsInputActive()) << "in frame " << frame;
    Frame();
  }
  EXPECT_EQ(wins.Events.size(), 1u);
}

TEST_F(BoostersTest, TapsFindTheTilesAfterTheBannerHasGone) {
  Ids faces;
  for (int i = 0; i < 72; i++) faces.push_back(i % 4 + 1);
  OpenRows(faces);
  // So often that the rows cross the borders of the tree's leaves, wherever these lie.
  for (int i = 0; i < 3; i++) EventBus<CommonEvents::BannerDestroyed>::Raise({.BannerOffsetVector = {0, 0.5f, 0}});
  for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
    // The points come from the moved tiles, at a tenth and nine tenths of their height, so a tree
    // that kept the old places would miss some of them.
    const Rect box = tile->RestingBounds();
    for (float height : {0.1f, 0.9f}) {
      EXPECT_EQ(QuadTreeManager::FindTile(box.Low() + box.Size() * Vec2{0.5f, height}), tile.Get()) << tile->Key();
    }
  }
}

TEST_F(BoostersTest, AnEmptyStockIsFilledForCoins) {
  OpenRows({1, 1, 1, 2, 2, 2});
  SetStock(Type::Hint, 0);
  const int coins = Coins();
  Press<HintBooster>();
  EXPECT_EQ(Scene().TilesInPlay().size(), 3u) << "one tap buys one and uses it";
  EXPECT_EQ(Stock(Type::Hint), 0);
  EXPECT_EQ(Coins(), coins - 250);

  // Without coins only an ad helps, and there is none.
  Player->MainCurrencyEntity->ChangeCoin(-Coins(), {});
  Press<HintBooster>();
  EXPECT_EQ(Scene().TilesInPlay().size(), 3u);
}

TEST_F(BoostersTest, WhatIsWithoutPriceOrGoodsIsNotOffered) {
  using Model = VeskGameplayBoosterItemModel;
  // Runs once without a price and once with nothing to buy, each time through a pointer to the
  // member that is set to 0.
  for (std::int32_t Model::* slip : {&Model::CoinPrice, &Model::DefaultPurchaseCount}) {
    const auto economy = VeskGeneralEconomyConfig::GetConfig();
    const auto shipped = economy->BoosterConfig.GameplayBoosterModels;
    for (Model& model : economy->BoosterConfig.GameplayBoosterModels) model.*slip = 0;
    OpenRows({1, 1, 1, 2, 2, 2});
    Press<HintBooster>();
    EXPECT_EQ(Scene().TilesInPlay().size(), 3u) << "what the player has is his to use";
    SetStock(Type::Hint, 0);
    Play(0.5);
    const int coins = Coins();
    Press<HintBooster>();
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Scene().TilesInPlay().size(), 3u);
    EXPECT_FALSE(Button<HintBooster>().PurchaseBadge->Owner().IsActive());
    // The config is shared, so without this the second round would start with both members at 0.
    economy->BoosterConfig.GameplayBoosterModels = shipped;
  }
}

TEST_F(BoostersTest, OneBoosterAtATime) {
  OpenRows({1, 1, 1, 2, 2, 2});
  TapFace(1);
  const int hints = Stock(Type::Hint), undos = Stock(Type::Undo);
  // Called directly, as the second call must come before any time has passed. The undo still runs
  // then, and the hint is refused without a cost.
  Button<UndoBooster>().ClickActionBooster();
  Button<HintBooster>().ClickActionBooster();
  Play(2.5);
  EXPECT_EQ(Stock(Type::Undo), undos - 1);
  EXPECT_EQ(Stock(Type::Hint), hints);
}

TEST_F(BoostersTest, APlayerMustHaveComeFarEnough) {
  Player->UserEntity->Level = 6;  // undo comes with level 4, the others later
  OpenRows({1, 1, 1, 2, 2, 2});
  const int hints = Stock(Type::Hint);
  Press<HintBooster>();
  EXPECT_EQ(Stock(Type::Hint), hints);
  EXPECT_TRUE(Button<HintBooster>().LockImage->IsActive());
  EXPECT_FALSE(Button<UndoBooster>().LockImage->IsActive());
  auto* warning = Button<HintBooster>().WarningText.Get();
  EXPECT_EQ(warning->Text->Content(), "UNLOCKS AT LEVEL 7");

  // One that the operators keep back has no level to tell.
  for (auto& model : VeskGeneralEconomyConfig::GetConfig()->BoosterConfig.GameplayBoosterModels)
    model.UnlockLevel = BoosterData::Never;
  Press<HintBooster>();
  EXPECT_EQ(warning->Text->Content(), "SOON");
}

/// A lost board gets up to five tiles back from the tray, and is shuffled.
TEST_F(BoostersTest, PlayingOnEmptiesTheTray) {
  // Up to five come back, from the end of the tray: of six the first stays, of three or none
  // nothing does. Six different faces make no triple on the way.
  for (int taken : {6, 3, 0}) {
    OpenRows({1, 2, 3, 4, 5, 6, 1, 2, 3, 4, 5, 6, 1, 2, 3, 4, 5, 6});
    for (int face = 1; face <= taken; face++) TapFace(face);
    Scene().GameplayBoosterMethods->PlayOn();
    Frame();
    EXPECT_FALSE(MorvelBase::IsInputActive());
    Play(3);
    EXPECT_TRUE(MorvelBase::IsInputActive());
    EXPECT_EQ(Tray(), taken == 6 ? Ids{1} : Ids{}) << taken;
    EXPECT_FALSE(*GameplayScene::IsShuffling);
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) EXPECT_FALSE(tile->IsLocked);
    // Leaves the level, so that the next round opens a new one.
    CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
    Play(2);
  }
}

}  // namespace
}  // namespace quillon
