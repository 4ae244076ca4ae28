#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/References.h"
#include "home/episodes/MetaData.h"

namespace quillon {

class Image;
class Text;
struct MetaTaskItemEntity;

/// The button of one task, beside what it changes on the person. It shows the task's picture and price, and starts it.
class EditCategoryButton : public Component {
 public:
  Ref<Image> Background;
  Ref<Image> CategoryImage;
  std::int32_t TaskNo = 0;
  Ref<Text> StarCount;
  using Members = Fields<Field<&EditCategoryButton::Background>, Field<&EditCategoryButton::CategoryImage>,
                         Field<&EditCategoryButton::TaskNo>, Field<&EditCategoryButton::StarCount>>;

  /// Finds its picture.
  void Initialize(std::int32_t level);
  /// Finds its price. On a visit nothing is sold.
  void SetMetaTaskItem(const MetaData& metaData, bool visit);

  /// Hides it once its task is done.
  void ArrangeEditButtonState(const std::vector<MetaTaskItemEntity>& completed);
  bool IsButtonAvailable(const MetaTaskItems& openTasks) const;

  void ClickAction();
  using Actions = Methods<Method<&EditCategoryButton::ClickAction>>;

  void OnCreated() override;

 private:
  std::int32_t level_ = 0;
  std::shared_ptr<MetaTaskItem> taskItem_;
  bool visit_ = false;
};

}  // namespace quillon
