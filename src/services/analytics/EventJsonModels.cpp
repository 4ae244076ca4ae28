#include "services/analytics/EventJsonModels.h"

#include <algorithm>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/SeasonPassJsonData.h"
#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/core/json/Json.h"
#include "features/FeatureHandler.h"
#include "rewards/RewardMechanicController.h"
#include "services/analytics/LevelInfoBundle.h"

namespace quillon {

constexpr std::int32_t BoosterCount = 5;

static std::string JsonOf(JsonValue::MemberList members) { return ToJson(JsonValue::Object(std::move(members))); }

/// "b1" to "b5", each with what `textOf` says of the booster.
template <class TextOf>
static std::string JsonOfBoosters(const TextOf& textOf) {
  JsonValue::MemberList members;
  for (std::int32_t i = 0; i < BoosterCount; ++i)
    members.emplace_back(JoinText("b", i + 1), textOf(GameplayBoosterType(i)));
  return JsonOf(std::move(members));
}

std::string JsonOfNumbers(std::initializer_list<std::pair<std::string_view, std::int64_t>> numbers) {
  JsonValue::MemberList members;
  for (const auto& [key, number] : numbers) members.emplace_back(key, std::to_string(number));
  return JsonOf(std::move(members));
}

std::string EventSettingsJsonModel::ToString() const {
  auto state = [this](bool SettingsEntity::* isOff) { return !User ? "" : User->SettingsEntity.*isOff ? "Off" : "On"; };
  return JsonOf({{"Sound", state(&SettingsEntity::IsSoundMuted)},
                 {"Music", state(&SettingsEntity::IsMusicMuted)},
                 {"Haptic", state(&SettingsEntity::IsVibrationDisabled)}});
}

std::string EventBoosterJsonModel::ToString() const {
  const Game& game = PlayedGame();
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const bool isKnown =
      User && game.BoosterEntity && economy && std::ssize(economy->BoosterConfig.GameplayBoosterModels) >= BoosterCount;
  return JsonOfBoosters([&](GameplayBoosterType type) -> std::string {
    if (!isKnown || (IgnorePlusOne && type == GameplayBoosterType::PlusOne)) return "";
    const auto* model = economy->BoosterConfig.GetBoosterModel(type);
    const bool isUnlocked = model && User->Level >= model->UnlockLevel;
    return std::to_string(isUnlocked ? game.BoosterEntity->GetGameplayBoosterCount(type) : -1);
  });
}

std::string EventRewardJsonModel::ToString() const {
  return JsonOfNumbers({{"coin", coin}, {"b1", b1}, {"b2", b2}, {"b3", b3}, {"b4", b4}, {"b5", b5}});
}

std::string EventChapterJsonModel::ToString() const {
  return JsonOfNumbers({{"ch", Chapter},
                        {"up_tr", UpperThreshold},
                        {"low_tr", LowerThreshold},
                        {"min_it", MinItem},
                        {"max_it", MaxItem}});
}

std::string EventDifficultyJsonModel::ToString() const {
  return JsonOfNumbers({{"diff_score", Score}, {"it_add", ItemAdd}, {"DDA", Version}});
}

std::string EventPiggyJsonModel::ToString() const {
  return JsonOfNumbers({{"get", Earned}, {"balance", Balance}, {"min", Min}, {"max", Max}});
}

std::string FirebaseLevelParams::ToString() const {
  auto orNull = [](const std::optional<std::string>& text) { return text ? JsonValue(*text) : JsonValue(); };
  return JsonOf({{"tile", Level.TileCounts},
                 {"it", Level.ItemCounts},
                 {"st", ""},
                 {"lay", orNull(Level.LayerCount)},
                 {"top", orNull(Level.TopLayer)},
                 {"obs", nullptr}});
}

std::string FirebaseSeasonParams::ToString() const {
  return JsonOf({{"id", Id}, {"step", Step}, {"progress", Progress}, {"prog_left", ProgressLeft}});
}

std::string BoosterUsedText(const std::map<GameplayBoosterType, std::int32_t>* useCounts) {
  return JsonOfBoosters([&](GameplayBoosterType type) {
    return std::to_string(useCounts && useCounts->contains(type) ? useCounts->at(type) : 0);
  });
}

std::string GetSeasonProgressParamString() {
  const Game& game = PlayedGame();
  if (!game.SeasonPassEntity || !game.ActiveSeason) return "";
  const auto& item = game.ActiveSeason->SeasonPassItemEntity;
  const auto& season = game.ActiveSeason->ActiveSeasonJsonData;
  if (!item || !season) return "";

  const std::int32_t points = item->Point + item->WaitingPoint;
  const SeasonPassPhaseData* phase = season->GetPhaseData(season->FindPhaseFromPoints(points));
  if (!phase) return FirebaseSeasonParams{std::to_string(item->ID), "completed", "0", "0"}.ToString();
  const std::int32_t reached = season->FindPhasePoints(points);
  return FirebaseSeasonParams{.Id = std::to_string(item->ID),
                              .Step = std::to_string(phase->PhaseID),
                              .Progress = std::to_string(reached),
                              .ProgressLeft = std::to_string(phase->TotalPoint - reached)}
      .ToString();
}

std::string GetStreakInfo(Streak streak) {
  const FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  if (!handler || !handler->FeatureRuntimeData.IsActiveOrStarted()) return "";
  const auto& progress = handler->FeatureRuntimeData.FeatureEntity;
  const auto config = VeskStreakConfig::GetConfig();
  if (!progress) return "";

  const std::vector<std::int32_t>& claimed = progress->ClaimedRewardIndexes;
  const std::int32_t last = claimed.empty() ? -1 : std::ranges::max(claimed);
  const bool hasCheckpoint = config && last >= 0 && last < std::ssize(config->Checkpoints);
  const std::int32_t wins =
      streak == Streak::HeldAside ? PlayedGame().RewardMechanicController->SavedStreakAmount : progress->Points;
  return JoinText("streak_", wins, "_lastCheckpoint_", hasCheckpoint ? config->Checkpoints[std::size_t(last)] : 0);
}

}  // namespace quillon
