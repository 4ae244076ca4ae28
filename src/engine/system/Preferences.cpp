/*
 * Keeps small values in a map and notes in changed_ and isWiped_ what the ValueStore hasn't been
 * told yet. Set and the deletes touch only memory; HandOver gives the store the difference, and
 * EndFrame or WriteNow then has it written. Without a store the values last no longer than the
 * object.
 */
#include "engine/system/Preferences.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Workers.h"
#include "engine/system/storage/ValueStore.h"

namespace quillon {

Preferences::Preferences() = default;
Preferences::~Preferences() = default;

Preferences::Preferences(std::filesystem::path file, Workers* workers) : workers_(workers) {
  try {
    store_ = std::make_shared<ValueStore>(file);
    values_ = store_->Wanted();
    // If the store has a refuge, the first EndFrame writes even though nobody called Flush.
    wantsWrite_ = store_->HasRefuge();
  } catch (const std::exception& error) {
    // This run doesn't know the player whom the file may hold, so it must never write over him.
    fault_ = JoinText(file.string(), ": ", error.what());
    Log::Warning("The preferences can't be read, and this run will not be remembered. ", fault_);
  }
}

void Preferences::Set(std::string_view key, Value value) {
  auto found = values_.find(key);
  if (found == values_.end()) {
    values_.emplace(key, std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    return;
  }
  // Looked up first, since emplace may build a string even for a key that is already there.
  if (changed_.find(key) == changed_.end()) changed_.emplace(key);
}

void Preferences::DeleteKey(std::string_view key) {
  auto found = values_.find(key);
  if (found == values_.end()) return;
  changed_.emplace(key);
  values_.erase(found);
}

void Preferences::DeleteAll() {
  values_.clear();
  // The wipe covers all earlier changes; keys set afterwards are collected anew and reach the
  // store together with it.
  changed_.clear();
  isWiped_ = true;
}

void Preferences::Flush() {
  ++flushCount_;
  wantsWrite_ = true;
}

void Preferences::HandOver() {
  wantsWrite_ = false;
  ValueStore::Changes changes;
  for (const std::string& key : std::exchange(changed_, {})) {
    auto found = values_.find(key);
    // A changed key that is no longer in values_ goes over as nullopt, which stands for its
    // deletion.
    changes.emplace(key, found == values_.end() ? std::nullopt : std::optional(found->second));
  }
  const bool isWiped = std::exchange(isWiped_, false);
  if (store_) store_->Add(changes, isWiped);
}

void Preferences::EndFrame() {
  if (!wantsWrite_) return;
  HandOver();
  if (!store_) return;
  // The job shares ownership of the store, so it can still run when these Preferences are gone.
  auto write = [store = store_] {
    const bool isWritten = store->Write();
    store->KeepCopy(ValueStore::LongestCopyAge);
    return isWritten;
  };
  // In a line of their own, so that a slow disk holds up no more than one worker.
  workers_ ? workers_->RunInLine(store_.get(), write, [](std::future<bool>) {}) : void(write());
}

bool Preferences::WriteNow() {
  HandOver();
  // In memory alone nothing can fail; after a failed read fault_ makes this false.
  if (!store_) return fault_.empty();
  const bool isWritten = store_->WriteSafely();
  auto copy = [store = store_] { store->KeepCopy(); };
  if (isWritten) workers_ ? workers_->RunInLine(store_.get(), copy, [](std::future<void>) {}) : copy();
  return isWritten;
}

bool Preferences::KeepForNextStart() { return WriteNow() || (store_ && store_->WaitsBesideFile()); }

bool Preferences::HasGaps() const { return store_ && store_->HasGaps(); }
bool Preferences::IsStuck() const { return store_ && store_->IsStuck(); }

}  // namespace quillon
