#pragma once
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/json/JsonValue.h"
#include "engine/system/Answers.h"

namespace quillon {

/// The common part of the local stand-ins for the services outside the game. Each call is noted down, and each answer
/// comes on the main thread in a later frame, like a real service's.
///
///     void LocalReview::Launch(std::function<void(bool)> done) {
///       Note("launch");
///       Answer(0.2, [done] { done(true); });
///     }
class StandIn {
 public:
  struct Call {
    std::string Name;
    JsonValue Details;
  };

  /// The latest calls, oldest first.
  const std::deque<Call>& Calls() const { return calls_; }
  int CountOf(std::string_view name) const;

 protected:
  /// All stand-ins of a run share the answers, which the frame loop delivers.
  explicit StandIn(Answers& answers) : answers_(answers) {}
  ~StandIn() = default;

  void Note(std::string name, JsonValue details = {});
  /// In the next frame, or after so many seconds of frames.
  void Answer(std::function<void()> answer) { answers_.Add(std::move(answer)); }
  void Answer(double seconds, std::function<void()> answer) { answers_.AddAfter(seconds, std::move(answer)); }

 private:
  Answers& answers_;
  std::deque<Call> calls_;
};

}  // namespace quillon
