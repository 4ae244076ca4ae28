#pragma once
#include <cstdint>
#include <vector>

namespace quillon {

/// The pairs of letters that stand closer together or further apart than others, as a font's GPOS table lists them.
/// The table comes from a file: what points outside it counts as "no kerning".
class FontKerning {
 public:
  FontKerning() = default;
  explicit FontKerning(std::vector<std::uint8_t> table);

  /// How much further the second glyph moves, in font units.
  int Between(std::uint32_t left, std::uint32_t right) const;

 private:
  enum class Records { Single, Ranges };

  std::uint32_t Word(std::size_t at) const { return at + 2 <= table_.size() ? table_[at] << 8 | table_[at + 1] : 0u; }
  std::uint32_t Long(std::size_t at) const { return Word(at) << 16 | Word(at + 2); }
  void AddLookup(std::size_t lookup);
  std::size_t Search(std::size_t first, std::uint32_t count, std::size_t size, Records kind, std::uint32_t glyph) const;
  int CoverageOf(std::size_t coverage, std::uint32_t glyph) const;
  std::uint32_t ClassOf(std::size_t classes, std::uint32_t glyph) const;
  std::size_t ValueFor(std::size_t part, std::uint32_t left, std::uint32_t right) const;

  std::vector<std::uint8_t> table_;
  std::vector<std::vector<std::size_t>> lookups_;  ///< for each list of pairs, where its parts begin
};

}  // namespace quillon
