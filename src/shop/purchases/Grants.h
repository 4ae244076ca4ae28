#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "events/EventPayload.h"

namespace quillon {

// What each class of package gives. Goods are booked at once; at home they also join the rewards that wait to fly.

struct ShopBasePackage;
struct VeskShopConfig;

/// How the player learns of his goods.
struct GrantShowing {
  bool ShowResultPopup = false;  ///< the player will be thanked, and rewards fly after that
};

/// Notes what the package holds as it is ordered. The remote values may have changed by the time it is delivered.
void NoteOrder(const ShopBasePackage& package);
/// With what the package held then, and nothing else. None if that wasn't noted: today's values hold.
std::optional<VeskShopConfig> FindOrder(const ShopBasePackage& package);

/// Notes the purchase and gives its goods, as they were ordered. The answer is what analytics is told: coins, 0, the
/// five boosters, the minutes of three unlimited ones, and four zeros (which the gold pass goes without). None, and
/// nothing changes, while a record is missing, the season of a gold pass, or the note of what was ordered of the
/// endless treasure.
EventList<std::int32_t> ProcessIAPExtraData(const ShopBasePackage& package, GrantShowing showing);

/// Switches ads off for good.
void ProcessNoAdsPurchase();
/// False if the player had it already.
bool AddOwnedTileSet(std::int32_t tileSetIndex);
/// Empties it into the wallet, and tells how much that was.
std::int32_t PayOutPiggyBank();

/// "shop_gameplay" or "shop_meta".
std::string ShopTriggerOfScreen();

/// One step of a purchase, whose failure must not cost the player the next. False, with a warning, if it has failed.
bool Attempt(std::string_view warning, const std::function<void()>& step);
inline constexpr std::string_view ScreenFailed = "IAPController a receiver of the purchase failed: ";

}  // namespace quillon
