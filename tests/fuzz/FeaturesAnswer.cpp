/*
 * Feeds one arbitrary text to the stages that an answer of the configuration service passes, from
 * decrypting and unpacking to reading and activating its features.
 */
#include "config/vesk/features/FeaturesAnswer.h"

#include "Fuzz.h"
#include "config/vesk/Vesk.h"
#include "config/vesk/features/VeskFeature.h"
#include "engine/Run.h"
#include "framework/encoding/Deflate.h"

namespace quillon {

/// An answer of the configuration service, from its arrival to the values of the features.
void TryText(std::string_view text) {
  // Built once for the whole process, so features left by one text are still there for the next.
  static Run run{RunSurroundings()};
  static Vesk& vesk = Vesk::Init("", "", "user", {.StaticFeatures = {{"a", Feature(1)}, {"b", Feature(2)}}}, 30);
  constexpr std::string_view key = "Tp7Gh3Jk1Sa5Du9Eo2Wi6H==";

  Try([&] { FeaturesAnswer::Decompress(FeaturesAnswer::Decrypt(text, key)); });
  Try([&] { Gunzip(text, 1 << 20); });
  // Outside Try, so a refusal here skips the remaining steps.
  const FeaturesAnswer answer = FeaturesAnswer::Read(text);
  vesk.Features = VeskFeature::GetFeatureResult(ToJson(answer.Features), {"a", "b"});
  vesk.ActivateFeatures();
  vesk.GetFeatureValueInternal<std::string>("a");
  vesk.GetFeatureValueInternalStruct<int>("b");
}

}  // namespace quillon
