// What became of ads.
#include "data/records/services/AnalyticsEntity.h"
#include "services/analytics/Catalogue.h"

namespace quillon {
namespace {

using Events = FirebaseEvents;

// The cut falls on the units that ToCharacters yields, not on the bytes of the UTF-8 text. A
// message of 120 units keeps its first 99, and a shorter one stays whole, as substr clamps the
// count.
std::string ErrorText(const std::string& message) { return ToUtf8(ToCharacters(message).substr(0, 99)); }

// Each record type in this list needs a matching Report below, because ReportedRecord casts itself
// to this class and calls it. An overload whose record isn't listed would never be reached from
// the bus.
class AdReports
    : public Reports<AdReports, Events::InterstitialShown, Events::InterstitialDismiss, Events::InterstitialFailToShown,
                     Events::RewardedShown, Events::RewardedDismiss, Events::RewardedFailToShown,
                     Events::RewardedNotReady, Events::BannerShown, Events::BannerShowFailed> {
 public:
  using Reports::Reports;

  // Without an analytics record the count is skipped, yet the event still goes out, with is_tester
  // as -1.
  void Report(const Events::InterstitialShown& e) {
    CountForSummary(&AnalyticsEntity::LastSessionInterstitial);
    Send(KeyInterstitialShown,
         {{"adnetwork", e.AdNetwork},
          {"ecpm", e.Revenue},
          {"ad_id", e.AdId},
          {"trigger", e.Trigger},
          {"is_tester", TesterFlag()},
          {"revenue_precision", e.RevenuePrecision},
          {"waterfall_name", e.WaterfallName},
          {"waterfall_test_name", e.WaterfallTestName},
          {"ad_unit_id", e.AdUnitID}},
         Critical);
  }

  void Report(const Events::InterstitialDismiss& e) {
    Send(KeyInterstitialDismiss, {{"trigger", e.Trigger},
                                  {"adnetwork", e.AdNetwork},
                                  {"ecpm", e.Revenue},
                                  {"ad_id", e.AdId},
                                  {"ad_unit_id", e.AdUnitID}});
  }

  // A failed show doesn't touch the counter of shown interstitials, and it goes out with the
  // default urgency.
  void Report(const Events::InterstitialFailToShown& e) {
    Send(KeyInterstitialFailToShown, {{"error_value", ErrorText(e.Error)},
                                      {"adnetwork", e.AdNetwork},
                                      {"ad_id", e.AdId},
                                      {"trigger", e.Trigger},
                                      {"is_tester", TesterFlag()},
                                      {"ad_unit_id", e.AdUnitID}});
  }

  // The keys are close to those of an interstitial, but the trigger leads and there is no
  // is_tester, so the two lists can't be merged without changing the order.
  void Report(const Events::RewardedShown& e) {
    CountForSummary(&AnalyticsEntity::LastSessionRewarded);
    Send(KeyRewardedShown,
         {{"trigger", e.Trigger},
          {"adnetwork", e.AdNetwork},
          {"ecpm", e.Revenue},
          {"ad_id", e.AdId},
          {"revenue_precision", e.RevenuePrecision},
          {"waterfall_name", e.WaterfallName},
          {"waterfall_test_name", e.WaterfallTestName},
          {"ad_unit_id", e.AdUnitID}},
         Critical);
  }

  void Report(const Events::RewardedDismiss& e) {
    Send(KeyRewardedDismiss, {{"is_reward_gained", e.IsRewardGained},
                              {"trigger", e.Trigger},
                              {"adnetwork", e.AdNetwork},
                              {"ecpm", e.Revenue},
                              {"ad_id", e.AdId},
                              {"ad_unit_id", e.AdUnitID}});
  }

  void Report(const Events::RewardedFailToShown& e) {
    Send(KeyRewardedFailToShown, {{"error_value", ErrorText(e.Error)},
                                  {"adnetwork", e.AdNetwork},
                                  {"ad_id", e.AdId},
                                  {"ad_unit_id", e.AdUnitID}});
  }

  void Report(const Events::RewardedNotReady& e) { Send(KeyRewardedNotReady, {{"trigger", e.Trigger}}); }

  // The revenue comes from ECPM here, but goes out under the same "ecpm" key as for the other ads.
  // The refresh rate is turned into a double to fix the kind of the parameter.
  void Report(const Events::BannerShown& e) {
    CountForSummary(&AnalyticsEntity::LastSessionBanner);
    Send(KeyBannerShown,
         {{"adnetwork", e.AdNetwork},
          {"trigger", e.Trigger},
          {"ecpm", e.ECPM},
          {"refresh_rate", double(e.RefreshRate)},
          {"revenue_precision", e.RevenuePrecision},
          {"waterfall_name", e.WaterfallName},
          {"waterfall_test_name", e.WaterfallTestName}},
         Critical);
  }

  void Report(const Events::BannerShowFailed& e) {
    Send(KeyBannerShowFailed, {{"trigger", e.Trigger}, {"error_value", ErrorText(e.ErrorMessage)}});
  }
};

}  // namespace

// The caller owns the receiver, which keeps only a reference to the controller, so the controller
// has to outlive it.
std::unique_ptr<IEventReceiverBase> MakeAdReports(FirebaseController& analytics) {
  return std::make_unique<AdReports>(analytics);
}

}  // namespace quillon
