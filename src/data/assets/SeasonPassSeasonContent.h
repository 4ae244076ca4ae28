#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/draw/Art.h"

namespace quillon {

/// How one season looks. It comes in a pack of its own, and dresses the icon, the popups and the rows of the track.
struct SeasonPassSeasonContent {
  // The icon at home.
  SpriteRef ButtonIcon, ButtonIconBase, ButtonIconBadge;
  SpriteRef PopupSeasonIcon;  ///< a point
  Color ProgressBarBgColor, ProgressColor, ProgressColorClaim, CenterColor;

  // The main popup.
  SpriteRef MainPopupHeader, HeaderTimeBg, HeaderDivider, Headerbar, BottomBackground;
  SpriteRef ScoreUI;  ///< behind the number of a phase
  Color MainDarkColor, MainLightColor;
  float InitialScrollSpeed = 1;  ///< nobody reads it
  bool IsUseHeaderParticle = false;
  std::string HeaderParticle;  ///< the layout of an effect

  // Its rows.
  SpriteRef FreePhaseBackground, GoldPhaseBackground, FreeBadge, PaidBadge, PhaseHeartIcon;
  SpriteRef LockIconSprite, PhaseDivider, PhaseTopDivider, UncompletedProgress, CompletedProgress, TooltipSprite;
  std::vector<SpriteRef> ChestImages;
  Color TooltipFontColor;

  // The other popups.
  SpriteRef PopupBackground, PurchaseClockBackground, GoldPassRewardBackground, GoldPassRewardDivider;
  Color HeaderInsideColor, PopupBackgroundColor;
  Color GoldPassPurchaseRewardBackground;  ///< nobody reads it

  // Text styles; an empty one leaves that of the layout.
  std::string DefaultMaterial, MainUiPhaseNoTextFont;

  // The signs before its reminders: that of its start, and that of its end.
  std::vector<std::string> DayNotifTitleEmojiUnicode, DayNotifDescEmojiUnicode;

  using Self = SeasonPassSeasonContent;
  using Members =
      Fields<Field<&Self::ButtonIcon>, Field<&Self::ButtonIconBase>, Field<&Self::ButtonIconBadge>,
             Field<&Self::PopupSeasonIcon>, Field<&Self::ProgressBarBgColor>, Field<&Self::ProgressColor>,
             Field<&Self::ProgressColorClaim>, Field<&Self::CenterColor>, Field<&Self::MainPopupHeader>,
             Field<&Self::HeaderTimeBg>, Field<&Self::HeaderDivider>, Field<&Self::Headerbar>,
             Field<&Self::BottomBackground>, Field<&Self::ScoreUI>, Field<&Self::MainDarkColor>,
             Field<&Self::MainLightColor>, Field<&Self::InitialScrollSpeed>, Field<&Self::IsUseHeaderParticle>,
             Field<&Self::HeaderParticle>, Field<&Self::FreePhaseBackground>, Field<&Self::GoldPhaseBackground>,
             Field<&Self::FreeBadge>, Field<&Self::PaidBadge>, Field<&Self::PhaseHeartIcon>,
             Field<&Self::LockIconSprite>, Field<&Self::PhaseDivider>, Field<&Self::PhaseTopDivider>,
             Field<&Self::UncompletedProgress>, Field<&Self::CompletedProgress>, Field<&Self::TooltipSprite>,
             Field<&Self::ChestImages>, Field<&Self::TooltipFontColor>, Field<&Self::PopupBackground>,
             Field<&Self::PurchaseClockBackground>, Field<&Self::GoldPassRewardBackground>,
             Field<&Self::GoldPassRewardDivider>, Field<&Self::HeaderInsideColor>, Field<&Self::PopupBackgroundColor>,
             Field<&Self::GoldPassPurchaseRewardBackground>, Field<&Self::DefaultMaterial>,
             Field<&Self::MainUiPhaseNoTextFont>, Field<&Self::DayNotifTitleEmojiUnicode>,
             Field<&Self::DayNotifDescEmojiUnicode>>;

  /// None for a number that the season has no chest for.
  SpriteRef ChestImage(std::int32_t index) const {
    return index >= 0 && index < std::ssize(ChestImages) ? ChestImages[std::size_t(index)] : SpriteRef();
  }
};

/// How a season was described before its dates came from the configuration and its look from a pack. The game reads
/// none today.
struct SeasonPassSeason {
  std::int32_t ID = 0, MinimumLevel = 0;
  std::int64_t StartTime = 0, EndTime = 0;
  std::vector<Color> Colors;
  float InitialScrollSpeed = 1;
  std::string DefaultMaterial;
  std::vector<float> ChestScales;
  float TileAlpha = 1;
  bool IsUseHeaderAnimation = false;

  using Self = SeasonPassSeason;
  using Members = Fields<Field<&Self::ID>, Field<&Self::MinimumLevel>, Field<&Self::StartTime>, Field<&Self::EndTime>,
                         Field<&Self::Colors>, Field<&Self::InitialScrollSpeed>, Field<&Self::DefaultMaterial>,
                         Field<&Self::ChestScales>, Field<&Self::TileAlpha>, Field<&Self::IsUseHeaderAnimation>>;
};

}  // namespace quillon
