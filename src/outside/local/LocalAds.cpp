/*
 * Plays an ad network with test ads. Calls that lead to news for the game queue it through Answer,
 * so the listener hears it in a later frame. The set loaded_ ties the steps together: FinishLoad
 * puts a kind in, and Show, or a banner's first sight, takes it out. Trouble is looked at along
 * the way to act out failures. Ads that fill the screen go from Load to Show to Open, and the end
 * of the TestAd window brings the reward and the closing notice.
 */
#include "outside/local/LocalAds.h"

#include "engine/Run.h"
#include "engine/core/EnumNames.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "outside/OutsideWindow.h"
#include "outside/local/TestAd.h"

namespace quillon {

constexpr double LoadSeconds = 0.2;
constexpr float BannerHeight = 156;  // in units of a canvas, as in its layout: 100 pixels of 1280

LocalAds::LocalAds(Run& run) : StandIn(run.Answers()), run_(run) {}

// The listener is looked up when the notice is delivered, not when it is queued; if there is none
// by then, the notice is dropped.
void LocalAds::Tell(std::function<void(AdsListener&)> notice) {
  Answer([this, notice = std::move(notice)] {
    if (listener_) notice(*listener_);
  });
}

AdInfo LocalAds::Describe(AdKind kind, const std::string& unit) const {
  return {.AdUnitId = unit,
          .Format = std::string(EnumName(kind)),
          .Network = "local",
          .CreativeId = "test_ad",
          .Revenue = Revenue,
          .RevenuePrecision = "exact"};
}

void LocalAds::Start(const Account& account) {
  Note("start", account.UserId);
  // Later starts are noted, but the game hears of only one initialisation.
  if (std::exchange(isStarted_, true)) return;
  Tell([this](AdsListener& game) {
    isInitialised_ = true;
    game.OnAdsInitialised();
  });
}

// Loading.

void LocalAds::Load(AdKind kind, const std::string& unit, const Texts&) {
  Note("load", EnumName(kind));
  Answer(LoadSeconds, [this, kind, unit] { FinishLoad(kind, unit); });
}

void LocalAds::FinishLoad(AdKind kind, const std::string& unit) {
  // The banner may have been destroyed while it was loading; then nobody is told.
  if (!listener_ || (kind == AdKind::Banner && !banner_)) return;
  // Network and Trouble count as they are when the loading ends, not when it was asked for. The
  // listener is called directly because this already runs in a later frame.
  if (!run_.Platform().IsNetworkReachable)
    return listener_->OnAdLoadFailed(kind, {"NoNetwork", "The device is offline."});
  if (Trouble == Fault::NothingToLoad) return listener_->OnAdLoadFailed(kind, {"NoFill", "There is no ad."});
  loaded_.insert(kind);
  listener_->OnAdLoaded(kind, Describe(kind, unit));
  CountBannerIfSeen();
}

// Ads that fill the screen.

void LocalAds::Show(AdKind kind, const std::string& unit, const std::string& customData) {
  Note("show", JsonValue::Object({{"kind", EnumName(kind)}, {"data", customData}}));
  const AdInfo ad = Describe(kind, unit);
  // Taken out before anything is decided, so one load is good for one attempt, even if that
  // attempt fails.
  const bool wasLoaded = loaded_.erase(kind);
  // The game hears neither that the ad was shown nor that it failed.
  if (Trouble == Fault::NeverShows) return;
  // OutsideWindow::Open throws while another window is open, so that case is reported as a failed
  // display instead.
  if (wasLoaded && Trouble != Fault::FailsToShow && !OutsideWindow::Front()) return Open(kind, ad);
  Tell(
      [kind, ad](AdsListener& game) { game.OnAdDisplayFailed(kind, ad, {"DisplayFailed", "The ad can't be shown."}); });
}

void LocalAds::Open(AdKind kind, const AdInfo& ad) {
  const bool isRewarded = kind == AdKind::Rewarded;
  TestAd& screen = *OutsideWindow::Open("TestAd").Owner().Get<TestAd>();
  screen.Begin(kind, [=, this](bool wasWatched) {
    // The reward is queued before the closing notice. An ad that wasn't watched to its end brings
    // only the latter.
    if (isRewarded && wasWatched && Trouble != Fault::ForgetsReward) {
      Tell([](AdsListener& game) { game.OnAdReward("reward", 1); });
    }
    Tell([kind, ad](AdsListener& game) { game.OnAdHidden(kind, ad); });
  });
  Tell([kind, ad](AdsListener& game) { game.OnAdDisplayed(kind, ad); });
  // In the editor the game counts an interstitial when it closes.
  if (!isRewarded && run_.Platform().Platform == Platform::Editor) return;
  // Reached by rewarded ads on every platform, and by the others outside the editor.
  Tell([kind, ad](AdsListener& game) { game.OnAdRevenuePaid(kind, ad); });
}

// The banner.

void LocalAds::CreateBanner(const std::string& unit, Color background) {
  Note("create_banner");
  const Object* original = Layouts::Find("TestBanner");
  if (!original) throw std::runtime_error("there is no layout for the banner");
  bannerUnit_ = unit;
  banner_ = Instantiate(*original);
  Scenes::Stay(*banner_);
  banner_->FindChild("Ground")->Get<Image>()->SetColor(background);
  // A new banner starts switched off, so it can load unseen and earns nothing before ShowBanner.
  banner_->SetActive(false);
}

// The argument isn't used: the unit given at creation counts, so the notices of loading and of
// revenue name the same one.
void LocalAds::LoadBanner(const std::string&) { Load(AdKind::Banner, bannerUnit_, {}); }

void LocalAds::ShowBanner() {
  if (banner_) banner_->SetActive(true);
  // Loading and showing may come in either order; both end in this check, and whichever is second
  // triggers the payment.
  CountBannerIfSeen();
}

void LocalAds::HideBanner() {
  if (banner_) banner_->SetActive(false);
}

void LocalAds::DestroyBanner() {
  Note("destroy_banner");
  if (banner_) std::exchange(banner_, {})->Destroy();
  // Otherwise a banner that was loaded but never seen would leave its mark, and the next one would
  // pay without having been loaded.
  loaded_.erase(AdKind::Banner);
}

/// Each banner that was loaded pays once, when it is first on the screen.
void LocalAds::CountBannerIfSeen() {
  // The erase stands last because it changes the set: a loaded banner that is still hidden must
  // stay marked until it is shown.
  if (!banner_ || !banner_->IsSwitchedOn() || !loaded_.erase(AdKind::Banner)) return;
  Tell([ad = Describe(AdKind::Banner, bannerUnit_)](AdsListener& game) { game.OnAdRevenuePaid(AdKind::Banner, ad); });
}

Rect LocalAds::BannerRectangle() const {
  const Vec2 screen = View::ScreenSize();
  // Canvas units become pixels by the ratio of the heights: on a canvas 2000 units high and a
  // screen of 1000 pixels, 156 units are 78 pixels.
  return {0, 0, screen.x, BannerHeight * screen.y / View::CanvasSize().y};
}

// Bookkeeping.

void LocalAds::Track(const std::string& event, const Texts& parameters) {
  JsonValue details = JsonValue::Object({parameters.begin(), parameters.end()});
  Note(event, std::move(details));
}

void LocalAds::RequestAdvertisingId(std::function<void(const std::string&)> received) {
  // The id is copied now, so a change before the answer arrives isn't seen.
  Answer([received, id = run_.Platform().AdvertisingId] { received(id); });
}

void LocalAds::ShowDebugger() {
  Note("debugger");
  // The call is noted even when another window keeps the report from opening.
  if (OutsideWindow::Front()) return;
  std::string report = JoinText("Test ads, ", isInitialised_ ? "started" : "not started");
  // The text is put together once, so loads that finish while the window is open don't appear in
  // it.
  for (const AdKind kind : EnumValues<AdKind>()) {
    report += JoinText("\n", EnumName(kind), loaded_.contains(kind) ? ": ready" : ": none loaded");
  }
  OutsideWindow& window = OutsideWindow::Open("AdsDebugger");
  window.Owner().FindChild("Card/Report")->Get<Text>()->SetContent(report);
  const auto close = [&window] { window.Close(); };
  window.Back.Add(close, &window);
  window.Owner().FindChild("Card/Okay")->Get<Button>()->Clicked.Add(close, &window);
}

}  // namespace quillon
