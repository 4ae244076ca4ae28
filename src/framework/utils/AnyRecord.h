#pragma once
#include "engine/core/json/Json.h"

namespace quillon {

/// A look at a record of any type, as something that can be written. It is good for as long as the record lives; a
/// pointer or optional without a record counts as none.
class AnyRecord {
 public:
  template <class T>
  AnyRecord(const T& record) : type_(&TypeOf<T>()), record_(&record) {}

  std::string ToJson() const {
    std::string text;
    JsonWriter writer(text);
    type_->Write(writer, record_);
    return text;
  }

 private:
  const TypeInfo* type_;
  const void* record_;
};

}  // namespace quillon
