#include "SceneTest.h"

namespace quillon {
namespace {

class GameplaySceneTest : public SceneTest {
 protected:
  /// Nine tiles in a row of threes, apart from each other.
  static Places Apart(int count) {
    Places places;
    for (int i = 0; i < count; i++) places.push_back({i % 8 * 2, i / 8 * 2});
    return places;
  }
};

TEST_F(GameplaySceneTest, WinsALevel) {
  Open(Make({Apart(9)}));
  EXPECT_EQ(Scene().TilesInPlay().size(), 9u);
  for (int i = 0; i < 9; i++) {
    Tap(*Scene().TilesInPlay().front());
    Settle();
  }
  Play(1);
  EXPECT_EQ(Home.Visits, 1);
}

}  // namespace
}  // namespace quillon
