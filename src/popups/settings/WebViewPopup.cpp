/*
 * Fetches a page from the web and shows the plain text within it. The event handlers open the
 * popup with an address from the game's data and a localized title; Initialize sets the title and
 * starts Load, which goes on while the popup is open. The status text fills in until the document
 * comes, and tells of the error if none does.
 */
#include "popups/settings/WebViewPopup.h"

#include "app/CommonPopupManager.h"
#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "engine/Run.h"
#include "engine/system/StringTables.h"
#include "engine/system/web/Web.h"
#include "engine/ui/arranging/LayoutPass.h"

namespace quillon {

void CommonPopupManager::OnEvent(CommonEvents::OpenPrivacyPolicyPopup) {
  Show<WebViewPopup>({}, PlayedGame().GameData->PrivacyPolicyUrl,
                     Localizer::GetLocalizedString("key_document_privacy"));
}

void CommonPopupManager::OnEvent(CommonEvents::OpenTermsOfServicesPopup) {
  Show<WebViewPopup>({}, PlayedGame().GameData->TermsOfServicesUrl,
                     Localizer::GetLocalizedString("key_document_terms"));
}

void WebViewPopup::Initialize(const std::string& url, const std::string& title) {
  Title->SetContent(title);
  Load(url);
}

void WebViewPopup::SetUpSample() {
  Initialize(PlayedGame().GameData->PrivacyPolicyUrl, Localizer::GetLocalizedString("key_document_privacy"));
}

std::optional<std::string> WebViewPopup::DocumentOf(std::string_view page) {
  constexpr std::string_view opening = "<pre>";
  const std::size_t start = page.find(opening), end = page.rfind("</pre>");
  // In "<pre>a</pre>" the tags are at 0 and 6, which leaves 6 - 0 - 5 = 1 character. A closing tag
  // that only comes before the opening one is refused, as the length would wrap around.
  if (start == page.npos || end == page.npos || end < start) return std::nullopt;
  return std::string(page.substr(start + opening.size(), end - start - opening.size()));
}

// The address is taken by value because the task goes on after its caller has returned.
Task<> WebViewPopup::Load(std::string url) {
  Status->Owner().SetActive(true);
  Status->SetKey("key_document_loading");
  ResponseUI->SetContent("");
  ScrollBar->Owner().SetActive(false);
  // A client of its own: the headers of the game's servers are no business of this host.
  WebClient client(Run::Current().Web());
  const WebRequest request{.Url = url,
                           .Headers = {{"Accept-Language", Run::Current().StringTables().Locale()}},
                           .LargestAnswer = LargestPage};
  const WebAnswer answer = co_await client.Ask(request);
  // The popup can be gone by the time the answer comes, and its texts with it.
  if (IsObjectDestroyed()) co_return;

  // An answer above 65536 bytes is treated like a page without the tags.
  const auto document = answer.Body.size() <= LargestPage ? DocumentOf(answer.Body) : std::nullopt;
  if (!document) co_return Status->SetKey("key_document_error");
  Status->Owner().SetActive(false);
  ResponseUI->SetContent(*document);
  // The text sets the height, so it is laid out before the bar appears and gets its value.
  LayoutPass::RebuildNow(*ParentTransform);
  ScrollBar->Owner().SetActive(true);
  ScrollBar->SetValue(1);
}

}  // namespace quillon
