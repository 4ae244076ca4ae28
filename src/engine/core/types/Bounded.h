#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Text.h"

namespace quillon {
namespace detail {

template <class T>
struct NumbersOf {
  using Number = T;
  static std::span<T> In(void* value) { return {static_cast<T*>(value), 1}; }
};
template <class T>
struct NumbersOf<std::vector<T>> {
  using Number = T;
  static std::span<T> In(void* value) { return *static_cast<std::vector<T>*>(value); }
};

/// The description of a member whose numbers are kept between two limits.
template <class T>
class BoundedType final : public TypeInfo {
  using Number = typename NumbersOf<T>::Number;

 public:
  constexpr BoundedType(std::int64_t lowest, std::int64_t highest) : lowest_(lowest), highest_(highest) {}

  bool Read(JsonReader& reader, JsonNode json, void* value) const override {
    if (!Plain().Read(reader, json, value)) return false;
    for (Number& number : NumbersOf<T>::In(value)) {
      if (number >= lowest_ && number <= highest_) continue;
      reader.Report(JoinText(number, " doesn't lie between ", lowest_, " and ", highest_));
      number = number > highest_ ? highest_ : lowest_;
    }
    return true;
  }
  void Write(JsonWriter& writer, const void* value) const override { Plain().Write(writer, value); }
  bool Equal(const void* a, const void* b) const override { return Plain().Equal(a, b); }
  void Copy(const void* from, void* to) const override { Plain().Copy(from, to); }
  void Clear(void* value) const noexcept override { Plain().Clear(value); }

 private:
  static const TypeInfo& Plain() { return TypeOf<T>(); }

  Number lowest_, highest_;
};

template <class T, std::int64_t Lowest, std::int64_t Highest>
inline constexpr BoundedType<T> BoundedTypeObject(Lowest, Highest);

}  // namespace detail

/// Stands in `Members` in the place of a `Field`, for a number or a list of numbers that makes sense within limits
/// only. One that is read from beyond them is a problem of its text, and becomes the nearest that is allowed.
template <auto Member, std::int64_t Lowest, std::int64_t Highest, FixedText Key = "">
struct Bounded {
  template <class Owner>
  static void AddTo(RecordInfo& record) {
    using Value = typename detail::MemberType<decltype(Member)>::Value;
    constexpr std::string_view name = Key.View().empty() ? MemberName<Member>() : Key.View();
    record.Add(name, detail::OffsetIn<Owner>(Member), detail::BoundedTypeObject<Value, Lowest, Highest>);
  }
};

}  // namespace quillon
