#pragma once
#include <memory>

#include "services/analytics/FirebaseController.h"

// Which record of the bus becomes which event of analytics, a file for each subject. Names, kinds and the order of all
// parameters are what the servers expect: they change only together with them.

namespace quillon {

std::unique_ptr<IEventReceiverBase> MakeLevelReports(FirebaseController& analytics);
std::unique_ptr<IEventReceiverBase> MakeEconomyReports(FirebaseController& analytics);
std::unique_ptr<IEventReceiverBase> MakeAdReports(FirebaseController& analytics);
std::unique_ptr<IEventReceiverBase> MakeSessionReports(FirebaseController& analytics);

/// The player has come into an experiment.
void WaitAndSendABEvent(FirebaseController& analytics, const char* eventName, FirebaseEvents::ABTestEvent test);

/// What the subjects of the catalogue share.
class Reporter : public EventNames {
 public:
  explicit Reporter(FirebaseController& analytics) : analytics_(analytics) {}

 protected:
  static constexpr auto Critical = FirebaseController::Urgency::Critical;

  void Send(const char* name, std::vector<EventParam> parameters = {}, FirebaseController::Urgency urgency = {}) const {
    analytics_.SendEventToFirebase({name, std::move(parameters)}, urgency);
  }
  /// One more for the summary at the next start.
  void CountForSummary(std::int32_t AnalyticsEntity::* counter) const;
  /// 1 or 0, and -1 if it isn't known.
  std::int32_t TesterFlag() const;
  /// Of a share from 0 to 1.
  static std::int32_t Percent(float share) { return std::int32_t(share * 100); }

  FirebaseController& analytics_;
};

/// Hands one kind of record to a subject's `Report`. Whoever raised it hears nothing of a failure.
template <class Subject, class Record>
class ReportedRecord : public IEventReceiver<Record> {
  void OnEvent(Record record) final {
    Boundary([] { return std::string("a report to analytics"); }, [&] { static_cast<Subject&>(*this).Report(record); });
  }
};

/// The base of a subject, with the records that it reports.
template <class Subject, class... Records>
class Reports : public Reporter, public ReportedRecord<Subject, Records>... {
 public:
  using Reporter::Reporter;
};

}  // namespace quillon
