#include "engine/scene/World.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Boundary.h"
#include "engine/core/Time.h"

namespace quillon {
namespace {

/// Components that take part in one phase of the frame. The list may change while it is walked: who leaves is passed
/// over from then on, who joins is first called in the next frame.
class StepList {
 public:
  void Add(Component& component) { members_.push_back(&component); }
  void Remove(Component& component) {
    auto place = std::find(members_.rbegin(), members_.rend(), &component);
    if (place != members_.rend()) *place = nullptr;
  }
  template <class Call>
  void ForEach(const Call& call) {
    for (std::size_t i = 0, count = members_.size(); i < count; ++i) {
      if (members_[i]) call(*members_[i]);
    }
    std::erase(members_, nullptr);
  }

 private:
  std::vector<Component*> members_;
};

struct Later {
  Ref<Object> Doomed;
  double Due;
};

std::vector<Object*> roots;
std::vector<Ref<Component>> due;
StepList steps;
StepList fixedSteps;
std::vector<Object*> doomedObjects;
std::vector<Component*> doomedComponents;
std::vector<Later> laterDoomed;

}  // namespace

std::span<Object* const> World::Roots() { return roots; }

void World::AddRoot(Object& object) {
  ++edition_;
  roots.push_back(&object);
}

void World::RemoveRoot(Object& object) {
  ++edition_;
  std::erase(roots, &object);
}

// Which components live.

std::vector<World::Kind>& World::Kinds() {
  static std::vector<Kind> kinds;
  return kinds;
}

static std::size_t& KindOf(const ComponentType& type) {
  static std::unordered_map<const ComponentType*, std::size_t> places;
  return places.try_emplace(&type, std::size_t(-1)).first->second;
}

void World::Enlist(Component& component) {
  std::size_t& kind = KindOf(component.Type());
  if (kind == std::size_t(-1)) {
    kind = Kinds().size();
    Kinds().push_back({&component.Type(), {}});
  }
  Kinds()[kind].Living.push_back(&component);
}

void World::Strike(Component& component) { std::erase(Kinds()[KindOf(component.Type())].Living, &component); }

void World::OnAwake(Component& component) {
  ++edition_;
  if (!component.wasStarted_) due.push_back(component);
  if (component.Type().HasStep) steps.Add(component);
  if (component.Type().HasFixedStep) fixedSteps.Add(component);
}

void World::OnAsleep(Component& component) {
  ++edition_;
  if (component.Type().HasStep) steps.Remove(component);
  if (component.Type().HasFixedStep) fixedSteps.Remove(component);
}

// The phases of a frame.

void World::StartDue() {
  // What is made in a started step is started here too.
  for (std::size_t i = 0; i < due.size(); ++i) {
    Component* component = due[i].Get();
    // One that fell asleep is due again when it wakes.
    if (!component || !component->isAwake_ || component->wasStarted_) continue;
    if (component->owner_->isDying_ || component->isRemoved_) continue;
    component->wasStarted_ = true;
    component->Call([component] { component->OnStarted(); });
  }
  // A dying one may yet be moved elsewhere, and live.
  std::erase_if(due, [](const Ref<Component>& one) { return !one || !one->isAwake_ || one->wasStarted_; });
}

void World::FixedStep() {
  fixedSteps.ForEach([](Component& component) {
    if (!component.wasStarted_ || component.isRemoved_ || component.owner_->isDying_) return;
    component.Call([&] { component.OnFixedStep(); });
  });
}

void World::Step() {
  steps.ForEach([](Component& component) {
    if (!component.wasStarted_ || component.isRemoved_ || component.owner_->isDying_) return;
    component.Call([&] { component.OnStep(); });
  });
}

// Destruction.

void World::Doom(Object& object) { doomedObjects.push_back(&object); }
void World::Doom(Component& component) { doomedComponents.push_back(&component); }
void World::DoomLater(Object& object, double seconds) { laterDoomed.push_back({object, Time::Now() + seconds}); }

void World::EndFrame() {
  std::erase_if(laterDoomed, [](const Later& later) {
    if (later.Due > Time::Now()) return false;
    if (Object* object = later.Doomed.Get()) object->Destroy();
    return true;
  });
  CarryOutDooms();
}

void World::CarryOutDooms() {
  // The last steps of one may ask for the end of others. All memory stays until the last of them has run.
  std::size_t components = 0, objects = 0;
  while (components < doomedComponents.size() || objects < doomedObjects.size()) {
    if (components < doomedComponents.size()) {
      doomedComponents[components++]->End();
    } else {
      doomedObjects[objects++]->End();
    }
  }
  for (Component* component : std::exchange(doomedComponents, {})) component->Free();
  for (Object* object : std::exchange(doomedObjects, {})) object->Free();
}

void World::Clear(const std::function<bool(const Object&)>& stays) {
  // Last steps may make others, which go as well; but somebody may always leave an heir behind.
  constexpr int mostRounds = 10;
  auto goes = [&](const Object* root) { return !stays || !stays(*root); };
  for (int round = 0; round < mostRounds; ++round) {
    for (Object* root : std::vector(roots)) {
      if (goes(root)) root->Destroy();
    }
    CarryOutDooms();
    if (std::ranges::none_of(roots, goes)) break;
  }
}

}  // namespace quillon
