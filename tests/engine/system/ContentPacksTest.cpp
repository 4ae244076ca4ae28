/*
 * Takes content packs through download, loading, change and failure, with a folder of files in
 * place of a server. The catalog maps each label to a pack and a file inside it, and a test asks
 * for labels only. Time moves by hand: each Step advances the clock, lets the packs deliver, waits
 * for the workers and then runs the tasks, so that a result shows up at a known step. The network,
 * the speed and the faults are plain members that a test changes between steps.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/system/PlatformProfile.h"
#include "engine/system/Workers.h"
#include "engine/system/web/ContentPacks.h"
#include "support/TemporaryFolder.h"

namespace quillon {

// The field list tells Load where Price belongs, so that {"Price": 5} arrives as 5. A 0 would show
// that nothing was read.
struct Feature {
  int Price = 0;
  using Members = Fields<Field<&Feature::Price>>;
};

class ContentPacksTest : public testing::Test {
 protected:
  ContentPacksTest() {
    Time::Begin(std::make_shared<HandClock>());
    WriteWholeFile(folder_ / "assets/packs/feature9/feature.json", R"({"Price": 5})");
    // Together with the 12 bytes of feature.json the pack has 1000 bytes, so that at 1000 bytes a
    // second the share that is done equals the seconds that have passed.
    WriteWholeFile(folder_ / "assets/packs/feature9/art/icon.svg", std::string(988, 'x'));
    WriteWholeFile(folder_ / "assets/packs/levels/bundle1.json", "levels");
    // Lies beside the packs and in none of them. The label Outside points here by climbing out of
    // its pack, and has to fail.
    WriteWholeFile(folder_ / "assets/packs/secret.json", "secret");
    WriteCatalog(R"({
      "Feature9": {"Pack": "feature9", "File": "feature.json"},
      "Icon9": {"Pack": "feature9", "File": "art/icon.svg"},
      "LevelBundle1": {"Pack": "levels", "File": "bundle1.json", "IsShipped": true},
      "Outside": {"Pack": "feature9", "File": "../secret.json"}})");
    packs_.Initialize();
  }
  void WriteCatalog(std::string_view text) { WriteWholeFile(folder_ / "assets/packs/catalog.json", text); }

  void Step(double seconds = 0.02) {
    Time::NextFrame(seconds);
    packs_.Deliver();
    // Waiting for the workers makes a step independent of how fast their threads are. It comes
    // before RunPhase, so that what they finished can still be told in the same step.
    workers_.FinishAll();
    Tasks::RunPhase();
  }

  // The order of the members counts: files_ is made from folder_ and workers_, and packs_ from
  // files_, workers_ and profile_. They are destroyed the other way round.
  LogCapture log_;
  TemporaryFolder folder_;
  PlatformProfile profile_;
  Workers workers_{2};
  Files files_{folder_ / "data", folder_ / "assets", workers_};
  ContentPacks packs_{files_, workers_, profile_};
};

TEST_F(ContentPacksTest, DownloadsAtTheChosenSpeedAndOnlyOnce) {
  // Two labels name feature9, yet its 1000 bytes count once. The shipped bundle and the unknown
  // label add nothing.
  EXPECT_EQ(packs_.DownloadSize({"Feature9", "Icon9", "LevelBundle1", "Char99"}), 1000);
  packs_.BytesPerSecond = 1000;
  ContentOperation download = packs_.Download({"Feature9", "Icon9"});
  int notices = 0;
  download.WhenDone([&] { ++notices; });
  Step(0.25);
  EXPECT_EQ(download.Status(), ContentStatus::None);
  EXPECT_FLOAT_EQ(download.Percent(), 0.25f);
  Step(0.75);
  EXPECT_EQ(download.Status(), ContentStatus::Succeeded);
  EXPECT_EQ(notices, 1);
  EXPECT_EQ(packs_.DownloadSize({"Feature9"}), 0);

  download.WhenDone([&] { ++notices; });
  EXPECT_EQ(notices, 1) << "never inside the call";
  Step();
  EXPECT_EQ(notices, 2);
  download.Release();
  EXPECT_FALSE(download.IsValid());

  // Without a network the value can only come from what was downloaded above.
  profile_.IsNetworkReachable = false;
  Content<Feature> feature = packs_.Load<Feature>("Feature9");
  EXPECT_FALSE(feature.IsDone());
  Step();
  ASSERT_EQ(feature.Status(), ContentStatus::Succeeded);
  EXPECT_EQ(feature.Result()->Price, 5);
}

TEST_F(ContentPacksTest, OnlyAChangedPackIsFetchedAnewAndUntilThenTheOldOneDoes) {
  packs_.Download({"Feature9"});
  Step();
  const std::filesystem::path source = folder_ / "assets/packs/feature9/feature.json";
  const auto later = std::filesystem::file_time_type::clock::now() + std::chrono::hours(1);
  std::filesystem::last_write_time(source, later);
  EXPECT_EQ(packs_.DownloadSize({"Feature9"}), 0) << "only its date is new";

  WriteWholeFile(source, R"({"Price": 6})");
  // The new text is as long as the old one, and its date now lies 99 hours in the past. Neither
  // the length nor a search for newer dates would reveal the change.
  std::filesystem::last_write_time(source, later - std::chrono::hours(100));
  EXPECT_GT(packs_.DownloadSize({"Feature9"}), 0);
  profile_.IsNetworkReachable = false;
  EXPECT_EQ(packs_.DownloadSize({"Feature9"}), 0) << "there is nothing to be had";
  // While the network is away the old copy counts as good enough: loading gives 5, and a download
  // succeeds without fetching the 6.
  const Content<Feature> old = packs_.Load<Feature>("Feature9");
  const ContentOperation vain = packs_.Download({"Feature9"});
  Step();
  EXPECT_EQ(old.Result()->Price, 5);
  EXPECT_EQ(vain.Status(), ContentStatus::Succeeded);

  profile_.IsNetworkReachable = true;
  packs_.Download({"Feature9"});
  Step();
  const Content<Feature> newest = packs_.Load<Feature>("Feature9");
  Step();
  EXPECT_EQ(newest.Result()->Price, 6);
}

TEST_F(ContentPacksTest, ALabelThatCannotBeHadFails) {
  packs_.Faults = {{"Icon9", ContentPacks::Fault::Fails}, {"LevelBundle1", ContentPacks::Fault::Missing}};
  // The first label is in no catalog, the second leaves its pack, the next two have a fault set,
  // and the last is a path instead of a label.
  for (const char* label : {"Char99", "Outside", "Icon9", "LevelBundle1", "../secret.json"}) {
    Content<std::string> content = packs_.Load<std::string>(label);
    EXPECT_EQ(content.Status(), ContentStatus::None) << label;
    Step();
    EXPECT_EQ(content.Status(), ContentStatus::Failed) << label;
    EXPECT_FALSE(content.Result()) << label;
    EXPECT_TRUE(content.Wait().HasFailed()) << label;
  }
  packs_.Faults.clear();
  Content<std::string> bundle = packs_.Load<std::string>("LevelBundle1");
  Step();
  EXPECT_EQ(*bundle.Result(), "levels");

  // Unlike a changed pack, this one was never downloaded here, so there is no old copy to make do
  // with.
  profile_.IsNetworkReachable = false;
  ContentOperation download = packs_.Download({"Feature9"});
  Step();
  EXPECT_EQ(download.Status(), ContentStatus::Failed);
}

TEST_F(ContentPacksTest, FindsAndTakesAChangedCatalog) {
  auto updates = packs_.CheckForUpdates();
  Step();
  EXPECT_TRUE(updates.Result()->empty());

  WriteCatalog(R"({"Char1": {"Pack": "levels", "File": "bundle1.json"}})");
  updates = packs_.CheckForUpdates();
  Step();
  ASSERT_EQ(updates.Result()->size(), 1u);
  ContentOperation update = packs_.UpdateCatalogs(*updates.Result());
  Step();
  EXPECT_EQ(update.Status(), ContentStatus::Succeeded);
  // Char1 isn't marked as shipped, so the 6 bytes of "levels" have to be fetched. Feature9 is gone
  // from the new catalog and counts as nothing, like any unknown label.
  EXPECT_EQ(packs_.DownloadSize({"Char1"}), 6);
  EXPECT_EQ(packs_.DownloadSize({"Feature9"}), 0);
}

TEST_F(ContentPacksTest, NothingIsCopiedWhenNoDataAreKept) {
  // An empty data folder leaves no place for copies. The pack is then read where it lies, and
  // Deliver alone completes the load.
  Files files("", folder_ / "assets", workers_);
  ContentPacks packs(files, workers_, profile_);
  packs.Initialize();
  EXPECT_EQ(packs.DownloadSize({"Feature9"}), 0);
  Content<Feature> feature = packs.Load<Feature>("Feature9");
  packs.Deliver();
  EXPECT_EQ(feature.Result()->Price, 5);
}

TEST_F(ContentPacksTest, WhatTheBuildHasMadeNeedsNoCatalog) {
  WriteWholeFile(folder_ / "made/LevelBundle2.json", "levels");
  // The fourth folder is searched for the label with .json added, though Initialize was never
  // called and no catalog names it.
  Files files("", folder_ / "assets", workers_, folder_ / "made");
  ContentPacks packs(files, workers_, profile_);
  Content<std::string> bundle = packs.Load<std::string>("LevelBundle2"),
                       other = packs.Load<std::string>("LevelBundle3");
  EXPECT_FALSE(bundle.IsDone());
  packs.Deliver();
  EXPECT_EQ(*bundle.Result(), "levels");
  EXPECT_EQ(other.Status(), ContentStatus::Failed);
  EXPECT_EQ(files.ReadResource("LevelBundle2"), "levels");
}

TEST_F(ContentPacksTest, StartsWithoutAReadableCatalog) {
  WriteCatalog("{\"Feature9\": ");
  std::size_t before = log_.Warnings().size();
  // Feature9 was known from the fixture's catalog, but after this failed reading it has no size
  // any more.
  EXPECT_EQ(packs_.Initialize().Status(), ContentStatus::Succeeded);
  EXPECT_EQ(log_.Warnings().size(), before + 1);
  EXPECT_EQ(packs_.DownloadSize({"Feature9"}), 0);
}

}  // namespace quillon
