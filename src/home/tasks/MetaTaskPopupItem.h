#pragma once
#include <cstdint>
#include <memory>

#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "home/tasks/AnimatedTaskStar.h"

namespace quillon {

struct MetaTaskItem;

/// One task in the list: its picture, its name, and a button with its price.
class MetaTaskPopupItem : public Component {
 public:
  Ref<quillon::Image> Background;
  Ref<quillon::Image> Image;
  Ref<Text> TaskName;
  Ref<Text> Amount;
  Ref<Object> Button;
  // Hidden until the task is seen to be done.
  Ref<quillon::Image> Tick;
  Ref<Object> TickArrivalParticle;

  using Self = MetaTaskPopupItem;
  using Members = Fields<Field<&Self::Background>, Field<&Self::Image>, Field<&Self::TaskName>, Field<&Self::Amount>,
                         Field<&Self::Button>, Field<&Self::Tick>, Field<&Self::TickArrivalParticle>>;

  /// One that is completed blocks input, gets its tick, fades, and tells that it has disappeared.
  void Initialize(std::shared_ptr<MetaTaskItem> taskItem, Ref<AnimatedTaskStar> star, std::int32_t index,
                  bool completed);
  const std::shared_ptr<MetaTaskItem>& GetMetaTaskItem() const { return taskItem_; }
  std::int32_t Index() const { return index_; }
  void SetIndex(Ref<AnimatedTaskStar> star, std::int32_t index);

  void ClickAction();
  using Actions = Methods<Method<&Self::ClickAction>>;

 private:
  Task<> AnimateStars(Ref<Object> counter);
  void StartTask() const;
  Task<> CompletedTaskAnimation();

  std::shared_ptr<MetaTaskItem> taskItem_;
  Ref<AnimatedTaskStar> animatedStar_;  ///< the template for its place in the list
  std::int32_t index_ = 0;
};

}  // namespace quillon
