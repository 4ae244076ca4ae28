#pragma once
#include "competitions/leaderboard/LeaderboardKeeper.h"

namespace quillon {

/// Sends the name and the picture that the player has chosen to the backend, together with the mark of his gold pass.
/// The first name lets him join the leaderboards, and is paid with coins.
class ProfileSender : public MorvelSubscriber, public IEventReceiver<MetaEvents::OnChangeNameDoneClicked> {
 public:
  Ref<LeaderboardKeeper> Keeper;
  Ref<ProfileIconOuter> ProfileIcon;
  using Members = Fields<Field<&ProfileSender::Keeper>, Field<&ProfileSender::ProfileIcon>>;

 private:
  void OnEvent(MetaEvents::OnChangeNameDoneClicked e) override { ChangeProfile(std::move(e)); }

  Task<> ChangeProfile(MetaEvents::OnChangeNameDoneClicked change);
  Task<> UpdateUserName(std::string name, std::int32_t avatarIndex, Ref<LeaderboardProfileChanger> popup);
  Task<LeaderboardClient::Result> SendProfile(std::string name, std::int32_t avatarIndex);
  /// Notes in the record whether he holds the gold pass.
  void UpdateSeasonPass();
};

}  // namespace quillon
