#pragma once
#include <cstdint>
#include <vector>

#include "framework/device/HapticLevel.h"

namespace quillon {

/// Which moments of the game can be felt, and how.
struct HapticSettings {
  struct HapticSettingsItem {
    enum class VibrationTypeDefault : std::int32_t { Light, Medium, High };
    /// Nothing in this game asks for `LevelFail`, `LevelFailHold`, `RevealLikes` and `StarFill`. `LevelWin`, its stars
    /// and coins, and `LogoStar` belong to popups that nothing opens, and those of the fevers, the ladder and the
    /// endless treasure sleep with them.
    enum class HapticUseFor : std::int32_t {
      TileSelect,
      TileMatch,
      LevelWin,
      LevelFail,
      LevelFailHold,
      CoinCollide,
      StarCollide,
      LifeCollide,
      AutomaticPopup,
      ProgressBar,
      EditOptionSelect,
      BoosterCollide,
      ChestOpen,
      UseBooster,
      ChestJump,
      EndlessUnlock,
      EndlessRewards,
      RevealLikes,
      TokenCollide,
      StarFill,
      PreBoosterUse,
      RevealTask,
      LadderDiamond,
      LogoStar,
      LevelWinStar,
      LevelWinCoin,
      BubbleTokenAppear,
      MetaProgressBarFilled,
    };

    bool UseDefaultVibration = false;
    VibrationTypeDefault DefaultVibrationType = VibrationTypeDefault::Light;
    Asset<HapticLevel> CustomHapticLevel;  ///< in place of a default one
    HapticUseFor HapticUseForEnum = HapticUseFor::TileSelect;
    using Members =
        Fields<Field<&HapticSettingsItem::UseDefaultVibration>, Field<&HapticSettingsItem::DefaultVibrationType>,
               Field<&HapticSettingsItem::CustomHapticLevel>, Field<&HapticSettingsItem::HapticUseForEnum>>;

    void Play() const;
  };
  using HapticUseFor = HapticSettingsItem::HapticUseFor;

  std::vector<HapticSettingsItem> HapticSettingsList;
  using Members = Fields<Field<&HapticSettings::HapticSettingsList>>;

  void Play(HapticUseFor use) const;
};

}  // namespace quillon
