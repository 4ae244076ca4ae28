#include "engine/scene/Component.h"

#include "engine/scene/World.h"

namespace quillon {

Component::~Component() = default;

std::string Component::Describe() const {
  return (owner_ ? owner_->Path() : "no object") + " (" + std::string(type_ ? type_->Name : "component") + ")";
}

void Component::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  if (!enabled) {
    Sleep();
  } else if (owner_->IsActive() && !owner_->IsDying() && !isRemoved_) {
    Wake();
  }
}

void Component::Remove() {
  if (isRemoved_ || owner_->IsDying()) return;
  isRemoved_ = true;
  std::erase(owner_->components_, this);
  ++World::edition_;
  World::Doom(*this);
}

Token Component::LifeToken() {
  if (!life_) life_ = std::make_unique<TokenSource>();
  if (IsObjectDestroyed()) life_->Cancel();
  return life_->Get();
}

void Component::Wake() {
  if (!wasCreated_) {
    wasCreated_ = true;
    World::Enlist(*this);
    Call([this] { OnCreated(); });
  }
  // The created step may have switched off the component, or all of its object.
  if (isAwake_ || !isEnabled_ || isRemoved_ || !owner_->IsActive()) return;
  isAwake_ = true;
  World::OnAwake(*this);
  Call([this] { OnEnabled(); });
}

void Component::Sleep() {
  if (!isAwake_) return;
  isAwake_ = false;
  World::OnAsleep(*this);
  Call([this] { OnDisabled(); });
}

void Component::End() {
  Sleep();
  EndReferences();
  if (life_) life_->Cancel();
  if (!wasCreated_) return;
  World::Strike(*this);
  Call([this] { OnDestroyed(); });
}

void Component::Free() {
  isOver_ = true;
  if (!IsKept()) delete this;
}

void Component::OnFirstKept() { ownerMemory_ = Keeper<Object>(owner_); }

void Component::OnLastReleased() {
  // The object's memory holds that of its components, so it goes last, and may take this one along.
  Keeper<Object> owner = std::move(ownerMemory_);
  if (isOver_ && isRemoved_) delete this;
}

}  // namespace quillon
