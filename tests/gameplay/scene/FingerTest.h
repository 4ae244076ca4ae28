#pragma once
#include "SceneTest.h"
#include "app/Localizer.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// The board with all that lies around and over it, touched by a finger. Prices and texts are those of the game, but no
/// popup opens by itself.
class FingerTest : public SceneTest {
 protected:
  FingerTest() {
    Features::ActivateFeatures();
    VeskClient::SetFeatureValue(Features::KeyAutoPopupConfig, std::make_shared<VeskAutoPopupConfig>());
    Object::Make("Localizer").Add<Localizer>().Initialize();
  }

  void Touch(const Object& widget) {
    const Vec2 place = View::ToScreen(widget.Place().WorldCenter());
    Input::Press(place);
    Frame();
    Input::Release(place);
    Frame();
  }
  /// The button of that name below an object.
  void Touch(const Component& parent, std::string_view name) {
    std::vector<MorvelButton*> buttons;
    parent.Owner().GetAllInChildren(buttons);
    for (MorvelButton* button : buttons) {
      if (button->Owner().Name() == name) return Touch(button->Owner());
    }
    FAIL() << "there is no button " << name;
  }
};

}  // namespace quillon
