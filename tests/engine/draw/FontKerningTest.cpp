/*
 * Builds a small kerning table byte by byte and asks for the distance between pairs of glyphs.
 * Nested blocks refer to each other by offsets, so a table is put together from the inside out.
 * The same table is then cut short and damaged at every place, to see that lookups still end with
 * a bounded answer.
 */
#include <gtest/gtest.h>

#include "engine/draw/text/FontKerning.h"

namespace quillon {

namespace {

using Bytes = std::vector<std::uint8_t>;

constexpr int Child = 1 << 16;  ///< `Child + 1` among a block's words: where its second child begins

// Writes words as big-endian 16-bit numbers, negative ones as two's complement, and appends the
// children. Offsets count from the block's own start: with three words the first child is at 6,
// and the second follows where the first ends.
Bytes Block(const std::vector<int>& words, const std::vector<Bytes>& children = {}) {
  std::vector<std::size_t> places;
  std::size_t size = 2 * words.size();
  for (const Bytes& child : children) {
    places.push_back(size);
    size += child.size();
  }
  Bytes block;
  for (int word : words) {
    int value = word >= Child ? int(places[std::size_t(word - Child)]) : word;
    block.push_back(std::uint8_t(value >> 8));
    block.push_back(std::uint8_t(value));
  }
  for (const Bytes& child : children) block.insert(block.end(), child.begin(), child.end());
  return block;
}

/// Glyph 5 has pairs of its own; glyphs 5 to 8 stand in class 1, and before class 1 (glyphs 20 to 29) come closer.
Bytes SmallTable() {
  Bytes singles = Block({1, Child, 4, 0, 1, Child + 1}, {Block({1, 1, 5}), Block({2, 7, -30, 9, 12})});
  // The last two numbers belong to class 1 before class 1. The lookup must answer -8 there, so the
  // 99 beside it must not be counted.
  Bytes classes = Block({2, Child, 5, 0, Child + 1, Child + 2, 2, 2, 0, 0, 0, 0, 0, 0, 99, -8},
                        {Block({2, 1, 5, 8, 0}), Block({1, 5, 4, 1, 1, 1, 1}), Block({2, 1, 20, 29, 1})});
  Bytes extended = Block({1, 2, 0, Child}, {classes});
  Bytes lookups =
      Block({2, Child, Child + 1}, {Block({2, 0, 1, Child}, {singles}), Block({9, 0, 1, Child}, {extended})});
  Bytes features = Block({1, 0x6b65, 0x726e, Child}, {Block({0, 2, 0, 1})});
  return Block({1, 0, 0, Child, Child + 1}, {features, lookups});
}

}  // namespace

TEST(FontKerning, AddsWhatEachListSaysOfAPair) {
  FontKerning kerning(SmallTable());
  struct Case {
    std::uint32_t Left, Right;
    int Expected;
  };
  // Order matters: 5 before 7 is -30, but 7 before 5 is nothing. Glyphs 9 and 30 lie just outside
  // the ranges 5 to 8 and 20 to 29.
  for (const Case& c :
       {Case{5, 7, -30}, {5, 9, 12}, {5, 8, 0}, {7, 5, 0}, {5, 25, -8}, {8, 29, -8}, {9, 25, 0}, {8, 30, 0}}) {
    EXPECT_EQ(kerning.Between(c.Left, c.Right), c.Expected) << c.Left << " before " << c.Right;
  }
}

TEST(FontKerning, StaysInsideDamagedTables) {
  const Bytes whole = SmallTable();
  for (std::size_t size = 0; size < whole.size(); size++) {
    // A cut table either still holds the whole pair or says nothing of it; a half-read value would
    // show as another number.
    int cut = FontKerning(Bytes(whole.begin(), whole.begin() + std::ptrdiff_t(size))).Between(5, 7);
    EXPECT_TRUE(cut == 0 || cut == -30) << "cut to " << size << " bytes: " << cut;
  }
  // Reads outside the table are caught by the address sanitizer.
  for (std::size_t i = 0; i < whole.size(); i++) {
    Bytes damaged = whole;
    damaged[i] = 0xFF;
    FontKerning kerning(std::move(damaged));
    // A 16-bit value is at most 0x8000 in size, so the bound allows for three of them added up.
    for (std::uint32_t right : {7u, 25u, 0xFFFFu}) EXPECT_LE(std::abs(kerning.Between(5, right)), 3 * 0x8000);
  }
}

}  // namespace quillon
