/*
 * Walks once through a marked-up text and turns it into a flat list of characters, each carrying
 * the look that was in force where it stood. At every position ReadCharacters first tries a tag,
 * then a line break, then one plain character. A tag that TagReader accepts yields no character;
 * it only changes the reader's stacks of open tags, which Apply copies into the characters that
 * follow. What looks like a tag but can't be read stays in the text as it was written.
 */
#include "engine/draw/text/TextMarkup.h"

#include <charconv>

#include "engine/core/Text.h"
#include "engine/draw/text/TextLayout.h"

namespace quillon {

namespace {

// Counted in bytes with both brackets. It also bounds the search for a closing bracket, so a text
// full of lone "<" stays cheap to read.
constexpr std::size_t LongestTag = 256;
constexpr std::size_t MostCharacters = 100'000;  // far above any text of the game

std::optional<Color> ReadColor(std::string_view text) {
  std::uint32_t value = 0;
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return {};
  auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  // Six digits carry no opacity, so they move up and get a full one: #FF8000 becomes FF8000FF.
  if (text.size() == 7) value = value << 8 | 255;
  auto part = [&](int shift) { return float(value >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

/// "40" is a size of its own, "80%" a share of the text's. Answers the share.
std::optional<float> ReadScale(std::string_view text, float size) {
  float value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  std::string_view unit(end, std::size_t(text.data() + text.size() - end));
  // Written as a negation so that "nan", which from_chars accepts, is refused too. The check of
  // the size keeps the division below from dividing by zero.
  if (error != std::errc() || !(value >= 0) || size <= 0) return {};
  if (unit == "%") return std::min(value / 100, 10.f);
  // In a text of size 40, "20" gives 0.5, and "800" would give 20 but stops at 10.
  if (unit.empty()) return std::min(value / size, 10.f);
  return {};
}

/// What stands between angle brackets at the start of a text, if anything.
std::string_view TagAt(std::string_view text) {
  if (!text.starts_with('<')) return {};
  // Stops at a second "<" as well: in "<3 <b>" the first bracket is plain text, and the tag is
  // found when the reading gets there.
  std::size_t end = text.substr(0, LongestTag).find_first_of("<>", 1);
  return end != text.npos && text[end] == '>' ? text.substr(1, end - 1) : "";
}

/// Reads tags and remembers which are open.
class TagReader {
 public:
  TagReader(const TextFormat& format, std::vector<std::string>& links) : size_(format.Size), links_(links) {}

  /// Whether this is one of our tags, without its angle brackets; the next characters then follow it.
  bool Read(std::string_view tag) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    // Without "=" the name is the whole tag and the value is empty; the two std::min keep substr
    // within the text.
    std::size_t equals = std::min(tag.find('='), tag.size());
    std::string_view name = tag.substr(0, equals), value = tag.substr(std::min(equals + 1, tag.size()));
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    if (tag == "b") return bold_++, true;
    if (name == "color") return Open(colors_, ReadColor(value));
    if (name == "size") return Open(scales_, ReadScale(value, size_));
    // The limit keeps the index of a link well within the 16 bits that a character has for it.
    if (name != "link" || value.empty() || links_.size() > 1000) return false;
    links_.emplace_back(value);
    return Open(openLinks_, std::optional(std::int16_t(links_.size() - 1)));
  }

  void Apply(TextCharacter& character) const {
    character.Bold = bold_ > 0;
    if (!colors_.empty()) character.OwnColor = colors_.back();
    // The innermost size counts alone: 50% inside 50% is still half the text's size, not a
    // quarter.
    if (!scales_.empty()) character.Scale = scales_.back();
    if (!openLinks_.empty()) character.Link = openLinks_.back();
  }

 private:
  template <class T>
  static bool Open(std::vector<T>& open, std::optional<T> value) {
    // A value that couldn't be read opens nothing, and the false answer leaves the tag visible as
    // text.
    if (value) open.push_back(*value);
    return value.has_value();
  }
  template <class T>
  static bool CloseLast(std::vector<T>& open) {
    if (!open.empty()) open.pop_back();
    return true;
  }
  bool Close(std::string_view name) {
    // Without the lower bound a stray closing tag would make the count negative, and the next <b>
    // would have no effect.
    if (name == "b") return bold_ = std::max(0, bold_ - 1), true;
    if (name == "color") return CloseLast(colors_);
    if (name == "size") return CloseLast(scales_);
    return name == "link" && CloseLast(openLinks_);
  }

  float size_;
  std::vector<std::string>& links_;
  int bold_ = 0;
  std::vector<Color> colors_;
  std::vector<float> scales_;
  std::vector<std::int16_t> openLinks_;
};

}  // namespace

std::vector<TextCharacter> ReadCharacters(std::string_view text, const TextFormat& format,
                                          std::vector<std::string>& links) {
  std::vector<TextCharacter> characters;
  characters.reserve(std::min(text.size(), MostCharacters));
  TagReader tags(format, links);

  // The loop has no step of its own, so each path through it has to move the position on. What
  // lies beyond the limit is dropped.
  for (std::size_t at = 0; at < text.size() && characters.size() < MostCharacters;) {
    std::string_view rest = text.substr(at);
    std::string_view tag = format.RichText ? TagAt(rest) : "";
    if (!tag.empty() && tags.Read(tag)) {
      at += tag.size() + 2;
      continue;
    }
    TextCharacter character;
    // TagReader doesn't know this tag, because it makes a character instead of changing those
    // after it.
    if (tag == "br") {
      character.Code = '\n';
      at += 4;
    } else if (format.EscapedBreaks && rest.starts_with("\\n")) {
      character.Code = '\n';
      at += 2;
    } else {
      character.Code = NextCharacter(text, at);
    }
    // Dropped, so that a Windows line end counts as one break.
    if (character.Code == '\r') continue;
    tags.Apply(character);
    characters.push_back(character);
  }
  return characters;
}

}  // namespace quillon
