/*
 * Declares a popup on top of LeaderboardProfileChanger that adds the name on show, a save action
 * and its own handling of picking and closing.
 */
#pragma once
#include "popups/profile/LeaderboardProfileChanger.h"

namespace quillon {

/// Lets a player who has a nickname choose another picture.
class ProfilePopup : public LeaderboardProfileChanger {
 public:
  Ref<Text> UsernameText;
  using Members = Fields<LeaderboardProfileChanger::Members, Field<&ProfilePopup::UsernameText>>;

  std::string GetName() const override { return "profile"; }
  void SetUpSample() override { UsernameText->SetContent("Mia_7"); }

  void SelectAvatar(std::int32_t index) override;
  // Does nothing while the selected picture is the one the player already has.
  void SaveClick();
  void CloseClicked() override;
  using Actions = Methods<LeaderboardProfileChanger::Actions, Method<&ProfilePopup::SaveClick>>;

  void OnCreated() override;
};

}  // namespace quillon
