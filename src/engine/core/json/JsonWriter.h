#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace quillon {

/// Whether members without a value are written as null or left out.
enum class JsonNulls { Written, LeftOut };

/// Writes compact JSON behind what a text already holds. Commas come by themselves.
///
///   JsonWriter json(text);
///   json.BeginObject();
///   json.Name("level");
///   json.Integer(12);
///   json.EndObject();
class JsonWriter {
 public:
  explicit JsonWriter(std::string& text, JsonNulls nulls = JsonNulls::Written)
      : text_(text), start_(text.size()), nulls_(nulls) {}

  JsonNulls Nulls() const { return nulls_; }

  void BeginObject() { Begin('{'); }
  void EndObject() { text_ += '}'; }
  void BeginList() { Begin('['); }
  void EndList() { text_ += ']'; }
  /// The name of the next value of an object.
  void Name(std::string_view name) {
    Text(name);
    text_ += ':';
  }

  void Null() { Raw("null"); }
  void Bool(bool value) { Raw(value ? "true" : "false"); }
  void Integer(std::int64_t value);
  void Unsigned(std::uint64_t value);
  /// The shortest text that reads back exactly, and never like a whole number: 5 is "5.0". What is no number is null.
  void Real(double value);
  void Real(float value);
  void Text(std::string_view value);
  /// A value that is JSON already.
  void Raw(std::string_view json) {
    Separate();
    text_ += json;
  }

 private:
  void Begin(char bracket) {
    Separate();
    text_ += bracket;
  }
  /// A value that follows another one needs a comma. Only brackets and colons end without one, for texts end with a
  /// quote.
  void Separate() {
    if (text_.size() == start_) return;
    const char last = text_.back();
    if (last != '{' && last != '[' && last != ':') text_ += ',';
  }

  std::string& text_;
  std::size_t start_;
  JsonNulls nulls_;
};

}  // namespace quillon
