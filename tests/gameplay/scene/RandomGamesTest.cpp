#include <functional>
#include <set>

#include "SceneTest.h"
#include "engine/draw/SpriteRenderer.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/hud/GameplaySettingsButton.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/rules/Board.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

/// Plays through the scene and through the rules at the same time. Tiles are known by their places in the level.
class RandomGamesTest : public SceneTest {
 protected:
  /// Numbers that don't come out in threes are worth a warning.
  void TearDown() override { EXPECT_EQ(Log.Errors(), std::vector<std::string>()); }

  enum class Kind { Plain, Scattered, WithJokers, WithBoundTiles };

  /// Piles of tiles, or some scattered all over the largest board. Jokers are what is left of a number that doesn't
  /// come out in threes; a shuffle leaves bound tiles where they are.
  std::shared_ptr<Level> Invent(int phaseCount, Kind kind) {
    std::vector<Places> phases;
    for (int i = 0; i < phaseCount; i++) {
      Places places;
      const int count = 3 * Dice.Int(2, 9) + (kind == Kind::WithJokers ? Dice.Int(1, 3) : 0);
      while (int(places.size()) < count) {
        const bool isScattered = kind == Kind::Scattered;
        BoardLayout::Place place{Dice.Int(0, isScattered ? 23 : 10), Dice.Int(0, isScattered ? 29 : 8), Dice.Int(1, 4)};
        if (kind == Kind::WithBoundTiles && Dice.Int(0, 4) == 0) place.Type = TileType::TetheredTile;
        const bool isFree = std::ranges::none_of(places, [&](const BoardLayout::Place& other) {
          return other.Layer == place.Layer && std::abs(other.X - place.X) < 2 && std::abs(other.Y - place.Y) < 2;
        });
        if (isFree) places.push_back(place);
      }
      phases.push_back(places);
    }
    return Make(phases, Dice.Int(2, 8));
  }

  /// Takes up the phase that has begun.
  void Follow() {
    const PhaseData& phase = *(*GameSceneController::CurrentLevelData)->GetCurrentPhaseData();
    Tiles.clear();
    std::vector<std::int32_t> ids;
    for (const LayerData& layer : phase.Layers) {
      for (const auto& record : layer.TileItems) {
        Tiles.push_back(*std::ranges::find(Scene().TilesInPlay(), record,
                                           [](const Ref<TileItem>& tile) { return tile->TileItemData; }));
        ids.push_back(record->ItemId);
      }
    }
    Rules.emplace(std::make_shared<BoardLayout>(phase), ids);
  }

  /// The numbers of the tiles in the tray that will stay.
  std::vector<std::uint16_t> Tray() const {
    std::vector<std::uint16_t> tray;
    for (const Ref<TileItem>& held : Scene().HeldTiles()) {
      if (!held->PreMatching && !held->Matching)
        tray.push_back(std::uint16_t(std::ranges::find(Tiles, held) - Tiles.begin()));
    }
    return tray;
  }
  void Compare() const {
    ASSERT_EQ(Tray(), std::vector(Rules->Tray().begin(), Rules->Tray().end()));
    ASSERT_EQ(Scene().TilesInPlay().size(), std::size_t(Rules->TilesLeft()));
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
      const int number = int(std::ranges::find(Tiles, tile) - Tiles.begin());
      ASSERT_TRUE(Rules->IsOnBoard(number));
      ASSERT_EQ(!tile->IsLocked, Rules->IsFree(number));
      const BoardLayout::Place& place = Rules->Place(number);
      ASSERT_TRUE(tile->TileItemData->GridData.IsSameGrid(place.X, place.Y));
      ASSERT_EQ(tile->TileItemData->Layer, place.Layer);
    }
  }

  /// One phase after another, as long as they are won, and home again.
  void PlayLevel(int phases, Kind kind, const std::function<void()>& playPhase) {
    Played = Invent(phases, kind);
    Open(Played);
    for (int phase = 1; phase <= phases; phase++) {
      Follow();
      ASSERT_NO_FATAL_FAILURE(playPhase());
      if (Rules->Result() != ResultType::Win) break;
      if (phase < phases) {
        for (int i = 0; i < 100 && *GameplayScene::IsStarted; i++) Frame(0.03);
        WaitForStart();
      }
    }
    Finish();
  }

  /// Taps at random, quickly or not, until the phase is over.
  void PlayPhase() {
    while (Rules->Result() == ResultType::None && !HasFatalFailure()) {
      for (int taps = Dice.Int(1, 4); taps > 0; taps--) TapSomewhere();
      for (int i = Dice.Int(1, 12); i > 0 || IsAnyWaiting(); i--) Frame(0.03);
      if (Rules->TilesLeft() > 0) Compare();
      if (Dice.Int(0, 15) == 0 && Rules->Result() == ResultType::None) ExpectTilesInTheirSlots();
    }
  }
  /// Once nothing moves any more, so the player sees which he can take.
  void ExpectFreeTilesToBeBright() const {
    for (const Ref<TileItem>& tile : Scene().TilesInPlay())
      ASSERT_EQ(tile->TileImageNew->Tint, tile->IsLocked ? TileItem::TileMaskColor : White);
  }
  void ExpectTilesInTheirSlots() {
    auto isLeaving = [](const Ref<TileItem>& tile) { return tile->PreMatching || tile->Matching; };
    for (int i = 0; i < 100 && std::ranges::any_of(Scene().HeldTiles(), isLeaving); i++) Frame(0.03);
    Play(1);
    ASSERT_NO_FATAL_FAILURE(ExpectFreeTilesToBeBright());
    const TileList& tray = Scene().HeldTiles();
    ASSERT_EQ(tray.size(), Rules->Tray().size());
    for (std::size_t i = 0; i < tray.size(); i++) {
      const Vec3 place = tray[i]->Place().Position(), slot = Scene().TileCollectionArea->GetCollectionPosition(i);
      ASSERT_LT((place - slot).Flat().Length(), 0.01f) << i << " of " << tray.size();
      // Where little room is left, they beat by up to 0.025.
      ASSERT_NEAR(tray[i]->Place().LocalScale().x, TileItem::CollectedScale(), 0.03f) << i << " of " << tray.size();
    }
  }
  void TapSomewhere() {
    const Ref<TileItem> aim = Tiles[std::size_t(Dice.Int(0, int(Tiles.size())))];
    if (!std::ranges::count(Scene().TilesInPlay(), aim)) return;
    // Of a tile that is covered, one may reach the one above it.
    const TileItem* tile = QuadTreeManager::FindTile(aim->TileInitialPosition.Flat());
    const int number = int(std::ranges::find(Tiles, tile, &Ref<TileItem>::Get) - Tiles.begin());
    if (tile->IsLocked && Rules->IsFree(number)) return;  // the one above it has yet to leave
    Rules->Take(number);
    Tap(*aim);
  }
  /// A tap was accepted and has yet to be carried out.
  bool IsAnyWaiting() const {
    return std::ranges::any_of(Scene().TilesInPlay(), [](const Ref<TileItem>& tile) { return tile->Collecting; });
  }

  /// A tile that stays in the tray has yet to land there.
  static bool IsOnItsWay(const Ref<TileItem>& tile) {
    return !tile->Matching && !tile->PreMatching && (tile->Collecting || tile->AnimationHolder->Animating);
  }

  /// The rules draw the same chances as the scene will.
  void UseBooster(GameplayBoosterType type) {
    // A hint passes over tiles that still fly. Three that are about to clear needn't have gone.
    while (type == GameplayBoosterType::Hint && std::ranges::any_of(Scene().HeldTiles(), IsOnItsWay)) Frame(0.03);
    Random chance = Scene().RulesRandom();
    if (type == GameplayBoosterType::Undo) Rules->Undo();
    if (type == GameplayBoosterType::Hint) Rules->Hint(chance);
    if (type == GameplayBoosterType::Shuffle) Rules->Shuffle(chance);
    if (type == GameplayBoosterType::PlusOne) Rules->OpenExtraSlot();
    EventBus<GameplayEvents::GameplayBoosterUsed>::Raise({.GameplayBoosterType = type});
    Settle();
  }
  /// Goes home at any moment, and finds all of it again.
  void LeaveAndReturn() {
    Leave();
    Open(Played);
    Play(1);
    Visits++;
    Tiles.assign(Tiles.size(), nullptr);
    std::vector<std::uint16_t> listed;
    for (const Ref<TileItem>& tile : Player->TileGenerator->GetTileItemsOfCurrentPhase()) {
      const TileItemData& data = *tile->TileItemData;
      for (int number = 0; number < std::ssize(Tiles); number++) {
        const BoardLayout::Place& place = Rules->Place(number);
        const bool isHere = Rules->IsOnBoard(number) && place.Layer == data.Layer;
        if (isHere && data.GridData.IsSameGrid(place.X, place.Y)) listed.push_back(std::uint16_t(number));
      }
      ASSERT_EQ(Rules->ItemId(listed.back()), data.ItemId);
      Tiles[listed.back()] = tile;
    }
    const TileList& tray = Scene().HeldTiles();
    ASSERT_EQ(tray.size(), Rules->Tray().size());
    for (std::size_t i = 0; i < tray.size(); i++) Tiles[Rules->Tray()[i]] = tray[i];
    Rules->TakeUpAgain(listed);
  }
  void ExpectTilesInReach() const {
    ASSERT_NO_FATAL_FAILURE(ExpectFreeTilesToBeBright());
    const SpriteRenderer& tray = *Scene().TileCollectionArea->Renderer;
    const float rim = (tray.Place().World() * tray.LocalBounds().High()).y;
    const float bar = Scene().Owner().GetInChildren<GameplaySettingsButton>()->Place().WorldCorners()[0].y;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
      ASSERT_LT((tile->Place().Position() - tile->BoardPosition()).Length(), 0.01f);
      ASSERT_GT(tile->RestingBounds().Low().y, rim);
      ASSERT_LT(tile->RestingBounds().High().y, bar);
      ASSERT_TRUE(QuadTreeManager::FindTile(tile->TileInitialPosition.Flat()));
    }
  }

  /// Taps and boosters in turn, and on after a loss, but not for ever.
  void PlayPhaseWithBoosters(bool mayLeave) {
    using Type = GameplayBoosterType;
    for (int playOns = 0; Rules->Result() != ResultType::Win;) {
      if (Rules->Result() != ResultType::None) {
        if (playOns++ == 2) break;
        ASSERT_NO_FATAL_FAILURE(PlayOn());
      } else if (mayLeave && Dice.Int(0, 8) == 0) {
        ASSERT_NO_FATAL_FAILURE(LeaveAndReturn());
      } else if (Dice.Int(0, 4) == 0) {
        UseBooster(std::array{Type::Undo, Type::Hint, Type::Shuffle, Type::PlusOne}[std::size_t(Dice.Int(0, 4))]);
        if (Rules->Result() == ResultType::None) ASSERT_NO_FATAL_FAILURE(ExpectTilesInReach());
      } else {
        TapSomewhere();
        while (IsAnyWaiting()) Frame(0.03);
      }
      if (Rules->Result() == ResultType::None) ASSERT_NO_FATAL_FAILURE(Compare());
    }
  }
  void PlayOn() {
    Settle();
    auto* popup = PopupManager::Instance()->FindPopup<LevelFailPopup>();
    ASSERT_TRUE(popup) << "the level isn't lost";
    Random chance = Scene().RulesRandom();
    Rules->PlayOn(chance);
    Rescues++;
    popup->PlayOnSeason();
    Play(3);
  }

  /// Goes home from a level that is over, which the game takes for won or lost as the rules do.
  void Finish() {
    const bool isWon = Rules->Result() == ResultType::Win;
    const RewardMechanicController& end = *Player->RewardMechanicController;
    auto isAsTheRulesSay = [&] { return end.LevelWon() == isWon && end.LevelLost() == !isWon; };
    for (int i = 0; i < 200 && !isAsTheRulesSay(); i++) Frame(0.03);
    ASSERT_TRUE(isAsTheRulesSay()) << "by the rules it is " << (isWon ? "won" : "lost");
    Play(1.5);
    if (!isWon) PopupManager::Instance()->FindPopup<LevelFailPopup>()->ClickActionHome();
    Play(2);
  }

  Random Dice{7};
  std::shared_ptr<Level> Played;
  TileList Tiles;
  std::optional<Board> Rules;
  int Rescues = 0;
  int Visits = 0;  ///< at home, in the middle of a level
};

TEST_F(RandomGamesTest, TheSceneKeepsToTheRules) {
  int wins = 0;
  for (int game = 0; game < 2000; game++) {
    SCOPED_TRACE(game);
    const int phases = game % 5 == 0 ? Dice.Int(2, 4) : 1;
    const Kind kind = game % 3 == 0 ? Kind::WithJokers : Kind::Plain;
    ASSERT_NO_FATAL_FAILURE(PlayLevel(phases, kind, [this] { PlayPhase(); }));
    wins += Rules->Result() == ResultType::Win;
    ASSERT_EQ(Home.Visits, game + 1);
  }
  EXPECT_GT(wins, 200);
}

TEST_F(RandomGamesTest, BoostersKeepToTheRulesAlsoOnBoardsThatWereLeft) {
  KeepBoards();
  using Type = GameplayBoosterType;
  for (Type type : {Type::Undo, Type::Hint, Type::Shuffle, Type::PlusOne}) {
    Player->BoosterEntity->ChangeGameplayBooster(type, 10000, {});
  }
  for (int game = 0; game < 300; game++) {
    SCOPED_TRACE(game);
    const Kind kind = std::array{Kind::WithBoundTiles, Kind::Plain, Kind::Scattered}[std::size_t(game % 3)];
    // The first phase tells how large a level is seen.
    const int phases = game % 5 == 0 && kind != Kind::Scattered ? Dice.Int(2, 4) : 1;
    // A board that is taken up again binds its tiles anew, and has one phase.
    const bool mayLeave = phases == 1 && kind != Kind::WithBoundTiles;
    ASSERT_NO_FATAL_FAILURE(PlayLevel(phases, kind, [&] { PlayPhaseWithBoosters(mayLeave); }));
    ASSERT_EQ(Home.Visits, game + 1 + Visits);
  }
  EXPECT_GT(Rescues, 50);
  EXPECT_GT(Visits, 50);
}

TEST_F(RandomGamesTest, WhoeverLeavesFindsTheBoardAgain) {
  KeepBoards();
  using Type = GameplayBoosterType;
  const std::array boosters{Type::Undo, Type::Revert, Type::Hint, Type::Shuffle, Type::PlusOne};
  for (Type type : boosters) Player->BoosterEntity->ChangeGameplayBooster(type, 10000, {});
  // The faces on the board with layer, cell and cover, and those in the tray that will stay.
  auto look = [this] {
    std::pair<std::set<std::array<int, 5>>, std::vector<int>> sight;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
      const GridData& cell = tile->TileItemData->GridData;
      sight.first.insert({tile->TileItemData->Layer, cell.X, cell.Y, tile->ItemId(), tile->IsLocked});
    }
    for (const Ref<TileItem>& tile : Scene().HeldTiles()) {
      if (!tile->PreMatching && !tile->Matching) sight.second.push_back(tile->ItemId());
    }
    return sight;
  };

  int visits = 0;
  for (int game = 0; game < 60; game++) {
    SCOPED_TRACE(game);
    const auto level = Invent(1, Kind::Plain);
    Open(level);
    while (MorvelBase::IsInputActive() && !Scene().LevelPreFail()) {
      if (Dice.Int(0, 4) == 0) {
        EventBus<GameplayEvents::GameplayBoosterUsed>::Raise({.GameplayBoosterType = boosters[Dice.Int(0, 5)]});
        Play(2);
      } else if (Dice.Int(0, 4) > 0) {
        Tap(*Scene().TilesInPlay()[std::size_t(Dice.Int(0, int(Scene().TilesInPlay().size())))]);
        Play(Dice.Int(0, 2) * 0.5 + 0.04);  // three alike may have yet to clear
      } else {
        const auto left = look();
        Leave();
        Open(level);
        Play(1);
        ASSERT_EQ(look(), left);
        visits++;
      }
    }
    Play(5);
    if (auto* popup = PopupManager::Instance()->FindPopup<LevelFailPopup>()) popup->ClickActionHome();
    Play(2);
    ASSERT_TRUE(MorvelBase::IsMeta());
  }
  EXPECT_GT(visits, 100);
}

}  // namespace
}  // namespace quillon
