#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/json/JsonReader.h"
#include "engine/core/json/JsonWriter.h"

namespace quillon {

class Mortal;
class RecordInfo;

/// Is shown every reference within a value, and may point it elsewhere.
class ReferenceVisitor {
 public:
  /// What should be referred to instead of `thing`; `thing` itself to leave it.
  virtual Mortal* Redirect(Mortal* thing) = 0;

 protected:
  ~ReferenceVisitor() = default;
};

/// What can be done with the values of a type by those who don't know it: reading, writing, comparing, copying.
/// `TypeOf<T>()` finds it for numbers, texts, enums, vectors, colours, records (see Fields.h) and JSON values, and for
/// optional, shared, listed and mapped ones of these. Other types are taught with a `TypeTrait`.
class TypeInfo {
 public:
  /// Takes the value from a text. One that doesn't fit is reported and changes nothing; the answer is then false.
  virtual bool Read(JsonReader& reader, JsonNode json, void* value) const = 0;
  virtual void Write(JsonWriter& writer, const void* value) const = 0;
  virtual bool Equal(const void* a, const void* b) const = 0;
  /// Copies records by their listed members; what is shared stays shared.
  virtual void Copy(const void* from, void* to) const = 0;
  /// Makes the value what its constructor makes it.
  virtual void Clear(void* value) const noexcept = 0;

  /// True for none, as opposed to empty or 0.
  virtual bool IsNull(const void*) const { return false; }

  // Values that can be keys of a map are written as the names of members.
  virtual bool ReadKey(std::string_view, void*) const { return false; }
  virtual std::string WriteKey(const void*) const { return {}; }

  /// Shows every reference inside the value to the visitor. A shared value with references is replaced by a copy of its
  /// own first, so that others who share it keep theirs.
  virtual void VisitReferences(void*, ReferenceVisitor&) const {}
  /// Whether values of this type can hold references at all. `seen` are the types that are being asked already.
  virtual bool HoldsReferences(std::vector<const TypeInfo*>&) const { return false; }

 protected:
  ~TypeInfo() = default;
};

/// Teaches the engine one more type of value. Specialise it with
///   static bool Read(JsonReader& reader, JsonNode json, T& value);
///   static void Write(JsonWriter& writer, const T& value);
/// and, if it refers to objects or components, with
///   static void VisitReferences(T& value, ReferenceVisitor& visitor);
/// Values are compared with == and copied with =.
template <class T>
struct TypeTrait;

}  // namespace quillon
