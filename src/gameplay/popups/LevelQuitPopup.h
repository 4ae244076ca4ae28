#pragma once
#include <cstdint>

#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class GameplayScene;

/// Tells what the player loses by leaving the level. Nothing in this game opens it: the way home asks
/// nothing.
class LevelQuitPopup : public BasePopup {
 public:
  Ref<Object> StarImage;
  Ref<Object> LifeImage;
  Ref<Object> InfinityIcon;
  Ref<Text> StarCount;
  Ref<Text> DescriptionText;
  using Members = Fields<BasePopup::Members, Field<&LevelQuitPopup::StarImage>, Field<&LevelQuitPopup::LifeImage>,
                         Field<&LevelQuitPopup::InfinityIcon>, Field<&LevelQuitPopup::StarCount>,
                         Field<&LevelQuitPopup::DescriptionText>>;

  std::string GetName() const override { return "level_quit"; }
  void SetUpSample() override { Initialize(2, true, {}); }
  void Initialize(std::int32_t starCount, bool spentLifeToEnter, Ref<GameplayScene> gameplayScene);

  void ClickActionQuit();
  using Actions = Methods<BasePopup::Actions, Method<&LevelQuitPopup::ClickActionQuit>>;

  void OnDestroyed() override;

 private:
  Ref<GameplayScene> gameplayScene_;
  bool blockLevelQuitEvent_ = false;
};

}  // namespace quillon
