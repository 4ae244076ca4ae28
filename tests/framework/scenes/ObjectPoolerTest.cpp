/*
 * Checks a pool that clones a template ahead of time, hands the copies out by tag or template and
 * takes them back. Setting up and resizing are tasks spread over frames, so the tests play some
 * time before they count. Free copies are children of the pooler, which is why its child count
 * tells the pool's size as long as none has been moved elsewhere.
 */
#include "engine/core/Log.h"
#include "framework/scenes/ObjectPooler.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class ObjectPoolerTest : public GameTest {
 protected:
  ObjectPoolerTest() : pooler(Object::Make("pooler").Add<ObjectPooler>()), tile(Object::MakeTemplate("Tile")) {}
  // The template was made by MakeTemplate and is given back by hand; the fixture keeps only a
  // reference to it.
  ~ObjectPoolerTest() override { Object::FreeTemplate(tile); }

  void Initialize(std::int32_t size, bool autoExpand = false) {
    pooler.Initialize({{"Tiles", tile, "tile", size, autoExpand}});
    // One copy comes at once and up to five more with each frame, so size / 5 + 2 frames are
    // enough: 40 copies need 8 frames after the first and get 10.
    Play(0.02 * (size / 5 + 2));
  }
  std::size_t Copies() const { return pooler.Owner().Children().size(); }

  ObjectPooler& pooler;
  Object& tile;
};

TEST_F(ObjectPoolerTest, HandsOutTheSameCopiesAgain) {
  Initialize(1);
  Object* copy = pooler.Generate("tile", {3, 4, 0});
  ASSERT_TRUE(copy && copy->IsActive());
  EXPECT_EQ(copy->Tag(), "tile");
  EXPECT_EQ(copy->Place().Position(), (Vec3{3, 4, 0}));
  EXPECT_EQ(pooler.Generate(tile), nullptr) << "there is only one";
  pooler.DisableObject(*copy);
  // Handing the same copy back twice must not list it twice. Otherwise the two Generate calls
  // below would both return it, and two users would share one object.
  pooler.DisableObject(*copy);
  EXPECT_FALSE(copy->IsActive());
  EXPECT_EQ(pooler.Generate(tile), copy);
  EXPECT_EQ(pooler.Generate("tile"), nullptr);
  EXPECT_EQ(pooler.Generate("cloud"), nullptr);
  // A copy is no key to its pool; only the template or the tag is.
  EXPECT_EQ(pooler.Generate(*copy), nullptr);
}

TEST_F(ObjectPoolerTest, MayGrowWhenItIsEmpty) {
  Initialize(0, true);
  Object* copy = pooler.Generate("tile");
  ASSERT_TRUE(copy && copy->IsActive());
  EXPECT_EQ(copy->Tag(), "tile");
  pooler.DisableObject(*copy);
  EXPECT_EQ(pooler.Generate("tile"), copy);
}

TEST_F(ObjectPoolerTest, MakesItsCopiesOverSeveralFrames) {
  Task<> task = pooler.Initialize({{"Tiles", tile, "tile", 7}});
  std::vector<std::size_t> counts{Copies()};
  while (task.IsRunning()) Frame(), counts.push_back(Copies());
  // Seven copies arrive as 1 at once, then 5, then the last 1.
  EXPECT_EQ(counts, (std::vector<std::size_t>{1, 6, 7}));
}

TEST_F(ObjectPoolerTest, FollowsTheNumberThatIsNeeded) {
  Initialize(40);
  // The 0.1 s lets the resizing task add or detach copies before they are counted.
  auto resize = [&](std::int32_t count) { pooler.CheckToResizePool("tile", count), Play(0.1); };
  // 19 copies too many are kept, while the 20 too many at resize(23) further down are let go.
  resize(21);
  EXPECT_EQ(Copies(), 40u) << "a few too many do no harm";
  resize(43);
  EXPECT_EQ(Copies(), 43u);

  // Surplus copies leave the pooler and become roots of the world until they are destroyed, so the
  // count of roots tells how many still wait.
  std::size_t others = World::Roots().size();
  resize(23);
  EXPECT_EQ(Copies(), 23u);
  // With the 0.1 s from resize, 2.92 s have passed and 19 of the 20 surplus copies are gone; the
  // last one follows by 3.07 s.
  Play(2.82);
  EXPECT_EQ(World::Roots().size(), others + 1) << "they go one after the other";
  Play(0.15);
  EXPECT_EQ(World::Roots().size(), others);
}

TEST_F(ObjectPoolerTest, ForgetsCopiesThatDiedElsewhere) {
  Initialize(3);
  Object& board = Object::Make("board");
  Object* taken = pooler.Generate("tile");
  taken->SetParent(&board);
  Object* given = pooler.Generate("tile");
  given->SetParent(&board);
  pooler.DisableObject(*given);
  // One copy is still in use and the other was handed back when their board dies. Asking for the
  // same size of 3 must make up for what was lost, and no dead copy may be handed out.
  board.Destroy();
  Frame();
  pooler.CheckToResizePool("tile", 3);
  Play(0.1);
  for (int i = 0; i < 3; ++i) EXPECT_NE(pooler.Generate("tile"), nullptr) << i;
  EXPECT_EQ(pooler.Generate("tile"), nullptr);
}

TEST_F(ObjectPoolerTest, BeginsAnewWhenItIsSetUpAgain) {
  pooler.Initialize({{"Tiles", tile, "tile", 3}});  // which isn't done with it yet
  // The first copy is made within the call to Initialize, so there is one to take although the
  // set-up still runs.
  Object* old = pooler.Generate("tile");
  Initialize(1);
  pooler.DisableObject(*old);
  EXPECT_TRUE(old->IsActive()) << "no pool knows it any more";
  EXPECT_NE(pooler.Generate("tile"), nullptr);
}

TEST_F(ObjectPoolerTest, ReportsPoolsThatCannotBe) {
  PoolableType type{"Tiles", tile, "tile"};
  Task<> twice = pooler.Initialize({type, type}), unknown = pooler.CheckToResizePool("cloud", 1);
  EXPECT_TRUE(twice.HasFailed() && unknown.HasFailed());
  // A failed task logs its error when it is dropped without anybody having taken the error, and
  // asking HasFailed doesn't count as taking it. The capture must therefore exist before the two
  // tasks are overwritten.
  LogCapture unwatched;
  twice = {}, unknown = {};
  EXPECT_EQ(unwatched.Errors().size(), 2u);
}

}  // namespace
}  // namespace quillon
