/*
 * Takes a finished name change through to the backend and writes it into the record only once it
 * has been accepted. A change from the season pass just sends the profile; any other goes through
 * UpdateUserName, which pays for a first name, saves, and then either refreshes the week or brings
 * the name popup back with an error.
 */
#include "competitions/leaderboard/ProfileSender.h"

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/records/shop/ActiveSeason.h"
#include "events/FirebaseEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "popups/profile/LeaderboardProfileChanger.h"
#include "rewards/Giving.h"

namespace quillon {

static void GrantJoinReward(const std::string& name) {
  GiveToPlayer(CurrencyType::Coin, UtilsVesk::LeaderboardJoinCoin(), TriggerPrefix::LeaderboardJoin);
  EventBus<FirebaseEvents::LeaderboardSignup>::Raise({.LeaderboardName = name});
}

Task<> ProfileSender::ChangeProfile(MetaEvents::OnChangeNameDoneClicked change) {
  if (change.Popup) change.Popup->Owner().SetActive(false);
  if (!change.IsSeasonPass) EventBus<ShopEvents::TriggerLoadingPopup>::Raise({});
  Keeper->Client->LoadAccount();
  // Sending needs a log-in, and this refresh makes one if there is no token yet.
  if (PlayedGame().LeaderboardEntity->IsTokenNullOrEmpty()) co_await Keeper->RefreshLeaderboard({});
  if (change.IsSeasonPass) {
    SendProfile(change.NickName, change.AvatarIndex);
  } else {
    UpdateUserName(change.NickName, change.AvatarIndex, change.Popup);
  }
}

void ProfileSender::UpdateSeasonPass() {
  const Game& game = PlayedGame();
  LeaderboardEntity& account = *game.LeaderboardEntity;
  // The mark is the season's start in whole minutes, so 7200 seconds become 120, and 0 stands for
  // no gold pass.
  account.UpdateSeasonPass(
      account.IsGoldPass() ? std::int32_t(game.ActiveSeason->SeasonPassItemEntity->StartSeconds / 60) : 0);
  SaveManager::SaveLeaderboardEntity();
  if (Keeper->Popup) Keeper->Popup->UpdateSeasonPass();
}

Task<LeaderboardClient::Result> ProfileSender::SendProfile(std::string name, std::int32_t avatarIndex) {
  UpdateSeasonPass();
  const LeaderboardClient::Result result = co_await Keeper->Client->UpdateUserName(std::move(name), avatarIndex);
  if (result.IsSuccess) ProfileIcon->SetProfileImage();
  co_return result;
}

Task<> ProfileSender::UpdateUserName(std::string name, std::int32_t avatarIndex, Ref<LeaderboardProfileChanger> popup) {
  const std::shared_ptr<LeaderboardEntity> account = PlayedGame().LeaderboardEntity;
  // Kept from before the change, because the refresh at the end must still know that this name
  // lets the player join.
  const bool isFirstName = !account->is_display_name_changed;
  const LeaderboardClient::Result result = co_await SendProfile(name, avatarIndex);
  if (result.IsSuccess) {
    // Read afresh after the wait instead of using isFirstName: if another change has been accepted
    // meanwhile, the coins have already been paid.
    if (!account->is_display_name_changed) GrantJoinReward(name);
    account->NameChanged(name);
    account->AvatarPictureChanged(avatarIndex);
    SaveManager::SaveLeaderboardEntity();  // together with the coins, so that they aren't paid twice
    if (popup) popup->ClosePopupClick(true);
  }
  if (Keeper->Popup) Keeper->Popup->UpdateUserNameResult();

  co_await Seconds(1).Under(LifeToken());
  EventBus<ShopEvents::DismissLoadingPopup>::Raise({});
  if (result.IsSuccess) {
    EventBus<MetaEvents::LeaderboardNameChangeSuccessful>::Raise({});
    Keeper->InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = isFirstName});
  } else if (popup) {
    popup->Owner().SetActive(true);
    // Codes from 400 up blame the name; a lower one, such as 0, blames the connection.
    const char* why = result.ErrorCode > 399 ? "key_invalid_nickname" : "key_checkyourinternet";
    if (popup->IsShown()) popup->ThrowLeaderboardError(Localizer::GetLocalizedString(why));
  }
}

}  // namespace quillon
