#pragma once
#include <cstdint>
#include <memory>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/LocalizationEvents.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/character/Portrait.h"
#include "home/visit/VisitScreen.h"

namespace quillon {

/// The card of one person: grey while the episode lies ahead, with a bar while it is played, and with the new look
/// beside the old one when it is done.
class VisitCharItem : public BaseRecycleScrollItem,
                      public IEventReceiver<MetaEvents::CompletedMetaTask>,
                      public IEventReceiver<MetaEvents::MetaLevelUpdate>,
                      public IEventReceiver<MetaEvents::UpdateNewCharacterUI>,
                      public IEventReceiver<LocalizationEvents::LocaleLanguageChanged> {
 public:
  enum class VisitStatus : std::int32_t { Inactive, Incomplete, Complete };

  Ref<Object> CharParent;
  Ref<Object> MoreCharactersComingParent;  ///< in place of the card, in the row at the top
  Ref<Image> CharImage;                    ///< the background; like the next it has a `ColorShift` that greys it
  Ref<Image> CharProfileImage;
  Ref<Portrait> CharPortrait;  ///< in its place once the person is known
  Ref<Object> NameParent;
  Ref<Text> CharName, EpisodeName;
  Ref<Object> LockBackground, LockIcon, DarkOverlay;
  Ref<Object> VisitButton;  ///< of a finished person: a keepsake of the old look
  Ref<Image> BeforeImage;
  Ref<Object> CompletedPanelUI;
  Ref<Object> Seperator;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> ProgressText;

  using Self = VisitCharItem;
  using Members = Fields<Field<&Self::CharParent>, Field<&Self::MoreCharactersComingParent>, Field<&Self::CharImage>,
                         Field<&Self::CharProfileImage>, Field<&Self::CharPortrait>, Field<&Self::NameParent>,
                         Field<&Self::CharName>, Field<&Self::EpisodeName>, Field<&Self::LockBackground>,
                         Field<&Self::LockIcon>, Field<&Self::DarkOverlay>, Field<&Self::VisitButton>,
                         Field<&Self::BeforeImage>, Field<&Self::CompletedPanelUI>, Field<&Self::Seperator>,
                         Field<&Self::ProgressBar>, Field<&Self::ProgressText>>;

  void UpdateUI();
  VisitStatus Status() const { return status_; }  ///< nothing in this game calls it
  /// -1 for the row at the top.
  std::int32_t GetCharacterLevel() const;

  /// Leads to a finished person, as the player has dressed them.
  void OnVisitClicked();
  using Actions = Methods<Method<&VisitCharItem::OnVisitClicked>>;

  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override;

 private:
  void OnEvent(MetaEvents::CompletedMetaTask) override { UpdateUI(); }
  void OnEvent(MetaEvents::MetaLevelUpdate) override { UpdateUI(); }
  void OnEvent(MetaEvents::UpdateNewCharacterUI) override { UpdateUI(); }
  void OnEvent(LocalizationEvents::LocaleLanguageChanged) override { UpdateUI(); }

  void ShowCard(const MetaVisitData& card, const MetaEntity& meta);
  void SetProgressBar() const;
  void ArrangeCompletedUIPanels(const MetaVisitData& card, const MetaEntity& meta) const;

  std::shared_ptr<VisitScreenItemModel> model_;
  VisitStatus status_ = VisitStatus::Inactive;
};

}  // namespace quillon
