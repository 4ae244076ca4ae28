#include "engine/core/json/JsonNode.h"

#include <simdjson.h>

#include "engine/core/json/JsonSyntax.h"

namespace quillon {

// Nodes read the parser's tape, whose form is no promise of the library: look at it anew before allowing another
// version.
static_assert(simdjson::SIMDJSON_VERSION_MAJOR == 3, "the tape is known for simdjson 3 only");

static constexpr std::uint64_t NullWord = std::uint64_t('n') << 56;
const JsonNode::Tape JsonNode::NullTape = {&NullWord, nullptr};

std::size_t JsonNode::Count() const {
  if (Type() != '[' && Type() != '{') return 0;
  constexpr std::size_t most = 0xFF'FFFF;  // the tape has 24 bits for it
  const std::size_t count = tape_->Words[index_] >> 32 & most;
  if (count < most) return count;
  std::size_t counted = 0;
  if (Type() == '[') {
    for ([[maybe_unused]] JsonNode item : Items()) counted++;
  } else {
    for ([[maybe_unused]] Member member : Members()) counted++;
  }
  return counted;
}

JsonNode JsonNode::operator[](std::string_view name) const {
  JsonNode found;
  for (auto [key, value] : Members()) {
    if (key == name) found = value;
  }
  return found;
}

/// A parser keeps its memory for the next text. Each thread has one in reserve, unless a huge text has made it huge.
class JsonDocument::Parser : public simdjson::dom::parser {
 public:
  static std::unique_ptr<Parser> Take() {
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

 private:
  static thread_local std::unique_ptr<Parser> reserve_;
};

thread_local std::unique_ptr<JsonDocument::Parser> JsonDocument::Parser::reserve_;

JsonDocument::JsonDocument(std::string_view text) : parser_(Parser::Take()), tape_(JsonNode::NullTape) {
  if (parser_->parse(text.data(), text.size()).error()) {
    const JsonSyntax syntax(text);
    error_ = syntax.Error;
    if (!error_.empty()) return;
    if (simdjson::error_code error = parser_->parse(syntax.Mended).error()) {
      error_ = simdjson::error_message(error);
      return;
    }
  }
  tape_ = {parser_->doc.tape.get(), parser_->doc.string_buf.get()};
  root_ = JsonNode(&tape_, 1);
}

JsonDocument::~JsonDocument() { Parser::GiveBack(std::move(parser_)); }

}  // namespace quillon
