#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/models/events/SeasonPassJsonData.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

namespace quillon {

// What all screens of the season share: its words, and the season itself.

class Object;
class Text;
struct ActiveSeason;

/// The game's own, whether it is available or not.
ActiveSeason& CurrentSeason();
/// Until the end of the active season; below 1 when it is over.
std::int64_t SecondsLeftOfSeason();
/// "2d 5h", "05:09:30", or that it is over.
std::string SeasonCountdownText();
/// The store's name for the gold pass; empty if the shop has none.
std::string GoldPassProductId(const ActiveSeason& season);
/// To a player who has reached the season and lacks its pass, while a round runs.
bool IsGoldPassOnSale();
void OfferGoldPass();
/// The owner of a gold pass stands out on the leaderboards, as soon as their servers know.
void ShowGoldenFrameToOthers();
/// A popup's name for analytics, which ends in "gameplay" or "meta".
std::string NameWithPlace(std::string_view name);

/// A text that all seasons have. `name` takes the place of "[0]".
std::string SeasonWords(std::string_view key, std::string_view name = {});
std::string WithSeasonName(std::string text, std::string_view name);
std::string SeasonTitle();
std::string GoldPassTitle();
/// An empty style leaves them as they are.
void SetSeasonTextStyle(const std::vector<Ref<Text>>& texts, const std::string& style);

/// Makes a season the active one that is half played, for the gallery.
Task<std::shared_ptr<ActiveSeason>> MakeSampleSeason();

}  // namespace quillon
