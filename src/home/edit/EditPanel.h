#pragma once
#include <vector>

#include "data/assets/MetaEditSetting.h"
#include "engine/scene/References.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// A button for each room in which the person can be looked at: the main room, the salon, the wardrobe.
class EditPanel : public MorvelSubscriber,
                  public IEventReceiver<MetaEvents::PlayMetaTaskAnimation>,
                  public IEventReceiver<MetaEvents::SwitchEditRoom> {
 public:
  struct EditButton {
    Ref<MorvelButton> Button;
    Ref<Object> Highlight;  ///< shown while its room is
    MetaEditType EditType{};
    using Members = Fields<Field<&EditButton::Button>, Field<&EditButton::Highlight>, Field<&EditButton::EditType>>;
  };

  std::vector<EditButton> EditButtons;
  using Members = Fields<Field<&EditPanel::EditButtons>>;

  void ClickActionEditButton(MetaEditType type);
  /// It belongs to a visit, and leaves the person of home alone.
  void SetVisit() { visit_ = true; }

  void OnCreated() override;

 private:
  void OnEvent(MetaEvents::PlayMetaTaskAnimation e) override;
  void OnEvent(MetaEvents::SwitchEditRoom e) override { ClickActionEditButton(e.Type); }
  void Highlight(MetaEditType type) const;

  bool visit_ = false;
};

}  // namespace quillon
