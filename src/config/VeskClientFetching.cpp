// How the client asks the service for values, and for levels.
#include <utility>

#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"
#include "framework/encoding/UtilsEncoding.h"
#include "program/GameController.h"

namespace quillon {

std::string VeskClient::GetBase64EncodedFeatureList(const std::vector<std::string>& features) {
  return UtilsEncoding::Base64Encode(ToJson(features));
}

void VeskClient::GetFeatures(Vesk::FeaturesCallback result) {
  std::vector<std::string> keys;
  for (const auto& [key, feature] : Features::StaticFeatures()) {
    // Bundles are left out by the prefix of their key, since `GetLevelBundles` asks for them two
    // at a time.
    if (!key.starts_with(Features::GenericKeyLevelBundle)) keys.push_back(key);
  }
  GetSelectedFeatures(GetBase64EncodedFeatureList(keys), std::move(result));
}

void VeskClient::GetSelectedFeatures(std::string featureSuffix, Vesk::FeaturesCallback result, Asked asked) {
  // `IsPartial` is set only for `ForSome`, as `GetLevelBundles` asks. `GetFeatures` keeps the
  // default, so its request isn't partial although it leaves the levels out.
  Vesk::GetFeatures({.Suffix = std::move(featureSuffix),
                     .DecryptionKey = CurrentDecryptionKey(),
                     .IsPartial = asked == Asked::ForSome},
                    [result = std::move(result)](FeatureMap* features) {
                      // A `std::exception` from the callback ends here, also one thrown by
                      // `Attach` or by `completed` of `GetLevelBundles`. An empty callback is
                      // skipped.
                      try {
                        if (result) result(features);
                      } catch (const std::exception& error) {
                        // The start must go on, with what there is.
                        if (!*GetFeaturesResponded) Features::ActivateFeatures();
                        if (auto* game = GameController::Instance()) game->ProcessVeskInitFail();
                        LogManager::LogWarning(error.what());
                      }
                    });
}

// Level bundles.

/// What the texts that tell of a bundle begin with, and where it lies when it came with the game.
struct BundleKind {
  std::string_view Key;
  std::string_view Folder;
  std::string_view Name;
};

// What the service sent wins if its `BundleString` has content; otherwise the file is read whose
// name is the same text as the key. The result is a copy, so `FindLevelBundle` can change its
// number without touching the shared value.
static std::optional<VeskLevelBundleModel> FindBundle(const BundleKind& kind, std::int32_t number, Vesk::Read read) {
  const std::string key = JoinText(kind.Key, number);
  auto sent = VeskClient::GetFeatureValue<VeskLevelBundleModel>(key, read);
  if (sent && !sent->BundleString.empty()) return *sent;

  std::optional<VeskLevelBundleModel> shipped;
  // Without such a file `shipped` stays empty, and the caller gets none.
  if (auto text = UtilsData::ReadFile(key, kind.Folder))
    shipped = UtilsData::DeserializeJson<VeskLevelBundleModel>(*text);
  if (shipped) {
    LogManager::Log("Activate ", kind.Name, " Config ", number, " using local config");
  } else {
    LogManager::Log("Activate ", kind.Name, " Config ", number, " bundle null or empty");
  }
  return shipped;
}

std::optional<VeskLevelBundleModel> VeskClient::FindLevelBundle(std::int32_t number, Vesk::Read read) {
  auto bundle = FindBundle({Features::GenericKeyLevelBundle, "VeskCompressedLevelBundles/", "Level"}, number, read);
  if (!bundle) return bundle;
  // The bundle takes the number it was asked for, because `Attach` finds and replaces bundles by
  // `BundleIndex`. Asked for 5, a record that says 7 becomes 5 and is warned about; one that says
  // 0 becomes 5 silently.
  const std::int32_t meant = std::exchange(bundle->BundleIndex, number);
  if (meant != 0 && meant != number) {
    const std::string_view key = Features::GenericKeyLevelBundle;
    LogManager::LogWarning(key, number, ": holds levels that were packed for ", key, meant);
  }
  return bundle;
}

std::optional<VeskLevelBundleModel> VeskClient::FindDailyChallengeBundle(std::int32_t number) {
  return FindBundle(
      {Features::GenericKeyDailyChallengeBundle, "VeskCompressedDailyChallengeBundles/", "Daily Challenge"}, number,
      Vesk::Read::Activated);
}

/// Puts the bundles into the level configuration, which all readers share. False if one is nowhere to be found.
static bool Attach(const std::vector<std::int32_t>& numbers) {
  const std::shared_ptr<VeskLevelConfig> config = VeskLevelConfig::GetLevelConfig();
  std::vector<VeskLevelBundleModel>& bundles = config->LevelBundles;
  bool areAllThere = true;
  for (std::int32_t number : numbers) {
    // The old entry goes before the new one is added, so that a number never stands in the list
    // twice through this method.
    std::erase_if(bundles, [number](const auto& known) { return known.BundleIndex == number; });
    auto bundle = VeskClient::FindLevelBundle(number, Vesk::Read::Calculated);
    if (bundle) bundles.push_back(std::move(*bundle));
    // A missing bundle doesn't end the loop: the others are still attached, and only the result
    // tells that one was missing.
    areAllThere &= bundle.has_value();
  }
  return areAllThere;
}

/// Behind the last bundle the levels begin anew, with the bundle of `LoopStartLevel`.
static std::int32_t WrapBundle(std::int32_t number) {
  constexpr std::int32_t count = VeskClient::MAX_LEVEL_BUNDLE;
  if (number <= count) return number;
  // With 50 levels to a bundle and a `LoopStartLevel` of 101, bundle 33 becomes 101 / 50 + 33 % 32
  // = 2 + 1 = 3.
  return VeskLevelConfig::GetLevelConfig()->LoopStartLevel / SaveManager::LevelBundleSize() + number % count;
}

void VeskClient::GetLevelBundles(Bundles bundles, std::function<void()> completed) {
  Game* game = Game::Instance();
  if (!game || !game->UserEntity) return;
  const std::int32_t current = SaveManager::GetLevelBundleIndexes(SaveManager::CalculateLoopLevel()).Bundle;
  const std::int32_t next = WrapBundle(current + 1);
  // The next number is not higher only when the levels begin anew. With 32 as the current bundle
  // and 3 as the next, a remembered 32 would pass the check below as if 3 had come already.
  if (next <= current) game->UserEntity->LastDownloadedLevelBundle = 0;
  // With 5 remembered and 5 next, nothing is asked for, and `completed` isn't called. `AtStart`
  // goes on regardless.
  if (bundles == Bundles::IfMissing && game->UserEntity->LastDownloadedLevelBundle >= next) return;

  const std::vector<std::int32_t> numbers = {WrapBundle(current), next};
  std::vector<std::string> keys;
  for (std::int32_t number : numbers) keys.push_back(JoinText(Features::GenericKeyLevelBundle, number));
  GetSelectedFeatures(
      GetBase64EncodedFeatureList(keys),
      [numbers, next, completed = std::move(completed)](FeatureMap*) {
        // The answer itself isn't looked at: `Attach` reads the calculated values and falls back
        // on the shipped files. The player's record is checked again, as the callback may run
        // later than the check above.
        const Game& game = PlayedGame();
        if (!game.UserEntity || !Attach(numbers)) return;
        // Noted and saved only once both bundles are attached. After a miss the old number stays,
        // so a later `IfMissing` call can ask again.
        game.UserEntity->LastDownloadedLevelBundle = next;
        SaveManager::SaveUserEntity();
        if (completed) completed();
      },
      Asked::ForSome);
}

}  // namespace quillon
