#include "devtools/GalleryPopups.h"

#include "app/ContentDownloader.h"
#include "app/GameController.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "framework/popups/MadeChangesPopup.h"
#include "framework/popups/RewardedVideoPopup.h"
#include "framework/popups/UpdateRequiredPopup.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {
namespace {

/// A popup that does nothing yet: any of its buttons closes it.
class SamplePopup : public BasePopup {
 public:
  std::string GetName() const override { return ""; }
  void OnCreated() override {
    BasePopup::OnCreated();
    std::vector<MorvelButton*> buttons;
    Owner().GetAllInChildren(buttons);
    for (MorvelButton* button : buttons) button->ClickAction.Add([this] { ClosePopupClick(true); }, this);
  }
};

void SetUp(BasePopup& popup) {
  if (auto* update = dynamic_cast<UpdateRequiredPopup*>(&popup)) update->Initialize(false, "0");
  if (auto* changes = dynamic_cast<MadeChangesPopup*>(&popup)) changes->Initialize();
  if (auto* reward = dynamic_cast<RewardedVideoPopup*>(&popup)) reward->Initialize(RewardedVideoPopupType::Shop);
}

}  // namespace

void GalleryPopups::OnCreated() {
  PopupManager::OnCreated();
  // Popups open only in a game.
  if (GameController::Instance()) return;
  Object& game = Object::Make("Game");
  game.Add<GameController>();
  game.Add<ContentDownloader>().MainAssetHolder = std::make_shared<MainAssetHolder>();
}

void GalleryPopups::OpenPopup(std::string layout) {
  Object* popup = Layouts::Find(layout);
  if (popup && !popup->Get<BasePopup>()) popup->Add<SamplePopup>().OpenAnimation = true;
  Show(layout, {}, SetUp);
}

void GalleryPopups::OnEvent(CoreEvents::OpenFirstScene) { Scenes::Load(0, SceneMode::Alone); }

}  // namespace quillon
