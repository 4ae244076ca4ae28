#pragma once
#include <exception>
#include <string>
#include <string_view>

namespace quillon {

/// Logs what went wrong, and where.
void ReportFailure(std::string_view where, std::exception_ptr failure);

/// Runs a call from the engine into the game. What escapes is logged with its place, and the engine goes on with the
/// next call. `where` is only asked then.
template <class Where, class Call>
bool Boundary(const Where& where, const Call& call) {
  try {
    call();
    return true;
  } catch (...) {
    ReportFailure(where(), std::current_exception());
    return false;
  }
}

}  // namespace quillon
