#pragma once
#include <memory>
#include <optional>

#include "engine/draw/animation/SkeletonView.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

/// Where the rewards of an episode come from, in units of the canvas from the middle of the screen.
inline constexpr Vec2 EpisodeChestMouth{0, -245};

/// The bar that shows how many tasks of the episode are done, with the episode's chest at its end. After the reveal it
/// opens the chest, which books the last task, and leads on to the next person.
class EpisodeProgressController : public MorvelSubscriber,
                                  public IEventReceiver<MetaEvents::MetaDataInitialized>,
                                  public IEventReceiver<CommonEvents::EntitiesLoaded>,
                                  public IEventReceiver<MetaEvents::SetEpisodeProgress>,
                                  public IEventReceiver<MetaEvents::RevealTaskClicked>,
                                  public IEventReceiver<MetaEvents::OpenEpisodeChest>,
                                  public IEventReceiver<MetaEvents::CharacterReInitialized> {
 public:
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> ProgressText;
  Ref<SkeletonView> ChestObject;
  std::vector<float> ChestJumpCurve;  ///< shares of its way up or down, evenly spread over the time

  using Self = EpisodeProgressController;
  using Members = Fields<Field<&Self::ProgressBar>, Field<&Self::ProgressText>, Field<&Self::ChestObject>,
                         Field<&Self::ChestJumpCurve>>;

  void OnStarted() override;

 private:
  void OnEvent(MetaEvents::MetaDataInitialized e) override { metaData_ = e.MetaData; }
  void OnEvent(CommonEvents::EntitiesLoaded) override { Refresh(FillMode::AtOnce); }
  void OnEvent(MetaEvents::SetEpisodeProgress e) override {
    Refresh(e.Animate ? FillMode::Animated : FillMode::AtOnce);
  }
  void OnEvent(MetaEvents::RevealTaskClicked) override;
  void OnEvent(MetaEvents::OpenEpisodeChest) override;
  void OnEvent(MetaEvents::CharacterReInitialized) override;

  void Refresh(FillMode mode) const;
  void ScaleBar(float scale) const;
  void FinishEpisode();
  Task<> GoOnToNextCharacter();

  std::shared_ptr<MetaData> metaData_;
  bool checkingValidCharacter_ = false;
  std::optional<InputBlock> curtainBlock_;
};

}  // namespace quillon
