#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace quillon {

enum class JsonKind { Null, Bool, Integer, Real, Text, List, Object };

/// One value inside a `JsonDocument`, and good for as long as that lives. It is as cheap to hand around as a number.
///
///   for (auto [name, value] : document.Root().Members()) …
class JsonNode {
 public:
  template <class Entry>
  class Range;
  struct Member;

  /// The null of no document.
  JsonNode() : JsonNode(&Nothing) {}

  JsonKind Kind() const { return cell_->Kind; }
  bool IsNull() const { return Kind() == JsonKind::Null; }

  // The value itself; each is right for its own kind only.
  bool Bool() const { return cell_->Whole != 0; }
  std::int64_t Integer() const { return cell_->Whole; }
  double Real() const { return cell_->Real; }
  std::string_view Text() const { return {cell_->Text, cell_->Size}; }
  /// Whether an integer lies above all signed ones, so that `Integer` has to be taken as unsigned.
  bool IsHuge() const { return Kind() == JsonKind::Integer && cell_->Size > 0; }

  /// The values of a list; nothing for other kinds.
  Range<JsonNode> Items() const;
  /// Names and values of an object, in the order of the text; nothing for other kinds.
  Range<Member> Members() const;
  /// How many values a list or an object has.
  std::size_t Count() const { return Kind() == JsonKind::List || Kind() == JsonKind::Object ? cell_->Size : 0; }
  /// The value of that name in an object, the last one if there are several, or null.
  JsonNode operator[](std::string_view name) const;

 private:
  friend class JsonDocument;

  /// A value in the order of the text. Those of a list or an object follow it, each of the latter behind its name.
  struct Cell {
    JsonKind Kind;
    std::uint32_t Size;  ///< of a text, a list or an object; 1 for a huge integer
    union {
      std::int64_t Whole;  ///< how many cells a list or an object takes, with itself
      double Real;
      const char* Text;
    };
  };
  static const Cell Nothing;

  explicit JsonNode(const Cell* cell) : cell_(cell) {}
  const Cell* End() const {
    return cell_ + (Kind() == JsonKind::List || Kind() == JsonKind::Object ? cell_->Whole : 1);
  }

  const Cell* cell_;
};

struct JsonNode::Member {
  std::string_view Name;
  JsonNode Value;
};

template <class Entry>
class JsonNode::Range {
 public:
  class Iterator {
   public:
    explicit Iterator(JsonNode at) : at_(at) {}
    Entry operator*() const {
      if constexpr (std::is_same_v<Entry, Member>) {
        return {at_.Text(), Value()};
      } else {
        return at_;
      }
    }
    Iterator& operator++() {
      at_.cell_ = Value().End();
      return *this;
    }
    bool operator==(const Iterator& other) const { return at_.cell_ == other.at_.cell_; }

   private:
    JsonNode Value() const { return JsonNode(at_.cell_ + std::is_same_v<Entry, Member>); }

    JsonNode at_;
  };

  Range(JsonNode first, JsonNode end) : first_(first), end_(end) {}
  Iterator begin() const { return Iterator(first_); }
  Iterator end() const { return Iterator(end_); }

 private:
  JsonNode first_, end_;
};

/// A parsed text. A damaged one has an error, which names the place, and a null for its root.
class JsonDocument {
 public:
  explicit JsonDocument(std::string_view text);
  ~JsonDocument();
  JsonDocument(const JsonDocument&) = delete;
  JsonDocument& operator=(const JsonDocument&) = delete;

  /// Like "line 3, column 14: expected ':'"; empty for a good text.
  const std::string& Error() const { return error_; }
  JsonNode Root() const { return root_; }

  /// How deep lists and objects may lie within each other.
  static constexpr int MaxDepth = 100;

 private:
  class Parser;

  std::unique_ptr<Parser> parser_;
  JsonNode root_;
  std::string error_;
};

inline JsonNode::Range<JsonNode> JsonNode::Items() const {
  if (Kind() != JsonKind::List) return {*this, *this};
  return {JsonNode(cell_ + 1), JsonNode(End())};
}

inline JsonNode::Range<JsonNode::Member> JsonNode::Members() const {
  if (Kind() != JsonKind::Object) return {*this, *this};
  return {JsonNode(cell_ + 1), JsonNode(End())};
}

}  // namespace quillon
