/*
 * Adds a name field and its checks to the picture chooser, which supplies the selection, the
 * announcement and the question before discarding. Initialize has to run before SaveClicked.
 */
#pragma once
#include "engine/ui/controls/InputField.h"
#include "popups/profile/LeaderboardProfileChanger.h"
#include "popups/profile/Obrelis.h"

namespace quillon {

/// Asks for a nickname and a picture, with which the player joins the leaderboards.
class NamePopup : public LeaderboardProfileChanger {
 public:
  Ref<InputField> NameText;
  Ref<Text> JoinText;
  using Members = Fields<LeaderboardProfileChanger::Members, Field<&NamePopup::NameText>, Field<&NamePopup::JoinText>>;

  std::string GetName() const override { return "change_name"; }
  void Initialize();
  void SetUpSample() override { Initialize(); }

  void CheckForNameTextLength();
  void OpenKeyboard() { NameText->Focus(); }
  void SaveClicked();
  void CloseClicked() override;
  using Actions = Methods<LeaderboardProfileChanger::Actions, Method<&NamePopup::CheckForNameTextLength>,
                          Method<&NamePopup::OpenKeyboard>, Method<&NamePopup::SaveClicked>>;

 private:
  // Empty until Initialize fills it; SaveClicked reads it with value(), which throws if it is
  // still empty.
  std::optional<Obrelis> obrelis_;
};

}  // namespace quillon
