/*
 * Plays the game from its start with scripted servers and slow, failing or absent content, and
 * checks what the downloader, the popups around it and the debug entry make of it. A Player runs
 * the whole game, so most tests first idle or close popups to get past the start. Content is then
 * asked for directly or by taps, and results are read from callbacks, events and the screen. The
 * settings given to the Player decide how fast packs arrive and which of them fail.
 */
#include <gtest/gtest.h>

#include "app/CommonPopupManager.h"
#include "app/content/ContentDownloader.h"
#include "app/content/DownloadPopup.h"
#include "app/start/GdprPopup.h"
#include "app/start/SplashScene.h"
#include "config/models/SupportData.h"
#include "data/Game.h"
#include "data/assets/TileData.h"
#include "data/persistence/SaveManager.h"
#include "devtools/debug/DebugEntry.h"
#include "engine/Run.h"
#include "engine/draw/View.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsData.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "support/Heard.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

// Needs a living instance: the first test below waits until there is one before it calls this.
ContentDownloader& Downloader() { return *ContentDownloader::Instance(); }
ContentPacks& Packs() { return Run::Current().ContentPacks(); }

/// Two features wish for content during the start, an urgent one and one that can wait. Packs of people stand for it.
class ContentRequestsTest : public testing::Test {
 protected:
  PlayerStart Asking(PlayerStart::Pairs settings) {
    // Runs while the Player is being set up, so the requests are in place before the start looks
    // for them. It writes to the fixture, which outlives the Player in each test.
    auto ask = [this](Game&) {
      for (const auto& [label, priority] :
           {std::pair("Char5", ContentRequest::AtStart), {"Char6", ContentRequest::Later}}) {
        // A callback that gets null notes "none", so Told shows both who was called and with what.
        Downloader().AddRequest(ContentRequest::For<std::string>(
            label, {label}, priority,
            [this, label](const auto& text) { Told.push_back(JoinText(label, text ? " loaded" : " none")); }));
      }
    };
    return {.Level = 5, .Settings = std::move(settings), .Arrange = ask};
  }

  Lines Told;
};

TEST_F(ContentRequestsTest, WhatRodeAlongIsNotCalledBackUntilSomebodyCannotWait) {
  Player player(Asking({}));
  // The instance is tested first, as Downloader() would otherwise follow a null pointer in the
  // early frames.
  ASSERT_TRUE(player.Await([] { return ContentDownloader::Instance() && Downloader().IsValidOrBackground(); }));
  EXPECT_EQ(Downloader().GetRequestStatus("Char5"), DownloadStatus::Downloaded);
  EXPECT_EQ(Downloader().GetRequestStatus("Char6"), DownloadStatus::Pending);
  // The pack for Char5 has been downloaded, yet nobody has been called: the status of a pack and
  // the call to its requester are separate steps.
  EXPECT_EQ(Told, Lines());
  player.Idle();
  Downloader().CallBackForgottenRequests();
  // Sorted because the order of the calls is no part of what is tested.
  std::ranges::sort(Told);
  EXPECT_EQ(Told, (Lines{"Char5 none", "Char6 loaded"}));
}

TEST_F(ContentRequestsTest, WithoutANetworkAllAreToldNone) {
  Player player(Asking({{"network", "off"}}));
  // No CallBackForgottenRequests is needed here: without a network the start itself answers both
  // requests.
  player.Idle();
  EXPECT_EQ(Told, (Lines{"Char5 none", "Char6 none"}));
}

TEST_F(ContentRequestsTest, OneThatFailsIsToldNoneInTheEnd) {
  Player player(Asking({{"content_failing", "Char6"}}));
  player.Idle();
  Downloader().CallBackForgottenRequests();
  EXPECT_EQ(Downloader().GetRequestStatus("Char6"), DownloadStatus::Failed);
  // Exactly one: the start and the late call together must not tell the same requester twice.
  EXPECT_EQ(std::ranges::count(Told, "Char6 none"), 1);
  EXPECT_EQ(player.Screen(), "home");
}

TEST(ContentDownloader, ReportsTheEndOfADownloadThatCouldBeWatched) {
  Player player({.Level = 5, .Settings = {{"content_bytes_a_second", "10"}}});
  player.Idle();
  player.Wait(5);
  // Begins to listen only after the start has settled, so the start's own downloads aren't
  // counted.
  const Heard<FirebaseEvents::DownloadStatus> reports;
  std::vector<DownloadProgress> steps;
  auto note = [&](const DownloadProgress& step) { steps.push_back(step); };
  // At 10 bytes a second, packs of 300 bytes would take 30 seconds, and the report below would
  // have to say about 30,000 milliseconds.
  const double seconds = double(Packs().DownloadSize({"Char5", "Char6"})) / 10;
  Downloader().DownloadContentBundles({"Char5", "Char6"}, DownloadType::Background, note);
  player.Wait(seconds + 0.2);
  EXPECT_TRUE(std::ranges::is_sorted(steps, {}, &DownloadProgress::Progress));
  // Progress may stand still but not fall, and the app may be told only once that it can open.
  EXPECT_EQ(std::ranges::count(steps, true, &DownloadProgress::IsValidToOpenApp), 1);
  ASSERT_EQ(reports.Events.size(), 2u);
  EXPECT_EQ(reports.Events[1].DownloadName, "Char5,Char6");
  EXPECT_EQ(reports.Events[1].Trigger, "Background");
  EXPECT_NEAR(double(reports.Events[1].DownloadTime), seconds * 1000, 100);

  // Content that is on the device answers inside the call, with a single step of 100, and sends no
  // further report.
  steps.clear();
  Downloader().DownloadContentBundles({"Char5"}, DownloadType::Splash, note);
  ASSERT_EQ(steps.size(), 1u) << "it is there already";
  EXPECT_TRUE(steps[0].Progress == 100 && steps[0].IsValidToOpenApp);
  EXPECT_EQ(reports.Events.size(), 2u);
}

TEST(ContentDownloader, AsksSomebodyElseWhenItsHostIsSilent) {
  Player player({.Level = 5});
  player.Idle();
  // The host answers only after 60 seconds. The check gives up on it after about 5: it still runs
  // at 4.9 and has succeeded at 5.1.
  player.Servers().Script("/quillon/Web/ping.json", {200, "{}", 60});
  const Task<bool> check = ContentDownloader::CheckInternetConnection();
  player.Wait(4.9);
  EXPECT_TRUE(check.IsRunning());
  player.Wait(0.2);
  ASSERT_TRUE(check.IsDone() && check.Result());
  for (const ServiceRequest& request : player.Servers().Asked()) {
    // The game's own KWZ header must not go out with the request to /users.
    if (request.Path == "/users") EXPECT_FALSE(request.Headers.contains("KWZ"));
  }
}

TEST(ContentDownloader, CachesOnlyPeopleWhoAreOnTheDevice) {
  Player player({.Level = 5});
  player.Idle();
  std::vector<std::int32_t> answers;
  auto note = [&](std::int32_t level) { answers.push_back(level); };
  std::vector<bool> isNextReady;
  auto askForNext = [&] {
    // Asks on behalf of level 3, so the answer depends on Char4: no before its download, yes
    // after.
    Downloader().IsValidToOpenNextCharacter(3, [&](bool answer) { isNextReady.push_back(answer); });
  };
  Downloader().CacheCharacter(7, note);
  Downloader().CacheCharacter(4, note);
  askForNext();
  Packs().Download({"Char4"});
  player.Wait(0.1);
  askForNext();
  Downloader().CacheCharacter(4, note);  // while the first still loads
  player.Wait(0.1);
  // Level 7 and level 4 are both refused with -1 while their packs are absent. Once Char4 is
  // there, the same request is answered with the level itself.
  EXPECT_EQ(answers, (std::vector<std::int32_t>{-1, -1, 4}));
  EXPECT_EQ(isNextReady, (std::vector{false, true}));
}

TEST(ContentDownloader, BringsTheChosenTileSetOrKeepsTheUsualOne) {
  // The empty name lets the chosen set arrive, which replaces the tile data. With "tile_sets_2"
  // failing, the original data stays and the set has no content.
  for (const std::string failing : {"", "tile_sets_2"}) {
    auto choose = [](Game& game) { game.UserEntity->CosmeticSettingsEntity->SelectedTileSet = 2; };
    Player player({.Level = 5, .Settings = {{"content_failing", failing}}, .Arrange = choose});
    player.EnterLevel();
    EXPECT_EQ(player.Game().TileData == player.Game().OriginalTileData, !failing.empty());
    EXPECT_EQ(Downloader().GetTileSetContent(2) == nullptr, !failing.empty());
    EXPECT_FALSE(Downloader().CheckAndDownloadTileSet(99).Result()) << "there is no such set";
  }
}

TEST(DownloadPopup, FetchesAPersonAtHomeAndLeadsOnToHer) {
  // The first download fails because of the setting, and the low speed makes the second last long
  // enough to be seen at 50%.
  Player player({.Level = 5, .Settings = {{"content_failing", "Char4"}, {"content_bytes_a_second", "10"}}});
  player.ClosePopups();
  CommonPopupManager::Instance()->OpenDownloadPopup({.LoadedLevel = 4});
  player.Tap("Download");
  player.Wait(0.2);
  EXPECT_TRUE(player.Sees("Not ready yet"));

  // Takes the fault away, so the same button now succeeds. It must not react while the download
  // runs.
  Packs().Faults.clear();
  player.Tap("Download");
  ASSERT_TRUE(player.Await([&] { return player.Sees("50%"); }));
  EXPECT_FALSE(player.CanTap("Download"));
  player.AwaitPopup("new_character");
  EXPECT_FALSE(player.IsOpen("download"));
  EXPECT_TRUE(Downloader().CachedMetaCharHandlers.at(4).Result());
}

TEST(GdprPopup, OpensItsLinksAndRemembersTheConsent) {
  Player player({.Level = 5});
  // The slow answer holds up the start, which leaves the popup on the screen while the test taps
  // its links.
  player.Servers().Script("/quillon/RemoteConfig/*", {200, "{}", 4});  // time to read
  player.Wait(1);
  SplashScene::ShowGdprPopup();
  player.Wait(1);
  const Ref<Text> terms = World::Find<ClickableText>()->Owner().Get<Text>();
  // Link -1 stands for a letter outside the links. Tapping it must open nothing, so three taps
  // give two addresses.
  for (int link : {-1, 0, 1}) {
    const auto letter = std::ranges::find(terms->Letters().Characters(), link, &TextCharacter::Link);
    // Letters are placed within the text's own rectangle, so their centre goes through the
    // object's world matrix and then to the screen.
    player.TapAt(View::ToScreen(terms->Place().World() * letter->Ink.Center()));
  }
  const GameData& data = *player.Game().GameData;
  EXPECT_EQ(Run::Current().Platform().OpenedUrls, (Lines{data.TermsOfServicesUILink, data.PrivacyPolicyUILink}));
  player.Tap("Ok");
  EXPECT_EQ(UtilsData::GetInt("are_terms_accepted"), 1);
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
}

TEST(DebugEntry, OpensAnyLevelThatThereIs) {
  Player player({.Level = 5});
  player.ClosePopups();
  // A level beyond the last is refused with a warning, and the player stays at home.
  OpenDebugLevel(99'999, OpenedFrom::Home);
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  ASSERT_FALSE(player.Warnings().empty());
  EXPECT_TRUE(player.Warnings().back().ends_with("Level input might be invalid."));

  OpenDebugLevel(77, OpenedFrom::Home);
  player.Wait(2);
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(player.Game().SaveManager->LoadedData.LevelCreateData->LevelData->Level, 77);
}

TEST(DebugEntry, TakesOverAnotherPlayersRecords) {
  Player player({.Level = 5});
  player.Idle();
  // The way through JSON gives records of their own, so the changes below don't touch those of the
  // running game.
  SupportData other = FromJson<SupportData>(ToJson(SupportData::OfPlayer())).value();
  other.UserEntity->Level = 33;
  other.CurrencyEntity->Coins = 4321;
  // A record may be absent in what is taken over; the game must still end up with none missing.
  other.ShopEntity = nullptr;
  LoadNewEntities(other);
  EXPECT_FALSE(player.Game().AnyEntityNull());
  // Only after a restart do the level and coins prove that the records were saved, not just put in
  // memory.
  player.Restart();
  player.Idle();
  EXPECT_EQ(std::pair(player.Level(), player.Coins()), std::pair(33, 4321));
}

}  // namespace
}  // namespace quillon
