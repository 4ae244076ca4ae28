#include <gtest/gtest.h>

#include <optional>

#include "engine/core/Log.h"

namespace quillon {

/// Lets every test fail that logs an error nobody waited for. A test that expects errors reads them with a
/// `LogCapture`.
class UnexpectedErrors : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { log_.emplace(); }
  void OnTestEnd(const testing::TestInfo&) override {
    for (const std::string& error : log_->Errors()) ADD_FAILURE() << "unexpected error in the log: " << error;
    log_.reset();
  }

  std::optional<LogCapture> log_;
};

static const bool isListening = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new UnexpectedErrors);
  return true;
}();

}  // namespace quillon
