/*
 * Rethrows the failure to learn its type, then logs its message, or a fixed phrase for anything
 * but a std::exception.
 */
#include "engine/core/Boundary.h"

#include "engine/core/Log.h"

namespace quillon {

void ReportFailure(std::string_view where, std::exception_ptr failure) {
  std::string what = "something that is no exception";
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& exception) {
    what = exception.what();
  } catch (...) {
  }
  Log::Error("Failure in ", where, ": ", what);
}

}  // namespace quillon
