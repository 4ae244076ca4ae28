#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/system/web/ContentPacks.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"
#include "home/episodes/MetaData.h"

namespace quillon {

class SkeletonCharacterItemController;
class SkeletonView;
struct CharacterContent;

/// The spot on which the person of an episode stands, and all that happens to him or her there: coming in, the zoom to
/// a room, trying looks on, the tasks that are bought, and the way into the reveal and back. Home has one, and a visit
/// brings another.
class SkeletonCharacterController : public MorvelSubscriber,
                                    public IEventReceiver<MetaEvents::ApplyEditSettings>,
                                    public IEventReceiver<MetaEvents::MetaOptionClick>,
                                    public IEventReceiver<MetaEvents::VisitEditStatus>,
                                    public IEventReceiver<MetaEvents::RevealTaskClicked>,
                                    public IEventReceiver<MetaEvents::RevealClosedSetCharacter> {
 public:
  /// Is told the person's card, which may be none.
  using CharacterInitCallback = std::function<void(const std::shared_ptr<MetaVisitData>&)>;

  Ref<Object> CharacterArea;
  Ref<Object> Thanks;  ///< the hearts that follow a task
  bool Visit = false;
  using Members = Fields<Field<&SkeletonCharacterController::CharacterArea>,
                         Field<&SkeletonCharacterController::Thanks>, Field<&SkeletonCharacterController::Visit>>;

  /// Who stands there.
  Ref<SkeletonCharacterItemController> CurrentCharacterItem;

  /// Where the one of home stands before any zoom.
  static DefaultPlace GetDefaults() { return {defaultPosition_->value_or(Vec3()), *defaultScale_}; }

  void Initialize(std::shared_ptr<MetaData> metaData, bool visit = false);
  /// Sends away who stands there, and calls back when the next one has come. Home tries until that has worked, a visit
  /// only once.
  void InitializeCharacter(std::int32_t charLevel, CharacterInitCallback callback, bool visit = false);
  /// The main room behind the person.
  SpriteRef MainBackground() const;

  // Tasks. Each is booked at once; input comes back when home has slid in again.
  void PlayAnimation(const std::shared_ptr<MetaTaskItem>& task);
  void ApplyOptionClicked(const std::shared_ptr<MetaTaskItem>& task, std::int32_t selectedOptionIndex);
  /// Takes off what was only tried on.
  void CancelOptionClicked();
  /// Home's holds still during a visit.
  bool IsEditBlocked() const { return isEditBlocked_; }

  // Looks.
  /// What is saved, and what this task changes.
  void UpdateCharUI(const MetaTaskItemData& data, bool withShadow = true);
  void ArrangePosture(const MetaEntity& entity, bool visit, std::int32_t charLevel);

  /// Zooms to a room.
  void OnEvent(MetaEvents::ApplyEditSettings e) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::MetaOptionClick e) override;
  void OnEvent(MetaEvents::VisitEditStatus e) override { isEditBlocked_ = e.Active && !Visit; }
  void OnEvent(MetaEvents::RevealTaskClicked) override;
  void OnEvent(MetaEvents::RevealClosedSetCharacter) override;

  Task<> LoadAsyncChar(std::int32_t charLevel, CharacterInitCallback callback);
  void LoadForVisit(std::int32_t charLevel, CharacterInitCallback callback);
  void InitializeFromTemplate(const Object& original, const CharacterInitCallback& callback, bool visit);
  Vec2 PositionIn(const MetaEditSetting& room) const;

  void Dress(const SkinNames& added, const SkinNames& removed, bool withShadow = true);
  /// False if the task has no animation; else `done` is called at its end.
  bool PlayTaskAnimation(const std::shared_ptr<MetaTaskItem>& task, std::function<void(SkeletonView&)> done);
  Task<> UpdateCharUIWithDelay(std::int32_t milliseconds, std::shared_ptr<MetaTaskItem> task);
  void ShowNewLook(const MetaTaskItem& task);
  void ReturnHome();
  static void StartUITransition();

  /// Where it stood before the reveal borrowed it.
  struct Spot {
    Ref<Object> Parent;
    int SiblingIndex = 0;
    Vec2 AnchorMin, AnchorMax, Size;
  };

  static inline ClassState<std::optional<Vec3>> defaultPosition_;
  static inline ClassState<Vec3> defaultScale_{Vec3{1, 1, 1}};

  std::shared_ptr<MetaData> metaData_;
  std::int32_t charLevel_ = 0;
  bool isEditBlocked_ = false;
  Vec2 restingPosition_;
  Vec2 adjustedPosition_;  ///< for the room
  Spot spot_;
  Content<CharacterContent> visitedCharacter_;
};

}  // namespace quillon
