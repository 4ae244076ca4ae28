#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class MorvelProgressBar;
class WarningText;
struct DownloadProgress;

/// What is missing, and who asks for it.
struct DownloadRequest {
  bool IsSplash = false;         ///< the game can't start without it
  bool IsForce = false;          ///< it can't be closed
  bool Visit = false;            ///< a person whom the player wants to visit
  std::int32_t LoadedLevel = 0;  ///< the episode whose person is wanted
  bool IsFeature = false;        ///< the urgent requests of the features, and no person
};

/// Asks the player to fetch what is missing. At home it downloads a person itself, shows how far that is, and leads on
/// to her. During the start it only has the downloader try again.
class DownloadPopup : public BasePopup {
 public:
  Ref<quillon::WarningText> WarningText;
  Ref<Object> ScreenBlocker;
  Ref<Image> ExclamationImage;
  Ref<Image> ProgressBackground;
  Ref<Text> TitleText;
  Ref<Text> ProgressText;
  Ref<Text> DownloadText;
  Ref<Object> ProgressRoot;
  Ref<Object> ContinueRoot;
  Ref<Object> ContinueButton;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Object> NewCharsBackground;
  Ref<Object> NotifyRoot;
  using Members =
      Fields<BasePopup::Members, Field<&DownloadPopup::WarningText>, Field<&DownloadPopup::ScreenBlocker>,
             Field<&DownloadPopup::ExclamationImage>, Field<&DownloadPopup::ProgressBackground>,
             Field<&DownloadPopup::TitleText>, Field<&DownloadPopup::ProgressText>, Field<&DownloadPopup::DownloadText>,
             Field<&DownloadPopup::ProgressRoot>, Field<&DownloadPopup::ContinueRoot>,
             Field<&DownloadPopup::ContinueButton>, Field<&DownloadPopup::ProgressBar>,
             Field<&DownloadPopup::NewCharsBackground>, Field<&DownloadPopup::NotifyRoot>>;

  std::string GetName() const override { return "download"; }
  void Initialize(const DownloadRequest& request);
  void SetUpSample() override { Initialize({.LoadedLevel = 2}); }

  void DownloadClick();
  using Actions = Methods<BasePopup::Actions, Method<&DownloadPopup::DownloadClick>>;

  void OnDestroyed() override;

 private:
  bool HoldsUpTheStart() const { return request_.IsForce && request_.IsSplash; }
  std::vector<std::string> GetDownloadBundles() const;
  void ShowProgress(const DownloadProgress& report);
  void OnCached(std::int32_t charLevel);
  void OfferAnotherTry();
  void ThrowWarning();

  DownloadRequest request_;
};

extern template const ComponentType& ComponentType::Of<DownloadPopup>();

}  // namespace quillon
