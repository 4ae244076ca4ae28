#include "Fuzz.h"
#include "config/vesk/collect/EventBatch.h"
#include "config/vesk/collect/SessionTimeData.h"

namespace quillon {

/// Answers of the event service, and what the collector has stored.
void TryText(std::string_view text) {
  BatchSendResponse::Read(text);
  FromJson<std::vector<SessionTimeData>>(text);

  // A stored batch must not change from run to run: the service knows it by its id.
  const auto batch = EventBatch::FromJson(text, "a batch");
  if (!batch) return;
  const std::string sent = batch->ToJson();
  Demand(EventBatch::FromJson(sent, "the same")->ToJson() == sent);
}

}  // namespace quillon
