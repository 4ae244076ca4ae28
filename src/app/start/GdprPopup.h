#pragma once
#include "data/assets/GameData.h"
#include "engine/scene/Assets.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Asks the player to accept the terms. Nothing in this game opens it.
class GdprPopup : public BasePopup {
 public:
  std::string GetName() const override { return "gdpr"; }
  void Initialize();
  void SetUpSample() override { Initialize(); }

  void OkClicked();
  using Actions = Methods<BasePopup::Actions, Method<&GdprPopup::OkClicked>>;
};

/// Fills the text of its object with the terms, and opens the pages that their links lead to.
class ClickableText : public Component {
 public:
  Asset<quillon::GameData> GameData;
  using Members = Fields<Field<&ClickableText::GameData>>;

  void OnStarted() override;
  void OnStep() override;
};

}  // namespace quillon
