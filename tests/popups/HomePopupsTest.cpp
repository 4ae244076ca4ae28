/*
 * Plays the home screen through taps and keys and checks its popups: settings, documents, names
 * and pictures, the farewell on quitting, requests for reviews, and popups that open by themselves
 * after a level. A Player drives a whole game; what the tests expect is read from the screen, from
 * the game's records, from the addresses it opened or from events caught by Heard. Most tests
 * begin on a quiet home, where the popups of the start are closed first, and those about saving
 * restart or kill the game to see what was kept.
 */
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <regex>

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/system/Input.h"
#include "events/FirebaseEvents.h"
#include "features/FeatureHandler.h"
#include "framework/utils/UtilsData.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/LocalService.h"
#include "outside/OutsideAddress.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "popups/CombinedPopupManager.h"
#include "popups/profile/NamePopup.h"
#include "popups/profile/NicknameRule.h"
#include "popups/profile/Obrelis.h"
#include "popups/settings/WebViewPopup.h"
#include "services/SDKController.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/QuietHome.h"
#include "support/SmallDisk.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

CombinedPopupManager& Popups() { return *CombinedPopupManager::GetInstance(); }
// A live list that grows with each address the game opens, so tests can compare its size after
// every tap.
const Lines& OpenedUrls() { return Run::Current().Platform().OpenedUrls; }
// Looked up anew at each call, so it is also right after a restart has replaced the records.
ReviewEntity& Reviews() { return SDKController::Instance()->AnalyticsEntity->ReviewEntity; }

class HomePopups : public testing::Test {
 protected:
  HomePopups() { player.ClosePopups(); }
  void OpenSettings() { player.Tap("Settings/Button"), player.AwaitPopup("meta_settings"); }
  Player player{AtQuietHome(3)};
};

/// Each by itself, so that none is saved along with the others.
TEST_F(HomePopups, EachSwitchLastsOverAQuit) {
  // Holds what all three switches should be by now: after the second round it is true, true,
  // false, so earlier switches must have lasted too.
  std::array isOff{false, false, false};
  const std::array names{"Sounds", "Music", "Vibration"};
  for (std::size_t i = 0; i < names.size(); i++) {
    SCOPED_TRACE(names[i]);
    isOff[i] = true;
    OpenSettings();
    player.Tap(names[i]);
    // The first back key closes the settings; the second, on the bare home screen, asks about
    // quitting.
    player.Back();
    player.Idle();
    player.Back();
    player.Tap("Quit");
    ASSERT_TRUE(player.Await([&] { return player.HasQuit(); }));

    player.Restart();
    player.ClosePopups();
    // Read only after the restart, so the values come from the saved game.
    const SettingsEntity& settings = player.Game().UserEntity->SettingsEntity;
    EXPECT_EQ((std::array{settings.IsSoundMuted, settings.IsMusicMuted, settings.IsVibrationDisabled}), isOff);
  }
  OpenSettings();
  // The popup must show the loaded state as well, not just the record.
  EXPECT_TRUE(Popups().ActivePopups().back()->Owner().FindChild("Content/Switches/Music/Off")->IsActive());
}

TEST_F(HomePopups, ADoubleClickDoesWhatAClickDoes) {
  const auto clickTwice = [&](std::string_view path) {
    ASSERT_TRUE(player.Await([&] { return player.CanTap(path); }));
    player.Wait(1);
    // The point is found once, so the second tap hits the same place even if something has opened
    // over it.
    const Vec2 point = Sight::Named(Sight::Targets(), path).at(0).Point;
    player.TapAt(point);
    player.Wait(0.1);
    player.TapAt(point);
    player.Wait(1);
  };
  // If the second tap counted, it could close the bubble that the first one opened.
  clickTwice("Counters/Likes");
  EXPECT_TRUE(player.Sees("collect likes")) << "a bubble";
  player.TapAt({360, 640});
  player.Wait(1);
  EXPECT_FALSE(player.Sees("collect likes"));
  OpenSettings();
  clickTwice("Switches/Sounds");
  // A switch that took both taps would be back where it began.
  EXPECT_TRUE(player.Game().UserEntity->SettingsEntity.IsSoundMuted);
}

TEST_F(HomePopups, WhoseDesktopOpensNoMailsIsShownTheSupportsAddress) {
  // An empty folder takes the place of the whole program path, so no real xdg-open can be found.
  const TemporaryFolder programs;
  // Copied into a string, since setenv may make the pointer from getenv invalid.
  const std::string before = std::getenv("PATH");
  setenv("PATH", programs.Path().c_str(), 1);
  // Kept outside the opener so that the loop below can play frames until the task is done.
  Task<> opening;
  Run::Current().Platform().UrlOpener = [&](const std::string& url) { opening = OpenOutside(url); };
  OpenSettings();
  // Three desktops in turn: one without the program, one whose program fails with 3, and one where
  // it succeeds. Only the last leaves the player at home without the address window.
  for (const std::string answer : {"", "3", "0"}) {
    if (!answer.empty()) {
      WriteWholeFile(programs / "xdg-open", "#!/bin/sh\nexit " + answer);
      // Without the right to execute it, the script could not be started and its exit code would
      // never count.
      std::filesystem::permissions(programs / "xdg-open", std::filesystem::perms::owner_all);
    }
    player.Tap("Support");
    while (!opening.IsDone()) player.Frame();
    ASSERT_EQ(player.Screen(), answer == "0" ? "home" : "outside");
    if (answer == "0") continue;
    player.Tap("AddressWindow/Card/Copy");
    EXPECT_EQ(Run::Current().Platform().Clipboard, "help@quillon.invalid");
    EXPECT_EQ(player.Screen(), "home");
  }
  // The environment belongs to the whole process, so later tests need the old path back.
  setenv("PATH", before.c_str(), 1);
}

TEST_F(HomePopups, TheSupportGetsAMailAndWithTheTenthTapTheSavedGame) {
  OpenSettings();
  EXPECT_FALSE(player.CanTap("Restore"));
  player.Tap("Support");
  ASSERT_EQ(OpenedUrls().size(), 1u);
  // The subject is percent-encoded: %20 is a space, %28 and %29 are the brackets.
  EXPECT_TRUE(OpenedUrls()[0].starts_with("mailto:help@quillon.invalid?subject=Quillon%20-%20Support%20%28%20"))
      << OpenedUrls()[0];
  EXPECT_NE(OpenedUrls()[0].find("android%20%29&body=What%20happened%2C"), std::string::npos);

  // Taps 1 to 9 open nothing, the tenth opens the second mail, and taps 11 to 19 must not open a
  // third.
  for (int tap = 1; tap <= 19; ++tap) {
    player.Tap("Ribbon/Title");
    ASSERT_EQ(OpenedUrls().size(), tap < 10 ? 1u : 2u);
  }
  EXPECT_GT(OpenedUrls()[1].size(), 500u);
  EXPECT_NE(OpenedUrls()[1].find("%0A"), std::string::npos);
  // These characters must be encoded in the address, or a mail program could misread the saved
  // game.
  EXPECT_EQ(OpenedUrls()[1].find_first_of("+/ \n"), std::string::npos);
}

TEST(HomeSettings, LeadToTheProfileOnceThereAreRanks) {
  Player player(AtQuietHome(21));
  player.ClosePopups();
  player.Tap("Settings/Button");
  player.AwaitPopup("meta_settings");
  EXPECT_EQ(player.CutTexts(), Lines());
  player.Tap("Player/Profile");
  player.AwaitPopup("change_name");
}

TEST(LeavingTheGame, TellsWhetherItIsSaved) {
  // A disk of its own that can be filled without touching the real one.
  const SmallDisk disk(16);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  disk.Fill();
  PlayerStart start = AtQuietHome(3);
  // The player's folder lies on the full disk from the start, so the game meets the trouble at
  // once and shows its window.
  start.Data = disk.Path() / "player";
  Player player(start);
  player.Tap("UnsavedWindow/Card/Okay");
  ComeHome(player);
  player.Back();
  player.AwaitPopup("meta_quit");
  EXPECT_TRUE(player.Sees("can't be saved") && !player.Sees("Everything is saved"));
  player.Tap("Stay");

  // Makes room while the game still runs; it must save by itself and change its farewell without a
  // restart.
  std::filesystem::remove(disk.Path() / "filling");
  player.Idle();
  player.Back();
  player.AwaitPopup("meta_quit");
  EXPECT_TRUE(player.Sees("Everything is saved"));
}

TEST(LeavingTheGame, DoesNotWarnWhileAnotherProgramHoldsTheFileSinceAllOfItWaitsBeside) {
  Player player(AtQuietHome(3));
  ComeHome(player);
  player.Away(1);
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open((player.DataFolder() / "preferences.db").c_str(), &other), SQLITE_OK);
  // Lets this connection wait up to a minute for its turn in case the game is just writing.
  sqlite3_busy_timeout(other, 60'000);
  // Takes the write lock at once, so the game can't write to its database while the level is won.
  ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
  WinAndComeHome(player);
  player.Back();
  player.AwaitPopup("meta_quit");
  EXPECT_TRUE(player.Sees("Everything is saved"));
  // Killed while the lock is still held, so the win can't have reached the locked file. Level 4
  // afterwards, one more than the 3 at the start, shows it was kept elsewhere.
  player.Kill();
  sqlite3_close(other);
  ComeHome(player);
  EXPECT_EQ(player.Level(), 4);
}

TEST(LeavingTheGame, TellsThatARowOfWinsEndsWithIt) {
  Player player(AtQuietHome(16));
  ComeHome(player);
  FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->AddPoints(3, FeatureHandler::AddWaiting::No);
  // Opens the question about quitting, notes its words and stays, so it can be asked again later
  // in the same game.
  const auto farewell = [&] {
    player.Back();
    player.AwaitPopup("meta_quit");
    const std::string words = player.TextAt("News/Words");
    player.Tap("Stay");
    return words;
  };
  player.EnterLevel();
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_EQ(farewell(), "Everything is saved.\nCome back soon!") << "nothing was touched";

  player.EnterLevel();
  // One taken tile is what makes the difference: leaving the level now puts the streak at stake.
  player.Take(GameplayScene::Instance()->TilesInPlay().back());
  player.Idle();
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_EQ(farewell(), "Your win streak (3) will end");
  // A win settles the matter, and the farewell is the usual one again.
  WinAndComeHome(player);
  EXPECT_EQ(farewell(), "Everything is saved.\nCome back soon!");
}

TEST_F(HomePopups, FramesTakeThePicturesThatAllPopupsShare) {
  PopupAssetHolder& art = *MainAssetHolder::GetPopupAssetHolder();
  // Each picture differs from the others that are compared, so a part that took the wrong one
  // would show.
  art.SmallPopupBackground = SpriteRef("panel/card");
  art.StandardPopupBackground = art.StandardPopupInnerPanel = SpriteRef("ranks/row-gold");
  art.StandardPopupHeaderBackground = SpriteRef("streak/ribbon");
  art.StandardPopupCloseButton = SpriteRef("round/back");
  const auto shown = [](std::string_view part) {
    const Object& popup = Popups().ActivePopups().back()->Owner();
    // An empty name stands for the popup's own picture, any other for that child's.
    return (part.empty() ? popup : *popup.FindChild(part)).Get<Image>()->Sprite;
  };
  OpenSettings();
  EXPECT_EQ(shown(""), art.SmallPopupBackground);
  EXPECT_EQ(shown("Ribbon"), art.StandardPopupHeaderBackground);
  EXPECT_EQ(shown("Close"), art.StandardPopupCloseButton);
  player.Tap("Close");
  player.Idle();
  player.Back();
  player.AwaitPopup("meta_quit");
  // The question about quitting uses the standard background, where the settings use the small
  // one.
  EXPECT_EQ(shown(""), art.StandardPopupBackground);
}

TEST_F(HomePopups, DocumentsAreShownAsPlainTextOrNotAtAll) {
  OpenSettings();
  const auto read = [&](const char* link) {
    player.Tap(link);
    player.Wait(1);
    const WebViewPopup& view = *Popups().FindPopup<WebViewPopup>();
    // The status line is showing when there is no document to read, so its words are the result
    // then.
    const std::string shown = view.Status->IsActive() ? view.Status->Content() : view.ResponseUI->Content();
    // Goes back to the settings, where the next link is tapped.
    player.Back();
    player.Wait(0.3);
    return shown;
  };
  EXPECT_TRUE(read("Privacy").starts_with("No data leaves"));
  EXPECT_NE(read("Terms").find("NOTHING IS SOLD"), std::string::npos);
  const std::string error = "Error while loading";
  // The text runs from the first opening marker to the last closing one, and what lies between is
  // shown as it is, tags included. Markers that are absent or in the wrong order give the error,
  // and so does a page of 1,048,576 letters plus its markers.
  const std::pair<std::string, std::string> pages[] = {{"head<pre>A</pre><b><pre>B</pre>tail", "A</pre><b><pre>B"},
                                                       {"no markers", error},
                                                       {"</pre>x<pre>", error},
                                                       {"", error},
                                                       {"<pre>" + std::string(1 << 20, 'x') + "</pre>", error}};
  for (const auto& [page, shown] : pages) {
    player.Servers().Script("/terms", {.Body = page});
    EXPECT_EQ(read("Terms"), shown) << page.substr(0, 40);
  }
  player.SetNetwork(false);
  EXPECT_EQ(read("Terms"), error);
}

TEST(Documents, ComeInThePlayersLanguage) {
  // Each language has words that only its own document could show.
  for (const auto& [language, words] : {std::pair("ko", "판매하지 않습니다"), std::pair("ja", "販売していません")}) {
    PlayerStart start = AtQuietHome(3);
    start.Language = language;
    Player player(start);
    player.ClosePopups();
    player.Tap("Settings/Button");
    player.Tap("Terms");
    EXPECT_TRUE(player.Await([&] { return player.Sees(words); }, 3)) << language;
  }
}

TEST_F(HomePopups, NicknamesAreJudged) {
  using enum NicknameFault;
  const Obrelis filter;
  // Names are trimmed first, then measured in characters and not bytes: 미아 takes six bytes but is
  // too short, さくらちゃん takes eighteen and is not too long. Length comes before the characters, as
  // the 100,000 letters with a bad ending show. Dots and the like may stand only singly inside a
  // name. Harmless words that contain a rude one pass, while disguised rude ones don't.
  const std::pair<std::string, NicknameFault> cases[] = {{"a.b", None},
                                                         {" Anna_2 ", None},
                                                         {"x-1-y", None},
                                                         {"Cassandra", None},
                                                         {"Scunthorpe", None},
                                                         {"Yamashita", None},
                                                         {"Therapist", None},
                                                         {" ab ", TooShort},
                                                         {"미아", TooShort},
                                                         {"abcdefghijklm", TooLong},
                                                         {std::string(100'000, 'a') + "!", TooLong},
                                                         {"_abc", UnsupportedCharacters},
                                                         {"abc.", UnsupportedCharacters},
                                                         {"a..b", UnsupportedCharacters},
                                                         {"a b", UnsupportedCharacters},
                                                         {"<b>x", UnsupportedCharacters},
                                                         {"さくらちゃん", UnsupportedCharacters},
                                                         {"SHIT", Profane},
                                                         {"xMerdex", Profane},
                                                         {"Nazim.nazi", Profane}};
  for (const auto& [name, fault] : cases)
    EXPECT_EQ(JudgeNickname(TrimNickname(name), 12, filter), fault) << name.substr(0, 20);
}

TEST_F(HomePopups, ANameIsCheckedKeptBehindTheQuestionAndAnnouncedByEnter) {
  // Listens from the beginning, so the single event at the end also proves that the refused name
  // was never announced.
  Heard<MetaEvents::OnChangeNameDoneClicked> saved;
  Popups().ShowNamePopup();
  player.Wait(0.5);
  player.Type("Mi");
  player.Tap("Save");
  EXPECT_TRUE(player.Sees("AT LEAST 3"));
  // Added to what is there already, which makes Mia, just long enough.
  player.Type("a");
  player.Tap("AvatarChoice#3");
  // Leaving with changes brings the question; No must keep both the name and the picture.
  player.Back();
  player.AwaitPopup("are_you_sure");
  player.Tap("No");
  // Puts the cursor back into the field, so that Enter is meant for it.
  player.Tap("Content/Name");
  Input::PressKey(Key::Enter);
  player.Frame();
  ASSERT_EQ(saved.Events.size(), 1u);
  EXPECT_EQ(saved.Events[0].NickName, "Mia");
  // The third choice has index 2, since the event counts from 0.
  EXPECT_EQ(saved.Events[0].AvatarIndex, 2);
}

TEST_F(HomePopups, AnotherPictureIsThrownAwayOnlyAfterAQuestion) {
  Heard<MetaEvents::OnChangeNameDoneClicked> saved;
  Heard<MetaEvents::ChangeNamePopupDiscarded> discarded;
  Popups().ShowProfilePopup();
  // Save does nothing while nothing has changed, and the popup stays open for the next tap.
  player.Tap("Save");
  EXPECT_TRUE(saved.Events.empty()) << "nothing has changed";
  player.Tap("AvatarChoice#16");
  player.Tap("Close");
  player.Tap("Yes");
  player.Idle();
  EXPECT_EQ(player.Popups(), Lines());
  // Throwing the choice away is announced once, and nothing counts as saved.
  EXPECT_EQ(discarded.Events.size(), 1u);
}

/// Closes what comes before it.
void ReachScreenOrPopup(Player& player, const std::string& wanted) {
  // The same name may be that of a screen, such as outside, or of a popup, such as rate_us.
  const auto isThere = [&] { return player.Screen() == wanted || player.IsOpen(wanted); };
  // Looks four times, so at most three popups may come before the wanted one.
  for (int other = 0; other < 4; ++other) {
    // Waits for a popup that can take input, since a back key pressed during an animation might be
    // lost.
    ASSERT_TRUE(player.Await([&] { return isThere() || (!player.Popups().empty() && !player.IsBlocked()); }));
    if (isThere()) return;
    player.Back();
    player.Wait(0.5);
  }
  FAIL() << wanted << " never came";
}

TEST(Reviews, ATapOnTheStarsIsAYes) {
  Player player({.Level = 27, .Remote = {OnlyOpens({FeatureID::RateUsPopup})}});
  player.EnterLevel();
  player.Win();
  ReachScreenOrPopup(player, "rate_us");
  // No button is pressed here: the stars themselves must lead out to the store.
  player.Tap("News/Stars");
  ReachScreenOrPopup(player, "outside");
}

TEST(Reviews, AYesLeadsToTheStoreAndTheQuestionComesOnce) {
  Player player({.Level = 27, .Remote = {OnlyOpens({FeatureID::RateUsPopup})}});
  player.Idle();
  player.ClosePopups();
  player.Wait(2);
  EXPECT_EQ(Reviews().RateUsPopupShownCount, 0) << "nobody is asked before he has won anything";
  player.EnterLevel();
  player.Win();
  ReachScreenOrPopup(player, "rate_us");
  // Registered once the question is open, so it hears just the answer.
  Heard<FirebaseEvents::RateUsPrePopupShown> answers;
  player.Tap("Yes");
  player.Tap("Okay");
  player.ClosePopups();
  ASSERT_EQ(answers.Events.size(), 1u);
  EXPECT_TRUE(answers.Events[0].Answer);

  // After the restart the counts come from the saved game, and closing all popups again must not
  // raise them.
  player.Restart();
  player.ClosePopups();
  EXPECT_EQ(Reviews().RateUsPopupShownCount, 1);
  EXPECT_EQ(Reviews().ReviewRequestCount, 1);
}

/// With a store that also asks at the second and the third of these levels.
PlayerStart BeforeASecondReview(PlayerStart start = AtQuietHome(40)) {
  // Starts from the settings that ship with the game and replaces only the list of levels, so the
  // rest of the economy stays as it is.
  const std::string shipped = ReadWholeFile(Folders::Assets() / "remote/default_general_economy_config.json").value();
  // Matches up to the first closing bracket, which is enough because the list holds plain numbers.
  const std::regex levels(R"("RateUsLevels": \[[^\]]*\])");
  start.Remote = {
      OnlyOpens({FeatureID::PiggyBank, FeatureID::RateUsPopup}),
      {"ql_general_economy_config", std::regex_replace(shipped, levels, R"("RateUsLevels": [17, 40, 80])")}};
  return start;
}

TEST(Reviews, WithoutAStoreThatWantsItNobodyIsAskedLater) {
  PlayerStart start = AtQuietHome(40);
  // Leaves the list of levels as it ships, unlike the tests that use BeforeASecondReview.
  start.Remote = {OnlyOpens({FeatureID::RateUsPopup})};
  Player player(start);
  player.EnterLevel();
  player.Win();
  ComeHome(player);
  player.Wait(2);
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(Reviews().ReviewRequestCount, 0);
}

TEST(Reviews, LaterTheStoreAsksByItselfButNotWithEveryPopupThatCloses) {
  Player player(BeforeASecondReview());
  player.EnterLevel();
  player.Win();
  // The store's window comes without a question in the game before it.
  ReachScreenOrPopup(player, "outside");
  player.Tap("Okay");
  player.ClosePopups();
  // Another popup opens and closes here, which must not set off a second request.
  player.Tap("Settings/Button");
  player.Tap("Close");
  player.Wait(2);
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(Reviews().ReviewRequestCount, 1);
  // Level 40 was won, so the player stands at 41 when he is asked, and that number is kept.
  EXPECT_EQ(Reviews().LastReviewLevel, 41);
}

TEST(Reviews, TheStoreAsksNobodyWhoIsOnHisWayIntoALevel) {
  Player player(BeforeASecondReview());
  player.EnterLevel();
  player.Win();
  const Heard<FirebaseEvents::RateUsPopupShown> requests;
  // The request is announced before the store's window appears; Play is tapped in the gap between.
  ASSERT_TRUE(player.Await([&] { return !requests.Events.empty(); }));
  player.Tap("Play");
  player.Wait(5);
  EXPECT_EQ(player.Screen(), "level");
  // The announcement alone doesn't count as a request, so the player can still be asked later.
  EXPECT_EQ(Reviews().ReviewRequestCount, 0);
}

TEST(Reviews, TheStoresWindowComesBehindATooltip) {
  // Begins without the quiet home, so the tooltip about stars comes up after the win.
  Player player(BeforeASecondReview({.Level = 40}));
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Sees("Spend your stars"); }));
  // Long enough for the store's window to come if it did not wait for the tooltip.
  player.Wait(3);
  EXPECT_EQ(player.Screen(), "home");
  player.Tap("Popups/Dim");
  EXPECT_TRUE(player.Await([&] { return player.Screen() == "outside"; }));
  EXPECT_FALSE(player.Sees("Spend your stars"));
}

/// For a player with a full piggy bank, who closes whatever opens.
Lines PopupsAfterAWin(std::int32_t level, const std::string& momentOfPiggyBank) {
  // Builds two rules: the piggy bank and the review at the given moment, and the review once more
  // after all tokens. The second gives the review another chance if it was not shown by then.
  const std::string rules = R"([{"TriggerRule": ")" + momentOfPiggyBank +
                            R"(", "FeatureSortedList": ["PiggyBank", "RateUsPopup"]},
                                 {"TriggerRule": "OpenAfterAllTokens", "FeatureSortedList": ["RateUsPopup"]}])";
  Player player({.Level = level,
                 .Remote = {{"ql_auto_popup_config",
                             R"({"ScreenConfigList": [{"ScreenType": "LevelWin", "RuleList": )" + rules + "}]}"}},
                 .Arrange = [](Game& game) { game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint = 5000; }});
  player.EnterLevel();
  player.Win();
  Lines seen;
  player.AnswerPopups([&](const std::string& popup) {
    // One popup may be reported several times while it is open, so repeats in a row are noted
    // once.
    if (seen.empty() || seen.back() != popup) seen.push_back(popup);
    return false;
  });
  player.ClosePopups();
  // Gives popups that open late the time to come, and they are closed as well.
  player.Wait(5);
  player.ClosePopups();
  return seen;
}

/// After a level that was left, where input is free while home still comes in, and after one that was won.
TEST(SelfOpeningPopups, WaitUntilThePlayerIsBackOnTheMainPage) {
  // Each pair holds a way off the main page and the way back.
  for (const auto& [away, back] : {std::pair("ShopTab", "HomeTab"), std::pair("EditIcon/Inner", "BackPlace/Back")}) {
    for (const bool isWon : {false, true}) {
      SCOPED_TRACE(JoinText(away, isWon ? " after a win" : ""));
      PlayerStart start = BeforeASecondReview();
      // Nothing is won here, so only the piggy bank is open and its rule is given outright.
      if (!isWon) start.Remote = {OnlyOpens({FeatureID::PiggyBank}, AutoPopupOpenRule::OpenBeforeTokensAllowTile)};
      // Keeps the earlier arrangement and calls it first, since the assignment would otherwise
      // replace it.
      start.Arrange = [know = start.Arrange](Game& game) {
        know(game);
        game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint = 5000;
      };
      Player player(start);
      player.EnterLevel();
      isWon ? player.Win() : player.Tap("TopView/Back");
      ASSERT_TRUE(player.Await([&] { return player.CanTap(away) && !player.IsBlocked(); }));
      // Tapped in the very moment the input is free, before a popup can open by itself.
      player.TapNow(away);
      player.Wait(5);
      // The popup must hold back for as long as the player is away, then come once he returns.
      EXPECT_EQ(player.Popups(), Lines());
      player.Tap(back);
      player.AwaitPopup("piggy_bank");
    }
  }
}

TEST(SelfOpeningPopups, ComeBehindTheChestOfALevel) {
  for (const char* moment : {"OpenBeforeCurrencyHoldTile", "OpenBeforeTokensAllowTile", "OpenAfterAllTokens"}) {
    // Winning level 28 brings no chest, winning 29 does; the chest then comes first, and the order
    // of the others stays the same at every moment.
    EXPECT_EQ(PopupsAfterAWin(28, moment), (Lines{"piggy_bank", "rate_us"})) << moment;
    EXPECT_EQ(PopupsAfterAWin(29, moment), (Lines{"chest_anim_popup", "piggy_bank", "rate_us"})) << moment;
  }
}

}  // namespace
}  // namespace quillon
