// What a stored record costs when it is damaged.
#include "data/PlayerTest.h"
#include "data/persistence/RecordKeys.h"
#include "engine/system/Preferences.h"

namespace quillon {
namespace {

// These tests write record texts straight to storage and load them into the controller that is
// already running, so one test can go through several starts.
class LoadingTest : public PlayerTest {
 protected:
  /// Starts with these texts in place of the last ones.
  void StartWith(std::initializer_list<std::pair<std::string_view, std::string>> texts) {
    // Records that are not named here keep the text they had. That is why a test stores coins
    // first and then damages a different record.
    for (const auto& [key, text] : texts) UtilsData::SaveString(key, text);
    Controller->LoadEntities();
    Play(1);
  }
};

TEST_F(LoadingTest, ADamagedRecordCostsOnlyItself) {
  Controller->MainCurrencyEntity->ChangeCoin(70, {});
  Controller->UserEntity->AdvanceLevel();
  // Saves wait for the tick of a second. Without it the next line would not read the record with
  // the advanced level.
  Second();
  const std::string user = UtilsData::LoadString(RecordKeys::User);
  // The last case is a real record cut off after 20 characters, as a broken write might leave it.
  for (const std::string& damaged : {std::string("AAAA"), std::string("no record"), user.substr(0, 20)}) {
    StartWith({{RecordKeys::User, damaged}, {RecordKeys::Meta, damaged}});
    EXPECT_EQ(Controller->UserEntity->Level, 1) << damaged;
    EXPECT_EQ(Controller->MetaEntity->MetaLevel, 1) << damaged;
    // The wallet starts with 100, and 100 + 70 = 170 shows that its own record was still read.
    EXPECT_EQ(Controller->MainCurrencyEntity->Coins, 170) << damaged;
    // The unreadable text is kept under a key of its own, because the new record takes the old key
    // at the next save.
    EXPECT_EQ(UtilsData::LoadString(UtilsData::KeyOfDamaged(RecordKeys::User)), damaged);
    Second();
  }
}

TEST_F(LoadingTest, AnOldGameBeginsAnew) {
  const struct {
    std::string Text;
    // An explicit "sng" of false begins anew even at 2.0.0, but without the popup. A version that
    // is lower, absent or unreadable does show it.
    bool IsTold;
  } cases[] = {
      {R"({"le":90,"iv":"1.9.5"})", true},
      {R"({"le":90,"iv":"2.0.0","sng":false})", false},
      {R"({"le":90})", true},
      {R"({"le":90,"iv":"a.b"})", true},
  };
  for (const auto& [text, isTold] : cases) {
    // With 170 stored, the 100 expected below proves that the wallet is reset along with the user.
    Controller->MainCurrencyEntity->ChangeCoin(70, {});
    Second();
    StartWith({{RecordKeys::User, text}});
    EXPECT_EQ(Controller->UserEntity->Level, 1) << text;
    EXPECT_TRUE(Controller->UserEntity->StartedNewGame) << text;
    EXPECT_EQ(Controller->MainCurrencyEntity->Coins, 100) << text;
    EXPECT_EQ(Controller->OpenMadeChangesPopup, isTold) << text;
  }
}

TEST_F(LoadingTest, ADamagedPlayerIsNoOldOne) {
  Controller->MainCurrencyEntity->ChangeCoin(70, {});
  Second();
  // A mark that is absent, null or of the wrong type is not the same as false, so level 90 stays.
  // Levels below 1 are raised to 1.
  const std::pair<const char*, int> cases[] = {
      {R"({"le":90,"iv":"2.0.0"})", 90}, {R"({"le":90,"sng":null})", 90}, {R"({"le":90,"sng":"yes"})", 90},
      {R"({"le":90,"se":7})", 90},       {R"({"le":0,"sng":true})", 1},   {R"({"le":-4,"sng":true})", 1},
  };
  for (const auto& [text, level] : cases) {
    StartWith({{RecordKeys::User, text}});
    EXPECT_EQ(Controller->UserEntity->Level, level) << text;
    EXPECT_TRUE(Controller->UserEntity->StartedNewGame) << text;
    EXPECT_EQ(Controller->MainCurrencyEntity->Coins, 170) << text;
  }
}

TEST_F(LoadingTest, APlayerOfThisVeryVersionIsNoOldOneThoughHisMarkIsGone) {
  Controller->MainCurrencyEntity->ChangeCoin(70, {});
  Second();
  // The version comes from the running platform, so the test holds for whichever version is built.
  StartWith({{RecordKeys::User, JoinText(R"({"le":90,"iv":")", Game.Platform().AppVersion, R"("})")}});
  EXPECT_EQ(Controller->UserEntity->Level, 90);
  EXPECT_EQ(Controller->MainCurrencyEntity->Coins, 170);
}

TEST_F(LoadingTest, OlderRecordsAreCompleted) {
  StartWith({{RecordKeys::User, R"({"le":5,"sng":true})"},
             {RecordKeys::Booster, R"({"gbe":[{"gbt":2,"gbq":7}]})"},
             {RecordKeys::TimedBooster, R"({"tbl":[{"pbt":3,"wt":5}]})"},
             {RecordKeys::Tutorial, "{}"},
             {RecordKeys::RewardMechanic, R"({"clg":[10]})"}});
  EXPECT_EQ(Controller->UserEntity->CosmeticSettingsEntity->AvailableTileSets, std::vector<std::int32_t>{0});
  // The stored booster keeps its 7, and the type that the old text lacks is added with 0.
  EXPECT_EQ(ToJson(Controller->BoosterEntity->GameplayBoosterEntities), R"([{"gbt":2,"gbq":7},{"gbt":4,"gbq":0}])");
  std::vector<TimedBoosterEntity::TimedBoosterData>& timed = Controller->TimedBoosterEntity->TimedBoosterList;
  // Four rows join the one that was stored. The size is asserted first because the next line
  // indexes the list.
  ASSERT_EQ(timed.size(), 5u);
  EXPECT_EQ(timed[0].WaitingTimeMs, 5);
  EXPECT_EQ(Controller->RewardMechanicEntity->Fever->CurrentFeverStep, 1);
  EXPECT_EQ(Controller->RewardMechanicEntity->ClaimedLevelGifts, std::vector<std::int32_t>{10});
}

}  // namespace
}  // namespace quillon
