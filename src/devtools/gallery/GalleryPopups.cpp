/*
 * Lists the popups by testing each layout for a BasePopup, and starts a game behind them if none
 * is running. The start is a task that waits, so the buttons may be there before the game is
 * ready.
 */
#include "devtools/gallery/GalleryPopups.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Text.h"
#include "framework/widgets/MorvelButton.h"
#include "program/GameController.h"

namespace quillon {

std::vector<std::string> GalleryPopups::PopupLayouts() {
  std::vector<std::string> names = Layouts::Names();
  std::erase_if(names, [](const std::string& name) { return !Layouts::Find<BasePopup>(name); });
  return names;
}

void GalleryPopups::OnCreated() {
  PopupManager::OnCreated();
  // Reached from a running game, the gallery uses that game. BeginGame is then skipped, and with
  // it the "popup" setting.
  if (!Game::Instance()) BeginGame();
}

/// Popups show what a player owns and what the configuration says, so they need a game behind them.
Task<> GalleryPopups::BeginGame() {
  Instantiate(*Layouts::Find("VeskInjector"));
  Instantiate(*Layouts::Find<Localizer>("Localizer")).Initialize();
  Instantiate(*Layouts::Find("ContentDownloader"));
  co_await Instantiate(*Layouts::Find<GameController>("GameController")).Initialize();
  const std::string wanted = Run::Current().Settings().Text("popup");
  // Checked after the wait, since the scene may have been left while the game was loading.
  if (!wanted.empty() && !IsObjectDestroyed()) ShowSample(wanted);
}

void GalleryPopups::OnStarted() {
  PopupManager::OnStarted();
  for (const std::string& name : PopupLayouts()) {
    Object& button = Instantiate(*Layouts::Find("GalleryPopupButton"), List.Get());
    button.SetName(name);
    button.GetInChildren<Text>()->SetContent(name);
    button.Get<MorvelButton>()->ClickAction.Add([this, name] { ShowSample(name); }, this);
  }
}

void GalleryPopups::OnEvent(CoreEvents::OpenFirstScene) { Scenes::Load(0, SceneMode::Alone); }

}  // namespace quillon
