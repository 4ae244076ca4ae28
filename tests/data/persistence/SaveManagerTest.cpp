/*
 * Plays whole runs of the game against one data folder and checks what a later run finds there
 * after a quit, a power cut, a purchase, a full disk, a pause or a wipe. Device supplies the
 * folder, and its Session starts a run on it and ends that run when it goes out of scope. The
 * later tests stay within one run and watch the save jobs instead: which records they hold, in
 * which order, and when they are handed over. Changes are gathered until the tick of a second, so
 * a test must raise that tick, or end the session, before it looks for ordinary saves.
 */
#include "data/PlayerTest.h"
#include "data/persistence/RecordKeys.h"
#include "data/persistence/SaveManager.h"
#include "engine/system/Workers.h"
#include "events/SDKEvents.h"
#include "features/FeatureEntity.h"
#include "framework/utils/UtilsDate.h"
#include "support/Journey.h"
#include "support/SmallDisk.h"

namespace quillon {
namespace {

/// One run of the game after another, on the same device.
class Device {
 public:
  // Building one is a start of the game and destroying it is a quit, so the scope of a Session
  // decides when its last changes reach the folder.
  struct Session {
    explicit Session(const std::filesystem::path& data) : Game(Prepare(data)) {
      Object& object = Object::Make("GameController");
      Controller = &object.Add<GameController>();
      Controller->SaveManager = object.Add<SaveManager>();
      Controller->BoosterController = object.Add<BoosterController>();
      Controller->LoadEntities();
      // 40 frames of 0.02 are 0.8 seconds, so the start settles before a whole second has gone by.
      for (int i = 0; i < 40; i++) Game.Step(0.02);
    }
    void Second() {
      Game.Step(0.02);
      // The tick is raised by hand, which spares the fifty frames of 0.02 that a real second would
      // take.
      EventBus<CommonEvents::UpdateTickSecond>::Raise({});
      Game.Step(0.02);
    }
    // Static, because it runs in the initializer list before Game exists. Sessions share nothing
    // but the folder: each gets a new clock.
    static RunSurroundings Prepare(const std::filesystem::path& data) {
      RunSurroundings surroundings;
      surroundings.Clock = std::make_shared<HandClock>();
      surroundings.IsStepped = true;
      surroundings.Data = data;
      return surroundings;
    }

    Run Game;
    GameController* Controller;
  };

  std::filesystem::path Data() const { return folder_ / "data"; }
  /// What the disk holds now, as after a power cut.
  std::filesystem::path CutPower() const {
    // Call this while the session still runs, since its end would store the pending changes too.
    // One call for each Device is the limit: a second copy would meet files that are already there
    // and throw.
    std::filesystem::copy(Data(), folder_ / "after", std::filesystem::copy_options::recursive);
    return folder_ / "after";
  }

 private:
  TemporaryFolder folder_;
};

TEST(Saving, AGameThatWasQuitComesBackWithAllItOwned) {
  LogCapture log;
  Device device;
  {
    // The inner scope ends this run before the second one opens the same folder.
    Device::Session first(device.Data());
    EXPECT_TRUE(first.Controller->IsFirstSession());
    EXPECT_FALSE(first.Controller->OpenMadeChangesPopup);
    first.Controller->UserEntity->AdvanceLevel();
    first.Controller->MainCurrencyEntity->ChangeCoin(70, {});
    first.Controller->BoosterEntity->ChangeGameplayBooster(GameplayBoosterType::PlusOne, 3, {});
    first.Controller->ShopEntity->AddPurchase(1, "Coins", 499, "coins_1", "coins.1");
  }  // no second has passed
  Device::Session second(device.Data());
  EXPECT_FALSE(second.Controller->IsFirstSession());
  EXPECT_EQ(second.Controller->UserEntity->Level, 2);
  // A new game here starts with no coins, unlike the 100 of PlayerTest, so the sum is just the 70.
  EXPECT_EQ(second.Controller->MainCurrencyEntity->Coins, 70);
  EXPECT_EQ(second.Controller->BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::PlusOne), 3);
  EXPECT_TRUE(second.Controller->ShopEntity->IsPayer());
  EXPECT_EQ(log.Errors().size(), 0u) << log.Text();
}

TEST(Saving, AKilledGameLosesOnlyItsLastSecond) {
  LogCapture log;
  Device device;
  std::filesystem::path after;
  {
    Device::Session game(device.Data());
    game.Controller->MainCurrencyEntity->ChangeCoin(70, {});
    game.Second();
    // These 5 coins come after the tick and get a single frame, so the copy of the disk holds 70
    // and not 75.
    game.Controller->MainCurrencyEntity->ChangeCoin(5, {});
    game.Game.Step(0.02);
    // Taken inside the scope, because a proper quit would store the 75.
    after = device.CutPower();
  }
  Device::Session next(after);
  EXPECT_EQ(next.Controller->MainCurrencyEntity->Coins, 70);
}

TEST(Saving, APurchaseIsOnTheDiskAtOnce) {
  LogCapture log;
  Device device;
  std::filesystem::path after;
  {
    Device::Session game(device.Data());
    // No tick follows: the purchase flag alone has to start the save. FinishSaving then comes
    // before the copy, so that a write still under way is not missed.
    game.Controller->MainCurrencyEntity->ChangeCoin(500, {.IsPurchase = true});
    game.Controller->SaveManager->FinishSaving();
    after = device.CutPower();
  }
  Device::Session next(after);
  EXPECT_EQ(next.Controller->MainCurrencyEntity->Coins, 500);
}

TEST(Saving, LevelsThatAreWonOnAFullDiskStayWon) {
  const SmallDisk disk(64);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  Player player({.Level = 12, .Data = disk.Path() / "player"});
  ComeHome(player);
  for (int runs = 0; runs < 2; ++runs) {
    disk.Fill();
    WinAndComeHome(player);
    WinAndComeHome(player);
    // Noted before the restart, to be compared with what the new run reads back.
    const std::int32_t coins = player.Coins();
    // Filled again, so that the restart has no more room than the wins had.
    disk.Fill();
    player.Restart();
    ComeHome(player);
    // Two wins a round: 12 + 2 = 14 after the first and 16 after the second.
    EXPECT_EQ(player.Level(), 14 + 2 * runs);
    EXPECT_EQ(player.Coins(), coins);
  }
}

TEST(Saving, WhoPlaysOnAFullDiskForNothingIsTold) {
  const SmallDisk disk(64);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  LogCapture log;
  // The disk is full before the player exists, so even the first save finds no room and the window
  // about it is there to be tapped.
  disk.Fill();
  const std::string okay = "UnsavedWindow/Card/Okay";
  Player player({.Data = disk.Path() / "player"});
  player.Tap(okay);
  player.EnterLevel();
  player.Win();
  // 8 << 20 is 8,388,608 bytes.
  disk.Free(8 << 20);
  // Restarting while the storage is still stuck would lose the win, so the test waits until the
  // writing has caught up.
  ASSERT_TRUE(player.Await([] { return !Run::Current().Preferences().IsStuck(); }));
  player.Idle();
  player.Restart();
  player.Idle();
  EXPECT_EQ(player.Level(), 2) << "and what he has played is saved once there is room";

  for (int saves = 0; player.Screen() != "outside"; ++saves) {  // until the reserve is used up
    disk.Fill();
    // A new key each time, "filling0", "filling1" and so on, makes the stored data grow by 100,000
    // characters a round instead of replacing the last text.
    Run::Current().Preferences().SetString(JoinText("filling", saves), std::string(100'000, 'x'));
    Run::Current().Preferences().Flush();
    player.Wait(1);
  }
  player.Tap(okay);
}

/// Saves when it hears of a pause, like the application's shell.
class SavesAtPause : public Component, public HearsPause {
 public:
  void OnPause(bool isPaused) override {
    if (isPaused) Game::Instance()->MainCurrencyEntity->ChangeCoin(1, {});
  }
};

TEST(Saving, WhatOthersSaveAtAPauseIsStoredToo) {
  LogCapture log;
  Device device;
  std::filesystem::path after;
  {
    Device::Session game(device.Data());
    // Added after the session's own controllers, and its coin is changed during the pause itself.
    // The copy is taken before the game resumes and without a tick, so the pause must store this
    // change as well.
    Object::Make("late").Add<SavesAtPause>();
    game.Game.Pause();
    after = device.CutPower();
    game.Game.Resume();
  }
  Device::Session next(after);
  EXPECT_EQ(next.Controller->MainCurrencyEntity->Coins, 1);
}

TEST(Saving, AWipeIsFinal) {
  LogCapture log;
  Device device;
  {
    Device::Session game(device.Data());
    game.Controller->MainCurrencyEntity->ChangeCoin(70, {});
    // Saving must stop before the deletion. Otherwise the coins changed below, or the end of the
    // session, would write records into the emptied storage and the next run would not count as a
    // first one.
    game.Controller->SaveManager->StopSaving();
    game.Game.Preferences().DeleteAll();
    game.Controller->MainCurrencyEntity->ChangeCoin(5, {});
  }
  EXPECT_TRUE(Device::Session(device.Data()).Controller->IsFirstSession());
}

class SaveManagerTest : public PlayerTest {
 protected:
  // Records are stored packed. An empty text means that nothing is stored, so it is returned
  // without unpacking.
  std::string Stored(std::string_view key) {
    const std::string text = UtilsData::LoadString(key);
    return text.empty() ? text : UtilsData::GzipDecompress(text);
  }
  // Drops the jobs heard so far, lets a second pass and lists the keys in the order of the jobs.
  // The result is therefore what was waiting for this tick, and a second call in a row gives an
  // empty list.
  std::vector<std::string> SavedKeys() {
    Saved.Events.clear();
    Second();
    std::vector<std::string> keys;
    for (const CommonEvents::ReturnSave& job : Saved.Events) {
      for (const auto& [key, text] : *job.Tmp) keys.push_back(key);
    }
    return keys;
  }
};
using Keys = std::vector<std::string>;

TEST_F(SaveManagerTest, TheNewestTextStaysWhereverTheClockIsSet) {
  SettingsEntity& settings = Controller->UserEntity->SettingsEntity;
  // The clock stands still, goes back an hour and moves on. Each round saves twice before the
  // tick, and the later text must win even when its time is equal to or earlier than that of the
  // text already stored.
  for (double secondsPassed : {0., 0., -3600., 0., 5.}) {
    Clock->Advance(secondsPassed);
    settings.IsSoundMuted = !settings.IsSoundMuted;
    SaveManager::SaveUserEntity();
    settings.IsMusicMuted = !settings.IsMusicMuted;
    SaveManager::SaveUserEntity();
    Second();
    EXPECT_EQ(Stored(RecordKeys::User), ToJson(*Controller->UserEntity)) << secondsPassed;
  }
}

TEST_F(SaveManagerTest, SavesRunningBoostersAndTheTimeFirst) {
  UtilsData::SaveString(UtilsDate::LastKnownTimeGame, "0");
  SaveManager::SaveUserEntity();
  EXPECT_EQ(UtilsDate::GetLastKnownGameTime(), std::int64_t(Game::CurrentTime()));
  // No booster is running yet, so the user's record goes alone. The time was set to 0 above and is
  // brought up to date by the save itself.
  EXPECT_EQ(SavedKeys(), Keys{"UserEntity"});

  TimedBoosterEntity::TimedBoosterData& booster = Controller->TimedBoosterEntity->TimedBoosterList[0];
  booster.Active = true;
  booster.EndTimeStampMs = UtilsDate::CurrentMillisecondUtc() + 60'000;
  SaveManager::SaveUserEntity();
  // Once a booster is active and has 60,000 ms left, saving the user also saves the timed
  // boosters, and puts them in front.
  EXPECT_EQ(SavedKeys(), (Keys{"TimedBoosterEntity", "UserEntity"}));
  EXPECT_EQ(Stored(RecordKeys::TimedBooster), ToJson(*Controller->TimedBoosterEntity));
}

TEST_F(SaveManagerTest, AllRecordsHaveNamesAndAnOrder) {
  // The board is stored only when KillSaveEnable is configured, so the same call yields nothing
  // here and the last key of the list below.
  SaveManager::SaveGameplayStateEntity();
  EXPECT_EQ(SavedKeys(), Keys()) << "boards are not to be kept";

  Configure<VeskLevelConfig>(Features::KeyLevelConfig, R"({"KillSaveEnable": true})");
  SaveManager::SaveAllEntities();
  EXPECT_EQ(SavedKeys(), (Keys{"UserEntity", "BoosterEntity", "MetaEntity", "ShopEntity", "TutorialEntity",
                               "MainCurrencyEntity", "RewardMechanicEntity", "TimedBoosterEntity", "SeasonPassEntity",
                               "LeaderboardEntity", "GameplayStateEntity"}));

  SaveManager::SaveFeatureEntity(std::make_shared<FeatureEntity>(FeatureEntity{.FeatureID = 10}));
  // The key is built from the ID, so features do not overwrite one another. A null feature saves
  // nothing.
  EXPECT_EQ(SavedKeys(), Keys{"FeatureEntity10"});
  SaveManager::SaveFeatureEntity(nullptr);
  EXPECT_EQ(SavedKeys(), Keys());
}

TEST_F(SaveManagerTest, TheServicesHearOfTheirRecord) {
  Heard<SDKEvents::SaveAnalyticsCompleted> heard;
  SaveManager::SaveAnalyticsEntity();
  // Before the services have a record, saving it raises no event.
  EXPECT_TRUE(heard.Events.empty());
  VeskClient::SetAnalyticsEntity(VeskClient::Start::GoOn);
  Frame(), Frame(), Frame();
  // The start raises events of its own. They are dropped so that the count below belongs to one
  // save.
  heard.Events.clear();
  SaveManager::SaveAnalyticsEntity();
  ASSERT_EQ(heard.Events.size(), 1u);
  EXPECT_EQ(heard.Events[0].AnalyticsEntity, VeskClient::GetAnalyticsEntity());
  EXPECT_EQ(SavedKeys().back(), "AnalyticsEntity");
}

TEST_F(SaveManagerTest, WhatIsSavedInOneFrameIsStoredTogether) {
  Controller->ShopEntity->PurchasedItemEntities.resize(50'000);  // takes a while to pack
  Saved.Events.clear();
  SaveManager::SaveShopEntity();
  SaveManager::SaveBoosterEntity();
  while (Saved.Events.size() < 2) {
    EventBus<CommonEvents::UpdateTickSecond>::Raise({});
    // The large shop takes far longer to pack than the boosters. Were the quick job handed over by
    // itself, exactly one event would be seen at some tick.
    ASSERT_NE(Saved.Events.size(), 1u);
  }
}

TEST_F(SaveManagerTest, AJobThatFailsStoresNoneOfItsRecords) {
  const std::shared_ptr<ShopEntity> missing;
  // A null record makes the job fail, and the good record beside it must not be stored either.
  UtilsData::SaveObjectMap({{"Whole", Controller->ShopEntity}, {"Missing", missing}}, /*skipDiskWrite=*/false);
  Second();
  EXPECT_FALSE(UtilsData::HasKey("Whole"));
  // The same record goes through in a job of its own, so a failed job does not block later ones.
  UtilsData::SaveObject("Whole", Controller->ShopEntity);
  Second();
  EXPECT_TRUE(UtilsData::HasKey("Whole"));
}

}  // namespace
}  // namespace quillon
