/*
 * Checks the rules without a scene: which tiles cover others, what taking a tile does to the tray,
 * when a level is won or lost, undo, hint and shuffle, and how faces are chosen and dealt. Many
 * boards are written as letters in a row, so a tile's index is its position in the string, and the
 * tray is read back as letters too. Faces go from unlocked sets through drawing and sorting to the
 * deal onto the tiles. Each Random has a fixed seed, so a run can be repeated.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <string_view>

#include "engine/core/Log.h"
#include "gameplay/level/LevelFaces.h"
#include "gameplay/rules/Board.h"
#include "gameplay/rules/Faces.h"
#include "gameplay/rules/TrayRules.h"

namespace quillon {
namespace {

using Ids = std::vector<std::int32_t>;
using Places = std::vector<BoardLayout::Place>;

/// Faces by letters; "J" is the joker.
Ids Faces(std::string_view letters) {
  Ids ids;
  // A becomes 1 and B becomes 2. No letter gives 0, which the deal at the end takes for a tile
  // without a face.
  for (char letter : letters) ids.push_back(letter == 'J' ? Joker : letter - 'A' + 1);
  return ids;
}

/// A board of tiles that lie apart, in one row.
Board Row(std::string_view letters) {
  Places places;
  // Two steps apart none covers another, so the tiles can be taken in any order.
  for (std::size_t i = 0; i < letters.size(); i++) places.push_back({std::int32_t(i) * 2, 0});
  return Board(std::make_shared<BoardLayout>(places), Faces(letters));
}

/// Three layers: each tile of the middle one covers two below, and the one on top covers all of the middle.
const Places Pyramid = {{0, 2}, {2, 2}, {4, 2}, {1, 2, 2}, {3, 2, 2}, {2, 2, 3}};

// The tray from left to right, in the same letters that Faces reads.
std::string Tray(const Board& board) {
  std::string letters;
  for (int tile : board.Tray()) letters += board.ItemId(tile) == Joker ? 'J' : char('A' + board.ItemId(tile) - 1);
  return letters;
}

TEST(Board, OnlyTilesOfHigherLayersWithinHalfATileCover) {
  const BoardLayout::Place tile{4, 4, 2};
  // One step aside still overlaps, as 5, 3 does with 4, 4, and it needn't be the very next layer.
  // Two steps aside the tiles merely touch. The same layer or a lower one never covers.
  for (auto [x, y, layer, covers] : {std::tuple(5, 3, 3, true),
                                     {3, 5, 4, true},
                                     {6, 4, 3, false},
                                     {4, 2, 3, false},
                                     {4, 4, 2, false},
                                     {4, 4, 1, false}}) {
    EXPECT_EQ(Covers({x, y, layer}, tile), covers) << x << ' ' << y << ' ' << layer;
  }
}

TEST(Board, ATileIsFreeOnceNothingLiesOnIt) {
  Board board(std::make_shared<BoardLayout>(Pyramid), Faces("ABCDEF"));
  // Tiles 0 to 2 lie at the bottom, 3 and 4 in the middle and 5 on top. Tile 3 can't go before 5,
  // and a refused tile leaves the board as it was.
  EXPECT_FALSE(board.Take(3));
  EXPECT_TRUE(board.Take(5) && board.Take(3));
  EXPECT_TRUE(board.IsFree(0));
  EXPECT_FALSE(board.IsFree(1));  // the other one still covers it
  EXPECT_TRUE(board.Take(4) && board.IsFree(1) && board.IsFree(2));

  // Undo goes backwards: 4 and 3 return and cover the bottom again, then 5 returns. After that
  // nothing is left to undo, so the last call gives false.
  EXPECT_TRUE(board.Undo() && board.Undo());
  EXPECT_FALSE(board.IsFree(0) || board.IsFree(1) || board.IsFree(2));
  EXPECT_TRUE(board.Undo() && board.IsFree(5));
  EXPECT_FALSE(board.IsFree(3) || board.Undo());
}

TEST(Board, CollectedTilesJoinTheirKindAndThreeClear) {
  // What lies in the tray after all tiles but the last ones, which stay on the board, were taken in their order.
  for (auto [taken, left, tray, remaining] : {
           // In order: tiles taken, tiles left on the board, the tray, and how many remain. Here
           // the second A lies beside the first, B and C follow, and the last A completes three
           // that leave, so BC stays.
           std::tuple("AABCA", "", "BC", 0),
           {"ABA", "", "AAB", 0},
           {"ABC", "", "ABC", 0},
           {"AJA", "AB", "", 1},  // the joker stands for an A, so one on the board goes too
           {"JAB", "", "JAB", 0},
           {"BBJ", "BC", "", 1},
           {"JJJ", "CB", "", 1},  // any tile goes, the first to reach
           {"JBBA", "BC", "A", 1},
           {"ABBCCJ", "BCD", "ACC", 2},  // the leftmost pair
       }) {
    Board board = Row(std::string(taken) + left);
    // The zero that closes the string ends the loop, so the tiles of the second string are never
    // tapped.
    for (int tile = 0; taken[tile]; tile++) EXPECT_TRUE(board.Take(tile));
    EXPECT_EQ(Tray(board), tray) << taken;
    EXPECT_EQ(board.TilesLeft(), remaining) << taken;
  }
  // Two jokers and one tile don't match, two tiles of a kind take both jokers, and only three leave.
  const auto triple = FindTriple(Faces("JJAA"), 1);
  ASSERT_TRUE(triple);
  EXPECT_EQ(triple->Places, (std::array<std::size_t, 3>{0, 1, 2}));
  EXPECT_EQ(triple->Spare, 1);
  EXPECT_FALSE(FindTriple(Faces("JJA"), 1));
}

TEST(Board, AFullTrayLosesUnlessTheBoardIsEmpty) {
  auto play = [](std::string_view letters, int taps) {
    Board board = Row(letters);
    for (int tile = 0; tile < taps; tile++) EXPECT_TRUE(board.Take(tile));
    return board;
  };
  // Six taps leave six tiles and one free slot, and the seventh, F, fills the tray. In the third
  // case the seventh tap is the third A, which clears instead and leaves BCDE. In the last one the
  // tray is full as well, but the empty board makes it a win.
  EXPECT_EQ(play("AABCDEFAG", 6).Result(), ResultType::None);
  EXPECT_EQ(play("AABCDEFAG", 7).Result(), ResultType::CapacityExceed);
  EXPECT_EQ(play("AABCDEAG", 7).Result(), ResultType::None);
  EXPECT_EQ(play("ABCDEFG", 7).Result(), ResultType::Win);

  Board board = play("ABCDEFGHI", 7);
  Random random(1);
  // A lost board refuses everything until PlayOn.
  EXPECT_FALSE(board.Take(7) || board.Undo() || board.Hint(random));
  board.PlayOn(random);
  // Five of the seven held tiles go back: two stay in the tray, and the two on the board become
  // seven.
  EXPECT_EQ(Tray(board), "AB");
  EXPECT_EQ(board.TilesLeft(), 7);
  EXPECT_EQ(board.Result(), ResultType::None);

  board = play("ABCDEFGHI", 6);
  board.OpenExtraSlot();
  // With the extra slot the seventh tile no longer fills the tray, so the level isn't lost.
  EXPECT_TRUE(board.Take(6));
  EXPECT_EQ(board.Result(), ResultType::None);
}

TEST(Board, UndoSkipsTilesThatCleared) {
  Board board = Row("BAAACD");
  // B goes in, the three A clear, then C goes in.
  for (int tile = 0; tile < 5; tile++) board.Take(tile);
  EXPECT_EQ(Tray(board), "BC");
  // The first gives back C, the second passes over the cleared A and gives back B. With D that
  // makes three on the board.
  EXPECT_TRUE(board.Undo() && board.Undo());
  EXPECT_FALSE(board.Undo());
  EXPECT_EQ(board.TilesLeft(), 3);
}

TEST(Board, AHintCompletesWhatIsClosest) {
  Random random(1);
  auto hint = [&](std::string_view letters, int taps) {
    Board board = Row(letters);
    for (int tile = 0; tile < taps; tile++) board.Take(tile);
    EXPECT_TRUE(board.Hint(random));
    return Tray(board) + "," + std::to_string(board.TilesLeft());
  };
  // The tray holds A, B and B. B lacks just one tile and A two, so the hint takes B and leaves A,
  // with three on the board.
  EXPECT_EQ(hint("ABBABAC", 3), "A,3");
  // A and B both lack two, but the board has just one more B, so A it is.
  EXPECT_EQ(hint("ABACAB", 2), "B,2");
  EXPECT_EQ(hint("ABBB", 0), ",1");
  EXPECT_EQ(hint("ABCDEFAAB", 6), "BCDEF,1");  // goes through a tray that is all but full
  EXPECT_EQ(hint("JAAA", 2), ",0");            // the joker stands for the third, which goes too
  // Two of each kind and no joker can't make three, so there is nothing to hint at.
  EXPECT_FALSE(Row("AABB").Hint(random));

  Board covered(std::make_shared<BoardLayout>(Pyramid), Faces("AABBBA"));
  // With one A in the tray, the other two lie at the bottom under tiles of the middle layer. The
  // hint reaches them all the same.
  EXPECT_TRUE(covered.Take(5) && covered.Hint(random));
  EXPECT_EQ(Tray(covered), "");
  EXPECT_FALSE(covered.IsOnBoard(0) || covered.IsOnBoard(1));
}

TEST(Board, AShuffleDealsThePlacesOfAllButBoundTiles) {
  Places places = Pyramid;
  // This type binds the tile to its place, so it has to stay at column 1 through each shuffle.
  places[3].Type = TileType::MysteryTile;
  Board board(std::make_shared<BoardLayout>(places), Faces("ABCDEF"));
  board.Take(5);
  Random random(3);
  std::map<int, int> seen;
  for (int i = 0; i < 50; i++) {
    board.Shuffle(random);
    EXPECT_EQ(board.Place(3).X, 1);
    std::size_t free = 0;
    // Works out anew from the places which tiles are covered, since freedom that was kept from
    // before a shuffle would be out of date.
    for (int tile = 0; tile < 5; tile++) {
      bool isCovered = false;
      for (int other = 0; other < 5; other++) isCovered |= Covers(board.Place(other), board.Place(tile));
      EXPECT_EQ(board.IsFree(tile), !isCovered);
      free += !isCovered;
    }
    EXPECT_EQ(board.FreeTiles().size(), free);
    seen[board.Place(0).X * 10 + board.Place(0).Layer]++;
  }
  // Tile 0 can land on the places of 0, 1, 2 and 4: place 3 is bound, and tile 5 has left the
  // board. Fifty shuffles reach all four.
  EXPECT_EQ(seen.size(), 4u);
}

TEST(Faces, AreCountedByPhaseTilesAndDifficulty) {
  LevelCreateData level = LevelCreateData::Instantiate(1, 1, Ids{1});
  for (int i = 0; i < 9; i++) {
    auto tile = std::make_shared<TileItemData>();
    tile->Phase = tile->Layer = 1;
    level.AddTileItem(tile);
  }
  // Faces of the designer's own count towards the number asked for: 3 asked with 1 own leaves 2 to
  // draw. A negative difficulty takes faces away, as 4 with -1 gives 3, but 2 with -5 stays 2.
  // Nine tiles cut a wish for 10 down to 4, and asking for 0 still gives one.
  for (auto [asked, own, difficulty, count] : {std::tuple(3, 0, 0, 3),
                                               {3, 1, 0, 2},
                                               {4, 0, -1, 3},
                                               {4, 1, -4, 2},
                                               {10, 0, 0, 4},
                                               {1, 1, 0, 0},
                                               {0, 0, 0, 1},
                                               {2, 0, -5, 2}}) {
    level.TotalItemCounts = {asked};
    EXPECT_EQ(CountFaces(level, own, difficulty), count) << asked << ' ' << own << ' ' << difficulty;
  }
  level.TotalItemCounts = {};
  // No entry for the phase counts like 0 asked for.
  EXPECT_EQ(CountFaces(level), 1);
}

TEST(Faces, AreDrawnFromTheSetsInTurnAndDealtSetBySet) {
  Random random(5);
  const std::vector<FaceSet> sets = {{7, {0, 1, 2}}, {8, {}}, {9, {4, 5, 6}}};
  const std::vector<ChosenFace> own = {{9, 1, 1}, {3, 0, 2}};
  // The sets take turns and the empty set 8 is passed over, so 7 and 9 give three faces each.
  // Picture 1 of set 9 belongs to an own face and isn't drawn.
  const auto drawn = DrawFaces(6, sets, own, random);
  Ids ids, pictures;
  for (const ChosenFace& face : SortFaces(drawn, own)) {
    ids.push_back(face.ItemId);
    pictures.push_back(face.SetId * 10 + face.SetIndex);
  }
  // Drawn faces are numbered from 1, but 1 and 2 belong to own faces, so those become 1001 and
  // 1002. Set 7 then has 1001, 3 and 5, set 9 has 1002, 4 and 6 followed by its own 1, and set 3
  // comes last with 2.
  EXPECT_EQ(ids, (Ids{1001, 3, 5, 1002, 4, 6, 1, 2}));
  std::ranges::sort(pictures);
  EXPECT_EQ(pictures, (Ids{30, 70, 71, 72, 91, 94, 95, 96}));

  LogCapture log;
  // Six pictures can't serve seven faces. The full number still comes back, with a warning.
  EXPECT_EQ(DrawFaces(7, sets, {}, random).size(), 7u);
  EXPECT_EQ(log.Warnings().size(), 1u);
}

TEST(Faces, ComeFromUnlockedSetsUnlessTheDesignerFixedThem) {
  const std::vector<Sprite> pictures(6);
  TileData catalogue;
  // Set and face each have a level from which they are open. Set 7 opens at 1, but its last face
  // at 5; set 8 opens at 9. Its last face shares a picture with face 1 of set 7.
  catalogue.TileSets = {{1, 7, {{1, &pictures[0]}, {1, &pictures[1]}, {5, &pictures[2]}}},
                        {9, 8, {{1, &pictures[3]}, {1, &pictures[4]}, {1, &pictures[1]}}}};
  // Number 1 stands for face 0 of set 8, number 2 for face 1 of set 7.
  catalogue.GuaranteedTileSetData = {{1, 8, 0}, {2, 7, 1}};
  auto unlocked = [&](std::int32_t level, std::span<const ChosenFace> own) {
    std::string text;
    for (const FaceSet& set : FindUnlockedFaces(catalogue, level, own)) {
      text += std::to_string(set.SetId) + ':';
      for (std::int32_t face : set.Faces) text += std::to_string(face);
      text += ' ';
    }
    return text;
  };
  EXPECT_EQ(unlocked(1, {}), "7:01 ");
  EXPECT_EQ(unlocked(9, {}), "7:012 8:012 ");

  // 3 isn't in the list, and a drawn face never looks like one of the designer's.
  const auto own = FindOwnFaces(catalogue, Ids{0, 1, 2, 1, 3});
  // 0 is no face and the second 1 adds nothing. The result follows the order of the sets, not of
  // the numbers.
  EXPECT_EQ(own, (std::vector<ChosenFace>{{7, 1, 2}, {8, 0, 1}}));
  // Set 8 is open at level 1 because an own face comes from it. Its face 0 is taken, and face 2
  // looks like the own face of set 7, so 1 is left.
  EXPECT_EQ(unlocked(1, own), "7:0 8:1 ");

  LevelCreateData level = LevelCreateData::Instantiate(1, 1, Ids{1});
  for (int i = 0; i < 9; i++) level.GetPhaseData(1)->Layers[0].AddTileItem(std::make_shared<TileItemData>());
  level.TotalItemCounts = {4};
  Random random(2);
  // Of the four faces asked for two are own, so two are drawn. Their numbers 1 and 2 are taken and
  // become 1001 and 1002.
  EXPECT_EQ(ChooseFaces(level, catalogue, own, 0, random),
            (std::vector<ChosenFace>{{7, 0, 1001}, {7, 1, 2}, {8, 1, 1002}, {8, 0, 1}}));

  catalogue.GuaranteedTileSetData.push_back({3, 6, 0});
  // Number 3 points to set 6, which the catalogue doesn't have. That voids the whole list, so even
  // 1 and 2, which were found before, give nothing.
  EXPECT_TRUE(FindOwnFaces(catalogue, Ids{1, 2}).empty());
}

TEST(Faces, AreReplacedWhenABoardComesBackInATileSetThatLacksThem) {
  const Sprite picture;
  TileData smaller;
  for (std::int32_t set = 0; set < 2; set++) {
    smaller.TileSets.push_back({1, set, {{1, &picture}, {1, &picture}}});
  }
  GameplayStateEntity::StateEntity saved;
  // Set, index and number. Each set has two faces here, so index 0 still fits, while 3 and 5 lie
  // outside and need another picture.
  saved.SavedSprites = {{0, 0, 1}, {0, 3, 2}, {1, 5, 3}};

  const std::vector<ChosenFace> faces = ReadLevelFaces(saved, smaller);
  ASSERT_EQ(faces.size(), 3u);
  // A face that still fits keeps its picture; the others may only get what is left.
  EXPECT_EQ(faces[0], (ChosenFace{0, 0, 1}));
  std::set<std::pair<std::int32_t, std::int32_t>> places;
  for (const ChosenFace& face : faces) {
    EXPECT_TRUE(PictureOf(smaller, face)) << "number " << face.ItemId;
    places.emplace(face.SetId, face.SetIndex);
  }
  EXPECT_EQ(places.size(), 3u) << "no two numbers look alike";
}

TEST(Faces, GoToThreeTilesAtATime) {
  Places places;
  for (std::int32_t i = 0; i < 6; i++) places.push_back({i * 2, 0});
  // The second layer lies exactly on the first, so tiles 6 to 11 are free and 0 to 5 are covered.
  for (std::int32_t i = 0; i < 6; i++) places.push_back({i * 2, 0, 2});
  const BoardLayout board(places);
  Random random(9);
  for (int i = 0; i < 100; i++) {
    Ids dealt(12);
    EXPECT_TRUE(DealFaces(board, dealt, Faces("ABC"), FirstTriple::Reachable, random));
    // Twelve tiles are four triples for three faces. They are dealt in turn, so the first face
    // gets the fourth triple as well: six of A, three of B and three of C.
    EXPECT_EQ(std::ranges::count(dealt, 1), 6);
    EXPECT_EQ(std::ranges::count(dealt, 2), 3);
    // The free tiles are those of the upper layer; three of the first four begin with the first face.
    EXPECT_GE(std::count(dealt.begin() + 6, dealt.begin() + 10, 1), 3);
  }

  LogCapture log;
  Ids dealt(12);
  // One tile has its face already, and the remaining eleven can't be split into threes. The deal
  // is refused with a warning, and all eleven stay at 0 instead of being half dealt.
  dealt[0] = 5;
  EXPECT_FALSE(DealFaces(board, dealt, Faces("ABC"), FirstTriple::Anywhere, random));
  EXPECT_EQ(std::ranges::count(dealt, 0), 11);
  EXPECT_EQ(log.Warnings().size(), 1u);
}

}  // namespace
}  // namespace quillon
