/*
 * Gives popup tests a combined scene with home, level and a popup manager, written as layout files
 * into the test's folder. The constructor's order matters: classes are registered and files
 * written before the folder is opened, the scene is loaded from it, and the manager is fetched
 * only after a step. NamedPopup is what the layouts A, B and C contain. The helpers open popups
 * and read the stack, the children and the dim back as plain values.
 */
#pragma once
#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/core/Log.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "events/FirebaseEvents.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/CombinedPopupManager.h"
#include "popups/purchase/PurchaseSuccessPopup.h"
#include "program/GameController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {

/// A popup whose layout says how it is called.
class NamedPopup : public BasePopup {
 public:
  // Comes from the popup's own fields and is what the screen events tell; Stack and Children read
  // the object's name instead.
  std::string Name;
  bool IsSturdy = false;  ///< stays open whatever else opens
  using Members = Fields<BasePopup::Members, Field<&NamedPopup::Name>, Field<&NamedPopup::IsSturdy>>;
  std::string GetName() const override { return Name; }
  // The fields from the layout are filled in by now, so IsSturdy can be passed on. The base's step
  // must be called, or an error is logged.
  void OnCreated() override {
    BasePopup::OnCreated();
    SetPreventCrush(IsSturdy);
  }
};

/// The combined scene, with home in front and no popup open.
class PopupTest : public GameTest {
 protected:
  using Names = std::vector<std::string>;
  using State = Game::State;

  // A derived fixture can pass layouts of its own, which are then in place before the folder is
  // opened.
  explicit PopupTest(std::initializer_list<Layout> popups = {}) : GameTest(popups) {
    ComponentType::Register<NamedPopup, CombinedPopupManager, CombinedSceneController>();
    WriteWholeFile(Folder / "layouts/Combined.json", R"({"name": "Combined", "MorvelScene": {"Index": "CombinedScene"},
      "CombinedSceneController": {}, "children": [
        {"name": "Home", "MorvelScene": {"Index": "MetaScene", "SubScene": true}},
        {"name": "Level", "MorvelScene": {"Index": "GameplayScene", "SubScene": true}},
        {"name": "Popups", "rect": {}, "CombinedPopupManager": {"DestroyOnLoad": true, "PopupBg": "Dim"}, "children": [
          {"name": "Dim", "active": false, "Canvas": {}, "Image": {"Tint": "#000000"},
           "MorvelButton": {"ClickAction": "CombinedPopupManager.PopupBackgroundClicked"}}]}]})");
    for (const char* name : {"A", "B", "C"}) WritePopup(name, "");
    Layouts::Open(Folder / "layouts");

    Scenes::SetList({"", "", "Combined"});
    Object::Make("Game").Add<GameController>();
    // Home is a part of the combined scene, so asking for MetaScene brings up the whole of it.
    Object::Make("Shell").Add<MorvelBase>().LoadScene(SceneName::MetaScene);
    // Lets the scene load, so that there is a manager for Instance to return below.
    Game.Step(0.02);
    EventBus<CoreEvents::InputStateChange>::Raise({});
    Manager = dynamic_cast<CombinedPopupManager*>(PopupManager::Instance());
    EnterPart("Home");
    *Game::GameStatus = State::GAMEPLAY_ACTIVE;
  }

  // The extra fields follow Name inside NamedPopup, so they must begin with a comma, as in ,
  // "IsSturdy": true.
  void WritePopup(const std::string& name, const std::string& fields) const {
    WriteWholeFile(
        Folder / "layouts" / (name + ".json"),
        JoinText(R"({"name": ")", name, R"(", "rect": {}, "NamedPopup": {"Name": ")", name, R"(")", fields, "}}"));
  }
  /// Home or the level comes to the front.
  void EnterPart(std::string_view name) const {
    // The name must be that of a part in the combined layout, Home or Level.
    CombinedSceneController::Instance()->SetActiveSubScene(
        MorvelBase::CurrentScene()->Owner().FindChild(name)->Get<MorvelScene>());
  }

  Ref<BasePopup> Open(std::string_view layout, const PopupOpening& opening = {}) {
    return Manager->Show(PopupManager::Template<BasePopup>(layout), opening);
  }
  /// From back to front.
  Names Children() const {
    Names names;
    // The dim is a child as well, so tests can see between which popups it lies.
    for (Object* child : Manager->Owner().Children()) names.push_back(child->Name());
    return names;
  }
  // From the bottom to the top, without the dim.
  Names Stack() const {
    Names names;
    for (const Ref<BasePopup>& popup : Manager->ActivePopups()) names.push_back(popup->Owner().Name());
    return names;
  }
  bool IsDimShown() const {
    // An active dim can still be invisible through a group with Alpha 0, so both are asked.
    // Without a group, being active is enough.
    const CanvasGroup* group = Manager->PopupBg->Owner().Get<CanvasGroup>();
    return Manager->PopupBg->Owner().IsActive() && (!group || group->Alpha > 0);
  }
  float Dim() const { return Manager->PopupBg->GetColor().a; }
  bool CanTapDim() const { return Manager->PopupBg->Owner().Get<MorvelButton>()->IsClickable(); }
  static State Status() { return *Game::GameStatus; }
  void PressBack(SceneName scene = SceneName::MetaScene) {
    Play(0.4);  // what is new can't have been meant
    EventBus<CommonEvents::BackButtonPressed>::Raise({scene});
    // Gives a popup closed by the key the frame it needs to be destroyed.
    Frame();
  }

  Ref<CombinedPopupManager> Manager;
  // Listens as long as the fixture lives, so tests clear Events before the part they want to
  // count.
  Heard<FirebaseEvents::ScreenStatus> Screens;
};

}  // namespace quillon
