#include "engine/system/PlatformProfile.h"

#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <optional>
#include <random>
#include <sstream>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

constexpr std::string_view DeviceFile = "device.txt";

bool IsId(std::string_view text) {
  return text.size() == 36 && text.find_first_not_of("0123456789abcdef-") == text.npos;
}

}  // namespace

void PlatformProfile::OpenUrl(const std::string& url) {
  OpenedUrls.push_back(url);
  bool isSafe = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
  if (!isSafe) {
    Log::Warning("Not a web page or a mail address: ", url);
  } else if (UrlOpener) {
    UrlOpener(url);
  }
}

void PlatformProfile::CopyToClipboard(const std::string& text) {
  Clipboard = text;
  if (ClipboardWriter) ClipboardWriter(text);
}

std::string PlatformProfile::TextOfClipboard() const { return ClipboardReader ? ClipboardReader() : Clipboard; }

/// The language of a locale like "ko_KR.UTF-8"; empty when none is set. Some have three letters: "kok" isn't Korean.
static std::string MachineLanguage() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (value && *value) return std::string(value, std::strcspn(value, "_.@"));
  }
  return {};
}

PlatformProfile PlatformProfile::OfThisMachine() {
  PlatformProfile profile;
  utsname system;
  if (uname(&system) == 0) profile.OperatingSystem = std::string(system.sysname) + " " + system.release;
  const std::string locale = MachineLanguage();
  for (const auto& [known, language] : {std::pair("ko", "Korean"), {"ja", "Japanese"}}) {
    if (locale == known) profile.Locale = known, profile.SystemLanguage = language;
  }
  return profile;
}

void PlatformProfile::LoadDeviceIds(const Files& files) {
  const std::optional<std::string> text = files.Read(DeviceFile);
  std::istringstream(text.value_or("")) >> DeviceId >> AdvertisingId;
  if (IsId(DeviceId) && IsId(AdvertisingId)) return;

  std::error_code failure;
  const bool isThere = std::filesystem::exists(files.DataFolder() / DeviceFile, failure) || failure;
  if (text && !text->empty()) {
    Log::Warning(DeviceFile, " in the data folder is damaged; this device gets new identifiers.");
  } else if (!text && isThere) {
    Log::Warning("Until ", DeviceFile, " can be read again, each start is taken for another device.");
  }
  // Not the game's own source: a run with a chosen seed is still a device of its own.
  std::random_device chance;
  Random random(std::uint64_t(chance()) << 32 | chance());
  DeviceId = random.Guid();
  AdvertisingId = random.Guid();
  // One that can't be read may well be sound, as after a start by another user.
  if (text || !isThere) files.Write(DeviceFile, DeviceId + "\n" + AdvertisingId + "\n");
}

}  // namespace quillon
