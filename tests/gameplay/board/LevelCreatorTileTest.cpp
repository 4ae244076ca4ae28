/*
 * Checks how tiles look and answer in the level editor: labels, pictures, opacity, selection and
 * covering. The fixture first fills the pool in the home scene, takes the tiles back and only then
 * switches to the editor's scene, so that the layouts of the tests are shown the editor's way. The
 * tests change a tile's data or raise the editor's events and read the result from the tile's own
 * images and labels.
 */
#include "devtools/editor/LevelCreatorSpriteManager.h"
#include "gameplay/board/BoardTest.h"
#include "gameplay/board/LevelCreatorTile.h"
#include "gameplay/board/TilePicture.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// The board as the level editor shows it.
class LevelCreatorTileTest : public BoardTest {
 protected:
  using Events = SceneLevelCreatorEvents;

  LevelCreatorTileTest() {
    LayOut({{0, 0}});  // the pool is filled at home
    Tiles->ResetTiles(false);
    MorvelBase::CurrentScene()->Index = SceneName::LevelCreatorScene;
  }

  // The cast is to a reference, so a tile of another class throws here instead of giving null.
  LevelCreatorTile& Edited(int x, int layer = 1) { return dynamic_cast<LevelCreatorTile&>(At(x, 0, layer)); }
  static float Opacity(const LevelCreatorTile& tile) { return tile.TileImageNew->Tint.a; }
};

TEST_F(LevelCreatorTileTest, WritesWhatIsAskedFor) {
  LayOut({{0, 0, 1, 7}, {2, 0, 1, 0}});
  EventBus<Events::ShowDisplayToggled>::Raise({.LayerNo = true});
  auto expectLabels = [&](Events::TileDisplayToggled shown, const char* first, const char* second) {
    EventBus<Events::TileDisplayToggled>::Raise(shown);
    EXPECT_EQ(Edited(0).TileLayerNo->Content(), first);
    EXPECT_EQ(Edited(2).TileLayerNo->Content(), second);
  };
  Edited(0).TileItemData->Type = TileType::TetheredTile;
  // Layers win when both are asked for.
  expectLabels({.ShowLayers = true, .ShowType = true}, "L1", "L1");
  expectLabels({.ShowType = true}, "T5", "T0");
  // With neither asked for, the item id is written, and id 0 stands for no face.
  expectLabels({}, "ID7", "NaN");
  EXPECT_TRUE(Edited(0).TileLayerNo->IsEnabled());
  EventBus<Events::ShowDisplayToggled>::Raise({});
  EXPECT_FALSE(Edited(0).TileLayerNo->IsEnabled());
}

TEST_F(LevelCreatorTileTest, ShowsPicturesOfIdsAndKinds) {
  auto& pictures = Object::Make("editor").Add<LevelCreatorSpriteManager>();
  const SpriteRef face = Art::Find("tile/body"), lock = Art::Find("tile/shadow");
  *LevelCreatorSpriteManager::idSprites = {face, face};
  // All entries hold the same picture, so the lock seen later can only come from the list for
  // collectable obstacles.
  pictures.obstacleSprites.assign(13, face);
  pictures.collectableObstacleSprites = {{TileType::CageMatteTile, lock}};
  LayOut({{0, 0, 1, 2}, {2, 0, 1, 0}});
  LevelCreatorTile& tile = Edited(0);
  tile.TileItemData->Type = TileType::CageMatteTile;
  EventBus<Events::ShowDisplayToggled>::Raise({.Obstacles = true, .Tiles = true});
  EXPECT_EQ(tile.IdImage->Sprite, face);
  EXPECT_FALSE(Edited(2).IdImage->Sprite);
  // The tile with pictures fades so that they stand out; the one with neither id nor obstacle
  // stays solid.
  EXPECT_FLOAT_EQ(Opacity(tile), 0.2f);
  EXPECT_FLOAT_EQ(Opacity(Edited(2)), 1);
  EXPECT_EQ(tile.TypeImage->Sprite, face);

  // A change of the data is not noticed by itself; the sprite has to be chosen again.
  tile.TileItemData->InitiallyCollectable = true;
  tile.SetTileTypeSprite();
  EXPECT_EQ(tile.TypeImage->Sprite, lock);
  EXPECT_FLOAT_EQ(tile.TypeImage->Place().LocalScale().x, 0.25f);
  EXPECT_FLOAT_EQ(tile.TypeImage->Place().LocalPosition().y, -0.5f);

  // Both get fainter from where they were: 0.2 goes to 0, and 1 to 0.6.
  tile.AdjustOpacity(true);
  Edited(2).AdjustOpacity(true);
  EXPECT_FLOAT_EQ(Opacity(tile), 0);
  EXPECT_FLOAT_EQ(Opacity(Edited(2)), 0.6f);
  EventBus<Events::ShowDisplayToggled>::Raise({});
  EXPECT_FALSE(tile.TypeImage->IsEnabled() || tile.IdImage->IsEnabled());
}

TEST_F(LevelCreatorTileTest, DarkensWhatIsSelectedAndWhatIsCovered) {
  // A tile is two cells wide, so the upper one at 1 reaches over cells 1 and 2. It touches the
  // tiles at 0 and 2, but not the one at 4.
  LayOut({{0, 0, 1}, {2, 0, 1}, {4, 0, 1}, {1, 0, 2}});
  EventBus<Events::TileSelected>::Raise(
      {.TileItem = &Edited(2), .SelectedTiles = std::make_shared<TileList>(TileList{Edited(2)})});
  EXPECT_FLOAT_EQ(Edited(2).TileImageNew->Tint.r, 0.2f);
  EXPECT_FLOAT_EQ(Edited(0).TileImageNew->Tint.r, 1);

  // Three marks for the lower tiles from left to right, then one for the upper.
  auto covered = [&] {
    std::string tiles;
    for (int x : {0, 2, 4}) tiles += Edited(x).TileMask->IsEnabled() ? 'x' : '-';
    return tiles + (Edited(1, 2).TileMask->IsEnabled() ? 'x' : '-');
  };
  EXPECT_EQ(covered(), "xx--");
  Tiles->ToggleTileVisibility(1, 1);
  EXPECT_EQ(covered(), "----") << "the upper layer is hidden";
  Tiles->ToggleTileVisibility(1, 2);
  EXPECT_EQ(covered(), "xx--");
  // Taking the upper tile away has to uncover those below without any further event.
  Tiles->RemoveTileObject(Edited(1, 2));
  EXPECT_FALSE(Edited(0).TileMask->IsEnabled());
}

TEST_F(LevelCreatorTileTest, ComesBackFromThePoolUnselected) {
  LayOut({{0, 0}});
  const Ref<LevelCreatorTile> tile = Edited(0);
  EventBus<Events::TileSelected>::Raise(
      {.TileItem = tile, .SelectedTiles = std::make_shared<TileList>(TileList{tile})});
  Tiles->ResetTiles(false);
  LayOut({{0, 0}});
  // Unless the pool hands out the very same object, the check below would say nothing about a
  // selection left behind.
  ASSERT_EQ(&Edited(0), tile.Get());
  tile->SetLevelCreatorDisplay();
  EXPECT_FLOAT_EQ(tile->TileImageNew->Tint.r, 1);
}

TEST_F(LevelCreatorTileTest, TellsTheEditorOfTaps) {
  LayOut({{0, 0}});
  Heard<Events::ClickActionTileItem> taps;
  IMorvelClickable& tile = Edited(0);
  // Press and release are one tap, so only one event may come of them.
  tile.OnClick(ClickType::RIGHT);
  tile.OnClickRelease(ClickType::RIGHT, true);
  EXPECT_EQ(taps.Events.size(), 1u);
}

}  // namespace
}  // namespace quillon
