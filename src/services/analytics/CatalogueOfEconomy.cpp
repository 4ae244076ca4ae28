// What the player gains, spends, buys and claims.
#include <array>
#include <cstdlib>

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "events/ShopEvents.h"
#include "events/kinds/CurrencyType.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/LogManager.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/Catalogue.h"
#include "services/analytics/EventJsonModels.h"
#include "shop/IAPController.h"

namespace quillon {
namespace {

using Events = FirebaseEvents;

// The user is lent as a bare pointer for this one call; the bundle keeps it alive meanwhile.
std::string BoosterBalances(const BasicInfo& player) {
  return EventBoosterJsonModel{.User = player.User.get(), .IgnorePlusOne = true}.ToString();
}

/// None for lives.
const char* NameOfGain(CurrencyType type) {
  // A kind of currency that isn't named here falls to the default, and its gain is then not
  // reported at all.
  switch (type) {
    case CurrencyType::Coin:
      return EventNames::KeyCoinGet;
    case CurrencyType::Star:
      return EventNames::KeyStarGet;
    case CurrencyType::Like:
      return EventNames::KeyLikeGet;
    case CurrencyType::CosmeticCurrency:
      return EventNames::KeyCosmeticCurrencyGet;
    case CurrencyType::SeasonCurrency:
      return EventNames::KeySeasonCurrencyGet;
    default:
      return nullptr;
  }
}

/// The platform takes texts of a hundred letters at most.
std::array<std::string, 3> SplitTransactionIdToThree(std::string_view id) {
  // An id of 250 letters becomes parts of 100, 100 and 50; one of 40 fills the first part and
  // leaves the other two empty.
  constexpr std::size_t longest = 100;
  std::array<std::string, 3> parts;
  for (std::string& part : parts) {
    part = id.substr(0, longest);
    // Moves on by what was really taken, which may be less than a hundred, so an id that has run
    // out just yields empty parts.
    id.remove_prefix(part.size());
  }
  // Letters are left over only from the 301st on. They are dropped, and the first three parts are
  // still sent.
  if (!id.empty()) LogManager::LogWarning("Transaction id string exceeded 300 characters, can't split further.");
  return parts;
}

// Empty while there is no shop controller, so a purchase is reported even when its price can't be
// had.
std::string PriceOf(const std::string& packageId) {
  const Game& game = PlayedGame();
  return game.IAPController ? game.IAPController->AnalyticsPriceString(packageId) : "";
}

class EconomyReports
    : public Reports<EconomyReports, Events::BoosterUsed, Events::BoosterGet, Events::CurrencyGet, Events::CoinSpend,
                     Events::StarSpend, Events::CosmeticCurrencySpend, Events::PurchaseSuccess, Events::LevelChestOpen,
                     Events::StreakClaim, Events::SeasonPassClaimClicked, Events::DailyGiftGet,
                     ShopEvents::TileSetChanged> {
 public:
  using Reports::Reports;

  // Percent cuts off the fraction rather than rounding: a progression of 0.456 is sent as 45.
  void Report(const Events::BoosterUsed& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    if (!player) return;
    Send(KeyGameplayBoosterUsed, {{"id", e.Id},
                                  {"level_type", EnumName(e.ScreenType)},
                                  {"progression", Percent(e.Progression)},
                                  {"booster_balances", BoosterBalances(*player)}});
  }

  void Report(const Events::BoosterGet& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    // Gains of any type but 0 are left out, as are those that come before the player's records are
    // there.
    if (e.Type != 0 || !player) return;
    Send(KeyGameplayBoosterGet,
         {{"id", e.Id}, {"amount", e.Amount}, {"trigger", e.Trigger}, {"booster_balances", BoosterBalances(*player)}});
  }

  void Report(const Events::CurrencyGet& e) {
    const char* name = NameOfGain(e.Type);
    // The player's records serve only as a gate here; none of their values go into the event.
    if (!name || !GetBasicInfo()) return;
    std::vector<EventParam> parameters = {{"amount", e.Amount}, {"trigger", e.Trigger}};
    // Only season currency carries this extra parameter, and it comes last, after the two that all
    // gains share.
    if (e.Type == CurrencyType::SeasonCurrency)
      parameters.emplace_back("season_progress", GetSeasonProgressParamString());
    Send(name, std::move(parameters));
  }

  void Report(const Events::CoinSpend& e) {
    // The sign is forced, so a spend raised as 50 or as -50 goes out as -50 either way.
    Send(KeyCoinSpend, {{"amount", -std::abs(e.Amount)}, {"trigger", e.Trigger}});
  }

  void Report(const Events::StarSpend& e) {
    if (!GetBasicInfo()) return;
    // Options 0, 1 and 2 become "A", "B" and "C"; anything else, such as -1 or 3, becomes the text
    // "null".
    const std::string selection = e.Option >= 0 && e.Option <= 2 ? std::string(1, char('A' + e.Option)) : "null";
    Send(KeyStarSpend, {{"amount", -std::abs(e.Amount)}, {"task_id", e.MetaTaskIndex}, {"selection", selection}});
  }

  void Report(const Events::CosmeticCurrencySpend& e) {
    Send(KeyCosmeticCurrencySpend, {{"amount", e.Amount}, {"trigger", e.Trigger}});
  }

  void Report(const Events::PurchaseSuccess& e) {
    // Entries up to index 6 are read below, hence at least seven. A shorter or missing list drops
    // the whole report.
    if (!e.AmountList || e.AmountList->size() < 7) return;
    const std::vector<std::int32_t>& got = *e.AmountList;
    const std::array<std::string, 3> transaction = SplitTransactionIdToThree(e.TransactionId);
    // Entry 0 takes the place that the coins have in the report of a level chest, and entries 2 to
    // 6 follow it; entry 1 isn't passed on.
    Send(KeyPurchase,
         {{"trigger", e.Trigger},
          {"amount", EventRewardJsonModel{got[0], got[2], got[3], got[4], got[5], got[6]}.ToString()},
          {"purchase_id", e.PackageID},
          {"transaction_id_1", transaction[0]},
          {"transaction_id_2", transaction[1]},
          {"transaction_id_3", transaction[2]},
          {"price", PriceOf(e.PackageID)}},
         Critical);
  }

  void Report(const Events::LevelChestOpen& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    // Five entries are needed because indices 0 to 4 are read; the coins come separately, from the
    // record.
    if (!player || !e.BoosterAmounts || e.BoosterAmounts->size() < 5) return;
    const std::vector<std::int32_t>& got = *e.BoosterAmounts;
    Send(KeyLevelChest,
         {{"level", player->User->Level},
          {"amount", EventRewardJsonModel{e.CoinAmount, got[0], got[1], got[2], got[3], got[4]}.ToString()}});
  }

  void Report(const Events::StreakClaim& e) {
    // A claim made before Firebase has started is dropped here, not kept for later.
    if (!analytics_.IsFirebaseInitSuccess()) return;
    Send(KeyStreakClaim, {{"amount", e.RewardString}, {"reward_step", e.RewardStep}, {"reward_rank", e.RewardRank}});
  }

  void Report(const Events::SeasonPassClaimClicked& e) {
    Send(KeySeasonPassClaim, {{"pass_rank", e.PassRank},
                              {"is_paid", e.IsPaid},
                              {"is_afterseason", 0},
                              {"season_progress", GetSeasonProgressParamString()}});
  }

  void Report(const Events::DailyGiftGet& e) {
    Send(KeyDailyGiftGet, {{"amount", e.Amount}, {"pick", e.Pick}, {"rewarded_status", e.Rewarded ? "True" : "False"}});
  }

  // Here current_set means the set before the change, and changed_set the one that the player has
  // now.
  void Report(const ShopEvents::TileSetChanged& e) {
    Send(KeyTileSetChange, {{"current_set", e.PreviousIndex}, {"changed_set", e.TileSetIndex}});
  }
};

}  // namespace

std::unique_ptr<IEventReceiverBase> MakeEconomyReports(FirebaseController& analytics) {
  return std::make_unique<EconomyReports>(analytics);
}

}  // namespace quillon
