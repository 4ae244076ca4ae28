#pragma once
#include <cstdint>
#include <memory>

#include "engine/core/Task.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct SeasonPassItemEntity;
struct SeasonPassSeasonContent;
struct VeskSeasonPassItem;

/// Begins and ends the seasons. Once a second it looks for one to begin, or whether the one that runs is over. The icon
/// shows what it is told, and may be missing.
class SeasonKeeper : public MorvelSubscriber,
                     public IEventReceiver<MetaEvents::MetaDataInitialized>,
                     public IEventReceiver<MetaEvents::MetaPageEnabled>,
                     public IEventReceiver<MetaEvents::ActiveSeasonStatusChange>,
                     public IEventReceiver<CommonEvents::UpdateTickSecond>,
                     public IEventReceiver<MetaEvents::GenericSeasonPassPopupDismissed>,
                     public IEventReceiver<MetaEvents::ForceFindActiveSeason> {
 public:
  void OnStarted() override { CheckActiveSeasons().Under(LifeToken()); }

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override { SetCheckInit(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  void OnEvent(MetaEvents::ActiveSeasonStatusChange) override { CheckSeason(); }
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::GenericSeasonPassPopupDismissed) override { FindNextSeason(); }
  void OnEvent(MetaEvents::ForceFindActiveSeason e) override { ForceFindActiveSeason(e.NextSeasonID); }

  Task<> CheckActiveSeasons();
  /// The next look doesn't wait for its second.
  void SetCheckInit() { checkInit_ = true; }

  // It begins.
  Task<> FindActiveSeason();
  void SetActiveSeason(std::shared_ptr<SeasonPassSeasonContent> content, std::shared_ptr<SeasonPassItemEntity> saved,
                       const VeskSeasonPassItem& item);

  // It ends.
  void ProcessActiveSeason();
  void CheckSeason();
  void NoteEnd();
  void EndSeason();
  void ResetActiveSeason();

  // The next one, right after the player has claimed all of the last.
  Task<> FindNextSeason();
  void ForceFindActiveSeason(std::int32_t targetID);

  bool lockStatusChange_ = false;  ///< the search for the next season is under way
  bool checkInit_ = true;
};

}  // namespace quillon
