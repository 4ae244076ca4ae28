#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>

namespace quillon {

enum class JsonKind { Null, Bool, Integer, Real, Text, List, Object };

/// One value inside a `JsonDocument`, and good for as long as that lives. It is as cheap to hand around as two numbers.
///
///   for (auto [name, value] : document.Root().Members()) …
class JsonNode {
 public:
  template <class Entry>
  class Range;
  struct Member;

  /// The null of no document.
  JsonNode() : JsonNode(&NullTape, 0) {}

  JsonKind Kind() const;
  bool IsNull() const { return Type() == 'n'; }

  // The value itself; each is right for its own kind only.
  bool Bool() const { return Type() == 't'; }
  std::int64_t Integer() const { return static_cast<std::int64_t>(tape_->Words[index_ + 1]); }
  double Real() const { return std::bit_cast<double>(tape_->Words[index_ + 1]); }
  std::string_view Text() const;
  /// Whether an integer lies above all signed ones, so that `Integer` has to be taken as unsigned.
  bool IsHuge() const { return Type() == 'u'; }

  /// The values of a list; nothing for other kinds.
  Range<JsonNode> Items() const;
  /// Names and values of an object, in the order of the text; nothing for other kinds.
  Range<Member> Members() const;
  /// How many values a list or an object has.
  std::size_t Count() const;
  /// The value of that name in an object, the last one if there are several, or null.
  JsonNode operator[](std::string_view name) const;

 private:
  friend class JsonDocument;

  /// The parser's result: one word a value, with its type in the top byte, then for a number the number itself, for a
  /// text its place among the texts, for a list or an object the place behind its end.
  struct Tape {
    const std::uint64_t* Words;
    const std::uint8_t* Texts;
  };
  static const Tape NullTape;

  JsonNode(const Tape* tape, std::uint32_t index) : tape_(tape), index_(index) {}
  char Type() const { return static_cast<char>(tape_->Words[index_] >> 56); }
  std::uint32_t Next() const;

  const Tape* tape_;
  std::uint32_t index_;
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
      at_.index_ = Value().Next();
      return *this;
    }
    bool operator==(const Iterator& other) const { return at_.index_ == other.at_.index_; }

   private:
    JsonNode Value() const { return JsonNode(at_.tape_, at_.index_ + std::is_same_v<Entry, Member>); }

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
  JsonNode::Tape tape_;
  JsonNode root_;
  std::string error_;
};

inline JsonKind JsonNode::Kind() const {
  switch (Type()) {
    case 't':
    case 'f':
      return JsonKind::Bool;
    case 'l':
    case 'u':
      return JsonKind::Integer;
    case 'd':
      return JsonKind::Real;
    case '"':
      return JsonKind::Text;
    case '[':
      return JsonKind::List;
    case '{':
      return JsonKind::Object;
    default:
      return JsonKind::Null;
  }
}

inline std::string_view JsonNode::Text() const {
  const std::uint8_t* text = tape_->Texts + (tape_->Words[index_] & 0xFF'FFFF'FFFF'FFFF);
  std::uint32_t size;
  std::memcpy(&size, text, sizeof size);
  return {reinterpret_cast<const char*>(text + sizeof size), size};
}

inline std::uint32_t JsonNode::Next() const {
  switch (Type()) {
    case '{':
    case '[':
      return static_cast<std::uint32_t>(tape_->Words[index_]);
    case 'l':
    case 'u':
    case 'd':
      return index_ + 2;
    default:
      return index_ + 1;
  }
}

inline JsonNode::Range<JsonNode> JsonNode::Items() const {
  if (Type() != '[') return {*this, *this};
  return {JsonNode(tape_, index_ + 1), JsonNode(tape_, Next() - 1)};
}

inline JsonNode::Range<JsonNode::Member> JsonNode::Members() const {
  if (Type() != '{') return {*this, *this};
  return {JsonNode(tape_, index_ + 1), JsonNode(tape_, Next() - 1)};
}

}  // namespace quillon
