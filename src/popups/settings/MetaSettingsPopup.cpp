/*
 * Runs the settings popup of meta, with or without the player's picture. Open picks the variant by
 * whether he is eligible for the leaderboard. OnCreated stores the version in the static
 * BuildNumber, which SendMail later puts into the subject. The support button and the tenth tap on
 * the title both end in SendMail, which escapes subject and body and hands a mail link to the
 * platform.
 */
#include "popups/settings/MetaSettingsPopup.h"

#include "app/Localizer.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/SupportData.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/GameData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/SDKData.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/core/EnumNames.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsGeneral.h"
#include "popups/CombinedPopupManager.h"
#include "services/SDKController.h"

namespace quillon {

void MetaSettingsPopup::Open(PopupManager& popups) {
  if (PlayedGame().LeaderboardEntity->IsEligible()) {
    popups.Show<MetaSettingsWithProfilePopup>();
  } else {
    popups.Show<MetaSettingsPopup>();
  }
}

void CombinedPopupManager::OpenMetaSettingsPopup() { MetaSettingsPopup::Open(*this); }

// Gives "1.4.0_52 - android" for version 1.4.0 and build 52, or the bare "1.4.0" when the build
// asset isn't found. A device that isn't Android is called ios.
static std::string VersionForSupport() {
  const std::string& version = Run::Current().Platform().AppVersion;
  const auto build = Assets::Find<BuildDataAsset>("QuillonBuild");
  return build ? JoinText(version, "_", build->BuildNumber, " - ", UtilsGeneral::IsDeviceAndroid() ? "android" : "ios")
               : version;
}

void MetaSettingsPopup::OnCreated() {
  SettingsPopup::OnCreated();
  *BuildNumber = VersionForSupport();
  const auto holder = MainAssetHolder::GetPopupAssetHolder();
  // The version is already stored by now, so mails have it even when there are no pictures to set.
  if (!holder) return;
  for (const Ref<Image>& image : SettingsButtonBgList) image->Sprite = holder->SettingsCircleButtonBackground;
  for (const Ref<Image>& image : SettingsButtonInnerList) image->Sprite = holder->SettingsCircleButtonInner;
  for (const Ref<Image>& image : SettingsButtonBorderList) image->Sprite = holder->SettingsCircleButtonBorder;
  HapticIcon->Sprite = holder->SettingsHaptic;
  MusicIcon->Sprite = holder->SettingsMusic;
  SfxIcon->Sprite = holder->SettingsSfx;
}

void MetaSettingsPopup::OnStarted() {
  SettingsPopup::OnStarted();
  // Outside iOS the restore button goes away and the support button moves to x = 0 at its old
  // height.
  if (!UtilsGeneral::IsDeviceIOS()) {
    RestorePurchasesButton->SetActive(false);
    SupportButton->Place().SetAnchoredPosition({0, SupportButton->Place().AnchoredPosition().y});
  }
  PrintForTesters();
}

void MetaSettingsPopup::PrintForTesters() {
  const SDKController* services = SDKController::Instance();
  if (!services || !VeskClient::IsTester()) return;
  LogManager::Log("Quality Level: ", EnumName(Run::Current().Platform().QualityLevel));
  // A missing analytics record skips only the identifiers; the features below are still printed.
  if (services->AnalyticsEntity) {
    const IdentifierEntity& ids = services->AnalyticsEntity->IdentifierEntity;
    LogManager::Log("FCM Token: ", UtilsGeneral::IsDeviceIOS() ? ids.IosFCMToken : ids.AndroidFCMToken);
    LogManager::Log("Device ID: ", ids.DeviceID);
    LogManager::Log("ADID: ", ids.ADID);
  }
  Features::PrintAttributesAndFeatures();
}

void MetaSettingsPopup::ClickActionRestorePurchase() { EventBus<ShopEvents::RestorePurchaseClick>::Raise({}); }

// Mails.

void MetaSettingsPopup::SupportClick() { SendMail(Localizer::GetLocalizedString(PlayedGame().GameData->SupportBody)); }

void MetaSettingsPopup::OnTitleClick() {
  // Taps 1 to 9 end here, and the tenth resets the count and goes on. The count belongs to this
  // popup, so a newly created one starts at 0.
  if (++pressedCount_ < 10) return;
  pressedCount_ = 0;
  // Empty text stays empty instead of being compressed, so without analytics the body is the first
  // part and a line break.
  const auto pack = [](const std::string& json) { return json.empty() ? json : UtilsData::GzipCompress(json); };
  const SDKController* services = SDKController::Instance();
  const std::string analytics =
      services && services->AnalyticsEntity ? UtilsData::ForceSerializeToJson(services->AnalyticsEntity) : "";
  SendMail(pack(UtilsData::ForceSerializeToJson(std::make_shared<SupportData>(SupportData::OfPlayer()))) + "\n" +
           pack(analytics));
}

void MetaSettingsPopup::SendMail(const std::string& bodyText) {
  PlatformProfile& platform = Run::Current().Platform();
  // A standard exception from building or opening the mail ends as a warning in the log and
  // doesn't reach the click handler.
  try {
    std::string subject;
    for (const std::string& word :
         UtilsGeneral::SplitCamelCase(EnumName(MainAssetHolder::GetMainAssetHolder()->GetGameName())))
      subject += word + " ";
    // Each word before this ends in a space, so the fixed part follows directly.
    subject += JoinText("- Support ( ", platform.DeviceId, " | v", *BuildNumber, " )");
    platform.OpenUrl(JoinText("mailto:", PlayedGame().GameData->Email, "?subject=", MyEscapeURL(subject),
                              "&body=", MyEscapeURL(bodyText)));
  } catch (const std::exception& failure) {
    LogManager::LogWarning("Send mail exception: ", failure.what());
  }
}

// Percent-encodes each byte except ASCII letters, digits and the four plain marks. Without it, an
// "&" or "#" in the text would end its field of the mail link early.
std::string MetaSettingsPopup::MyEscapeURL(std::string_view text) {
  constexpr std::string_view digits = "0123456789ABCDEF", plainMarks = "-_.~";
  std::string escaped;
  for (const unsigned char byte : text) {
    // The test for 128 keeps isalnum to ASCII, so bytes of accented letters are escaped whatever
    // the locale says of them.
    if ((byte < 128 && std::isalnum(byte)) || plainMarks.find(char(byte)) != plainMarks.npos) {
      escaped += char(byte);
    } else {
      // The upper and lower half of the byte become a hex digit each: a space is 32, and 32 / 16 =
      // 2 with 32 % 16 = 0 gives "%20". A UTF-8 character of several bytes becomes one such group
      // for each byte.
      escaped += {'%', digits[byte / 16], digits[byte % 16]};
    }
  }
  return escaped;
}

// With the profile.

void MetaSettingsWithProfilePopup::OnCreated() {
  MetaSettingsPopup::OnCreated();
  SetAvatarImage();
}

void MetaSettingsWithProfilePopup::SetAvatarImage() {
  const Game& game = PlayedGame();
  // The cast turns a negative number into a huge one, so the single comparison below catches both
  // -1 and a number past the end.
  const auto picture = std::size_t(game.LeaderboardEntity->picture);
  const auto& pictures = game.AvatarData->AvatarSprites;
  if (picture >= pictures.size())
    return Log::Error("Error setting AvatarImage sprite: there is no picture ", game.LeaderboardEntity->picture);
  AvatarImage->Sprite = pictures[picture];
}

void MetaSettingsWithProfilePopup::ProfileClick() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  // The flag decides the way: a player who has changed his name goes to the profile, another one
  // to the name popup. Either is asked for before this popup closes.
  PlayedGame().LeaderboardEntity->is_display_name_changed ? popups->ShowProfilePopup() : popups->ShowNamePopup();
  ClosePopupClickNoTutorial(true);
}

}  // namespace quillon
