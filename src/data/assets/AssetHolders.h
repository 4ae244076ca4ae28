/*
 * Holds the pictures, colours, skeletons and names of text styles that the screens draw with,
 * grouped by the part of the game that needs them. There is no logic here: each struct declares
 * fields and a `Members` list that names the same fields in the same order. The calendar's struct
 * has no base, and `PopupAssetHolder` refers to it through an `Asset`; the others derive from
 * `BaseAssetHolder`. A new field needs its entry in `Members` too, and the compiler won't notice
 * if it is left out.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Art.h"
#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "framework/scenes/BaseAssetHolder.h"

namespace quillon {

/// Pictures and colours that all screens share.
struct CommonAssetHolder : BaseAssetHolder {
  SpriteRef StandardTopViewPanelBackground;
  // Three borders for the same place. Nothing here says which one goes first when an avatar fits
  // more than one, so the code that draws it has to choose.
  SpriteRef DefaultAvatarBorder;
  SpriteRef SelfAvatarBorder;
  SpriteRef SeasonPassAvatarBorder;
  // One back button in three layers, each a picture of its own, so a new look has to fit all three
  // together.
  SpriteRef BackButtonBackground;
  SpriteRef BackButtonInner;
  SpriteRef BackButtonBorder;
  // `CurrencyData::GetCurrencySprite` returns this for `CurrencyType::Like` without a look at its
  // own list, so a new picture here also changes likes wherever that method is asked.
  SpriteRef LikeIcon;
  // An `Asset` can be empty: `BoosterController` tests its own before it dereferences them, and
  // this one needs the same care.
  Asset<SkeletonData> LikeSkeleton;
  SpriteRef SettingsIcon;
  // The inside of the bar is a colour and its background a picture, so a new look means a change
  // of both kinds.
  Color ProgressBarInnerColor;
  SpriteRef ProgressBarBackground;
  Color AltTextColor;

  using Members =
      Fields<Field<&CommonAssetHolder::StandardTopViewPanelBackground>, Field<&CommonAssetHolder::DefaultAvatarBorder>,
             Field<&CommonAssetHolder::SelfAvatarBorder>, Field<&CommonAssetHolder::SeasonPassAvatarBorder>,
             Field<&CommonAssetHolder::BackButtonBackground>, Field<&CommonAssetHolder::BackButtonInner>,
             Field<&CommonAssetHolder::BackButtonBorder>, Field<&CommonAssetHolder::LikeIcon>,
             Field<&CommonAssetHolder::LikeSkeleton>, Field<&CommonAssetHolder::SettingsIcon>,
             Field<&CommonAssetHolder::ProgressBarInnerColor>, Field<&CommonAssetHolder::ProgressBarBackground>,
             Field<&CommonAssetHolder::AltTextColor>>;
};

/// Those of the board. Materials are text styles.
struct GameplayAssetHolder : BaseAssetHolder {
  // The same three layers as the back button has in `CommonAssetHolder`, but fields of their own:
  // a change here leaves that button as it is.
  SpriteRef BoosterBackground;
  SpriteRef BoosterInner;
  SpriteRef BoosterBorder;
  SpriteRef CollectionAreaMain;
  SpriteRef CollectionAreaBottom;
  // A second pair for the tray with its extra slot. Main and bottom belong together, so both must
  // be swapped at once; `GameData::PlusOneModifier` then sets the size of the tiles.
  SpriteRef CollectionAreaPlusOneMain;
  SpriteRef CollectionAreaPlusOneBottom;
  Color LevelTextColor;
  // A usual match has three colours and the final one two, so code that sets up the particles
  // can't treat both sets alike.
  Color MatchParticlePrimaryColor;
  Color MatchParticleSecondaryColor;
  Color MatchParticleTertiaryColor;
  Color FinalMatchParticlePrimaryColor;
  Color FinalMatchParticleSecondaryColor;
  // Plain strings, not `SpriteRef`: whoever uses them has to find the picture first, and the
  // compiler can't tell whether a label exists.
  std::vector<std::string> GameplayBackgroundSprites;  ///< content, by its labels
  // Coin and ad each have a plain and a `PlusOne` tag, but one icon and one text style.
  SpriteRef BoosterCoinTag;
  SpriteRef BoosterCoinTagPlusOne;
  SpriteRef BoosterAdTag;
  SpriteRef BoosterAdTagPlusOne;
  SpriteRef BoosterCoinIcon;
  SpriteRef BoosterAdIcon;
  // This is the name of a style, so a misspelt one still compiles. The ad's stands before the
  // coin's, the other way round from the tags and icons above.
  std::string BoosterAdMaterial;
  std::string BoosterCoinMaterial;

  using Members =
      Fields<Field<&GameplayAssetHolder::BoosterBackground>, Field<&GameplayAssetHolder::BoosterInner>,
             Field<&GameplayAssetHolder::BoosterBorder>, Field<&GameplayAssetHolder::CollectionAreaMain>,
             Field<&GameplayAssetHolder::CollectionAreaBottom>, Field<&GameplayAssetHolder::CollectionAreaPlusOneMain>,
             Field<&GameplayAssetHolder::CollectionAreaPlusOneBottom>, Field<&GameplayAssetHolder::LevelTextColor>,
             Field<&GameplayAssetHolder::MatchParticlePrimaryColor>,
             Field<&GameplayAssetHolder::MatchParticleSecondaryColor>,
             Field<&GameplayAssetHolder::MatchParticleTertiaryColor>,
             Field<&GameplayAssetHolder::FinalMatchParticlePrimaryColor>,
             Field<&GameplayAssetHolder::FinalMatchParticleSecondaryColor>,
             Field<&GameplayAssetHolder::GameplayBackgroundSprites>, Field<&GameplayAssetHolder::BoosterCoinTag>,
             Field<&GameplayAssetHolder::BoosterCoinTagPlusOne>, Field<&GameplayAssetHolder::BoosterAdTag>,
             Field<&GameplayAssetHolder::BoosterAdTagPlusOne>, Field<&GameplayAssetHolder::BoosterCoinIcon>,
             Field<&GameplayAssetHolder::BoosterAdIcon>, Field<&GameplayAssetHolder::BoosterAdMaterial>,
             Field<&GameplayAssetHolder::BoosterCoinMaterial>>;
};

/// Those of the home screen.
struct MetaAssetHolder : BaseAssetHolder {
  // The button and its progress are pictures, while the colour of the bar stands further down as
  // `MetaEditProgressBarColor`.
  SpriteRef MetaEditButton;
  SpriteRef MetaEditProgress;
  SpriteRef LeaderboardButton;
  SpriteRef LeaderboardIconRibbon;
  SpriteRef CosmeticSettingsButton;
  SpriteRef CharacterTaskButton;
  SpriteRef DailyChallengeTag;
  // Button and calendar each have an active and an inactive picture. Both pairs have to be
  // switched together, or the two show different states.
  SpriteRef DailyChallengeButtonActive;
  SpriteRef DailyChallengeButtonInactive;
  SpriteRef DailyChallengeCalendarActive;
  SpriteRef DailyChallengeCalendarInactive;
  Color MetaEditProgressBarColor;
  // One style for each of the first three ranks and a default for the rest; the choice by rank is
  // left to the code that draws the icon.
  std::string LeaderboardIconDefaultRankMaterial;
  std::string LeaderboardIconFirstRankMaterial;
  std::string LeaderboardIconSecondRankMaterial;
  std::string LeaderboardIconThirdRankMaterial;
  SpriteRef OptionPanel;
  SpriteRef MaleBackground;
  SpriteRef FemaleBackground;
  // Refers to an object, not to a picture like the fields above. A `Ref` can be empty:
  // `AnimationController` tests its own before it calls through it.
  Ref<Object> LikeParticle;

  using Members =
      Fields<Field<&MetaAssetHolder::MetaEditButton>, Field<&MetaAssetHolder::MetaEditProgress>,
             Field<&MetaAssetHolder::LeaderboardButton>, Field<&MetaAssetHolder::LeaderboardIconRibbon>,
             Field<&MetaAssetHolder::CosmeticSettingsButton>, Field<&MetaAssetHolder::CharacterTaskButton>,
             Field<&MetaAssetHolder::DailyChallengeTag>, Field<&MetaAssetHolder::DailyChallengeButtonActive>,
             Field<&MetaAssetHolder::DailyChallengeButtonInactive>,
             Field<&MetaAssetHolder::DailyChallengeCalendarActive>,
             Field<&MetaAssetHolder::DailyChallengeCalendarInactive>, Field<&MetaAssetHolder::MetaEditProgressBarColor>,
             Field<&MetaAssetHolder::LeaderboardIconDefaultRankMaterial>,
             Field<&MetaAssetHolder::LeaderboardIconFirstRankMaterial>,
             Field<&MetaAssetHolder::LeaderboardIconSecondRankMaterial>,
             Field<&MetaAssetHolder::LeaderboardIconThirdRankMaterial>, Field<&MetaAssetHolder::OptionPanel>,
             Field<&MetaAssetHolder::MaleBackground>, Field<&MetaAssetHolder::FemaleBackground>,
             Field<&MetaAssetHolder::LikeParticle>>;
};

/// Those of the daily challenge's calendar.
struct DailyChallengeSpriteProvider {
  // The arrows that turn the months.
  SpriteRef GrayButtonSprite;
  // There are no separate pictures for back and forward, just the gray one and this one.
  SpriteRef ButtonSprite;
  // The frame.
  SpriteRef MiddleBackgroundSprite;
  // Top, middle and bottom are separate pieces, so their edges have to meet when one of them is
  // redrawn.
  SpriteRef BottomBackgroundSprite;
  SpriteRef TopBackgroundSprite;
  SpriteRef HeaderSprite;
  SpriteRef DividerSprite;
  SpriteRef TokenSprite;  ///< on a day that was won
  SpriteRef ProgressInsideSprite;
  // Behind the day that is chosen.
  SpriteRef CurrentDaySprite;
  // Gives the chosen day a second look beside `CurrentDaySprite`; nothing here picks between the
  // two.
  SpriteRef PreviousDaySprite;

  using Self = DailyChallengeSpriteProvider;
  using Members =
      Fields<Field<&Self::GrayButtonSprite>, Field<&Self::ButtonSprite>, Field<&Self::MiddleBackgroundSprite>,
             Field<&Self::BottomBackgroundSprite>, Field<&Self::TopBackgroundSprite>, Field<&Self::HeaderSprite>,
             Field<&Self::DividerSprite>, Field<&Self::TokenSprite>, Field<&Self::ProgressInsideSprite>,
             Field<&Self::CurrentDaySprite>, Field<&Self::PreviousDaySprite>>;
};

/// Those of popups.
struct PopupAssetHolder : BaseAssetHolder {
  // Small, standard and fullscreen popups have different sets of parts. Only the standard one has
  // a close button, and the small one has no header, so code for one kind can't count on the parts
  // of another.
  SpriteRef SmallPopupBackground;
  SpriteRef SmallPopupInnerPanel;
  SpriteRef StandardPopupBackground;
  SpriteRef StandardPopupCloseButton;
  SpriteRef StandardPopupHeaderBackground;
  SpriteRef StandardPopupInnerPanel;
  SpriteRef FullscreenHeaderBackground;
  // The name of a text style, to go with the header above. Small and standard popups have no such
  // field.
  std::string FullscreenTitleMaterial;

  // Leaderboards.
  SpriteRef LeaderboardBackground;
  SpriteRef LeaderboardBottomBackground;
  SpriteRef LeaderboardWeeklyTabBackground;
  // The weekly tabs have a default and a selected picture for the left side and none for another,
  // while the region tabs below name no side.
  SpriteRef LeaderboardWeeklyTabDefaultLeft;
  SpriteRef LeaderboardWeeklyTabSelectedLeft;
  SpriteRef LeaderboardRegionTabBackground;
  SpriteRef LeaderboardRegionTabDefault;
  SpriteRef LeaderboardRegionTabSelected;
  SpriteRef LeaderboardClockBackground;
  // First, second, third and self each have a background and a score picture, but trophies exist
  // for the three places alone. Code that goes through all four has to leave out the trophy for
  // self.
  SpriteRef LeaderboardWeeklyFirstBackground;
  SpriteRef LeaderboardWeeklySecondBackground;
  SpriteRef LeaderboardWeeklyThirdBackground;
  SpriteRef LeaderboardWeeklySelfBackground;
  SpriteRef LeaderboardWeeklyFirstTrophy;
  SpriteRef LeaderboardWeeklySecondTrophy;
  SpriteRef LeaderboardWeeklyThirdTrophy;
  SpriteRef LeaderboardWeeklyFirstScore;
  SpriteRef LeaderboardWeeklySecondScore;
  SpriteRef LeaderboardWeeklyThirdScore;
  SpriteRef LeaderboardWeeklySelfScore;
  // The items have five backgrounds but a single score picture, so in this group the score can't
  // be chosen by rank.
  SpriteRef LeaderboardItemDefaultBackground;
  SpriteRef LeaderboardItemFirstBackground;
  SpriteRef LeaderboardItemSecondBackground;
  SpriteRef LeaderboardItemThirdBackground;
  SpriteRef LeaderboardItemSelfBackground;
  SpriteRef LeaderboardItemDefaultScore;

  // The shop.
  SpriteRef ShopBundleBackground;
  SpriteRef ShopBundleInnerPanel;
  SpriteRef OneTimeOfferBackground;
  SpriteRef OneTimeOfferInnerPanel;
  // Has no inner panel beside it, unlike the bundle and the one-time offer above, which pair one
  // with their background.
  SpriteRef ShopSmallBundleBackground;

  // Settings and the rest. No layout shows the inside and the border of the circles.
  SpriteRef SettingsCircleButtonBackground;
  SpriteRef SettingsCircleButtonInner;
  SpriteRef SettingsCircleButtonBorder;
  // Haptic, music and sound have one icon each and none for the off state, so a switch has to show
  // that in another way.
  SpriteRef SettingsHaptic;
  SpriteRef SettingsMusic;
  SpriteRef SettingsSfx;
  SpriteRef TileSetBackground;
  SpriteRef StarPopupTileGrid;
  // This and `Exclamation` name no popup, so look for uses in several places before changing them.
  SpriteRef Tick;
  SpriteRef Exclamation;
  // The body and the arrow are separate pictures, which lets a layout place the arrow apart from
  // the body.
  SpriteRef MiddleChestTooltipBig;
  SpriteRef MiddleChestTooltipArrow;
  SpriteRef RevealPopupBackground;
  SpriteRef NameArea;
  // Kept with the popups and not with the board, so whoever shows it needs this holder and not
  // `GameplayAssetHolder`.
  Asset<SkeletonData> Level1TutorialSkeleton;
  // The type needs its `quillon::` because the field has the same name and hides it within this
  // struct. In `Members` below, the name means the field.
  Asset<quillon::DailyChallengeSpriteProvider> DailyChallengeSpriteProvider;

  using Members = Fields<
      Field<&PopupAssetHolder::SmallPopupBackground>, Field<&PopupAssetHolder::SmallPopupInnerPanel>,
      Field<&PopupAssetHolder::StandardPopupBackground>, Field<&PopupAssetHolder::StandardPopupCloseButton>,
      Field<&PopupAssetHolder::StandardPopupHeaderBackground>, Field<&PopupAssetHolder::StandardPopupInnerPanel>,
      Field<&PopupAssetHolder::FullscreenHeaderBackground>, Field<&PopupAssetHolder::FullscreenTitleMaterial>,
      Field<&PopupAssetHolder::LeaderboardBackground>, Field<&PopupAssetHolder::LeaderboardBottomBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklyTabBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklyTabDefaultLeft>,
      Field<&PopupAssetHolder::LeaderboardWeeklyTabSelectedLeft>,
      Field<&PopupAssetHolder::LeaderboardRegionTabBackground>, Field<&PopupAssetHolder::LeaderboardRegionTabDefault>,
      Field<&PopupAssetHolder::LeaderboardRegionTabSelected>, Field<&PopupAssetHolder::LeaderboardClockBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklyFirstBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklySecondBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklyThirdBackground>,
      Field<&PopupAssetHolder::LeaderboardWeeklySelfBackground>, Field<&PopupAssetHolder::LeaderboardWeeklyFirstTrophy>,
      Field<&PopupAssetHolder::LeaderboardWeeklySecondTrophy>, Field<&PopupAssetHolder::LeaderboardWeeklyThirdTrophy>,
      Field<&PopupAssetHolder::LeaderboardWeeklyFirstScore>, Field<&PopupAssetHolder::LeaderboardWeeklySecondScore>,
      Field<&PopupAssetHolder::LeaderboardWeeklyThirdScore>, Field<&PopupAssetHolder::LeaderboardWeeklySelfScore>,
      Field<&PopupAssetHolder::LeaderboardItemDefaultBackground>,
      Field<&PopupAssetHolder::LeaderboardItemFirstBackground>,
      Field<&PopupAssetHolder::LeaderboardItemSecondBackground>,
      Field<&PopupAssetHolder::LeaderboardItemThirdBackground>, Field<&PopupAssetHolder::LeaderboardItemSelfBackground>,
      Field<&PopupAssetHolder::LeaderboardItemDefaultScore>, Field<&PopupAssetHolder::ShopBundleBackground>,
      Field<&PopupAssetHolder::ShopBundleInnerPanel>, Field<&PopupAssetHolder::OneTimeOfferBackground>,
      Field<&PopupAssetHolder::OneTimeOfferInnerPanel>, Field<&PopupAssetHolder::ShopSmallBundleBackground>,
      Field<&PopupAssetHolder::SettingsCircleButtonBackground>, Field<&PopupAssetHolder::SettingsCircleButtonInner>,
      Field<&PopupAssetHolder::SettingsCircleButtonBorder>, Field<&PopupAssetHolder::SettingsHaptic>,
      Field<&PopupAssetHolder::SettingsMusic>, Field<&PopupAssetHolder::SettingsSfx>,
      Field<&PopupAssetHolder::TileSetBackground>, Field<&PopupAssetHolder::StarPopupTileGrid>,
      Field<&PopupAssetHolder::Tick>, Field<&PopupAssetHolder::Exclamation>,
      Field<&PopupAssetHolder::MiddleChestTooltipBig>, Field<&PopupAssetHolder::MiddleChestTooltipArrow>,
      Field<&PopupAssetHolder::RevealPopupBackground>, Field<&PopupAssetHolder::NameArea>,
      Field<&PopupAssetHolder::Level1TutorialSkeleton>, Field<&PopupAssetHolder::DailyChallengeSpriteProvider>>;
};

/// Those of the start.
struct SplashAssetHolder : BaseAssetHolder {
  SpriteRef SplashLogo;
  SpriteRef SplashBackground;
  // Loading has pictures for both background and inside, unlike the progress bar in
  // `CommonAssetHolder`, whose inside is a colour.
  SpriteRef SplashLoadingBackground;
  SpriteRef SplashLoadingInner;

  using Members =
      Fields<Field<&SplashAssetHolder::SplashLogo>, Field<&SplashAssetHolder::SplashBackground>,
             Field<&SplashAssetHolder::SplashLoadingBackground>, Field<&SplashAssetHolder::SplashLoadingInner>>;
};

}  // namespace quillon
