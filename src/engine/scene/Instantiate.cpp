/*
 * Copies a tree of objects in two passes and then brings the copy into the world. The first pass
 * builds the objects and notes which copy belongs to which original; the second redirects
 * references, and needs the finished notes because a reference may lead to something copied later.
 */
#include "engine/scene/Instantiate.h"

#include <unordered_map>

namespace quillon {
namespace {

/// Copies a tree, and then points its inner references at the copy.
class Copying : public ReferenceVisitor {
 public:
  Object& Copy(const Object& from) {
    Object& to = Object::MakeTemplate(from.Name());
    to.SetTag(from.Tag());
    to.SetActive(from.IsSwitchedOn());
    to.Place().CopyFrom(from.Place());
    copies_[&from] = &to;
    for (Component* original : from.Components()) {
      Component& copy = to.Add(original->Type());
      copy.SetEnabled(original->IsEnabled());
      // The cast to void* gives the start of the complete object, where the untyped field
      // functions count from; a Component pointer may point elsewhere inside it.
      original->Type().Fields->Copy(dynamic_cast<void*>(original), dynamic_cast<void*>(&copy));
      copies_[original] = &copy;
      components_.push_back(&copy);
    }
    for (Object* child : from.Children()) Copy(*child).SetParent(&to);
    return to;
  }

  void RedirectReferences() {
    for (Component* copy : components_) copy->Type().Fields->VisitReferences(dynamic_cast<void*>(copy), *this);
  }

 private:
  Mortal* Redirect(Mortal* thing) override {
    auto copy = copies_.find(thing);
    // What isn't part of the copied tree, null included, stays as it is.
    return copy == copies_.end() ? thing : copy->second;
  }

  std::unordered_map<const Mortal*, Mortal*> copies_;
  std::vector<Component*> components_;
};

}  // namespace

Object& CopyTemplate(const Object& original) {
  Copying copying;
  Object& copy = copying.Copy(original);
  copying.RedirectReferences();
  return copy;
}

Object& Instantiate(const Object& original, Object* parent) {
  Object& copy = CopyTemplate(original);
  copy.EnterWorld(parent);
  return copy;
}

Object& Instantiate(const Object& original, Object* parent, Vec3 worldPosition) {
  Object& copy = CopyTemplate(original);
  Transform& place = copy.Place();
  Vec2 flat = parent ? parent->Place().World().Inverse() * worldPosition.Flat() : worldPosition.Flat();
  if (parent && place.HasRect()) {  // once there, it counts from its anchor
    const Rect around = parent->Place().LocalRect();
    const Vec2 anchor = place.AnchorMin() + (place.AnchorMax() - place.AnchorMin()) * place.Pivot();
    // Example: the parent's rectangle starts at (-100, -50) and measures 200 by 100. With both
    // anchors at (1, 1) the anchor point is (100, 50), so (90, 40) becomes (-10, -10).
    flat -= around.Low() + anchor * around.Size();
  }
  place.SetLocalPosition({flat, worldPosition.z - (parent ? parent->Place().Position().z : 0)});
  // Comes after the placing, because components are created and enabled inside this call and may
  // ask where they are.
  copy.EnterWorld(parent);
  return copy;
}

}  // namespace quillon
