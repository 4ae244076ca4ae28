#pragma once
#include "outside/AnalyticsPlatform.h"
#include "outside/Attribution.h"
#include "outside/SocialNetwork.h"
#include "outside/StandIn.h"
#include "outside/local/Journal.h"

// The services that are only told things. Their stand-ins write each call into a journal, and send nothing anywhere.
// Keys, tokens and the ids of orders are left out.

namespace quillon {

/// A stand-in whose calls are kept in a file too.
class JournalledStandIn : public StandIn {
 protected:
  JournalledStandIn(Run& run, std::string_view journal);
  void Record(std::string call, JsonValue::MemberList details = {});

 private:
  Journal journal_;
};

/// Stands in for analytics, and writes each call into a journal.
class LocalAnalytics final : public AnalyticsPlatform, public JournalledStandIn {
 public:
  explicit LocalAnalytics(Run& run) : JournalledStandIn(run, "analytics") {}

  // How the check ends, and when.
  bool IsAvailable = true;
  double CheckSeconds = 0;

  void Check(std::function<void(bool)> done) override;
  void SetConsent(const AnalyticsConsent& consent) override;
  void SetUserId(const std::string& id) override { Record("user", {{"id", id}}); }
  void SetUserProperty(const std::string& name, const std::string& value) override;
  void LogEvent(const std::string& name, const JsonValue& parameters) override;
  void EnablePush(std::function<void(const std::string&)> tokenReceived, std::function<void()>) override;
  void RequestPushToken(std::function<void(const std::string&)> received) override;
};

/// Stands in for attribution, and writes each call into a journal.
class LocalAttribution final : public Attribution, public JournalledStandIn {
 public:
  explicit LocalAttribution(Run& run) : JournalledStandIn(run, "attribution") {}

  /// For the local store: something was bought. It is reported in the next frame, with what the game says of it.
  void ObservePurchase(const std::string& orderId, const std::string& productId);

  void SetDebug(bool isOn) override { Record("debug", {{"on", isOn}}); }
  void Initialise(Account account) override;
  void ConnectPurchases(PurchaseConnector connector) override;
  void Start() override;
  void SetStopped(bool isStopped) override;
  void LogEvent(const std::string& name, const std::map<std::string, std::string>& values) override;
  void LogAdRevenue(const AdRevenue& revenue) override;
  void SetUninstallToken(const std::string&) override { Record("uninstall_token"); }

 private:
  bool IsSending() const { return isStarted_ && !isStopped_; }

  Account account_;
  PurchaseConnector connector_;
  bool isStarted_ = false;
  bool isStopped_ = false;
};

/// It has no pages that it could lay over the game.
class LocalSocialNetwork final : public SocialNetwork, public JournalledStandIn {
 public:
  explicit LocalSocialNetwork(Run& run) : JournalledStandIn(run, "social") {}

  void Start(std::function<void(bool)> started, std::function<void(bool)>) override;
  bool IsStarted() const override { return isStarted_; }
  void Activate() override { Record("activate"); }

 private:
  bool isStarted_ = false;
};

}  // namespace quillon
