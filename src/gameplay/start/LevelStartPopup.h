#pragma once
#include <vector>

#include "data/levels/LevelData.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/BoosterTypes.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/start/LevelStartLadderPopup.h"
#include "popups/purchase/SubOfferView.h"

namespace quillon {

class PreBooster;

/// Stands between two plays: it shows the level with its stars and how hard it is, and lets the player choose boosters
/// for its start. After a level that was left it starts that again, after a win it starts the next, and in both cases
/// closing it leads home. Opened at home, it leads into the level.
///
/// Nothing in this game opens it, since whoever would isn't opened either: `LevelWinPopup`, `LevelQuitPopup`,
/// `LevelChestRewardPopup`.
class LevelStartPopup : public BasePopup,
                        public IEventReceiver<CommonEvents::PreBoosterUsed>,
                        public IEventReceiver<CommonEvents::PreBoosterPurchaseSuccess>,
                        public IEventReceiver<CommonEvents::BoosterUpdated>,
                        public IEventReceiver<CommonEvents::TutorialCompleted>,
                        public IEventReceiver<MetaEvents::CloseLevelStartPopup> {
 public:
  static constexpr Color HardColorCode{0x60 / 255.f, 0, 0xA5 / 255.f},
      SuperHardColorCode{0x89 / 255.f, 0x09 / 255.f, 0x39 / 255.f};

  /// The pictures of a level that is harder than others.
  struct Look {
    SpriteRef Header, Middle, Popup, Star;
    using Members = Fields<Field<&Look::Header>, Field<&Look::Middle>, Field<&Look::Popup>, Field<&Look::Star>>;
  };

  std::vector<Ref<Image>> StarImages;  ///< three, from the left
  Ref<Text> LevelText, PlayText, SelectBoosterText, FailText;
  Ref<Object> PreBoosterList;  ///< has a switch for each type
  Ref<Object> RestartParent, SubParent;
  Ref<MorvelButton> PlayButton;
  Ref<quillon::LevelStartLadderPopup> LevelStartLadderPopup;
  Ref<BaseSubOffer> FireworkRainSubOffer;  ///< a template
  Ref<quillon::SubOfferView> SubOfferView;
  Ref<Image> Tag;
  SpriteRef CoinTagSprite, TileRushTagSprite;
  Ref<Object> CoinTagParts, TileRushTagParts;
  Ref<Image> SeasonTag;  ///< gives way to the other two
  Ref<Text> MultiplierText;
  Ref<Image> HeaderBackground, MiddleBackground, PopupBackground;
  Look Hard, SuperHard;
  Ref<Object> InfoButton;  ///< explains the ladder, and lies on it
  using Members =
      Fields<BasePopup::Members, Field<&LevelStartPopup::StarImages>, Field<&LevelStartPopup::LevelText>,
             Field<&LevelStartPopup::PlayText>, Field<&LevelStartPopup::SelectBoosterText>,
             Field<&LevelStartPopup::FailText>, Field<&LevelStartPopup::PreBoosterList>,
             Field<&LevelStartPopup::RestartParent>, Field<&LevelStartPopup::SubParent>,
             Field<&LevelStartPopup::PlayButton>, Field<&LevelStartPopup::LevelStartLadderPopup>,
             Field<&LevelStartPopup::FireworkRainSubOffer>, Field<&LevelStartPopup::SubOfferView>,
             Field<&LevelStartPopup::Tag>, Field<&LevelStartPopup::CoinTagSprite>,
             Field<&LevelStartPopup::TileRushTagSprite>, Field<&LevelStartPopup::CoinTagParts>,
             Field<&LevelStartPopup::TileRushTagParts>, Field<&LevelStartPopup::SeasonTag>,
             Field<&LevelStartPopup::MultiplierText>, Field<&LevelStartPopup::HeaderBackground>,
             Field<&LevelStartPopup::MiddleBackground>, Field<&LevelStartPopup::PopupBackground>,
             Field<&LevelStartPopup::Hard>, Field<&LevelStartPopup::SuperHard>, Field<&LevelStartPopup::InfoButton>>;

  std::string GetName() const override { return restart_ ? "level_restart" : "level_start"; }
  void Initialize(bool restart, bool nextLevel);
  void SetUpSample() override;

  void PlayClicked();
  void ClickActionInfo();
  void ClosePopupClick(bool checkMute) override;
  using Actions =
      Methods<BasePopup::Actions, Method<&LevelStartPopup::PlayClicked>, Method<&LevelStartPopup::ClickActionInfo>>;

  /// Who has switched a booster on.
  enum class ChosenBy : std::uint8_t { Nobody, Player, UnlimitedTime, Tutorial };
  /// The level takes it from the loaded data.
  static void SetPreBooster(PreBooster& preBooster, ChosenBy by);

  void OnStep() override { CheckTimedBoosters(); }

 private:
  void OnEvent(CommonEvents::PreBoosterUsed e) override { TogglePreBooster(e.Type); }
  void OnEvent(CommonEvents::PreBoosterPurchaseSuccess e) override { TogglePreBooster(e.Type); }
  void OnEvent(CommonEvents::BoosterUpdated) override { SetPreBoosterCounts(); }
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void OnEvent(MetaEvents::CloseLevelStartPopup) override;

  void SlideLadderIn();
  void SetLevelTypeUI(LevelData::LevelType type);
  void SetTagActive(bool timeAttack);
  void SetStars(std::int32_t count);
  void SpawnSubOffers();

  PreBooster* SwitchOf(PreBoosterType type) const;
  /// False if a type has no switch.
  bool SetPreBoosterCounts();
  void SetUpPreBoosters(LevelData::LevelType type);
  void TogglePreBooster(PreBoosterType type);
  void CheckTimedBoosters();

  void SetBypass(bool bypass);
  void ProcessPlay();
  Task<> GoHome();

  bool restart_ = false;
  bool continue_ = false;
  bool isLeaving_ = false;
};

}  // namespace quillon
