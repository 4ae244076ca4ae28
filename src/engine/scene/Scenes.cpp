/*
 * Loads and unloads scenes, which are copies of layouts, at the end of a frame. Load and Unload
 * merely queue an order and return a Progress that shares its done flag. EndFrame carries the
 * orders out in turn, sets the flag and calls the completion. Scene numbers are places in the list
 * given to SetList, looked up when a load is carried out.
 */
#include "engine/scene/Scenes.h"

#include "engine/core/Boundary.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

struct Order {
  int Number;
  bool IsLoad;
  SceneMode Mode;
  std::function<void()> Completed;
  std::shared_ptr<bool> Done;
};
struct Loaded {
  int Number;
  Ref<Object> Root;
};

std::vector<std::string> layouts;
std::vector<Order> orders;
std::vector<Loaded> scenes;
std::vector<Ref<Object>> staying;

void CarryOutLoad(const Order& order) {
  bool isKnown = order.Number >= 0 && order.Number < int(layouts.size());
  Object* layout = isKnown ? Layouts::Find(layouts[std::size_t(order.Number)]) : nullptr;
  // Checked before the world is cleared, so a failed load leaves the present scenes standing. Its
  // order still counts as done and its completion is called.
  if (!layout) {
    Log::Error("There is no scene ", order.Number, isKnown ? ": " + layouts[std::size_t(order.Number)] : "");
    return;
  }
  if (order.Mode == SceneMode::Alone) {
    World::Clear([](const Object& root) {
      return std::find(staying.begin(), staying.end(), Ref<const Object>(root)) != staying.end();
    });
    scenes.clear();
  }
  scenes.push_back({order.Number, Instantiate(*layout)});
}

void CarryOutUnload(const Order& order) {
  // Takes every scene with that number, as one may have been added several times.
  std::erase_if(scenes, [&](const Loaded& scene) {
    if (scene.Number != order.Number) return false;
    if (scene.Root) scene.Root->Destroy();
    return true;
  });
  // Ends the destroyed roots now, before the completion is called.
  World::EndFrame();
}

}  // namespace

void Scenes::SetList(std::vector<std::string> names) { layouts = std::move(names); }

Scenes::Progress Scenes::Load(int number, SceneMode mode, std::function<void()> completed) {
  Progress progress;
  orders.push_back({number, true, mode, std::move(completed), progress.done_});
  return progress;
}

Scenes::Progress Scenes::Unload(int number, std::function<void()> completed) {
  Progress progress;
  orders.push_back({number, false, SceneMode::Added, std::move(completed), progress.done_});
  return progress;
}

bool Scenes::IsLoaded(int number) {
  return std::any_of(scenes.begin(), scenes.end(),
                     [number](const Loaded& scene) { return scene.Number == number && scene.Root; });
}

void Scenes::Stay(Object& root) {
  // Clearing the world asks about roots, so an object further down has to become one to be kept.
  if (root.Parent()) root.SetParent(nullptr, Keep::WorldPlace);
  staying.push_back(root);
}

void Scenes::EndFrame() {
  // The queue is taken out first: orders given by a completion wait for the next call and don't
  // disturb this loop.
  for (Order& order : std::exchange(orders, {})) {
    order.IsLoad ? CarryOutLoad(order) : CarryOutUnload(order);
    *order.Done = true;
    if (order.Completed) Boundary([] { return std::string("a scene's completion"); }, order.Completed);
  }
}

// Dropped orders are neither marked done nor completed.
void Scenes::Clear() {
  orders.clear();
  scenes.clear();
  staying.clear();
}

}  // namespace quillon
