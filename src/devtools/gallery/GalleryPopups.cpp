#include "devtools/gallery/GalleryPopups.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Text.h"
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

}  // namespace

std::vector<std::string> GalleryPopups::PopupLayouts() {
  std::vector<std::string> names = Layouts::Names();
  std::erase_if(names, [](const std::string& name) {
    const BasePopup* popup = Layouts::Find<BasePopup>(name);
    return !popup || dynamic_cast<const SamplePopup*>(popup);
  });
  return names;
}

void GalleryPopups::OnCreated() {
  PopupManager::OnCreated();
  if (!GameController::Instance()) BeginGame();
}

/// Popups show what a player owns and what the configuration says, so they need a game behind them.
Task<> GalleryPopups::BeginGame() {
  Instantiate(*Layouts::Find("VeskInjector"));
  Instantiate(*Layouts::Find<Localizer>("Localizer")).Initialize();
  Instantiate(*Layouts::Find("ContentDownloader"));
  co_await Instantiate(*Layouts::Find<GameController>("GameController")).Initialize();
  const std::string wanted = Run::Current().Settings().Text("popup");
  if (!wanted.empty() && !IsObjectDestroyed()) OpenPopup(wanted);
}

void GalleryPopups::OnStarted() {
  PopupManager::OnStarted();
  for (const std::string& name : PopupLayouts()) {
    Object& button = Instantiate(*Layouts::Find("GalleryPopupButton"), List.Get());
    button.SetName(name);
    button.GetInChildren<Text>()->SetContent(name);
    button.Get<MorvelButton>()->ClickAction.Add([this, name] { OpenPopup(name); }, this);
  }
}

void GalleryPopups::OpenPopup(std::string layout) {
  Object* popup = Layouts::Find(layout);
  if (popup && !popup->Get<BasePopup>()) popup->Add<SamplePopup>().OpenAnimation = true;
  ShowSample(layout);
}

void GalleryPopups::OnEvent(CoreEvents::OpenFirstScene) { Scenes::Load(0, SceneMode::Alone); }

}  // namespace quillon
