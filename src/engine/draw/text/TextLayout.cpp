/*
 * Turns marked-up text into characters with a line, a pen position and an ink box, in a space
 * where y grows upwards. Set runs the steps in a fixed order: reading, measuring for size 1,
 * choosing a size, breaking into lines, evening out, shortening, placing. The steps share
 * characters_, advances_ and lines_, where a line is a range of indices into the characters.
 * Breaking works on widths alone, so a size or width can be tried out before positions are
 * written. The link and caret queries read what the last Set placed.
 */
#include "engine/draw/text/TextLayout.h"

#include "engine/draw/text/TextMarkup.h"

namespace quillon {

namespace {

constexpr float LargestSize = 10'000;    // canvas units; whole screens are smaller
constexpr float Slack = 0.01f;           // what rounding may add to a line that just fits
constexpr float NarrowestSpace = 0.24f;  // for size 1; with less, "Level 1" reads as one word
constexpr float ShortestLine = 0.6f;     // of the room, in a centred text
constexpr float PhraseReach = 6;         // letters by which a Japanese line may fall short, to end with a phrase
constexpr char32_t Ellipsis = 0x2026;

bool IsSpace(char32_t code) { return code == ' ' || code == '\t' || code == 0x3000; }

/// Control characters, and what joins or changes its neighbours without a look of its own.
bool IsSilent(char32_t code) {
  // A newline counts as silent too: it gets no letter and no width, but its code stays for Break
  // to see.
  return code < ' ' || code == 0x7F || code == 0xAD || (code >= 0x200B && code <= 0x200F) || code == 0x2060 ||
         (code >= 0xFE00 && code <= 0xFE0F) || code == 0xFEFF;
}

// Measure uses this to embolden Korean letters of a heavy face. The range lies outside
// StandsAlone, so lines don't break inside Korean words.
bool IsKorean(char32_t code) { return code >= 0xAC00 && code < 0xD7B0; }

/// Japanese letters: lines may break on both sides of them. Korean has spaces, and keeps its words whole.
bool StandsAlone(char32_t code) {
  return (code >= 0x2E80 && code < 0xA000) || (code >= 0xF900 && code < 0xFB00) || (code >= 0xFF00 && code < 0xFFF0) ||
         (code >= 0x20000 && code < 0x40000);
}

bool IsClosing(char32_t code) {
  constexpr std::u32string_view Closing =
      U".,!?:;)]}%…’”»、。，．！？：；）］｝」』】〉》〕・ー～ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ々";
  return Closing.find(code) != Closing.npos;
}

bool IsOpening(char32_t code) {
  constexpr std::u32string_view Opening = U"([{‘“«（［｛「『【〈《〔";
  return Opening.find(code) != Opening.npos;
}

bool MayBreakBetween(char32_t left, char32_t right) {
  // One letter that stands alone is enough, so a line may break between a kanji and a Latin
  // letter. Two Latin letters never part here; Break finds their places behind spaces. No line
  // starts with a closing mark or ends with an opening one by this rule.
  return (StandsAlone(left) || StandsAlone(right)) && !IsClosing(right) && !IsOpening(left);
}

/// Japanese has no spaces, but a phrase mostly ends with a mark or a hiragana, and the next begins with another script.
bool EndsPhrase(char32_t left, char32_t right) {
  auto isHiragana = [](char32_t code) { return code >= 0x3041 && code < 0x30A0; };
  constexpr std::u32string_view Endings = U"、。！？を";
  // を is listed although it is a hiragana, because it ends a phrase even when another hiragana
  // follows.
  return Endings.find(left) != Endings.npos || (isHiragana(left) && !isHiragana(right));
}

}  // namespace

// Move() unpacks the corners in this same order: bottom left, top left, top right, bottom right.
std::array<Vec2, 4> TextCharacter::CornersOf(const Rect& box) {
  return {box.Low(), Vec2{box.x, box.y + box.height}, box.High(), Vec2{box.x + box.width, box.y}};
}

Affine TextCharacter::Move() const {
  if (!IsMoved()) return {};
  const auto& [bottomLeft, topLeft, topRight, bottomRight] = Corners;
  // Opposite edges are averaged, since four free corners need not form a parallelogram, which is
  // all an affine map can make. With ink 10 wide, a bottom edge of 12 and a top edge of 8 give (12
  // + 8) / 20 = 1, so the width stays.
  Vec2 across = (bottomRight - bottomLeft + topRight - topLeft) / (2 * Ink.width);
  Vec2 up = (topLeft - bottomLeft + topRight - bottomRight) / (2 * Ink.height);
  Vec2 center = (bottomLeft + topLeft + topRight + bottomRight) / 4;
  // Read from the right: the ink's centre goes to the origin, is turned and stretched there, then
  // goes to the centre of the moved corners.
  return Affine::Move(center) * Affine{across.x, across.y, up.x, up.y, 0, 0} * Affine::Move(-Ink.Center());
}

void TextLayout::Set(std::string_view text, const TextFormat& format, const Rect& box) {
  format_ = format;
  // Zero, negative sizes and NaN all become 0, as none of them passes the comparison.
  format_.Size = format.Size > 0 ? std::min(format.Size, LargestSize) : 0;
  links_.clear();
  characters_ = ReadCharacters(text, format_, links_);
  Measure();

  size_ = FittingSize(box.Size());
  lines_ = Break(size_, format_.WordWrap ? box.width : Unlimited);
  // Does nothing without word wrap: lines then begin only behind a newline, and EvenOut doesn't
  // count those as short.
  if (format_.Horizontal == HorizontalAlign::Center) EvenOut(box.width);
  // Must come after all breaking, because it overwrites characters and their advances with the
  // ellipsis.
  if (format_.Overflow == TextOverflow::Ellipsis) Shorten(box.Size());
  PlaceLines(box);
}

/// Finds each character's letter and its way to the next, for size 1.
void TextLayout::Measure() {
  advances_.assign(characters_.size(), 0);
  for (std::size_t i = 0; i < characters_.size(); i++) {
    TextCharacter& character = characters_[i];
    if (IsSilent(character.Code)) continue;
    // The variation selector FE0F follows the character that it changes, hence the look ahead. It
    // is silent itself and takes no room.
    bool wantsEmoji = i + 1 < characters_.size() && characters_[i + 1].Code == 0xFE0F;
    character.Letter = wantsEmoji ? format_.Face->FindEmoji(character.Code) : format_.Face->Find(character.Code);
    const GlyphMetrics& metrics = character.Letter.Metrics();
    character.Visible = !IsSpace(character.Code) && !metrics.Ink.IsEmpty();
    advances_[i] = std::max(metrics.Advance, character.Code == ' ' ? NarrowestSpace : 0) * character.Scale;
    if (format_.Face->IsHeavy() && IsKorean(character.Code)) character.Bold = true;
    if (character.Bold) advances_[i] += FontFile::BoldStrength * character.Scale;
    if (i == 0 || IsSpace(character.Code) || IsSpace(characters_[i - 1].Code)) continue;

    // Kerning widens or narrows the way from the previous letter to this one, so it goes into the
    // previous advance. It means nothing between two fonts or two scales.
    const TextCharacter& last = characters_[i - 1];
    if (last.Letter.File == character.Letter.File && last.Scale == character.Scale) {
      advances_[i - 1] += character.Letter.File->Kerning(last.Letter.Index, character.Letter.Index) * last.Scale;
    }
  }
}

float TextLayout::AdvanceOf(int character, float size) const {
  const TextCharacter& c = characters_[std::size_t(character)];
  if (!c.Letter.File) return 0;
  // Spacings are hundredths of the size and ignore the character's own scale. An advance of 0.5
  // with a spacing of 5 gives (0.5 + 0.05) * 20 = 11 at size 20. Characters without a letter get
  // no spacing either.
  float spacing = format_.CharacterSpacing + (IsSpace(c.Code) ? format_.WordSpacing : 0);
  return (advances_[std::size_t(character)] + spacing / 100) * size;
}

std::vector<TextLayout::Line> TextLayout::Break(float size, float width) const {
  std::vector<Line> lines;
  // A line takes characters until one goes past the room, then ends at the last place noted. The
  // indices name the character that would start the next line; one that isn't beyond first belongs
  // to an earlier line and doesn't count.
  int first = 0, mayBreakAt = 0, phraseAt = 0;
  float pen = 0;
  float room = width + format_.CharacterSpacing / 100 * size + Slack;  // behind the last character there is no spacing
  for (int i = 0; i < Count(); i++) {
    char32_t code = characters_[std::size_t(i)].Code;
    float advance = AdvanceOf(i, size);
    if (char32_t last = i > first ? characters_[std::size_t(i - 1)].Code : 0; last && MayBreakBetween(last, code)) {
      mayBreakAt = i;
      // Phrase ends count only near the line's end, so that lines don't get too short. At size 20,
      // a room of 400 wants the pen beyond 280, and a room of 200 beyond 100.
      if (EndsPhrase(last, code) && pen > std::max(room / 2, room - PhraseReach * size)) phraseAt = i;
    }
    // Spaces may hang over the edge rather than start a line. Asking for i > first gives a line at
    // least one character, however narrow the room, so the loop can't push empty lines here.
    if (pen + advance > room && i > first && !IsSpace(code)) {
      bool splitsWord = mayBreakAt <= first;
      int end = splitsWord ? i : phraseAt > first ? phraseAt : mayBreakAt;
      lines.push_back(MakeLine(first, end, size));
      lines.back().SplitsWord = splitsWord;
      first = end;
      pen = 0;
      // The characters between the break and this one move to the new line, so their widths are
      // added up again.
      for (int k = first; k < i; k++) pen += AdvanceOf(k, size);
    }
    pen += advance;
    if (IsSpace(code)) mayBreakAt = i + 1;
    if (code == '\n') {
      lines.push_back(MakeLine(first, i + 1, size));
      first = i + 1;
      pen = 0;
    }
  }
  // Runs even for empty text or behind a final newline, so there is always at least one line, and
  // front() and back() are valid on the result.
  lines.push_back(MakeLine(first, Count(), size));
  return lines;
}

TextLayout::Line TextLayout::MakeLine(int first, int end, float size) const {
  Line line{.First = first, .End = end};
  float pen = 0;
  for (int i = first; i < end; i++) {
    const TextCharacter& character = characters_[std::size_t(i)];
    pen += AdvanceOf(i, size);
    if (!character.Letter.File || IsSpace(character.Code)) continue;
    // Set only at letters, so trailing spaces don't count and centred or right-aligned text isn't
    // pushed aside by them. The spacing behind the last letter is taken off again.
    line.Width = pen - format_.CharacterSpacing / 100 * size;
    line.Scale = i == first ? character.Scale : std::max(line.Scale, character.Scale);
  }
  return line;
}

/// From the line's baseline up to that of the line above.
float TextLayout::LineStep(const Line& line, float size) const {
  return (format_.Face->Main().LineHeight() * line.Scale + format_.LineSpacing / 100) * size;
}

Vec2 TextLayout::SizeOf(const std::vector<Line>& lines, float size) const {
  if (characters_.empty()) return {};
  FontFile& font = format_.Face->Main();
  // From the first line's ascent to the last line's descent, with the steps between baselines
  // added below. Ascent 0.9, descent 0.3 and line height 1.2 give two lines of size 20 a height of
  // 24 + 24 = 48.
  Vec2 sum{0, (font.Ascent() * lines.front().Scale + font.Descent() * lines.back().Scale) * size};
  for (const Line& line : lines) {
    sum.x = std::max(sum.x, line.Width);
    if (&line != &lines.front()) sum.y += LineStep(line, size);
  }
  return sum;
}

Vec2 TextLayout::PreferredSize(float width) const {
  // Uses the size that the format asks for, not the one that FittingSize chose for the box.
  return SizeOf(Break(format_.Size, format_.WordWrap ? width : Unlimited), format_.Size);
}

/// The largest allowed size at which the text fits without a word split between two lines.
float TextLayout::FittingSize(Vec2 room) const {
  auto fits = [&](float size) {
    std::vector<Line> lines = Break(size, format_.WordWrap ? room.x : Unlimited);
    Vec2 needed = SizeOf(lines, size);
    bool splits = std::any_of(lines.begin(), lines.end(), [](const Line& line) { return line.SplitsWord; });
    return !splits && needed.x <= room.x + Slack && needed.y <= room.y + Slack;
  };
  float high = format_.Size, low = std::min(format_.SmallestSize, high);
  // A smallest size of 0 or less turns shrinking off.
  if (low <= 0 || fits(high)) return high;
  // Halves the range while high is known not to fit. From 10 to 40 that takes seven tries, each
  // breaking the whole text anew. If nothing fits, low is still the smallest size, which was never
  // tested itself.
  while (high - low > 0.25f) {
    float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  return low;
}

/// Makes the lines about as long as each other: the room narrows for as long as that costs no further line.
void TextLayout::EvenOut(float room) {
  constexpr float step = 0.95f;
  auto isShort = [&](const Line& line) {
    const bool isWrapped = line.First > 0 && characters_[std::size_t(line.First - 1)].Code != '\n';
    return isWrapped && line.Width < room * ShortestLine;
  };
  // Shortness is measured against the full room, not the narrowed one. A room of 100 is tried at
  // 95, 90.25 and so on, down to just above 50; the last result without an extra line or a split
  // word stays.
  for (float width = room * step; std::ranges::any_of(lines_, isShort) && width > room / 2; width *= step) {
    std::vector<Line> narrower = Break(size_, width);
    if (narrower.size() > lines_.size() || std::ranges::any_of(narrower, &Line::SplitsWord)) break;
    lines_ = std::move(narrower);
  }
}

/// Ends lines that are too long, and the last one that fits the height, with an ellipsis.
void TextLayout::Shorten(Vec2 room) {
  FontFile& font = format_.Face->Main();
  // The first line stays even if the box is too low for it.
  std::size_t fitting = 1;
  float depth = font.Ascent() * lines_.front().Scale * size_;
  for (; fitting < lines_.size(); fitting++) {
    const Line& line = lines_[fitting];
    depth += LineStep(line, size_);
    if (depth + font.Descent() * line.Scale * size_ > room.y + Slack) break;
  }
  bool isCut = fitting < lines_.size();
  lines_.resize(fitting);
  for (Line& line : lines_) {
    bool endsText = isCut && &line == &lines_.back();
    bool isTooLong = line.End > line.First && line.Width > room.x + Slack;
    // When lines were dropped, the last one left takes over all characters to the end of the text,
    // so that those get hidden as well.
    if (endsText || isTooLong) CutLine(line, endsText ? Count() : line.End, room.x);
  }
}

/// Puts an ellipsis behind as many of the line's characters as leave room for it, and hides the others.
void TextLayout::CutLine(Line& line, int hiddenEnd, float width) {
  Glyph dots = format_.Face->Find(Ellipsis);
  // The ellipsis takes its room first. With a width of 100, dots of 10 and letters of 12, seven
  // letters stay: 10 + 7 * 12 = 94. The bound on hiddenEnd leaves one character to turn into the
  // ellipsis.
  float pen = dots.Metrics().Advance * size_;
  int end = line.First;
  while (end < line.End && end + 1 < hiddenEnd && pen + AdvanceOf(end, size_) <= width + Slack &&
         characters_[std::size_t(end)].Code != '\n') {
    pen += AdvanceOf(end++, size_);
  }
  while (end > line.First && IsSpace(characters_[std::size_t(end - 1)].Code)) end--;

  for (int i = end; i < hiddenEnd; i++) {
    TextCharacter& character = characters_[std::size_t(i)];
    character.Visible = false;
    // Without a letter, AdvanceOf answers 0, so hidden characters add nothing to the line's width.
    character.Letter = {};
  }
  // The ellipsis takes the place of a character instead of being inserted, so indices and the
  // count stay as they were.
  TextCharacter& last = characters_[std::size_t(end)];
  last.Code = Ellipsis;
  last.Letter = dots;
  last.Scale = 1;
  last.Visible = true;
  advances_[std::size_t(end)] = dots.Metrics().Advance;
  line = MakeLine(line.First, hiddenEnd, size_);
}

void TextLayout::PlaceLines(const Rect& box) {
  FontFile& font = format_.Face->Main();
  float drop = 0;  // from the first baseline to the last
  for (std::size_t i = 1; i < lines_.size(); i++) drop += LineStep(lines_[i], size_);

  float baseline = box.y;
  switch (format_.Vertical) {
    case VerticalAlign::Top:
      baseline += box.height - font.Ascent() * lines_.front().Scale * size_;
      break;
    case VerticalAlign::Middle:
      // Centres the block from the top of the first line's capitals to the last baseline. For a
      // height of 100, a drop of 30 and capitals of 14, the first baseline is at 58 and the last
      // at 28, with 28 free above and below.
      baseline += (box.height + drop - font.CapHeight() * lines_.front().Scale * size_) / 2;
      break;
    case VerticalAlign::Bottom:
      baseline += drop + font.Descent() * lines_.back().Scale * size_;
      break;
    case VerticalAlign::Baseline:
      break;
  }

  for (std::size_t i = 0; i < lines_.size(); i++) {
    Line& line = lines_[i];
    if (i > 0) baseline -= LineStep(line, size_);
    float share = format_.Horizontal == HorizontalAlign::Left    ? 0
                  : format_.Horizontal == HorizontalAlign::Right ? 1
                                                                 : 0.5f;
    // A line wider than the box makes the difference negative: it then sticks out on the right, on
    // the left, or equally on both sides.
    line.Pen = {box.x + (box.width - line.Width) * share, baseline};
    PlaceCharacters(line, int(i));

    Rect around = {line.Pen.x, baseline - font.Descent() * line.Scale * size_, line.Width,
                   (font.Ascent() + font.Descent()) * line.Scale * size_};
    bounds_ = i == 0 ? around : bounds_.Union(around);
  }
}

void TextLayout::PlaceCharacters(const Line& line, int number) {
  Vec2 pen = line.Pen;
  for (int i = line.First; i < line.End; i++) {
    TextCharacter& character = characters_[std::size_t(i)];
    character.Line = number;
    character.Pen = pen;
    character.Size = character.Scale * size_;
    character.Advance = AdvanceOf(i, size_);
    if (character.Visible) {
      Rect ink = character.Letter.Metrics().Ink;
      character.Ink = {pen.x + ink.x * character.Size, pen.y + ink.y * character.Size, ink.width * character.Size,
                       ink.height * character.Size};
    } else {
      character.Ink = {pen.x, pen.y, 0, 0};
    }
    // The corners start on the ink box; Move() works out a letter's movement from how they differ
    // from it.
    character.Corners = TextCharacter::CornersOf(character.Ink);
    pen.x += character.Advance;
  }
}

std::string_view TextLayout::LinkAt(Vec2 point) const {
  FontFile& font = format_.Face->Main();
  for (const TextCharacter& character : characters_) {
    if (character.Link < 0) continue;
    // The cell spans the full advance and line height, so that gaps between letters and spaces
    // within a link also answer.
    Rect cell = {character.Pen.x, character.Pen.y - font.Descent() * character.Size, character.Advance,
                 (font.Ascent() + font.Descent()) * character.Size};
    if (cell.Contains(point)) return links_[std::size_t(character.Link)];
  }
  return {};
}

Rect TextLayout::CaretBefore(int character) const {
  FontFile& font = format_.Face->Main();
  // Any index out of range means the end of the text. If the last line is empty, as behind a final
  // newline, the caret stands at that line's start.
  Vec2 pen = lines_.back().Pen;
  if (character >= 0 && character < Count()) {
    pen = characters_[std::size_t(character)].Pen;
  } else if (lines_.back().End > lines_.back().First) {
    pen = characters_.back().Pen + Vec2{characters_.back().Advance, 0};
  }
  return {pen.x, pen.y - font.Descent() * size_, 0, (font.Ascent() + font.Descent()) * size_};
}

int TextLayout::CaretAt(Vec2 point) const {
  float descent = format_.Face->Main().Descent() * size_;
  // Lines run from top to bottom, so the first whose lower edge isn't above the point is the right
  // one. Points above the text get the first line, points below it the last.
  auto line = std::find_if(lines_.begin(), lines_.end(), [&](const Line& l) { return point.y >= l.Pen.y - descent; });
  if (line == lines_.end()) line = std::prev(line);
  bool isLast = line == std::prev(lines_.end());
  int end = isLast ? line->End : line->End - 1;  // behind its last character a caret would stand on the next line
  int caret = line->First;
  // The caret goes behind a character once the point reaches its middle: with a pen at 10 and an
  // advance of 8, from 14 on.
  while (caret < end &&
         point.x >= characters_[std::size_t(caret)].Pen.x + characters_[std::size_t(caret)].Advance / 2) {
    caret++;
  }
  return caret;
}

}  // namespace quillon
