#include "config/models/VeskLevelConfig.h"

#include "config/Features.h"
#include "config/VeskClient.h"
#include "engine/core/ClassState.h"
#include "framework/utils/UtilsData.h"

namespace quillon {

std::shared_ptr<const VeskLevelConfig> VeskLevelConfig::GetLevelConfig() {
  if (auto config = VeskClient::GetFeatureValue<VeskLevelConfig>(Features::KeyLevelConfig)) return config;
  static const auto local = std::make_shared<const VeskLevelConfig>(LocalDefault());
  return local;
}

std::string VeskLevelConfig::GetGroup() {
  // It becomes part of file names, so nothing but a letter or digit will do.
  auto isGroup = [](const std::string& text) { return text.size() == 1 && std::isalnum(text[0] & 0xff); };
  if (std::string chosen = UtilsData::LoadString("LevelABGroupDebug"); isGroup(chosen)) return chosen;
  const std::string& group = GetLevelConfig()->Group;
  return isGroup(group) ? group : "A";
}

}  // namespace quillon
