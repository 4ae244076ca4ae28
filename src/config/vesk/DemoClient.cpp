/*
 * Runs the configuration library with a few local features and logs what it reports. The setup
 * builds a context with the local features and two logging callbacks, starts the library, sets the
 * user's attributes, and then makes the first fetch. Later fetches go through the same function
 * and again ask for everything.
 */
#include "config/vesk/DemoClient.h"

#include "config/vesk/helper/VeskLogger.h"
#include "engine/Run.h"

namespace quillon {

FeatureMap DemoClient::LocalFeatures() {
  return {{std::string(KeyBalanceFeature), Feature(std::make_shared<BalanceFeature>())},
          {std::string(KeyFeature2), Feature(std::make_shared<TestFeature2>())},
          {std::string(KeyFeature1), Feature(std::make_shared<TestFeature1>())}};
}

void DemoClient::InitializeVesk(FeatureMap localFeatures, Vesk::FeaturesCallback fetched) {
  // A library that runs already is left as it is, and `fetched` isn't called.
  if (Vesk::GetInstance()) return VeskLogger::LogWarningAll("VeskDemo: the game uses the library itself");
  VeskLogger::SetLoggingEnabled(true);

  Vesk::Context context;
  context.StaticFeatures = std::move(localFeatures);
  context.ExperimentTrackingCallback = [](const VeskUtils::TestDetail& detail) {
    VeskLogger::Log("VeskDemo ExperimentTrackingCallback:", detail.ToString());
  };
  context.ForcedValueTrackingCallback = [](const VeskUtils::ForcedValueTrackingDetail& detail) {
    VeskLogger::Log("VeskDemo ForcedValueTrackingCallback:", detail.ToString());
  };
  const Settings& settings = Run::Current().Settings();
  const PlatformProfile& device = Run::Current().Platform();
  Vesk& vesk = Vesk::Init(settings.Text("vesk_domain_raw"), settings.Text("vesk_client_key_demo"), device.DeviceId,
                          std::move(context), 10);

  VeskAttribute::SetInitAttributes("1.0.0", device.AppVersion, 1692889465629, 1);
  VeskAttribute::SetAttributes({{"level", 20}, {"country", "TR"}, {"install_country", "TR"}});
  // Set before the fetch below, so that the first answer is reported too.
  vesk.OnVeskRestClientResult = [](bool isSuccess) {
    VeskLogger::Log("ArrangeVeskResponseEvents success: ", isSuccess);
  };
  FetchFeatures(std::move(fetched));
}

void DemoClient::FetchFeatures(Vesk::FeaturesCallback fetched) {
  // The game keeps its features in the same file. Whoever comes next has to ask for all of its own.
  Vesk::ForgetLastUpdate();
  // The empty request is a full one without a key, so `Vesk::TakeAnswer` drops any encrypted
  // features and reads the plain ones.
  Vesk::GetFeatures({}, std::move(fetched));
}

}  // namespace quillon
