/*
 * Steps a whole run by hand and counts, stops, restarts and draws the particles of systems whose
 * emitters are mostly written as JSON. Systems on child objects belong to the one above: they
 * restart with it and keep it playing. Expected numbers follow from rate, life and the length of
 * the steps, so changing a step changes them too.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/scene/Object.h"

namespace quillon {
namespace {

class ParticleTest : public testing::Test {
 protected:
  static ParticleSystem& Make(std::string_view emitter, Object* parent = nullptr) {
    ParticleSystem& system = Object::Make("effect", parent).Add<ParticleSystem>();
    system.Emitter = std::make_shared<ParticleEmitter>(*FromJson<ParticleEmitter>(emitter));
    return system;
  }
  void Step(double seconds) { run_.Step(seconds); }
  static std::vector<DrawItem> Draw(ParticleSystem& system) {
    ScaledPictures pictures;
    std::vector<DrawItem> items;
    // Ten pixels make a unit and y is turned over, so what flies up gets negative pixel rows. The
    // brush's half opacity must show up in the tint.
    Brush brush{Affine{10, 0, 0, -10, 0, 0} * system.Place().World(), 0.5f, Everywhere, pictures, items};
    system.Draw(brush);
    return items;
  }

  quillon::Run run_{RunSurroundings()};
};

}  // namespace

TEST_F(ParticleTest, ComeInBurstsAndAtARate) {
  ParticleSystem& system = Make(R"({"Bursts": [{"Count": 5}, {"Time": 0.5, "Count": 3}], "Rate": 10, "Duration": 1,
                                    "Life": 100})");
  std::vector<std::size_t> counts;
  for (int frame = 0; frame < 6; ++frame) {
    Step(0.25);
    counts.push_back(system.Count());
  }
  // The first step gives 5 + 2 (of 2.5) = 7. The burst set for 0.5 is not yet in at the end of the
  // second step, 5 + 5 = 10, but comes with the third, 8 + 7 = 15. After a second the rate has
  // given its 10, and the count stays at 18.
  EXPECT_EQ(counts, (std::vector<std::size_t>{7, 10, 15, 18, 18, 18}));
  EXPECT_TRUE(system.IsPlaying());

  // Counts far beyond what an integer or the memory could hold must end at the fixed limit.
  ParticleSystem& flood = Make(R"({"Bursts": [{"Count": 2000000000}], "Rate": 1e30, "Duration": 1e30})");
  Step(0.25);
  EXPECT_EQ(flood.Count(), ParticleEmitter::MostParticles);
}

TEST_F(ParticleTest, StopAndRestartWithThoseBelow) {
  ParticleSystem& system = Make(R"({"Rate": 8, "Duration": 1, "Loops": true, "Life": 1})");
  ParticleSystem& below = Make(R"({"Bursts": [{"Count": 3}], "Life": 3})", &system.Owner());
  Step(0.5);
  EXPECT_EQ(below.Count(), 3u);
  system.Stop();
  Step(0.5);
  // Half a second at 8 a second gave 4. None is added after the stop, and with a life of 1 they
  // are still there at second 1 but gone at 1.5.
  EXPECT_EQ(system.Count(), 4u) << "those on their way go on";
  Step(0.5);
  EXPECT_EQ(system.Count(), 0u);
  EXPECT_TRUE(system.IsPlaying()) << "one below still does";

  system.Restart();
  EXPECT_EQ(below.Count(), 0u);
  Step(0.5);
  EXPECT_EQ(system.Count(), 4u);
  EXPECT_EQ(below.Count(), 3u);
}

TEST_F(ParticleTest, RemoveTheirObjectWhenAllHaveEnded) {
  ParticleSystem& system = Make(R"({"Bursts": [{"Count": 3}], "Life": 0.2})");
  Make(R"({"Bursts": [{"Count": 3}], "Life": 1})", &system.Owner());
  system.RemovesItself = true;
  // The reference turns false when the object is destroyed, so it can still be asked afterwards.
  Ref<Object> object = system.Owner();
  for (double time = 0; time < 0.9; time += 0.1) Step(0.1);
  // The parent's own particles live for 0.2 seconds, so it is the longer-lived ones below that
  // keep the object.
  EXPECT_TRUE(object);
  Step(0.3);
  Step(0.1);
  EXPECT_FALSE(object);
}

TEST_F(ParticleTest, AreDrawnWhereTheyFly) {
  Bitmap pixels(20, 10);
  Sprite spark{"spark", {20, 10}, {0, 0, 20, 10}, {}, pixels.View(), 1};
  auto emitter = std::make_shared<ParticleEmitter>();
  emitter->Bursts = {{0, 1}};
  emitter->Direction = {90, 90};
  emitter->Speed = {100, 100};
  // With a hundred to the unit this is 0.4 units of width; the height follows from the sprite's
  // shape, 20 by 10, as half of that.
  emitter->Size = {40, 40};
  emitter->Life = {4, 4};
  emitter->ColorOverLife = Timeline<Color>({{0, White, Ease::Linear}, {1, {1, 1, 1, 0}}});
  emitter->Sprites = {&spark};

  for (bool staysInWorld : {false, true}) {
    emitter->StaysInWorld = staysInWorld;
    ParticleSystem& system = Object::Make("spark").Add<ParticleSystem>();
    system.Emitter = std::make_shared<ParticleEmitter>(*emitter);
    system.Place().SetPosition({5, 0});
    // The first step brings the particle forth and the second ages it by one second. Had it aged
    // in both, it would be 1.1 units up and the corner at -12.
    Step(0.1);
    Step(1);
    system.Place().SetPosition({7, 0});
    std::vector<DrawItem> items = Draw(system);
    ASSERT_EQ(items.size(), 1u);
    // A unit up after a second, where ten pixels are a unit: 0.4 units wide and 0.2 high.
    Vec2 corner = items[0].Place * Vec2{0, 0};
    Vec2 end = items[0].Place * Vec2{float(items[0].Picture.Width), float(items[0].Picture.Height)};
    // Moved from 5 to 7 units after its birth, a particle that stays in the world is centred on
    // pixel 50, one that goes along with its system on 70, each 4 pixels wide.
    EXPECT_NEAR(corner.x, staysInWorld ? 48 : 68, 0.01);
    EXPECT_NEAR(corner.y, -11, 0.01);
    EXPECT_NEAR(end.x, staysInWorld ? 52 : 72, 0.01);
    EXPECT_NEAR(end.y, -9, 0.01);
    // A quarter of its life of 4 seconds has passed, so 0.75 of the opacity is left, halved by the
    // brush.
    EXPECT_NEAR(items[0].Tint.a, 0.5 * 0.75, 0.01);
    system.Owner().Destroy();
  }
}

}  // namespace quillon
