#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/system/Folders.h"

namespace quillon {
namespace {

class CharacterTest : public testing::Test {
 protected:
  static RunSurroundings Surroundings() {
    RunSurroundings surroundings;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    return surroundings;
  }

  static SkeletonView& MakeGirl() {
    SkeletonView& girl = Object::Make("girl").Add<SkeletonView>();
    girl.Data = Assets::Find<SkeletonData>("girl");
    return girl;
  }

  /// With so many pixels to a unit of the girl's object.
  static std::vector<DrawItem> Draw(SkeletonView& girl, float scale) {
    ScaledPictures pictures;
    std::vector<DrawItem> items;
    Brush brush{{scale, 0, 0, -scale, 360, 1000}, 1, Everywhere, pictures, items};
    girl.Draw(brush);
    return items;
  }

  quillon::Run run_{Surroundings()};
};

}  // namespace

TEST_F(CharacterTest, LooksTheSameInTheWorldAndOnACanvas) {
  SkeletonView &inWorld = MakeGirl(), &onCanvas = MakeGirl();
  onCanvas.Place().AddRect();
  std::vector<DrawItem> one = Draw(inWorld, 100), other = Draw(onCanvas, 1);
  ASSERT_EQ(one.size(), inWorld.Data->Slots.size()) << "every slot shows something";
  ASSERT_EQ(other.size(), one.size());
  for (std::size_t i = 0; i < one.size(); ++i) {
    EXPECT_NEAR(one[i].Place.x, other[i].Place.x, 0.01) << inWorld.Data->Slots[i].Name;
    EXPECT_NEAR(one[i].Place.y, other[i].Place.y, 0.01) << inWorld.Data->Slots[i].Name;
    EXPECT_NEAR(one[i].Place.a, other[i].Place.a, 0.001) << inWorld.Data->Slots[i].Name;
  }
}

}  // namespace quillon
