#pragma once
#include <cstdint>

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Text.h"

namespace quillon {
namespace detail {

template <class Enum>
class KindFieldType final : public TypeInfo {
 public:
  bool Read(JsonReader& reader, JsonNode json, void* value) const override {
    bool isKnown = Plain().Read(reader, json, value);
    if (isKnown && EnumName(*static_cast<Enum*>(value)).empty())
      isKnown = reader.Report(JoinText("no value has the number ", Plain().WriteKey(value)));
    if (!isKnown && !json.IsNull()) reader.LeaveItemOut();
    return isKnown;
  }
  void Write(JsonWriter& writer, const void* value) const override { Plain().Write(writer, value); }
  bool Equal(const void* a, const void* b) const override { return Plain().Equal(a, b); }
  void Copy(const void* from, void* to) const override { Plain().Copy(from, to); }
  void Clear(void* value) const noexcept override { Plain().Clear(value); }

 private:
  static const TypeInfo& Plain() { return TypeOf<Enum>(); }
};

template <class Enum>
inline constexpr KindFieldType<Enum> KindFieldTypeObject;

}  // namespace detail

/// Stands in `Members` in the place of a `Field`, for the enum that says what an item of a list is. Where a server
/// sends an unknown one, the item is left out of its list, and not taken for the enum's first value: who is promised
/// something that his version doesn't have would get coins for it.
template <auto Member>
struct KindField {
  template <class Owner>
  static void AddTo(RecordInfo& record) {
    using Value = typename detail::MemberType<decltype(Member)>::Value;
    record.Add(MemberName<Member>(), detail::OffsetIn<Owner>(Member), detail::KindFieldTypeObject<Value>);
  }
};

}  // namespace quillon
