#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "events/MetaEvents.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

enum class ScreenObjectAnimationType : std::int32_t { Scale, SlideLeft, SlideRight, SlideUp, SlideDown };

/// One element of home: on which screens it is seen, and how it comes and goes.
struct ScreenTypeObjectModel {
  bool IgnoreScreens = false;  ///< on all of them
  std::vector<GameScreenType> ScreenTypeList;
  ScreenObjectAnimationType AnimationType = ScreenObjectAnimationType::Scale;
  Ref<quillon::Object> Object;
  float Delay = 0;  ///< seconds before it comes
  float HideDelay = 0;
  float DefaultX = 0;  ///< where it rests; the handler notes that
  float DefaultY = 0;

  using Members = Fields<Field<&ScreenTypeObjectModel::IgnoreScreens>, Field<&ScreenTypeObjectModel::ScreenTypeList>,
                         Field<&ScreenTypeObjectModel::AnimationType>, Field<&ScreenTypeObjectModel::Object>,
                         Field<&ScreenTypeObjectModel::Delay>, Field<&ScreenTypeObjectModel::HideDelay>>;

  bool Lists(GameScreenType screen) const;
};

/// How the elements of home come or go.
struct ElementTransition {
  bool Hide = false;
  bool Instant = false;
  std::function<void()> Callback;              ///< when the last one has arrived, or another transition takes over
  GameScreenType Only = GameScreenType::None;  ///< moves only the elements of this screen
};

/// Shows the elements of home that belong to the present screen, and moves them all in and out together.
class ScreenTypeObjectHandler : public MorvelSubscriber, public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  std::vector<ScreenTypeObjectModel> ScreenTypeObjectList;

  using Members = Fields<Field<&ScreenTypeObjectHandler::ScreenTypeObjectList>>;

  /// Switches each element on or off.
  void SetScreenTypeObjects();
  /// Answers how long an element takes. If none has to move, nothing is called back.
  float SetUIElementTransition(ElementTransition transition);
  /// One that comes after the first level waits out of view for the next transition.
  void AddObjectToScreenTypeObjectList(const std::shared_ptr<ScreenTypeObjectModel>& model);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  struct Element {
    ScreenTypeObjectModel Model;
    Tween Motion;
    bool IsUnderWay = false;  ///< one that slides in vertically still settles when its motion has ended
  };

  void OnEvent(MetaEvents::MetaPageEnabled) override { initialized_ = true; }

  void Add(ScreenTypeObjectModel model);
  void Interrupt(GameScreenType only);
  Tween Move(std::size_t element, bool hide, float duration);
  void OnElementArrived(std::size_t element);

  std::vector<Element> elements_;
  std::vector<std::function<void()>> waitingCallbacks_;  ///< until nothing is under way
  bool initialized_ = false;
};

}  // namespace quillon
