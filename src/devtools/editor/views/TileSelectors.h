#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A button for each item id, in sets of eight, which gives the selected tiles that id. Each tells how many tiles have
/// it already. Id 0 is none: such tiles are dealt a face when the level is played.
class TileIdSelection : public MorvelSubscriber,
                        public IEventReceiver<SceneLevelCreatorEvents::ResetLevelCreator>,
                        public IEventReceiver<SceneLevelCreatorEvents::RefreshTileIdView>,
                        public IEventReceiver<SceneLevelCreatorEvents::ChangeSelectionButtons> {
 public:
  Ref<Object> buttonTemplate;
  Ref<Text> TotalIdCountText;
  Ref<Object> idSet;  ///< the template of a set's panel
  Ref<Object> idSetsContainer;
  using Members = Fields<Field<&TileIdSelection::buttonTemplate>, Field<&TileIdSelection::TotalIdCountText>,
                         Field<&TileIdSelection::idSet>, Field<&TileIdSelection::idSetsContainer>>;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnEvent(SceneLevelCreatorEvents::ResetLevelCreator) override;
  void OnEvent(SceneLevelCreatorEvents::RefreshTileIdView e) override;
  void OnEvent(SceneLevelCreatorEvents::ChangeSelectionButtons) override;
  void AddButton(Object& container, const SpriteRef& picture);

  std::vector<Ref<Object>> buttons_;  ///< by id
  bool initialized_ = false;
};

/// The kinds of tile, as designers call them.
enum class CustomTileType : std::int32_t {
  Default,
  Jelly,
  Ice,
  Grass,
  Mystery,
  Zipper,
  OldMystery,
  Crate,
  Frame,
  Cage,
  Curtain,
  CageMystery,
  Glass,
};

/// A button for each kind of tile, which makes the selected tiles of that kind.
class TileTypeSelection : public Component {
 public:
  Ref<Object> buttonTemplate;
  Ref<Object> buttonContainer;
  using Members = Fields<Field<&TileTypeSelection::buttonTemplate>, Field<&TileTypeSelection::buttonContainer>>;

  void OnStarted() override;
};

}  // namespace quillon
