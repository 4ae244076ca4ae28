#pragma once
#include "data/assets/GameData.h"
#include "engine/core/ClassState.h"
#include "engine/scene/Assets.h"
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Asks the player to fetch a newer version of the game, or insists on it.
class UpdateRequiredPopup : public BasePopup {
 public:
  /// It is open, and nobody has tried to close it.
  static inline ClassState<bool> IsUpdatePopActive;

  Asset<GameData> GameConfig;
  Ref<Text> DescriptionText;
  Ref<Object> CancelParent;
  using Members = Fields<BasePopup::Members, Field<&UpdateRequiredPopup::GameConfig>,
                         Field<&UpdateRequiredPopup::DescriptionText>, Field<&UpdateRequiredPopup::CancelParent>>;

  std::string GetName() const override { return "update_required"; }
  void SetUpSample() override { Initialize(false, "0"); }

  /// What is new has texts of its own for each id.
  void Initialize(bool isForceUpdate, const std::string& descID);
  void ClosePopupClick(bool checkMute) override;
  /// To the store.
  void UpdateClicked();
  using Actions = Methods<BasePopup::Actions, Method<&UpdateRequiredPopup::UpdateClicked>>;

 private:
  bool isForceUpdate_ = true;
};

}  // namespace quillon
