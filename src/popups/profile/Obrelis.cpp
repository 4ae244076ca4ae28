/*
 * Searches a term for listed words as plain substrings in small letters, and lets a hit pass when
 * an allowed word covers it. The base constructor loads the lists from the asset before the
 * derived one copies the harmless words into the allow list, so both are filled before the first
 * lookup. Only A to Z are lowered; the bytes of accented letters are compared as they stand.
 */
#include "popups/profile/Obrelis.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Fields.h"
#include "engine/scene/Assets.h"

namespace quillon {

namespace {

struct ProfanityLists {
  std::vector<std::string> Words, French, Spanish, Italian, Portuguese, Harmless;
  using Members =
      Fields<Field<&ProfanityLists::Words>, Field<&ProfanityLists::French>, Field<&ProfanityLists::Spanish>,
             Field<&ProfanityLists::Italian>, Field<&ProfanityLists::Portuguese>, Field<&ProfanityLists::Harmless>>;
};

std::string InSmallLetters(std::string_view word) {
  if (word.empty()) throw std::invalid_argument("a list of words has an empty one");
  std::string small(word);
  for (char& letter : small) letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
  return small;
}

/// Whether that word stands in the term so that it covers this part of it.
bool CoversPart(std::string_view term, std::string_view word, std::size_t start, std::size_t end) {
  // The last occurrence that begins at or before start reaches furthest right, so earlier ones
  // need no look. In "xclassy" with the word "class" and the part 3 to 6, rfind gives 1, and 1 + 5
  // >= 6 holds.
  const std::size_t at = term.rfind(word, start);
  return at != term.npos && at + word.size() >= end;
}

}  // namespace

void AllowList::Add(std::string_view word) { words_.insert(InSmallLetters(word)); }
bool AllowList::Contains(std::string_view word) const { return words_.contains(InSmallLetters(word)); }

ProfanityBase::ProfanityBase() {
  const auto lists = Assets::Find<ProfanityLists>("Profanities");
  if (!lists) throw std::runtime_error("the list of profanities is missing");
  for (const auto* list : {&lists->Words, &lists->French, &lists->Spanish, &lists->Italian, &lists->Portuguese}) {
    for (const std::string& word : *list) {
      // InSmallLetters throws for an empty word, so blank entries must be left out here.
      if (!word.empty()) profanities_.push_back(InSmallLetters(word));
    }
  }
  harmless_ = lists->Harmless;
  // Add would throw for an empty entry in the derived constructor.
  std::erase(harmless_, "");
}

Obrelis::Obrelis() {
  for (const std::string& word : harmless_) AllowList.Add(word);
}

bool Obrelis::IsProfanity(std::string_view word) const {
  return !word.empty() && !AllowList.Contains(word) && ContainsProfanity(word);
}

bool Obrelis::ContainsProfanity(std::string_view term) const {
  if (term.empty()) return false;
  const std::string small = InSmallLetters(term);
  for (const std::string& word : profanities_) {
    // Goes on from at + 1, so overlapping hits are tested too. One hit that no allowed word covers
    // is enough, even if others are excused.
    for (std::size_t at = small.find(word); at != small.npos; at = small.find(word, at + 1)) {
      const auto excuses = [&](const std::string& allowed) { return CoversPart(small, allowed, at, at + word.size()); };
      if (std::ranges::none_of(AllowList.Words(), excuses)) return true;
    }
  }
  return false;
}

}  // namespace quillon
