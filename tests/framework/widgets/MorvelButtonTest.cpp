/*
 * Checks when a MorvelButton accepts a click and what it sends out: its action, an event with the
 * sound flag, and a haptic preset. Further tests cover the press effects, which shrink the button
 * and must neither lose clicks nor leave a wrong scale behind. Buttons are built from JSON, and
 * fingers are played by Tap, Press and Release, with Play giving the effects time to finish.
 * Clicks in the fixture is the shared counter that the default action raises.
 */
#include "engine/core/Log.h"
#include "engine/system/Answers.h"
#include "engine/ui/arranging/ScrollView.h"
#include "framework/device/MorvelHaptic.h"
#include "framework/widgets/ClickableTransform.h"
#include "framework/widgets/HsvButtonEffectController.h"
#include "framework/widgets/MorvelButton.h"
#include "framework/widgets/WidgetTest.h"
#include "outside/Haptics.h"
#include "support/Heard.h"

namespace quillon {
namespace {

class MorvelButtonTest : public WidgetTest {
 protected:
  // The text in rest goes in the middle of the JSON object, so it must end with a comma.
  // HapticPower None keeps taps silent unless a test chooses another power.
  MorvelButton& BuildButton(std::string_view rest = "") {
    Object& object = Build(JoinText(R"({"name": "Play", "rect": {"size": [400, 200]}, "Image": {}, )", rest,
                                    R"("MorvelButton": {"HapticPower": "None"}})"));
    MorvelButton& button = *object.Get<MorvelButton>();
    button.SetClickAction([this] { ++Clicks; });
    return button;
  }
  // Starts the count anew, so the answer is for this tap alone.
  int ClicksAfterATap(const MorvelButton& button) {
    Clicks = 0;
    Tap(button.Owner());
    return Clicks;
  }

  int Clicks = 0;
};

TEST_F(MorvelButtonTest, ObeysTheInputLockUnlessItBypassesIt) {
  MorvelButton& button = BuildButton();
  Heard<CoreEvents::MorvelButtonPressed> pressed;
  EXPECT_EQ(ClicksAfterATap(button), 1);
  ASSERT_EQ(pressed.Events.size(), 1u);
  EXPECT_TRUE(pressed.Events[0].PlaySound);

  BlockInput(true);
  EXPECT_EQ(ClicksAfterATap(button), 0);
  BlockInput(false);
  button.SetClickableStatus(false);
  EXPECT_EQ(ClicksAfterATap(button), 0);
  // Refused taps raise no event either, so there is still just the one from the first tap.
  EXPECT_EQ(pressed.Events.size(), 1u);

  BlockInput(true);
  // The bypass overrides both hindrances, as the input is locked and the button is still set to
  // not clickable.
  button.SetBypass(true);
  button.PlayButtonSound = false;
  EXPECT_EQ(ClicksAfterATap(button), 1);
  EXPECT_FALSE(pressed.Events.back().PlaySound);

  // Takes away the bypass and all other hindrances, so that only the inactive object can be the
  // reason.
  button.SetBypass(false);
  button.SetClickableStatus(true);
  BlockInput(false);
  button.Owner().SetActive(false);
  EXPECT_FALSE(button.IsClickable());
}

TEST_F(MorvelButtonTest, ANewActionReplacesTheLast) {
  MorvelButton& button = BuildButton();
  int others = 0;
  button.SetClickAction([&] { ++others; });
  // This action doesn't run yet: the first tap adds 1 only. After SetButton a tap runs both, and 1
  // + 1 + 10 = 12.
  button.SetActionOnClick([&] { others += 10; });
  EXPECT_EQ(ClicksAfterATap(button), 0);
  EXPECT_EQ(others, 1);
  button.SetButton();
  Tap(button.Owner());
  EXPECT_EQ(others, 12) << "the further action counts from now on, and the old engine's button is gone";
}

TEST_F(MorvelButtonTest, ShrinksUnderTheFinger) {
  MorvelButton& button = BuildButton(R"("scale": 2, "ColorShift": {"enabled": false, "Value": 0.8},
                                        "HsvButtonEffectController": {}, )");
  auto scale = [&] { return button.Place().LocalScale().x; };
  ColorShift& shift = *button.Owner().Get<ColorShift>();

  Press(button.Owner());
  Play(0.12);
  // The effect works from the button's own scale: 5 percent off 2 is 1.9. The colour shift is on
  // only while the finger is down.
  EXPECT_NEAR(scale(), 1.9f, 1e-4f);
  EXPECT_TRUE(shift.IsEnabled());
  Release(button.Owner());
  Play(0.12);
  EXPECT_NEAR(scale(), 2, 1e-4f);
  EXPECT_FALSE(shift.IsEnabled());

  button.SetClickableStatus(false);
  Press(button.Owner());
  Play(0.12);
  EXPECT_NEAR(scale(), 2, 1e-4f);
  EXPECT_FALSE(shift.IsEnabled());
  Release(button.Owner());

  button.SetClickableStatus(true);
  Press(button.Owner());
  Play(0.12);
  // Hiding the button must end the press by itself, since the finger is lifted only when the
  // button can no longer notice it.
  button.Owner().SetActive(false);
  Release(button.Owner());
  Play(0.12);
  EXPECT_NEAR(scale(), 2, 1e-4f) << "hidden under the finger";
}

TEST_F(MorvelButtonTest, IsClickedAtItsVeryEdgeThoughItShrinks) {
  // At 0.93 the half width shrinks from 200 to 186, so a finger at 199 is outside what is drawn.
  // The click still counts, because the full size decides; 240 is outside that too.
  MorvelButton& button = BuildButton(R"("HsvButtonEffectControllerWithDrag": {"CustomScale": 0.93}, )");
  Press(button.Owner(), {199, 0});
  Play(0.12);
  Release(button.Owner(), {199, 0});
  EXPECT_EQ(Clicks, 1);
  Press(button.Owner(), {199, 0});
  Play(0.12);
  Release(button.Owner(), {240, 0});
  EXPECT_EQ(Clicks, 1);
}

TEST_F(MorvelButtonTest, IsClickedByALongPressThoughItWasMadeBeforeItGrew) {
  // Built at scale 0, the button must not take that as its resting scale, or the release would
  // bring it back to nothing instead of to 1.
  MorvelButton& button = BuildButton(R"("scale": 0, "HsvButtonEffectController": {}, )");
  button.Place().SetLocalScale(1);
  Press(button.Owner());
  Play(0.12);
  Release(button.Owner());
  EXPECT_EQ(Clicks, 1);
  Play(0.12);
  EXPECT_NEAR(button.Place().LocalScale().x, 1, 1e-4f);
}

TEST_F(MorvelButtonTest, InAListADragScrollsUnlessTheButtonKeepsIt) {
  // The two effects differ in who gets the drag. The one with drag hands it to the list, which
  // scrolls and costs the click; the other keeps it, so the list stays put and the release clicks.
  for (bool keepsDrags : {false, true}) {
    Clicks = 0;
    Object& list = Build(JoinText(R"({"name": "List", "rect": {"size": [600, 300]}, "ScrollView": {"Content": "Rows"},
      "children": [ {"name": "Rows", "rect": {"anchor": "stretchTop", "pivot": [0.5, 1], "size": [0, 2000]}, "children": [
        {"name": "Play", "rect": {"anchor": "top", "pivot": [0.5, 1], "size": [400, 200]}, "Image": {}, "MorvelButton": {}, ")",
                                  keepsDrags ? "HsvButtonEffectController" : "HsvButtonEffectControllerWithDrag",
                                  R"(": {}} ]} ]})"));
    Object &rows = *list.FindChild("Rows"), &play = *rows.FindChild("Play");
    play.Get<MorvelButton>()->SetClickAction([&] { ++Clicks; });
    Play(0.4);
    // Read after the list has had time to settle, so that any later rise comes from the drag.
    float rest = rows.Place().LocalPosition().y;
    Vec2 start = PointOn(play);
    Input::Press(start), Frame();
    for (float up : {20.f, 40.f, 60.f}) Input::Move(start + Vec2{0, up}), Frame();
    EXPECT_EQ(rows.Place().LocalPosition().y > rest, !keepsDrags);
    Input::Release(start + Vec2{0, 60}), Frame();
    EXPECT_EQ(Clicks, keepsDrags ? 1 : 0);
    Play(0.2);
    EXPECT_NEAR(play.Place().LocalScale().x, 1, 1e-4f);
    // Clears the list away before the next round builds its own in the same place.
    list.Parent()->Destroy();
    Frame();
  }
}

TEST_F(MorvelButtonTest, TremblesAsStrongAsItSays) {
  // Stands in for the device and keeps only the last preset it was asked to play. It claims full
  // support, so that the helper has no cause to hold presets back.
  class Recorder final : public Haptics {
   public:
    int Preset = -1;
    bool IsSupported() const override { return true; }
    bool MeetsAdvancedRequirements() const override { return true; }
    void Initialise() override {}
    void Release() override {}
    void PlayConstant(float, float, float) override {}
    void PlayEmphasis(float, float) override {}
    void PlayPreset(int preset) override { Preset = preset; }
    void SetFallbackPreset(int) override {}
  };
  auto recorder = std::make_shared<Recorder>();
  auto& haptic = Object::Make("Haptic").Add<MorvelHaptic>();
  haptic.Device = recorder;
  haptic.Initialize(true);
  auto level = [](std::int32_t preset) {
    auto item = std::make_shared<HapticItem>(HapticItem{.Preset = preset});
    // The same item serves both platforms, so the result doesn't depend on which one the test runs
    // as.
    return Asset<HapticLevel>(std::make_shared<HapticLevel>(HapticLevel{.ItemIos = item, .ItemAndroid = item}));
  };
  haptic.LowDefault = level(1), haptic.MediumDefault = level(2), haptic.HighDefault = level(3);
  MorvelBase::Instance()->MorvelHaptic = &haptic;

  MorvelButton& button = BuildButton();
  for (auto [power, preset] :
       {std::pair(HapticPower::Low, 1), {HapticPower::Medium, 2}, {HapticPower::High, 3}, {HapticPower::None, -1}}) {
    // Set back each round, or None would seem to play the preset of the round before.
    recorder->Preset = -1;
    button.HapticPower = power;
    EXPECT_EQ(ClicksAfterATap(button), 1);
    EXPECT_EQ(recorder->Preset, preset);
  }
}

TEST_F(MorvelButtonTest, ABlockedEffectIgnoresFingers) {
  Object& button = BuildButton(R"("HsvButtonEffectController": {},)").Owner();
  auto& effect = *button.Get<HsvButtonEffectController>();
  // A default scale unlike the current 1 gives the effect away: a tap it handles ends at 2, a
  // blocked one leaves 1. The blocked round must come first, while the scale is still 1.
  effect.SetDefaultScale({2, 2, 1});
  for (bool isBlocked : {true, false}) {
    effect.SetBlock(isBlocked);
    Tap(button);
    Play(0.2);
    EXPECT_EQ(button.Place().LocalScale().x, isBlocked ? 1 : 2);
  }
}

TEST_F(MorvelButtonTest, AProbeTellsOfTheClicksThatCount) {
  Object& probe = Build(R"({"rect": {"size": [400, 200]}, "Image": {}, "ClickableTransform": {"Name": "Sky"}})");
  LogCapture log;
  Tap(probe);
  BlockInput(true);
  Tap(probe);
  // Two taps but one line: the tap under the input lock isn't reported.
  EXPECT_EQ(std::ranges::count(log.Lines(LogLevel::Info), "MorvelGames: On Game Object Click Sky"), 1);
}

}  // namespace
}  // namespace quillon
