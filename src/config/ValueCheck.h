#pragma once

namespace quillon {

/// Looks for slips in the activated values that no single number shows: what doesn't fit together, or leads nowhere.
/// The log names each, and what can be set right is set right, so that no player meets an empty tower or a month
/// without chests.
struct ValueCheck {
  static void SetRight();
  /// A schedule is numbers, and a wrong one looks as good as a right one: so the log says in words what comes of it.
  static void TellOfSchedules();
};

}  // namespace quillon
