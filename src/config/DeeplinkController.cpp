/*
 * Takes the link that launched the game from the platform, keeps it, and looks in its query for
 * the name of an environment. `Initialize` marks the link as handled for the whole class, not just
 * for this object.
 */
#include "config/DeeplinkController.h"

#include <vector>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "framework/core/LogManager.h"

namespace quillon {

// The pieces point into `text`, which must outlive them. Empty pieces are kept: "a&&b" gives "a",
// "" and "b", and an empty text gives one empty piece.
static std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    pieces.push_back(text.substr(0, end));
  }
  pieces.push_back(text);
  return pieces;
}

void DeeplinkController::Initialize() {
  const std::string& link = Run::Current().Platform().LaunchLink;
  if (link.empty()) {
    DeeplinkURL = "[none]";
  } else {
    OnDeepLinkActivated(link);
  }
  *IsInitialized = true;
}

void DeeplinkController::OnDeepLinkActivated(const std::string& url) {
  LogManager::LogAll("DeeplinkController OnDeepLinkActivated:  ", url);
  DeeplinkURL = url;
  Log::Info("Deeplink url:", url);
  const std::vector<std::string_view> parts = Split(url, '?');
  if (parts.size() < 2) return;
  for (std::string_view parameter : Split(parts[1], '&')) {
    const std::vector<std::string_view> pair = Split(parameter, '=');
    if (pair.size() != 2 || pair[0] != "env") continue;
    // An unknown name such as "env=test" empties the field, while a link without `env` leaves it
    // as it was. Of several, the last one counts.
    EnvironmentName = pair[1] == ProdEnv || pair[1] == DevEnv ? pair[1] : "";
  }
}

}  // namespace quillon
