#include "config/models/VeskModelMainConfig.h"

#include <algorithm>

#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

/// Whether this game is older than the version, which may be blank. One that is no version asks for nothing.
static bool IsOlderThan(const std::string& version) {
  if (IsBlank(version)) return false;
  try {
    return UtilsGeneral::CompareAppVersions(Run::Current().Platform().AppVersion, version) < 0;
  } catch (const std::exception& error) {
    LogManager::LogWarning("ql_main_config: ", error.what(), ", and asks for no update");
    return false;
  }
}

bool VeskModelMainConfig::IsForceUpdatePresent() const { return IsOlderThan(force_version); }

bool VeskModelMainConfig::IsUpdatePresent() const { return IsForceUpdatePresent() || IsOlderThan(max_version); }

bool VeskModelTesters::IsTester(std::string_view idfa) const {
  return std::ranges::find(Testers, idfa, &Tester::TesterID) != Testers.end();
}

}  // namespace quillon
