/*
 * Leads the popup from an offer with a button through a download to either the next screen or the
 * offer again. Initialize keeps the request, whose flags decide the looks, the labels and what
 * follows success. For a splash request a click only raises an event and closes the popup;
 * otherwise the downloader does the work and reports to ShowProgress. Callbacks hold a Ref and
 * test it first, since the popup may be gone when they arrive.
 */
#include "app/content/DownloadPopup.h"

#include "app/content/ContentDownloader.h"
#include "data/Game.h"
#include "engine/Run.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/edit/CharacterEdit.h"
#include "popups/CombinedPopupManager.h"
#include "popups/WarningText.h"

namespace quillon {

template const ComponentType& ComponentType::Of<DownloadPopup>();

void DownloadPopup::Initialize(const DownloadRequest& request) {
  request_ = request;
  if (const auto art = MainAssetHolder::GetPopupAssetHolder()) ExclamationImage->Sprite = art->Exclamation;
  if (const auto art = MainAssetHolder::GetCommonAssetHolder()) {
    ProgressBackground->Sprite = art->ProgressBarBackground;
    ProgressBackground->Tint = art->ProgressBarInnerColor;
  }
  ProgressBar->Initialize(100, 0);
  ContinueRoot->SetActive(true);
  ProgressRoot->SetActive(false);
  // It takes IsForce and IsSplash together to bar both ways out; with IsForce alone the close
  // button isn't touched here.
  if (HoldsUpTheStart()) {
    CloseButton->Owner().SetActive(false);
    DisableBackButton = true;  // there would be nothing left to try again with
  }
  GiveInputBack();
  ScreenBlocker->SetActive(true);

  const bool notifies = request.IsSplash || request.Visit || request.IsFeature;
  NotifyRoot->SetActive(notifies);
  NewCharsBackground->SetActive(!notifies);
  Transform& words = DownloadText->Place();
  // The shift is added to the present position, so this is meant to run once for each popup: a
  // second call would move the words by another 57.
  if (notifies) words.SetAnchoredPosition(words.AnchoredPosition() + Vec2{0, 57});
  DownloadText->SetKey(request.Visit || request.IsFeature ? "key_downloadrequired_2" : "key_downloadrequired");
  TitleText->SetKey(request.IsSplash || request.IsFeature ? "key_update" : "key_new_character");
}

void DownloadPopup::DownloadClick() {
  // Tested before anything changes, so the button stays in place for the next click.
  if (!Run::Current().Platform().IsNetworkReachable) {
    LogManager::Log("Error. Check internet connection!");
    return ThrowWarning();
  }
  if (request_.IsSplash) {
    EventBus<CoreEvents::RetryContentDownload>::Raise({});
    return ClosePopupClick(true);
  }
  ContinueRoot->SetActive(false);
  // A second try begins at 0 again. The bar itself appears only with the first report, in
  // ShowProgress.
  ProgressBar->Initialize(100, 0);
  Ref(ContentDownloader::Instance())
      ->DownloadContentBundles(GetDownloadBundles(), DownloadType::Background, [self = Ref(this)](const auto& report) {
        if (self && self->IsActive() && !self->Owner().IsDying()) self->ShowProgress(report);
      });
}

// Feature requests are marked as downloading so that the outcome can be settled for them.
// Otherwise the one label is that of the wanted person, and a level past the last gives an empty
// list: with 12 people, level 12 has a label and level 13 has none.
ContentLabels DownloadPopup::GetDownloadBundles() const {
  const Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  if (request_.IsFeature) return downloader->GetForegroundRequestLabels(ContentDownloader::Mark::AsDownloading);
  if (request_.LoadedLevel > downloader->CharacterCount()) return {};
  return {ContentDownloader::CharacterLabel(request_.LoadedLevel)};
}

void DownloadPopup::ShowProgress(const DownloadProgress& report) {
  // The fraction is cut off, so 99.9 still shows 99% and only a full 100 shows 100%.
  const std::int32_t percent = std::min(std::int32_t(report.Progress), 100);
  ProgressText->SetContent(JoinText(percent, "%"));
  // A movement that began anew in every frame would never get anywhere.
  if (percent != ProgressBar->GetCurrentInt()) ProgressBar->SetFillAmount(percent);
  // None means that the download is still running; what follows happens only for a final status.
  if (report.Status == ContentStatus::None) return ProgressRoot->SetActive(true);

  const Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  downloader->ContentDownloadStatus = ContentDownloader::ContentStatus::Valid;
  if (report.Status == ContentStatus::Failed) return OfferAnotherTry();
  if (request_.IsFeature || request_.Visit) {
    ClosePopupClickNoTutorial(false);
    if (request_.Visit) CharacterEdit::Open(PlayedGame().MetaData, request_.LoadedLevel);
    return;
  }
  // The popup stays open while she is loaded, and OnCached decides whether it closes.
  downloader->CacheCharacter(request_.LoadedLevel, [self = Ref(this)](std::int32_t charLevel) {
    if (self) self->OnCached(charLevel);
  });
}

/// Nobody is led on to a person who can't come in.
void DownloadPopup::OnCached(std::int32_t charLevel) {
  if (charLevel <= 0) return OfferAnotherTry();
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  // The manager is looked up before closing, so without one the popup stays open instead of
  // leading nowhere.
  if (!popups || request_.IsForce || request_.IsSplash) return;
  ClosePopupClickNoTutorial(false);
  popups->OpenNewCharacterPopup(/*finished=*/false);
}

// Serves both a failed download and a person who couldn't be loaded. The request is unchanged, so
// the next click asks for the same thing. The button is shown again before the warning is placed
// at it.
void DownloadPopup::OfferAnotherTry() {
  ContinueRoot->SetActive(true);
  ProgressRoot->SetActive(false);
  ThrowWarning();
}

void DownloadPopup::ThrowWarning() {
  WarningText->ThrowInternetWarning(ContinueButton->Place().Position());
  GiveInputBack();
}

// Cleared on destruction, so the flag falls whichever way the popup was closed. The downloader may
// already be gone.
void DownloadPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  if (ContentDownloader* downloader = ContentDownloader::Instance()) downloader->DownloadPopupActive = false;
}

}  // namespace quillon
