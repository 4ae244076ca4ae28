/*
 * Announces the player's consent and shows the terms as a text with links. Agreeing raises an
 * event and closes the popup. The text component picks its wording once when it starts, and then
 * looks in each step for a touch on a link.
 */
#include "app/start/GdprPopup.h"

#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "engine/ui/Text.h"
#include "events/SplashEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsGeneral.h"
#include "popups/WarningText.h"

namespace quillon {

/// Until home is there, input is blocked unless a popup asks for it.
void GdprPopup::Initialize() { GiveInputBack(); }

void GdprPopup::OkClicked() {
  // The splash scene answers this by storing the consent and going on towards home.
  EventBus<SplashEvents::GdprOkClicked>::Raise({});
  ClosePopupClick(true);
}

void ClickableText::OnStarted() {
  const std::string& terms = UtilsGeneral::IsDeviceAndroid() ? GameData->TermsText : GameData->TermsTextIos;
  Ref(Owner().Get<Text>())->SetContent(WarningText::WithLineBreaks(Localizer::GetLocalizedString(terms)));
}

void ClickableText::OnStep() {
  const std::span<const Touch> touches = Input::Touches();
  // Only the step in which the first touch begins counts, so a finger resting on a link doesn't
  // open the page again and again.
  if (touches.empty() || touches[0].Phase != TouchPhase::Began) return;
  const std::string_view link = Ref(Owner().Get<Text>())->LinkAt(View::ToWorld(touches[0].Position));
  if (link == "termsofservice") Run::Current().Platform().OpenUrl(GameData->TermsOfServicesUILink);
  if (link == "privacypolicy") Run::Current().Platform().OpenUrl(GameData->PrivacyPolicyUILink);
}

}  // namespace quillon
