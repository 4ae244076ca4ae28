/*
 * Answers questions about the device, compares versions, offers small helpers for texts and
 * images, and runs delayed calls for components. CallLater puts a call on the shared delayedCalls
 * list and starts Carry, a coroutine that waits and then runs it. Being on that list is what keeps
 * a call alive: IsWaiting looks there, and CallOff cancels by removing the entry.
 */
#include "framework/utils/UtilsGeneral.h"

#include <algorithm>
#include <charconv>
#include <memory>

#include "engine/Run.h"
#include "engine/core/Boundary.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "framework/encoding/UtilsEncoding.h"

namespace quillon {

static bool IsDevice(Platform platform) { return Run::Current().Platform().Platform == platform; }
static bool IsTier(QualityLevel level) { return Run::Current().Platform().QualityLevel == level; }

bool UtilsGeneral::IsDeviceAndroid() { return IsDevice(Platform::Android); }
bool UtilsGeneral::IsDeviceIOS() { return IsDevice(Platform::Ios); }
bool UtilsGeneral::IsDeviceEditor() { return IsDevice(Platform::Editor); }

std::string_view UtilsGeneral::GetPlatformName() {
  if (IsDeviceAndroid()) return PlatformAndroid;
  if (IsDeviceIOS()) return PlatformIOS;
  return IsDeviceEditor() ? PlatformEditor : PlatformOther;
}

bool UtilsGeneral::IsLowGraphicsTier() { return IsTier(QualityLevel::Low); }
bool UtilsGeneral::IsMediumGraphicsTier() { return IsTier(QualityLevel::Medium); }
bool UtilsGeneral::IsHighGraphicsTier() { return IsTier(QualityLevel::High); }

/// Two to four numbers, the first of them the weightiest.
static std::vector<int> ReadVersion(std::string_view text) {
  std::vector<int> parts;
  const char *at = text.data(), *end = at + text.size();
  while (parts.size() < 4) {
    const auto [stop, error] = std::from_chars(at, end, parts.emplace_back());
    // "-0" is read as 0, so the sign itself is checked too. A number has been read by then, so
    // `at` isn't at the end.
    if (error != std::errc() || parts.back() < 0 || *at == '-') break;
    // The only way to succeed is to end right after a number: "1.2" passes, while "1", "1.2." and
    // a fifth number throw.
    if (stop == end && parts.size() >= 2) return parts;
    if (stop == end || *stop != '.') break;
    at = stop + 1;
  }
  throw FormatError(JoinText("\"", text.substr(0, 50), "\" is no version"));
}

static int Compare(std::string_view versionA, std::string_view versionB) {
  // Vectors compare number by number, so 1.10 is above 1.9. If one is the start of the other, the
  // shorter is less: 1.2 is below 1.2.0.
  const auto order = ReadVersion(versionA) <=> ReadVersion(versionB);
  return order < 0 ? -1 : order > 0;
}

int UtilsGeneral::CompareAppVersions(std::string_view version, std::string_view versionSecond) {
  return IsBlank(version) ? -1 : Compare(version, versionSecond);
}

int UtilsGeneral::CompareVersions(std::string_view versionA, std::string_view versionB) {
  // Two empty texts also give -1. A text of blanks isn't empty and makes ReadVersion throw.
  if (versionA.empty()) return -1;
  return versionB.empty() ? 1 : Compare(versionA, versionB);
}

std::string UtilsGeneral::CreateMD5(std::string_view input) { return UtilsEncoding::CreateMD5(input); }
std::string UtilsGeneral::Base64Encode(std::string_view plainText) { return UtilsEncoding::Base64Encode(plainText); }

std::vector<std::string> UtilsGeneral::SplitCamelCase(std::string_view source) {
  // Starts with one empty word, so back() is valid and a leading capital opens no second one.
  // "PlayerName" gives "Player" and "Name", "HTMLPage" gives "H", "T", "M", "L" and "Page"; an
  // empty source gives one empty word.
  std::vector<std::string> words(1);
  for (const char letter : source) {
    if (letter >= 'A' && letter <= 'Z' && !words.back().empty()) words.emplace_back();
    words.back() += letter;
  }
  return words;
}

void UtilsGeneral::ChangeAlphaOver255(Image& image, float alpha) {
  image.SetColor(image.GetColor().WithAlpha(alpha / 255));
}

// Delayed calls.

namespace {

struct DelayedCall {
  Ref<Component> Owner;
  // Only a view, so the text passed to CallLater must outlive the call; a literal does.
  std::string_view Method;
  std::function<void()> Call;
  float RepeatRate;
};
// Shared with Carry, so a call that is taken off the list while it runs isn't destroyed under
// itself.
ClassState<std::vector<std::shared_ptr<DelayedCall>>> delayedCalls;

bool IsListed(const std::shared_ptr<DelayedCall>& call) { return std::ranges::count(*delayedCalls, call) > 0; }

/// Whoever takes the call off the list calls it off.
Task<> Carry(std::shared_ptr<DelayedCall> call, float time) {
  co_await Seconds(time);
  while (call->Owner && IsListed(call)) {
    // A single call leaves the list before it runs, so IsWaiting is already false inside it, and a
    // new CallLater from there stands on its own.
    if (call->RepeatRate <= 0) std::erase(*delayedCalls, call);
    Boundary([&] { return call->Owner->Describe(); }, call->Call);
    co_await Seconds(call->RepeatRate);
  }
  // Still needed for a repeating call whose owner is gone; otherwise it would stay listed.
  std::erase(*delayedCalls, call);
}

}  // namespace

void UtilsGeneral::CallLater(Component& component, std::string_view method, std::function<void()> call, float time,
                             float repeatRate) {
  delayedCalls->push_back(std::make_shared<DelayedCall>(&component, method, std::move(call), repeatRate));
  // Carry takes its pointer by value, as a reference into the vector could dangle after the first
  // wait.
  Carry(delayedCalls->back(), time);
}

bool UtilsGeneral::IsWaiting(const Component& component, std::string_view method) {
  return std::ranges::any_of(*delayedCalls, [&](const std::shared_ptr<DelayedCall>& call) {
    return call->Owner.Get() == &component && call->Method == method;
  });
}

void UtilsGeneral::CallOff(const Component& component, std::string_view method) {
  // Removes all calls of this owner and method at once; each Carry notices when its current wait
  // ends.
  std::erase_if(*delayedCalls, [&](const std::shared_ptr<DelayedCall>& call) {
    return call->Owner.Get() == &component && call->Method == method;
  });
}

static Task<> RestartSoon() {
  co_await Seconds(1);
  Run::Current().Restart();
}

void UtilsGeneral::RestartAndroid() {
  if (IsDeviceAndroid()) RestartSoon();
}

}  // namespace quillon
