/*
 * Ties each kind of event to one handler: the class inherits an IEventReceiver for the event type
 * and overrides the OnEvent overload that takes it. The handlers are private because they are
 * reached through those bases and not called directly. A new event therefore needs both a base and
 * an overload. Two members carry the state between calls: game_, set at the start, and metaData_,
 * which follows the coming and going of home.
 */
#pragma once
#include <memory>

#include "events/DebugEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

// Declared only, since a Ref and a shared_ptr can be members without the full types. The source
// file includes both.
class Game;
struct MetaData;

/// Carries out on the player's records what testers ask for in the debug panel. It is there in every run, since clocks
/// that a tester has moved stay so over a restart. Until the records are loaded, it does nothing to them.
class DebugOptionsController : public MorvelSubscriber,
                               public IEventReceiver<DebugEvents::AddCoin>,
                               public IEventReceiver<DebugEvents::AddStar>,
                               public IEventReceiver<DebugEvents::AddLike>,
                               public IEventReceiver<DebugEvents::AddCosmeticCurrencyPoints>,
                               public IEventReceiver<DebugEvents::AddPiggyBankPoints>,
                               public IEventReceiver<DebugEvents::ResetPiggyBank>,
                               public IEventReceiver<DebugEvents::AddSeasonPassPoints>,
                               public IEventReceiver<DebugEvents::AddStreak>,
                               public IEventReceiver<DebugEvents::AddBoosters>,
                               public IEventReceiver<DebugEvents::SkipToGameplayLevel>,
                               public IEventReceiver<DebugEvents::SkipToMetaLevel>,
                               public IEventReceiver<DebugEvents::CompleteMetaTaskUntil>,
                               public IEventReceiver<DebugEvents::ChangeTime>,
                               public IEventReceiver<DebugEvents::SetNoAds>,
                               public IEventReceiver<MetaEvents::MetaDataInitialized>,
                               public IEventReceiver<MetaEvents::MetaSceneDestroyed> {
 public:
  void OnStarted() override;
  // Polls for input in each step, as the gesture and the restart key don't arrive as events.
  void OnStep() override;

 private:
  void OnEvent(DebugEvents::AddCoin e) override;
  void OnEvent(DebugEvents::AddStar e) override;
  void OnEvent(DebugEvents::AddLike e) override;
  void OnEvent(DebugEvents::AddCosmeticCurrencyPoints e) override;
  void OnEvent(DebugEvents::AddPiggyBankPoints e) override;
  void OnEvent(DebugEvents::ResetPiggyBank) override;
  void OnEvent(DebugEvents::AddSeasonPassPoints e) override;
  void OnEvent(DebugEvents::AddStreak e) override;
  void OnEvent(DebugEvents::AddBoosters e) override;
  void OnEvent(DebugEvents::SkipToGameplayLevel e) override;
  void OnEvent(DebugEvents::SkipToMetaLevel e) override;
  void OnEvent(DebugEvents::CompleteMetaTaskUntil e) override;
  void OnEvent(DebugEvents::ChangeTime e) override;
  void OnEvent(DebugEvents::SetNoAds e) override;
  // Shares ownership, so the data stays valid for the handlers until the home scene reports its
  // end.
  void OnEvent(MetaEvents::MetaDataInitialized e) override { metaData_ = e.MetaData; }
  // Letting go here makes the meta handlers return early instead of working on the data of a home
  // that is gone.
  void OnEvent(MetaEvents::MetaSceneDestroyed) override { metaData_ = nullptr; }

  bool HasRecords() const;
  // Reads the level from game_ without a check, so call it only after HasRecords, and after the
  // level has been changed.
  void ShowPersonAnew() const;

  Ref<Game> game_;
  std::shared_ptr<MetaData> metaData_;  ///< while home is there
};

}  // namespace quillon
