#pragma once
#include <string>

#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Tells that stars are earned in levels, and offers the next one.
class StarPopup : public BasePopup {
 public:
  Ref<Text> TitleText;
  Ref<Text> ButtonText;
  Ref<Image> TileGridImage;
  using Members = Fields<BasePopup::Members, Field<&StarPopup::TitleText>, Field<&StarPopup::ButtonText>,
                         Field<&StarPopup::TileGridImage>>;

  std::string GetName() const override { return "star"; }
  /// `insufficient`: the player asked for a task that he can't pay for.
  void Initialize(bool insufficient);
  void SetUpSample() override { Initialize(/*insufficient=*/true); }

  void ClickActionPlay();
  using Actions = Methods<BasePopup::Actions, Method<&StarPopup::ClickActionPlay>>;

  void OnCreated() override;
  void OnStarted() override;
};

}  // namespace quillon
