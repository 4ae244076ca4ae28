/*
 * Checks what a pre-booster's toggle shows and when it passes a tap on, with the Joker as the
 * example. The fixture starts the controller and the config and sets each unlock level to 10, and
 * Make then gives a toggle for a player of some level and stock: 9 is locked, 10 is just unlocked,
 * and 11 is past it. The tests read its badges and texts and listen for PreBoosterUsed.
 */
#include "app/Localizer.h"
#include "config/Features.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/boosters/PreBooster.h"
#include "program/GameController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

class PreBoosterTest : public GameTest {
 protected:
  PreBoosterTest() : GameTest(RealAssets()) {
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    Instantiate(*Layouts::Find("GameController"));
    Player = GameController::Instance();
    Player->LoadEntities();
    Play(1);
    Features::ActivateFeatures();
    Object::Make("Localizer").Add<Localizer>().Initialize();
    const auto economy = VeskGeneralEconomyConfig::GetConfig();
    for (auto& model : economy->BoosterConfig.PreBoosterModels) model.UnlockLevel = 10;
  }
  PreBooster& Make(int level, int quantity) {
    // The player is shared by the toggles, so a later Make changes the level for the earlier ones
    // too.
    Player->UserEntity->Level = level;
    auto& toggle = *Instantiate(*Layouts::Find("PreBoosterJoker")).Get<JokerPreBooster>();
    toggle.Initialize(LevelData::LevelType::Default);
    toggle.SetQuantity(quantity);
    return toggle;
  }

  LogCapture Log;
  GameController* Player;
};

TEST_F(PreBoosterTest, ShowsWhatThePlayerHas) {
  const PreBooster& owned = Make(11, 2);
  EXPECT_TRUE(owned.ButtonBadge->IsActive());
  EXPECT_EQ(owned.QuantityText->Content(), "2");
  const PreBooster& none = Make(11, 0);
  EXPECT_TRUE(none.PlusBadge->IsActive());
  EXPECT_FALSE(none.ButtonBadge->IsActive());
  // Exactly at the unlock level, with nothing in stock, one is offered free.
  const PreBooster& first = Make(10, 0);
  EXPECT_TRUE(first.FreeBadge->IsActive());
  EXPECT_FALSE(first.PlusBadge->IsActive() || first.ButtonBadge->IsActive());
}

TEST_F(PreBoosterTest, ATapIsPassedOnOnceItIsUnlocked) {
  Heard<CommonEvents::PreBoosterUsed> taps;
  PreBooster& locked = Make(9, 0);
  locked.ClickActionBooster();
  EXPECT_TRUE(taps.Events.empty());
  EXPECT_EQ(locked.WarningText->Text->Content(), "UNLOCKS AT LEVEL 10");
  PreBooster& open = Make(11, 1);
  open.ClickActionBooster();
  ASSERT_EQ(taps.Events.size(), 1u);
  EXPECT_EQ(taps.Events[0].Type, PreBoosterType::Joker);
  open.TutorialLock = true;
  open.ClickActionBooster();
  EXPECT_EQ(taps.Events.size(), 1u);
}

TEST_F(PreBoosterTest, CountsDownWhileItIsUnlimited) {
  PreBooster& toggle = Make(11, 1);
  auto& timed = *Player->TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Joker);
  toggle.SetBorder(true, false);
  EXPECT_TRUE(toggle.TimeBadgeParent->IsActive());
  // 125,500 ms are 2 minutes and 5.5 seconds, shown as 02:05. The half second keeps the text the
  // same while a frame passes.
  timed.EndTimeStampMs = UtilsDate::CurrentMillisecondUtc() + 125'500;
  Frame();
  EXPECT_EQ(toggle.TimeText->Content(), "02:05");
  // An hour more makes 1 hour, 2 minutes and 5 seconds, and the seconds are then left out.
  timed.EndTimeStampMs += 3'600'000;
  Frame();
  EXPECT_EQ(toggle.TimeText->Content(), "1h2m");
  toggle.SetBorder(false, false);
  EXPECT_TRUE(toggle.ButtonBadge->IsActive());
}

}  // namespace
}  // namespace quillon
