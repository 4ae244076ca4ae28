#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "engine/ui/arranging/ScrollView.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/character/SkeletonCharacterController.h"

namespace quillon {

/// The three looks of a task that offers a choice. A tap tries one on, and costs nothing; keeping it buys the task.
class OptionPanel : public MorvelSubscriber,
                    public IEventReceiver<MetaEvents::TabScrollEnd>,
                    public IEventReceiver<MetaEvents::SetUIElementTransition> {
 public:
  Ref<quillon::SkeletonCharacterController> SkeletonCharacterController;
  std::vector<Ref<Image>> OptionPanels;  ///< the cells
  Ref<Image> OptionImage1, OptionImage2, OptionImage3;
  std::vector<Ref<Object>> SelectedOptionBgList;  ///< a highlight for each cell
  Ref<Object> RemoveButton;                       ///< the cell for none of the three
  Ref<Object> CancelButton;
  Ref<Object> ConfirmButton;
  Ref<ScrollView> Scroll;
  Ref<HorizontalGroup> OptionLayout;
  std::int32_t PageIndex = 0;  ///< of the page of home that it lies on

  using Self = OptionPanel;
  using Members =
      Fields<Field<&Self::SkeletonCharacterController>, Field<&Self::OptionPanels>, Field<&Self::OptionImage1>,
             Field<&Self::OptionImage2>, Field<&Self::OptionImage3>, Field<&Self::SelectedOptionBgList>,
             Field<&Self::RemoveButton>, Field<&Self::CancelButton>, Field<&Self::ConfirmButton>, Field<&Self::Scroll>,
             Field<&Self::OptionLayout>, Field<&Self::PageIndex>>;

  struct Opening {
    bool ReturnHome = false;  ///< the task was started at home: it ends in a choice, and in nothing else
    bool Visit = false;
  };
  void Initialize(std::shared_ptr<MetaTaskItem> task, Opening opening);
  void SetOptionPanelSkeletonReference(Ref<quillon::SkeletonCharacterController> controller) {
    SkeletonCharacterController = controller;
  }

  /// Any index but 0, 1 and 2 is none of the three.
  void ClickActionOption(std::int32_t index);
  void ClickActionApply();
  void ClickActionCancel();
  using Actions =
      Methods<Method<&Self::ClickActionOption>, Method<&Self::ClickActionApply>, Method<&Self::ClickActionCancel>>;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static constexpr std::int32_t NoChoice = -1;

  void OnEvent(MetaEvents::TabScrollEnd e) override;
  void OnEvent(MetaEvents::SetUIElementTransition e) override;
  void SetSelectedBackground(std::int32_t index) const;
  void ForgetTask();

  std::shared_ptr<MetaTaskItem> taskItem_;  ///< none while it is idle
  std::int32_t selectedIndex_ = NoChoice;
  Opening opening_;
};

}  // namespace quillon
