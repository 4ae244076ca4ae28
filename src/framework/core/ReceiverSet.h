#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

namespace quillon {

class ReceiverSet;

/// One event type of one receiver: its place among the receivers of that type.
class EventMembership {
 public:
  EventMembership(const EventMembership&) = delete;
  EventMembership& operator=(const EventMembership&) = delete;

 protected:
  EventMembership() = default;
  ~EventMembership() = default;

 private:
  friend class ReceiverSet;
  friend class IEventReceiverBase;

  virtual ReceiverSet& Receivers() = 0;

  EventMembership* next_ = nullptr;  ///< of the same receiver
  std::int32_t slot_ = -1;           ///< none while it is not registered
};

/// The receivers of one event type. They are called in the order of their slots; a new one takes the slot that was
/// freed last, or else the one behind all that were ever used. Once the set is empty it starts again with the first.
///
/// A raise walks a compact copy of the slots. It is made anew whenever the set has changed, also in the middle of a
/// raise, which then goes on at the same position of the new copy.
class ReceiverSet {
 public:
  void Add(EventMembership& receiver);
  void Remove(EventMembership& receiver);
  void Clear();

  std::size_t Count() const { return count_; }
  EventMembership& At(std::size_t position) {
    if (hasChanged_) CopySlots();
    return *copy_[position];
  }

  /// Whoever is left from an earlier run of the game hears nothing of this one.
  ReceiverSet& OfThisRun();

 private:
  void CopySlots();

  std::vector<EventMembership*> slots_;  ///< none for a free one
  std::vector<std::int32_t> free_;       ///< the one freed last at the end
  std::vector<EventMembership*> copy_;   ///< grows with registrations, so that raising allocates nothing
  std::size_t count_ = 0;
  std::uint32_t run_ = 0;
  bool hasChanged_ = false;
};

}  // namespace quillon
