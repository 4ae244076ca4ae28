/*
 * Loads a library by name while the program runs and calls a function found in it; a missing file
 * or function raises an exception that names it.
 */
#include <gtest/gtest.h>

#include <string>

#include "engine/system/LateLibrary.h"

namespace quillon {
namespace {

/// The system's mathematics, or whatever else is asked for.
struct Mathematics : LateLibrary {
  explicit Mathematics(const char* file = "libm.so.6", const char* root = "sqrt")
      : LateLibrary(file), SquareRoot(Find(root)) {}
  // Set by Find in the constructor, after the base class has taken the file.
  double (*SquareRoot)(double);
};

std::string Complaint(const char* file, const char* root) {
  try {
    Mathematics mathematics(file, root);
  } catch (const std::exception& error) {
    return error.what();
  }
  // Empty if nothing was thrown, and then the search for the name fails.
  return "";
}

TEST(LateLibraryTest, GivesFunctionsOrSaysWhatIsMissing) {
  EXPECT_EQ(Mathematics().SquareRoot(9), 3);
  EXPECT_NE(Complaint("libmissing.so.6", "sqrt").find("libmissing.so.6"), std::string::npos);
  EXPECT_NE(Complaint("libm.so.6", "square_root_of_all").find("square_root_of_all"), std::string::npos);
}

}  // namespace
}  // namespace quillon
