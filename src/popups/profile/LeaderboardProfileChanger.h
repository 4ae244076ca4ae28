#pragma once
#include <vector>

#include "events/MetaEvents.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/SaveButton.h"
#include "popups/WarningText.h"

namespace quillon {

class AvatarUI;

/// The ground of the pictures to choose from. No layout has one.
class AvatarAreaView : public Component {
 public:
  Ref<Image> Background;
  using Members = Fields<Field<&AvatarAreaView::Background>>;

  void OnCreated() override;
};

/// A popup in which the player chooses how others see him. It only checks and announces his choice: the leaderboard
/// sends it off, closes the popup when it is taken, and tells it when it isn't.
class LeaderboardProfileChanger : public BasePopup, public IEventReceiver<MetaEvents::AreYouSurePopupDiscarded> {
 public:
  Ref<quillon::WarningText> WarningText;
  Ref<quillon::SaveButton> SaveButton;
  Ref<Object> AvatarUI;  ///< the template of a picture to choose
  Ref<Object> Content;   ///< takes them
  Ref<Image> InputArea;
  using Members = Fields<BasePopup::Members, Field<&LeaderboardProfileChanger::WarningText>,
                         Field<&LeaderboardProfileChanger::SaveButton>, Field<&LeaderboardProfileChanger::AvatarUI>,
                         Field<&LeaderboardProfileChanger::Content>, Field<&LeaderboardProfileChanger::InputArea>>;

  /// Floats up from the save button.
  void ThrowLeaderboardError(const std::string& error);
  virtual void SelectAvatar(std::int32_t index);
  virtual void CloseClicked() = 0;
  using Actions = Methods<BasePopup::Actions, Method<&LeaderboardProfileChanger::CloseClicked>>;
  void BackButtonAction() override { CloseClicked(); }

  void OnCreated() override;

 protected:
  /// Hides behind the question whether the changes are to be thrown away. False where nobody is asked, since they
  /// couldn't be saved anyway.
  bool AskBeforeDiscarding();
  void Announce(const std::string& nickName);

  std::int32_t lastSelectedIndex = -1;
  std::int32_t userAvatarIndex = 0;  ///< the one that is saved

 private:
  void OnEvent(MetaEvents::AreYouSurePopupDiscarded e) override;

  std::vector<Ref<quillon::AvatarUI>> avatarUis_;
  bool isGoldPass_ = false;
};

}  // namespace quillon
