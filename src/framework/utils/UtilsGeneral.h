#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/types/CompilerNames.h"

namespace quillon {

class Component;
class Image;

/// Which device the game runs on, versions, and a few conveniences. Nothing in this game asks for the tier of the
/// graphics, for `CreateMD5`, `Base64Encode` or `ChangeAlphaOver255`, or has functions called later.
class UtilsGeneral {
 public:
  static constexpr std::string_view PlatformAndroid = "android";
  static constexpr std::string_view PlatformIOS = "ios";
  static constexpr std::string_view PlatformEditor = "editor";
  static constexpr std::string_view PlatformOther = "other";

  static bool IsDeviceAndroid();
  static bool IsDeviceIOS();
  static bool IsSupportedPlatform() { return IsDeviceIOS() || IsDeviceAndroid(); }
  static bool IsDeviceEditor();
  /// One of the four names above.
  static std::string_view GetPlatformName();

  static bool IsLowGraphicsTier();
  static bool IsMediumGraphicsTier();
  static bool IsHighGraphicsTier();

  /// -1, 0 or 1 as the first version is lower, the same or higher; a missing part is lower than any: "1.2" < "1.2.0".
  /// A blank first version is always lower. Throws a FormatError for what is no version: two to four numbers with dots.
  static int CompareAppVersions(std::string_view version, std::string_view versionSecond);
  /// The same, and an empty second version is lower than anything but an empty first one.
  static int CompareVersions(std::string_view versionA, std::string_view versionB);

  static std::string CreateMD5(std::string_view input);
  static std::string Base64Encode(std::string_view plainText);

  /// "SendMail" gives "Send" and "Mail".
  static std::vector<std::string> SplitCamelCase(std::string_view source);
  /// Sets an opacity from 0 to 255.
  static void ChangeAlphaOver255(Image& image, float alpha);

  // A component's own functions, called after some seconds of game time if it still lives by then:
  //   UtilsGeneral::Invoke<&ChestPopup::Open>(*this, 0.5f);
  template <auto Method>
  static constexpr std::string_view GetMethodName() {
    return MemberName<Method>();
  }
  template <auto Method, class T>
  static void Invoke(T& component, float time) {
    InvokeRepeating<Method>(component, time, 0);
  }
  /// Once more every `repeatRate` seconds, if that is more than 0.
  template <auto Method, class T>
  static void InvokeRepeating(T& component, float time, float repeatRate) {
    CallLater(component, GetMethodName<Method>(), [&component] { (component.*Method)(); }, time, repeatRate);
  }
  template <auto Method>
  static bool IsInvoking(const Component& component) {
    return IsWaiting(component, GetMethodName<Method>());
  }
  template <auto Method>
  static void CancelInvoke(const Component& component) {
    CallOff(component, GetMethodName<Method>());
  }

  /// Starts the game anew in a second of game time, on Android only.
  static void RestartAndroid();

 private:
  static void CallLater(Component& component, std::string_view method, std::function<void()> call, float time,
                        float repeatRate);
  static bool IsWaiting(const Component& component, std::string_view method);
  static void CallOff(const Component& component, std::string_view method);
};

}  // namespace quillon
