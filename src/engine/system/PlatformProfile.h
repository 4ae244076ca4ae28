#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace quillon {

class Files;

/// The kinds of device the game tells apart.
enum class Platform : std::uint8_t { Android, Ios, Editor, Other };

/// How much the device can draw.
enum class QualityLevel : std::uint8_t { Low, Medium, High };

/// What the game knows of the device it runs on. All of it can be set, on the command line or by a test; on a desktop
/// the game takes itself for an Android phone.
struct PlatformProfile {
  quillon::Platform Platform = quillon::Platform::Android;
  bool IsDeveloperBuild = false;
  bool IsNetworkReachable = true;
  quillon::QualityLevel QualityLevel = quillon::QualityLevel::High;

  std::string AppId = "com.quillon.game";
  std::string AppVersion = QUILLON_VERSION;

  /// Made once for each install; see `LoadDeviceIds`.
  std::string DeviceId;
  std::string AdvertisingId;

  std::string DeviceModel = "Desktop computer";
  std::string DeviceType = "Desktop";
  std::string OperatingSystem;
  std::string SystemLanguage = "English";
  std::string Locale = "en";  ///< of the texts that the player reads first
  char DecimalPoint = '.';

  /// The link that started the game, if one did.
  std::string LaunchLink;

  /// Shows a web page or begins a mail, outside the game.
  void OpenUrl(const std::string& url);
  void CopyToClipboard(const std::string& text);
  /// What was copied last, here or elsewhere.
  std::string TextOfClipboard() const;

  /// What was asked for so far, and who carries it out: the window, or nobody without one.
  std::vector<std::string> OpenedUrls;
  std::string Clipboard;
  std::function<void(const std::string& url)> UrlOpener;
  std::function<void(const std::string& text)> ClipboardWriter;
  std::function<std::string()> ClipboardReader;

  /// A profile filled with what this machine says of itself.
  static PlatformProfile OfThisMachine();
  /// Reads what identifies the device from its file in the data folder, or makes it up at the first start. The file
  /// stands beside the preferences, so that it outlives a wipe of them.
  void LoadDeviceIds(const Files& files);
};

}  // namespace quillon
