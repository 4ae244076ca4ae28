/*
 * Tests which motor calls a haptic component makes on each platform, and when it makes none. Make
 * sets the platform before it adds the component, then keeps the component's device as a
 * LocalHaptics, whose recorded call names are joined into one string. The expected strings
 * therefore check the order of calls as well as their number.
 */
#include "framework/device/MorvelHaptic.h"
#include "outside/LocalHaptics.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class MorvelHapticTest : public GameTest {
 protected:
  MorvelHaptic& Make(Platform platform) {
    Game.Platform().Platform = platform;
    MorvelHaptic& haptic = Object::Make("haptic").Add<MorvelHaptic>();
    auto android = std::make_shared<HapticItem>(HapticItem{.Preset = 2, .FallbackPreset = 7});
    auto ios = std::make_shared<HapticItem>(HapticItem{.Pattern = HapticItem::Type::EMPHASIS, .Amplitude = 0.5f});
    // Fills in the medium level alone, so PlayHighDefault has nothing to play.
    haptic.MediumDefault = std::make_shared<HapticLevel>(HapticLevel{ios, android});
    motor = std::dynamic_pointer_cast<LocalHaptics>(haptic.Device);
    return haptic;
  }
  std::string Calls() const {
    std::string names;
    for (const StandIn::Call& call : motor->Calls()) names += call.Name + " ";
    return names;
  }

  std::shared_ptr<LocalHaptics> motor;
};

TEST_F(MorvelHapticTest, PlaysWhatThePhoneCanOnceItIsSwitchedOn) {
  MorvelHaptic& haptic = Make(Platform::Android);
  haptic.PlayMediumDefault();
  EXPECT_EQ(Calls(), "");
  EXPECT_TRUE(haptic.Initialize(true));
  haptic.PlayMediumDefault();
  haptic.PlayHighDefault();
  haptic.SetEnabled(false);
  haptic.PlayMediumDefault();
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = false});
  // One play gets through: the first comes before Initialize, the high one has no level and the
  // last comes after switching off. Losing the focus releases nothing on Android.
  EXPECT_EQ(Calls(), "initialise fallback preset ");
}

TEST_F(MorvelHapticTest, GivesTheMotorToAdsOnApplesPhones) {
  MorvelHaptic& haptic = Make(Platform::Ios);
  haptic.Initialize(true);
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = false});
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = true});
  haptic.PlayMediumDefault();
  // Losing the focus gives the release and regaining it the second initialise, after which playing
  // works again.
  EXPECT_EQ(Calls(), "initialise release initialise fallback emphasis ");
}

TEST_F(MorvelHapticTest, StaysOffWhereNothingCanTremble) {
  MorvelHaptic& haptic = Make(Platform::Other);
  EXPECT_FALSE(haptic.Initialize(true));
  haptic.SetEnabled(true);
  EXPECT_FALSE(haptic.IsEnabled());
}

}  // namespace
}  // namespace quillon
