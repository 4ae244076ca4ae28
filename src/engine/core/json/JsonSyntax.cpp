/*
 * Checks a whole text by recursive descent, without building values, and writes a mended copy on
 * the way. `Value` chooses a method by the next character, and `Group` calls it again for what
 * lies inside. When something doesn't fit, `Fail` keeps the reason and the callers return at once,
 * so `at_` stays at the offence and `FindError` can turn it into a line and a column. Only numbers
 * are mended; the rest is copied as it is.
 */
#include "engine/core/json/JsonSyntax.h"

#include <charconv>
#include <cstdint>

#include "engine/core/Text.h"
#include "engine/core/json/JsonNode.h"

namespace quillon {

namespace {

/// Walks through a text by the rules of JSON and stops at the first offence.
class Walker {
 public:
  explicit Walker(std::string_view text) : text_(text) {}

  std::string Mended;

  std::string FindError() {
    if (Value(0)) {
      SkipSpace();
      if (at_ < text_.size()) Fail("expected the end of the text");
    }
    Mended += text_.substr(kept_);
    if (!error_) return {};
    std::size_t line = 1, column = 1;
    for (std::size_t i = 0; i < at_; NextCharacter(text_, i)) {
      column = text_[i] == '\n' ? 1 : column + 1;
      line += text_[i] == '\n';
    }
    return JoinText("line ", line, ", column ", column, ": ", error_);
  }

 private:
  bool Fail(const char* error) {
    if (!error_) error_ = error;
    return false;
  }
  char Next() const { return at_ < text_.size() ? text_[at_] : '\0'; }
  bool Take(char c) {
    if (Next() != c || at_ == text_.size()) return false;
    at_++;
    return true;
  }
  void SkipSpace() {
    while (at_ < text_.size() && std::string_view(" \t\r\n").find(text_[at_]) != std::string_view::npos) at_++;
  }
  bool Digits() {
    const std::size_t start = at_;
    while (Next() >= '0' && Next() <= '9') at_++;
    return at_ > start || Fail("expected a digit");
  }
  bool Word(std::string_view word) {
    if (text_.substr(at_, word.size()) != word) return Fail("expected a value");
    at_ += word.size();
    return true;
  }

  bool Value(int depth) {
    SkipSpace();
    switch (Next()) {
      case '{':
        return Group(depth, '}', "expected ',' or '}'");
      case '[':
        return Group(depth, ']', "expected ',' or ']'");
      case '"':
        return Text();
      case 't':
        return Word("true");
      case 'f':
        return Word("false");
      case 'n':
        return Word("null");
      default:
        return Number();
    }
  }

  bool Group(int depth, char end, const char* expected) {
    // The outermost group has depth 0, so `MaxDepth` of them may nest. The limit bounds the
    // recursion too, and with it the stack.
    if (depth == JsonDocument::MaxDepth) return Fail("lists and objects lie too deep in each other");
    at_++;
    SkipSpace();
    // Only an empty group may end here. After a comma another item must follow, so "[1,]" fails at
    // the ']'.
    if (Take(end)) return true;
    do {
      if (end == '}' && !Name()) return false;
      if (!Value(depth + 1)) return false;
      SkipSpace();
    } while (Take(','));
    return Take(end) || Fail(expected);
  }

  bool Name() {
    SkipSpace();
    if (Next() != '"') return Fail("expected a name in quotes");
    if (!Text()) return false;
    SkipSpace();
    return Take(':') || Fail("expected ':'");
  }

  bool Text() {
    at_++;
    while (at_ < text_.size()) {
      if (Take('"')) return true;
      if (Next() == '\\') {
        if (!Escape()) return false;
      } else if (static_cast<unsigned char>(Next()) < 0x20) {
        return Fail("a text must not contain control characters or line ends");
      } else {
        std::size_t next = at_;
        // The length is checked too, since a text may hold a properly encoded `DamagedCharacter`,
        // which takes more than one byte.
        if (NextCharacter(text_, next) == DamagedCharacter && next == at_ + 1) return Fail("the text is not UTF-8");
        at_ = next;
      }
    }
    return Fail("the text in quotes has no end");
  }

  bool Escape() {
    const std::size_t start = at_;
    std::uint32_t unit = 0;
    bool isRight = true;
    if (text_.substr(at_, 2) == "\\u") {
      isRight = Unit(unit) && (unit < 0xDC00 || unit >= 0xE000);
      if (isRight && unit >= 0xD800 && unit < 0xDC00) isRight = Unit(unit) && unit >= 0xDC00 && unit < 0xE000;
    } else {
      isRight = at_ + 1 < text_.size() && std::string_view("\"\\/bfnrt").find(text_[at_ + 1]) != std::string_view::npos;
      at_ += 2;
    }
    if (isRight) return true;
    // `Unit` moves on by six even if the text ends earlier, so without this step back `FindError`
    // would count beyond the end. The message also points to the backslash this way.
    at_ = start;
    return Fail("nothing is written with this '\\'");
  }

  /// One "\uD83D".
  bool Unit(std::uint32_t& unit) {
    if (text_.substr(at_, 2) != "\\u") return false;
    const std::string_view digits = text_.substr(at_ + 2, 4);
    const auto end = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16).ptr;
    at_ += 6;
    return digits.size() == 4 && end == digits.data() + 4;
  }

  bool Number() {
    const std::size_t start = at_;
    Take('-');
    if (Next() < '0' || Next() > '9') {
      at_ = start;
      return Fail("expected a value");
    }
    // Nothing may follow a leading 0 directly: "012" ends as a number after the 0, and the caller
    // then stumbles over the '1'.
    if (!Take('0')) Digits();
    bool isWhole = true;
    if (Take('.')) {
      isWhole = false;
      if (!Digits()) return false;
    }
    if (Take('e') || Take('E')) {
      isWhole = false;
      if (!Take('-')) Take('+');
      if (!Digits()) return false;
    }
    MendNumber(text_.substr(start, at_ - start), isWhole);
    return true;
  }

  // Leaves whole numbers that fit 64 bits, signed or unsigned, and reals that fit a double.
  // 18446744073709551616 is one too many for 64 bits and gets ".0" at its end; 1e400 is beyond a
  // double and is put in quotes.
  void MendNumber(std::string_view number, bool isWhole) {
    const char* end = number.data() + number.size();
    std::int64_t whole;
    std::uint64_t positive;
    double real;
    if (isWhole && std::from_chars(number.data(), end, whole).ec == std::errc()) return;
    if (isWhole && std::from_chars(number.data(), end, positive).ec == std::errc()) return;
    const bool isReal = std::from_chars(number.data(), end, real).ec == std::errc();
    if (isReal && !isWhole) return;
    // Copies what lies between the last mended number and this one. `kept_` then moves behind the
    // number, so its old form is never copied.
    Mended += text_.substr(kept_, at_ - number.size() - kept_);
    Mended += isReal ? JoinText(number, ".0") : JoinText('"', number, '"');
    kept_ = at_;
  }

  std::string_view text_;
  std::size_t at_ = 0;
  std::size_t kept_ = 0;  ///< up to here the text is in `Mended`
  const char* error_ = nullptr;
};

}  // namespace

JsonSyntax::JsonSyntax(std::string_view text) {
  Walker walker(text);
  Error = walker.FindError();
  // `FindError` fills this text as it walks, so it can be taken only afterwards.
  Mended = std::move(walker.Mended);
}

}  // namespace quillon
