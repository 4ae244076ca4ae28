#pragma once

namespace quillon {

// The wins in a row, while a level is played. They leave the record with the first tap, and only a win brings them
// back.

/// A level begins. For a board that was left after its first tap they are aside already.
void HoldStreakAside(bool isBoardRestored);
void LoseStreak();
/// Brings them back with one more, and pays for a step that is reached.
void ProcessStreakWin();

}  // namespace quillon
