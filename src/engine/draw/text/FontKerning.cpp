/*
 * Looks up the kerning of glyph pairs in a font's raw GPOS table. The constructor walks the
 * table's features once and keeps the offsets of the pair adjustment parts, grouped by lookup.
 * Between then reads values straight from the bytes, by way of coverage lists, class tables and a
 * binary search, so the table has to stay unchanged. Offsets in the table are relative to the
 * structure that holds them, and are added up here to positions from its start.
 */
#include "engine/draw/text/FontKerning.h"

#include <bit>
#include <set>

namespace quillon {

namespace {

constexpr std::uint32_t KernFeature = 0x6b65726e;  // "kern"
constexpr std::uint32_t PairLookup = 2, ExtensionLookup = 9;
constexpr std::uint32_t AdvanceBit = 4;  // in a value's format; the values before it belong to the lower bits

// Each set bit of a format stands for one value of two bytes: format 5 has two bits, so 4 bytes.
std::size_t ValueSize(std::uint32_t format) { return 2 * std::size_t(std::popcount(format)); }

}  // namespace

FontKerning::FontKerning(std::vector<std::uint8_t> table) : table_(std::move(table)) {
  std::size_t features = Word(6), lookups = Word(8);
  // Several features may name the same lookup. The set keeps it once, or its kerning would be
  // added twice, and puts the lookups in ascending order.
  std::set<std::uint32_t> numbers;
  for (std::size_t i = 0; i < Word(features); i++) {
    std::size_t record = features + 2 + 6 * i;
    if (Long(record) != KernFeature) continue;
    std::size_t feature = features + Word(record + 4);
    for (std::size_t k = 0; k < Word(feature + 2); k++) numbers.insert(Word(feature + 4 + 2 * k));
  }
  for (std::uint32_t number : numbers) {
    if (number < Word(lookups)) AddLookup(lookups + Word(lookups + 2 + 2 * number));
  }
}

void FontKerning::AddLookup(std::size_t lookup) {
  std::vector<std::size_t> parts;
  for (std::size_t i = 0; i < Word(lookup + 4); i++) {
    // Read again for each part, because an extension replaces it below with the type of the part
    // it leads to.
    std::uint32_t type = Word(lookup);
    std::size_t part = lookup + Word(lookup + 6 + 2 * i);
    if (type == ExtensionLookup) {
      type = Word(part + 2);
      part += Long(part + 4);
    }
    if (type == PairLookup && part < table_.size()) parts.push_back(part);
  }
  if (!parts.empty()) lookups_.push_back(std::move(parts));
}

int FontKerning::Between(std::uint32_t left, std::uint32_t right) const {
  int sum = 0;
  for (const std::vector<std::size_t>& parts : lookups_) {
    for (std::size_t part : parts) {
      std::size_t value = ValueFor(part, left, right);
      if (!value) continue;
      std::uint32_t format = Word(part + 4);
      // The advance comes after the values of lower bits: format 5 has one below it (5 & 3 = 1),
      // so it stands 2 bytes in. The cast restores the sign: 0xFFCE is -50 font units.
      if (format & AdvanceBit) sum += std::int16_t(Word(value + ValueSize(format & (AdvanceBit - 1))));
      break;  // the first part that knows the pair decides
    }
  }
  return sum;
}

/// Where the pair's values stand; 0 when this part doesn't know the pair.
std::size_t FontKerning::ValueFor(std::size_t part, std::uint32_t left, std::uint32_t right) const {
  int covered = CoverageOf(part + Word(part + 2), left);
  if (covered < 0) return 0;
  // A record holds values for both glyphs, so its size counts both, though Between reads only
  // those of the left one.
  std::size_t valueSize = ValueSize(Word(part + 4)) + ValueSize(Word(part + 6));

  if (Word(part) == 1) {  // pairs one by one
    if (std::uint32_t(covered) >= Word(part + 8)) return 0;
    std::size_t pairs = part + Word(part + 10 + 2 * std::size_t(covered));
    std::size_t pair = Search(pairs + 2, Word(pairs), 2 + valueSize, Records::Single, right);
    return pair ? pair + 2 : 0;
  }
  if (Word(part) == 2) {  // pairs of classes
    std::uint32_t leftClass = ClassOf(part + Word(part + 8), left), rightClass = ClassOf(part + Word(part + 10), right);
    std::uint32_t leftCount = Word(part + 12), rightCount = Word(part + 14);
    if (leftClass >= leftCount || rightClass >= rightCount) return 0;
    // The values form a grid, one row for each left class. With 5 right classes and 2 bytes a
    // value, left class 2 and right class 3 stand (2 * 5 + 3) * 2 = 26 bytes into it.
    return part + 16 + (std::size_t(leftClass) * rightCount + rightClass) * valueSize;
  }
  return 0;
}

/// The record for a glyph in a sorted list; 0 when it has none.
std::size_t FontKerning::Search(std::size_t first, std::uint32_t count, std::size_t size, Records kind,
                                std::uint32_t glyph) const {
  std::uint32_t low = 0, high = count;
  while (low < high) {
    std::uint32_t middle = (low + high) / 2;
    std::size_t record = first + middle * size;
    // A record that would reach past the table's end counts as too high, so the search goes on
    // below it and never returns it.
    if (record + size > table_.size() || glyph < Word(record)) {
      high = middle;
    } else if (glyph > Word(kind == Records::Ranges ? record + 2 : record)) {
      low = middle + 1;
    } else {
      return record;
    }
  }
  return 0;
}

int FontKerning::CoverageOf(std::size_t coverage, std::uint32_t glyph) const {
  bool ranges = Word(coverage) == 2;
  std::size_t first = coverage + 4;
  std::size_t record =
      Search(first, Word(coverage + 2), ranges ? 6 : 2, ranges ? Records::Ranges : Records::Single, glyph);
  // Not found is -1, since 0 is a valid place in the coverage.
  if (!record) return -1;
  // A range stores the place of its first glyph: if 40 to 50 starts at 7, glyph 43 has place 10.
  // In a plain list the position itself is the place.
  return ranges ? int(Word(record + 4) + glyph - Word(record)) : int((record - first) / 2);
}

std::uint32_t FontKerning::ClassOf(std::size_t classes, std::uint32_t glyph) const {
  if (Word(classes) == 1) {
    std::uint32_t first = Word(classes + 2);
    // The first comparison guards the unsigned subtraction, which would wrap round for smaller
    // glyphs. Glyphs not listed belong to class 0, a class like the others with values of its own.
    return glyph >= first && glyph - first < Word(classes + 4) ? Word(classes + 6 + 2 * std::size_t(glyph - first)) : 0;
  }
  std::size_t record = Search(classes + 4, Word(classes + 2), 6, Records::Ranges, glyph);
  return record ? Word(record + 4) : 0;
}

}  // namespace quillon
