#include <gtest/gtest.h>

#include <iostream>
#include <optional>

#include "engine/core/Log.h"

namespace quillon {

/// Lets every test fail that logs an error nobody waited for. A test that expects errors reads them with a
/// `LogCapture` of its own. The log is shown for failed tests only.
class UnexpectedErrors : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { log_.emplace(); }
  void OnTestEnd(const testing::TestInfo& test) override {
    for (const std::string& error : log_->Errors()) ADD_FAILURE() << "unexpected error in the log: " << error;
    if (test.result()->Failed()) std::cerr << log_->Text();
    log_.reset();
  }

  std::optional<LogCapture> log_;
};

}  // namespace quillon

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new quillon::UnexpectedErrors);
  return RUN_ALL_TESTS();
}
