#pragma once
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace quillon {

/// Something that can die while others still point at it: an object of the world or one of its components.
///
/// Dying and leaving memory are two moments. From its death on every `Ref` answers none; its memory stays for as long
/// as somebody keeps it (a `Keeper`), because a waiting task may still look at members of the component it belongs to.
class Mortal {
 public:
  Mortal(const Mortal&) = delete;
  Mortal& operator=(const Mortal&) = delete;

  /// True from the moment its *destroyed* step begins.
  bool IsObjectDestroyed() const { return generations_[slot_] != generation_; }

  /// What messages call it, like "Popup/Close (Button)".
  virtual std::string Describe() const = 0;

 protected:
  Mortal();
  virtual ~Mortal();

  /// From now on every reference answers none.
  void EndReferences();

  bool IsKept() const { return keepers_ > 0; }
  virtual void OnFirstKept() {}
  virtual void OnLastReleased() {}

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Keeper;

  /// The living generation of every slot; slot 0 belongs to nobody.
  static std::vector<std::uint32_t> generations_;

  std::uint32_t slot_;
  std::uint32_t generation_;
  std::uint32_t keepers_ = 0;
};

/// Thrown when a reference that answers none is followed.
class NullReference : public std::logic_error {
 public:
  explicit NullReference(std::string_view what) : std::logic_error("followed a reference to no " + std::string(what)) {}
};

/// A reference to something mortal: it can be kept anywhere and for as long as one likes, and answers none once the
/// other is destroyed. `T` may also be an interface that components implement.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* thing) : thing_(thing) {
    if (!thing) return;
    const Mortal* mortal;
    if constexpr (std::is_convertible_v<T*, const Mortal*>) {
      mortal = thing;
    } else {
      mortal = dynamic_cast<const Mortal*>(thing);
    }
    slot_ = mortal->slot_;
    generation_ = mortal->generation_;
  }
  Ref(T& thing) : Ref(&thing) {}
  template <class U>
    requires(!std::is_same_v<T, U> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : thing_(other.thing_), slot_(other.slot_), generation_(other.generation_) {}

  /// What it refers to, or none. The pointer is good until the end of the call that asked for it.
  T* Get() const { return Mortal::generations_[slot_] == generation_ ? thing_ : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* thing = Get()) return *thing;
    throw NullReference(TypeName());
  }

  /// Dead references still differ from each other, so that they can be found in lists and taken off.
  friend bool operator==(const Ref& a, const Ref& b) { return a.slot_ == b.slot_ && a.generation_ == b.generation_; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }
  std::size_t Hash() const { return std::hash<std::uint64_t>()(std::uint64_t(generation_) << 32 | slot_); }

 private:
  template <class U>
  friend class Ref;

  static constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    return name.substr(0, name.find_first_of(";]"));
  }

  T* thing_ = nullptr;
  std::uint32_t slot_ = 0;
  std::uint32_t generation_ = 0;
};

/// Keeps the memory of something mortal, not its life.
template <class T>
class Keeper {
 public:
  Keeper() = default;
  explicit Keeper(T* thing) : thing_(thing) {
    Mortal* mortal = thing_;
    if (mortal && mortal->keepers_++ == 0) mortal->OnFirstKept();
  }
  Keeper(const Keeper& other) : Keeper(other.thing_) {}
  Keeper(Keeper&& other) noexcept : thing_(std::exchange(other.thing_, nullptr)) {}
  Keeper& operator=(Keeper other) noexcept {
    std::swap(thing_, other.thing_);
    return *this;
  }
  ~Keeper() {
    Mortal* mortal = thing_;
    if (mortal && --mortal->keepers_ == 0) mortal->OnLastReleased();
  }

  T* Get() const { return thing_; }

 private:
  T* thing_ = nullptr;
};

}  // namespace quillon

template <class T>
struct std::hash<quillon::Ref<T>> {
  std::size_t operator()(const quillon::Ref<T>& ref) const { return ref.Hash(); }
};
