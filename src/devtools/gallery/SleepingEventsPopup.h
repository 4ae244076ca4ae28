#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "features/fever/FeverPanelOuter.h"
#include "features/ladder/LadderOfFameIcon.h"
#include "features/treasure/EndlessTreasureIcon.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Wakes the events that sleep in the game, so that the gallery can play them from their first state to their last
/// reward. Its buttons stand in for the levels.
class SleepingEventsPopup : public BasePopup {
 public:
  std::vector<Ref<FeverPanelOuter>> Fevers;
  Ref<LadderOfFameIconOuter> Ladder;
  Ref<EndlessTreasureIconOuter> Treasure;
  using Self = SleepingEventsPopup;
  using Members = Fields<BasePopup::Members, Field<&Self::Fevers>, Field<&Self::Ladder>, Field<&Self::Treasure>>;

  std::string GetName() const override { return ""; }
  void SetUpSample() override;

  void WinFever(std::int32_t index);
  void WinLadder();
  void LoseLadder();
  using Actions =
      Methods<BasePopup::Actions, Method<&Self::WinFever>, Method<&Self::WinLadder>, Method<&Self::LoseLadder>>;
};

}  // namespace quillon
