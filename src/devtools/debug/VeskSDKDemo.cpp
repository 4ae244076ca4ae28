/*
 * Lets a developer call the configuration library by hand and see the outcome. OnStarted frees the
 * buttons, then sets up the features and the event collector that the other methods use. Each
 * handler passes on field contents or fixed demo values and then replaces the text in the value
 * area, so only the latest outcome is on screen. Changes to attributes end in ShowAttributes, and
 * changes to the clock in ShowClock, which read the state back from the library.
 */
#include "devtools/debug/VeskSDKDemo.h"

#include "config/vesk/DemoClient.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "config/vesk/helper/VeskLogger.h"
#include "engine/Run.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/json/Json.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

void VeskSDKDemo::OnStarted() {
  // Input is blocked until the application's shell frees it, and this screen has none.
  std::vector<MorvelButton*> buttons;
  Owner().GetAllInChildren(buttons);
  for (MorvelButton* button : buttons) button->SetBypass(true);
  SetToValueArea("Each button makes one call of the library. What comes of it stands here.");

  // The callback ignores the map it is handed and activates the features through the library's
  // instance.
  DemoClient::InitializeVesk(DemoClient::LocalFeatures(),
                             [](FeatureMap*) { Vesk::GetInstance()->ActivateFeatures(Vesk::Print::Yes); });
  // The app and the signing secret come from the settings of the run, while the other values are
  // fixed for the demo.
  const Settings& settings = Run::Current().Settings();
  EventCollectorService::Init({.UserId = "veskUserTest",
                               .App = settings.Text("vesk_demo_app"),
                               .Version = "333",
                               .AdvertisingId = "veskDemoAdvertisingId",
                               .SecretKey = settings.Text("vesk_signing_secret")},
                              /*enabled=*/true);
}

// Both counters are written out in each step, so SetLevel and SetGem needn't touch these texts.
void VeskSDKDemo::OnStep() {
  LevelText->SetContent(JoinText("level: ", level_));
  GemText->SetContent(JoinText("gem: ", gem_));
}

// Attributes and features.

void VeskSDKDemo::ShowAttributes() {
  std::string text = "Attributes ";
  // {"a":1,"b":2} is shown as {"a":1, "b":2}. Commas inside a value get a space too, which changes
  // the display but not the attribute.
  for (const char letter : ToJson(Vesk::GetInstance()->Attributes)) {
    text += letter;
    if (letter == ',') text += ' ';  // where lines can break
  }
  SetToValueArea(text);
}

void VeskSDKDemo::AddAttribute() {
  // Key and value go in as typed, so a number entered here is passed as text, while SetLevel and
  // SetGem pass integers.
  VeskAttribute::SetAttribute(AttributeKey->Content(), AttributeValue->Content());
  ShowAttributes();
}

void VeskSDKDemo::RemovAttribute() {
  VeskAttribute::RemoveAttribute(AttributeKey->Content());
  ShowAttributes();
}

void VeskSDKDemo::SetLevel() {
  // Raised before it is sent, so the first press sends 1. The count is this screen's own: a
  // "level" entered or removed by hand doesn't change it.
  VeskAttribute::SetAttribute("level", ++level_);
  ShowAttributes();
}

void VeskSDKDemo::SetGem() {
  VeskAttribute::SetAttribute("gem_balance", ++gem_);
  ShowAttributes();
}

void VeskSDKDemo::FetchFeatures() {
  DemoClient::FetchFeatures();
  // Tells only that the request was made, as no result is read here. GetFeatureValue shows the
  // values.
  SetToValueArea("The features are asked for.");
}

void VeskSDKDemo::GetFeatureValue() {
  using Demo = DemoClient;
  // Type and key are paired by hand in each line, so a new feature needs both to match.
  const std::string lines[] = {
      "BalanceFeature " + ToJson(Demo::GetFeatureValue<Demo::BalanceFeature>(Demo::KeyBalanceFeature)),
      "Feature1 " + ToJson(Demo::GetFeatureValue<Demo::TestFeature1>(Demo::KeyFeature1)),
      "Feature2 " + ToJson(Demo::GetFeatureValue<Demo::TestFeature2>(Demo::KeyFeature2))};
  for (const std::string& line : lines) VeskLogger::Log(line);
  SetToValueArea(JoinText(lines[0], "\n", lines[1], "\n", lines[2]));
}

// Events.

void VeskSDKDemo::SetUserProperty() {
  EventCollectorService::SetUserProperty(UserPropertyKey->Content(), UserPropertyValue->Content());
  SetToValueArea("The user property goes with every event from now on.");
}

void VeskSDKDemo::SetSessionProperty() {
  EventCollectorService::SetSessionProperty(SessionPropertyKey->Content(), SessionPropertyValue->Content());
  SetToValueArea("The session property goes with every event from now on.");
}

// The timestamp is a fixed word and no time. The two events differ in the value of "test", by
// which they can be told apart.
static std::vector<VeskEventParam> DemoParameters(const char* test) {
  return {{"test", test}, {"event_timestamp", "demo_timestamp"}};
}

void VeskSDKDemo::LogEvent() {
  EventCollectorService::LogEvent("test_event", DemoParameters("event"));
  SetToValueArea("test_event is logged.");
}

void VeskSDKDemo::LogCriticalEvent() {
  EventCollectorService::LogEvent("critical_event", DemoParameters("critical"),
                                  EventCollectorService::Urgency::Critical);
  SetToValueArea("critical_event is logged.");
}

void VeskSDKDemo::UpdateBatchConstants() {
  EventCollectorService::UpdateBatchConstants(
      {.BatchSize = 5, .CriticalBatchSize = 25, .BatchCount = 100, .AttemptCount = 1});
  SetToValueArea("Events go in batches of 10 now, the least there is.");
}

// The clock.

void VeskSDKDemo::ShowClock() {
  SetToValueArea(JoinText("Trusted time ", TimeCorrectionService::GetTimeMillis(), "\nLocal time ",
                          TimeCorrectionService::GetLocalTimeMillis(), "\nThe device's clock ",
                          TimeCorrectionService::GetTimeCheat() ? "was moved." : "is believed."));
}

// The five clock buttons share this and differ only in the function they hand over. That function
// gets the sum in seconds, and the clock is shown afterwards.
void VeskSDKDemo::MoveClock(void (*move)(double seconds)) {
  const auto seconds = ParseNumber<std::int32_t>(SecondsValue->Content());
  const auto minutes = ParseNumber<std::int32_t>(MinutesValue->Content());
  const auto hours = ParseNumber<std::int32_t>(HoursValue->Content());
  // One readable field is enough and the others count as 0. A typed 0 is a number too, so it
  // passes.
  if (!seconds && !minutes && !hours) return SetToValueArea("Enter seconds, minutes or hours first.");
  // 1 hour, 2 minutes and 3 seconds give 3 + 120 + 3600 = 3723. The factors are doubles, since
  // 1,000,000 hours in seconds would overflow 32-bit integers.
  move(seconds.value_or(0) + 60.0 * minutes.value_or(0) + 3600.0 * hours.value_or(0));
  ShowClock();
}

void VeskSDKDemo::AddUptime() { MoveClock(&TimeCorrectionService::AddUptime); }
void VeskSDKDemo::AddStartUptime() { MoveClock(&TimeCorrectionService::AddStartUptime); }
void VeskSDKDemo::AddLocalTime() { MoveClock(&TimeCorrectionService::AddLocalTime); }
void VeskSDKDemo::AddStartLocalTime() { MoveClock(&TimeCorrectionService::AddStartLocalTime); }
void VeskSDKDemo::AddRemoteTime() { MoveClock(&TimeCorrectionService::AddRemoteTime); }

// Moving the clock doesn't call this, so the times can be compared before and after it.
void VeskSDKDemo::RecalculateTime() {
  TimeCorrectionService::Recalculate();
  ShowClock();
}

}  // namespace quillon
