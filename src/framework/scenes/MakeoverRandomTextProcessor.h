#pragma once
#include <deque>
#include <string>
#include <vector>

namespace quillon {

/// Picks the tips that are shown while the game loads: all of them, in an order that changes with every round, and
/// never the same twice in a row.
class MakeoverRandomTextProcessor {
 public:
  /// How long each stays, in seconds.
  static constexpr int InternalTextsTime = 2;

  /// Reads the tips in the player's language.
  void Init();
  /// Empty if there are none.
  std::string GetNextText();

 private:
  void RandomizeQueue();

  std::vector<std::string> source_;
  std::deque<std::string> texts_;
  std::string lastTextBeforeRefill_;
};

}  // namespace quillon
