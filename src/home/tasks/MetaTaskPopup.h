#pragma once
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/character/Portrait.h"
#include "home/episodes/MetaData.h"
#include "home/tasks/MetaTaskPopupItem.h"
#include "rewards/chests/AutoOpeningChest.h"

namespace quillon {

/// The list of what the person of the episode needs next, three tasks at most. It remembers what it showed last: tasks
/// that were done since are seen to get their tick and leave, and new ones come in.
class MetaTaskPopup : public BasePopup,
                      public IEventReceiver<MetaEvents::MetaTaskClicked>,
                      public IEventReceiver<MetaEvents::RevealTaskClicked>,
                      public IEventReceiver<MetaEvents::MetaCompletedTaskDisappeared>,
                      public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<Object> InnerPopupParent;
  Ref<Text> EpisodeName;
  Ref<Text> IntroText;
  Ref<quillon::Portrait> Portrait;
  std::vector<Ref<Object>> Slots;  ///< below the rows, one for each place in the list
  Ref<Object> TaskLayoutTransform;
  Ref<MetaTaskPopupItem> MetaTaskRowTemplate;
  std::vector<Ref<AnimatedTaskStar>> AnimatedTaskStars;  ///< a template for each place in the list
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> ProgressText;
  Ref<quillon::AutoOpeningChest> AutoOpeningChest;

  using Self = MetaTaskPopup;
  using Members =
      Fields<BasePopup::Members, Field<&Self::InnerPopupParent>, Field<&Self::EpisodeName>, Field<&Self::IntroText>,
             Field<&Self::Portrait>, Field<&Self::Slots>, Field<&Self::TaskLayoutTransform>,
             Field<&Self::MetaTaskRowTemplate>, Field<&Self::AnimatedTaskStars>, Field<&Self::ProgressBar>,
             Field<&Self::ProgressText>, Field<&Self::AutoOpeningChest>>;

  std::string GetName() const override { return "meta_task"; }
  /// With `reveal`, all tasks get their tick, and the chest of the episode opens here. Nothing in this game opens it
  /// so.
  Task<> Initialize(std::shared_ptr<MetaData> metaData, bool reveal);
  void SetUpSample() override;
  /// From the top down.
  const std::vector<Ref<MetaTaskPopupItem>>& Rows() const { return rows_; }

  void ClosePopupClick(bool /*checkMute*/) override { ClosePopupClickNoTutorial(true); }
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::MetaTaskClicked e) override;
  void OnEvent(MetaEvents::RevealTaskClicked) override { ClosePopupClick(true); }
  void OnEvent(MetaEvents::MetaCompletedTaskDisappeared e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  void Introduce() const;
  bool IsOpen(const MetaTaskItem& task) const;
  /// The list as it was shown last, if one of its tasks was done since; else none.
  MetaTaskItems OutdatedTasks() const;
  /// For all that the episode still has, or for more rows that are to be seen. Answers whether the frame has changed.
  bool MakeRoom(std::size_t rows) const;
  bool HasRoom() const { return rows_.size() < AnimatedTaskStars.size(); }
  MetaTaskPopupItem& AddRow(const std::shared_ptr<MetaTaskItem>& task, bool completed);

  Task<> RemoveVanishedRows();
  Task<> RemoveRow(Ref<MetaTaskPopupItem> row);
  Task<> ScaleNewTasks();
  void RemakeActiveTaskList() const;

  void OpenChest();

  std::shared_ptr<MetaData> metaData_;
  std::shared_ptr<MetaEntity> metaEntity_;
  bool revealing_ = false;
  MetaTaskItems activeMetaTaskItems_;
  std::vector<Ref<MetaTaskPopupItem>> rows_;
  std::deque<Ref<MetaTaskPopupItem>> vanished_;  ///< they leave one after the other
};

}  // namespace quillon
