#pragma once
#include <memory>
#include <string>

#include "engine/core/Boundary.h"
#include "engine/core/Fields.h"
#include "engine/core/Ref.h"
#include "engine/core/Token.h"
#include "engine/scene/Methods.h"

namespace quillon {

class Object;
class Transform;
struct ComponentType;

/// What a component has to do with drawing. The draw list asks thousands of components a frame.
enum class DrawRole : std::uint8_t { None, Drawable, Frame };

/// A part of an object that gives it looks or behaviour. Its life, step by step:
///
///   constructor → designer fields filled → created → enabled → started → fixed and per-frame steps → disabled →
///   destroyed
///
/// *Created* runs once, when its object is first active, inside the call that instantiates, activates or adds;
/// *enabled* right after it and at each re-activation. *Started* comes later, once, before anything is stepped or
/// drawn. What was never active was never created and hears nothing. An override calls the step of its base class.
class Component : public Mortal {
 public:
  /// What a designer can fill. A class with fields lists them behind those of its base.
  using Members = Fields<>;
  /// What layouts can bind to buttons and the like, in the same way.
  using Actions = Methods<>;

  Object& Owner() const { return *owner_; }
  Transform& Place() const;
  const ComponentType& Type() const { return *type_; }
  std::string Describe() const override;

  /// The component's own switch.
  bool IsEnabled() const { return isEnabled_; }
  void SetEnabled(bool enabled);
  /// Switched on, on an active object.
  bool IsActive() const { return isAwake_; }

  /// Takes it off its object at once; it is disabled and destroyed at the end of the frame.
  void Remove();

  /// Cancelled when the component is destroyed.
  Token LifeToken();

  // The steps of its life. The engine calls them, each behind a boundary of its own.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnFixedStep() {}
  virtual void OnStep() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}

 protected:
  Component() = default;
  ~Component() override;

  DrawRole drawRole_ = DrawRole::None;

 private:
  friend class Object;
  friend class World;
  friend class DrawList;

  template <class Step>
  void Call(const Step& step) {
    Boundary([this] { return Describe(); }, step);
  }
  void Wake();
  void Sleep();
  void End();
  void Free();
  void OnFirstKept() override;
  void OnLastReleased() override;

  Object* owner_ = nullptr;
  const ComponentType* type_ = nullptr;
  Keeper<Object> ownerMemory_;
  std::unique_ptr<TokenSource> life_;
  bool isEnabled_ = true;
  bool isAwake_ = false;
  bool wasCreated_ = false;
  bool wasStarted_ = false;
  bool isRemoved_ = false;
  bool isOver_ = false;  ///< ended, and its memory is only kept for others
};

}  // namespace quillon
