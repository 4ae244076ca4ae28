#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>
#include <optional>

#include "engine/core/Log.h"

namespace quillon {

/// Lets every test fail that logs an error nobody waited for. A test that expects errors reads them with a
/// `LogCapture` of its own. The log is shown for failed tests only, and behind it once more why they failed.
class UnexpectedErrors : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { log_.emplace(); }
  void OnTestEnd(const testing::TestInfo& test) override {
    for (const std::string& error : log_->Errors()) ADD_FAILURE() << "unexpected error in the log: " << error;
    if (test.result()->Failed()) Explain(*test.result());
    log_.reset();
  }

  void Explain(const testing::TestResult& result) const {
    std::cerr << log_->Text();
    for (int i = 0; i < result.total_part_count(); i++) {
      if (const testing::TestPartResult& part = result.GetTestPartResult(i); part.failed()) std::cerr << part;
    }
  }

  std::optional<LogCapture> log_;
};

}  // namespace quillon

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  const testing::UnitTest& tests = *testing::UnitTest::GetInstance();
  testing::UnitTest::GetInstance()->listeners().Append(new quillon::UnexpectedErrors);
  const int result = RUN_ALL_TESTS();
  // A share of few tests may be empty. But a filter that finds none is misspelt, or meant for another program.
  if (tests.test_to_run_count() > 0 || GTEST_FLAG_GET(filter) == "*" || std::getenv("GTEST_TOTAL_SHARDS"))
    return result;
  std::cerr << "No test here has such a name. --gtest_list_tests shows them all.\n";
  return 1;
}
