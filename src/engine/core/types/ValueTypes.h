/*
 * Picks for each C++ type, at compile time, one constant object that handles its values through
 * untyped pointers. MakeType makes the choice and wraps it in Valued, which adds copying, clearing
 * and comparing with the real type at hand. The plain classes hold the logic once for all types,
 * and small templates below them supply the few steps that touch a concrete vector, pointer or
 * dictionary. Types made of others keep a reference to the inner type's object and pass each part
 * on to it. A pointer handed in has to point to exactly the type that was asked for, as nothing
 * checks it.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/core/types/RecordInfo.h"

// The types of value that the engine knows by itself, and `TypeOf<T>()`, which chooses among them. Include Fields.h.

namespace quillon {

// The bare declaration is enough for the choice in MakeType. Whoever asks for TypeOf<JsonValue>()
// needs the whole class, as Valued copies and builds it.
class JsonValue;

// Declared ahead of its definition because the constructors of the outer types below call it for
// their inner type.
template <class T>
constexpr const TypeInfo& TypeOf();

/// The members of a record or component class.
template <class T>
const RecordInfo& RecordOf();
// These four have to be declared before they are first used; otherwise the general template would
// be taken for them.
template <>
const RecordInfo& RecordOf<Vec2>();
template <>
const RecordInfo& RecordOf<Vec3>();
template <>
const RecordInfo& RecordOf<Color>();
template <>
const RecordInfo& RecordOf<Rect>();

namespace detail {

/// What every value does by itself. Records and lists go through their parts instead: code of their own for each of the
/// hundreds would take the compiler long.
template <class T, class Base>
class Valued final : public Base {
 public:
  using Base::Base;
  // A base that has CopyParts is used, as records and lists are; all others are assigned. Shared
  // pointers and whole maps thus copy with =, and what they share stays shared.
  void Copy(const void* from, void* to) const override {
    if constexpr (requires { Base::CopyParts(from, to); }) {
      Base::CopyParts(from, to);
    } else {
      *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
  }
  // Rebuilds the value in place, which needs a constructor without arguments: a number becomes 0,
  // an optional or a shared pointer none. As this is noexcept, a constructor that throws here ends
  // the program.
  void Clear(void* value) const noexcept override {
    std::destroy_at(static_cast<T*>(value));
    std::construct_at(static_cast<T*>(value));
  }
  // With EqualParts, shared values are compared by what is inside them; == would compare the
  // pointers' addresses.
  bool Equal(const void* a, const void* b) const override {
    if constexpr (requires { Base::EqualParts(a, b); }) {
      return Base::EqualParts(a, b);
    } else {
      return *static_cast<const T*>(a) == *static_cast<const T*>(b);
    }
  }
};

// Takes true and false alone: 1 or "true" is refused, even from a remote reader.
class BoolType : public TypeInfo {
 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
};

/// Holds all signed and unsigned numbers of 64 bits.
using Wide = __int128;

// One class serves integers of all widths: it knows the size in bytes and the sign, and moves the
// bytes through Load and Store instead of a typed pointer.
class IntegerType : public TypeInfo {
 public:
  constexpr IntegerType(int size, bool isSigned) : size_(size), isSigned_(isSigned) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool ReadKey(std::string_view key, void* value) const override;
  std::string WriteKey(const void* value) const override;

 protected:
  std::int64_t Load(const void* value) const;
  /// False if the type can't hold the number, or if there is none.
  bool Store(std::optional<Wide> number, void* value) const;

 private:
  // For one signed byte: -(1 << 7) = -128.
  constexpr Wide Lowest() const { return isSigned_ ? -(Wide(1) << (size_ * 8 - 1)) : 0; }
  // The sign takes one bit, as `isSigned_` counts as 1 here: a signed byte ends at (1 << 7) - 1 =
  // 127, an unsigned one at (1 << 8) - 1 = 255. For 64 unsigned bits the shift is by 64, which
  // only Wide can hold.
  constexpr Wide Highest() const { return (Wide(1) << (size_ * 8 - isSigned_)) - 1; }

  int size_;
  bool isSigned_;
};

/// Written as a number, and read from one or from a name; as a key written by its name.
class EnumType : public IntegerType {
 public:
  // The names come as a function, not as a table, so that this object can be a constant and the
  // table is asked for only when a name is needed.
  constexpr EnumType(int size, bool isSigned, const EnumTable& (*names)())
      : IntegerType(size, isSigned), names_(names) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  bool ReadKey(std::string_view key, void* value) const override;
  std::string WriteKey(const void* value) const override;

 private:
  const EnumTable& (*names_)();
};

class RealType : public TypeInfo {
 public:
  // The flag decides which pointer type the value is cast to, so it has to match the real type;
  // MakeType sees to that.
  constexpr explicit RealType(bool isDouble) : isDouble_(isDouble) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;

 private:
  bool isDouble_;
};

class TextType : public TypeInfo {
 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool ReadKey(std::string_view key, void* value) const override;
  std::string WriteKey(const void* value) const override;
};

// Holds any JSON as it is. A null inside counts as none, so a writer that leaves out nulls skips
// such a member.
class JsonValueType : public TypeInfo {
 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool IsNull(const void* value) const override;
};

class RecordType : public TypeInfo {
 public:
  // The record comes as a function, so this object can be a constant while the RecordInfo is built
  // on the first call. It also lets a class list members made of itself, since its members aren't
  // needed to make its type.
  constexpr explicit RecordType(const RecordInfo& (*record)()) : record_(record) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  // Neither this nor CopyParts overrides anything: Valued finds them by their names, so a renamed
  // one would silently give way to == or =.
  bool EqualParts(const void* a, const void* b) const;
  void CopyParts(const void* from, void* to) const;
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override;
  bool HoldsReferences(std::vector<const TypeInfo*>& seen) const override;

 protected:
  const RecordInfo& (*record_)();
};

/// A few floats that belong together: written like a record, {"x":1.0,"y":2.0}, and read from a list, [1, 2], as well.
/// A colour is also read from "#RRGGBB" and "#RRGGBBAA".
class FloatsType : public RecordType {
 public:
  /// A list must have `least` numbers; parts beyond its end stay as they were.
  constexpr FloatsType(const RecordInfo& (*record)(), std::size_t least) : RecordType(record), least_(least) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;

 private:
  std::size_t least_;
};

/// A type made of values of another one.
class OuterType : public TypeInfo {
 public:
  constexpr explicit OuterType(const TypeInfo& inner) : inner_(inner) {}
  // Passes the question on without entering itself in `seen`; records and kinded types do that.
  bool HoldsReferences(std::vector<const TypeInfo*>& seen) const override { return inner_.HoldsReferences(seen); }

 protected:
  // Refers to the constant object that TypeOf gives, which lives as long as the program.
  const TypeInfo& inner_;
};

// Walks the items as plain bytes: item i starts at First + i * size_, so with items of 12 bytes
// the third one is at 24. A list of another kind can join only if its items lie side by side.
class ListType : public OuterType {
 public:
  constexpr ListType(const TypeInfo& inner, std::size_t size) : OuterType(inner), size_(size) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool EqualParts(const void* a, const void* b) const;
  void CopyParts(const void* from, void* to) const;
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override;

 protected:
  // Holds good until the list is renewed or shortened. With a Count of 0, First may be null and
  // isn't to be followed.
  struct Items {
    char* First;
    std::size_t Count;
  };
  // Gives writable items even for a const list, because VisitReferences changes them through it.
  // Those who were given a const list must only read.
  virtual Items ItemsOf(const void* list) const = 0;
  /// Makes the list anew with that many empty items.
  virtual Items Renew(void* list, std::size_t count) const = 0;
  // Drops items from the end; `count` is at most the present number.
  virtual void Shorten(void* list, std::size_t count) const = 0;

 private:
  std::size_t size_;
};

template <class Item>
class VectorType : public ListType {
  static_assert(!std::is_same_v<Item, bool>,
                "std::vector<bool> has no items of its own: use std::vector<std::uint8_t>");

 public:
  constexpr VectorType() : ListType(TypeOf<Item>(), sizeof(Item)) {}

 protected:
  Items ItemsOf(const void* list) const override {
    auto& items = *static_cast<const std::vector<Item>*>(list);
    return {reinterpret_cast<char*>(const_cast<Item*>(items.data())), items.size()};
  }
  Items Renew(void* list, std::size_t count) const override {
    // The new items are built aside and swapped in, so the old list survives if building them
    // throws. The old items are destroyed on return.
    std::vector<Item> items(count);
    static_cast<std::vector<Item>*>(list)->swap(items);
    return ItemsOf(list);
  }
  void Shorten(void* list, std::size_t count) const override {
    // Removing from the end asks nothing of Item but its destructor, while resize would also need
    // Item to be movable.
    auto& items = *static_cast<std::vector<Item>*>(list);
    while (items.size() > count) items.pop_back();
  }
};

/// One value or none, which is written as null.
class MaybeType : public OuterType {
 public:
  using OuterType::OuterType;
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool EqualParts(const void* a, const void* b) const;
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override;
  // None is what RecordInfo leaves out when the writer skips nulls; an empty text or list inside
  // still counts as a value.
  bool IsNull(const void* value) const override { return !Get(value); }

 protected:
  /// The value inside, or none.
  virtual void* Get(const void* value) const = 0;
  /// Puts an empty value inside.
  virtual void* Make(void* value) const = 0;
  /// Makes sure that nobody else shares the value inside.
  virtual void* Own(void* value) const { return Get(value); }
};

template <class T>
class OptionalType : public MaybeType {
 public:
  constexpr OptionalType() : MaybeType(TypeOf<T>()) {}

 protected:
  void* Get(const void* value) const override {
    auto& optional = *static_cast<const std::optional<T>*>(value);
    // Hands out a writable pointer from a const value, as Own relies on Get to change what is
    // inside.
    return optional ? const_cast<T*>(&*optional) : nullptr;
  }
  // Destroys a value that is already inside and builds a new one in its place.
  void* Make(void* value) const override { return &static_cast<std::optional<T>*>(value)->emplace(); }
};

template <class T>
class SharedType : public MaybeType {
 public:
  constexpr SharedType() : MaybeType(TypeOf<T>()) {}

 protected:
  using Pointer = std::shared_ptr<T>;
  void* Get(const void* value) const override { return static_cast<const Pointer*>(value)->get(); }
  // Points this one holder to a new value; others who shared the old one keep it.
  void* Make(void* value) const override { return (*static_cast<Pointer*>(value) = std::make_shared<T>()).get(); }
  void* Own(void* value) const override {
    // This second pointer keeps the old value alive while Make replaces the first. Without it, the
    // copy below could read a value that was just freed.
    const Pointer shared = *static_cast<Pointer*>(value);
    if (!shared) return nullptr;
    void* own = Make(value);
    // Records are copied by their listed members, so anything they don't list starts as the
    // constructor makes it.
    inner_.Copy(shared.get(), own);
    return own;
  }
};

/// A shared record of one of several classes, which its text names: {"type": "ScaleItem", …}. Without a name it is the
/// base.
class KindedType : public TypeInfo {
 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool EqualParts(const void* a, const void* b) const;
  bool IsNull(const void* value) const override { return !Get(value).Record; }
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override;
  bool HoldsReferences(std::vector<const TypeInfo*>& seen) const override;

 protected:
  /// A record by its own class, not as the base; both are none when there is nothing.
  struct Object {
    const RecordInfo* Record = nullptr;
    void* Address = nullptr;
  };
  virtual Object Get(const void* value) const = 0;
  /// Puts a new record of that class inside; none when no kind has the name.
  virtual Object Make(void* value, std::string_view name) const = 0;
  /// Makes sure that nobody else shares the record.
  virtual Object Own(void* value) const = 0;
  // One for each kind that can be inside, for questions about the type when there is no value at
  // hand.
  virtual std::vector<const RecordInfo*> Records() const = 0;
};

[[noreturn]] void ThrowUnknownKind(const std::type_info& kind);

// One entry for each class that can stand behind a pointer to Base: how to recognise it, its
// members, and how to make and copy it. Base needs a virtual function, or typeid would see only
// Base itself.
template <class Base>
struct Kind {
  const std::type_info& Class;
  const RecordInfo& Record;
  std::shared_ptr<Base> (*Make)();
  // The object has to be exactly of this entry's class, because the cast inside isn't checked;
  // KindOf finds the entry that fits. The copy is made by the class's own constructor, so members
  // that the record doesn't list are copied too.
  std::shared_ptr<Base> (*Clone)(const Base&);

  template <class T>
  static Kind Of() {
    // Lambdas without captures turn into plain function pointers, with T fixed in each of them.
    return {typeid(T), RecordOf<T>(), [] { return std::shared_ptr<Base>(std::make_shared<T>()); },
            [](const Base& other) { return std::shared_ptr<Base>(std::make_shared<T>(static_cast<const T&>(other))); }};
  }
  template <class T>
  static void Add() {
    // Adding a class twice changes nothing. A new entry may move the others, so references into
    // the list don't outlive an Add. Nothing locks the list: add the kinds before other threads
    // use it.
    for (const Kind& kind : All()) {
      if (kind.Class == typeid(T)) return;
    }
    All().push_back(Of<T>());
  }

  /// All kinds of the base, itself first if there are objects of it.
  static std::vector<Kind>& All() {
    // Each Base has a list of its own, made on the first call. An abstract Base can't be made, and
    // Of<Base>() wouldn't even compile for it, so its list starts empty.
    static std::vector<Kind> kinds = [] {
      if constexpr (std::is_abstract_v<Base>) {
        return std::vector<Kind>();
      } else {
        return std::vector{Of<Base>()};
      }
    }();
    return kinds;
  }
};

template <class Base>
class SharedKindType : public KindedType {
  using Pointer = std::shared_ptr<Base>;

 protected:
  Object Get(const void* value) const override {
    const Pointer& pointer = *static_cast<const Pointer*>(value);
    if (!pointer) return {};
    // The cast to void* gives the start of the whole object. If Base sits 16 bytes into the class,
    // this goes back those 16 bytes, which the member offsets need, as they count from the
    // object's own class.
    return {&KindOf(*pointer).Record, dynamic_cast<void*>(pointer.get())};
  }
  Object Make(void* value, std::string_view name) const override {
    for (const Kind<Base>& kind : Kind<Base>::All()) {
      const bool isBase = kind.Class == typeid(Base);
      // Without a name only the base itself fits, so for an abstract base nothing does. With a
      // name the first kind whose record is called that is taken.
      if (name.empty() ? !isBase : name != kind.Record.Name()) continue;
      *static_cast<Pointer*>(value) = kind.Make();
      return Get(value);
    }
    // The pointer hasn't been touched, so the old record is still there.
    return {};
  }
  Object Own(void* value) const override {
    Pointer& pointer = *static_cast<Pointer*>(value);
    // Clones even if nobody else holds the record. The clone is finished before the old one is let
    // go, and Get then gives the address of the new one.
    if (pointer) pointer = KindOf(*pointer).Clone(*pointer);
    return Get(value);
  }
  std::vector<const RecordInfo*> Records() const override {
    std::vector<const RecordInfo*> records;
    for (const Kind<Base>& kind : Kind<Base>::All()) records.push_back(&kind.Record);
    return records;
  }

 private:
  static const Kind<Base>& KindOf(const Base& object) {
    for (const Kind<Base>& kind : Kind<Base>::All()) {
      // For a class with virtual functions typeid gives the object's real class. A derived class
      // that wasn't added therefore isn't taken for its base, which would lose its own members in
      // writing, but throws.
      if (kind.Class == typeid(object)) return kind;
    }
    ThrowUnknownKind(typeid(object));
  }
};

/// Any dictionary with `key_type`, `mapped_type`, `map[key]`, `clear()` and pairs to walk through. An object in the
/// text, its members in the dictionary's own order.
class MapType : public OuterType {
 public:
  constexpr MapType(const TypeInfo& key, const TypeInfo& inner) : OuterType(inner), key_(key) {}
  bool Read(JsonReader& reader, JsonNode json, void* value) const override;
  void Write(JsonWriter& writer, const void* value) const override;
  bool EqualParts(const void* a, const void* b) const;
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override;

 protected:
  // Points into the dictionary, so it holds good only until that is changed. The key is const
  // because changing it in place would upset the order or the hashing; the value may be changed.
  struct Pair {
    const void* Key;
    void* Value;
  };
  virtual std::vector<Pair> Pairs(const void* map) const = 0;
  /// The value under the key of that text, new or old; none if the text is no key.
  virtual void* At(void* map, std::string_view key) const = 0;

  // Turns keys into names and back, so the key's type has to have ReadKey and WriteKey of its own:
  // the defaults in TypeInfo refuse each name and write an empty one.
  const TypeInfo& key_;
};

template <class Map>
class DictionaryType : public MapType {
  using Key = std::remove_cvref_t<typename Map::key_type>;

 public:
  constexpr DictionaryType() : MapType(TypeOf<Key>(), TypeOf<typename Map::mapped_type>()) {}

 protected:
  std::vector<Pair> Pairs(const void* map) const override {
    std::vector<Pair> pairs;
    // The const is cast away so that one function serves both reading and visiting. The names
    // refer to the pair itself, so the addresses are those inside the dictionary.
    for (auto& [key, value] : *static_cast<Map*>(const_cast<void*>(map))) pairs.push_back({&key, &value});
    return pairs;
  }
  void* At(void* map, std::string_view text) const override {
    Key key{};
    // The key is read before the dictionary is touched, so a text that is no key adds nothing. A
    // new key gets an empty value.
    return key_.ReadKey(text, &key) ? &(*static_cast<Map*>(map))[key] : nullptr;
  }
};

template <class T>
class TaughtType : public TypeInfo {
  using Trait = TypeTrait<T>;
  // Whether the trait has VisitReferences decides both answers below, so a trait that lacks it
  // needs no stub, and records skip such members when they look for references.
  static constexpr bool IsReference =
      requires(T& value, ReferenceVisitor& visitor) { Trait::VisitReferences(value, visitor); };

 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override {
    return Trait::Read(reader, json, *static_cast<T*>(value));
  }
  void Write(JsonWriter& writer, const void* value) const override {
    Trait::Write(writer, *static_cast<const T*>(value));
  }
  void VisitReferences(void* value, ReferenceVisitor& visitor) const override {
    if constexpr (IsReference) Trait::VisitReferences(*static_cast<T*>(value), visitor);
  }
  bool HoldsReferences(std::vector<const TypeInfo*>&) const override { return IsReference; }
};

// A template that is only declared has no size, so this holds just for types with a
// specialisation. That has to be visible before the type is first asked for, as the answer must
// not change later.
template <class T>
concept IsTaught = requires { sizeof(TypeTrait<T>); };
// A class is a record if it has a type called Members inside.
template <class T>
concept IsRecord = requires { typename T::Members; };
template <class T>
concept IsMap = requires(T map, typename T::key_type key) {
  typename T::mapped_type;
  map[key];
  map.clear();
  map.begin();
};

// Left without a body, so that a type that fits none of the cases below has no Type and meets the
// message in MakeType.
template <class T>
struct Inner;
template <class T>
struct Inner<std::vector<T>> {
  using Type = VectorType<T>;
};
template <class T>
struct Inner<std::optional<T>> {
  using Type = OptionalType<T>;
};
// A class with virtual functions may stand for several kinds, so its text names the class; any
// other is read as one fixed class.
template <class T>
struct Inner<std::shared_ptr<T>> {
  using Type = std::conditional_t<std::is_polymorphic_v<T>, SharedKindType<T>, SharedType<T>>;
};

// The first case that fits is taken, so the order matters. A TypeTrait comes first and can thus
// replace a built-in choice, and bool has to come before the integers, as it counts as one.
template <class T>
constexpr auto MakeType() {
  if constexpr (IsTaught<T>) {
    return Valued<T, TaughtType<T>>();
  } else if constexpr (std::is_same_v<T, bool>) {
    return Valued<T, BoolType>();
  } else if constexpr (std::is_integral_v<T>) {
    // This takes in char as well, which is therefore written as a number and not as a letter.
    return Valued<T, IntegerType>(sizeof(T), std::is_signed_v<T>);
  } else if constexpr (std::is_enum_v<T>) {
    return Valued<T, EnumType>(sizeof(T), std::is_signed_v<std::underlying_type_t<T>>, &EnumTableOf<T>);
  } else if constexpr (std::is_same_v<T, float> || std::is_same_v<T, double>) {
    return Valued<T, RealType>(std::is_same_v<T, double>);
  } else if constexpr (std::is_same_v<T, std::string>) {
    return Valued<T, TextType>();
  } else if constexpr (std::is_same_v<T, JsonValue>) {
    return Valued<T, JsonValueType>();
  } else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3>) {
    // Two numbers are enough for both, so [1, 2] leaves the z of a Vec3 as it was.
    return Valued<T, FloatsType>(&RecordOf<T>, 2);
  } else if constexpr (std::is_same_v<T, Color>) {
    // Three numbers leave alpha as it was, while "#RRGGBB" sets it to 1.
    return Valued<T, FloatsType>(&RecordOf<T>, 3);
  } else if constexpr (std::is_same_v<T, Rect>) {
    return Valued<T, FloatsType>(&RecordOf<T>, 4);
  } else if constexpr (IsRecord<T>) {
    return Valued<T, RecordType>(&RecordOf<T>);
  } else if constexpr (IsMap<T>) {
    return Valued<T, DictionaryType<T>>();
  } else {
    static_assert(requires { typename Inner<T>::Type; }, "no record (give it Members), and no TypeTrait teaches it");
    return Valued<T, typename Inner<T>::Type>();
  }
}

// Being inline, there is one object for each type in the whole program, so its address can stand
// for the type, as IsNew needs. As a constant it is ready before any code runs, even for other
// statics.
template <class T>
inline constexpr auto TypeObject = MakeType<T>();

}  // namespace detail

template <class T>
constexpr const TypeInfo& TypeOf() {
  return detail::TypeObject<T>;
}

}  // namespace quillon
