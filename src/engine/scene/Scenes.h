#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace quillon {

enum class SceneMode {
  Alone,  ///< takes the place of all that is loaded, itself too
  Added,
};

/// The parts of the game that are loaded as a whole. Each is a layout, known by its number.
///
/// A load is carried out at the end of a frame. One that replaces runs in this order: the old objects are disabled and
/// destroyed, except for those that stay; the new ones are created and enabled; the completion notice; and, with the
/// next frame, the new ones are started.
class Scenes {
 public:
  /// A load or an unload on its way.
  class Progress {
   public:
    bool IsDone() const { return *done_; }
    auto operator co_await() const {
      return Until([done = done_] { return *done; });
    }

   private:
    friend class Scenes;
    std::shared_ptr<bool> done_ = std::make_shared<bool>(false);
  };

  /// The layouts of the scenes, by number.
  static void SetList(std::vector<std::string> layouts);

  static Progress Load(int number, SceneMode mode, std::function<void()> completed = nullptr);
  /// Destroys what an added scene brought along.
  static Progress Unload(int number, std::function<void()> completed = nullptr);
  static bool IsLoaded(int number);

  /// Objects at the top of the world that outlive the scenes.
  static void Stay(Object& root);

  // For the frame loop.
  static void EndFrame();
  static void Clear();
};

}  // namespace quillon
