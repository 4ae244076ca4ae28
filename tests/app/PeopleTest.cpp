/*
 * Checks that people built on a shared base skeleton get each picture from a layered drawing, in
 * the right place and under the right name. Two tests parse short descriptions and look at the
 * result or the warnings; the third walks through the built atlas and looks up each layer in the
 * data of its person. All need the fixture's run, which offers the shipped assets; the log capture
 * is declared before it and so hears the start as well.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Assets.h"
#include "engine/system/Folders.h"
#include "support/ShippedAssets.h"

namespace quillon {
namespace {

/// The people of the episodes, who share one skeleton and take their skins from a layered drawing each.
class PeopleTest : public testing::Test {
 protected:
  LogCapture log_;
  quillon::Run run_{WithShippedAssets()};
};

TEST_F(PeopleTest, LayersLieWhereTheyWereDrawnHoweverTheirBonesStand) {
  // The arm is turned and mirrored and the hand is turned once more, so a picture that merely
  // followed its bones would end up askew.
  std::optional<SkeletonData> data = FromJson<SkeletonData>(R"({
    "Base": "person", "Drawing": "people/mia", "DrawingCenter": [0, 650], "DrawnSkins": ["default"],
    "Bones": [{"Name": "body", "At": [0, 300]}, {"Name": "arm-r", "At": [80, 200], "Turn": 30, "Scale": [-1, 1]},
              {"Name": "hand-r", "At": [-30, -100], "Turn": 100}]})");
  ASSERT_TRUE(data);
  // The description has no animations of its own, so this one must come from the base.
  EXPECT_TRUE(data->FindAnimation("happy"));
  Affine hand;
  // Multiplies body, arm and hand into one transform from the hand outwards. This relies on the
  // list having parents before their children.
  for (const SkeletonBone& bone : data->Bones) {
    if (bone.Name == "body" || bone.Name == "arm-r" || bone.Name == "hand-r") hand = hand * bone.ToOuter();
  }
  const SkeletonPicture* palm = data->FindSkin("default")->Find("hand-r", "palm");
  ASSERT_TRUE(palm);
  EXPECT_EQ(palm->Sprite->Name, "people/mia/default.hand-r.palm");
  // The bones must cancel out, leaving only the shift by DrawingCenter: (100, 50) plus (0, 650) is
  // (100, 700).
  Vec2 corner = hand * palm->ToOuter() * Vec2{100, 50};
  EXPECT_NEAR(corner.x, 100, 0.1);
  EXPECT_NEAR(corner.y, 700, 0.1);
}

TEST_F(PeopleTest, AMissingBaseOrLayerIsNamed) {
  FromJson<SkeletonData>(R"({"Base": "nobody"})");
  ASSERT_FALSE(log_.Warnings().empty());
  EXPECT_TRUE(log_.Warnings().back().find("there is no base nobody") != std::string::npos);
  FromJson<SkeletonData>(R"({"Base": "person", "Drawing": "people/mia", "DrawnSkins": ["wings"]})");
  EXPECT_TRUE(log_.Warnings().back().find("skin wings: people/mia has no layer of it") != std::string::npos);
}

/// A layer whose name has a slip would silently be missing: somebody would lose their eyes for a blink.
TEST_F(PeopleTest, EveryLayerIsWornAndEveryFaceIsWhole) {
  Atlas atlas(Folders::Built() / "quillon.atlas");
  int layers = 0;
  for (const Sprite& sprite : atlas.Sprites()) {
    const std::filesystem::path name = sprite.Name;
    if (!sprite.Name.starts_with("people/") || !name.has_extension()) continue;
    SCOPED_TRACE(sprite.Name);
    std::istringstream parts(name.filename());
    std::string skin, slot, picture;
    // Splits at the dots: default.hand-r.palm gives the skin default, the slot hand-r and the
    // picture palm. A name of two parts leaves the picture empty, and the one that the slot
    // usually shows is looked up instead.
    for (std::string* part : {&skin, &slot, &picture}) std::getline(parts, *part, '.');
    std::shared_ptr<SkeletonData> data = Assets::Find<SkeletonData>(name.parent_path().filename().native());
    ASSERT_TRUE(data && data->FindSkin(skin));
    auto usual = std::ranges::find(data->Slots, slot, &SkeletonSlot::Name);
    ASSERT_NE(usual, data->Slots.end());
    EXPECT_TRUE(data->FindSkin(skin)->Find(slot, picture.empty() ? usual->Shows : picture));
    ++layers;

    // The animations are checked against the default skin only: each picture that a slot shows at
    // some moment must exist there.
    if (skin != "default") continue;
    for (const auto& [mood, animation] : data->Animations) {
      for (const SlotMotion& motion : animation.Slots) {
        for (const Moment<std::string>& moment : motion.Shows.All())
          ASSERT_TRUE(data->FindSkin(skin)->Find(motion.Slot, moment.Value)) << motion.Slot << " " << moment.Value;
      }
    }
  }
  // An atlas without people would pass the loop without a single check.
  EXPECT_GT(layers, 0);
}

}  // namespace
}  // namespace quillon
