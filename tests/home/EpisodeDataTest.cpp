/*
 * Checks the rules behind the episodes on plain data, without a running game: which tasks are
 * open, what becomes of a faulty remote list, which skins the done tasks leave on the person, and
 * the sums for animation times, counting and scrolling. WithTasks makes the episodes, Having makes
 * a player's progress in level 1, and Each turns the resulting tasks into a list of numbers that
 * can be compared in one go.
 */
#include <gtest/gtest.h>

#include "data/records/MetaEntity.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "home/visit/VisitScreen.h"

namespace quillon {
namespace {

using Numbers = std::vector<std::int32_t>;

MetaData WithTasks(const std::vector<MetaTaskItem>& tasks, const std::vector<MetaTaskItemData>& looks = {}) {
  MetaData episodes;
  for (const MetaTaskItemData& one : looks)
    episodes.MetaTaskItemDataList.push_back(std::make_shared<MetaTaskItemData>(one));
  auto remote = std::make_shared<MetaTaskData>();
  for (const MetaTaskItem& task : tasks) remote->MetaTasks.push_back(std::make_shared<MetaTaskItem>(task));
  // Every list ends with a null entry, so each test that uses one also checks that such an entry
  // is dropped.
  remote->MetaTasks.push_back(nullptr);
  episodes.SetMetaTaskData(remote);
  return episodes;
}

// The order of the arguments differs from that of the fields: TaskOf(1, 1, 1, 2) is task 1 in
// stage 1 at cost 1, of level 2.
MetaTaskItem TaskOf(std::int32_t number, std::int32_t stage, std::int32_t cost = 1, std::int32_t level = 1) {
  return {.Level = level, .TaskNo = number, .Precondition = stage, .Cost = cost};
}

MetaEntity Having(const Numbers& done, std::int32_t option = 0) {
  MetaEntity meta;
  meta.MetaLevel = 1;
  // The tasks are entered in the order given, which decides the order of the skins later on. All
  // of them get the same option.
  for (std::int32_t number : done) meta.CompletedMetaTaskItemEntities.emplace_back(TaskOf(number, 0), option);
  return meta;
}

Numbers Each(const MetaTaskItems& tasks, std::int32_t MetaTaskItem::* what) {
  Numbers numbers;
  // Dereferenced without a check, so a null entry left in the list would crash here.
  for (const auto& task : tasks) numbers.push_back((*task).*what);
  return numbers;
}

TEST(EpisodeDataTest, StagesOpenOneAfterTheOther) {
  const MetaData episodes = WithTasks({TaskOf(1, 1), TaskOf(3, 2), TaskOf(2, 2), TaskOf(4, 3), TaskOf(1, 1, 1, 2)});
  // A stage opens when the one before it is done completely: after 1 and 3, task 4 still waits for
  // 2. Open tasks keep the order of the list, hence 3 before 2. The unknown 77 changes nothing,
  // and the task of level 2 doesn't appear even when all of level 1 is done.
  const std::pair<Numbers, Numbers> doneAndOpen[] = {{{}, {1}},        {{1}, {3, 2}},      {{1, 3}, {2}},
                                                     {{1, 2, 3}, {4}}, {{1, 2, 3, 4}, {}}, {{1, 77}, {3, 2}}};
  for (const auto& [done, open] : doneAndOpen) {
    EXPECT_EQ(Each(episodes.GetActiveMetaTaskItems(Having(done)), &MetaTaskItem::TaskNo), open)
        << testing::PrintToString(done);
  }
  EXPECT_TRUE(MetaData().GetActiveMetaTaskItems(Having({})).empty());
}

TEST(EpisodeDataTest, ARemoteListThatMakesNoSenseStillLeadsToTheEnd) {
  const MetaData episodes = WithTasks({TaskOf(1, 0, -5), TaskOf(2, 9, 0), TaskOf(2, 1, 7), TaskOf(3, 9, 2'000'000'000),
                                       TaskOf(4, 1, 3), TaskOf(6, 1), TaskOf(0, 1), TaskOf(1, 1, 1, -1)});
  const MetaTaskItems& tasks = episodes.MetaTaskData()->MetaTasks;
  // The second task 2 goes, and so do 6, which has no 5 before it, task 0 and the task of level
  // -1.
  EXPECT_EQ(Each(tasks, &MetaTaskItem::TaskNo), (Numbers{1, 2, 3, 4}));
  // The stages 0, 9, 9, 1 come out as 1, 2, 2, 3: equal neighbours stay together and no number is
  // skipped.
  EXPECT_EQ(Each(tasks, &MetaTaskItem::Precondition), (Numbers{1, 2, 2, 3}));
  // Costs of -5 and 0 rise to 1, two thousand million falls to 99, and 3 stays as it is.
  EXPECT_EQ(Each(tasks, &MetaTaskItem::Cost), (Numbers{1, 1, 99, 3}));
}

TEST(EpisodeDataTest, DoneTasksDressThePersonInTheOrderInWhichTheyWereDone) {
  const MetaTaskItemData hat{.Level = 1,
                             .TaskNo = 2,
                             .AnimationSkinListAddition = {"pin"},
                             .IsOptionalTask = true,
                             .OptionSkinListPreRemoval = {"hood"},
                             .OptionSkinsAdditionOption0 = {"cap", "band"},
                             .OptionSkinsAdditionOption1 = {"crown"},
                             .OptionSkinsAdditionOption2 = {"beret", "band"},
                             .RemovableSkinExceptions = {"band"}};
  const MetaData episodes = WithTasks(
      {TaskOf(1, 1), TaskOf(2, 1), TaskOf(3, 2)},
      {{.Level = 1, .TaskNo = 1, .AnimationSkinListRemoval = {"mud"}, .AnimationSkinListAddition = {"shine"}}, hat});

  // Task 2 was done first, so its pin and the crown of option 1 come before the shine of task 1.
  // Task 3 has no look and 9 doesn't exist; neither adds anything.
  EXPECT_EQ(episodes.GetCompletedMetaTaskSkinsOfLevel(Having({2, 1, 3, 9}, 1), 1),
            (SkinNames{"pin", "crown", "shine"}));
  EXPECT_EQ(episodes.GetCompletedMetaTaskSkinsOfLevel(Having({2}, 3), 1), SkinNames{"pin"}) << "none of the three";
  EXPECT_EQ(episodes.GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(Having({1, 2}), 1), (SkinNames{"mud", "hood"}));
  EXPECT_EQ(Each(episodes.GetEditableMetaTaskItemsOfLevel(1, /*isClothes=*/false), &MetaTaskItem::TaskNo), Numbers{2});

  EXPECT_EQ(hat.SkinsOfOtherOptions(0), (SkinNames{"crown", "beret"})) << "what two options share stays on";
  // With none of the three chosen, the skins of all of them are listed. The band, which
  // RemovableSkinExceptions names, is missing again.
  EXPECT_EQ(hat.SkinsOfOtherOptions(3), (SkinNames{"cap", "crown", "beret"}));
}

TEST(EpisodeDataTest, AFasterAnimationChangesTheLookSoonerButNeverBeforeItsEndIfThatIsAskedFor) {
  EXPECT_EQ(MetaTaskItemData{.AnimationSkinRemovalTimeMs = 1000}.GetAnimationSkinRemovalTime(2), 500);
  // The sign has to survive the speed: in whole numbers -1 / 2 would be 0, which is no longer
  // negative.
  EXPECT_LT(MetaTaskItemData{.AnimationSkinRemovalTimeMs = -1}.GetAnimationSkinRemovalTime(2), 0);
}

TEST(EpisodeDataTest, LikesCountUpNoFasterThanCanBeRead) {
  EXPECT_EQ(CountingPace::For(50, 2.8).PerTick, 1);
  EXPECT_NEAR(CountingPace::For(50, 2.8).TickSeconds, 0.056, 1e-6);
  // One like per tick would need a tick every 0.0028 seconds. Eight per tick make 125 ticks, and
  // 2.8 / 125 is 0.0224.
  EXPECT_EQ(CountingPace::For(1000, 2.8).PerTick, 8);
  EXPECT_NEAR(CountingPace::For(1000, 2.8).TickSeconds, 0.0224, 1e-6);
  EXPECT_EQ(CountingPace::For(300, -0.2).PerTick, 300) << "no time: all at once";
}

TEST(EpisodeDataTest, TheListOfFriendsScrollsUpWithTheEpisodes) {
  // The results fit 1 - (n - 1) / 10 for the first argument n: 6 gives 0.5, and 14 would give -0.3
  // but is held at 0.
  EXPECT_EQ(VisitScreen::PositionOf(1, 10), 1);
  EXPECT_EQ(VisitScreen::PositionOf(6, 10), 0.5f);
  EXPECT_EQ(VisitScreen::PositionOf(14, 10), 0);
}

}  // namespace
}  // namespace quillon
