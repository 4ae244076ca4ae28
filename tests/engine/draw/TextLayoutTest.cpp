/*
 * Sets texts in a font without files, whose characters are all boxes of one width, so that line
 * breaks, pens and sizes can be worked out by hand. Most tests change the shared format, lay out a
 * text with Set and compare either its readable form from Shown or the numbers of single
 * characters. Characters are indexed as in the text without its tags, and line breaks count as
 * characters too.
 */
#include <gtest/gtest.h>

#include "engine/core/Text.h"
#include "engine/draw/text/TextLayout.h"

namespace quillon {

namespace {

constexpr Rect Wide{0, 0, 1000, 1000};

/// Texts on a machine without fonts: each character of size 10 is a box 6 units apart from the next, lines are 12 high.
class TextLayoutTest : public testing::Test {
 protected:
  TextLayoutTest() { format_.Face = &fonts_.Find("Plain"); }

  TextLayout Set(std::string_view text, const Rect& box = Wide) {
    TextLayout layout;
    layout.Set(text, format_, box);
    return layout;
  }

  /// The characters that are there to see, with a bar between lines.
  static std::string Shown(TextLayout layout) {
    std::string text;
    int line = 0;
    for (const TextCharacter& character : layout.Characters()) {
      for (; line < character.Line; line++) text += '|';
      if (character.Visible || character.Code == ' ') AppendCharacter(text, character.Code);
    }
    return text;
  }

  Fonts fonts_{{.Fonts = {{"Plain", {}}}, .Symbols = {}}, {}};
  TextFormat format_{.Face = nullptr, .Size = 10};
};

}  // namespace

TEST_F(TextLayoutTest, BreaksLines) {
  struct Case {
    const char* Text;
    float Width;
    const char* Expected;
  };
  // Widths are multiples of 6: "one two" needs 42, so 41 is too little. In "レベル。ク" three
  // characters would fit, but then the full stop would begin a line, so ル goes down with it.
  for (const Case& c : {
           Case{"one two three", 42, "one two |three"},  // the space behind a full line needs no room
           Case{"one two three", 41, "one |two |three"},
           Case{"abcdefgh ij", 30, "abcde|fgh |ij"},  // a word longer than the line
           Case{"a\nb\\nc<br>d\r\ne", 1000, "a|b|c|d|e"},
           Case{"타일 세개", 24, "타일 |세개"},  // Korean words stay whole
           Case{"타일세개", 18, "타일세|개"},
           Case{"レベル。ク", 18, "レベ|ル。ク"},                      // no full stop begins a line
           Case{"これ「レ」", 18, "これ|「レ」"},                      // no opening bracket ends one
           Case{"動画を見ると金貨です", 42, "動画を見ると|金貨です"},  // between phrases, where that is near
           Case{"", 10, ""},
       }) {
    EXPECT_EQ(Shown(Set(c.Text, {0, 0, c.Width, 1000})), c.Expected) << c.Text;
  }

  format_.Horizontal = HorizontalAlign::Center;
  // "one two three" needs 78 of the 80 and would fit, but would leave "go" by itself.
  EXPECT_EQ(Shown(Set("one two three go", {0, 0, 80, 1000})), "one two |three go") << "no word is left alone";
  // Filling the first line would give 13 and 6 characters; breaking sooner gives 7 and 12, which
  // is nearer to even.
  EXPECT_EQ(Shown(Set("one two three go now", {0, 0, 80, 1000})), "one two |three go now")
      << "lines are about as long as each other";

  format_.EscapedBreaks = false;
  EXPECT_EQ(Shown(Set("a\\nb")), "a\\nb");
  format_.WordWrap = false;
  EXPECT_EQ(Shown(Set("one two three", {0, 0, 10, 10})), "one two three");
}

TEST_F(TextLayoutTest, FollowsTagsAndLeavesOthersAlone) {
  // Tags may overlap: the colour ends inside the size, and the size goes on. What isn't a known
  // tag stays as text, down to a lone bracket.
  TextLayout layout = Set("a<color=#FF0000>b<size=50%>c</color><b>d</b></size>e<x>&<1");
  EXPECT_EQ(Shown(layout), "abcde<x>&<1");
  const std::vector<TextCharacter>& characters = layout.Characters();
  EXPECT_EQ(characters[0].OwnColor, std::nullopt);
  EXPECT_EQ(characters[2].OwnColor, (Color{1, 0, 0, 1}));
  EXPECT_EQ(characters[3].OwnColor, std::nullopt);
  EXPECT_EQ(characters[2].Size, 5);
  EXPECT_EQ(characters[4].Size, 10);
  EXPECT_TRUE(characters[3].Bold);
  EXPECT_FALSE(characters[4].Bold);

  // A known tag with a value that can't be read, or none, is shown as it was written.
  EXPECT_EQ(Shown(Set("<color=red>a<size=><link=>")), "<color=red>a<size=><link=>");
  format_.RichText = false;
  EXPECT_EQ(Shown(Set("<b>Ann</b><br>")), "<b>Ann</b><br>");
}

TEST_F(TextLayoutTest, ReplacesDamagedBytes) {
  // 0xff never occurs in UTF-8, and the three bytes after it spell half of a surrogate pair. The
  // comparison covers the first replacement character, U+FFFD, and leaves open how many stand for
  // the rest.
  EXPECT_EQ(Shown(Set("a\xff\xed\xa0\x80z")).substr(0, 4), "a\xEF\xBF\xBD");
}

TEST_F(TextLayoutTest, AlignsInTheBox) {
  struct Case {
    HorizontalAlign Horizontal;
    VerticalAlign Vertical;
    Vec2 Pen;
  };
  for (const Case& c : {
           Case{HorizontalAlign::Left, VerticalAlign::Top, {100, 241}},         // 9 below the upper edge
           Case{HorizontalAlign::Center, VerticalAlign::Middle, {144, 227.5}},  // capitals of 7 and a step of 12
           Case{HorizontalAlign::Right, VerticalAlign::Bottom, {188, 215}},
           Case{HorizontalAlign::Left, VerticalAlign::Baseline, {100, 200}},
       }) {
    format_.Horizontal = c.Horizontal;
    format_.Vertical = c.Vertical;
    TextLayout layout = Set("ab\ncd", {100, 200, 100, 50});
    EXPECT_EQ(layout.Characters()[0].Pen, c.Pen);
    // Index 2 is the line break, so 3 is the c that begins the second line.
    EXPECT_EQ(layout.Characters()[3].Pen, c.Pen - Vec2(0, 12));
    EXPECT_EQ(layout.Bounds().Size(), Vec2(12, 24));
  }
}

TEST_F(TextLayoutTest, SpacesCharactersWordsAndLines) {
  format_.CharacterSpacing = 10;
  format_.WordSpacing = 50;
  format_.LineSpacing = -20;
  format_.Horizontal = HorizontalAlign::Left;
  TextLayout layout = Set("a b\nc");
  EXPECT_FLOAT_EQ(layout.Characters()[1].Pen.x, 7);
  EXPECT_FLOAT_EQ(layout.Characters()[2].Pen.x, 19);
  EXPECT_EQ(layout.Characters()[0].Baseline() - layout.Characters()[4].Baseline(), 10);
  // The b stands at 7 + 7 + 5 = 19 and is 6 wide, with no spacing behind it: 25. Two lines are 12
  // + 10 high.
  EXPECT_EQ(layout.PreferredSize(), Vec2(25, 22));
  // At a width of 10 the b moves to a line of its own, which adds another 10.
  EXPECT_FLOAT_EQ(layout.PreferredSize(10).y, 32);
  EXPECT_EQ(Set("a b\nc", {0, 0, 25, 22}).LineCount(), 2) << "it fits the size that it asks for";
}

TEST_F(TextLayoutTest, ShrinksToFit) {
  format_.SmallestSize = 4;
  EXPECT_EQ(Set("abcdef", {0, 0, 36, 12}).Size(), 10);
  // Six characters in 18 units leave 3 for each, which is half of 6, so the size is halved as
  // well.
  EXPECT_NEAR(Set("abcdef", {0, 0, 18, 12}).Size(), 5, 0.25);  // rather than split the word
  EXPECT_EQ(Set("abcdef abcdef", {0, 0, 5, 5}).Size(), 4);
  // The preferred size is that of the full size; otherwise a box fitted to a shrunken text would
  // keep it small.
  EXPECT_EQ(Set("abcdef", {0, 0, 18, 12}).PreferredSize(), Vec2(36, 12));
}

TEST_F(TextLayoutTest, EndsWithAnEllipsisWhatDoesNotFit) {
  format_.Overflow = TextOverflow::Ellipsis;
  // Two lines of eight characters fit. The third line is dropped, and the ellipsis stands right
  // behind the last word that remains.
  EXPECT_EQ(Shown(Set("one two three four", {0, 0, 48, 24})), "one two |three…");
  // The first line is shown even in a box too low for it.
  EXPECT_EQ(Shown(Set("one two", {0, 0, 48, 1})), "one two");
  EXPECT_EQ(Shown(Set("abcdef", {0, 0, 12, 1})), "a…");
  format_.WordWrap = false;
  // Without wrapping, each line is cut by itself.
  EXPECT_EQ(Shown(Set("one two three\nfour", {0, 0, 48, 24})), "one two…|four");
  TextLayout narrow = Set("abc", {0, 0, 1, 1});
  EXPECT_EQ(Shown(narrow), "…");
  // Hidden characters stay in the list, and the ellipsis adds none to the count.
  EXPECT_EQ(narrow.Count(), 3);
  // A rectangle that hangs between two edges may be narrower than nothing.
  EXPECT_EQ(Shown(Set("", {0, 0, -20, 10})), "");
}

TEST_F(TextLayoutTest, FindsCaretsAndLinks) {
  format_.Horizontal = HorizontalAlign::Left;
  TextLayout layout = Set("ab <link=terms>cd</link>\nef\n", {0, 0, 20, 100});
  EXPECT_EQ(Shown(layout), "ab |cd|ef");
  // Goes one past the last character, as a caret can stand behind the text too. Each caret must
  // lead back to its own index, also at the start of a wrapped line.
  for (int i = 0; i <= layout.Count(); i++) {
    Rect caret = layout.CaretBefore(i);
    EXPECT_EQ(layout.CaretAt(caret.Center()), i);
  }
  EXPECT_EQ(layout.CaretAt({-100, 1000}), 0);
  EXPECT_EQ(layout.CaretAt({1000, -1000}), layout.Count());
  // The text ends with a line break, so its last caret stands on a new line that holds no
  // characters.
  EXPECT_LT(layout.CaretBefore(layout.Count()).y, layout.CaretBefore(layout.Count() - 1).y);

  EXPECT_EQ(layout.LinkAt(layout.Characters()[4].Ink.Center()), "terms");
  EXPECT_EQ(layout.LinkAt(layout.Characters()[1].Ink.Center()), "");
  EXPECT_EQ(layout.LinkAt({1000, 0}), "");
}

TEST_F(TextLayoutTest, BoundsAbsurdTexts) {
  format_.Overflow = TextOverflow::Ellipsis;
  format_.SmallestSize = 1;
  // The count is capped, so that a huge text can't make breaking and shrinking endless.
  EXPECT_LE(Set(std::string(1'000'000, '\n')).Count(), 100'000);
  EXPECT_LE(Set(std::string(1'000'000, 'x'), {0, 0, 1, 1}).Count(), 100'000);
  for (float size : {-1.f, 1e30f, std::numeric_limits<float>::quiet_NaN()}) {
    format_.Size = size;
    Rect bounds = Set("<size=1e30>a</size>").Bounds();
    // The sum is finite only if both parts are, so one check covers infinity and NaN in either.
    EXPECT_TRUE(std::isfinite(bounds.width + bounds.height)) << size;
  }
}

}  // namespace quillon
