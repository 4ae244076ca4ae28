#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelButton.h"
#include "home/character/Portrait.h"

namespace quillon {

/// Who is revealed, and where.
struct Reveal {
  Ref<Object> CharacterParent;  ///< is borrowed until the popup closes
  float Offset1 = 0;            ///< how much higher the person stands in the spotlights
  float Offset2 = 0;            ///< and in the photo
  SpriteRef ProfilePicture;
  SpriteRef BeforePicture;
  SpriteRef Background;  ///< of the photo
};

/// The end of an episode: spotlights, a flash, and the person's photo is posted beside one from before, while the likes
/// for it count up. A tap then sends the likes home, and the chest of the episode follows.
class RevealPopup : public BasePopup {
 public:
  /// From the end of the count until the heart has landed in the counter of home, which clears it.
  static inline ClassState<bool> IsAnimating;
  /// That heart. It outlives the popup, and the counter removes it.
  static inline ClassState<Ref<Object>> DummyLikeIcon;

  Ref<Image> RevealBackground;
  Ref<Image> SpotlightLeft, SpotlightRight;
  Ref<Image> IntroFlash;
  // What the flash brings.
  Ref<Object> BackgroundUIParent;
  Ref<Object> PostParent;
  Ref<quillon::Mask> Mask;
  Ref<Image> PhotoBackground;
  Ref<Object> PhotoStage;  ///< within the mask; the person stands on it as on the screen of home
  Ref<Text> NameText, EpisodeNameText, LikeCountText;
  Ref<Image> ProfilePictureImage, BeforeImage, HeartImage;
  Ref<Portrait> ProfilePortrait;  ///< over the picture, which only the sample shows
  Ref<Object> Celebration;        ///< an effect
  // The way on.
  Ref<Object> ContinueText;
  Ref<MorvelButton> BackgroundButton, BackgroundButton2;

  using Self = RevealPopup;
  using Members = Fields<BasePopup::Members, Field<&Self::RevealBackground>, Field<&Self::SpotlightLeft>,
                         Field<&Self::SpotlightRight>, Field<&Self::IntroFlash>, Field<&Self::BackgroundUIParent>,
                         Field<&Self::PostParent>, Field<&Self::Mask>, Field<&Self::PhotoBackground>,
                         Field<&Self::PhotoStage>, Field<&Self::NameText>, Field<&Self::EpisodeNameText>,
                         Field<&Self::LikeCountText>, Field<&Self::ProfilePictureImage>, Field<&Self::ProfilePortrait>,
                         Field<&Self::BeforeImage>, Field<&Self::HeartImage>, Field<&Self::Celebration>,
                         Field<&Self::ContinueText>, Field<&Self::BackgroundButton>, Field<&Self::BackgroundButton2>>;

  std::string GetName() const override { return "reveal"; }
  void Initialize(const Reveal& reveal);
  void SetUpSample() override;

  void ClickActionContinue();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickActionContinue>>;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  Task<> Present();
  Task<> Flash();
  void ShowPost();
  Task<> CountLikes();
  void ActivateContinue();

  void ShowLikes(std::int32_t count) const;
  void SetClickable(bool isClickable) const;
  void LiftCharacter(bool isLifted) const;
  void StopAnimations();
  static Task<> OpenChestBehindLikes();

  Reveal reveal_;
  std::int32_t level_ = 0;
  std::int32_t likeAmount_ = 0;
  std::vector<Sequence> loops_;
};

}  // namespace quillon
