#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "outside/StandIn.h"
#include "outside/StoreReview.h"

namespace quillon {

class TestReview final : public StoreReview, public StandIn {
 public:
  explicit TestReview(Answers& answers) : StandIn(answers) {}
  void Request(Done done) override {
    Note("request");
    Answer([done] { done(""); });
  }
  void Launch(Done done) override {
    Note("launch", JsonValue::Object({{"seconds", 2}}));
    // Due two seconds after the call, unlike the answer to Request, which the next frame brings.
    Answer(2, [done] { done("closed"); });
  }
};

TEST(StandIn, NotesCallsAndAnswersInLaterFrames) {
  Time::Begin(std::make_shared<HandClock>());
  Answers answers;
  TestReview review(answers);
  std::string heard;
  auto step = [&](double seconds) {
    Time::NextFrame(seconds);
    answers.Deliver();
  };

  review.Launch([&](const std::string& error) { heard += "launch " + error + "; "; });
  // The second request is made while answers are being delivered. It must wait for the next step
  // and not slip into the same one.
  review.Request([&](const std::string&) {
    heard += "request; ";
    review.Request([&](const std::string&) { heard += "again; "; });
  });
  EXPECT_EQ(heard, "");
  step(0.02);
  EXPECT_EQ(heard, "request; ");
  // The clock is now at 1.92, just short of the launch's 2 seconds. The next 0.08 completes them.
  step(1.9);
  EXPECT_EQ(heard, "request; again; ");
  step(0.08);
  EXPECT_EQ(heard, "request; again; launch closed; ");

  EXPECT_EQ(review.CountOf("request"), 2);
  // Launch was called first, so its note is at the front although its answer came last.
  EXPECT_EQ(review.Calls().front().Details["seconds"].Integer(), 2);
}

}  // namespace quillon
