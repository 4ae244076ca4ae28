/*
 * Carries a tester's wish from the debug panel to the code that acts on it, as plain data: one
 * nested struct for one command, and an empty one where the command needs no number.
 */
#pragma once
#include <cstdint>

#include "events/EventPayload.h"

namespace quillon {

enum class GameplayBoosterType : std::int32_t;

struct DebugBoosterData {
  // The type is qualified because the member takes its name, which would otherwise change meaning
  // inside the struct.
  quillon::GameplayBoosterType GameplayBoosterType{};
  std::int32_t Quantity = 0;
};

/// What testers change from the debug panel. Amounts may be negative.
struct DebugEvents {
  struct AddCoin {
    std::int32_t Amount = 0;
  };
  struct AddStar {
    std::int32_t Amount = 0;
  };
  struct AddLike {
    std::int32_t Amount = 0;
  };
  struct AddCosmeticCurrencyPoints {
    std::int32_t Amount = 0;
  };
  struct AddPiggyBankPoints {
    std::int32_t Amount = 0;
  };
  struct AddSeasonPassPoints {
    std::int32_t Amount = 0;
  };
  struct AddStreak {
    std::int32_t Amount = 0;
  };
  struct AddFireworkRainCurrency {
    std::int32_t Amount = 0;
  };
  struct AddBoosters {
    // Null unless set, so look before walking it.
    EventList<DebugBoosterData> BoosterPairs;
  };
  struct SkipToGameplayLevel {
    std::int32_t Level = 0;
  };
  struct SkipToMetaLevel {
    std::int32_t Level = 0;
  };
  struct CompleteMetaTaskUntil {
    std::int32_t TaskNo = 0;
  };
  struct ChangeTime {
    bool IsLocal = false;
    std::int32_t Seconds = 0;
  };
  struct SetNoAds {
    bool Active = false;
  };
  struct ResetPiggyBank {};
  struct WinCurrentLevel {};
  struct LoseCurrentLevel {};
};

}  // namespace quillon
