#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "framework/popups/BasePopup.h"
#include "home/BackgroundUI.h"
#include "home/edit/EditScreen.h"

namespace quillon {

/// A visit to the person of any episode, who can be looked at in every room. It brings a stage of its own, and the
/// person of home holds still meanwhile.
class CharacterEdit : public BasePopup,
                      public IEventReceiver<MetaEvents::ApplyEditSettings>,
                      public IEventReceiver<MetaEvents::SetBackground> {
 public:
  Ref<quillon::SkeletonCharacterController> SkeletonCharacterController;
  Ref<BackgroundUI> SceneBackground;
  Ref<quillon::EditScreen> EditScreen;
  using Members = Fields<BasePopup::Members, Field<&CharacterEdit::SkeletonCharacterController>,
                         Field<&CharacterEdit::SceneBackground>, Field<&CharacterEdit::EditScreen>>;

  /// Opens it, or asks first whether to download the person.
  static void Open(std::shared_ptr<MetaData> metaData, std::int32_t metaLevel);

  std::string GetName() const override { return "character_edit"; }
  Task<> Initialize(std::shared_ptr<MetaData> metaData, std::int32_t metaLevel);
  void SetUpSample() override;
  /// The room that was asked for last. Nothing in this game calls it.
  MetaEditType CurrentEditType() const { return currentEditType_; }

  void ClosePopupClick(bool checkMute) override;
  void BackButtonAction() override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::ApplyEditSettings e) override { currentEditType_ = e.Type; }
  void OnEvent(MetaEvents::SetBackground e) override;
  void Welcome();

  std::shared_ptr<MetaData> metaData_;
  bool isInitialized_ = false;
  MetaEditType currentEditType_ = MetaEditType::Unset;
};

}  // namespace quillon
