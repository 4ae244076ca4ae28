/*
 * Tests the demo client on its way from local values to fetched ones, with a stored time from an
 * earlier run in its way.
 */
#include "VeskFixture.h"
#include "config/vesk/DemoClient.h"

namespace quillon {

class DemoClientTest : public VeskFixture {
 protected:
  DemoClientTest() : VeskFixture(Line::Http) {
    surroundings_.Values.Set("vesk_domain_raw", address_ + "/app");
    surroundings_.Values.Set("vesk_client_key_demo", "demo");
    Restart();
  }
};

TEST_F(DemoClientTest, ReadsItsFeatures) {
  features_.SetValue("sdk_test_feature_1", Parse(R"({"ID": "remote", "Variant": 3})"));
  // The game has been here before.
  constexpr std::string_view lastUpdate = "vesksdk_last_updated_timestamp";
  // This old time must not reach the service: the request has to end with 1000 instead, and 1000
  // is also what is stored afterwards.
  run_->Preferences().SetString(lastUpdate, "1700000000000");
  bool isFetched = false;
  DemoClient::InitializeVesk(DemoClient::LocalFeatures(), [&](FeatureMap*) {
    Vesk::GetInstance()->ActivateFeatures(Vesk::Print::Yes);
    isFetched = true;
  });
  // The game hasn't been stepped since the call, so the local value answers. The remote one is
  // read after the callback has activated it.
  EXPECT_EQ(DemoClient::GetFeatureValue<DemoClient::TestFeature1>("sdk_test_feature_1")->ID, "1");
  ASSERT_TRUE(StepUntil([&] { return isFetched; }));
  Step(20);
  EXPECT_EQ(DemoClient::GetFeatureValue<DemoClient::TestFeature1>("sdk_test_feature_1")->ID, "remote");
  EXPECT_EQ(DemoClient::GetFeatureValue<DemoClient::BalanceFeature>("sdk_test_balance")->Group, "A");
  // A key without a feature gives null.
  EXPECT_EQ(DemoClient::GetFeatureValue<int>("shop"), nullptr);
  EXPECT_TRUE(service_.Asked().back().Path.ends_with("/1000"));
  EXPECT_EQ(run_->Preferences().GetString(lastUpdate), "1000") << "the game must ask for all of its features again";
}

}  // namespace quillon
