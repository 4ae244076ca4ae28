/*
 * Stages the reveal: a flash, the finished person in a photo, a count of the likes and the way to
 * the chest. Initialize fills the popup and starts Present, which runs Flash, CountLikes and
 * ActivateContinue one after the other. A click on continue switches the popup off, lets a copy of
 * the heart punch, closes the popup and raises OpenEpisodeChest when the likes have settled. The
 * likes are only shown here; the wallet gets them when the chest opens.
 */
#include "home/episodes/RevealPopup.h"

#include <algorithm>

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/Motions.h"
#include "data/records/MetaEntity.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Canvas.h"
#include "events/SoundEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "home/frame/LikeUI.h"
#include "rewards/flights/Landing.h"

namespace quillon {

static void MoveBy(Transform& place, Vec2 offset) { place.SetAnchoredPosition(place.AnchoredPosition() + offset); }

void RevealPopup::OnCreated() {
  BasePopup::OnCreated();
  if (auto holder = MainAssetHolder::GetCommonAssetHolder()) HeartImage->Sprite = holder->LikeIcon;
  if (auto holder = MainAssetHolder::GetPopupAssetHolder()) RevealBackground->Sprite = holder->RevealPopupBackground;
}

void RevealPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Also needed when the popup goes before ShowPost or after ActivateContinue, as loops are
  // running then.
  StopAnimations();
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = false});
}

void RevealPopup::SetUpSample() {
  auto episodes = SampleEpisodes();
  auto card = episodes->GetVisitData(1);
  // Stands in for the character of the real scene. LiftCharacter needs a first child with a
  // Canvas, so the person gets one.
  Object& stand = Object::Make("Stand", &Owner());
  stand.Place().AddRect();
  Image& person = Object::Make("Person", &stand).Add<Image>();
  person.Sprite = card->ProfilePicture;
  person.Place().SetSize({1320, 1320});
  person.Owner().Add<Canvas>();
  Initialize({.CharacterParent = stand,
              .ProfilePicture = card->ProfilePicture,
              .BeforePicture = card->BeforePicture,
              .Background = episodes->GetCharacterData(1)->Place});
  // After Initialize, which does the opposite: it turns the picture off and shows the portrait.
  ProfilePictureImage->SetEnabled(true);
  ProfilePortrait->Owner().SetActive(false);
}

void RevealPopup::Initialize(const Reveal& reveal) {
  reveal_ = reveal;
  // Noted once, so that the name, the portrait and the likes belong to the same episode
  // throughout.
  level_ = PlayedGame().MetaEntity->MetaLevel;
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = false});
  EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::MetaRevealAmb});

  NameText->SetKey(CharacterNameKey(level_));
  ProfilePictureImage->Sprite = reveal.ProfilePicture;
  ProfilePictureImage->SetEnabled(false);
  ProfilePortrait->Show(level_);
  BeforeImage->Sprite = reveal.BeforePicture;
  PhotoBackground->Sprite = reveal.Background;
  if (auto person = PlayedGame().MetaData->GetCharacterData(level_)) {
    EpisodeNameText->SetKey(person->EpisodeNameKey);
    // The offsets are added to where the pictures are, so a second Initialize on the same popup
    // would move them again.
    MoveBy(ProfilePictureImage->Place(), {0, person->RevealPostTopProfileOffsetY});
    MoveBy(BeforeImage->Place(), person->RevealPostBottomBeforeOffsetY);
  }
  ShowLikes(0);
  // Both buttons stay off until the continue text starts to grow; a click during the show would
  // close it half done.
  SetClickable(false);
  Present();
}

Task<> RevealPopup::Present() {
  co_await Flash();
  co_await CountLikes();
  ActivateContinue();
}

// The photo.

/// Ends when all is white; the flash fades by itself.
Task<> RevealPopup::Flash() {
  // The character still hangs outside the popup, and would otherwise be hidden behind it during
  // the flash.
  LiftCharacter(true);
  Tweens::AnchoredMoveY(reveal_.CharacterParent, reveal_.Offset1, 0.3f).Relative();
  loops_ = {MotionOf(AnimationLoopLabel::RevealLeftSpotlightLoop).StartAnim(SpotlightLeft->Owner()),
            MotionOf(AnimationLoopLabel::RevealRightSpotlightLoop).StartAnim(SpotlightRight->Owner())};
  PlaySound(Sounds::RevealFlash);
  PlayHaptic(Haptic::RevealTask);

  const AnimationLoop& loop = MotionOf(AnimationLoopLabel::RevealFlashLoop);
  // The length of the fade-in, which is the moment when the screen is fully white.
  const float peak = loop.AnimationItems.At("fadein")->Duration;
  const Sequence flash = loop.StartAnim(IntroFlash->Owner(), {}, IntroFlash);
  // With a fade-in of 0.2 seconds the photo is put up 0.2 seconds into the flash, while the rest
  // of it plays on. The test for its end keeps the wait from hanging if the flash stops early.
  co_await Until([flash, peak] { return flash.HasEnded() || flash.Elapsed() >= peak; }).Under(LifeToken());
  ShowPost();
}

/// In front of the popup, though not in it yet.
void RevealPopup::LiftCharacter(bool isLifted) const {
  reveal_.CharacterParent->Children().front()->Get<Canvas>()->OverridesSorting = isLifted;
}

void RevealPopup::ShowPost() {
  Object& character = *reveal_.CharacterParent;
  // The upward move of Flash may still be running, and would pull the character away from the
  // place it gets below.
  Tweens::Kill(character);
  LiftCharacter(false);
  BackgroundUIParent->SetActive(true);
  PostParent->SetActive(true);
  Mask->SetEnabled(true);
  // First the parent, then the anchors and offsets, because these are measured against the parent.
  character.SetParent(PhotoStage.Get());
  character.Place().SetAnchors({0, 0}, {1, 1});
  // The same offset at both corners keeps the size of the stage and only shifts the character up
  // or down by Offset2.
  character.Place().SetOffsets({0, reveal_.Offset2}, {0, reveal_.Offset2});
  StopAnimations();
  Instantiate(*Celebration, &Owner());
  PlaySound(Sounds::RevealFirework);
}

void RevealPopup::StopAnimations() {
  // The list is emptied before the loops are killed, so a second call finds nothing to do.
  for (const Sequence& loop : std::exchange(loops_, {})) loop.Kill();
  for (const Ref<Image>& spotlight : {SpotlightLeft, SpotlightRight}) {
    // Called from OnDestroyed too, when the spotlights may be gone already.
    if (spotlight) spotlight->Owner().SetActive(false);
  }
}

// The likes.

Task<> RevealPopup::CountLikes() {
  co_await Seconds(1).Under(LifeToken());
  PlaySound(Sounds::RevealLikes);
  likeAmount_ = LikesForReveal(level_);
  const CountingPace pace =
      CountingPace::For(likeAmount_, PlayedGame().GameData->RevealLikeIncreaseDurationSeconds - 0.2);
  EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::RevealLikes});
  for (std::int32_t count = 0; count < likeAmount_;) {
    // The last step is cut to fit: 10 likes at 3 per tick show 3, 6, 9 and 10. With 0 likes the
    // loop is skipped, and Present goes on to the continue text.
    count = std::min(likeAmount_, count + pace.PerTick);
    ShowLikes(count);
    // Ticks can come faster than a punch lasts, so a new one starts only when the heart is at
    // rest.
    if (!Tweens::IsTweening(HeartImage->Owner())) Tweens::PunchScale(HeartImage->Owner(), {0.2f, 0.2f, 0}, 0.25f, 1);
    co_await Seconds(pace.TickSeconds).Under(LifeToken());
  }
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
}

void RevealPopup::ShowLikes(std::int32_t count) const {
  LikeCountText->SetContent(Localizer::GetLocalizedString("key_reveal_likes", std::to_string(count)));
}

// The way on.

void RevealPopup::SetClickable(bool isClickable) const {
  BackgroundButton->SetClickableStatus(isClickable);
  BackgroundButton2->SetClickableStatus(isClickable);
}

void RevealPopup::ActivateContinue() {
  *IsAnimating = true;
  EventBus<CommonEvents::AnimateLikeCount>::Raise({.Amount = likeAmount_, .IsReveal = true});
  auto arrived = [this] {
    if (!Owner().IsSwitchedOn()) return;  // it is on its way out already
    GiveInputBack(InputBlock::Prioritized);
    loops_.push_back(MotionOf(AnimationLoopLabel::RevealContinueScaleLoop).StartAnim(ContinueText));
  };
  // The buttons work from the start of the growth, but input is given back only at its end, when
  // the text begins to pulse.
  Tweens::Scale(ContinueText, 1, 0.5f).OnStarted([this] { SetClickable(true); }, this).OnCompleted(arrived, this);
}

void RevealPopup::ClickActionContinue() {
  InputBlock block(InputBlock::Prioritized);
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
  // Copied only now, so that it stands where the heart does even if the window has changed since the count.
  Object& heart = Instantiate(HeartImage->Owner(), Owner().Parent(), HeartImage->Place().Position());
  // The heart may be copied in the middle of a punch, and would keep that size.
  heart.Place().SetLocalScale(1);
  *DummyLikeIcon = heart;
  // The copy hangs beside the popup, not in it, so it stays visible when the popup is switched
  // off.
  Owner().SetActive(false);
  Run::Current().SoftenCut();
  EventBus<MetaEvents::RevealClosedSetCharacter>::Raise({});

  *IsAnimating = true;
  auto punched = [this] {
    EventBus<MetaEvents::RevealClosed>::Raise({});
    ClosePopupClickNoTutorial(true);
    // Only now, or a button would come up under the heart.
    EventBus<MetaEvents::SetUIElementTransition>::Raise({.Callback = [] { OpenChestBehindLikes(); }});
  };
  // The tween runs on the copied heart, as the popup itself is off. Its end closes the popup and
  // starts the way to the chest.
  Tweens::PunchScale(heart, {0.5f, 0.5f, 0.5f}, 0.35f, 1, 1).OnCompleted(punched, this);
  block.HandOver();
}

Task<> RevealPopup::OpenChestBehindLikes() {
  // The popup is closed by now, so the wait can't hang on its life and takes the common token.
  // Both the like display and the heart must have come to rest before the chest opens.
  co_await Until([] { return !*LikeUI::IsAnimating && !*IsAnimating; }).Under(MorvelBase::CancellationToken());
  EventBus<MetaEvents::OpenEpisodeChest>::Raise({});
}

}  // namespace quillon
