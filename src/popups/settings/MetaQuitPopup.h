#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

class Text;

/// Asks whether the player wants to leave the game, and tells him what he would lose.
class MetaQuitPopup : public BasePopup {
 public:
  Ref<Image> ExclamationImage;
  Ref<Object> Alarm, Streak, Farewell;  ///< one of them is seen
  Ref<Text> News;
  using Members = Fields<BasePopup::Members, Field<&MetaQuitPopup::ExclamationImage>, Field<&MetaQuitPopup::Alarm>,
                         Field<&MetaQuitPopup::Streak>, Field<&MetaQuitPopup::Farewell>, Field<&MetaQuitPopup::News>>;

  std::string GetName() const override { return "meta_quit"; }
  void ClickActionQuit();
  using Actions = Methods<BasePopup::Actions, Method<&MetaQuitPopup::ClickActionQuit>>;

  void OnCreated() override;
};

}  // namespace quillon
