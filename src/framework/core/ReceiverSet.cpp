/*
 * Keeps the receivers of an event in slots and gives a raise a copy without gaps. Add and Remove
 * change the slots and mark the copy as old; it is made anew when next read.
 */
#include "framework/core/ReceiverSet.h"

#include <utility>

#include "engine/core/ClassState.h"

namespace quillon {

namespace {
constexpr std::size_t blockSize = 256;
}

void ReceiverSet::Add(EventMembership& receiver) {
  if (receiver.slot_ >= 0) return;
  if (free_.empty()) {
    receiver.slot_ = std::int32_t(slots_.size());
    slots_.push_back(&receiver);
  } else {
    receiver.slot_ = free_.back();
    free_.pop_back();
    slots_[receiver.slot_] = &receiver;
  }
  // The first receiver makes room for 257, the 258th for 514.
  if (++count_ > copy_.size()) copy_.resize(count_ + blockSize);
  hasChanged_ = true;
}

void ReceiverSet::Remove(EventMembership& receiver) {
  if (receiver.slot_ < 0) return;
  std::int32_t slot = std::exchange(receiver.slot_, -1);
  slots_[slot] = nullptr;
  free_.push_back(slot);
  hasChanged_ = true;
  if (--count_ == 0) Clear();
}

ReceiverSet& ReceiverSet::OfThisRun() {
  if (run_ != RunNumber::Current()) {
    run_ = RunNumber::Current();
    Clear();
  }
  return *this;
}

// Entries behind the last receiver keep their old pointers, so a reader has to stay below Count().
void ReceiverSet::CopySlots() {
  hasChanged_ = false;
  std::size_t position = 0;
  for (EventMembership* receiver : slots_) {
    if (receiver) copy_[position++] = receiver;
  }
}

void ReceiverSet::Clear() {
  for (EventMembership* receiver : slots_) {
    // Otherwise a later Remove of this receiver would clear a slot that may belong to another by
    // then.
    if (receiver) receiver->slot_ = -1;
  }
  slots_.clear();
  free_.clear();
  count_ = 0;
}

}  // namespace quillon
