/*
 * Loads the analytics record, starts the library with the key and address in use, and passes on
 * what the library reports as events. SetAnalyticsEntity has to finish before InitializeVesk,
 * which throws without the record. Attributes and tester status are set at the end of the start,
 * and a later SetIDFA arranges the status anew. The record, the key in use and the start time are
 * state that these methods share, while a chosen service lies in the preferences.
 */
#include "config/VeskClient.h"

#include <algorithm>

#include "config/CustomAttributes.h"
#include "config/Features.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/vesk/features/Utilities.h"
#include "config/vesk/helper/VeskLogger.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/Attribution.h"
#include "outside/OutsideServices.h"
#include "services/EventParam.h"
#include "services/SDKController.h"

namespace quillon {

static std::string Setting(std::string_view key) { return Run::Current().Settings().Text(key); }

// The start.

void VeskClient::Reset() {
  // This empties the shared pointer itself; the record behind it is reached with a star and then
  // the arrow.
  analyticsEntity->reset();
  *GetFeaturesResponded = false;
}

Task<> VeskClient::SetAnalyticsEntity(Start start) {
  if (start == Start::Anew) Reset();
  std::shared_ptr<AnalyticsEntity> analytics = co_await SaveManager::LoadAnalytics();
  // Without a saved record, a first one is made with the device's ID.
  if (!analytics) analytics = AnalyticsEntity::FirstRun({.DeviceID = Run::Current().Platform().DeviceId});
  *analyticsEntity = analytics;
  analytics->CheckForNullEntities();
  LogManager::LogAll("Tester ID: ", analytics->IdentifierEntity.ADID);
  SDKController* services = SDKController::Instance();
  if (start == Start::GoOn && services) services->SetAnalyticsEntity();
}

void VeskClient::InitializeVesk(std::int64_t startTime) {
  if (!*analyticsEntity) throw std::logic_error("the analytics record must be loaded first");
  *initStartTime = startTime;
  *sdkKeyInUse = CurrentClientKey();
  Vesk::Context context{.StaticFeatures = Features::StaticFeatures(),
                        .ExperimentTrackingCallback = ExperimentTrackingCallback,
                        .ForcedValueTrackingCallback = FeatureValueTrackingCallback};
  // The key is passed from sdkKeyInUse, which CurrentDecryptionKey falls back on when none is
  // saved.
  Vesk& vesk = Vesk::Init(CurrentApiUrl(), *sdkKeyInUse, (*analyticsEntity)->IdentifierEntity.DeviceID,
                          std::move(context), VeskCustomTimeout);
  vesk.OnVeskRestClientResult = VeskFetchCallback;
  SetInitAttributes();
  // Has to come after Init: IsTester says no as long as there is no instance, and logging would be
  // switched off.
  ArrangeTesterStatusWithIDFA();
  *Initialized = true;
}

// Which service, and with which key.

std::string VeskClient::ClientKeyProd() { return Setting("vesk_client_key_prod"); }
std::string VeskClient::ClientKeyDev() { return Setting("vesk_client_key_dev"); }
std::string VeskClient::DomainProxy() { return Setting("vesk_domain_proxy"); }
std::string VeskClient::DomainRaw() { return Setting("vesk_domain_raw"); }

// A chosen key goes with the raw address, also outside the editor. Both are just saved here;
// InitializeVesk reads them when it next runs.
void VeskClient::ChooseService(std::string clientKey) {
  UtilsData::SaveString(PrefsKeyClientKey, std::move(clientKey));
  UtilsData::SaveString(PrefsKeyApiUrl, DomainRaw());
  SetVeskPrefString("last_updated_timestamp", "1");  // all that this service has
}
// A saved key wins; otherwise the editor gets the developer key and a device the one for
// production.
std::string VeskClient::CurrentClientKey() {
  return Run::Current().Preferences().GetString(PrefsKeyClientKey,
                                                UtilsGeneral::IsDeviceEditor() ? ClientKeyDev() : ClientKeyProd());
}
std::string VeskClient::CurrentApiUrl() {
  return Run::Current().Preferences().GetString(PrefsKeyApiUrl,
                                                UtilsGeneral::IsDeviceEditor() ? DomainRaw() : DomainProxy());
}
// Has to fit the client key. A device with the developer key saved gets the developer's decryption
// key; with nothing saved, sdkKeyInUse decides.
std::string VeskClient::CurrentDecryptionKey() {
  const std::string chosen = UtilsData::LoadString(PrefsKeyClientKey);
  const bool isDeveloper = UtilsGeneral::IsDeviceEditor() || (chosen.empty() ? *sdkKeyInUse : chosen) == ClientKeyDev();
  return Setting(isDeveloper ? "vesk_decryption_key_dev" : "vesk_decryption_key_prod");
}

// Testers.

bool VeskClient::IsTester() {
  // Even the editor has no tester before the library has begun.
  if (!Vesk::GetInstance()) return false;
  return UtilsGeneral::IsDeviceEditor() || (*analyticsEntity && (*analyticsEntity)->IsTester);
}

std::string VeskClient::ArrangeTesterStatusWithIDFA() {
  if (!*analyticsEntity) return {};
  const std::string idfa = (*analyticsEntity)->IdentifierEntity.ADID;
  ArrangeTesterStatus(idfa);
  // Logging follows the status, so it is set after ArrangeTesterStatus has renewed it.
  VeskLogger::SetLoggingEnabled(IsTester());
  return idfa;
}

void VeskClient::ArrangeTesterStatus(const std::string& idfa) {
  // A blank ID changes nothing, so a status from an earlier run stays.
  if (IsBlank(idfa)) return;
  const auto testers = GetFeatureValue<VeskModelTesters>(Features::KeyTesters);
  const bool isTester = testers && testers->IsTester(idfa);
  VeskAttribute::SetAttribute(CustomAttributes::IsTester, isTester);
  // exchange writes the new status and hands back the old one, so Attribution hears of changes
  // only: going from false to true calls it once, and staying true doesn't call it again.
  if (*analyticsEntity && std::exchange((*analyticsEntity)->IsTester, isTester) != isTester) {
    OutsideServices::Current().Attribution->SetDebug(isTester);
  }
  SaveManager::SaveAnalyticsEntity();
}

void VeskClient::SetIDFA(const std::string& idfa) {
  // The same ID again stops here, which spares the lookup and the saving.
  if (!*analyticsEntity || IsBlank(idfa) || (*analyticsEntity)->IdentifierEntity.ADID == idfa) return;
  LogManager::LogAll("Tester ID: ", idfa);
  VeskAttribute::SetAttribute(VeskAttribute::IDFA, idfa);
  (*analyticsEntity)->IdentifierEntity.ADID = idfa;
  // Reads the ID back from the record, so it must be stored there first.
  ArrangeTesterStatusWithIDFA();
}

// What is known of the player.

void VeskClient::SetInitAttributes() {
  const std::int64_t away = UtilsDate::CurrentMillisecondUtc() - UtilsDate::GetLastKnownGameTime();
  // Whole days, rounded down: 60 hours make 2. A clock that was set back gives a negative time,
  // which counts as 0.
  const std::int64_t inactiveDays = std::max<std::int64_t>(away / UtilsDate::OneDayInMilliSeconds, 0);
  const AnalyticsEntity& analytics = **analyticsEntity;
  VeskAttribute::SetInitAttributes(analytics.FirstAppOpenVersion, Run::Current().Platform().AppVersion,
                                   analytics.FirstSessionStart, std::int32_t(inactiveDays));
}

void VeskClient::SendPredefinedAttributeEvent() {
  auto parameters = std::make_shared<std::vector<EventParam>>();
  const JsonValue* names = VeskAttribute::GetAttribute(VeskAttribute::TEST_ENTERED_NAMES);
  const JsonValue* values = VeskAttribute::GetAttribute(VeskAttribute::TEST_ENTERED_VALUES);
  if (names && values) {
    // Names and values are paired by place, and what has no partner is dropped: 3 names and 2
    // values give 2 parameters.
    const std::size_t count = std::min(names->Items().size(), values->Items().size());
    for (std::size_t i = 0; i < count; i++) {
      parameters->emplace_back(Utilities::TextOf(names->Items()[i]), Utilities::TextOf(values->Items()[i]));
    }
  }
  if (const JsonValue* version = VeskAttribute::GetAttribute(VeskAttribute::INSTALL_VERSION)) {
    parameters->emplace_back("install_version", Utilities::TextOf(*version));
  }
  EventBus<FirebaseEvents::PreDefinedAttributes>::Raise({.EventParams = std::move(parameters)});
}

void VeskClient::FillDeviceRelatedData(UserEntity* userEntity) {
  if (!userEntity) return;
  userEntity->InstallPlatform = UtilsGeneral::GetPlatformName();
  // A version that is already there protects the date too; the platform above is written
  // regardless.
  if (!IsBlank(userEntity->InstallVersion)) return;
  const AnalyticsEntity* analytics = analyticsEntity->get();
  const bool isVersionKnown = analytics && !IsBlank(analytics->FirstAppOpenVersion);
  userEntity->InstallVersion = isVersionKnown ? analytics->FirstAppOpenVersion : Run::Current().Platform().AppVersion;
  const bool isDateKnown = analytics && analytics->FirstSessionStart >= 1;
  userEntity->InstallDate = isDateKnown ? analytics->FirstSessionStart : UtilsDate::CurrentMillisecondUtc();
}

// Asks the played game first, then the analytics record. With neither, it answers the present
// moment without storing it, so the answer moves with the clock.
std::int64_t VeskClient::GetInstallDateOfBoardEntity() {
  const Game& game = PlayedGame();
  if (game.UserEntity && game.UserEntity->InstallDate > 0) return game.UserEntity->InstallDate;
  const AnalyticsEntity* analytics = analyticsEntity->get();
  return analytics && analytics->FirstSessionStart > 0 ? analytics->FirstSessionStart
                                                       : UtilsDate::CurrentMillisecondUtc();
}

// The client's own memory.

void VeskClient::SetVeskPrefInt(std::string_view key, std::int32_t value) {
  // The getters below must use the same prefix, or they would look under another name.
  UtilsData::SaveInt(JoinText(VeskPrefsPrefix, key), value);
  Run::Current().Preferences().Flush();
}
void VeskClient::SetVeskPrefString(std::string_view key, std::string value) {
  UtilsData::SaveString(JoinText(VeskPrefsPrefix, key), std::move(value));
  Run::Current().Preferences().Flush();
}
std::int32_t VeskClient::GetVeskPrefInt(std::string_view key) {
  return UtilsData::GetInt(JoinText(VeskPrefsPrefix, key));
}
std::string VeskClient::GetVeskPrefString(std::string_view key) {
  return UtilsData::LoadString(JoinText(VeskPrefsPrefix, key));
}

// What the library has to tell.

void VeskClient::ExperimentTrackingCallback(const VeskUtils::TestDetail& testDetail) {
  EventBus<FirebaseEvents::ABTestEvent>::Raise(
      {.TestName = testDetail.TestName,
       .TestGroup = VeskUtils::TestDetail::GetVariationName(testDetail.VariationID),
       .IsTester = IsTester(),
       .TestVariant = testDetail.VariationID});
}

void VeskClient::FeatureValueTrackingCallback(const VeskUtils::ForcedValueTrackingDetail& testDetail) {
  // What comes from a default or has no tracker name raises no event.
  if (testDetail.Source == VeskUtils::FeatureSourceDefaultValue || IsBlank(testDetail.TrackerName)) return;
  EventBus<FirebaseEvents::FeatureValueEnter>::Raise(
      {.TrackerName = testDetail.TrackerName, .IsTester = IsTester(), .Source = testDetail.Source});
}

// Runs for success and failure alike: the funnel step is finished in both, and the second event
// tells them apart. The duration is right only if InitializeVesk was given its start in UTC
// milliseconds.
void VeskClient::VeskFetchCallback(bool success) {
  EventBus<FirebaseEvents::SessionStartFunnel>::Raise(
      {.StepName = SessionStartFunnelStep::init_vesk,
       .StepDuration = UtilsDate::CurrentMillisecondUtc() - *initStartTime,
       .Status = SessionStartFunnelStatus::finish});
  EventBus<FirebaseEvents::VeskFetchResult>::Raise(
      {.Result = success ? "success" : "failed", .CustomTimeout = VeskCustomTimeout});
  VeskLogger::Log("Vesk fetch callback returned ", success ? "success." : "exception: ");
}

}  // namespace quillon
