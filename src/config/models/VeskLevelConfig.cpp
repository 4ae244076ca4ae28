#include "config/models/VeskLevelConfig.h"

#include "config/RemoteValues.h"
#include "config/models/VeskModels.h"
#include "framework/utils/UtilsData.h"

namespace quillon {

std::shared_ptr<VeskLevelConfig> VeskLevelConfig::GetLevelConfig() {
  auto config = Remote<VeskLevelConfig>();
  return config ? config : std::make_shared<VeskLevelConfig>(LocalDefault());
}

std::string VeskLevelConfig::GetGroup() {
  // It becomes part of file names, so nothing but a letter or digit will do.
  auto isGroup = [](const std::string& text) { return text.size() == 1 && std::isalnum(text[0] & 0xff); };
  if (std::string chosen = UtilsData::LoadString(VeskModels::LevelABGroupDebug); isGroup(chosen)) return chosen;
  const std::string group = GetLevelConfig()->Group;
  return isGroup(group) ? group : "A";
}

std::shared_ptr<VeskMetaPaceConfig> VeskMetaPaceConfig::GetConfig() {
  return VeskLevelConfig::GetLevelConfig()->MetaPaceConfig;
}

}  // namespace quillon
