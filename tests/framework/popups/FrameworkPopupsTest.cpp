/*
 * Opens the update, made-changes and rewarded-video popups from the real assets and checks what
 * taps on their buttons bring about. The fixture builds by hand the little they need: a game, a
 * shell, and a canvas with a PopupManager and its dim. Open waits out the arrival and Tap presses
 * a button at its place on the screen. The outcome is then read from the platform, the heard
 * events and the coins.
 */
#include "app/start/MadeChangesPopup.h"
#include "app/start/UpdateRequiredPopup.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/Log.h"
#include "engine/draw/View.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Input.h"
#include "engine/ui/Canvas.h"
#include "events/FirebaseEvents.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/purchase/RewardedVideoPopup.h"
#include "program/GameController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// The framework's own popups, in their real layouts and under a finger.
class FrameworkPopupsTest : public GameTest {
 protected:
  FrameworkPopupsTest() : GameTest(RealAssets()) {
    Object& game = Object::Make("Game");
    game.Add<GameController>().MainCurrencyEntity = std::make_shared<CurrencyEntity>();
    *MainAssetHolder::Current = std::make_shared<MainAssetHolder>();
    Object::Make("Shell").Add<MorvelBase>();
    Object& room = Object::Make("Popups");
    room.Add<Canvas>().Layer = SortingLayer::Popup;
    room.Add<TapReceiver>();
    Object& dim = Object::Make("Dim", &room);
    dim.SetActive(false);
    dim.Place().AddRect();
    dim.Add<MorvelButton>();
    Manager = room.Add<PopupManager>();
    Manager->PopupBg = dim.Add<Image>();
    // Raised with its defaults, the event leaves input unblocked, so that taps get through.
    EventBus<CoreEvents::InputStateChange>::Raise({});
  }
  // Input is reached through static calls, so what one test pressed is cleared before the next
  // begins.
  ~FrameworkPopupsTest() override { Input::Reset(); }

  template <class T, class... Arguments>
  Ref<T> Open(std::string_view layout, Arguments... arguments) {
    Ref<T> popup = Manager->ShowLayout<T>(layout, {}, arguments...);
    // Waits until the popup has bounced in, so that Tap finds the buttons at their final places.
    Play(0.6);
    return popup;
  }
  void Tap(const BasePopup& popup, std::string_view button) {
    // Press and release each get a frame to be handled in. After the second one a popup closed by
    // the tap is gone, so its Ref can be tested right away.
    Vec2 place = View::ToScreen(popup.Owner().FindChild(button)->Place().WorldCenter());
    Input::Press(place);
    Frame();
    Input::Release(place);
    Frame();
  }

  Ref<PopupManager> Manager;
  Heard<CoreEvents::OpenFirstScene> Restarts;
};

TEST_F(FrameworkPopupsTest, APopupBouncesInBeforeItsOpenerIsCalled) {
  int arrived = 0;
  Ref<BasePopup> popup = Manager->Show<MadeChangesPopup>({.TweenCallback = [&] { arrived++; }});
  EXPECT_EQ(popup->Place().LocalScale().x, 0);
  float largest = 0;
  // The scale grows from 0 past 1 and settles at 1 within these 17 frames. The end value alone
  // wouldn't show the bounce, so the largest one is kept.
  for (int frame = 0; frame < 17; frame++) Frame(), largest = std::max(largest, popup->Place().LocalScale().x);
  EXPECT_GT(largest, 1);
  EXPECT_FLOAT_EQ(popup->Place().LocalScale().x, 1);
  EXPECT_EQ(arrived, 0) << "a moment later";
  Play(0.1);
  EXPECT_EQ(arrived, 1);

  popup = Manager->Show<MadeChangesPopup>({.TweenCallback = [&] { arrived++; }});
  // The popup is dismissed before a single frame has passed. Its callback must be dropped with it,
  // so the count stays at 1 even after the time an arrival takes.
  EventBus<CommonEvents::DismissBasePopup>::Raise({.Popup = popup});
  Play(0.6);
  EXPECT_EQ(arrived, 1) << "it never arrived";
}

TEST_F(FrameworkPopupsTest, AnUpdateCanWait) {
  // The false means that the update may be put off, which leaves Later to be tapped below.
  auto popup = Open<UpdateRequiredPopup>("UpdateRequiredPopup", false, std::string("3"));
  EXPECT_TRUE(*UpdateRequiredPopup::IsUpdatePopActive);
  EXPECT_NE(popup->DescriptionText->Content(), "") << "there is nothing special to say about update 3";
  Tap(*popup, "Content/Update");
  EXPECT_EQ(Game.Platform().OpenedUrls, std::vector<std::string>{popup->GameConfig->AndroidMarketUrl});
  // On this platform there is no store to open, so the second tap adds nothing to the one address.
  Game.Platform().Platform = Platform::Other;
  Tap(*popup, "Content/Update");
  EXPECT_EQ(Game.Platform().OpenedUrls.size(), 1u);

  // Later removes the popup, takes back the static flag and asks for the first scene once.
  Tap(*popup, "Content/Later");
  EXPECT_FALSE(popup);
  EXPECT_EQ(Restarts.Events.size(), 1u);
  EXPECT_FALSE(*UpdateRequiredPopup::IsUpdatePopActive);
}

TEST_F(FrameworkPopupsTest, AnUpdateCanBeNecessary) {
  auto popup = Open<UpdateRequiredPopup>("UpdateRequiredPopup", true, std::string("0"));
  // Both ways out are hidden, and the back key is tried as the third: it must neither close the
  // popup nor ask for the first scene.
  EXPECT_FALSE(popup->CancelParent->IsActive());
  EXPECT_FALSE(popup->Owner().FindChild("Close")->IsActive());
  popup->BackButtonAction();
  Frame();
  EXPECT_TRUE(popup);
  // The flag is false although the popup is open, unlike in AnUpdateCanWait.
  EXPECT_FALSE(*UpdateRequiredPopup::IsUpdatePopActive);
  EXPECT_TRUE(Restarts.Events.empty());
}

TEST_F(FrameworkPopupsTest, ANewGameBeginsAfterTheNews) {
  auto popup = Open<MadeChangesPopup>("MadeChangesPopup");
  Tap(*popup, "Content/Continue");
  // The tap alone changes nothing yet; the wish to restart comes within the next 1.1 seconds, and
  // no OpenFirstScene is raised for it.
  EXPECT_TRUE(popup && Restarts.Events.empty());
  Play(1.1);
  EXPECT_TRUE(Game.WantsToRestart());

  Game.Platform().Platform = Platform::Ios;
  Tap(*popup, "Close");
  EXPECT_FALSE(popup);
  EXPECT_EQ(Restarts.Events.size(), 1u);
}

// Says that a film is ready whatever happens, so that in the test only the network stands in the
// way of Watch.
class FilmsReady : public MediationSDKController {
 public:
  bool IsRewardedAdReady() const override { return true; }
};

TEST_F(FrameworkPopupsTest, AFilmIsWorthItsCoins) {
  Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
  // The shop's reward comes from this feature value, so it is set before the popup opens and shows
  // "+50".
  VeskClient::SetFeatureValue(
      Features::KeyRewardedConfig,
      std::make_shared<VeskRewardedConfig>(VeskRewardedConfig{.ShopOffer = {.RewardCoinAmount = 50}}));
  Object::Make("Ads").Add<FilmsReady>();
  Object& rewards = Object::Make("Rewards");
  Game::Instance()->RewardMechanicController = rewards.Add<RewardMechanicController>();
  Game::Instance()->RewardAnimationController = rewards.Add<RewardAnimationController>();
  Heard<SDKEvents::ShowRewarded> films;
  Heard<FirebaseEvents::RewardedNotReady> excuses;
  // A reference follows the balance as it changes, as long as the entity itself isn't replaced.
  const std::int32_t& coins = Game::Instance()->MainCurrencyEntity->Coins;

  auto popup = Open<RewardedVideoPopup>("RewardedVideoPopup", RewardedVideoPopupType::Shop);
  EXPECT_EQ(popup->coinCount->Content(), "+50");
  Game.Platform().IsNetworkReachable = false;
  Tap(*popup, "Content/Watch");
  EXPECT_TRUE(films.Events.empty());
  EXPECT_EQ(excuses.Events.size(), 1u);
  EXPECT_TRUE(popup->warningContainer->WarningContainer->IsActive());

  Game.Platform().IsNetworkReachable = true;
  Tap(*popup, "Content/Watch");
  ASSERT_EQ(films.Events.size(), 1u);
  // The test answers in place of the film. A false pays nothing and keeps the popup open; a true
  // pays the 50 coins and closes it.
  films.Events[0].RewardResultAction(false);
  EXPECT_EQ(coins, 0);
  EXPECT_TRUE(Manager->IsAnyPopupActive());
  films.Events[0].RewardResultAction(true);
  EXPECT_EQ(coins, 50);
  EXPECT_FALSE(Manager->IsAnyPopupActive());

  // The config above has an offer for the shop only, so this one is worth 0. Even a film seen to
  // its end leaves the coins at 50 and the popup open.
  popup = Open<RewardedVideoPopup>("RewardedVideoPopup", RewardedVideoPopupType::LevelWin);
  EXPECT_EQ(popup->coinCount->Content(), "+0");
  Tap(*popup, "Content/Watch");
  // Index 1, because the film from the shop is still the first in the list.
  films.Events[1].RewardResultAction(true);
  EXPECT_EQ(coins, 50);
  EXPECT_TRUE(Manager->IsAnyPopupActive());
}

}  // namespace
}  // namespace quillon
