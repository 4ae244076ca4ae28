// How far the player is: levels and their difficulty, episodes, lessons, the board that was left.
#include "app/content/ContentDownloader.h"
#include "data/PlayerTest.h"
#include "events/MetaEvents.h"
#include "home/episodes/MetaData.h"

namespace quillon {
namespace {

class ProgressTest : public PlayerTest {
 protected:
  UserEntity& User = *Controller->UserEntity;
};

TEST_F(ProgressTest, WinsMakeBoardsHarderAndLossesEasier) {
  using enum UserEntity::LevelEnd;
  // The result's Chapter is empty when no chapter applies, so a caller has to check it first.
  EXPECT_FALSE(User.GetDynamicDifficultyResult().Chapter) << "nothing is configured";
  Configure<VeskDynamicDifficultyConfig>(Features::KeyDynamicDifficultyConfig, R"({"IsEnabled": true, "Chapters": [
      {"StartLevel": 5, "MaxDifficultyDifferenceUp": 1},
      {"StartLevel": 50, "MaxDifficultyDifferenceUp": 2, "MaxDifficultyDifferenceDown": -2,
       "UpperThreshold": 5, "LowerThreshold": -3}]})");
  // At level 60 the second chapter applies: the score stays within -3 and 5, the result within -2
  // and 2. A win that brings the score to 5 raises the result by one, and a loss that brings it to
  // -3 lowers it. A loss at 5 with result 1 gives 4 and 0, so leaving the threshold takes the
  // result back to 0.
  const struct {
    UserEntity::LevelEnd End;
    std::int32_t Score, Result, NewScore, NewResult;
  } cases[] = {
      {Win, 4, 0, 5, 1},  {Win, 5, 1, 5, 2},   {Win, 5, 2, 5, 2},     {Win, -1, -2, 0, 0},    {Win, 1, 0, 2, 0},
      {Loss, 5, 1, 4, 0}, {Loss, 0, 0, -1, 0}, {Loss, -2, 0, -3, -1}, {Loss, -3, -2, -3, -2}, {None, 3, 1, 3, 1},
  };
  User.Level = 60;
  for (const auto& [end, score, result, newScore, newResult] : cases) {
    User.LevelEndResult = end;
    User.DynamicDifficultyScore = score;
    User.DynamicDifficultyResult = result;
    // Screens may ask repeatedly for one level. Counting the same end again would, for example,
    // turn a score of 1 into 3 instead of 2.
    for (int call = 1; call <= 2; call++) {  // only the first one counts the level's end
      const UserEntity::DynamicDifficulty difficulty = User.GetDynamicDifficultyResult();
      EXPECT_EQ(difficulty.Result, newResult) << EnumName(end) << " " << score << " " << result;
      EXPECT_EQ(User.DynamicDifficultyScore, newScore) << EnumName(end) << " " << score << " " << result;
      EXPECT_EQ(difficulty.ChapterIndex, 1);
    }
  }
  User.Level = 10;
  // The chapter is the last one whose StartLevel is reached: 10 lies between 5 and 50, and 4 is
  // before the first.
  EXPECT_EQ(User.GetDynamicDifficultyResult().ChapterIndex, 0);
  User.Level = 4;
  EXPECT_FALSE(User.GetDynamicDifficultyResult().Chapter);
}

TEST_F(ProgressTest, AnEpisodeEndsWithItsLastTask) {
  MetaEntity& meta = *Controller->MetaEntity;
  Heard<MetaEvents::CompletedMetaTask> done;
  // The first episode has three tasks. The task of level 2 is there to show that it does not hold
  // up the end of level 1.
  const MetaTaskItem tasks[] = {
      {.Level = 1, .TaskNo = 1}, {.Level = 1, .TaskNo = 2}, {.Level = 1, .TaskNo = 3}, {.Level = 2, .TaskNo = 1}};
  meta.AddCompletedMetaTask(tasks[0], 0);
  EXPECT_TRUE(done.Events.empty()) << "home isn't there";
  Controller->MetaData = std::make_shared<MetaData>();
  auto remote = std::make_shared<MetaTaskData>();
  for (const MetaTaskItem& task : tasks) remote->MetaTasks.push_back(std::make_shared<MetaTaskItem>(task));
  Controller->MetaData->SetMetaTaskData(remote);

  EXPECT_EQ(meta.GetMaxCompletedMetaTaskNoOfLevel(), 1);
  meta.AddCompletedMetaTask(tasks[0], 2);
  meta.AddCompletedMetaTask(tasks[1], 0);
  // This task is already done, so the call raises no event. A new choice has to go through
  // UpdateCompletedMetaTask.
  meta.AddCompletedMetaTask(tasks[1], 1);
  EXPECT_EQ(done.Events.size(), 2u) << "twice is once";
  meta.UpdateCompletedMetaTask(tasks[1], 2);
  meta.UpdateCompletedMetaTask(tasks[2], 2);
  EXPECT_EQ(meta.GetSelectedOptionOfMetaTask(tasks[1]), 2);
  // -1 stands for a task without a choice, which differs from option 0.
  EXPECT_EQ(meta.GetSelectedOptionOfMetaTask(tasks[2]), -1) << "only what is done can be changed";
  meta.UpdateCompletedMetaTask(tasks[1], 0);
  EXPECT_EQ(meta.GetMaxCompletedMetaTaskNoOfLevel(), 2);
  EXPECT_FALSE(meta.WaitingNewCharacter);

  // The character must be known before the last task is done, since that is the moment when the
  // record starts to wait for it.
  Object::Make("content").Add<ContentDownloader>().MetaCharacterTemplates = {"girl"};
  meta.AddCompletedMetaTask(tasks[2], 0);
  EXPECT_TRUE(meta.WaitingNewCharacter && meta.DoneLastCharacter);
  ASSERT_EQ(done.Events.size(), 3u);
  EXPECT_TRUE(done.Events[2].Reveal);
  // The event shares the record's own list, so a listener sees later changes as well and must not
  // treat it as a snapshot.
  EXPECT_EQ(done.Events[2].CompletedTaskItems.get(), &meta.CompletedMetaTaskItemEntities);

  // This is the option given once home was there. The 0 from the call before that did not stick.
  EXPECT_EQ(meta.GetSelectedOptionOfMetaTask(tasks[0]), 2);
  EXPECT_EQ(meta.GetSelectedOptionOfMetaTask(tasks[3]), -1);
  meta.AdvanceLevel();
  EXPECT_EQ(meta.MetaLevel, 2);
  // The new episode starts with both marks cleared, or the character of the last one would still
  // be awaited.
  EXPECT_FALSE(meta.WaitingNewCharacter || meta.DoneLastCharacter);
}

TEST_F(ProgressTest, OffersCountLevelsAndSessions) {
  using enum SpecialOfferPopupLabel;
  MetaEntity& meta = *Controller->MetaEntity;
  Saves();
  meta.IncreaseLevelCount();
  // No offer is listed yet, so there is nothing to count and nothing to save.
  EXPECT_EQ(Saves(), 0);
  EXPECT_EQ(meta.GetLevelCountByPopupLabel(SuperDealPopup), 0);
  // Asking for an unknown offer lists it with 0, so this reading call costs a save.
  EXPECT_EQ(Saves(), 1);
  meta.AddOffers({SuperDealPopup, TrendyBundlePopup});
  meta.AddOffers({SuperDealPopup});
  // The first call adds one new offer and saves; the second finds its offer listed and does not.
  EXPECT_EQ(Saves(), 1);
  meta.IncreaseSessionCount();
  EXPECT_EQ(meta.GetSessionCountByPopupLabel(TrendyBundlePopup), 1);
  meta.ResetOfferPopupCounts(TrendyBundlePopup);
  EXPECT_EQ(meta.GetSessionCountByPopupLabel(TrendyBundlePopup), 0);
  // Resetting one offer leaves the count of the other.
  EXPECT_EQ(meta.GetSessionCountByPopupLabel(SuperDealPopup), 1);
}

TEST_F(ProgressTest, LessonsAreLearntOnce) {
  TutorialEntity& lessons = *Controller->TutorialEntity;
  lessons.CompletedTutorialSteps = {100, 5};
  Saves();
  lessons.AddCompletedTutorialStep(-1, 5);
  EXPECT_EQ(Saves(), 0);
  lessons.AddCompletedTutorialStep(9, 101);
  lessons.AddCompletedTutorialStep(9, 101);
  // A step already done is neither added nor saved again, so the two calls make one save.
  EXPECT_EQ(Saves(), 1);
  EXPECT_TRUE(lessons.IsFeatureTutorialSeen(9, 101));
  lessons.AddAllTutorialStepsAsCompleted();
  EXPECT_EQ(lessons.CompletedTutorialSteps.size(), 43u);
  // The steps known before stay in front, 100 and then 5, and the rest follow from 0. 5 is not
  // repeated, so index 7 holds 6. The feature's step 101 is not in this list.
  EXPECT_EQ(lessons.CompletedTutorialSteps[2], 0);
  EXPECT_EQ(lessons.CompletedTutorialSteps[7], 6);

  lessons.IntroductionClaimed(TileType::MysteryTile);
  Saves();
  lessons.RemoveCompletedObstacleTutorial(TileType::MysteryTile);
  lessons.RemoveCompletedObstacleTutorial(TileType::MysteryTile);
  EXPECT_FALSE(lessons.Introduced(TileType::MysteryTile));
  // The second removal finds nothing and saves nothing.
  EXPECT_EQ(Saves(), 1);
}

TEST_F(ProgressTest, ABoardComesBackWithMovesThatCanBeUndone) {
  GameplayStateEntity::StateEntity& state = Controller->GameplayStateEntity->GameplayState;
  auto level = std::make_shared<LevelCreateData>();
  auto tile = [](const char* key) { return GameplayStateEntity::HeldTile{key, std::make_shared<TileItemData>(), {}}; };
  // The moves are given out of order, and one names a tile that is not held.
  state.SetLevelState(level, {tile("a"), tile("e")}, {{"e", 50}, {"a", 10}, {"gone", 1}}, 2, false);
  EXPECT_EQ(state.HeldTileList->size(), 2u);
  using Moves = std::vector<GameplayStateEntity::LastMoveIndexSorting>;
  // Each move is tied to its tile's place in the held list and sorted: "a" is at 0 with 10, "e" at
  // 1 with 50. "gone" has no tile and is dropped.
  EXPECT_EQ(state.GetMovesToRestore(), (Moves{{0, 10}, {1, 50}}));
  state.LastMoveIndexes = Moves{{0, 10}, {4, 50}};  // once, a triple on its way out was counted too
  // Two tiles are held, so index 4 points past the end and is left out; undoing it would reach for
  // a tile that does not exist.
  EXPECT_EQ(state.GetMovesToRestore(), (Moves{{0, 10}}));

  state.AddToSpriteMap(1, 2, 3);
  state.AddToSpriteMap(1, 2, 4);
  // Copied before the clearing, which empties the state itself. The copy must not share its data,
  // or nothing would be left to restore.
  const GameplayStateEntity::StateEntity copy = state.DeepCopy();
  state.ClearState();
  EXPECT_FALSE(state.IsSet || state.StateData);
  Controller->GameplayStateEntity->RestoreState(copy, false);
  EXPECT_TRUE(state.IsSet);
  EXPECT_EQ(state.PlayOnCounter, 0);
  // The second sprite for the same pair was ignored, so the first assignment, 3, survives.
  EXPECT_EQ(state.SavedSprites->at(0).AssignedId, 3);
  // The restored level is a different object, so playing on does not alter the one that was handed
  // in.
  EXPECT_NE(state.StateData, level);
}

}  // namespace
}  // namespace quillon
