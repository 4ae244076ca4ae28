/*
 * Parses a text into a document that lives until the type has read its root; damaged or null texts
 * stop before.
 */
#include "engine/core/json/Json.h"

namespace quillon::detail {

bool ReadJson(std::string_view text, const TypeInfo& type, void* value, const JsonOptions& options) {
  const JsonDocument document(text);
  JsonReader reader(options);
  if (!document.Error().empty()) return reader.Report(document.Error());
  return !document.Root().IsNull() && type.Read(reader, document.Root(), value);
}

}  // namespace quillon::detail
