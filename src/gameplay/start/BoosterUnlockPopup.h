#pragma once
#include <memory>

#include "engine/ui/Text.h"
#include "events/kinds/BoosterTypes.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

struct BoosterData;

/// Presents a booster that has become available, with one of it to claim. Home opens it on the level that brings one.
class BoosterUnlockPopup : public BaseFeaturePopup {
 public:
  Ref<Text> BoosterNameText, BoosterDescriptionText;
  Ref<Image> BoosterImage;
  SerializableDictionary<GameplayBoosterType, SpriteRef> GameplayBoosterSprites;
  SerializableDictionary<PreBoosterType, SpriteRef> PreBoosterSprites;
  using Members =
      Fields<BaseFeaturePopup::Members, Field<&BoosterUnlockPopup::BoosterNameText>,
             Field<&BoosterUnlockPopup::BoosterDescriptionText>, Field<&BoosterUnlockPopup::BoosterImage>,
             Field<&BoosterUnlockPopup::GameplayBoosterSprites>, Field<&BoosterUnlockPopup::PreBoosterSprites>>;

  std::string GetName() const override { return "booster_unlock_" + GetBoosterName(); }
  std::string GetBoosterName() const;
  /// One that the player's level has brought, and that nobody has shown him; none on most levels.
  static std::shared_ptr<BoosterData> FindNewBooster();
  /// Earlier versions introduced no boosters, or forgot those that the player had hurried past. Whoever comes from one
  /// knows all that he had before the first introduction.
  static void NoteKnownBoosters();
  void Initialize(const std::shared_ptr<BoosterData>& boosterData);
  void SetUpSample() override;

  void ClickActionClaim();
  void BackgroundAction() override { ClickActionClaim(); }
  void BackButtonAction() override { ClickActionClaim(); }
  using Actions = Methods<BasePopup::Actions, Method<&BoosterUnlockPopup::ClickActionClaim>>;

 private:
  // One of them, or none.
  std::optional<GameplayBoosterType> gameplayType_;
  std::optional<PreBoosterType> preType_;
};

}  // namespace quillon
