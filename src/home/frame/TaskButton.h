#pragma once

#include <string>

#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

struct EpisodeProgress;

/// Tells how many of the open tasks the player has the stars for, or that somebody new is waiting.
class TaskBadge : public Component {
 public:
  enum class News { None, Tasks, NewCharacter };

  Ref<Text> TaskBadgeText;

  using Members = Fields<Field<&TaskBadge::TaskBadgeText>>;

  void SetTaskBadge(News news);
  void DisableTaskBadge();

 private:
  Sequence taskBadgeLoop_;
};

/// Opens the list of the episode's tasks, and shows how many of them are done.
class TaskButton : public MorvelSubscriber,
                   public IEventReceiver<MetaEvents::CompletedMetaTask>,
                   public IEventReceiver<MetaEvents::RevealTaskClicked>,
                   public IEventReceiver<MetaEvents::CharacterReInitialized>,
                   public IEventReceiver<CommonEvents::StarUpdated>,
                   public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> EpisodeText;
  Ref<Text> ProgressText;
  Ref<Object> DefaultTaskButtonParent;
  Ref<Object> TaskButtonNewCharacterText;
  Ref<Object> TaskButtonComingSoonText;
  Ref<quillon::TaskBadge> TaskBadge;

  using Members =
      Fields<Field<&TaskButton::ProgressBar>, Field<&TaskButton::EpisodeText>, Field<&TaskButton::ProgressText>,
             Field<&TaskButton::DefaultTaskButtonParent>, Field<&TaskButton::TaskButtonNewCharacterText>,
             Field<&TaskButton::TaskButtonComingSoonText>, Field<&TaskButton::TaskBadge>>;

  void Initialize(std::int32_t max, std::int32_t current, std::string episodeText, std::string progressText);
  /// In place of the tasks: that the next episode waits, or that there is none yet.
  void SetNewCharacterText(bool active);

  void OnEnabled() override;

 private:
  void OnEvent(MetaEvents::CompletedMetaTask) override { Refresh(); }
  void OnEvent(MetaEvents::RevealTaskClicked) override;
  void OnEvent(MetaEvents::CharacterReInitialized) override { BeginAnew(); }
  void OnEvent(CommonEvents::StarUpdated) override { Refresh(); }
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  void BeginAnew();
  void Refresh();
  void Show(const EpisodeProgress& progress);

  bool isEpisodeEnding_ = false;  ///< the next person may be on the way
};

}  // namespace quillon
