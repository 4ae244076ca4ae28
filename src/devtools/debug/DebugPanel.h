#pragma once
#include <string>

#include "engine/core/ClassState.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

class Text;
struct DebugOption;

/// The panel with which testers change a running game. It lies over everything, and works while the game's own input
/// is blocked. It knows no single option: it lists those of `DebugOptions`, a category a tab.
class DebugPanel : public Component {
 public:
  Ref<Object> Tabs;
  Ref<Object> Rows;
  Ref<Text> Answer;  ///< what the last action had to say
  using Members = Fields<Field<&DebugPanel::Tabs>, Field<&DebugPanel::Rows>, Field<&DebugPanel::Answer>>;

  /// Until it is started, nothing opens it.
  static bool IsRunning() { return *isRunning_; }
  static void Start() { *isRunning_ = true; }
  /// From now on four fingers on the screen open it.
  static void EnableOpeningGesture() { *hasGesture_ = true; }
  static void WatchForGesture();

  static void Open();
  static void Close();
  static bool IsOpen() { return bool(*open_); }
  /// Tells whether it came or went.
  static inline ClassState<Signal<bool>> VisibilityChanged;

  /// The place in the application's shell for what testers open.
  static Object& Room();

  void ClickActionClose() { Close(); }
  using Actions = Methods<Method<&DebugPanel::ClickActionClose>>;

  void OnCreated() override;

 private:
  void ShowCategory(const std::string& category);
  void AddRow(const DebugOption& option);
  template <class Value>
  void AddField(const DebugOption& option, Value& value);
  void Carry(const DebugOption& option);

  static inline ClassState<bool> isRunning_, hasGesture_;
  static inline ClassState<Ref<DebugPanel>> open_;
  static inline ClassState<std::string> category_;  ///< it opens where it was left
};

}  // namespace quillon
