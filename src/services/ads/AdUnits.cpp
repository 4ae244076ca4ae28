/*
 * Works out which setting holds the ad units for a kind, platform and game, and splits it at the
 * commas. Callers get either the whole list or its first entry.
 */
#include "services/ads/AdUnits.h"

#include <sstream>

#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

std::string_view AdUnits::AdType(AdKind kind) {
  return kind == AdKind::Interstitial ? "interstitial" : kind == AdKind::Rewarded ? "rewarded" : "banner";
}

std::vector<std::string> AdUnits::All(AdKind kind) {
  const auto assets = MainAssetHolder::GetMainAssetHolder();
  const GameName game = assets ? assets->GetGameName() : GameName::None;
  // Without assets the game is unknown, so no setting is read.
  if (game == GameName::None) return {};
  std::istringstream list(
      Run::Current().Settings().Text(JoinText("ads_", AdType(kind), UtilsGeneral::IsDeviceIOS() ? "_ios" : "_android",
                                              game == GameName::Brastow ? "_brastow" : "")));
  std::vector<std::string> units;
  // "a,b" gives two units and an empty text gives none. Spaces around a comma stay in the unit.
  for (std::string unit; std::getline(list, unit, ',');) units.push_back(unit);
  return units;
}

std::string AdUnits::GetCalculatedAdUnitId(AdKind kind) {
  const std::vector<std::string> units = All(kind);
  return units.empty() ? "" : units.front();
}

}  // namespace quillon
