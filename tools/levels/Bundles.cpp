/*
 * Reads a bundle in any of three forms: plain JSON, a JSON wrapper around a packed text, or the
 * packed text alone. ReadBundle peels off the packing until plain JSON is left and then parses it.
 * PackBundle makes the wrapper.
 */
#include "Bundles.h"

#include <stdexcept>

#include "engine/core/Json.h"
#include "engine/system/Files.h"
#include "framework/utils/Base64.h"
#include "framework/utils/Deflate.h"

namespace quillon {
namespace {

struct PackedBundle {
  std::int32_t BundleIndex = 0;
  std::string BundleString;  ///< the bundle's text, as a raw DEFLATE stream in Base64
  using Members = Fields<Field<&PackedBundle::BundleIndex>, Field<&PackedBundle::BundleString>>;
};

std::string Unpack(std::string_view base64) {
  const std::optional<std::string> stream = FromBase64(base64);
  if (!stream) throw std::runtime_error("this is neither JSON nor Base64");
  return Inflate(*stream);
}

}  // namespace

LevelCreateBundleData ReadBundle(const std::filesystem::path& file, std::vector<std::string>& problems) {
  std::optional<std::string> text = ReadWholeFile(file);
  if (!text) throw std::runtime_error("there is no such file");
  // What doesn't begin with a brace is taken for Base64. The text inside may itself be a wrapper,
  // which the next step opens.
  if (!text->starts_with('{')) text = Unpack(*text);
  std::vector<std::string> ignored;  // a damaged text is reported below
  // This is only a try: without a wrapper, or with an empty BundleString, the text is taken as the
  // bundle itself.
  const auto packed = FromJson<PackedBundle>(*text, {.Problems = &ignored});
  if (packed && !packed->BundleString.empty()) text = Unpack(packed->BundleString);

  LevelCreateBundleData bundle;
  // Problems that don't stop the reading are left in the list, and the caller decides whether they
  // matter.
  if (!ReadJson(*text, bundle, {.Problems = &problems})) {
    throw std::runtime_error(problems.empty() ? "this is no bundle" : problems.back());
  }
  return bundle;
}

std::string PackBundle(std::string_view text, int index) {
  return ToJson(PackedBundle{index, ToBase64(Deflate(text))});
}

}  // namespace quillon
