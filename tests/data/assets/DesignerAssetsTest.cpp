// What designers have tuned: all of it must be there, or levels stall and screens stay empty.
#include <gtest/gtest.h>

#include "data/assets/AnimationData.h"
#include "data/assets/BoosterController.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/GameData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/ObstacleData.h"
#include "data/assets/SDKData.h"
#include "data/assets/TileData.h"
#include "data/assets/TutorialData.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/scene/Layouts.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/system/StringTables.h"
#include "framework/tweens/AnimationItems.h"
#include "program/GameComponents.h"
#include "support/ShippedAssets.h"

namespace quillon {
namespace {

// Runs each test against the shipped files. A test can fail in two ways: by its own expectations,
// or in TearDown because reading an asset logged something.
class DesignerAssetsTest : public testing::Test {
 protected:
  DesignerAssetsTest() : run_(WithShippedAssets()) { RegisterGameComponents(); }
  /// Whatever is wrong with a file was logged when it was read.
  void TearDown() override { EXPECT_EQ(log_.Text(), ""); }

  // Throws the asset's name instead of returning null, so callers may use the result at once.
  // GoogleTest reports the exception as a failure of that one test.
  template <class T>
  static std::shared_ptr<T> Find(std::string_view name) {
    std::shared_ptr<T> asset = Assets::Find<T>(name);
    if (!asset) throw std::runtime_error(std::string(name));
    return asset;
  }
  // Takes the names from the files themselves, so an asset added to the folder is checked without
  // a change here.
  static std::vector<std::string> NamesIn(std::string_view folder) {
    std::vector<std::string> names;
    for (const auto& [name, file] : JsonFilesIn(Folders::Assets() / "tuning" / folder)) names.push_back(name);
    return names;
  }
  // Looks the key up in the English, Japanese and Korean tables separately, so a text that lacks
  // just one translation is reported with its language.
  void ExpectText(const std::string& key) {
    for (const char* language : {"en", "ja", "ko"}) {
      EXPECT_TRUE(run_.StringTables().Get(StringTables::Main, language)->Text(key)) << key << " in " << language;
    }
  }

  // Must stay above run_: members are constructed in this order, so the log is already captured
  // while the run starts up.
  LogCapture log_;
  quillon::Run run_;
};

TEST_F(DesignerAssetsTest, EveryAnimationThatIsPlayedIsThere) {
  const auto animations = Find<AnimationData>("AnimationData");
  // Walks the enum rather than the asset, so a label added in code without an animation fails
  // here. The null check is an ASSERT because the next line uses the loop.
  for (AnimationLoopLabel label : EnumValues<AnimationLoopLabel>()) {
    const auto loop = animations->GetAnimationLoopByLabel(label);
    ASSERT_TRUE(loop) << EnumName(label);
    EXPECT_GT(loop->AnimationItems.Count(), 0) << EnumName(label);
  }
  for (AnimationItemLabel label : EnumValues<AnimationItemLabel>()) {
    EXPECT_TRUE(animations->GetAnimationItemByLabel(label)) << EnumName(label);
  }
}

TEST_F(DesignerAssetsTest, AnimationsHaveTheStepsThatTheGameAsksFor) {
  const auto animations = Find<AnimationData>("AnimationData");
  using enum AnimationLoopLabel;
  // Steps are found by name, so the compiler cannot notice one that is missing or spelled
  // differently. A loop stands here once for each step it needs.
  const std::pair<AnimationLoopLabel, const char*> steps[] = {
      {RemovedTileLoop, "fadeout"},
      {RevealFlashLoop, "fadein"},
      {PlayButtonScale, "FirstScaleX"},
      {GameplaySettingsArrivalLoop, "moveleft"},
      {GameplaySettingsArrivalLoop, "moveright"},
      {EndlessOfferDisplayLoop, "fadein"},
      {EndlessOfferDisplayLoop, "fadeout"},
      {BubbleFeverTokenAppearLoop, "scaleup1"},
      {BubbleFeverTokenAppearLoop, "scaledown1"},
  };
  for (const auto& [label, step] : steps) {
    EXPECT_TRUE(animations->GetAnimationLoopByLabel(label)->AnimationItems.ContainsKey(step))
        << EnumName(label) << " " << step;
  }

  // Without these the board stands still: no tile would fly, and no three alike would clear.
  auto isA = [&]<class Kind>(AnimationItemLabel label, Kind*) {
    // The cast gives null both for a missing item and for one of another kind, so one check covers
    // both.
    return std::dynamic_pointer_cast<Kind>(animations->GetAnimationItemByLabel(label)) != nullptr;
  };
  // The null pointers are never read; they only tell the lambda which Kind to deduce.
  EXPECT_TRUE(isA(AnimationItemLabel::TileCollectJump, (DoJump*)nullptr));
  EXPECT_TRUE(isA(AnimationItemLabel::Match3ScaleDown, (DoScale*)nullptr));
  EXPECT_TRUE(isA(AnimationItemLabel::TileInitialScaleUp, (DoScale*)nullptr));
  EXPECT_TRUE(isA(AnimationItemLabel::InitialGameplayBottomUISetup, (DoMoveYOffset*)nullptr));
  for (float speed : {animations->CollectSpeed, animations->MagnetSpeed, animations->HintSpeed,
                      animations->ShuffleSpeed, animations->SlideSpeed, animations->SlideBackSpeed}) {
    EXPECT_GT(speed, 0);
  }
  // The value is a duration in seconds despite its name: 0.5 leaves a tenth of a second before
  // taps count again.
  EXPECT_LE(animations->ShuffleSpeed, 0.5f) << "the player may tap again after 0.6 s";
}

TEST_F(DesignerAssetsTest, TheBoardFitsTheScreen) {
  const auto game = Find<GameData>("GameData");
  EXPECT_EQ(game->ColumnCount, 12);
  EXPECT_EQ(game->RowCount, 15);
  EXPECT_EQ(game->TileCollectionAreaCapacity, 7);
  ASSERT_EQ(game->MiddleUIMargin.size(), 2u);
  EXPECT_GE(game->RateUsLevels.size(), 3u);
  // One reward for each level type: a type added to the enum without a reward makes the counts
  // differ.
  EXPECT_EQ(game->LevelTypeCoinRewards.Count(), int(EnumValues<LevelData::LevelType>().size()));
}

// A saved board names its faces by their places, and must find them in whichever set the player has chosen since.
/// A level can name each of those by number, whatever tile set is on; others only come later.
TEST_F(DesignerAssetsTest, AllTileSetsHaveSevenColorsOfThreeFacesFromTheStart) {
  // Lives outside the loop over the files, so a sprite is also caught when two different tile sets
  // share it. Sprites are compared by address, not by name.
  std::set<const Sprite*> faces;
  for (const char* file : {"tuning", "packs/tiles1", "packs/tiles2", "packs/tiles3"}) {
    SCOPED_TRACE(file);
    const auto tiles = FromJson<TileData>(ReadWholeFile(Folders::Assets() / file / "TileData.json").value());
    ASSERT_EQ(tiles.value().TileSets.size(), 7u);
    std::int32_t id = 0;
    // A set's id has to equal its place in the list, 0 to 6.
    for (const TileData::TileSetData& set : tiles->TileSets) {
      EXPECT_EQ(set.TileSetId, id++);
      for (const TileData::TileSetItemData& item : set.TileSetItems) {
        ASSERT_TRUE(item.TileSetItemSprite);
        EXPECT_TRUE(faces.insert(&*item.TileSetItemSprite).second)
            << item.TileSetItemSprite->Name << " is there twice, or in two sets";
      }
      // Unlock levels 0 and 1 both mean available from the start, as the first level is 1.
      auto isThere = [](const TileData::TileSetItemData& item) { return item.TileSetItemUnlockLevel <= 1; };
      EXPECT_LE(set.TileSetUnlockLevel, 1);
      EXPECT_EQ(std::ranges::count_if(set.TileSetItems, isThere), 3);
      // The three early faces must also stand first. Unlock levels 1, 1, 1, 20 pass, while 1, 20,
      // 1, 1 have the right count but fail here.
      EXPECT_TRUE(std::ranges::is_partitioned(set.TileSetItems, isThere));
    }
    // Seven colors of three faces make 21. Unlike the set ids, these numbers start at 1, which is
    // why the counter is raised before it is compared.
    EXPECT_EQ(tiles->GuaranteedTileSetData.size(), 21u);
    for (std::int32_t number = 0; const auto& face : tiles->GuaranteedTileSetData) {
      EXPECT_EQ(face.GuaranteedTileId, ++number) << "levels count them";
    }
  }
}

TEST_F(DesignerAssetsTest, EveryBoosterIsDescribed) {
  // Boosters are set up on the GameController layout, so they are read from that component and not
  // from an asset of their own.
  const BoosterController& boosters = *Layouts::Find("GameController")->Get<BoosterController>();
  // Works for three enums: the pointer argument only carries the type, and the type of the value
  // picks the matching GetBoosterData.
  auto expectAll = [&]<class Type>(Type*) {
    for (Type type : EnumValues<Type>()) {
      const auto booster = boosters.GetBoosterData(type);
      ASSERT_TRUE(booster) << EnumName(type);
      EXPECT_TRUE(booster->BoosterSprite) << EnumName(type);
    }
  };
  expectAll((GameplayBoosterType*)nullptr);
  expectAll((PreBoosterType*)nullptr);
  expectAll((TimedBoosterType*)nullptr);
  // The loop above accepts booster data of whatever kind; this one has to be X2BoosterData as
  // well.
  EXPECT_TRUE(std::dynamic_pointer_cast<X2BoosterData>(boosters.GetBoosterData(TimedBoosterType::FeverX2)));
}

TEST_F(DesignerAssetsTest, TheRestIsSoundToo) {
  std::set<TileType> obstacles;
  for (const std::string& name : NamesIn("obstacles")) {
    const auto obstacle = Find<ObstacleData>(name);
    obstacles.insert(obstacle->Type);
    ExpectText(obstacle->NameKey);
    ExpectText(obstacle->DescriptionKey);
  }
  // A set counts two files of the same type once, so a duplicate cannot make up for a type that
  // has no file.
  EXPECT_EQ(obstacles.size(), EnumValues<TileType>().size() - 1);  // all but the plain tile

  const auto main = Find<MainAssetHolder>("MainAssetHolder");
  EXPECT_EQ(main->GetGameName(), GameName::Quillon);
  EXPECT_TRUE(main->CommonAssetHolder && main->GameplayAssetHolder && main->MetaAssetHolder);
  EXPECT_TRUE(main->PopupAssetHolder && main->SplashAssetHolder && main->SfxConfig);
  EXPECT_FALSE(main->SfxConfig->SfxList.empty());
  for (const auto& sound : main->SfxConfig->SfxList) EXPECT_TRUE(sound->Clip) << EnumName(sound->Type);

  const auto currencies = Find<CurrencyData>("CurrencyData");
  for (CurrencyType type : EnumValues<CurrencyType>()) {
    // Like is the one currency that may go without a sprite.
    if (type != CurrencyType::Like) EXPECT_TRUE(currencies->GetCurrencySprite(type)) << EnumName(type);
  }
  const auto steps = Find<TutorialGeneralData>("TutorialGeneralData")->TutorialStepDataList;
  ASSERT_EQ(steps.size(), 46u);
  // Index equals the place in the list up to 41, then jumps: the step at place 42 has Index 100.
  // Code must not use one for the other.
  EXPECT_EQ(steps[41]->Index, 41);
  EXPECT_EQ(steps[42]->Index, 100);
  EXPECT_GT(Find<SDKData>("SDKData")->RewardedAdTime, 0);
  EXPECT_FALSE(Find<AvatarData>("AvatarData")->AvatarSprites.empty());
  EXPECT_NE(Find<BuildDataAsset>("QuillonBuild")->BuildNumber, "");
}

}  // namespace
}  // namespace quillon
