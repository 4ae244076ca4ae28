/*
 * Drives the level editor the way a designer would, with taps, keys, mouse and wheel, and judges
 * it by its status line, the open board and the files that it writes. The fixture starts a player
 * on a private asset folder and walks through the debug panel into the editor, so a test body
 * begins at the form that Open fills in. From there the usual path is Open, Click or Stroke, then
 * Save, after which Saved reads the bundle back from disk. Tiles reads
 * GameSceneController::CurrentLevelData, which the editor and the running level both use, so one
 * list can be compared before saving, after loading and in play.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/Game.h"
#include "data/levels/Bundles.h"
#include "data/levels/LevelProblems.h"
#include "data/records/UserEntity.h"
#include "devtools/Developer.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Text.h"
#include "gameplay/board/TileGenerator.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

/// A designer at his desk, who has come there through the debug panel.
class LevelEditor : public testing::Test {
 protected:
  // Tests that draw level 8 and then call EnterLevel count on this number: the level that the
  // player meets next is the one just saved, and winning it leads to 9.
  static constexpr std::int32_t PlayersLevel = 8;

  // Members are initialised before this body runs, so the player already exists here. Popups go
  // first because the panel is reached by tapping through the screen that lies under them.
  LevelEditor() {
    designer.ClosePopups();
    OpenDebugPanel(designer, "03-LD");
    designer.Tap("OpenLevelCreator");
    designer.Idle();
  }

  PlayerStart AtDesk() const {
    PlayerStart start = AtQuietHome(PlayersLevel);
    start.Size = {1600, 900};
    start.Settings.emplace_back("developer", "true");
    start.Assets = assets.Path;
    return start;
  }

  // Layers holds one number for each phase, separated by commas: "3,2" gives phase 1 three layers
  // and phase 2 two. Begin may refuse the input, and nothing is checked here, so a test that cares
  // reads Status afterwards.
  void Open(std::string_view level, std::string_view phases, std::string_view layers) {
    FillIn(designer, "LevelInput", level);
    FillIn(designer, "PhaseInput", phases);
    FillIn(designer, "LayerInput", layers);
    designer.Tap("Begin");
  }

  // The editor scene must be open and (x, y) must be one of its grid cells, since the cell found
  // is used at once. Coordinates count half tiles: neighbours in a row stand at x 2, 4, 6, and an
  // odd number lies halfway between.
  static Vec2 PointAt(std::int32_t x, std::int32_t y) {
    const std::vector<GridData>& grid = World::Find<LevelCreatorScene>()->Grids;
    const auto cell = std::ranges::find_if(grid, [&](const GridData& one) { return one.IsSameGrid(x, y); });
    return View::ToScreen(cell->TransformPosition);
  }

  // Left draws a tile on a free place or selects the one that is there, Right removes one, and
  // Middle adds one to the selection. The short wait lets the editor act before the next click,
  // which matters where a later click depends on an earlier tile.
  void Click(std::int32_t x, std::int32_t y, MouseButton button = MouseButton::Left) {
    Input::MoveMouse(PointAt(x, y));
    Input::PressButton(button);
    designer.Wait(0.05);
  }

  /// With the left button held, and in a single frame.
  void Stroke(Vec2 from, Vec2 to) {
    Input::MoveMouse(from);
    Input::PressButton(MouseButton::Left);
    Input::Press(from);
    designer.Wait(0.05);
    // The pointer jumps to the end in one step, so the editor itself has to fill in the places
    // between. From (2, 2) to (8, 2) that means tiles at x 2, 4, 6 and 8, though no frame saw the
    // pointer at 4 or 6.
    Input::MoveMouse(to);
    Input::Move(to);
    designer.Wait(0.05);
    Input::Release(to);
    designer.Wait(0.05);
  }

  // The open dropdown is found through the current selection, so nothing may take the focus
  // between the tap and the search. The ASSERT leaves only this helper when the entry is missing;
  // the test that called it goes on, with its failure recorded.
  void Choose(std::string_view dropdown, std::string_view entry) {
    designer.Tap(dropdown);
    designer.Wait(0.1);
    std::vector<Text*> entries;
    Selection::Current()->FindChild("List")->GetAllInChildren(entries);
    const auto found = std::ranges::find(entries, entry, &Text::Content);
    ASSERT_NE(found, entries.end()) << entry;
    designer.TapAt(View::ToScreen((*found)->Place().Position().Flat()));
  }

  /// The first time he is only asked whether he means it.
  void TapTwice(std::string_view button) {
    designer.Tap(button);
    EXPECT_TRUE(Status().starts_with("Click again to ")) << Status();
    // The pause has to fall between two limits that NothingThatIsDrawnGoesByOneClick checks: a
    // second tap at once counts as a double click and confirms nothing, and after ten seconds the
    // question is asked anew.
    designer.Wait(0.5);
    designer.Tap(button);
  }

  void Arrow(Key key) {
    PressKey(designer, key);
    designer.Wait(0.3);
  }

  // Faces takes one number for each phase, as Open does for layers. The editor saves only from the
  // last layer, so a test with several layers has to turn there first. A save that succeeds closes
  // the level; after one that fails it stays open.
  void Save(std::string_view faces, std::string_view button = "SaveOnly") {
    designer.Tap("TopView/Save");
    FillIn(designer, "Content/Faces", faces);
    designer.Tap(button);
    designer.Idle();
  }

  /// Each as "layer:x,y".
  static Lines Tiles() {
    // The phase is not part of the text, so equal lists do not prove that tiles lie in the same
    // phase. There must be a current level: while scenes change, wait for one before calling this.
    Lines tiles;
    for (const auto& tile : (*GameSceneController::CurrentLevelData)->GetAllTileDataList()) {
      tiles.push_back(JoinText(tile->Layer, ":", tile->GridData.X, ",", tile->GridData.Y));
    }
    return tiles;
  }

  std::string Status() const { return designer.TextAt("Status/Words"); }
  std::filesystem::path Bundle(int number) const {
    return assets.Path / JoinText("designed/levelbundle_", number, ".json");
  }
  // Bundles count from 1 and hold fifty levels each, while the index counts from 0. Level 8 is
  // Saved(1, 7); level 60 is in bundle (60 - 1) / 50 + 1 = 2 at index 59 % 50 = 9. The result is a
  // copy read from disk at this moment, and a level that isn't in the list makes at() throw.
  LevelCreateData Saved(int bundle, std::size_t index) const {
    Lines problems;
    return *ReadBundle(Bundle(bundle), problems).LevelCreateDataList.at(index);
  }

  // Has to stay above designer. Members are built in the order of declaration, and AtDesk reads
  // assets.Path while designer is being built; in the reverse order of destruction the folder also
  // outlives the player that uses it.
  OwnAssets assets;
  Player designer{AtDesk()};
};

TEST_F(LevelEditor, ALevelIsBuiltSavedLoadedAgainAndWonByAPlayer) {
  Open("8", "1", "2");
  designer.Tap("CreateGrid");  // of three by two
  Click(0, 0);
  designer.Tap("NextLayer");
  // The tile at 1 reaches over 2, so the click on 2 adds none, while 3 and 5 just fit beside it.
  // The one at 9 is drawn and then removed by the right button, which leaves nothing selected for
  // the arrow to move.
  for (int x : {1, 2, 3, 5, 9}) Click(x, 1);
  Click(9, 1, MouseButton::Right);
  Arrow(Key::Right);
  ASSERT_EQ(Tiles(), (Lines{"1:0,0", "1:0,2", "1:2,0", "1:2,2", "1:4,0", "1:4,2", "2:1,1", "2:3,1", "2:5,1"}));
  // Three tiles on the layer in view, nine on all layers: the rectangle's six and these three.
  EXPECT_EQ(designer.TextAt("TotalTileCount"), "Tile: 3/9");

  // By the click on (9, 13) the whole drawing has shifted by (8, 12): 1:0,0 is at 1:8,12 and 2:1,1
  // is at 2:9,13.
  designer.Tap("Centre");
  designer.Wait(0.3);
  Arrow(Key::Up);
  Click(9, 13);
  Arrow(Key::Right);  // its neighbour is in the way
  // Now the tiles at 9 and 13 are both selected, and Down takes them from y 13 to 14 while the one
  // at 11 stays. The same pair is then stored as Group 1, which is why Up on the loaded group
  // later brings just these two back to 13.
  Click(13, 13, MouseButton::Middle);
  Arrow(Key::Down);
  const Lines built = {"1:8,12", "1:8,14", "1:10,12", "1:10,14", "1:12,12", "1:12,14", "2:9,14", "2:11,13", "2:13,14"};
  ASSERT_EQ(Tiles(), built);
  designer.Tap("GroupsTab");
  designer.Tap("NewGroup");
  designer.Tap("StoreGroup");
  Save("3");
  ASSERT_EQ(Status(), "Level 8 is saved.");
  EXPECT_EQ(Saved(1, 7).LevelData->LevelCoin, 30) << "as its type says";

  Open("8", "1", "2");
  // The second tap falls on a board that is already loaded, and must neither double its tiles nor
  // change them.
  for (int again = 0; again < 2; again++) designer.Tap("Load");
  designer.Idle();
  EXPECT_EQ(Tiles(), built);
  Choose("GroupChoice", "Group 1");
  Arrow(Key::Up);
  EXPECT_EQ(Tiles()[6] + " " + Tiles()[7] + " " + Tiles()[8], "2:9,13 2:11,13 2:13,13") << "the group has moved";
  EXPECT_EQ(designer.CutTexts(), Lines());

  TapTwice("Cancel");
  designer.Tap("Meta");
  designer.EnterLevel();
  // The group was moved after the save and never saved itself, so the player has to meet the saved
  // board and not the moved one.
  EXPECT_EQ(Tiles(), built);
  designer.Restart();
  designer.EnterLevel();
  EXPECT_EQ(Tiles(), built);
  designer.Win();
  designer.Idle();
  EXPECT_EQ(designer.Level(), 9);
}

TEST_F(LevelEditor, IsWorkedByStrokesWheelAndKeys) {
  // The level field has the focus when the editor opens. Two Tabs pass over the phases, which keep
  // their preset of one, and reach the layers.
  designer.Type("8");
  for (int field = 0; field < 2; field++) PressKey(designer, Key::Tab);
  designer.Type("4");
  PressKey(designer, Key::Enter);
  Stroke(PointAt(2, 2), PointAt(8, 2) + Vec2{0, 12});
  EXPECT_EQ(Tiles(), (Lines{"1:2,2", "1:4,2", "1:6,2", "1:8,2"}));
  // This would add tiles at 10, 12 and 14 if a stroke that starts on a tile drew.
  Stroke(PointAt(8, 2), PointAt(14, 2));
  EXPECT_EQ(Tiles().size(), 4u) << "that press has selected";

  Input::TurnWheel({0, 1});
  designer.Frame();
  // Ends left of the grid, and still draws both tiles that fit, at x 3 and 1. The one at (3, 3)
  // lies over those at 2 and 4 below, and the one at (1, 3) over the one at 2, so of six tiles the
  // two upper ones and those at 6 and 8 are free.
  Stroke(PointAt(3, 3), PointAt(0, 3) - Vec2{30, 0});
  EXPECT_EQ(designer.TextAt("Glance/Words"), "Tiles: 6. Free at the start: 4.\nThey come out in threes.");
  Click(3, 3);
  Input::PressKey(Key::Shift);
  Click(1, 3);
  Input::ReleaseKey(Key::Shift);
  PressKey(designer, Key::Delete);
  // With both upper tiles gone the four below are all free. Four is one more than three and two
  // fewer than six, hence the advice.
  EXPECT_EQ(designer.TextAt("Glance/Words"), "Tiles: 4. Free at the start: 4.\nFor threes, add 2 or take 1 away.");
  // More turns than there are layers: the wheel stops at the last one.
  Input::TurnWheel({0, 9});
  designer.Frame();
  EXPECT_EQ(designer.TextAt("LayerText"), "Layer: 4/4");
  // The deleted tiles belong to layer 2, so undoing turns there from layer 4; otherwise the change
  // would happen out of sight.
  PressKey(designer, Key::Undo);
  EXPECT_EQ(designer.TextAt("LayerText"), "Layer: 2/4") << "where it can be seen";
  // Saving needs the last layer, and the undo has just left it.
  Input::TurnWheel({0, 9});
  Save("0");
  EXPECT_EQ(Status(), "Level 8 is saved, but phase 1 asks for 0 faces.");
}

TEST_F(LevelEditor, SlipsAreUndoneWithTheirGroups) {
  Open("8", "1", "1");
  Stroke(PointAt(2, 2), PointAt(6, 2));
  const Lines drawn = Tiles();
  designer.Tap("GroupsTab");
  designer.Tap("DeleteGroup");
  EXPECT_EQ(Status(), "Choose a group first, or make a new one.");
  for (int x : {2, 6}) {
    Click(x, 2);
    designer.Tap("NewGroup");
    designer.Tap("StoreGroup");
  }
  // Group 2, the tile at 6, is still the chosen one, and takes the name of Group 1, the tile at 2.
  // That is why deleting Group 1 further down removes the tile at 6 and leaves 2 and 4.
  designer.Tap("RenameGroup");
  designer.Type("Group 1");
  PressKey(designer, Key::Enter);
  TapTwice("Clear");
  designer.Tap("Load");
  designer.Idle();
  const Lines loaded = Tiles();

  // Load and Clear are a step each, so two undos reach the drawing. Of the three redos below, the
  // last finds nothing to do and must do no harm.
  for (int slip = 0; slip < 2; slip++) designer.Tap("Undo");
  EXPECT_EQ(Tiles(), drawn);
  for (int slip = 0; slip < 3; slip++) designer.Tap("Redo");
  EXPECT_EQ(Tiles(), loaded);
  for (int slip = 0; slip < 2; slip++) PressKey(designer, Key::Undo);
  Choose("GroupChoice", "Group 1");
  PressKey(designer, Key::Delete);
  EXPECT_EQ(Tiles(), (Lines{"1:2,2", "1:4,2"})) << "the renamed group has replaced its namesake";
  // The deletion is a new step after two undos, and a new step drops what could have been redone.
  PressKey(designer, Key::Redo);
  EXPECT_EQ(Status(), "Nothing is left to redo.");
}

TEST_F(LevelEditor, KindsFacesAndSecondsAreSavedAndPlayed) {
  Open("60", "1", "1");
  for (int x : {2, 4, 6, 8, 10, 12}) Click(x, 4);
  Click(2, 4);
  designer.Tap("KindsTab");
  designer.Tap("Kinds/Frame");
  for (const char* side : {"Up", "Left", "Left"}) {
    Choose("FrameSide", side);
    designer.Tap("FrameAdd");
  }
  Click(4, 4);
  designer.Tap("Kinds/Zipper");  // one alone can't be
  Click(6, 4, MouseButton::Middle);
  designer.Tap("Kinds/Zipper");
  Click(8, 4, MouseButton::Middle);
  designer.Tap("FacesTab");
  designer.Tap("Id5");
  FillIn(designer, "ItemIdDetail/ItemId", "x");
  designer.Tap("SetId");
  EXPECT_TRUE(Status().starts_with("Wrong id input.")) << Status();
  // Counts the tiles with face 5, which are those at 4, 6 and 8. It has to be unchanged after the
  // refused input.
  EXPECT_EQ(designer.TextAt("Id5/Label"), "3");
  // Face 25 goes to the tiles at 12, 4 and 2, so the one at 4 changes from 5 to 25, while 6 and 8
  // keep 5. The check of tiles[3], the tile at 8, depends on this.
  Click(12, 4);
  for (int x : {4, 2}) Click(x, 4, MouseButton::Middle);
  FillIn(designer, "ItemIdDetail/ItemId", "25");
  designer.Tap("SetId");
  EXPECT_EQ(designer.TextAt("TotalIds"), "Total: 1");

  Save("1");
  EXPECT_EQ(designer.TextAt("ErrorText"), "Custom id is not checked but tiles in stage 1 have custom ids. ");
  designer.Tap("Okay");
  designer.Tap("TopView/Save");
  Choose("Content/Type", "TimeAttack");
  designer.Tap("CustomIds");
  FillIn(designer, "Content/Faces", "2");
  FillIn(designer, "Seconds", "45");
  designer.Tap("SaveAndPlay");
  // The current level is tested along with the screen, because Tiles dereferences it on the next
  // line.
  ASSERT_TRUE(designer.Await([&] { return designer.Screen() == "level" && *GameSceneController::CurrentLevelData; }));
  EXPECT_EQ(Tiles().size(), 6u);

  const LevelCreateData saved = Saved(2, 9);
  const auto tiles = saved.GetAllTileDataList();
  EXPECT_EQ(saved.LevelData->LevelSeconds, std::vector<std::int64_t>{45});
  EXPECT_EQ(tiles[0]->FrameInt, 11);
  EXPECT_EQ(ToJson(tiles[1]->TetheredItems), R"([{"tix":6,"tiy":4,"til":1}])");
  EXPECT_EQ(tiles[3]->ItemId, 5);
  const std::vector<LevelProblem> problems = FindLevelProblems(saved);
  EXPECT_TRUE(std::ranges::any_of(problems, [](const LevelProblem& problem) {
    return problem.Text.starts_with("has face 25, but there are only");
  }));
  EXPECT_EQ(designer.Game().TileData->GuaranteedTileSetData.size(), OwnFaces);
}

/// What home offers, once it is at rest.
std::set<std::string> HomeOf(Player& player) {
  // The set removes order and duplicates, so two visits can be compared by what they offer. It is
  // also sorted, which std::ranges::includes requires of both its ranges.
  ComeHome(player);
  player.Wait(3);
  const Lines buttons = player.Buttons();
  return {buttons.begin(), buttons.end()};
}

TEST_F(LevelEditor, ATestPlayLeadsHomeAndBackAndFindsAllOfBoth) {
  designer.Game().UserEntity->Level = 21;  // who has all that home can show
  SaveManager::SaveUserEntity();
  designer.Restart();
  // Taken before the editor is opened for the first time after this start, as the measure for
  // every later return home.
  const std::set<std::string> home = HomeOf(designer);
  OpenDebugPanel(designer, "03-LD");
  designer.Tap("OpenLevelCreator");
  designer.Idle();
  designer.Tap("Meta");
  EXPECT_EQ(HomeOf(designer), home);
  // The order counts. The first round draws three tiles, comes back and adds three, and the second
  // round opens nothing itself: it expects to find those six.
  for (const bool isWon : {false, true}) {
    SCOPED_TRACE(isWon);
    OpenDebugPanel(designer, "03-LD");
    designer.Tap("OpenLevelCreator");
    designer.Idle();
    if (!isWon) {
      Open("60", "1", "10");
      for (int x : {2, 4, 6}) Click(x, 4);
      // The three tiles lie on layer 1 of 10. Ending on the last layer allows the save, and gives
      // the return from play a layer to restore that is not the first.
      Input::TurnWheel({0, 9});
      designer.Frame();
    }
    const Lines drawn = Tiles();
    ASSERT_EQ(drawn.size(), isWon ? 6u : 3u) << "what was tested last is open again";
    Save(isWon ? "2" : "1", "SaveAndPlay");
    ASSERT_TRUE(designer.Await([&] { return designer.Screen() == "level" && !designer.IsBlocked(); }));
    EXPECT_EQ(Tiles(), drawn);
    EXPECT_TRUE(designer.Sees("F5: back to the editor"));

    if (isWon) {
      designer.Win();
    } else {
      PressKey(designer, Key::Restart);  // there is something to change
      ASSERT_TRUE(designer.Await(
          [&] { return designer.Screen() == "editor" && *GameSceneController::CurrentLevelData && Tiles() == drawn; }));
      EXPECT_EQ(designer.TextAt("LayerText"), "Layer: 10/10");
      designer.Idle();
      // Each tile of the restored board must stand within three pixels of its own cell, or clicks
      // would land beside what is seen.
      for (const Ref<TileItem>& tile : World::Find<LevelCreatorScene>()->TileGenerator->GetTileItemsOfPhase(1)) {
        const GridData& cell = tile->TileItemData->GridData;
        EXPECT_LT((View::ToScreen(tile->Place().Position().Flat()) - PointAt(cell.X, cell.Y)).Length(), 3);
      }
      for (int x : {2, 4, 6}) Click(x, 8);
      Save("1", "SaveAndPlay");
      ASSERT_TRUE(designer.Await([&] { return designer.Screen() == "level" && !designer.IsBlocked(); }));
      designer.Tap("TopView/Back");
    }
    EXPECT_TRUE(std::ranges::includes(HomeOf(designer), home)) << "a win may bring something new";
  }
}

TEST_F(LevelEditor, AHurriedWayBackWaitsForTheTestedBoard) {
  Open("60", "1", "1");
  for (int x : {2, 4, 6}) Click(x, 4);
  const Lines drawn = Tiles();
  designer.Tap("TopView/Save");
  FillIn(designer, "Content/Faces", "1");
  designer.Tap("SaveAndPlay");
  // PressKey runs two frames, so the key is struck throughout 120 frames, from before the level
  // has loaded until well into it. However early it comes, the way back must end in the editor
  // with the drawing whole.
  for (int frame = 0; frame < 60; frame++) PressKey(designer, Key::Restart);
  // The button is asked first, so that Tiles is read only once the editor can be used again.
  const auto isBack = [&] { return designer.CanTap("TopView/Save") && Tiles() == drawn; };
  EXPECT_TRUE(designer.Await(isBack));

  Save("1", "SaveAndPlay");
  designer.Tap("TopView/Back");
  for (int frame = 0; frame < 300 && designer.Screen() != "editor"; frame++) PressKey(designer, Key::Restart);
  EXPECT_TRUE(designer.Await(isBack)) << "also while the board makes way for home";
  designer.Wait(2);
}

TEST_F(LevelEditor, ThereIsOneSelectionAndItIsSeen) {
  Open("60", "1", "3");
  for (int x : {2, 4, 6}) Click(x, 4);
  const auto faces = [&] {
    Lines ids;
    for (const auto& tile : (*GameSceneController::CurrentLevelData)->GetAllTileDataList())
      ids.push_back(std::to_string(tile->ItemId));
    return ids;
  };
  designer.Tap("FacesTab");
  Click(2, 4);
  designer.Tap("Id5");
  designer.Tap("GroupsTab");
  designer.Tap("NewGroup");
  designer.Tap("StoreGroup");
  designer.Tap("NewGroup");
  Click(4, 4);
  Choose("GroupChoice", "Group 1");
  designer.Tap("FacesTab");
  designer.Tap("Id6");
  // Choosing the group replaces the selection made by clicking. If it added to it, the tile at 4
  // would have got face 6 too.
  EXPECT_EQ(faces(), (Lines{"6", "0", "0"}));

  Click(4, 4);
  designer.Tap("GroupsTab");
  // Group 1 is already the dropdown's entry, and choosing it must still select its tile again
  // after the click on 4.
  Choose("GroupChoice", "Group 1");  // once more
  designer.Tap("FacesTab");
  designer.Tap("Id7");
  EXPECT_EQ(faces(), (Lines{"7", "0", "0"}));
  designer.Tap("GroupsTab");
  Choose("GroupChoice", "Group 2");  // nothing is in it
  designer.Tap("FacesTab");
  EXPECT_FALSE(designer.CanTap("Id8"));

  Click(6, 4);
  // Draws a fourth tile, which ends the selection of the one at 6 without selecting the new one.
  Click(8, 4);
  EXPECT_FALSE(designer.CanTap("Id8"));
  EXPECT_TRUE(World::Find<LevelCreatorScene>()->SelectedTiles().empty());
  Click(6, 4);
  designer.Tap("NextLayer");
  PressKey(designer, Key::Delete);
  EXPECT_EQ(Tiles().size(), 4u) << "what lies on another layer stays";
  designer.Tap("GroupsTab");
  // A group's tile can be deleted although layer 2 was in view, unlike the tile that was clicked
  // on layer 1 before the layer changed.
  Choose("GroupChoice", "Group 1");
  PressKey(designer, Key::Delete);
  EXPECT_EQ(Tiles().size(), 3u);
}

TEST_F(LevelEditor, NonsenseGetsAMessage) {
  const char* cases[][4] = {
      {"0", "1", "1", "wrong inputs level: a whole number from 1 on, not \"0\"."},
      {"five", "1", "1", "wrong inputs level: a whole number from 1 on, not \"five\"."},
      {"", "1", "1", "wrong inputs level: a whole number from 1 on."},
      {"5", "0", "3", "wrong inputs phase: a whole number from 1 on, not \"0\"."},
      {"5", "2", "3", "wrong inputs layers: one number for each phase, like 3,2 for two."},
      {"5", "2", "3,0", "wrong inputs layers: a whole number from 1 to 100, not \"0\"."},
      {"5", "1", "2000000000", "wrong inputs layers: a whole number from 1 to 100, not \"2000000000\"."}};
  // Each refusal leaves the form open, so the next case can fill it in again. The last number
  // still fits into 32 bits, so it is the upper limit of 100 that has to stop it.
  for (const auto& [level, phases, layers, message] : cases) {
    Open(level, phases, layers);
    EXPECT_EQ(Status(), message);
  }
  Open("5000", "1", "1");
  designer.Tap("Load");
  designer.Idle();
  EXPECT_EQ(Status(), "Load failed there is no level 5000");
  Save("3");
  EXPECT_EQ(Status(), "Saving level 5000 failed: level 5000, phase 1 has no tile");

  Click(0, 0);
  designer.Tap("CreateGrid");
  // The rectangle would need x 20, 22 and 24, and 24 is off the grid. Nothing of it is drawn, not
  // even the part that fits, and it stays ready for the next click until (0, 4) has room for all
  // six.
  Click(20, 0);
  EXPECT_EQ(Status(), "Tile at (24, 0) cannot be created.");
  Click(0, 0);
  EXPECT_EQ(Status(), "You cannot create a tile on this grid, it intersects with another tile.");
  EXPECT_EQ(Tiles().size(), 1u);
  Click(0, 4);
  EXPECT_EQ(Tiles().size(), 7u) << "the rectangle has waited for a point with room";
  Save("3,3");
  EXPECT_EQ(Status(), "Item count list size does not match phase number. Faces: one number for each phase, 1 in all.");
  // Refused faces leave the popup open, so the field is filled in again without tapping Save.
  // Seven tiles then fail the test for threes.
  FillIn(designer, "Content/Faces", "3");
  designer.Tap("SaveOnly");
  designer.AwaitPopup("level_creator_error");
  EXPECT_EQ(designer.TextAt("ErrorText"), "Stage 1 tile count not divisible by 3. ");
}

TEST_F(LevelEditor, WorkIsNeverLost) {
  Open("2", "1", "1");
  for (int x : {0, 2, 4}) Click(x, 0);
  // A plain file has the name of the folder that saving needs, so the bundle can't be written.
  // OwnAssets leaves this name out, which is why it is free to take.
  WriteWholeFile(assets.Path / "designed", "in the folder's way");
  Save("1");
  EXPECT_TRUE(Status().starts_with("Saving level 2 failed")) << Status();
  std::filesystem::remove(assets.Path / "designed");

  const std::string before = "{ \"note\": [1, \"],\"], \"bl\": [\n {\"uvs\": \"a\\\",]\", \"mine\": {}},",
                    after = ", null ] }\n";
  // The text breaks off in the middle of the list. A bundle that can't be read must be left as it
  // is, byte for byte, and not replaced by one that holds only the new level.
  WriteWholeFile(Bundle(1), before);
  Save("1");
  EXPECT_TRUE(Status().starts_with("Saving level 2 failed: levelbundle_1.json can't be read")) << Status();
  EXPECT_EQ(ReadWholeFile(Bundle(1)), before);
  ASSERT_EQ(Tiles().size(), 3u) << "it is still open";

  // Level 2 belongs at index 1, where the {} stands. Only that entry may change: the double space,
  // the line break and the null after it have to survive. The string holds an escaped quote and a
  // bracket, so the entries can't be told apart by looking for brackets alone.
  const std::string head = "{ \"bl\": [\n {\"uvs\":  \"a\\\",]\"},";
  WriteWholeFile(Bundle(1), head + "{}" + after);
  Save("1");
  EXPECT_EQ(ReadWholeFile(Bundle(1)), head + ToJson(Saved(1, 1)) + after);
  EXPECT_EQ(Saved(1, 1).GetTotalTileDataCount(), 3);

  // OwnAssets makes no link for this name, so this writes a new file in the test's folder and does
  // not reach the game's own through a link.
  WriteWholeFile(assets.Path / "level_creator_groups.json", "<<<<<<< HEAD");
  Open("2", "1", "1");
  for (int x : {0, 2, 4, 6, 8, 10}) Click(x, 0);
  Save("1");
  EXPECT_TRUE(Status().starts_with("Level 2 is saved, but not its groups: level_creator_groups.json can't be read"))
      << Status();
  EXPECT_EQ(Saved(1, 1).GetTotalTileDataCount(), 6);
  EXPECT_EQ(Tiles().size(), 6u) << "it is still open";
}

TEST_F(LevelEditor, NothingThatIsDrawnGoesByOneClick) {
  Open("8", "2", "3,2");
  for (int x : {2, 4, 6}) Click(x, 4);
  const Lines drawn = Tiles();
  for (const char* button : {"ClearLayer", "Clear", "Cancel", "Load"}) {
    // The four buttons follow one another with a question still open from the last. It must not
    // count as consent for the next button, which has to ask for itself.
    designer.TapNow(button);
    designer.TapNow(button);  // a double click
    EXPECT_TRUE(Status().starts_with("Click again to ")) << Status();
    EXPECT_EQ(Tiles(), drawn) << button;
    designer.Wait(10);
    designer.Tap(button);  // after he has thought of something else
    EXPECT_EQ(Tiles(), drawn) << button;
  }
  TapTwice("Clear");
  EXPECT_TRUE(Tiles().empty());
  designer.Tap("Undo");
  EXPECT_EQ(Tiles(), drawn);
  TapTwice("Cancel");
  EXPECT_TRUE(designer.CanTap("Begin"));
}

TEST_F(LevelEditor, WhatIsOnTheDeskOutlivesTheGame) {
  const auto comeBack = [&] {
    designer.ClosePopups();
    OpenDebugPanel(designer, "03-LD");
    designer.Tap("OpenLevelCreator");
    designer.Idle();
  };
  Open("8", "2", "3,2");
  designer.Tap("NextPhase");
  designer.Tap("NextLayer");
  for (int x : {2, 4, 6}) Click(x, 4);
  designer.Tap("GroupsTab");
  designer.Tap("NewGroup");
  Click(4, 4);
  // The group was made while nothing was in it; it gets what is selected now, the tile at 4.
  // Deleting Group 1 after the restart therefore leaves two tiles.
  designer.Tap("StoreGroup");
  designer.Tap("TopView/Save");
  FillIn(designer, "Coins", "55");
  FillIn(designer, "Content/Faces", "1,1");
  designer.Tap("ItemTypePopup/Close");
  designer.Idle();
  designer.Tap("FacesTab");
  Click(6, 4);
  // The draft has to keep even a level that is not fit to play, since work in progress often
  // isn't.
  FillIn(designer, "ItemIdDetail/ItemId", "12345");  // no player could have this level
  designer.Tap("SetId");
  const Lines drawn = Tiles();
  designer.Restart();
  comeBack();
  EXPECT_EQ(Tiles(), drawn);
  EXPECT_EQ(designer.TextAt("PhaseText") + ", " + designer.TextAt("LayerText"), "Phase: 2/2, Layer: 2/2");
  EXPECT_EQ((*GameSceneController::CurrentLevelData)->LevelData->LevelCoin, 55);
  designer.Tap("GroupsTab");
  Choose("GroupChoice", "Group 1");
  PressKey(designer, Key::Delete);
  EXPECT_EQ(Tiles().size(), 2u);

  TapTwice("Cancel");
  designer.Restart();
  comeBack();
  EXPECT_TRUE(designer.CanTap("Begin")) << "closed on purpose, it stays so";

  const std::filesystem::path file = designer.DataFolder() / "LevelCreatorDraft.json";
  LevelCreateData damaged = LevelCreateData::Instantiate(8, 1, std::vector{1});
  // X 900 is far off the grid, so the draft is valid JSON but holds a level that can't be opened.
  damaged.AddTileItem(std::make_shared<TileItemData>(TileItemData{.GridData = {.X = 900}, .Layer = 1, .Phase = 1}));
  WriteWholeFile(file, JoinText(R"({"Level":)", ToJson(damaged), "}"));
  designer.Restart();
  comeBack();
  EXPECT_EQ(Status(), "The level that was open can't be read.");
  std::filesystem::remove(file);
  // A folder with something in it takes the draft's place, so no file can be written under that
  // name.
  std::filesystem::create_directories(file / "in its place");
  Open("8", "1", "1");
  Click(4, 2);
  designer.Idle();
  EXPECT_TRUE(Status().starts_with("What you draw can't be kept")) << Status();
}

TEST(LevelEditorProgram, HasADeskThatStaysAndIsntThePlayers) {
  // A program that starts right in the editor gets its own data folder, so what lies on the desk
  // stays apart from a player's progress.
  const std::filesystem::path desk = Surround({.Scene = "levelCreator"}).Data;
  EXPECT_FALSE(desk.empty());
  EXPECT_NE(desk, Surround({}).Data);
}

TEST_F(LevelEditor, TellsWhyNothingHappens) {
  Open("8", "1", "3");
  designer.Tap("SaveElsewhere");
  EXPECT_EQ(Status(), "A level is saved from its last layer: turn the wheel up to layer 3.");
  Click(2, 4);
  designer.Tap("NextLayer");
  Click(2, 4, MouseButton::Right);
  EXPECT_EQ(Status(), "That tile lies on layer 1, and you are on 2. Turn the wheel to get there.");
  Click(2, 4);
  EXPECT_EQ(Tiles().size(), 2u);
  Click(2, 4, MouseButton::Right);
  EXPECT_FALSE(designer.Sees("That tile lies on")) << "this time there was one for it";
  EXPECT_EQ(Tiles().size(), 1u);

  designer.Tap("GridX");  // it holds a 3
  designer.Type("2");
  // Tapping the field has selected its 3, so typing replaces it; otherwise this would read 32 or
  // 23.
  EXPECT_EQ(designer.TextAt("GridX/Window/Typed"), "2");
}

TEST_F(LevelEditor, TilesInOnePlaceAreNamedWhenSaving) {
  // Written by hand, because clicks refuse to put one tile on another. Layer 1 stays empty and
  // layer 2 has two tiles at (2, 4) and one at (6, 4), so the count of three is right and only the
  // empty layer and the overlap are left to report. The message counts tiles from 1.
  LevelCreateData level = LevelCreateData::Instantiate(1, 1, std::vector{2});
  for (const std::int32_t x : {2, 2, 6}) {
    level.AddTileItem(
        std::make_shared<TileItemData>(TileItemData{.GridData = {.X = x, .Y = 4}, .Layer = 2, .Phase = 1}));
  }
  level.TotalItemCounts = {1};
  level.CreationTimeStamp = 1;
  std::filesystem::create_directories(assets.Path / "designed");
  WriteWholeFile(Bundle(1), JoinText(R"({"bl":[)", ToJson(level), "]}"));
  Open("1", "1", "2");
  designer.Tap("Load");
  designer.Idle();
  designer.Tap("NextLayer");
  Save("1");
  EXPECT_EQ(Status(), "Level 1 is saved, but phase 1, layer 1 has no tile; phase 1, layer 2, tile 2 overlaps tile 1.");
}

TEST_F(LevelEditor, WhatADesignerHasSavedOrTypedOutlivesHisSlips) {
  const auto draw = [&](int tiles) {
    Open("8", "1", "1");
    for (int x = 0; x < tiles; x++) Click(2 * x, 0);
  };
  // Two tiles are no multiple of three, so the first save that gets past the fields is still
  // refused. What was typed has to last through closing the popup, the wrong faces and that
  // refusal, until the third tile at (4, 0) is drawn.
  draw(2);
  designer.Tap("TopView/Save");
  FillIn(designer, "Coins", "55");
  FillIn(designer, "Content/Faces", "1");
  designer.Tap("ItemTypePopup/Close");
  designer.Tap("TopView/Save");
  designer.Idle();
  EXPECT_EQ(designer.TextAt("Coins/Window/Typed"), "55");
  FillIn(designer, "Content/Faces", "2x");
  designer.Tap("SaveOnly");
  EXPECT_EQ(designer.TextAt("Faces/Window/Typed"), "2x") << "it can be mended where it stands";
  FillIn(designer, "Content/Faces", "2");
  FillIn(designer, "Coins", "77");
  designer.Tap("SaveOnly");
  designer.AwaitPopup("level_creator_error");
  designer.Tap("Okay");
  designer.Idle();
  Click(4, 0);
  designer.Tap("TopView/Save");
  designer.Idle();
  EXPECT_EQ(designer.TextAt("Faces/Window/Typed") + " " + designer.TextAt("Coins/Window/Typed"), "2 77");
  designer.Tap("SaveOnly");
  designer.Idle();
  EXPECT_EQ(Saved(1, 7).LevelData->LevelCoin, 77);

  // Begun afresh, without loading the saved level 8, so saving would destroy three tiles that the
  // designer never saw. The old bundle is therefore kept under a number, and the next replacement,
  // by the move below, takes number 2.
  draw(6);
  Save("2");
  EXPECT_EQ(Status(), "Level 8 is saved. The one that it has replaced is kept in levelbundle_1-old-1.json.");
  Lines problems;
  EXPECT_EQ(ReadBundle(assets.Path / "designed/levelbundle_1-old-1.json", problems)
                .LevelCreateDataList.at(7)
                ->GetTotalTileDataCount(),
            3);

  // Nor does a phase go that is moved over.
  designer.Tap("MoveStages");
  const char* fields[] = {"LevelInput1", "StageInput1", "LevelInput2", "StageInput2"};
  const char* numbers[] = {"1", "1", "8", "1"};
  for (int i = 0; i < 4; i++) FillIn(designer, fields[i], numbers[i]);
  designer.Tap("Content/Move");
  designer.Idle();
  EXPECT_EQ(Status(), "The phase is moved. The one that it has replaced is kept in levelbundle_1-old-2.json.");

  // Who has begun from it, means to replace it.
  Open("8", "1", "1");
  EXPECT_TRUE(Status().starts_with("A designer has saved a level 8 already")) << Status();
  designer.Tap("Load");
  designer.Idle();
  Save("2");
  EXPECT_EQ(Status(), "Level 8 is saved.");
}

TEST_F(LevelEditor, AMadeLevelIsSavedWithoutSpareLayersAndItsNeighboursStay) {
  Open("8", "1", "30");
  designer.Tap("Load");
  designer.Idle();
  EXPECT_EQ(Status(), "Level 8 is loaded. Turn the wheel to see its higher layers.");
  // From layer 1 to 30, the last. The made level has nothing that high, and the empty layers must
  // not reach the file, or FindLevelProblems would report them.
  Input::TurnWheel({0, 29});
  designer.Frame();
  ASSERT_TRUE(designer.TextAt("TotalTileCount").starts_with("Tile: 0/"));
  Save("3", "SaveAndPlay");
  designer.Win();
  designer.Idle();
  EXPECT_EQ(designer.Screen(), "home");

  EXPECT_TRUE(FindLevelProblems(Saved(1, 7)).empty());
  Lines problems;
  const std::filesystem::path made = Folders::Built() / "levels/LevelBundle1.json";
  // The expected file is the built bundle with level 8 exchanged as text, so every other level has
  // to match to the byte. This needs ToJson to give the old level just as it stands there; if it
  // isn't found, replace throws.
  std::string expected = *ReadWholeFile(made);
  const std::string old = ToJson(ReadBundle(made, problems).LevelCreateDataList[7]);
  expected.replace(expected.find(old), old.size(), ToJson(Saved(1, 7)));
  // Compared inside EXPECT_TRUE, so that a failure doesn't print two whole bundles.
  EXPECT_TRUE(ReadWholeFile(Bundle(1)) == expected);
}

TEST_F(LevelEditor, StagesAreMovedAndSwapped) {
  // The numbers are the level and phase to take from, then the level and phase to put it in. The
  // popup is opened anew for each call, also after a refusal.
  auto carry = [&](const char* button, std::array<const char*, 4> numbers) {
    designer.Tap("MoveStages");
    const char* fields[] = {"LevelInput1", "StageInput1", "LevelInput2", "StageInput2"};
    for (std::size_t i = 0; i < numbers.size(); i++) FillIn(designer, fields[i], numbers[i]);
    designer.Tap(button);
    designer.Idle();
    return Status();
  };
  auto count = [&](int bundle, std::size_t index, std::int32_t stage) {
    return TilesOf(*Saved(bundle, index).GetPhaseData(stage)).size();
  };
  EXPECT_TRUE(carry("Content/Move", {"1", "4", "2", "1"}).starts_with("Enter positive decimal numbers"));
  EXPECT_TRUE(carry("Content/Move", {"1", "1", "2", "3"}).starts_with("Cannot move stage."));

  EXPECT_EQ(carry("Content/Move", {"1", "1", "20", "2"}), "The phase is moved.");
  // A move leaves its source in place: level 1 still has its phase, and level 20 has gained it as
  // phase 2. The two counts must differ, or the comparisons below could not tell one phase from
  // the other.
  const std::size_t heart = count(1, 0, 1), pile = count(1, 19, 1);
  ASSERT_NE(heart, pile);
  EXPECT_EQ(count(1, 19, 2), heart);
  carry("Content/Move", {"20", "1", "20", "2"});
  EXPECT_EQ(count(1, 19, 2), pile);
  EXPECT_EQ(Saved(1, 19).TotalItemCounts[0], 3);
  // Levels 20 and 51 are in bundles 1 and 2, so this swap has to write two files.
  EXPECT_EQ(carry("Swap", {"20", "2", "51", "1"}), "The phases are swapped.");
  EXPECT_EQ(count(2, 0, 1), pile);

  EXPECT_EQ(carry("Content/Move", {"1", "1", "9", "1"}), "The phase is moved.") << "the recipe can make level 9 again";
  Open("9", "1", "1");
  EXPECT_TRUE(Status().starts_with("A designer has saved a level 9 already")) << Status();
  designer.Tap("Cancel");

  // The second level of this swap gets more tiles than a level may have, when the first is saved already.
  LevelCreateData crowded = LevelCreateData::Instantiate(101, 2, std::vector{1, 11});
  crowded.TotalItemCounts = {3, 3};
  crowded.AddTileItem(std::make_shared<TileItemData>(TileItemData{.Layer = 1, .Phase = 1}));
  // Fills eleven layers with 180 tiles each, 1980 in all, as twelve columns by fifteen rows. For i
  // = 193 the cell is x 193 % 12 * 2 = 2, y 193 % 180 / 12 * 2 = 2, on layer 193 / 180 + 1 = 2.
  for (int i = 0; i < 11 * 180; i++) {
    const GridData cell{.X = i % 12 * 2, .Y = i % 180 / 12 * 2};
    crowded.AddTileItem(
        std::make_shared<TileItemData>(TileItemData{.GridData = cell, .Layer = i / 180 + 1, .Phase = 2}));
  }
  WriteWholeFile(Bundle(3), JoinText(R"({"bl":[)", ToJson(crowded), "]}"));
  // Level 19 is in bundle 1 and level 101 in bundle 3. When the second can't be saved, the first
  // has to be as it was, or one phase would be lost and the other doubled.
  const std::optional<std::string> before = ReadWholeFile(Bundle(1));
  EXPECT_TRUE(carry("Swap", {"19", "1", "101", "1"}).ends_with("has too many tiles")) << Status();
  EXPECT_TRUE(ReadWholeFile(Bundle(1)) == before);

  // Level 20 has two phases by now and the form asks for one, so loading has to say that something
  // is left out.
  Open("20", "1", "1");
  designer.Tap("Load");
  designer.Idle();
  EXPECT_TRUE(Status().starts_with("Level 20 is loaded without")) << Status();
}

TEST_F(LevelEditor, AChangedLevelIsPlayedFromItsBeginning) {
  Open("8", "1", "1");  // the player's own
  for (int x : {2, 4, 6}) Click(x, 4);
  Save("1", "SaveAndPlay");
  ASSERT_TRUE(designer.Await([&] { return designer.Screen() == "level" && !designer.IsBlocked(); }));
  // Leaves a board that is already begun, with one tile taken. TestSign/Back then leads to the
  // editor, while TopView/Back in the level leads home.
  designer.Take(World::Find<GameSceneController>()->TileGenerator->GetTileItemsOfCurrentPhase().front());
  designer.Idle();
  designer.Tap("TestSign/Back");
  ASSERT_TRUE(designer.Await([&] { return designer.CanTap("TopView/Save"); }));
  for (int x : {2, 4, 6}) Click(x, 8);
  const Lines drawn = Tiles();
  Save("2");
  designer.Tap("Meta");
  designer.EnterLevel();
  EXPECT_EQ(Tiles(), drawn) << "the board that was left was of the level before";
}

}  // namespace
}  // namespace quillon
