#pragma once
#include <string>

#include "engine/core/ClassState.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"

namespace quillon {

/// The line under the level editor's board, which shows the designer the last thing that the editor had to say. All of
/// it goes to the log too.
class StatusLine : public Component {
 public:
  Ref<Text> Words;
  Color WarningColor = White;
  using Members = Fields<Field<&StatusLine::Words>, Field<&StatusLine::WarningColor>>;

  static void Tell(const std::string& message);
  static void Warn(const std::string& message);
  static void Clear();
  /// Asks before anything is lost: the first click only brings the question, and the next one means yes, as long as it
  /// stands there.
  static bool Confirm(const std::string& question);

  void OnCreated() override { *instance_ = this; }
  void OnStep() override;

 private:
  void Show(const std::string& message, Color color);

  std::optional<double> askedAt_;  ///< none unless the line shows a question

  static inline ClassState<Ref<StatusLine>> instance_;
};

}  // namespace quillon
