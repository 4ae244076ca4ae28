#pragma once
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace quillon {

/// Words that are never profane, however they are written.
class AllowList {
 public:
  /// Both throw for an empty word.
  void Add(std::string_view word);
  bool Contains(std::string_view word) const;

  const std::set<std::string>& Words() const { return words_; }

 private:
  std::set<std::string> words_;
};

/// The words that nobody wants to read in a leaderboard. They stand in `assets/tuning/Profanities.json`, a list for
/// each language, beside harmless words that have one of them inside.
class ProfanityBase {
 protected:
  ProfanityBase();

  std::vector<std::string> profanities_;
  std::vector<std::string> harmless_;
};

/// Tells whether a nickname has a listed word anywhere inside it. Entries are plain words, never patterns.
class Obrelis : public ProfanityBase {
 public:
  Obrelis();

  quillon::AllowList AllowList;

  bool IsProfanity(std::string_view word) const;
  /// A listed word doesn't count where it lies within an allowed one.
  bool ContainsProfanity(std::string_view term) const;
};

}  // namespace quillon
