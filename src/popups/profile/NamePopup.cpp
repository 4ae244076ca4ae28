/*
 * Lets the player enter a nickname, checks it and announces it together with the chosen picture.
 * The length check runs while he edits and governs the save button; SaveClicked judges the name in
 * full. A refused name stays in the field, with a warning and the keyboard open again.
 */
#include "popups/profile/NamePopup.h"

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "popups/CombinedPopupManager.h"
#include "popups/profile/NicknameRule.h"

namespace quillon {

void CombinedPopupManager::ShowNamePopup() { Show<NamePopup>({.DisableBackground = true}); }

void NamePopup::Initialize() {
  obrelis_.emplace();
  JoinText->SetContent(
      Localizer::GetLocalizedString("key_leaderboard_join_coin", std::to_string(UtilsVesk::LeaderboardJoinCoin())));
  NameText->Label->SetColor(MainAssetHolder::GetCommonAssetHolder()->AltTextColor);
  NameText->SetWithoutNotice(PlayedGame().LeaderboardEntity->display_name);
  // Called by hand, because the name was set without notice and the button would otherwise not
  // reflect it.
  CheckForNameTextLength();
  OpenKeyboard();
  NameText->MarkAll();  // what he types takes the place of the name that was suggested
}

void NamePopup::CheckForNameTextLength() {
  // Counts characters, not bytes: é is one, though it takes two bytes in UTF-8. Spaces that
  // trimming removes don't help to reach the minimum.
  const auto length = std::ssize(ToCharacters(TrimNickname(NameText->Content())));
  SaveButton->SetButtonStatus(length >= ShortestNickname && length <= UtilsVesk::LeaderboardMaxNameCharacterCount());
}

void NamePopup::SaveClicked() {
  const std::string name = TrimNickname(NameText->Content());
  const auto refuse = [this](std::string_view key) {
    ThrowLeaderboardError(Localizer::GetLocalizedString(key));
    OpenKeyboard();
  };
  switch (JudgeNickname(name, UtilsVesk::LeaderboardMaxNameCharacterCount(), obrelis_.value())) {
    case NicknameFault::None:
      return Announce(name);
    case NicknameFault::TooShort:
      return refuse("key_enter_more_char");
    case NicknameFault::TooLong:
      return refuse("key_enter_less_char");
    case NicknameFault::UnsupportedCharacters:
      return refuse("key_unsupported_chars");
    case NicknameFault::Profane:
      Log::Info("profanity True");
      return refuse("key_invalid_nickname");
  }
}

void NamePopup::CloseClicked() {
  const std::string name = TrimNickname(NameText->Content());
  const bool changesMade = !name.empty() || lastSelectedIndex != -1;
  // Once the question is up, its answer decides what becomes of this popup, so nothing may be
  // announced or closed here.
  if (changesMade && AskBeforeDiscarding()) return;
  EventBus<MetaEvents::ChangeNamePopupDiscarded>::Raise(
      {.NickName = name, .AvatarIndex = lastSelectedIndex, .ChangesMade = changesMade});
  ClosePopupClick(true);
}

}  // namespace quillon
