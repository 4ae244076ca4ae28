/*
 * Turns JSON into values in memory and back for the built-in kinds of value, with each value given
 * as an untyped address. Plain types convert and check ranges themselves, while lists, maps,
 * optional values and records check the outer shape and hand each part to that part's own type.
 * The reader decides how strict this is: a remote one may give numbers as texts, and its null
 * leaves an optional value alone, where another reader's null clears it. A part that doesn't fit
 * doesn't stop its neighbours, so an answer of true for a list or an object doesn't promise that
 * every part was taken.
 */
#include "engine/core/types/ValueTypes.h"

#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <set>
#include <stdexcept>

#include "engine/core/Fields.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"
#include "engine/core/json/JsonValue.h"

namespace quillon {

template <>
const RecordInfo& RecordOf<Vec2>() {
  // Built on the first call. The order of the fields is also the order in which FloatsType fills
  // them from a list: [1, 2] sets x, then y.
  static const RecordInfo info("Vec2", &Fields<Field<&Vec2::x>, Field<&Vec2::y>>::AddTo<Vec2>);
  return info;
}
template <>
const RecordInfo& RecordOf<Vec3>() {
  static const RecordInfo info("Vec3", &Fields<Field<&Vec3::x>, Field<&Vec3::y>, Field<&Vec3::z>>::AddTo<Vec3>);
  return info;
}
template <>
const RecordInfo& RecordOf<Color>() {
  // Alpha has to stay last, because a list of three numbers leaves out the last part.
  static const RecordInfo info(
      "Color", &Fields<Field<&Color::r>, Field<&Color::g>, Field<&Color::b>, Field<&Color::a>>::AddTo<Color>);
  return info;
}
template <>
const RecordInfo& RecordOf<Rect>() {
  static const RecordInfo info(
      "Rect", &Fields<Field<&Rect::x>, Field<&Rect::y>, Field<&Rect::width>, Field<&Rect::height>>::AddTo<Rect>);
  return info;
}

namespace detail {

static std::optional<Wide> ToWhole(double number) {
  // NaN differs from itself, so it is refused here together with fractions such as 2.5.
  if (std::trunc(number) != number) return {};
  // Casting a double beyond the target's range is undefined, so huge ones are cut to 2^100. That
  // fits into Wide but into no integer of 64 bits or less, so Store still refuses 1e300.
  return static_cast<Wide>(std::clamp(number, -0x1p100, 0x1p100));
}

static std::optional<Wide> ToWhole(std::string_view text) {
  // Whole numbers are tried before double, which rounds above 2^53: 9007199254740993 would turn
  // into 9007199254740992.
  if (auto number = ParseNumber<std::int64_t>(text)) return *number;
  if (auto number = ParseNumber<std::uint64_t>(text)) return *number;
  auto number = ParseNumber<double>(text);
  return number ? ToWhole(*number) : std::nullopt;
}

static std::optional<Wide> ReadWhole(JsonReader& reader, JsonNode json) {
  switch (json.Kind()) {
    case JsonKind::Integer:
      // The cast to unsigned has to come before the widening: bits that read as -1 stand for 2^64
      // - 1 in a huge number.
      return json.IsHuge() ? Wide(static_cast<std::uint64_t>(json.Integer())) : json.Integer();
    case JsonKind::Real:
      return ToWhole(json.Real());
    case JsonKind::Text:
      return reader.IsRemote() ? ToWhole(json.Text()) : std::nullopt;
    default:
      return {};
  }
}

static std::optional<double> ReadReal(JsonReader& reader, JsonNode json) {
  if (json.Kind() == JsonKind::Real) return json.Real();
  // Parsed as a double at once, since ReadWhole would refuse a text like "2.5".
  if (json.Kind() == JsonKind::Text) return reader.IsRemote() ? ParseNumber<double>(json.Text()) : std::nullopt;
  const std::optional<Wide> whole = ReadWhole(reader, json);
  return whole ? std::optional(static_cast<double>(*whole)) : std::nullopt;
}

// One plain value.

bool BoolType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (json.Kind() != JsonKind::Bool) return reader.Expected("true or false", json);
  *static_cast<bool*>(value) = json.Bool();
  return true;
}

void BoolType::Write(JsonWriter& writer, const void* value) const { writer.Bool(*static_cast<const bool*>(value)); }

bool IntegerType::Store(std::optional<Wide> number, void* value) const {
  static_assert(std::endian::native == std::endian::little);
  // The range is checked before anything is written, so a refused number changes nothing, and the
  // upper bytes that memcpy leaves out carry no information. The low bytes come first in memory:
  // -2 in one byte is stored as 0xFE.
  if (!number || *number < Lowest() || *number > Highest()) return false;
  std::memcpy(value, &*number, size_);
  return true;
}

std::int64_t IntegerType::Load(const void* value) const {
  std::int64_t number = 0;
  std::memcpy(&number, value, size_);
  // Shifting up and back down fills the upper bits with the sign: the byte 0xFE becomes -2 if
  // signed and stays 254 if not. An unsigned number of 64 bits can look negative here, and has to
  // be turned back into unsigned before it is written.
  const int unused = 64 - size_ * 8;
  return isSigned_ ? number << unused >> unused : number;
}

bool IntegerType::Read(JsonReader& reader, JsonNode json, void* value) const {
  const std::optional<Wide> number = ReadWhole(reader, json);
  if (Store(number, value)) return true;
  // Store fails in two ways, told apart here: there was no whole number, as with 2.5, or it was
  // out of range, as 300 is for an unsigned byte, which takes 0 to 255.
  if (!number) return reader.Expected(json.Kind() == JsonKind::Real ? "a whole number" : "a number", json);
  return reader.Expected(
      JoinText("a number from ", static_cast<std::int64_t>(Lowest()), " to ", static_cast<std::uint64_t>(Highest())),
      json);
}

void IntegerType::Write(JsonWriter& writer, const void* value) const {
  isSigned_ ? writer.Integer(Load(value)) : writer.Unsigned(Load(value));
}

// A key is a text by nature, so a number in a text is taken here from any reader, not only from a
// remote one.
bool IntegerType::ReadKey(std::string_view key, void* value) const { return Store(ToWhole(key), value); }

std::string IntegerType::WriteKey(const void* value) const {
  return isSigned_ ? JoinText(Load(value)) : JoinText(static_cast<std::uint64_t>(Load(value)));
}

bool EnumType::Read(JsonReader& reader, JsonNode json, void* value) const {
  // A number is checked against the range of the underlying type but not against the names, so
  // values without a name get through.
  if (json.Kind() != JsonKind::Text) return IntegerType::Read(reader, json, value);
  return ReadKey(json.Text(), value) || reader.Report(JoinText("no value is called \"", json.Text(), '"'));
}

bool EnumType::ReadKey(std::string_view key, void* value) const {
  const EnumTable::Entry* entry = names_().Find(key);
  // Names win. A text that is no name may still be a number, which is how a key that WriteKey
  // wrote for a nameless value comes back.
  return entry ? Store(entry->Value, value) : IntegerType::ReadKey(key, value);
}

std::string EnumType::WriteKey(const void* value) const {
  const std::string_view name = names_().NameOf(Load(value));
  return name.empty() ? IntegerType::WriteKey(value) : std::string(name);
}

bool RealType::Read(JsonReader& reader, JsonNode json, void* value) const {
  const std::optional<double> number = ReadReal(reader, json);
  if (!number) return reader.Expected("a number", json);
  if (isDouble_) {
    *static_cast<double*>(value) = *number;
  } else {
    // Checked before the cast, which is undefined beyond the range of float: 1e39 is refused, as
    // float ends near 3.4e38.
    if (std::abs(*number) > std::numeric_limits<float>::max()) return reader.Expected("a smaller number", json);
    *static_cast<float*>(value) = static_cast<float>(*number);
  }
  return true;
}

void RealType::Write(JsonWriter& writer, const void* value) const {
  isDouble_ ? writer.Real(*static_cast<const double*>(value)) : writer.Real(*static_cast<const float*>(value));
}

bool TextType::Read(JsonReader& reader, JsonNode json, void* value) const {
  std::string& text = *static_cast<std::string*>(value);
  const bool isNumber = json.Kind() == JsonKind::Integer || json.Kind() == JsonKind::Real;
  if (json.Kind() == JsonKind::Text) {
    text = json.Text();
  } else if (isNumber && reader.IsRemote()) {
    // The writer below writes into this same string, so the old text has to go first. The number
    // 12 becomes the text "12".
    text.clear();
    JsonWriter writer(text);
    JsonValue(json).Write(writer);
  } else {
    return reader.Expected("text", json);
  }
  return true;
}

void TextType::Write(JsonWriter& writer, const void* value) const {
  writer.Text(*static_cast<const std::string*>(value));
}

bool TextType::ReadKey(std::string_view key, void* value) const {
  *static_cast<std::string*>(value) = key;
  return true;
}

std::string TextType::WriteKey(const void* value) const { return *static_cast<const std::string*>(value); }

/// Of two members with one name the last one counts, which the first one's writer may not know.
static void ReportTwins(JsonReader& reader, JsonNode json) {
  // Names are collected for one object at a time, so the same name in a nested object is no twin.
  std::set<std::string_view> names;
  JsonReader::Step step(reader);
  for (auto [name, value] : json.Members()) {
    step.Name = name;
    if (!names.insert(name).second) reader.Report("is given twice, and the last one holds");
    ReportTwins(reader, value);
  }
  // Otherwise the items below would be reported under the name of the last member.
  step.Name = {};
  for (JsonNode item : json.Items()) {
    ReportTwins(reader, item);
    step.Index++;
  }
}

bool JsonValueType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (reader.IsByHand()) ReportTwins(reader, json);
  // Null is a value like any other here, except from a remote reader, where it leaves the old
  // value in place.
  if (!json.IsNull() || !reader.IsRemote()) *static_cast<JsonValue*>(value) = JsonValue(json);
  return true;
}

void JsonValueType::Write(JsonWriter& writer, const void* value) const {
  static_cast<const JsonValue*>(value)->Write(writer);
}

bool JsonValueType::IsNull(const void* value) const { return static_cast<const JsonValue*>(value)->IsNull(); }

// Records, and what is made of other values.

bool RecordType::Read(JsonReader& reader, JsonNode json, void* value) const {
  return record_().Read(reader, json, value);
}
void RecordType::Write(JsonWriter& writer, const void* value) const { record_().Write(writer, value); }
bool RecordType::EqualParts(const void* a, const void* b) const { return record_().Equal(a, b); }
void RecordType::CopyParts(const void* from, void* to) const { record_().Copy(from, to); }
void RecordType::VisitReferences(void* value, ReferenceVisitor& visitor) const {
  record_().VisitReferences(value, visitor);
}

/// "#RRGGBB" or "#RRGGBBAA".
static bool ReadTint(std::string_view text, Color& color) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  std::uint32_t bytes;
  const char* end = text.data() + text.size();
  // Parsing must reach the end: "#12G456" stops at the G and is refused. Eight digits just fill
  // the 32 bits, so nothing can overflow.
  if (std::from_chars(text.data() + 1, end, bytes, 16).ptr != end) return false;
  // Without alpha the colour is opaque: "#FFCC00" becomes 0xFFCC00FF, which gives the parts 1,
  // 0.8, 0 and 1.
  if (text.size() == 7) bytes = bytes << 8 | 0xFF;
  auto part = [&](int bits) { return static_cast<float>(bytes >> bits & 0xFF) / 255; };
  color = {part(24), part(16), part(8), part(0)};
  return true;
}

bool FloatsType::Read(JsonReader& reader, JsonNode json, void* value) const {
  const std::vector<MemberInfo>& parts = record_().Members();
  // The function that gives the record serves as the mark of a colour; only then may the value be
  // cast to Color.
  if (json.Kind() == JsonKind::Text && record_ == &RecordOf<Color>) {
    return ReadTint(json.Text(), *static_cast<Color*>(value)) || reader.Report("expected a colour like \"#FFCC00\"");
  }
  if (json.Kind() != JsonKind::List) return RecordType::Read(reader, json, value);
  const std::size_t count = json.Count();
  // Checked before the first number is stored, so a list of the wrong length changes nothing. The
  // upper bound also keeps the index into `parts` valid below.
  if (count < least_ || count > parts.size()) return reader.Report(JoinText("expected ", parts.size(), " numbers"));
  JsonReader::Step step(reader);
  for (JsonNode item : json.Items()) {
    const MemberInfo& part = parts[step.Index];
    // A number that doesn't fit leaves its own part as it was, and the next ones are still read.
    part.Type->Read(reader, item, part.In(value));
    step.Index++;
  }
  return true;
}

/// A type that is met again while it is being asked adds nothing to the answer.
static bool IsNew(const TypeInfo* type, std::vector<const TypeInfo*>& seen) {
  // Types stay in the list after they have answered. That ends the round trip of a record that
  // holds a list of its own class, and spares asking a type twice.
  if (std::ranges::find(seen, type) != seen.end()) return false;
  seen.push_back(type);
  return true;
}

bool RecordType::HoldsReferences(std::vector<const TypeInfo*>& seen) const {
  // A type can contain itself only by way of a record or a kinded type, so those two enter
  // themselves in the list and the types between them merely pass it on.
  return IsNew(this, seen) && record_().HoldsReferences(seen);
}

bool ListType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (json.Kind() != JsonKind::List) return reader.Expected("a list", json);
  // The old items are gone from here on, so an item that can't be read is left as a new one, not
  // with its earlier value.
  const Items items = Renew(value, json.Count());
  std::size_t taken = 0;
  JsonReader::Step step(reader);
  for (JsonNode itemJson : json.Items()) {
    char* item = items.First + taken * size_;
    inner_.Read(reader, itemJson, item);
    // An item that is left out is emptied, as it may be half read, and its place goes to the next
    // one. If the second of three is left out, the third lands in place 1 while the step's index
    // is 2, so reports keep counting as the text does.
    reader.TakeLeftOut() ? inner_.Clear(item) : void(taken++);
    step.Index++;
  }
  if (taken < items.Count) Shorten(value, taken);
  return true;
}

void ListType::Write(JsonWriter& writer, const void* value) const {
  const Items items = ItemsOf(value);
  writer.BeginList();
  for (std::size_t i = 0; i < items.Count; i++) inner_.Write(writer, items.First + i * size_);
  writer.EndList();
}

bool ListType::EqualParts(const void* a, const void* b) const {
  const Items itemsA = ItemsOf(a), itemsB = ItemsOf(b);
  if (itemsA.Count != itemsB.Count) return false;
  for (std::size_t i = 0; i < itemsA.Count; i++) {
    if (!inner_.Equal(itemsA.First + i * size_, itemsB.First + i * size_)) return false;
  }
  return true;
}

void ListType::CopyParts(const void* from, void* to) const {
  // Renew would empty the source before its items were copied.
  if (from == to) return;
  const Items items = ItemsOf(from);
  const Items copies = Renew(to, items.Count);
  for (std::size_t i = 0; i < items.Count; i++) inner_.Copy(items.First + i * size_, copies.First + i * size_);
}

void ListType::VisitReferences(void* value, ReferenceVisitor& visitor) const {
  const Items items = ItemsOf(value);
  for (std::size_t i = 0; i < items.Count; i++) inner_.VisitReferences(items.First + i * size_, visitor);
}

bool MaybeType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (json.IsNull()) {
    if (!reader.IsRemote()) Clear(value);
    return true;
  }
  // A shared value gets its own copy before it is read into, so others who hold it don't see the
  // change. Members that the text lacks keep their values.
  void* inside = Own(value);
  if (inside) return inner_.Read(reader, json, inside);
  if (inner_.Read(reader, json, Make(value))) return true;
  // There was nothing before, so a failed read goes back to nothing. A value that was already
  // inside is kept when reading fails.
  Clear(value);
  return false;
}

void MaybeType::Write(JsonWriter& writer, const void* value) const {
  const void* inside = Get(value);
  inside ? inner_.Write(writer, inside) : writer.Null();
}

bool MaybeType::EqualParts(const void* a, const void* b) const {
  const void *insideA = Get(a), *insideB = Get(b);
  // One address on both sides needs no look inside, and this also covers none on both sides. None
  // never equals a value.
  return insideA == insideB || (insideA && insideB && inner_.Equal(insideA, insideB));
}

void MaybeType::VisitReferences(void* value, ReferenceVisitor& visitor) const {
  // For a shared value this makes the copy even if the visitor then redirects nothing.
  if (void* inside = Own(value)) inner_.VisitReferences(inside, visitor);
}

bool MapType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (json.Kind() != JsonKind::Object) return reader.Expected("an object", json);
  // A map is replaced as a whole, unlike a record, which keeps the members that the text lacks.
  Clear(value);
  JsonReader::Step step(reader);
  for (auto [name, itemJson] : json.Members()) {
    step.Name = name;
    // A name given twice finds the same item again, so the second is read over the first.
    if (void* item = At(value, name)) {
      inner_.Read(reader, itemJson, item);
    } else {
      reader.Report("this can't be a key here");
    }
  }
  return true;
}

void MapType::Write(JsonWriter& writer, const void* value) const {
  writer.BeginObject();
  for (const Pair& pair : Pairs(value)) {
    writer.Name(key_.WriteKey(pair.Key));
    inner_.Write(writer, pair.Value);
  }
  writer.EndObject();
}

bool MapType::EqualParts(const void* a, const void* b) const {
  return std::ranges::equal(Pairs(a), Pairs(b), [&](const Pair& x, const Pair& y) {
    return key_.Equal(x.Key, y.Key) && inner_.Equal(x.Value, y.Value);
  });
}

void MapType::VisitReferences(void* value, ReferenceVisitor& visitor) const {
  // Keys aren't shown to the visitor, which matches HoldsReferences: it asks only the type of the
  // values.
  for (const Pair& pair : Pairs(value)) inner_.VisitReferences(pair.Value, visitor);
}

// Records of several kinds.

static constexpr std::string_view KindName = "type";

void ThrowUnknownKind(const std::type_info& kind) {
  throw std::logic_error(JoinText("AddKinds was not called for ", kind.name()));
}

bool KindedType::Read(JsonReader& reader, JsonNode json, void* value) const {
  if (json.IsNull()) {
    if (!reader.IsRemote()) Clear(value);
    return true;
  }
  if (json.Kind() != JsonKind::Object) return reader.Expected("an object", json);
  const std::string_view name = json[KindName].Kind() == JsonKind::Text ? json[KindName].Text() : "";
  // The record is made anew, so members that the text lacks have what the constructor gave them.
  // An unknown name leaves the old record in place, as Make stores nothing then.
  const Object object = Make(value, name);
  if (!object.Record) return reader.Report(JoinText("no kind of object is called \"", name, '"'));
  // The name of the kind stands among the members, and without passing it over a text written by
  // hand would be told that it is no member.
  return object.Record->Read(reader, json, object.Address, KindName);
}

void KindedType::Write(JsonWriter& writer, const void* value) const {
  const Object object = Get(value);
  if (!object.Record) return writer.Null();
  writer.BeginObject();
  writer.Name(KindName);
  writer.Text(object.Record->Name());
  // Only the members, since the object is already open and holds the kind.
  object.Record->WriteMembers(writer, object.Address);
  writer.EndObject();
}

bool KindedType::EqualParts(const void* a, const void* b) const {
  const Object objectA = Get(a), objectB = Get(b);
  if (objectA.Record != objectB.Record) return false;
  // With none on both sides the addresses are equal too, so the missing record is never used.
  return objectA.Address == objectB.Address || objectA.Record->Equal(objectA.Address, objectB.Address);
}

void KindedType::VisitReferences(void* value, ReferenceVisitor& visitor) const {
  const Object object = Own(value);
  if (object.Record) object.Record->VisitReferences(object.Address, visitor);
}

bool KindedType::HoldsReferences(std::vector<const TypeInfo*>& seen) const {
  if (!IsNew(this, seen)) return false;
  // This covers the kinds added so far. RecordInfo keeps the answer of its first search, so kinds
  // with references have to be added before that.
  return std::ranges::any_of(Records(), [&](const RecordInfo* record) { return record->HoldsReferences(seen); });
}

}  // namespace detail

}  // namespace quillon
