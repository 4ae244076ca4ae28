/*
 * Reads a range from a single number, which becomes both ends, or from a list of exactly two, and
 * writes it as a list, so 3 comes back as [3, 3].
 */
#include "engine/draw/animation/ParticleEmitter.h"

namespace quillon {

bool TypeTrait<Between>::Read(JsonReader& reader, JsonNode json, Between& value) {
  if (json.Kind() != JsonKind::List) {
    if (!TypeOf<float>().Read(reader, json, &value.Low)) return false;
    value.High = value.Low;
    return true;
  }
  // Checked before the iterator below steps on to a second item.
  if (json.Count() != 2) return reader.Expected("a number, or the lowest and the highest", json);
  auto part = json.Items().begin();
  return TypeOf<float>().Read(reader, *part, &value.Low) && TypeOf<float>().Read(reader, *++part, &value.High);
}

void TypeTrait<Between>::Write(JsonWriter& writer, const Between& value) {
  writer.BeginList();
  writer.Real(value.Low);
  writer.Real(value.High);
  writer.EndList();
}

}  // namespace quillon
