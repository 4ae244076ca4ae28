#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Text.h"
#include "engine/tween/Ease.h"

namespace quillon {

/// A value at one moment, and how it goes on from there to the next.
template <class T>
struct Moment {
  float Time = 0;
  T Value{};
  quillon::Ease Ease = quillon::Ease::InOutSine;
  bool operator==(const Moment&) const = default;
};

/// A value that changes over time, drawn by a designer as a list of moments: [[0, 5], [0.5, 20, "OutBack"], [1, 5]].
/// Numbers, places and colours glide from one to the next, texts jump.
template <class T>
class Timeline {
 public:
  Timeline() = default;
  explicit Timeline(std::vector<Moment<T>> moments) : moments_(std::move(moments)) {}

  bool IsEmpty() const { return moments_.empty(); }
  const std::vector<Moment<T>>& All() const { return moments_; }
  /// Before the first moment and behind the last the value stays; without any it is `otherwise`.
  T At(float time, const T& otherwise) const {
    auto next =
        std::find_if(moments_.begin(), moments_.end(), [&](const Moment<T>& moment) { return moment.Time > time; });
    if (moments_.empty()) return otherwise;
    if (next == moments_.begin()) return next->Value;
    const Moment<T>& last = next[-1];
    if constexpr (requires { Lerp(last.Value, last.Value, 0.f); }) {
      if (next == moments_.end()) return last.Value;
      return Lerp(last.Value, next->Value, EaseAt(last.Ease, (time - last.Time) / (next->Time - last.Time)));
    } else {
      return last.Value;
    }
  }
  bool operator==(const Timeline&) const = default;

 private:
  std::vector<Moment<T>> moments_;
};

template <class T>
struct TypeTrait<Timeline<T>> {
  static bool Read(JsonReader& reader, JsonNode json, Timeline<T>& timeline) {
    if (json.Kind() != JsonKind::List) return reader.Expected("a list of moments", json);
    std::vector<Moment<T>> all;
    JsonReader::Step step(reader);
    for (JsonNode item : json.Items()) {
      Moment<T> moment;
      if (!ReadMoment(reader, item, moment)) return false;
      if (!all.empty() && moment.Time <= all.back().Time) return reader.Report("comes before the moment above it");
      all.push_back(std::move(moment));
      step.Index++;
    }
    timeline = Timeline<T>(std::move(all));
    return true;
  }
  static void Write(JsonWriter& writer, const Timeline<T>& timeline) {
    writer.BeginList();
    for (const Moment<T>& moment : timeline.All()) {
      writer.BeginList();
      writer.Real(moment.Time);
      TypeOf<T>().Write(writer, &moment.Value);
      writer.Text(EnumName(moment.Ease));
      writer.EndList();
    }
    writer.EndList();
  }

 private:
  static bool ReadMoment(JsonReader& reader, JsonNode json, Moment<T>& moment) {
    if (json.Count() != 2 && json.Count() != 3) return reader.Report("expected [time, value] or [time, value, ease]");
    auto part = json.Items().begin();
    if (!TypeOf<float>().Read(reader, *part, &moment.Time)) return false;
    if (!TypeOf<T>().Read(reader, *++part, &moment.Value)) return false;
    return json.Count() == 2 || TypeOf<quillon::Ease>().Read(reader, *++part, &moment.Ease);
  }
};

}  // namespace quillon
