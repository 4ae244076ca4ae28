#pragma once
#include <cstdint>
#include <memory>

#include "data/levels/LevelData.h"
#include "data/records/TimedBoosterEntity.h"
#include "engine/draw/Art.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/kinds/BoosterTypes.h"
#include "popups/WarningText.h"

namespace quillon {

struct BoosterData;

/// The switch of a booster for the next level. It only shows what the popup around it decides, and tells it of taps.
/// Nothing in this game opens that popup, `LevelStartPopup`.
class PreBooster : public Component {
 public:
  Ref<Text> QuantityText;
  Ref<Text> TimeText;
  Ref<Object> ButtonBadgeTick;  ///< chosen by hand
  SpriteRef SelectedSpriteInside;
  SpriteRef SelectedSpriteTop;
  Ref<Object> BoosterImage;
  Ref<Object> LockImage;
  Ref<Object> TimeBadgeParent;  ///< chosen because it is unlimited for a time
  Ref<Object> ButtonBadge;      ///< how many there are
  Ref<Object> PlusBadge;        ///< there are none
  Ref<Object> FreeBadge;        ///< the first one
  Ref<quillon::WarningText> WarningText;
  Ref<Image> ButtonInside;
  SpriteRef HardInside;
  Ref<Image> ButtonTop;
  SpriteRef HardTop;
  using Members =
      Fields<Field<&PreBooster::QuantityText>, Field<&PreBooster::TimeText>, Field<&PreBooster::ButtonBadgeTick>,
             Field<&PreBooster::SelectedSpriteInside>, Field<&PreBooster::SelectedSpriteTop>,
             Field<&PreBooster::BoosterImage>, Field<&PreBooster::LockImage>, Field<&PreBooster::TimeBadgeParent>,
             Field<&PreBooster::ButtonBadge>, Field<&PreBooster::PlusBadge>, Field<&PreBooster::FreeBadge>,
             Field<&PreBooster::WarningText>, Field<&PreBooster::ButtonInside>, Field<&PreBooster::HardInside>,
             Field<&PreBooster::ButtonTop>, Field<&PreBooster::HardTop>>;

  const PreBoosterType Type;
  bool Active = false;
  bool ManuallyUsed = false;  ///< the player has chosen it
  bool TutorialLock = false;  ///< a lesson has, and it stays

  /// For a level of this type.
  void Initialize(LevelData::LevelType type);
  void SetQuantity(std::int32_t quantity);
  void SetBorder(bool active, bool manual);

  void ClickActionBooster();
  using Actions = Methods<Method<&PreBooster::ClickActionBooster>>;

  void OnStep() override;

 protected:
  explicit PreBooster(PreBoosterType type) : Type(type) {}

 private:
  void ShowQuantityBadge();

  SpriteRef unselectedSpriteInside_;
  SpriteRef unselectedSpriteTop_;
  std::shared_ptr<quillon::TimedBoosterEntity> timedBoosterEntity_;
  std::shared_ptr<BoosterData> boosterData_;
  std::int32_t quantity_ = 0;
};

/// The button that picks the vacuum before a level.
class VacuumPreBooster final : public PreBooster {
 public:
  VacuumPreBooster() : PreBooster(PreBoosterType::Vacuum) {}
};

/// The button that picks the joker before a level.
class JokerPreBooster final : public PreBooster {
 public:
  JokerPreBooster() : PreBooster(PreBoosterType::Joker) {}
};

}  // namespace quillon
