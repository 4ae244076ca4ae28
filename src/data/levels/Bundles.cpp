/*
 * Unwraps a bundle in up to two steps, a packed file and then a packed text inside its JSON,
 * before reading the levels. Packing does the reverse for the inner text.
 */
#include "data/levels/Bundles.h"

#include <stdexcept>

#include "config/models/VeskLevelConfig.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Deflate.h"

namespace quillon {
namespace {

std::string Unpack(std::string_view base64) {
  const std::optional<std::string> stream = FromBase64(base64);
  if (!stream) throw std::runtime_error("this is neither JSON nor Base64");
  return Inflate(*stream);
}

}  // namespace

LevelCreateBundleData ReadBundle(const std::filesystem::path& file, std::vector<std::string>& problems) {
  std::optional<std::string> text = ReadWholeFile(file);
  if (!text) throw std::runtime_error("there is no such file");
  // JSON of a bundle opens with a brace, which Base64 never contains.
  if (!text->starts_with('{')) text = Unpack(*text);
  std::vector<std::string> ignored;  // a damaged text is reported below
  const auto packed = FromJson<VeskLevelBundleModel>(*text, {.Problems = &ignored});
  // Plain bundles have no packed text and go on unchanged.
  if (packed && !packed->BundleString.empty()) text = Unpack(packed->BundleString);

  LevelCreateBundleData bundle;
  if (!ReadJson(*text, bundle, {.Problems = &problems})) {
    // The last problem noted becomes the message, if there is one.
    throw std::runtime_error(problems.empty() ? "this is no bundle" : problems.back());
  }
  return bundle;
}

std::string PackBundle(std::string_view text, int index) {
  return ToJson(VeskLevelBundleModel{index, ToBase64(Deflate(text))});
}

}  // namespace quillon
