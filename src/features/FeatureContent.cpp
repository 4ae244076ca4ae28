/*
 * Finds a feature's content by way of the small pack that points to it.
 */
#include "features/FeatureContent.h"

namespace quillon {

namespace {

struct FeaturePack {
  Asset<FeatureContent> Content;
  using Members = Fields<Field<&FeaturePack::Content>>;
};

}  // namespace

template <>
std::shared_ptr<FeatureContent> ReadContent<FeatureContent>(const std::filesystem::path& file) {
  // `FeaturePack` isn't specialized here, so this call doesn't come back to this function.
  const std::shared_ptr<FeaturePack> pack = ReadContent<FeaturePack>(file);
  return pack ? pack->Content.Shared() : nullptr;
}

}  // namespace quillon
