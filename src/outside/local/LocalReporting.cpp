#include "outside/local/LocalReporting.h"

#include "engine/Run.h"

namespace quillon {

static JsonValue ObjectOf(const std::map<std::string, std::string>& texts) {
  return JsonValue::Object({texts.begin(), texts.end()});
}

JournalledStandIn::JournalledStandIn(Run& run, std::string_view journal)
    : StandIn(run.Answers()), journal_(run, journal) {}

void JournalledStandIn::Record(std::string call, JsonValue::MemberList details) {
  // The journal comes first, as the next line moves both the name and the details away.
  journal_.Write(call, details);
  Note(std::move(call), JsonValue::Object(std::move(details)));
}

// Analytics.

void LocalAnalytics::Check(std::function<void(bool)> done) {
  Record("check");
  // The delay is fixed now, but IsAvailable is read when the answer is given, so a change in
  // between counts.
  Answer(CheckSeconds, [this, done] { done(IsAvailable); });
}

void LocalAnalytics::SetConsent(const AnalyticsConsent& consent) {
  Record("consent", {{"analytics_storage", consent.AnalyticsStorage},
                     {"ad_storage", consent.AdStorage},
                     {"ad_user_data", consent.AdUserData},
                     {"ad_personalisation", consent.AdPersonalisation}});
}

void LocalAnalytics::SetUserProperty(const std::string& name, const std::string& value) {
  Record("property", {{"name", name}, {"value", value}});
}

void LocalAnalytics::LogEvent(const std::string& name, const JsonValue& parameters) {
  // The parameters stay under a key of their own, so one called "name" can't clash with the name
  // of the event.
  Record("event", {{"name", name}, {"parameters", parameters}});
}

// The second callback is never called; the token comes the same way as from RequestPushToken.
void LocalAnalytics::EnablePush(std::function<void(const std::string&)> tokenReceived, std::function<void()>) {
  Record("enable_push");
  RequestPushToken(std::move(tokenReceived));
}

/// No message will ever come to this address, but reminders wait for there being one.
void LocalAnalytics::RequestPushToken(std::function<void(const std::string&)> received) {
  Answer([received] { received("this-desktop"); });
}

// Attribution.

void LocalAttribution::Initialise(Account account) {
  // Recorded before the move, which would leave the ids empty or unspecified.
  Record("initialise", {{"app", account.AppId}, {"user", account.UserId}});
  account_ = std::move(account);
}

void LocalAttribution::ConnectPurchases(PurchaseConnector connector) {
  Record("connect_purchases", {{"store", connector.Store}, {"sandbox", connector.IsSandbox}});
  connector_ = std::move(connector);
}

void LocalAttribution::Start() {
  Record("start");
  // The callback comes from the account, so Initialise has to run before Start for the game to
  // hear of the conversion.
  isStarted_ = true;
  // No campaign has brought this player.
  if (account_.ConversionFound) Answer([this] { account_.ConversionFound(R"({"af_status":"Organic"})"); });
}

// Leaves isStarted_ as it is, so lifting the stop resumes the sending without another Start.
void LocalAttribution::SetStopped(bool isStopped) {
  Record("stop", {{"stopped", isStopped}});
  isStopped_ = isStopped;
}

void LocalAttribution::LogEvent(const std::string& name, const std::map<std::string, std::string>& values) {
  // What comes while nothing is sent is dropped, not kept for later.
  if (IsSending()) Record("event", {{"name", name}, {"values", ObjectOf(values)}});
}

void LocalAttribution::LogAdRevenue(const AdRevenue& revenue) {
  if (!IsSending()) return;
  Record("ad_revenue", {{"network", revenue.Network},
                        {"mediation", revenue.Mediation},
                        {"currency", revenue.Currency},
                        {"revenue", revenue.Revenue},
                        {"values", ObjectOf(revenue.Extra)}});
}

void LocalAttribution::ObservePurchase(const std::string& orderId, const std::string& productId) {
  Answer([this, orderId, productId] {
    // Checked when the answer runs, not when the purchase was made, so a stop in between still
    // holds it back.
    if (!IsSending() || !connector_.LogsPurchases) return;
    const JsonValue purchase =
        JsonValue::Object({{"purchaseToken", orderId}, {"productIds", JsonValue::List({productId})}});
    // The game gets a list with this one purchase and returns the values to report. The order id
    // goes to it as the purchase token, and isn't added to the record below.
    const JsonValue values = connector_.Parameters(PurchaseSource::Android, JsonValue::List({purchase}), {});
    Record("purchase", {{"product", productId}, {"values", values}});
    connector_.Validated("nobody checks the purchases of the local store");
  });
}

// The social network.

void LocalSocialNetwork::Start(std::function<void(bool)> started, std::function<void(bool)>) {
  Record("start");
  Answer([this, started] {
    // Set before the callback, which may ask IsStarted.
    isStarted_ = true;
    started(true);
  });
}

}  // namespace quillon
