/*
 * Keeps the tree of objects, their activity and their end. Changes of parent, switch or world
 * membership lead to UpdateActivity, which compares what should be with what is and wakes or puts
 * to sleep components first, then children. Destruction has stages: Destroy marks the object,
 * takes it from its parent's list and hands it to the World; End shuts down the whole subtree, and
 * Free, which must come after it, releases the memory.
 */
#include "engine/scene/Object.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace quillon {

static std::invalid_argument Destroyed(const Object& parent) {
  return std::invalid_argument("nothing can stand below " + parent.Path() + ", which has been destroyed");
}

Object& Object::Make(std::string name, Object* parent) {
  Object& object = MakeTemplate(std::move(name));
  object.EnterWorld(parent);
  return object;
}

Object& Object::MakeTemplate(std::string name) { return *new Object(std::move(name)); }

void Object::FreeTemplate(Object& root) {
  root.End();
  root.Free();
}

void Object::EnterWorld(Object* parent) {
  if (parent && parent->hasEnded_) {
    // The object belongs to this call by now: it is freed before the throw, so the caller must not
    // touch it afterwards.
    FreeTemplate(*this);
    throw Destroyed(*parent);
  }
  isInWorld_ = true;
  // Made a root even if a parent follows, since SetParent then takes it off that list. Without a
  // parent SetParent would return at once, so activity is updated directly.
  World::AddRoot(*this);
  if (parent) {
    SetParent(parent);
  } else {
    UpdateActivity();
  }
}

Object::~Object() {
  for (Component* component : components_) delete component;
}

std::string Object::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

// The tree.

void Object::SetParent(Object* parent, Keep keep) {
  // What was destroyed has left the tree for good.
  if (parent == parent_ || isDoomed_ || IsObjectDestroyed()) return;
  if (parent && parent->IsChildOf(*this)) throw std::invalid_argument(Path() + " can't stand below itself");
  if (parent && parent->hasEnded_) throw Destroyed(*parent);

  // Taken before the move, while the place is still reckoned from the old parent.
  Vec3 position = place_.Position();
  Affine world = place_.World();
  LeaveParent();
  parent_ = parent;
  if (parent) {
    parent->children_.push_back(this);
    ++World::edition_;
  } else {
    // Even a part of a template enters the world when it is moved to the top.
    isInWorld_ = true;
    World::AddRoot(*this);
  }
  place_.OnParentChanged();

  if (keep == Keep::WorldPlace) {
    // Splits the remaining matrix into scale and turn. With a 0, b 2 and determinant 6, the scale
    // is 2 by 3 and the turn 90 degrees. A mirrored object has a negative determinant and keeps
    // that in its y scale; a width of zero would divide by zero.
    Affine local = parent ? parent->place_.World().Inverse() * world : world;
    float across = Vec2{local.a, local.b}.Length();
    place_.SetLocalScale({across, across == 0 ? 0 : local.Determinant() / across, place_.LocalScale().z});
    place_.SetLocalRotation({0, 0, std::atan2(local.b, local.a) * 57.29578f});
    place_.SetPosition(position);
  }
  // Moving out from under a doomed parent spares the object. This precedes the activity, because a
  // dying object is not woken.
  SetDying(parent && parent->isDying_);
  UpdateActivity();
}

// Leaves parent_ set, so a destroyed object still has its full path.
void Object::LeaveParent() {
  if (parent_) {
    std::erase(parent_->children_, this);
    ++World::edition_;
  } else if (isInWorld_) {
    World::RemoveRoot(*this);
  }
}

Object* Object::FindChild(std::string_view path) const {
  std::string_view name = path.substr(0, path.find('/'));
  for (Object* child : children_) {
    if (child->name_ != name) continue;
    if (name.size() == path.size()) return child;
    // Of several children with that name, the first may lack the rest of the path, so the search
    // goes on to the next.
    if (Object* found = child->FindChild(path.substr(name.size() + 1))) return found;
  }
  return nullptr;
}

int Object::SiblingIndex() const {
  std::span<Object* const> siblings = parent_ ? parent_->Children() : World::Roots();
  auto place = std::find(siblings.begin(), siblings.end(), this);
  return place == siblings.end() ? -1 : int(place - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  // A doomed object has left the list and must not be put back.
  if (!parent_ || isDying_) return;
  std::vector<Object*>& siblings = parent_->children_;
  ++World::edition_;
  std::erase(siblings, this);
  int last = int(siblings.size());
  // The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C. Anything
  // out of range means last.
  siblings.insert(siblings.begin() + (index < 0 || index > last ? last : index), this);
}

bool Object::IsChildOf(const Object& other) const {
  for (const Object* object = this; object; object = object->parent_) {
    if (object == &other) return true;
  }
  return false;
}

// Activity. Whatever is called here may change the lists it came from, so each is walked as it was at the beginning.

void Object::SetActive(bool active) {
  isSwitchedOn_ = active;
  UpdateActivity();
}

void Object::UpdateActivity() {
  bool active = ShouldBeActive();
  if (active == isActive_) return;
  if (!active) {
    Deactivate();
  } else if (!isDying_) {
    Activate();
  }
}

void Object::Activate() {
  // Set before the children are visited, as they ask their parent's flag.
  isActive_ = true;
  activeSince_ = Time::Frame();
  for (Component* component : std::vector(components_)) {
    // A component may have switched the object off while waking. Deactivate has then run already,
    // and waking the rest would undo it.
    if (!isActive_) return;
    if (!component->isRemoved_) component->Wake();
  }
  for (Object* child : std::vector(children_)) {
    if (!isActive_) return;
    if (child->parent_ == this) child->UpdateActivity();
  }
}

void Object::Deactivate() {
  isActive_ = false;
  for (Component* component : std::vector(components_)) {
    if (isActive_) return;
    component->Sleep();
  }
  for (Object* child : std::vector(children_)) {
    if (isActive_) return;
    if (child->parent_ == this) child->UpdateActivity();
  }
}

Component& Object::Add(const ComponentType& type) {
  Component* component = type.Make();
  // Owner and type must be set before Wake, which may run the component's own code.
  component->owner_ = this;
  component->type_ = &type;
  components_.push_back(component);
  if (isActive_ && !isDying_) component->Wake();
  return *component;
}

// The end.

void Object::Destroy() {
  if (isDoomed_ || IsObjectDestroyed()) return;
  isDoomed_ = true;
  SetDying(true);
  LeaveParent();
  World::Doom(*this);
}

void Object::Destroy(double seconds) { World::DoomLater(*this, seconds); }

/// All below an object die along, unless somebody moves them elsewhere before the end of the frame.
void Object::SetDying(bool dying) {
  // Stopping here relies on children sharing their parent's state, which SetParent maintains.
  if (isDying_ == dying) return;
  isDying_ = dying;
  for (Object* child : children_) child->SetDying(dying);
}

void Object::End() {
  if (isActive_) Deactivate();
  EndReferences();
  // Steps that run here may still add components and children; they end along.
  for (std::size_t i = 0; i < components_.size(); ++i) components_[i]->End();
  for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->End();
  // Set after the loops: until then new children are accepted, because the loop still reaches
  // them.
  hasEnded_ = true;
}

void Object::Free() {
  for (Object* child : children_) child->Free();
  children_.clear();
  parent_ = nullptr;
  isOver_ = true;
  // While references remain, the memory stays and OnLastReleased deletes it later.
  if (!IsKept()) delete this;
}

void Object::OnLastReleased() {
  // For an object that is not over, losing its last reference means nothing; the tree owns it.
  if (isOver_) delete this;
}

}  // namespace quillon
