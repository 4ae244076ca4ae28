#pragma once

#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/purchase/PurchaseSuccessPopup.h"

namespace quillon {

struct ActiveSeason;

/// Explains the season in three pictures, and offers the gold pass to whoever lacks it.
class SeasonPassInfoPopup : public BasePopup {
 public:
  std::vector<Ref<Object>> AnimateObjects;  ///< they come in one after the other
  Ref<MorvelButton> GoldPassButton;         ///< its parent is all that is said of the gold pass
  Ref<Text> TutorialText1, TutorialText2, TutorialText3, GoldPassTitle, GoldPassBottom, GoldPassBottomDesc, TitleText,
      ActivateText;
  Ref<Image> ProgressIcon1, ProgressIcon2;
  using Self = SeasonPassInfoPopup;
  using Members = Fields<BasePopup::Members, Field<&Self::AnimateObjects>, Field<&Self::GoldPassButton>,
                         Field<&Self::TutorialText1>, Field<&Self::TutorialText2>, Field<&Self::TutorialText3>,
                         Field<&Self::GoldPassTitle>, Field<&Self::GoldPassBottom>, Field<&Self::GoldPassBottomDesc>,
                         Field<&Self::TitleText>, Field<&Self::ActivateText>, Field<&Self::ProgressIcon1>,
                         Field<&Self::ProgressIcon2>>;

  std::string GetName() const override;
  void Initialize(const std::shared_ptr<ActiveSeason>& activeSeason);
  void SetUpSample() override { ShowSample().Under(LifeToken()); }

  void ClosePopupClick(bool checkMute) override;
  void GoldPassActivateClicked();
  using Actions = Methods<BasePopup::Actions, Method<&Self::GoldPassActivateClicked>>;

 private:
  Task<> ShowSample();
};

/// Thanks for a gold pass that has come in a level, or after a start. At home it leads on to the track, where a
/// purchase goes at once.
class SeasonPassPurchaseSuccessPopup : public PurchaseSuccessPopup {
 public:
  std::vector<Ref<Object>> AnimateObjects, Fireworks;
  Ref<Text> TitleText, GoldPassText, GoldPassDescText, Reward1Text, Reward2Text, Reward3Text;
  using Self = SeasonPassPurchaseSuccessPopup;
  using Members = Fields<PurchaseSuccessPopup::Members, Field<&Self::AnimateObjects>, Field<&Self::Fireworks>,
                         Field<&Self::TitleText>, Field<&Self::GoldPassText>, Field<&Self::GoldPassDescText>,
                         Field<&Self::Reward1Text>, Field<&Self::Reward2Text>, Field<&Self::Reward3Text>>;

  /// What it thanks for is shown by this, and by nobody else.
  static void Open();

  std::string GetName() const override;
  Task<> Initialize();
  void SetUpSample() override { Initialize(); }
  void ClosePopupClick(bool checkMute) override;

 private:
  bool RaisesContinue() const override { return false; }
};

}  // namespace quillon
