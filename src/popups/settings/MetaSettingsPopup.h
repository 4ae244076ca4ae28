#pragma once
#include <string>
#include <vector>

#include "engine/core/ClassState.h"
#include "popups/settings/SettingsPopup.h"

namespace quillon {

class PopupManager;

/// The settings of home. Beside the switches they lead to the support, by a mail that the player's own program sends.
class MetaSettingsPopup : public SettingsPopup {
 public:
  /// The version, as mails tell it.
  static inline ClassState<std::string> BuildNumber;

  Ref<Object> RestorePurchasesButton, SupportButton;
  /// No layout fills the last two.
  std::vector<Ref<Image>> SettingsButtonBgList, SettingsButtonInnerList, SettingsButtonBorderList;
  Ref<Image> HapticIcon, MusicIcon, SfxIcon;
  using Members = Fields<SettingsPopup::Members, Field<&MetaSettingsPopup::RestorePurchasesButton>,
                         Field<&MetaSettingsPopup::SupportButton>, Field<&MetaSettingsPopup::SettingsButtonBgList>,
                         Field<&MetaSettingsPopup::SettingsButtonInnerList>,
                         Field<&MetaSettingsPopup::SettingsButtonBorderList>, Field<&MetaSettingsPopup::HapticIcon>,
                         Field<&MetaSettingsPopup::MusicIcon>, Field<&MetaSettingsPopup::SfxIcon>>;

  std::string GetName() const override { return "meta_settings"; }
  /// With his profile, for a player who has reached the ranks.
  static void Open(PopupManager& popups);

  void ClickActionRestorePurchase();
  void SupportClick();
  /// Every tenth tap begins a mail with all that the game has saved, for when the support asks for it.
  void OnTitleClick();
  using Actions = Methods<SettingsPopup::Actions, Method<&MetaSettingsPopup::ClickActionRestorePurchase>,
                          Method<&MetaSettingsPopup::SupportClick>, Method<&MetaSettingsPopup::OnTitleClick>>;

  static void SendMail(const std::string& bodyText);
  static std::string MyEscapeURL(std::string_view text);

  void OnCreated() override;
  void OnStarted() override;

 private:
  static void PrintForTesters();

  std::int32_t pressedCount_ = 0;
};

/// The same with the player's picture, which leads to his profile.
class MetaSettingsWithProfilePopup : public MetaSettingsPopup {
 public:
  Ref<Image> AvatarImage;
  using Members = Fields<MetaSettingsPopup::Members, Field<&MetaSettingsWithProfilePopup::AvatarImage>>;

  void ProfileClick();
  using Actions = Methods<MetaSettingsPopup::Actions, Method<&MetaSettingsWithProfilePopup::ProfileClick>>;

  void OnCreated() override;

 private:
  void SetAvatarImage();
};

}  // namespace quillon
