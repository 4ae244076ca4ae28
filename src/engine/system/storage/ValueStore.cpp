#include "engine/system/storage/ValueStore.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

/// How often the values have waited beside their file; of two files the one with more is newer.
constexpr std::string_view TurnKey = "preferences_turn";

/// Is there once some of them were lost.
constexpr std::string_view GapsKey = "preferences_gaps";

int TurnOf(const ValueStore::Values& values) {
  const auto turn = values.find(TurnKey);
  const int* number = turn == values.end() ? nullptr : std::get_if<int>(&turn->second);
  return number ? *number : 0;
}

/// Gives a file and its log another name, and returns that name. Ten names go round, of which the next is always free.
std::filesystem::path PutAside(const std::filesystem::path& file, std::string_view reason) {
  auto name = [&](int number) { return std::filesystem::path(JoinText(file.string(), ".", reason, "-", number)); };
  int number = 1;
  while (number < 10 && std::filesystem::exists(name(number))) ++number;
  for (const int used : {number, number % 10 + 1}) ValueTable(name(used)).Remove();
  ValueTable(file).MoveTo(name(number));
  return name(number);
}

/// Waits until the disk has a file. False if it doesn't take it.
bool BringToDisk(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  const bool isThere = file >= 0 && fdatasync(file) == 0;
  if (file >= 0) close(file);
  return isThere;
}

/// In a new file. One that has that name already stays until the new one is whole.
void WriteWhole(const std::filesystem::path& file, const ValueStore::Values& values) {
  const std::filesystem::path fresh = file.string() + ".new";
  ValueTable table(fresh);
  table.SetPatience(0);  // to wait for the disk once, at the end, is enough
  try {
    table.Remove();
    table.Open();
    table.WriteChanges({}, values);
    if (!table.Sync()) throw StoreError::NoRoom();
    table.Close();
    if (!BringToDisk(fresh)) throw StoreError::NoRoom();
    table.MoveTo(file);
  } catch (...) {
    table.Close();
    table.Remove();
    throw;
  }
}

}  // namespace

ValueStore::FileMarks ValueStore::FileMarks::Of(const std::filesystem::path& file) {
  struct stat facts;
  if (stat(file.c_str(), &facts) != 0) return {};
  return {facts.st_ino, facts.st_size, facts.st_mtim.tv_sec, facts.st_mtim.tv_nsec};
}

ValueStore::Marks ValueStore::MarksNow() const {
  return {FileMarks::Of(file_), FileMarks::Of(log_), FileMarks::Of(file_.string() + "-shm").Number};
}

// The start and the end.

ValueStore::ValueStore(std::filesystem::path file)
    : file_(std::move(file)),
      log_(file_.string() + "-wal"),
      refuge_(file_.string() + ".unsaved"),
      copy_(file_.string() + ".copy"),
      table_(file_),
      reserve_(file_.string() + ".reserve") {
  if (!isPatient_) table_.SetPatience(0);
  ReadSoundPart();
  wanted_ = stored_;
  ReadRefuge();
  hasGaps_ |= wanted_.contains(GapsKey);
  if (wanted_.empty() && !isDamaged_) ValueTable(copy_).Remove();  // of another player, whose file was removed
  if (isDamaged_ && !Replace() && stored_.empty())
    throw std::runtime_error("it is damaged, and no new one can be written");
  reserve_.Keep();
}

ValueStore::~ValueStore() {
  table_.Close();
  reserve_.Keep();
}

void ValueStore::ReadSoundPart() {
  try {
    ReadFile();
  } catch (const StoreError& damage) {
    if (!damage.IsDamage()) throw;
    table_.Abandon();
    if (HasForeignLog()) {
      const std::filesystem::path aside = PutAside(log_, "unreadable");
      Log::Warning(log_.string(), " is no part of the preferences beside it (", damage.what(), "). It is kept as ",
                   aside.filename().string(), ", and the game starts without it.");
      ReadSoundPart();
    } else {
      isDamaged_ = true;
      stored_ = ReadRest(damage);
      left_ = MarksNow();
    }
  }
}

/// A killed run leaves its log, which is no part of a backup that somebody has put in the place of the file since.
bool ValueStore::HasForeignLog() {
  try {
    return ValueTable(log_).IsThere() && !table_.ReadWithoutLog().empty();
  } catch (const StoreError&) {
    return false;
  }
}

/// Values of two times aren't mixed: a gift would be given twice, or what was paid for would be lost.
ValueStore::Values ValueStore::ReadRest(const StoreError& damage) {
  const auto read = [](const auto& reading) {
    try {
      return reading();
    } catch (const StoreError&) {
      return Values();
    }
  };
  const Values copy = read([this] { return ValueTable(copy_).ReadDisk(); });
  Values rest = read([this] { return table_.ReadRest(); });
  const bool isWhole = ValueTable::Complete(rest, copy);
  hasGaps_ = !isWhole && copy.empty();
  if (hasGaps_ && !rest.empty()) rest[std::string(GapsKey)] = 1;
  Log::Warning("The preferences in ", file_.string(), " are damaged (", damage.what(), "). ",
               isWhole         ? "All of them were saved, with the help of their copy."
               : !copy.empty() ? "The game goes on with their copy."
                               : JoinText("There is no copy, and ", rest.size(), " of them can still be read."));
  return isWhole || hasGaps_ ? rest : copy;
}

void ValueStore::ReadFile() {
  // Whoever wants to begin anew removes the file. One that is empty was emptied by a failure of power or of the disk.
  if (std::filesystem::exists(file_) && !table_.IsThere() && ValueTable(copy_).IsThere())
    throw StoreError::Damage("it is empty");
  try {
    WithRoom([this] { Open(); });
    stored_ = table_.Read();
  } catch (const StoreError& error) {
    if (error.IsDamage()) throw;
    // Another program holds the file, or the disk is full. Neither keeps anybody from reading.
    std::optional<Values> found = ReadDisk(left_);
    if (!found) throw;
    stored_ = *std::move(found);
    WarnOnce(error);
  }
}

void ValueStore::Open() {
  table_.Open();
  left_ = MarksNow();
}

void ValueStore::ReadRefuge() {
  ValueTable refuge(refuge_);
  hasRefuge_ = refuge.IsThere();
  try {
    // Somebody who copies files may bring back one that has had its time.
    if (Values saved = refuge.ReadDisk(); TurnOf(saved) > TurnOf(stored_)) wanted_ = std::move(saved);
  } catch (const StoreError& error) {
    Log::Warning("Can't read ", refuge_.string(), " (", error.what(), ").");
  }
}

// The question: would the next start find what was written?

bool ValueStore::IsKept() {
  Marks now = MarksNow();
  // What the open table knows of its log holds only as long as nobody else touches that log.
  if (!now.AreOfSameFiles(left_) || now.Log != left_.Log) table_.Abandon();
  const bool isKept = (table_.IsOpen() ? ReadAnew() : ReadDisk(now)) == stored_;
  isKept ? void(left_ = now) : table_.Abandon();
  return isKept;
}

std::optional<ValueStore::Values> ValueStore::ReadAnew() {
  try {
    return table_.ReadAnew();
  } catch (const StoreError&) {
    return {};
  }
}

/// None if it can't be read, or if others don't stop writing it.
std::optional<ValueStore::Values> ValueStore::ReadDisk(Marks& marks) {
  table_.Abandon();
  for (int tries = 20; tries > 0; --tries) {
    marks = MarksNow();
    std::optional<Values> found;
    try {
      found = table_.ReadDisk();
    } catch (const StoreError&) {
    }
    if (MarksNow() == marks) return found;
  }
  return {};
}

// Writing.

ValueStore::Values ValueStore::Wanted() {
  std::lock_guard lock(wantedLock_);
  return wanted_;
}

void ValueStore::Add(const Changes& changes, bool isWipe) {
  std::lock_guard lock(wantedLock_);
  if (isWipe) std::erase_if(wanted_, [](const auto& value) { return value.first != TurnKey; });
  for (const auto& [key, value] : changes) {
    if (value) wanted_.insert_or_assign(key, *value);
    if (!value) wanted_.erase(key);
  }
  if (isWipe) wantsNewFile_ = true;
}

bool ValueStore::Write() {
  std::lock_guard lock(fileLock_);
  return WriteWithin(ValueTable::ShortPatience);  // a frame has less time than a start or an end
}

bool ValueStore::WriteSafely() {
  std::lock_guard lock(fileLock_);
  for (int tries = 3; tries > 0 && WriteWithin(ValueTable::LongPatience); --tries) {
    table_.Sync();
    if (IsKept()) {
      LeaveRefuge();
      return true;
    }
    wantsNewFile_ = true;
  }
  waitsBesideFile_ = TakeRefuge().has_value();
  return false;
}

bool ValueStore::WriteWithin(int patience) {
  table_.SetPatience(isPatient_ ? patience : 0);
  if (MarksNow() != left_ && !IsKept() && !wantsNewFile_.exchange(true))
    Log::Warning("Somebody has changed or removed ", file_.string(), ". The game writes it anew.");
  return wantsNewFile_ ? Replace() : Update();
}

bool ValueStore::Update() {
  Values wanted = Wanted();
  if (wanted == stored_) return true;
  try {
    WithRoom([&] {
      if (!table_.IsOpen()) Open();
      table_.WriteChanges(stored_, wanted);
    });
  } catch (const StoreError& error) {
    WarnOnce(error);
    return (error.IsDamage() || error.IsReadOnly() || !IsKept()) && Replace();
  }
  const Marks now = MarksNow();
  if (!now.AreOfSameFiles(left_)) return Replace();  // somebody was quicker than the write
  const bool isOnDisk = table_.Sync();
  left_ = MarksNow();
  stored_ = std::move(wanted);
  hasFailed_ = isStuck_ = false;
  isCopyOld_ = true;
  if (hasRefuge_ && isOnDisk) LeaveRefuge();
  return true;
}

/// Wherever the program may end meanwhile, the next start finds all values in one of the two files.
bool ValueStore::Replace() {
  wantsNewFile_ = false;
  table_.Close();
  try {
    if (std::optional<Values> values = TakeRefuge()) {
      // The game's log is no part of a file that somebody has put in the place of the game's.
      if (const Marks now = MarksNow(); now.File != left_.File && now.Log == left_.Log) std::filesystem::remove(log_);
      if (table_.IsThere()) {
        const std::filesystem::path aside = PutAside(file_, isDamaged_ ? "unreadable" : "before-wipe");
        Log::Info(file_.string(), " was written anew. The old one is kept as ", aside.filename().string(), ".");
      }
      table_.Remove();
      ValueTable(refuge_).MoveTo(file_);
      stored_ = *std::move(values);
      left_ = MarksNow();
      hasRefuge_ = hasFailed_ = isStuck_ = isDamaged_ = false;
      isCopyOld_ = true;
      return true;
    }
  } catch (const std::filesystem::filesystem_error& error) {
    Log::Warning(error.what());
  }
  wantsNewFile_ = isStuck_ = true;
  return false;
}

// Another program may hold the file until the game has ended. All values then wait beside it for the next start.

/// What waits there already stays until the newer values are whole. None if they can't be written.
std::optional<ValueStore::Values> ValueStore::TakeRefuge() {
  Values values;
  {
    std::lock_guard lock(wantedLock_);
    wanted_[std::string(TurnKey)] = TurnOf(wanted_) + 1;
    values = wanted_;
  }
  try {
    WithRoom([&] { WriteWhole(refuge_, values); });
    hasRefuge_ = true;
    return values;
  } catch (const std::runtime_error&) {
    return {};
  }
}

void ValueStore::LeaveRefuge() {
  ValueTable(refuge_).Remove();
  hasRefuge_ = false;
}

// A page of the file may be damaged.

void ValueStore::KeepCopy(std::chrono::seconds age) {
  std::lock_guard copyLock(copyLock_);
  const auto now = std::chrono::steady_clock::now();
  if (now - copied_ < age) return;
  Values values;
  {
    std::lock_guard lock(fileLock_);
    if (!std::exchange(isCopyOld_, false)) return;
    values = stored_;
  }
  copied_ = now;
  try {
    WriteWhole(copy_, values);
  } catch (const std::runtime_error& error) {
    Log::Info("Can't copy the preferences (", error.what(), ").");
  }
}

// The disk may be full.

template <class Step>
void ValueStore::WithRoom(const Step& step) {
  for (bool isFirst = true;; isFirst = false) {
    try {
      return step();
    } catch (const StoreError& error) {
      if (!error.IsWantOfRoom()) throw;
      // Once the file itself has what is in its log, the log begins anew.
      if (isFirst && table_.Sync()) continue;
      if (!reserve_.Give()) throw;
      table_.Sync();
    }
  }
}

void ValueStore::WarnOnce(const StoreError& error) {
  isStuck_ = !error.IsHeld();
  if (std::exchange(hasFailed_, true)) return;
  Log::Warning("Can't write the preferences (", error.what(), "). The changes are kept for the next try.");
}

}  // namespace quillon
