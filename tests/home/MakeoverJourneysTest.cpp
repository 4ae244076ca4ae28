/*
 * Plays whole make-overs through the interface: a scripted player taps task buttons, list rows and
 * popups, and the tests compare stars, likes, coins, worn skins and the saved MetaEntity. After
 * prepares a start with finished tasks, GoToPerson leads to the edit screen, DoByButton and
 * DoByList start the first open task, and SeeThrough answers what follows. The helpers reach the
 * game through globals such as PlayedGame and the scene singletons, so they need a living Player.
 * The later tests disturb the same flow with hasty taps, restarts, resizes and lost downloads, and
 * expect the same bookings.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <sstream>

#include "app/CombinedSceneController.h"
#include "app/Localizer.h"
#include "app/SoundController.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/Run.h"
#include "engine/scene/World.h"
#include "home/MetaScene.h"
#include "home/character/SkeletonCharacterItemController.h"
#include "home/edit/CharacterEdit.h"
#include "home/edit/MetaEditIcon.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/RevealPopup.h"
#include "home/frame/LikeUI.h"
#include "home/frame/TaskButton.h"
#include "home/tasks/MetaTaskPopup.h"
#include "home/visit/VisitCharItem.h"
#include "playtest/Player.h"
#include "popups/CombinedPopupManager.h"
#include "support/Journey.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

using namespace std::string_literals;
using Numbers = std::vector<std::int32_t>;

// What each episode costs, and how many likes it brings: five a star, and those of the reveal for the last task.
constexpr std::int32_t StarsOfEpisode[] = {8, 12, 16, 20, 24, 28};
// The reveal's likes replace the five a star of the last task. In episode 1 that task costs 2 of
// the 8 stars, so the others bring 6 * 5 = 30, and 50 for the reveal make 80.
constexpr std::int32_t LikesOfEpisode[] = {80, 145, 215, 280, 345, 410};

// Nothing is cached: each call searches below the home scene again, so a call after a restart
// finds what is there by then. Don't keep the reference across a restart.
template <class T>
T& AtHome() {
  return *Ref(CombinedSceneController::Instance()->MetaScene->Owner().GetInChildren<T>());
}

MetaEntity& Meta() { return *PlayedGame().MetaEntity; }
// Callers take at(0), so at least one task has to be open when they ask.
MetaTaskItems OpenTasks() { return PlayedGame().MetaData->GetActiveMetaTaskItems(Meta()); }

bool Wears(const std::string& skin) {
  return std::ranges::count(AtHome<SkeletonCharacterItemController>().WornSkins(), skin) > 0;
}

/// A player with stars, who has done the first so many tasks of an episode.
PlayerStart After(std::int32_t tasks, std::int32_t episode = 1, std::int32_t stars = 40) {
  // Captures by value, because the function has long returned when the Player runs this. Tasks are
  // numbered from 1, so After(3) finishes 1, 2 and 3, and After(0) adds nothing.
  auto arrange = [=](Game& game) {
    for (std::int32_t number = 1; number <= tasks; number++) {
      game.MetaEntity->CompletedMetaTaskItemEntities.emplace_back(MetaTaskItem{.Level = episode, .TaskNo = number});
    }
  };
  return {.Level = 3, .Stars = stars, .Episode = episode, .Arrange = arrange};
}

void GoToPerson(Player& player) {
  ComeHome(player);
  // ComeHome can end on the edit screen, where there is no need for the icon that leads to it.
  if (player.Screen() != "edit") player.Tap("EditIcon/Inner");
  player.Idle();
}

/// One who wasn't on the device when the chest opened waits at home, or is fetched from there.
void LetNextPersonIn(Player& player) {
  player.Tap("EditIcon/Inner");
  player.Idle();
  // The download popup is answered only if it has opened; both ways meet again at the
  // new_character popup.
  if (player.IsOpen("download")) player.Tap("Continue/Download");
  player.AwaitPopup("new_character");
  player.Tap("Go");
  player.ClosePopups();
}

/// All that follows the tap that starts a task, until input is free again.
void SeeThrough(Player& player, const MetaTaskItem& task, std::int32_t option = 1) {
  if (IsRevealTask(task)) {
    player.AwaitPopup("reveal");
    EXPECT_FALSE(player.CanTap("Task6")) << "its button doesn't belong in the photo";
    player.Tap("RevealPopup/Card");
    OpenChest(player);
    // Await gives up after 3 seconds and returns false, so this passes by waiting them out in
    // full.
    EXPECT_FALSE(player.Await([&] { return player.Sees("New friend!"); }, 3))
        << "it asks for a tap, but the curtain comes by itself";
  } else if (PresentationOf(task).IsOptionalTask) {
    // Options count from 0 but the Look buttons from 1, so option 1 taps Look2.
    player.Tap("Look" + std::to_string(option + 1));
    player.Tap("Options/Confirm");
  }
  player.ClosePopups();
}

void DoByButton(Player& player, std::int32_t option = 1) {
  // Fetched before the tap, since a finished task is no longer among the open ones and at(0) would
  // then be another.
  const auto task = OpenTasks().at(0);
  player.Tap("Task" + std::to_string(task->TaskNo));
  SeeThrough(player, *task, option);
}

void DoByList(Player& player) {
  const auto task = OpenTasks().at(0);
  player.Tap("TasksPlace/Tasks");
  player.Idle();
  // With more than one row the bare name would fit several, so the row is picked by its number.
  player.Tap(OpenTasks().size() > 1 ? "MetaTaskRow#1/Pay" : "MetaTaskRow/Pay");
  SeeThrough(player, *task);
}

// The list popup has to be open, as its rows are read straight from it.
Numbers Rows() {
  Numbers numbers;
  for (const auto& row : PopupManager::Instance()->FindPopup<MetaTaskPopup>()->Rows()) {
    numbers.push_back(row->GetMetaTaskItem()->TaskNo);
  }
  return numbers;
}

TEST(MakeoverTest, ANewPlayerMakesTwoPeopleHappyAndRestartsInBetween) {
  Player player;
  bool hasRestarted = false;
  do {
    WinAndComeHome(player);
    // In a do-while, continue jumps to the condition, so another level is won until the first open
    // task can be paid.
    if (!CanPayFor(*OpenTasks().at(0))) continue;
    GoToPerson(player);
    while (Meta().MetaLevel < 3 && CanPayFor(*OpenTasks().at(0))) {
      DoByButton(player, /*option=*/2);
      // The exchange is reached only once three tasks are done. It returns false the first time,
      // which lets the restart happen, and true from then on, so there is just one.
      if (EpisodeProgress::Now().Done < 3 || std::exchange(hasRestarted, true)) continue;
      const SkinNames worn = AtHome<SkeletonCharacterItemController>().WornSkins();
      player.Restart(Player::Hour);
      GoToPerson(player);
      EXPECT_EQ(AtHome<SkeletonCharacterItemController>().WornSkins(), worn);
      EXPECT_EQ(player.TextAt("Progress/Count"), "3/6");
    }
    player.Tap("BackPlace/Back");
    player.Idle();
  } while (Meta().MetaLevel < 3 && player.Level() <= 20);

  // Two episodes cost 8 + 12 = 20 stars. Twenty wins at one star each pay for exactly that, hence
  // level 21 with nothing left.
  EXPECT_EQ(Meta().MetaLevel, 3);
  EXPECT_EQ(player.Level(), 21);
  EXPECT_EQ(player.Stars(), 0);
  EXPECT_EQ(AtHome<SkeletonCharacterItemController>().Level, 3);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(MakeoverTest, AllSixAreMadeOverAndHomeStaysFriendly) {
  // 108 is the sum of StarsOfEpisode, so the whole story can be paid without winning a level.
  Player player(After(0, 1, /*stars=*/108));
  GoToPerson(player);
  for (std::int32_t episode = 1; episode <= 6; episode++) {
    const std::int32_t stars = player.Stars(), likes = player.Likes(), coins = player.Coins();
    ASSERT_EQ(AtHome<SkeletonCharacterItemController>().Level, episode);
    EXPECT_TRUE(Wears("unhappy"));
    // Button and list take turns by the parity of done + episode. Adding the episode also swaps
    // them for the reveal: at done = 5, odd episodes use the button and even ones the list.
    for (std::int32_t done = 0; done < 6; done++) {
      EXPECT_EQ(player.TextAt("Progress/Count"), std::to_string(done) + "/6");
      const SkinNames before = AtHome<SkeletonCharacterItemController>().WornSkins();
      // The mood turns happy with the fifth task, before the reveal is started.
      if (done == 5) EXPECT_TRUE(Wears("happy"));
      (done + episode) % 2 == 0 ? DoByButton(player) : DoByList(player);
      EXPECT_EQ(Meta().WaitingNewCharacter, done == 5 && episode == 6)
          << "in one sitting, each finds the next one here";
      EXPECT_NE(AtHome<SkeletonCharacterItemController>().WornSkins(), before);
    }
    EXPECT_EQ(stars - player.Stars(), StarsOfEpisode[episode - 1]);
    EXPECT_EQ(player.Likes() - likes, LikesOfEpisode[episode - 1]);
    EXPECT_GT(player.Coins(), coins);
  }

  // The second round comes after a restart, so it shows that the end of the story was saved and
  // that visiting the edit icon changed nothing.
  for (int visit = 0; visit < 2; visit++) {
    EXPECT_EQ(player.Screen(), "home");
    EXPECT_TRUE(Wears("happy") && Wears("finale"));
    EXPECT_FALSE(AtHome<MetaEditIconInner>().Notif->Badge->IsActive());
    player.Tap("EditIcon/Inner");
    player.AwaitPopup("new_character");
    EXPECT_TRUE(player.Sees("More friends are coming soon"));
    player.Tap("Go");
    EXPECT_EQ(Meta().MetaLevel, 6);
    player.Restart();
    ComeHome(player);
  }
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(MakeoverTest, LooksAreTriedOnForNothingAndTheKeptOneIsPaidOnce) {
  Player player(After(1));
  GoToPerson(player);
  const MetaTaskItemData hair = PresentationOf(*OpenTasks().at(0));
  player.Tap("Task2");
  player.TapNow("Task3");
  player.Idle();
  // Until a look has been tapped there is nothing to confirm, cancel or remove.
  EXPECT_FALSE(player.CanTap("Options/Confirm") || player.CanTap("Options/Cancel") || player.CanTap("Remove"));
  player.Tap("Look1");
  player.Tap("Look3");
  // Trying Look3 has to take Look1 off again, or the person would wear two at once.
  EXPECT_FALSE(Wears(hair.OptionSkins(0).at(0)));
  EXPECT_TRUE(Wears(hair.OptionSkins(2).at(0)));
  EXPECT_EQ(player.Stars(), 40);

  // The back key and closing what it opened must leave the tried look in place, as Confirm is
  // tapped right afterwards.
  player.Back();
  player.ClosePopups();
  player.Tap("Options/Confirm");
  player.Idle();
  // Two looks were tried and one was kept, so a single star is gone: 40 - 1 = 39.
  EXPECT_EQ(player.Stars(), 39);
  EXPECT_EQ(Meta().CompletedMetaTaskItemEntities.size(), 2);
  EXPECT_EQ(Meta().CompletedMetaTaskItemEntities.back().SelectedOptionIndex, 2);
}

TEST(MakeoverTest, TheRingAtHomeClosesWithTheStarOfAWinAndOpensWhenItIsSpent) {
  Player player(After(3, 1, /*stars=*/0));  // the cheaper of two open tasks costs 1, the other 2
  // The badge belongs to a full ring: it shows at 1 of 1, but not at 0 of 1 or 0 of 2.
  auto expectRing = [](std::int32_t stars, std::int32_t cost) {
    const MetaEditIconInner& icon = AtHome<MetaEditIconInner>();
    EXPECT_EQ(icon.ProgressBar->currentValue, stars);
    EXPECT_EQ(icon.ProgressBar->maxValue, cost);
    EXPECT_EQ(icon.Notif->Badge->IsActive(), stars == cost);
  };
  ComeHome(player);
  expectRing(0, 1);
  WinAndComeHome(player);
  expectRing(1, 1);

  // Tasks 4 and 5 are open. The one star goes to task 5, the cheaper, so the ring then measures
  // the 2 stars of task 4.
  GoToPerson(player);
  player.Tap("Task5");
  SeeThrough(player, *PlayedGame().MetaData->GetMetaTaskItem(1, 5));
  player.Tap("BackPlace/Back");
  player.Idle();
  expectRing(0, 2);
}

TEST(MakeoverTest, TheNewLookComesWhenTheTaskSaysSoAndATaskWithoutPicturesIsStillDone) {
  // Each pair holds the configured milliseconds and the seconds expected on screen. A value of -1
  // isn't used as a time; the look then comes after 1.8 seconds.
  const std::pair<std::int32_t, double> delays[] = {{0, 0}, {400, 0.4}, {-1, 1.8}};
  for (const auto& [milliseconds, seconds] : delays) {
    Player player(After(0));
    GoToPerson(player);
    const auto task = OpenTasks().at(0);
    task->MetaTaskItemData->AnimationSkinRemovalTimeMs = milliseconds;
    player.Tap("Task1");
    ASSERT_TRUE(player.Await([&] { return Meta().IsCompleted(*task); }));
    // Starts the animation a second time while the task is already booked, which must neither
    // shift the moment of the new look nor cost another star.
    AtHome<SkeletonCharacterController>().PlayAnimation(task);
    std::int32_t frames = 0;
    // Stops after 300 frames, 5 seconds at 60 a second, so a skin that never goes fails the check
    // below instead of hanging the test.
    for (; Wears("wet") && frames < 300; frames++) player.Frame();
    // The tolerance of 0.06 seconds is a little over three frames.
    EXPECT_NEAR(frames / 60.0, seconds, 0.06);
    EXPECT_EQ(player.Stars(), 39) << "asked for twice, paid once";
  }

  Player player(After(0));
  GoToPerson(player);
  // Without its presentation data the task has no animation or options to go by, yet it must be
  // paid and counted.
  OpenTasks().at(0)->MetaTaskItemData = nullptr;
  DoByList(player);
  EXPECT_EQ(player.TextAt("Progress/Count"), "1/6");
}

TEST(MakeoverTest, WhoLacksAStarIsSentToTheNextLevel) {
  // Task 6 costs 2 stars, so one star is just too few.
  Player player(After(5, 1, /*stars=*/1));
  GoToPerson(player);
  player.Tap("Task6");
  player.AwaitPopup("star");
  EXPECT_TRUE(player.Sees("Need more stars"));
  EXPECT_EQ(player.TextAt("StarPopup/Content/Play/Content/Label"), "Level 3");
  player.Tap("StarPopup/Content/Play");
  EXPECT_TRUE(player.Await([&] { return player.Screen() == "level"; }));
  // The refused task must not have taken the star that was there.
  EXPECT_EQ(player.Stars(), 1);
}

/// Rows, and below or behind them those that are still locked.
std::ptrdiff_t Places() {
  const auto& slots = PopupManager::Instance()->FindPopup<MetaTaskPopup>()->Slots;
  return std::ranges::count_if(slots, [](const auto& slot) { return slot->IsActive(); });
}

TEST(MakeoverTest, TheListCatchesUpWithTasksThatWereDoneBesideIt) {
  Player player(After(1));
  GoToPerson(player);
  // Looks at the list twice: 0.1 seconds after opening, when it still shows the rows it had last
  // time, and at rest, when it has caught up.
  auto look = [&](const Numbers& atFirst, const Numbers& inTheEnd) {
    player.Tap("TasksPlace/Tasks");
    player.Wait(0.1);
    EXPECT_EQ(Rows(), atFirst);
    EXPECT_GE(Places(), std::ssize(atFirst));
    player.Idle();
    EXPECT_EQ(Rows(), inTheEnd);
    const auto* list = PopupManager::Instance()->FindPopup<MetaTaskPopup>();
    const EpisodeProgress progress = EpisodeProgress::Now();
    // At most three places are filled. With 3 of 6 done that is rows 4 and 5 and one locked; with
    // 4 done only two are left, row 5 and one locked.
    EXPECT_EQ(Places(), std::min(progress.Total - progress.Done, 3)) << "as many as there are tasks";
    EXPECT_NEAR(list->ProgressBar->GetSliderValue(), float(progress.Done) / 6, 0.01f);
    player.ClosePopups();
  };
  look({2, 3}, {2, 3});
  DoByButton(player);
  DoByButton(player);
  // Tasks 2 and 3 were done by button while the list was closed, so it opens with them and then
  // changes to 4 and 5.
  look({2, 3}, {4, 5});
  DoByButton(player);
  look({4, 5}, {5});

  player.Tap("TasksPlace/Tasks");
  player.Tap("Pay");
  // Stops in the middle of the payment, before the star has landed and the task is booked.
  player.Wait(0.2);
  const std::int32_t stars = player.Stars();
  player.Restart();
  GoToPerson(player);
  EXPECT_EQ(player.Stars(), stars) << "a star that still flew isn't spent";
  look({5}, {5});
  DoByButton(player);
  // Even after the restart the list starts from the row it showed last, 5, and moves on to 6.
  look({5}, {6});
}

TEST(MakeoverTest, TheListAndTheFriendsPageShowTheFriendAsSheIsByNow) {
  const struct {
    std::int32_t Episode, Done;
    const char *Mouth, *Scarf, *Words;
  } cases[] = {{1, 0, "sad", "", "key_episode_intro_1"},
               {1, 3, "calm", "scarf", "key_episode_neutral_1"},
               {1, 5, "smile", "scarf", "key_episode_happy_1"},
               {4, 2, "calm", "scarf", "key_episode_neutral_4"}};
  // The mouth follows the number of finished tasks: sad at none, calm at 2 or 3, smile at 5. An
  // empty Scarf means that the slot shows nothing.
  for (const auto& c : cases) {
    Player player(After(c.Done, c.Episode));
    const auto expectFriend = [&](const Portrait& portrait) {
      EXPECT_TRUE(portrait.Owner().IsActive());
      EXPECT_EQ(portrait.Person->ShownIn("mouth"), c.Mouth);
      EXPECT_EQ(portrait.Person->ShownIn("scarf"), c.Scarf);
      EXPECT_EQ(portrait.Person->ShownIn("pet"), "") << "it would be cut off";
    };
    GoToPerson(player);
    player.Tap("TasksPlace/Tasks");
    player.Idle();
    expectFriend(*PopupManager::Instance()->FindPopup<MetaTaskPopup>()->Portrait);
    EXPECT_EQ(player.TextAt("Intro/Words"), Localizer::GetLocalizedString(c.Words));

    player.ClosePopups();
    player.Tap("BackPlace/Back");
    player.Tap("VisitTab");
    player.Idle();
    std::vector<VisitCharItem*> cards;
    AtHome<VisitScreen>().Owner().GetAllInChildren(cards);
    // Searches the cards by the person's number, so their order on the page doesn't matter.
    expectFriend(*(*std::ranges::find(cards, c.Episode, &VisitCharItem::GetCharacterLevel))->CharPortrait);
  }
}

TEST(MakeoverTest, AnEpisodeEndsWithoutLikesToo) {
  PlayerStart start = After(4);
  // The init capture copies the earlier Arrange before the assignment replaces it, so the finished
  // tasks are still set up first.
  start.Arrange = [arrange = start.Arrange](Game& game) {
    arrange(game);
    // With a multiplier of 0 and no episode settings neither a task nor the reveal brings likes,
    // so the end of the episode can't depend on any arriving.
    VeskMetaPaceConfig::GetConfig()->StarLikeMultiplier = 0;
    VeskMetaPaceConfig::GetConfig()->EpisodeSettings.clear();
  };
  Player player(start);
  GoToPerson(player);
  DoByButton(player);
  DoByList(player);
  EXPECT_EQ(Meta().MetaLevel, 2);
  EXPECT_EQ(player.Likes(), 0);
}

TEST(MakeoverTest, AnEpisodeThatHasGrownShorterThanWhatIsDoneCanStillBeEnded) {
  PlayerStart start = After(5);
  start.Arrange = [arrange = start.Arrange](Game& game) {
    arrange(game);
    // Tasks 5 and 6 vanish from the config after five were recorded as done, so more is finished
    // than the episode now holds.
    std::erase_if(VeskMetaPaceConfig::GetConfig()->MetaTaskData->MetaTasks,
                  [](const auto& task) { return task->Level == 1 && task->TaskNo > 4; });
  };
  Player player(start);
  GoToPerson(player);
  // Five are recorded but only four exist. The count stays one short of the total, which leaves a
  // task to tap and with it a way to end the episode.
  EXPECT_EQ(player.TextAt("Progress/Count"), "3/4");
  DoByButton(player);
  EXPECT_EQ(Meta().MetaLevel, 2);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(MakeoverTest, APersonWhoComesLateIsLetInFromHome) {
  Player player(After(5));
  // The second person's content can't be loaded, so the reveal ends without anyone to move on to.
  Run::Current().ContentPacks().Faults["Char2"] = ContentPacks::Fault::Fails;
  GoToPerson(player);
  DoByButton(player);
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(Meta().WaitingNewCharacter);

  Run::Current().ContentPacks().Faults.clear();
  LetNextPersonIn(player);
  EXPECT_EQ(player.Screen(), "edit");
  EXPECT_EQ(Meta().MetaLevel, 2);
  // The next episode begins only when the person is let in, and then from its start.
  EXPECT_EQ(player.TextAt("Progress/Count"), "0/6");
  EXPECT_TRUE(player.CanTap("Task1"));
}

/// Has made all friends happy up to an episode, and waits for the next one.
PlayerStart WaitingBehind(std::int32_t episode, bool wasTheLast) {
  PlayerStart start = After(6, episode);
  start.Arrange = [arrange = start.Arrange, wasTheLast](Game& game) {
    // The earlier arrangement runs first and fills in the six tasks; the flags then mark the
    // player as waiting. The episode itself stays the finished one until the next person is let
    // in.
    arrange(game);
    game.MetaEntity->WaitingNewCharacter = true;
    game.MetaEntity->DoneLastCharacter = wasTheLast;
  };
  return start;
}

TEST(MakeoverTest, WhoWaitsForAFriendPlaysOnUntilSheIsThere) {
  for (const std::int32_t episode : {2, 5}) {
    // Episode 5 is marked as the last one the player had finished, so a sixth person has to be
    // accepted even after the story had seemed over.
    const bool hasTheStoryGrown = episode == 5;
    SCOPED_TRACE(episode);
    PlayerStart start = WaitingBehind(episode, hasTheStoryGrown);
    start.Settings = {{"content_failing", JoinText("Char", episode + 1)}};
    Player player(start);
    WinAndComeHome(player);
    // A day without network must neither move the episode on nor keep the player from winning
    // levels.
    player.SetNetwork(false);
    player.Restart(Player::Day);
    WinAndComeHome(player);
    EXPECT_EQ(Meta().MetaLevel, episode);
    player.Tap("EditIcon/Inner");
    // Offline the download is only offered, and closing the popup must leave the wait intact for
    // the next try.
    player.Tap("DownloadPopup/Close");

    player.SetNetwork(true);
    Run::Current().ContentPacks().Faults.clear();
    LetNextPersonIn(player);
    EXPECT_EQ(Meta().MetaLevel, episode + 1);
    EXPECT_EQ(player.Screen(), "edit");
  }
}

TEST(MakeoverTest, AFriendWhoHasComeMeanwhileNeedsNoNetwork) {
  PlayerStart start = WaitingBehind(2, /*wasTheLast=*/false);
  start.Settings = {{"content_failing", "Char3"}};
  Player player(start);
  ComeHome(player);
  player.SetSetting("content_failing", "");
  // The low speed keeps the download running long enough for the check below to see bytes still
  // missing. Without that check, a pack that was there from the start would prove nothing.
  player.SetSetting("content_bytes_a_second", "2");
  player.Restart();
  ComeHome(player);
  ContentPacks& packs = Run::Current().ContentPacks();
  ASSERT_GT(packs.DownloadSize({"Char3"}), 0);
  ASSERT_TRUE(player.Await([&] { return packs.DownloadSize({"Char3"}) == 0; }));
  // Cut only after the pack is complete, so letting the friend in must work from the device alone.
  player.SetNetwork(false);
  player.Tap("EditIcon/Inner");
  player.AwaitPopup("new_character");
  player.Tap("Go");
  player.Idle();
  EXPECT_EQ(Meta().MetaLevel, 3);
}

TEST(MakeoverTest, HomeIsThePersonsOwnPlaceAgainAfterATaskInAnotherRoom) {
  Player player(After(1));
  GoToPerson(player);
  const Ref<Image> place = AtHome<MetaScene>().MorvelScene->BackgroundUI->MetaBackground;
  // Remembers the sprite of the person's own room, to be compared during the task and after it.
  const SpriteRef own = place->Sprite;
  const auto task = OpenTasks().at(0);
  // With this switched off the task plays in another room, which is where the background has to
  // change and change back.
  task->MetaTaskItemData->AnimateOnMain = false;
  player.Tap("Task" + std::to_string(task->TaskNo));
  ASSERT_TRUE(player.Await([&] { return place->Sprite != own; }, 3)) << "the salon";
  SeeThrough(player, *task);
  EXPECT_EQ(place->Sprite, own);
}

TEST(MakeoverTest, ThePageOfFriendsShowsWhoIsDoneWhoIsNextAndWhoIsStillToCome) {
  Player player(After(2, /*episode=*/2));
  ComeHome(player);
  player.Tap("VisitTab");
  player.Idle();
  std::vector<VisitCharItem*> cards;
  AtHome<VisitScreen>().Owner().GetAllInChildren(cards);
  std::map<std::int32_t, VisitCharItem::VisitStatus> shown;
  for (const VisitCharItem* card : cards) shown[card->GetCharacterLevel()] = card->Status();
  using enum VisitCharItem::VisitStatus;
  EXPECT_EQ(shown.at(1), Complete);
  EXPECT_EQ(shown.at(2), Incomplete);
  EXPECT_EQ(shown.at(3), Inactive);
  EXPECT_TRUE(player.Sees("2/6") && player.Sees("Bruno"));
  // The third person is still to come, and her name must not be given away.
  EXPECT_FALSE(player.Sees("Zuri"));
}

TEST(MakeoverTest, ATapOnAFinishedFriendLeadsToThem) {
  PlayerStart start = After(0, /*episode=*/3);
  // Swaps in the tasks of episode 2 while the player stays at episode 3, so the earlier person is
  // finished and the current one has done nothing.
  start.Arrange = After(6, /*episode=*/2).Arrange;
  Player player(start);
  ComeHome(player);
  player.Tap("VisitTab");
  player.Idle();
  const std::string bruno = "VisitCard#4/Card", zuri = "VisitCard#3/Card";
  player.TapNow(zuri);
  player.Idle();
  EXPECT_EQ(player.Popups(), std::vector<std::string>()) << "she is still at home";

  player.Tap(bruno);
  player.AwaitPopup("download");  // this device has never seen him
  player.Tap("Continue/Download");
  player.AwaitPopup("character_edit");
  player.Idle();
  const auto& visit = *World::Find<CharacterEdit>();
  // The visit shows person 2, although home is at 3.
  EXPECT_EQ(visit.SkeletonCharacterController->CurrentCharacterItem->Level, 2);
  EXPECT_EQ(visit.SkeletonCharacterController->CurrentCharacterItem->WornSkins().at(0), "happy");
  player.Tap("CharacterEdit/Close");
  player.Idle();
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
  EXPECT_EQ(PlayedGame().MetaEntity->MetaLevel, 3);

  // No download popup this time, as the first visit has brought his content onto the device.
  player.Tap(bruno);
  player.AwaitPopup("character_edit");
}

TEST(MakeoverTest, AVisitHasItsOwnPersonAndLeavesTheOneOfHomeAlone) {
  Player player(After(0, /*episode=*/2));
  GoToPerson(player);
  // Opens the visit to person 1 directly while person 2 is at home, so two characters exist at the
  // same time.
  Ref<CharacterEdit> visit = PopupManager::Instance()->Show<CharacterEdit>({}, PlayedGame().MetaData, 1);
  player.Tap("Rooms/Salon");
  player.Idle();
  EXPECT_EQ(visit->SkeletonCharacterController->CurrentCharacterItem->Level, 1);
  // Going to the salon enlarges the visited person only; the scale at home must stay 1.
  EXPECT_GT(visit->SkeletonCharacterController->Place().LocalScale().x, 1);
  EXPECT_EQ(AtHome<SkeletonCharacterController>().Place().LocalScale().x, 1);

  const auto hair = PlayedGame().MetaData->GetMetaTaskItem(1, 2);
  auto worn = [&] { return visit->SkeletonCharacterController->CurrentCharacterItem->WornSkins(); };
  const SkinNames saved = worn();
  // Raises the event of a category button itself. Visit is set to true, and the look tapped next
  // has to land on the visited person.
  EventBus<MetaEvents::EditCategoryButtonClick>::Raise({.TaskItem = hair, .Visit = true});
  player.Tap("Look2");
  EXPECT_NE(worn(), saved);
  player.Back();
  player.Idle();
  EXPECT_EQ(worn(), saved) << "the first time, the back key only takes the look off";
  player.Back();
  player.Idle();
  // The Ref turns false once the popup is gone, which shows that the second back key closed it.
  EXPECT_FALSE(visit);
  DoByButton(player);
  EXPECT_EQ(EpisodeProgress::Now().Done, 1);
}

/// The friends' page of a player who chose this hair for Mia, as a picture.
std::string PageOfFriends(std::int32_t hair) {
  auto choose = [hair](Game& game) {
    for (MetaTaskItemEntity& task : game.MetaEntity->CompletedMetaTaskItemEntities) {
      // Only changes the choice in an entry that is already there; none is added.
      if (task.Level == 1 && task.TaskNo == 2) task.SelectedOptionIndex = hair;
    }
  };
  Player player({.Level = 3, .Episode = 2, .Size = {360, 640}, .Arrange = choose});
  ComeHome(player);
  player.Tap("VisitTab");
  player.Idle();
  const std::filesystem::path file = player.DataFolder() / "friends.png";
  player.Shot(file);
  std::ostringstream picture;
  // Read in binary mode, so that the two pictures are compared byte by byte.
  picture << std::ifstream(file, std::ios::binary).rdbuf();
  return picture.str();
}

TEST(MakeoverTest, TheFriendsPageShowsThemAsThePlayerDressedThem) {
  const std::string braids = PageOfFriends(2);
  // The same choice has to give the same bytes, or the difference below would prove nothing.
  // Comparing inside EXPECT_TRUE also keeps the raw picture out of a failure message.
  EXPECT_TRUE(braids == PageOfFriends(2));
  EXPECT_FALSE(braids == PageOfFriends(1));
}

TEST(MakeoverTest, ThePhotoIsHeardAndThenTheMusicOfThePersonAgain) {
  Player player(After(5));
  GoToPerson(player);
  const auto& sound = *World::Find<SoundController>();
  // Gives the clip's name only while it plays, so a source that has stopped counts as silence even
  // if it still holds a clip.
  auto heard = [](const AudioSource& source) { return source.IsPlaying() ? source.Clip.Name() : ""; };
  player.Tap("Task6");
  ASSERT_TRUE(player.Await([&] { return heard(*sound.SecondaryMusicSource) == "heart"; })) << "while likes are counted";
  EXPECT_LE(sound.SecondaryMusicSource->Volume, 0.5f) << "it sounds twice at the same time, and would crackle";
  player.Idle();
  EXPECT_EQ(heard(*sound.SecondaryMusicSource), "");
  // The ambience stays until the card is tapped and the chest is opened; only then does the home
  // music return.
  EXPECT_EQ(heard(*sound.GameMusicSource), "ambience_glow");
  player.Tap("RevealPopup/Card");
  OpenChest(player);
  player.Idle();
  EXPECT_EQ(heard(*sound.GameMusicSource), "music_home");
}

TEST(MakeoverTest, TheHeartOfThePhotoStandsOnNoButtonAndFliesToItsCounter) {
  Player player(After(5));
  GoToPerson(player);
  player.Tap("Task6");
  player.AwaitPopup("reveal");
  player.Tap("RevealPopup/Card");
  const Transform& button = AtHome<TaskButton>().Place();
  std::int32_t framesOnButton = 0;
  Vec3 heart;
  // Runs as long as the flying icon exists. The heart's position outlives it, so the last one seen
  // can be compared with the counter afterwards.
  for (; *RevealPopup::DummyLikeIcon; player.Frame()) {
    heart = (*RevealPopup::DummyLikeIcon)->Place().Position();
    const auto [lowerLeft, upperLeft, upperRight, lowerRight] = button.WorldCorners();
    // Adds 1 for each frame in which the heart's position lies within the button's corners.
    framesOnButton +=
        heart.x > lowerLeft.x && heart.x < upperRight.x && heart.y > lowerLeft.y && heart.y < upperRight.y;
  }
  // 12 frames are 0.2 seconds at 60 a second.
  EXPECT_LE(framesOnButton, 12) << "it only takes off from there";
  player.Wait(0.5);
  EXPECT_NEAR(heart.x, AtHome<LikeUI>().Skeleton->Place().Position().x, 0.2f);
}

TEST(MakeoverTest, TheListCanEndAnEpisodeWithAChestOfItsOwn) {
  Player player(After(5));
  GoToPerson(player);
  const std::int32_t coins = player.Coins();
  // Opens the list directly for the reveal, so the chest is the list's own stage and not the
  // separate popup.
  CombinedPopupManager::GetInstance()->OpenMetaTaskPopup(/*reveal=*/true);
  player.Tap("ChestStage/Background");
  player.Wait(2);
  player.Tap("ChestStage/Background");
  player.Idle();
  EXPECT_FALSE(player.IsOpen("meta_task"));
  // The last task costs 2 of the 40 stars, and its chest holds the 150 coins checked next.
  EXPECT_EQ(player.Stars(), 38);
  EXPECT_EQ(player.Coins(), coins + 150);
  EXPECT_EQ(Meta().MetaLevel, 2);
}

/// Taps one of the make-over's buttons twice, whether it answers or not, and soon goes on.
void TapInHaste(Player& player, std::mt19937& chance) {
  std::vector<std::string> buttons = player.Buttons();
  std::erase_if(buttons, [](const std::string& path) {
    return std::ranges::none_of(std::array{"Task", "Options/", "Reveal", "OpeningChest", "BackPlace", "EditIcon"},
                                [&](const char* part) { return path.find(part) != std::string::npos; });
  });
  const std::string button = buttons.empty() ? "" : buttons[chance() % buttons.size()];
  // The buttons are read again before the second tap, since the first may have removed this one. A
  // path that occurs more than once is left alone.
  for (int tap = 0; tap < 2 && std::ranges::count(player.Buttons(), button) == 1; tap++) player.TapNow(button);
  // Waits 1 to 20 frames, so taps also land in the middle of animations.
  player.Wait(double(1 + chance() % 20) / 60);
}

TEST(MakeoverTest, AFingerThatNeverWaitsPaysEachTaskOnceAndIsPaidOnce) {
  // The seed fixes the order of taps, so a failure can be played again with the number in the
  // trace.
  for (unsigned seed = 1; seed <= (IsLongCheck() ? 40 : 1); seed++) {
    SCOPED_TRACE(testing::Message() << "seed " << seed);
    std::mt19937 chance(seed);
    Player player(After(0));
    GoToPerson(player);
    const std::int32_t coins = player.Coins();
    // The limit ends a game that got stuck, and the check after it then prints the buttons it was
    // stuck with.
    for (int taps = 0; Meta().MetaLevel == 1 && taps < 1500; taps++) TapInHaste(player, chance);
    ASSERT_EQ(Meta().MetaLevel, 2) << testing::PrintToString(player.Buttons());
    player.Idle();
    if (player.IsOpen("chest_anim_popup")) player.Tap("OpeningChest/Background");
    player.ClosePopups();
    // 40 - 8 = 32 stars and 80 likes: each task was paid once, however often its button was hit.
    EXPECT_EQ(player.Stars(), 40 - StarsOfEpisode[0]);
    EXPECT_EQ(player.Likes(), LikesOfEpisode[0]);
    EXPECT_EQ(player.Coins(), coins + 150);
    EXPECT_TRUE(player.CanTap("Task1"));
    EXPECT_EQ(player.Warnings(), std::vector<std::string>());
  }
}

/// Starts the open task, and lets something happen so many seconds later, and again after each tap that has to follow.
void DisturbTask(std::int32_t done, double seconds, const std::function<void(Player&)>& disturb) {
  SCOPED_TRACE(testing::Message() << "task " << done + 1 << " after " << seconds << " s");
  Player player(After(done));
  GoToPerson(player);
  const auto task = OpenTasks().at(0);
  const std::int32_t likes = player.Likes(), coins = player.Coins();
  const std::string button = "Task" + std::to_string(task->TaskNo);
  // The task is booked before its popups are gone, so both have to be true before the loop may
  // stop.
  auto isOver = [&] { return Meta().IsCompleted(*task) && player.Popups().empty(); };

  std::int32_t taps = 0;
  for (; !isOver() && taps < 12; player.Idle()) {
    // A disturbance can throw the player out to home or leave the question about quitting open;
    // either way the task is taken up again from the edit screen.
    if (player.Screen() == "home" || player.IsOpen("meta_quit")) GoToPerson(player);
    // The order matters: Confirm comes before Look1, so a look that was tried is kept and not
    // tapped again, and the task's own button is used only when nothing else waits.
    for (const std::string& next :
         {"Options/Confirm"s, "Look1"s, "RevealPopup/Card"s, "OpeningChest/Background"s, button}) {
      if (!player.CanTap(next)) continue;
      player.Tap(next);
      // Only the first four rounds are disturbed. The remaining ones, up to twelve, run in peace
      // so that the task can come to its end.
      if (taps < 4) {
        player.Wait(seconds);
        disturb(player);
      }
      break;
    }
    taps++;
  }
  ComeHome(player);
  EXPECT_FALSE(player.IsBlocked());
  // However often the task was started again, its cost is taken once.
  EXPECT_EQ(player.Stars(), 40 - task->Cost);
  // The reveal brings 50 likes, another task five for each star it costs.
  EXPECT_EQ(player.Likes() - likes, done == 5 ? 50 : 5 * task->Cost);
  EXPECT_EQ(Meta().MetaLevel, done == 5 ? 2 : 1);
  EXPECT_EQ(player.Coins() - coins, done == 5 ? 150 : 0);
}

class DisturbedMakeoverTest : public testing::TestWithParam<std::int32_t> {
 protected:
  static void AtAnyMoment(const std::function<void(Player&)>& disturb) {
    // The short check tries one moment, the long one eight. Each moment plays with a new Player
    // made by DisturbTask.
    for (double seconds : IsLongCheck() ? std::vector{0.0, 0.1, 0.4, 0.9, 1.5, 2.2, 3.0, 4.2} : std::vector{0.4}) {
      DisturbTask(GetParam(), seconds, disturb);
    }
  }
};

TEST_P(DisturbedMakeoverTest, TheBackKeyAResizeAndAPauseChangeNothing) {
  // The lambda keeps isWide between calls, hence mutable: the screen turns wide at the first
  // disturbance, upright at the second, and so on.
  AtAnyMoment([isWide = false](Player& player) mutable {
    player.Back();
    player.Resize((isWide = !isWide) ? Vec2{1600, 900} : Vec2{720, 1280});
    player.Away(Player::Minute);
  });
}

TEST_P(DisturbedMakeoverTest, ARestartBooksNothingTwice) {
  // The restart drops whatever was still on its way, so anything booked must have been saved
  // completely or not at all.
  AtAnyMoment([](Player& player) {
    player.Restart();
    ComeHome(player);
  });
}

// A plain task, one with a choice, and the reveal with its chest.
INSTANTIATE_TEST_SUITE_P(Tasks, DisturbedMakeoverTest, testing::Values(0, 1, 5));

}  // namespace
}  // namespace quillon
