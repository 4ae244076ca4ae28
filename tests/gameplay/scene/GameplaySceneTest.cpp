/*
 * Plays short levels through the gameplay scene and checks wins, losses, restarts, boards that are
 * left and taken up again, and how tiles move. A test lays out a board with Make, begins it with
 * Open, taps tiles by their faces and lets time pass with Play or Frame, then looks at the scene,
 * the player's records and the popups. The pauses between taps are part of a test, since a short
 * one leaves tiles in flight when the next tap comes. Leave and a second Open make a visit home.
 */
#include "SceneTest.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/records/CurrencyEntity.h"
#include "engine/draw/View.h"
#include "events/FirebaseEvents.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

// Chooses tiles by the face they show, so a test can steer towards a triple or keep clear of one,
// wherever the faces were dealt.
class GameplaySceneTest : public SceneTest {
 protected:
  /// Tiles side by side, none on another.
  static Places Flat(int count) {
    Places places;
    // Rows of eight in steps of two cells, as tiles closer than that on one layer would overlap:
    // tile 9 lies at column 9 % 8 * 2 = 2 and row 9 / 8 * 2 = 2.
    for (int i = 0; i < count; i++) places.push_back({i % 8 * 2, i / 8 * 2});
    return places;
  }

  /// One with which no three in the tray are alike.
  TileItem& FindWithoutTriple() const {
    // A face that is in the tray twice already is passed over, as a third would clear. With 1, 1,
    // 2 in the tray, a 1 is refused and a 2 is fine.
    const auto tile = std::ranges::find_if(Scene().TilesInPlay(), [&](const Ref<TileItem>& one) {
      return std::ranges::count(Faces(Scene().HeldTiles()), one->ItemId()) < 2;
    });
    if (tile == Scene().TilesInPlay().end()) throw std::logic_error("every tile makes a triple");
    return **tile;
  }
  void Take(std::initializer_list<std::int32_t> faces) {
    for (std::int32_t face : faces) {
      Tap(**std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId));
      Play(0.4);
    }
  }
  void TakeWithoutTriples(int count) {
    for (int i = 0; i < count; i++) {
      Tap(FindWithoutTriple());
      Play(0.4);
    }
  }
  /// Takes what is in the tray already, if it can.
  void Win() {
    for (int taps = 0; taps < 100 && !Scene().TilesInPlay().empty(); taps++) {
      const std::vector<std::int32_t> tray = Faces(Scene().HeldTiles());
      // Takes the tile whose face is in the tray most often, so pairs become triples before new
      // faces come in: with 1, 2, 2 held, a 2 goes before a 1. Among equals it is the first in
      // play.
      Tap(**std::ranges::max_element(Scene().TilesInPlay(), {}, [&](const Ref<TileItem>& tile) {
        return std::ranges::count(tray, tile->ItemId());
      }));
      Play(0.6);
    }
    Play(4);
  }

  static std::vector<std::int32_t> Faces(const TileList& tiles) {
    std::vector<std::int32_t> faces;
    for (const Ref<TileItem>& tile : tiles) faces.push_back(tile->ItemId());
    return faces;
  }
  /// Where each tile lies, and what it shows.
  static std::map<std::pair<int, int>, SpriteRef> Pictures(const TileList& tiles) {
    // Keyed by column and row without the layer, so it suits flat boards; of two tiles in one cell
    // on different layers the later would replace the other.
    std::map<std::pair<int, int>, SpriteRef> pictures;
    for (const Ref<TileItem>& tile : tiles) {
      const GridData& cell = tile->TileItemData->GridData;
      pictures[{cell.X, cell.Y}] = tile->TileImageNew->Face;
    }
    return pictures;
  }
};

TEST_F(GameplaySceneTest, AWinGivesWhatItIsWorth) {
  Heard<FirebaseEvents::LevelWin> wins;
  Player->UserEntity->CurrentLevelAttempts = 2;
  const std::int32_t coins = Player->MainCurrencyEntity->Coins;
  const auto level = Make({Flat(12)});
  level->LevelData->Type = LevelData::LevelType::Hard;
  Open(level);
  Win();
  EXPECT_EQ(Home.Visits, 1);
  EXPECT_EQ(*CombinedSceneController::CurrentScreen, GameScreenType::LevelWin);
  EXPECT_EQ(Player->UserEntity->Level, 2);
  EXPECT_EQ(Player->MainCurrencyEntity->Stars, 2);
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  EXPECT_EQ(Player->MainCurrencyEntity->Coins, coins + economy->GetLevelCoin(LevelData::LevelType::Hard));
  EXPECT_EQ(Player->MainCurrencyEntity->Likes, economy->FirstLevelLikeReward);
  ASSERT_EQ(wins.Events.size(), 1u);
  EXPECT_EQ(wins.Events[0].CurrentAttempts, 3);

  Open(level);  // the first one again
  Win();
  EXPECT_EQ(Player->UserEntity->Level, 2);
  EXPECT_EQ(Player->MainCurrencyEntity->Stars, 4);
}

TEST_F(GameplaySceneTest, TheLastTileWinsWhileItStillWaitsForRoom) {
  Open(Make({Flat(9)}, 3));
  std::int32_t won = 0;
  Take({1, 1, 2, 2, 3, 3});
  // Six tiles lie in the tray, so the 1 takes the seventh slot while the 2 and the 3 follow a
  // frame apart. The level must still be 1 before each tap and has to be 2 one frame after the
  // last.
  for (const std::int32_t face : {1, 2, 3}) {  // a full tray, and a quick finger
    EXPECT_EQ(Player->UserEntity->Level, 1);
    Tap(**std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId));
    Frame();
    won = Player->UserEntity->Level;
  }
  EXPECT_EQ(won, 2);
  Play(4);
  EXPECT_EQ(Home.Visits, 1);
  EXPECT_EQ(Player->UserEntity->Level, 2);
}

TEST_F(GameplaySceneTest, OnlyTheLastPhaseWinsTheLevel) {
  Open(Make({Flat(6), Flat(6)}, 2));
  Take({1, 1, 1, 2, 2, 2});
  EXPECT_EQ(Player->UserEntity->Level, 1);
  Play(0.5);
  WaitForStart();
  Take({1, 1, 1, 2, 2});
  EXPECT_EQ(Player->UserEntity->Level, 1);
  Take({2});
  EXPECT_EQ(Player->UserEntity->Level, 2);
}

TEST_F(GameplaySceneTest, AFullTrayLosesAndTheLevelCanBeTriedAgain) {
  Open(Make({Flat(24)}, 8));
  TakeWithoutTriples(6);
  EXPECT_FALSE(Scene().LevelPreFail());
  // Picked from the back, while TakeWithoutTriples searches from the front, so this one is left
  // for the eighth tap.
  const Ref<TileItem> late = Scene().TilesInPlay().back();
  TakeWithoutTriples(1);
  Tap(*late);
  Play(1);
  EXPECT_TRUE(Player->RewardMechanicController->LevelLost());
  EXPECT_FALSE(late->Collecting) << "a tap behind the last one is handed back";
  EXPECT_EQ(Scene().HeldTiles().size(), 7u);

  // Playing on gives five tiles back.
  PopupManager::Instance()->FindPopup<LevelFailPopup>()->PlayOnSeason();
  Play(3);
  EXPECT_EQ(Scene().HeldTiles().size(), 2u);
  EXPECT_EQ(Scene().TilesInPlay().size(), 22u);
  EXPECT_TRUE(MorvelBase::IsInputActive());
  TakeWithoutTriples(5);
  Play(1);

  // The replay is asked for twice, as by a nervous finger: one board is laid out.
  PopupManager::Instance()->FindPopup<LevelFailPopup>()->ClickActionReplay();
  EventBus<GameplayEvents::RestartLevel>::Raise({});
  Frame();
  WaitForStart();
  EXPECT_TRUE(Scene().HeldTiles().empty());
  EXPECT_EQ(Scene().TilesInPlay().size(), 24u);
  // Counts what the holder really shows, as a board laid out twice could leave tiles that
  // TilesInPlay doesn't list.
  int shown = 0;
  for (const Object* tile : Player->TileGenerator->TileHolder().Children()) shown += tile->IsActive();
  EXPECT_EQ(shown, 24);
  for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
    EXPECT_LT((tile->Place().Position() - tile->BoardPosition()).Length(), 1e-3f);
  }
  Win();
  EXPECT_EQ(Home.Visits, 1);
}

TEST_F(GameplaySceneTest, AQuickHandSeesAllTilesLandBeforeTheLevelIsLost) {
  Open(Make({Flat(24)}, 8));
  Take({1, 1, 2, 2});
  const TileList tiles = Scene().TilesInPlay();
  // The 1 and the 2 complete their triples, which leaves 4 + 9 - 6 = 7 tiles and a full tray. The
  // taps come 0.04 seconds apart, far sooner than the fifth of a second that a tile needs to land.
  for (const std::int32_t face : {1, 2, 3, 3, 4, 4, 5, 5, 6}) {
    Tap(**std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId));
    Play(0.04);
  }
  // Stops at the first frame in which the result is being dealt with, so that the flags below are
  // seen then and not after things have calmed down.
  for (int frames = 0; !Scene().ProcessingLevelResult() && frames < 100; frames++) Frame();
  EXPECT_TRUE(Player->RewardMechanicController->LevelLost());
  for (const Ref<TileItem>& tile : tiles) EXPECT_FALSE(tile->Collecting || tile->PreMatching) << tile->Key();
}

TEST_F(GameplaySceneTest, ATapThatWaitsForRoomAlsoWaitsForAShuffle) {
  Open(Make({Flat(24)}, 8));
  Player->BoosterEntity->ChangeGameplayBooster(GameplayBoosterType::Shuffle, 1, {});
  Take({1, 1, 2, 3, 4, 5});
  // The third 1 takes the seventh slot, and the 6 has to wait until the 1s have gone. The shuffle
  // falls in between, and in the end the 6 must be in the tray all the same.
  for (std::int32_t face : {1, 6}) Tap(**std::ranges::find(Scene().TilesInPlay(), face, &TileItem::ItemId));
  Play(0.1);
  EventBus<GameplayEvents::GameplayBoosterUsed>::Raise({.GameplayBoosterType = GameplayBoosterType::Shuffle});
  Settle();
  EXPECT_FALSE(*GameplayScene::IsShuffling) << "no tile would ever hear again that it is free";
  EXPECT_EQ(Faces(Scene().HeldTiles()), std::vector({2, 3, 4, 5, 6}));
}

TEST_F(GameplaySceneTest, ATileTappedOnTheWayHomeLosesNothing) {
  Open(Make({Flat(24)}, 8));
  TakeWithoutTriples(6);
  Tap(FindWithoutTriple());  // with one finger, while another is on the way back
  Leave();
  EXPECT_FALSE(Player->RewardMechanicController->LevelLost());
  EXPECT_FALSE(PopupManager::IsAnyPopupActive());
}

TEST_F(GameplaySceneTest, ALevelThatWasLeftBeginsAnew) {
  const auto level = Make({Flat(24)}, 8);
  Open(level);
  const auto dealt = Pictures(Scene().TilesInPlay());
  TakeWithoutTriples(3);
  Leave();
  Open(level);
  EXPECT_EQ(Scene().TilesInPlay().size(), 24u);
  // All 24 tiles are back, the three from the tray too, and the faces must be dealt differently
  // from the first time.
  EXPECT_NE(Pictures(Scene().TilesInPlay()), dealt);
  EXPECT_EQ(Scene().ProgressPercentage(), 0);
}

TEST_F(GameplaySceneTest, AKeptBoardOutlivesTheDesignOfItsLevel) {
  KeepBoards();
  Open(Make({Flat(30)}, 8));
  TakeWithoutTriples(3);
  const auto board = Pictures(Scene().TilesInPlay());
  Leave();
  Open(Make({Flat(12)}, 8));
  // The 27 tiles that were left come back, not the twelve of the new design. Though they are more
  // than the design has, progress is expected at 0.
  EXPECT_EQ(Pictures(Scene().TilesInPlay()), board);
  EXPECT_EQ(Scene().ProgressPercentage(), 0);
}

TEST_F(GameplaySceneTest, ABoardThatIsKeptComesBackAsItWas) {
  KeepBoards();
  const auto level = Make({Flat(30)}, 8);
  Open(level);
  const auto places = Pictures(Scene().TilesInPlay());
  for (int i = 0; i < 3; i++) {
    Tap(**std::ranges::find(Scene().TilesInPlay(), 1, [](const Ref<TileItem>& tile) { return tile->ItemId(); }));
    Play(0.1);
  }
  Play(1);
  TakeWithoutTriples(3);
  const std::vector<std::int32_t> tray = Faces(Scene().HeldTiles());
  const auto board = Pictures(Scene().TilesInPlay());
  Leave();
  Open(level);
  EXPECT_EQ(Faces(Scene().HeldTiles()), tray);
  EXPECT_EQ(Pictures(Scene().TilesInPlay()), board);
  // Three tiles cleared and three held make 6 / 30 = 0.2.
  EXPECT_FLOAT_EQ(Scene().ProgressPercentage(), 0.2f);  // with what is in the tray
  const auto move = Scene().TryPeekValidLastMove();
  ASSERT_TRUE(move);
  EXPECT_LT((move->Tile->TileInitialPosition - move->Tile->BoardPosition()).Length(), 1e-3f);

  // Again from the start: all of it is there, and in view.
  EventBus<GameplayEvents::RestartLevel>::Raise({});
  Frame();
  WaitForStart();
  EXPECT_EQ(Scene().TilesInPlay().size(), places.size());
  for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
    // Being listed isn't enough: the place must lie within the window, and a search there must
    // lead back to this very tile, or a tap would miss it.
    EXPECT_TRUE(View::Visible().Contains(tile->TileInitialPosition.Flat()));
    EXPECT_EQ(QuadTreeManager::FindTile(tile->TileInitialPosition.Flat()), tile.Get());
  }

  // The game was killed while the last tile flew into the tray: there is nothing to go on with.
  TakeWithoutTriples(6);
  Tap(FindWithoutTriple());
  Frame();
  // Copied by value, as playing on changes the entity. Put back below with the loss undone, it
  // stands for a game that ended in this frame.
  const GameplayStateEntity::StateEntity killed = Player->GameplayStateEntity->GameplayState;
  Play(1);
  PopupManager::Instance()->FindPopup<LevelFailPopup>()->ClickActionHome();
  Play(2);
  Player->GameplayStateEntity->GameplayState = killed;
  Player->RewardMechanicController->SetLevelLost(false);
  Open(level);
  Play(1);
  EXPECT_EQ(Scene().HeldTiles().size(), 7u);
  EXPECT_TRUE(Player->RewardMechanicController->LevelLost());
}

TEST_F(GameplaySceneTest, EveryBoardThatIsKeptCanBePlayedOn) {
  KeepBoards();
  const GameplayStateEntity::StateEntity& kept = Player->GameplayStateEntity->GameplayState;
  Open(Make({Flat(24)}, 8));
  Take({1, 2, 3, 4, 5, 6});
  EventBus<GameplayEvents::GameplayBoosterUsed>::Raise({.GameplayBoosterType = GameplayBoosterType::Hint});
  Play(0.3);
  EXPECT_GT(Scene().HeldTiles().size(), 6u);
  // The hint adds two tiles to one of the six. The scene still holds them while they clear, but
  // what is kept counts the triple as gone already: 6 - 1 = 5.
  EXPECT_EQ(kept.HeldTileList->size(), 5u) << "with a half of the hint's tiles the tray would be full";

  // The last triples clear at the same time.
  Settle();
  // Chooses as Win does but waits a single frame after each tap, so the board empties while
  // triples are still clearing.
  while (!Scene().TilesInPlay().empty()) {
    const std::vector<std::int32_t> tray = Faces(Scene().HeldTiles());
    Tap(**std::ranges::max_element(Scene().TilesInPlay(), {}, [&](const Ref<TileItem>& tile) {
      return std::ranges::count(tray, tile->ItemId());
    }));
    Frame();
  }
  while (!Player->RewardMechanicController->LevelWon()) {
    // Until the win is recorded there must be tiles in what is kept, or a game that ended here
    // would come back to an empty board.
    EXPECT_GT(kept.StateData->GetTotalTileDataCount(), 0);
    Frame();
  }
}

TEST_F(GameplaySceneTest, AnExtraSlotStaysOpenOverARestart) {
  KeepBoards();
  const auto level = Make({Flat(24)}, 8);
  Open(level);
  Scene().TileCollectionArea->SetPlusOne(true);
  TakeWithoutTriples(7);
  Leave();
  Scene().TileCollectionArea->SetPlusOne(false);  // the next run knows nothing of it
  Open(level);
  Settle();
  EXPECT_TRUE(Scene().IsPlusOneActive());
  EXPECT_FALSE(Player->RewardMechanicController->LevelLost());
  // With the extra slot the tray takes eight, so seven tiles were no loss and this one is.
  TakeWithoutTriples(1);
  Settle();
  EXPECT_TRUE(Player->RewardMechanicController->LevelLost());
}

TEST_F(GameplaySceneTest, FitsAWindowThatBecomesNarrow) {
  Open(Make({Flat(24)}, 8));
  TakeWithoutTriples(2);
  View::SetScreen({400, 1280});
  Play(0.1);
  TakeWithoutTriples(2);
  Settle();
  for (const TileList* tiles : {&Scene().HeldTiles(), &Scene().TilesInPlay()}) {
    for (const Ref<TileItem>& tile : *tiles) {
      EXPECT_TRUE(View::Visible().Contains(tile->Place().Position().Flat()));
    }
  }
  // Two tiles were taken before the window changed and two after it; the first and the last in the
  // tray must have one size.
  EXPECT_FLOAT_EQ(Scene().HeldTiles().front()->Place().LocalScale().x,
                  Scene().HeldTiles().back()->Place().LocalScale().x);
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

/// From the top of a small board. Were it slower, quick players would wait for it.
TEST_F(GameplaySceneTest, ATileHopsIntoTheTrayInAFifthOfASecond) {
  Open(Make({Flat(24)}, 8));
  const TileList tiles = Scene().TilesInPlay();
  const Ref<TileItem> tile =
      *std::ranges::max_element(tiles, {}, [](const Ref<TileItem>& one) { return one->TileInitialPosition.y; });
  Tap(*tile);
  // The clock starts with the tap. Should the tile not reach its slot, the loop gives up after two
  // seconds and the check fails.
  const double start = Time::Now();
  while (tile->Place().Position() != tile->AnimationHolder->Slot && Time::Now() < start + 2) Frame();
  EXPECT_NEAR(Time::Now() - start, 0.2, 0.05);
}

TEST_F(GameplaySceneTest, AFingerThatIsLiftedElsewhereLetsGo) {
  Open(Make({Flat(24)}, 8));
  const Ref<TileItem> tile = Scene().TilesInPlay().front();
  Scene().GamePlayInput(tile->TileInitialPosition.Flat(), GameplayScene::Touch::Press, 1);
  Play(0.3);
  EXPECT_NE(tile->Place().Position(), tile->TileInitialPosition) << "it sways";
  // The same finger goes up away from the tile, which counts as no tap: the tile returns exactly
  // to its place.
  Scene().GamePlayInput({0, 100}, GameplayScene::Touch::Release, 1);
  Play(0.3);
  EXPECT_EQ(tile->Place().Position(), tile->TileInitialPosition);
  EXPECT_TRUE(Scene().HeldTiles().empty());
}

}  // namespace
}  // namespace quillon
