/*
 * Parses with simdjson and flattens the result into one row of cells in text order, which the
 * nodes walk by pointer. A document holds a parser for its whole life, since cells and strings lie
 * in that parser's memory, and hands it back at its end. A text that simdjson refuses gets a
 * second check, which either names the error or gives a mended text to parse again.
 */
#include "engine/core/json/JsonNode.h"

#include <simdjson.h>

#include <vector>

#include "engine/core/json/JsonSyntax.h"

namespace quillon {

const JsonNode::Cell JsonNode::Nothing = {.Kind = JsonKind::Null, .Size = 0, .Whole = 0};

// Walks through all members even after a hit, because the last of equal names counts; a missing
// name and a null value look the same.
JsonNode JsonNode::operator[](std::string_view name) const {
  JsonNode found;
  for (auto [key, value] : Members()) {
    if (key == name) found = value;
  }
  return found;
}

/// A parser keeps its memory for the next text, and so do the cells that it fills. Each thread has one in reserve,
/// unless a huge text has made it huge.
class JsonDocument::Parser : public simdjson::dom::parser {
 public:
  static std::unique_ptr<Parser> Take() {
    // Leaves the reserve empty, so a second document that lives at the same time on this thread
    // makes its own parser.
    if (reserve_) return std::move(reserve_);
    auto parser = std::make_unique<Parser>();
    // The depth that the parser counts starts with the text itself.
    (void)parser->allocate(1 << 10, MaxDepth + 1);
    return parser;
  }
  static void GiveBack(std::unique_ptr<Parser> parser) {
    constexpr std::size_t largestKept = 4 << 20;
    if (parser->capacity() <= largestKept) reserve_ = std::move(parser);
  }

  /// The root of what was parsed last.
  JsonNode Root() {
    cells_.clear();
    Add(doc.root());
    return JsonNode(cells_.data());
  }

 private:
  void Add(simdjson::dom::element value) {
    using enum simdjson::dom::element_type;
    switch (value.type()) {
      case ARRAY:
        return AddGroup(JsonKind::List, simdjson::dom::array(value),
                        [this](simdjson::dom::element item) { Add(item); });
      case OBJECT:
        return AddGroup(JsonKind::Object, simdjson::dom::object(value), [this](simdjson::dom::key_value_pair member) {
          AddText(member.key);
          Add(member.value);
        });
      case STRING:
        return AddText(std::string_view(value));
      case INT64:
        cells_.push_back({.Kind = JsonKind::Integer, .Size = 0, .Whole = std::int64_t(value)});
        return;
      case UINT64:
        // 18446744073709551615 is kept as -1 with Size 1, the mark that `IsHuge` looks for.
        cells_.push_back({.Kind = JsonKind::Integer, .Size = 1, .Whole = std::int64_t(std::uint64_t(value))});
        return;
      case DOUBLE:
        cells_.push_back({.Kind = JsonKind::Real, .Size = 0, .Real = double(value)});
        return;
      case BOOL:
        cells_.push_back({.Kind = JsonKind::Bool, .Size = 0, .Whole = bool(value)});
        return;
      default:
        cells_.push_back(JsonNode::Nothing);
    }
  }
  void AddText(std::string_view text) {
    cells_.push_back({.Kind = JsonKind::Text, .Size = std::uint32_t(text.size()), .Text = text.data()});
  }
  void AddGroup(JsonKind kind, auto values, auto add) {
    const std::size_t at = cells_.size();
    cells_.push_back({.Kind = kind, .Size = 0, .Whole = 0});
    std::uint32_t count = 0;
    for (auto value : values) {
      add(value);
      count++;
    }
    // [1,[2,3]] makes five cells: the outer list gets Size 2 and Whole 5, the inner one 2 and 3.
    // `at` is an index because the vector may have moved its cells meanwhile.
    cells_[at].Size = count;
    cells_[at].Whole = std::int64_t(cells_.size() - at);
  }

  std::vector<JsonNode::Cell> cells_;
  static thread_local std::unique_ptr<Parser> reserve_;
};

thread_local std::unique_ptr<JsonDocument::Parser> JsonDocument::Parser::reserve_;

JsonDocument::JsonDocument(std::string_view text) : parser_(Parser::Take()) {
  if (parser_->parse(text.data(), text.size()).error()) {
    const JsonSyntax syntax(text);
    error_ = syntax.Error;
    if (!error_.empty()) return;
    // The nodes do not lean on the mended text afterwards: the parser keeps its own copy of the
    // strings.
    if (simdjson::error_code error = parser_->parse(syntax.Mended).error()) {
      error_ = simdjson::error_message(error);
      return;
    }
  }
  root_ = parser_->Root();
}

JsonDocument::~JsonDocument() { Parser::GiveBack(std::move(parser_)); }

}  // namespace quillon
