/*
 * Turns an outcome into a gtest result; a failure also prints `screen_`.
 */
#include <gtest/gtest.h>

#include "playtest/Player.h"

namespace quillon {

Outcome::operator testing::AssertionResult() const {
  return isSo_ ? testing::AssertionSuccess() : testing::AssertionFailure() << "it didn't come to that\n" << screen_;
}

}  // namespace quillon
