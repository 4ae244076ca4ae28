#pragma once
#include "home/edit/EditPanel.h"
#include "home/edit/OptionPanel.h"

namespace quillon {

/// The part of the edit screen that only home has. It keeps the option panel and its button where the layout put them.
class Page4MiddleView : public MorvelSubscriber, public IEventReceiver<MetaEvents::ResetEditScreen> {
 public:
  void Initialize(Ref<Object> optionPanelRect, Ref<Object> optionConfirmRect);
  void SetOptionPanelPage() const;

 private:
  void OnEvent(MetaEvents::ResetEditScreen e) override;

  Ref<Object> optionPanelRect_, optionConfirmRect_;
  Vec2 defaultOptionPanelPosition_, defaultConfirmButtonPosition_;
};

/// What lies over the person while he or she is made over: the buttons of the rooms, and the option panel, which it
/// opens for a task that offers a choice. Home has one, and a visit brings another.
class EditScreen : public MorvelSubscriber,
                   public IEventReceiver<MetaEvents::EditCategoryButtonClick>,
                   public IEventReceiver<MetaEvents::DisableOptions>,
                   public IEventReceiver<MetaEvents::ResetEditScreen>,
                   public IEventReceiver<MetaEvents::SetOptionPanelSkeletonReference>,
                   public IEventReceiver<MetaEvents::MetaEditBack> {
 public:
  Ref<quillon::EditPanel> EditPanel;
  Ref<quillon::OptionPanel> OptionPanel;
  Ref<quillon::Page4MiddleView> Page4MiddleView;  ///< none on a visit
  using Members =
      Fields<Field<&EditScreen::EditPanel>, Field<&EditScreen::OptionPanel>, Field<&EditScreen::Page4MiddleView>>;

  bool IsOptionPanelActive() const { return OptionPanel->Owner().IsSwitchedOn(); }
  /// Cancels the option panel, and tells whether it was open.
  bool BackButtonAction();
  void CharacterEditCloseAction();

  void OnCreated() override;

 private:
  void OnEvent(MetaEvents::EditCategoryButtonClick e) override;
  void OnEvent(MetaEvents::DisableOptions) override { OptionPanel->Owner().SetActive(false); }
  void OnEvent(MetaEvents::ResetEditScreen e) override;
  void OnEvent(MetaEvents::SetOptionPanelSkeletonReference e) override;
  void OnEvent(MetaEvents::MetaEditBack) override { BackButtonAction(); }

  bool IsVisit() const { return !Page4MiddleView; }
};

}  // namespace quillon
