/*
 * Gives a test a GameController wired with its parts, and a player who starts with 100 coins and 3
 * stars. The constructor loads the records, calls Play(1) and lets one second pass before the test
 * body begins. From then on Second moves the game on by a frame and a tick, Saves builds on it to
 * count save events, and Configure puts feature values into the shared Vesk client.
 */
#pragma once
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/core/Log.h"
#include "engine/system/Preferences.h"
#include "program/GameController.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {

/// A game with a player who has all records of a first run.
class PlayerTest : public GameTest {
 protected:
  PlayerTest() {
    Object& object = Object::Make("GameController");
    Controller = &object.Add<GameController>();
    Controller->SaveManager = object.Add<SaveManager>();
    Controller->BoosterController = object.Add<BoosterController>();
    Controller->RewardMechanicController = object.Add<RewardMechanicController>();
    Controller->GameData = std::make_shared<GameData>(GameData{.InitialCoin = 100, .InitialStar = 3});
    Controller->LoadEntities();
    Play(1);
    Second();
  }

  /// What the remote configuration says.
  template <class T>
  static void Configure(std::string_view key, std::string_view json) {
    // The client is made only when there is none yet; otherwise just the value under this key
    // changes.
    if (!Vesk::GetInstance()) Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    VeskClient::SetFeatureValue(key, std::make_shared<T>(FromJson<T>(json).value()));
  }
  /// What the game controller says once a second.
  void Second() {
    Frame();
    EventBus<CommonEvents::UpdateTickSecond>::Raise({});
  }
  /// How often anything was saved since the last call.
  int Saves() {
    // The tick comes first, so saves that it sets off are counted too.
    Second();
    const int count = int(Saved.Events.size());
    Saved.Events.clear();
    return count;
  }

  LogCapture Log;
  GameController* Controller;
  // Listens before the constructor body runs, so the first count of Saves includes what set-up
  // saved.
  Heard<CommonEvents::ReturnSave> Saved;
};

}  // namespace quillon
