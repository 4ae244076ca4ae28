#pragma once
#include "framework/core/ReceiverSet.h"

/// The one channel through which the parts of the game talk to each other. An event is a plain record, nested in a
/// holder like `CoreEvents`. Whoever raises it never learns who hears it:
///
///     EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
///
/// A class names each event it hears once, as a base, and is registered for those of its own bases too:
///
///     class PagePager : public MorvelSubscriber, public IEventReceiver<CoreEvents::LockScroll> {
///       void OnEvent(CoreEvents::LockScroll e) override;
///
/// Every receiver gets its own copy, at once, inside the raise, on the main thread. A handler that fails ends the
/// raise, and the failure reaches whoever raised. Lists and callbacks inside a record are shared pointers: all copies
/// mean the same one.
namespace quillon {

/// The bus of one event type; `EventBus<>` stands for all of them.
template <class T = void>
class EventBus;
class IEvent;

/// Anything that can be registered. Components get there through `MorvelSubscriber`; other objects register themselves
/// with `EventBus<>::Register`.
class IEventReceiverBase {
 public:
  virtual ~IEventReceiverBase() = default;

 private:
  template <class T>
  friend class IEventReceiver;
  template <class T>
  friend class EventBus;

  void Declare(EventMembership& membership) {
    membership.next_ = memberships_;
    memberships_ = &membership;
  }
  void Register() {
    for (EventMembership* one = memberships_; one; one = one->next_) one->Receivers().Add(*one);
  }
  void UnRegister() {
    for (EventMembership* one = memberships_; one; one = one->next_) one->Receivers().Remove(*one);
  }

  EventMembership* memberships_ = nullptr;
};

/// The base of a class for each event type that it hears.
template <class T>
class IEventReceiver : public EventMembership, public virtual IEventReceiverBase {
 public:
  virtual void OnEvent(T e) = 0;

 protected:
  IEventReceiver() { Declare(*this); }
  ~IEventReceiver() override;

 private:
  friend class EventBus<T>;
  ReceiverSet& Receivers() final;
};

/// The way of one kind of event, from whoever raises it to all who hear it.
template <class T>
class EventBus {
 public:
  static void Register(IEventReceiver<T>& receiver) { Receivers().Add(receiver); }  ///< nothing in this game calls it
  static void UnRegister(IEventReceiver<T>& receiver) { Receivers().Remove(receiver); }

  /// Calls the receivers in their order. One that comes or goes meanwhile counts at once: who is called is decided
  /// anew before every call, by the position that the raise has reached.
  static void Raise(const T& e) {
    ReceiverSet& receivers = Receivers();
    for (std::size_t i = 0; i < receivers.Count(); ++i) {
      static_cast<IEventReceiver<T>&>(receivers.At(i)).OnEvent(e);
    }
  }
  /// Throws for an event of another type. Comes with IEvent.h. Nothing in this game calls it.
  static void RaiseAsInterface(const IEvent& e);

  /// Nobody hears it any more, until he registers anew.
  static void Clear() { Receivers().Clear(); }

 private:
  friend class IEventReceiver<T>;
  static ReceiverSet& Receivers() {
    // Never freed: objects that die with the program still leave it.
    static ReceiverSet& receivers = *new ReceiverSet;
    return receivers.OfThisRun();
  }
};

template <>
class EventBus<void> {
 public:
  /// For every event type of the receiver's class and of its bases. Asking twice is harmless.
  static void Register(IEventReceiverBase& receiver) { receiver.Register(); }
  static void UnRegister(IEventReceiverBase& receiver) { receiver.UnRegister(); }

  /// On the bus of whatever type the event has. Nothing in this game calls it.
  static void Raise(const IEvent& e);
};

/// Nobody calls what is gone, even if it forgot to leave.
template <class T>
IEventReceiver<T>::~IEventReceiver() {
  EventBus<T>::UnRegister(*this);
}

template <class T>
ReceiverSet& IEventReceiver<T>::Receivers() {
  return EventBus<T>::Receivers();
}

}  // namespace quillon
